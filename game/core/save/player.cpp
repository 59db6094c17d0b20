/*
 * Works on the player's profile: coins, owned names, map objects and the save dates of scenes. A
 * gain raises both the balance and a lifetime total in the stats store, and that total decides
 * which milestones are reported. Map objects are looked up through Find and dates through DateOf,
 * so an unknown object or scene yields a default or no change.
 */
#include "game/core/save/player.h"

#include "game/core/save/saved_stats.h"
#include "game/core/session/scenes_management.h"
#include "game/core/stats.h"
#include "kit/analytics/quill_pulse_events_manager.h"
#include "kit/core/saved_data.h"

namespace {

// Which of the profile's dates belongs to a scene.
template <class P>
auto* DateOf(P& player, Scenes scene) {
  // P may be const, and the pointer is then const too. Scenes without a date give null, which
  // callers must check.
  switch (scene) {
    case Scenes::DogRoom: return &player.lastDogsSaveDate;
    case Scenes::CatRoom: return &player.lastCatsSaveDate;
    case Scenes::BunnyRoom: return &player.lastBunniesSaveDate;
    case Scenes::Sanctuary: return &player.lastSanctuarySaveDate;
    default: return static_cast<decltype(&player.lastDogsSaveDate)>(nullptr);
  }
}

}  // namespace

std::string SaveDateText(const DateTime& d) {
  return Format("{0:00}/{1:00}/{2:0000} {3:00}:{4:00}:{5:00}", d.month, d.day, d.year, d.hour, d.minute, d.second);
}

std::optional<DateTime> ParseSaveDate(const std::string& text) {
  DateTime d;
  int end = 0;
  // %n is not counted among the six values; it stores how far the reading came, so a text with
  // anything but spaces after the seconds is refused.
  const int read = std::sscanf(text.c_str(), " %d/%d/%d %d:%d:%d %n", &d.month, &d.day, &d.year, &d.hour, &d.minute, &d.second, &end);
  if (read != 6 || end != static_cast<int>(text.size()) || !d.IsValid()) return std::nullopt;
  return d;
}

int SecondsSince(const std::string& saveDate) {
  const auto date = ParseSaveDate(saveDate);
  // The span is limited before the cast, because an int ends near 2.147e9 and a date many decades
  // away would overflow it.
  return date ? static_cast<int>(Clamp(DateTime::NowLocal().Seconds() - date->Seconds(), -2e9, 2e9)) : 0;
}

void Player::IncreaseMoneyBy(int coins) {
  const int gained = SavedStats::GetStat(Stats::GOLD_GAINED) + coins;
  SavedStats::SetStat(Stats::GOLD_GAINED, gained);
  money += coins;
  SendGoldGainedEvent(gained);
}

void Player::AddPurchasedItem(const std::string& name) {
  if (std::find(purchasedItems.begin(), purchasedItems.end(), name) == purchasedItems.end()) purchasedItems.push_back(name);
}

void Player::TryTransferringData() {
  // Find returns the first match, so an entry already in the newer list wins over one moved behind
  // it.
  for (const UnlockedRooms& old : unlockedRooms) unlockedMapObjects.push_back({old.roomEnum, old.isBuilt, old.buildTimeLeft});
  unlockedRooms.clear();
}

void Player::SendGoldGainedEvent(int total) {
  if (total > 9999) return;
  // Goes through all thresholds, since one gain can pass several: from 80 to 350 reports 100, 200
  // and 300, and the marks in the stats then leave only 400 for a total of 420.
  for (int threshold = 100; threshold <= total; threshold += 100) {
    const std::string key = std::to_string(threshold) + "_" + Stats::GOLD_GAINED;
    if (SavedStats::GetStat(key) != 0) continue;
    SavedStats::SetStat(key, 1);
    QuillPulseEventsManager::SendCustomEvent("Player Behavior", "Progress", "Gold Gained", key,
                                             static_cast<int>(Quillon::SavedData::total_play_time));
  }
}

const Player::UnlockedMapObjects* Player::Find(MapObjectEnum mapObject) const {
  for (const UnlockedMapObjects& one : unlockedMapObjects)
    if (one.mapObjectEnum == mapObject) return &one;
  return nullptr;
}
Player::UnlockedMapObjects* Player::Find(MapObjectEnum mapObject) {
  // as_const picks the const overload; without it this method would call itself forever.
  return const_cast<UnlockedMapObjects*>(std::as_const(*this).Find(mapObject));
}
void Player::UnlockObject(MapObjectEnum mapObject, float buildTime) {
  if (!Find(mapObject)) unlockedMapObjects.push_back({mapObject, false, buildTime});
}
bool Player::WasMapObjectUnlocked(MapObjectEnum mapObject) const { return Find(mapObject); }
void Player::SetBuildTime(MapObjectEnum mapObject, float seconds) {
  if (auto* one = Find(mapObject)) one->buildTimeLeft = seconds;
}
void Player::SetMapObjectToBuilt(MapObjectEnum mapObject) {
  if (auto* one = Find(mapObject)) one->isBuilt = true;
}
float Player::GetBuildTime(MapObjectEnum mapObject) const {
  const auto* one = Find(mapObject);
  // 0 also stands for an object that was never unlocked; WasMapObjectUnlocked tells the two apart.
  return one ? one->buildTimeLeft : 0;
}
bool Player::IsMapObjectBuilt(MapObjectEnum mapObject) const {
  const auto* one = Find(mapObject);
  return one && one->isBuilt;
}

std::string Player::GetSaveDate() const { return GetSaveDateByScene(ScenesManagement::GetCurrentScene()); }
std::string Player::GetSaveDateByScene(Scenes scene) const {
  const std::string* date = DateOf(*this, scene);
  return date ? *date : "";
}
void Player::SetSaveDate() {
  if (std::string* date = DateOf(*this, ScenesManagement::GetCurrentScene())) *date = SaveDateText(DateTime::NowLocal());
}
