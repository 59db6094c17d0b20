// How alive the rooms are, measured: life [ROOM] [--pets 1,4,8] [--age Child|Adult] [--minutes 60] [--seed 3] [--at-once 4]
// [--pictures FOLDER]
//
// A player who looks about, moves things and taps on wishes, but strokes nobody: every two minutes another part of the room is in view,
// every five all things lie somewhere else on the floor, and what asks for a tap gets it after ten seconds. Every case runs in a process
// of its own. --untouched leaves everything to the pets. Things that hang in the air for over a minute are named. A folder for pictures
// gets one every two seconds.

#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <map>
#include <set>
#include <sstream>

#include "engine/engine.h"
#include "engine/input/hit.h"
#include "engine/play/driver.h"
#include "game/core/ground/walk_bounds_manager.h"
#include "game/core/room_contract.h"
#include "game/core/session/game_manager.h"
#include "game/core/session/scenes_management.h"
#include "game/core/view/camera_movement_controller.h"
#include "game/pets/room_pet_behaviour.h"
#include "game/things/action_collider_trigger.h"
#include "game/things/object_drag_controller.h"
#include "support/gifts.h"
#include "support/session.h"

namespace {

using Pet::RoomPetBehaviour;
using State = PetTypes::State;

struct Case {
  std::string room;
  int pets = 1;
  PetTypes::Stage age = PetTypes::Stage::Child;
};

int minutes = 60, seed = 3;
bool isUntouched = false;
std::string pictures;  // a folder for them

constexpr float kPartSeconds = 120, kTidySeconds = 300, kTapAfter = 10, kLookEvery = 2;
constexpr float kInTheAir = 0.5f, kHangsAfter = 60;  // what lies on the floor is lower, even if its place is its middle; seconds
constexpr Vec2 kHides{1, 4};  // so far before another, a pet hides its face

// What a pet is busy with: a thing, a meeting, its power. None while it stands, walks or waits.
State Doing(const RoomPetBehaviour& pet) {
  const State now = pet.GetCurrentState();
  const bool isMagic = now == State::Teleport || (pet.specialPower && now == pet.specialPower->GetSpecialActionState());
  // The conditional binds last: now is returned if one of the tests holds. A pet still on its way
  // isn't yet in the state that comes after walking, so it counts as doing nothing.
  return isMagic || pet.GetStateAfterWalking() == now || now == State::PlayingWithMiniBall ? now : State::None;
}

// Toys, balls and coins that lie neither on the floor nor on the shelf, and upon nothing else.
std::set<Object*> ThingsInTheAir() {
  const engine::Scene& room = engine::Scenes::Active();
  std::set<Object*> things;
  // Bodies go in first, as a thing may be both a body and draggable: the loop below can then take
  // it out again if it is in the shelf.
  for (const engine::Body* body : room.GetAll<engine::Body>()) things.insert(&body->object());
  for (const ObjectDragController* thing : room.GetAll<ObjectDragController>()) {
    if (thing->IsInShelf()) things.erase(&thing->object());
    else things.insert(&thing->object());
  }
  // Low things go, and those with something at most 0.5 below them. A toy at 0.8 over a table of
  // 0.6 isn't in the air; over a floor at 0 it is.
  std::erase_if(things, [](const Object* thing) {
    const Vec3 at = thing->Position();
    engine::RayHit below;
    return at.y < kInTheAir || engine::Physics::Cast({at, {0, -1, 0}}, below, kInTheAir, {}, false);
  });
  return things;
}

struct Longest {
  double seconds = 0;
  std::string who;
  void Consider(double one, const std::string& what) {
    if (one > seconds) seconds = one, who = what;
  }
};

// Plays one case and keeps its tallies. On each frame Watch follows the pets' activity, stillness
// and wishes; every two seconds Look and LookUp take samples of the view and of hanging things.
// Report only reads, so it comes after Play. Build it after Prepare, as the constructor takes the
// starting time and the pets in the room, and keeps raw pointers to them.
class Hour {
 public:
  Hour(engine::Driver& play, const Case& what) : play_(play), case_(what) {
    // Every available action starts at 0, so the report also names those that nobody did.
    for (const auto* action : ActionControllerBase::GetAllAvailableActions(what.age == PetTypes::Stage::Adult))
      uses_[action->actionType] = 0;
    for (RoomPetBehaviour* pet : RoomPetBehaviour::PetsInRoom()) pets_.push_back({pet, pet->Position(), Now()});
  }

  void Play() {
    for (int frame = 0; frame < minutes * 60 * 60; ++frame) {
      // Kept from before the frame, so Answer can tell whether the view moved during it.
      viewAt_ = Camera::Main()->object().Position().x;
      play_.Frames(1);
      // True on frame 0 too, so the first look, move and tidying come at once. The product must be
      // at least 1, as it divides: 2 s give every 120th frame.
      const auto isTime = [&](float seconds) { return frame % static_cast<int>(seconds * 60) == 0; };
      for (Watched& one : pets_) Watch(one);
      if (isTime(kLookEvery)) Look(frame / 60), LookUp();
      if (isUntouched) continue;
      if (isTime(kPartSeconds)) LookElsewhere();
      if (isTime(kTidySeconds)) MoveThings();
    }
  }

  std::string Report() const {
    std::ostringstream text;
    text << engine::Format(
        "{0}, {1} {2}: somebody in {3:F0} % of looks, {4:F1} pets, {5:F0} % of them behind others, nobody for {6:F0} s at most", case_.room,
        pets_.size(), EnumName(case_.age), 100.0 * seen_ / std::max(1, looks_), 1.0 * petsSeen_ / std::max(1, looks_),
        100.0 * hidden_ / std::max(1, petsSeen_), longestGone_);
    text << "; wishes " << wishesMet_ << " met";
    if (wishesMet_)
      text << engine::Format(" after {0:F0} s, {1:F0} s at most ({2})", wishSeconds_ / wishesMet_, longestWish_.seconds, longestWish_.who);
    text << engine::Format(", {0} never; still for {1:F0} s at most ({2}), over 30 s {3} times\n   ", wishesLost_, longestStill_.seconds,
                           longestStill_.who, longStills_);
    for (const auto& [what, times] : uses_) text << " " << EnumName(what) << " " << times;
    for (const Hanging& one : hung_)
      text << engine::Format("\n    HANGS IN THE AIR: {0}, {1:F0} s from {2:F0} s on, at {3:F1} {4:F1} {5:F1}", one.name, one.seconds,
                             one.since - began_, one.at.x, one.at.y, one.at.z);
    return text.str() + "\n";
  }

 private:
  // What is known of one pet. The fields at and stillSince mark where and when its present
  // stillness began; EndStill sets both anew.
  struct Watched {
    RoomPetBehaviour* pet;
    Vec3 at;
    double stillSince;
    State doing = State::None;
    double askedSince = 0, tappedAt = 0;  // 0: doesn't ask; wasn't tapped
    State wish = State::None;
  };
  // One stretch of hanging, told apart by thing and since. The name is copied because the object
  // may be gone when the report is written.
  struct Hanging {
    const Object* thing;
    std::string name;
    double since, seconds = 0;
    Vec3 at{0, 0, 0};
  };
  static double Now() { return engine::Time::Now(); }
  static std::string NameOf(const Watched& one) { return EnumName(one.pet->breed); }

  void Watch(Watched& one) {
    const State doing = Doing(*one.pet);
    const bool isNew = std::exchange(one.doing, doing) != doing;
    // Counts beginnings, not time: an activity that goes on for many frames counts once.
    if (isNew && doing != State::None) ++uses_[doing];
    // The distance is taken from where the stillness began, not from the last frame, so slow steps
    // add up to a move. Sleeping and Multiplied never count as still.
    if (isNew || doing == State::Sleeping || doing == State::Multiplied || glm::distance(one.at, one.pet->Position()) > 0.25f)
      EndStill(one);
    longestStill_.Consider(Now() - one.stillSince, NameOf(one) + " " + EnumName(one.pet->GetCurrentState()));
    if (one.tappedAt > 0 && doing == one.wish) MeetWish(one);
    if (!isUntouched) Answer(one);
  }
  void EndStill(Watched& one) {
    // Adds 1 or 0. A stretch is counted when it ends, so one that lasts to the end of the run
    // shows only in longestStill_.
    longStills_ += Now() - one.stillSince > 30;
    one.at = one.pet->Position();
    one.stillSince = Now();
  }

  // --- wishes -------------------------------------------------------------------------------------
  void MeetWish(Watched& one) {
    // The time runs from the first tap. Setting it to 0 keeps the same wish from being counted
    // again on the next frame.
    const double took = Now() - std::exchange(one.tappedAt, 0);
    ++wishesMet_;
    wishSeconds_ += took;
    longestWish_.Consider(took, NameOf(one) + " " + EnumName(one.wish));
  }
  // A tap that led nowhere is repeated.
  void Answer(Watched& one) {
    const PetUiModule& shown = *one.pet->GetUiModule();
    const Object* button = shown.WakeUpButtonEnabled() ? shown.wakeUpButton.get()
                           : shown.NeedTagIsActive()   ? shown.needTagHolder.get()
                                                       : nullptr;
    // Hiding the button starts the ten seconds anew, as does leaving the screen below, so it must
    // be in sight for ten seconds on end.
    if (!button || !button->IsActiveInHierarchy()) return void(one.askedSince = 0);
    const auto corners = button->Rectangle()->WorldCorners();
    const Vec2 at(Camera::Main()->WorldToScreen((corners[0] + corners[2]) * 0.5f)), screen = engine::Screen::Size();
    if (at.x < 0 || at.x > screen.x || at.y < 0 || at.y > screen.y) return void(one.askedSince = 0);
    if (one.askedSince == 0) one.askedSince = Now();
    if (Now() - one.askedSince < kTapAfter || std::abs(Camera::Main()->object().Position().x - viewAt_) > 0.01f) return;
    // Asks what a finger would really hit, the button or a direct child of it. If something else
    // covers it, askedSince stays, so the tap comes as soon as the way is free.
    const engine::Hit hit = engine::HitInterface(at);
    if (!hit.object || (hit.object != button && hit.object->Parent() != button)) return;  // something else lies there
    one.askedSince = 0;
    if (!shown.WakeUpButtonEnabled()) {
      const State wish = one.pet->GetCurrentNeed() ? one.pet->GetCurrentNeed()->state : State::None;
      // If another wish shows than the one tapped, the earlier one was lost. For the same wish
      // tappedAt keeps its first value: tapped at 100 s, again at 110 and met at 115, it took 15
      // s.
      if (one.tappedAt > 0 && wish != one.wish) ++wishesLost_, one.tappedAt = 0;
      if (one.tappedAt == 0) one.tappedAt = Now();
      one.wish = wish;
    }
    play_.TapAt(at);
  }

  // --- looking about ------------------------------------------------------------------------------
  void Look(int second) {
    const auto isSeen = [](const Watched& one) {
      const float x = Camera::Main()->WorldToViewport(one.pet->Position()).x;
      return x >= 0 && x <= 1;
    };
    for (const Watched& one : pets_) {
      if (!isSeen(one)) continue;
      const Vec3 at = one.pet->Position();
      ++petsSeen_;
      // A pet is hidden if another has a z smaller by less than 4 and stands less than 1 to the
      // side, as with a way of x 0.5 and z -2. The pet itself has a way of 0 and doesn't count.
      hidden_ += std::any_of(pets_.begin(), pets_.end(), [&](const Watched& other) {
        const Vec3 way = other.pet->Position() - at;
        return way.z < 0 && std::abs(way.x) < kHides.x && way.z > -kHides.y;
      });
    }
    const bool isAnybody = std::any_of(pets_.begin(), pets_.end(), isSeen);
    ++looks_, seen_ += isAnybody;
    // Grows by the 2 s between looks, so three empty looks in a row count as 6 s.
    goneFor_ = isAnybody ? 0 : goneFor_ + kLookEvery;
    longestGone_ = std::max(longestGone_, goneFor_);
    if (!pictures.empty()) play_.Picture(pictures + engine::Format("/{0:0000}.png", second));
  }
  void LookUp() {
    const std::set<Object*> now = ThingsInTheAir();
    // What has come down is forgotten, so a later hanging starts from its own time.
    std::erase_if(inTheAir_, [&](const auto& one) { return !now.contains(one.first); });
    for (Object* thing : now) {
      const double since = inTheAir_.try_emplace(thing, Now()).first->second, seconds = Now() - since;
      if (seconds <= kHangsAfter) continue;
      // The same stretch updates its record; a new one of the same thing gets a line of its own.
      const auto known = std::ranges::find_if(hung_, [&](const Hanging& one) { return one.thing == thing && one.since == since; });
      Hanging& one = known != hung_.end() ? *known : hung_.emplace_back(thing, thing->Name(), since);
      one.seconds = seconds, one.at = thing->Position();
    }
  }
  void LookElsewhere() {
    const WalkBoundsManager& floor = *WalkBoundsManager::instance;
    CameraMovementController::instance->UpdateHorizontalPosition(Random::Range(floor.from->Position().x, floor.to->Position().x), 1);
  }
  // As if each had been carried there. What somebody uses stays.
  void MoveThings() {
    const WalkBoundsManager& floor = *WalkBoundsManager::instance;
    const Vec3 from = floor.from->Position(), to = floor.to->Position();
    for (auto* thing : engine::Scenes::Active().GetAll<ObjectDragController>()) {
      if (!thing->IsDragEnabled() || thing->IsInShelf() || !thing->dragCollider) continue;
      ActionControllerBase* activity = thing->actionColliderTrigger ? thing->actionColliderTrigger->GetActionController() : nullptr;
      if (activity && activity->assignedPet) activity->CancelPetGoingToAction(activity->assignedPet.get());
      // Follows the steps of a drag: PlaceObject has to come last, as it works with the new
      // position.
      thing->SetInMotion();
      thing->object().SetPosition({Random::Range(from.x, to.x), 0, Random::Range(from.z, to.z)});
      thing->PlaceObject();
    }
  }

  engine::Driver& play_;
  Case case_;
  std::vector<Watched> pets_;
  std::map<State, int> uses_;
  std::map<Object*, double> inTheAir_;  // since when
  std::vector<Hanging> hung_;
  const double began_ = Now();
  float viewAt_ = 0;  // nobody hits a bubble while the view moves
  int petsSeen_ = 0, hidden_ = 0, looks_ = 0, seen_ = 0, wishesMet_ = 0, wishesLost_ = 0, longStills_ = 0;
  double wishSeconds_ = 0;
  float goneFor_ = 0, longestGone_ = 0;
  Longest longestWish_, longestStill_;
};

// The room as it is for who has played for long.
void Prepare(engine::Driver& play, const Case& what) {
  const auto enter = [&] {
    play.Wait(3);
    play.Tap("Club/Frame/Bar/PlayButton");
    play.Wait(0.5f);
  };
  enter();
  // Set while the room runs; the reload then lets it start with them. That leads back to the bar,
  // so the room is entered a second time.
  SavedStats::SetStat(Stats::TUTORIAL_PROGRESS, RoomPetBehaviour::MAX_TUTORIAL_STEP);
  RoomContract::setLevel(30);
  OpenAllGifts();
  ScenesManagement::instance->ReloadCurrentScene();
  enter();
  OpenAllGifts();
  // Counts down over both families, Pets first. Children without a RoomPetBehaviour use up none:
  // with 4, the first four pets stay on and the rest go off.
  int left = what.pets;
  for (const char* family : {"Pets", "Friends"})
    for (const Ref<Object>& one : engine::Scenes::Active().Find(family)->Children())
      if (one->GetInChildren<RoomPetBehaviour>(true)) one->SetActive(left-- > 0);
  play.Wait(1);
  if (what.age == PetTypes::Stage::Adult) RoomPetBehaviour::TestSetToAdult();
  else RoomPetBehaviour::TestSetToChild();
  for (RoomPetBehaviour* pet : RoomPetBehaviour::PetsInRoom()) pet->SetNextNeedStats(-1);
  play.Wait(1);
}

void Measure(const Case& what) {
  // The process id gives each case a folder of its own, as several run at once.
  const auto data = std::filesystem::temp_directory_path() / ("pets-life-" + std::to_string(getpid())) / "data";
  engine::Log::SetQuiet(true);
  engine::Time::SetWallClock(OrdinaryDay);
  std::string report;
  {
    engine::Driver play({.draw = !pictures.empty(), .scene = what.room, .seed = static_cast<unsigned>(seed), .data = data});
    Prepare(play, what);
    Hour hour(play, what);
    hour.Play();
    report = hour.Report();
  }
  std::filesystem::remove_all(data.parent_path());
  std::fputs(report.c_str(), stdout);
  // The child leaves through _exit, which doesn't flush, so without this the report could be lost.
  std::fflush(stdout);
}

}  // namespace

int main(int count, char** arguments) {
  std::vector<std::string> rooms = {"DogRoom", "CatRoom", "BunnyRoom"};
  std::vector<int> sizes = {1, 4, 8};
  std::vector<PetTypes::Stage> ages = {PetTypes::Stage::Child, PetTypes::Stage::Adult};
  int atOnce = 4;
  for (int i = 1; i < count; ++i) {
    // An option other than --untouched takes the next word as its value, which the ++i in the
    // chain skips. At the end of the line the value is empty.
    const std::string name = arguments[i], value = i + 1 < count ? arguments[i + 1] : "";
    if (!name.starts_with("--")) rooms = {name};
    else if (name == "--untouched") isUntouched = true;
    else if (++i; name == "--minutes") minutes = std::stoi(value);
    else if (name == "--seed") seed = std::stoi(value);
    else if (name == "--at-once") atOnce = std::stoi(value);
    else if (name == "--pictures") pictures = value;
    else if (name == "--age") ages = {value == "Adult" ? PetTypes::Stage::Adult : PetTypes::Stage::Child};
    else if (name == "--pets") {
      sizes.clear();
      std::istringstream list(value);
      for (std::string one; std::getline(list, one, ',');) sizes.push_back(std::stoi(one));
    } else {
      std::fputs("life [ROOM] [--pets 1,4,8] [--age Child|Adult] [--minutes 60] [--seed 3] [--at-once 4]"
                 " [--pictures FOLDER] [--untouched]\n",
                 stderr);
      return 2;
    }
  }
  // Counts the children not yet waited for. The defaults make 3 * 3 * 2 = 18 cases, and their
  // reports appear in the order in which they finish.
  int running = 0;
  for (const std::string& room : rooms)
    for (const int pets : sizes)
      for (const PetTypes::Stage age : ages) {
        if (running == atOnce) wait(nullptr), --running;
        // Text still in the buffer would be copied into the child and could be printed twice.
        std::fflush(stdout);
        // The child does one case and leaves without going on with the loop. The driver is made
        // only there, after the fork.
        if (fork() == 0) Measure({room, pets, age}), _exit(0);
        ++running;
      }
  while (running-- > 0) wait(nullptr);
  return 0;
}
