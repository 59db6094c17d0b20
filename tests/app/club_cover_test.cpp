// While the club is open, no finger reaches the game behind it: not beside a tab's page, not under a view or a popup.

#include <filesystem>

#include "engine/input/hit.h"
#include "engine/play/driver.h"
#include "kit/club/subscription_root.h"
#include "kit/club/ui/overlays/loading_popup.h"
#include "kit/club/ui/overlays/tab_unavailable_view.h"
#include "support/session.h"

using namespace Quillon::Subscription;

namespace {

// Lays a grid of 21 by 21 points over the screen and lists those where a touch would not land in
// the club. An object belongs to the club when its topmost ancestor carries a canvas of order 100
// or more. The test repeats one walk in a wide and in a tall window and samples the grid at every
// stop: start screen, three tabs, a view during and after its opening, and a popup.
bool BelongsToTheClub(const Object& object) {
  const Object* root = &object;
  while (root->Parent()) root = root->Parent();
  const auto* canvas = root->Get<Canvas>();
  return canvas && canvas->order >= 100;
}

// Where a finger would touch the game, "" when nowhere.
std::string Gaps() {
  std::string gaps;
  const Vec2 screen = Screen::Size();
  for (int x = 0; x <= 20; ++x)
    for (int y = 0; y <= 20; ++y) {
      // Both ends stay one pixel inside the screen: at a width of 1600, x = 0 gives 1 and x = 20
      // gives 1598 + 1 = 1599.
      const Vec2 place = (screen - 2.0f) * Vec2(x, y) / 20.0f + 1.0f;
      const Object* touched = engine::HitInterface(place).object;
      if (!touched || !BelongsToTheClub(*touched)) gaps += engine::Format("{0},{1} ", x, y);
    }
  return gaps;
}

}  // namespace

TEST(ClubCover, NothingBehindTheClubCanBeTouched) {
  // The process id keeps runs at the same time apart. Both window sizes share the folder, so it is
  // removed only after the loop.
  const auto data = std::filesystem::temp_directory_path() / ("pets-club-cover-" + std::to_string(getpid()));
  for (const auto& [width, height] : {std::pair(1600, 740), std::pair(900, 1200)})
    Session([&] {
      engine::Driver play(
          {.draw = false, .scene = "DogRoom", .seed = 5, .data = data, .content = PETS_CONTENT, .width = width, .height = height});
      play.Wait(1.6f);
      ASSERT_TRUE(SubscriptionRoot::IsOpen());
      EXPECT_EQ(Gaps(), "") << "over the start screen";
      for (const ContentTabType tab : {ContentTabType::Games, ContentTabType::QuillClub, ContentTabType::QuillJam}) {
        SubscriptionRoot::Open(tab, SubscriptionButtonPlacement::intro, "");
        ASSERT_TRUE(play.WaitUntil([&] { return SubscriptionRoot::CurrentlyOpenTab() == tab; }, 60));
        play.Frames(2);
        EXPECT_EQ(Gaps(), "") << "in the tab " << engine::EnumName(tab);
      }
      Views::TabUnavailableView::Open();
      play.Frames(2);
      EXPECT_EQ(Gaps(), "") << "while a view slides in";
      play.Wait(0.5f);
      EXPECT_EQ(Gaps(), "");
      EXPECT_TRUE(
          engine::HitInterface(play.ScreenPlace("Club/Frame/Bar/PlayButton")).object->IsInside(*play.Find("Club/Frame/Bar/PlayButton")))
          << "a child can always leave";
      Popups::LoadingPopup::Open();
      play.Frames(2);
      EXPECT_EQ(Gaps(), "");
    });
  std::filesystem::remove_all(data);
}
