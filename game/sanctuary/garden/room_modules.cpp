/*
 * Keeps the row of modules around the view and remembers which one is current. While the view may
 * move, OnFrame first lets Arrange shift the parts that are too far off, then makes the nearest
 * one current. The operations work the other way round: ChangeModule makes a part current at once,
 * sends the view after it and arranges the row shortly before the view arrives.
 */
#include "game/sanctuary/garden/room_modules.h"

#include "game/core/ground/nav_mesh_controller.h"
#include "game/core/panels/panels_controller.h"
#include "game/core/session/game_manager.h"
#include "game/core/view/camera_movement_controller.h"
#include "game/sanctuary/companions/sanctuary_companion_controller.h"
#include "game/sanctuary/garden/sanctuary_manager.h"

REGISTER_COMPONENT(Sanctuary::Module);
REGISTER_COMPONENT(Sanctuary::RoomModules)
    .Operation("ChangeToRelativeModule", &Sanctuary::RoomModules::ChangeToRelativeModule)
    .Operation("MoveToModule", &Sanctuary::RoomModules::MoveToModule);

namespace Sanctuary {

// Their particles would draw a line across the garden.
void Module::StopCompanions() {
  for (auto* friendHere : object().GetAllInChildren<Companion::SanctuaryCompanionController>()) {
    friendHere->StopMoving();
    friendHere->SetParticlesState(false);
  }
}
void Module::ResumeCompanions() {
  // Brings back only the particles; StopMoving is not undone here.
  for (auto* friendHere : object().GetAllInChildren<Companion::SanctuaryCompanionController>()) friendHere->SetParticlesState(true);
}

void RoomModules::OnFrame() {
  const auto* camera = CameraMovementController::instance.get();
  if (!camera || modules.empty() || !CameraMovementController::CanMove()) return;
  if (GameManager::instance->InputShouldBeBlocked()) return;
  const float x = camera->GetCurrentPosition().x;
  Arrange(x);
  if (const std::size_t nearest = Nearest(x); nearest != currentModuleIndex_) ChangeModule(nearest, false);
}

// All that jump do so together: the floor is laid anew once.
void RoomModules::Arrange(float around) {
  // With five modules of 16 the row is 80 and farthest 48: a part 48 to the left jumps 80 to the
  // right and is then 32 ahead.
  const float row = moduleXSize * static_cast<float>(modules.size()), farthest = row - moduleXSize * MOVE_THRESHOLD;
  for (const auto& module : modules) {
    const float distance = around - module->object().Position().x;
    // Only one end is inclusive. With four modules farthest is 32, and a part that jumps from 32
    // lands on -32; it must stay there, or it would jump back in the next frame.
    if (distance < farthest && distance >= -farthest) continue;
    module->StopCompanions();
    module->object().SetPosition(module->object().Position() + Vec3(distance > 0 ? row : -row, 0, 0));
    jumped_.push_back(module);
  }
  if (jumped_.empty()) return;
  if (NavMeshController::instance) NavMeshController::instance->RebakeSurfaces();
  // Only after the new floor is laid, when the parts stand in their final places.
  for (const auto& module : jumped_) module->ResumeCompanions();
  jumped_.clear();
}

std::size_t RoomModules::Nearest(float x) const {
  std::size_t nearest = 0;
  float least = kInfinity;
  for (std::size_t i = 0; i < modules.size(); ++i) {
    const float distance = std::abs(modules[i]->object().Position().x - x);
    // Of two equally near parts the first in the list wins.
    if (distance < least) least = distance, nearest = i;
  }
  return nearest;
}

void RoomModules::ChangeModule(std::size_t index, bool adjustCamera) {
  // Listeners to onChangeFrom still find the old part in CurrentModule, those to onChangeTo the
  // new one.
  modules[currentModuleIndex_]->onChangeFrom();
  currentModuleIndex_ = index;
  modules[index]->onChangeTo();
  CameraMovementController* camera = CameraMovementController::instance.get();
  if (!adjustCamera || !camera) return;
  camera->UpdateHorizontalPosition(modules[index]->object().Position().x, roomChangeDuration, Ease::Linear, true);
  // A second change before the delay is over replaces the first, so the row is arranged once,
  // around the last target.
  Tweens::Cancel(tweenDelayId_);
  tweenDelayId_ = Tweens::Call(*this, roomChangeDuration * 0.75f, [this] { Arrange(CurrentModule()->object().Position().x); }).Id();
}

void RoomModules::ChangeToRelativeModule(int step) {
  const int count = static_cast<int>(modules.size());
  if (count == 0 || !CameraMovementController::CanMove()) return;
  // Adding count keeps the sum from going negative: of five parts, step -1 from 0 gives (0 - 1 +
  // 5) % 5 = 4.
  ChangeModule(static_cast<std::size_t>((static_cast<int>(currentModuleIndex_) + step % count + count) % count), true);
}

// The lesson moves the view although the player can't.
void RoomModules::MoveToModule(Ref<Object> module) {
  if (!CameraMovementController::CanMove() && SanctuaryManager::IsTutorialFinished()) return;
  // For the part that is already current nothing happens, and no signal is sent.
  for (std::size_t i = 0; i < modules.size(); ++i)
    if (module == &modules[i]->object() && i != currentModuleIndex_) return ChangeModule(i, true);
}

}  // namespace Sanctuary
