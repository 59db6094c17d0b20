#include "game/things/pet_drag_controller.h"

#include "game/core/ground/z_depth_limit.h"
#include "game/core/session/game_manager.h"
#include "game/core/sound/haptic_feedback_controller.h"
#include "game/core/sound/sounds_controller.h"
#include "game/core/utilities.h"
#include "game/core/view/camera_movement_controller.h"
#include "game/core/world_taps.h"
#include "game/things/action_collider_trigger.h"

REGISTER_COMPONENT(PetDragController);

void PickupObject::OnEnded() {
  if (clicked_) anyObjectIsClicked = false;
}

// --- press, drag, release -----------------------------------------------------------------------

bool PetDragController::MayStart() const {
  return petBehaviour && petBehaviour->stage != PetBehaviour::Stage::Baby &&
         !(GameManager::instance && GameManager::instance->InputShouldBeBlocked()) && petBehaviour->CanDrag();
}

void PetDragController::OnPointerDown(PointerEvent& event) {
  wasCarried_ = false;
  if (!MayStart() || anyObjectIsClicked) return;
  pressedAt_ = event.position;
  dragStartTime_ = Time::Now();
  dragTweenId_ = Tweens::Call(*this, CLICK_TIME_TRESHOLD, [this] { ExecuteOnPointerDownActions(); }).Id();
  CameraMovementController::ChangeCanMoveState(false);
  if (CameraMovementController::instance) CameraMovementController::instance->StopInertiaCoroutine();
  anyObjectIsClicked = clicked_ = true;
}

// A finger that moves need not wait.
void PetDragController::OnDrag(PointerEvent&) {
  if (!clicked_ || isDragging_ || !MayStart() || lastPickedObject != this) return;
  Tweens::Cancel(dragTweenId_);
  ExecuteOnPointerDownActions();
}

void PetDragController::ExecuteOnPointerDownActions() {
  lastPickedObject = this;
  isDragging_ = true;
  if (!hasPickupThreshold) petBehaviour->OnPetPickUp();
}

void PetDragController::OnPointerUp(PointerEvent&) {
  if (!clicked_) return;
  clicked_ = false;
  Tweens::Cancel(dragTweenId_);
  if (!isDragging_ && Time::Now() - dragStartTime_ <= CLICK_TIME_TRESHOLD) {  // only a tap
    anyObjectIsClicked = false;
    CameraMovementController::ChangeCanMoveState(true);
    return;
  }
  if (!isDragging_) ExecuteOnPointerDownActions();  // a slow frame swallowed the drag
  PerformPlacement(true);
  HapticFeedbackController::Pulse(HapticDuration::Light);
}

// Also for pets that may not be taken now, in their bed or bath.
void PetDragController::OnPointerClick(PointerEvent&) {
  if (!wasCarried_ && petBehaviour && !WorldTapsAreRefused()) petBehaviour->OnStroked();
}

// --- carrying -----------------------------------------------------------------------------------

void PetDragController::OnFrame() {
  if (!isDragging_ || !dragInfoSO) return;
  if (!engine::Pointer::IsDown()) return PerformPlacement(true);  // the release got lost
  timeSinceHold_ += Time::Delta();
  if (hasPickupThreshold && timeSinceHold_ <= holdThreshold) return;
  if (!lifted_ && !MayStart()) return;  // it has climbed into its bath meanwhile
  CameraMovementController::ChangeCanMoveState(false);
  UpdateCamera();
  if (!lifted_) Lift();
  MovePet();
}

float PetDragController::FingerDepth(Vec2 finger) const {
  const SceneDragInfoSO& info = *dragInfoSO;
  const float width = engine::Screen::Size().x;
  return ExtensionMethods::Remap(finger.y, info.yRemap.x * width, info.yRemap.y * width, info.minZ, info.maxZ);
}
Vec3 PetDragController::FingerPoint(Vec2 finger, Vec3 atDepthOf) const {
  PerspectiveRaycaster* raycaster = PerspectiveRaycaster::instance.get();
  if (!raycaster) return atDepthOf;
  return raycaster->ScreenToWorldPosition(finger, std::abs(atDepthOf.z - raycaster->object().Position().z));
}

// The pet keeps its offset to where the finger took it instead of jumping under it.
void PetDragController::Lift() {
  lifted_ = wasCarried_ = true;
  liftTime_ = Time::Now();
  if (hasPickupThreshold) petBehaviour->OnPetPickUp();
  petBehaviour->SetSortingGroupSortingOrder(CARRIED);
  Sounds::SoundsController::PlayShot("VQ-item-pick-up");
  const Vec3 at = petBehaviour->Position();
  const auto* limits = ZDepthLimitController::instance.get();
  const float depth = FingerDepth(pressedAt_);
  zOffset_ = at.z - (limits ? Clamp(depth, limits->GetMinDepthAt(at), limits->GetMaxDepthAt(at)) : depth);
  clickOffset_ = at - FingerPoint(pressedAt_, at);
}

// A finger that was quicker than the lift is caught up with at once, but not in one leap.
void PetDragController::MovePet() {
  const SceneDragInfoSO& info = *dragInfoSO;
  const Vec3 at = petBehaviour->Position();
  const Vec2 finger = engine::Pointer::Position();
  const auto* limits = ZDepthLimitController::instance.get();
  const float nearest = limits ? std::max(limits->GetMinDepthAt(at), info.minZ) : info.minZ;
  const float farthest = limits ? std::min(limits->GetMaxDepthAt(at), info.maxZ) : info.maxZ;
  const float minX = info.minX - at.z * info.minXModByZ, maxX = info.maxX + at.z * info.maxXModByZ;
  const Vec3 target(Clamp(FingerPoint(finger, at).x + clickOffset_.x, minX, maxX), at.y,
                    Clamp(FingerDepth(finger), nearest - zOffset_, farthest - zOffset_) + zOffset_);
  petBehaviour->object().SetPosition(Lerp(at, target, Clamp01(static_cast<float>(Time::Now() - liftTime_) / CATCH_UP)));
}

// Near an edge of the screen the view goes along.
void PetDragController::UpdateCamera() {
  CameraMovementController* scroll = CameraMovementController::instance.get();
  const Camera* camera = Camera::Main();
  if (!scroll || !camera) return;
  const SceneDragInfoSO& info = *dragInfoSO;
  const Vec3 at = petBehaviour->Position(), eye = scroll->GetCurrentPosition();
  const float left = camera->ViewportToWorld({0.1f, 0.5f}, at.z - eye.z).x, right = camera->ViewportToWorld({0.9f, 0.5f}, at.z - eye.z).x;
  float way = 0;
  if (at.x > right || at.x == info.maxX + at.z * info.maxXModByZ) way = Clamp(std::abs(right - at.x), 1.0f, 1.5f);
  else if (at.x < left || at.x == info.minX - at.z * info.minXModByZ) way = -Clamp(std::abs(left - at.x), 1.0f, 1.5f);
  if (way != 0) scroll->UpdatePosition(eye + Vec3(way * Time::Delta() * info.camAdjustmentSpeed, 0, 0));
}

// --- letting go ---------------------------------------------------------------------------------

void PetDragController::PerformPlacement(bool shouldPerform) {
  CameraMovementController::ChangeCanMoveState(true);
  Place(shouldPerform);
}

void PetDragController::Place(bool perform) {
  const bool wasPickedUp = std::exchange(lifted_, false) || !hasPickupThreshold;
  anyObjectIsClicked = isDragging_ = clicked_ = false;
  if (wasPickedUp) Put(perform);
  timeSinceHold_ = 0;
}

void PetDragController::Put(bool perform) {
  const bool isOverSomething = perform && !actionColliders_.empty();
  ActionColliderTrigger* target = isOverSomething ? FindClosestAction() : nullptr;
  ActionControllerBase* action = target ? target->GetActionController() : nullptr;
  ResetActionColliders();
  if (action) petBehaviour->SnapToAction(*action);
  else petBehaviour->OnPetDown(isOverSomething);
}

ActionColliderTrigger* PetDragController::FindClosestAction() const {
  ActionColliderTrigger* best = nullptr;
  float nearest = kInfinity;
  for (const auto& trigger : actionColliders_) {
    if (!trigger || !trigger->CanPerform(*petBehaviour)) continue;
    const float distance = glm::distance(trigger->object().Position(), petBehaviour->Position());
    if (distance < nearest) nearest = distance, best = trigger.get();
  }
  return best;
}

void PetDragController::ResetActionColliders() {
  for (const auto& trigger : std::exchange(actionColliders_, {}))
    if (trigger) trigger->ResetValues();
}
void PetDragController::AddActionColliderTrigger(ActionColliderTrigger& trigger) {
  if (std::none_of(actionColliders_.begin(), actionColliders_.end(), [&](auto& one) { return one == &trigger; }))
    actionColliders_.emplace_back(trigger);
}
void PetDragController::RemoveActionColliderTrigger(const ActionColliderTrigger& trigger) {
  std::erase_if(actionColliders_, [&](auto& one) { return one.WasSetTo(&trigger); });
}
