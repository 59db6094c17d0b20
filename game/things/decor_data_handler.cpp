/*
 * Answers which look a thing wears and keeps the player's chosen and owned looks in one record.
 * Tables say which looks exist and what locks them, the record stores choices under the id of the
 * thing, and the handler stands between the two. Reading or changing the record through the
 * handler goes by way of Init, which loads it once. Changes stay in memory until the save group
 * writes them, while badges for newly won looks are kept apart, in SavedStats.
 */
#include "game/things/decor_data_handler.h"

#include "engine/base/content_names.h"
#include "engine/base/stages.h"
#include "game/core/save/data_manager.h"
#include "game/core/save/player_controller.h"
#include "game/core/save/saved_stats.h"
#include "game/core/save_groups.h"
#include "game/core/stats.h"

namespace Decor::DataHandling {

REGISTER_COMPONENT(DecorDataHandler);

namespace {

template <class T>
bool Holds(const std::vector<T>& list, const T& value) {
  return std::find(list.begin(), list.end(), value) != list.end();
}
bool IsKnown(Theme theme) {
  // An enum variable can hold a number that no entry has, so the number itself is looked up among
  // the entries.
  const auto& known = engine::EnumEntries<Theme>();
  return std::any_of(known.begin(), known.end(), [&](const auto& one) { return one.first == static_cast<int>(theme); });
}

// What several tables begin with has no id: it is no thing.
std::vector<DecorAsset> AllThings() {
  std::vector<DecorAsset> all;
  for (const std::string& name : engine::NamesIn("tables/" + std::string(engine::TypeName<DecorDataContainerSO>())))
    if (DecorAsset thing(name); thing && !thing->id.empty()) all.push_back(std::move(thing));
  return all;
}

// They would share what the player chose, won and hasn't looked at yet.
void CheckIds() {
  std::map<std::string, std::string> tables;
  // The first table with an id keeps it: if A, B and C share one, B and C are each reported as
  // clashing with A.
  for (const DecorAsset& thing : AllThings())
    if (const auto [first, isNew] = tables.emplace(thing->id, thing.Name()); !isNew)
      engine::Log::Error("id: \"" + thing->id + "\" is that of " + first->second, "tables/DecorDataContainerSO/" + thing.Name() + ".json");
}
// The constant exists for its initialiser, which hands CheckIds over without a call from
// elsewhere.
const bool checksIds = engine::JoinContentCheck(CheckIds);

}  // namespace

// --- a thing ------------------------------------------------------------------------------------

ItemThemeChangeData DecorDataContainerSO::GetItemThemeChangeData(Theme theme) const {
  const auto found = std::find_if(items.begin(), items.end(), [&](const auto& item) { return item.theme == theme; });
  // The empty look has theme Default and price 0, so a caller who asked for another theme can tell
  // by the theme that there is none.
  if (found == items.end()) return {};
  // A copy, so that the picture filled in below doesn't change the shared table.
  ItemThemeChangeData look = *found;
  look.buttonImage = Asset<Sprite>(buttonImages + EnumName(theme));
  return look;
}

// Nothing separates the parts: id "lamp" and Cash1 give "lampCash1" and then the suffix. A changed
// id therefore loses its badges as well as its record.
std::string DecorDataContainerSO::GetNotificationKey(Theme theme) const { return id + EnumName(theme) + Stats::DECOR_NOTIFICATION_SUFFIX; }
void DecorDataContainerSO::AddNotification(Theme theme) const { SavedStats::SetStat(GetNotificationKey(theme), 1); }
void DecorDataContainerSO::RemoveNotification(Theme theme) const { SavedStats::SetStat(GetNotificationKey(theme), 0); }
bool DecorDataContainerSO::HasNotification(Theme theme) const { return SavedStats::GetStat(GetNotificationKey(theme)) == 1; }
bool DecorDataContainerSO::AnyThemeHasNotification() const {
  // Only looks listed in the table count; a badge set for some other theme isn't found here.
  return std::any_of(items.begin(), items.end(), [&](const auto& item) { return HasNotification(item.theme); });
}

bool DecorDataContainerSO::IsLockedByBuilding() const {
  // Without a PlayerController nothing counts as locked, here and in the check of the room.
  return needsToBeBuilt && PlayerController::instance && !PlayerController::instance->IsMapObjectBuilt(buildableMapObject);
}
bool DecorDataContainerSO::IsLockedByRoomProgress() const {
  return PlayerController::instance && !PlayerController::instance->IsRoomBuilt(room);
}

// --- the record ---------------------------------------------------------------------------------

DecoratableSaveData* DecoratablesData::Find(const std::string& id) {
  // The pointer leads into the vector, so it holds only until an entry is added.
  const auto found = std::find_if(decoratablesData.begin(), decoratablesData.end(), [&](const auto& one) { return one.id == id; });
  return found == decoratablesData.end() ? nullptr : &*found;
}
const DecoratableSaveData* DecoratablesData::GetData(const std::string& id) const { return const_cast<DecoratablesData*>(this)->Find(id); }

void DecoratablesData::UpdateDecoratableData(const std::string& id, const std::string& name, Theme selectedTheme) {
  // Must come first: it creates a missing entry, so the Find below can't return null.
  UpdateUnlockedDecoratableData(id, name, selectedTheme);
  Find(id)->selectedTheme = selectedTheme;
}

void DecoratablesData::UpdateUnlockedDecoratableData(const std::string& id, const std::string& name, Theme theme) {
  DecoratableSaveData* known = Find(id);
  // A new entry wears Default until a look is chosen. The name is written only now; later calls
  // with another name leave it as it is.
  if (!known) known = &decoratablesData.emplace_back(DecoratableSaveData{id, name, Theme::Default, {}});
  if (!Holds(known->unlockedThemes, theme)) known->unlockedThemes.push_back(theme);
}

bool DecoratablesData::HasThemeUnlocked(const std::string& id, Theme theme) const {
  const DecoratableSaveData* known = GetData(id);
  return known && Holds(known->unlockedThemes, theme);
}
Theme DecoratablesData::GetSelectedTheme(const std::string& id) const {
  const DecoratableSaveData* known = GetData(id);
  return known ? known->selectedTheme : Theme::Default;
}

void DecoratablesData::DropUnknownThemes() {
  for (DecoratableSaveData& one : decoratablesData) {
    // An unknown choice falls back to Default and unknown looks are no longer owned, but the entry
    // and its known looks stay.
    if (!IsKnown(one.selectedTheme)) one.selectedTheme = Theme::Default;
    std::erase_if(one.unlockedThemes, [](Theme theme) { return !IsKnown(theme); });
  }
}

// --- its keeper ---------------------------------------------------------------------------------

void DecorDataHandler::OnCreated() {
  // An instance whose Claim fails neither answers for looks nor saves.
  if (!Claim()) return;
  DecorData::selectedTheme.Answer(*this, [this](const std::string& id) { return GetSelectedTheme(id); });
  // The getter loads the record if nobody has asked yet, so an early save writes back what was
  // stored and not an empty record.
  SaveGroups::Add(*this, SaveGroup::Decor, [this] { DataManager::SaveData(SAVE_DATA_KEY, GetUnlockedDecoratables()); });
}

void DecorDataHandler::Init() {
  // The flag is set before loading, so each later call returns here and can't overwrite changes
  // made since.
  if (std::exchange(initialized_, true)) return;
  unlockedDecoratables_ = DataManager::LoadData<DecoratablesData>(SAVE_DATA_KEY).value_or(DecoratablesData());
  unlockedDecoratables_.DropUnknownThemes();
}

void DecorDataHandler::UpdateDecoratableData(const DecorAsset& decorData, Theme selectedTheme) {
  Init();
  unlockedDecoratables_.UpdateDecoratableData(decorData->id, decorData.Name(), selectedTheme);
}

void DecorDataHandler::UnlockTheme(const DecorAsset& decorData, Theme theme) {
  Init();
  unlockedDecoratables_.UpdateUnlockedDecoratableData(decorData->id, decorData.Name(), theme);
  // Record and badge are both written before the signal, so listeners who ask again see the new
  // state.
  decorData->AddNotification(theme);
  OnNotificationStateChanged();
}

bool DecorDataHandler::IsThemeUnlocked(const std::string& id, Theme theme) {
  // Default is owned by everyone and needs no entry in the record.
  return theme == Theme::Default || GetUnlockedDecoratables().HasThemeUnlocked(id, theme);
}

bool DecorDataHandler::CanBeWon(const DecorDataContainerSO& decor) {
  if (decor.IsLockedByRoomProgress() || decor.IsLockedByBuilding() || IsThemeUnlocked(decor.id, Theme::Cash1)) return false;
  // The opened gifts are asked for only when the thing comes with one; a thing without a gift
  // passes at once.
  return !decor.HasCorrespondingGift() || Holds(DecorData::openedGifts(decor.room), decor.correspondingGiftName);
}

const DecorAsset* DecorDataHandler::GetRandomLockedDecor() {
  // A list set in the scene wins. Otherwise the tables are collected once and kept, and the
  // returned pointer leads into this list.
  if (decorList.empty()) decorList = AllThings();
  std::vector<const DecorAsset*> able;
  for (const DecorAsset& decor : decorList)
    if (decor && CanBeWon(*decor)) able.push_back(&decor);
  return able.empty() ? nullptr : able[static_cast<std::size_t>(Random::Range(0, static_cast<int>(able.size())))];
}

}  // namespace Decor::DataHandling
