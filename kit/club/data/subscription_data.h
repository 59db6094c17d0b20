#pragma once
// SubscriptionData: the record that describes the club for one app, one platform and one language: its switches, its texts, where its
// media lie and where its accounts live. There are three copies: what the server answers, what it answered last time, and the one that is
// shipped. The program only reads it. Addresses in it may be paths: they lead to the club's own service, wherever that runs (ClubHost).

#include <string>
#include <vector>

#include "engine/base/json.h"
#include "kit/club/data/translations.h"
#include "kit/club/media/quillclub_tab_assets.h"

namespace Quillon::Subscription::Assets {

NAMED_ENUM(SubscriptionDataType, Embedded = 0, Cached = 1, Downloaded = 2)

// "12.3" or "2.0.1": compared part by part; a missing part ranks below any number, no version at all below every other.
struct DataVersion {
  std::vector<int> parts;
  static DataVersion FromText(const std::string& text);  // none for anything but two to four whole numbers
  friend auto operator<=>(const DataVersion&, const DataVersion&) = default;
};

struct MediaFiles {
  std::string app_assets;  // the package of the games' media
  FIELDS(app_assets)
};

struct AppInfo {
  bool active = false;  // the club is there for this app; the platform's own switch must be on, too
  std::string store_url, img, promo;
  bool android = false, amazon = false, ios = false;
  bool rew = false, promo_panel = false, interstitial = false;  // which advertisements this app may show
  bool hide_in_promo = false;
  std::string google_api_web_client_id, google_api_account, google_api_project_id;
  std::string bundle;  // the app that the record is meant for
  bool asset_loading_disabled = false;
  FIELDS(active, store_url, img, promo, android, amazon, ios, rew, promo_panel, hide_in_promo, google_api_web_client_id, google_api_account,
         google_api_project_id, bundle, interstitial, asset_loading_disabled)
};

struct SubscriptionSettings {
  std::string install_tracker_link;
  bool ui_tracking_enabled = false, firebase_tracking_enabled = false;
  std::string firebase_tracking_config;  // a SubscriptionEventsConfig as a text
  bool game_details_view_large_screenshots_enabled = false;
  bool quilljam_enabled = false;                // else its tab says "soon"
  bool show_current_game_in_games_tab = false;  // among the maker's other games
  FIELDS(install_tracker_link, ui_tracking_enabled, firebase_tracking_enabled, firebase_tracking_config,
         game_details_view_large_screenshots_enabled, quilljam_enabled, show_current_game_in_games_tab)
};

// Where each function of the account server is.
struct FirebaseEndpoints {
  std::string link_accounts, refresh_google_token, sign_in_with_google, delete_google_user, sign_in_with_apple, delete_apple_user,
      sign_in_with_amazon, delete_amazon_user, sign_in_with_email_pass, delete_email_pass_user, silent_sign_in, aws_authentication,
      add_feedback_email, set_contact_by_email_consent;
  FIELDS(link_accounts, refresh_google_token, sign_in_with_google, delete_google_user, sign_in_with_apple, delete_apple_user,
         sign_in_with_amazon, delete_amazon_user, sign_in_with_email_pass, delete_email_pass_user, silent_sign_in, aws_authentication,
         add_feedback_email, set_contact_by_email_consent)
};

struct SubscriptionData {
  std::string version;
  std::optional<MediaFiles> media_files;
  std::optional<AppInfo> app_info;
  std::optional<engine::Json> translations;  // Translations, as they came: only what is there replaces the shipped texts
  std::optional<FirebaseEndpoints> firebase_endpoints;
  std::optional<SubscriptionSettings> settings;
  std::optional<QuillClubTabAssets> quillclub_main_page;
  std::string R2_url_endpoint;                // tells where a game's screenshots can be fetched
  std::vector<std::string> screenshot_files;  // "12_3": the third version of game 12
  FIELDS(version, media_files, app_info, translations, firebase_endpoints, settings, quillclub_main_page, R2_url_endpoint, screenshot_files)

  SubscriptionDataType DataType = SubscriptionDataType::Embedded;
  bool mayNameServers = false;  // it was shipped, or came from where secrets may go: passwords follow whole addresses in it
  DataVersion Version() const { return DataVersion::FromText(version); }
};

}  // namespace Quillon::Subscription::Assets
