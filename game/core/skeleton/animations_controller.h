#pragma once
// AnimationsController: how game code drives a skeleton that stands in the world. Callers set a named animation on a track and
// chain what belongs to it:
//
//   controller->SetAnimation("child00jump", 0).SetOnComplete(*this, [this](auto&) { Land(); }).SetOnInterrupt(*this, ...);
//
// Callbacks belong to whoever they do their work for, and end with it. A routine waits instead:
//
//   co_await Played(*controller, "child00jump");
//
// Modifiers act on the entry that was set last at the moment of their call. Setting the animation that already plays changes
// nothing, so it may be done every frame. A completion callback dies when its entry is replaced; an interruption callback dies
// when its entry has completed. When a scene starts loading, interruption callbacks that are still pending run once, so
// sequences clean up before the scene goes.

#include <functional>
#include <string>
#include <vector>

#include "game/core/words.h"

using EntryCallback = std::function<void(engine::TrackEntry&)>;
using EventCallback = std::function<void(engine::TrackEntry&, const engine::SkeletonEvent&)>;

class AnimationsController : public Component {
 public:
  static constexpr float DEFAULT_MIX_DURATION = 0.25f;
  static constexpr int NO_SYNC_TRACK = 9;

  std::vector<Ref<AudioSource>> audioSources;  // entry i serves track i; entry 0 also plays the skeleton's sound events
  std::string soundsPrefix;
  bool ignoreSounds = false;
  Ref<engine::WorldSkeleton> syncedSkeleton;  // mirrors the track commands
  FIELDS(audioSources, soundsPrefix, ignoreSounds, syncedSkeleton)

  void OnEnabled() override;
  void OnFirstRun() override;
  void OnDisabled() override;

  // --- set an animation -------------------------------------------------------------------------
  AnimationsController& SetAnimation(const std::string& name, int track, bool dontBlend = false);
  AnimationsController& SetAnimation(const std::string& name, int track, float startTime, bool dontBlend = false);
  AnimationsController& KeepLooping(const std::string& name, int track);  // for whoever asks in every frame: what loops there goes on
  AnimationsController& SetAnimationWithPlaceholder(const std::string& name, int track);  // fades in from nothing

  // --- modifiers of the entry set last ----------------------------------------------------------
  AnimationsController& SetLoop(bool loop = true);
  AnimationsController& SetDuration(float seconds);  // of one pass
  AnimationsController& SetStartTime(float time);
  AnimationsController& SetOnComplete(Tracked& owner, EntryCallback callback);
  AnimationsController& SetOnInterrupt(Tracked& owner, EntryCallback callback);
  AnimationsController& PlaySound(bool loop, const std::string& soundName = "");
  AnimationsController& PlaySound(bool loop, AudioSource* source, const std::string& soundName = "");
  AnimationsController& UpdateSkeleton(float step = 0);

  // --- tracks -----------------------------------------------------------------------------------
  void SetEmptyAnimation(int track, float mixDuration = DEFAULT_MIX_DURATION);
  void ResetTrack(int track);            // reports an interruption, leaves nothing to fade
  void StopAnimationOnTrack(int track);  // at once and silently; the pose stays
  void SetToSetupPose();
  void Unsubscribe();
  void ClearInterrupt(const engine::Entry& entry);

  // --- looks and speed --------------------------------------------------------------------------
  void SetSkin(const std::string& name);
  void SetColor(Color color);
  void SetColor(Color color, const std::vector<std::string>& slots);
  void SetAlpha(float alpha);
  float GetAlpha();
  void SetTimeScale(float value);
  float GetTimeScale();
  void SetCurrentTrackTimeScale(float speed);
  void PauseAnimations();
  void UnpauseAnimations();
  void SetMaskInteraction(engine::MaskUse use);

  // --- queries ----------------------------------------------------------------------------------
  bool IsAnimationPlaying(int track, const std::string& name);
  bool IsMixing() const;
  float GetAnimationDuration(const std::string& name);
  bool AnimationExists(const std::string& name);
  float GetCurrentAnimationDuration() const { return currentAnimation_ ? currentAnimation_->end : 0; }
  float GetCurrentAnimationTimeLeft() const { return currentAnimation_ ? currentAnimation_->end - currentAnimation_->AnimationTime() : 0; }
  std::string GetCurrentAnimationName();
  std::string GetCurrentAnimationName(int track);
  engine::WorldSkeleton* GetSkeletonAnimation();
  const engine::Entry& CurrentEntry() const { return currentAnimation_; }

  Subscription AddEventHandleCallback(Tracked& owner, EventCallback callback);
  void RemoveEventHandleCallback(Subscription callback);

  void InitializeSkeleton();
  void ForcedInitializeSkeleton();

 private:
  struct Interrupt {
    engine::Entry entry;
    Subscription subscription;
    Ref<Tracked> owner;
    std::shared_ptr<EntryCallback> callback;
  };
  bool ShouldSync() const;
  AnimationsController& Set(const std::string& name, int track, std::optional<float> startTime, bool dontBlend);
  bool KeepPlaying(const std::string& name, int track);
  void CallOnInterrupt();
  engine::AnimationState& State() { return skeletonAnimation_->State(); }

  Ref<engine::WorldSkeleton> skeletonAnimation_;
  engine::Entry currentAnimation_;
  Subscription latestComplete_ = 0, startLoading_ = 0;
  std::vector<Interrupt> interrupts_;  // pending, in the order they were set
  std::string animationName_, currentSkin_;
  float currentStartTime_ = 0;
  int trackIndex_ = 0;
};

engine::Wait PlayedOnce(AnimationsController& control, std::string name, float duration, int track);

// Plays an animation once and waits for its end; a duration stretches it. If another one replaces it, the waiting routine ends.
template <class Name>
engine::Wait Played(AnimationsController& control, Name&& name, float duration = 0, int track = 0) {
  engine::CheckNamed<Name>();
  return PlayedOnce(control, std::string(name), duration, track);
}
