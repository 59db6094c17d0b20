// Things in the player's hand: carried across the room, stood on the shelf, brought to a pet, and found where they were put.

#include "engine/input/hit.h"
#include "game/core/save/data_handler.h"
#include "game/things/map_item_data_controller.h"
#include "game/things/object_drag_controller.h"
#include "game/things/shelf.h"
#include "support/room.h"
#include "support/session.h"

namespace {

// Presses, carries and lets go of things with a simulated finger, and checks where they end up: in
// a place on the shelf, on the floor, or with a pet that comes to play. Hand holds the finger's
// three moves, and PlaceOnShelf() gives it a goal. Sessions that share the fixture's folder show
// what is still there after a restart. Further tests lift the pet itself, put things in awkward
// spots, and try whether a finger still reaches them.
class Carrying : public testing::Test {
 protected:
  const TemporaryFolder data{"carrying"};
};

struct Hand {
  Room& room;
  // Presses 50 pixels above the thing's own position and waits, since a short tap doesn't lift it.
  void Take(Component& thing) {
    room.play.Press(room.OnScreen(thing.object().Position()) + Vec2(0, 50));
    room.play.Wait(0.4f);
  }
  // Twenty small steps from where the finger is now, so that whatever follows it sees the way and
  // not just the end. The finger must be down already to carry anything.
  void Carry(Vec2 to) {
    const Vec2 from = engine::Pointer::Event().position;
    for (int i = 1; i <= 20; ++i) room.play.MoveTo(Lerp(from, to, static_cast<float>(i) / 20));
    room.play.Frames(5);
  }
  void Drop() {
    room.play.Release();
    room.play.Wait(0.5f);
  }
};

Vec2 PlaceOnShelf(Room& room, int index) {
  const auto& places = Shelf::instance->object().GetInChildren<ShelfCustomizableContainer>()->GetPlacePoints();
  return room.OnScreen(places.at(static_cast<std::size_t>(index))->Position()) + Vec2(0, 40);
}

}  // namespace

// Three sessions in one folder: things are put down, found again, and then found with a place
// number that the shelf doesn't have.
TEST_F(Carrying, AThingStandsWhereItWasPutAlsoAfterARestart) {
  Session([&] {
    Room room("DogRoom", true, data);
    Hand hand{room};
    auto& lamp = *Room::Activity(State::LavaLamp).Get<ObjectDragController>();
    auto& whale = *Room::Activity(State::WaterToy).Get<ObjectDragController>();
    lamp.object().SetPosition({36, 0, 2});
    whale.object().SetPosition({43, 0, 2});
    room.LookAt(Shelf::instance->object().Position());

    int taps = 0;
    lamp.OnClickEvent.Add(lamp, [&] { ++taps; });
    room.play.TapAt(room.OnScreen(lamp.object().Position()) + Vec2(0, 50));
    EXPECT_EQ(taps, 1);
    EXPECT_FALSE(lamp.IsHeld()) << "a tap lifted it";

    hand.Take(lamp);
    EXPECT_TRUE(lamp.IsDragging());
    EXPECT_FALSE(lamp.Get<engine::WalkObstacle>()->IsEnabled()) << "pets walk around a thing that is in the air";
    hand.Carry(PlaceOnShelf(room, 2));
    EXPECT_TRUE(lamp.IsInShelf());
    // From place 2 straight to place 1 without letting go: the last place under the finger counts.
    hand.Carry(PlaceOnShelf(room, 1));
    hand.Drop();
    EXPECT_EQ(Shelf::instance->GetShelfItem(lamp.Name())->shelfIndex, 1) << "it didn't follow the finger from board to board";
    EXPECT_FALSE(Room::Activity(State::LavaLamp).assignedPet);

    hand.Take(whale);
    // The lamp has place 1, so the whale must end up with another number.
    hand.Carry(PlaceOnShelf(room, 1));
    EXPECT_NE(Shelf::instance->GetShelfItem(whale.Name())->shelfIndex, 1) << "two things on one place";
    hand.Carry(room.OnScreen({44, 0, 3}));
    hand.Drop();
    EXPECT_FALSE(whale.IsInShelf());
    // Off the shelf, what being up there changed has to be undone: full size, on the floor, in the
    // pets' way again.
    EXPECT_EQ(whale.object().LocalScale(), Vec3(1));
    EXPECT_NEAR(whale.object().Position().y, 0, 1e-3);
    EXPECT_TRUE(whale.Get<engine::WalkObstacle>()->IsEnabled());
  });
  Session([&] {
    Room room("DogRoom", true, data);
    auto& lamp = *Room::Activity(State::LavaLamp).Get<ObjectDragController>();
    auto& whale = *Room::Activity(State::WaterToy).Get<ObjectDragController>();
    EXPECT_TRUE(lamp.IsInShelf());
    EXPECT_EQ(Shelf::instance->GetShelfItem(lamp.Name())->shelfIndex, 1);
    EXPECT_LT(lamp.object().LocalScale().x, 0.6f);
    EXPECT_FALSE(lamp.actionCollider->IsEnabled()) << "a pet can be dropped on a lamp up there";
    EXPECT_FALSE(Room::Activity(State::LavaLamp).CanPetBeAssigned()) << "pets want to play with it up there";
    EXPECT_FALSE(whale.IsInShelf());
    // Loosely compared, because it may settle a little beside the point where it was let go; the
    // check against the saved place below is the strict one.
    EXPECT_NEAR(whale.object().Position().x, 44, 1.5f);
    const Vec3 saved = Shelf::LoadShelfData(whale.Name())->pos;
    EXPECT_LT(glm::distance(whale.object().Position(), saved), 0.01f) << "things creep from visit to visit";
    // Set at the end of the session, so the next one loads 77 and must bring it back to a number
    // below 5.
    Shelf::instance->GetShelfItem(lamp.Name())->shelfIndex = 77;  // a shelf with more places, once
  });
  Session([&] {
    Room room("DogRoom", true, data);
    auto& lamp = *Room::Activity(State::LavaLamp).Get<ObjectDragController>();
    EXPECT_TRUE(lamp.IsInShelf());
    EXPECT_LT(Shelf::instance->GetShelfItem(lamp.Name())->shelfIndex, 5);
  });
}

TEST_F(Carrying, APetStaysBehindAQuickHandAndSwingsOutWhenItStops) {
  Session([&] {
    for (const bool grown : {false, true}) {
      Room room("DogRoom", grown, data / (grown ? "grown" : "small"));
      room.Gather(State::Eating);
      // The angles below have a sign that depends on which way the pet faces, so it is fixed
      // before the pet is moved to the right.
      room.pet->SetRotation(PetTypes::Rotation::Right);
      // How far its hind feet are ahead of its shoulders, over a second in which it does no more than dangle.
      engine::Skeleton& pose = room.pet->GetAnimControl()->GetSkeletonAnimation()->Pose();
      const auto lean = [&] { return pose.BoneAngle(pose.FindBone("body")); };
      const auto& drawing = room.pet->GetAnimControl()->object();
      const auto middle = [&] { return room.OnScreen(drawing.ToWorld(Vec3(pose.BonePosition(pose.FindBone("body")), 0))); };
      // taken is how far the body's middle lies from the finger before the pet is lifted.
      const Vec2 from = room.Body(*room.pet), taken = middle() - from;
      room.play.Press(from);
      room.play.MoveTo(from + Vec2(0, -40));
      room.play.Wait(3);
      // The finger is now 40 lower, at from + (0, -40); adding 40 takes the offset from there,
      // which must be within 25 pixels of taken.
      EXPECT_LT(glm::distance(middle() - from + Vec2(0, 40), taken), 25) << "it hangs beside the finger that holds it";
      const float still = lean();
      float least = kInfinity, most = -kInfinity;
      // 500 pixels in 20 steps, keeping the smallest angle; then 30 frames at rest, keeping the
      // largest. The swing must fall more than 10 below still and then pass it by more than 3.
      for (int i = 1; i <= 20; ++i) room.play.MoveTo(from + Vec2(25 * i, -40)), least = std::min(least, lean());
      for (int i = 0; i < 30; ++i) room.play.Frames(1), most = std::max(most, lean());
      EXPECT_LT(least, still - 10) << "its feet don't stay behind";
      EXPECT_GT(most, still + 3) << "it stops dead";
      room.play.Release();
      EXPECT_TRUE(room.play.WaitUntil([&] { return !room.pet->GetAnimControl()->GetSkeletonAnimation()->State().Current(5); }, 1))
          << "on the floor it hangs on";
    }
  });
}

TEST_F(Carrying, AThingIsBroughtToAPetWhichPlaysWithIt) {
  Session([&] {
    Room room("DogRoom", true, data);
    Hand hand{room};
    ActionControllerBase& toy = Room::Activity(State::LavaLamp);
    auto& lamp = *toy.Get<ObjectDragController>();
    room.Calm();
    lamp.object().SetPosition({35, 0, 2});
    room.PutAside(*room.pet, {40, 0, 2});
    room.LookAt({38, 0, 0});

    hand.Take(lamp);
    hand.Carry(room.Body(*room.pet));
    hand.Drop();
    EXPECT_EQ(room.pet->GetStateAfterWalking(), State::LavaLamp) << "nobody came";
    // Picking up the pet calls off its way to the lamp, which can then be dragged again.
    room.PickUpAndPutDown();
    EXPECT_TRUE(lamp.IsDragEnabled());

    // Who takes it away from a pet on its way there sends the pet home; who is playing keeps it.
    room.pet->SetWalkToAction(&toy);
    hand.Take(lamp);
    EXPECT_FALSE(room.pet->GetCurrentActionController());
    hand.Drop();
    room.pet->SetWalkToAction(&toy);
    EXPECT_TRUE(room.play.WaitUntil([&] { return room.pet->GetCurrentState() == State::LavaLamp; }, 8));
    hand.Take(lamp);
    EXPECT_FALSE(lamp.IsHeld());
    hand.Drop();
    EXPECT_TRUE(room.Finishes(*room.pet));
    EXPECT_TRUE(lamp.IsDragEnabled());

    // Something takes it out of the hand: the hand is free, and the room can be scrolled and touched again.
    hand.Take(lamp);
    lamp.DisableDrag();
    // The finger is still down here. The shared flag must be cleared by DisableDrag() itself, not
    // by letting go.
    EXPECT_FALSE(PickupObject::anyObjectIsClicked);
    hand.Drop();
    EXPECT_TRUE(CameraMovementController::CanMove());
    lamp.EnableDrag();
    hand.Take(lamp);
    EXPECT_TRUE(lamp.IsHeld());
  });
}

TEST_F(Carrying, AThingThatBelongsOnNoShelfIsFoundWhereItWasPut) {
  // The name and the flags are set before the thing's first frame, as its saved place goes by that
  // name.
  const auto make = [](Vec3 place) -> ObjectDragController& {
    auto& thing = *engine::Templates::Make("toys/big-ball")->Get<ObjectDragController>();
    thing.object().SetName("Wagon");
    thing.object().SetPosition(place);
    thing.isShelfItem = false;
    thing.saveAsMapItem = true;
    return thing;
  };
  Session([&] {
    Room room("DogRoom", true, data);
    ObjectDragController& wagon = make({35, 0, 2});
    room.play.Wait(0.5f);
    wagon.object().SetPosition({37, 0, 3});
    DataHandler::instance->SaveAllData();
    // The save keeps the last place it was put down at, 35, not the 37 where it is now.
    EXPECT_EQ(MapItemDataController::LoadMapItemData("Wagon")->lastPos.x, 35) << "it was moved, but not put down yet";
    wagon.SetProperlyPlaced();
  });
  Session([&] {
    Room room("DogRoom", true, data);
    ObjectDragController& wagon = make({35, 0, 2});
    room.play.Wait(0.5f);
    EXPECT_NEAR(wagon.object().Position().x, 37, 0.01f);
    EXPECT_NEAR(wagon.object().Position().z, 3, 0.01f);
  });
}

// What a child does: it puts the lamp right where pets eat, wash and sleep, into a corner, and before the arcade machine.
TEST_F(Carrying, WhereverAThingIsPutPetsStillGetToItAndToItsNeighbours) {
  Session([&] {
    Room room("DogRoom", true, data);
    Hand hand{room};
    ActionControllerBase& toy = Room::Activity(State::LavaLamp);
    auto& lamp = *toy.Get<ObjectDragController>();
    // Puts the pet 9 aside and the lamp at depth 1, grips it there and carries it by hand. The 50
    // pixels match those in Take(), so the lamp itself, not the finger, comes to the place.
    const auto putOn = [&](Vec3 place) {
      room.Calm();
      room.PutAside(*room.pet, {place.x + 9, 0, 1.5f});
      room.LookAt(place);
      lamp.object().SetPosition({place.x, 0, 1});
      hand.Take(lamp);
      hand.Carry(room.OnScreen(place) + Vec2(0, 50));
      hand.Drop();
    };
    for (const State care : {State::Eating, State::Drinking, State::Wc, State::Bathing, State::Sleeping, State::Arcade, State::LavaLamp}) {
      SCOPED_TRACE(EnumName(care));
      auto& activity = dynamic_cast<ActionWithObject&>(Room::Activity(care));
      // Where an activity has dynamic positions, the lamp goes on the first of them; otherwise on
      // the activity itself.
      putOn(activity.dynamicPositions.empty() ? activity.object().Position() : activity.dynamicPositions[0]->Position());
      const Vec3 stands = lamp.object().Position();
      for (ActionControllerBase* one : {&toy, static_cast<ActionControllerBase*>(&activity)}) {
        if (one->actionType == State::Arcade) continue;  // it opens a panel
        room.PutAside(*room.pet, {stands.x + 6, 0, 1.5f});
        room.pet->SetWalkToAction(one);
        EXPECT_TRUE(room.play.WaitUntil([&] { return room.pet->GetCurrentState() == one->actionType; }, 15))
            << one->Name() << " with the lamp at " << stands.x << " " << stands.z;
        EXPECT_TRUE(room.Finishes(*room.pet));
      }
    }
  });
}

// Names from the root down, joined by slashes; the recursion ends at an object without a parent.
std::string PathOf(const Object& object) { return (object.Parent() ? PathOf(*object.Parent()) + "/" : "") + object.Name(); }

// PLACES=40 puts everything down as often in each room.
TEST_F(Carrying, WhereverAThingIsPutAFingerTakesItAgain) {
  const char* wish = std::getenv("PLACES");
  for (const char* scene : {"DogRoom", "CatRoom", "BunnyRoom"})
    Session([&] {
      Room room(scene, false, data / scene);
      room.pet->object().SetActive(false);
      const auto things = engine::Scenes::Active().GetAll<ObjectDragController>();
      const Vec3 from = WalkBoundsManager::instance->from->Position(), to = WalkBoundsManager::instance->to->Position();
      int places = 0, lost = 0;
      for (int round = 0; round < (wish ? std::atoi(wish) : 8); ++round) {
        for (ObjectDragController* thing : things) {
          // All things are placed first and tried afterwards, as a later one may come to stand in
          // front of an earlier one.
          thing->SetInMotion();
          thing->object().SetPosition({Random::Range(from.x, to.x), 0, Random::Range(from.z, to.z)});
          thing->PlaceObject();
          room.play.Wait(0.6f);  // it slides to its place
        }
        for (ObjectDragController* thing : things) {
          room.LookAt(thing->object().Position());
          std::set<std::string> before;
          const auto isTaken = [&](Vec2 part) {
            const Box3 plate = thing->dragCollider->Bounds();
            // part runs from about -1 to 1 over the width and height of the plate, and the depth
            // follows the height, so (0, 1) is the middle of the edge with the largest y and z.
            const Vec3 place = plate.Center() + plate.Size() * 0.5f * Vec3(part, part.y);
            const Object* touched = engine::HitWorld(room.OnScreen(place)).object;
            if (touched == &thing->dragCollider->object()) return true;
            if (touched) before.insert(PathOf(*touched));
            return false;
          };
          // 9 * 9 = 81 points, and 4 * 0.24 = 0.96 keeps the outermost just inside the edge.
          int reached = 0;
          for (int x = -4; x <= 4; ++x)
            for (int y = -4; y <= 4; ++y) reached += isTaken(Vec2(x, y) * 0.24f);
          ++places;
          // Eight points, about a tenth, are enough for a finger to find it.
          if (reached >= 8) continue;
          ++lost;
          const Vec3 at = thing->object().Position();
          ADD_FAILURE() << thing->Name() << " at " << at.x << " " << at.z << ": " << reached << " of 81 points, behind "
                        << testing::PrintToString(before);
        }
      }
      std::printf("%s: %d places, %d out of reach\n", scene, places, lost);
    });
}

// Compares heights on the screen: the button must lie above both eyes, first where the pet stands
// and then while it is held.
TEST(BirthdayButton, LeavesTheFaceOfEveryPetFreeAlsoWhileItIsHeld) {
  for (const char* scene : {"DogRoom", "CatRoom", "BunnyRoom"})
    for (const int age : {0, 1, 4}) {
      const TemporaryFolder data("faces");
      SCOPED_TRACE(scene + std::string(", age ") + std::to_string(age));
      Session([&] {
        Room room(scene, age > 0, data);
        if (age > 0) room.pet->SetAge(0, age);
        PetUiModule& above = *room.pet->GetUiModule();
        const auto isOver = [&](const char* eye) {
          auto& body = *room.pet->GetAnimControl()->GetSkeletonAnimation();
          const Vec3 place = body.object().ToWorld(Vec3(body.Pose().BonePosition(body.Pose().FindBone(eye)), 0));
          return room.OnScreen(above.transitionButton->Rectangle()->WorldCorners()[0]).y > room.OnScreen(place).y;
        };
        const auto seesFace = [&] {
          // Switched on anew for each look, then given two frames to find its place over the pet.
          above.EnableTransitionButton();
          room.play.Frames(2);
          return above.IsTransitionButtonActive() && isOver("eye-near") && isOver("eye-far");
        };
        room.Gather(State::Drinking);
        EXPECT_TRUE(seesFace());
        room.play.Press(room.Body(*room.pet));
        room.play.Wait(1);
        // Without this the second look might be at a pet that was never lifted.
        ASSERT_EQ(room.pet->GetCurrentState(), State::Dragged);
        EXPECT_TRUE(seesFace()) << "held";
      });
    }
}
