/*
 * Shows the player's ID, share and the server's rules on a console page, and lets the share be
 * changed. Refresh runs whenever the page is enabled, and again when the package becomes ready
 * while the page is open. The rules are added only once, as soon as a configuration is there.
 */
#include "kit/analytics/quill_pulse_tab.h"

#include "kit/analytics/quill_pulse_wrapper.h"
#include "kit/core/math_utils.h"

namespace Quillon::QuillPulsePackage {

// Counts characters, so the "0." takes two of them: "0.1234567891" is shown as "0.12345678".
constexpr std::size_t kMostDigits = 10;
constexpr float kCopiedShows = 1;  // seconds

static std::string Describe(const EventConfig& rule) {
  std::string text = engine::Format(
      "{0}\nEnabled: {1}\nMaximum times event can be tracked: {2}\nMaximum amount of additional parameters: {3}\n"
      "Percentage of events tracked: {4}",
      rule.ev, rule.en, rule.mts <= 0 ? "infinite" : std::to_string(rule.mts), rule.mp, engine::NumberText(rule.p));
  if (!rule.pr.empty()) text += "\nCustom Parameters: ";
  for (const KeyValue& parameter : rule.pr) text += "\n  '" + parameter.k + "': '" + parameter.v + "'";
  return text;
}

void QuillPulseTabController::OnEnabled() {
  Refresh();
  QuillPulseWrapper::onInitialized.Add(*this, [this] { Refresh(); });
}
// Undoes the Add in OnEnabled; otherwise each opening of the page would leave one more listener
// behind.
void QuillPulseTabController::OnDisabled() { QuillPulseWrapper::onInitialized.RemoveAll(*this); }

void QuillPulseTabController::Refresh() {
  ShowUserId();
  percentageInputField->Set(QuillPulseWrapper::UserPercentageString().substr(0, kMostDigits), false);
  const QuillPulseConfig* config = QuillPulseWrapper::Config();
  // The flag is set only when there is a configuration, because || stops at the first true side. A
  // page opened too early can therefore still add the rules later, and one opened again doesn't
  // add them twice.
  if (!config || std::exchange(eventsAdded, true)) return;
  for (const std::vector<EventConfig>* rules : {&*config->defaultEvents, &config->customEvents})
    for (const EventConfig& rule : *rules) {
      // The template is hidden, so its copy has to be made active below.
      engine::Object& entry = engine::Object::Clone(eventEntry->object(), eventContentsParent.get());
      entry.Get<engine::Text>()->Set(Describe(rule));
      entry.SetActive(true);
    }
  if (auto* list = eventContentsParent->GetInParents<engine::ScrollView>()) list->SetNormalized({0, 1});  // begins at its top
}

// UserID makes and saves an ID if there is none yet, so merely showing it can create it.
void QuillPulseTabController::ShowUserId() { userIDText->Set("User ID: " + std::to_string(QuillPulseWrapper::UserID())); }
void QuillPulseTabController::OnClickUserId() {
  engine::Platform::SetClipboard(std::to_string(QuillPulseWrapper::UserID()));
  userIDText->Set("User ID copied");
  // Runs on unscaled time, so the ID comes back even while the game's time stands still.
  engine::Tweens::Call(*this, kCopiedShows, [this] { ShowUserId(); }).SetUnscaled();
}

void QuillPulseTabController::SetCurrentValue(const std::string& text) {
  // Unreadable text counts as 0. That is the share which passes the most rules, since Check
  // refuses only where p is below it.
  QuillPulseWrapper::SetUserEventsPercentage(MathUtils::ParseDouble(text, 0));
}

REGISTER_COMPONENT(QuillPulseTabController)
    .Operation("OnClickUserId", &QuillPulseTabController::OnClickUserId)
    .Operation("SetCurrentValue", &QuillPulseTabController::SetCurrentValue);

}  // namespace Quillon::QuillPulsePackage
