/*
 * Exercises the values, ids and reports that the kit exchanges with the native side of the phone.
 * Requests go out through the tools bridge, and their answers return as JSON events which
 * QuillTools hands to callbacks while frames run. The tests therefore start a small scene, ask,
 * and pump frames with Until. Wiping the data folder and starting again plays a reinstall, which
 * shows what the phone keeps and what is lost with the game.
 */
#include "kit/core/quill_tools.h"

#include <gtest/gtest.h>

#include "engine/base/native.h"
#include "kit/core/kit_settings.h"
#include "kit/core/native/tools_library.h"
#include "kit/core/saved_data.h"
#include "support/world.h"

using namespace engine;
using Quillon::InstallTrackerData, Quillon::QuillTools, Quillon::SavedData;

namespace {

using Lines = std::vector<std::string>;

// The AES settings have to be set before the scene starts, because keys and values are encrypted
// on their way to the phone.
class Tools : public World {
 protected:
  Tools() {
    Quillon::KitSettings::Set({.bundle_id = "com.quillon.pets", .aes_password = "p", .aes_salt = "s", .aes_initial_vector = "i"});
    Write("scenes/intro.json", R"({ "objects": [ { "name": "Kit", "components": { "Quillon": {} } },
                                                  { "name": "Tools", "components": { "QuillTools": {} } } ] })");
  }
  // Each round runs frames and then sleeps 1 ms, so answers from other threads get real time as
  // well as frames to arrive in. After 5000 rounds, at least five seconds, it gives up and returns
  // whether the condition holds.
  bool Until(const std::function<bool()>& condition) {
    for (int i = 0; i < 5000 && !condition(); ++i) Frames(), usleep(1000);
    return condition();
  }
  void Get(const std::string& key) {
    QuillTools::GetValueAsync(
        key, [this, key](const std::string& value) { told.push_back(key + "=" + value); }, "nothing");
  }
  // This file lies beside the data folder and not in it, which is why it survives when a test
  // deletes "data".
  std::string Phone() { return Files::Read(folder / "data-phone.json").value_or(""); }
  Lines told;
  Tracked life;
};

// The second value for "pet" must win and be visible to the read queued after it.
TEST_F(Tools, ValuesAreAnsweredInOrderAndOutliveAWipedGame) {
  Start("intro");
  QuillTools::SetValueAsync("pet", "dog");
  QuillTools::SetValueAsync("pet", "cat", [this](bool done) {
    EXPECT_TRUE(done);
    Tasks::FinishAll();
    told.push_back(Phone().empty() ? "not written" : "written");
  });
  Get("pet");
  Get("toy");
  ASSERT_TRUE(Until([&] { return told.size() == 3; }));
  // Order is kept for one key only. Answers for different keys may come in any order, so they are
  // sorted before comparing.
  std::ranges::sort(told);
  EXPECT_EQ(told, (Lines{"pet=cat", "toy=nothing", "written"}));
  // Neither the key nor the value may stand in the file as plain text.
  EXPECT_EQ(Phone().find("pet"), std::string::npos);
  EXPECT_EQ(Phone().find("cat"), std::string::npos);

  // These three steps play an uninstall: saved data, the running game and its folder all go, and
  // only the phone's own file remains.
  SavedData::Clear();
  MainLoop::Stop();
  std::filesystem::remove_all(folder / "data");
  Start("intro");
  EXPECT_EQ(QuillTools::GetValue("pet"), "cat");
  QuillTools::RemoveValue("pet");
  EXPECT_EQ(QuillTools::GetValue("pet", "gone"), "gone");
  EXPECT_TRUE(problems.empty()) << problems[0];
}

// Requests for one key wait for each other, while other keys go on. The set for "slow" is held
// back behind the unanswered get, and "broken", whose call throws, ends with its default.
TEST_F(Tools, AnAnswerThatDoesNotComeHoldsUpOnlyItsOwnKey) {
  const Quillon::Cryptography::AES aes;
  // Comparing with these works because the same text encrypts to the same result each time, so the
  // bridge sees exactly these keys.
  const std::string slow = aes.Encrypt("slow"), broken = aes.Encrypt("broken");
  Lines asked;
  long long listener = 0;
  const auto answer = [&](const char* operation, const std::string& key, const std::string& value) {
    // The inner event is turned into text first and then placed as a string in the outer one, so
    // the receiver has to parse twice.
    const std::string text = Json{{"operation", operation}, {"key", key}, {"value", value}}.dump();
    NativeListener::Call(listener, "sendToVelmor", {Json{{"key", "receivedAsyncValue"}, {"value", text}}.dump()});
  };
  Native::SetStandIn(Quillon::ToolsLibrary::BRIDGE, [&](std::string_view method, const std::vector<NativeValue>& with) -> NativeValue {
    if (method == "setEventDispatcherListener") listener = std::get<long long>(with[0]);
    if (method == "getValueAsync") asked.push_back(std::get<std::string>(with[0]));
    if (method == "getValueAsync" && asked.back() == broken) throw std::runtime_error("expected by the test");
    if (method == "getValueAsync" && asked.back() != slow) answer("get", asked.back(), std::get<std::string>(with[1]));
    if (method == "setValueAsync") answer("set", std::get<std::string>(with[0]), "");
    return true;
  });
  Start("intro");
  Get("slow");
  QuillTools::SetValueAsync("slow", "2", [this](bool) { told.push_back("set"); });
  Get("broken");
  Get("quick");
  ASSERT_TRUE(Until([&] { return told.size() == 2 && asked.size() == 3; }));
  std::ranges::sort(told);
  EXPECT_EQ(told, (Lines{"broken=nothing", "quick=nothing"}));
  // A get is pending for this key, so an answer to a set must not complete it. After ten frames
  // told still has two lines.
  answer("set", slow, "");  // nobody waits for this one
  Frames(10);
  EXPECT_EQ(told.size(), 2u);
  answer("get", slow, aes.Encrypt("1"));
  ASSERT_TRUE(Until([&] { return told.size() == 4; }));
  // The get was asked first and yields the old value 1; only then is the set sent and answered.
  EXPECT_EQ(told[2], "slow=1");
  EXPECT_EQ(told[3], "set");
  for (const char* damaged : {"", "{", "[]", R"({"value":"x"})", R"({"key":"receivedAsyncValue","value":"{"})"})
    QuillTools::instance->OnReceiveNativeEvent(damaged);
  // The function given to the bridge refers to locals of this test, so the library is installed
  // again before they end.
  Quillon::ToolsLibrary::Install();
}

// The text may be encoded as a whole. Of a repeated name the first value counts, a part without
// "=" is skipped, and "c=d" is cut to "c". A percent sign that starts no valid code stays as it
// is, as in "%zz".
TEST_F(Tools, EveryReferrerIsAnswered) {
  const struct {
    const char *text, *expected;
  } cases[] = {
      {"utm_source%3Dplay%26utm_medium%3Dorganic", "Name: '', medium: 'organic', source: 'play'"},
      {"utm_source=a&broken&utm_source=b&utm_campaign=c=d&=", "Name: 'c', medium: '', source: 'a'"},
      {"", "Name: '', medium: '', source: ''"},
      {"100%&utm_medium=%zz", "Name: '', medium: '%zz', source: ''"},
  };
  Start("intro");
  QuillTools::onReceivedInstallReferer.Add(life, [this](const auto& data) { told.push_back(data.ToString()); });
  for (const auto& one : cases) {
    told.clear();
    QuillTools::instance->OnReceiveNativeEvent(Json{{"key", "receivedInstallReferer"}, {"value", one.text}}.dump());
    EXPECT_EQ(told, Lines{one.expected});
    if (!*one.text) continue;
    told.clear();
    QuillTools::RequestInstallReferer();
    // No frame runs between the request and this check, so the answer has to come from the saved
    // copy during the call.
    EXPECT_EQ(told, Lines{one.expected}) << "inside the call, from what was saved";
  }
}

TEST_F(Tools, TheDeviceKeepsItsIdAndAStandStillIsToldOnce) {
  int standStills = 0;
  QuillTools::onReceivedDeviceAppSetId.Add(life, [this](const std::string& id) { told.push_back(id); });
  QuillTools::onReceivedANR.Add(life, [&](const std::string&) { ++standStills; });
  // Stopping only after the first launch leaves the second one running for the watchdog below.
  for (int launch = 0; launch < 2; ++launch) {
    Start("intro");
    QuillTools::RequestDeviceId();
    ASSERT_TRUE(Until([&] { return told.size() == static_cast<std::size_t>(launch) + 1; }));
    if (launch == 0) MainLoop::Stop();
  }
  EXPECT_EQ(told[0].size(), 32u);
  EXPECT_EQ(told[0], told[1]);
  Native::Call(Quillon::ToolsLibrary::BRIDGE, "initAnrWatchdog", {30LL});
  Frames();
  const int before = standStills;
  // 0.4 seconds without a frame are the stand-still. The report is counted only once Until runs
  // frames again.
  usleep(400000);
  EXPECT_TRUE(Until([&] { return standStills > before; }));
  EXPECT_GT(QuillTools::GetCurrentlyUsedMemory(), 5);
  EXPECT_GT(QuillTools::GetTotalAvailableMemory(), QuillTools::GetCurrentlyUsedMemory());
}

// Trackers are kept with the phone's data and outlive the wipe. The first launch of a new install
// uses up those aimed at its own bundle id, while the one for the other game stays.
TEST_F(Tools, AnInstallIsCountedForWhoSentThePlayerLately) {
  Start("intro");
  const auto tracker = [](const char* keyword, int hours) {
    InstallTrackerData data(keyword, "com.quillon.pets", "r");
    // The timestamp is in seconds, so 73 and 71 hours lie on either side of three days.
    data.timestamp -= hours * 3600;
    QuillTools::SaveInstallTracker(data);
  };
  tracker("old", 73);
  tracker("first", 71);
  tracker("second", 1);
  QuillTools::SaveInstallTracker({"other", "com.quillon.other", ""});
  EXPECT_EQ(QuillTools::GetInstallTrackerByTarget("com.quillon.pets").size(), 3u);
  SavedData::Clear();
  MainLoop::Stop();
  std::filesystem::remove_all(folder / "data");
  Start("intro");  // the first launch of a new install
  EXPECT_TRUE(QuillTools::GetInstallTrackerByTarget("com.quillon.pets").empty());
  ASSERT_EQ(QuillTools::GetInstallTrackerByTarget("com.quillon.other").size(), 1u);
  EXPECT_EQ(QuillTools::GetInstallTrackerByTarget("com.quillon.other")[0].source, "com.quillon.pets");
}

}  // namespace
