#pragma once
// ButtonOnClick: the common feel of the interface's buttons. A button shrinks while it is pressed and springs back, clicks
// audibly, and can load a scene. Its touch area keeps the button's rest size, so a finger that slides a little still releases on
// it.

#include "game/core/places.h"
#include "game/core/words.h"

class Pulsate;

class ButtonOnClick : public Component {
 public:
  static constexpr const char* CLICK_SOUND_NAME = "Click";
  static constexpr float SCALE_DURATION = 0.25f, DEFAULT_SCALE_DOWN_PERCENT = 20;

  bool animateScale = true;
  bool overrideScaleDownPercent = false;
  float scaleDownPercent = 0;
  bool overrideScaleTarget = false;
  Ref<Object> scaleTarget;
  bool useCustomClickBounds = false;
  Ref<Object> customClickBounds;
  bool useCustomClickBoundsSize = false;
  Vec2 customClickBoundsSize{0, 0};
  bool loadScene = false;
  Scenes scene = Scenes::Quillon_Intro;
  FIELDS(animateScale, overrideScaleDownPercent, scaleDownPercent, overrideScaleTarget, scaleTarget, useCustomClickBounds,
         customClickBounds, useCustomClickBoundsSize, customClickBoundsSize, loadScene, scene)

  void OnCreated() override;
  void OnDisabled() override;
  void OnPointerDown(PointerEvent&) override;
  void OnPointerUp(PointerEvent&) override;

  void InitializeScale(Vec3 scale);  // the rest scale; only the first call counts
  void SetReducedScaleSize();
  static float GetDefaultScalePercent() { return DEFAULT_SCALE_DOWN_PERCENT; }
  void SetPulsateState(bool active);
  void AnimateScale(Vec3 target, bool pulsateState);
  void CounterScaleClickBounds(Vec3 counterScaleTarget);
  void OnClick();

 private:
  void CreateClickBounds();
  Object& ScaleTarget() const { return overrideScaleTarget && scaleTarget ? *scaleTarget : object(); }

  int tweenId_ = 0;
  bool initializedScale_ = false;
  Vec3 initialScale_{1, 1, 1}, reducedScale_{0.8f, 0.8f, 0.8f};
  Ref<Object> clickBounds_;
  Ref<Button> btn_;
  Ref<Pulsate> pulsate_;
};

// The same feel for a button that stands in the world and is touched through a box.
class WorldSpaceButton : public Component {
 public:
  bool animateScale = true;
  bool overrideScaleDownPercent = false;
  float scaleDownPercent = 20;
  Ref<Object> scaleTarget;
  Signal<> eventOnClick;
  FIELDS(animateScale, overrideScaleDownPercent, scaleDownPercent, scaleTarget, eventOnClick)

  void OnCreated() override;
  void OnDisabled() override;
  void OnPointerClick(PointerEvent&) override;
  void OnPointerDown(PointerEvent&) override;
  void OnPointerUp(PointerEvent&) override;
  virtual void OnClick() { eventOnClick(); }
  void AnimateScale(Vec3 target, bool pulsateState);
  void CounterScaleClickBounds(Vec3 counterScaleTarget);
  void SetPulsateState(bool active);

 private:
  Object& ScaleTarget() const { return scaleTarget ? *scaleTarget : object(); }
  int tweenId_ = 0;
  Vec3 initialScale_{1, 1, 1};
  Ref<Pulsate> pulsate_;
  Ref<Object> clickBounds_;
};
