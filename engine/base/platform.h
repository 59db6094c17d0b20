#pragma once
// The device: clipboard, addresses, language, and the phone's native libraries behind one small interface.

#include <filesystem>
#include <functional>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace engine {

struct Platform {
  static std::string Clipboard();
  static void SetClipboard(const std::string& text);
  // False when there is nothing that could open it, or it may not be opened: of files only those that are shipped, or lie in openedFrom.
  static bool OpenAddress(const std::string& url);
  static inline std::filesystem::path openedFrom;
  static bool IsOnline();         // a network is there; whether the internet is behind it shows when asked
  static std::string Language();  // "en", "de" ...
  static std::string Name();      // "Linux"
  static std::string DeviceModel();
  static void Quit();  // at the end of the frame, after the quit hooks
};

// Calls into a native class by name. Without the phone a stand-in answers; tests may record the calls.
using NativeValue = std::variant<std::monostate, bool, long long, double, std::string, std::vector<long long>>;
struct Native {
  using Handler = std::function<NativeValue(std::string_view method, const std::vector<NativeValue>& with)>;
  static NativeValue Call(std::string_view className, std::string_view method, std::vector<NativeValue> with = {});
  static void SetStandIn(std::string className, Handler handler);
  static void SetRecorder(
      std::function<void(std::string_view className, std::string_view method, const std::vector<NativeValue>&)> recorder);
  // An answer from the native side: the named operation of the named object gets the text. Unknown names are logged.
  static void Deliver(std::string_view objectName, std::string_view operation, const std::string& text);
};

}  // namespace engine
