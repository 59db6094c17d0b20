#pragma once
// QuillTools: what the kit asks of the phone itself: a store of encrypted values outside the app's folder, the device's id, where the
// install came from, memory, and a watchdog. The native library behind it is kit/core/native; every call is answered, also where there
// is no such library, so that nobody waits for ever.
//
//   QuillTools::GetValueAsync("account", [this](const std::string& account) { ... });

#include <deque>
#include <functional>
#include <map>
#include <optional>
#include <string>

#include "engine/engine.h"
#include "kit/core/aes.h"
#include "kit/core/install_tracker_data.h"

namespace Quillon {

// Which advertisement or page led to the install.
struct InstallRefererData {
  static constexpr const char *NAME_KEY = "utm_campaign", *MEDIUM_KEY = "utm_medium", *SOURCE_KEY = "utm_source";
  static constexpr const char* SAVED_DATA_KEY = "install_referrer_json";

  std::optional<std::string> name, medium, source;
  FIELDS(name, medium, source)

  static InstallRefererData FromText(const std::string& referrer);  // "utm_source=play&utm_medium=organic", percent-encoded or not
  std::string ToString() const;
};

class QuillTools : public engine::Component {
 public:
  using OnValue = std::function<void(const std::string& value)>;
  using OnAnswer = std::function<void(const std::string* value /*none: the phone couldn't answer*/)>;
  using OnDone = std::function<void(bool done)>;

  // Encrypted values. Calls for one key are answered in their order; other keys don't wait for them.
  static void GetValueAsync(const std::string& key, OnValue then, const std::string& otherwise = "");
  static void TryGetValueAsync(const std::string& key, OnAnswer then, const std::string& otherwise = "");
  static void SetValueAsync(const std::string& key, const std::string& value, OnDone then = {});  // done: it is written
  static std::string GetValue(const std::string& key, const std::string& otherwise = "");
  static void SetValue(const std::string& key, const std::string& value);
  static void RemoveValue(const std::string& key);

  // Answered by the signals below; the referrer is fetched once for each install.
  static void RequestDeviceId();
  static void RequestInstallReferer();
  static inline constinit engine::Signal<const std::string&> onReceivedDeviceAppSetId;
  static inline constinit engine::Signal<const InstallRefererData&> onReceivedInstallReferer;
  static inline constinit engine::Signal<const std::string&> onReceivedANR;  // the main thread stands still

  // Players who are sent to another of the maker's games are counted when they arrive there.
  static void SaveInstallTracker(const InstallTrackerData& tracker);
  static std::vector<InstallTrackerData> GetInstallTrackerByTarget(const std::string& target);
  static void RemoveInstallTackerByTarget(const std::string& target);
  static void RemoveInstallTackerBySource(const std::string& source);
  static void RemoveInstallTackerOlderThan(std::int64_t timestamp);
  static void TrackSubscriptionInstall(const std::string& link);
  static void TrackSubscriptionClick(const std::string& bundle_id, const std::string& referrer);

  static int GetCurrentlyUsedMemory();   // megabytes; -1 = nobody knows
  static int GetTotalAvailableMemory();  // of the device
  static bool ContainsDataInPackage(const std::string& data);
  static std::string GetSharedPrefValue(const std::string& key);
  static std::string GetSharedStoragePath() { return ""; }  // apps of this platform share none
  static void SetDebugMode(bool on);
  static void SetPlatformName(const std::string& name);
  static void SetProductionAppId(const std::string& id);

  static inline engine::Ref<QuillTools> instance;
  void OnCreated() override;
  void OnFirstRun() override;
  // {"key": ..., "value": ...} from the native library.
  void OnReceiveNativeEvent(const std::string& text);

 private:
  // A get or a set that waits for its turn or its answer.
  struct Operation {
    bool isSet = false;
    std::string value;  // to set, or the default of a get
    OnAnswer then;
    std::string sentKey;  // encrypted; empty while no answer is awaited
  };
  void TryInvokeEvent(const std::string& key, const std::string& value);
  static void Enqueue(const std::string& key, Operation operation);
  void StartOperation(const std::string& key);
  void OnReceivedValue(const std::string& answer);
  void OnOperationEnded(const std::string& key, const std::string* answer);

  std::map<std::string, std::deque<Operation>> pending_operations;  // by plain key; the first of each is under way
  std::shared_ptr<const Cryptography::AES> aes;                     // workers use it too
  bool isConnected_ = false;                                        // there is a native library
};

}  // namespace Quillon
