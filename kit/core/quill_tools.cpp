/*
 * Connects the game to the native tools library: requests go out over the bridge, and events come
 * back as JSON text that is sorted by key and given to a signal or to the waiting operations.
 * Asynchronous reads and writes of stored values wait in one queue for each plain key. The front
 * operation is encrypted on a worker, sent, matched to its answer by the encrypted key, and then
 * makes way for the next. Without an instance or a library the queues are bypassed and the
 * callback gets null at once.
 */
#include "kit/core/quill_tools.h"

#include "engine/base/native.h"
#include "engine/net/address.h"
#include "kit/core/app_config.h"
#include "kit/core/native/tools_library.h"
#include "kit/core/quill_pulse_listener.h"
#include "kit/core/saved_data.h"
#include "kit/core/sdk_debug.h"
#include "kit/core/system_utils.h"

namespace Quillon {

using engine::AskNative, engine::Native;
using Utils::Debug::SDKDebug;

namespace {

constexpr const char* kBridge = ToolsLibrary::BRIDGE;
constexpr long long WATCHDOG_TIMEOUT = 3000;              // milliseconds
// 259200 seconds, which is three days.
constexpr std::int64_t kTrackersCountFor = 72 * 60 * 60;  // seconds

void Call(const char* method, std::vector<engine::NativeValue> with = {}) { Native::Call(kBridge, method, std::move(with)); }

struct QuillToolsEventData {
  std::string key, value;
  FIELDS(key, value)
};
struct QuillToolsAsyncData {
  std::string operation, key, value;
  FIELDS(operation, key, value)
};

}  // namespace

// Decodes before it splits, so that a wholly encoded text works too:
// "utm_source%3Dplay%26utm_medium%3Dorganic" gives source "play", medium "organic" and no name.
// Parts without "=" are dropped.
InstallRefererData InstallRefererData::FromText(const std::string& referrer) {
  std::map<std::string, std::string> parameters;
  for (const std::string& part : engine::Split(engine::PercentDecode(referrer), '&'))
    if (const auto pieces = engine::Split(part, '='); pieces.size() > 1) parameters.emplace(pieces[0], pieces[1]);  // the first counts
  const auto find = [&](const char* key) {
    const auto at = parameters.find(key);
    return at != parameters.end() ? std::optional(at->second) : std::nullopt;
  };
  return {find(NAME_KEY), find(MEDIUM_KEY), find(SOURCE_KEY)};
}
std::string InstallRefererData::ToString() const {
  return "Name: '" + name.value_or("") + "', medium: '" + medium.value_or("") + "', source: '" + source.value_or("") + "'";
}

// --- the component ------------------------------------------------------------------------------

void QuillTools::OnCreated() {
  // A later copy removes its own object and leaves the instance and the native listeners alone.
  if (instance) return object().Destroy();
  instance = this;
  aes = std::make_shared<Cryptography::AES>();
  object().KeepAcrossScenes();
  SavedData::Init();  // whoever comes first

  // An answer at index 0 of the variant counts as no library. The rest of this method is then
  // skipped, the counting of installs included.
  isConnected_ = Native::Call(kBridge, "getInstance").index() != 0;
  if (!isConnected_) return;
  Call("setEventObjectName", {Name()});
  Call("setEventDispatcherListener", {engine::NativeListener::Add(*this, [this](const std::string&, const std::vector<std::string>& with) {
         if (!with.empty()) OnReceiveNativeEvent(with.front());
       })});
  Call("init");
  Call("initAnrWatchdog", {WATCHDOG_TIMEOUT});
  SetPlatformName(AppConfig::platform_name);
  SetProductionAppId(AppConfig::production_app_id);

  // first_run is only meaningful because SavedData::Init has been called above.
  if (!SavedData::first_run) return;
  const std::string app = SystemUtils::GetBundleID();
  // Old trackers go before the query, so that they can't be reported: at second 1000000 the limit
  // is 740800. Of those left for this app the first is reported, and then all of them are removed.
  RemoveInstallTackerOlderThan(static_cast<std::int64_t>(engine::Time::WallSeconds()) - kTrackersCountFor);
  if (const auto trackers = GetInstallTrackerByTarget(app); !trackers.empty()) QuillPulseListener::TrackInstall(trackers.front());
  RemoveInstallTackerByTarget(app);
}

void QuillTools::OnFirstRun() {
  SDKDebug::InitDebugService(SDKDebug::ServiceName::QuillTools);
  if (SDKDebug::IsServiceInTestMode(SDKDebug::ServiceName::QuillTools)) SetDebugMode(true);
}

// Empty text is dropped silently, unreadable text is logged, and an event without a key goes no
// further.
void QuillTools::OnReceiveNativeEvent(const std::string& text) {
  QuillToolsEventData event;
  if (!text.empty() && !engine::FromJsonText(text, event)) engine::Log::Error("A native event cannot be read", text);
  if (!event.key.empty()) TryInvokeEvent(event.key, event.value);
}

void QuillTools::TryInvokeEvent(const std::string& key, const std::string& value) {
  if (key == "receivedDeviceAppSetId") return onReceivedDeviceAppSetId(value);
  if (key == "receivedANR") return onReceivedANR(value);
  if (key == "receivedAsyncValue") return OnReceivedValue(value);
  if (key != "receivedInstallReferer")
    return engine::Log::Warning("Event not registered. Received Key = " + key + ", Values = " + value + ".");
  const InstallRefererData data = InstallRefererData::FromText(value);
  // An empty referrer is passed on but not saved, so the next request asks the library again.
  if (!value.empty()) SavedData::SetJSON(InstallRefererData::SAVED_DATA_KEY, engine::ToJsonText(data));
  onReceivedInstallReferer(data);
}

// --- encrypted values ---------------------------------------------------------------------------

std::string QuillTools::GetValue(const std::string& key, const std::string& otherwise) {
  if (!instance) return otherwise;
  try {
    // The library knows the key only in its encrypted form, so a value is found again only while
    // Encrypt gives the same text for the same key. Encryption and the native call run on the
    // calling thread here, and a value that can't be decrypted yields the default.
    return instance->aes->Decrypt(AskNative<std::string>(kBridge, "getValue", "", {instance->aes->Encrypt(key), ""})).value_or(otherwise);
  } catch (...) {
    engine::LogException("a stored value");
    return otherwise;
  }
}
void QuillTools::SetValue(const std::string& key, const std::string& value) {
  // Goes past the queues and therefore keeps no order with asynchronous operations on the same
  // key.
  if (instance) Call("setValue", {instance->aes->Encrypt(key), instance->aes->Encrypt(value)});
}
void QuillTools::RemoveValue(const std::string& key) {
  if (instance) Call("removeValue", {instance->aes->Encrypt(key)});
}

// Turns a null answer into the default, so the caller can't tell a failure from a missing value;
// TryGetValueAsync keeps the two apart.
void QuillTools::GetValueAsync(const std::string& key, OnValue then, const std::string& otherwise) {
  const auto withDefault = [then = std::move(then), otherwise](const std::string* answer) {
    if (then) then(answer ? *answer : otherwise);
  };
  TryGetValueAsync(key, withDefault, otherwise);
}
void QuillTools::TryGetValueAsync(const std::string& key, OnAnswer then, const std::string& otherwise) {
  Enqueue(key, {.value = otherwise, .then = std::move(then)});
}
void QuillTools::SetValueAsync(const std::string& key, const std::string& value, OnDone then) {
  // Any answer but null counts as done; its text is not looked at.
  Enqueue(key, {.isSet = true, .value = value, .then = [then = std::move(then)](const std::string* answer) {
                  if (then) then(answer != nullptr);
                }});
}
void QuillTools::Enqueue(const std::string& key, Operation operation) {
  // Here the callback runs inside the caller's own call, before Enqueue returns.
  if (!instance || !instance->isConnected_) return operation.then(nullptr);
  auto& queue = instance->pending_operations[key];
  queue.push_back(std::move(operation));
  // Only an operation that finds its queue empty starts at once. A set followed by a get of
  // "account" makes the size 1 and then 2; the get is started by OnOperationEnded once the set is
  // through.
  if (queue.size() == 1) instance->StartOperation(key);
}

void QuillTools::StartOperation(const std::string& key) {
  const Operation& operation = pending_operations[key].front();
  // The worker changes this shared copy and never touches the queues, which stay with the main
  // thread.
  const auto sent = std::make_shared<std::pair<std::string, std::string>>(key, operation.value);
  const auto encrypt = [aes = aes, sent, isSet = operation.isSet] {
    sent->first = aes->Encrypt(sent->first);
    // The value of a get is its default. It is sent in plain form so that OnReceivedValue can
    // recognise it when it comes back.
    if (isSet) sent->second = aes->Encrypt(sent->second);
  };
  engine::Tasks::Run(*this, encrypt, [this, key, sent] {
    // Still the operation that was encrypted: later calls are appended behind it, and only
    // OnOperationEnded removes the front.
    Operation& started = pending_operations[key].front();
    // Set before the call, so that even an answer arriving during the call finds its operation.
    started.sentKey = sent->first;
    try {
      Call(started.isSet ? "setValueAsync" : "getValueAsync", {sent->first, sent->second});
    } catch (...) {
      engine::LogException("a stored value", this);
      OnOperationEnded(key, nullptr);
    }
  });
}

void QuillTools::OnReceivedValue(const std::string& text) {
  QuillToolsAsyncData answer;
  // An empty key must not get through: it would match each operation whose sentKey is still empty
  // because nothing has been sent.
  if (!engine::FromJsonText(text, answer) || answer.key.empty()) return;
  for (auto& [key, queue] : pending_operations) {
    Operation& first = queue.front();
    const bool hasFailed = answer.operation == "failed";
    // The kind has to fit as well as the key, so a "get" answer passes over a set. A "failed"
    // answer fits both kinds.
    if (first.sentKey != answer.key || (answer.operation != (first.isSet ? "set" : "get") && !hasFailed)) continue;
    // From here on a repeated answer finds no match, also while the value is still being
    // decrypted.
    first.sentKey.clear();
    // Each way out of a match returns, because OnOperationEnded may erase the very map entry the
    // loop stands on.
    if (hasFailed) return OnOperationEnded(key, nullptr);
    if (first.isSet || answer.value == first.value) return OnOperationEnded(key, &answer.value);  // a default comes back as it was sent
    const auto plain = std::make_shared<std::optional<std::string>>();
    const auto decrypt = [aes = aes, plain, value = answer.value] { *plain = aes->Decrypt(value); };
    return engine::Tasks::Run(*this, decrypt, [this, key = key, plain] { OnOperationEnded(key, *plain ? &**plain : nullptr); });
  }
}

void QuillTools::OnOperationEnded(const std::string& endedKey, const std::string* answer) {
  const std::string key = endedKey;  // which may be the map's own
  // The reference survives a callback that adds other keys, since insertions into a map don't move
  // its entries.
  auto& queue = pending_operations[key];
  try {
    // The operation stays at the front while its callback runs. A new call for the same key from
    // inside the callback then queues up behind it, and is started after the pop below instead of
    // running alongside.
    const auto then = queue.front().then;
    then(answer);
  } catch (...) {
    // A throwing callback must not keep the queue from moving on.
    engine::LogException("whoever asked for a stored value", this);
  }
  queue.pop_front();
  // An empty queue may not stay in the map, because OnReceivedValue takes the front of every
  // queue.
  if (queue.empty()) pending_operations.erase(key);
  else StartOperation(key);
}

// --- everything else ----------------------------------------------------------------------------

void QuillTools::RequestDeviceId() {
  // Without a library the signal fires at once with an empty id, so connect to it before asking.
  if (instance && instance->isConnected_) Call("requestDeviceId");
  else onReceivedDeviceAppSetId("");
}
void QuillTools::RequestInstallReferer() {
  InstallRefererData saved;
  const bool isSaved = SavedData::HasKey(InstallRefererData::SAVED_DATA_KEY);
  if (isSaved) engine::FromJsonText(SavedData::GetJSON(InstallRefererData::SAVED_DATA_KEY), saved);
  // A saved referrer is answered from the store, with or without a library. With neither a saved
  // one nor a library, the signal carries a record whose fields are all absent.
  if (!isSaved && instance && instance->isConnected_) Call("requestInstallReferer");
  else onReceivedInstallReferer(saved);
}

void QuillTools::SaveInstallTracker(const InstallTrackerData& tracker) { Call("saveInstallTrackerData", {engine::ToJsonText(tracker)}); }
std::vector<InstallTrackerData> QuillTools::GetInstallTrackerByTarget(const std::string& target) {
  std::vector<InstallTrackerData> trackers;
  engine::FromJsonText(AskNative<std::string>(kBridge, "getInstallTrackerByTarget", "", {target}), trackers);
  return trackers;
}
void QuillTools::RemoveInstallTackerByTarget(const std::string& target) { Call("removeInstallTrackerByTarget", {target}); }
void QuillTools::RemoveInstallTackerBySource(const std::string& source) { Call("removeInstallTrackerBySource", {source}); }
void QuillTools::RemoveInstallTackerOlderThan(std::int64_t timestamp) {
  Call("removeInstallTrackerOlderThan", {static_cast<long long>(timestamp)});
}
void QuillTools::TrackSubscriptionInstall(const std::string& link) { Call("trackSubscriptionInstall", {link}); }
void QuillTools::TrackSubscriptionClick(const std::string& bundle_id, const std::string& referrer) {
  Call("trackSubscriptionClick", {bundle_id, referrer});
}

int QuillTools::GetCurrentlyUsedMemory() { return static_cast<int>(AskNative(kBridge, "getCurrentlyUsedMemory", -1LL)); }
int QuillTools::GetTotalAvailableMemory() { return static_cast<int>(AskNative(kBridge, "getTotalAvailableMemory", -1LL)); }
bool QuillTools::ContainsDataInPackage(const std::string& data) { return AskNative(kBridge, "containsDataInPackage", false, {data}); }
std::string QuillTools::GetSharedPrefValue(const std::string& key) {
  return AskNative<std::string>(kBridge, "getSharedPrefsValue", "", {key});
}
void QuillTools::SetDebugMode(bool on) { Call("setDebugMode", {on}); }
void QuillTools::SetPlatformName(const std::string& name) { Call("setPlatformName", {name}); }
void QuillTools::SetProductionAppId(const std::string& id) { Call("setProductionAppId", {id}); }

REGISTER_COMPONENT(QuillTools).Operation("OnReceiveNativeEvent", &QuillTools::OnReceiveNativeEvent);

}  // namespace Quillon
