// Pets and who they like: the finger that strokes them at the front edge of the picture, and each other.

#include "game/room/company/close_up_wrapper.h"
#include "support/room.h"
#include "support/session.h"

// Puts two pets into a room and checks the states they enter and leave, as a pet that never gets
// free again would be lost for play. One test drags them to the lower rim, where they go into a
// close-up that ends by a stroke, by waiting or by the camera looking away. The other sends them
// to a shared meeting and interrupts it at several moments. Both tests place pets and camera anew
// before a scene, because the distances decide what happens.
class Company : public testing::Test {
 protected:
  const TemporaryFolder data{"company"};

  // Pulls the pet to the lower edge of the picture.
  static void BringNear(Room& room, RoomPetBehaviour& pet) {
    // The finger keeps its x, so the pet moves straight down to 15 above the lower edge.
    const Vec2 from = room.Body(pet);
    room.play.Press(from);
    room.play.Wait(0.15f);
    room.play.MoveTo({from.x, 15});
    room.play.Wait(0.15f);
    room.play.Release();
  }
  static std::string Shows(RoomPetBehaviour& pet) { return pet.GetAnimControl()->GetCurrentAnimationName(); }
};

TEST_F(Company, APetAtTheRimWaitsForOneStroke) {
  Session([&] {
    Room room("CatRoom", false, data, false);
    room.Invite(true);
    room.Calm();
    room.LookAt({-20, 0, 0});
    room.PutAside(*room.pet, {-22, 0, 2});
    room.PutAside(*room.other, {-18, 0, 2});
    room.play.Frames(10);
    // The second pet is brought while the first is still in its close-up, so they have to find
    // places side by side.
    for (RoomPetBehaviour* pet : {room.pet, room.other}) {
      BringNear(room, *pet);
      EXPECT_TRUE(room.play.WaitUntil([&] { return Shows(*pet) == pet->animNames.closeUp.idle1; }, 5)) << Shows(*pet);
      EXPECT_GT(room.Body(*pet).y, 0) << "its paws and chest are below the picture";
    }
    EXPECT_GT(glm::distance(room.pet->Position(), room.other->Position()), 1.5f) << "one in front of the other";
    // Two pets have snapped by now, yet the value stays at 1: it marks the discovery and doesn't
    // count close-ups.
    EXPECT_EQ(SavedStats::GetStat(Stats::CLOSE_UP_SNAP_DISCOVERED, 0), 1);

    room.play.Wait(3);
    EXPECT_EQ(room.pet->GetCurrentState(), State::Closeup) << "went away by itself";
    const Vec2 head = room.OnScreen(room.pet->Position() + Vec3(0, 1.8f, 0));
    room.play.DragTo(head, head + Vec2(60, 10), 0.4f);
    EXPECT_EQ(room.pet->GetCurrentState(), State::Closeup) << "was picked up in place of stroked";
    EXPECT_TRUE(room.Finishes(*room.pet));
    room.ExpectOnTheFloor(*room.pet);

    room.play.Wait(1);  // the other one has waited long by now
    EXPECT_EQ(room.other->GetCurrentState(), State::Closeup);
    EXPECT_TRUE(room.play.WaitUntil([&] { return room.IsFree(*room.other); }, 12)) << "waits for ever";
    room.PutAside(*room.other, {-18, 0, 2});
    room.play.Frames(10);
    BringNear(room, *room.other);
    room.play.Wait(3);
    // The camera goes from x = -20 to 10. That ends the close-up within 5 seconds, where mere
    // waiting may take up to 12 more.
    room.LookAt({10, 0, 0});  // nobody is there to stroke the other one
    EXPECT_TRUE(room.play.WaitUntil([&] { return room.IsFree(*room.other); }, 5));
    room.ExpectOnTheFloor(*room.other);
    EXPECT_TRUE(engine::Scenes::Active().GetAll<CloseUpController>().empty());
    EXPECT_TRUE(CameraMovementController::CanMove());
  });
}

TEST_F(Company, TwoGrownPetsMeetAndPartAgain) {
  Session([&] {
    Room room("BunnyRoom", true, data, false);
    room.Invite(true);
    ActionControllerBase& meetup = Room::Activity(State::InteractingWithPets);
    engine::Scenes::Active().Find("Toys/Company/Close Up")->Destroy();  // pets are put down at the front edge
    const auto begin = [&] {
      room.Calm();
      room.LookAt({-20, 0, 0});
      room.PutAside(*room.pet, {-23, 0, 2});
      room.PutAside(*room.other, {-17, 0, 1.5f});
      room.play.Frames(10);
      // A pet that has just met somebody takes no part in a new meeting, as the try without this
      // line shows further down. Each round therefore sets the time back to a long one.
      room.other->timeSinceLastInteractionWithPets = 100;
      room.pet->SetWalkToAction(&meetup);
    };
    const auto areFree = [&] { return room.IsFree(*room.pet) && room.IsFree(*room.other); };
    begin();
    const auto talk = [&] { return room.pet->GetAnimControl()->GetCurrentAnimationName(1).find("talkingHead") != std::string::npos; };
    EXPECT_TRUE(room.play.WaitUntil(talk, 10));
    EXPECT_LT(std::abs(room.pet->Position().z - room.other->Position().z), 0.6f);
    EXPECT_TRUE(room.play.WaitUntil(areFree, 9));

    room.pet->SetWalkToAction(&meetup);  // the other one has just met somebody
    room.play.Frames(3);
    EXPECT_TRUE(areFree());

    for (const float moment : {0.3f, 1.5f, 4.0f, 7.0f}) {  // on the way, and while they talk
      SCOPED_TRACE(moment);
      begin();
      room.play.Wait(moment);
      EXPECT_TRUE(room.PickUpAndPutDown());
      // Lifting one pet has to free its partner too, which would otherwise stay in a meeting with
      // nobody.
      room.play.Wait(1);
      EXPECT_TRUE(areFree()) << EnumName(room.other->GetCurrentState());
      room.ExpectOnTheFloor(*room.pet);
      room.ExpectOnTheFloor(*room.other);
    }
  });
}
