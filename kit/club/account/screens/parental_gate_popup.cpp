/*
 * Asks for a year of birth and reports one yes or no. Open stores the caller's callback in the
 * gate, the number buttons fill inputYear_, and the last digit leads to Decide, which answers and
 * closes. The blocker popup covers the time between the request and the creation of the gate.
 */
#include "kit/club/account/screens/parental_gate_popup.h"

#include "kit/club/subscription_root.h"
#include "kit/club/subscription_utils.h"
#include "kit/club/texts/subscription_sounds.h"
#include "kit/club/ui/overlays/loading_popup.h"
#include "kit/core/app_config.h"
#include "kit/core/subscription_facade.h"
#include "kit/core/system_utils.h"

namespace Quillon::Subscription {

namespace UI {

REGISTER_COMPONENT(ParentalGateInputDisplayView);
REGISTER_COMPONENT(ParentalGateInputDisplayController);

void ParentalGateInputDisplayView::DisplayInput(const std::string& character) {
  if (dot) dot->object().SetActive(character.empty());
  if (text) text->Set(character);
}

void ParentalGateInputDisplayController::DisplayInput(const std::string& input) {
  for (std::size_t i = 0; i < views.size(); ++i)
    if (views[i]) views[i]->DisplayInput(i < input.size() ? input.substr(i, 1) : "");
}

}  // namespace UI

namespace Popups {

REGISTER_COMPONENT(SubscriptionParentalGatePopup)
    .Operation("NumberButtonClicked", &SubscriptionParentalGatePopup::NumberButtonClicked)
    .Operation("DeleteButtonClicked", &SubscriptionParentalGatePopup::DeleteButtonClicked);

static constexpr std::size_t kDigits = 4;

// The clock of a device that a child has played with may say anything; the kit's record tells at least when it was made.
static int CurrentYear() {
  // Without a record, or with a blank one, the year comes from the device's clock after all.
  const bool isDated = AppConfig::info && !engine::Trim(AppConfig::info->updated_readable).empty();
  return (isDated ? SystemUtils::DateTimeParse(AppConfig::info->updated_readable) : engine::DateTime::NowLocal()).year;
}

void SubscriptionParentalGatePopup::Open(std::function<void(bool passed)> onCompleted) {
  BlockerPopup::Open();
  auto* gate = SubscriptionPopup::Open<SubscriptionParentalGatePopup>("SubscriptionParentalGatePopup");
  if (gate) return void(gate->parentalGateComplete_ = std::move(onCompleted));
  // The gate couldn't be opened, so OnCreated won't lift the blocker; it is lifted here, and the
  // caller gets a no instead of waiting.
  BlockerPopup::Disable();
  onCompleted(false);
}

void SubscriptionParentalGatePopup::OnCreated() {
  BlockerPopup::Disable();
  currentYear_ = CurrentYear();
  ShowInput();
}

void SubscriptionParentalGatePopup::OnEnabled() {
  SubscriptionPopup::OnEnabled();
  // The gate takes the present value and leaves the next one for whatever opens later: at 200 it
  // lies on 200 and the counter moves to 201.
  if (rootCanvas) rootCanvas->order = SubscriptionUtils::CanvasSortOrder++;  // also above what opened in answer to this one
}

void SubscriptionParentalGatePopup::ShowInput() {
  if (inputDisplayController) inputDisplayController->DisplayInput(inputYear_);
}

void SubscriptionParentalGatePopup::NumberButtonClicked(int number) {
  // After the last digit the gate is closing; further clicks must not alter a year that has been
  // judged.
  if (inputYear_.size() >= kDigits || IsClosing()) return;
  inputYear_ += std::to_string(number);
  ShowInput();
  if (inputYear_.size() == kDigits) Decide();
}

void SubscriptionParentalGatePopup::DeleteButtonClicked() {
  if (inputYear_.empty() || IsClosing()) return;
  inputYear_.pop_back();
  ShowInput();
}

void SubscriptionParentalGatePopup::Decide() {
  const int age = currentYear_ - std::stoi(inputYear_);
  // Both limits count as passed. In 2024, 1990 gives 34 and passes, 2015 gives 9 and fails, and
  // 0000 gives 2024, which the upper limit turns down.
  const bool passed = age >= minimumAge && age <= maximumAge;
  SubscriptionFirebaseAnalytics::TrackedEvent(passed ? "parental_gate_success" : "parental_gate_failed");
  if (!passed) Assets::SubscriptionSoundManager::PlaySound(Assets::SubscriptionSound::Wrong);
  // Has to come before Close, which answers no by itself and would otherwise get in first.
  Answer(passed);
  Close();
}

void SubscriptionParentalGatePopup::Answer(bool passed) {
  // The callback is taken out before it is called, so a second Answer, even one from inside the
  // callback, finds nothing to call.
  if (const auto complete = std::exchange(parentalGateComplete_, nullptr)) complete(passed);
}

void SubscriptionParentalGatePopup::Close() {
  // Counts as a no only if nothing was decided; after Decide it has no effect.
  Answer(false);
  SubscriptionPopup::Close();
}

// Code that asks through SubscriptionRoot::OpenParentalGate gets this popup without having to know
// its class.
AT_START(AfterFirstScene, [] { SubscriptionRoot::OpenParentalGate.Answer(engine::Program(), SubscriptionParentalGatePopup::Open); });

}  // namespace Popups
}  // namespace Quillon::Subscription
