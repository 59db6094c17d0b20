/*
 * Gives a map activity its build time and the construction animations of its popup, and lets pets
 * in when it is shown.
 */
#include "game/world/map/activity_object_handler.h"

#include "game/core/session/game_manager.h"

REGISTER_COMPONENT(ActivityObjectHandler)
    .Operation("TryToPurchaseMapObject", &ActivityObjectHandler::TryToPurchaseMapObject)
    .Operation("OnSuccessfulBuy", &ActivityObjectHandler::OnSuccessfulBuy)
    .Operation("LockedMapObjectButtonClicked", &ActivityObjectHandler::LockedMapObjectButtonClicked)
    .Operation("OnBuildMapObjectButtonClicked", &ActivityObjectHandler::OnBuildMapObjectButtonClicked);

void ActivityObjectHandler::OnFirstRun() {
  // Set before the base class runs its own start, so the time is already there for it.
  SetBuildTime(GameManager::instance->GetCurrentGameSettings().activityObjects);
  MapObjectHandler::OnFirstRun();
  ShowPlan(panelConstructionAnimControllers);
  StartConstruction(panelConstructionAnimControllers, true);
}

void ActivityObjectHandler::ShowMapObject(bool useTransition) {
  MapObjectHandler::ShowMapObject(useTransition);
  // The controller is optional; without one only the drop area is switched on.
  if (actionController) actionController->SetEnabled(true);
  Show(actionCollider, true);
}
