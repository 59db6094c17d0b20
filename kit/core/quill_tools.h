#pragma once
// QuillTools: the values that the phone keeps outside the app's folder, and its device id. The native side answers; where there is
// none, every call still ends with its callback, so that nobody waits for ever.

#include <functional>
#include <string>

#include "engine/base/question.h"

namespace Quillon {

class QuillTools {
 public:
  using OnValue = std::function<void(const std::string& value)>;
  using OnDone = std::function<void(bool done)>;

  static void GetValueAsync(const std::string& key, OnValue then, const std::string& otherwise = "") {
    if (getValue) getValue(key, std::move(then), otherwise);
    else then(otherwise);
  }
  static void SetValueAsync(const std::string& key, const std::string& value, OnDone then = {}) {
    if (setValue) setValue(key, value, std::move(then));
    else if (then) then(false);
  }
  static void RequestDeviceId() {  // answered by the signal
    if (requestDeviceId) requestDeviceId();
    else onReceivedDeviceAppSetId("");
  }
  static inline engine::Signal<const std::string&> onReceivedDeviceAppSetId;

  // The native side.
  static inline engine::Question<void(const std::string& key, OnValue then, const std::string& otherwise)> getValue;
  static inline engine::Question<void(const std::string& key, const std::string& value, OnDone then)> setValue;
  static inline engine::Question<void()> requestDeviceId;
};

}  // namespace Quillon
