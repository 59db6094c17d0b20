/*
 * Turns an animation event into a sound. HandleEvent drops events without the prefix, has ThemeOf
 * find the theme, compares that with the skin and asks the SoundsController for a variant of what
 * is left of the name. The clip's length then decides how it is played.
 */
#include "game/core/sound/skeleton_sounds.h"

#include "game/core/log.h"
#include "game/core/sound/sounds_controller.h"

namespace SkeletonSounds {

std::string ThemeOf(const std::string& event, std::span<const Decor::Theme> themes) {
  for (Decor::Theme theme : themes)
    if (event.ends_with(engine::ToLower(EnumName(theme)))) return EnumName(theme);
  return GENERAL_THEME_NAME;
}

void HandleEvent(const std::string& event, const std::string& skin, std::span<const Decor::Theme> themes,
                 const std::vector<Ref<AudioSource>>& sources, const Component& owner, bool logged) {
  if (!event.starts_with(SOUND_EVENT_PREFIX)) return;
  if (sources.empty()) return Log::ErrorFormat(&owner, "AudioSource not found for event: {0}", event, Colors::yellow);
  const std::string theme = ThemeOf(event, themes);
  // An event without a theme suits every skin, and an empty skin lets every theme through.
  if (!skin.empty() && theme != GENERAL_THEME_NAME && !skin.ends_with(theme)) return;

  auto* sounds = Sounds::SoundsController::instance.get();
  // With a theme spelled Winter, "VQ-door-winter" is looked up as the family "VQ-door".
  const Sounds::Clip* clip = sounds ? sounds->GetEligibleSoundByName(engine::Replace(event, "-" + engine::ToLower(theme), "")) : nullptr;
  AudioSource* source = sources[0].get();
  if (!clip || !*clip || !source || !source->IsEnabled()) return;
  // A clip of 1.9 seconds may overlap itself; one of exactly 2 goes through PlayOnce, which won't
  // restart it while it plays.
  const bool overlaps = (*clip)->length < MAX_ONE_SHOT_CLIP_LENGTH;
  if (logged)
    Log::MessageFormat(LogArea::Sounds, overlaps ? "» Playing OneShot: {0}" : "» Playing Once: {0}", clip->Name(), Colors::yellow);
  if (overlaps) sounds->PlayOneShot(clip->Name(), source, 1);
  else sounds->PlayOnce(clip->Name(), false, source, 0);
}

}  // namespace SkeletonSounds
