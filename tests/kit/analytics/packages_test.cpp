// The packages beside the kit's own: frame rates, app analytics, attribution, and what the developers see of all this.

#include "analytics_world.h"
#include "engine/base/clock.h"
#include "engine/base/native.h"
#include "kit/analytics/firebase_wrapper.h"
#include "kit/analytics/fps_tracker.h"
#include "kit/analytics/quill_pulse_tab.h"
#include "kit/analytics/singular_wrapper.h"
#include "kit/core/ad_tracking.h"
#include "kit/core/app_config.h"
#include "kit/core/console.h"
#include "kit/core/integration_test.h"

using namespace engine;
using namespace Quillon;

namespace {

// Turns the native calls of the app analytics and the attribution into lines of text in calls, so
// that tests can compare them in order. Calls to other native classes are passed over.
class Packages : public AnalyticsWorld {
 protected:
  Packages() {
    Native::SetRecorder([this](std::string_view name, std::string_view method, const std::vector<NativeValue>& with) {
      if (name != FirebaseWrapper::ANALYTICS && name != SingularWrapper::SDK) return;
      std::string line(method);
      // Only texts and booleans leave a trace; a value of another kind adds nothing to the line.
      for (const NativeValue& value : with) {
        if (const auto* text = std::get_if<std::string>(&value)) line += " " + *text;
        if (const auto* yes = std::get_if<bool>(&value)) line += *yes ? " yes" : " no";
      }
      calls.push_back(line);
    });
  }
  // The recorder holds a pointer to this fixture, so it has to go before the fixture does.
  ~Packages() override { Native::SetRecorder({}); }
  // What an ad that was shown makes the trackers say.
  Lines Show(int tracker, const std::string& count, int day, const ImpressionData* data = nullptr) {
    calls.clear();
    for (const auto& one : RegisteredAdTrackers<IOnTrackAdImpressionEvent>())
      if (one->GetTracker() == tracker) one->TrackAdImpressionEvent("Net", "video", count, "shop", data);
    for (const auto& one : RegisteredAdTrackers<IOnTrackAdDayImpressionEvents>())
      if (one->GetTracker() == tracker) one->TrackAdDayImpressionEvents(day, "Net", "video", count);
    return calls;
  }
  Lines calls;
};

TEST_F(Packages, FrameRatesAreToldAtTheMinutesThatTheRuleNames) {
  // Four entries, three reports: 300 and 900 as they are named, and one at 60. The abc is no
  // number and must not keep the 900 after it from working.
  Rules({{{"ev", "fps"}, {"pr", {{{"k", "tracked_on"}, {"v", "30;300;abc;900"}}}}}, {{"ev", "fps_location"}}});
  Start("intro");
  ASSERT_TRUE(IsReady());
  // 2000 frames of half a second make 1000 seconds, enough to pass the last mark at 900. Two
  // frames a second is also why sf and mf are 2.
  for (int i = 0; i < 2000; ++i) {
    Clock::NextFrame(0.5);
    FPSTrackerController::Update();
  }
  ASSERT_TRUE(Until([&] { return Told().size() >= 3; }));
  auto told = Told();
  // Reports may arrive in any order. As text, t=300 sorts before t=60, and that before t=900.
  std::ranges::sort(told);
  ASSERT_EQ(told.size(), 3u);
  EXPECT_TRUE(told[0].starts_with("fps t=300 sf=2 mf=2")) << told[0];
  EXPECT_TRUE(told[1].starts_with("fps t=60 ")) << told[1];
  EXPECT_TRUE(told[2].starts_with("fps t=900 ")) << told[2];
}

TEST_F(Packages, APlaceIsMeasuredOnceAndNotWhileDevelopersWatch) {
  Write("scenes/room.json", R"({ "objects": [ { "name": "Frames", "components": { "SceneFPSTracker": {} } } ] })");
  Rules({{{"ev", "fps_location"}}});
  Start("intro");
  ASSERT_TRUE(IsReady());
  Tracked console;
  Console::IsOpen.Answer(console, [] { return true; });
  const auto visit = [] {
    Scenes::Load("room");
    Frames(16 * 60);
  };
  // While the console counts as open the result goes on the screen and no event is sent.
  visit();
  ASSERT_TRUE(Scenes::Active().Find("FPS measure container"));
  EXPECT_EQ(Scenes::Active().Get<Text>()->text, "'room' average FPS: 60. Measure duration: 10s.");
  // From here on the visits are a player's: two of them, and one report.
  Console::IsOpen.Withdraw();
  visit();
  visit();
  ASSERT_TRUE(Until([&] { return !Told().empty(); }));
  Frames(60);
  EXPECT_EQ(Told(), Lines{"fps_location n=room f=60"});
}

TEST_F(Packages, AppAnalyticsWaitForTheConfigurationAndItsCountries) {
  // Only the first case collects: it has a list of countries, and the player's is not on it. No
  // list at all means no, and ga_disabled outweighs a list.
  const std::pair<const char*, bool> cases[] = {{R"("ga_disabled_countries":"us;gb")", true},
                                                {R"("ga_disabled_countries":"us;lt;xx")", false},
                                                {"", false},
                                                {R"("ga_disabled":true,"ga_disabled_countries":"us")", false}};
  for (const auto& [settings, collects] : cases) {
    AppConfig(settings);
    calls.clear();
    Start("intro");
    FirebaseWrapper::TrackGenericEvent("dropped");
    // Logged before the decision, this waits and is sent once collecting is on, or dropped when it
    // is off. The generic event above is lost in either case.
    FirebaseWrapper::LogEvent("early", {{"a", 1}});
    ASSERT_TRUE(Until(FirebaseWrapper::IsInitialized));
    std::erase_if(calls, [](const std::string& line) { return line == "StopAllTracking" || line == "instance"; });
    EXPECT_EQ(calls, collects ? (Lines{"SetAnalyticsCollectionEnabled yes", R"(LogEvent early {"a":1})"})
                              : Lines{"SetAnalyticsCollectionEnabled no"})
        << settings;
    if (collects) {
      const ImpressionData data{.ad_source = "s", .currency = "eur", .value = 0.5};
      // Ten on day 0 gives four lines, among them events with the count in their name; twelve
      // gives just two.
      EXPECT_EQ(Show(AdTrackers::firebase, "10", 0),
                (Lines{R"(LogEvent ad_finished {"ad_network":"Net","ad_type":"video","finished_count":"10"})", "LogEvent ad_finished_10 {}",
                       R"(LogEvent ad_impression_day {"day":"0"})", "LogEvent ad_finished_24h_10 {}"}));
      EXPECT_EQ(Show(AdTrackers::firebase, "12", 0).size(), 2u);
      EXPECT_EQ(
          Show(AdTrackers::firebase, "12", 0, &data)[1],
          R"(LogEvent ad_impression {"ad_platform":"","ad_source":"s","ad_unit_name":"","ad_format":"","currency":"EUR","value":0.5})");
    }
    MainLoop::Stop();
  }
}

TEST_F(Packages, AppAnalyticsHearThatADamagedStoreWasRecovered) {
  // Collecting has to be on, or the event would be dropped.
  AppConfig(R"("ga_disabled_countries":"us")");
  Start("intro");
  MainLoop::Stop();
  // The first run is over, so it can't write over the damage. With the backup broken too there is
  // no good copy to fall back on, yet the recovery is told once, not once for each file.
  for (const char* file : {"saved_data.json", "saved_data_backup.json"}) Files::Write(folder / "data" / file, "{");
  calls.clear();
  Start("intro");
  ASSERT_TRUE(Until(FirebaseWrapper::IsInitialized));
  EXPECT_EQ(std::ranges::count(calls, R"(LogEvent saved_data_recovered {"error_cause":"file_parse_failed"})"), 1);
}

// Every scene brings the packages along, so that one can begin with any.
TEST_F(Packages, ThereIsOneOfEachHoweverManyScenesOneVisits) {
  // The copy brings the kit and its packages along on each visit; the extra ones must go again, or
  // the persistent roots would grow.
  std::filesystem::copy_file(folder / "content" / "scenes" / "intro.json", folder / "content" / "scenes" / "room.json");
  Start("intro");
  const std::size_t kept = Scenes::Persistent().Roots().size();
  for (int visit = 0; visit < 3; ++visit) {
    Scenes::Load("room");
    Frames(5);
  }
  EXPECT_EQ(Scenes::Persistent().Roots().size(), kept);
}

TEST_F(Packages, AttributionStartsWithAKeyAndCountsAFirstOpenAfterFiveSeconds) {
  Start("intro");
  ASSERT_TRUE(Until([&] { return !calls.empty() && Quillon::AppConfig::settings; }));
  EXPECT_EQ(std::ranges::count(calls, "StopAllTracking"), 1) << "no key";
  EXPECT_FALSE(SingularWrapper::IsInitialized());
  MainLoop::Stop();
  std::filesystem::remove_all(folder / "data");  // a new install
  std::filesystem::remove(folder / "data-preferences.json");
  AppConfig(R"("singular_api_key":"k","singular_api_secret":"s")");
  // The first pass finds no saved data and counts as a new install; the second finds what the
  // first left, so it has no first open.
  for (const int firstOpens : {1, 0}) {
    calls.clear();
    Start("intro");
    ASSERT_TRUE(Until(SingularWrapper::IsInitialized));
    EXPECT_EQ(std::ranges::count(calls, "SetApiKey k s"), 1);
    EXPECT_EQ(std::ranges::count(calls, "TrackingUnder13"), 1);
    EXPECT_EQ(std::ranges::count(calls, "Event app_open"), 1);
    // 280 frames are about 4.7 seconds and the 60 after them bring it to 5.7, so the two checks
    // stand on either side of five.
    Frames(280);
    EXPECT_EQ(std::ranges::count(calls, "Event first_open"), 0);
    Frames(60);
    EXPECT_EQ(std::ranges::count(calls, "Event first_open"), firstOpens);
    if (firstOpens) MainLoop::Stop();
  }
  const ImpressionData data{.ad_platform = "p", .currency = "USD", .value = 2};
  // Day 1 adds no event of the first 24 hours, while day 0 below ends with one.
  EXPECT_EQ(Show(AdTrackers::singular, "20", 1, &data),
            (Lines{R"(Event ad_finished {"ad_network":"Net","ad_type":"video","finished_count":"20"})", "Event ad_finished_20",
                   R"(AdRevenue {"ad_platform":"p","ad_currency":"USD","ad_revenue":2.0})"}));
  EXPECT_EQ(Show(AdTrackers::singular, "4", 0).back(), "Event ad_finished_24h_4");
}

TEST_F(Packages, DevelopersSeeTheRulesAndChangeTheShare) {
  Rules({{{"ev", "fps"}, {"mts", 5}, {"pr", {{{"k", "tracked_on"}, {"v", "60"}}}}}}, {{{"ev", "game"}, {"p", 0.25}}});
  Start("intro");
  Object& screen = Object::Create("Screen");
  screen.Add<Canvas>();
  Object& tab = Object::Create("Tab", &screen);
  const auto label = [&](const char* name) -> Text& { return Object::Create(name, &tab).Add<Text>(); };
  // Kept off while its fields are filled in, so that the controller has all of them when the tab
  // goes on.
  tab.SetActive(false);
  auto& controller = tab.Add<QuillPulsePackage::QuillPulseTabController>();
  controller.userIDText = label("id");
  controller.eventEntry = label("entry");
  controller.eventEntry->object().SetActive(false);
  controller.eventContentsParent = Object::Create("list", &tab);
  controller.percentageInputField = Object::Create("share", &tab).Add<InputField>();
  QuillPulsePackage::QuillPulseWrapper::SetUserEventsPercentage(0.123456789012);
  tab.SetActive(true);
  EXPECT_EQ(controller.percentageInputField->value, "0.12345679");
  ASSERT_TRUE(IsReady());
  const auto rules = controller.eventContentsParent->GetAllInChildren<Text>();
  ASSERT_EQ(rules.size(), 2u);
  EXPECT_EQ(rules[0]->text,
            "fps\nEnabled: True\nMaximum times event can be tracked: 5\nMaximum amount of additional parameters: -1\n"
            "Percentage of events tracked: 1\nCustom Parameters: \n  'tracked_on': '60'");
  EXPECT_NE(rules[1]->text.find("tracked: infinite"), std::string::npos);
  // 1.5 is held at 1, words count as 0, and a comma works as the decimal point.
  for (const auto& [typed, share] : {std::pair("1.5", 1.0), {"words", 0.0}, {"0,5", 0.5}}) {
    controller.SetCurrentValue(typed);
    EXPECT_EQ(QuillPulsePackage::QuillPulseWrapper::UserPercentage(), share);
  }
  controller.OnClickUserId();
  EXPECT_EQ("User ID: " + Platform::Clipboard(), "User ID: " + std::to_string(QuillPulsePackage::QuillPulseWrapper::UserID()));
  EXPECT_EQ(controller.userIDText->text, "User ID copied");
  // 70 frames are a little over a second, after which the number is back in place of the notice.
  Frames(70);
  EXPECT_EQ(controller.userIDText->text, "User ID: " + Platform::Clipboard());

  const auto verdict = [](const char* test) { return IntegrationTest::Make(test)->TestIntegration().front().result; };
  using Result = IntegrationTestResult::Result;
  EXPECT_EQ(verdict("QuillPulseTest"), Result::Succeeded);
  EXPECT_EQ(verdict("FirebaseAnalyticsTest"), Result::Succeeded);
  EXPECT_EQ(verdict("SingularTest"), Result::Failed) << "without a key";
}

}  // namespace
