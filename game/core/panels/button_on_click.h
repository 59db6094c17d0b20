#pragma once
// The common feel of all buttons. A button shrinks while it is pressed and springs back, also while the game is paused. Its touch
// area keeps the button's rest size, so a finger that slides a little still releases on it.

#include "game/core/places.h"
#include "game/core/words.h"

class Pulsate;

class SpringyButton : public Component {
 public:
  static constexpr const char* CLICK_SOUND_NAME = "Click";
  static constexpr float SCALE_DURATION = 0.25f, DEFAULT_SCALE_DOWN_PERCENT = 20;

  bool animateScale = true;
  bool overrideScaleDownPercent = false;
  float scaleDownPercent = 0;
  Ref<Object> scaleTarget;  // what shrinks; none: the button's own object
  FIELDS(animateScale, overrideScaleDownPercent, scaleDownPercent, scaleTarget)

  void OnDisabled() override;
  void OnPointerDown(PointerEvent&) override;
  void OnPointerUp(PointerEvent&) override;
  void AnimateScale(Vec3 target, bool pulsateState);
  void CounterScaleClickBounds(Vec3 counterScaleTarget);
  virtual void SetPulsateState(bool active) = 0;

 protected:
  Object& ScaleTarget() const { return scaleTarget ? *scaleTarget : object(); }
  Vec3 initialScale_{1, 1, 1};
  Ref<Object> clickBounds_;
  Ref<Pulsate> pulsate_;

 private:
  int tweenId_ = 0;
  bool pressed_ = false;
};

// An interface button: clicks audibly and can load a scene.
class ButtonOnClick : public SpringyButton {
 public:
  bool overrideScaleTarget = false;  // without it the scale target doesn't count
  bool useCustomClickBounds = false;
  Ref<Object> customClickBounds;
  bool useCustomClickBoundsSize = false;
  Vec2 customClickBoundsSize{0, 0};
  bool loadScene = false;
  Scenes scene = Scenes::Quillon_Intro;
  Asset<Sprite> pressedSprite;  // the button's picture under the finger; none: no other one
  MORE_FIELDS(SpringyButton, overrideScaleTarget, useCustomClickBounds, customClickBounds, useCustomClickBoundsSize, customClickBoundsSize,
              loadScene, scene, pressedSprite)

  void OnCreated() override;
  void OnDisabled() override;
  void OnPointerDown(PointerEvent&) override;
  void OnPointerUp(PointerEvent&) override;

  void InitializeScale(Vec3 scale);  // the rest scale; only the first call counts
  void SetPulsateState(bool active) override;
  void OnClick();

 private:
  void CreateClickBounds();
  void ShowPressed(bool pressed);
  bool initializedScale_ = false;
  Ref<Button> btn_;
};

// A button that stands in the world and is touched through a box.
class WorldSpaceButton : public SpringyButton {
 public:
  Signal<> eventOnClick;
  MORE_FIELDS(SpringyButton, eventOnClick)

  WorldSpaceButton() { scaleDownPercent = DEFAULT_SCALE_DOWN_PERCENT; }
  void OnCreated() override;
  void OnPointerClick(PointerEvent&) override;
  virtual void OnClick() { eventOnClick(); }
  void SetPulsateState(bool active) override;
};
