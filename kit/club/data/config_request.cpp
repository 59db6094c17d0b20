/*
 * Asks one address for the record and turns the answer into data. The constructor sends the
 * request, the owner waits for IsDone, and Take then reads the answer. ReadRecord is the common
 * gate for downloaded texts and for copies from the disk.
 */
#include "kit/club/data/config_request.h"

#include "engine/net/address.h"
#include "kit/club/club_host.h"
#include "kit/core/app_config.h"
#include "kit/core/kit_settings.h"
#include "kit/core/quill_pulse_listener.h"
#include "kit/core/system_utils.h"
#include "kit/core/time_utils.h"

namespace Quillon::Subscription {

ConfigRequest::ConfigRequest(engine::Tracked& owner, const std::string& urlLink) {
  const std::string address = ClubHost::Url(urlLink);
  // Without a call IsDone is true at once and Take gives none, so the caller needs no case of its
  // own.
  if (address.empty()) return;
  // Only the value is encoded; the key brings its own ? or & along.
  const auto with = [](const char* key, const std::string& value) { return std::string(key) + engine::PercentEncode(value); };
  url_ = address + with("?bundle_id=", SystemUtils::GetBundleID()) + with("&app_version=", KitSettings::Get().app_version) +
         with("&platform=", AppConfig::platform_name) + with("&device_language=", SystemUtils::GetSystemLanguageISOCode());
  call_ = engine::Http::Send(owner, engine::HttpRequest::Get(url_));
}

std::optional<ConfigRequest::Download> ConfigRequest::Take() const {
  std::optional<Assets::SubscriptionData> record;
  if (call_ && call_->Answer().IsSuccess()) record = ReadRecord(call_->Answer().body, Assets::SubscriptionDataType::Downloaded);
  const std::string success = record ? "True" : "False";
  engine::Log::Message(engine::Format("Subscription config download success: {0} urlLink: {1} ", success, url_));
  if (!record) return std::nullopt;
  record->mayNameServers = engine::MayCarrySecrets(url_);
  QuillPulseListener::TrackQuillclubConfigLoaded(url_, static_cast<int>(Utils::TimeUtils::real_time() * 1000));
  return Download{call_->Answer().body, std::move(*record)};
}

std::optional<Assets::SubscriptionData> ReadRecord(const std::string& text, Assets::SubscriptionDataType type) {
  Assets::SubscriptionData data;
  // Users of a record open app_info and settings without asking, so a text that lacks either must
  // not pass.
  if (!engine::FromJsonText(text, data) || data.Version().parts.empty() || !data.app_info || !data.settings) return std::nullopt;
  data.DataType = type;
  return data;
}

}  // namespace Quillon::Subscription
