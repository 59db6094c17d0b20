#pragma once
// Skeletons play sounds through named events of their animations: "VQ-" and a sound's name, optionally followed by "-" and a
// decor theme in lower case. Such a sound belongs to that theme and is heard only on a skeleton that wears it.

#include <span>
#include <string>
#include <vector>

#include "game/core/places.h"
#include "game/core/words.h"

namespace SkeletonSounds {

inline constexpr float MAX_ONE_SHOT_CLIP_LENGTH = 2;  // seconds; longer clips don't overlap
inline constexpr const char* SOUND_EVENT_PREFIX = "VQ-";
inline constexpr const char* GENERAL_THEME_NAME = "General";

// The theme whose lower-case name ends the event's name, as its skins spell it, or "General".
std::string ThemeOf(const std::string& event, std::span<const Decor::Theme> themes);
// Plays an event on the object's first source. `logged` tells the sound log what was played.
void HandleEvent(const std::string& event, const std::string& skin, std::span<const Decor::Theme> themes,
                 const std::vector<Ref<AudioSource>>& sources, const Component& owner, bool logged);

}  // namespace SkeletonSounds
