/*
 * Steers a skeleton inside the interface by turning named requests into entries on the tracks of
 * its animation state. Setting an animation stores the entry, its name and its track, and the
 * chained modifiers and sounds then work on those stored values, so they belong directly after the
 * set. The skeleton is looked up on first need, and most calls make it ready themselves. A few
 * only look at what is there and do nothing, or answer false, while no skeleton has been touched.
 */
#include "game/core/skeleton/animations_controller_ui.h"

#include "game/core/sound/skeleton_sounds.h"
#include "game/core/sound/sounds_controller.h"

REGISTER_COMPONENT(AnimationsControllerUI).Priority(-20);

using engine::Entry;
using engine::TrackEntry;

namespace {
constexpr Decor::Theme kThemesOfPanels[] = {Decor::Theme::Default, Decor::Theme::Cash1, Decor::Theme::Special1};
}

void AnimationsControllerUI::InitializeSkeleton() {
  // This guard also ends a recursion: AddEventHandleCallback below calls InitializeSkeleton again,
  // and finds the skeleton already stored. It keeps the sound events from being subscribed twice.
  if (skeletonGraphic_) return;
  skeletonGraphic_ = Get<engine::InterfaceSkeleton>();
  if (!skeletonGraphic_) throw std::runtime_error("AnimationsControllerUI on '" + Name() + "' has no skeleton beside it");
  skeletonGraphic_->Initialize();
  // Read only while the skeleton is made ready; switching ignoreSounds later neither adds nor
  // removes the subscription.
  if (ignoreSounds) return;
  AddEventHandleCallback(*this, [this](TrackEntry&, const engine::SkeletonEvent& event) {
    SkeletonSounds::HandleEvent(event.name, GetCurrentSkinName(), kThemesOfPanels, audioSources, *this, true);
  });
}

bool AnimationsControllerUI::KeepPlaying(const std::string& name, int track) {
  InitializeSkeleton();
  // Name and track are stored before the test, so a PlaySound chained to a repeated request still
  // picks the right sound and source.
  animationName_ = name;
  trackIndex_ = track;
  // An entry that has completed does not count as playing, so asking for the same name again
  // starts it anew.
  if (!IsAnimationPlaying(track, name)) return false;
  currentAnimation_ = State().Current(track);
  return true;
}

// Without blending the setup pose shows now, the new animation from the next update on.
AnimationsControllerUI& AnimationsControllerUI::SetAnimation(const std::string& name, int track, bool dontBlend) {
  if (KeepPlaying(name, track)) return *this;
  if (dontBlend) State().Clear(track), SetToSetupPose(), skeletonGraphic_->Update(0);
  currentAnimation_ = State().Set(track, name, false);
  return *this;
}
AnimationsControllerUI& AnimationsControllerUI::SetAnimation(const std::string& name, int track, float startTime, bool dontBlend) {
  if (KeepPlaying(name, track)) return *this;
  if (dontBlend) State().Clear(track), SetToSetupPose();
  const Entry set = State().Set(track, name, false);
  // Clamped to the length of the animation: with 2 seconds, a start of 5 becomes 2 and a start of
  // -1 becomes 0.
  set->trackTime = Clamp(startTime, 0.0f, GetAnimationDuration(name));
  currentAnimation_ = set;
  // Comes after the start time is set, so the picture shows the new animation at that time at
  // once, unlike the overload above.
  if (dontBlend) skeletonGraphic_->Update(0);
  return *this;
}

AnimationsControllerUI& AnimationsControllerUI::SetLoop() {
  if (currentAnimation_) currentAnimation_->loop = true;
  return *this;
}
AnimationsControllerUI& AnimationsControllerUI::SetDuration(float seconds) {
  // Speed is length over wanted time: a 2 second animation asked to last 0.5 runs at 4. The lower
  // bound avoids division by zero, and an entry without length keeps its speed.
  if (currentAnimation_ && currentAnimation_->end > 0) currentAnimation_->speed = currentAnimation_->end / std::max(seconds, 0.001f);
  return *this;
}
AnimationsControllerUI& AnimationsControllerUI::SetOnComplete(Tracked& owner, EntryCallback callback) {
  if (!currentAnimation_) return *this;
  currentAnimation_->onComplete.Remove(latestComplete_);
  latestComplete_ = currentAnimation_->onComplete.Add(owner, std::move(callback));
  return *this;
}
AnimationsControllerUI& AnimationsControllerUI::SetOnInterrupt(Tracked& owner, EntryCallback callback) {
  if (!currentAnimation_) return *this;
  currentAnimation_->onInterrupt.Remove(latestInterrupt_);
  latestInterrupt_ = currentAnimation_->onInterrupt.Add(owner, std::move(callback));
  return *this;
}

AnimationsControllerUI& AnimationsControllerUI::PlaySound(bool loop, const std::string& soundName) {
  // Source i serves track i; with two sources, track 2 makes no sound.
  if (trackIndex_ >= 0 && trackIndex_ < static_cast<int>(audioSources.size()))
    PlaySound(loop, audioSources[static_cast<std::size_t>(trackIndex_)].get(), soundName);
  return *this;
}
AnimationsControllerUI& AnimationsControllerUI::PlaySound(bool loop, AudioSource* source, const std::string& soundName) {
  auto* sounds = Sounds::SoundsController::instance.get();
  if (!source || !sounds) return *this;
  const std::string name = soundName.empty() ? SkeletonSounds::SOUND_EVENT_PREFIX + animationName_ : soundName;
  // A name without a sound stops the source, so the sound of the previous animation does not run
  // on under this one.
  if (sounds->SoundExists(name)) sounds->PlayOnce(name, loop, source, 0);
  else source->Stop();
  return *this;
}

engine::InterfaceSkeleton* AnimationsControllerUI::GetSkeletonGraphic() {
  InitializeSkeleton();
  return skeletonGraphic_.get();
}
engine::InterfaceSkeleton* AnimationsControllerUI::UpdateSkeleton() {
  GetSkeletonGraphic()->Update(0);
  return skeletonGraphic_.get();
}
void AnimationsControllerUI::SetEmptyAnimation(int track, float mixDuration) {
  InitializeSkeleton();
  const Entry playing = State().Current(track);
  // A track that is already empty is left alone, so repeated calls do not restart the fade.
  if (!playing || !playing->IsEmpty()) State().SetEmpty(track, mixDuration);
}
void AnimationsControllerUI::StopAnimationOnTrack(int track) {
  if (skeletonGraphic_) State().Clear(track);
}
void AnimationsControllerUI::SetToSetupPose() { GetSkeletonGraphic()->Pose().ToSetupPose(); }
void AnimationsControllerUI::SetSkin(const std::string& name) {
  InitializeSkeleton();
  // Returning early matters for the pose: asking for the skin already worn would otherwise throw
  // it back to the setup pose.
  if (GetCurrentSkinName() == name) return;
  skeletonGraphic_->Pose().SetSkin(name);
  skeletonGraphic_->Pose().ToSetupPose();
}
bool AnimationsControllerUI::HasSkin(const std::string& name) {
  const auto& data = GetSkeletonGraphic()->skeleton;
  return data && data->FindSkin(name);
}
const std::string& AnimationsControllerUI::GetCurrentSkinName() { return GetSkeletonGraphic()->Pose().SkinName(); }
// Whoever pauses a skeleton that nobody has touched yet only makes it ready.
void AnimationsControllerUI::SetStateSpeed(float speed) {
  // This is the speed of the animation state, apart from the skeleton's timeScale, so pausing and
  // resuming leave a slowed skeleton slowed.
  if (skeletonGraphic_) State().speed = speed;
  else InitializeSkeleton();
}
float AnimationsControllerUI::GetTimeScale() { return GetSkeletonGraphic()->timeScale; }
// Can slow down but not speed up: 2 becomes 1, and negative values become 0.
void AnimationsControllerUI::SetTimeScale(float value) { GetSkeletonGraphic()->timeScale = Clamp01(value); }

float AnimationsControllerUI::GetAnimationDuration(const std::string& name) {
  const auto& data = GetSkeletonGraphic()->skeleton;
  return data ? data->Duration(name) : 0;
}
std::string AnimationsControllerUI::GetCurrentAnimationName() {
  InitializeSkeleton();
  // Asks the track itself rather than animationName_, since the track may have been emptied or
  // cleared since the last request.
  const Entry playing = State().Current(trackIndex_);
  return playing ? playing->name : "";
}
bool AnimationsControllerUI::IsAnimationPlaying(int track, const std::string& name) {
  const Entry playing = skeletonGraphic_ ? State().Current(track) : nullptr;
  return playing && !playing->IsComplete() && playing->name == name;
}
Subscription AnimationsControllerUI::AddEventHandleCallback(Tracked& owner, EventCallback callback) {
  InitializeSkeleton();
  return State().onEvent.Add(owner, std::move(callback));
}
void AnimationsControllerUI::RemoveEventHandleCallback(Subscription callback) {
  if (skeletonGraphic_) State().onEvent.Remove(callback);
}
