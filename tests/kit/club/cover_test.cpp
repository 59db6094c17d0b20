// While the club is open, no finger reaches the game behind it: not beside a tab's page, not under a view or a popup. With the real screens.

#include "engine/input/hit.h"
#include "kit/club/club_world.h"
#include "kit/club/ui/overlays/loading_popup.h"
#include "kit/club/ui/overlays/tab_unavailable_view.h"
#include "support/real_content.h"

using namespace Quillon::Subscription;

namespace engine {

class ClubCover : public ClubWorld {
 protected:
  ClubCover() {
    UseRealContent(folder / "content");
    // Written after the real content, so this scene is the one that starts. The game in it is a
    // single picture stretched over the whole canvas, so a finger that gets past the club always
    // hits it.
    Write("scenes/first.json",
          R"({ "objects": [ { "name": "Kit", "components": { "Quillon": {} } }, { "name": "Tools", "components": { "QuillTools": {} } },
        { "name": "Club Data", "components": { "SubscriptionDataConfig": {} } }, { "name": "Game", "components": { "Canvas": {} }, "children": [
          { "name": "Button", "components": { "Rectangle": { "anchorMin": [0, 0], "anchorMax": [1, 1], "size": [0, 0] }, "Image": {} } } ] } ] })");
  }
  // Where a finger would touch the game, "" when nowhere.
  static std::string Gaps() {
    // Tries a grid of 21 * 21 points, which begins and ends one pixel inside the edges: at a width
    // of 1600, x runs from 1 to 1599. A point that hits nothing at all counts as a gap too, since
    // nothing there holds the finger back.
    std::string gaps;
    for (int x = 0; x <= 20; ++x)
      for (int y = 0; y <= 20; ++y) {
        const Object* touched = HitInterface((Screen::Size() - 2.0f) * Vec2(x, y) / 20.0f + 1.0f).object;
        if (!touched || touched->IsInside(*Scenes::Active().Find("Game"))) gaps += Format("{0},{1} ", x, y);
      }
    return gaps;
  }
};

TEST_F(ClubCover, NothingBehindTheClubCanBeTouched) {
  // One wide and one tall screen, because the layout of the pages depends on the shape. The size
  // is given at the start, so each needs a run of its own.
  for (const auto& [width, height] : {std::pair(1600, 740), std::pair(900, 1200)}) {
    MainLoop::Stop();
    ASSERT_TRUE(MainLoop::Start({.headless = true,
                                 .draw = false,
                                 .scene = "first",
                                 .seed = 1,
                                 .data = folder / "data",
                                 .content = folder / "content",
                                 .width = width,
                                 .height = height}));
    ASSERT_TRUE(Until(AreAllTabsReady));
    // Makes sure that the grid can find the game at all. Otherwise the empty results below would
    // prove nothing.
    EXPECT_NE(Gaps(), "") << "without the club the game can be played";
    for (const Tab tab : {Tab::None, Tab::Games, Tab::QuillClub, Tab::QuillJam}) {
      Root::Open(tab, SubscriptionButtonPlacement::intro, "");
      ASSERT_TRUE(Until([&] { return Root::CurrentlyOpenTab() == tab; }));
      // For Tab::None the wait above can be over at once, so a few frames are needed for the club
      // to be laid out.
      Frames(3);
      EXPECT_EQ(Gaps(), "") << "in the tab " << EnumName(tab);
    }
    Views::TabUnavailableView::Open();
    Frames(3);
    EXPECT_EQ(Gaps(), "") << "while a view slides in";
    // Looks once more after the slide has ended, as the view covers other points at rest than on
    // its way.
    Frames(60);
    EXPECT_EQ(Gaps(), "");
    const Object& play = *Scenes::Persistent().Find("Club/Frame/Bar/PlayButton");
    // Corners 0 and 2 lie opposite each other, so half their sum is the middle of the button.
    const auto corners = play.Rectangle()->WorldCorners();
    EXPECT_TRUE(HitInterface((corners[0] + corners[2]) / 2.0f).object->IsInside(play)) << "a child can always leave";
    Popups::LoadingPopup::Open();
    Frames(3);
    EXPECT_EQ(Gaps(), "");
    Root::Close();
  }
}

}  // namespace engine
