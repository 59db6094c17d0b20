// What is told of a visit while a server is configured for it.

#include <gtest/gtest.h>

#include "engine/play/driver.h"
#include "kit/analytics/quill_pulse_wrapper.h"
#include "kit/core/kit_settings.h"
#include "service/server.h"
#include "support/session.h"

namespace {

// Plays a room against a local server, then counts by kind the analytics events which that server
// wrote to its file. The braces end the play before the old settings return, and the file is read
// after both.
TEST(Parents, CanLetAServerKnowOfEachVisitOnce) {
  const TemporaryFolder folder("parents");
  service::Server server(0, folder / "service");
  const Quillon::KitSettings before = Quillon::KitSettings::Get();
  Quillon::KitSettings settings = before;
  settings.analytics_url = server.Address();
  Quillon::KitSettings::Set(settings);
  {
    engine::Driver play({.draw = false, .scene = "DogRoom", .seed = 5, .data = folder / "data"});
    play.Wait(1.6f);
    play.Tap("Club/Frame/Bar/PlayButton");
    play.Wait(2);
    // A millisecond of real sleep follows each frame, so that an answer has time to arrive.
    for (int i = 0; i < 2000 && !Quillon::QuillPulsePackage::QuillPulseWrapper::IsInitialized(); ++i) play.Frames(1), usleep(1000);
  }
  Quillon::KitSettings::Set(before);

  std::map<std::string, int> events;
  const std::string told = engine::Files::Read(folder / "service/analytics/events.jsonl").value_or("");
  for (const std::string& line : engine::Split(told, '\n', false)) {
    const auto event = engine::Json::parse(line);
    // Page views are counted per page, as in "page_view DogRoom"; other events go by their bare
    // name.
    ++events[event["ev"].get<std::string>() + (event["ev"] == "page_view" ? " " + event["ep"]["l"].get<std::string>() : "")];
  }
  // An event that never came reads as 0 here, so it fails just as a doubled one does.
  for (const char* one : {"first_open", "app_open", "app_config", "quillpulse_config", "page_view DogRoom", "gameplay_time"})
    EXPECT_EQ(events[one], 1) << one << "\n" << told;
  EXPECT_EQ(events["crash"], 0) << told;
}

}  // namespace
