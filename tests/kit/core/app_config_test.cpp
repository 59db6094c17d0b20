/*
 * Takes the kit's start through the places a configuration can come from: two mirrors, the copy
 * cached from an earlier download and the copy shipped with the game. A test lays out the texts
 * and the kit settings, calls Launch to begin a fresh process, then moves kit time on with Frame,
 * or with Settle where real network answers are awaited. Texts and settings must be in place
 * before Launch, since that is where the kit is initialised. The results are read from statics of
 * AppConfig, ABTesting and PrivacySettings, which are shared by all launches in the test program.
 */
#include "kit/core/kit_fixture.h"
#include "kit/core/quill_pulse_listener.h"
#include "support/test_server.h"

using namespace Quillon;

namespace {

// The settings text is pasted unescaped between the braces, so it has to be a list of JSON
// members: "a":1 becomes "settings":{"a":1}. Left empty it gives an empty object, which still
// counts as readable settings.
std::string Config(const std::string& title, const std::string& settings = "") {
  return R"({"info":{"bundle_id":"b","title":")" + title + R"(","country":"LV","production_app_id":"77"},"settings":{)" + settings + "}}";
}

class ConfigTest : public KitTest {
 protected:
  static constexpr const char *kFirst = "/first/", *kSecond = "/second/";

  void Mirrors(const std::string& first, const std::string& second) { answers = {{kFirst, first}, {kSecond, second}}; }
  void Cache(const std::string& text) { engine::Files::Write(engine::Files::Persistent() / "app_config.json", text); }
  void Shipped(const std::string& text) { engine::Files::Write(engine::Files::Shipped() / "app_config.android", text); }
  // Background tasks are finished before reading, so that a download still being saved is on disk
  // by then. A missing file and an empty one both read as "".
  std::string Cached() {
    engine::Tasks::FinishAll();
    return engine::Files::Read(engine::Files::Persistent() / "app_config.json").value_or("");
  }
  void UseServer() {
    // The request that goes out for this id names com.quillon.test.full, without the leading
    // "air.", and ".full" is what remains as the postfix.
    KitSettings::Set({.bundle_id = "air.com.quillon.test.full",
                      .config_url_1 = server.Url(kFirst),
                      .config_url_2 = server.Url(kSecond),
                      .account_prefixes = {"com.fern.", "com.quillon."}});
  }
  // Until the chain has come to an end; frames are short, so that only real answers end it.
  void Settle() {
    // At most 2000 rounds of 1 ms take about two real seconds but only 0.2 seconds of kit time.
    // That leaves the server time to answer while staying far from the half minute after which the
    // kit gives a mirror up or asks again.
    for (int i = 0; i < 2000 && !AppConfig::settings && AppConfig::state != AppConfig::STATE_FAILED; ++i) {
      Frame(0.0001);
      usleep(1000);
    }
  }
  std::string Title() { return AppConfig::info ? AppConfig::info->title : "none"; }

  // "": the mirror fails; "silent": it never answers.
  std::map<std::string, std::string> answers;
  // The handler reads answers, so answers has to stay declared above the server: members are
  // destroyed in reverse order, and the server must go first.
  TestServer server{[this](const TestServer::Request& request) -> TestServer::Answer {
    // Cuts the path after its second slash: "/first/x.json?lang=de" gives "/first/", the key under
    // which Mirrors stored the text. An unknown prefix yields an empty text and so a 500.
    const std::string text = answers[request.path.substr(0, request.path.find('/', 1) + 1)];
    if (text == "silent") return {.never = true};
    return {.status = text.empty() ? 500 : 200, .body = text};
  }};
};

}  // namespace

// Each row gives the four sources, the title that must win and what the cache file holds
// afterwards. The order is first mirror, second mirror, cache, shipped copy. A text that is cut
// off, is no JSON object, lacks settings or has members of the wrong type is passed over like a
// failed request. Only a download is written to the cache: in the sixth row the shipped copy wins
// and the damaged cache stays as it was.
TEST_F(ConfigTest, TheFirstReadableCopyWinsAndOnlyAGoodDownloadIsKept) {
  const std::string good = Config("download"), cache = Config("cache"), shipped = Config("shipped");
  const struct {
    std::string first, second, cache, shipped, expected, cachedAfterwards;
  } cases[] = {
      {good, "", "", "", "download", good},
      {"", good, cache, "", "download", good},
      {"{\"info\": {", good, "", "", "download", good},
      {"<html>", "{\"info\":{}}", cache, shipped, "cache", cache},  // a captive portal, a text without settings
      {"[]", "{\"info\":1,\"settings\":2}", cache, "", "cache", cache},
      {"", "", "{\"info\"", shipped, "shipped", "{\"info\""},
      {"", "", "", shipped, "shipped", ""},
      {"", "", "", "", "none", ""},
  };
  int number = 0;
  for (const auto& one : cases) {
    SCOPED_TRACE(++number);
    // A data folder per row keeps a download saved by one row from serving as the cache of the
    // next. The shipped folder is the same for all rows, so it is emptied instead.
    UseFolder("data" + std::to_string(number));
    std::filesystem::remove_all(engine::Files::Shipped());
    if (!one.cache.empty()) Cache(one.cache);
    if (!one.shipped.empty()) Shipped(one.shipped);
    Mirrors(one.first, one.second);
    UseServer();
    Launch();
    Settle();
    EXPECT_EQ(Title(), one.expected);
    EXPECT_EQ(Cached(), one.cachedAfterwards);
    EXPECT_EQ(AppConfig::using_embeded_config, one.expected == "shipped");
    EXPECT_EQ(AppConfig::state, one.expected == "none" ? AppConfig::STATE_FAILED : AppConfig::STATE_LOADED);
    if (AppConfig::info) {
      // The text says LV in every source, but for the shipped copy the kit reports XX.
      EXPECT_EQ(AppConfig::info->country, one.expected == "shipped" ? "XX" : "LV");
    }
  }
}

// Only the first mirror has an answer, and exactly one request may arrive: once it has succeeded,
// the second is not asked. The query carries 1524 as the app id, while afterwards AppConfig holds
// the 77 from the answer.
TEST_F(ConfigTest, TheServerIsToldWhoAsksAndTheAnswerIsReported) {
  struct Listener : IQuillPulseBaseListener {
    std::string source;
    void TrackConfigLoaded(const std::string& from, int) override { source = from; }
    void TrackFPS(int, int, int) override {}
    void TrackLocationFPS(const std::string&, int) override {}
    void TrackException(const std::string&, const std::string&) override {}
    void TrackANR() override {}
    void TrackCustomEvent(const std::string&, const std::string&, const std::string&, const std::string&, std::optional<double>,
                          OnSent) override {}
    void TrackPageView(const std::string&, std::optional<int>) override {}
    void TrackAdLoaded(int, bool, const std::optional<std::string>&, int, const std::string&, const std::string&) override {}
    void TrackQuillclubConfigLoaded(const std::string&, int) override {}
    void TrackInstall(const InstallTrackerData&) override {}
    void TrackAdFinished(const std::string&, const std::optional<std::string>&, const std::string&, const std::string&) override {}
    void TrackAdClick(const std::string&, const std::optional<std::string>&, const std::string&, const std::string&) override {}
  };
  const auto listener = std::make_shared<Listener>();
  QuillPulseListener::SetListener(listener);
  Mirrors(Config("a"), "");
  UseServer();
  // Has to come before Launch, because the language in the request is taken from here: de_DE.UTF-8
  // becomes lang=de.
  setenv("LC_ALL", "de_DE.UTF-8", 1);
  Launch();
  Settle();
  QuillPulseListener::SetListener(nullptr);
  const std::string path = "/first/com.quillon.test.full.android.json?lang=de&production_app_id=1524";
  ASSERT_EQ(server.Requests().size(), 1u);
  EXPECT_EQ(server.Requests()[0].path, path);
  EXPECT_EQ(listener->source, server.Url(path));
  EXPECT_EQ(AppConfig::production_app_id, "77");
  EXPECT_EQ(AppConfig::bundle_id_postfix, ".full");
  EXPECT_EQ(AppConfig::account, AppConfig::ACCOUNT_FERNWICK);
}

TEST_F(ConfigTest, ASilentMirrorIsGivenUpAfterHalfAMinuteOfKitTime) {
  Mirrors("silent", Config("second"));
  UseServer();
  Launch();
  // 299 frames of 0.1 make 29.9 seconds, just short of the limit; the two frames further down
  // bring it to 30.1.
  for (int i = 0; i < 299; ++i) Frame(0.1);
  // Gives a request sent too early the real time to reach the server; without the pause the check
  // below could pass by luck.
  usleep(50000);
  for (const auto& request : server.Requests()) EXPECT_TRUE(request.path.starts_with(kFirst)) << "given up too early";
  for (int i = 0; i < 2; ++i) Frame(0.1);
  Settle();
  EXPECT_EQ(Title(), "second");
}

// With no answers set, both mirrors return 500 and there is no file to fall back on, so the start
// fails.
TEST_F(ConfigTest, WithoutAnyCopyTheMirrorsAreAskedAgainAfterHalfAMinute) {
  UseServer();
  Launch();
  Settle();
  ASSERT_EQ(AppConfig::state, AppConfig::STATE_FAILED);
  Mirrors(Config("late"), "");
  // 29 seconds, to which Settle has added at most 0.2, so the retry cannot be due yet. The 15
  // frames after the check lead past 30.
  for (int i = 0; i < 290; ++i) Frame(0.1);
  EXPECT_EQ(AppConfig::state, AppConfig::STATE_FAILED);
  for (int i = 0; i < 15; ++i) Frame(0.1);
  Settle();
  EXPECT_EQ(Title(), "late");
}

// Without addresses there is nothing to wait for: the first frame after Launch brings the copy in.
// ABTesting waits for the configuration too and turns itself off when it finds no tests there.
TEST_F(ConfigTest, WithoutHostsTheShippedCopyServesAtOnce) {
  Shipped(Config("shipped"));
  KitSettings::Set({.bundle_id = "x"});
  Launch();
  EXPECT_EQ(ABTesting::state, ABTesting::STATE_INITIALIZING);
  Frame();
  EXPECT_EQ(Title(), "shipped");
  EXPECT_EQ(AppConfig::state, AppConfig::STATE_LOADED);
  EXPECT_EQ(ABTesting::state, ABTesting::STATE_DISABLED);
}

// The configuration only counts as loaded once the ad-quality library has answered or had its time.
TEST_F(ConfigTest, AConfigurationWithAnAdQualityKeyWaitsForTheLibrary) {
  const std::string withKey = Config("key", R"("soomla_app_key":"k")");
  std::vector<std::string> users;
  Cache(withKey);
  // The settings from the fixture name no mirrors, so the cache serves at once. The user id is
  // made and saved even though no library has been offered.
  Launch();
  Frame();
  const std::string known = SavedData::GetString("soomla_uid");
  EXPECT_EQ(known.size(), 10u) << "before any library came";
  ISAdsQualitySdkWrapper::OfferLibrary([&](const std::string& key, const ISAdQualityConfig& config) {
    EXPECT_EQ(key, "k");
    EXPECT_TRUE(config.coppa);
    users.push_back(config.userId);
  });
  Cache(withKey);
  Mirrors("silent", "silent");
  UseServer();
  Launch();
  // 60.2 seconds cover twice the 30 that a silent mirror is given. The wait for the library starts
  // within these frames, so 4.5 seconds more are still under its 5, and another 0.6 are over.
  for (int i = 0; i < 602; ++i) Frame(0.1);  // both mirrors are given up, the cache is taken
  ASSERT_EQ(Title(), "key");
  for (int i = 0; i < 45; ++i) Frame(0.1);
  EXPECT_EQ(AppConfig::state, AppConfig::STATE_LOADING);
  for (int i = 0; i < 6; ++i) Frame(0.1);
  EXPECT_EQ(AppConfig::state, AppConfig::STATE_LOADED) << "after 5 seconds without an answer";

  KitSettings::Set({.bundle_id = "x"});
  Launch();
  Frame();
  EXPECT_EQ(AppConfig::state, AppConfig::STATE_LOADING);
  // The answer comes from a thread other than the main one. Joining it makes sure that the answer
  // is in before the next frame, which is where the state changes.
  std::thread([] { ISAdsQualitySdkCallback::adQualitySdkInitFailed(ISAdQualityInitError::NO_NETWORK_CONNECTION, "no"); }).join();
  Frame();
  EXPECT_EQ(AppConfig::state, AppConfig::STATE_LOADED) << "a failure is an answer too";
  // Two entries, because the first of the three launches came before the library was offered.
  EXPECT_EQ(users, (std::vector{known, known})) << "the id is made once per install";
  // Takes the function away while the locals it refers to still exist.
  ISAdsQualitySdkWrapper::OfferLibrary({});
}

TEST_F(ConfigTest, TestsAreDrawnOnceByShareAndCountry) {
  // Plays the given number of new players and counts them by test id, with 0 for those who got
  // none. Clearing SavedData is what makes a player new, as a saved assignment would be taken up
  // again.
  const auto assigned = [&](const std::string& tests, int players) {
    std::map<int, int> counts;
    Shipped(Config("t", R"("ab_tests":{"enabled_countries":"LV;LT","tests":[)" + tests + "]}"));
    KitSettings::Set({.bundle_id = "x"});
    for (int i = 0; i < players; ++i) {
      SavedData::Clear();
      Launch();
      Frame();
      ++counts[ABTesting::test_id];
      EXPECT_EQ(ABTesting::state, ABTesting::test_id ? ABTesting::STATE_ENABLED : ABTesting::STATE_DISABLED);
      // Set back by hand, so that an id left in the static cannot be counted for the next player.
      ABTesting::test_id = 0;
    }
    return counts;
  };
  engine::Random::Seed(3);
  const std::string variants = R"(,"variants":[{"variant_id":4,"parameters":"{\"a\":1}"}])";
  // Shares of 0.3 and 0.2 among 200 players make about 60 and 40; the rest stay without a test.
  // The fixed seed keeps the draw the same from run to run.
  auto counts = assigned(R"({"test_id":1,"percentage":0.3)" + variants + R"(},{"test_id":2,"percentage":0.2)" + variants + "}", 200);
  EXPECT_NEAR(counts[1], 60, 20);
  EXPECT_NEAR(counts[2], 40, 20);
  // With shares of 1 the first test that fits takes everybody. Test 1 names only LV and DE, while
  // the shipped copy counts as XX, and test 2 has no variants, so all five players land in test 3.
  EXPECT_EQ(assigned(R"({"test_id":1,"percentage":1,"enabled_countries":"lv; LV;DE")" + variants + R"(},{"test_id":2,"percentage":1},
                        {"test_id":3,"percentage":1,"enabled_countries":"ALL")" +
                         variants + "}",
                     5),
            (std::map<int, int>{{3, 5}}))
      << "another country's test, and one without variants, are none";

  // This copy has no tests, and test_id was last set to 0 above, so the 3 can only come from
  // SavedData.
  Shipped(Config("t"));  // the assignment outlives the test
  Launch();
  Frame();
  EXPECT_EQ(ABTesting::test_id, 3);
  EXPECT_EQ(ABTesting::variant_id, 4);
  EXPECT_EQ(ABTesting::variant_parameters, R"({"a":1})");
  EXPECT_EQ(ABTesting::state, ABTesting::STATE_ENABLED);
}

TEST_F(ConfigTest, PrivacyAnswersAreKeptButOverridesHold) {
  const std::string overrides = R"("override_privacy_comp":true,"override_age_settings":true)";
  Shipped(Config("p", overrides));
  KitSettings::Set({.bundle_id = "x"});
  Launch();
  PrivacySettings::SetUserAge(40);
  EXPECT_FALSE(SavedData::HasKey("age_privacy")) << "a game that never asked may not answer";
  int waiting = 0;
  PrivacySettings::OnWaiting.Add(engine::Program(), [&] { ++waiting; });
  // Called before the first frame, so no configuration is loaded yet and the wait can still take
  // hold. The same call after Frame must leave the counter at 1.
  PrivacySettings::WaitForPrivacySettings(true, false);
  EXPECT_TRUE(PrivacySettings::is_privacy_init_locked);
  Frame();
  // The answers are saved, but under the overrides this launch goes on reading an age of 1 and
  // false for the limit. The next launch, in which the game does not ask to wait, reads back the
  // saved 12 and true.
  PrivacySettings::SetUserAge(12);
  PrivacySettings::SetAgeOverKidsProtectionLimit(true);
  PrivacySettings::SetDataCollectionConsent(true);
  EXPECT_EQ(PrivacySettings::user_age, 1);
  EXPECT_FALSE(PrivacySettings::age_over_kids_protection_limit);
  EXPECT_TRUE(PrivacySettings::consent_to_collect_data);
  PrivacySettings::WaitForPrivacySettings(true, false);
  EXPECT_EQ(waiting, 1) << "too late once a configuration is there";
  Launch();
  Frame();
  EXPECT_EQ(PrivacySettings::user_age, 12);
  EXPECT_TRUE(PrivacySettings::age_over_kids_protection_limit);
  // The handler refers to the local counter and is not owned by the test, so it has to go before
  // the counter does.
  PrivacySettings::OnWaiting.Clear();
}
