// Rooms with many pets, and long ones: who asks is heard, and nobody is gone for long.

#include "support/room.h"
#include "support/session.h"

// Fills rooms with pets, or puts long ways between pet, thing and player, and then checks over
// simulated time what the pets do. The tests run their rooms inside a Session and keep the saves
// in the fixture's temporary folder; InviteEverybody and Asking serve the crowded case.
class FullHouse : public testing::Test {
 protected:
  static void InviteEverybody(Room& room, bool grown) {
    for (const Ref<Object>& friendly : engine::Scenes::Active().Find("Friends")->Children()) friendly->SetActive(true);
    room.play.Frames(5);
    room.SetStage(grown);
    room.Calm();
  }
  static int Asking() {
    const auto pets = RoomPetBehaviour::PetsInRoom();
    return static_cast<int>(std::count_if(pets.begin(), pets.end(), [](auto* pet) { return pet->GetUiModule()->NeedTagIsActive(); }));
  }
  const TemporaryFolder data{"full-house"};
};

TEST_F(FullHouse, YoungPetsAskInTurn) {
  Session([&] {
    Room room("DogRoom", false, data);
    InviteEverybody(room, false);
    ASSERT_GE(RoomPetBehaviour::PetsInRoom().size(), 6u);
    // Turns the pointer to the toilet need into its index in the pet's own list, so that the whole
    // crowd has the same wish next.
    for (RoomPetBehaviour* pet : RoomPetBehaviour::PetsInRoom())
      pet->SetNextNeedStats(static_cast<int>(pet->GetNeed(State::Wc) - pet->needs.data()));
    RoomPetBehaviour::TestAskNeed();
    std::set<RoomPetBehaviour*> helped;
    for (int second = 0; second < 240 && helped.size() < 4; ++second) {
      room.play.Wait(1);
      // However many pets have the same wish, at most three may show a bubble at a time. The set
      // below holds different pets, so one that goes twice doesn't pass for two.
      ASSERT_LE(Asking(), 3);
      for (RoomPetBehaviour* pet : RoomPetBehaviour::PetsInRoom()) {
        if (pet->GetCurrentState() == State::Wc) helped.insert(pet);
        if (second % 3 == 0 && pet->GetUiModule()->NeedTagIsActive()) room.TapOn(*pet->GetUiModule()->needTagHolder);
      }
    }
    EXPECT_GE(helped.size(), 4u) << "whose turn never came";
  });
}

// The player has gone to fetch a drink.
TEST_F(FullHouse, WhoIsNotHeardPlaysOnAndAsksAgain) {
  Session([&] {
    Room room("CatRoom", false, data);
    room.Gather(State::Eating);
    // Opens the box to random choice, so that the pet has something to do while its wish goes
    // unheard.
    Room::Activity(State::Box).actionAccessType = ActionControllerBase::ActionAccessType::Randomizable;
    room.Wish(State::Eating);
    bool plays = false, asksAgain = false;
    Vec3 stands = room.pet->Position();
    int still = 0, longest = 0;
    for (int second = 0; second < 120 && !asksAgain; ++second) {
      room.play.Wait(1);
      plays |= room.pet->GetCurrentState() == State::Box;
      // The first bubble doesn't count: asking again is accepted once the pet has been seen in the
      // box.
      asksAgain = plays && room.pet->GetUiModule()->NeedTagIsActive();
      // Compares with the place a second ago; a move of more than 0.01 starts the count of still
      // seconds anew.
      still = glm::distance(std::exchange(stands, room.pet->Position()), room.pet->Position()) > 0.01f ? 0 : still + 1;
      longest = std::max(longest, still);
    }
    EXPECT_TRUE(asksAgain) << "played: " << plays;
    EXPECT_LE(longest, 25) << "stood still";
  });
}

// The toilet is at one end of the room, the dog and the player are at the other. Then the player looks elsewhere.
TEST_F(FullHouse, NobodyIsGoneForLong) {
  Session([&] {
    Room room("DogRoom", false, data);
    room.Calm();
    room.LookAt({52, 0, 0});
    room.PutAside(*room.pet, {51, 0, 2});
    room.Wish(State::Wc);
    ASSERT_TRUE(room.play.WaitUntil([&] { return room.pet->GetUiModule()->NeedTagIsActive(); }, 2));
    room.TapOn(*room.pet->GetUiModule()->needTagHolder);
    EXPECT_TRUE(room.play.WaitUntil([&] { return room.pet->GetCurrentState() == State::Wc; }, 12)) << room.pet->Position().x;
    EXPECT_TRUE(room.Finishes(*room.pet));

    const auto isSeen = [&] {
      const float x = Camera::Main()->WorldToViewport(room.pet->Position()).x;
      return x > 0 && x < 1;
    };
    // From 50 to 0 and on to 30 the view jumps far, and each time the pet has 8 seconds to be in
    // the picture.
    for (const float place : {50.0f, 0.0f, 30.0f}) {
      room.LookAt({place, 0, 0});
      EXPECT_TRUE(room.play.WaitUntil(isSeen, 8)) << place;
    }
  });
}

TEST_F(FullHouse, WhoWandersKeepsAwayFromThings) {
  Session([&] {
    Room room("CatRoom", false, data);
    room.Gather(State::Eating);
    const Vec3 bowl = Room::Activity(State::Eating).object().Position();
    int near = 0;
    for (int walk = 0; walk < 40; ++walk) {
      room.pet->SetToIdle(true);
      room.pet->RandomizeWalkTarget();
      room.play.Frames(10);
      // A target counts when it is less than 1.5 to either side of the bowl and has the smaller z.
      // Three of 40 are tolerated, since the targets are random.
      near += std::abs(room.pet->agent->Destination().x - bowl.x) < 1.5f && room.pet->agent->Destination().z < bowl.z;
    }
    EXPECT_LE(near, 3) << "stands before the bowl";
  });
}

TEST_F(FullHouse, NobodyStaysBehindAButton) {
  Session([&] {
    Room room("DogRoom", true, data);
    room.Calm();
    room.LookAt({0, 0, 0});
    const Vec2 button = room.play.ScreenPlace("HUD/Frame/Map");
    // At a fixed depth the screen position grows evenly with x, so two measured points give the
    // scale. If 0 is seen at 960, one unit is 100 pixels and the button is at 1760, the pet goes
    // to x = 8.
    const float middle = room.OnScreen({0, 0, 1}).x, unit = room.OnScreen({1, 0, 1}).x - middle;
    room.PutAside(*room.pet, {(button.x - middle) / unit, 0, 1});
    const auto isSeen = [&] { return std::abs(room.OnScreen(room.pet->Position()).x - button.x) > 90; };
    ASSERT_FALSE(isSeen());
    EXPECT_TRUE(room.play.WaitUntil(isSeen, 8));
  });
}

// Its wish would go behind the buttons at the picture's upper edge.
TEST_F(FullHouse, TheWishOfAPetInTheAirIsSeen) {
  Session([&] {
    Room room("DogRoom", false, data);
    room.Gather(State::Eating);
    room.Wish(State::Eating);
    Object& wish = *room.pet->GetUiModule()->needTagHolder;
    ASSERT_TRUE(room.play.WaitUntil([&] { return wish.IsActive(); }, 3));
    // Noted before the drag, because the bubble has to be back at exactly this place once the pet
    // is down.
    const Vec2 rest = wish.Rectangle()->position, from = room.Body(*room.pet);
    room.play.Press(from);
    room.play.Wait(0.4f);
    room.play.MoveTo(from + Vec2(0, 40));
    room.play.Wait(0.2f);
    room.play.MoveTo({960, 1000});
    room.play.Wait(1.5f);
    ASSERT_EQ(room.pet->GetCurrentState(), State::Dragged);
    ASSERT_TRUE(wish.IsActive());
    EXPECT_LT(room.OnScreen(wish.Rectangle()->WorldCorners()[1]).y, 1080 * 0.9f);
    room.play.MoveTo({960, 200});
    room.play.Release();
    room.play.Wait(1);
    EXPECT_EQ(wish.Rectangle()->position, rest);
  });
}

TEST_F(FullHouse, WhoWalksToAndFroLooksWhereItGoes) {
  for (const char* scene : {"DogRoom", "CatRoom", "BunnyRoom"})
    Session([&] {
      Room room(scene, false, data / scene);
      const Vec3 start = room.pet->Position();
      // The targets are counted from the start, so the second walk turns the pet round and the
      // third turns it back.
      for (const float way : {4.0f, -4.0f, 4.0f}) {
        room.pet->SetToIdle(true);
        room.pet->SetState(State::Walking);
        room.pet->WalkToTarget(start + Vec3(way, 0, 0));
        room.play.Wait(1.2f);
        const auto& drawing = room.pet->GetAnimControl()->object();
        engine::Skeleton& pose = room.pet->GetAnimControl()->GetSkeletonAnimation()->Pose();
        // Taken to world space, because a mirrored drawing wouldn't show in the bones' own x.
        const auto at = [&](const char* bone) { return drawing.ToWorld(Vec3(pose.BonePosition(pose.FindBone(bone)), 0)).x; };
        const float speed = room.pet->agent->Velocity().x;
        EXPECT_GT(speed * way, 0) << scene << " doesn't walk";
        // The same sign means facing the way it goes: at speed -2 with the head 1 to the left of
        // the body, -1 * -2 is positive.
        EXPECT_GT((at("head") - at("body")) * speed, 0) << scene << " walks backwards";
      }
    });
}

// Only dogs give the first lesson, which keeps player and puppy together.
TEST_F(FullHouse, OtherRoomsAreOpenFromTheBeginning) {
  Session([&] {
    engine::Driver play({.draw = false, .scene = "CatRoom", .seed = 5, .data = data});
    play.Wait(2);
    // The bound for walking and the limit of the camera have to be open together, or one of the
    // two would stay behind.
    EXPECT_GT(WalkBoundsManager::instance->to->Position().x, 50);
    EXPECT_GT(CameraMovementController::instance->initMaxX, 50);
  });
}
