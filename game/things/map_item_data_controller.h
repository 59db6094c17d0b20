#pragma once
// MapItemDataController: remembers where the scene's movable things stand that belong on no shelf.

#include "game/core/mono_singleton.h"
#include "game/things/item_records.h"

class MapItemDataController : public MonoSingleton<MapItemDataController> {
 public:
  FIELDS()
  void OnCreated() override;
  void SetMapItem(MapItem item) { mapItems_.push_back(std::move(item)); }
  MapItem* GetMapItem(const std::string& name);
  const std::vector<MapItem>& GetMapItems() const { return mapItems_; }

  static std::optional<MapItem> LoadMapItemData(const std::string& itemName);
  void SaveMapItemsData() const;

 private:
  std::vector<MapItem> mapItems_;
};
