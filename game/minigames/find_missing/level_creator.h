#pragma once
// LevelCreator: the levels of FindMissingObjects. Their text says what lies on the belt and what in the box; here the pictures and places
// that its numbers mean are known. After the last level all but the first three start over, and whoever plays one again finds it with
// other foods.

#include "game/core/mono_singleton.h"
#include "game/minigames/find_missing/items.h"

namespace FindMissingObjects {

struct SavedItem {
  int spIndx = 0;
  bool target = false;
  FIELDS(spIndx, target)
};
struct SavedStage {
  int enum1 = 3, enum2 = 5;  // places on the belt, in the box
  std::vector<SavedItem> initial, dropped;
  FIELDS(enum1, enum2, initial, dropped)
};
struct SavedLevel {
  std::vector<SavedStage> stages;
  FIELDS(stages)
};
struct SavedLevels {
  std::vector<SavedLevel> levels;
  FIELDS(levels)
};

// What one stage consists of, in the order of its places.
struct Stage {
  Ref<Object> root;
  std::vector<Ref<InitialItem>> initial;
  std::vector<Ref<DroppedItem>> dropped;
};

NAMED_ENUM(InitialPosEnum, Count1 = 1, Count2, Count3, Count4, Count5)
NAMED_ENUM(DroppedPosEnum, Count5 = 5, Count6, Count7, Count8)

class LevelCreator : public MonoSingleton<LevelCreator> {
 public:
  static constexpr const char* FILE_NAME = "find_missing_objects_level_data.txt";
  static constexpr int TUTORIAL_LEVEL_COUNT = 3;  // never repeated

  struct InitialItemPlacement {
    InitialPosEnum posEnum = InitialPosEnum::Count3;
    std::vector<Vec2> positions;
    FIELDS(posEnum, positions)
  };
  struct DroppedItemPlacement {
    DroppedPosEnum posEnum = DroppedPosEnum::Count5;
    std::vector<Vec2> positions;
    FIELDS(posEnum, positions)
  };
  std::vector<Asset<Sprite>> availableSprites, itemSprites, fillerSprites;
  std::vector<Color> itemColors;     // the average colour of each item sprite
  float multS = 1.5f, multV = 1.5f;  // juice is stronger and brighter than that
  std::vector<InitialItemPlacement> initialItemPlacements;
  std::vector<DroppedItemPlacement> droppedItemPlacements;
  TemplateName initialItemPrefab, droppedItemPrefab, curtainPrefab;
  Vec2 boxMiddle{0, 0};
  FIELDS(NEEDED(availableSprites), itemSprites, fillerSprites, itemColors, multS, multV, initialItemPlacements, droppedItemPlacements,
         NEEDED(initialItemPrefab), NEEDED(droppedItemPrefab), curtainPrefab, boxMiddle)

  void OnCreated() override;
  int LevelCount() const { return static_cast<int>(levels_.levels.size()); }
  int CalculateActualLevelIndex(int currentLevel) const;
  const SavedLevel& GetLevel(int index) const { return levels_.levels.at(static_cast<std::size_t>(index)); }
  // Other foods in the same places; 0 = as written.
  int CreateSpriteOffset(int present) const;
  const Asset<Sprite>& GetSpriteByIndex(int index, int offset) const;
  Stage MakeStage(const SavedStage& saved, int spriteOffset) const;
  Color JuiceColor(const Stage& stage) const;

 private:
  Color Stronger(Color color) const;
  void HangCurtains(const Stage& stage) const;
  SavedLevels levels_;
};

}  // namespace FindMissingObjects
