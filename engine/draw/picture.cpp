#include "engine/draw/picture.h"

#include <memory>

#define STB_IMAGE_IMPLEMENTATION
#define STB_IMAGE_STATIC
#define STBI_ONLY_JPEG
#define STBI_NO_STDIO
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wunused-function"
#pragma GCC diagnostic ignored "-Wsign-compare"
#include <stb/stb_image.h>
#pragma GCC diagnostic pop

namespace engine {

PictureKind KindOfPicture(std::string_view firstBytes) {
  if (firstBytes.starts_with("\x89PNG\r\n\x1a\n")) return PictureKind::Png;
  return firstBytes.starts_with("\xff\xd8\xff") ? PictureKind::Jpeg : PictureKind::None;
}

static Pixels DecodeJpeg(std::string_view bytes) {
  Pixels pixels;
  const std::unique_ptr<stbi_uc, decltype(&stbi_image_free)> rgba(
      stbi_load_from_memory(reinterpret_cast<const stbi_uc*>(bytes.data()), static_cast<int>(bytes.size()), &pixels.width, &pixels.height,
                            nullptr, 4),
      stbi_image_free);
  if (!rgba) return {};
  pixels.rgba.assign(rgba.get(), rgba.get() + std::size_t{4} * pixels.width * pixels.height);
  return pixels;
}

Pixels DecodePicture(std::string_view bytes) {
  switch (KindOfPicture(bytes)) {
    case PictureKind::Png: return DecodePng(bytes);
    case PictureKind::Jpeg: return DecodeJpeg(bytes);
    case PictureKind::None: break;
  }
  return {};
}

}  // namespace engine
