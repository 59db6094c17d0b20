// The console's Subscription tab: local switches that count instead of the club's record, and the state of the account.

#include "kit/club/account/authentication.h"
#include "kit/club/account/authentication_data.h"
#include "kit/club/data/subscription_data_config.h"
#include "kit/core/saved_data.h"
#include "tools/console/debug_console.h"

namespace Quillon::Utils::Debug::Console {
namespace {

// Each row pairs the label on the page with the tail of a saved key. FillSubscription puts
// "subscription_" in front, so the row "Club" reads and writes "subscription_local_enabled".
// Renaming a tail leaves the value stored under the old key behind.
struct {
  const char *setting_name, *settings_value;
} constexpr kSwitches[] = {{"Override the record", "override"},  // without it the others change nothing
                           {"Club", "local_enabled"},
                           {"Rewarded ads", "video_ads"},
                           {"Interstitial ads", "interstitial_ads"},
                           {"Panel ads", "panel_ads"},
                           {"On Android", "enabled_on_android"},
                           {"On Amazon", "enabled_on_amazon"},
                           {"On iOS", "enabled_on_ios"},
                           {"Hide in promo panel", "hide_in_subscription_panel"},
                           {"Track the interface", "ui_tracking_enabled"},
                           {"QuillJam", "quilljam_enabled"},
                           {"No asset loading", "asset_loading_disabled"},
                           {"This game in the games tab", "show_current_game_in_games_tab"}};

// Passed to page.Text as a function, not as finished text, so the state is read when the text is
// asked for and not when the page is filled.
std::string AccountText() {
  using Data = AuthenticationData;
  std::string text = "Authentication provider: " + engine::EnumName(Authentication::authentication_provider) + "\nAuthentication Data:\n";
  // The name becomes part of the pattern and the value goes in as the argument, so a name must
  // hold no braces of its own.
  const auto add = [&text](const char* name, const engine::FormatValue& value) {
    text += engine::FormatList(std::string(name) + ": {0}\n", {value});
  };
  add(">Signed in", Data::signed_in().Value());
  add(">Email added", Data::email_added().Value());
  add(">Anonymous User", Data::anonymous_user().Value());
  add(">Pseudo ID", Data::pseudo_id().Value());
  add(">Display Email", Data::display_email().Value());
  add(">Signed In Using Email", Data::signed_in_using_email().Value());
  add(">Promotions Consent", Data::promotions_consent().Value());
  add(">Newsletter Consent", Data::newsletter_consent().Value());
  // An account without a device ID still gets its line, with nothing after the colon.
  add(">Device ID", Data::device_id().value_or(""));
  return text;
}

// Each writes its name into the log: a mark before one tries that way through the account by hand.
Page::Action SubscriptionTabButtonWithAction(const std::string& setting_name) {
  // The action keeps its own copy of the name, because it runs on a press, when the string behind
  // the reference may be gone.
  return {setting_name, [setting_name] { engine::Log::Message(setting_name); }};
}

void FillSubscription(Page& page) {
  page.Button("Reload Config", Subscription::SubscriptionDataConfig::ReloadConfig);  // what was switched counts from then on
  for (const auto& one : kSwitches) {
    // Both functions of the switch capture this key by value, since they outlive the turn of the
    // loop that made it.
    const std::string key = std::string("subscription_") + one.settings_value;
    // Exactly 1 reads as on and any other stored number as off; the setter stores 1 or 0.
    page.Switch(
        one.setting_name, [key] { return SavedData::GetInt(key) == 1; }, [key](bool on) { SavedData::SetInt(key, on); });
  }
  std::vector<Page::Action> marks;
  for (const char* name : {"SignIn", "SignInSilently", "SignOut", "GetConsent", "SetConsent"})
    marks.push_back(SubscriptionTabButtonWithAction(name));
  page.Buttons(std::move(marks));
  page.Text(AccountText);
}

// The tab is registered while the globals of this unit are set up, so nothing else has to call
// FillSubscription by name. The constant is there to make that call happen.
[[maybe_unused]] const bool isSubscriptionKnown =
    DebugConsole::AddDefaultTab({.order = 110, .name = "Subscription", .fill = FillSubscription});

}  // namespace
}  // namespace Quillon::Utils::Debug::Console
