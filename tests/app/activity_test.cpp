// Things go away under the pets that use them: decor is changed, a room is cleared, a toy unpacked again. Whatever a pet was doing
// there, it lives, stands free on the floor, and the next pet finds the thing ready.

#include "support/room.h"
#include "support/session.h"

namespace {

class ThingsThatGo : public testing::Test {
 protected:
  const TemporaryFolder data{"things"};
};

void ExpectFree(Room& room) {
  room.play.Wait(0.7f);
  for (RoomPetBehaviour* pet : {room.pet, room.other}) {
    EXPECT_TRUE(pet->object().IsActiveInHierarchy());
    // One that has just finished by itself steps aside.
    EXPECT_TRUE(room.play.WaitUntil([&] { return room.IsFree(*pet); }, 2)) << EnumName(pet->GetCurrentState());
    room.ExpectOnTheFloor(*pet);
  }
}

// A seesaw as plain as can be: the first pet waits for the second, they ride, and leave together.
class Plank : public Activity {
 public:
  struct Seat {
    Ref<Object> place;
    Ref<PetBehaviour> pet;
  };
  Seat seats[2];
  int rides = 0;

  void OnCreated() override {
    actionType = State::Seesaw;
    actionAccessType = ActionAccessType::NotRandomizable;
    targetObject = object();
    for (Seat& seat : seats) {
      seat.place = Object::Create("Seat", &object());
      seat.place->SetLocalPosition({&seat == seats ? -1.0f : 1.0f, 0, 0});
    }
    Activity::OnCreated();
  }
  Seat* SeatOf(const PetBehaviour* pet) {
    for (Seat& seat : seats)
      if (seat.pet == pet) return &seat;
    return nullptr;
  }
  bool CanPetBeAssigned() override { return SeatOf(nullptr); }
  void AssignPetToAction(PetBehaviour& pet) override {
    SeatOf(nullptr)->pet = &pet;
    pet.WalkToTarget(GetActionStartPosition(pet));
  }
  Vec3 GetActionStartPosition(PetBehaviour& pet) override { return SeatOf(&pet)->place->Position(); }
  void ResetObjectMidAction(PetBehaviour& pet) override {
    if (Seat* seat = SeatOf(&pet)) seat->pet = nullptr;
    for (Seat& seat : seats)
      if (seat.pet && IsUsing(*seat.pet)) GoOnWith(*seat.pet, Course(*seat.pet));  // whoever stays waits for the next
  }
  void ResetObject() override {
    for (Seat& seat : seats) seat.pet = nullptr;
  }

 protected:
  Routine Course(PetBehaviour& pet) override {
    pet.SetParent(SeatOf(&pet)->place.get());
    pet.GetAnimControl()->SetAnimation(pet.animNames.idle.idle1, 0).SetLoop();
    for (const Seat& seat : seats)
      if (!seat.pet || !IsUsing(*seat.pet)) co_return;
    for (const Seat& seat : seats) GoOnWith(*seat.pet, Ride(*seat.pet));
  }
  Routine Ride(PetBehaviour& pet) {
    Tweens::MoveLocalY(pet.object(), 1, 0.5f).SetPingPong().For(Use(pet));
    const std::string laughs = pet.animNames.happyEmotions.GetByIndex(0);
    co_await Played(*pet.GetAnimControl(), laughs, 1);
    co_await Seconds(1);
    ++rides;
    SeatOf(&pet)->pet = nullptr;
    pet.object().SetLocalPosition({0, 0, 0});
    Leave(pet);
  }
};

}  // namespace

TEST_F(ThingsThatGo, ABedDestroyedOrHiddenUnderItsPetsSetsThemFree) {
  for (const float moment : {0.0f, 0.3f, 0.7f, 1.2f, 4.0f, 5.2f}) {  // jumping in, lying down, asleep, jumping out
    SCOPED_TRACE(moment);
    Session([&] {
      Room room("DogRoom", false, data);
      room.Invite(false);
      Object& bed = Room::Activity(State::Sleeping).object();
      const auto goToBed = [&] {
        room.Gather(State::Sleeping);
        room.pet->SetWalkToAction(&Room::Activity(State::Sleeping));
        room.play.WaitUntil([&] { return room.pet->GetCurrentState() == State::Sleeping; }, 10);
        room.other->SetWalkToAction(&Room::Activity(State::Sleeping));  // and is on its way
        room.play.Wait(std::min(moment, 4.0f));
        if (moment > 4) room.pet->WakeUp();
        room.play.Wait(std::max(0.0f, moment - 4));
        EXPECT_EQ(room.pet->GetStateAfterWalking(), State::Sleeping);
      };
      goToBed();
      bed.SetActive(false);
      ExpectFree(room);
      bed.SetActive(true);
      room.ExpectAtRest(State::Sleeping);
      goToBed();
      bed.Destroy();
      ExpectFree(room);
      room.play.Wait(3);
      EXPECT_EQ(RoomPetBehaviour::PetsInRoom().size(), 2u);
    });
    std::filesystem::remove_all(data);
  }
}

TEST_F(ThingsThatGo, TwoPetsOnASeesawAreTakenAwayAtAnyMoment) {
  Session([&] {
    Room room("DogRoom", true, data);
    room.Invite(true);
    int rides = 0;
    for (int round = 0; round < 40; ++round) {
      Object& thing = Object::Create("Plank");
      thing.SetPosition({room.pet->Position().x, 0, 1});
      Plank& plank = thing.Add<Plank>();
      room.Calm();
      const float moment = Random::Range(0.0f, 6.0f);
      SCOPED_TRACE("round " + std::to_string(round) + ", " + std::to_string(moment) + " s");
      room.pet->SetWalkToAction(&plank);
      room.other->SetWalkToAction(&plank);
      room.play.Wait(moment);
      switch (round % 4) {
        case 0: break;  // together, below
        case 1:
        case 2: {  // one after the other; the second waits, and is free to go
          RoomPetBehaviour& first = round % 4 == 1 ? *room.pet : *room.other;
          RoomPetBehaviour& second = round % 4 == 1 ? *room.other : *room.pet;
          first.OnPetPickUp();
          room.play.Wait(0.5f);
          EXPECT_FALSE(plank.SeatOf(&first));
          second.OnPetPickUp();
          room.play.Wait(0.2f);
          EXPECT_TRUE(!plank.seats[0].pet && !plank.seats[1].pet);
          first.OnPetDown(false);
          second.OnPetDown(false);
          break;
        }
        case 3: room.play.Wait(8); break;  // nobody: they ride to the end
      }
      rides += plank.rides;
      thing.Destroy();
      ExpectFree(room);
    }
    EXPECT_GT(rides, 15);
  });
}
