#pragma once
// SoundName: a sound in a field, or a family of variants, as Sounds::SoundsController plays them.

#include "game/core/words.h"

namespace Sounds {

struct AnySound {
  static constexpr const char* kWord = "sound";
  static bool Exists(const std::string& name);
};
using SoundName = engine::NameOf<AnySound>;

}  // namespace Sounds
