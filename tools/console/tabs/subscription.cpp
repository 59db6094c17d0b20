// The console's Subscription tab: local switches that count instead of the club's record, and the state of the account.

#include "kit/club/account/authentication.h"
#include "kit/club/account/authentication_data.h"
#include "kit/club/data/subscription_data_config.h"
#include "kit/core/saved_data.h"
#include "tools/console/debug_console.h"

namespace Quillon::Utils::Debug::Console {
namespace {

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

std::string AccountText() {
  static constexpr const char* kProviders[] = {"NONE",   "GOOGLE",       "APPLE",          "LOCAL_GOOGLE_PLAY", "LOCAL_APPLE",
                                               "AMAZON", "LOCAL_AMAZON", "FAMILY_SHARING", "ANONYMOUS",         "EMAIL_PASS"};
  using Data = AuthenticationData;
  std::string text = std::string("Authentication provider: ") + kProviders[static_cast<int>(Authentication::authentication_provider)] +
                     "\nAuthentication Data:\n";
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
  add(">Device ID", Data::device_id().value_or(""));
  return text;
}

void FillSubscription(Page& page) {
  page.Button("Reload Config", Subscription::SubscriptionDataConfig::ReloadConfig);  // what was switched counts from then on
  for (const auto& one : kSwitches) {
    const std::string key = std::string("subscription_") + one.settings_value;
    page.Switch(
        one.setting_name, [key] { return SavedData::GetInt(key) == 1; }, [key](bool on) { SavedData::SetInt(key, on); });
  }
  page.Text(AccountText);
}

[[maybe_unused]] const bool isSubscriptionKnown =
    DebugConsole::AddDefaultTab({.order = 110, .name = "Subscription", .fill = FillSubscription});

}  // namespace
}  // namespace Quillon::Utils::Debug::Console
