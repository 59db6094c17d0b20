// The adapters of real networks, with libraries that answer as a test says.

#include "ads_world.h"
#include "engine/base/native.h"
#include "kit/ads/adapters/quill_ads_wrapper.h"
#include "kit/ads/core/ads_per_minute.h"
#include "kit/ads/core/analytics_helper.h"
#include "kit/ads/housead/quill_ads_library.h"
#include "kit/core/console.h"
#include "kit/core/integration_test.h"
#include "kit/core/quill_pulse_listener.h"
#include "kit/core/saved_data.h"

using namespace engine;

namespace Quillon {
namespace {

using Lines = std::vector<std::string>;

// What reaches the outside trackers.
struct Impressions : IOnTrackAdImpressionEvent {
  // Static because the tracker is registered once for the whole program. Each test has to clear
  // it, which the fixture's constructor does.
  static inline Lines all;
  AdTrackers::Trackers GetTracker() const override { return AdTrackers::singular; }
  void TrackAdImpressionEvent(const std::string& network, const std::string& type, const std::string&, const std::string& keyword,
                              const ImpressionData* data) override {
    // The value appears just when the network told what the ad earned or a rate was found, so a
    // line without a number means that no data came along.
    all.push_back(network + " " + type + " " + keyword + (data ? " " + NumberText(data->value) : ""));
  }
};
[[maybe_unused]] const bool isTold = AddAdTracker<IOnTrackAdImpressionEvent>(std::make_shared<Impressions>());

// Runs one adapter at a time against a library played by the test. Library has to come before Use,
// because the adapter hands over its listener while it starts; Tell then speaks to that listener
// as the library would, and Show collects the answers. What the adapter asked of the library is
// kept in "calls".
struct Adapters : AdsWorld {
  Adapters() { Impressions::all.clear(); }
  // One video at "reward_coins" and one interstitial at "double_coins", both of this network.
  void Use(int network, const std::string& key = "1;22") {
    // Both ads get the same key, so an adapter that splits it finds the same parts for each.
    const auto ad = [&](const char* type) {
      return Json{{"ad_network_id", network}, {"type", type}, {"key", key}, {"enabled", true}, {"fill_rate", 1}};
    };
    Json config{
        {"info", {{"country", "LV"}, {"production_app_id", "7"}}},
        {"settings",
         {{"ads_enabled", true},
          {"rewarded_ads_enabled", true},
          {"interstitial_ads_enabled", true},
          {"ad_reward_time", 30},
          {"ad_rates_by_ad_network",
           {{{"ad_service_id", network},
             {"rates_by_country", {{{"country", "lt;lv"}, {"video", 2}}, {{"country", "ALL"}, {"video", 0.5}}}}}}}}},
        {"ads", {{{"keyword", "reward_coins"}, {"ad", {ad("video")}}}, {{"keyword", "double_coins"}, {"ad", {ad("interstitial")}}}}},
        {"ad_networks", {{{"ad_network_id", network}, {"title", "Net"}, {"settings", {{"enabled", true}, {"key1", "a"}, {"key2", "b"}}}}}}};
    // Has to be written before the start, which reads it.
    Write("app_config.android", config.dump());
    Start("intro");
  }
  // A library that has every ad and notes what it is asked.
  void Library(const char* sdk) {
    Native::SetStandIn(sdk, [this](std::string_view method, const std::vector<NativeValue>& with) -> NativeValue {
      // The adapter passes a number by which its listener can be reached; without it Tell would
      // have nobody to talk to.
      if (method == "setListener") listener = std::get<long long>(with[0]);
      calls.push_back(std::string(method));
      // Questions are answered with yes, so the library seems started and full of ads; other
      // methods return false.
      return method.starts_with("is") || method.starts_with("getIs") || method.starts_with("has");
    });
  }
  void Tell(const std::string& event, Lines with = {}) {
    // A frame follows each event, so that the adapter's reaction can be seen right after Tell.
    NativeListener::Call(listener, event, std::move(with));
    Frames();
  }
  bool Called(const std::string& method) const { return std::ranges::find(calls, method) != calls.end(); }
  bool Show(const AdLocationKeyword& place) {
    return AdServices::ShowAd(place, [this](bool completed) { answers.push_back(completed); });
  }
  long long listener = 0;
  Lines calls;
  std::vector<bool> answers;
};

// Without its library, a network has no ads, and nobody waits for them. (It comes first: the others bring libraries along.)
TEST_F(Adapters, NetworksWithoutALibraryHaveNoAds) {
  for (const int network : {AdService::SERVICE_IRONSOURCE, AdService::SERVICE_KIDOZ, AdService::SERVICE_SUPER_AWESOME}) {
    Use(network);
    Frames(6);
    for (const auto& ad : AdServices::unique_ads) {
      if (ad->ad_network_id == network) {
        // One attempt means that the load hasn't been repeated, and six frames are far too short
        // for a load to run out of time.
        EXPECT_EQ(ad->attempt, 1) << network << " told at once that there is none";
      }
    }
    // Ends this run, so that the next network starts with a fresh game.
    MainLoop::Stop();
  }
}

TEST_F(Adapters, TheMakersOwnAdsRestTheGameWhileTheyAreOpen) {
  // This network needs a component of its own in the scene, beside the one of the kit.
  Write("scenes/intro.json", R"({ "objects": [ { "name": "Kit", "components": { "Quillon": {} } },
      { "name": "Quillon", "components": { "QuillAds": {} } } ] })");
  Use(AdService::SERVICE_QUILLADS);
  Frames(5);
  EXPECT_EQ(AdServices::state, AdServices::STATE_ENABLED);
  EXPECT_FALSE(AdServices::CanShowAd(AdLocation::KEYWORD_REWARD_COINS, true)) << "players get none";
  EXPECT_EQ(Impressions::all, Lines());
  // The library has ads from now on. The seconds that follow give the failed load time to be tried
  // again.
  Ads::QuillAdsLibrary::hasAds = true;
  Seconds(4);
  for (const bool watches : {true, false}) {
    ASSERT_TRUE(Show(AdLocation::KEYWORD_REWARD_COINS));
    Frames(2);
    ASSERT_TRUE(Ads::QuillAdsLibrary::IsOpen());
    // The frames below are run by the loop but not counted as game time, which shows that the game
    // really rests while the ad is open.
    const auto frame = Time::Frame();
    Frames(2);
    EXPECT_EQ(Time::Frame(), frame) << "nothing moves under it";
    Ads::QuillAdsLibrary::CloseAd(watches);
    Frames(3);
    EXPECT_GT(Time::Frame(), frame);
  }
  EXPECT_EQ(answers, (std::vector{true, false}));
  // Both shows are reported at 0.5, the rate of the "ALL" entry, also the one that was left early.
  EXPECT_EQ(Impressions::all, (Lines{"Net video reward_coins 0.5", "Net video reward_coins 0.5"}));
  // Asking for "LV" finds the entry "lt;lv": it holds several countries, and upper or lower case
  // doesn't matter.
  EXPECT_EQ(AdServices::GetAdImpressionRate("LV", AdService::SERVICE_QUILLADS)->video, 2);
  EXPECT_EQ(AdsShown::total_shown, 2);
  EXPECT_EQ(IntegrationTest::Make("QuillAdsTest")->TestIntegration().front().result, IntegrationTestResult::Result::Succeeded);
}

TEST_F(Adapters, ThePanelOfTheMakersOwnAdsGetsItsPlaceAsOneRecord) {
  Use(AdService::SERVICE_QUILLADS);
  std::vector<NativeValue> got;
  Native::SetRecorder([&](std::string_view, std::string_view method, const std::vector<NativeValue>& with) {
    if (method == "showPanel") got = with;
  });
  // The offset is set beforehand and travels with the call that shows the panel, as one JSON text
  // instead of two numbers.
  AdServices::SetPanelAdOffset({12, -30});
  Ads::QuillAds::Init();
  Ads::QuillAds::ShowPanel(false);
  // The recorder refers to a local variable, so it is taken away before the test ends.
  Native::SetRecorder({});
  EXPECT_EQ(got, (std::vector<NativeValue>{false, R"({"x":12,"y":-30})"}));
}

TEST_F(Adapters, AFilterThatFailsDoesNotKeepTheMakersOwnAdsFromStarting) {
  Write("scenes/intro.json", R"({ "objects": [ { "name": "Kit", "components": { "Quillon": {} } },
      { "name": "Quillon", "components": { "QuillAds": {} } } ] })");
  Lines filters;
  Native::SetRecorder([&](std::string_view, std::string_view method, const std::vector<NativeValue>& with) {
    if (method != "addFilter") return;
    // Noted before the exception, so the failed filter is in the list as well.
    filters.push_back(std::get<std::string>(with.at(0)));
    if (filters.size() == 1) throw std::runtime_error("expected by the test");
  });
  Use(AdService::SERVICE_QUILLADS);
  // The kit's own filter goes first and is the one that fails. This one must still reach the
  // library, and the network must still start.
  Ads::QuillAds::AddFilter("second");
  Frames(5);
  Native::SetRecorder({});
  EXPECT_EQ(filters, (Lines{"quillon_subscription", "second"}));
  EXPECT_EQ(AdServices::state, AdServices::STATE_ENABLED);
}

TEST_F(Adapters, TheMakersPageJoinsAConsoleThatComesLater) {
  Write("scenes/intro.json", R"({ "objects": [ { "name": "Kit", "components": { "Quillon": {} } },
      { "name": "Quillon", "components": { "QuillAds": {} } } ] })");
  Use(AdService::SERVICE_QUILLADS);
  Seconds(1.5);
  Lines pages;
  // Nobody answered the request for a tab in the first second and a half. The page has to be
  // offered again until somebody does, and no further once it was taken.
  Console::AddTab.Answer(Program(), [&](const std::string& name, const std::string&) {
    pages.push_back(name);
    return nullptr;
  });
  Seconds(4);
  // Withdrawn because the answer refers to the local list.
  Console::AddTab.Withdraw();
  EXPECT_EQ(pages, Lines{"QuillAds"});
}

TEST_F(Adapters, TheMediationWaitsForTheRewardAndForWhatAnAdEarned) {
  Library("IronSource");
  Use(AdService::SERVICE_IRONSOURCE);
  Frames(5);
  ASSERT_TRUE(Called("init"));
  EXPECT_FALSE(Called("loadRewardedVideo")) << "the library has one already";
  // The first ad brings a reward and what it earned, the second brings neither.
  for (const bool isRewarded : {true, false}) {
    ASSERT_TRUE(Show(AdLocation::KEYWORD_REWARD_COINS));
    Tell("rewardedVideoOpened");
    if (isRewarded) Tell("impressionDataReady", {R"({"adNetwork":"inner","revenue":0.25})"});
    Seconds(1.2);
    Tell("rewardedVideoClosed");
    // The library may tell of the reward after the closing, so the show stays open a little
    // longer. If nothing comes within a few frames, the answer is false, as in the second round.
    EXPECT_TRUE(IsShowing());
    if (isRewarded) Tell("rewardedVideoRewarded");
    Frames(7);
    EXPECT_FALSE(IsShowing());
  }
  EXPECT_EQ(answers, (std::vector{true, false}));
  EXPECT_EQ(Impressions::all, (Lines{"Net video reward_coins 0.25", "Net video reward_coins"})) << "each ad once";
}

TEST_F(Adapters, TheNetworksForChildren) {
  Library("KidozSDK.Kidoz");
  Use(AdService::SERVICE_KIDOZ);
  Frames(3);
  EXPECT_TRUE(Called("loadRewardedAd"));
  Tell("rewardedFailedToLoad", {"no"});
  EXPECT_FALSE(AdServices::CanShowAd(AdLocation::KEYWORD_REWARD_COINS, true));
  // Goes beyond the wait of three seconds that follows a failed load, so the network is asked
  // again before the library reports an ad.
  Seconds(3.2);
  Tell("rewardedLoaded", {"yes"});
  ASSERT_TRUE(Show(AdLocation::KEYWORD_REWARD_COINS));
  Tell("rewardedImpression", {""});
  // The reward comes before the closing here, and it is what turns the answer into true.
  Tell("rewardedRewardReceived", {""});
  Tell("rewardedClosed", {""});
  Frames(2);
  EXPECT_EQ(answers, std::vector{true});
  MainLoop::Stop();

  // Called looks through the whole list, so calls to the previous library would be mistaken for
  // calls to this one.
  calls.clear();
  Library("tv.superawesome.sdk.publisher.AwesomeAds");
  Use(AdService::SERVICE_SUPER_AWESOME);
  Frames(3);
  EXPECT_TRUE(Called("loadVideo"));
  // "22" is the second part of the key given by Use; with it the library says which ad the event
  // is about.
  Tell("Video", {"22", "8"});
  EXPECT_EQ(AdsShown::total_shown, 0) << "an end without a show means nothing";
  Tell("Video", {"22", "0"});
  ASSERT_TRUE(Show(AdLocation::KEYWORD_REWARD_COINS));
  // The ad opens and ends without an event for the reward in between, so the answer is false. It
  // still counts as an impression, the second after that of the first network.
  for (const char* event : {"4", "8"}) Tell("Video", {"22", event});
  Frames(2);
  EXPECT_EQ(answers, (std::vector{true, false})) << "closed before its end";
  EXPECT_EQ(Impressions::all.size(), 2u);
}

TEST(AdSelfTests, ANetworkBehindTheMediationNeedsItsSwitch) {
  using Result = IntegrationTestResult::Result;
  const auto test = IntegrationTest::Make("IronSourceTest");
  // The entry that is switched off may lack its symbol without harm. Once it is switched on below,
  // the same check has to fail.
  test->integration_data = {{"ironsource_mediation_admob", "", true}, {"ironsource_mediation_inmobi", "", false}, {"singular", "", true}};
  EXPECT_EQ(test->CheckIfScriptingSymbolsWereAdded(), Result::Succeeded);
  test->integration_data[1].enabled = true;
  EXPECT_EQ(test->CheckIfScriptingSymbolsWereAdded(), Result::Failed);
}

// --- counting -----------------------------------------------------------------------------------

TEST(AdTracking, TheLinksQueryBeginsOnce) {
  // What joins a new parameter depends on the link: "?" if there is no query yet, nothing if the
  // link ends with "?", and "&" if a parameter stands there already. A text that isn't an address
  // gets "&" too.
  EXPECT_EQ(AnalyticsHelper::GetStartOfQueryParameter("https://a.b/c"), "?");
  EXPECT_EQ(AnalyticsHelper::GetStartOfQueryParameter("https://a.b/c?"), "");
  EXPECT_EQ(AnalyticsHelper::GetStartOfQueryParameter("https://a.b/c?d=e"), "&");
  EXPECT_EQ(AnalyticsHelper::GetStartOfQueryParameter("no address"), "&");
  std::string link = "https://a.b/?x=1";
  const ImpressionData data{.ad_source = "a b/c"}, none;
  // The blank becomes %20 and the slash %2F, or the source would break the link. An empty source
  // and missing data both give "unknown".
  AnalyticsHelper::AppendAdSourceParameterToURL(link, &data);
  AnalyticsHelper::AppendAdSourceParameterToURL(link, &none);
  AnalyticsHelper::AppendAdSourceParameterToURL(link, nullptr);
  EXPECT_EQ(link, "https://a.b/?x=1&ad_source=a%20b%2Fc&ad_source=unknown");
}

TEST_F(Adapters, NewPlayersAdsAreCountedByTheHour) {
  Start("intro");
  Frames(2);
  EXPECT_TRUE(AdsPerMinuteTracker::IsEnabled());
  // 61 minutes pass two half-hour marks at once. They are worked off one per frame, so the record
  // shows 30 first and 60 a frame later, where it stays until the next mark is reached.
  SavedData::total_play_time = 61 * 60;
  AdsShown::rewarded_videos_shown = 2;
  Frames(1);
  EXPECT_EQ(SavedData::GetJSON("AdsPerMinute"), "1|30|0|2|0") << "one mark a frame";
  Frames(3);
  EXPECT_EQ(SavedData::GetJSON("AdsPerMinute"), "1|60|0|2|0");
  MainLoop::Stop();
  Start("intro");
  Frames(2);
  // The counter of this run begins anew, and the saved 2 is added to it: 2 + 1 = 3. Two frames are
  // enough for the marks at 90 and 120.
  AdsShown::rewarded_videos_shown = 1;
  SavedData::total_play_time = 121 * 60;
  Frames(2);
  EXPECT_EQ(SavedData::GetJSON("AdsPerMinute"), "1|120|0|3|0");
  SavedData::SetJSON("AdsPerMinute", "1|x");
  // Drops what is held in memory, so the record is read again. As it can't be read, counting stays
  // off instead of beginning from zero.
  AdsPerMinuteTracker::Forget();
  Frames(2);
  EXPECT_FALSE(AdsPerMinuteTracker::IsEnabled());
}

}  // namespace
}  // namespace Quillon
