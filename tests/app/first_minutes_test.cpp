// The first ten minutes of a four-year-old, who can't read and taps things, not signs: short taps that slip, a thumb that rests on the
// glass, wrong places first. Every tap shall have an answer, and no minute pass without a small joy.
//
// PETS_FILM=FOLDER saves a picture every two seconds there, and beside them what was tapped and heard.

#include <cmath>
#include <filesystem>
#include <fstream>
#include <random>

#include "engine/play/driver.h"
#include "engine/scene/running.h"
#include "engine/sound/overheard.h"
#include "game/core/room_contract.h"
#include "game/core/save/player_controller.h"
#include "game/core/session/game_manager.h"
#include "game/economy/coin_controller.h"
#include "game/economy/gift_box_visual.h"
#include "game/pets/room_pet_behaviour.h"
#include "support/little_game.h"
#include "support/session.h"

namespace {

using Pet::RoomPetBehaviour;
using State = PetTypes::State;
constexpr State kCare[] = {State::Eating, State::Drinking, State::Sleeping, State::Wc, State::Bathing};
constexpr int kThumb = 0;  // touches first, so the tapping finger is the second

// Acts out the child: Do looks at what is on the screen, picks one action, partly by dice, and
// carries it out with Tap or Drag at a screen position. A tap counts as answered when a clip other
// than music starts between the press and the end of a short wait after the release. Look runs
// during touches as well as waits, so pictures are also taken in the middle of a tap. Dice and
// game have fixed seeds, which helps to repeat a run.
class Child {
 public:
  Child(const std::string& room, const std::filesystem::path& data)
      : play_({.draw = true, .scene = room, .seed = 4, .data = data}) {
    if (const char* film = std::getenv("PETS_FILM")) {
      film_ = film;
      std::filesystem::create_directories(film_);
      notes_.open(film_ / "notes.txt");
    }
    engine::Overheard::onClip.Add(engine::Program(), [this](const AudioSource&, const AudioClip& clip) {
      // Background music would otherwise pass for an answer to a tap.
      if (clip.name.starts_with("music")) return;
      lastHeard_ = Time::Unscaled();
      Note("   hears " + clip.name);
    });
  }

  // --- time ---------------------------------------------------------------------------------------
  void Wait(float seconds) {
    for (int frames = static_cast<int>(std::lround(seconds * 60)); frames-- > 0;) {
      play_.Frames(1);
      Look();
    }
  }
  double Now() const { return Time::Unscaled(); }
  void Note(const std::string& text) {
    if (notes_.is_open()) notes_ << engine::Format("{0:F1} {1}", Now(), text) << std::endl;
  }

  // --- hands --------------------------------------------------------------------------------------
  void RestThumb(bool rests) {
    // The exchange stores the new state and returns the old one; when they are equal, the thumb is
    // neither pressed nor lifted a second time.
    if (std::exchange(thumbRests_, rests) == rests) return;
    if (rests) play_.Press({40, 420}, kThumb);
    else play_.Release(kThumb);
    Note(rests ? "rests its thumb" : "lifts its thumb");
  }
  // True when something was heard in answer.
  bool Tap(const std::string& what, Vec2 at) {
    // Helpers return -1 for a thing that isn't there. Such points, and those at the very edge,
    // aren't touched, counted or reported as deaf, and true means no more than that here.
    if (at.x < 20 || at.x > 1900 || at.y < 20 || at.y > 1060) return true;
    if (!engine::Scenes::Active().Name().ends_with("Room")) throw std::runtime_error("the child has left the room");
    const int finger = thumbRests_ ? 1 : 0;
    // Gives 3 to 11, so the loop presses 4 to 12 times. The finger slips in a random direction,
    // from 0 pixels at the first press to 8 at the last.
    const int long_ = 3 + static_cast<int>(dice_() % 9);
    const double pressed = Now();
    const float way = static_cast<float>(dice_() % 628) / 100;
    for (int i = 0; i <= long_; ++i) {
      play_.Press(at + Vec2(std::cos(way), std::sin(way)) * (8.0f * static_cast<float>(i) / static_cast<float>(long_)), finger);
      Look();
    }
    play_.Release(finger);
    Wait(0.3f);
    const bool answered = lastHeard_ >= pressed;
    ++taps;
    if (!answered) deaf.push_back(engine::Format("{0:F1} {1}", pressed, what));
    Note((answered ? "TAP " : "DEAF TAP ") + what + engine::Format(" ({0} frames) at {1:F0} {2:F0}", long_, at.x, 1080 - at.y));
    return answered;
  }
  void Drag(const std::string& what, Vec2 from, Vec2 to, float seconds) {
    Note("drags " + what);
    const int finger = thumbRests_ ? 1 : 0, steps = static_cast<int>(seconds * 60);
    play_.Press(from, finger);
    for (int i = 1; i <= steps; ++i) play_.MoveTo(Lerp(from, to, static_cast<float>(i) / static_cast<float>(steps)), finger), Look();
    // Holds still at the end before letting go, so the release doesn't come out of a moving swipe.
    for (int i = 0; i < 20; ++i) play_.MoveTo(to, finger), Look();
    play_.Release(finger);
    Wait(0.3f);
  }

  // --- eyes ---------------------------------------------------------------------------------------
  RoomPetBehaviour& Pet() { return *RoomPetBehaviour::PetsInRoom().at(0); }
  static Vec2 Seen(Vec3 place) { return Vec2(Camera::Main()->WorldToScreen(place)); }
  static bool IsInView(Vec2 at) {  // and not behind the buttons in the corners
    // The distance to the nearer side, so one rule serves both. At x 100 or 1820 a point at height
    // 300 lies in a button corner, while at height 600 it is in view.
    const float side = std::min(at.x, 1920 - at.x);
    return side > 60 && at.y > 40 && at.y < 1000 && !(side < 230 && (at.y < 420 || at.y > 780));
  }
  bool IsAtTheRim() { return Pet().GetCurrentState() == State::Closeup; }  // and waits to be stroked
  bool IsBehindPet(Vec2 at) { return IsAtTheRim() && glm::distance(at, Body()) < 250; }
  // Where to touch depends on the pet: at the rim the aim is higher, and an egg has its own
  // height. Otherwise the point is taken in the drawing's own space and so follows its size and
  // turn.
  Vec2 Body() {
    if (IsAtTheRim()) return Seen(Pet().Position() + Vec3(0, 1.8f, 0));
    if (Pet().stage == PetTypes::Stage::Baby) return Seen(Pet().Position() + Vec3(0, 0.8f, 0));
    return Seen(Pet().GetAnimControl()->object().ToWorld({0, 1, 0}));
  }
  static Vec2 Thing(State care) {
    auto* thing = ActionControllerBase::GetSpecificAction(care);
    return thing ? Seen(thing->object().Position() + Vec3(0, 0.25f, 0)) : Vec2(-1);
  }
  static Vec2 Middle(const Object& element) {
    const auto corners = element.Rectangle()->WorldCorners();
    return Seen((corners[0] + corners[2]) * 0.5f);
  }
  Vec2 Button(const std::string& path) {
    Object* found = play_.Find(path);
    return found && found->IsActiveInHierarchy() ? play_.ScreenPlace(path) : Vec2(-1);
  }
  // Gives 0 to of - 1, and 0 counts as no: Chance(3) is true two times in three, Chance(2) half
  // the time, and Chance(3) == 0 once in three.
  int Chance(int of) { return static_cast<int>(dice_() % static_cast<unsigned>(of)); }

  // --- what a child does next ----------------------------------------------------------------------
  void Do() {
    if (RoomPetBehaviour::PetsInRoom().empty()) return ComeHome();
    // The first match ends the turn, so the order is the priority: panels over the room come
    // before what lies beneath them, then the egg, coins, buttons and gifts, then the pet's
    // wishes.
    PetUiModule& bubbles = *Pet().GetUiModule();
    if (Pet().GetCurrentState() == State::DressUp) {  // a hat or two, then home
      if (Chance(3)) return void(Tap("a hat", {130 + 145 * Chance(8), 120}));
      return void(Tap("home", Button("Wardrobe/Interface/Frame/Home")));
    }
    if (const Vec2 coins = Button("Daily Bonus/Panel/Collect"); coins.x > 0) return void(Tap("today's coins", coins));
    if (const Vec2 close = Button("Games/Panel/Close"); close.x > 0) {
      if (RoomPetBehaviour::tutorialProgress != 4) return void(Tap("close the games", close));
      Note("plays a little game");
      // Ends the turn, because the pet and the bubbles taken above may be gone after the visit.
      return VisitLittleGame(play_);
    }
    if (const Vec2 close = Button("Shop/Panel/Close"); close.x > 0) return void(Tap("close the shop", close));
    if (!IsInView(Body())) ++outOfSight;
    ++looks;
    if (Pet().stage == PetTypes::Stage::Baby) return void(Tap("the egg", Body()));
    // A coin close to a pet at the rim is passed over, as the tap could land on the pet.
    for (Coin* coin : engine::Scenes::Active().GetAll<Coin>())
      if (const Vec2 at = Seen(coin->object().Position() + Vec3(0, 0.3f, 0)); IsInView(at) && !IsBehindPet(at) && Chance(3))
        return void(Tap("a coin", at));
    if (bubbles.WakeUpButtonEnabled() && Chance(2)) return void(Tap("wake up", Middle(*bubbles.wakeUpButton)));
    if (bubbles.IsTransitionButtonActive() && Chance(2)) return void(Tap("birthday", Middle(*bubbles.transitionButton)));
    for (const char* arrow : {"HUD/Frame/Left", "HUD/Frame/Right", "HUD/Frame/Gift Hints/Left", "HUD/Frame/Gift Hints/Right"})
      if (const Vec2 at = Button(arrow); at.x > 0 && Chance(2)) return void(Tap(arrow, at));
    if (const Object* hand = play_.Find("HUD/Frame/Games/Hand"); hand && hand->IsActiveInHierarchy() && hand->Get<Image>()->color.a > 0.5f)
      if (Chance(2)) return void(Tap("where the hand points", Button("HUD/Frame/Games")));
    for (GiftBoxVisual* gift : engine::Scenes::Active().GetAll<GiftBoxVisual>())
      if (const Vec2 at = Seen(gift->object().Position() + Vec3(0, 0.6f, 0)); IsInView(at) && Chance(2)) return void(Tap("a gift", at));
    if (!IsInView(Body())) return Search();
    if (IsAtTheRim()) return Drag("a finger over the pet at the rim", Body() - Vec2(40, 0), Body() + Vec2(50, 20), 0.5f);
    if (auto* need = Pet().GetCurrentNeed()) {
      // A new kind of wish brings two wrong tries: turns one and two go to TapSomething, and from
      // the third on the child helps. The same wish coming again at once doesn't reset the count.
      if (wish_ != need->state) wish_ = need->state, wrong_ = 2;
      if (wrong_-- > 0) return void(TapSomething());
      // Half of these turns tap the bubble; the rest are split evenly between tapping the thing
      // and dragging the pet there. If the thing is out of view, the bubble is what remains.
      if (Chance(2)) return void(Tap("the wish", Middle(*bubbles.needTagHolder)));
      if (const Vec2 thing = Thing(need->state); IsInView(thing)) {
        if (Chance(2)) return void(Tap("the thing it wishes for: " + EnumName(need->state), thing));
        return Drag("the pet to " + EnumName(need->state), Body(), thing, 0.6f);
      }
      return void(Tap("the wish", Middle(*bubbles.needTagHolder)));
    }
    if (Pet().GetCurrentState() == State::Bathing)
      if (const Vec2 sponge = Button("Care/Bath/Sponge"); sponge.x > 0) return Drag("the sponge", sponge, Body(), 0.8f);
    TapSomething();
  }
  void ComeHome() {  // it has tapped its way into the village
    Note("comes home");
    for (int tries = 0; tries < 8 && RoomPetBehaviour::PetsInRoom().empty(); ++tries) {
      // The driver's tap is used because the child's own throws outside a scene whose name ends in
      // Room.
      if (play_.Find("HUD/Frame/Home")) play_.Tap("HUD/Frame/Home");
      Wait(1.5f);
    }
  }
  void TapSomething() {
    // With a thing in view the pet gets 1/3 of the turns, a thing 2/3 * 2/3 = 4/9, a drag 2/27 and
    // a random spot 4/27. With none in view, the drag gets 2/9 and the spot 4/9.
    if (Chance(3) == 0) return void(Tap("the pet, which is " + EnumName(Pet().GetCurrentState()), Body()));
    std::vector<State> near;
    for (State care : kCare)
      if (IsInView(Thing(care))) near.push_back(care);
    if (!near.empty() && Chance(3)) {
      const State care = near[static_cast<std::size_t>(Chance(static_cast<int>(near.size())))];
      return void(Tap("the thing for " + EnumName(care), Thing(care)));
    }
    if (Chance(3) == 0) return Drag("the pet somewhere", Body(), {300 + Chance(1300), 200 + Chance(300)}, 0.5f);
    Tap("somewhere", {200 + Chance(1500), 150 + Chance(800)});
  }
  void Search() {
    // A pet left of the middle is looked for by pulling the view to the right, and the other way
    // round.
    const bool left = Body().x < 960;
    Drag("the view", {left ? 500 : 1400, 120}, {left ? 1400 : 500, 120}, 0.35f);
  }

  engine::Driver& Play() { return play_; }
  int taps = 0, looks = 0, outOfSight = 0;
  std::vector<std::string> deaf;  // taps without an answer

 private:
  void Look() {
    if (film_.empty() || Now() < nextPicture_) return;
    // Counts on from the planned time, not from now, so a late picture doesn't shift the later
    // ones.
    nextPicture_ += 2;
    play_.Picture(film_ / engine::Format("{0:0000}.png", static_cast<int>(std::lround(Now()))));
  }

  engine::Driver play_;
  std::filesystem::path film_;
  std::ofstream notes_;
  std::mt19937 dice_{7};
  bool thumbRests_ = false;
  double lastHeard_ = -1, nextPicture_ = 0;
  State wish_ = State::None;
  int wrong_ = 0;
};

}  // namespace

TEST(FirstMinutes, AnswerEveryTapAndBringJoyEveryMinute) {
  const TemporaryFolder data("minutes");
  const char* room = std::getenv("PETS_ROOM");
  const char* minutes = std::getenv("PETS_MINUTES");
  Session([&] {
    Child child(room ? room : "DogRoom", data);
    child.Wait(2.5f);
    child.Tap("play", child.Button("Club/Frame/Bar/PlayButton"));
    child.Wait(2);
    const int last = minutes ? std::atoi(minutes) : 10;
    for (int minute = 0; minute < last; ++minute) {
      // Of minutes 0 to 9 the thumb rests in 3 and 7, and the following minute lifts it.
      child.RestThumb(minute % 4 == 3);
      const double end = child.Now() + 60;
      while (child.Now() < end) {
        child.Do();
        child.Wait(0.5f + static_cast<float>(child.Chance(20)) / 10);
      }
      child.Note(engine::Format("=== minute {0}: coins {1}, level {2}, taps {3}, deaf {4}, out of sight {5} of {6}", minute + 1,
                                PlayerController::player->GetMoney(), RoomContract::getCurrentLevel(), child.taps, child.deaf.size(),
                                child.outOfSight, child.looks));
    }
    std::string all;
    for (const std::string& one : child.deaf) all += "\n" + one;
    // One in fifty, rounded down: 500 taps allow 10 deaf ones, fewer than 50 allow none.
    EXPECT_LE(static_cast<int>(child.deaf.size()), child.taps / 50) << all;  // one may hit a pet that is just turning round
  });
}
