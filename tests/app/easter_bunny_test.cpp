// The easter bunny finds chocolate eggs, the room's pets eat them, and what is left lies there the next time.

#include <fstream>

#include "game/core/save/data_handler.h"
#include "game/room/powers/choc_egg_spawn_special_action.h"
#include "support/room.h"
#include "support/session.h"

// Each test gets a fresh folder. Sessions within one test share it, which is how eggs left in the
// first are found in the second.
class EasterBunny : public testing::Test {
 protected:
  TemporaryFolder data{"easter"};

  // A room prepared for one particular bunny: it is grown up, can be picked up at once and stands
  // away from all other pets.
  struct Burrow : Room {
    explicit Burrow(const std::filesystem::path& data) : Room("BunnyRoom", true, data) {
      play.Find("Friends/Easter Bunny")->SetActive(true);  // as if it had come out of the calendar
      play.Frames(5);
      // Here pet is still the one that Room chose. It has to be moved away before the next line
      // points pet at the second in the list.
      PutAside(*pet, {30, 0, 4});
      pet = RoomPetBehaviour::PetsInRoom().at(1);  // whom the finger takes
      if (pet->stage == PetTypes::Stage::Baby) pet->SetHatchConfirmed();
      play.WaitUntil([&] { return pet->stage != PetTypes::Stage::Baby && !pet->IsBusy(); }, 8);
      // Without the threshold a short press is enough to lift the pet, which TakeByTheEars needs
      // for its exact moments. The cast relies on this pet having a PetDragController.
      static_cast<PetDragController&>(*pet->petDragController).hasPickupThreshold = false;
      SetStage(true);
      GoBack();
    }
    // The common starting point of each scene: the bunny at x = -8 and the others at 30, so that a
    // press or an egg concerns only the bunny.
    void GoBack() {
      Calm();
      for (RoomPetBehaviour* one : RoomPetBehaviour::PetsInRoom()) PutAside(*one, {one == pet ? -8 : 30, 0, 3.5f});
      LookAt(pet->Position());
      play.Frames(10);
    }
    // The eggs that it has dug out lie before its belly.
    bool TakeByTheEars() {
      // The point is taken in the pet's own space, 2.6 up, so it follows the pet wherever it
      // stands and stays clear of the eggs.
      const Vec2 from = OnScreen(pet->GetAnimControl()->object().ToWorld({0, 2.6f, 0}));
      play.Press(from);
      play.WaitUntil([&] { return pet->GetCurrentState() == State::Dragged; }, 0.15f);
      play.MoveTo(from + Vec2(30, -60));
      // Asked before the release, because letting go ends the dragging that this is to report.
      const bool held = pet->GetCurrentState() == State::Dragged;
      play.MoveTo({from.x + 60, 60});
      play.Wait(0.1f);
      play.Release();
      return held;
    }
    ChocEggSpawnSpecialAction& Nose() { return *engine::Scenes::Active().Get<ChocEggSpawnSpecialAction>(); }
    ChocEggWrapper& Eggs() { return *Nose().chocEggWrapper; }
    int Count() { return static_cast<int>(Eggs().Eggs().size()); }
    // Whatever lies in the holder without a ChocEggAction counts as grass.
    long Grass() {
      const auto all = Eggs().eggsHolder->Children();
      return std::count_if(all.begin(), all.end(), [](const Ref<Object>& one) { return !one->Get<ChocEggAction>(); });
    }
    // However the digging ended, no half-finished state may remain: the grass goes within five
    // seconds, and each egg is draggable, on the floor and at full size.
    void ExpectNothingInBetween() {
      EXPECT_TRUE(play.WaitUntil([&] { return Grass() == 0; }, 5)) << "grass stays";
      for (const auto& egg : Eggs().Eggs()) {
        EXPECT_TRUE(egg->dragController->IsDragEnabled());
        EXPECT_NEAR(egg->object().Position().y, 0, 0.01f);
        EXPECT_NEAR(egg->object().LocalScale().y, 1, 0.01f);
      }
    }
  };
};

TEST_F(EasterBunny, FindsEggsThatAreEatenOrLieThereTheNextTime) {
  Session([&] {
    Burrow room(data);
    for (const float moment : {0.4f, 1.2f, 2.0f, 3.3f, 4.2f}) {  // also while it hunts for more
      SCOPED_TRACE(moment);
      room.GoBack();
      // The moments below 3 interrupt the sequence itself, 3.3 and 4.2 the idle animation that
      // leads to it.
      if (moment < 3) EXPECT_TRUE(room.pet->StartSpecialActionSequence());
      else room.pet->PlaySpecialIdleAnimation();
      room.play.Wait(moment);
      EXPECT_TRUE(room.TakeByTheEars());
      room.ExpectNothingInBetween();
      EXPECT_TRUE(room.play.WaitUntil([&] { return room.IsFree(*room.pet); }, 5)) << EnumName(room.pet->GetCurrentState());
    }
    while (room.Count() < 10) {
      const int before = room.Count();
      room.GoBack();
      room.pet->PlaySpecialIdleAnimation();
      ASSERT_TRUE(room.play.WaitUntil([&] { return room.IsFree(*room.pet); }, 9));
      room.ExpectNothingInBetween();
      // An undisturbed search brings four eggs but never more than ten in all: from 7 it ends at
      // 10, not 11. Stopping at a wrong count also keeps the loop from running on.
      ASSERT_EQ(room.Count(), std::min(10, before + 4));
    }
    room.GoBack();
    // With ten eggs no further sequence is offered. The idle animation still digs up its grass,
    // but the count stays at ten.
    EXPECT_FALSE(room.Nose().HasExecuteSequence());
    room.pet->PlaySpecialIdleAnimation();
    EXPECT_TRUE(room.play.WaitUntil([&] { return room.Grass() == 4; }, 4)) << "it is sure that there was one";
    EXPECT_TRUE(room.play.WaitUntil([&] { return room.IsFree(*room.pet); }, 9));
    EXPECT_EQ(room.Count(), 10);

    room.GoBack();  // a whole meal, and one that is cut short
    for (const bool finishes : {true, false}) {
      const int before = room.Count();
      room.pet->SetWalkToAction(&room.Eggs());
      ASSERT_TRUE(room.play.WaitUntil([&] { return room.pet->GetCurrentState() == State::ChocEggEating; }, 12));
      room.play.Wait(1);
      // An egg that has been started is used up even if the pet is lifted after a second. Both
      // meals cost one, so 10 becomes 8, the number the second session expects.
      if (!finishes) {
        EXPECT_TRUE(room.PickUpAndPutDown());
      }
      EXPECT_TRUE(room.play.WaitUntil([&] { return room.Count() == before - 1; }, 5));
      EXPECT_TRUE(room.play.WaitUntil([&] { return room.IsFree(*room.pet); }, 5));
      room.ExpectOnTheFloor(*room.pet);
    }
    DataHandler::instance->SaveAllData();
    std::string saved;
    // The colours are written in the order of the list, so the comparison after loading also
    // notices eggs that changed places.
    for (const auto& egg : room.Eggs().Eggs()) saved += egg->GetChocEggData().color + " ";
    std::ofstream(data / "eggs") << saved;
  });
  Session([&] {
    Burrow room(data);
    std::string found, saved;
    for (const auto& egg : room.Eggs().Eggs()) found += egg->GetChocEggData().color + " ";
    std::getline(std::ifstream(data / "eggs"), saved);
    EXPECT_EQ(room.Count(), 8);
    EXPECT_EQ(found, saved);
    room.ExpectNothingInBetween();
  });
}

TEST_F(EasterBunny, FindsNothingOutsideItsRoom) {
  Session([&] {
    Burrow room(data);
    // Two places far to either side, each tried facing both ways, since the direction may decide
    // where the eggs would land.
    for (const float x : {-32.8f, 56.5f})
      for (const auto side : {PetTypes::Rotation::Left, PetTypes::Rotation::Right}) {
        room.PutAside(*room.pet, {x, 0, 3.5f});
        room.pet->SetRotation(side);
        EXPECT_FALSE(room.Nose().HasExecuteSequence()) << x;
      }
    // The counter-check: back at its usual place the same bunny may dig again, so the refusals
    // came from where it stood.
    room.GoBack();
    EXPECT_TRUE(room.Nose().HasExecuteSequence());
  });
}
