// What parents find in the settings, and what is told of a visit while a server is configured for it.

#include <gtest/gtest.h>

#include "engine/play/driver.h"
#include "engine/ui/widgets.h"
#include "kit/analytics/quill_pulse_wrapper.h"
#include "kit/core/browser/in_app_browser.h"
#include "kit/core/kit_settings.h"
#include "service/server.h"
#include "support/session.h"

namespace {

using Lines = std::vector<std::string>;

// The key with the right number, or with a wrong one.
std::string Key(engine::Driver& play, bool right) {
  int a = 0, b = 0;
  std::sscanf(play.Find("HUD/Gate/Card/Sum")->Get<engine::Text>()->text.c_str(), "%d + %d", &a, &b);
  for (int i = 1;; ++i) {
    const std::string key = "HUD/Gate/Card/Answer " + std::to_string(i);
    if ((play.Find(key + "/Number")->Get<engine::Text>()->text == std::to_string(a + b)) == right) return key;
  }
}

TEST(Parents, OnlyTheyReachThePrivacyPageAndAVisitIsReported) {
  const TemporaryFolder folder("parents");
  service::Server server(0, folder / "service");
  const Quillon::KitSettings before = Quillon::KitSettings::Get();
  Quillon::KitSettings settings = before;
  settings.analytics_url = server.Address();
  Quillon::KitSettings::Set(settings);
  int pages = 0;
  engine::Tracked life;
  Quillon::IABrowser::QuillInAppBrowser::BrowserFinishedLoadingEvent.Add(life, [&](const std::string&) { ++pages; });
  {
    engine::Driver play({.draw = false, .scene = "DogRoom", .seed = 5, .data = folder / "data"});
    play.Wait(1.6f);
    play.Tap("Club/Frame/Bar/PlayButton");
    play.Wait(2);
    play.Tap("HUD/Frame/Gear");
    play.Wait(1);
    for (const bool right : {false, true}) {
      play.Tap("HUD/Settings/Privacy");
      play.Wait(1);
      ASSERT_TRUE(play.Find("HUD/Gate")->IsActive());
      play.Tap(Key(play, right));
      play.Wait(0.5f);
      EXPECT_FALSE(play.Find("HUD/Gate")->IsActive());
      EXPECT_EQ(pages, right ? 1 : 0);
    }
    play.Tap("HUD/Settings/Close");
    for (int i = 0; i < 2000 && !Quillon::QuillPulsePackage::QuillPulseWrapper::IsInitialized(); ++i) play.Frames(1), usleep(1000);
  }
  Quillon::KitSettings::Set(before);

  std::map<std::string, int> events;
  const std::string told = engine::Files::Read(folder / "service/analytics/events.jsonl").value_or("");
  for (const std::string& line : engine::Split(told, '\n', false)) {
    const auto event = engine::Json::parse(line);
    ++events[event["ev"].get<std::string>() + (event["ev"] == "page_view" ? " " + event["ep"]["l"].get<std::string>() : "")];
  }
  for (const char* one : {"first_open", "app_open", "app_config", "quillpulse_config", "page_view DogRoom", "gameplay_time"})
    EXPECT_EQ(events[one], 1) << one << "\n" << told;
  EXPECT_EQ(events["crash"], 0) << told;
}

}  // namespace
