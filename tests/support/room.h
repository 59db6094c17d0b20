#pragma once
// A room that a test plays in like a child: it taps on wishes, drops pets on things, picks them up and puts them down. What it expects
// of a pet that was let go, and of a thing at rest, holds for everything that pets use.

#include <gtest/gtest.h>

#include <filesystem>

#include "engine/play/driver.h"
#include "engine/scene/layers.h"
#include "game/core/ground/walk_bounds_manager.h"
#include "game/core/save/player_controller.h"
#include "game/core/save/saved_stats.h"
#include "game/core/stats.h"
#include "game/core/view/camera_movement_controller.h"
#include "game/economy/coin_controller.h"
#include "game/room/care/bath_controller.h"
#include "game/room/care/bed_controller.h"
#include "game/room/care/feeder_controller.h"
#include "game/room/toys/toy.h"
#include "game/things/pet_drag_controller.h"
#include "support/company.h"
#include "support/gifts.h"

using Pet::RoomPetBehaviour;
using State = PetTypes::State;

// A room with a pet that the test plays with.
class Room {
 public:
  // Shy pets don't come to be stroked, and don't meet each other.
  Room(const std::string& scene, bool grown, const std::filesystem::path& data, bool shy = true, bool draw = false)
      : play({.draw = draw, .scene = scene, .seed = 5, .data = data}) {
    play.Wait(1.6f);
    play.Tap("Club/Frame/Bar/PlayButton");
    play.Wait(0.5f);
    SavedStats::SetStat(Stats::TUTORIAL_PROGRESS, RoomPetBehaviour::MAX_TUTORIAL_STEP);
    RoomPetBehaviour::tutorialProgress = RoomPetBehaviour::MAX_TUTORIAL_STEP;
    CameraMovementController::instance->initMaxX = 60;  // the lesson's bound would last until the room is entered again
    WalkBoundsManager::instance->EndTutorialWalkingClampX();
    KeepToysForTheTest();
    if (shy) MakePetsShy();
    pet = RoomPetBehaviour::PetsInRoom().at(0);
    HideOtherEggs(*pet);
    if (pet->stage == PetTypes::Stage::Baby) pet->SetHatchConfirmed();
    play.Frames(5);
    OpenAllGifts();
    play.WaitUntil([&] { return !pet->IsBusy(); }, 5);                                    // it says hello
    static_cast<PetDragController&>(*pet->petDragController).hasPickupThreshold = false;  // taken the moment it is touched
    SetStage(grown);
  }
  void SetStage(bool grown) {
    if (grown) RoomPetBehaviour::TestSetToAdult();
    else RoomPetBehaviour::TestSetToChild();
    play.Wait(1);  // the view moves to a newcomer
  }
  // A second pet, which uses everything after the first.
  void Invite(bool grown) {
    engine::Templates::Make("pets/" + EnumName(pet->species), pet->GetPetContainer());
    play.Frames(5);
    other = RoomPetBehaviour::PetsInRoom().at(1);
    static_cast<PetDragController&>(*other->petDragController).hasPickupThreshold = false;
    SetStage(grown);
  }

  static ActionControllerBase& Activity(State care) { return *ActionControllerBase::GetSpecificAction(care); }
  void LookAt(Vec3 place) {
    CameraMovementController::instance->UpdateHorizontalPosition(place.x);
    play.Frames(1);
  }
  Vec2 OnScreen(Vec3 place) { return Vec2(Camera::Main()->WorldToScreen(place)); }
  // Where a finger takes the pet: what is seen of its body.
  Vec2 Body(PetBehaviour& of) { return OnScreen(of.GetAnimControl()->object().ToWorld({0, 1, 0})); }

  void TapOn(Object& button) {
    const auto corners = button.Rectangle()->WorldCorners();
    play.TapAt(OnScreen((corners[0] + corners[2]) * 0.5f));
  }

  void Calm() {
    for (RoomPetBehaviour* one : RoomPetBehaviour::PetsInRoom()) one->LockAllStats(nullptr);
  }
  void PutAside(RoomPetBehaviour& one, Vec3 place) {
    one.SetToIdle(true);
    one.SetPosition(place);
  }
  // Both pets stand free, near the activity, and the player looks there.
  void Gather(State care) {
    Calm();
    const Vec3 at = Activity(care).object().Position();
    LookAt(at);
    PutAside(*pet, {std::max(at.x - 3, -31.0f), 0, 1.5f});  // not behind the buttons in the corner
    if (other) PutAside(*other, {at.x + 6, 0, 1.5f});
    play.Frames(10);
  }
  void Wish(State care) {
    pet->SetNextNeedStats(static_cast<int>(pet->GetNeed(care) - pet->needs.data()));
    pet->GetNeed(care)->value = 0;
  }

  // --- the two roads to an activity ---------------------------------------------------------------
  void Drop(State care) {
    Gather(care);
    Wish(care);
    play.DragTo(Body(*pet), OnScreen(Activity(care).object().Position() + Vec3(0, 0.8f, 0)), 0.4f);
  }
  void TapWish(State care) {
    Gather(care);
    Wish(care);
    play.Wait(0.5f);
    if (!pet->IsBusy()) TapOn(*pet->GetUiModule()->needTagHolder);  // a grown pet goes by itself
  }

  // What the player does on the way: the sponge, the wake-up button.
  void Help() {
    auto* sponge = engine::Scenes::Active().Get<BathSponge>();
    if (sponge && !sponge->IsClicked()) play.DragTo(OnScreen(sponge->object().Position()), Body(*pet));
    if (pet->GetUiModule()->WakeUpButtonEnabled()) TapOn(*pet->GetUiModule()->wakeUpButton);
  }
  bool SetsFree() {
    if (!pet->CanDrag()) Help();
    return play.WaitUntil([&] { return pet->CanDrag(); }, 15);
  }
  bool IsFree(RoomPetBehaviour& one) { return !one.GetCurrentActionController() && !one.IsBusy(); }
  bool Finishes(RoomPetBehaviour& one) {
    for (int second = 0; second < 60 && !IsFree(one); ++second) {
      play.Wait(1);
      if (&one == pet) Help();
      else if (one.GetUiModule()->WakeUpButtonEnabled()) one.WakeUp();
    }
    return IsFree(one);
  }

  // --- taking a pet away --------------------------------------------------------------------------
  static void ReachThroughCoins() {  // or the finger would gather them
    for (Coin* coin : engine::Scenes::Active().GetAll<Coin>()) coin->object().SetLayer(engine::Layers::Named("Walls"), true);
  }
  bool PickUpAndPutDown() {
    const float x = pet->Position().x;
    if (other && IsFree(*other) && std::abs(other->Position().x - x) < 3)  // a pet in front would be taken instead
      other->SetPosition({x < -12 ? x + 6 : x - 6, 0, 2});
    LookAt(pet->Position());
    const Vec2 from = Body(*pet);
    ReachThroughCoins();
    play.Press(from);
    const auto taken = [&] { return pet->GetCurrentState() == State::Dragged; };
    play.WaitUntil(taken, 0.15f);
    coinsWhenTaken = Coins();  // it may have finished in the last moment
    play.MoveTo(from + Vec2(30, -60));
    const bool held = pet->GetCurrentState() == State::Dragged;
    play.MoveTo({from.x + 60, 60});  // to the front of the room, where nothing stands
    play.Wait(0.1f);
    play.Release();
    return held;
  }

  // All coins of the player: in the wallet, on the floor, on their way.
  static int Coins() {
    int all = PlayerController::player->GetMoney();
    for (Coin* coin : engine::Scenes::Active().GetAll<Coin>()) all += coin->GetRewardAmount();
    return all;
  }

  void ExpectAtRest(State care) {
    ActionControllerBase& activity = Activity(care);
    EXPECT_FALSE(activity.assignedPet);
    EXPECT_TRUE(activity.CanPetBeSnappedOn());
    if (auto* bed = dynamic_cast<BedController*>(&activity)) {
      for (const BedSlot& place : bed->bedSlots) EXPECT_FALSE(place.occupied);
    }
    if (auto* bath = dynamic_cast<BathController*>(&activity)) {
      EXPECT_TRUE(bath->clickCollider->IsEnabled());
      EXPECT_FALSE(bath->IsSpongeActive());
    }
    if (auto* toy = dynamic_cast<Toy*>(&activity)) {
      EXPECT_TRUE(toy->clickCollider->IsEnabled());
    }
    if (auto* bowl = dynamic_cast<FeederController*>(&activity)) {
      EXPECT_TRUE(bowl->clickCollider->IsEnabled());
      EXPECT_FALSE(bowl->nearLeg->IsEnabled() || bowl->farLeg->IsEnabled());
    }
  }
  void ExpectOnTheFloor(RoomPetBehaviour& one) {
    EXPECT_EQ(one.object().Parent()->Parent(), one.GetPetContainer());
    EXPECT_TRUE(one.sortingGroup->IsEnabled());
    EXPECT_EQ(one.sortingGroup->order, 0);
    EXPECT_FALSE(one.boneFollower->IsEnabled());
    EXPECT_EQ(one.GetReservedBed(), -1);
    EXPECT_TRUE(one.GetUiModule()->object().IsActive());
    EXPECT_FALSE(one.GetUiModule()->WakeUpButtonEnabled());
    EXPECT_NEAR(one.Position().y, 0, 1e-3);
    EXPECT_TRUE(IsWalkable(one.Position())) << one.Position().x << " " << one.Position().z;
  }
  bool IsWalkable(Vec3 place) {  // but for the pets, which stand in obstacles of their own
    std::vector<engine::WalkObstacle*> lifted;
    for (RoomPetBehaviour* one : RoomPetBehaviour::PetsInRoom())
      if (one->obstacle->IsEnabled()) lifted.push_back(one->obstacle.get());
    for (auto* one : lifted) one->SetEnabled(false);
    Vec3 free;
    const bool found = engine::Walking::Nearest(place, 0.05f, free);
    for (auto* one : lifted) one->SetEnabled(true);
    return found;
  }

  engine::Driver play;
  RoomPetBehaviour* pet = nullptr;
  RoomPetBehaviour* other = nullptr;
  int coinsWhenTaken = 0;  // a game may just have ended and paid while the finger came down
};
