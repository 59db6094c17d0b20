#include <gtest/gtest.h>

#include <thread>

#include "engine/base/native.h"
#include "engine/engine.h"

namespace engine {
namespace {

TEST(Native, CallsAreAnsweredByStandInsAndRecorded) {
  Log::SetQuiet(true);
  std::vector<std::string> calls;
  Native::SetRecorder([&](std::string_view name, std::string_view method, const std::vector<NativeValue>& with) {
    calls.push_back(std::string(name) + "." + std::string(method) + " " + std::to_string(with.size()));
  });
  // Doubles its first argument, or throws for "fail".
  Native::SetStandIn("phone.Haptics", [](std::string_view method, const std::vector<NativeValue>& with) -> NativeValue {
    if (method == "fail") throw std::runtime_error("expected by the test");
    return std::get<long long>(with.at(0)) * 2;
  });
  EXPECT_EQ(std::get<long long>(Native::Call("phone.Haptics", "vibrate", {21LL})), 42);
  EXPECT_EQ(AskNative("phone.Haptics", "vibrate", 7LL, {4LL}), 8);
  // The answer is the number 8, and an answer of another kind than asked for gives the fallback.
  EXPECT_EQ(AskNative<std::string>("phone.Haptics", "vibrate", "no text", {4LL}), "no text");
  EXPECT_THROW(Native::Call("phone.Haptics", "fail"), std::runtime_error) << "who asks has to know";
  // Nobody answers for this name, so the first, empty alternative comes back, yet the call is
  // recorded below.
  EXPECT_EQ(Native::Call("phone.Unknown", "any").index(), 0u);
  EXPECT_EQ(calls, (std::vector<std::string>{"phone.Haptics.vibrate 1", "phone.Haptics.vibrate 1", "phone.Haptics.vibrate 1",
                                             "phone.Haptics.fail 0", "phone.Unknown.any 0"}));
  Native::SetStandIn("phone.Haptics", {});
  Native::SetRecorder({});
  Log::SetQuiet(false);
}

TEST(Native, ListenersAreCalledOnTheMainThreadWhileTheirOwnerLives) {
  std::vector<std::string> taken;
  auto owner = std::make_unique<Tracked>();
  const long long listener = NativeListener::Add(*owner, [&](const std::string& method, const std::vector<std::string>& with) {
    EXPECT_TRUE(Tasks::IsMainThread());
    taken.push_back(method + " " + with.at(0));
  });
  // Calls from a thread of its own and joins it, so a is queued before b.
  const auto call = [&](const char* text) { std::thread([&] { NativeListener::Call(listener, "loaded", {text}); }).join(); };
  call("a");
  call("b");
  EXPECT_TRUE(taken.empty());
  Tasks::DrainMainThread();
  EXPECT_EQ(taken, (std::vector<std::string>{"loaded a", "loaded b"}));
  call("c");
  // The owner goes while c is still waiting in the queue, so draining must drop it.
  owner.reset();
  Tasks::DrainMainThread();
  EXPECT_EQ(taken.size(), 2u);
}

TEST(Platform, TheLanguageIsTwoLetters) {
  const std::pair<const char*, const char*> cases[] = {
      {"de_AT.UTF-8", "de"}, {"C.UTF-8", "en"}, {"POSIX", "en"}, {"lv", "lv"}, {"sr@latin", "sr"}};
  for (auto [set, language] : cases) {
    // LC_ALL outranks the other locale variables, so the machine's own settings don't matter.
    setenv("LC_ALL", set, 1);
    EXPECT_EQ(Platform::Language(), language) << set;
  }
  unsetenv("LC_ALL");
}

}  // namespace
}  // namespace engine
