// From the room into the garden, through its lesson, into the wardrobe and home again, as a child goes that follows the hands and
// otherwise taps anywhere. CHILDREN says how many go each of the ten ways; without it one child goes two of them.

#include <random>
#include <span>

#include "engine/play/driver.h"
#include "game/core/panels/buttons_controller.h"
#include "game/core/room_contract.h"
#include "game/core/save/data_manager.h"
#include "game/core/save/player_controller.h"
#include "game/core/save/saved_stats.h"
#include "game/core/session/game_manager.h"
#include "game/core/session/scenes_management.h"
#include "game/core/stats.h"
#include "game/core/view/camera_movement_controller.h"
#include "game/pets/pet_data.h"
#include "game/pets/pet_types.h"
#include "game/sanctuary/garden/sanctuary_manager.h"
#include "support/hands.h"
#include "support/session.h"

namespace {

using Sanctuary::SanctuaryManager;

// Enter asks for these by comparison. Ways has no branch of its own there: it follows the common
// course and ends in the plain Load of the garden.
enum class In { Introduction, Ways, Gate, GateFromCats, NextDay };
enum class Out { Stays, ComesAndGoes };  // during the lesson

struct Way {
  const char* name;
  In in;
  Out out;
};

// Go is the whole journey. Prepare leaves the child one level short of the garden, Enter brings it
// in, and TapSomething is repeated until the lesson is over or its time is up; then the way home
// is tried. Load, Arrives and Resume wait out fades and pauses between these steps.
class Child {
 public:
  // One seed drives both the game and the child's dice, so a journey can be repeated by its
  // number.
  Child(const std::filesystem::path& data, unsigned seed, bool tablet)
      : play_({.draw = std::getenv("PETS_FILM") != nullptr, .scene = "DogRoom", .seed = seed, .data = data, .width = tablet ? 1440 : 1920}),
        dice_(seed) {}

  void Go(const Way& way) {
    Prepare();
    Enter(way.in);
    ASSERT_TRUE(Arrives("Sanctuary")) << "never came into the garden";
    const double begin = engine::Time::Now();
    int taps = 0;
    while (!SanctuaryManager::IsTutorialFinished() && engine::Time::Now() - begin < LONGEST_LESSON) {
      // Taps are counted only for a restless child. The 40th leads to the village, the 80th to the
      // dogs, the 120th to the village again; the next line then brings the child back within the
      // same round.
      if (way.out == Out::ComesAndGoes && ++taps % 40 == 0) Load(taps % 80 ? "MainMap" : "DogRoom");
      if (engine::Scenes::Active().Name() != "Sanctuary") Load("Sanctuary");
      TapSomething();
      // Pictures are for children that take long: they begin after 120 seconds and stop at twelve,
      // because the counter rises only once the other two conditions hold.
      if (const char* film = std::getenv("PETS_FILM"); film && engine::Time::Now() - begin > 120 && pictures_++ < 12)
        play_.Picture(std::string(film) + "/" + std::to_string(pictures_) + ".png");
    }
    EXPECT_TRUE(SanctuaryManager::IsTutorialFinished())
        << "the lesson stands at step " << SavedStats::GetStat(Stats::SANCTUARY_TUTORIAL_PROGRESS);
    std::printf("%s: %.0f s\n", way.name, engine::Time::Now() - begin);
    // A random tap may have left the garden just as the lesson ended. Then there is no way home to
    // try from here.
    if (engine::Scenes::Active().Name() != "Sanctuary") return;
    play_.Wait(8);
    Resume();
    EXPECT_TRUE(CameraMovementController::CanMove());
    // Read before the tap on Back, since the change of scene would give another answer.
    const std::string from = ScenesManagement::instance->GetPreviousSceneName();
    CloseWhatIsOpen();
    play_.Tap("HUD/Frame/Back");
    EXPECT_TRUE(Arrives(from)) << "home is somewhere else";
  }

 private:
  static constexpr double LONGEST_LESSON = 400;

  void Prepare() {
    Resume();
    SavedStats::SetStat(Stats::TUTORIAL_PROGRESS, 5);
    for (const char* shown : {Stats::DRESSUP_PANEL_SHOWN, Stats::DECOR_PANEL_SHOWN}) SavedStats::SetStat(shown, 1);
    // The retriever's values are written while the village is loaded, so the dogs' room is built
    // from them when it is entered again.
    Load("MainMap");
    for (const char* stat : {Stats::PREVIOUSLY_HATCHED, Stats::HATCH_CONFIRMED, Stats::ADULT_TRANSITION_CONFIRMED})
      SavedStats::SetStat(std::string("retriever_") + stat, 1);
    DataManager::SaveData(PetTypes::RecordKey("retriever"), PetData());
    Load("DogRoom");
    // One level below the garden's: Enter first checks that its button is still off and only then
    // sets level 5.
    RoomContract::setLevel(4);
    play_.Wait(1);
  }
  void Enter(In in) {
    EXPECT_FALSE(play_.Find("HUD/Frame/Ways/Garden")->IsActive());
    RoomContract::setLevel(5);
    if (in == In::Gate || in == In::GateFromCats) {  // the village has no introduction
      Load("MainMap");
      EXPECT_FALSE(play_.Find("HUD/Frame/Ways/Garden") && play_.Find("HUD/Frame/Ways/Garden")->IsActiveInHierarchy());
      Load("DogRoom");
    }
    ButtonsController::instance->TryToEnableButtons();
    const auto isIntroduced = [] { return SavedStats::GetStat(Stats::SANCTUARY_PANEL_SHOWN) == 1; };
    // Makes at least 21 taps even when the introduction has been seen earlier, and 60 at most,
    // unless a tap leads out of the room.
    for (int i = 0; i < 60 && !(isIntroduced() && i > 20) && Here() == "DogRoom"; ++i) TapSomething();
    EXPECT_TRUE(isIntroduced());
    for (int i = 0; i < 60 && in == In::Introduction && Here() == "DogRoom"; ++i) TapSomething();
    if (in == In::NextDay) Load("CatRoom");
    if (in == In::GateFromCats) Load("CatRoom");
    if (in == In::Gate || in == In::GateFromCats) {
      Load("MainMap");
      // The camera has to go to the gate first, for the tap needs a point on the screen. If it
      // doesn't lead into the garden, the Load at the end does.
      CameraMovementController::instance->UpdateHorizontalPosition(44);
      play_.Wait(0.5f);
      play_.TapAt(engine::Vec2(engine::Camera::Main()->WorldToScreen(play_.Find("Surprises/Garden Gate/Look")->ToWorld({0, 3.4f, 0}))));
      if (Arrives("Sanctuary")) return;
    }
    if (Here() != "Sanctuary") Load("Sanctuary");
  }

  // Mostly what a hand shows, or the red cross of what it has opened; otherwise anything.
  void TapSomething() {
    auto hands = PointingHands();
    // Without a hand to follow, an open panel could hold the child up for long, so its Close
    // buttons take the place of hands.
    if (hands.empty() && GameManager::instance->InputShouldBeBlocked())
      for (const engine::Button* button : engine::Scenes::Active().GetAll<engine::Button>())
        if (button->Name() == "Close") hands.push_back(engine::Vec2(button->object().Position()));
    const engine::Vec2 window = engine::Screen::Size();
    // With hands in sight two taps in three follow one of them. Of the rest, one in five is a
    // drag: 1/3 * 1/5 makes one in fifteen. Without hands the first dice isn't thrown at all.
    if (!hands.empty() && dice_() % 3) play_.TapAt(hands[dice_() % hands.size()]);
    else if (dice_() % 5 == 0) play_.DragTo(Anywhere(window), Anywhere(window), 0.2f);
    else play_.TapAt(Anywhere(window));
    play_.Wait(static_cast<float>(dice_() % 10) / 10);
    Resume();
  }
  // The dice give 0 to 0.999 of each side, so the point stays within the window at either width.
  engine::Vec2 Anywhere(engine::Vec2 window) { return engine::Vec2(dice_() % 1000, dice_() % 1000) / 1000.0f * window; }

  static std::string Here() { return engine::Scenes::Active().Name(); }
  bool Arrives(const std::string& scene) {
    // The name alone isn't enough, because a fade may still cover the new scene. The half second
    // after it passes in either case and doesn't change the answer.
    const bool is = play_.WaitUntil([&] { return Here() == scene && !ScenesManagement::instance->IsFading(); }, 8);
    play_.Wait(0.5f);
    return is;
  }
  void Load(const std::string& scene) {
    // A tap may have started a change of scene already. Asking for the name before that fade is
    // over could load a scene twice or miss that the child is leaving.
    play_.WaitUntil([] { return !ScenesManagement::instance->IsFading(); }, 5);
    if (Here() != scene) ScenesManagement::instance->LoadScene(scene);
    Arrives(scene);
    Resume();
  }
  // Out of the club, which also covers a game that goes on.
  void Resume() {
    // The button is looked for anew each time and may be missing, since scenes change between the
    // calls.
    const auto isAway = [this] {
      const engine::Object* button = play_.Find("Club/Frame/Bar/PlayButton");
      return GameManager::instance->IsGamePaused() || (button && button->IsActiveInHierarchy());
    };
    for (int i = 0; i < 5 && isAway(); ++i) {
      play_.Wait(1.6f);
      if (play_.Find("Club/Frame/Bar/PlayButton")) play_.Tap("Club/Frame/Bar/PlayButton");
      play_.Wait(1);
    }
  }
  void CloseWhatIsOpen() {
    // Taps at the middle of the width and 3 percent of the height, beside what is open, until
    // input is free again or ten tries are used up.
    for (int i = 0; i < 10 && GameManager::instance->InputShouldBeBlocked(); ++i) {
      play_.TapAt(engine::Screen::Size() * engine::Vec2(0.5f, 0.03f));
      play_.Wait(1);
    }
  }

  engine::Driver play_;
  std::mt19937 dice_;
  int pictures_ = 0;
};

// The order matters: without CHILDREN only the first two are gone, and between them they cover
// both kinds of Out and two different entrances.
constexpr Way kWays[] = {{"introduced", In::Introduction, Out::Stays},
                         {"through the gate, restless", In::Gate, Out::ComesAndGoes},
                         {"by the button", In::Ways, Out::Stays},
                         {"through the gate", In::Gate, Out::Stays},
                         {"from the cats", In::GateFromCats, Out::Stays},
                         {"another day", In::NextDay, Out::Stays},
                         {"introduced, restless", In::Introduction, Out::ComesAndGoes},
                         {"by the button, restless", In::Ways, Out::ComesAndGoes},
                         {"from the cats, restless", In::GateFromCats, Out::ComesAndGoes},
                         {"another day, restless", In::NextDay, Out::ComesAndGoes}};

TEST(GardenWay, LeadsThroughTheLessonAndHome) {
  const char* asked = std::getenv("CHILDREN");
  // The seed runs on over all ways, so no two children share one; odd ones get the tablet. With
  // CHILDREN at 3, thirty children go with seeds 3 to 32. Text that isn't a number counts as 0 and
  // sends nobody.
  unsigned seed = 3;
  for (const Way& way : std::span(kWays).first(asked ? std::size(kWays) : 2))
    for (int i = 0; i < (asked ? std::atoi(asked) : 1); ++i, ++seed) {
      SCOPED_TRACE(std::string(way.name) + ", " + std::to_string(seed));
      // Each child gets an empty folder, created outside the session so that it outlasts the game
      // that writes to it.
      const TemporaryFolder data("way");
      Session([&] { Child(data, seed, seed % 2).Go(way); });
    }
}

}  // namespace
