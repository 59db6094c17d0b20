/*
 * Describes what a player has and has met as lines of text and reports those not seen before. A
 * look gathers them from the saved stats, the possessions and the current scene, then merges them
 * into the known set, which only grows: what goes away and returns isn't news again. The set is
 * read from a file on construction and written back on destruction, so a News must be destroyed
 * properly for the next one to remember.
 */
#include "visits/news.h"

#include <fstream>

#include "engine/engine.h"
#include "engine/scene/running.h"
#include "game/core/panels/folding_button.h"
#include "game/core/save/player_controller.h"
#include "game/core/save/saved_stats.h"
#include "game/core/session/scenes_management.h"
#include "game/core/stats.h"
#include "game/economy/gift_item.h"
#include "game/pets/room_pet_behaviour.h"
#include "game/sanctuary/garden/sanctuary_data.h"
#include "game/things/decor_data_handler.h"

namespace visits {

namespace {

const std::set<std::string> kNotNew = {"Left", "Right", "Pause", "Gear", "Club", "Generated Click Bounds"};  // ways along a room, and for parents

// Names are cut out of the keys: garden_enter_times above 0 gives "place: garden".
void AddStats(std::set<std::string>& all) {
  for (const auto& [key, value] : SavedStats::GetStats().Entries()) {
    if (value > 0 && key.ends_with(Stats::HATCH_CONFIRMED)) all.insert("pet: " + key.substr(0, key.find('_')));
    if (value > 0 && key.ends_with("_enter_times")) all.insert("place: " + key.substr(0, key.find("_enter")));
    // Each day up to the count gets its line, so a jump from 2 to 4 between looks still reports
    // days 3 and 4.
    if (key == Stats::DAILY_REWARDS_CLAIMED)
      for (int day = 1; day <= value; ++day) all.insert("bonus: day " + std::to_string(day));
  }
}
void AddPossessions(std::set<std::string>& all) {
  for (const std::string& name : PlayerController::player->GetPurchasedItems())
    all.insert((name.starts_with("hat-") || name.starts_with("glasses-") || name.starts_with("scarf-") ? "garment: " : "bought: ") + name);
  if (const auto& looks = Decor::DataHandling::DecorDataHandler::instance)
    for (const auto& thing : looks->GetUnlockedDecoratables().decoratablesData)
      for (const Decor::Theme theme : thing.unlockedThemes)
        if (theme != Decor::Theme::Default) all.insert("look: " + thing.id + " " + EnumName(theme));
  // Two friends of one breed make the same line and count once.
  if (const auto& garden = SanctuaryDataController::instance)
    for (const CompanionData& friend_ : garden->GetSanctuaryData().companionsData) all.insert("friend: " + EnumName(friend_.breed));
}
void AddSights(std::set<std::string>& all) {
  if (ScenesManagement::IsCurrentSceneMiniGame()) all.insert("game: " + ScenesManagement::GetActiveSceneName());
  for (const GiftItem* gift : engine::Scenes::Active().GetAll<GiftItem>(true))
    if (gift->IsUnboxed()) all.insert("thing: " + gift->Name() + " in " + ScenesManagement::GetActiveSceneName());
  for (const Pet::RoomPetBehaviour* pet : Pet::RoomPetBehaviour::PetsInRoom())
    for (int age = 1; age <= pet->GetAge(); ++age) all.insert("party: " + EnumName(pet->breed) + " is " + std::to_string(age));
  const Object* bar = engine::Scenes::Active().Find("HUD/Frame");
  // Buttons count only in rooms. This return skips all that follows it, so other sights belong
  // above.
  if (!bar || !ScenesManagement::IsRoomScene()) return;
  for (const Button* button : bar->GetAllInChildren<Button>())
    if (button->IsRunning() && !kNotNew.contains(button->Name())) all.insert("button: " + button->Name());
}

}  // namespace

// Without a file no line is read, and everything is new at the first look.
News::News(std::filesystem::path file) : file_(std::move(file)) {
  std::ifstream lines(file_);
  for (std::string line; std::getline(lines, line);) known_.insert(line);
}
News::~News() {
  std::ofstream lines(file_);
  for (const std::string& line : known_) lines << line << "\n";
}

std::vector<std::string> News::Look() {
  std::set<std::string> all;
  AddStats(all);
  AddPossessions(all);
  AddSights(all);
  std::vector<std::string> fresh;
  // insert tells whether the line was unknown and remembers it in the same step; the news comes
  // out in alphabetical order.
  for (const std::string& one : all)
    if (known_.insert(one).second) fresh.push_back(one);
  return fresh;
}

}  // namespace visits
