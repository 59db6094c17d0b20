/*
 * Drives AdServices through whole runs of the game, with fake networks in place of real ones. A
 * test writes a configuration, starts a scene and advances frames until the services are up, then
 * asks for shows by keyword and plays the network's part by reporting how an ad ended. State,
 * timers and settings are static and shared, so tests set them directly to reach a situation
 * quickly. Later tests cover what stands in scenes: tappable surfaces, the start panel and the
 * link between a campaign and the subscription club.
 */
#include "kit/ads/core/ad_services.h"

#include <unistd.h>

#include "ads_world.h"
#include "engine/input/inject.h"
#include "kit/ads/adapters/quill_ads_wrapper.h"
#include "kit/ads/core/in_game_ad_unit.h"
#include "kit/ads/core/panel_ad_controller.h"
#include "kit/core/console.h"
#include "kit/core/subscription_facade.h"
#include "service/server.h"
#include "support/test_server.h"

using namespace engine;

namespace Quillon {
namespace {

// Registration happens while static objects are initialised, before a test runs. The constant
// merely gives the two calls a place to stand.
[[maybe_unused]] const bool areThere = AdServices::Register([] { return std::make_shared<FakeNetwork>(901); }) &&
                                       AdServices::Register([] { return std::make_shared<FakeNetwork>(902); });

const Json kVideo{{"ad_network_id", 901}, {"type", "video"}};
// The two offers for one place differ in both fill rate and priority, so the resulting order shows
// how the two are weighed.
const Json kBetween{{"ad_network_id", 901}, {"type", "interstitial"}, {"fill_rate", 70}, {"priority", 2}};
const Json kBetweenToo{{"ad_network_id", 902}, {"type", "interstitial"}, {"fill_rate", 30}, {"priority", 1}};

struct Ads : AdsWorld {
  // Lists the network ids in the order in which they would be asked for a given draw. Passing the
  // draw in makes the random choice repeatable.
  std::vector<int> Order(int draw) {
    std::vector<int> networks;
    for (const AdLocation* location : AdServices::SelectLocations("between_scenes", draw)) networks.push_back(location->ad->ad_network_id);
    return networks;
  }
};

TEST_F(Ads, AreOffUntilAConfigurationSwitchesThemOn) {
  Configure({{{"keyword", "reward_coins"}, {"ad", {kVideo}}}}, {{"ads_enabled", false}});
  Start("intro");
  Frames(3);
  EXPECT_EQ(AdServices::state, AdServices::STATE_DISABLED);
  // Switched off means that no service is even created, not just that shows are refused.
  EXPECT_TRUE(AdServices::ad_services.empty());
  EXPECT_FALSE(AdServices::ShowAd(AdLocation::KEYWORD_REWARD_COINS));
}

TEST_F(Ads, AFullShowIsSilentShieldedAndAnsweredOnce) {
  // The rewarded place is one the player chooses, the "start" place is forced on the player. The
  // two delays below hold back the forced one and leave the other free.
  Configure({{{"keyword", "reward_coins"}, {"ad", {kVideo}}}, {{"keyword", "start"}, {"ad", {kBetween}}}},
            {{"first_ad_delay", 3}, {"next_ad_delay", 5}});
  Start("intro");
  Frames(4);
  ASSERT_EQ(AdServices::state, AdServices::STATE_ENABLED);
  EXPECT_FALSE(AdServices::CanShowAd(AdLocation::KEYWORD_START, true)) << "forced places wait at first";
  Seconds(3);
  EXPECT_TRUE(AdServices::CanShowAd(AdLocation::KEYWORD_START, true));

  std::vector<bool> answers;
  // The callback collects its answers in a list, so a second answer for the same show would be
  // noticed.
  ASSERT_TRUE(AdServices::ShowAd(AdLocation::KEYWORD_REWARD_COINS, [&](bool completed) { answers.push_back(completed); }));
  EXPECT_FALSE(AdServices::ShowAd(AdLocation::KEYWORD_START)) << "one at a time";
  Frames(2);
  // Nothing is answered while the ad is open; the answer comes after the network reports the end.
  // Until then the game is silent and the overlay is up.
  EXPECT_TRUE(answers.empty());
  EXPECT_EQ(AudioSource::MasterVolume(), 0);
  EXPECT_TRUE(Scenes::Persistent().Find("AdOverlay")->IsActive());
  FakeNetwork::Get(901).AdCompleted(true);
  Frames(2);
  EXPECT_EQ(answers, std::vector{true});
  EXPECT_EQ(AudioSource::MasterVolume(), 1);
  EXPECT_FALSE(Scenes::Persistent().Find("AdOverlay")->IsActive());
  // The first delay has passed already; what holds the place back now is next_ad_delay, counted
  // anew after the show.
  EXPECT_FALSE(AdServices::CanShowAd(AdLocation::KEYWORD_START, true)) << "a pause follows every ad";
  EXPECT_TRUE(AdServices::CanShowAd(AdLocation::KEYWORD_REWARD_COINS, true)) << "the next one is loaded at once";
  Seconds(5);
  EXPECT_TRUE(AdServices::CanShowAd(AdLocation::KEYWORD_START, true));
}

// The whole way: a server's configuration switches ads on, and the tracker link tells it of every show.
TEST_F(Ads, AServersConfigurationSwitchesThemOn) {
  service::Server server(0, folder / "service");
  KitSettings::Set({.bundle_id = "com.quillon.pets.free", .app_version = "1.2.3", .config_url_1 = server.Address() + "/config/"});
  // Configure writes the file into the game's own content. It is then moved to the server's
  // folder, so the game can get it in no other way than by asking the server.
  Configure({{{"keyword", "reward_coins"}, {"ad", {kVideo}}}});
  std::filesystem::create_directories(folder / "service" / "app-config");
  std::filesystem::rename(folder / "content" / "app_config.android", folder / "service" / "app-config" / "config.json");
  Start("intro");
  // The answer travels over a real connection, so simulated frames alone would run out too soon.
  // The short sleep gives the server up to about five seconds of real time, and the loop ends as
  // soon as an ad is ready.
  for (int i = 0; i < 5000 && !AdServices::CanShowAd(AdLocation::KEYWORD_REWARD_COINS, true); ++i) Frames(), usleep(1000);
  EXPECT_TRUE(AdServices::ShowAd(AdLocation::KEYWORD_REWARD_COINS));
  EXPECT_EQ(AppConfig::info->country, "LV");
}

TEST_F(Ads, AnAdWhoseEndNobodyTellsIsEndedAfterAMinute) {
  // The reward time is longer than the limit on purpose: the show ends after a minute all the
  // same, and counts as not completed.
  Configure({{{"keyword", "reward_coins"}, {"ad", {kVideo}}}}, {{"ad_reward_time", 100}});
  Start("intro");
  Frames(4);
  std::vector<bool> answers;
  ASSERT_TRUE(AdServices::ShowAd(AdLocation::KEYWORD_REWARD_COINS, [&](bool completed) { answers.push_back(completed); }));
  Seconds(59.5);
  EXPECT_TRUE(IsShowing());
  Seconds(1);
  EXPECT_FALSE(IsShowing());
  EXPECT_EQ(answers, std::vector{false});
  // The network has to be usable again after a show that was cut off, or the next ShowAd would
  // fail.
  EXPECT_EQ(FakeNetwork::Get(901).state, AdService::STATE_ENABLED);

  ASSERT_TRUE(AdServices::ShowAd(AdLocation::KEYWORD_REWARD_COINS, [&](bool completed) { answers.push_back(completed); }));
  // Switching off during a show must still answer the waiting caller, with false, and not leave it
  // hanging.
  AdServices::state = AdServices::STATE_DISABLED;  // the club switches them off meanwhile
  Frames(3);
  EXPECT_EQ(answers, (std::vector{false, false}));
  // Goes past the one-minute limit as well, so that a late end of the same show would have had its
  // chance to upset the sound.
  Seconds(61);
  EXPECT_EQ(AudioSource::MasterVolume(), 1) << "the game doesn't stay silent";
}

// Two networks at one place: the draw decides by fill rate who is asked first, and the one that shows nothing is always last.
TEST_F(Ads, AreAskedInTheOrderOfPriorityAndFillRate) {
  Configure({{{"keyword", "between_scenes"}, {"ad", {kBetween, kBetweenToo}}}});
  Start("intro");
  Frames(4);
  const int none = AdService::SERVICE_NO_FILL;
  // The draws stand on both sides of each border. Up to 11565 network 902 comes first, from 11566
  // on it is 901; crossing from 38550 to 38551 changes nothing in this setup.
  EXPECT_EQ(Order(0), (std::vector{902, 901, none}));
  EXPECT_EQ(Order(11565), (std::vector{902, 901, none}));
  EXPECT_EQ(Order(11566), (std::vector{901, 902, none}));
  EXPECT_EQ(Order(38550), (std::vector{901, 902, none}));
  EXPECT_EQ(Order(38551), (std::vector{901, 902, none}));
  EXPECT_EQ(Order(65534), (std::vector{901, 902, none}));

  // A wish puts its network first whatever the draw says, and is used up by that. 902 leaves the
  // list after one selection, while 4, which has no ad here, stays for later; the same draw then
  // gives 901 again.
  AppConfig::settings->ad_priorities = {{.type = "interstitial", .ad_networks = {4, 902}}};
  EXPECT_EQ(Order(11566).front(), 902) << "wished for once";
  EXPECT_EQ(AppConfig::settings->ad_priorities[0].ad_networks, std::vector{4});
  EXPECT_EQ(Order(11566).front(), 901);

  // A network that throws while showing must not spoil the show. Each of the five rounds has to
  // end up at 902, which is why its count is exactly five.
  FakeNetwork::Get(901).throws = true;
  for (int i = 0; i < 5; ++i) {
    EXPECT_TRUE(AdServices::ShowAd(AdLocation::KEYWORD_BETWEEN_SCENES)) << "the other network steps in";
    FakeNetwork::Get(902).AdCompleted(true);
    Frames(3);
    // Clears the pause that follows an ad, so the next round may show at once.
    AdServices::forced_ads_timeout = -1;
  }
  EXPECT_EQ(FakeNetwork::Get(902).shown.size(), 5u);
}

TEST_F(Ads, WhichPlacesMayShowSome) {
  Configure({{{"keyword", "forced"}, {"ad", {kBetween}}},
             {{"keyword", "reward_coins"}, {"ad", {kVideo}}},
             {{"keyword", "start_panel"}, {"ad", {{{"ad_network_id", 901}, {"type", "panel"}}}}},
             {{"keyword", "tool_unlock"}, {"ad", {{{"ad_network_id", 901}, {"type", "video"}, {"enabled", false}}}}},
             {{"keyword", "double_coins"}, {"ad", {{{"ad_network_id", 903}, {"type", "video"}}}}}},
            {{"forced_video_ad_interval", 20}});
  Start("intro");
  Frames(4);
  using Place = AdLocation;
  // No place is configured for the end of a branch. It is served by the general "forced" entry and
  // so obeys both the forced interval and the switch for interstitials further down.
  EXPECT_FALSE(AdServices::CanShowAd(Place::KEYWORD_BRANCH_END, true)) << "both timers";
  Seconds(20);
  EXPECT_TRUE(AdServices::CanShowAd(Place::KEYWORD_BRANCH_END, true));
  EXPECT_TRUE(AdServices::CanShowAd(Place::KEYWORD_REWARD_COINS, true));
  // The flag asks for an ad that is really ready. With false, the service that shows nothing is
  // enough, which is why the place seems available although ShowAd then fails.
  EXPECT_FALSE(AdServices::CanShowAd(Place::KEYWORD_DOUBLE_COINS, true)) << "no such network here";
  EXPECT_TRUE(AdServices::CanShowAd(Place::KEYWORD_DOUBLE_COINS, false)) << "the one that shows nothing";
  EXPECT_FALSE(AdServices::ShowAd(Place::KEYWORD_DOUBLE_COINS));

  // Drops what was reported so far, so that the count covers just the three questions about the
  // disabled ad.
  problems.clear();
  for (int i = 0; i < 3; ++i) EXPECT_FALSE(AdServices::CanShowAd(Place::KEYWORD_TOOL_UNLOCK, true));
  EXPECT_EQ(problems.size(), 1u) << "told once, however often one asks";

  // Each switch affects its own kind: without interstitials the rewarded place still works.
  AppConfig::settings->interstitial_ads_enabled = false;
  EXPECT_FALSE(AdServices::CanShowAd(Place::KEYWORD_BRANCH_END, true));
  EXPECT_TRUE(AdServices::CanShowAd(Place::KEYWORD_REWARD_COINS, true));
  AppConfig::settings->rewarded_ads_enabled = false;
  EXPECT_FALSE(AdServices::CanShowAd(Place::KEYWORD_REWARD_COINS, true));
  EXPECT_FALSE(AdServices::RewardedAdsEnabled());
  // Switched on again so that the next refusal comes from the bundle postfix alone.
  AppConfig::settings->rewarded_ads_enabled = true;
  AppConfig::bundle_id_postfix = ".full";
  EXPECT_FALSE(AdServices::CanShowAd(Place::KEYWORD_REWARD_COINS, true));
  // The postfix stops videos but not the panel.
  EXPECT_TRUE(AdServices::CanShowAd(Place::KEYWORD_START_PANEL, true));
}

TEST_F(Ads, FailedLoadsWaitLongerAndLonger) {
  Configure({{{"keyword", "reward_coins"}, {"ad", {kVideo}}}});
  Start("intro");
  Frames(2);
  FakeNetwork& network = FakeNetwork::Get(901);
  AdData& ad = *network.ads.front();
  // From here on every load goes unanswered with an ad. The ad is then replaced by a new one with
  // the same place, so its attempts are counted from the start and not from those made during
  // start-up.
  network.fills = false;
  ad = AdData(901, "k", "", "video", ad.ad_location.get());
  ad.SetAdService(network);
  ad.max_attempts = 3;
  // Loads made before the replacement don't belong to the count.
  network.loads = 0;
  Frames(2);
  EXPECT_EQ(network.loads, 1);
  // The second attempt is due 10 + 3 = 13 seconds after the first: 12.8 seconds are too early, 0.4
  // more are enough.
  Seconds(12.8);  // ten to load, three to wait
  EXPECT_EQ(network.loads, 1);
  Seconds(0.4);
  EXPECT_EQ(network.loads, 2);
  // The wait has grown to six seconds, so the third attempt is due 10 + 6 = 16 seconds after the
  // second.
  Seconds(16.2);
  EXPECT_EQ(network.loads, 3);
  // Three attempts are the maximum set above, so even a minute more brings no other.
  Seconds(60);
  EXPECT_EQ(network.loads, 3) << "no fourth attempt in this run";
}

TEST_F(Ads, AConfigurationCanBeReadAgain) {
  FakeNetwork::failsToStart = true;
  Configure({{{"keyword", "reward_coins"}, {"ad", {kVideo}}}, {{"keyword", "double_coins"}, {"ad", {kVideo}}}});
  Start("intro");
  Frames(2);
  EXPECT_EQ(AdServices::state, AdServices::STATE_DISABLED) << "no network started";
  FakeNetwork::failsToStart = false;
  for (int i = 0; i < 3; ++i) {
    // Setting this state by hand makes the following frames read the configuration again.
    AdServices::state = AdServices::STATE_LOADING_CONFIG;
    Frames(2);
    EXPECT_EQ(AdServices::state, AdServices::STATE_ENABLED);
    // The same numbers on each pass show that reading again replaces services, places and ads and
    // doesn't pile them up; the running network isn't started a second time either.
    EXPECT_EQ(AdServices::ad_services.size(), 3u);
    EXPECT_EQ(AdServices::ad_locations.size(), 4u);
    EXPECT_EQ(FakeNetwork::Get(901).ads.size(), 1u) << "two places share it";
    EXPECT_EQ(FakeNetwork::Get(901).starts, 1);
  }
  // The network vanishes from the configuration while it is running. It can't be unstarted, but it
  // must lose its ads.
  std::erase_if(AppConfig::ad_networks, [](const auto& network) { return network.ad_network_id == 901; });
  AdServices::state = AdServices::STATE_LOADING_CONFIG;
  Frames(2);
  EXPECT_TRUE(FakeNetwork::Get(901).ads.empty()) << "it runs, but nobody wants it any more";
}

TEST_F(Ads, TestAdsOpenCountAndEnd) {
  Configure({{{"keyword", "reward_coins"}, {"ad", {kVideo}}}}, {{"ad_reward_time", 4}});
  Start("intro");
  Frames(3);
  // Takes the real network out, so that the test ads have to serve the place.
  FakeNetwork::Get(901).state = AdService::STATE_DISABLED;
  AdServices::SetupTestAds();
  Frames(2);
  EXPECT_FALSE(AdServices::CanShowAd(AdLocation::KEYWORD_REWARD_COINS, true)) << "loading takes half a second";
  Seconds(0.6);
  std::vector<bool> answers;
  // Opens a test ad and returns its buttons. Fatal assertions of the test library work only in
  // functions returning void, so a missing view is reported here and comes back as null.
  const auto show = [&] {
    EXPECT_TRUE(AdServices::ShowAd(AdLocation::KEYWORD_REWARD_COINS, [&](bool completed) { answers.push_back(completed); }));
    Frames(2);
    const Object* view = Scenes::Persistent().Find("Test Ads/View");
    EXPECT_TRUE(view);
    return view ? view->Get<TestAdsEvents>() : nullptr;
  };
  TestAdsEvents* buttons = show();
  ASSERT_TRUE(buttons);
  EXPECT_EQ(buttons->object().Find("Place")->Get<Text>()->text, "reward_coins");
  buttons->CloseCompleted();
  Seconds(1);
  buttons = show();
  buttons->CloseNotCompleted();
  // The first answer counts: the ad was left early, and closing it again as completed must not add
  // or change an answer.
  buttons->CloseCompleted();  // a second finger
  Seconds(1);
  buttons = show();
  // Five seconds exceed the reward time of four, so the ad counts as watched even though it is
  // closed with the other button.
  Seconds(5);
  buttons->CloseNotCompleted();
  Seconds(1);
  EXPECT_EQ(answers, (std::vector{true, false, true})) << "watched, left early, open for long enough";
  EXPECT_EQ(AdsShown::rewarded_videos_shown, 3);

  // Nobody presses a button this time; the one-minute limit has to end the show and take its view
  // away too.
  show();
  Seconds(62);
  EXPECT_FALSE(IsShowing());
  EXPECT_FALSE(Scenes::Persistent().Find("Test Ads/View")) << "closed with the show";
  // Reading the configuration again brings back the configured services and removes the test ads.
  AdServices::state = AdServices::STATE_LOADING_CONFIG;
  Frames(2);
  for (const auto& service : AdServices::ad_services) EXPECT_NE(service->service_id, AdService::SERVICE_TEST_ADS);
}

// --- what stands in scenes ----------------------------------------------------------------------

TEST_F(Ads, SurfacesInAScenePassTapsOn) {
  Configure({{{"keyword", "reward_coins"}, {"ad", {kVideo}}}});
  Start("intro");
  Object& surface = Object::Create("Surface");
  auto& unit = surface.Add<InGameAdUnit>();
  // A surface is listed as soon as it is added to an active object, and leaves the list when the
  // object is hidden.
  EXPECT_EQ(AdServices::GetInGameAdUnits().size(), 1u);
  EXPECT_EQ(unit.CurrentState(), InGameAdUnit::State::Enabled);
  auto& image = Object::Create("Picture", &surface).Add<Image>();
  // The handler sits on a child and has to find the unit on the object above it.
  auto& handler = image.object().Add<InGameAdUnitClickHandler>();
  int taps = 0;
  unit.InteractEvent.Add(unit, [&](InGameAdUnit&) { ++taps; });
  PointerEvent tap;
  handler.OnPointerClick(tap);
  // A unit that can't be interacted with swallows the tap; the handler itself stays in place.
  unit.InteractableUnit = false;
  handler.OnPointerClick(tap);
  EXPECT_EQ(taps, 1);
  // Goes further than the flag above: the handler is disabled and the image stops catching hits,
  // so taps reach what lies behind it.
  unit.SetHandleClick(false);
  EXPECT_FALSE(handler.IsEnabled());
  EXPECT_FALSE(image.catchesHits);
  surface.SetActive(false);
  EXPECT_TRUE(AdServices::GetInGameAdUnits().empty());
  // A handler that finds no unit switches itself off.
  EXPECT_FALSE(Object::Create("Nothing").Add<InGameAdUnitClickHandler>().IsEnabled());
}

// One that stands in the picture's plane, below a finger.
TEST_F(Ads, AFlatSurfaceHearsTapsWhereItIs) {
  Configure({{{"keyword", "reward_coins"}, {"ad", {kVideo}}}});
  Start("intro");
  Object::Create("Camera").Add<Camera>().object().SetPosition({0, 0, -10});
  Object& surface = Object::Create("Surface");
  auto& unit = surface.Add<InGameAdUnit>();
  unit.AdRenderType = InGameAdUnit::RenderType::Sprite;
  auto& shape = surface.Add<Collider2D>();
  // The shape covers x from 1.5 to 2.5 and y from -0.5 to 0.5. The object's own position is
  // therefore outside it, while {2, 0.4} is just inside.
  shape.center = {2, 0}, shape.size = {1, 1};
  surface.Add<InGameAdUnitClickHandler>();
  int taps = 0;
  unit.InteractEvent.Add(unit, [&](InGameAdUnit&) { ++taps; });
  // Presses and releases in separate frames, so that both are seen, and returns the total of taps
  // so far rather than whether this one hit.
  const auto tap = [&](Vec3 place) {
    const Vec2 at(Camera::Main()->WorldToScreen(place));
    InjectPointer(0, at, true), Frames();
    InjectPointer(0, at, false), Frames();
    return taps;
  };
  EXPECT_EQ(tap({0, 0, 0}), 0) << "beside it";
  EXPECT_EQ(tap({2, 0.4f, 0}), 1);
  // Afterwards the total stays at 1, so the tap on the shape was not passed on.
  unit.SetHandleClick(false);
  EXPECT_EQ(tap({2, 0.4f, 0}), 1);
}

// A club whose state is set by the test. It opens no scene; it just keeps the callback for
// closing, so a filled "close" tells that the club was asked to open, and calling it plays the
// closing.
struct Club : ISubscriptionPackageListener {
  bool isLoaded = false;
  Signal<> loaded;
  Signal<bool> changed;
  bool IsSubscriptionEnabled() const override { return true; }
  bool SubscriptionSoundsMuted() const override { return false; }
  void SetSubscriptionSoundsMuted(bool) override {}
  bool ConfigIsLoaded() const override { return isLoaded; }
  bool InterstitialAdsEnabled() const override { return true; }
  bool RewardedAdsEnabled() const override { return true; }
  bool PromoAdsEnabled() const override { return true; }
  bool SubscriptionSceneOpened() const override { return false; }
  std::string ConfigFileName() const override { return ""; }
  Signal<>& OnConfigLoaded() override { return loaded; }
  Signal<bool>& OnSubscriptionStateChange() override { return changed; }
  void TryToOpenParentGateScene(Action, Action) override {}
  void TryToOpenSubscriptionScene(bool, Action closed, Action, Placement, const std::string&) override { close = std::move(closed); }
  Action close;
};

TEST_F(Ads, ACampaignOfTheClubHearsEachStepWhileTheClubIsOpen) {
  TestServer server([](const TestServer::Request&) { return TestServer::Answer(); });
  const auto club = std::make_shared<Club>();
  SubscriptionFacade::SetListener(club);
  Start("intro");
  // The first link has blanks around it, which must be trimmed before it is called. The second
  // isn't a web address and must be passed over without stopping the others.
  const std::vector<ConversionLevel> levels = {{"clicked_join", " " + server.Url("/join") + "\n"},
                                               {"parental_gate_completed", "file:///etc/passwd"},
                                               {"signed_in", server.Url("/in")}};
  ::Quillon::Ads::QuillAdsWrapper::ConversionModelUpdatedEvent({.keyword = "another", .levels = levels});
  // A campaign under another keyword doesn't open the club.
  EXPECT_FALSE(club->close);
  ::Quillon::Ads::QuillAdsWrapper::ConversionModelUpdatedEvent({.keyword = "quillon_subscription", .levels = levels});
  ASSERT_TRUE(club->close) << "it opens the club";
  for (const char* step : {"clicked_sign_in_panel", "parental_gate_success", "opened", "sign_in_success"})
    Subscription::SubscriptionFirebaseAnalytics::TrackedEvent(step);
  club->close();
  // The club is closed by now, so this step belongs to no campaign and must not call a link.
  Subscription::SubscriptionFirebaseAnalytics::TrackedEvent("clicked_subscribe_panel");
  const auto called = [&] {
    std::set<std::string> paths;
    for (const auto& request : server.Requests()) paths.insert(request.path);
    return paths;
  };
  // Waits in real time for both requests, since they travel over a real connection.
  for (int i = 0; i < 5000 && called().size() < 2; ++i) Frames(), usleep(1000);
  // A few more frames give an unwanted third request the chance to show up before the count is
  // checked.
  Frames(5);
  EXPECT_EQ(called(), (std::set<std::string>{"/in", "/join"}));
  EXPECT_EQ(server.Requests().size(), 2u);
  // The listener is kept statically and would otherwise stay on for the tests that follow.
  SubscriptionFacade::SetListener(nullptr);
}

TEST_F(Ads, ThePanelOfAStartSceneWaitsForTheClub) {
  Configure({{{"keyword", "start_panel"}, {"ad", {{{"ad_network_id", 901}, {"type", "panel"}}}}}});
  const auto club = std::make_shared<Club>();
  SubscriptionFacade::SetListener(club);
  Start("intro");
  Object& start = Object::Create("Start");
  auto& controller = start.Add<PanelAdController>();
  Frames(5);
  // The ad is configured and the frames have passed; the controller is held back by the club
  // alone.
  EXPECT_EQ(controller.state, PanelAdController::STATE_WAITING);
  // Just the flag changes and the "loaded" signal isn't sent, so the controller has to ask for the
  // state itself while it waits.
  club->isLoaded = true;
  Frames(2);
  EXPECT_EQ(controller.state, PanelAdController::STATE_SHOWING);
  EXPECT_EQ(FakeNetwork::Get(901).shown, std::vector<std::string>{"start_panel"});
  SubscriptionFacade::SetListener(nullptr);
}

}  // namespace
}  // namespace Quillon
