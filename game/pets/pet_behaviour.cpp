/*
 * Keeps what a pet is doing in step with the activity it belongs to, and carries its facing,
 * clothes, companion and presence in the scene along. An activity enters through SetWalkToAction,
 * which records it and moves the pet to WalkingToAction; it leaves through one of the reset,
 * cancel or finish methods, which clear currentActionController. Those methods also undo what an
 * activity may have changed: parent, bone follower, interface module and sorting group. Most scene
 * parts are optional references, so a pet without one skips that step.
 */
#include "game/pets/pet_behaviour.h"

#include "game/core/ground/walk_bounds_manager.h"
#include "game/core/log.h"
#include "game/core/save/player.h"
#include "game/pets/turning.h"

namespace {
using Rotation = PetTypes::Rotation;

// The camera looks down, so a pet leans back; what a finger feels of it leans with it, or its head would be out of reach.
Vec3 LookAngles(Rotation rotation) { return rotation == Rotation::Left ? Vec3(25, 0, 0) : Vec3(-25, 180, 0); }
}  // namespace

// Both lists exist from the start, so they can be read before SetAttachments was ever called.
PetBehaviour::PetBehaviour()
    : originAttachments(std::make_shared<std::vector<std::string>>()), previewAttachments(std::make_shared<std::vector<std::string>>()) {}

void PetBehaviour::OnCreated() { defaultSkin = engine::Skeleton::CombineSkins("Default Skin", {}); }

void PetBehaviour::OnFirstRun() {
  // SetRotation mirrors the colliders by the sign of x, so the unmirrored scale has to be
  // remembered before the first turn.
  if (collidersHolder) colliderScale_ = collidersHolder->LocalScale();
  agentAcceleration_ = species == Species::bunny ? BUNNIES_ACCELERATION : DEFAULT_AGENT_ACCELERATION;
  if (agent) agent->acceleration = agentAcceleration_;
  animNames.UpdateNames(*this);
}

std::vector<std::string> PetBehaviour::FilterAvailableAnimations(const std::vector<std::string>& names) const {
  std::vector<std::string> kept;
  // Without an animation controller the result is empty, not the unfiltered list.
  if (petAnimationsController)
    std::copy_if(names.begin(), names.end(), std::back_inserter(kept),
                 [&](auto& name) { return petAnimationsController->AnimationExists(name); });
  return kept;
}

// --- states -------------------------------------------------------------------------------------

bool PetBehaviour::IsState(std::initializer_list<State> states) const {
  return std::find(states.begin(), states.end(), currentState) != states.end();
}
bool PetBehaviour::WasState(std::initializer_list<State> states) const {
  return std::find(states.begin(), states.end(), prevState) != states.end();
}
PetTypes::State PetBehaviour::GetStateAfterWalking() const {
  return currentActionController ? currentActionController->actionType : State::None;
}
bool PetBehaviour::IsStateAfterWalking(std::initializer_list<State> states) const {
  return currentActionController && std::find(states.begin(), states.end(), currentActionController->actionType) != states.end();
}

void PetBehaviour::LoopIdle() {
  if (!petAnimationsController) return;
  const std::string& shakesOffSnow = animNames.special.husky.snowballEnd;  // it has only just arrived
  // LoopIdle runs again when that animation completes, and only then starts the idle loop, which
  // would otherwise cut it off.
  if (petAnimationsController->IsAnimationPlaying(0, shakesOffSnow)) return PlayThen(shakesOffSnow, [this] { LoopIdle(); });
  petAnimationsController->SetAnimation(animNames.idle.idle1, 0).SetLoop();
}
void PetBehaviour::PlayThen(const std::string& animation, std::function<void()> then) {
  // Without a controller the follow-up is dropped rather than run at once, so nothing essential
  // may depend on it alone.
  if (petAnimationsController)
    petAnimationsController->SetAnimation(animation, 0).SetOnComplete(*this, [then = std::move(then)](auto&) { then(); });
}
void PetBehaviour::SetToIdle(bool resetState) {
  StopWalking(true);
  if (resetState) SetState(State::Idling);
  // When the Idling state picks its own animation, looping here would overwrite the choice that
  // SetState has just made.
  if (!resetState || !ChoosesItsIdle()) LoopIdle();
}

// --- activities ---------------------------------------------------------------------------------

void PetBehaviour::SetWalkToAction(ActionControllerBase* action) {
  // Where it was going to before, others may go now.
  if (currentActionController && currentActionController != action) currentActionController->CancelPetGoingToAction(this);
  if (agent && agent->stoppingDistance != AGENT_STOPPING_DISTANCE) agent->stoppingDistance = AGENT_STOPPING_DISTANCE;
  // Set before the state changes, so that GetStateAfterWalking already names the new activity
  // while SetState runs.
  currentActionController = action;
  SetState(State::WalkingToAction);
}
// Writes the state directly: its entry code doesn't run, prevState stays as it was, and the
// previous activity isn't told.
void PetBehaviour::ChangeActionSequence(ActionControllerBase& action) {
  currentActionController = &action;
  currentState = State::WalkingToAction;
}

// An activity that is told about its pet calls back into the pet, which must have forgotten the activity by then.
void PetBehaviour::ResetCurrentActionController() {
  if (auto action = std::exchange(currentActionController, nullptr)) action->ResetActionController(*this);
}
void PetBehaviour::ResetCurrentActionControllerMidAction() {
  if (auto action = std::exchange(currentActionController, nullptr)) action->ResetActionControllerMidAction(*this);
}
void PetBehaviour::CancelCurrentActionController() {
  if (auto action = std::exchange(currentActionController, nullptr)) action->CancelPetGoingToAction(this);
}
void PetBehaviour::ResetSpecialActionController() {
  if (specialPower) specialPower->ResetSpecialActionController(*this);
}

// Ends the activity first, then whatever could still move or animate the pet, and last restores
// its normal presence. The closing SetToIdle(false) stops the pet and plays the idle loop but
// leaves currentState alone, so a caller that needs another state must set it.
void PetBehaviour::CancelAllActions(bool isPetMidAction) {
  ResetSpecialActionController();
  if (isPetMidAction) ResetCurrentActionControllerMidAction();
  else ResetCurrentActionController();
  StopWalking(true);
  CancelPositionAdjustment();
  CancelSnappingTween();
  placement_.Stop();
  // Drops pending completion callbacks, or a step of the cancelled activity could still run once
  // the pet is idle.
  if (petAnimationsController) petAnimationsController->Unsubscribe();
  canSetEmotion = true;
  ResetParent();
  DisableBoneFollower();
  EnableUiModule();
  SetToIdle(false);
}

void PetBehaviour::ResetPetMidAction() {
  const Vec3 at = Position();
  // An activity may have lifted the pet; it goes back to floor height before a free spot is
  // sought, keeping x and z.
  object().SetPosition({at.x, 0, at.z});
  CancelPositionAdjustment();
  PlacePetToAvailableSpot();
  // Only forgets the activity, without calling it, unlike ResetCurrentActionControllerMidAction.
  currentActionController = nullptr;
  ResetParent();
  EnableUiModule();
  EnableSortingGroup();
  DisableBoneFollower();
  SetState(State::Idling);
}

void PetBehaviour::OnActionFinish(bool randomizeOffset) {
  ResetParent();
  EnableUiModule();
  EnableSortingGroup();
  DisableBoneFollower();
  // Forgotten before the pet looks for a place, so that it no longer counts as belonging to the
  // activity. The state isn't changed here.
  currentActionController = nullptr;
  FindAvailablePositionAfterSequence(randomizeOffset);
}

void PetBehaviour::CancelActionSequence() {
  // Has to come before the controller is cleared, since GetStateAfterWalking would then answer
  // None.
  Log::MessageFormat(LogArea::Default, "Action {0} was canceled for {1}!", EnumName(GetStateAfterWalking()), Colors::red, EnumName(breed),
                     Colors::red);
  ResetState(true);
  currentActionController = nullptr;
  SetState(State::Idling);
}

// --- facing -------------------------------------------------------------------------------------

void PetBehaviour::SetRotation(Rotation rotation) {
  if (rotation == Rotation::None) return;
  if (kidAdultStageVisual) kidAdultStageVisual->SetLocalEuler(LookAngles(rotation));
  if (collidersHolder) {
    collidersHolder->SetLocalEuler(LookAngles(rotation));
    // The right-facing pet is turned by 180 degrees, so its colliders get a negative x scale: 1
    // becomes -1. Starting from the remembered scale keeps repeated turns from flipping it back.
    collidersHolder->SetLocalScale({rotation == Rotation::Left ? colliderScale_.x : -colliderScale_.x, colliderScale_.y, colliderScale_.z});
  }
  onPetRotation(rotation);
}
// Reads the facing from the tilt, which relies on angles between 0 and 360: Left's 25 stays below
// 180, while Right's -25 reads as 335. Without a visual the angle is 0, which means Left.
PetTypes::Rotation PetBehaviour::GetRotationEnum() { return GetRotation().x >= 180 ? Rotation::Right : Rotation::Left; }
void PetBehaviour::SetRotationToLookAt(Vec3 pos) {
  const Rotation before = GetRotationEnum();
  // A target at the same x gives Left, and rounding to four decimals keeps tiny differences from
  // turning the pet. At x 2 with a target at x 5, the difference is -3, so it faces Right.
  SetRotation(engine::RoundHalfEven(Position().x - pos.x, 4) >= 0 ? Rotation::Left : Rotation::Right);
  if (GetRotationEnum() != before) ShowTurn(*this);
}

// --- clothes and companion ----------------------------------------------------------------------

void PetBehaviour::SetAttachments(Clothes attachments) {
  // A null list becomes an empty one, because the next line dereferences it for the copy.
  originAttachments = attachments ? std::move(attachments) : std::make_shared<std::vector<std::string>>();
  previewAttachments = std::make_shared<std::vector<std::string>>(*originAttachments);
}
void PetBehaviour::SetAttachedCompanion(int companionBreed) {
  // Breed 0 means no companion; one that is already there stays.
  if (companionBreed != 0) companion = PetCompanion::spawn(companionBreed, petsContainer.get(), Position(), *this);
}
void PetBehaviour::RemoveAttachedCompanion() {
  // Cleared before Remove, so the pet has no companion any more while that one is leaving.
  if (auto leaving = std::exchange(companion, nullptr)) leaving->Remove();
}

// --- presence in the scene ----------------------------------------------------------------------

void PetBehaviour::EnableUiModule() {
  if (petUiModule) petUiModule->object().SetActive(true);
}
void PetBehaviour::DisableUiModule() {
  if (petUiModule) petUiModule->object().SetActive(false);
}
void PetBehaviour::EnableSortingGroup() {
  if (sortingGroup) sortingGroup->SetEnabled(true);
}
void PetBehaviour::DisableSortingGroup() {
  if (sortingGroup) sortingGroup->SetEnabled(false);
}
void PetBehaviour::SetSortingGroupSortingOrder(int order) {
  if (sortingGroup) sortingGroup->order = order;
}
void PetBehaviour::ResetSortingOrder() {
  if (petUiModule) petUiModule->ResetZPosition();
  SetSortingGroupSortingOrder(0);
}
void PetBehaviour::SetParent(Object* parent) {
  // Moves the object above the pet, so that its siblings come along; a pet without a parent is
  // moved itself.
  Object* root = object().Parent();
  (root ? *root : object()).SetParent(parent);
}
void PetBehaviour::EnableBoneFollower(engine::WorldSkeleton& skeleton, const std::string& boneName) {
  if (!boneFollower) return;
  skeleton.Initialize();
  boneFollower->skeleton = static_cast<Component*>(&skeleton);
  boneFollower->SetBone(boneName);
  boneFollower->SetEnabled(true);
}
void PetBehaviour::DisableBoneFollower() {
  if (boneFollower) boneFollower->SetEnabled(false);
}
void PetBehaviour::SetPosition(Vec3 pos) {
  object().SetPosition(pos);
  if (companion) companion->TeleportToPos(pos);
}

// Must be paired with ReturnPetToScene: a second call in between would remember the faraway place
// as the one to return to. Tweens are cancelled first, as a running one could pull the pet back.
void PetBehaviour::MovePetFromScene(Vec3 newPos) {
  SetState(State::Disabled);
  Tweens::Cancel(object());
  DisableBoneFollower();
  posBeforeBranchChange = Position();
  SetPosition(newPos);
  if (petUiModule) petUiModule->DisableNeedTagHolder();  // what it wishes for may look different afterwards
  if (companion) companion->MoveFromScene();
}
// Restores the place only; the state stays Disabled until somebody sets another.
void PetBehaviour::ReturnPetToScene() {
  DisableBoneFollower();
  Tweens::Cancel(object());
  SetPosition(posBeforeBranchChange);
}
