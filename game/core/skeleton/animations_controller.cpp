/*
 * Drives the skeleton that sits beside it on the same object through calls that can be chained.
 * SetAnimation puts an entry on a track and makes it the current one; modifiers such as SetLoop,
 * SetDuration and SetOnComplete then work on that entry. Calls that need the skeleton initialize
 * it on first use, so nobody has to do that beforehand. Track changes are repeated on
 * syncedSkeleton while ShouldSync allows it. Interrupt callbacks hang on their entries and are
 * also kept in interrupts_, so that a change of scene can call those still outstanding.
 */
#include "game/core/skeleton/animations_controller.h"

#include "game/core/log.h"
#include "game/core/session/scenes_management.h"
#include "game/core/sound/skeleton_sounds.h"
#include "game/core/sound/sounds_controller.h"

REGISTER_COMPONENT(AnimationsController).Priority(-20);  // its object's other components set animations when created

using engine::Entry;
using engine::TrackEntry;

namespace {
constexpr Decor::Theme kThemes[] = {Decor::Theme::Default, Decor::Theme::Cash1, Decor::Theme::Special1, Decor::Theme::Special2};
}

void AnimationsController::OnEnabled() {
  // Heard only while enabled: OnDisabled takes the subscription back, so a disabled controller
  // calls no interrupt callbacks when the scene changes.
  startLoading_ = ScenesManagement::onStartLoadingScene.Add(*this, [this] { CallOnInterrupt(); });
}
// A skeleton that plays from the start is heard from the start.
void AnimationsController::OnFirstRun() {
  const auto* skeleton = Get<engine::WorldSkeleton>();
  // A skeleton without a starting animation waits until the first call that needs it.
  if (skeleton && !skeleton->animation.empty()) InitializeSkeleton();
}
void AnimationsController::OnDisabled() { ScenesManagement::onStartLoadingScene.Remove(startLoading_); }

void AnimationsController::InitializeSkeleton() {
  // Keeps the sound listener from being added a second time.
  if (skeletonAnimation_) return;
  ForcedInitializeSkeleton();
  if (syncedSkeleton) syncedSkeleton->Initialize();
}

void AnimationsController::ForcedInitializeSkeleton() {
  // Must be set before the event callback is added below: AddEventHandleCallback calls
  // InitializeSkeleton, which would otherwise come back here without end.
  skeletonAnimation_ = Get<engine::WorldSkeleton>();
  if (!skeletonAnimation_) throw std::runtime_error("AnimationsController on '" + Name() + "' has no skeleton beside it");
  skeletonAnimation_->Initialize();
  if (ignoreSounds) return;
  AddEventHandleCallback(*this, [this](TrackEntry&, const engine::SkeletonEvent& event) {
    // The skin is asked for at each event, so the sounds follow a later SetSkin.
    SkeletonSounds::HandleEvent(event.name, skeletonAnimation_->Pose().SkinName(), kThemes, audioSources, *this, false);
  });
}

bool AnimationsController::ShouldSync() const {
  // Goes by the track stored last, so trackIndex_ has to be up to date before this is asked. An
  // animation on NO_SYNC_TRACK stays off the second skeleton.
  return syncedSkeleton && syncedSkeleton->object().IsActiveInHierarchy() && trackIndex_ != NO_SYNC_TRACK;
}

// --- set an animation ---------------------------------------------------------------------------

AnimationsController& AnimationsController::SetAnimation(const std::string& name, int track, bool dontBlend) {
  // Reset here because Set returns early when the animation is already playing; PlaySound would
  // otherwise begin at an older start time.
  currentStartTime_ = 0;
  return Set(name, track, std::nullopt, dontBlend);
}
AnimationsController& AnimationsController::SetAnimation(const std::string& name, int track, float startTime, bool dontBlend) {
  return Set(name, track, startTime, dontBlend);
}

// The animation that plays there already goes on and becomes the current one.
bool AnimationsController::KeepPlaying(const std::string& name, int track) {
  InitializeSkeleton();
  // Name and track are stored even if the answer is false: ShouldSync and PlaySound depend on
  // them.
  animationName_ = name;
  trackIndex_ = track;
  const Entry playing = State().Current(track);
  // A finished entry does not count as playing, so the same animation can be played again.
  if (!playing || playing->IsComplete() || playing->name != name) return false;
  currentAnimation_ = playing;
  return true;
}

AnimationsController& AnimationsController::Set(const std::string& name, int track, std::optional<float> startTime, bool dontBlend) {
  if (KeepPlaying(name, track)) return *this;
  // A start beyond the end is pulled back: 5 seconds into an animation of 2 seconds becomes 2.
  const float start = startTime ? Clamp(*startTime, 0.0f, GetAnimationDuration(name)) : 0;

  const auto setOn = [&](engine::WorldSkeleton& skeleton) {
    // With the track cleared there is no old entry to blend from, and the setup pose undoes what
    // earlier animations had moved.
    if (dontBlend) skeleton.State().Clear(track), skeleton.Pose().ToSetupPose();
    // Each animation starts as a single run; a loop has to be chained with SetLoop.
    Entry entry = skeleton.State().Set(track, name, false);
    entry->trackTime = start;
    return entry;
  };
  // Asked before anything is set, since interruption callbacks may change trackIndex_. The pointer
  // is tested again later because they may also have removed the second skeleton.
  const bool sync = ShouldSync();
  // The interruption callbacks that run inside still find the old entry as the current one.
  const Entry set = setOn(*skeletonAnimation_);
  // They may have set other animations; what is chained to this call means this one.
  currentAnimation_ = set;
  animationName_ = set->name;
  trackIndex_ = track;
  currentStartTime_ = start;
  if (sync && syncedSkeleton) setOn(*syncedSkeleton);
  if (dontBlend) {  // the new pose shows in this very frame
    skeletonAnimation_->Update(0);
    if (sync && syncedSkeleton) syncedSkeleton->Update(0);
  }
  return *this;
}

AnimationsController& AnimationsController::KeepLooping(const std::string& name, int track) {
  InitializeSkeleton();
  const Entry playing = State().Current(track);
  // A single run of the same animation that is still going is not restarted: SetAnimation keeps
  // it, and SetLoop turns it into a loop.
  if (!playing || !playing->loop || playing->name != name) return SetAnimation(name, track).SetLoop();
  animationName_ = name;
  trackIndex_ = track;
  currentAnimation_ = playing;
  return *this;
}

AnimationsController& AnimationsController::SetAnimationWithPlaceholder(const std::string& name, int track) {
  currentStartTime_ = 0;
  if (KeepPlaying(name, track)) return *this;
  // The animation is queued behind an empty one instead of replacing what plays. The queued entry
  // becomes current at once, so modifiers chained to this call reach it before its turn.
  SetEmptyAnimation(track);
  currentAnimation_ = State().Queue(track, name, false);
  if (ShouldSync()) syncedSkeleton->State().Queue(track, name, false);
  return *this;
}

// --- modifiers ----------------------------------------------------------------------------------

AnimationsController& AnimationsController::SetLoop(bool loop) {
  // With no current entry the modifiers do nothing, yet the chain can go on.
  if (!currentAnimation_) return *this;
  currentAnimation_->loop = loop;
  if (ShouldSync())
    if (const Entry twin = syncedSkeleton->State().Current(trackIndex_)) twin->loop = loop;
  return *this;
}
AnimationsController& AnimationsController::SetDuration(float seconds) {
  // An animation that does not exist has no length: at speed 0 it would never end. No duration: over with the next frame.
  if (currentAnimation_ && currentAnimation_->end > 0) currentAnimation_->speed = currentAnimation_->end / std::max(seconds, 0.001f);
  return *this;
}
AnimationsController& AnimationsController::SetStartTime(float time) {
  if (currentAnimation_) currentAnimation_->trackTime = time;
  return *this;
}

// An entry that was replaced never completes, so its callback is silent from then on.
AnimationsController& AnimationsController::SetOnComplete(Tracked& owner, EntryCallback callback) {
  if (!currentAnimation_) return *this;
  // When SetAnimation has kept a playing entry, the callback of the earlier call still hangs on
  // it; without this line both would run.
  currentAnimation_->onComplete.Remove(latestComplete_);
  latestComplete_ = currentAnimation_->onComplete.Add(owner, std::move(callback));
  return *this;
}

AnimationsController& AnimationsController::SetOnInterrupt(Tracked& owner, EntryCallback callback) {
  if (!currentAnimation_) return *this;
  const Entry entry = currentAnimation_;
  // One interrupt callback for each entry: a new one replaces the old.
  ClearInterrupt(entry);
  // Finished entries would be skipped by CallOnInterrupt anyway; dropping them here keeps the list
  // from growing.
  std::erase_if(interrupts_, [](const Interrupt& one) { return one.entry->IsComplete(); });
  auto shared = std::make_shared<EntryCallback>(std::move(callback));
  const Subscription id = entry->onInterrupt.Add(*this, [this, owner = Ref(&owner), shared](TrackEntry& interrupted) {
    // The record goes before the callback runs, so a change of scene started inside it does not
    // call it again. If the owner is gone, the callback is left out.
    std::erase_if(interrupts_, [&](const Interrupt& one) { return one.entry.get() == &interrupted; });
    if (owner) (*shared)(interrupted);
  });
  interrupts_.push_back({entry, id, &owner, shared});
  return *this;
}

void AnimationsController::ClearInterrupt(const Entry& entry) {
  std::erase_if(interrupts_, [&](const Interrupt& one) {
    if (one.entry != entry) return false;
    // Both go together: the subscription on the entry and the record in the list. With only one
    // removed, the old callback could still be called through the other.
    entry->onInterrupt.Remove(one.subscription);
    return true;
  });
}

void AnimationsController::CallOnInterrupt() {
  Signal<> pending;  // each runs whatever the others do, and only once though it may replace its own entry
  // The list is already empty when pending runs, so whatever a callback registers through
  // SetOnInterrupt stays for later.
  for (const Interrupt& one : std::exchange(interrupts_, {})) {
    one.entry->onInterrupt.Remove(one.subscription);
    if (one.owner && !one.entry->IsComplete()) pending.Add(*one.owner, [one] { (*one.callback)(*one.entry); });
  }
  pending();
}

AnimationsController& AnimationsController::PlaySound(bool loop, const std::string& soundName) {
  // Each track has the audio source with the same index; a track beyond the list stays silent.
  if (trackIndex_ >= 0 && trackIndex_ < static_cast<int>(audioSources.size()))
    PlaySound(loop, audioSources[static_cast<std::size_t>(trackIndex_)].get(), soundName);
  return *this;
}
AnimationsController& AnimationsController::PlaySound(bool loop, AudioSource* source, const std::string& soundName) {
  auto* sounds = Sounds::SoundsController::instance.get();
  if (!source || !sounds) return *this;
  // Without a name of its own the sound is found by prefix and animation name, so it must be filed
  // under exactly that combination.
  const std::string name = soundName.empty() ? SkeletonSounds::SOUND_EVENT_PREFIX + soundsPrefix + animationName_ : soundName;
  if (sounds->SoundExists(name)) {
    // Starts as far in as the animation did: with a start time of 1.5 seconds, the sound begins
    // there too.
    sounds->PlayOnce(name, loop, source, currentStartTime_);
  } else {
    Log::MessageFormat(LogArea::Sounds, "Sound with name {0} not found!", name, Colors::red);
    // Otherwise the sound of the animation before would run on under this one.
    source->Stop();
  }
  return *this;
}
AnimationsController& AnimationsController::UpdateSkeleton(float step) {
  InitializeSkeleton();
  skeletonAnimation_->Update(step);
  return *this;
}

// --- tracks -------------------------------------------------------------------------------------

void AnimationsController::SetEmptyAnimation(int track, float mixDuration) {
  InitializeSkeleton();
  const Entry playing = State().Current(track);
  // A track that is already empty is left alone, so repeated calls do not start the mix over.
  if (playing && playing->IsEmpty()) return;
  State().SetEmpty(track, mixDuration);
  if (ShouldSync()) syncedSkeleton->State().SetEmpty(track, mixDuration);
}
void AnimationsController::ResetTrack(int track) {
  InitializeSkeleton();
  State().SetEmpty(track, DEFAULT_MIX_DURATION);
  State().Clear(track);
  if (!ShouldSync()) return;
  syncedSkeleton->State().SetEmpty(track, DEFAULT_MIX_DURATION);
  syncedSkeleton->State().Clear(track);
}
void AnimationsController::StopAnimationOnTrack(int track) {
  InitializeSkeleton();
  State().Clear(track);
  if (ShouldSync()) syncedSkeleton->State().Clear(track);
}
void AnimationsController::SetToSetupPose() {
  InitializeSkeleton();
  skeletonAnimation_->Pose().ToSetupPose();
  if (ShouldSync()) syncedSkeleton->Pose().ToSetupPose();
}
void AnimationsController::Unsubscribe() {
  // Only the completion callback goes; one set with SetOnInterrupt stays.
  if (currentAnimation_) currentAnimation_->onComplete.Remove(latestComplete_);
}

// --- looks and speed ----------------------------------------------------------------------------

void AnimationsController::SetSkin(const std::string& name) {
  InitializeSkeleton();
  currentSkin_ = name;
  if (skeletonAnimation_->Pose().SkinName() == name) return;
  const auto wear = [&](engine::WorldSkeleton& skeleton) {
    skeleton.Pose().SetSkin(name);
    skeleton.Pose().ToSetupPose();
  };
  wear(*skeletonAnimation_);
  // Does not ask ShouldSync: a second skeleton that is hidden now would otherwise appear later in
  // the old skin.
  if (syncedSkeleton) wear(*syncedSkeleton);
}
void AnimationsController::SetColor(Color color) {
  InitializeSkeleton();
  skeletonAnimation_->Pose().color = color;
}
void AnimationsController::SetColor(Color color, const std::vector<std::string>& slots) {
  InitializeSkeleton();
  // Slots that this skeleton lacks are passed over, so one list can serve several skeletons.
  for (const std::string& slot : slots)
    if (skeletonAnimation_->Pose().FindSlot(slot) >= 0) skeletonAnimation_->Pose().SetSlotColor(slot, color);
}
void AnimationsController::SetAlpha(float alpha) {
  InitializeSkeleton();
  skeletonAnimation_->Pose().color.a = Clamp01(alpha);
}
float AnimationsController::GetAlpha() {
  InitializeSkeleton();
  return skeletonAnimation_->Pose().color.a;
}
void AnimationsController::SetTimeScale(float value) {
  InitializeSkeleton();
  // Kept between 0 and 1, so this can slow down but not speed up: 2 becomes 1.
  // SetCurrentTrackTimeScale has no such limit.
  skeletonAnimation_->timeScale = Clamp01(value);
  if (syncedSkeleton) syncedSkeleton->timeScale = Clamp01(value);
}
float AnimationsController::GetTimeScale() {
  InitializeSkeleton();
  return skeletonAnimation_->timeScale;
}
void AnimationsController::SetCurrentTrackTimeScale(float speed) {
  if (currentAnimation_) currentAnimation_->speed = speed;
}
void AnimationsController::PauseAnimations() {
  InitializeSkeleton();
  // Stops the animation state and leaves timeScale alone, so a slowdown from SetTimeScale still
  // holds after UnpauseAnimations.
  State().speed = 0;
}
void AnimationsController::UnpauseAnimations() {
  InitializeSkeleton();
  State().speed = 1;
}
void AnimationsController::SetMaskInteraction(engine::MaskUse use) {
  InitializeSkeleton();
  skeletonAnimation_->mask = use;
}

// --- queries ------------------------------------------------------------------------------------

bool AnimationsController::IsAnimationPlaying(int track, const std::string& name) {
  InitializeSkeleton();
  const Entry playing = State().Current(track);
  // A single run that has ended no longer counts, though GetCurrentAnimationName may still give
  // its name.
  return playing && !playing->IsComplete() && playing->name == name;
}
// True until the blend has run its length: 0.05 of 0.2 seconds is mixing, and a blend of length 0
// never is.
bool AnimationsController::IsMixing() const { return currentAnimation_ && currentAnimation_->mixTime < currentAnimation_->mixDuration; }
float AnimationsController::GetAnimationDuration(const std::string& name) {
  InitializeSkeleton();
  // Without skeleton data the length is 0, and Set then clamps any start time to 0.
  return skeletonAnimation_->skeleton ? skeletonAnimation_->skeleton->Duration(name) : 0;
}
bool AnimationsController::AnimationExists(const std::string& name) {
  InitializeSkeleton();
  return skeletonAnimation_->skeleton && skeletonAnimation_->skeleton->FindAnimation(name);
}
std::string AnimationsController::GetCurrentAnimationName() { return GetCurrentAnimationName(0); }
std::string AnimationsController::GetCurrentAnimationName(int track) {
  InitializeSkeleton();
  const Entry playing = State().Current(track);
  return playing ? playing->name : "";
}
engine::WorldSkeleton* AnimationsController::GetSkeletonAnimation() {
  InitializeSkeleton();
  return skeletonAnimation_.get();
}

Subscription AnimationsController::AddEventHandleCallback(Tracked& owner, EventCallback callback) {
  InitializeSkeleton();
  return State().onEvent.Add(owner, std::move(callback));
}
void AnimationsController::RemoveEventHandleCallback(Subscription callback) {
  // Without a skeleton nothing can have been added, so none is initialized just to remove a
  // callback.
  if (skeletonAnimation_) State().onEvent.Remove(callback);
}

// Nothing is set before the wait begins: a routine that has ended meanwhile plays nothing any more.
engine::Wait PlayedOnce(AnimationsController& control, std::string name, float duration, int track) {
  // Held as a Ref, since the controller may be destroyed before the wait begins.
  const auto play = [control = Ref(&control), name = std::move(name), duration, track](std::function<void()> resume) {
    if (!control) return;
    // If the same animation is already playing on the track, it is kept, and the wait lasts only
    // for the rest of it.
    control->SetAnimation(name, track);
    // A duration of 0 or less keeps the animation's own speed.
    if (duration > 0) control->SetDuration(duration);
    control->SetOnComplete(*control, [resume = std::move(resume)](auto&) { resume(); });
  };
  return engine::Completion(play);
}
