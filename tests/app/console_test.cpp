// The developer console: who gets in, what it shows, and that it never disturbs the game.

#include "kit/core/console.h"
#include "engine/scene/running.h"
#include "game/minigames/match2/level_manager.h"
#include "kit/ads/core/ad_services.h"
#include "kit/club/data/subscription_data_config.h"
#include "kit/core/integration_test.h"
#include "kit/core/saved_data.h"
#include "kit/core/sdk_debug.h"
#include "support/console.h"
#include "support/session.h"
#include "tools/console/confirmation_dialog_popup.h"
#include "tools/console/integration_tests.h"
#include "tools/console/logs.h"

namespace {

using namespace tools;
using engine::Driver;
using Quillon::SavedData;

// Starts the game with the console added and works it as a developer would: by taps, typed lines,
// tabs and buttons. Play() runs one session and hands its driver to the test; PlayOpen() does the
// same with the console already showing. The tests then read the text of the pages or the static
// state behind them, such as the log lines, saved values and ad services. That state is shared
// with the running game, so several tests compare against a value taken first or clear what they
// have set.
class DeveloperConsole : public testing::Test {
 protected:
  const TemporaryFolder data{"console"};
  // Every call is a launch of its own, but all calls in one test share the data folder, so a later
  // launch finds what an earlier one saved. GiveConsole() comes before the driver, so that the
  // console is there when the scene starts.
  void Play(const std::function<void(Driver&)>& play, const std::string& scene = "Playground") {
    Session([&] {
      GiveConsole();
      Driver driver({.draw = false, .scene = scene, .seed = 5, .data = data});
      play(driver);
    });
  }
  // With the console open from the first frame on.
  void PlayOpen(const std::function<void(Driver&)>& play) {
    Play(
        [&](Driver& driver) {
          DebugConsole::instance->Show();
          driver.Frames(2);
          play(driver);
        },
        "Quillon_Intro");
  }
  static void TapSeven(Driver& play) {
    for (int i = 0; i < 7; ++i) play.TapAt(TapArea());
  }
};

}  // namespace

TEST_F(DeveloperConsole, OpensWithSevenTapsAndTheTextAndStaysOpenUntilItIsClosed) {
  Play(
      [](Driver& play) {
        // Eight taps in all with the two that follow, seven of them in the right place, and still
        // no line: only an unbroken row counts.
        for (int i = 0; i < 6; ++i) play.TapAt(TapArea());
        play.TapAt({100, 100});
        play.TapAt(TapArea());
        EXPECT_FALSE(IsLineShown()) << "a tap elsewhere begins anew";
        // The last tap in the area was the first of a new row, so six more make seven.
        for (int i = 0; i < 6; ++i) play.TapAt(TapArea());
        ASSERT_TRUE(IsLineShown());
        play.Wait(15.1f);
        EXPECT_FALSE(IsLineShown()) << "nobody typed";
        TapSeven(play);
        Enter(play, "wrong");
        EXPECT_FALSE(IsLineShown() || DebugConsole::console_open);
        TapSeven(play);
        // This command works while the console itself stays closed; only the right word opens it.
        Enter(play, "performance now");
        EXPECT_TRUE(play.Find("Performance")) << "also without the text";
        EXPECT_FALSE(DebugConsole::console_open);
        // No new seven taps here: a wrong word put the line away, a known command did not.
        Enter(play, "open");
        EXPECT_TRUE(DebugConsole::console_open);
        EXPECT_TRUE(Quillon::Console::IsOpen());
      },
      "Quillon_Intro");
  Play(
      [](Driver& play) {
        EXPECT_TRUE(DebugConsole::console_open) << "still open at the next launch";
        Enter(play, "close");
        EXPECT_FALSE(DebugConsole::console_open || IsLineShown());
      },
      "Quillon_Intro");
  // The third launch shows that closing is remembered just as opening was.
  Play([](Driver&) { EXPECT_FALSE(DebugConsole::console_open); }, "Quillon_Intro");
  // No GiveConsole() here, so there is no instance, and the hook through which others add tabs is
  // empty too.
  Session([&] {  // as the game is shipped
    Driver play({.draw = false, .scene = "Quillon_Intro", .seed = 5, .data = data});
    EXPECT_FALSE(DebugConsole::instance);
    EXPECT_FALSE(Quillon::Console::AddTab);
  });
}

TEST_F(DeveloperConsole, AnswersCommands) {
  PlayOpen([](Driver& play) {
    std::string got;
    // The command gets the whole line, its own name included, and has to take it apart itself.
    DebugConsole::AddCommand("coins", "Adds coins", [&got](const std::string& line) { got = line; });
    Enter(play, "coins 500 now");
    EXPECT_EQ(got, "coins 500 now");
    // Other lines may come at any moment: the game goes on and loads.
    const auto answers = [](const std::string& text) {
      return std::ranges::count_if(Logs::lines.All(), [&](const LogEntry& line) { return line.full_text.starts_with(text); });
    };
    Enter(play, "help");
    EXPECT_EQ(answers("List of all available commands:\n'performance' - Enables performance graph\n'close' - Closes console\n"
                      "'help' - List of all commands\n'coins' - Adds coins"),
              1);
    EXPECT_NE(TextOf(*DebugConsole::instance->console->GetPage("Logs")).find("'coins' - Adds coins"), std::string::npos) << "in sight";
    play.Type("fly high");  // the line is ready for more
    play.PressKey(static_cast<int>(engine::Key::Enter));
    EXPECT_EQ(answers("Command 'fly' not found, use 'help' to get all commands"), 1);
    // An empty line gets no answer: the count stays at 1, which is the complaint about 'fly'.
    Enter(play, "");
    EXPECT_EQ(answers("Command '"), 1);
  });
}

TEST_F(DeveloperConsole, KeepsTheNewestLinesHoweverMuchIsLogged) {
  Play(
      [](Driver& play) {
        EXPECT_NE(Logs::GetContentText(false).find("Bundle ID: "), std::string::npos) << "from before the first scene";
        engine::Log::SetQuiet(true);
        const auto flood = [&play](const std::string& name) {
          for (int i = 0; i < 100000; ++i) {
            // The number makes each text different. Equal messages in a row would be gathered in
            // one entry with a counter, and the list would never fill.
            engine::Log::Message(name + std::to_string(i));
            if (i % 100 == 0) play.Frames(1);
          }
          ASSERT_EQ(Logs::lines.All().size(), 50u);
          // Of the messages 0 to 99999 the newest 50 begin at 99950. The last frame ran at 99900,
          // so nothing that a frame logs comes between them.
          EXPECT_EQ(Logs::lines.All().front().ShortText(), name + "99950");
        };
        flood("closed ");
        DebugConsole::instance->Show();
        OpenTab(play, "General");
        // These lines arrive while another tab is in front. The page of logs has to show them when
        // it is opened later, and 99949 is the newest one that must be missing.
        flood("elsewhere ");
        engine::Object& page = OpenTab(play, "Logs");
        EXPECT_NE(TextOf(page).find("elsewhere 99999\n"), std::string::npos);
        EXPECT_EQ(TextOf(page).find("elsewhere 99949\n"), std::string::npos);
      },
      "Quillon_Intro");
}

TEST_F(DeveloperConsole, ShowsTheLog) {
  PlayOpen([](Driver& play) {
    engine::Object& page = OpenTab(play, "Logs");
    const Console& console = *DebugConsole::instance->console;
    const auto light = [&] { return Logs::warning ? *Logs::warning : engine::Color(); };
    engine::Log::SetQuiet(true);
    // The game may have logged a warning while it started, so the light is put out before the test
    // begins.
    Logs::warning = {};
    engine::Log::Warning("careful");
    play.Frames(2);
    // The colour of a plain warning is kept for comparison: after an error, a further warning must
    // not bring it back.
    const engine::Color yellow = light();
    EXPECT_TRUE(console.warningImage->object().IsActive());
    engine::Log::Error("broken", "a toy");
    engine::Log::Warning("careful");
    EXPECT_NE(light(), yellow) << "an error stays in sight";
    play.Frames(1);
    // The short text drops the colour tags and keeps the words between them.
    engine::Log::Message("<color=#00FF00>a bowl</color> is <color=#FF0000>empty</color>");
    EXPECT_EQ(Logs::lines.All().back().ShortText(), "a bowl is empty");
    // Three equal messages become one entry with the counter at 3.
    for (int i = 0; i < 3; ++i) engine::Log::Message("again", "here");
    EXPECT_EQ(Logs::lines.All().back().counter, 3);
    PressButton(play, page, "Clear Warning");
    EXPECT_FALSE(console.warningImage->object().IsActive());
    PressButton(play, page, "Pause Logs");
    // While paused, a message is left out of the log's content and not merely hidden on the page.
    engine::Log::Message("unheard");
    EXPECT_EQ(Logs::GetContentText(false).find("unheard"), std::string::npos);
    PressButton(play, page, "Continue Logs");
    PressButton(play, page, "Copy Logs");
    // The second argument of an error follows its message on a line of its own.
    EXPECT_NE(engine::Platform::Clipboard().find("broken\na toy\n"), std::string::npos);
    PressButton(play, page, "Save Logs");
    // Saving is finished some time after the press, so the test waits for the line that reports
    // it.
    EXPECT_TRUE(play.WaitUntil([] { return Logs::GetContentText(false).find("Logs were saved in: ") != std::string::npos; }, 60));
    // 99 characters come back whole. Of 100 characters and a second line, the first 100 remain,
    // followed by three dots.
    EXPECT_EQ(LogEntry{.full_text = std::string(99, 'a')}.ShortText(), std::string(99, 'a'));
    EXPECT_EQ(LogEntry{.full_text = std::string(100, 'a') + "\nb"}.ShortText(), std::string(100, 'a') + "...");
  });
}

TEST_F(DeveloperConsole, SwitchesServicesIntoTestMode) {
  using Quillon::Utils::Debug::SDKDebug;
  PlayOpen([](Driver& play) {
    constexpr auto kKidoz = SDKDebug::ServiceName::Kidoz;
    // Logged before the service is set up: the lines are kept and appear once it is in test mode,
    // oldest first. Its switch exists only after InitDebugService().
    for (const char* text : {"one", "two", "three"}) SDKDebug::Log(kKidoz, text);
    engine::Object& services = OpenTab(play, "SDK Debugging");
    EXPECT_FALSE(FindControl<engine::Toggle>(services, "Kidoz"));
    SDKDebug::InitDebugService(kKidoz);
    play.Frames(2);
    FindControl<engine::Toggle>(services, "Kidoz")->Set(true);
    EXPECT_TRUE(SDKDebug::IsServiceInTestMode(kKidoz));
    const std::string shown = TextOf(OpenTab(play, "SDK Debugging Logs"));
    EXPECT_LT(shown.find("one\n"), shown.find("two\n"));
    EXPECT_LT(shown.find("two\n"), shown.find("three\n"));
    SDKDebug::SetServiceInTestMode(kKidoz, false);
    EXPECT_EQ(TextOf(OpenTab(play, "SDK Debugging Logs")).find("one\n"), std::string::npos);
  });
}

TEST_F(DeveloperConsole, RowsShowWhatIsAndChangeItByFinger) {
  PlayOpen([](Driver& play) {
    struct {
      bool on = false;
      float speed = 2;
      int season = 0;
      std::string name;
    } state;
    // Each row has a function that reads the value and one that writes it. They hold a reference
    // to state, which has to live as long as the tab is in use.
    const auto fill = [&state](Page& page) {
      page.Switch(
          "Sun", [&] { return state.on; }, [&](bool on) { state.on = on; });
      page.Slider(
          "Speed", 0, 10, [&] { return state.speed; }, [&](float speed) { state.speed = speed; }, 1);
      page.Choice(
          "Season", {"Spring", "Summer"}, [&] { return state.season; }, [&](int one) { state.season = one; });
      page.Field(
          "Name", [&] { return state.name; }, [&](const std::string& text) { state.name = text; });
    };
    // The first round removes a tab that isn't there yet, the second replaces one that is. Either
    // way exactly one button may remain in the menu.
    for (int i = 0; i < 2; ++i) {
      DebugConsole::RemoveTab("Settings");
      DebugConsole::AddTab("Settings", fill);
    }
    play.Frames(1);
    const engine::Object& buttons = *DebugConsole::instance->console->navigation_menu;
    EXPECT_EQ(std::ranges::count(buttons.Children(), "Button-Settings", [](const auto& one) { return one->Name(); }), 1);
    engine::Object& page = OpenTab(play, "Settings");
    // Corners 0 and 2 lie opposite each other. The part is the share of the width from the left,
    // so 0.5 is the middle.
    const auto place = [](const engine::Component& control, float part = 0.5f) {
      const auto corners = control.object().Rectangle()->WorldCorners();
      return engine::Vec2(corners[0].x + (corners[2].x - corners[0].x) * part, (corners[0].y + corners[2].y) / 2);
    };
    play.TapAt(place(*FindControl<engine::Toggle>(page, "Sun")));
    EXPECT_TRUE(state.on);
    // 0.72 of the way from 0 to 10 is 7.2, and in steps of 1 that gives 7.
    play.TapAt(place(*FindControl<engine::Slider>(page, "Speed"), 0.72f));
    EXPECT_EQ(state.speed, 7);
    // Child 2 is the third row, the season; Next goes from Spring, 0, to Summer, 1.
    play.TapAt(place(*page.GetInChildren<Page>()->list->Child(2).Find("Next")->Get<engine::Button>()));
    EXPECT_EQ(state.season, 1);
    play.TapAt(place(*FindControl<engine::InputField>(page, "Name")));
    play.Type("Momo");
    EXPECT_EQ(state.name, "Momo");
    // The values change behind the page's back. One frame is enough for the rows to read them
    // again.
    state = {};
    play.Frames(1);
    EXPECT_FALSE(FindControl<engine::Toggle>(page, "Sun")->on);
    EXPECT_EQ(FindControl<engine::Slider>(page, "Speed")->value, 2);
    EXPECT_NE(TextOf(page).find("Spring"), std::string::npos);
  });
}

TEST_F(DeveloperConsole, EveryTabFillsAndItsSwitchesCount) {
  PlayOpen([](Driver& play) {
    // The game may have logged errors already, so only new ones count.
    const int errors = engine::Log::ErrorCount();
    for (const char* tab :
         {"Ads", "Versions", "Logs", "Stats", "SDK Debugging", "SDK Debugging Logs", "Integration tests", "General", "A/B", "Subscription"})
      EXPECT_GT(TextOf(OpenTab(play, tab)).size(), 10u) << tab;
    EXPECT_EQ(engine::Log::ErrorCount(), errors);
    EXPECT_NE(TextOf(OpenTab(play, "Versions")).find("Quillon Base: 2.0.154 June 04, 2024"), std::string::npos);

    engine::Object& tests = OpenTab(play, "A/B");
    FindControl<engine::InputField>(tests, "Test")->Set("10");
    FindControl<engine::InputField>(tests, "Variant")->Set("2");
    play.Frames(1);
    PressButton(play, tests, "Assign");
    EXPECT_EQ(SavedData::GetInt("ab_test_id"), 10);
    EXPECT_NE(TextOf(tests).find("Current test: 10, variant: 2"), std::string::npos);

    SavedData::SetInt("subscription_override", 2);
    engine::Object& club = OpenTab(play, "Subscription");
    engine::Toggle* override = FindControl<engine::Toggle>(club, "Override the record");
    EXPECT_FALSE(override->on) << "only 1 is on";
    // Switching on writes 1 over the 2 that was there, so the old value is lost.
    override->Set(true);
    EXPECT_EQ(SavedData::GetInt("subscription_override"), 1);
    EXPECT_NE(TextOf(club).find("Authentication provider: NONE\nAuthentication Data:\n>Signed in: False\n"), std::string::npos);

    engine::Object& general = OpenTab(play, "General");
    PressButton(play, general, "Enable Pop Up");
    EXPECT_TRUE(play.Find("Performance")->IsActive());
    PressButton(play, general, "Disable Pop Up");
    EXPECT_FALSE(play.Find("Performance")->IsActive());
    EXPECT_EQ(SavedData::GetInt("quill_perfomance_monitor_enabled"), 0);

    // The self-tests need some seconds before there is a result to show.
    play.Wait(6);
    EXPECT_NE(TextOf(OpenTab(play, "Integration tests")).find("All integration tests passed"), std::string::npos) << "the game is well";

    Quillon::Console::UpdateLastAdInfo("Kidoz", "video", true);
    EXPECT_NE(TextOf(OpenTab(play, "Ads")).find("Ad network: Kidoz\nAd type: video\nReward given: True"), std::string::npos);
  });
}

TEST_F(DeveloperConsole, ShowsHowEachAdLoadsAndSwitchesItsService) {
  using namespace Quillon;
  PlayOpen([](Driver& play) {
    // The club has the last word about ads, when its service has answered.
    ASSERT_TRUE(play.WaitUntil([] { return ::Quillon::Subscription::SubscriptionDataConfig::isLoadedFromServer; }, 600));
    AdService service(AdService::SERVICE_KIDOZ);
    service.title = "Kidoz";
    const auto ad = std::make_shared<AdData>(service.service_id, "key", "", AdData::TYPE_VIDEO, nullptr);
    ad->SetAdService(service);
    // With 3 of 3 attempts used, none is left, and the next load has to wait for the next session.
    // A maximum of -1, further down, means no limit.
    ad->max_attempts = ad->attempt = 3;
    AdServices::unique_ads = {ad};
    AdServices::state = AdServices::STATE_ENABLED;
    const engine::Object& page = OpenTab(play, "Ads");
    EXPECT_NE(TextOf(page).find("Kidoz, type: video, max load attempts: 3, loads left: 0, next load: next session."), std::string::npos);
    EXPECT_TRUE(PressButton(play, page, "Enable"));
    EXPECT_EQ(service.state, AdService::STATE_ENABLED);
    ad->max_attempts = -1;
    play.Frames(1);
    EXPECT_NE(TextOf(page).find("max load attempts: unlimited, loads left: unlimited"), std::string::npos);
    const engine::Object& stats = OpenTab(play, "Stats");
    EXPECT_NE(TextOf(stats).find("Total Ads Shown: 0"), std::string::npos);
    EXPECT_TRUE(PressButton(play, stats, "Shorten Timers"));
    EXPECT_NEAR(AdServices::forced_ads_timeout, 5, 0.5);
    EXPECT_TRUE(PressButton(play, stats, "Restore Timers"));
    // The ad refers to the service, a local of this function, so it must not stay in the static
    // list after the end.
    AdServices::unique_ads.clear();
  });
}

TEST_F(DeveloperConsole, AsksBeforeWhatCannotBeTakenBack) {
  PlayOpen([](Driver& play) {
    OpenTab(play, "General");
    int wiped = 0, kept = 0;
    const auto ask = [&] {
      // The functions come in the order of the labels: first the one for Cancel, then the one for
      // Wipe.
      ConfirmationDialogPopup::Present(
          "Wipe?", "Cancel", "Wipe", [&] { ++kept; }, [&] { ++wiped; });
    };
    ask();
    play.Frames(2);
    play.Tap("Confirmation/Card/Confirm");
    EXPECT_EQ(wiped, 1);
    EXPECT_FALSE(play.Find("Confirmation"));
    ask();
    play.Frames(2);
    play.Tap("Confirmation/Card/Cancel");
    EXPECT_EQ(wiped + kept, 2);
  });
}

TEST_F(DeveloperConsole, EveryButtonCanBePressed) {
  PlayOpen([](Driver& play) {
    const int errors = engine::Log::ErrorCount();
    for (const char* tab : {"Ads", "Logs", "Stats", "SDK Debugging Logs", "Integration tests", "General", "A/B", "Subscription"})
      for (int i = 0; i < 2; ++i) {
        // A click may rebuild the page and destroy other buttons, so each is held by a Ref and
        // checked before it is pressed.
        for (const engine::Ref<engine::Button> button : OpenTab(play, tab).GetAllInChildren<engine::Button>())
          if (button) button->Click();
        play.Frames(2);
      }
    EXPECT_EQ(engine::Log::ErrorCount(), errors);
  });
}

TEST_F(DeveloperConsole, ListsEverySelfTestAndTriesAgainEverLater) {
  PlayOpen([](Driver& play) {
    auto& tests = *Quillon::IntegrationTestController::instance;
    const engine::Table<Quillon::IntegrationTestDataRoot> list("integration_tests");
    // A self-test class without an entry in the table fails here.
    for (const std::string& name : Quillon::IntegrationTest::ClassNames())
      EXPECT_TRUE(std::ranges::count(list->data, name, &Quillon::IntegrationTestData::test_class)) << name;
    tests.integration_tests.clear();
    // DummyTest ends differently at each attempt: first with an exception, then with a failure,
    // then well. As the only test in the list it decides the whole result.
    tests.integration_tests.push_back(Quillon::IntegrationTest::Make("DummyTest"));
    const auto shown = [&] { return TextOf(OpenTab(play, "Integration tests")); };
    // The waits of 6, 10 and 20 seconds each let one more attempt happen, and the pauses between
    // attempts grow. The front entry holds the latest result.
    play.Wait(6);
    EXPECT_NE(tests.results.All().front().full_text.find("Test exception"), std::string::npos);
    EXPECT_TRUE(tests.has_failed);
    play.Wait(10);
    EXPECT_NE(tests.results.All().front().full_text.find("Packages were not initialised"), std::string::npos);
    EXPECT_NE(shown().find("Time till next attempt: "), std::string::npos);
    play.Wait(20);
    EXPECT_NE(tests.results.All().front().full_text.find("Network Ids:\nAIMZO XUP!"), std::string::npos);
    EXPECT_NE(shown().find("All integration tests passed"), std::string::npos);
    EXPECT_FALSE(tests.has_failed);
  });
}

// Children tap everything, and again and again.
class NoChildOpensTheConsole : public testing::TestWithParam<const char*> {};

// Collects the places of all running components that take a press, a click or a drag, and taps
// each ten times, which is more than the seven that bring up the line. The console is really
// there, so the line could appear.
TEST_P(NoChildOpensTheConsole, ByTappingWhatIsThere) {
  const TemporaryFolder data("no-console");
  Session([&] {
    GiveConsole();
    Driver play({.draw = false, .scene = GetParam(), .seed = 5, .data = data});
    play.Wait(2);
    std::vector<engine::Vec2> places;
    const auto add = [&](const engine::Component& one) {
      // The lambda gets itself as an argument so that it can call itself for the parent. The names
      // join from the root down, as in "/HUD/Frame/Pause".
      const auto path = [](auto& self, const engine::Object& object) -> std::string {
        return (object.Parent() ? self(self, *object.Parent()) : "") + "/" + object.Name();
      };
      places.push_back(play.ScreenPlace(path(path, one.object())));
    };
    constexpr unsigned kTouched = engine::Component::kPointerDown | engine::Component::kPointerClick | engine::Component::kDrag;
    engine::EachRunning<engine::Component>([&](const engine::Component& one) {
      // One of the three hooks is enough.
      if (one.Type().hooks & kTouched) add(one);
    });
    // All places were gathered before the first tap, because taps change what is running.
    for (const engine::Vec2 place : places) {
      for (int i = 0; i < 10; ++i) play.TapAt(place);
      ASSERT_FALSE(IsLineShown()) << place.x << ", " << place.y;
    }
  });
}

INSTANTIATE_TEST_SUITE_P(, NoChildOpensTheConsole,
                         testing::Values("DogRoom", "CatRoom", "BunnyRoom", "MainMap", "Sanctuary", "Match2", "Runner", "FindBunnies",
                                         "FindMissingObjects", "BubbleShooter", "Jumper"),
                         [](const auto& scene) { return std::string(scene.param); });

// A touch on a cell makes it the next kind; "Play" starts the round anew on what was drawn.
TEST_F(DeveloperConsole, DrawsABoardAndPlaysIt) {
  Play(
      [](Driver& play) {
        play.Wait(1);
        DebugConsole::instance->Show();
        play.Frames(2);
        engine::Object& rows = *OpenTab(play, "Boards").GetInChildren<Page>()->list;
        const auto touch = [&](int row, int button) {
          const auto corners = rows.Child(row).Child(button).Rectangle()->WorldCorners();
          play.TapAt(engine::Vec2(corners[0] + corners[2]) / 2.0f);
        };
        // Rows 0 and 1 are the sliders, row 2 holds the commands, and the board begins at row 3.
        constexpr int kCommands = 2, kFirstLine = 3;  // below two sliders
        touch(kFirstLine, 0);
        touch(kCommands, 2);
        EXPECT_FALSE(DebugConsole::instance->console->body->IsActive()) << "it steps aside for the game";
        EXPECT_EQ(Match2::LevelManager::instance->spawnedLevel->Width(), 6);
        // One touch has moved the first cell on to its next kind, and the first tile of the new
        // round must be of that kind.
        EXPECT_TRUE(Match2::LevelManager::instance->spawnedLevel->CurrentTiles().front()->isSpread);
      },
      "Match2");
}
