/*
 * Plays a running game by weighted chance: a turn gathers what is in view, gives each sight a
 * screen point and a pull, draws one and taps it. Outside the little games Do tends to waiting
 * pets first, and dragging the view is one more weight in the draw; in a little game a turn is a
 * whole round. Taps, hands followed and time spent are kept between turns and change later pulls
 * and which ways it will take.
 */
#include "visits/child.h"

#include "engine/input/hit.h"
#include "engine/scene/running.h"
#include "engine/ui/painting.h"
#include "game/core/branches.h"
#include "game/core/panels/button_on_click.h"
#include "game/core/panels/folding_button.h"
#include "game/core/panels/panels_controller.h"
#include "game/core/session/game_manager.h"
#include "game/core/session/scenes_management.h"
#include "game/economy/coin_controller.h"
#include "game/economy/gift_box_visual.h"
#include "rounds/player.h"
#include "support/company.h"
#include "support/hands.h"

namespace visits {

using engine::EachRunning;

namespace {

constexpr float kLongestRound = 240, kLongestStay = 90;  // seconds
const std::set<std::string> kForParents = {"Pause", "Gear", "Club", "Settings", "Gate"}, kWaysOut = {"Close", "Home", "Exit", "Back"},
                            kWaysToPresents = {"Left", "Right"};

bool IsForParents(const Object& object) {
  return kForParents.contains(object.Name()) || (object.Parent() && IsForParents(*object.Parent()));
}
// Corners on a canvas in the world are world points and must go through the camera; elsewhere they
// are taken as screen points already.
Vec2 OnScreen(const Object& element, Vec3 place) {
  const auto* canvas = element.GetInParents<engine::Canvas>();
  return canvas && canvas->IsInWorld() ? Vec2(Camera::Main()->WorldToScreen(place)) : Vec2(place);
}
bool IsSeen(Vec2 at) { return at.x > 10 && at.y > 10 && at.x < engine::Screen::Size().x - 10 && at.y < engine::Screen::Size().y - 10; }
// Many things have a button, and each is a thing of its own.
const std::set<std::string> kParts = {"Button", "Touch", "Look", "Site", "Work", "Body", "Interface", "Generated Click Bounds"};
// Climbs past general names to the first telling one: a Touch in a Look in Games is called Games.
// A root keeps its own name.
std::string NameOf(const Object& thing) {
  return kParts.contains(thing.Name()) && thing.Parent() ? NameOf(*thing.Parent()) : thing.Name();
}
// The hit may land on a part that takes no input, so this climbs to the nearest object with a
// running component for pointer down or click. Null when there is none up to the root.
const Object* WhoAnswers(const Object& touched) {
  for (const Object* at = &touched; at; at = at->Parent())
    for (const auto& component : at->Components())
      if (component->IsRunning() && (component->Type().hooks & (Component::kPointerDown | Component::kPointerClick))) return at;
  return nullptr;
}
bool JustUnfolded(Vec2 at) {
  const engine::Hit hit = engine::HitInterface(at);
  const auto* button = hit.object ? hit.object->GetInParents<FoldingButton>() : nullptr;
  return button && button->IsOpen();
}
bool Shines(const engine::Graphic& one) { return one.color.a * engine::Surroundings::Of(one.object()).alpha > 0.5f; }

}  // namespace

// --- what it sees -------------------------------------------------------------------------------

void Child::LookForHands(std::vector<Sight>& sights) {
  for (const Vec2 tip : PointingHands()) {
    engine::Hit hit = engine::HitInterface(tip);
    if (!hit.object) hit = engine::HitWorld(tip);
    if (!IsSeen(tip) || (hit.object && IsForParents(*hit.object))) continue;
    const Object* thing = hit.object ? WhoAnswers(*hit.object) : nullptr;
    // The first hand pulls with 25, after one followed 19.2, after five 10. A hand over nothing
    // that answers is still a sight, called Hand.
    sights.push_back({thing ? NameOf(*thing) : "Hand", "a hand points there", tip, 25 / (1 + 0.3f * static_cast<float>(followed_))});
  }
}

// The first reason that fits wins, so a badge on a way out counts as a badge.
float Child::PullOf(const engine::Button& button, std::string& why) {
  const Object& object = button.object();
  // The size is noted before any return, so the next look can compare whichever reason won. At
  // first sight before is 0, and the button can't count as moving.
  const float size = object.WorldScale().x, before = std::exchange(sizes_[&object], size);
  const auto* canvas = object.GetInParents<engine::Canvas>();
  for (const Image* image : object.GetAllInChildren<Image>())
    if (image->sprite.Name() == "ui/panels:badge" && Shines(*image)) return why = "a badge", 2 + 2 * Curiosity(object.Name());
  // Each further turn in the same place adds 0.25: the pull is 0.55 on the first and 2.8 on the
  // tenth. A stay beyond the limit outside the rooms adds 5.
  if (kWaysOut.contains(object.Name()))
    return why = "it has seen enough",
           0.3f + 0.25f * static_cast<float>(bored_) + (Here() == Elsewhere && Time::Unscaled() - cameAt_ > kLongestStay ? 5 : 0);
  if (canvas && canvas->IsInWorld()) return why = "a bubble", 6.0f;
  if (kWaysToPresents.contains(object.Name())) return why = "a present that way", 6.0f;
  if (before > 0 && std::abs(size - before) > 0.002f * size) return why = "it moves", 1 + 2 * Curiosity(object.Name());
  return why = "just so", Curiosity(object.Name());
}
// 2 for what was never tapped, 1.33 after one tap, 1 after two; it sinks but doesn't reach 0.
float Child::Curiosity(const std::string& thing) { return 2 / (1 + 0.5f * static_cast<float>(tried_[thing])); }

// Where its share of time is used up already, it doesn't go.
bool Child::WantsToGo(const Object& object) const {
  const auto* way = object.Get<ButtonOnClick>();
  const bool toGames = object.Name() == "Games" || (way && way->loadScene && object.Name() == "Play");
  // A hand's call overrides the limit of a sixth and holds until PlayGame clears it.
  if (toGames) return wasCalledToPlay_ || Share(Games) < 1 / 6.0f;
  const bool hasTime = Share(Elsewhere) < 1 / 3.0f;
  const bool home =
      way && way->loadScene && (way->scene == Scenes::DogRoom || way->scene == Scenes::CatRoom || way->scene == Scenes::BunnyRoom);
  // What loads no scene is free to tap, and so is the way from one room to another.
  if (!way || !way->loadScene || (home && Here() == Rooms)) return true;
  // From a room it goes while less than a third of its time was spent elsewhere; from elsewhere it
  // leaves once that third is used up or it has stayed over 90 seconds.
  return Here() == Rooms ? hasTime : !hasTime || Time::Unscaled() - cameAt_ > kLongestStay;
}

void Child::LookAtButtons(std::vector<Sight>& sights) {
  EachRunning<Button>([&](Button& one) {
    const Object& object = one.object();
    if (!one.CanInteract() || !object.Rectangle() || IsForParents(object) || !WantsToGo(object)) return;
    const auto corners = object.Rectangle()->WorldCorners();
    const Vec2 at = OnScreen(object, (corners[0] + corners[2]) * 0.5f);
    if (!IsSeen(at)) return;
    engine::Hit hit = engine::HitInterface(at);
    if (!hit.object) hit = engine::HitWorld(at);
    // What is hit at the middle must belong to this button, or the tap would land on something
    // that covers it.
    if (!hit.object || !hit.object->IsInside(object)) return;
    std::string why;
    const float pull = PullOf(one, why);
    sights.push_back({object.Name(), why, at, pull});
  });
}

void Child::LookAtThings(std::vector<Sight>& sights) {
  if (!Camera::Main() || GameManager::instance->InputShouldBeBlocked()) return;
  const auto add = [&](const std::string& what, const std::string& why, Vec3 place, float pull) {
    const Vec2 at(Camera::Main()->WorldToScreen(place));
    // A spot under the interface is dropped, because a tap there would meet the interface first.
    if (IsSeen(at) && !engine::HitInterface(at).object) sights.push_back({what, why, at, pull});
  };
  EachRunning<GiftBoxVisual>([&](GiftBoxVisual& one) { add("a gift", "a present", one.object().Position() + Vec3(0, 0.6f, 0), 10); });
  EachRunning<Coin>([&](Coin& one) { add("a coin", "it shines", one.object().Position() + Vec3(0, 0.3f, 0), 3); });
  EachRunning<Pet::RoomPetBehaviour>([&](Pet::RoomPetBehaviour& one) {
    add(EnumName(one.breed), "a pet", one.Position() + Vec3(0, one.stage == PetTypes::Stage::Baby ? 0.8f : 1, 0),
        one.stage == PetTypes::Stage::Baby ? 8 : 2);
  });
  EachRunning<engine::Collider>([&](engine::Collider& one) {
    const Vec3 middle = one.object().ToWorld(one.center);
    const Vec2 at(Camera::Main()->WorldToScreen(middle));
    // Only a collider that is itself hit at its middle counts, so one behind another is left out,
    // as is any part of a pet.
    if (!IsSeen(at) || engine::HitWorld(at).object != &one.object() || one.object().GetInParents<PetBehaviour>()) return;
    if (const Object* thing = WhoAnswers(one.object())) add(NameOf(*thing), "just so", middle, 0.5f * Curiosity(NameOf(*thing)));
  });
}

std::vector<Child::Sight> Child::LookAround() {
  std::vector<Sight> sights;
  // Must come before LookForHands, which reads the count: after a minute without following one, a
  // hand pulls with 25 again.
  if (Time::Unscaled() - followedAt_ > 60) followed_ = 0;
  LookForHands(sights);
  LookAtButtons(sights);
  LookAtThings(sights);
  return sights;
}

// --- what it does -------------------------------------------------------------------------------

Child::Place Child::Here() {
  if (ScenesManagement::IsCurrentSceneMiniGame()) return Games;
  return ScenesManagement::IsRoomScene() && !ActiveBranch::IsAnyBranchActive() ? Rooms : Elsewhere;
}
std::string Child::Shares() const {
  return engine::Format("{0:0}% in rooms, {1:0}% in games", Share(Rooms) * 100, Share(Games) * 100);
}
// The extra minute is part of the sum: 120 seconds in games out of 540 make 120 / 600, or 20
// percent. All shares together stay below 1.
float Child::Share(Place place) const {
  double all = 60;  // so that the first minute decides nothing
  for (const auto& [where, seconds] : spent_) all += seconds;
  const auto found = spent_.find(place);
  return static_cast<float>((found == spent_.end() ? 0 : found->second) / all);
}

void Child::Do() {
  const double begin = Time::Unscaled();
  const Place place = Here();
  if (std::exchange(where_, ScenesManagement::GetActiveSceneName()) != ScenesManagement::GetActiveSceneName()) cameAt_ = begin;
  if (place == Games) {
    PlayGame();
  } else {
    // A panel or a mode makes a new place of the same scene, so boredom starts over there while
    // cameAt_ runs on.
    const std::string where = ScenesManagement::GetActiveSceneName() + (GameManager::instance->InputShouldBeBlocked() ? " panel" : "") +
                              (ActiveBranch::IsAnyBranchActive() ? " mode" : "");
    if (std::exchange(scene_, where) != where) bored_ = 0;
    ++bored_;
    Care();
    const std::vector<Sight> sights = LookAround();
    // Weight 0 stands for the look around, so the draw has a choice even with nothing in sight,
    // and sight i sits at i + 1. In a room with a baby pet at 8 and a coin at 3 the weights are 2,
    // 8, 3: the view is dragged 2 times in 13.
    std::vector<double> pulls{place == Rooms ? 2.0 : 1.0};
    for (const Sight& one : sights) pulls.push_back(one.pull);
    const int chosen = std::discrete_distribution<int>(pulls.begin(), pulls.end())(dice_);
    if (chosen == 0) {
      idea_ = "a look around";
      DragView();
    } else {
      const Sight& sight = sights[static_cast<std::size_t>(chosen - 1)];
      idea_ = sight.what + " (" + sight.why + ")";
      ++tried_[sight.what];
      if (sight.why == "a hand points there") ++followed_, followedAt_ = begin;
      if (sight.what == "Games" && sight.why == "a hand points there") wasCalledToPlay_ = true;
      play_.TapAt(sight.at);
      if (JustUnfolded(sight.at) && Chance(3) > 0) play_.Wait(0.6f), play_.TapAt(sight.at);  // it still wants what it saw there
    }
  }
  play_.Wait(0.6f + static_cast<float>(Chance(20)) / 10);
  // The whole turn, rest included, is booked where it began, even if the tap led to another place.
  spent_[place] += Time::Unscaled() - begin;
}

void Child::Care() {
  StrokeWhoWaits(play_);
  const auto pets = Pet::RoomPetBehaviour::PetsInRoom();
  const Object* sponge = play_.Find("Care/Bath/Sponge");
  // At most one pet is washed in a turn, and only while the sponge is active; the turn then goes
  // on to its tap or drag.
  for (const auto* pet : pets)
    if (pet->GetCurrentState() == PetTypes::State::Bathing && sponge && sponge->IsActiveInHierarchy()) {
      const Vec2 body(Camera::Main()->WorldToScreen(pet->Position() + Vec3(0, 1, 0)));
      play_.DragTo(play_.ScreenPlace("Care/Bath/Sponge"), body, 0.8f);
      return;
    }
}

void Child::DragView() {
  const Vec2 size = engine::Screen::Size();
  const bool left = Chance(2) == 0;
  play_.DragTo(size * Vec2(left ? 0.35f : 0.65f, 0.12f), size * Vec2(left ? 0.75f : 0.25f, 0.12f), 0.35f);
}

// A round to its end, then home with what it brought.
void Child::PlayGame() {
  wasCalledToPlay_ = false;
  const std::string scene = ScenesManagement::GetActiveSceneName();
  const std::unique_ptr<rounds::LittleGame> game = rounds::All().at(scene)(play_);
  const double begin = Time::Unscaled();
  play_.WaitUntil([] { return !ScenesManagement::instance->IsFading(); }, 5);
  play_.Wait(1.5f);
  bool hadChance = false;
  // One second chance is taken. If the round offers another, the loop ends there, as it does when
  // the round lasts too long.
  while (game->Now() == rounds::State::Playing || (game->Now() == rounds::State::SecondChance && !hadChance)) {
    if (game->Now() == rounds::State::SecondChance) hadChance = true, play_.Wait(1.2f), play_.Tap(game->SecondChance()), play_.Wait(1);
    else if (const auto wish = game->Look(rounds::Who::Child)) rounds::Touch(play_, *wish);
    else play_.Frames(1);
    if (Time::Unscaled() - begin > kLongestRound) break;
  }
  const bool won = game->Now() == rounds::State::Won;
  idea_ = scene + (won ? " (a round won)" : " (a round lost)");
  // A round that ended neither won nor lost shows no end screen, so the way home leads through the
  // pause panel, which has to be opened first.
  const std::string panel = won                                  ? "End Screens/Win/Panel/"
                            : game->Now() == rounds::State::Lost ? "End Screens/Lose/Panel/"
                                                                 : "End Screens/Pause/Panel/";
  if (panel.find("Pause") != std::string::npos) play_.Tap("HUD/Frame/Pause");
  play_.Wait(4);
  if (const Object* gift = play_.Find(panel + "Gift"); gift && gift->IsActiveInHierarchy()) play_.Tap(panel + "Gift"), play_.Wait(4);
  // Home is tapped until the scene changes, five times at most, so a panel that comes late doesn't
  // hold it here.
  for (int i = 0; i < 5 && ScenesManagement::GetActiveSceneName() == scene; ++i) play_.Tap(panel + "Home"), play_.Wait(2);
}

}  // namespace visits
