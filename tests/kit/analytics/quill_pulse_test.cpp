/*
 * Follows events from the call that tracks them to the file the service writes, and checks which
 * are told, cut, held back or dropped. Tests with the fixture write any rules first, start the
 * scene, wait for IsReady and compare lines from Told; what is tracked before that waits for the
 * rules. One of them puts a TestServer in the service's place to give bad answers. The last two
 * need no program and ask the rules and records directly.
 */
#include "kit/analytics/quill_pulse.h"
#include "analytics_world.h"
#include "kit/analytics/default_events.h"
#include "kit/core/quillon.h"
#include "support/test_server.h"

using namespace engine;
using namespace Quillon::QuillPulsePackage;
using Quillon::SavedData;

namespace {

using Analytics = AnalyticsWorld;

int Count(const std::vector<std::string>& lines, const std::string& start) {
  return static_cast<int>(std::ranges::count_if(lines, [&](const std::string& line) { return line.starts_with(start); }));
}

TEST_F(Analytics, APlayersSessionIsReportedFromTheFirstMomentToTheLast) {
  Start("intro");
  // Tracked before the rules are there, so it shows that a waiting event keeps its place after the
  // opening ones.
  Quillon::QuillPulse::TrackEvent("Player Behavior", "Mini Games", "Match2", "play_times", -1);
  ASSERT_TRUE(IsReady());
  ASSERT_TRUE(Until([&] { return Told().size() >= 5; }));
  auto told = Told();
  for (std::string& line : told) line = line.substr(0, line.find(" u=http"));
  const auto opened = std::ranges::find(told, "first_open");  // what was not in the batch may arrive before it
  // Guards opened + 3 below, and fails as well when first_open wasn't found.
  ASSERT_GE(told.end() - opened, 3);
  EXPECT_EQ(Lines(opened, opened + 3), (Lines{"first_open", "app_open", "Player Behavior c=Mini Games a=Match2 l=play_times v=-1"}));
  EXPECT_EQ(Count(told, "app_config u=embedded"), 1);
  EXPECT_EQ(Count(told, "quillpulse_config"), 1);

  const Json first = Events().at(static_cast<std::size_t>(opened - told.begin()));
  std::string keys;
  // A value that is no text would add its words to the keys; only up may be something else.
  for (const auto& [key, value] : first.items()) keys += key + (value.is_string() || key == "up" ? " " : " is no text ");
  EXPECT_EQ(keys, "t it uid sn aid av ev c p did qpmaj qpmin up ");
  EXPECT_EQ(first["av"], "1002003");
  EXPECT_EQ(first["aid"], "884");
  EXPECT_EQ(first["qpmaj"].get<std::string>() + first["qpmin"].get<std::string>(), "20");
  EXPECT_EQ(first["uid"], SavedData::GetString("quill_pulse_pseudo_id_long"));
  // Whole seconds are made milliseconds by adding three zeros.
  EXPECT_EQ(first["it"], std::to_string(static_cast<long long>(SavedData::first_launch_timestamp)) + "000");

  // Four looks and three taps: the last round leaves before tapping. About four seconds go by, and
  // the session must not count as started yet; the 120 frames after the loop bring it.
  for (int tap = 0; tap < 4; ++tap) {
    EXPECT_EQ(Count(Told(), "session_start"), 0);
    Frames(60);
    if (tap == 3) break;
    InjectPointer(0, {5, 5}, true), Frames();
    InjectPointer(0, {5, 5}, false), Frames();
  }
  Frames(120);
  ASSERT_TRUE(Until([&] { return Count(Told(), "session_start") == 1; }));
  Frames(300);
  MainLoop::Stop();  // no frame comes after this one
  // Read without waiting: what is sent on the way out must have arrived when Stop returns.
  told = Told();
  EXPECT_EQ(Count(told, "session_start"), 1);
  EXPECT_EQ(Count(told, "gameplay_time"), 1);
  EXPECT_TRUE(told.back().starts_with("gameplay_time"));

  // The folder is the same, so uid and did stay, sn rises to 2 and there is no second first_open.
  Start("intro");
  ASSERT_TRUE(IsReady());
  ASSERT_TRUE(Until([&] { return Count(Told(), "app_open") == 2; }));
  EXPECT_EQ(Count(Told(), "first_open"), 1);
  EXPECT_EQ(Events().back()["uid"], first["uid"]);
  EXPECT_EQ(Events().back()["did"], first["did"]);
  EXPECT_EQ(Events().back()["sn"], "2");
}

TEST_F(Analytics, WhatWaitedGoesTogetherTheNewestWhereOnlySomeMay) {
  Rules({{{"ev", "page_view"}, {"mts", 2}}, {{"ev", "crash"}}, {{"ev", "anr"}, {"mts", 0}}});
  Start("intro");
  // All three wait for the rules; with an mts of 2 the newest two, b and c, go out, and anr with 0
  // not at all.
  for (const char* page : {"a", "b", "c"}) DefaultEvents::TrackPageView(page, 1);
  DefaultEvents::TrackANR();
  Log::Write({LogKind::Exception, "broken \"x\"\n" + std::string(300, 'x'), "Dog"});
  ASSERT_TRUE(IsReady());
  ASSERT_TRUE(Until([&] { return Told().size() == 3; }));
  auto events = Events();  // the exception goes by itself, and may be quicker
  std::ranges::stable_sort(events, {}, [](const Json& event) { return event["ev"] == "crash"; });
  EXPECT_EQ(events[0]["ep"]["l"], "b");
  EXPECT_EQ(events[1]["ep"]["l"], "c");
  // The first line has 11 characters with its line break, and 117 more make 128, where the text is
  // cut.
  EXPECT_EQ(events[2]["ep"]["e"], "broken \"x\"\n" + std::string(117, 'x'));
  std::vector<int> results;
  Quillon::QuillPulse::TrackEvent("unknown", "a", "b", "c", 1, [&](int result) { results.push_back(result); });
  DefaultEvents::TrackPageView("d", 1);
  // Read without a frame between, so the callback has run before TrackEvent returns. The event has
  // no rule, which gives 4.
  EXPECT_EQ(results, std::vector{4});
}

TEST_F(Analytics, TheGamesEventsAreCutToWhatTheServerTakes) {
  Rules({}, {{{"ev", "game"}}, {{"ev", "few"}, {"mp", 3}}});
  Start("intro");
  ASSERT_TRUE(IsReady());
  const std::string accents(80, 'x');
  // Texts are cut at 80 characters and numbers at 12, so 1234567890123 loses its 3 and counts as
  // trimmed; losing decimals, as 0.12345678912 does, doesn't. Empty fields aren't sent and don't
  // count: few allows three parameters, so it takes a, b and c but not the 4 as well.
  const struct {
    std::string event, category, action, label;
    std::optional<double> value;
    SendResult result;
    std::string told;
  } cases[] = {
      {"game", "Mini Games", "Match2", "play_times", -1, SendResult::Success, "game c=Mini Games a=Match2 l=play_times v=-1"},
      {"game", "", "a", accents + "yz", {}, SendResult::SuccessTrimmed, "game a=a l=" + accents},
      {"game", "", "", "", 1234567890123, SendResult::SuccessTrimmed, "game v=123456789012"},
      {"game", "", "", "", 0.12345678912, SendResult::Success, "game v=0.1234567891"},
      {"game", "", "", "", {}, SendResult::Success, "game"},
      {"few", "a", "b", "c", 4, SendResult::FailedParameterCountExceeded, ""},
      {"few", "a", "b", "c", {}, SendResult::Success, "few c=a a=b l=c"},
  };
  for (const auto& one : cases) {
    const std::size_t before = Told().size();
    std::optional<SendResult> result;
    DefaultEvents::TrackCustomEvent(one.event, one.category, one.action, one.label, one.value, [&](SendResult r) { result = r; });
    EXPECT_EQ(result, one.result) << one.told;
    // A refused event doesn't arrive, so waiting would only run out.
    if (one.told.empty()) continue;
    ASSERT_TRUE(Until([&] { return Told().size() > before; }));
    EXPECT_EQ(Told().back(), one.told);
  }
}

TEST_F(Analytics, WhatTheClubHasNotToTellIsLeftOut) {
  Rules({{{"ev", "qrv"}}, {{"ev", "qrv_a"}}});
  Start("intro");
  ASSERT_TRUE(IsReady());
  // Empty arguments leave out their key instead of sending it without a value.
  DefaultEvents::TrackQuillClubEvent("intro", "shelf", "Games", "opened_game_card", "12", "");
  DefaultEvents::TrackQuillClubEventA("none", "", "", "tab_opened", "Games", "");
  ASSERT_TRUE(Until([&] { return Told().size() >= 2; }));
  auto told = Told();
  // The two may arrive either way round; a space sorts before an underscore, so qrv comes first.
  std::ranges::sort(told);
  EXPECT_EQ(told, (Lines{"qrv p=intro sp=shelf pl=Games a=opened_game_card c=12", "qrv_a p=none a=tab_opened c=Games"}));
}

// An hour without a network, then the cache.
TEST_F(Analytics, TheCacheIsBoundedButTellsThatTheGameWasOpened) {
  Rules({{{"ev", "first_open"}}, {{"ev", "app_open"}}, {{"ev", "page_view"}}});
  Start("intro");
  Frames();
  // More than the cache holds. Early page views make room while first_open and app_open stay in
  // front, and the newest, 1499, is last.
  for (int i = 0; i < 1500; ++i) DefaultEvents::TrackPageView(std::to_string(i), 0);
  ASSERT_TRUE(IsReady());
  ASSERT_TRUE(Until([&] { return Told().size() >= 998; }));
  EXPECT_LE(Told().size(), 1000u);
  EXPECT_EQ(Told()[0], "first_open");
  EXPECT_EQ(Told()[1], "app_open");
  EXPECT_EQ(Told().back(), "page_view l=1499 t=0");
}

TEST_F(Analytics, WithoutAGoodAnswerNothingIsKeptOrSent) {
  int posts = 0;
  std::string body;
  int status = 200;
  TestServer other([&](const TestServer::Request& request) -> TestServer::Answer {
    posts += request.method == "POST";
    return {.status = status, .body = body};
  });
  const std::string endpoint = "\"trackingEndpoint\":\"" + other.Url() + "\"";
  const std::string good = "{" + endpoint + ",\"defaultEvents\":[]}";
  // Each case spoils one thing: no body, no JSON, an array, a text cut short, no defaultEvents, no
  // endpoint, and last a good body under status 500.
  const std::tuple<int, std::string> cases[] = {
      {200, ""},  {200, "<html>"}, {200, "[]"}, {200, good.substr(0, 20)}, {200, "{" + endpoint + "}"}, {200, "{\"defaultEvents\":[]}"},
      {500, good}};
  for (const auto& [code, text] : cases) {
    status = code, body = text;
    UseHost(other.Url("").substr(0, other.Url("").size()));
    const std::size_t asked = other.Requests().size();
    Start("intro");
    ASSERT_TRUE(Until([&] { return other.Requests().size() > asked; }));
    // The request is in, but the answer still has to travel and be read before the check means
    // anything.
    Frames(20), usleep(20000), Frames(20);
    DefaultEvents::TrackPageView("x", 1);
    Log::Write({LogKind::Exception, "x", ""});
    EXPECT_FALSE(QuillPulseWrapper::IsInitialized()) << text;
    MainLoop::Stop();
  }
  EXPECT_EQ(posts, 0);

  UseHost("");
  const std::size_t asked = other.Requests().size();
  Start("intro");
  Frames(30);
  DefaultEvents::TrackPageView("x", 1);
  MainLoop::Stop();
  EXPECT_EQ(other.Requests().size(), asked);
}

TEST(EventRules, CountSharesAndRushes) {
  EventConfig rule{.ev = "e", .en = true, .mts = 2, .mp = 3, .p = 0.5};
  // The share may equal p but not pass it, and the same goes for the number of parameters and mp.
  EXPECT_EQ(rule.Check(0.5, 3), SendResult::Success);
  EXPECT_EQ(rule.Check(0.51, 3), SendResult::FailedEventPercentage);
  EXPECT_EQ(rule.Check(0.5, 4), SendResult::FailedParameterCountExceeded);
  rule.Count(0, 0), rule.Count(0, 0);
  EXPECT_EQ(rule.Check(0, 0), SendResult::FailedEventTrackLimitsReached);
  const auto sends = [](std::initializer_list<float> moments) {
    EventConfig busy{.ev = "e",
                     .en = true,
                     .mts = -1,
                     .mp = -1,
                     .p = 1,
                     .eventThrottlingEnabled = true,
                     .eventThrottlingWindow = 10,
                     .eventThrottlingThreshold = 3};
    for (const float moment : moments) {
      if (const SendResult result = busy.Check(0, 0); result != SendResult::Success) return result;
      busy.Count(moment, moment);
    }
    return busy.Check(0, 0);
  };
  // 0, 4 and 9 put three events within the window of ten, which is the threshold. In the next case
  // the gaps are 11 to 13, so no window holds three.
  EXPECT_EQ(sends({0, 4, 9}), SendResult::FailedThrottleLimitsReached);
  EXPECT_EQ(sends({0, 12, 25, 36, 47}), SendResult::Success);
  const EventConfig parameters{.pr = {{"n", "7"}, {"bad", "x"}, {"f", "0,5"}, {"t", "True"}}};
  // 7 for the number, and the fallback 1 both for the text that can't be read and for the missing
  // name.
  EXPECT_EQ(parameters.GetInt("n", 1) + parameters.GetInt("bad", 1) + parameters.GetInt("none", 1), 9);
  EXPECT_EQ(parameters.GetFloat("f", 1), 0.5f);
  EXPECT_TRUE(parameters.GetBool("t") && !parameters.GetBool("n"));
  // Three numbers are put together by thousands: 2.10.0 is 2 * 1000000 + 10 * 1000 + 0. A first
  // number that is a code already is taken as it is, and the other shapes here give 0.
  const std::pair<const char*, int> versions[] = {{"1.2.3", 1002003}, {"2.10.0", 2010000}, {"1.2", 0}, {"1002003.9", 1002003}, {"", 0},
                                                  {"a.b.c", 0}};
  for (const auto& [version, code] : versions) EXPECT_EQ(QuillPulseWrapper::GetVersionCode(version), code) << version;
}

TEST(EventRecords, AreFlatTextsInTheirOrder) {
  RunData run{.installTimeStamp = "5000",
              .userID = -42,
              .sessionNumber = "3",
              .appID = "884",
              .appVersionCode = 7,
              .country = "",
              .platform = 1,
              .majorVersion = 2,
              .timestamp = 1000};
  // The record's time is 1000 from the run and 1.5 seconds from the event, so 2500. The x has no
  // value and is left out; s is empty and stays.
  QuillPulseEvent event{.eventName = "crash",
                        .eventParameters = Parameters{{"x", std::nullopt}, {"e", "a\n\"b\"\\"}, {"s", ""}},
                        .realtimeSinceStartup = 1.5f};
  const std::string record = event.ToJson(run);
  EXPECT_EQ(record,
            R"({"t":"2500","it":"5000","uid":"-42","sn":"3","aid":"884","av":"7","ev":"crash","c":"","p":"1","qpmaj":"2","qpmin":"0",)"
            R"("ep":{"e":"a\n\"b\"\\","s":""},"up":{"m":"sp"}})");
  EXPECT_EQ(QuillPulseBatch("", {"{}", "{}"}), R"({"records": [{"value":{}},{"value":{}}]})");
  EXPECT_EQ(QuillPulseBatch("s", {"{}"}), R"({"value_schema": "s","records": [{"value":{}}]})");
}

}  // namespace
