/*
 * Carries the talk between an adapter and its network's native library: events come in through one
 * listener and go by name to the handlers set with On, and a name without a handler is dropped.
 * OfferNone puts a substitute in the library's place, which answers a load through that same
 * listener.
 */
#include "kit/ads/adapters/sdk_ad_service.h"

#include "kit/core/privacy_settings.h"

namespace Quillon {

void SdkAdService::Listen() {
  Call("setListener", {engine::NativeListener::Add(*this, [this](const std::string& event, const Arguments& with) {
         if (const auto at = handlers_.find(event); at != handlers_.end()) at->second(with);
       })});
}

const std::string& SdkAdService::KeyOf(const std::string& key, const std::string& key_no_comp) {
  return PrivacySettings::age_over_kids_protection_limit ? key_no_comp : key;
}

bool SdkAdService::OfferNone(const char* sdk, std::map<std::string, std::pair<std::string, Arguments>> loads) {
  const auto listener = std::make_shared<long long>(0);
  engine::Native::SetStandIn(
      sdk,
      [listener, loads = std::move(loads)](std::string_view method, const std::vector<engine::NativeValue>& with) -> engine::NativeValue {
        if (method == "setListener") *listener = std::get<long long>(with.at(0));
        const auto load = loads.find(std::string(method));
        if (load == loads.end()) return {};
        auto [event, arguments] = load->second;
        // The placement number goes in front, where SuperAwesomeWrapper reads it: loadVideo with
        // 42 and {"1"} answers {"42", "1"}.
        if (const auto* placement = with.empty() ? nullptr : std::get_if<long long>(&with.front()))
          arguments.insert(arguments.begin(), std::to_string(*placement));
        engine::NativeListener::Call(*listener, event, arguments);
        return {};
      });
  return true;
}

}  // namespace Quillon
