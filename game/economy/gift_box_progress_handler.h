#pragma once
// GiftBoxProgressHandler: a room's level and the experience towards the next one, which pet care and mini-games bring. The level
// opens buttons, and gifts where the room has them.
//
// It also keeps the boxes that wait on the room's floor: one with coins for every game won, one with clothes now and then. They are
// gained anywhere, and placed when the room is there. What they look like and what is in them says game/economy/floor_gifts.h.

#include "game/core/mono_singleton.h"
#include "game/core/places.h"
#include "game/economy/floor_gifts.h"

class ButtonOnClick;

// A bar that fills towards the next level, with the level on it.
class GiftProgressBar : public Component {
 public:
  Ref<Image> fill;
  Ref<Text> level;
  Ref<Animator> star;  // its clip "Level" plays with each new number
  FIELDS(fill, level, star)
  void SetInitialValue(float part, bool isMaxLevel);
  void UpdateValue(float part, bool isMaxLevel);  // runs there; after a level-up to the end first. A hidden bar waits for its showing
  void ShowLevel(int value) { level_ = value; }   // said first
  void ResetBar() { SetInitialValue(0, false); }
  void OnEnabled() override;

 private:
  void Run();
  void ShowNumber(int value);
  int level_ = 0, shownLevel_ = -1;
  float newValue_ = 0;
  bool shouldUpdate_ = false;
};

class GiftBoxProgressHandler : public MonoSingleton<GiftBoxProgressHandler> {
 public:
  static constexpr int BASE_ITEMS_LEVEL = 3, DRESS_UP_LEVEL = 4, DECOR_LEVEL = 5;
  static constexpr float MAX_LEVEL_CLOTHES_GIFT_CHANCE = 0.3f;
  static constexpr float GIFT_BOX_DROP_DURATION = 1, GIFT_BOX_BOUNCE_DURATION = 0.2f;
  static constexpr Vec3 GIFT_BOX_DROP_OFFSET{0, 10, 4}, GIFT_BOX_BOUNCE_OFFSET{0, 0.4f, 0.3f};

  // The boxes on the floor, as they are saved.
  // A record: its name and all names in it are data, as players have them in their files.
  struct CoinGiftBoxes {
    std::vector<CoinGiftBox> giftBoxes;
    FIELDS(giftBoxes)
  };
  // A record: its name and all names in it are data, as players have them in their files.
  struct ClothesGiftBoxes {
    std::vector<ClothesGiftBox> giftBoxes;
    FIELDS(giftBoxes)
  };

  MapObjectEnum room = MapObjectEnum::DogsRoom;
  std::vector<int> xpNeededForLevel;  // entry L: from level L to L + 1; the list's length is the highest level
  std::vector<Ref<GiftProgressBar>> progressBars;
  TemplateName coinGiftBoxEntityPrefab, clothesGiftBoxEntityPrefab;
  Curve dynamicGiftBoxSpawnAreaCurve;                 // how far into the room, along the line
  float dynamicGiftBoxSpawnDistance = 0.14f;          // of two boxes, as a part of the line
  Vec3 spawnPosStart{0, 0, 0}, spawnPosEnd{0, 0, 0};  // the line on which they stand
  Vec3 birthdayBoxSpawnPos{0, 0, 0};                  // those of birthdays stand in a circle
  float maxGiftCircleRadius = 1;
  TemplateName clothesGiftPrefab, clothesGainedParticles;  // flies to the wardrobe's button; bursts there
  Curve clothesFlyCurve;                                   // sideways on the way
  float clothesFlyZAxis = 7.5f;                            // how far from the camera the button is in the room
  FIELDS(room, NEEDED(xpNeededForLevel), progressBars, NEEDED(coinGiftBoxEntityPrefab), NEEDED(clothesGiftBoxEntityPrefab),
         dynamicGiftBoxSpawnAreaCurve, dynamicGiftBoxSpawnDistance, spawnPosStart, spawnPosEnd, birthdayBoxSpawnPos, maxGiftCircleRadius,
         clothesGiftPrefab, clothesGainedParticles, clothesFlyCurve, clothesFlyZAxis)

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

  Signal<int> onLevelUp;  // the room's gifts listen

  // --- boxes on the floor (floor_gift_boxes.cpp) ---------------------------------------------------
  void GenerateAndSpawnGiftBoxes();
  void SpawnClothesGiftBox();
  // The party first decides what is in the box, then lets it fall.
  int PrepareBirthdayGiftBox(int coinAmount);
  void PlaceBirthdayGiftBox(int giftBoxSpawnIndex, bool animateDrop);
  void OnFloorGiftUnboxed(const DynamicGiftBox& box);
  void SaveCoinGiftBoxesData();
  void SaveClothesGiftBoxesData();
  void SetGiftsTo(bool state);  // shown or hidden
  void AnimateClothesGiftUnbox(const Asset<Sprite>& sprite, float spriteScale, Vec3 spawnPos);
  void TryToShowDressupNotification();
  void ScaleOnceDressupBtn();

 private:
  using FloorBox = std::shared_ptr<DynamicGiftBox>;  // shared with the box that shows it
  void LoadFloorBoxes();
  std::vector<int> TakenPlaces() const;
  DynamicGiftBoxEntity* MakeFloorBox(const std::string& prefab, const FloorBox& box);
  void GenerateAndSpawn(const std::string& prefab, const FloorBox& box);
  Vec3 GetRandomSpawnPosition(int& spawnIndex) const;
  Vec3 GetRandomBirthdayBoxSpawnPosition(int& spawnIndex) const;
  void Land(DynamicGiftBoxEntity& box);
  void FlyToWardrobe(ClothesGift& gift);

  std::vector<std::shared_ptr<CoinGiftBox>> coinGiftBoxes_;
  std::vector<std::shared_ptr<ClothesGiftBox>> clothesGiftBoxes_;
  std::vector<Ref<DynamicGiftBoxEntity>> spawnedGiftBoxes_;  // also those that are gone: their numbers stay valid

  std::string Key(const char* suffix) const;
  float Part() const;
  void SaveLevel();
  void ShowFirst();
  Routine ShowGained();
  void UpdateBars();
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
