// Going from one place to another: the curtain, what is saved on the way, and what must not get through.

#include "engine/input/inject.h"
#include "game/core/draggable.h"
#include "game/core/panels/button_on_click.h"
#include "game/core/panels/panels_controller.h"
#include "game/core/panels/popup_panel.h"
#include "game/core/save/data_handler.h"
#include "game/core/save_groups.h"
#include "game/core/session/game_manager.h"
#include "game/core/session/scenes_management.h"
#include "game/core/sound/sounds_controller.h"
#include "game/core/stats.h"
#include "kit/core/indicators.h"
#include "support/world.h"

namespace {

// One text serves for all places, so each brings its own managers, curtain and sounds, and only
// the name of the scene tells where the player is. The two panels name the same Dim as their
// background.
constexpr const char* kRoom = R"({ "objects": [
  { "name": "Data", "components": { "DataHandler": {} } },
  { "name": "Game", "components": { "GameManager": {} } },
  { "name": "Transition",
    "components": { "ScenesManagement": { "maskImage": "Curtain/Hole", "fadeImage": "Curtain" } },
    "children": [ { "name": "Curtain", "active": false, "components": { "Canvas": {} },
                    "children": [ { "name": "Hole", "components": { "CurtainHole": {} } } ] } ] },
  { "name": "Panels", "components": { "PanelsController": { "panels": ["/Canvas/One", "/Canvas/Other"] } } },
  { "name": "Canvas", "components": { "Canvas": {} }, "children": [
    { "name": "Dim", "components": { "Group": { "alpha": 0, "catchesHits": false } } },
    { "name": "One", "active": false, "components": { "PopupPanel": { "fade": "Dim", "removeFadeOnDisable": true } } },
    { "name": "Other", "active": false, "components": { "PopupPanel": { "fade": "Dim", "removeFadeOnDisable": true } } } ] },
  { "name": "Sounds",
    "components": { "SoundsController": { "effectsSources": ["Effects"], "soundtracksSources": ["Music"] } },
    "children": [ { "name": "Effects", "components": { "AudioSource": {} } }, { "name": "Music", "components": { "AudioSource": {} } } ] }
] })";

class SceneSwitch : public engine::World {
 protected:
  // Only these three places get a file. Sanctuary and BunnyRoom are left out, which one of the
  // tests relies on.
  SceneSwitch() {
    for (const char* name : {"DogRoom", "CatRoom", "MainMap"}) Write(std::string("scenes/") + name + ".json", kRoom);
    Start("DogRoom");
    Frames(40);  // the first reveal
  }
  static std::string Here() { return engine::Scenes::Active().Name(); }
  // How far the curtain is open: the scale goes down to 0, where nothing of the room can be seen.
  static float Hole() { return ScenesManagement::instance->maskImage->LocalScale().x; }
  static bool Curtain() { return ScenesManagement::instance->fadeImage->IsActive(); }
  static void Go(Scenes where) { ScenesManagement::instance->LoadScene(where, true); }
};

}  // namespace

TEST_F(SceneSwitch, HappensBehindAClosedCurtainWhichOpensAgain) {
  EXPECT_FALSE(Curtain());
  Go(Scenes::CatRoom);
  EXPECT_TRUE(Curtain());
  // Must be ignored: a switch is already under way, and it is the CatRoom that the player reaches
  // in the end.
  Go(Scenes::MainMap);  // an impatient finger
  float hole = Hole();
  EXPECT_EQ(hole, ScenesManagement::FADE_IN_MASK_SCALE);
  // Follows the hole until it is shut or the room changes, whichever comes first. If the room
  // changed early, the last size seen would still be above 0 and the check below would fail.
  while (Here() == "DogRoom" && hole > 0) {
    Frames();
    EXPECT_LE(Hole(), hole);
    hole = Hole();
  }
  EXPECT_EQ(hole, 0) << "the room was seen changing";
  Frames(2);
  EXPECT_EQ(Here(), "CatRoom");
  EXPECT_LT(Hole(), 1);
  Frames(40);
  EXPECT_FALSE(Curtain());
  // The new room brought its own ScenesManagement, so the one from before must be gone.
  EXPECT_EQ(engine::Scenes::GetAll<ScenesManagement>(true).size(), 1u);
  EXPECT_EQ(ScenesManagement::instance->GetPreviousSceneName(), "DogRoom");
  EXPECT_EQ(SavedStats::GetStringStat("last_scene", ""), "CatRoom");
}

TEST_F(SceneSwitch, ByAnExitButtonThatIsTappedTwiceCountsOneVisit) {
  auto& exit = Object::Create("exit").Add<ButtonOnClick>();
  exit.loadScene = true, exit.scene = Scenes::CatRoom;
  // Stats outlive a single test, so the visits are compared with the number before and not with a
  // fixed one.
  const int visits = SavedStats::GetStat(Stats::CATS_ROOM_ENTER_TIMES);
  exit.OnClick();
  Frames(5);
  // Five frames later the curtain is still closing and the button is still there to be tapped.
  exit.OnClick();
  Frames(60);
  EXPECT_EQ(Here(), "CatRoom");
  EXPECT_EQ(SavedStats::GetStat(Stats::CATS_ROOM_ENTER_TIMES), visits + 1);
}

TEST_F(SceneSwitch, ToAPlaceThatIsMissingOrDamagedLeavesThePlayerWhereHeIs) {
  // Cut off in the middle, so the file exists but can't be read as a scene, while Sanctuary has no
  // file at all.
  Write("scenes/BunnyRoom.json", std::string(kRoom).substr(0, 900));
  bool goesOn = false;
  // Hangs on the program and not on the room. It is due after three seconds, in the midst of the
  // four that the failed attempts take, and must survive them.
  Tweens::Call(engine::Program(), 3, [&] { goesOn = true; });
  for (const Scenes place : {Scenes::Sanctuary, Scenes::BunnyRoom}) {
    Go(place);
    Frames(60);
    // The other way in, by name. It too has to end with an open curtain when the place can't be
    // loaded.
    ScenesManagement::instance->LoadScene(EnumName(place));  // somebody has closed the curtain already
    Frames(60);
    EXPECT_EQ(Here(), "DogRoom");
    EXPECT_FALSE(Curtain());
    EXPECT_EQ(engine::Scenes::Active().Find("Sounds/Effects")->Get<AudioSource>()->volume, 1) << "his room has fallen silent";
  }
  EXPECT_TRUE(goesOn) << "what was under way has ended";
  // A failed attempt must not leave the switch locked: the next one has to work as usual.
  Go(Scenes::CatRoom);
  Frames(60);
  EXPECT_EQ(Here(), "CatRoom");
}

TEST_F(SceneSwitch, LetsGoOfWhatIsHeldAndThenSavesIt) {
  std::string order;
  engine::Tracked life;
  HeldPets::onStopDragging.Add(life, [&] { order += "drop "; });
  // Added in the reverse of the order expected below, so it is the group that decides and not who
  // came first. What is held is dropped before either, so that it is saved where it has landed.
  SaveGroups::Add(life, SaveGroup::RoomPets, [&] { order += "pets "; });
  SaveGroups::Add(life, SaveGroup::BeforePets, [&] { order += "coins "; });
  Go(Scenes::CatRoom);
  Frames(60);
  EXPECT_EQ(order, "drop coins pets ");
}

TEST_F(SceneSwitch, HappensThoughSomethingCannotBeSavedAndTheRestIs) {
  engine::Tracked life;
  int saved = 0;
  // Throws in the earlier of the two groups, so the later one is reached only if the error is
  // caught for each saver by itself.
  SaveGroups::Add(life, SaveGroup::BeforePets, [] { throw std::runtime_error("a broken pet"); });
  SaveGroups::Add(life, SaveGroup::RoomPets, [&] { ++saved; });
  Go(Scenes::CatRoom);
  Frames(60);
  EXPECT_EQ(Here(), "CatRoom");
  EXPECT_FALSE(Curtain());
  EXPECT_EQ(saved, 1);
  // The error is not swallowed: it is reported once, with the word that tells what was being done.
  EXPECT_EQ(problems, std::vector<std::string>{"saving: a broken pet"});
}

TEST_F(SceneSwitch, OpenPanelsBlockTheRoomAndShareTheirDimmedBackground) {
  engine::Scene& room = engine::Scenes::Active();
  Object &one = *room.Find("Canvas/One"), &other = *room.Find("Canvas/Other");
  const Group& dim = *room.Find("Canvas/Dim")->Get<Group>();
  GameManager& game = *GameManager::instance;
  EXPECT_FALSE(game.InputShouldBeBlocked());
  one.SetActive(true);
  EXPECT_TRUE(game.InputShouldBeBlocked());
  Frames(60);
  EXPECT_EQ(dim.alpha, 1);
  EXPECT_TRUE(dim.catchesHits);
  // The second panel is opened before the first one closes, so the background is needed
  // throughout. Both would remove it on closing, but only the last one may.
  other.SetActive(true);
  one.Get<PopupPanel>()->CloseWithScale();
  Frames(20);
  EXPECT_FALSE(one.IsActive());
  EXPECT_EQ(dim.alpha, 1) << "the room shines through behind the other panel";
  EXPECT_TRUE(game.InputShouldBeBlocked());
  // Switched off directly, without the closing animation. That too has to clear the background and
  // let touches through again.
  other.SetActive(false);
  Frames(20);
  EXPECT_EQ(dim.alpha, 0);
  EXPECT_FALSE(dim.catchesHits) << "nothing can be touched any more";
  EXPECT_FALSE(game.InputShouldBeBlocked());
}

TEST_F(SceneSwitch, MutedSoundsStayMutedInTheNextRoom) {
  // Looks the source up anew on each call, so after the switch it asks the one in the new room.
  const auto muted = [](const char* name) {
    return engine::Scenes::Active().Find(std::string("Sounds/") + name)->Get<AudioSource>()->mute;
  };
  EXPECT_FALSE(muted("Effects") || muted("Music"));
  Sounds::SoundsController::instance->MuteSounds();
  EXPECT_TRUE(muted("Effects"));
  EXPECT_FALSE(muted("Music"));
  Go(Scenes::CatRoom);
  Frames(60);
  EXPECT_TRUE(muted("Effects"));
  Sounds::SoundsController::instance->MuteMusic();
  // The same call that muted the sounds turns them on again, while the music has a switch of its
  // own.
  Sounds::SoundsController::instance->MuteSounds();
  EXPECT_FALSE(muted("Effects"));
  EXPECT_TRUE(muted("Music"));
  // Back to how it was, since the setting outlives the room and would reach the tests after this
  // one.
  Sounds::SoundsController::instance->MuteMusic();
}
