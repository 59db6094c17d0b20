// A game that a child has played for some days in December 2025, with every kind of record in it: tests/saves/december. Players have
// files like these, so whatever becomes of the code, it finds all that is in them. To play it, copy the folder and name it with --data.

#include <set>

#include "game/core/save/data_manager.h"
#include "game/core/save/player.h"
#include "game/core/save/saved_stats.h"
#include "game/core/session/scenes_management.h"
#include "game/economy/calendar/holiday_pass_controller.h"
#include "game/economy/confetti_controller.h"
#include "game/economy/confetti_handler.h"
#include "game/economy/gift_box_progress_handler.h"
#include "game/minigames/jumper/level_manager.h"
#include "game/minigames/match2/level_generator.h"
#include "game/minigames/match2/level_manager.h"
#include "game/pets/pet_data.h"
#include "game/room/powers/choc_eggs.h"
#include "game/room/visitors/trash_controller.h"
#include "game/sanctuary/garden/planting_spot.h"
#include "game/sanctuary/garden/sanctuary_data.h"
#include "game/things/decor_data_handler.h"
#include "game/things/object_drag_controller.h"
#include "game/things/shelf.h"
#include "support/room.h"
#include "support/session.h"

namespace {

using engine::Json;
namespace fs = std::filesystem;

// Checks a real save in two ways, each test on its own fresh copy, so that nothing the game writes
// reaches the original. The first test starts no game: it reads the records of each listed type,
// writes them again and compares the values. The second starts the game on the copy and goes from
// the dogs' room to the bunnies, the map, the garden and Match2, asking the objects of each place
// what the records have become there. Its clock is set before the driver starts, so that the first
// scene already loads on the day of the save.
class SavedGame : public testing::Test {
 protected:
  // The copy is made in the body of the constructor, where data already exists although it is
  // declared further down.
  SavedGame() { fs::copy(PETS_SAVES "/december", data, fs::copy_options::recursive); }
  const TemporaryFolder data{"saved-game"};
};

// Half an hour after the child has left.
double LaterThatDay() {
  // Taken at the first call and kept, so the clock begins at 12:30 and then runs on with
  // OrdinaryDay. If that gave 1000 at first and gives 1060 now, the result is 12:31.
  static const double start = OrdinaryDay();
  return engine::DateTime{2025, 12, 6, 12, 30}.Seconds() + OrdinaryDay() - start;
}

// All values of a record, whatever their fields are called.
void Gather(const Json& part, std::multiset<std::string>& values) {
  // dump keeps the quotes of a string, so "1" and 1 stay different values. An empty list or object
  // has no leaves and adds nothing.
  if (!part.is_structured()) return void(values.insert(part.dump()));
  for (const Json& inner : part) Gather(inner, values);
}
// A multiset, because equal values have to be counted: of {"a":1,"b":1} both ones are kept, and
// the loss of either is noticed. It is also sorted, which std::ranges::includes needs.
std::multiset<std::string> ValuesOf(const std::string& text) {
  std::multiset<std::string> values;
  Gather(engine::ParseJson(text), values);
  return values;
}

// A value that a record no longer has when it was read and is written again has lost its field.
template <class Record>
void ExpectToKeepAll(const fs::path& records, std::set<std::string>& types) {
  const std::string type(engine::TypeName<Record>());
  // Noted even if there is no such folder, so that the comparison at the end of the test can find
  // it missing.
  types.insert(type);
  std::error_code none;
  // With an error code, a missing folder gives an empty loop instead of an exception.
  for (const auto& file : fs::directory_iterator(records / type, none)) {
    const std::string text = DataManager::Unwrap(engine::Files::Read(file.path()).value_or("")).value_or("");
    Record record;
    // A failure leaves this function, so the other files of this type are skipped, but the types
    // after it are still read.
    ASSERT_TRUE(engine::FromJsonText(text, record)) << file.path();
    const auto before = ValuesOf(text), now = ValuesOf(engine::ToJsonText(record));
    // One direction is enough: a class may write more than the file had. If the file has 1 and 1,
    // then 0, 1, 1 passes and 0, 1 fails.
    EXPECT_TRUE(std::ranges::includes(now, before)) << file.path() << "\nhas " << text << "\nread " << engine::ToJsonText(record);
  }
}

}  // namespace

TEST_F(SavedGame, KeepsEachFieldOfEachRecord) {
  std::set<std::string> known, saved;
  // The lambda has no arguments to deduce the types from, hence the call through operator() with a
  // list. The fold runs the check for one type after the other.
  const auto expectAll = [&]<class... Records>() { (ExpectToKeepAll<Records>(data / "Data", known), ...); };
  expectAll.operator()<SavedStats, Player, PetData, ShelfItem, MapItem, Decor::DataHandling::DecoratablesData, GiftBoxController::OpenedGifts,
                       GiftBoxController::SpawnedGifts, GiftBoxProgressHandler::CoinGiftBoxes, GiftBoxProgressHandler::ClothesGiftBoxes,
                       HolidayPassData, ConfettiData, TrashDataManager, ChocEggData, SanctuaryData, Match2::LevelData>();
  // A folder without a listed class is found here as well as a listed class without a folder. A
  // new kind of record therefore needs both its place in the list and its folder in the save.
  for (const auto& folder : fs::directory_iterator(data / "Data")) saved.insert(folder.path().filename());
  EXPECT_EQ(known, saved) << "the name of a record's class is the name of its folder";
}

TEST_F(SavedGame, IsFoundWholeInEveryPlace) {
  Session([&] {
    // Local time is the same on every machine that way, and it has to be so before the game
    // starts.
    setenv("TZ", "UTC0", 1), tzset();
    engine::Time::SetWallClock(LaterThatDay);
    engine::Driver play({.draw = std::getenv("PETS_FILM") != nullptr, .scene = "DogRoom", .seed = 5, .data = data});
    const auto go = [&](Scenes place) {
      // The picture shows the place that is being left, so Match2, the last one, gets none.
      if (const char* film = std::getenv("PETS_FILM")) play.Picture(std::string(film) + "/" + engine::Scenes::Active().Name() + ".png");
      ScenesManagement::instance->LoadScene(place, false);
      ASSERT_TRUE(play.WaitUntil([&] { return ScenesManagement::IsActiveScene(place); }, 10));
      play.Wait(1);
    };
    play.Wait(1);

    RoomPetBehaviour& dog = *RoomPetBehaviour::PetsInRoom().at(0);
    EXPECT_EQ(dog.stage, PetTypes::Stage::Adult);
    EXPECT_EQ(dog.GetCurrentState(), State::Sleeping);
    EXPECT_EQ(*dog.GetOriginAttachments(), std::vector<std::string>{"hat-7"});
    // ASSERT, because the next line goes through this companion.
    ASSERT_TRUE(dog.GetAttachedCompanion());
    EXPECT_EQ(dog.GetAttachedCompanion()->Breed(), static_cast<int>(CompanionBreed::Frog1));
    EXPECT_TRUE(PlayerController::instance->ItemPurchased("hat-7"));
    EXPECT_EQ(play.Find("Care/Bed/Look")->Get<engine::WorldSkeleton>()->Pose().SkinName(), "presetBedCash1");
    EXPECT_TRUE(Room::Activity(State::LavaLamp).Get<ObjectDragController>()->IsInShelf());
    EXPECT_NEAR(Room::Activity(State::WaterToy).object().Position().x, 44, 1.5f);
    EXPECT_TRUE(engine::Scenes::Active().Get<ClothesGiftBoxEntity>());
    EXPECT_EQ(TrashController::instance->GetTrashData().trashData.size(), 1u);
    EXPECT_TRUE(HolidayPassController::instance->IsDayClaimed(1, false));

    go(Scenes::BunnyRoom);
    const auto gift = [&](const std::string& name) { return play.Find("Gifts/" + name)->Get<GiftItem>(); };
    EXPECT_TRUE(gift("Food")->IsUnboxed());
    EXPECT_TRUE(gift("Water")->WasSpawned());
    EXPECT_EQ(engine::Scenes::Active().Get<ChocEggWrapper>()->Eggs().size(), 4u);

    go(Scenes::MainMap);
    EXPECT_TRUE(PlayerController::instance->IsMapObjectBuilt(MapObjectEnum::CatsRoom));
    EXPECT_TRUE(PlayerController::instance->WasMapObjectUnlocked(MapObjectEnum::FerrisWheel));
    EXPECT_GT(play.Find("Ball")->Position().x, 10.6f) << "somebody has brought the ball back";
    EXPECT_EQ(engine::Scenes::Active().GetAll<ConfettiHandler>().size(), 1u);
    EXPECT_EQ(ConfettiController::instance->GetConfettiAmount(ConfettiType::Love), 2);

    go(Scenes::Sanctuary);
    SanctuaryDataController& garden = *SanctuaryDataController::instance;
    EXPECT_TRUE(garden.IsCompanionUnlocked(CompanionBreed::Frog1));
    EXPECT_EQ(garden.GetUnlockedBasketInfo(2).companion, CompanionBreed::Duck1);
    EXPECT_EQ(garden.GetPlantsAmount(PlantEnum::Radish), 10);
    EXPECT_TRUE(play.Find("Beds/3")->Get<Sanctuary::PlantingSpot>()->HasPlant());

    go(Scenes::Match2);
    EXPECT_EQ(Match2::LevelManager::instance->currentLevel, 1);
    EXPECT_TRUE(Match2::LevelGenerator::instance->levelData->Holds(1)) << "a level that was begun has changed";
    // The jumper isn't visited: its level is read straight from the stats.
    EXPECT_EQ(SavedStats::GetStat(Stats::JUMPER_LVL), 1);
  });
}
