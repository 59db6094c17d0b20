// The shortcuts of the map.

#include "game/world/map/map_manager.h"
#include "tools/cheats/test_canvas_controller.h"

REGISTER_COMPONENT(MapTestCanvasController);

void MapTestCanvasController::FillGeneralCheats(Page& page) {
  MapAndRoomTestCanvasController::FillGeneralCheats(page);
  page.Buttons({{"Finish building", [] { MapManager::instance->ReduceBuildTimesBy(100000); }},
                {"Build cats' room", [] { MapManager::instance->BuildCatsRoom(); }},
                {"Build bunnies' room", [] { MapManager::instance->BuildBunniesRoom(); }},
                {"Build tree slide", [] { MapManager::instance->BuildTreeSlide(); }},
                {"Build seesaw", [] { MapManager::instance->BuildSeesaw(); }},
                {"Build Ferris wheel", [] { MapManager::instance->BuildFerrisWheel(); }}});
}
