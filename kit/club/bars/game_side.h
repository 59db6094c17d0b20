#pragma once
// What ties the game's own screens to the club: elements that make room while it opens, buttons that lead to its own tab, and things that
// are only there where the club is offered.

#include <vector>

#include "engine/engine.h"
#include "kit/club/bars/menu_button.h"

// Slides an element out of the way when the menu button opens the club, and back when the player returns to the game.
class DisablerOnSubscriptionTab : public engine::Component {
 public:
  engine::Ref<Quillon::Subscription::UI::SubscriptionMenuButton> subscriptionMenuButton;
  engine::Ref<engine::Rectangle> rectTransform;
  engine::Vec2 hidePos{0, 0}, showPos{0, 0};
  float openCloseDur = 0.4f;
  FIELDS(subscriptionMenuButton, rectTransform, hidePos, showPos, openCloseDur)
  void OnFirstRun() override;

 private:
  void DisableObject();
  void EnableObject();
  bool IsThere() const;
  void Slide(engine::Vec2 from, engine::Vec2 to);
  bool isHidden_ = false;
};

// For scenes that place the club's button themselves; where there is a HUD, that does.
class CustomSubscriptionButton : public engine::Component {
 public:
  std::string openFrom;
  FIELDS(openFrom)
  void OnFirstRun() override;
  void OnClickOpenPanel();
};

namespace Quillon::Subscription {

// In the shop, with the entries that belong to the club.
class ShopSubscriptionButton : public engine::Component {
 public:
  static constexpr const char* OPEN_FROM = "shop";
  std::vector<engine::Ref<engine::Object>> subscriptionContentButtons;
  FIELDS(subscriptionContentButtons)
  void OnEnabled() override;
  void OnDisabled() override;
  void OnClickOpenPanel(std::string openFrom);

 private:
  void ShowAll();
  engine::Subscription onLoad_ = 0;
};

namespace UI {

class DisableOnSubscriptionDisabled : public engine::Component {
 public:
  engine::Ref<engine::Object> objectToDisable;
  FIELDS(objectToDisable)
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  engine::Subscription changed_ = 0;
};

}  // namespace UI

}  // namespace Quillon::Subscription
