// What developers measure the game with: the pop-up with its graphs, and the panels for slower devices, skeletons and the camera.

#include "engine/scene/running.h"
#include "game/core/save/data_manager.h"
#include "game/core/save/saved_stats.h"
#include "game/core/session/scenes_management.h"
#include "game/core/skeleton/animations_controller.h"
#include "game/core/stats.h"
#include "game/core/view/camera_movement_controller.h"
#include "game/pets/pet_data.h"
#include "game/world/map/map_manager.h"
#include "game/world/map/map_pet_behaviour.h"
#include "support/console.h"
#include "support/session.h"
#include "tools/cheats/cheats_controller.h"
#include "tools/performance/fps_tracking.h"
#include "tools/performance/performance_monitor.h"
#include "tools/performance/performance_pop_up.h"
#include "tools/performance/skeleton_anims.h"
#include "tools/performance/test_pets_performance.h"

namespace {

using namespace tools;
using engine::Driver;
using Quillon::PerformanceMonitor::PerformancePopUp;
using Quillon::PerformanceMonitor::Graph::Sections;
using Quillon::PerformanceMonitor::Graph::UILineRenderer;

// Tests the measuring tools from the smallest part up: first the graph's arithmetic and the
// pop-up's figures with no game running, then whole panels inside a played scene. For the latter,
// the fixture opens a session with the console, loads a scene and hands the driver to the test's
// function. Panels are made from templates and worked through their fields, buttons and toggles,
// and the effect is read from the game itself, such as the time scale or the camera. Pictures are
// drawn and kept if PETS_FILM names a folder.
const engine::Color red{1, 0, 0}, yellow{1, 1, 0}, green{0, 1, 0};

// Makes bands from pairs of upper value and size, highest first. The colour follows from how many
// bands are already there: green, then yellow, then red. Three is the limit, as a fourth would
// read past the colours.
Sections Band(std::vector<std::array<int, 2>> valuesAndSizes) {
  Sections sections;
  const engine::Color colors[] = {green, yellow, red};
  for (const auto& [value, size] : valuesAndSizes) sections.push_back({{}, colors[sections.size()], size, value, {}});
  return sections;
}

class Performance : public testing::Test {
 protected:
  const TemporaryFolder data{"performance"};
  void In(const std::string& scene, const std::function<void(Driver&)>& play) {
    Session([&] {
      GiveConsole();
      Driver driver({.draw = std::getenv("PETS_FILM") != nullptr, .scene = scene, .seed = 5, .data = data});
      driver.Frames(3);
      play(driver);
    });
  }
  static void Film(Driver& play, const std::string& name) {
    if (const char* film = std::getenv("PETS_FILM")) play.Picture(std::string(film) + "/" + name + ".png");
  }
  // A panel as the console's switches show it.
  static engine::Object& Show(Driver& play, const std::string& panel) {
    engine::Object& made = *engine::Templates::Make("performance/" + panel);
    made.SetActive(true);
    play.Frames(3);
    return made;
  }
  // Corners 0 and 2 lie opposite each other, so half their sum is the centre: (0, 0) and (200,
  // 100) give (100, 50).
  static engine::Vec2 Middle(const engine::Object& element) {
    const auto corners = element.Rectangle()->WorldCorners();
    return engine::Vec2(corners[0] + corners[2]) * 0.5f;
  }
};

}  // namespace

// Sizes are shares of the height, not points: 100 and 50 on a height of 300 become 200 and 100. So
// 15, half of the lower band, lands at 50, and 45, halfway from 30 to 60, at 100 + 100 = 200. What
// lies outside the bands stops at the floor or the top.
TEST(PerformanceGraph, GivesEachBandItsOwnScale) {
  const Sections two = Band({{60, 100}, {30, 50}}), one = Band({{50, 80}});
  // A value that is no number must end up on the floor and an infinite one at the top, so that
  // neither reaches the drawn points.
  const float nothing = std::nanf(""), endless = std::numeric_limits<float>::infinity();
  const struct {
    const Sections& sections;
    float value, height;  // of 300
  } cases[] = {{two, 45, 200}, {two, 30, 100}, {two, 15, 50},       {two, 60, 300},      {two, 1000, 300},   {two, 0, 0},
               {two, -5, 0},   {one, 25, 150}, {two, nothing, 0.f}, {two, endless, 300}, {one, endless, 300}};
  for (const auto& [sections, value, height] : cases) {
    UILineRenderer line;
    line.Init(60, {100, 300}, 0);
    line.SetSections(sections);
    EXPECT_FLOAT_EQ(line.RecalculateValue(value), height) << value;
  }
}

// Three equal bands share the height of 150, so each gets 50. That puts 10 at 25, 30 at 75 and 60
// at 150, the numbers expected below.
TEST(PerformanceGraph, RemembersTheLastMinuteAndNoLonger) {
  UILineRenderer line;
  line.startValue = 1;
  line.Init(60, {100, 150}, 100);  // a point every 0.2 seconds
  line.SetSections(Band({{60, 50}, {40, 50}, {20, 50}}));
  EXPECT_EQ(line.MinValueColor(), green);
  // Only 0.1 seconds after the start at 100; the value at 100.21 is the first past the 0.2 that a
  // point takes.
  line.AddValue(10, 100.1);
  EXPECT_EQ(line.MinValue(), 150) << "too soon for the next point";
  line.AddValue(10, 100.21);
  EXPECT_EQ(line.Heights().back(), 25);
  EXPECT_EQ(line.MinValueColor(), red);
  EXPECT_EQ(line.MaxValueColor(), green);
  // From the point at 100.2 to 110.3 there are 50 whole steps of 0.2 seconds, and each is filled
  // with the new value.
  line.AddValue(30, 110.3);
  EXPECT_EQ(std::ranges::count(line.Heights(), 75), 50) << "the points of the pause";
  EXPECT_EQ(line.MinValue(), 25);
  // A minute back from 161 is 101, so the 10 of 100.21 has left the graph while the points at 75
  // remain. The 55 itself stands higher, at 137.5.
  line.AddValue(55, 161);
  EXPECT_EQ(line.MinValue(), 75) << "what was worse is over";
  EXPECT_EQ(line.MinValueColor(), yellow);
  // A pause longer than the whole graph: nothing older may remain, and the next value must still
  // find its place.
  line.AddValue(60, 500);
  line.AddValue(60, 501);
  EXPECT_EQ(line.MinValue(), 150) << "the lowest begins at the full height, whatever the bands measure";
}

TEST(PerformancePopUpText, WritesFiguresInPlace) {
  PerformancePopUp popUp;
  // Rates are cut, not rounded, so 59.5 shows as 59. A frame time of 0 gives 00 instead of a
  // division, and 1e-42, whose inverse is too large for a float, stops at 999.
  const struct {
    float frameTime;
    const char* text;
  } rates[] = {{1 / 60.f, "FPS:  60"},   {1 / 59.5f, "FPS:  59"}, {1 / 7.5f, "FPS:  07"},
               {1 / 123.5f, "FPS: 123"}, {0, "FPS:  00"},         {1e-42f, "FPS: 999"}};
  for (const auto& [frameTime, text] : rates) {
    // One pop-up writes all the rates in turn, so a short figure must leave no digit of a longer
    // one behind, as with 00 after 123.
    popUp.ShowFPS(frameTime);
    EXPECT_EQ(popUp.FrameData(), text);
  }
  // The share is cut as well: 812 of 3750 is 21.65 percent and shows as 21.6. Negative amounts
  // count as 0, and a total of 0 must not be divided by.
  const struct {
    int used, total;
    const char* text;
  } memories[] = {{812, 3750, "Memory:   812 MB /  3750 MB (21.6 %)"},
                  {1005, 20060, "Memory:  1005 MB / 20060 MB ( 5.0 %)"},
                  {-1, -1, "Memory:     0 MB /     0 MB ( 0.0 %)"}};
  for (const auto& [used, total, text] : memories) {
    popUp.ShowMemory(used, total);
    EXPECT_EQ(popUp.MemoryData(), text);
  }
}

TEST_F(Performance, ThePopUpIsOpenedDraggedExpandedAndClosed) {
  In("Quillon_Intro", [](Driver& play) {
    DebugConsole::instance->Show();
    play.Frames(2);
    EXPECT_FALSE(play.Find("Performance")) << "nobody asked for it";
    Enter(play, "performance");
    // The pop-up was opened in the first scene and has to outlive the change to this one.
    engine::Scenes::Load("DogRoom");
    play.Wait(2);
    engine::Object& panel = *play.Find("Performance/Panel");
    EXPECT_EQ(panel.Find("Frames/Text")->Get<engine::Text>()->text.substr(0, 5), "FPS: ");
    Film(play, "pop-up");
    const auto before = panel.Rectangle()->WorldCorners();

    const engine::Vec2 grip = Middle(*panel.Find("Memory")), way(120, 150);
    play.DragTo(grip, grip + way);
    const auto after = panel.Rectangle()->WorldCorners();
    EXPECT_NEAR(after[0].x - before[0].x, way.x, 20);
    EXPECT_NEAR(after[0].y - before[0].y, way.y, 20);
    // The finger ends in the corner while holding the panel by the middle of its memory part,
    // which would carry the left edge off the screen if nothing held it back.
    play.DragTo(Middle(*panel.Find("Memory")), {1, 1});
    EXPECT_GE(panel.Rectangle()->WorldCorners()[0].x, -1) << "it stays on the screen";

    play.TapAt(Middle(*panel.Find("Frames/Expand")));
    play.Wait(5);
    Film(play, "pop-up-expanded");
    EXPECT_TRUE(panel.Find("Frames/Graph")->IsActiveInHierarchy() && panel.Find("Memory/Graph")->IsActiveInHierarchy());
    EXPECT_GE(panel.Rectangle()->WorldCorners()[0].y, -1) << "also when it grows";
    play.TapAt(Middle(*panel.Find("Frames/Expand")));
    play.Frames(2);
    EXPECT_FALSE(panel.Find("Frames/Graph")->IsActive());
    // Corners 1 and 0 are the two ends of one side, so their difference is the height, which must
    // return to what it was before expanding.
    EXPECT_NEAR(panel.Rectangle()->WorldCorners()[1].y - panel.Rectangle()->WorldCorners()[0].y, before[1].y - before[0].y, 0.1f);

    EXPECT_TRUE(PressButton(play, OpenTab(play, "General"), "Disable Pop Up")) << "one tap hides what a command has shown";
    EXPECT_FALSE(panel.IsActiveInHierarchy());
  });
}

TEST_F(Performance, PanelsMeasureAndSlowDownARoom) {
  In("DogRoom", [](Driver& play) {
    using Tracking = FpsTrackingTestCanvasController;
    // Set before the panel is made, because the panel takes up the stored scale when it appears.
    engine::Preferences::Set(Tracking::TIME_SCALE_KEY, 0.5f);
    engine::Object& rates = Show(play, "fps-tracking");
    EXPECT_EQ(engine::Time::Scale(), 0.5f) << "as it was left";
    // Types into the field with that number, counted through the panel's children, confirms with
    // Enter and returns what the field then holds, which may differ from what was typed.
    const auto type = [&](engine::Object& panel, int field, const std::string& text) {
      auto* input = panel.GetAllInChildren<engine::InputField>().at(field);
      input->Set("");
      input->Focus();
      play.Type(text);
      play.PressKey(static_cast<int>(engine::Key::Enter));
      play.Frames(2);
      return input->value;
    };
    engine::Log::SetQuiet(true);
    // The scale is kept between 0.05 and 1, and text that is no number leaves the last value. The
    // final entry brings back full speed for the rest of the test.
    EXPECT_EQ(type(rates, 0, "3"), "1.00");
    EXPECT_EQ(type(rates, 0, "0.01"), "0.05");
    EXPECT_EQ(type(rates, 0, "fast"), "0.05");
    EXPECT_EQ(type(rates, 0, "1"), "1.00");
    EXPECT_EQ(engine::Time::Scale(), 1);
    const FpsCounter& counter = *rates.GetInChildren<FpsCounter>();
    rates.Find("Panel/Page")->GetAllInChildren<engine::Toggle>().at(0)->Set(true);
    rates.GetInChildren<TestPanel>()->page->object().GetAllInChildren<engine::Button>().at(1)->Click();
    EXPECT_TRUE(counter.isForced);
    EXPECT_EQ(counter.forcedFrameRate, 45);
    FindControl<engine::Toggle>(rates, "Device")->Set(true);
    play.Wait(1);
    EXPECT_NE(counter.text->text.find("MB"), std::string::npos);
    Film(play, "rates");
    rates.DestroyNow();

    engine::Object& skeletons = Show(play, "skeleton-anims");
    int index = 0, moving = -1;
    std::string plays;
    // The panel is told its skeleton by number, so all running ones are counted, and the first
    // with something on track 0 is kept together with the name of its animation.
    engine::EachRunning<engine::WorldSkeleton>([&](engine::WorldSkeleton& one) {
      if (moving < 0 && one.State().Current(0)) moving = index, plays = one.State().Current(0)->name;
      ++index;
    });
    skeletons.Get<SkeletonAnimsDisplayCanvasController>()->SelectSkeletonObject(moving);
    play.Frames(2);
    ASSERT_FALSE(skeletons.GetAllInChildren<SkeletonAnimsTrackDisplay>().empty());
    EXPECT_EQ(skeletons.GetInChildren<SkeletonAnimsTrackDisplay>()->animationNameText->text, plays);
    EXPECT_TRUE(PressButton(play, skeletons, "Longer names (2)") && PressButton(play, skeletons, "Shorter names"));
    EXPECT_FALSE(PressButton(play, skeletons, "Longer names (1)"));
    Film(play, "skeletons");
    // Switching the panel off drops the selection, so no track may be listed when it comes back.
    skeletons.SetActive(false);
    skeletons.SetActive(true);
    play.Frames(2);
    EXPECT_TRUE(skeletons.GetAllInChildren<SkeletonAnimsTrackDisplay>().empty());
    skeletons.DestroyNow();

    engine::Object& view = Show(play, "camera-settings");
    CameraMovementController& camera = *CameraMovementController::instance;
    const float force = camera.inertiaForce, threshold = camera.inertiaBeginThresh;
    // One good entry and one that is no number: Set must then refuse both, not take the threshold
    // alone.
    type(view, 0, "0.5");
    type(view, 1, "strong");
    PressButton(play, view, "Set");
    Film(play, "camera");
    EXPECT_EQ(camera.inertiaBeginThresh, threshold) << "all or none";
    // Only the second field is typed again; the 0.5 still stands in the first, so now both are
    // taken.
    type(view, 1, "12");
    PressButton(play, view, "Set");
    EXPECT_EQ(camera.inertiaForce, 12);
    EXPECT_EQ(camera.inertiaBeginThresh, 0.5f);
    PressButton(play, view, "Reset");
    EXPECT_EQ(camera.inertiaForce, force);
  });
}

TEST_F(Performance, TheMonitorKeepsOneOverlayThatATouchHides) {
  In("Playground", [](Driver& play) {
    // Two monitors on purpose: the second must not add bars of its own.
    for (int i = 0; i < 2; ++i) engine::Object::Create("Monitor").Add<PerformanceMonitor>();
    play.Frames(3);
    const auto bars = [] { return engine::Scenes::GetAll<FrameTimeBars>().size(); };
    EXPECT_EQ(bars(), 1u);
    play.TapAt(engine::Screen::Size() * engine::Vec2(0.05f, 0.97f));
    EXPECT_EQ(bars(), 0u);
    // A touch in the middle must not bring the bars back; the spot that hid them does.
    play.TapAt(engine::Screen::Size() * engine::Vec2(0.5f, 0.5f));
    EXPECT_EQ(bars(), 0u);
    play.TapAt(engine::Screen::Size() * engine::Vec2(0.05f, 0.97f));
    EXPECT_EQ(bars(), 1u);
  });
}

TEST_F(Performance, TheMapIsFilledWithPetsAndEmptied) {
  In("MainMap", [](Driver& play) {
    // Each breed needs both its record and the mark of having hatched to appear on the map. These
    // two pets and the 20 added later make the 22 below.
    for (const char* breed : {"retriever", "orangeCat"}) {
      DataManager::SaveData(PetTypes::RecordKey(breed), PetData());
      SavedStats::SetStat(std::string(breed) + "_" + Stats::PREVIOUSLY_HATCHED, 1);
    }
    // Loaded again, since the map was already open before the two pets were saved.
    ScenesManagement::instance->LoadScene(Scenes::MainMap, false);
    play.Wait(1);
    CheatsController::instance->EnableCheats();
    play.Frames(2);
    play.Tap("Cheats/Frame/Button");
    engine::Object& panel = *play.Find("Cheats/Frame/Panel");
    EXPECT_TRUE(PressButton(play, panel, "Pets"));
    TestPetsPerformance& test = *TestPetsPerformance::instance;
    std::vector<Ref<MapPetBehaviour>>& pets = MapManager::instance->pets;
    const std::size_t before = pets.size();
    for (int i = 0; i < 20; ++i) EXPECT_TRUE(PressButton(play, panel, "Add pet"));
    play.Wait(0.5f);
    EXPECT_EQ(pets.size(), before + 20);
    EXPECT_EQ(MapManager::instance->GetActivePetsList().size(), 22u) << "they live like the others";
    // The newest pet stands last; the test follows this one until the others are gone.
    MapPetBehaviour& added = *pets.back();
    EXPECT_TRUE(PressButton(play, panel, "Walk"));
    const engine::Vec3 from = added.Position();
    play.Wait(1);
    EXPECT_GT(glm::distance(from, added.Position()), 0.3f);
    test.animations = {"adult00run", "adult00flies"};  // no pet can do the other one
    EXPECT_TRUE(PressButton(play, panel, "Animate"));
    EXPECT_EQ(added.petAnimationsController->GetCurrentAnimationName(0), "adult00run");
    Film(play, "pets");
    EXPECT_NE(TextOf(panel).find("Pets: 22\n"), std::string::npos) << "those that are seen";
    const auto isSeen = [](const auto& pet) { return pet && pet->object().IsActiveInHierarchy(); };
    while (std::ranges::count_if(pets, isSeen) > 1) test.RemoveAgent();
    play.Frames(2);
    // Pets that were taken away may still have an entry in the list, so the search goes by what is
    // seen.
    EXPECT_EQ(std::ranges::find_if(pets, isSeen)->get(), &added) << "the oldest went first";
    // The first call takes the last pet and the second finds none. Adding one to an empty map must
    // then do nothing.
    test.RemoveAgent();
    test.RemoveAgent();
    test.AddAgent();
    play.Wait(0.5f);
    EXPECT_TRUE(MapManager::instance->GetActivePetsList().empty());
  });
}
