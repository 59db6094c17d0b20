/*
 * Holds the records of movable things in memory, finds them by name, and writes them all when
 * their save group is saved.
 */
#include "game/things/map_item_data_controller.h"

#include "game/core/save/data_handler.h"

REGISTER_COMPONENT(MapItemDataController);

namespace {
// In scene "Garden" the thing "ball" gets "Garden_ball_data"; loading and saving must happen under
// the same active scene.
std::string DataKeyOf(const std::string& name) { return engine::Scenes::Active().Name() + "_" + name + "_data"; }
}  // namespace

void MapItemDataController::OnCreated() {
  if (Claim()) SaveGroups::Add(*this, SaveGroup::MapItems, [this] { SaveMapItemsData(); });
}

MapItem* MapItemDataController::GetMapItem(const std::string& name) {
  // The pointer is good until SetMapItem adds another.
  const auto at = std::find_if(mapItems_.begin(), mapItems_.end(), [&](const MapItem& one) { return one.name == name; });
  return at == mapItems_.end() ? nullptr : &*at;
}

std::optional<MapItem> MapItemDataController::LoadMapItemData(const std::string& itemName) {
  return DataManager::LoadData<MapItem>(DataKeyOf(itemName));
}
void MapItemDataController::SaveMapItemsData() const {
  for (const MapItem& item : mapItems_) DataManager::SaveData(DataKeyOf(item.name), item);
}
