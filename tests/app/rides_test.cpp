// The rides of the map, tried by pets of a room: ridden to the end, and broken off at any moment.

#include <filesystem>

#include "game/world/rides/ferris_wheel_controller.h"
#include "game/world/rides/seesaw_controller.h"
#include "support/room.h"
#include "support/session.h"

struct RideCase {
  const char* name;
  State state;
  // Upper end of the random moments at which a ride is broken off. If it is far too long, most
  // moments fall after the ride and few rounds count as broken off.
  float longest;  // from setting out to the ground again
};

class Rides : public testing::TestWithParam<RideCase> {
 protected:
  const TemporaryFolder data{"rides"};

  struct Playground : Room {
    Playground(const RideCase& ride, const std::filesystem::path& data) : Room("DogRoom", true, data), ride(ride) {
      Invite(true);
      Vec3 at(0, 0, 4.5f);
      object = engine::Templates::Make(std::string("map/") + ride.name, nullptr, &at);
      play.Frames(3);
      Activity(ride.state).actionAccessType = ActionControllerBase::ActionAccessType::NotRandomizable;
      // Taken before the first ride, as the measure for every later check: a ride that leaves a
      // pet scaled is noticed then.
      size = pet->object().WorldScale().x;
    }
    // Brings both pets to fixed places on either side and sends them to the ride. Each round
    // begins with it, so a round doesn't depend on where the last one left them.
    void SetOut() {
      Calm();
      LookAt({0, 0, 0});
      PutAside(*pet, {-5, 0, 1});
      PutAside(*other, {5, 0, 1});
      play.Frames(10);
      other->timeSinceLastInteractionWithPets = 100;
      pet->SetWalkToAction(&Activity(ride.state));
      // Asked only after the first pet was sent, so the second follows just when the activity
      // still takes a pet.
      if (Activity(ride.state).CanPetBeAssigned()) other->SetWalkToAction(&Activity(ride.state));
    }
    void ExpectOnTheGround(RoomPetBehaviour& one) {
      ExpectOnTheFloor(one);
      EXPECT_NEAR(one.object().WorldScale().x, size, 0.001f);
      // The w of a rotation is the cosine of half its angle, and 1 and -1 both mean upright, hence
      // the abs. A lean of 10 degrees gives about 0.996 and fails.
      EXPECT_NEAR(std::abs(one.object().Rotation().w), 1, 0.001f) << "leans";
      EXPECT_EQ(one.GetAnimControl()->GetAlpha(), 1);
    }
    // A ride with neither of the two controllers is judged by ExpectAtRest alone.
    void ExpectFree() {
      ExpectAtRest(ride.state);
      if (auto* wheel = object->Get<FerrisWheelController>()) {
        EXPECT_EQ(wheel->GetOccupiedCabinAmount(), 0u);
      }
      if (auto* seesaw = object->Get<SeesawController>()) {
        EXPECT_TRUE(!seesaw->duckL.pet && !seesaw->duckR.pet);
      }
    }
    RideCase ride;
    Object* object = nullptr;
    float size = 1;
  };
};

TEST_P(Rides, TakePetsUpAndBringThemBack) {
  Session([&] {
    Playground room(GetParam(), data);
    room.SetOut();
    // Without this a pet that never got on would pass too, since it would be standing on the
    // ground anyway.
    EXPECT_TRUE(room.play.WaitUntil([&] { return room.pet->Position().y > 0.5f; }, 20)) << "never rode";
    EXPECT_TRUE(room.Finishes(*room.pet));
    EXPECT_TRUE(room.Finishes(*room.other));
    room.ExpectOnTheGround(*room.pet);
    room.ExpectOnTheGround(*room.other);
    room.ExpectFree();
  });
}

// The rounds take turns: of each three, the first lifts the sent pet, the second lifts the other
// one, and the third switches the whole ride off for half a second.
TEST_P(Rides, LoseTheirPetsAtAnyMoment) {
  Session([&] {
    Playground room(GetParam(), data);
    int brokenOff = 0;
    for (int round = 0; round < 15; ++round) {
      const float moment = Random::Range(0.5f, room.ride.longest);
      SCOPED_TRACE("round " + std::to_string(round) + ", " + std::to_string(moment) + " s");
      room.SetOut();
      room.play.Wait(moment);
      // Counts a round only if the pet was in the state of the ride at that moment. A moment
      // before or after it must end well too, but proves less, so at least 4 of the 15 have to
      // count.
      brokenOff += room.pet->GetCurrentState() == room.ride.state;
      if (round % 3 == 2) {
        room.object->SetActive(false);
        room.play.Wait(0.5f);
        room.object->SetActive(true);
      } else {  // one of them; the other goes on
        RoomPetBehaviour& taken = round % 3 == 0 ? *room.pet : *room.other;
        taken.OnPetPickUp();
        room.play.Wait(0.3f);
        taken.OnPetDown(false);
        room.play.Wait(1.5f);
        room.ExpectOnTheGround(taken);
      }
      EXPECT_TRUE(room.Finishes(*room.pet)) << EnumName(room.pet->GetCurrentState());
      EXPECT_TRUE(room.Finishes(*room.other)) << EnumName(room.other->GetCurrentState());
      room.play.Wait(0.5f);
      room.ExpectOnTheGround(*room.pet);
      room.ExpectOnTheGround(*room.other);
      room.ExpectFree();
    }
    EXPECT_GT(brokenOff, 3) << "hardly any ride was broken off: choose other moments";
  });
}

// Nobody rides then, whose end would open the ride again.
TEST_P(Rides, AnswerAfterAPetWasTakenBeforeItHadLanded) {
  Session([&] {
    Playground room(GetParam(), data);
    room.Calm();
    room.LookAt({0, 0, 0});
    room.PutAside(*room.pet, {-5, 0, 1});
    room.other->SetState(State::Disabled);
    room.play.Frames(10);
    room.play.DragTo(room.Body(*room.pet), room.OnScreen(room.object->Position() + Vec3(0, 1, 0)), 0.4f);
    // The case exists only while the pet is still on its way into place, so the test stops here if
    // that moment was missed.
    ASSERT_EQ(room.pet->GetCurrentState(), State::SnappingToAction);
    EXPECT_TRUE(room.PickUpAndPutDown());
    room.play.Wait(1);
    room.ExpectOnTheGround(*room.pet);
    room.ExpectFree();
  });
}

// The tests are named after the state and not after `name`, because GoogleTest allows no hyphen in
// such a name, as "ferris-wheel" has.
INSTANTIATE_TEST_SUITE_P(All, Rides,
                         testing::Values(RideCase{"ferris-wheel", State::FerrisWheel, 28}, RideCase{"seesaw", State::Seesaw, 18},
                                         RideCase{"tree-slide", State::TreeSlide, 8}),
                         [](const auto& one) { return EnumName(one.param.state); });
