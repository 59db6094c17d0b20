/*
 * Runs the raccoon's visits to the map, most of which end with a jump into the trashcan. A visit
 * is a routine that awaits walks, rises and faces in turn. A walk is set up by WalkToTarget,
 * started by SetOut once the ground is free, and followed each frame by Walk, which calls the
 * stored finish action on arrival and so resumes the visit. The walk agent and the obstacle take
 * turns: he is an obstacle while idle and an agent while walking.
 */
#include "game/world/map/racoon_behaviour.h"

#include "game/core/ground/walk_bounds_manager.h"
#include "game/core/log.h"
#include "game/core/save/saved_stats.h"
#include "game/core/session/game_manager.h"
#include "game/core/sound/sounds_controller.h"
#include "game/core/stats.h"
#include "game/world/map/map_manager.h"
#include "game/world/map/map_pet_behaviour.h"
#include "game/world/map/trashcan_controller.h"

REGISTER_COMPONENT(RacoonBehaviour)
    .Operation("StartTrashcanJumpSequence1", &RacoonBehaviour::StartTrashcanJumpSequence1)
    .Operation("StartTrashcanJumpSequence2", &RacoonBehaviour::StartTrashcanJumpSequence2)
    .Operation("StartTrashcanJumpSequence3", &RacoonBehaviour::StartTrashcanJumpSequence3)
    .Operation("StartTrashcanJumpSequence4", &RacoonBehaviour::StartTrashcanJumpSequence4);

using WalkType = RacoonBehaviour::WalkTypeEnum;

namespace {
const engine::Wait kSettle = Seconds(0.1f);  // until the ground under a former obstacle is free
WalkType AnyWalk() { return static_cast<WalkType>(Random::Range(0, 3)); }
}  // namespace

// He comes when there is somebody to annoy.
void RacoonBehaviour::OnCreated() {
  if (SavedStats::GetStat(Stats::DOGS_ROOM_ENTER_TIMES) == 0) object().SetActive(false);
}

void RacoonBehaviour::OnFirstRun() {
  agent_ = Get<engine::WalkAgent>();
  obstacle_ = Get<engine::WalkObstacle>();
  if (MapManager::instance) MapManager::instance->AssignWalkable(*this);
  // On this branch he is switched off and counts as being in the trashcan, though no visit was
  // played.
  if (Random::Range(0, 2) == 0) {
    Log::Message("Empty racoon sequence");
    isInTrashcan_ = true;
    object().SetActive(false);
    return;
  }
  const int visit = Random::Range(0, 4);
  Tweens::Call(*this, 0, [this, visit] {
    switch (visit) {
      case 0: return StartTrashcanJumpSequence1();
      case 1: return StartTrashcanJumpSequence2();
      case 2: return StartTrashcanJumpSequence3();
      default: return StartTrashcanJumpSequence4();
    }
  });
}
void RacoonBehaviour::OnDisabled() {
  if (MapManager::instance) MapManager::instance->RemoveWalkable(*this);
}

void RacoonBehaviour::OnFrame() {
  SetPaused(GameManager::instance->IsGamePaused());
  if (!isPaused_) Walk();
}

void RacoonBehaviour::SetPaused(bool paused) {
  // OnFrame calls this every frame, so everything below must run only when the value changes.
  // Otherwise agent, animations, tweens and sounds would be paused or resumed again and again.
  if (std::exchange(isPaused_, paused) == paused) return;
  auto* sounds = Sounds::SoundsController::instance.get();
  if (paused) {
    if (agent_ && agent_->IsEnabled()) agent_->Stop();
    animControl->PauseAnimations();
    if (trashcanController) trashcanController->PauseAnimations();
    for (Object* one : {&object(), visualTransform.get()}) Tweens::Pause(*one);
    if (sounds) sounds->PauseEffectsSources();
  } else {
    // An idle raccoon has his agent disabled by SetToObstacle, so after a pause only an enabled,
    // stopped agent is set going again.
    if (agent_ && agent_->IsEnabled() && agent_->IsStopped()) agent_->Resume();
    animControl->UnpauseAnimations();
    if (trashcanController) trashcanController->ResumeAnimations();
    for (Object* one : {&object(), visualTransform.get()}) Tweens::Resume(*one);
    if (sounds) sounds->UnPauseEffectsSources();
  }
}

// --- the visits ---------------------------------------------------------------------------------

void RacoonBehaviour::Visit(Routine (RacoonBehaviour::*story)()) {
  // The earlier visit has to end first, or two routines would move him at once.
  StopRoutines();
  StartRoutine((this->*story)());
}

Routine RacoonBehaviour::ComesFromBehindTheTree() {
  PutAt(behindTreePos);
  StartRoutine(JumpsIn(AnyWalk()));
  co_return;
}

Routine RacoonBehaviour::LooksOverTheTree() {
  SetToIdle();
  PutAt(treeTopPos);
  const Vec3 size = visualTransform->LocalScale();
  // The size was read before shrinking, so the same value can be put back once he is down again,
  // before he crawls out.
  visualTransform->SetLocalScale(size * 0.75f);
  co_await Rose(peepHeight, 10, 1);
  co_await Reacted();
  co_await Rose(-peepHeight, 0, 1);
  co_await Seconds(2.3f);
  visualTransform->SetLocalScale(size);
  PutAt(behindTreePos);
  co_await Walked(rightHouseWallPos, WalkType::Crawl, true);
  StartRoutine(JumpsIn(WalkType::Run));
}

Routine RacoonBehaviour::PassesInFront() {
  PutAt(behindTreePos);
  SetToIdle();
  // One pace is drawn for the whole visit, and the final way to the trashcan keeps it too.
  const WalkType pace = AnyWalk();
  co_await Walked(rightFrontPos, pace, false);
  co_await Walked(middleFrontPos, pace, false);
  // The walk before this ended without idling, which leaves its walking animation on track 0.
  // Without this call he would hop with his legs still walking.
  SetToIdle();
  co_await Rose(hopHeight, 0, 0.5f);
  co_await Reacted();
  co_await Rose(-hopHeight, 0, 0.2f);
  co_await Walked(leftFrontPos, pace, false);
  StartRoutine(JumpsIn(pace));
}

Routine RacoonBehaviour::IsThereAlready() {
  if (trashcanController) object().SetPosition(trashcanController->GetWalkPosition());
  ExecuteTrashcanJumpSequence();
  co_return;
}

// Without a trashcan the visit simply ends where he stands.
Routine RacoonBehaviour::JumpsIn(WalkType walkType) {
  if (!trashcanController) co_return;
  co_await WalkedTo(trashcanController->GetWalkPosition(), walkType, true);
  ExecuteTrashcanJumpSequence();
}

void RacoonBehaviour::ExecuteTrashcanJumpSequence() {
  if (!trashcanController) return;
  Face(true);
  // The callback lets go of the bone again. It has to come after this method has returned, since
  // the follower is enabled further down.
  trashcanController->PlayJumpInAnim([this] { boneFollower->SetEnabled(false); });
  animControl->SetAnimation("sideTrashcan", 0).SetOnComplete(*this, [this](auto&) { isInTrashcan_ = true; });
  // The follower needs the trashcan's skeleton before the bone is looked up by name, and is
  // enabled last, when both are set.
  boneFollower->skeleton = static_cast<Component*>(trashcanController->GetSkeletonRenderer());
  boneFollower->SetBone("placeholder");
  boneFollower->SetEnabled(true);
  object().SetParent(trashcanController->GetSortingGroupTransform());
}

void RacoonBehaviour::PutAt(const Ref<Object>& place) {
  if (place) object().SetPosition(place->Position());
}

// Makes the callback of WalkToTarget something a routine can await: resume is stored as the finish
// action and called by Walk on arrival. There is room for one such action, so a second walk
// replaces the first one's and only the latest can be awaited.
engine::Wait RacoonBehaviour::WalkedTo(Vec3 target, WalkType walkType, bool idleAfterwards) {
  return {engine::Wait::kSignal, 0, {}, {}, [this, target, walkType, idleAfterwards](std::function<void()> resume) {
            WalkToTarget(target, walkType, idleAfterwards, std::move(resume));
          }};
}
engine::Wait RacoonBehaviour::Walked(const Ref<Object>& place, WalkType walkType, bool idleAfterwards) {
  // A place that isn't set becomes a walk to where he already stands, so the visit can go on.
  return WalkedTo(place ? place->Position() : object().Position(), walkType, idleAfterwards);
}
engine::Wait RacoonBehaviour::Reacted() {
  static const std::vector<std::string> faces{"tongue1", "tongue2", "laugh1"};
  return PlayedOnce(*animControl, Random::Pick(faces), 0, 0);
}
// Height is added to the present local y, while tilt is the angle to end at. So Rose(h, 10, 1)
// followed by Rose(-h, 0, 1) brings him back to his old height and upright. The routine resumes
// when the vertical move is done.
engine::Wait RacoonBehaviour::Rose(float height, float tilt, float seconds) {
  return {engine::Wait::kSignal, 0, {}, {}, [this, height, tilt, seconds](std::function<void()> resume) {
            Tweens::RotateLocal(*visualTransform, {0, 0, tilt}, seconds);
            Tweens::MoveLocalY(*visualTransform, visualTransform->LocalPosition().y + height, seconds)
                .SetEase(Ease::InOutSine)
                .OnComplete(std::move(resume));
          }};
}

void RacoonBehaviour::ResetBehaviour() {
  // Routines and tweens go first, so that nothing moves him after he has been put back. The
  // follower is likewise switched off before he leaves the trashcan's transform for his own
  // container.
  StopRoutines();
  isInTrashcan_ = false;
  Tweens::Cancel(object());
  Tweens::Cancel(*visualTransform);
  SetToIdle();
  boneFollower->SetEnabled(false);
  object().SetParent(racoonContainer.get());
  visualTransform->SetLocalPosition(Vec3(0));
  visualTransform->SetLocalEuler(Vec3(0));
  Face(true);
}

// --- setting out and arriving -------------------------------------------------------------------

void RacoonBehaviour::WalkToTarget(Vec3 target, WalkType walkType, bool setToIdleAfterWalk, std::function<void()> onFinish) {
  currentWalkType_ = walkType;
  setToIdleAfterWalk_ = setToIdleAfterWalk;
  onWalkFinishAction_ = std::move(onFinish);
  // A start still waiting for the ground is dropped, so that only the newest target reaches the
  // agent.
  settingOut_.Stop();
  settingOut_ = StartRoutine(SetOut(target));
}

Routine RacoonBehaviour::SetOut(Vec3 target) {
  // SetToIdle may turn the obstacle on again during the wait, and the game may be paused, so both
  // are checked after each 0.1 seconds and the round is repeated until he can really go.
  do {
    if (obstacle_) obstacle_->SetEnabled(false);
    co_await kSettle;
  } while (isPaused_ || (obstacle_ && obstacle_->IsEnabled()));
  if (petAudioSource) petAudioSource->Stop();
  progress_ = {};
  isWalking_ = true;
  // Counts as long enough since the last turn, so he may face the right way on the first frame of
  // the walk.
  timeSinceLastFlip_ = FLIP_MIN_TIME;
  agent_->SetEnabled(true);
  agent_->radius = 0.5f;
  agent_->speed = currentWalkType_ == WalkType::Crawl ? crawlSpeed : currentWalkType_ == WalkType::Run ? runningSpeed : walkingSpeed;
  agent_->Resume();
  Log::MessageFormat(LogArea::Movement, "[{0}] Walk to: {1:F2}", Name(), Colors::orange, target);
  agent_->SetDestination(target);
}

void RacoonBehaviour::WalkToRandomTarget() {
  if (WalkBoundsManager::instance) WalkToTarget(WalkBoundsManager::instance->GetRandomWalkTarget(object()), WalkType::Walk, true);
}
void RacoonBehaviour::StartWalk(Vec3 from, Vec3 to) {
  // Draws a point in the rectangle between the two corners. Their heights are ignored and he keeps
  // his own y.
  WalkToTarget({Random::Range(from.x, to.x), object().Position().y, Random::Range(from.z, to.z)}, WalkType::Walk, true);
}

void RacoonBehaviour::StopWalking() {
  isWalking_ = false;
  // Forgetting the side makes the next walk set its animation even if it goes the same way as this
  // one.
  currentWalkSide_ = WalkDirection::none;
  if (agent_) {
    if (agent_->IsEnabled()) agent_->Stop();
    agent_->stoppingDistance = AGENT_STOPPING_DISTANCE;
    agent_->avoidance = true;
    agent_->radius = 0.5f;
    agent_->acceleration = DEFAULT_ACCELERATION;
  }
  animControl->SetEmptyAnimation(1);
  animControl->SetTimeScale(1);
}
void RacoonBehaviour::SetToObstacle() {
  // The agent goes off before the obstacle comes on, so that the two are not active together;
  // SetOut does it the other way round.
  if (agent_) agent_->SetEnabled(false);
  if (obstacle_) obstacle_->SetEnabled(true);
}
void RacoonBehaviour::SetToIdle() {
  // This has to come before SetToObstacle, because StopWalking stops the agent only while it is
  // still enabled.
  if (isWalking_) StopWalking();
  SetToObstacle();
  animControl->SetAnimation("idle1", 0).SetLoop();
}

void RacoonBehaviour::PlaceToRandomPosition() {
  if (WalkBoundsManager::instance) object().SetPosition(WalkBoundsManager::instance->GetRandomWalkTarget(object()));
  StartRoutine(Settle());
}
Routine RacoonBehaviour::Settle() {
  while (obstacle_ && obstacle_->IsEnabled()) {
    obstacle_->SetEnabled(false);
    co_await NextFrame();
  }
  if (agent_) agent_->SetEnabled(true);
  co_await kSettle;
  // A walk may have begun during the wait. It needs the agent, so he becomes an obstacle only if
  // he is still standing.
  if (!isWalking_) SetToObstacle();
}

// --- on the way ---------------------------------------------------------------------------------

void RacoonBehaviour::Walk() {
  if (!isWalking_ || !agent_) return;
  const Vec3 velocity = agent_->Velocity();
  // He turns only if the sideways speed is clear, points away from where he looks, and the last
  // turn is long enough ago. This keeps him from flickering when x wavers around zero.
  if (std::abs(velocity.x) > FLIP_THRESHOLD && (velocity.x > 0) != facesRight_ && timeSinceLastFlip_ >= FLIP_MIN_TIME) {
    Face(velocity.x > 0);
    timeSinceLastFlip_ = 0;
  }
  timeSinceLastFlip_ += Time::Delta();
  progress_.Follow(*agent_, object().Position());
  AnimateWalk(velocity);
  ScarePets();
  if (!agent_->IsEnabled() || agent_->RemainingDistance() > agent_->stoppingDistance) return;
  Log::MessageFormat(LogArea::Movement, "Target reached! [{0}]", Name(), Colors::green);
  StopWalking();
  if (setToIdleAfterWalk_) SetToIdle();
  // The action is taken out before it is called, because it may resume a visit that starts the
  // next walk and stores a new one. For the same reason it comes last: stopping or idling
  // afterwards would break off that new walk.
  if (const auto finish = std::exchange(onWalkFinishAction_, {})) finish();
}

void RacoonBehaviour::AnimateWalk(Vec3 velocity) {
  // The side view is favoured on diagonals. With x 1 and z 1.5 the limit is 0.9, so he is seen
  // from the side; with x 0.5 he is seen from the back. The check for zero gives the side view at
  // a standstill too.
  const bool sideways = std::abs(velocity.x) > 0.6f * std::abs(velocity.z) || velocity.z == 0;
  const WalkDirection side = sideways ? WalkDirection::side : velocity.z > 0 ? WalkDirection::back : WalkDirection::front;
  // The animation is set only when the side changes; setting it each frame would keep starting the
  // loop over.
  if (std::exchange(currentWalkSide_, side) == side) return;
  Log::MessageFormat(LogArea::Movement, "[{0}] walks to the {1}", Name(), EnumName(side));
  animControl->SetAnimation(EnumName(side) + EnumName(currentWalkType_), 0).SetLoop();
}

void RacoonBehaviour::ScarePets() {
  if (!MapManager::instance) return;
  for (MapPetBehaviour* pet : MapManager::instance->GetActivePetsList()) {
    // Only idling pets within reach are sent off; those doing something else are left to it.
    if (pet->GetCurrentState() != PetTypes::State::Idling || glm::distance(pet->Position(), object().Position()) > SCARES_PETS_WITHIN)
      continue;
    Log::Message("MOVE [" + pet->Name() + "] because it's too close to [" + Name() + "]");
    pet->RandomizeWalkTarget();
  }
}

// Tilted towards the camera, whichever way he looks. The side is kept as a value: angles don't read back as they were set.
void RacoonBehaviour::Face(bool right) {
  facesRight_ = right;
  // The half turn about y reverses the sense of the x tilt, hence 25 one way and -25 the other.
  visualContainerTransform->SetLocalEuler(right ? Vec3(25, 0, 0) : Vec3(-25, 180, 0));
}
