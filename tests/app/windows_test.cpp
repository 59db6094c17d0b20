// Nothing lies under anything that a child wants to touch: not under a button, nor under the air of a large toy.

#include "engine/input/hit.h"
#include "engine/play/driver.h"
#include "game/core/save/data_handler.h"
#include "game/core/save/saved_stats.h"
#include "game/core/session/game_manager.h"
#include "game/core/stats.h"
#include "game/things/object_drag_controller.h"
#include "support/gifts.h"
#include "support/session.h"

namespace {

// In plays a piece of a scene in a session of its own, and CanBeTouched asks there what a finger
// would meet. The folder belongs to the fixture, so sessions of one test share their saves and
// different tests do not.
class Windows : public testing::Test {
 protected:
  const TemporaryFolder data{"windows"};

  void In(const std::string& scene, int width, const std::function<void(engine::Driver&)>& play) {
    Session([&] {
      engine::Driver driver({.draw = false, .scene = scene, .seed = 5, .data = data, .width = width});
      SavedStats::SetStat(Stats::TUTORIAL_PROGRESS, 100);
      for (const char* known :
           {Stats::DRESS_UP_ENTER_TIMES, Stats::DRESSUP_PANEL_SHOWN, Stats::DECOR_PANEL_SHOWN, Stats::SANCTUARY_PANEL_SHOWN})
        SavedStats::SetStat(known, 1);
      // The scene is loaded anew after the stats are set, so that what it reads while starting
      // finds them.
      engine::Scenes::Load(scene);
      driver.Wait(1.6f);
      driver.Tap("Club/Frame/Bar/PlayButton");
      driver.Wait(0.8f);
      OpenAllGifts();
      driver.Wait(0.5f);
      play(driver);
    });
  }
  // Whether a finger on the middle of what is seen of it meets the thing itself.
  static bool CanBeTouched(engine::Driver& play, const std::string& thing) {
    const Vec2 at = play.ScreenPlace(thing);
    // The interface is asked first and the world only when no interface object is hit, so a button
    // above a toy makes the answer false.
    const Object* met = engine::HitInterface(at).object;
    if (!met) met = engine::HitWorld(at).object;
    const Object* wanted = play.Find(thing);
    while (met && met != wanted) met = met->Parent();
    // The walk up the parents lets a hit on a child count for the thing. It ends in null, and so
    // in false, when the thing is not among them.
    return met;
  }
};

}  // namespace

TEST_F(Windows, WhatPetsNeedLiesUnderNoButtonWhenOneComesIn) {
  for (const char* room : {"DogRoom", "CatRoom", "BunnyRoom"})
    for (const int width : {1728, 1920, 2640})
      In(room, width, [&](engine::Driver& play) {
        for (const char* thing : {"Care/Bed", "Care/Food", "Care/Water"})
          EXPECT_TRUE(CanBeTouched(play, std::string(thing) + "/Look/Touch")) << thing << " in the " << room << ", " << width << " wide";
      });
}

TEST_F(Windows, AToyBetweenThePartsOfTheScratcherCanBeTakenAgain) {
  In("CatRoom", 1920, [](engine::Driver& play) {
    Object& ball = *play.Find("Toys/Ball");
    ball.SetPosition({14.9f, 0, 7.5f});  // behind it, between the rope and the post
    // Multiplying by (0, 1, 1) clears x and adding 16 sets it, so the camera stands at x = 16
    // wherever it was, with its height and depth kept.
    play.Find("Main Camera")->SetPosition(play.Find("Main Camera")->Position() * Vec3(0, 1, 1) + Vec3(16, 0, 0));
    play.Frames(2);
    EXPECT_TRUE(CanBeTouched(play, "Toys/Ball"));
    EXPECT_TRUE(CanBeTouched(play, "Toys/Scratcher/Look/Touch/Stem"));
  });
}

TEST_F(Windows, AToyThatWasLeftUnderTheButtonsOfARoomsEndComesBackIntoSight) {
  In("DogRoom", 1920, [](engine::Driver& play) {
    Object& lamp = *play.Find("Toys/Lava Lamp");
    lamp.SetPosition({-34.5f, 0, 2});
    lamp.Get<ObjectDragController>()->SetProperlyPlaced();
    DataHandler::instance->SaveAllData();
  });
  // A second session on the same folder has only the saved place to go by. The lamp was saved at
  // -34.5 and has to come back at least 2.9 further right.
  In("DogRoom", 1920, [](engine::Driver& play) { EXPECT_GE(play.Find("Toys/Lava Lamp")->Position().x, -31.6f); });
}

TEST_F(Windows, WhoGoesThroughADoorOpensNothingElseOnTheWay) {
  In("MainMap", 1920, [](engine::Driver& play) {
    play.Tap("Houses/Dogs");
    play.Wait(0.1f);
    play.Tap("HUD/Frame/Looks/Decor");
    play.Tap("HUD/Frame/Pause");
    // The door was tapped first, so neither later tap may count: no pause now, and no visit to the
    // decor once the room is there.
    EXPECT_FALSE(GameManager::instance->IsGamePaused());
    ASSERT_TRUE(play.WaitUntil([] { return engine::Scenes::Active().Name() == "DogRoom"; }, 10));
    EXPECT_EQ(SavedStats::GetStat(Stats::DECOR_ENTER_TIMES), 0);
  });
}
