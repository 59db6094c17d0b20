/*
 * Drives the kit through small scenes written as JSON, and checks the objects, the stored data and
 * the calls that reach services and the browser. KitScene writes the scenes first; Start, Frames
 * and Scenes::Load then move them along. The two services are registered while globals are
 * initialised, so they are there before a test begins. Calls, SavedData, KitSettings and the
 * page's browser are static and outlive a test, so a test clears or sets back what it depends on.
 */
#include "kit/core/quillon.h"

#include "kit/core/app_config.h"
#include "kit/core/kit_settings.h"
#include "kit/core/privacy_policy.h"
#include "kit/core/saved_data.h"
#include "support/world.h"

using namespace engine;
using Quillon::SavedData;

namespace {

class KitScene : public World {
 protected:
  KitScene() {
    Quillon::KitSettings::Set({.bundle_id = "x"});
    Write("scenes/intro.json", R"({ "objects": [ { "name": "Kit", "components": { "Quillon": {} },
        "children": [ { "name": "AdOverlay" } ] } ] })");
    Write("scenes/room.json",
          R"({ "objects": [ { "name": "Start", "children": [ { "name": "Opener", "components": { "StartSceneController": {} } } ] } ] })");
    // The button starts inactive, so finding it active later shows that it was switched on, not
    // that the template had it so.
    Write("templates/SubscriptionPanel.json",
          R"({ "name": "SubscriptionPanel", "children": [ { "name": "SubscriptionButton", "active": false } ] })");
  }
};

// Static, as lambdas at namespace scope have nothing to capture.
struct Calls {
  static inline std::vector<std::string> all;
  static inline bool showsAd = false, fails = false;
};
// Registered before the service of order 1, yet it must start after it: the order counts, not the
// registration.
const bool late = Quillon::Quillon::AddService({.order = 2, .Init = [] { Calls::all.push_back("late"); }});
const bool early = Quillon::Quillon::AddService({
    .order = 1,
    .Init = [] { Calls::all.push_back(SavedData::initialized ? "early" : "too early"); },
    .OnPause =
        [](bool paused) {
          Calls::all.push_back(paused ? "paused" : "resumed");
          if (Calls::fails) throw std::runtime_error("expected by the test");
        },
    .OnQuit = [] { Calls::all.push_back("quit"); },
});

TEST_F(KitScene, TheKitStartsOnceAndLivesThroughAllScenes) {
  Calls::all.clear();
  Quillon::Quillon::isShowingAd.Answer(engine::Program(), [] { return Calls::showsAd; });
  Start("intro");
  const Object* overlay = Scenes::Persistent().Find("AdOverlay");
  ASSERT_TRUE(overlay);
  EXPECT_FALSE(overlay->IsActive());
  Calls::showsAd = true;
  Frames();
  EXPECT_TRUE(overlay->IsActive());
  Calls::showsAd = false;
  // Brings a second kit object with it; the first one lives on and must remain the only one.
  Scenes::Load("intro");
  Frames(130);
  EXPECT_FALSE(overlay->IsActive());
  EXPECT_EQ(Scenes::GetAll<Quillon::Quillon>(true).size(), 1u);
  EXPECT_EQ(SavedData::session_num, 1);
  // One frame before the load and 130 after it, at 60 a second, make about 2.18 s. The tolerance
  // is three frames.
  EXPECT_NEAR(SavedData::total_play_time, 131 / 60.0, 0.05);

  Scenes::Load("room");
  Frames(2);
  ASSERT_TRUE(Scenes::Active().Find("Start/SubscriptionPanel"));
  EXPECT_TRUE(Scenes::Active().Find("Start/SubscriptionPanel/SubscriptionButton")->IsActive());

  SavedData::SetString("toy", "ball");
  MainLoop::Stop();
  EXPECT_EQ(Calls::all, (std::vector<std::string>{"early", "late", "paused", "quit"}));
  EXPECT_NE(Files::Read(folder / "data" / "saved_data.json").value_or("").find("ball"), std::string::npos) << "saved on quit";
  Start("intro");
  EXPECT_EQ(SavedData::session_num, 2);
  // The message is evaluated only when the check fails, so an empty list isn't indexed.
  EXPECT_TRUE(problems.empty()) << problems[0];
}

TEST_F(KitScene, AnAppInTheBackgroundHasSavedEverythingWhateverAServiceDoes) {
  Start("intro");
  SavedData::SetString("toy", "ball");
  Calls::fails = true;
  Scenes::GetAll<Quillon::Quillon>(true).at(0)->OnAppPaused(true);
  // Static, so left on it would make the service throw in later tests too.
  Calls::fails = false;
  // No Save is called here and no task awaited: the pause itself must have written the file before
  // it returned.
  EXPECT_NE(Files::Read(folder / "data" / "saved_data.json").value_or("").find("ball"), std::string::npos);
  EXPECT_EQ(problems.size(), 1u);
}

struct Browser : Quillon::PolicyBrowser {
  std::vector<std::string> calls;
  void OpenURL(const std::string& url) override { calls.push_back("open " + url); }
  void OpenLocalFile(const std::string& file) override { calls.push_back("file " + file); }
  void Close() override { calls.push_back("close"); }
  void SetNavigationEnabled(bool enabled) override { calls.push_back(enabled ? "free" : "bound"); }
};

TEST_F(KitScene, ThePolicyPageOpensOnceAndWithoutAConnectionFromTheApp) {
  const auto browser = std::make_shared<Browser>();
  using Page = Quillon::PrivacyPolicyController;
  Page::browser = browser;
  const std::string offline = "file PrivacyPolicy/PrivacyPolicyNoWifi.html";
  Page::Show();
  Page::Show();
  EXPECT_EQ(browser->calls, (std::vector<std::string>{offline, "free"})) << "no address is known";
  browser->OnClosed();
  browser->calls.clear();

  Quillon::KitSettings::Set({.privacy_policy_pages = {"http://127.0.0.1/p"}});
  Page::Show();
  // Two errors must give one fallback, not two: together the four events add only close, the local
  // page, free and bound.
  browser->OnFinishedLoadingWithError("", "net::ERR_CERT_INVALID");
  browser->OnFinishedLoadingWithError("", "net::ERR_NAME_NOT_RESOLVED");
  browser->OnFinishedLoading("file:///offline");
  browser->OnFinishedLoading("http://127.0.0.1/p");
  std::vector<std::string> expected = {"close", offline, "free", "bound"};
  // The result depends on the machine: without a connection Show opens the local page at once
  // instead of the address.
  if (Platform::IsOnline()) expected.insert(expected.begin(), "open http://127.0.0.1/p");
  else expected.insert(expected.begin(), {offline, "free"});
  EXPECT_EQ(browser->calls, expected);
  browser->OnClosed();
  EXPECT_FALSE(Page::state);
  Page::browser = nullptr;
}

TEST_F(KitScene, ThePolicyPopupClosesOnlyWhereItSays) {
  Write("scenes/popup.json",
        R"({ "objects": [ { "name": "Popup", "components": { "Canvas": {}, "PrivacyPolicyPopupController": {} }, "children": [
      { "name": "PrivacyPolicyPopupBackground", "components": { "Rectangle": {} }, "children": [
        { "name": "PrivacyPolicyPopupMain", "components": { "Rectangle": {} }, "children": [
          { "name": "PrivacyPolicyPopupBtnClose", "components": { "Rectangle": {}, "Animator": {
              "clips": [ { "name": "Press", "length": 0.5 } ] } } } ] } ] } ] } ] })");
  // The scene names no PrivacyPolicyCallbacks, so they have to be added once the popup has
  // started.
  const auto click = [](const char* part) {
    PointerEvent event;
    Scenes::Persistent().Find(part)->Get<Quillon::PrivacyPolicyCallbacks>()->OnPointerClick(event);
  };
  Start("popup");
  Frames();
  click("PrivacyPolicyPopupMain");
  click("PrivacyPolicyPopupBtnClose");
  Frames(20);
  EXPECT_TRUE(Scenes::Persistent().Find("Popup")) << "its button is still moving";
  // The clip lasts 0.5 s: 20 frames are 0.33 s, 40 are 0.67 s.
  Frames(20);
  EXPECT_FALSE(Scenes::Persistent().Find("Popup"));
  EXPECT_TRUE(problems.empty()) << problems[0];
}

}  // namespace
