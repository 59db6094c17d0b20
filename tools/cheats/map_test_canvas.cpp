// The shortcuts of the map.

#include "game/world/map/map_manager.h"
#include "tools/cheats/test_canvas_controller.h"
#include "tools/performance/test_pets_performance.h"

REGISTER_COMPONENT(MapTestCanvasController);

std::vector<TestCanvasController::Group> MapTestCanvasController::Groups() {
  // The shared groups come first and this one is added behind them. The panel remembers the open
  // group by its position.
  std::vector<Group> groups = MapAndRoomTestCanvasController::Groups();
  // The component is looked up only when the group is filled, and it must exist by then.
  groups.push_back({"Pets", [this](Page& page) { Get<TestPetsPerformance>()->Fill(page); }});
  return groups;
}

// Reached through the shared "General" group, which calls this override. The base call keeps the
// shared button above these.
void MapTestCanvasController::FillGeneralCheats(Page& page) {
  MapAndRoomTestCanvasController::FillGeneralCheats(page);
  page.Buttons({{"Finish building", [] { MapManager::instance->ReduceBuildTimesBy(100000); }},
                {"Build cats' room", [] { MapManager::instance->BuildCatsRoom(); }},
                {"Build bunnies' room", [] { MapManager::instance->BuildBunniesRoom(); }},
                {"Build tree slide", [] { MapManager::instance->BuildTreeSlide(); }},
                {"Build seesaw", [] { MapManager::instance->BuildSeesaw(); }},
                {"Build Ferris wheel", [] { MapManager::instance->BuildFerrisWheel(); }}});
}
