/*
 * Checks the shipped rigs when the content check runs. It loads each rig and the skins it lists,
 * so that loading itself logs what is damaged, then compares sound events with the sound files.
 * Last, it calls the functions that were handed to AskForAnimations and logs the animations nobody
 * can find.
 */
#include "engine/skeleton/rig_check.h"

#include "engine/base/content_names.h"
#include "engine/base/log.h"
#include "engine/base/stages.h"
#include "engine/skeleton/rig.h"

namespace engine {
namespace {

constexpr std::string_view kSoundEvent = "VQ-";

// A static inside a function is built on first use, so other files can register during their own
// static initialisation, whatever the order.
std::vector<AnimationWishes (*)()>& Askers() {
  static std::vector<AnimationWishes (*)()> askers;
  return askers;
}

// A sound has this very name or is one of several: "-01", "-02" ...
bool IsSound(const std::string& event, const std::vector<std::string>& sounds) {
  // Needs sorted sounds: only the first name not below the event is looked at. "VQ-a" is met by
  // "VQ-a" or "VQ-a-01", but not by "VQ-a-11" alone.
  const auto at = std::lower_bound(sounds.begin(), sounds.end(), event);
  return at != sounds.end() && (*at == event || at->starts_with(event + "-0"));
}

void CheckSounds(const Rig& rig, const std::vector<std::string>& sounds) {
  for (const std::string& event : rig.EventNames())
    if (event.starts_with(kSoundEvent) && !IsSound(event, sounds)) Log::Error("there is no sound \"" + event + "\"", rig.file.name);
}

void CheckRigs() {
  std::vector<std::string> sounds = NamesIn("sounds", ".ogg");
  for (const std::string& loop : NamesIn("sounds", ".flac")) sounds.push_back(loop);
  std::sort(sounds.begin(), sounds.end());
  for (const std::string& name : NamesIn("rigs", ".rig")) {
    const auto rig = std::dynamic_pointer_cast<const Rig>(SkeletonData::Load(name));
    if (!rig) continue;  // has been logged, like a missing skin below
    // The result is dropped; only the log lines of a failed load matter.
    for (const std::string& skin : rig->SkinNames()) rig->FindSkin(skin);
    CheckSounds(*rig, sounds);
  }
  for (const auto asker : Askers())
    for (const AnimationWish& wish : MissingAnimations(asker())) Log::Error("there is no animation \"" + wish.animation + "\"", wish.rig);
}

const bool joined = JoinContentCheck(CheckRigs);

}  // namespace

bool AskForAnimations(AnimationWishes (*wishes)()) {
  Askers().push_back(wishes);
  return true;
}

AnimationWishes MissingAnimations(const AnimationWishes& wishes) {
  AnimationWishes missing;
  // Load itself remembers rigs only weakly, so without this map each wish could read its rig from
  // disk again.
  std::map<std::string, std::shared_ptr<const SkeletonData>> rigs;  // kept until all is looked up
  for (const AnimationWish& wish : wishes) {
    auto& rig = rigs[wish.rig];
    if (!rig) rig = SkeletonData::Load(wish.rig);
    // When a rig can't be loaded, all wishes for it count as missing.
    if (!rig || !rig->FindAnimation(wish.animation)) missing.push_back(wish);
  }
  return missing;
}

}  // namespace engine
