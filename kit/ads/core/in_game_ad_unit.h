#pragma once
// InGameAdUnit: a surface in a scene that an ad network may paint on; InGameAdUnitClickHandler passes taps on it to whoever listens.
// For apps with ads in their scenes.

#include "engine/engine.h"
#include "kit/ads/core/ad_service.h"

namespace Quillon {

class InGameAdUnit : public engine::Component {
 public:
  NAMED_ENUM_IN_CLASS(RenderType, UI = 0, Mesh = 1, Sprite = 2)
  NAMED_ENUM_IN_CLASS(Ratio, Box = 0, Portrait = 1, Landscape = 2, WideLandscape = 3)
  enum class State { Disabled = 0, Enabled = 1, ShowingAd = 2 };

  engine::Ref<engine::Object> Placeholder;  // where the ad goes
  RenderType AdRenderType = RenderType::UI;
  Ratio AdRatio = Ratio::Box;
  bool InteractableUnit = true, deactivatePlaceholderRendererOnAwake = true, handleClick = true;
  FIELDS(Placeholder, AdRenderType, AdRatio, InteractableUnit, deactivatePlaceholderRendererOnAwake, handleClick)

  engine::Signal<InGameAdUnit&> InteractEvent;
  engine::Signal<InGameAdUnit&, bool> HandleClickStateChangedEvent;

  bool Show();
  void Interact();
  bool HandleClick() const { return handleClick; }
  void SetHandleClick(bool on);
  State CurrentState() const { return _state; }
  // For services that paint on it.
  void SetShowing(AdService& service);
  void Reset();

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void DeactivatePlaceholderRenderer();
  engine::Ref<AdService> _activeService;
  State _state = State::Disabled;
};

class InGameAdUnitClickHandler : public engine::Component {
 public:
  void OnCreated() override;
  void OnPointerClick(engine::PointerEvent&) override;

 private:
  void SetHandling(bool on);
  engine::Ref<InGameAdUnit> _ad_unit;
  engine::Ref<engine::Component> _collider;
  engine::Ref<engine::Graphic> _graphic;
};

}  // namespace Quillon
