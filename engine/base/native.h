#pragma once
// What goes beside the plain values between the game and a native library (engine/base/platform.h): answers of one kind, listeners.
// Lists and records cross as JSON texts, listeners by their number.
//
//   const long long memory = AskNative(kBridge, "getCurrentlyUsedMemory", -1LL);
//   Native::Call(kBridge, "setListener", {NativeListener::Add(*this, [this](const std::string& method, const auto& with) { ... })});

#include <functional>
#include <string>
#include <vector>

#include "engine/base/platform.h"
#include "engine/base/ref.h"

namespace engine {

// Where only one kind of answer makes sense; anything else, silence too, is `otherwise`. What goes wrong on the other side is thrown here,
// as by Native::Call.
template <class T>
T AskNative(std::string_view className, std::string_view method, T otherwise, std::vector<NativeValue> with = {}) {
  NativeValue answer = Native::Call(className, method, std::move(with));
  T* value = std::get_if<T>(&answer);
  return value ? std::move(*value) : std::move(otherwise);
}

struct NativeListener {
  using Take = std::function<void(const std::string& method, const std::vector<std::string>& with)>;
  // Its owner takes what the native side calls back, or nobody once that has ended.
  static long long Add(Tracked& owner, Take take);
  // For the native side, from any thread: the listener is called on the main one.
  static void Call(long long listener, std::string method, std::vector<std::string> with = {});
};

}  // namespace engine
