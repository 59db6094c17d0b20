#pragma once
// Shelf: the rack on a room's wall. While the finger holds a thing over it, the thing stands small on the free place nearest to the
// finger; taken off, it is as large as before. The shelf knows of all things of the scene that may stand on it, where each was put, and
// keeps that.
//
// Each of its looks has places of its own, in the same order.

#include "game/core/mono_singleton.h"
#include "game/things/item_records.h"

class ObjectDragController;

class ShelfCustomizableContainer : public Component {
 public:
  std::vector<Ref<Object>> placePoints;
  FIELDS(placePoints)
  const std::vector<Ref<Object>>& GetPlacePoints() const { return placePoints; }
};

class Shelf : public MonoSingleton<Shelf> {
 public:
  static constexpr float DEFAULT_ROOM_ROTATION = 25;  // degrees that everything in the room leans back
  static constexpr float HELD_HEIGHT = 0.5f;          // a finger points at a thing's middle, and a place is where it stands

  std::vector<float> individualRacksHeightOffsets;  // by place
  float zOffset = 0;                                // how far behind a place its thing stands
  Ref<Collider> reach;                              // over this the finger is over the shelf
  FIELDS(individualRacksHeightOffsets, zOffset, reach)

  void OnCreated() override;
  void OnFirstRun() override { UpdatePlacePoints(); }
  void OnFrame() override;

  // --- called by things ---------------------------------------------------------------------------
  void OnObjectSelection(ObjectDragController& thing);
  void OnObjectDeselect();
  void PlaceToShelf(ObjectDragController& thing, int index, bool playSound);
  bool ReturnToShelf(ObjectDragController& thing, int index);  // to its old place or a free one; false: there is none
  void ExitShelf();                                            // the thing in the player's hand leaves it
  void RemoveFromShelf(ObjectDragController& thing);
  bool IsShelfSelected() const { return PointUnderFinger().has_value(); }
  bool ShelfEnabled() const { return isEnabled_; }
  void SetState(bool enabled) { isEnabled_ = enabled; }

  // --- places -------------------------------------------------------------------------------------
  std::optional<int> FindShelfIndex(Vec3 point) const;  // the nearest free one
  bool IsPositionTaken(int index) const;
  void UpdatePlacePoints();
  void UpdatePositionsInShelf();

  // --- records ------------------------------------------------------------------------------------
  ShelfItem* GetShelfItem(const std::string& name);
  bool IsInShelf(const std::string& name);
  void SetShelfItem(ShelfItem item);  // instead of the one with the same name
  const std::vector<ShelfItem>& GetShelfItems() const { return shelfItems_; }
  static std::optional<ShelfItem> LoadShelfData(const std::string& itemName);
  void SaveShelfData() const;

 private:
  void SetObjectPosition(ObjectDragController& thing, int index) const;
  std::optional<Vec3> PointUnderFinger() const;  // while the finger holds a thing over the shelf
  Routine FollowLook();

  std::vector<Ref<Object>> placePoints_;
  std::vector<ShelfItem> shelfItems_;
  std::vector<Ref<ObjectDragController>> things_;  // that were here, to lay them out again
  Ref<ObjectDragController> activeObject_;
  bool isEnabled_ = true;
};
