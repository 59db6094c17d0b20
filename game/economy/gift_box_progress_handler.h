#pragma once
// GiftBoxProgressHandler: a room's level and the experience towards the next one, which pet care and mini-games bring. The level
// opens buttons, and gifts where the room has them.

#include "game/core/mono_singleton.h"
#include "game/core/places.h"

class ButtonOnClick;

// A bar that fills towards the next level, with the level on it.
class GiftProgressBar : public Component {
 public:
  Ref<Image> fill;
  Ref<Text> level;
  FIELDS(fill, level)
  void SetInitialValue(float part, bool isMaxLevel);
  void UpdateValue(float part, bool isMaxLevel);  // runs there; after a level-up to the end first. A hidden bar waits for its showing
  void ShowLevel(int value) { level_ = value; }   // said first
  void ResetBar() { SetInitialValue(0, false); }
  void OnEnabled() override;

 private:
  void Run();
  void ShowNumber();
  int level_ = 0, shownLevel_ = -1;
  float newValue_ = 0;
  bool shouldUpdate_ = false;
};

class GiftBoxProgressHandler : public MonoSingleton<GiftBoxProgressHandler> {
 public:
  static constexpr int BASE_ITEMS_LEVEL = 3, DRESS_UP_LEVEL = 4, DECOR_LEVEL = 5;

  MapObjectEnum room = MapObjectEnum::DogsRoom;
  std::vector<int> xpNeededForLevel;  // entry L: from level L to L + 1; the list's length is the highest level
  std::vector<Ref<GiftProgressBar>> progressBars;
  FIELDS(room, xpNeededForLevel, progressBars)

  void OnCreated() override;
  void OnFirstRun() override;

  void Initialize();
  int GetCurrentLevel();
  int GetCurrentXp() const { return currentXp_; }
  int GetMaxLevel() const { return static_cast<int>(xpNeededForLevel.size()); }
  MapObjectEnum GetRoomsEnum() const { return room; }
  int GetMinLevel() const;
  void AddXp(int value, bool giveCoinGiftBox = false);
  void SetLevel(int level);
  void CheckForLevelUp();  // one level at a time; what is beyond it is dropped

  Signal<int> onLevelUp;            // the room's gifts listen
  Signal<int> onCoinGiftBoxGained;  // worth so many coins

 private:
  std::string Key(const char* suffix) const;
  float Part() const;
  void SaveLevel();
  template <class Show>
  void EachBar(Show show);

  int currentLevel_ = 0, currentXp_ = 0;
  bool initialized_ = false;
};

// In a mini-game: brings the handler of the room that the player came from to life.
class GiftProgressHandlerController : public MonoSingleton<GiftProgressHandlerController> {
 public:
  Scenes correspondingScene = Scenes::DogRoom;  // when no room is known
  Ref<GiftBoxProgressHandler> dogsGiftProgressHandler, catsGiftProgressHandler, bunniesGiftProgressHandler;
  std::vector<Ref<ButtonOnClick>> roomButtons;
  FIELDS(correspondingScene, dogsGiftProgressHandler, catsGiftProgressHandler, bunniesGiftProgressHandler, roomButtons)
  void OnFirstRun() override;
  void SetRoomButtonsTo(Scenes scene);
  Scenes GetCorrespondingSceneName() const { return correspondingScene; }
};
