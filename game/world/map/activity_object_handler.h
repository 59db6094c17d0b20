#pragma once
// ActivityObjectHandler: a ride of the map. Pets come to it once it stands.

#include "game/core/skeleton/animations_controller_ui.h"
#include "game/pets/action_controller.h"
#include "game/world/map/map_object_handler.h"

class ActivityObjectHandler : public MapObjectHandler {
 public:
  Ref<ActionControllerBase> actionController;                                 // switched off until then
  Ref<Object> actionCollider;                                                 // where pets are dropped
  std::vector<Ref<AnimationsControllerUI>> panelConstructionAnimControllers;  // somebody works in its popup too
  MORE_FIELDS(MapObjectHandler, actionController, actionCollider, panelConstructionAnimControllers)

  void OnFirstRun() override;

 protected:
  void ShowMapObject(bool useTransition) override;
};
