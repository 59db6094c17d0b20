#pragma once
// TrashController: what the raccoon leaves behind on a room's floor. It lies there when the player comes back, and more turns up while
// nobody looks; a tap clears it away and pays a few coins. What lies where is saved for each room.
//
// A piece never lies in front of or behind a thing that wants to be touched, and not under the buttons in the picture's corners: the
// marked part of the floor ends before them.

#include "game/core/mono_singleton.h"

struct TrashData {
  int spriteIndex = 0;
  Vec3 position{0, 0, 0};
  FIELDS(spriteIndex, position)
  bool operator==(const TrashData& other) const { return spriteIndex == other.spriteIndex && position == other.position; }
};

// The record of a room, in the order in which the pieces appeared.
// A record: its name and all names in it are data, as players have them in their files.
struct TrashDataManager {
  std::vector<TrashData> trashData;
  FIELDS(trashData)
  void AddTrashData(const TrashData& data) { trashData.push_back(data); }
  void RemoveTrashData(const TrashData& data);  // one entry, should two be alike
  const std::vector<TrashData>& GetAllTrashData() const { return trashData; }
};

// One piece.
class Trash : public Component {
 public:
  Ref<SpriteRenderer> spriteRenderer;
  TemplateName destroyParticle;  // the piece flies up in it, and is gone
  FIELDS(NEEDED(spriteRenderer), NEEDED(destroyParticle))

  void SetTrashInformation(const TrashData& data, const Asset<Sprite>& sprite, int giveCoinsAmount);
  void OnPointerClick(PointerEvent&) override;

 private:
  void FlyAway();
  TrashData data_;
  int giveCoinsAmount_ = 0;
};

class TrashController : public MonoSingleton<TrashController> {
 public:
  static constexpr float OUTSIDE_CAMERA_SPAWN_TRESHOLD = 1;  // floor hidden beside the view that is worth using
  static constexpr float FAR_FROM_THE_FLOOR = 20;
  static constexpr int MIN_TUTORIAL_PROGRESS = 7, TRIES = 12;

  Ref<Object> trashHolderParent;
  TemplateName trashPrefab;
  std::vector<Asset<Sprite>> trashSprites;
  int giveAmountOfCoins = 2, trashAmountLimit = 4;
  float trashSpawnTimer = 3600;        // seconds away for one piece, when the game was closed meanwhile
  float playingTrashSpawnTimer = 120;  // seconds for one piece while the game runs, in this room or elsewhere
  Ref<Object> minRoomPos, maxRoomPos;  // corners of the floor that it uses
  FIELDS(NEEDED(trashHolderParent), NEEDED(trashPrefab), trashSprites, giveAmountOfCoins, trashAmountLimit, trashSpawnTimer,
         playingTrashSpawnTimer, NEEDED(minRoomPos), NEEDED(maxRoomPos))

  void OnCreated() override;
  void OnFirstRun() override;
  void OnFrame() override;

  void SpawnSavedTrashObjects(const std::vector<TrashData>& saved);
  void SpawnNewTrashObjects(int savedPieces);
  void SpawnTrashOutsideCameraView();
  void SetTrashVisibility(bool visible);
  void Forget(const TrashData& data) { trashDataManager_.RemoveTrashData(data); }
  const TrashDataManager& GetTrashData() const { return trashDataManager_; }

 private:
  bool MayLieHere() const;
  int PiecesForTimeAway() const;
  void SpawnTrash(Vec3 place);
  void SpawnTrashPrefab(const TrashData& data);
  std::optional<Vec3> AnyPlace() const;
  std::optional<Vec3> PlaceOutOfView() const;
  bool IsInReach(Vec3 place) const;

  TrashDataManager trashDataManager_;
  std::string recordKey_, spawnedAfterQuit_;  // the latter: a stat
  Vec2 minMaxRoomWidth_{0, 0}, minMaxRoomDepth_{0, 0};
  float spawnTimer_ = 0;
};
