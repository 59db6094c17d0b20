#pragma once
// GameManager: lives for the whole process. It holds the pause flag, decides whether the game's world may be touched, knows
// what can be dragged in the current scene, derives the balance version from the A/B assignment, and tells the game's date,
// which a developer can move.

#include "game/core/draggable.h"
#include "game/core/game_settings.h"
#include "game/core/holidays.h"
#include "game/core/mono_singleton.h"
#include "game/core/utilities.h"

class GameManager : public MonoSingleton<GameManager> {
 public:
  static constexpr int AB_BALANCING_TEST_ID = 10;
  static constexpr const char* AB_TEST_ID = "ab_test_id";
  static constexpr const char* AB_TEST_VARIANT = "ab_test_variant";
  static constexpr int PLAY_TIME_TO_AVOID_AB = 30;  // seconds of play after which no assignment is recorded any more

  Table<GameSettings> defaultSettings;
  CustomDate testingDate;
  Table<HolidayDatesInfoSO> holidaysSO;
  FIELDS(defaultSettings, testingDate, holidaysSO)

  static inline bool showInterstitials = true, showRewarded = true;  // developer switches
  bool gamePaused = false;

  void OnCreated() override;
  void OnFrame() override;
  void OnNewSceneLoad();  // after every scene load

  // --- pause and input --------------------------------------------------------------------------
  bool IsGamePaused() const { return gamePaused; }
  void SetGamePaused(bool paused) { gamePaused = paused; }
  void SetPauseTime();
  double GetPauseTime() const { return pauseTime_; }  // wall-clock seconds
  // World input is blocked while a panel is open or the game is paused. Every touch handler of the world asks this first.
  bool InputShouldBeBlocked() const;
  bool IsPointerOverUI(int finger) const;

  // --- what can be dragged ----------------------------------------------------------------------
  void AssignDraggableObject(Draggable& thing);
  void RemoveDraggableObject(const Draggable& thing);
  void DraggableObjectsResetOffsetGranted();
  bool AnyOtherDraggableObjectsInPos(const Draggable& thing, Vec3 position) const;
  void PlaceAllObjects();  // lets go of everything the player holds, where it is

  // --- balance ----------------------------------------------------------------------------------
  bool AbTestVariantSet() const;
  int GetAbTestId() const;
  int GetAbTestVariant() const;
  int GetBalanceVersion() const;
  const GameSettings& GetCurrentGameSettings() const;
  int GetPriceOf(MapObjectEnum mapObject) const;
  int GetPriceOf(const std::string& breed) const;

  // --- dates ------------------------------------------------------------------------------------
  void SetNowDateTime(int year, int month, int day);  // 0, 0, 0: the real date again
  DateTime GetNowDateTime() const;
  static bool IsHoliday(HolidayType type, const std::vector<HolidayType>& types);
  bool IsHolidayPeriod(HolidayType type) const;
  std::optional<DateTime> GetHolidayStartDate(HolidayType type) const;  // none when the table lacks the holiday
  std::optional<DateTime> GetHolidayEndDate(HolidayType type) const;
  std::optional<DateTime> GetHolidayLastRewardDate(HolidayType type) const;
  DateTime GetHolidayStartDate(const Holiday& holiday) const;
  static DateTime GetEasterDate(int year);

 private:
  struct Thing {
    Ref<Component> component;
    Draggable* draggable;
  };
  std::vector<Draggable*> DraggableObjects() const;  // a snapshot of those that live

  static inline bool initialized = false;
  static inline std::optional<CustomDate> currentDate;  // the active test date
  bool abTestSet_ = false;
  std::vector<Thing> draggableObjects_;
  double pauseTime_ = 0;
};
