// What is a tap to a child: a short or a long press, a finger that slips by a few millimetres, a thumb that has slipped and rests on the
// glass meanwhile. Whatever can be tapped has to answer to all of them, each time.

#include <set>

#include "engine/input/inject.h"
#include "engine/sound/overheard.h"
#include "game/core/panels/panels_controller.h"
#include "game/core/session/scenes_management.h"
#include "game/minigames/bubble_shooter/level_manager.h"
#include "game/minigames/find_bunnies/camera_movement_controller.h"
#include "game/minigames/find_bunnies/level_manager.h"
#include "game/room/toys/ball_controller.h"
#include "game/room/toys/mini_ball.h"
#include "game/things/object_drag_controller.h"
#include "support/long_frame.h"
#include "support/match2_player.h"
#include "support/room.h"
#include "support/session.h"

namespace {

// Touches things in many ways and looks for what must follow: a hop, a sound, another scene, a
// panel, one ball or bunny less. Most tests run through rows of kTouchings and hand each to Tap,
// which lays the thumb down first if the row wants it, then asks where the target is and plays the
// finger. The last two tests leave Tap aside: one taps the board while it takes no input, the
// other throws a ball with frames of different lengths. The finger keeps pointer 1 even when there
// is no thumb, so the two are never mixed up.
constexpr int kThumb = 0, kFinger = 1;

// One way to touch. The slip is relative, so that it means the same on each screen: 0.02 is 20
// pixels where the height is 1000.
struct Touching {
  float seconds, slip;  // as a part of the screen's height
  bool thumbRests;
};
// The order matters, because some tests choose rows by index: the last three are the long press
// without a thumb and the two with one. Put new rows before them and adapt those indices.
constexpr Touching kTouchings[] = {{0.05f, 0, false},    {0.05f, 0.02f, false}, {0.15f, 0.02f, false},
                                   {0.3f, 0.02f, false}, {0.15f, 0.02f, true},  {0.3f, 0.02f, true}};
std::string Words(const Touching& one) {
  return engine::Format("{0:F2} s, slipping by {1:F2}{2}", one.seconds, one.slip, one.thumbRests ? ", with a thumb on the glass" : "");
}

// The thumb may have moved the view, so the place is asked for then.
void Tap(engine::Driver& play, const Touching& touching, const std::function<Vec2()>& place) {
  if (touching.thumbRests) {
    // The thumb comes down at x 700 and slides on in six steps of 10 to 760, so it has visibly
    // slipped before it rests.
    for (int i = 0; i <= 6; ++i) play.Press(Vec2(700, 1030) + Vec2(10, 0) * static_cast<float>(i), kThumb);
    play.Wait(0.4f);
  }
  const Vec2 at = place();
  // Counted in sixtieths of a second: 0.05 s gives 3 steps, 0.15 s gives 9 and 0.3 s gives 18.
  const int steps = static_cast<int>(std::lround(touching.seconds * 60));
  const Vec2 way(-touching.slip * engine::Screen::Size().y, 0);
  play.Press(at, kFinger);
  // The last step reaches the whole slip: with 3 steps the finger is moved to a half and then to
  // the full way. With fewer than 2 steps the loop doesn't run, so nothing is divided by zero.
  for (int i = 1; i < steps; ++i) play.MoveTo(at + way * (static_cast<float>(i) / static_cast<float>(steps - 1)), kFinger);
  // The finger lifts while the thumb is still down, so the tap has to count without waiting for an
  // empty glass.
  play.Release(kFinger);
  if (touching.thumbRests) play.Release(kThumb);
}

// What is heard, but for the knock of a tap on nothing and the birds outside.
class Ear {
 public:
  // The callback holds a pointer to this object, so an Ear has to stay where it was made while it
  // listens.
  Ear() {
    engine::Overheard::onClip.Add(life_, [this](const AudioSource&, const AudioClip& clip) {
      if (clip.name != "VQ-item-on-shelf" && !clip.name.starts_with("VQ-little-bird")) heard_.insert(clip.name);
    });
  }
  // Hands over what was heard since the last call and begins anew. A call whose result is dropped
  // just clears the memory.
  std::set<std::string> Listen() { return std::exchange(heard_, {}); }

 private:
  std::set<std::string> heard_;
  engine::Tracked life_;
};

// For the tests that start a driver themselves: the play button has to be out of the way before
// anything in the scene can be tapped. The waits leave time for it to appear and to go.
void BeginToPlay(engine::Driver& play) {
  play.Wait(1.6f);
  play.Tap("Club/Frame/Bar/PlayButton");
  play.Wait(1);
}

// The parameter is the name of the room's scene.
class TapsIn : public testing::TestWithParam<const char*> {
 protected:
  const TemporaryFolder data{"taps"};
};
class Taps : public testing::Test {
 protected:
  const TemporaryFolder data{"taps"};
};

}  // namespace

TEST_P(TapsIn, EveryToyDoesItsThingHoweverItIsTapped) {
  Session([&] {
    Room room(GetParam(), true, data);
    room.Calm();
    room.pet->SetState(State::Disabled);  // has no time
    Ear ear;
    // The ball has to stay at the front, because the check below knows it by that place: it must
    // hop, while for the others a shot or a sound is enough.
    std::vector<Activity*> toys{engine::Scenes::Active().Get<BallController>()};
    for (Toy* toy : engine::Scenes::Active().GetAll<Toy>()) toys.push_back(toy);
    for (Activity* toy : toys) {
      SCOPED_TRACE(toy->Name());
      const Vec3 stood = toy->object().Position();
      const auto* drag = toy->Get<ObjectDragController>();
      // What is tapped is the area that really listens: the toy's own if it can't be dragged,
      // otherwise the click area of its drag controller, or the drag area where there is no click
      // area.
      const Ref<Collider>& area = !drag                 ? dynamic_cast<Toy&>(*toy).clickCollider
                                  : drag->clickCollider ? drag->clickCollider
                                                        : drag->dragCollider;
      // The pet is put 12 to the side, so that it doesn't stand before the toy: from x 35 to 23,
      // from x 20 to 32.
      room.pet->SetPosition(stood + Vec3(stood.x > 30 ? -12 : 12, 0, 0));
      room.LookAt(stood);
      for (const Touching& one : kTouchings) {
        SCOPED_TRACE(Words(one));
        // The last touch has to be over before the next one is judged. Its balls are then
        // destroyed and its sounds dropped, or they would count as an answer to this tap.
        room.play.Wait(2.5f);
        for (MiniBall* ball : engine::Scenes::Active().GetAll<MiniBall>()) ball->object().Destroy();
        ear.Listen();
        Tap(room.play, one, [&] { return room.OnScreen(area->Bounds().Center()); });
        room.play.Wait(0.2f);
        // The hop is measured after 0.2 s, while the toy may still be in the air; shots and sounds
        // have the whole second.
        const bool hops = toy->object().Position().y > stood.y + 0.5f;
        room.play.Wait(0.8f);
        const bool hasShot = !engine::Scenes::Active().GetAll<MiniBall>().empty();
        const bool sounds = !ear.Listen().empty();
        EXPECT_TRUE(hops || (toy != toys.front() && (hasShot || sounds))) << "it is dead";
        const Vec3 way = toy->object().Position() - stood;
        // Height is left out, as a hop is no carrying off.
        EXPECT_LT(glm::length(Vec2(way.x, way.z)), 0.05f) << "it was carried off";
        // Left open, it would lie over the toys that are tapped next.
        PanelsController::instance->SetMiniGamesPanel(false);  // the arcade machine's
      }
    }
  });
}

INSTANTIATE_TEST_SUITE_P(Rooms, TapsIn, testing::Values("DogRoom", "CatRoom", "BunnyRoom"),
                         [](const auto& one) { return std::string(one.param); });

TEST_F(Taps, OpenTheHousesOfTheVillage) {
  Session([&] {
    engine::Driver play({.draw = false, .scene = "MainMap", .seed = 5, .data = data});
    BeginToPlay(play);
    for (const Touching& one : kTouchings) {
      SCOPED_TRACE(Words(one));
      Tap(play, one, [&] { return play.ScreenPlace("Houses/Dogs/Building/Look/Button"); });
      EXPECT_TRUE(play.WaitUntil([] { return engine::Scenes::Active().Name() == "DogRoom"; }, 10));
      // Back to the map for the next way of touching. The play button was needed just once, at the
      // start.
      ScenesManagement::instance->LoadScene(Scenes::MainMap, false);
      play.Wait(2);
    }
  });
}

TEST_F(Taps, OpenABedOfTheGardenAndChooseASeed) {
  Session([&] {
    engine::Driver play({.draw = false, .scene = "Sanctuary", .seed = 5, .data = data});
    BeginToPlay(play);
    PlayerController::instance->IncreaseMoney(100, false);
    const auto isOpen = [&] { return play.Find("Seed Shop/Panel")->IsActiveInHierarchy(); };
    for (int bed = 1; bed <= 3; ++bed) {
      // Beds 1, 2 and 3 take rows 3, 4 and 5: the long press alone and both touches with a thumb.
      const Touching& one = kTouchings[2 + bed];
      SCOPED_TRACE(Words(one));
      const std::string name = "Beds/" + std::to_string(bed);
      // The bed has to be in the picture before its place on the screen is of any use.
      CameraMovementController::instance->UpdateHorizontalPosition(play.Find(name)->Position().x);
      play.Wait(1);
      Tap(play, one, [&] { return Vec2(Camera::Main()->WorldToScreen(play.Find(name)->Position())); });
      EXPECT_TRUE(isOpen());
      play.Wait(1);
      // The card is touched in the same way as the bed, and the panel's closing tells that the
      // choice was taken.
      Tap(play, one, [&] { return play.ScreenPlace("Seed Shop/Panel/Cards/Corn"); });
      EXPECT_FALSE(isOpen());
      play.Wait(2);
    }
  });
}

TEST_F(Taps, OfAThumbThatHasSlippedLeaveTheOtherHandItsBunnies) {
  Session([&] {
    engine::Driver play({.draw = false, .scene = "FindBunnies", .seed = 3, .data = data});
    BeginToPlay(play);
    auto& game = *FindBunnies::LevelManager::instance;
    // Counted beforehand, because the list gets shorter with each bunny that is found.
    const int bunnies = static_cast<int>(game.BunniesInLevel().size());
    for (int i = 0; i < bunnies; ++i) {
      // Goes through rows 5, 4, 3 and again 5, so two of three bunnies are tapped with a thumb on
      // the glass.
      const Touching& one = kTouchings[5 - i % 3];
      SCOPED_TRACE(Words(one));
      const std::size_t left = game.BunniesInLevel().size();
      // Held by a Ref of its own: after the tap, the front of the list is another bunny.
      const Ref<FindBunnies::Bunny> bunny = game.BunniesInLevel().front();
      FindBunnies::CameraMovementController::instance->MoveCameraToBunny(*bunny);
      play.Wait(2);
      Tap(play, one, [&] { return Vec2(Camera::Main()->WorldToScreen(bunny->hintParticles->Position())); });
      play.Wait(4);
      EXPECT_EQ(game.BunniesInLevel().size(), left - 1);
    }
  });
}

TEST_F(Taps, ThrowABallAlsoAfterAPauseThatBrokeADragOff) {
  Session([&] {
    engine::Driver play({.draw = false, .scene = "BubbleShooter", .seed = 3, .data = data});
    BeginToPlay(play);
    auto& game = *MiniGames::BubbleShooter::LevelManager::instance;
    const Vec2 middle = engine::Screen::Size() * Vec2(0.5f, 0.4f);
    // A drag of 180 pixels is under way when the pause comes, and the finger lifts during the
    // pause. The drag must leave nothing behind that would spoil the taps after it.
    play.Press(middle);
    for (int i = 1; i < 10; ++i) play.MoveTo(middle + Vec2(20, 0) * static_cast<float>(i));
    game.OnPause();
    play.Frames(5);
    play.Release();
    game.OnResume();
    play.Wait(0.5f);  // until then it could be a second tap on the button
    for (const Touching& one : kTouchings) {
      SCOPED_TRACE(Words(one));
      const int balls = game.BallsLeft();
      Tap(play, one, [&] { return middle; });
      play.Wait(1);
      // Exactly one ball less, also with a thumb down: its touch must not throw a second one.
      EXPECT_EQ(game.BallsLeft(), balls - 1);
    }
  });
}

TEST_F(Taps, OnFoodsThatWaitForOthersToFallAreKept) {
  Session([&] {
    engine::Driver play({.draw = false, .scene = "Match2", .seed = 3, .data = data});
    BeginToPlay(play);
    const auto& board = Match2Player::Board();
    const auto isReady = [&] { return Match2Player::Best() != nullptr; };
    for (int round = 0; round < 3; ++round) {
      EXPECT_TRUE(play.WaitUntil(isReady, 5));
      const int turns = board.turnsLeft;
      play.TapAt(Match2Player::OnScreen(*Match2Player::Best()));
      EXPECT_EQ(board.turnsLeft, turns - 1);
      // The board is locked now, so the next tap comes at a time when it can't be carried out at
      // once.
      EXPECT_FALSE(board.inputAllowed);
      // The lowest ones stay where they are.
      const Match2::Tile* next = nullptr;
      for (const auto& tile : board.CurrentTiles())
        for (const auto& other : board.CurrentTiles())
          if (tile->IsNormal() && tile->type == other->type && tile->IsNeighbour(*other) && tile->lineIndex == other->lineIndex &&
              (!next || tile->lineIndex > next->lineIndex))
            next = tile.get();
      // Without such a pair there is nothing to tap early, and the round has tested the first tap
      // alone.
      if (!next) continue;
      play.TapAt(Match2Player::OnScreen(*next));
      // The turn is used up later, without another touch: the tap was remembered until the foods
      // had fallen.
      EXPECT_TRUE(play.WaitUntil([&] { return board.turnsLeft == turns - 2; }, 3)) << "the second tap was swallowed";
    }
  });
}

// The finger reaches the ball, goes and lifts within a few frames of a slow tablet.
TEST_F(Taps, AreNoFlicksAndFlicksThrowAtAnyFrameRate) {
  Session([&] {
    Room room("DogRoom", true, data);
    auto& ball = dynamic_cast<BallController&>(Room::Activity(State::InteractingWithBall));
    auto& thing = *ball.objectDragController;
    const auto at = [&] { return ball.object().Position(); };
    room.Gather(State::InteractingWithBall);
    room.pet->SetState(State::Disabled);
    // The gesture lasts 0.1 s each time, cut into six frames of 1/60 s, two of 3/60 s or a single
    // one of 6/60 s. In the last case all moves and the lifting fall into one frame.
    for (const int frames : {1, 3, 6}) {
      SCOPED_TRACE(frames);
      // Lifted, moved and placed again in this order, so that each throw starts from the same spot
      // with the ball properly put down.
      thing.SetInMotion();
      ball.object().SetPosition({5, 0, 2});
      thing.PlaceObject();
      room.PutAside(*room.pet, {-5, 0, 2});
      room.LookAt(at());
      room.play.Wait(1);
      const Vec2 finger = room.OnScreen(at()) + Vec2(0, 60);
      room.play.Press(finger);
      for (int i = 1; i <= 6; ++i) {
        // The sixth event is the lifting, 240 pixels from where the finger came down.
        engine::InjectPointer(0, finger + Vec2(40, 0) * static_cast<float>(i), i < 6);
        if (i % frames == 0) LongFrame(frames / 60.0);
      }
      EXPECT_TRUE(room.play.WaitUntil([&] { return thing.WasObjectProperlyPlaced(); }, 15));
      // It started at x 5, so it has to have flown or rolled on by more than 2.
      EXPECT_GT(at().x, 7) << "it dropped where the finger left it";
    }
  });
}
