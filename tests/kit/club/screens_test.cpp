// The club's popups, views and small overlays, and what they are put together from.
#include "engine/input/inject.h"
#include "engine/sound/all_sounds.h"
#include "kit/club/banners/fullscreen_video_popup.h"
#include "kit/club/club_world.h"
#include "kit/club/subscription_utils.h"
#include "kit/club/ui/layout/bar_room.h"
#include "kit/club/ui/layout/safe_area_helper.h"
#include "kit/club/ui/layout/sizes.h"
#include "kit/club/ui/layout/stacking.h"
#include "kit/club/ui/layout/toggle_height.h"
#include "kit/club/ui/overlays/loading_popup.h"
#include "kit/club/ui/overlays/tab_unavailable_view.h"
#include "kit/club/ui/overlays/toast.h"
#include "kit/club/ui/overlays/warning_header_popup.h"
#include "kit/club/ui/renderer_extensions.h"
#include "kit/club/ui/time_formatter.h"
#include "kit/club/ui/widgets/swipe_detector.h"
#include "kit/club/ui/widgets/toggle_button.h"

using namespace Quillon::Subscription;

namespace {
// Checks popups, views, overlays, layout helpers and widgets frame by frame in a simulated world.
// A bare popup and a bare view defined here stand in for real screens, and the fixture writes the
// templates that these and the built-in overlays are opened from. Tests then let a counted time
// pass and read positions, orders, alpha and the events heard. A Ref turns false once its object
// is destroyed, which is how they see that something has gone.
class Note : public Popups::SubscriptionPopup {
 public:
  MORE_FIELDS(SubscriptionPopup)
  static Note* Open() { return SubscriptionPopup::Open<Note>("Note"); }
};
REGISTER_COMPONENT(Note);
class Page : public Views::SubscriptionView {
 public:
  MORE_FIELDS(SubscriptionView)
  static Page* Open() { return SubscriptionView::Open<Page>("Page"); }
};
REGISTER_COMPONENT(Page);
}  // namespace

namespace engine {

namespace UI = Quillon::Subscription::UI;  // OpenSSL has one, too

class ClubScreens : public ClubWorld {
 protected:
  // Runs before SetUp(), so the templates are in place when the scene starts.
  ClubScreens() {
    // Builds the frame the templates share. The component comes as a JSON member, and further
    // children must begin with a comma, because they are put straight behind Holder in the same
    // list.
    const auto screen = [](const std::string& component, const std::string& more = "") {
      return R"({ "name": "Screen", "components": { "Canvas": {}, "Group": {}, )" + component +
             R"( }, "children": [ { "name": "Holder", "components": { "Rectangle": {} } } )" + more + "] }";
    };
    const std::string loading = R"(, { "name": "Loading", "active": false, "components": { "Group": {},
        "LoadingIndicatorController": { "rootCanvasGroup": ".", "loadingAnim": "Dots" } },
        "children": [ { "name": "Dots", "components": { "CircularLoadingAnimation": { "holder": "." } }, "children": [ { "name": "Dot" } ] } ] })";
    Write("templates/club/popups/Note.json", screen(R"("Note": {})"));
    Write("templates/club/views/Page.json", screen(R"("Page": {})"));
    Write("templates/club/views/TabUnavailableView.json", screen(R"("TabUnavailableView": {})"));
    Write("templates/club/popups/LoadingPopup.json", screen(R"("LoadingPopup": { "loadingIndicatorController": "Loading" })", loading));
    Write("templates/club/popups/BlockerPopup.json", screen(R"("BlockerPopup": {})"));
    Write("templates/club/popups/WarningHeaderPopup.json", screen(R"("WarningHeaderPopup": {})"));
    Write("templates/club/ToastMessagePrefab.json",
          R"({ "name": "Toast", "components": { "Canvas": {}, "ToastMessageView": { "localRectTransform": "Message", "text": "Message" } },
               "children": [ { "name": "Message", "components": { "Rectangle": {}, "Text": {}, "DynamicLayoutText": { "rectTransform": ".", "text": "." } } } ] })");
  }
  void SetUp() override { Start("first"); }
  // Sixty frames make a second. Rounding keeps a product just below a whole number from losing a
  // frame; 0.4 seconds are 24 frames.
  static void Wait(float seconds) { Frames(static_cast<int>(std::lround(seconds * 60))); }
  Tracked life;
};

TEST_F(ClubScreens, ALaterPopupLiesOnTopAndIsClosedOnce) {
  Note* first = Note::Open();
  const int order = first->rootCanvas->order;
  // CanvasSortOrder holds the next order to be given out, so it is one above the newest popup.
  EXPECT_EQ(SubscriptionUtils::CanvasSortOrder, order + 1);
  const Ref<Note> second = Note::Open();
  EXPECT_EQ(second->rootCanvas->order, order + 1);
  EXPECT_LT(Page::Open()->rootCanvas->order, 200) << "views lie below all popups";

  int closed = 0;
  second->OnClosed.Add(life, [&] { ++closed; });
  Wait(0.4f);
  EXPECT_EQ(second->holder->Rectangle()->position, Vec2(0, 0));
  second->Close();
  Frames(5);
  // The popup is already fading. A second close must neither start again nor report twice, and the
  // count of 1 below proves it.
  second->OnClickClose();  // impatient
  EXPECT_TRUE(second->IsClosing() && second->IsAlive());
  // A popup on its way out takes no more input, though it lives until the fade ends.
  EXPECT_FALSE(second->rootCanvasGroup->interactable || second->rootCanvasGroup->catchesHits);
  Wait(0.3f);
  EXPECT_FALSE(second);
  EXPECT_EQ(closed, 1);
}

TEST_F(ClubScreens, PlayAndEveryTabCloseTheViewsAndWhoeverWaitsHearsIt) {
  std::string heard;
  const Ref<Page> old = Page::Open(), next = Page::Open();
  old->OnClosed.Add(life, [&] { heard += "old "; });
  next->OnClosed.Add(life, [&] { heard += "next "; });
  // Hands the listeners of the old view to the next. Destroying the old one then stays silent, and
  // closing the next calls its own listener first and the inherited one after it.
  old->MoveEventsToView(*next);
  old->object().DestroyNow();
  EXPECT_EQ(heard, "");
  Root::TabOpened(Tab::Games);
  Wait(0.4f);
  EXPECT_FALSE(next);
  EXPECT_EQ(heard, "next old ");

  const Ref<Page> last = Page::Open();
  Root::PlayButtonClicked();
  Wait(0.4f);
  EXPECT_FALSE(last);
}

TEST_F(ClubScreens, TheShellSaysThatATabCannotBeShown) {
  Root::OpenTabUnavailableView();
  const Ref view = Scenes::Active().Get<Views::TabUnavailableView>();
  ASSERT_TRUE(view);
  Root::CloseTabUnavailableView();
  Wait(0.4f);
  EXPECT_FALSE(view);
}

TEST_F(ClubScreens, TheLoadingPopupEndsByItselfAndIsUsedAgain) {
  using Popups::LoadingPopup;
  bool isLoaded = false;
  // Ends when the condition holds or after five seconds, whichever comes first. The condition
  // stays false here, so only the limit can act: not yet at 4.9 seconds, but at 5.1.
  LoadingPopup::Open([&] { return isLoaded; }, 5);
  const Ref popup = LoadingPopup::Current;
  Wait(4.9f);
  EXPECT_FALSE(popup->loadingIndicatorController->IsDisabling());
  Wait(0.2f);
  EXPECT_TRUE(popup->loadingIndicatorController->IsDisabling()) << "it took too long";
  int closed = 0;
  popup->OnClosed.Add(life, [&] { ++closed; });
  // The limit has already started the fade; asking again must not add a second one or a second
  // OnClosed.
  LoadingPopup::Disable();  // one fade
  Wait(0.5f);
  // Closed but not destroyed: the next Open() takes the same object again.
  EXPECT_TRUE(popup && !LoadingPopup::IsOpened());
  EXPECT_EQ(closed, 1);

  LoadingPopup::Open([&] { return isLoaded; }, 5);
  EXPECT_EQ(LoadingPopup::Current, popup);
  // Replaces the condition and the limit of the call before. That is why neither isLoaded nor six
  // seconds of waiting closes the popup.
  LoadingPopup::Open();  // without a condition and without an end
  isLoaded = true;
  Wait(6);
  EXPECT_TRUE(LoadingPopup::IsOpened());
  EXPECT_EQ(popup->loadingIndicatorController->rootCanvasGroup->alpha, 1);

  // Asked for again while it fades: the dots stay as they are, and whoever waited for them to go hears nothing.
  auto& dots = *popup->loadingIndicatorController;
  bool hasGone = false;
  dots.Disable([&] { hasGone = true; });
  // Short enough that the fade is still running when Enable() takes it back.
  Wait(0.2f);
  dots.Enable();
  Wait(0.5f);
  EXPECT_FALSE(hasGone);
  EXPECT_TRUE(dots.object().IsActive() && dots.rootCanvasGroup->interactable);
  LoadingPopup::InstantDisable();
  EXPECT_FALSE(LoadingPopup::IsOpened());
  // The popup does not outlive its scene, and Current must turn empty rather than point at what is
  // gone.
  Scenes::Load("first");
  Frames(2);
  EXPECT_FALSE(LoadingPopup::Current);

  Popups::BlockerPopup::Open();
  const Ref blocker = Popups::BlockerPopup::Current;
  Popups::BlockerPopup::Disable();
  Note::Open();
  // The same blocker is used again but gets a fresh order, so it also covers the note opened in
  // between.
  Popups::BlockerPopup::Open();
  EXPECT_EQ(Popups::BlockerPopup::Current, blocker);
  EXPECT_EQ(blocker->rootCanvas->order, SubscriptionUtils::CanvasSortOrder - 1) << "above what was there before";
}

TEST_F(ClubScreens, NotesComeAndGoByThemselves) {
  UI::ToastSystem::Show("one");
  const Ref first = Scenes::Active().Get<UI::ToastMessageView>();
  Wait(1);
  UI::ToastSystem::Show("two");
  // The new note removes the old one within the call; no frame passes in between.
  EXPECT_FALSE(first);
  const Ref second = Scenes::Active().Get<UI::ToastMessageView>();
  EXPECT_EQ(second->text->MessageText(), "two");
  Wait(2.5f);
  EXPECT_TRUE(second);
  // Half faded after 2.5 seconds and gone at 3.1.
  EXPECT_NEAR(second->text->GetColor().a, 0.5f, 0.05f);
  Wait(0.6f);
  EXPECT_FALSE(second);

  Popups::WarningHeaderPopup::Open("careful");
  const Ref header = Scenes::Active().Get<Popups::WarningHeaderPopup>();
  Wait(3.3f);
  EXPECT_EQ(header->holder->Rectangle()->position.y, 0);
  Wait(0.5f);
  EXPECT_FALSE(header);
}

TEST_F(ClubScreens, PagesLeaveTheNotchesAndTheBarFree) {
  using UI::DeviceOrientation;
  using Helper = UI::SafeAreaHelper;
  DeviceOrientation held = DeviceOrientation::Portrait;
  // Leaves 60 free at the left and right, 40 at the bottom and 1080 - 990 = 90 at the top.
  Helper::FreeArea.Answer(life, [] { return Box2{{60, 40}, {1860, 990}}; });  // of 1920 by 1080
  Helper::HowHeld.Answer(life, [&] { return held; });
  // The way the device is held decides which margin counts as a notch: the same area gives 90 at
  // the top when upright and 40 at the bottom when upside down. Landscape right reports none,
  // although the area leaves 60 on both sides.
  const struct {
    bool upright;
    DeviceOrientation held;
    float top, bottom, left;
  } cases[] = {{true, DeviceOrientation::Portrait, 90, 0, 0},
               {true, DeviceOrientation::PortraitUpsideDown, 0, 40, 0},
               {false, DeviceOrientation::LandscapeLeft, 0, 0, 60},
               {false, DeviceOrientation::LandscapeRight, 0, 0, 0}};
  Object& canvas = Object::Create("Canvas");
  canvas.Add<Canvas>();
  Object& page = Object::Create("Page", &canvas);
  page.Add<Rectangle>().SetAnchors({0, 0}, {1, 1});
  // Kept off while its fields and the size of the bar are set, so that it first lays itself out
  // with all of them known.
  page.SetActive(false);
  auto& container = page.Add<UI::DynamicContainer>();
  container.leftNotch = container.topNotch = container.bottomNotch = container.subscriptionSidebar = true;
  BarRoom::SetSize(165);
  page.SetActive(true);
  for (const auto& one : cases) {
    Root::PortraitMode = one.upright, held = one.held;
    int told = 0;
    // Counts how often the change is told: once for each case, although the mode and the way of
    // holding change together and two frames pass.
    Helper::OnSafeAreaChanged.Once(life, [&] { ++told; });
    Frames(2);
    EXPECT_EQ(told, 1);
    EXPECT_EQ(Vec3(Helper::TopNotchSize(), Helper::BottomNotchSize(), Helper::LeftNotchSize()), Vec3(one.top, one.bottom, one.left));
    // The bar takes its 165 from the height when upright and from the width otherwise. Portrait
    // leaves 1080 - (90 + 165) = 825 in height, landscape left 1920 - (60 + 165) = 1695 in width.
    const float beside = one.left + (one.upright ? 0 : 165), above = one.top + one.bottom + (one.upright ? 165 : 0);
    EXPECT_EQ(UI::SizeOf(page), Vec2(1920 - beside, 1080 - above));
  }
  BarRoom::SetSize(200);
  // The last case had no notch at the left, so 1920 - 200 remains. No frame has run since the bar
  // changed.
  EXPECT_EQ(UI::SizeOf(page).x, 1720) << "the bar grows, and the page makes room at once";
  Root::PortraitMode = false;
}

TEST_F(ClubScreens, StacksLeaveNoGapForWhatIsHidden) {
  Object& stack = Object::Create("Stack");
  stack.Add<Canvas>();
  auto& layout = stack.Add<UI::SimpleVerticalLayout>();
  layout.spacing = 10, layout.topPadding = 5, layout.botPadding = 7;
  Object& whole = Object::Create("Whole", &stack);
  whole.Add<Rectangle>().SetSize({10, 0});
  Object* rows[3];
  for (Object*& row : rows) row = &Object::Create("Row", &stack), row->Add<Rectangle>().SetSize({50, 20});
  // Receives the height of the whole stack. As it is a child of the stack itself, it is hidden so
  // that it takes up no row, and its height is set all the same.
  layout.updateHeight = {whole};
  whole.SetActive(false);
  rows[1]->SetActive(false);
  Frames(2);
  // Top padding 5, first row 20 and one gap of 10. The hidden middle row adds neither its height
  // nor a second gap.
  EXPECT_EQ(rows[2]->LocalPosition().y, -35);
  EXPECT_EQ(UI::SizeOf(whole).y, 5 + 20 + 10 + 20 + 7);

  auto& unfolds = rows[0]->Add<UI::ToggleHeight>();
  unfolds.target = rows[0];
  unfolds.SetContractedHeight(20), unfolds.SetExpandedHeight(120);
  std::string heard;
  unfolds.ExpandStateChangeStarted.Add(life, [&](bool open) { heard += open ? "opens " : "closes "; });
  unfolds.ExpandStateChangeEnded.Add(life, [&](bool open) { heard += open ? "open " : "closed "; });
  // Already folded, so this says nothing, and neither does Expand(true) further down once it is
  // open.
  unfolds.Expand(false);
  unfolds.Toggle();
  Wait(0.4f);
  EXPECT_EQ(rows[2]->LocalPosition().y, -135) << "what is below makes room";
  unfolds.Expand(true);
  // Closes without a glide: both events are heard before the next frame.
  unfolds.SetExpanded(false);
  EXPECT_EQ(heard, "opens open closes closed ");
}

TEST_F(ClubScreens, AFingerThatSwipesIsUnderstoodOnceAPress) {
  using UI::SwipeDirection;
  Object& canvas = Object::Create("Canvas");
  // A high order puts the area above other canvases, so that the pointer reaches it.
  canvas.Add<Canvas>().order = 500;
  Object& area = Object::Create("Area", &canvas);
  area.Add<Rectangle>().SetSize({1800, 1000});
  area.Add<Image>();
  auto& detector = area.Add<UI::SwipeDetector>();
  std::vector<SwipeDirection> heard;
  detector.OnSwiped.Add(life, [&](SwipeDirection direction) { heard.push_back(direction); });
  // The names run against the finger: moving left gives Right, and moving towards greater y gives
  // Down. An exact diagonal counts as vertical, and 60 units are too short to be a swipe.
  const struct {
    Vec2 by;
    std::vector<SwipeDirection> expected;
  } cases[] = {{{-300, 20}, {SwipeDirection::Right}},
               {{300, 20}, {SwipeDirection::Left}},
               {{0, 300}, {SwipeDirection::Down}},
               {{-200, -200}, {SwipeDirection::Up}},
               {{-60, 0}, {}}};
  for (const auto& one : cases) {
    heard.clear();
    // Six samples, 60 units apart for a way of 300. The finger goes on after it has come far
    // enough, yet only one direction may be heard for each press.
    for (int i = 0; i <= 5; ++i) InjectPointer(0, Vec2(960, 540) + one.by * (float(i) / 5), true), Frames();
    InjectPointer(0, Vec2(960, 540) + one.by, false), Frames();
    EXPECT_EQ(heard, one.expected) << one.by.x << " " << one.by.y;
  }
}

TEST_F(ClubScreens, AFilmIsHeardTheFirstTimeOnlyOrWhenOneTapsIt) {
  Write("templates/club/popups/FullscreenVideoPopup.json", R"({ "name": "Popup", "components": {
      "Canvas": {}, "Group": {}, "FullscreenVideoPopup": { "videoPlayer": "Film", "videoRawImage": "Film" } },
      "children": [ { "name": "Film", "components": { "Rectangle": {}, "RawImage": {}, "VideoPlayer": {} } } ] })");
  Object& canvas = Object::Create("Canvas");
  canvas.Add<Canvas>();
  Object& place = Object::Create("Film", &canvas);
  place.Add<Rectangle>().SetSize({400, 300});
  // Off until the player, the image and the film are set.
  place.SetActive(false);
  auto& player = place.Add<VideoPlayer>();
  auto& film = place.Add<UI::VideoContent>();
  film.videoPlayer = player, film.videoRawImage = place.Add<RawImage>();
  film.Setup(Files::Built() / "club/banners/phone_top_member.mp4");
  place.SetActive(true);
  ASSERT_TRUE(Until([&] { return player.PlayTime() > 4; }));
  EXPECT_FALSE(player.mute);
  // A play time that falls from above 4 to below 1 shows that the film has begun again. The frame
  // after it lets the content react.
  ASSERT_TRUE(Until([&] { return player.PlayTime() < 1; }));
  Frames();
  EXPECT_TRUE(player.mute);
  // The tap brings the sound back, and unlike the first time it lasts beyond the next start of the
  // film.
  film.OnClickableAreaClicked();
  ASSERT_TRUE(Until([&] { return player.PlayTime() > 4; }));
  ASSERT_TRUE(Until([&] { return player.PlayTime() < 1; }));
  Frames();
  EXPECT_FALSE(player.mute);

  // On the whole screen it has its sound; on the page it goes on without.
  film.OpenFullscreen();
  auto popups = Scenes::GetAll<Popups::FullscreenVideoPopup>();
  ASSERT_EQ(popups.size(), 1u);
  ASSERT_TRUE(Until([&] { return player.IsPlaying(); }));
  EXPECT_FALSE(player.mute);
  EXPECT_TRUE(AllSounds::ArePaused());
  // Leaves the full screen. The player stands still for a while before it goes on, so the checks
  // for the muted film wait until it plays again.
  popups[0]->ToggleFullscreen();
  EXPECT_FALSE(player.IsPlaying());
  ASSERT_TRUE(Until([&] { return player.IsPlaying(); }));
  EXPECT_TRUE(player.mute);
  EXPECT_FALSE(AllSounds::ArePaused());
}

TEST_F(ClubScreens, ASwitchSetFromCodeIsQuietAndShowsWhenItIsSeen) {
  Object& canvas = Object::Create("Canvas");
  canvas.Add<Canvas>();
  Object& track = Object::Create("Track", &canvas);
  track.Add<Rectangle>().pivot = {0, 0.5f};
  track.Rectangle()->SetSize({100, 40});
  Object& knob = Object::Create("Knob", &track);
  knob.Add<Rectangle>().SetSize({30, 30});
  track.SetActive(false);
  auto& toggle = track.Add<UI::ToggleButton>();
  toggle.background = track.Add<Image>(), toggle.knob = knob.Add<Image>();
  int heard = 0;
  toggle.OnValueChanged.Add(life, [&](bool) { ++heard; });
  // Set while the track is off, so there is no glide: the knob is at its end as soon as the track
  // is shown.
  toggle.SetValue(true);
  track.SetActive(true);
  // The knob is 30 wide and stops with its edge at the track's: 100 - 15 = 85 when on, 15 when
  // off.
  EXPECT_EQ(knob.LocalPosition().x, 85);
  EXPECT_EQ(heard, 0);
  toggle.SwitchValue();
  // The switch glides, so the knob has not moved yet in the frame of the call.
  EXPECT_EQ(knob.LocalPosition().x, 85);
  Wait(0.3f);
  EXPECT_EQ(knob.LocalPosition().x, 15);
  EXPECT_EQ(heard, 1);

  EXPECT_TRUE(UI::RendererExtensions::IsFullyVisible(*track.Rectangle()));
  // With its pivot at the left edge the track now reaches from -50 to 50, which leaves its two
  // left corners outside the screen.
  track.SetPosition({-50, 500, 0});
  EXPECT_EQ(UI::RendererExtensions::CountCornersVisibleFrom(*track.Rectangle()), 2);
  track.SetActive(false);
  EXPECT_FALSE(UI::RendererExtensions::IsPartiallyVisible(*track.Rectangle()));
}

TEST(ClubTimes, NameTheTwoLargestUnitsThatCount) {
  using UI::TimeFormatter;
  // The second unit is the one right below the first and is dropped when it is zero: a day and 59
  // seconds give "1d", not "1d 59s". Fractions are cut, so 59.9 gives 59.
  const std::pair<double, const char*> cases[] = {{90 * 60, "1h 30m"},
                                                  {36000, "10h"},
                                                  {86400 + 36000, "1d 10h"},
                                                  {86400 + 59, "1d"},
                                                  {2 * 86400, "2d"},
                                                  {59.9, "59s"},
                                                  {0, "0s"},
                                                  {307, "5m 7s"},
                                                  {180, "3m"},
                                                  {-5, "-5s"},
                                                  {3600 + 5, "1h"},
                                                  {-3600, "0s"},
                                                  {12 * 3600 + 60, "12h 1m"}};
  for (const auto& [seconds, text] : cases) EXPECT_EQ(TimeFormatter::FormatTimespanToString(seconds), text);
  EXPECT_FALSE(TimeFormatter::ShouldUpdateTimeString(3605, 7205));
  EXPECT_TRUE(TimeFormatter::ShouldUpdateTimeString(65, 66));
}

}  // namespace engine
