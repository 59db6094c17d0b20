/*
 * Plain records that the JSON reader fills, with AppConfigData as the root. FIELDS names the
 * members that take part in reading, under their own names as keys. A key that is missing, null or
 * of a type that cannot be turned round leaves the member at the default written here, so the
 * defaults are part of the behaviour and not just a starting point. Parse in app_config.cpp fills
 * one AppConfigData, and TakeOver moves its four blocks into AppConfig.
 */
#pragma once
// The remote app configuration as records. Field names are the keys of the file.

#include <optional>
#include <string>
#include <vector>

#include "engine/base/fields.h"

namespace Quillon {

// Everything here is text, the ids included. A production_app_id sent as the number 1524 becomes
// "1524" on the second pass of RemoteReader. TakeDownload stores that id with the copy, and
// TakeOver puts it in place of the built-in one.
struct AppConfigInfo {
  std::string bundle_id, title, updated, updated_readable, production_app_id, app_id, app_version, platform;
  std::string country;  // of the device, as the server sees it; "XX" for the copy that is shipped with the app
  FIELDS(bundle_id, title, updated, updated_readable, production_app_id, app_id, app_version, platform, country)
};

// One entry in the ad list of a location. An entry that does not mention enabled is read as not
// enabled.
struct AppConfigAd {
  int campaign_id = 0, ad_id = 0, ad_network_id = 0, fill_rate = 0, priority = 0;
  bool enabled = false;
  std::string key, key_no_comp, type;
  FIELDS(campaign_id, ad_id, ad_network_id, fill_rate, priority, enabled, key, key_no_comp, type)
};
// The key for the list is ad, in the singular: a location with "ad": [{...}, {...}] gets two
// entries, and one without the key gets an empty list.
struct AppConfigLocation {
  std::string keyword;
  int location_id = 0;
  std::vector<AppConfigAd> ad;
  FIELDS(keyword, location_id, ad)
};

struct AppConfigAdNetworkSettings {
  bool enabled = false;
  std::string key1, key2, key3, key1_no_comp, key2_no_comp, key3_no_comp;
  int test_mode = 0;
  bool allow_no_comp = false;
  // -1 = no limit
  int max_interstitial_attempts = -1, max_interstitial_video_attempts = -1, max_rewarded_video_attempts = -1, max_panel_attempts = -1,
      max_banner_attempts = -1, max_in_game_attempts = -1;
  FIELDS(enabled, key1, key2, key3, key1_no_comp, key2_no_comp, key3_no_comp, test_mode, allow_no_comp, max_interstitial_attempts,
         max_interstitial_video_attempts, max_rewarded_video_attempts, max_panel_attempts, max_banner_attempts, max_in_game_attempts)
};
// The settings are a plain member and not an optional one, so a network without that block looks
// the same as one with an empty block: not enabled, no keys and no limit on attempts.
struct AppConfigAdNetwork {
  int ad_network_id = 0;
  std::string keyword, title;
  AppConfigAdNetworkSettings settings;
  FIELDS(ad_network_id, keyword, title, settings)
};

struct AppConfigAdPriorities {
  std::string type;
  int campaign_id = 0;
  std::string campaign_title;
  int campaign_priority = 0;
  // Plain numbers such as [4, 7], unlike the ad_networks of AppConfigData, which are whole
  // records.
  std::vector<int> ad_networks;
  FIELDS(type, campaign_id, campaign_title, campaign_priority, ad_networks)
};

// Rates for one country. They are fractional numbers, and a rate that the file does not give is 0,
// which cannot be told from a 0 that was sent.
struct AppConfigAdImpressionRate {
  std::string country;
  // The word static is reserved in C++, so the member is called static_ and the alias below ties
  // it to the key: "static": 2.5 ends up in static_.
  double interstitial = 0, interstitial_video = 0, static_ = 0, video = 0, banner = 0, more_apps = 0, panel = 0, playable = 0;
  FIELDS(country, interstitial, interstitial_video, static_, video, banner, more_apps, panel, playable)
  FIELD_ALIASES({"static", "static_"})
};
struct AppConfigSettingsAdImpressionRateByNetwork {
  // Starts at -1, where the other numeric ids in these records start at 0, so an entry that names
  // no service can be told from one for service 0.
  int ad_service_id = -1;
  std::vector<AppConfigAdImpressionRate> rates_by_country;
  FIELDS(ad_service_id, rates_by_country)
};

struct AppConfigABTestVariant {
  int variant_id = 0;
  // Kept as a single text that is not taken apart here. A bare number in its place is turned into
  // text, but an object or a list is not: parameters then stays empty and a warning is logged.
  std::string parameters;
  FIELDS(variant_id, parameters)
};
struct AppConfigABTest {
  int test_id = 0;
  // A value of 0.25 means a quarter of the players. A test that gives no share has 0 and so covers
  // nobody.
  double percentage = 0;          // share of all players, 0..1
  // With "US;DE" the test names two countries. An empty text hands the choice to the
  // enabled_countries of AppConfigABTests.
  std::string enabled_countries;  // "ALL", or codes separated by ";"; empty = as for all tests
  std::vector<AppConfigABTestVariant> variants;
  FIELDS(test_id, percentage, enabled_countries, variants)
};
struct AppConfigABTests {
  std::string enabled_countries;
  std::vector<AppConfigABTest> tests;
  FIELDS(enabled_countries, tests)
};

// One flat record with a member for each key. A missing switch is off and a missing number is 0,
// apart from ga_track_amount with 1, ad_reward_time with 10 and unscaled_delta_time_cap with 5.
// Code that reads a 0 here cannot tell whether the server sent it.
struct AppConfigSettings {
  std::vector<AppConfigAdPriorities> ad_priorities;
  // None when the file has no such block, which differs from a block whose list of tests is empty.
  std::optional<AppConfigABTests> ab_tests;
  std::vector<AppConfigSettingsAdImpressionRateByNetwork> ad_rates_by_ad_network;
  std::string adjust_app_token;
  bool quill_ads_debug_enabled = false;
  int quill_ads_cache_idle_timeout = 0, quill_ads_cache_failed_timeout = 0, quill_ads_cache_handle_timeout = 0,
      quill_ads_connection_timeout = 0;
  std::string quill_ads_vast_url;
  int quill_ads_cache_static_limit = 0, quill_ads_cache_video_limit = 0, quill_ads_cache_panel_limit = 0;
  bool quill_ads_auto_cache_static_enabled = false, quill_ads_auto_cache_video_enabled = false, quill_ads_auto_cache_panel_enabled = false;
  std::string quill_ads_install_tracking_url;
  bool quill_ads_closable_video_enabled = false;
  int quill_ads_video_interstitial_duration = 0;
  // The switches are separate from the numbers that follow: a limit can be filled in while its
  // switch is off, so reading the number alone does not tell whether it applies.
  bool quill_ads_capping_campaign_capping_enabled = false, quill_ads_capping_creative_capping_enabled = false,
       quill_ads_capping_game_capping_enabled = false, quill_ads_campaigns_in_a_row_capping_enabled = false,
       quill_ads_capping_creative_in_a_row_capping_enabled = false, quill_ads_capping_game_in_a_row_capping_enabled = false,
       quill_ads_capping_max_campaigns_per_session_capping_enabled = false,
       quill_ads_capping_max_creatives_per_session_capping_enabled = false, quill_ads_capping_max_game_per_session_capping_enabled = false,
       quill_ads_capping_campaigns_capped_by_ad_type = false, quill_ads_capping_creatives_capped_by_ad_type = false,
       quill_ads_capping_games_by_ad_type = false;
  // The names are the keys of the file, uneven spelling included: games_in_row has no "a", unlike
  // campaigns_in_a_row. Evening them out would cut the member off from its value.
  int quill_ads_capping_limit_campaigns_in_a_row = 0, quill_ads_capping_limit_creatives_in_a_row = 0,
      quill_ads_capping_limit_games_in_row = 0, quill_ads_capping_by_campaign_limit = 0, quill_ads_capping_by_creative_limit = 0,
      quill_ads_capping_by_game_limit = 0;
  std::string quill_ads_shared_data_suite_name;
  bool quill_ads_singular_enabled = false, quill_ads_queue_enabled = false;
  int quill_ads_queue_limit = 0;
  bool ads_enabled = false, ad_tracker_enabled = false;
  std::string ad_tracker_link;
  int branch_lock_with_video_ad_timeout = 0;
  bool branch_tracker_enabled = false;
  int branch_video_ad_count = 0;
  bool disable_external_ads = false;
  int first_ad_delay = 0, first_banner_delay = 0, forced_video_ad_interval = 0;
  std::string gift_box_item_frequent, gift_box_item_infrequent, gift_box_item_special, gift_box_item_very_rare, kidoz_app_token;
  bool kidoz_enabled = false;
  int kidoz_publisher_id = 0;
  bool more_apps_enabled = false;
  int next_ad_delay = 0, next_banner_delay = 0, ownership = 0;
  bool players_tracker_enabled = false;
  std::string privacy_policy_link;
  bool promo_tracker_enabled = false;
  int rate_dialog_interval = 0, rewarded_video_reward = 0;
  bool show_privacy_policy = false;
  int show_rate_us = 0;
  bool stats_tracker_enabled = false;
  // A text even for a bare number: 13 in the file arrives as "13".
  std::string target_age, target_gender;
  bool tracker_enabled = false;
  std::string tracker_link;
  int unlock_all_video_ad_count = 0;
  std::string app_key, flurry_app_key, flurry_id, ga_id;
  double ga_track_amount = 1;
  std::string global_ga_id, push_notifications;
  // TakeOver logs rewarded_ads_enabled and interstitial_ads_enabled after each successful load,
  // and a file that lacks these keys shows up there as false.
  bool override_privacy_comp = false, override_data_settings = false, override_age_settings = false, iap_enabled = false,
       rewarded_ads_enabled = false, interstitial_ads_enabled = false;
  std::string subscription_data_url, subscription_test_data_url, subscription_data_url_v2, subscription_test_data_url_v2;
  int subscription_device_limit = 0;
  std::string subscription_landing_page_link;
  bool ad_requests_tracker_enabled = false;
  std::string singular_api_key, singular_api_secret, soomla_app_key;
  // The key is spelled with one p, so the member has to be as well.
  bool super_awesome_skipable_ads = false;
  std::string fb_app_id, fb_client_token, app_version_live, update_image_live;
  // A "15" sent as text is read as 15; null or a word leaves the 10 in place.
  float ad_reward_time = 10;
  int sk_ad_network_controller_type = 0, sk_ad_network_controller_measurement_period = 0;
  float unscaled_delta_time_cap = 5;
  std::string iron_source_analytics_app_key, mintegral_api_key, mintegral_interstitial_placement_id, mintegral_rewarded_placement_id,
      quill_pulse_config_endpoint;
  bool ga_disabled = false;
  // Single texts and not JSON lists. A list sent here would not be turned round, and the member
  // would stay empty.
  std::string ga_disabled_countries, ump_enabled_countries, sfbx_app_key;
  // DisplayOptions::GetDefaultOptions reads this each time it is called, so it decides whether
  // links can be followed on pages that are opened without options of their own.
  bool allow_webview_navigation = false;
  // A member added above has to be added here too; otherwise the reader does not know of it and it
  // keeps its default whatever the file says.
  FIELDS(ad_priorities, ab_tests, ad_rates_by_ad_network, adjust_app_token, quill_ads_debug_enabled, quill_ads_cache_idle_timeout,
         quill_ads_cache_failed_timeout, quill_ads_cache_handle_timeout, quill_ads_connection_timeout, quill_ads_vast_url,
         quill_ads_cache_static_limit, quill_ads_cache_video_limit, quill_ads_cache_panel_limit, quill_ads_auto_cache_static_enabled,
         quill_ads_auto_cache_video_enabled, quill_ads_auto_cache_panel_enabled, quill_ads_install_tracking_url,
         quill_ads_closable_video_enabled, quill_ads_video_interstitial_duration, quill_ads_capping_campaign_capping_enabled,
         quill_ads_capping_creative_capping_enabled, quill_ads_capping_game_capping_enabled, quill_ads_campaigns_in_a_row_capping_enabled,
         quill_ads_capping_creative_in_a_row_capping_enabled, quill_ads_capping_game_in_a_row_capping_enabled,
         quill_ads_capping_max_campaigns_per_session_capping_enabled, quill_ads_capping_max_creatives_per_session_capping_enabled,
         quill_ads_capping_max_game_per_session_capping_enabled, quill_ads_capping_campaigns_capped_by_ad_type,
         quill_ads_capping_creatives_capped_by_ad_type, quill_ads_capping_games_by_ad_type, quill_ads_capping_limit_campaigns_in_a_row,
         quill_ads_capping_limit_creatives_in_a_row, quill_ads_capping_limit_games_in_row, quill_ads_capping_by_campaign_limit,
         quill_ads_capping_by_creative_limit, quill_ads_capping_by_game_limit, quill_ads_shared_data_suite_name, quill_ads_singular_enabled,
         quill_ads_queue_enabled, quill_ads_queue_limit, ads_enabled, ad_tracker_enabled, ad_tracker_link,
         branch_lock_with_video_ad_timeout, branch_tracker_enabled, branch_video_ad_count, disable_external_ads, first_ad_delay,
         first_banner_delay, forced_video_ad_interval, gift_box_item_frequent, gift_box_item_infrequent, gift_box_item_special,
         gift_box_item_very_rare, kidoz_app_token, kidoz_enabled, kidoz_publisher_id, more_apps_enabled, next_ad_delay, next_banner_delay,
         ownership, players_tracker_enabled, privacy_policy_link, promo_tracker_enabled, rate_dialog_interval, rewarded_video_reward,
         show_privacy_policy, show_rate_us, stats_tracker_enabled, target_age, target_gender, tracker_enabled, tracker_link,
         unlock_all_video_ad_count, app_key, flurry_app_key, flurry_id, ga_id, ga_track_amount, global_ga_id, push_notifications,
         override_privacy_comp, override_data_settings, override_age_settings, iap_enabled, rewarded_ads_enabled, interstitial_ads_enabled,
         subscription_data_url, subscription_test_data_url, subscription_data_url_v2, subscription_test_data_url_v2,
         subscription_device_limit, subscription_landing_page_link, ad_requests_tracker_enabled, singular_api_key, singular_api_secret,
         soomla_app_key, super_awesome_skipable_ads, fb_app_id, fb_client_token, app_version_live, update_image_live, ad_reward_time,
         sk_ad_network_controller_type, sk_ad_network_controller_measurement_period, unscaled_delta_time_cap, iron_source_analytics_app_key,
         mintegral_api_key, mintegral_interstitial_placement_id, mintegral_rewarded_placement_id, quill_pulse_config_endpoint, ga_disabled,
         ga_disabled_countries, ump_enabled_countries, sfbx_app_key, allow_webview_navigation)
};

// The result of one parse. info and settings are optional, so a missing block can be told from an
// empty one, and Parse refuses a text without them. For the two lists, missing and empty are the
// same. RemoteReader assigns an empty record between its two passes, so the type has to stay
// default constructible and assignable.
struct AppConfigData {
  std::optional<AppConfigInfo> info;
  std::vector<AppConfigLocation> ads;
  std::optional<AppConfigSettings> settings;
  std::vector<AppConfigAdNetwork> ad_networks;
  FIELDS(info, ads, settings, ad_networks)
};

}  // namespace Quillon
