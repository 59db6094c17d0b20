#pragma once
// SdkAdService: base of the adapters of outside ad networks. Each speaks to its network's library by names, and hears from it by names.

#include "engine/base/native.h"
#include "kit/ads/core/ad_service.h"
#include "kit/core/sdk_debug.h"

namespace Quillon {

class SdkAdService : public AdService {
 public:
  using Arguments = std::vector<std::string>;
  using Debug = Utils::Debug::SDKDebug;

  // Stands in for a library that isn't here: each named load ends in the named failure, so that nobody waits for it.
  static bool OfferNone(const char* sdk, std::map<std::string, std::pair<std::string, Arguments>> loads);

 protected:
  SdkAdService(int service_id, const char* sdk, Debug::ServiceName service, std::string logPrefix)
      : AdService(service_id), sdk_(sdk), service_(service), logPrefix_(std::move(logPrefix)) {}

  void Call(const char* method, std::vector<engine::NativeValue> with = {}) { engine::Native::Call(sdk_, method, std::move(with)); }
  bool Has(const char* what, std::vector<engine::NativeValue> with = {}) { return engine::AskNative(sdk_, what, false, std::move(with)); }
  void OpenLog() { Debug::InitDebugService(service_); }
  void Log(const std::string& text) const { Debug::Log(service_, logPrefix_ + text); }

  using Handler = std::function<void(const Arguments& with)>;
  void On(const std::string& event, Handler handler) { handlers_[event] = std::move(handler); }
  void Listen();  // from here on the handlers are called

  // Children and everybody else have different keys at every network.
  static const std::string& KeyOf(const std::string& key, const std::string& key_no_comp);

 private:
  const char* sdk_;
  Debug::ServiceName service_;
  std::string logPrefix_;
  std::map<std::string, Handler> handlers_;
};

}  // namespace Quillon
