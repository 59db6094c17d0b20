/*
 * Declares the controller for interface skeletons, whose setters return the controller so that
 * calls can be chained. They share one remembered entry, which SetAnimation replaces and the
 * modifiers change; without an entry the modifiers leave things as they are. Enabling the
 * component makes the skeleton ready, and callers that come earlier cause the same through the
 * methods they use.
 */
#pragma once
// AnimationsControllerUI: the same for skeletons inside the interface (see AnimationsController), with less: no mirrored
// skeleton, one callback of each kind, nothing pending at a change of scene. A completion callback stays with its entry when
// that is replaced.

#include "game/core/skeleton/animations_controller.h"

class AnimationsControllerUI : public Component {
 public:
  static constexpr float DEFAULT_MIX_DURATION = 0.25f;
  std::vector<Ref<AudioSource>> audioSources;
  bool ignoreSounds = false;
  FIELDS(audioSources, ignoreSounds)

  void OnEnabled() override { InitializeSkeleton(); }
  void InitializeSkeleton();

  AnimationsControllerUI& SetAnimation(const std::string& name, int track, bool dontBlend = false);
  AnimationsControllerUI& SetAnimation(const std::string& name, int track, float startTime, bool dontBlend = false);
  AnimationsControllerUI& SetLoop();
  AnimationsControllerUI& SetDuration(float seconds);
  AnimationsControllerUI& SetOnComplete(Tracked& owner, EntryCallback callback);
  AnimationsControllerUI& SetOnInterrupt(Tracked& owner, EntryCallback callback);
  AnimationsControllerUI& PlaySound(bool loop, const std::string& soundName = "");
  AnimationsControllerUI& PlaySound(bool loop, AudioSource* source, const std::string& soundName = "");

  engine::InterfaceSkeleton* UpdateSkeleton();
  engine::InterfaceSkeleton* GetSkeletonGraphic();
  void SetEmptyAnimation(int track, float mixDuration = DEFAULT_MIX_DURATION);
  void StopAnimationOnTrack(int track);
  void SetToSetupPose();
  void SetSkin(const std::string& name);
  bool HasSkin(const std::string& name);
  const std::string& GetCurrentSkinName();
  void PauseAnimations() { SetStateSpeed(0); }
  void UnpauseAnimations() { SetStateSpeed(1); }
  float GetTimeScale();
  void SetTimeScale(float value);

  float GetAnimationDuration(const std::string& name);
  std::string GetCurrentAnimationName();
  bool IsAnimationPlaying(int track, const std::string& name);
  // Looks only at the entry set last, not at other tracks: 0.1 into a mix of 0.25 gives true, 0.25
  // gives false.
  bool IsMixing() const { return currentAnimation_ && currentAnimation_->mixTime < currentAnimation_->mixDuration; }
  Subscription AddEventHandleCallback(Tracked& owner, EventCallback callback);
  void RemoveEventHandleCallback(Subscription callback);

 private:
  // True means the animation goes on and its entry is current again; false means the caller has to
  // set it.
  bool KeepPlaying(const std::string& name, int track);
  void SetStateSpeed(float speed);
  engine::AnimationState& State() { return skeletonGraphic_->State(); }

  Ref<engine::InterfaceSkeleton> skeletonGraphic_;
  engine::Entry currentAnimation_;
  // Kept so that a second callback of the same kind replaces the first on an entry instead of
  // joining it.
  Subscription latestComplete_ = 0, latestInterrupt_ = 0;
  std::string animationName_;
  // Track of the last request, used to choose the audio source and to answer
  // GetCurrentAnimationName.
  int trackIndex_ = 0;
};
