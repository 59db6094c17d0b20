// Birthday parties, cut short at any moment: the pet is a year older exactly once, the coins are there, and the game goes on.

#include "engine/play/driver.h"
#include "engine/scene/running.h"
#include "engine/sound/overheard.h"
#include "game/core/save/data_manager.h"
#include "game/core/save/saved_stats.h"
#include "game/core/session/game_manager.h"
#include "game/core/session/start_screen_controller.h"
#include "game/core/stats.h"
#include "game/economy/confetti_handler.h"
#include "game/economy/floor_gifts.h"
#include "game/economy/gift_box_progress_handler.h"
#include "game/room/party/birthday_sequence_controller.h"
#include "support/gifts.h"
#include "support/session.h"

namespace {

using Pet::RoomPetBehaviour;
using State = PetTypes::State;
using Stage = PetTypes::Stage;

// Interrupts birthday parties in three rooms: by skipping them after a given number of frames, by
// ending the session under them, and by tapping on things while they run. The Room driver first
// brings the game to where a party can start, with play begun, gifts opened and the tutorial at
// its last step. Sessions of one test share a data folder, so a later one reads what an earlier
// one saved. Age and gift coins are the measure of whether a party counted once.
BirthdaySequenceController& Party() { return *BirthdaySequenceController::instance; }

// Adds up the saved record rather than the boxes in the scene; a room without a record counts as
// 0.
int CoinsInBoxes(const char* room) {
  const auto record = DataManager::LoadData<GiftBoxProgressHandler::CoinGiftBoxes>(Format("{0}_gained_coin_gift_boxes", room));
  int coins = 0;
  for (const CoinGiftBox& box : record.value_or(GiftBoxProgressHandler::CoinGiftBoxes()).giftBoxes) coins += box.coinAmount;
  return coins;
}

struct Home {
  // The scene is what the driver loads, the room begins the save key, as in
  // "DogsRoom_gained_coin_gift_boxes", and the last names the template for a second pet.
  const char *scene, *room, *friends;
};

class BirthdayParty : public testing::TestWithParam<Home> {
 protected:
  const TemporaryFolder data{"party"};

  class Room : public engine::Driver {
   public:
    // The base class has to load the scene first, since the reference to the pet is taken from the
    // pets already in the room.
    explicit Room(const std::filesystem::path& data)
        : Driver({.draw = false, .scene = GetParam().scene, .seed = 5, .data = data}), pet(*RoomPetBehaviour::PetsInRoom().at(0)) {
      Wait(1.6f);
      Tap("Club/Frame/Bar/PlayButton");
      EXPECT_TRUE(WaitUntil([] { return !GameManager::instance->IsGamePaused(); }, 3));
      OpenAllGifts();
      SavedStats::SetStat(Stats::TUTORIAL_PROGRESS, RoomPetBehaviour::MAX_TUTORIAL_STEP);
      RoomPetBehaviour::tutorialProgress = RoomPetBehaviour::MAX_TUTORIAL_STEP;
      Frames(5);
    }
    RoomPetBehaviour& Hatch(RoomPetBehaviour& one) {
      one.SetHatchConfirmed();
      EXPECT_TRUE(WaitUntil([&] { return one.stage != Stage::Baby && !one.IsBusy(); }, 8));
      return one;
    }
    bool GoesOn() { return !Party().IsBirthdayActive() && !GameManager::instance->IsGamePaused(); }

    RoomPetBehaviour& pet;
  };
};

}  // namespace

TEST_P(BirthdayParty, MayBeSkippedAtAnyMoment) {
  Session([&] {
    Room play(data);
    play.Hatch(play.pet);
    // A second pet in the same container, hatched too, so that the checks on all pets also cover
    // one whose birthday it is not.
    auto& guest = *engine::Templates::Make(GetParam().friends, play.pet.GetPetContainer())->GetInChildren<RoomPetBehaviour>();
    play.Frames(5);
    play.Hatch(guest);
    const auto clothes = *play.pet.GetOriginAttachments();
    const float view = Camera::Main()->fieldOfView;
    const auto cannons = engine::Scenes::Active().GetAll<ConfettiHandler>(true).size();
    for (const int frame : {0, 1, 12, 22, 30, 60, 200, 420, 560, 700, 830, 900, 1000, 1150, 1300, 3000}) {
      SCOPED_TRACE(frame);
      // The first party takes the age as hatching left it. Later rounds set it anew, the second
      // argument being 1 for frame 12, 2 for frame 22 and 3 for frame 200; the outcome is read
      // back below.
      if (play.pet.GetAge() > 0) play.pet.SetAge(0, 1 + frame % 3);
      const int age = play.pet.GetAge();
      play.pet.StartBirthday();
      play.pet.StartBirthday();  // a second finger
      EXPECT_TRUE(GameManager::instance->IsGamePaused());
      for (int passed = 0; passed < frame && Party().IsBirthdayActive(); ++passed) play.Frames(1);
      // A pause on top of a running party must be gone as well once the party is finished.
      if (Party().IsBirthdayActive()) StartScreenController::instance->PauseGame();
      // Called twice, and also when the party has ended by itself; a repeated call must not add
      // another year.
      Party().FinishCurrentJubileeBirthday();
      Party().FinishCurrentJubileeBirthday();
      ASSERT_TRUE(play.WaitUntil([&] { return play.GoesOn(); }, 5));
      // Waits on, to catch anything that comes late and would stop the game again.
      play.Wait(1.2f);
      EXPECT_TRUE(play.GoesOn());
      EXPECT_EQ(play.pet.GetAge(), age + 1);
      EXPECT_EQ(play.pet.stage, Stage::Adult);
      // The height lies between the two scales by the factor for the new age: a factor of 0.25
      // between 1 and 2 would give 1.25.
      EXPECT_FLOAT_EQ(
          play.pet.kidAdultStageVisual->LocalScale().y,
          play.pet.minScale + play.pet.birthdayProgressionSO->GetScaleFromAge(age + 1) * (play.pet.maxScale - play.pet.minScale));
      for (RoomPetBehaviour* one : RoomPetBehaviour::PetsInRoom()) {
        EXPECT_FALSE(one->IsBirthdayEnabled() || one->ignoreGamePause);
        EXPECT_TRUE(one->stage == Stage::Baby || one->petDragController->IsEnabled());
        EXPECT_NE(one->GetCurrentState(), State::Disabled);
      }
      EXPECT_EQ(*play.pet.GetOriginAttachments(), clothes);
      EXPECT_EQ(*play.pet.GetPreviewAttachments(), clothes);
      EXPECT_FLOAT_EQ(Camera::Main()->fieldOfView, view);
      EXPECT_TRUE(play.Find("HUD/Frame")->IsActive());
      EXPECT_FALSE(play.Find("Party/Interface/Frame/Skip")->IsActiveInHierarchy());
      EXPECT_EQ(engine::Scenes::Active().GetAll<ConfettiHandler>(true).size(), cannons);
    }
  });
}

TEST_P(BirthdayParty, MayBeLeftAtAnyMoment) {
  int coins = 0, age = 0;
  for (const int frame : {0, 20, 700}) {
    SCOPED_TRACE(frame);
    Session([&] {
      Room play(data);
      // Hatched in the first session alone; afterwards the pet comes hatched from the save.
      if (age == 0) play.Hatch(play.pet);
      play.Wait(1);
      EXPECT_EQ(play.pet.GetAge(), age);
      EXPECT_EQ(CoinsInBoxes(GetParam().room), coins);
      EXPECT_EQ(engine::Scenes::Active().GetAll<ConfettiHandler>(true).size(), 0u) << "those of the party stayed";
      play.pet.StartBirthday();
      // With 0 frames the session ends right after the start, so the year and the coins may not
      // depend on a single frame of the party.
      play.Frames(frame);
    });
    ++age;
    // The age has already gone up, so the parties add 20, 30 and 40 and the expected sums are 20,
    // 50 and 90.
    coins += 10 * age + 10;
  }
  Session([&] {
    Room play(data);
    play.Wait(1);
    EXPECT_EQ(play.pet.GetAge(), age);
    EXPECT_EQ(CoinsInBoxes(GetParam().room), coins);
    EXPECT_TRUE(play.GoesOn());
  });
}

// The game stands still meanwhile, and nobody is carried off; but all one touches answers, up to the present in the end, which stays shut.
TEST_P(BirthdayParty, AnswersWhoeverTapsThere) {
  Session([&] {
    Room play(data);
    play.Hatch(play.pet);
    play.pet.StartBirthday();
    std::string heard;
    engine::Overheard::onClip.Add(engine::Program(), [&](const AudioSource&, const AudioClip& clip) { heard += clip.name + " "; });
    const auto tap = [&](Vec3 place) {
      // Emptied before the touch, so that what is heard belongs to this tap and its five frames.
      heard.clear();
      play.TapAt(Vec2(Camera::Main()->WorldToScreen(place)));
      play.Frames(5);
    };
    ASSERT_TRUE(play.WaitUntil([&] { return play.Find("Party/Interface/Frame/Skip")->IsActiveInHierarchy(); }, 5));
    play.Wait(1);
    tap(play.Find("Party/Decorations/Balloons Left")->ToWorld({0, 4, 0}));
    EXPECT_NE(heard.find("squeaky"), std::string::npos) << heard;
    const auto hearts = [&] { return play.pet.object().GetAllInChildren<engine::Particles>().size(); };
    const auto before = hearts();
    const Vec3 stands = play.pet.Position();
    tap(play.pet.GetAnimControl()->object().ToWorld({0, 1.5f, 0}));
    EXPECT_GT(hearts(), before) << "the pet whose party it is doesn't mind who strokes it";
    EXPECT_EQ(play.pet.Position(), stands);

    // True once the present exists and has come down to the floor.
    const auto lies = [] {
      const auto* present = engine::Scenes::Active().Get<CoinGiftBoxEntity>();
      return present && present->object().Position().y < 0.01f;
    };
    ASSERT_TRUE(play.WaitUntil(lies, 40));
    play.Wait(0.5f);
    // The party must still run here, or the tap would say nothing about a present that stays shut.
    ASSERT_TRUE(Party().IsBirthdayActive());
    const int coins = CoinsInBoxes(GetParam().room);
    tap(engine::Scenes::Active().Get<CoinGiftBoxEntity>()->object().Position() + Vec3(0, 0.6f, 0));
    EXPECT_NE(heard.find("toy-click"), std::string::npos) << heard;
    EXPECT_EQ(CoinsInBoxes(GetParam().room), coins);
  });
}

// The last argument names each case after its scene, so the scenes must differ from one another.
INSTANTIATE_TEST_SUITE_P(Rooms, BirthdayParty,
                         testing::Values(Home{"DogRoom", "DogsRoom", "pets/dog"}, Home{"CatRoom", "CatsRoom", "pets/cat"},
                                         Home{"BunnyRoom", "BunniesRoom", "pets/bunny"}),
                         [](const auto& info) { return info.param.scene; });
