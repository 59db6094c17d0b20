/*
 * Runs a visit to decor mode from the request to enter until the room is handed back. Both ways go
 * through Cover, which raises the tap blocker, starts the fade and runs the matching Perform step
 * once the screen is dark. Entering sets isActive_ at the request and leaving clears it in the
 * covered step, so the two fades are treated differently on purpose of that flag. The clock read
 * on entering is used again on leaving to tell how long the visit took.
 */
#include "game/room/decor/decor_controller.h"

#include "game/core/branches.h"
#include "game/core/log.h"
#include "game/core/panels/buttons_controller.h"
#include "game/core/save/saved_stats.h"
#include "game/core/session/game_manager.h"
#include "game/core/session/scenes_management.h"
#include "game/core/stats.h"
#include "game/core/time_away.h"
#include "game/core/view/camera_movement_controller.h"
#include "game/economy/gift_box_progress_handler.h"
#include "game/pets/room_pet_behaviour.h"
#include "game/room/decor/decor_item.h"
#include "game/room/decor/decor_ui_controller.h"
#include "kit/analytics/quill_pulse_events_manager.h"
#include "kit/core/saved_data.h"

namespace Decor {

REGISTER_COMPONENT(DecorController)
    .Operation("EnterDecor", &DecorController::EnterDecor)
    .Operation("ExitDecor", &DecorController::ExitDecor);

void DecorController::OnCreated() {
  if (!Claim()) return;
  if (clicksBlockGO) clicksBlockGO->SetActive(false);
  // The scene is searched only when no item was listed. The search leaves out items without
  // itemData, but a listed one may lack it, so HasNewNotifications tests for it again.
  if (decorItems.empty())
    for (DecorItem* item : object().Scene().GetAll<DecorItem>(true))
      if (item->itemData) decorItems.emplace_back(item);
  ActiveBranch::Answer(Branch::Decor, *this, [this] { return isActive_; });
  PetNeighbours::movePetFromScene.Answer(*this, [this](PetBehaviour& pet) { MovePetFromScene(pet); });
}

// --- the curtain --------------------------------------------------------------------------------

// False while it moves for somebody else: then nothing happens, and nothing may have changed yet.
bool DecorController::Cover(void (DecorController::*then)()) {
  // This test has to come before the blocker goes up: only the covered steps take the blocker
  // down, so after a refusal it would stay and swallow taps.
  if (ScenesManagement::instance->IsFading()) return false;
  if (clicksBlockGO) clicksBlockGO->SetActive(true);
  // The fade goes on after this call has returned, so the callback holds a Ref and tests it. If
  // the controller is gone by then, the step is skipped.
  ScenesManagement::instance->FadeInScreen(fadeSprite, false, [self = Ref(this), then] {
    if (self) (*self.*then)();
  });
  return true;
}

// --- entering -----------------------------------------------------------------------------------

void DecorController::EnterDecor() {
  if (ActiveBranch::IsAnyBranchActive()) return engine::Log::Message("Cannot enter decor, since other branch is active!");
  // The flag, the visit count and the layers wait until Cover has agreed. Set earlier, a refusal
  // would leave the mode active with no covered step to come.
  if (!Cover(&DecorController::PerformEnterActions)) return;
  Log::Message("Entering Decor branch");
  isActive_ = true;
  CountVisit();
  GameManager::instance->PlaceAllObjects();
  if (CameraMovementController::instance) CameraMovementController::instance->ChangeRaycasterLayers(activeLayersOnClick);
}

void DecorController::CountVisit() {
  // The stat holds the visits before this one. Stored 0 makes this visit 1 and sends
  // first_enter_time, stored 4 makes it 5 and sends entered_5_times, stored 6 makes it 7 and sends
  // nothing.
  const int visits = SavedStats::GetStat(Stats::DECOR_ENTER_TIMES) + 1, playTime = static_cast<int>(Quillon::SavedData::total_play_time);
  const auto send = [&](const std::string& name) {
    QuillPulseEventsManager::SendCustomEvent("Player Behavior", "Enter Times", "Decor", name, playTime);
  };
  if (visits == 1) send("first_enter_time");
  else if (visits % 5 == 0) send(Format("entered_{0}_times", visits));
  SavedStats::SetStat(Stats::DECOR_ENTER_TIMES, visits);
}

// The screen is covered. The curtain opens at once, so all of this is done before anybody sees it.
void DecorController::PerformEnterActions() {
  // Room pets are prepared before they are moved. For any other pet the cast gives null and it is
  // only moved.
  for (PetBehaviour* pet : Pets()) {
    if (auto* resident = dynamic_cast<Pet::RoomPetBehaviour*>(pet)) resident->PrepareForDecor();
    MovePetFromScene(*pet);
  }
  ScenesManagement::instance->FadeOut();
  SetObjectsActiveState(false);
  if (clicksBlockGO) clicksBlockGO->SetActive(false);
  for (const auto& item : decorItems)
    if (item) item->OnEnterDecor();
  enterTime_ = Time::WallSeconds();
  // Sent when pets, objects and items are already in their decor state, so listeners such as
  // DecorNavigationButton find the room ready.
  ActiveBranch::onDecorEnter();
  LookAtNearestBuilding();
}

// The village is long, and where nothing stands yet there is nothing to tap.
void DecorController::LookAtNearestBuilding() {
  // Only unlocked items with a mapObjectHandler are candidates. Where there are none, the camera
  // stays where it is.
  auto* view = CameraMovementController::instance.get();
  const Camera* camera = Camera::Main();
  if (!view || !camera) return;
  const auto way = [view](const DecorItem& item) { return std::abs(item.object().Position().x - view->GetCurrentPosition().x); };
  const DecorItem* nearest = nullptr;
  // Distance counts along x only, and of two equally near items the earlier one in the list stays
  // chosen.
  for (const auto& item : decorItems)
    if (item && item->mapObjectHandler && !item->ItemLockedByProgress() && (!nearest || way(*item) < way(*nearest))) nearest = item.get();
  // The middle of the viewport is 0.5, so a building between 0.15 and 0.85 is in view well enough.
  // At 0.8 it is 0.3 off and the camera stays; at 0.95 it is 0.45 off and the camera moves.
  if (!nearest || std::abs(camera->WorldToViewport(nearest->object().Position()).x - 0.5f) < 0.35f) return;
  view->UpdateHorizontalPosition(nearest->object().Position().x, 0.8f, Ease::InOutSine);
}

// The list is made anew at each call, so leaving brings back the pets that are there at that time,
// not a list remembered from entering.
std::vector<PetBehaviour*> DecorController::Pets() const {
  if (ScenesManagement::IsActiveScene(Scenes::MainMap)) return PetNeighbours::getMapPets();
  const auto residents = Pet::RoomPetBehaviour::PetsInRoom();
  return {residents.begin(), residents.end()};
}

void DecorController::MovePetFromScene(PetBehaviour& pet) {
  if (petsHidePos) pet.MovePetFromScene(petsHidePos->Position());
}

// --- leaving ------------------------------------------------------------------------------------

void DecorController::ExitDecor() {
  // The flag is tested first because Cover already starts the curtain; outside decor mode it must
  // not be reached.
  if (!isActive_ || !Cover(&DecorController::PerformExitActions)) return;
  if (CameraMovementController::instance) CameraMovementController::instance->ChangeRaycasterLayersToDefault();
}

void DecorController::PerformExitActions() {
  // Cleared before the exit signal and before the buttons are enabled again, so whoever asks in
  // answer to them finds decor mode closed.
  isActive_ = false;
  ActiveBranch::onDecorExit();
  for (PetBehaviour* pet : Pets()) pet->ReturnPetToScene();
  ScenesManagement::instance->FadeOut();
  SetObjectsActiveState(true);
  if (clicksBlockGO) clicksBlockGO->SetActive(false);
  if (DecorUIController::instance) DecorUIController::instance->OnExitDecor();
  for (const auto& item : decorItems)
    if (item) item->OnExitDecor();
  // Both clock readings are taken under the curtain: covered at 1000 on entering and at 1060 on
  // leaving, 60 seconds are passed on.
  TimeAway::Pass(Time::WallSeconds() - enterTime_);
}

// No earlier state is kept: with true every object in objectsToDisable is switched on. The buttons
// are asked for only on the way back.
void DecorController::SetObjectsActiveState(bool state) {
  if (GiftBoxProgressHandler::instance) GiftBoxProgressHandler::instance->SetGiftsTo(state);
  for (const auto& one : objectsToDisable)
    if (one) one->SetActive(state);
  if (state && ButtonsController::instance) ButtonsController::instance->TryToEnableButtons();
}

bool DecorController::HasNewNotifications() const {
  return std::any_of(decorItems.begin(), decorItems.end(),
                     [](const auto& item) { return item && item->itemData && item->itemData->AnyThemeHasNotification(); });
}

}  // namespace Decor
