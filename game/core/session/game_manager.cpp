/*
 * Holds the state that outlasts a scene and answers the game's common questions about input,
 * dragging, prices and dates. The A/B assignment, the developer switches and the test date are
 * kept in SavedStats, so the stats must be loaded before OnCreated runs. Prices go through the
 * balance version, which comes from the stored assignment. Holiday checks go through
 * GetNowDateTime, so a moved date shifts them all together.
 */
#include "game/core/session/game_manager.h"

#include "game/core/panels/panels_controller.h"
#include "game/core/save/saved_stats.h"
#include "game/core/stats.h"
#include "kit/analytics/quill_pulse_events_manager.h"
#include "kit/core/ab_testing.h"
#include "kit/core/saved_data.h"

REGISTER_COMPONENT(GameManager).Priority(-90);  // after DataHandler, which loads the stats read here

void GameManager::OnCreated() {
  // Claim comes first, so an object that fails it leaves the flag untouched. The flag is static:
  // the setup below runs once per process.
  if (!Claim() || std::exchange(initialized, true)) return;
  object().KeepAcrossScenes();
  OnNewSceneLoad();
  showInterstitials = SavedStats::GetStat(Stats::HIDE_INTERSTITIALS) == 0;
  showRewarded = SavedStats::GetStat(Stats::HIDE_REWARDED) == 0;
  const int year = SavedStats::GetStat(Stats::CUSTOM_YEAR_SET), month = SavedStats::GetStat(Stats::CUSTOM_MONTH_SET),
            day = SavedStats::GetStat(Stats::CUSTOM_DAY_SET);
  // A zero in any part means that no test date is stored.
  if (year && month && day) SetNowDateTime(year, month, day);
}

void GameManager::OnNewSceneLoad() {
  // True only for an assignment of the balancing test. An assignment of another test leaves the
  // flag false, but OnFrame still won't overwrite it.
  abTestSet_ = AbTestVariantSet() && GetAbTestId() == AB_BALANCING_TEST_ID;
  // Things of the scene before must not be offered for dragging in the new one.
  draggableObjects_.clear();
}

// Records the kit's assignment once per install, and only when it came early enough in the player's first game.
void GameManager::OnFrame() {
  if (abTestSet_ || Quillon::ABTesting::state != Quillon::ABTesting::STATE_ENABLED || AbTestVariantSet()) return;
  // The cast drops fractions: 29.9 seconds still pass, 30 don't.
  if (static_cast<int>(Quillon::SavedData::total_play_time) >= PLAY_TIME_TO_AVOID_AB) return;
  const int test = Quillon::ABTesting::test_id, variant = Quillon::ABTesting::variant_id;
  SavedStats::SetStat(AB_TEST_ID, test);
  SavedStats::SetStat(AB_TEST_VARIANT, variant);
  QuillPulseEventsManager::SendCustomEvent("Others", "AB Tests", Format("Test ID: {0}", test), Format("Test Variant: {0}", variant), -1);
  abTestSet_ = true;
}

// --- pause and input ----------------------------------------------------------------------------

void GameManager::SetPauseTime() { pauseTime_ = Time::WallSeconds(); }

bool GameManager::InputShouldBeBlocked() const {
  // Where no PanelsController exists, only the pause flag counts.
  return gamePaused || (PanelsController::instance && PanelsController::instance->AnyPanelEnabled());
}

bool GameManager::IsPointerOverUI(int finger) const { return engine::Pointer::IsOverInterface(finger); }

// --- what can be dragged ------------------------------------------------------------------------

void GameManager::AssignDraggableObject(Draggable& thing) { draggableObjects_.push_back({&thing.AsComponent(), &thing}); }
// Found by address; a thing that isn't registered is ignored.
void GameManager::RemoveDraggableObject(const Draggable& thing) {
  auto at = std::find_if(draggableObjects_.begin(), draggableObjects_.end(), [&](auto& one) { return one.draggable == &thing; });
  if (at != draggableObjects_.end()) draggableObjects_.erase(at);
}
// The raw Draggable pointer may be used only while its component reference still holds, so ended
// things are filtered out before anyone touches them.
std::vector<Draggable*> GameManager::DraggableObjects() const {
  std::vector<Draggable*> living;
  for (const Thing& one : draggableObjects_)
    if (one.component) living.push_back(one.draggable);
  return living;
}
void GameManager::DraggableObjectsResetOffsetGranted() {
  for (Draggable* thing : DraggableObjects()) thing->ResetProperlyPlaced();
}
bool GameManager::AnyOtherDraggableObjectsInPos(const Draggable& thing, Vec3 position) const {
  // The thing itself is skipped, or it would block its own place. Another one blocks when its
  // centre is nearer than 0.1 units.
  for (Draggable* other : DraggableObjects())
    if (other != &thing && glm::distance(other->DragPosition(), position) < 0.1f) return true;
  return false;
}
void GameManager::PlaceAllObjects() {
  // Placing runs drop actions, which may end other things: each is looked at again when its turn comes.
  const std::vector<Thing> snapshot = draggableObjects_;
  for (const Thing& one : snapshot)
    if (one.component && one.draggable->IsDragging()) one.draggable->Place(true);
  // Raised after the placing, and also when nothing was being dragged.
  HeldPets::onStopDragging();
}

// --- balance ------------------------------------------------------------------------------------

bool GameManager::AbTestVariantSet() const { return SavedStats::GetStat(AB_TEST_VARIANT, -1) != -1; }
int GameManager::GetAbTestId() const { return SavedStats::GetStat(AB_TEST_ID); }
int GameManager::GetAbTestVariant() const { return SavedStats::GetStat(AB_TEST_VARIANT); }
// Test 10 with variant 2 gives version 2; variant 2 of any other test gives 0, the same as no
// assignment.
int GameManager::GetBalanceVersion() const { return AbTestVariantSet() && GetAbTestId() == AB_BALANCING_TEST_ID ? GetAbTestVariant() : 0; }

const GameSettings& GameManager::GetCurrentGameSettings() const {
  // Static, so the returned reference stays valid without a settings table. Its lists are empty,
  // and the price lookups then end at 0.
  static const GameSettings none;
  return defaultSettings ? *defaultSettings : none;
}
// Rooms are searched before activity objects, and the first match decides. An object without a
// record costs 0.
int GameManager::GetPriceOf(MapObjectEnum mapObject) const {
  const GameSettings& settings = GetCurrentGameSettings();
  for (const auto* records : {&settings.rooms, &settings.activityObjects})
    for (const MapObjectPurchasableInfoSO& one : *records)
      if (one.mapObject == mapObject) return one.GetPrice();
  return 0;
}
int GameManager::GetPriceOf(const std::string& breed) const {
  for (const PetPurchasableInfoSO& one : GetCurrentGameSettings().pets)
    if (one.breed == breed) return one.GetPrice();
  return 0;
}

namespace {
int BalanceVersion() { return GameManager::instance->GetBalanceVersion(); }
// Picks the entry for the balance version and falls back to the first one. With {100, 80}, version
// 1 gives 80 and version 2 gives 100; an empty list gives 0.
int EntryOfVersion(const std::vector<int>& list) {
  if (list.empty()) return 0;
  const auto version = static_cast<std::size_t>(BalanceVersion());
  return version < list.size() ? list[version] : list[0];
}
}  // namespace

int PurchasableInfoSO::GetPrice() const { return EntryOfVersion(prices); }
int PurchasableInfoSO::GetUnlockTime() const { return EntryOfVersion(unlockTimes); }
// The given factor applies only to versions other than 0, which is the baseline.
float GameSettings::Modifier(float inOtherVersions) { return BalanceVersion() == 0 ? 1.0f : inOtherVersions; }

// --- dates --------------------------------------------------------------------------------------

void GameManager::SetNowDateTime(int year, int month, int day) {
  testingDate = {year, month, day};
  currentDate = testingDate;
  // Stored so that OnCreated can restore the moved date at the next start. Zeros are stored too,
  // and OnCreated skips them.
  SavedStats::SetStat(Stats::CUSTOM_YEAR_SET, year);
  SavedStats::SetStat(Stats::CUSTOM_MONTH_SET, month);
  SavedStats::SetStat(Stats::CUSTOM_DAY_SET, day);
}

// Only the day is moved; hour, minute and second still come from the device's clock.
DateTime GameManager::GetNowDateTime() const {
  const DateTime now = DateTime::NowLocal();
  if (!currentDate) return now;
  // A date that is no date counts as unset, or the game could never start again.
  const DateTime moved{currentDate->year, currentDate->month, currentDate->day, now.hour, now.minute, now.second};
  return moved.IsValid() ? moved : now;
}

bool GameManager::IsHoliday(HolidayType type, const std::vector<HolidayType>& types) {
  return std::find(types.begin(), types.end(), type) != types.end();
}

bool GameManager::IsHolidayPeriod(HolidayType type) const {
  const auto start = GetHolidayStartDate(type), end = GetHolidayEndDate(type);
  if (!start || !end) return false;
  const DateTime now = GetNowDateTime(), today{now.year, now.month, now.day};
  // Both ends belong to the period. The time of day is left out of today, so the last day counts
  // in full.
  return *start <= today && today <= *end;
}

std::optional<DateTime> GameManager::GetHolidayStartDate(HolidayType type) const {
  const Holiday* holiday = holidaysSO ? holidaysSO->GetHolidayInfo(type) : nullptr;
  return holiday ? std::optional(GetHolidayStartDate(*holiday)) : std::nullopt;
}
std::optional<DateTime> GameManager::GetHolidayEndDate(HolidayType type) const {
  const Holiday* holiday = holidaysSO ? holidaysSO->GetHolidayInfo(type) : nullptr;
  // The first day counts as one: a start on 20 December with 3 active days ends on 22 December.
  return holiday ? std::optional(GetHolidayStartDate(*holiday).AddDays(holiday->activeDays - 1)) : std::nullopt;
}
// Counts rewardDays instead of activeDays, so rewards may end on another day than the holiday.
std::optional<DateTime> GameManager::GetHolidayLastRewardDate(HolidayType type) const {
  const Holiday* holiday = holidaysSO ? holidaysSO->GetHolidayInfo(type) : nullptr;
  return holiday ? std::optional(GetHolidayStartDate(*holiday).AddDays(holiday->rewardDays - 1)) : std::nullopt;
}

// Easter is counted back from its Sunday: with 7 reward days and Easter on 20 April, it starts on
// 14 April. For the others, a start of 20 December means 2024 when asked in February 2025, and
// 2025 when asked in April 2025.
DateTime GameManager::GetHolidayStartDate(const Holiday& holiday) const {
  const DateTime now = GetNowDateTime();
  // The last reward day of Easter is Easter Sunday itself.
  if (holiday.holidayType == HolidayType::EasterEvent) return GetEasterDate(now.year).AddDays(1 - holiday.rewardDays);
  // A winter season that began last December is still the current one until spring.
  const int year = now.month <= 3 ? now.year - 1 : now.year;
  const int month = Clamp(holiday.holidayStartDay.month, 1, 12);
  // The month is clamped first because the day's limit depends on it. 29 February becomes 28
  // February in a common year.
  return {year, month, Clamp(holiday.holidayStartDay.day, 1, DateTime::DaysInMonth(year, month))};
}

// Carter's method for the Gregorian calendar, 1900 to 2099.
DateTime GameManager::GetEasterDate(int year) {
  // For 2025: 225 - 11 * 11 = 104, lowered by thirties to 44. Then e = 2576 % 7 = 0 and q = 51,
  // which is 20 April.
  int d = 225 - 11 * (year % 19);
  while (d > 50) d -= 30;
  if (d > 48) --d;
  const int e = (year + year / 4 + d + 1) % 7, q = d + 7 - e;
  // q counts days from the start of March, so 32 is 1 April.
  return q < 32 ? DateTime{year, 3, q} : DateTime{year, 4, q - 31};
}
