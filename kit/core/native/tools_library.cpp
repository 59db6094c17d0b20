/*
 * Answers the calls meant for the native bridge. Take looks a method up by name in the table of
 * operations, which return a value or send one to the listener set by setEventDispatcherListener.
 * Values, trackers and the device id sit in one Kept object, read on first use and saved as a
 * whole after a change. A watchdog thread reports a main thread that stands still. The listener
 * has to be set before operations that answer, as they take the number stored at that moment.
 */
#include "kit/core/native/tools_library.h"

#include <condition_variable>
#include <fstream>
#include <mutex>
#include <thread>

#include "engine/base/native.h"
#include "engine/base/stages.h"
#include "engine/net/address.h"
#include "kit/core/install_tracker_data.h"
#include "kit/core/sdk_debug.h"

namespace Quillon {
namespace {

using engine::Native, engine::NativeListener, engine::NativeValue, engine::Tasks;
using Arguments = std::vector<NativeValue>;

// Throws when the argument is missing or isn't text, so an operation that calls it relies on the
// caller's argument order.
const std::string& Text(const Arguments& with, std::size_t index = 0) { return std::get<std::string>(with.at(index)); }

// What lasts. It is read when first needed and written by workers, one save after the other.
struct Kept {
  std::map<std::string, std::string> values;
  std::vector<InstallTrackerData> trackers;
  std::string device_id;
  FIELDS(values, trackers, device_id)

  static std::filesystem::path File() { return engine::Files::Persistent().string() + "-phone.json"; }
  static Kept& Get();
  // The text is made here, before the job is queued, so the worker never reads the live object
  // while it changes. The callback runs in the same job, after the write.
  void Save(std::function<void(bool written)> then = {}) const {
    Tasks::RunInLine("phone", [file = File(), text = engine::ToJsonText(*this), then = std::move(then)] {
      const bool isWritten = engine::Files::Write(file, text);
      if (then) then(isWritten);
    });
  }
};
std::optional<Kept> kept;
// A file that can't be read leaves everything empty without a message; only text that fails to
// parse is logged.
Kept& Kept::Get() {
  if (!kept) {
    kept.emplace();
    if (const auto text = engine::Files::Read(File()); text && !engine::FromJsonText(*text, *kept))
      engine::Log::Error("The phone's values are damaged; starting with none", File().string());
  }
  return *kept;
}

void Answer(long long listener, const char* key, const std::string& value) {
  NativeListener::Call(listener, "sendToVelmor", {engine::Json{{"key", key}, {"value", value}}.dump()});
}

// Asks the main thread for a sign of life. Without one for too long, it says so once and waits until the thread moves again.
class Watchdog {
 public:
  // The thread starts inside the initializer list. That works because mutex_ and isResting_ are
  // declared before thread_ and exist by then.
  Watchdog(std::chrono::milliseconds patience, long long listener)
      : thread_([this, patience, listener](const std::stop_token& stop) { Watch(stop, patience, listener); }) {}
  void SetResting(bool on) {  // in the background nothing moves, and nothing has to
    std::scoped_lock lock(mutex_);
    isResting_ = on;
  }

 private:
  // Shared between the watchdog and the action it posts, because that action may run after the
  // watchdog is gone.
  struct Sign {
    std::mutex mutex;
    std::condition_variable_any given;
    bool isGiven = false;
  };
  void Watch(const std::stop_token& stop, std::chrono::milliseconds patience, long long listener) {
    while (!stop.stop_requested()) {
      const auto sign = std::make_shared<Sign>();
      Tasks::OnMainThread([sign] {
        std::scoped_lock lock(sign->mutex);
        sign->isGiven = true;
        sign->given.notify_all();
      });
      std::unique_lock lock(sign->mutex);
      const auto isGiven = [&] { return sign->isGiven; };
      // The wait gives false only if no sign came within the patience or a stop was asked for; the
      // further checks leave out stopping and resting.
      if (!sign->given.wait_for(lock, stop, patience, isGiven) && !stop.stop_requested() && !IsResting())
        Answer(listener, "receivedANR", "the main thread stands still");
      // No time limit here, which keeps one standstill to one report. If the sign is already
      // given, this returns at once.
      sign->given.wait(lock, stop, isGiven);
      // A pause before the next question: with a patience of 6000 ms it lasts 2000 ms. The
      // condition is never true, so a stop request is the only thing that cuts it short.
      sign->given.wait_for(lock, stop, patience / 3, [] { return false; });
    }
  }
  bool IsResting() {
    std::scoped_lock lock(mutex_);
    return isResting_;
  }
  std::mutex mutex_;
  bool isResting_ = false;
  std::jthread thread_;  // the last member: it ends before the others
};

struct Library {
  long long listener = 0;
  std::unique_ptr<Watchdog> watchdog;
  bool isDebugging = false;
} library;

// --- what it answers ----------------------------------------------------------------------------

NativeValue GetValue(const Arguments& with) {
  const auto& values = Kept::Get().values;
  const auto at = values.find(Text(with));
  // The second argument is the caller's default and is read only when the key is unknown.
  return at != values.end() ? at->second : Text(with, 1);
}
void SetValue(const Arguments& with, std::function<void(bool)> then = {}) {
  Kept::Get().values[Text(with)] = Text(with, 1);
  Kept::Get().Save(std::move(then));
}
void RemoveValue(const Arguments& with) {
  // Nothing is written when the key wasn't there.
  if (Kept::Get().values.erase(Text(with))) Kept::Get().Save();
}
void AnswerValue(long long listener, const std::string& operation, const std::string& key, const std::string& value) {
  // This JSON travels as text inside the JSON that Answer builds, so the receiver has to parse
  // twice.
  Answer(listener, "receivedAsyncValue", engine::Json{{"operation", operation}, {"key", key}, {"value", value}}.dump());
}
void SendDeviceId(long long listener) {
  // A reference into the kept data, so filling it in also changes what Save writes. Later requests
  // answer the same id.
  std::string& id = Kept::Get().device_id;
  if (id.empty()) {
    id = engine::ToHex(engine::StrongRandom(16));
    Kept::Get().Save();
  }
  Answer(listener, "receivedDeviceAppSetId", id);
}

template <class Condition>
void RemoveTrackers(Condition&& condition) {
  if (std::erase_if(Kept::Get().trackers, condition)) Kept::Get().Save();
}
// Filters a copy, so the kept list stays whole. No match gives an empty text, not an empty JSON
// list.
NativeValue TrackersTo(const std::string& target) {
  auto trackers = Kept::Get().trackers;
  std::erase_if(trackers, [&](const InstallTrackerData& tracker) { return tracker.target != target; });
  return trackers.empty() ? "" : engine::ToJsonText(trackers);
}
void SaveTracker(const std::string& text) {
  InstallTrackerData tracker;
  if (!engine::FromJsonText(text, tracker)) return;
  Kept::Get().trackers.push_back(std::move(tracker));
  Kept::Get().Save();
}

// Megabytes, from a file of the system in which a line begins with `name`.
long long Memory(const char* file, std::string_view name) {
  std::ifstream lines(file);
  for (std::string line; std::getline(lines, line);)
    if (line.starts_with(name)) return std::atoll(line.c_str() + name.size()) / 1024;
  return -1;
}

using Operation = NativeValue (*)(const Arguments& with);
// The call is a template parameter, not a captured value, so each instance is still a plain
// function that fits the Operation pointer.
template <auto call>
NativeValue Silent(const Arguments& with) {
  call(with);
  return {};
}

const std::map<std::string_view, Operation> operations = {
    {"getInstance", [](const Arguments&) -> NativeValue { return true; }},
    {"setEventDispatcherListener", Silent<[](const Arguments& with) { library.listener = std::get<long long>(with.at(0)); }>},
    {"initAnrWatchdog", Silent<[](const Arguments& with) {
       // The new watchdog is running before the assignment stops and joins an earlier one. It
       // keeps the listener of this moment, so a later change of listener doesn't reach it.
       library.watchdog = std::make_unique<Watchdog>(std::chrono::milliseconds(std::get<long long>(with.at(0))), library.listener);
     }>},
    {"setDebugMode", Silent<[](const Arguments& with) { library.isDebugging = std::get<bool>(with.at(0)); }>},

    {"getValue", GetValue},
    {"setValue", Silent<[](const Arguments& with) { SetValue(with); }>},
    {"removeValue", Silent<RemoveValue>},
    {"getValueAsync",
     Silent<[](const Arguments& with) { AnswerValue(library.listener, "get", Text(with), std::get<std::string>(GetValue(with))); }>},
    {"setValueAsync", Silent<[](const Arguments& with) {
       // Listener and key are copied, because the answer comes after the write, when the arguments
       // may be gone.
       SetValue(with, [listener = library.listener, key = Text(with)](bool isWritten) {
         AnswerValue(listener, isWritten ? "set" : "failed", key, "");
       });
     }>},
    {"removeValueAsync", Silent<RemoveValue>},
    {"getSharedPrefsValue", [](const Arguments& with) -> NativeValue { return engine::Preferences::GetText(Text(with)); }},

    {"requestDeviceId", Silent<[](const Arguments&) { SendDeviceId(library.listener); }>},
    // Nobody tells a program of this machine where it came from.
    {"requestInstallReferer", Silent<[](const Arguments&) { Answer(library.listener, "receivedInstallReferer", ""); }>},

    {"getInstallTrackerByTarget", [](const Arguments& with) { return TrackersTo(Text(with)); }},
    {"saveInstallTrackerData", Silent<[](const Arguments& with) { SaveTracker(Text(with)); }>},
    {"removeInstallTrackerByTarget",
     Silent<[](const Arguments& with) { RemoveTrackers([&](const InstallTrackerData& one) { return one.target == Text(with); }); }>},
    {"removeInstallTrackerBySource",
     Silent<[](const Arguments& with) { RemoveTrackers([&](const InstallTrackerData& one) { return one.source == Text(with); }); }>},
    {"removeInstallTrackerOlderThan", Silent<[](const Arguments& with) {
       // Strictly older: a tracker with exactly the given timestamp stays.
       RemoveTrackers([&](const InstallTrackerData& one) { return one.timestamp < std::get<long long>(with.at(0)); });
     }>},
    {"trackSubscriptionInstall", Silent<[](const Arguments& with) {
       if (engine::IsWebAddress(Text(with))) engine::Http::Send(engine::Program(), engine::HttpRequest::Get(Text(with)));
     }>},

    {"getCurrentlyUsedMemory", [](const Arguments&) -> NativeValue { return Memory("/proc/self/status", "VmRSS:"); }},
    {"getTotalAvailableMemory", [](const Arguments&) -> NativeValue { return Memory("/proc/meminfo", "MemTotal:"); }},
};

NativeValue Take(std::string_view method, const Arguments& with) {
  using Utils::Debug::SDKDebug;
  if (library.isDebugging) SDKDebug::Log(SDKDebug::ServiceName::QuillTools, std::string(method));
  const auto at = operations.find(method);
  // An unknown method gives an empty value instead of an error.
  return at != operations.end() ? at->second(with) : NativeValue();
}
// Its initializer installs the bridge at program start. It must stay below the operations and the
// library, which are built in the order they stand in.
[[maybe_unused]] const bool isThere = (ToolsLibrary::Install(), true);

AT_MOMENT(Paused, [] {
  if (library.watchdog) library.watchdog->SetResting(true);
});
AT_MOMENT(Resumed, [] {
  if (library.watchdog) library.watchdog->SetResting(false);
});
AT_MOMENT(Stop, [] {
  // Replacing the library destroys the watchdog, which stops and joins its thread. With the kept
  // data dropped as well, the next use reads the file again.
  library = {};
  kept.reset();
});

}  // namespace

void ToolsLibrary::Install() { Native::SetStandIn(BRIDGE, Take); }

}  // namespace Quillon
