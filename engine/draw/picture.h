#pragma once
// Pictures that come from outside: PNG or JPEG, told apart by their first bytes.

#include <string_view>

#include "engine/draw/png.h"

namespace engine {

enum class PictureKind { None, Png, Jpeg };
PictureKind KindOfPicture(std::string_view firstBytes);  // 8 are enough
Pixels DecodePicture(std::string_view bytes);            // empty when it is neither, or damaged

}  // namespace engine
