/*
 * Connects pieces of the game's own screens to the club through its signals and its platform
 * setting. One component slides an element between two places, two open the club's own tab, and
 * one follows the platform setting. Those that subscribe in OnEnabled keep a token and hand it
 * back in OnDisabled, so enabling them again does not stack up handlers.
 */
#include "kit/club/bars/game_side.h"

#include "kit/club/data/subscription_data_config.h"
#include "kit/club/subscription_root.h"

using namespace Quillon::Subscription;

REGISTER_COMPONENT(DisablerOnSubscriptionTab);
REGISTER_COMPONENT(CustomSubscriptionButton).Operation("OnClickOpenPanel", &CustomSubscriptionButton::OnClickOpenPanel);
REGISTER_COMPONENT(ShopSubscriptionButton).Operation("OnClickOpenPanel", &ShopSubscriptionButton::OnClickOpenPanel);
REGISTER_COMPONENT(UI::DisableOnSubscriptionDisabled);

// --- makes room ---------------------------------------------------------------------------------

void DisablerOnSubscriptionTab::OnFirstRun() {
  if (subscriptionMenuButton) subscriptionMenuButton->OnClick.Add(*this, [this](auto&) { DisableObject(); });
  // Both this signal and the next can bring the element back; isHidden_ lets only the first of
  // them start a slide.
  SubscriptionRoot::PlayButtonClicked.Add(*this, [this] { EnableObject(); });
  SubscriptionRoot::OnClosed.Add(*this, [this] { EnableObject(); });
}

void DisablerOnSubscriptionTab::DisableObject() {
  if (!IsThere()) return;
  isHidden_ = true;
  Slide(showPos, hidePos);
}
void DisablerOnSubscriptionTab::EnableObject() {
  // The order matters: while the element is inactive the exchange is not reached, so isHidden_
  // survives for a later signal.
  if (!IsThere() || !std::exchange(isHidden_, false)) return;
  Slide(hidePos, showPos);
}
bool DisablerOnSubscriptionTab::IsThere() const { return rectTransform && rectTransform->object().IsActiveInHierarchy(); }

// Never beyond either place, however far the curve swings.
void DisablerOnSubscriptionTab::Slide(engine::Vec2 from, engine::Vec2 to) {
  engine::Rectangle& element = *rectTransform;
  // A slide that is still running would write the same position as the new one.
  engine::Tweens::Cancel(element.object());
  // A curve value of -0.1 counts as 0, and 1.1 as 1.
  const auto move = [&element, from, to](float part) { element.SetPosition(engine::Lerp(from, to, engine::Clamp01(part))); };
  engine::Tweens::Value(element, 0, 1, openCloseDur, move).SetEase(engine::Ease::InOutBack).SetUnscaled();
}

// --- buttons ------------------------------------------------------------------------------------

void CustomSubscriptionButton::OnFirstRun() { object().SetActive(SubscriptionDataConfig::subscriptionEnabledOnPlatform()); }
void CustomSubscriptionButton::OnClickOpenPanel() {
  SubscriptionRoot::Open(ContentTabType::QuillClub, SubscriptionButtonPlacement::none, openFrom);
}

namespace Quillon::Subscription {

void ShopSubscriptionButton::OnEnabled() {
  onLoad_ = SubscriptionDataConfig::onLoad.Add(*this, [this] { ShowAll(); });
  // The data may have been loaded before this was enabled, so it does not wait for the signal.
  ShowAll();
}
void ShopSubscriptionButton::OnDisabled() { SubscriptionDataConfig::onLoad.Remove(onLoad_); }
void ShopSubscriptionButton::ShowAll() {
  object().SetActive(true);
  for (const auto& entry : subscriptionContentButtons) engine::SetActive(entry, true);
}
void ShopSubscriptionButton::OnClickOpenPanel(std::string openFrom) {
  SubscriptionRoot::Open(ContentTabType::QuillClub, SubscriptionButtonPlacement::none, openFrom);
}

namespace UI {

void DisableOnSubscriptionDisabled::OnEnabled() {
  // The listener goes when this component is disabled, so if it sat inside objectToDisable it
  // would switch itself off and miss the signal to come back.
  changed_ = SubscriptionDataConfig::SubscriptionEnabledChanged.Add(*this, [this](bool on) { engine::SetActive(objectToDisable, on); });
  engine::SetActive(objectToDisable, SubscriptionDataConfig::subscriptionEnabledOnPlatform());
}
void DisableOnSubscriptionDisabled::OnDisabled() { SubscriptionDataConfig::SubscriptionEnabledChanged.Remove(changed_); }

}  // namespace UI

}  // namespace Quillon::Subscription
