/*
 * Offers a unit to the ad services while it is enabled and brings taps on it to listeners.
 * Enabling registers the unit and asks for an ad; a service that paints on it calls SetShowing,
 * and disabling takes both back. A tap goes from the handler's OnPointerClick through Interact to
 * InteractEvent.
 */
#include "kit/ads/core/in_game_ad_unit.h"

#include "kit/ads/core/ad_services.h"

namespace Quillon {

void InGameAdUnit::OnCreated() {
  if (deactivatePlaceholderRendererOnAwake) DeactivatePlaceholderRenderer();
}
void InGameAdUnit::DeactivatePlaceholderRenderer() {
  if (!Placeholder) return;
  // Only the drawing is switched off; the object itself stays active as the place for the ad.
  if (auto* picture = Placeholder->Get<engine::Renderer>()) picture->SetEnabled(false);
  if (auto* graphic = Placeholder->Get<engine::Graphic>()) graphic->SetEnabled(false);
}

void InGameAdUnit::OnEnabled() {
  AdServices::AddInGameAdUnit(*this);
  // Set before Show, because SetShowing accepts a service only in this state.
  _state = State::Enabled;
  Show();
}
void InGameAdUnit::OnDisabled() {
  AdServices::RemoveInGameAdUnit(*this);
  Reset();
}

bool InGameAdUnit::Show() {
  if (_state == State::ShowingAd) return false;
  // A local value, so the pointer to it is good only until ShowAd returns.
  const AdShowParameters parameters{.in_game_ad_unit = *this};
  return AdServices::ShowAd(AdLocation::KEYWORD_IN_GAME, {}, &parameters);
}
void InGameAdUnit::SetShowing(AdService& service) {
  if (_state != State::Enabled) return;
  _activeService = service;
  _state = State::ShowingAd;
}
void InGameAdUnit::Reset() {
  _activeService = nullptr;
  _state = State::Disabled;
}

void InGameAdUnit::Interact() {
  if (InteractableUnit) InteractEvent(*this);
}
void InGameAdUnit::SetHandleClick(bool on) {
  // Listeners hear of changes only; setting the same value again is silent.
  if (std::exchange(handleClick, on) != on) HandleClickStateChangedEvent(*this, on);
}

// --- taps ---------------------------------------------------------------------------------------

// Fingers meet the rooms' colliders only, so a flat one gets one of those in its place.
static engine::Collider& MakeTouchable(const engine::Collider2D& flat) {
  using Shape = engine::Collider2D::Shape;
  auto& touch = flat.object().Add<engine::Collider>();
  touch.trigger = true;
  if (flat.shape == Shape::Circle) touch.shape = engine::Collider::Shape::Sphere;
  touch.radius = flat.radius;
  engine::Box2 area{-flat.size * 0.5f, flat.size * 0.5f};
  if (flat.shape == Shape::Polygon && !flat.points.empty()) {
    // Starting from the first corner keeps the origin out of the box unless the shape reaches it.
    // Corners (1,0), (5,0) and (5,2) give a middle of (3,1) and a size of 4 by 2; taps inside the
    // box but outside the polygon count too.
    area = {flat.points.front(), flat.points.front()};
    for (const engine::Vec2 corner : flat.points) area = {glm::min(area.min, corner), glm::max(area.max, corner)};
  }
  touch.center = {flat.center + area.Center(), 0};
  touch.size = {area.Size(), 0.01f};
  return touch;
}

void InGameAdUnitClickHandler::OnCreated() {
  _ad_unit = object().GetInParents<InGameAdUnit>();
  if (!_ad_unit) return SetEnabled(false);
  if (_ad_unit->AdRenderType == InGameAdUnit::RenderType::UI) _graphic = Get<engine::Graphic>();
  else if (const auto* flat = Get<engine::Collider2D>()) _collider = MakeTouchable(*flat);
  else _collider = Get<engine::Collider>();
  SetEnabled(_ad_unit->HandleClick());
  _ad_unit->HandleClickStateChangedEvent.Add(*this, [this](InGameAdUnit&, bool on) { SetHandling(on); });
}
void InGameAdUnitClickHandler::SetHandling(bool on) {
  SetEnabled(on);
  if (_collider) _collider->SetEnabled(on);
  // The graphic stays visible and just stops catching taps.
  if (_graphic) _graphic->catchesHits = on;
}
void InGameAdUnitClickHandler::OnPointerClick(engine::PointerEvent&) {
  if (_ad_unit) _ad_unit->Interact();
}

REGISTER_COMPONENT(InGameAdUnit);
REGISTER_COMPONENT(InGameAdUnitClickHandler);

}  // namespace Quillon
