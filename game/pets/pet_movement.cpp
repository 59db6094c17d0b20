// How pets move on their own feet, or wings.

#include "engine/input/hit.h"
#include "engine/scene/running.h"
#include "engine/skeleton/steps.h"
#include "game/core/ground/walk_bounds_manager.h"
#include "game/core/log.h"
#include "game/core/session/game_manager.h"
#include "game/core/session/scenes_management.h"
#include "game/pets/pet_behaviour.h"
#include "game/pets/room_pet_behaviour.h"
#include "game/pets/turning.h"

using engine::Walking;

namespace {

const engine::Wait kSettle = Seconds(0.1f);  // until the ground under a former obstacle is free

// Paws go as fast as the pet wants to go.
void SetPace(PetBehaviour& pet, float speed) {
  engine::WorldSkeleton& skeleton = *pet.GetAnimControl()->GetSkeletonAnimation();
  const engine::Entry steps = skeleton.State().Current(0);
  // Without an animation, or with one that covers no ground, the pace is 0 and the speed of the
  // steps is left alone.
  const float pace = steps && steps->animation ? engine::WalkingPace(skeleton.Pose().Data(), *steps->animation) : 0;
  const float size = pet.kidAdultStageVisual ? pet.kidAdultStageVisual->WorldScale().x : 1;  // on the map they are smaller
  // A drawing that covers 1.5 at full size must play twice as fast for a speed of 3, and four
  // times as fast at half size.
  if (pace > 0 && size > 0) steps->speed = speed / (pace * size);
}

// Where a pet wanders: in the picture, unless so many are there that they would hide each other. Then it may also be next door.
Vec2 WhereThereIsRoom(const PetBehaviour& pet, const WalkBoundsManager& floor) {
  constexpr int kCompany = 4;
  const auto [left, right] = floor.GetXClamp();
  const auto isThere = [&, left = left, right = right](const Ref<PetBehaviour>& one) {
    return one && one != &pet && one->Position().x > left && one->Position().x < right;
  };
  const auto pets = PetBehaviour::Everybody();
  if (std::count_if(pets.begin(), pets.end(), isThere) < kCompany) return {left, right};
  const float oneEnd = floor.from->Position().x, otherEnd = floor.to->Position().x;
  // The range grows by one picture width on each side, but not past the floor's ends. A picture
  // from -5 to 5 on a floor from -12 to 30 gives -12 to 15.
  return {std::max(std::min(oneEnd, otherEnd), 2 * left - right), std::min(std::max(oneEnd, otherEnd), 2 * right - left)};
}

// One of some places: the first with enough room, or else the one with most of it. Where it is crowded, a free gap takes longer to find.
Vec3 Roomiest(const std::function<Vec3()>& draw, const std::function<float(Vec3)>& roomAt) {
  Vec3 best = draw();
  float room = roomAt(best);
  constexpr int kChoice = 12, kSearch = 60;
  constexpr float kGap = 0.7f;
  // The first 12 rounds go on until PET_WIDTH is free, later ones are content with kGap. So a best
  // room of 0.75 ends the search at i = 12. No more than 61 places are drawn, and the best is
  // returned even if none is roomy.
  for (int i = 0; i < kSearch && room < (i < kChoice ? PetBehaviour::PET_WIDTH : kGap); ++i) {
    const Vec3 other = draw();
    if (const float there = roomAt(other); there > room) best = other, room = there;
  }
  return best;
}

// fromX and toX are fractions of the picture's width. The result lies at half its height, so
// callers take only x from it. Without a camera they get back the x they passed in.
Vec3 InView(float fromX, float toX, Vec3 atDepthOf) {
  const Camera* camera = Camera::Main();
  if (!camera) return atDepthOf;
  return camera->ViewportToWorld({Random::Range(fromX, toX), 0.5f}, atDepthOf.z - camera->object().Position().z);
}

}  // namespace

// A drawing has two sides. So that a turn is seen, "05turn" leads it to the front, where it is mirrored, and back.
void ShowTurn(PetBehaviour& pet) {
  constexpr int kTrack = 5;
  constexpr float kSeconds = 0.28f;
  if (!pet.GetAnimControl()) return;
  engine::AnimationState& state = pet.GetAnimControl()->GetSkeletonAnimation()->State();
  if (state.Current(kTrack)) return;  // it carries something
  const engine::Entry front = state.Set(kTrack, "05turn", false);
  // The entry is frozen and doesn't blend in, because the tween sets its trackTime by hand.
  front->speed = front->mixDuration = 0;
  const auto turn = [&pet, front, to = pet.GetRotationEnum()](float t) {
    // The pet itself has turned before this starts, so the first half mirrors the drawing back to
    // the old side. If the pet is turned again meanwhile, the comparison fails and the usual
    // mirroring returns at once.
    const bool showsOldSide = t < 0.5f && pet.GetRotationEnum() == to;  // unless something else has turned it again
    // The way rises to 1 a little before the middle, stays there while the side changes, and falls
    // again. At t = 0.25 it is 0.55, which the smoothing below turns into about 0.57 of the
    // animation.
    const float way = std::min(1.0f, 2.2f * std::min(t, 1 - t));
    front->trackTime = front->end * way * way * (3 - 2 * way);
    pet.GetAnimControl()->object().SetLocalScale({showsOldSide ? 1.0f : -1.0f, 1, 1});  // drawings look to the other side than their pet
    engine::AnimationState& state = pet.GetAnimControl()->GetSkeletonAnimation()->State();
    // Another animation may have taken the track by now, and clearing it would cut that one off.
    if (t >= 1 && state.Current(kTrack) == front) state.Clear(kTrack);
  };
  // The first step runs right away, or the new side could flash up before the tween begins.
  turn(0);
  Tweens::Value(pet.GetAnimControl()->object(), 0.0f, 1.0f, kSeconds, turn);
}

// --- obstacle and agent -------------------------------------------------------------------------

void PetBehaviour::SetToObstacle() {
  // The agent goes off before the obstacle comes on, as a pet either finds its own way or stands
  // in the way of others.
  if (agent) agent->SetEnabled(false);
  if (obstacle) obstacle->SetEnabled(true);
}
void PetBehaviour::DisableObstacle() {
  if (obstacle) obstacle->SetEnabled(false);
}
// Undoes what PrepareAgentForAction, a narrow radius or a hurried walk has changed. The speed is
// not reset, since StartWalk sets it for each walk.
void PetBehaviour::ResetAgent() {
  if (!agent) return;
  agent->agentType = 0;
  agent->stoppingDistance = AGENT_STOPPING_DISTANCE;
  agent->avoidance = true;
  agent->radius = 0.5f;
  agent->acceleration = agentAcceleration_;
}
void PetBehaviour::PrepareAgentForAction(float stoppingDistance, bool changeAvoidanceType) {
  if (!agent) return;
  // StartWalk doesn't set the stopping distance or the avoidance, so these values hold until
  // ResetAgent, which StopWalking calls.
  agent->stoppingDistance = stoppingDistance;
  if (changeAvoidanceType) agent->avoidance = false;
}
void PetBehaviour::UpdateAgentDestination(Vec3 pos) {
  if (agent && agent->IsEnabled()) agent->SetDestination(pos);
}

// --- starting a walk ----------------------------------------------------------------------------

void PetBehaviour::WalkToTarget(Vec3 target) {
  // Only one start may be pending, or an older target could take over after its pause. StartWalk
  // also comes through here to begin again, and must then leave at once.
  walkStart_.Stop();
  walkStart_ = StartRoutine(StartWalk(target));
}

Routine PetBehaviour::StartWalk(Vec3 target) {
  DisableObstacle();
  co_await kSettle;
  if (obstacle && obstacle->IsEnabled()) {  // somebody made it an obstacle again meanwhile
    WalkToTarget(target);
    co_return;
  }
  // A pet that was walking before keeps its walk animation and doesn't take off again. Otherwise
  // one animation is drawn here for the whole walk.
  if (!WasState({State::Walking, State::WalkingToAction})) {
    walkAnimIndex_ = Random::Range(1, 4);
    if (breed == Breed::galaxyCat && CanFly(target)) {
      Log::MessageFormat(LogArea::Movement, "[{0}] Perform flyStart | current state: {1}", Name(), EnumName(currentState));
      flyStartTime_ = Time::Now();
      // Only a grown cat really flies. A child plays its start animation and then goes on walking.
      isFlying = IsAdult();
      if (isFlying) FlyingController::StartFlyingEffects();
      SetCollidersFollow(true);
      SetRotationToLookAt(target);
      const std::string start = isFlying ? "adult00flyStart" : "child00flying1";
      petAnimationsController->SetAnimation(start, 0).SetOnInterrupt(*this, [](auto&) { FlyingController::StopFlyingEffects(); });
      co_await Seconds(petAnimationsController->GetAnimationDuration(start));
      // The take-off was another wait, in which the pet may have become an obstacle again.
      if (obstacle && obstacle->IsEnabled()) {
        WalkToTarget(target);
        co_return;
      }
    }
  }
  // This must come after the take-off, because isFlying has a part in the choice.
  ChooseSpeed(target);
  if (petAudioSource) petAudioSource->Stop();
  isWalking = true;
  progress_ = {};
  // Starts the walk with the flip delay already over, so that the pet can turn at its first step.
  timeSinceLastFlip_ = FLIP_MIN_TIME;
  if (agent) {
    agent->SetEnabled(true);
    agent->radius = currentState == State::Xylophone ? 0.27f : 0.5f;
    agent->speed = targetMovementSpeed_;
    agent->Resume();
    Log::MessageFormat(LogArea::Movement, "[{0}] Walk to {1}  |  walk target: {2}  |  current state: {3}", Name(), Colors::orange, target,
                       EnumName(GetStateAfterWalking()), EnumName(currentState));
    agent->SetDestination(target);
    // The player may have built a fence of toys around it: then it squeezes through.
    const bool isShutIn = agent->RemainingDistance() < 1 && glm::distance(Position(), target) > 3;
    // Only wandering pets squeeze through. One on its way to an activity keeps trying with its
    // agent.
    if (currentState != State::Walking || !isShutIn) co_return;
    StopWalking(false);
    Walking::Nearest(target, 4, target);
    AnimateMovementToPosition(target, true, State::AfterActionAdjustingPos, [this] { ExecuteAfterRepositionSequence(); });
  }
}

void PetBehaviour::ChooseSpeed(Vec3 target) {
  float speed = IsState({State::Walking, State::Roaming}) ? wanderingSpeed : walkingSpeed;
  const bool isFar = glm::distance(Position(), target) > minDistanceToRun;
  // Running by itself takes distance, age, a happy mood and no tiredness. A hurried or flying
  // adult runs below regardless of mood and distance, but a child does not.
  if (isFar && IsAdult() && currentFeeling == Feeling::Happy && !IsTired()) speed = runningSpeed;
  const bool hurries = currentState == State::WalkingToAction && currentActionController && currentActionController->petsRunHere;
  if (IsAdult() && (hurries || isFlying)) speed = runningSpeed;
  if (agent) agent->acceleration = agentAcceleration_;  // a walk may go on from another one, which had its own
  if (currentState == State::Zoomies) {
    speed *= speedModifier;
    if (agent) agent->acceleration = accelerationModifier * DEFAULT_AGENT_ACCELERATION;
  }
  // This multiplies whatever was set above, so for a husky in Zoomies both factors apply.
  if (breed == Breed::huskyDog && RollController::instance && speed >= runningSpeed && agent)
    agent->acceleration *= RollController::instance->rollAccelerationMultiplier;
  targetMovementSpeed_ = speed;
}

bool PetBehaviour::CanFly(Vec3 target) {
  if (glm::distance(Position(), target) < GALAXY_CAT_FLY_MIN_DISTANCE) return false;
  // A grown cat needs only the distance. A child must also have no need and have waited since its
  // last take-off.
  return IsAdult() || (Time::Now() - flyStartTime_ >= GALAXY_CAT_CHILD_FLY_CD && !HasNeed());
}

void PetBehaviour::SetCollidersFollow(bool follow) {
  for (const auto& follower : collidersBoneFollowers) {
    if (!follower) continue;
    follower->SetEnabled(follow);
    // A follower that is switched off would stay where the bone last carried it, so it is put back
    // to its parent's origin.
    if (!follow) follower->object().SetLocalPosition(Vec3(0));
  }
}

// --- walking ------------------------------------------------------------------------------------

void PetBehaviour::Walk() {
  if (!isWalking || !agent) return;
  // This may widen the stopping distance, so it comes before the check for arrival and can end the
  // walk in the same call.
  CheckStuck();
  currentMovementSpeed_ = glm::length(agent->Velocity());
  AnimateWalk();
  // Who arrives is turned by what it came for.
  if (!agent->IsEnabled() || agent->RemainingDistance() > agent->stoppingDistance) return TurnWhileWalking();
  Log::MessageFormat(LogArea::Movement, "Target reached! [{0}]  |  current state: {1}", Name(), Colors::green,
                     EnumName(currentActionController ? GetStateAfterWalking() : currentState));
  Arrive();
}

void PetBehaviour::Arrive() {
  // StopWalking clears isFlying, so it is remembered first.
  const bool wasFlying = isFlying;
  StopWalking(true);
  if (!wasFlying) return WalkTargetReached();
  // A flying pet has reached its target only when the landing is over. If the landing is
  // interrupted, WalkTargetReached is not called and just the effects end.
  petAnimationsController->SetAnimation("adult00flyEnd", 0)
      .SetOnComplete(*this,
                     [this](auto&) {
                       FlyingController::StopFlyingEffects();
                       WalkTargetReached();
                     })
      .SetOnInterrupt(*this, [](auto&) { FlyingController::StopFlyingEffects(); });
}

void PetBehaviour::TurnWhileWalking() {
  const auto turn = [this](bool right) {
    // The pause between turns keeps the pet from flickering when its sideways speed swings around
    // 0.
    if (timeSinceLastFlip_ < FLIP_MIN_TIME || (GetRotationEnum() == Rotation::Right) == right) return;
    SetRotation(right ? Rotation::Right : Rotation::Left);
    ShowTurn(*this);
    timeSinceLastFlip_ = 0;
  };
  const Vec3 velocity = agent->Velocity();
  if (std::abs(velocity.x) > FLIP_THRESHOLD) turn(velocity.x > 0);
  // Walking straight into the room, the pet looks at what it walks to.
  Object* target = currentActionController ? currentActionController->GetTargetObject() : nullptr;
  // The lower limit on speed leaves out a pet that hardly moves. With a wanderingSpeed of 3.5 it
  // must do at least 1. An equal x is left out too, as it would count as left.
  if (std::abs(velocity.x) < 0.05f && target && glm::length(velocity) >= wanderingSpeed / 3.5f && target->Position().x != Position().x)
    turn(target->Position().x > Position().x);
  timeSinceLastFlip_ += Time::Delta();
}

// A pet that only wanders is soon content with how far it got.
void PetBehaviour::CheckStuck() {
  const std::optional<float> way = progress_.Follow(*agent, Position());
  // Tripling makes Walk see the pet as arrived sooner: 0.5 becomes 1.5, and 4.5 after another
  // short stretch. StopWalking puts the usual distance back.
  if (way && !progress_.isStuck && *way < 0.06f && currentState == State::Walking) agent->stoppingDistance *= 3;
}

void PetBehaviour::AnimateWalk() {
  ChooseMovingAnimation();
  if (isFlying || !petAnimationsController) return;
  const Vec3 velocity = agent->Velocity();
  const bool comesFromElsewhere = wasRecentlyPickedUp || !WasState({State::Idling, State::Walking});
  // Bunnies keep their time scale, and so does a pet still blending in from something other than
  // idling or walking.
  if (species != Species::bunny && !(comesFromElsewhere && petAnimationsController->IsMixing())) {
    // Sideways movement counts more than movement in depth. At full target speed the factor is 1.5
    // * 1.4 = 2.1 sideways and 1.5 * 0.6 = 0.9 straight into the room. The 0.01 prevents a
    // division by zero.
    const float pace = 1.5f * (1.4f * std::abs(velocity.x) + 0.6f * std::abs(velocity.z)) / std::max(0.01f, targetMovementSpeed_);
    petAnimationsController->SetTimeScale(std::max(MIN_ANIMATION_TIME_SCALE, pace));
  }
  engine::FitSteps(*petAnimationsController->GetSkeletonAnimation(), velocity);
}

void PetBehaviour::ChooseMovingAnimation() {
  if (!petAnimationsController) return;
  if (RollController* roll = breed == Breed::huskyDog ? RollController::instance.get() : nullptr) {
    const float left = glm::distance(Position(), agent->Destination());
    if (roll->isRolling) {
      // Until the roll ends, no walking animation is chosen. Its higher agent speed lasts until
      // EndRoll calls back.
      if (left <= roll->rollStopDistance) roll->EndRoll([this] { agent->speed = runningSpeed; });
      return;
    }
    // A roll starts only with twice its stopping distance ahead. With a rollStopDistance of 2, it
    // begins at 4 or more and ends at 2.
    if (currentMovementSpeed_ >= runningSpeed - 0.001f && left >= 2 * roll->rollStopDistance) {
      roll->SetToRoll();
      agent->speed *= roll->rollSpeedMultiplier;
      return;
    }
    if (petAnimationsController->IsAnimationPlaying(0, animNames.special.husky.snowballEnd)) return;  // it is still in the air
  }
  // The actual speed decides, not the one aimed at, so a pet that is still speeding up walks.
  const bool runs = IsAdult() && currentMovementSpeed_ > walkingSpeed + 0.1f;
  static const std::string fly = "adult00fly";
  const WalkAnimations& walk = animNames.walk;
  const std::string& name = isFlying              ? fly
                            : runs                ? animNames.run.run
                            : walkAnimIndex_ == 1 ? walk.walk1
                            : walkAnimIndex_ == 2 ? walk.walk2
                                                  : walk.walk3;
  petAnimationsController->SetAnimation(name, 0).SetLoop();
  // Who will run walks its first steps, and doesn't whirl them.
  if (!isFlying) SetPace(*this, runs ? agent->speed : std::min(agent->speed, walkingSpeed));
}

void PetBehaviour::StopWalking(bool setToObstacle) {
  walkStart_.Stop();
  // A pet that stands is left as it is, so setToObstacle has no effect on it and its agent keeps
  // its settings.
  if (!isWalking && !isFlying) return;  // a pet that is only taking off flies already
  isWalking = isFlying = false;
  SetCollidersFollow(false);
  if (agent && agent->IsEnabled()) agent->Stop();
  ResetAgent();
  if (setToObstacle) SetToObstacle();
  if (petAnimationsController) petAnimationsController->SetTimeScale(1);
  if (breed == Breed::galaxyCat) FlyingController::StopFlyingEffects();
}

void PetBehaviour::ResetState(bool setToObstacle) {
  // This must come before the flags are cleared below, or StopWalking would return early. With
  // false, stopping the agent is left to the caller.
  if (setToObstacle) StopWalking(true);
  CancelPositionAdjustment();
  isWalking = isFlying = false;
  if (petAnimationsController) petAnimationsController->SetTimeScale(1);
}

// --- wandering and teleporting ------------------------------------------------------------------

bool PetBehaviour::IsInView(float margin) const {
  const Camera* camera = Camera::Main();
  if (!camera) return false;
  const float x = camera->WorldToViewport(Position()).x;
  // Only the width counts. A margin of 0.03 accepts 0.03 to 0.97 of it.
  return x >= margin && x <= 1 - margin;
}

Vec3 PetBehaviour::WhereItStands() const {
  if (!IsPetWalkingOrFlying() || !agent) return Position();
  const Vec3 end = agent->Destination(), way = end - Position();
  const float length = glm::length(way);
  // A walking pet counts as being where it will stop. With 10 to go and a stopping distance of 2,
  // that is 8 ahead. The check also prevents a division by zero.
  return length > agent->stoppingDistance ? end - way * (agent->stoppingDistance / length) : Position();
}

// How far it is from there to the nearest thing or pet, as the player sees it from above: who stands before something hides it. Pets want
// more room than things, or they would all meet in the gap between the toys.
float PetBehaviour::RoomAround(Vec3 place) const {
  constexpr float kSeenDepth = 0.42f, kCompany = 0.6f;
  float least = kInfinity;
  engine::EachRunning<engine::WalkObstacle>([&](engine::WalkObstacle& one) {
    // Pets past the Baby stage are counted in the second loop, by where they will stop and not by
    // where their obstacle is now.
    if (const PetBehaviour* pet = one.Get<PetBehaviour>(); pet && pet->stage != Stage::Baby) return;
    const Vec3 way = glm::abs(one.object().ToWorld(one.center) - place);
    const Vec2 half = one.radius > 0 ? Vec2(one.radius) : one.size * 0.5f;
    // Within the thing's outline both gaps are 0, and so is the room. A thing 3 aside and 2 deep
    // with half sizes of 1 leaves gaps of 2 and 0.42, so about 2.04.
    least = std::min(least, glm::length(glm::max(Vec2(way.x - half.x, (way.z - half.y) * kSeenDepth), Vec2(0))));
  });
  for (const auto& other : Everybody()) {
    if (!other || other.get() == this || other->stage == Stage::Baby) continue;  // an egg is a thing
    const Vec3 way = other->WhereItStands() - place;
    // Scaling the distance down makes a pet seem nearer: one that is 2 aside leaves room of only
    // 1.2.
    least = std::min(least, kCompany * glm::length(Vec2(way.x, way.z * kSeenDepth)));
  }
  return least;
}

// Where no place is good, as before a picture that is covered, the one with most room is still the best.
float PetBehaviour::RoomToStandAt(Vec3 place) const { return RoomAround(place) * (IsGoodToStandAt(place) ? 1 : 0.1f); }

void PetBehaviour::SetRandomPosition() {
  WalkBoundsManager* const floor = WalkBoundsManager::instance.get();
  if (stage == Stage::Baby || !floor) return;
  const Vec2 free = WhereThereIsRoom(*this, *floor);
  const bool isCrowded = free != Vec2(floor->GetXClamp().first, floor->GetXClamp().second);
  const auto draw = [&] {
    const Vec3 place = floor->GetRandomSpawnPosition(object());
    // When it is crowded, only x is drawn from the wider range, and depth and height still come
    // from the spawn position.
    return isCrowded ? Vec3(Random::Range(free.x, free.y), place.y, place.z) : place;
  };
  object().SetPosition(Roomiest(draw, [this](Vec3 place) { return RoomToStandAt(place); }));
  PlacePetToAvailableSpot();
  if (companion) companion->TeleportToPet(false);
}

// At the front edge of the room, before everybody and everything else.
void PetBehaviour::StandInPicture() {
  const WalkBoundsManager* const floor = WalkBoundsManager::instance.get();
  if (!floor) return;
  const Vec3 inFront(Position().x, Position().y, floor->GetZClamp().first + 0.2f);
  // Only x is drawn, from the middle half of the picture.
  const auto draw = [&] { return Vec3(InView(0.25f, 0.75f, inFront).x, inFront.y, inFront.z); };
  SetPosition(Roomiest(draw, [this](Vec3 place) { return RoomToStandAt(place); }));
  PlacePetToAvailableSpot();
}

// Buttons and panels lie over the world, and a pet behind them is neither seen well nor touched.
bool PetBehaviour::IsBehindInterface(Vec3 place) const {
  const Camera* camera = Camera::Main();
  const bool isCovered = GameManager::instance->InputShouldBeBlocked() || ScenesManagement::instance->IsFading();
  if (!camera || isCovered) return false;   // what covers everything is soon gone
  constexpr std::array kParts{0.7f, 1.8f};  // how high chest and face are
  // The heights follow the pet's scale, so at half size the points are 0.35 and 0.9 above the
  // place. One covered point is enough.
  return std::any_of(kParts.begin(), kParts.end(), [&](float height) {
    const engine::Hit hit = engine::HitInterface(Vec2(camera->WorldToScreen(place + Vec3(0, height * object().WorldScale().y, 0))));
    return hit.object && !hit.camera;
  });
}

void PetBehaviour::RandomizeWalkTarget(Vec2 clampX, Vec2 clampZ) {
  if (IsState({State::Sleeping, State::Hatching})) return;
  Log::MessageFormat(LogArea::Movement, "[{0}] Randomize walk target!", Name(), Colors::green);
  if (WalkBoundsManager* bounds = WalkBoundsManager::instance.get()) {
    // A zero vector stands for a range that wasn't given. Others may have their ends in either
    // order, as they are sorted below.
    if (clampX == Vec2(0)) clampX = WhereThereIsRoom(*this, *bounds);
    if (clampZ == Vec2(0)) clampZ = {bounds->GetZClamp().first, bounds->GetZClamp().second};
  }
  const auto draw = [&] {
    const float x = Random::Range(std::min(clampX.x, clampX.y), std::max(clampX.x, clampX.y));
    const float z = Random::Range(std::min(clampZ.x, clampZ.y), std::max(clampZ.x, clampZ.y));
    return Vec3(WantsToBeSeen() ? InView(0.2f, 0.8f, Position()).x : x, Position().y, z);
  };
  constexpr float kAFewSteps = 2;  // less is no walk
  const auto roomAt = [&](Vec3 place) {
    const Vec3 way = place - Position();
    const float length = glm::length(way);
    if (length < kAFewSteps) return 0.0f;
    // The pet stops short of its target, so the room is measured where it will really stand.
    const Vec3 end = place - way * (AGENT_RANDOMIZED_WALK_STOPPING_DISTANCE / length);
    return RoomToStandAt(end);
  };
  const Vec3 target = Roomiest(draw, roomAt);
  if (WantsToBeSeen()) {
    canSetEmotion = true;
  } else if (breed == Breed::rainbowCorgi) {
    const float chance = IsAdult() ? CORGI_TELEPORT_CHANCE_ADULT : CORGI_TELEPORT_CHANCE_CHILD;
    // Only the depth is passed on, since an adult's teleport draws a new x within the picture and
    // a child stays where it is.
    if (Random::Value() <= chance && IsInView(0.03f)) return PerformTeleport(target.z);
  }
  // The state is set before the walk starts, because ChooseSpeed and the check for being shut in
  // depend on it.
  SetState(State::Walking);
  WalkToTarget(target);
  if (agent) agent->stoppingDistance = AGENT_RANDOMIZED_WALK_STOPPING_DISTANCE;
}

void PetBehaviour::PerformTeleport(float targetZ) {
  petAnimationsController->SetEmptyAnimation(2);
  // A teleport that was cut short never ran finish, so its callback may still be there and would
  // handle each event twice.
  petAnimationsController->RemoveEventHandleCallback(dirtEvents_);
  dirtEvents_ = petAnimationsController->AddEventHandleCallback(
      *this, [this](auto&, const engine::SkeletonEvent& event) { HandleDirtActiveStateEvents(event.name); });
  StopWalking(true);
  SetState(State::Teleport);
  const auto finish = [this] {
    petAnimationsController->RemoveEventHandleCallback(std::exchange(dirtEvents_, 0));
    SetState(State::Idling);
  };
  if (!IsAdult()) return PlayThen("child00teleportOut", finish);
  TeleportController::PlayTeleportParticles();
  PlayThen("adult00teleportOut", [this, targetZ, finish] {
    // The x is drawn only after the pet has vanished, so it fits what the camera shows then.
    Vec3 place(InView(0.15f, 0.85f, {Position().x, Position().y, targetZ}).x, Position().y, targetZ), free;
    if (Walking::Nearest(place, 3, free)) place = free;
    SetPosition(place);
    PlayThen("adult00teleportIn", [finish] {
      TeleportController::StopTeleportParticles();
      finish();
    });
  });
}

// --- free spots ---------------------------------------------------------------------------------

void PetBehaviour::PlacePetToAvailableSpot() {
  placement_.Stop();
  placement_ = StartRoutine(PlaceOnFreeSpot());
}

Routine PetBehaviour::PlaceOnFreeSpot() {
  wasRecentlyPickedUp = true;
  lastPickUpTime = Time::Now();
  if (currentState == State::SnappingToAction) co_return;
  if (obstacle && obstacle->IsEnabled()) {
    DisableObstacle();
    co_await NextFrame();
  }
  // The pet may have been picked up or sent to an activity during the wait, and must not be put on
  // the floor then.
  if (IsState({State::Dragged, State::SnappingToAction})) co_return;
  Vec3 free;
  if (Walking::Nearest(Position(), 4, free)) object().SetPosition(free);  // also out of the air, when it was on its way into a bath
  if (agent) agent->SetEnabled(true);
  co_await kSettle;
  // SetToObstacle would switch off the agent of a pet that has begun to walk meanwhile.
  if (currentState != State::Dragged && !isWalking) SetToObstacle();
}

void PetBehaviour::AnimateMovementToPosition(Vec3 targetPosition, bool startWalkAnimation, State state, std::function<void()> onFinish) {
  // If the old adjustment followed an activity, this also runs what was to come after it, before
  // the new one begins.
  CancelPositionAdjustment();
  Log::MessageFormat(LogArea::Movement, "Adjusting position for [{0}]  |  Starting action: {1}", Name(), EnumName(currentState));
  float speed = agent ? agent->speed : walkingSpeed;
  if (startWalkAnimation) {
    petAnimationsController->SetAnimation(animNames.walk.walk1, 0).SetLoop();
    speed = 1;
  }
  if (state != State::None) SetState(state);
  // The agent would otherwise pull against the positions set by hand.
  if (agent) agent->SetEnabled(false);
  // A pet that is there at once has finished by now, and what followed may have started another adjustment.
  if (const RoutineHandle started = StartRoutine(AdjustPosition(targetPosition, std::move(onFinish), speed))) adjustment_ = started;
}

Routine PetBehaviour::AdjustPosition(Vec3 target, std::function<void()> onFinish, float speed) {
  while (true) {
    const Vec3 way = target - Position();
    // The squared distance is compared, so about 0.07 counts as there, and the rest is closed in
    // one go after the loop.
    if (glm::dot(way, way) < 0.005f) break;
    // An activity has claimed the pet, so the adjustment ends without calling onFinish.
    if (currentState == State::WalkingToAction) {
      adjustment_ = {};
      co_return;
    }
    SetRotationToLookAt(target);
    const float step = speed * Time::Delta(), length = glm::length(way);
    if (petAnimationsController->IsAnimationPlaying(0, animNames.walk.walk1))
      engine::FitSteps(*petAnimationsController->GetSkeletonAnimation(), way * (speed / length));
    // The last step is cut to the target, so the pet can't overshoot and swing back and forth.
    object().SetPosition(step >= length ? target : Position() + way * (step / length));
    co_await NextFrame();
  }
  object().SetPosition(target);
  Log::MessageFormat(LogArea::Movement, "Finished adjusting position for [{0}].", Name());
  adjustment_ = {};  // what follows may start another one
  if (onFinish) onFinish();
}

void PetBehaviour::CancelPositionAdjustment() {
  if (!adjustment_.IsRunning()) return;
  Log::MessageFormat(LogArea::Movement, "Canceled position adjustment for [{0}].", Name());
  // The handle is emptied first, so that whatever follows finds no adjustment running.
  std::exchange(adjustment_, {}).Stop();
  // Stopping drops onFinish, but an activity's end must still be completed, so its follow-up is
  // run from here.
  if (currentState == State::AfterActionAdjustingPos) ExecuteAfterRepositionSequence();
}

void PetBehaviour::FindAvailablePositionAfterSequence(float xOffsetFrom, float xOffsetTo, bool randomizeOffset) {
  const float offset = Random::Range(xOffsetFrom, xOffsetTo);
  Vec3 target = Position(), free;
  if (Walking::Nearest(target + Vec3(randomizeOffset ? offset : 0, 0, 0), 4, free)) target = {free.x, 0, free.z};
  // This also covers the case that no free place was found, as the target is then the pet's own
  // position.
  if (glm::distance(target, Position()) <= 0.001f) return ExecuteAfterRepositionSequence();
  AnimateMovementToPosition(target, true, State::AfterActionAdjustingPos, [this] { ExecuteAfterRepositionSequence(); });
}

// --- arriving -----------------------------------------------------------------------------------

float PetBehaviour::CalculateDistanceFromTarget() {
  return currentActionController ? glm::distance(Position(), currentActionController->GetActionStartPosition(*this))
                                 : std::numeric_limits<float>::max();
}
bool PetBehaviour::EnsureTargetReachedIsCorrect(float targetMagnitude) {
  // Without an activity the distance counts as 10000, more than any smaller allowance, so the walk
  // is cancelled. After false the pet has already been dealt with, and the caller should go no
  // further.
  const float distance = currentActionController ? CalculateDistanceFromTarget() : 10000;
  if (distance <= targetMagnitude) return true;
  CancelActionAfterWalk(distance, targetMagnitude);
  return false;
}
void PetBehaviour::CancelActionAfterWalk(float magnitude, float targetMagnitude) {
  if (currentActionController)
    Log::MessageFormat(LogArea::Movement, "[{0}] target: {1} | [{2}] actual pos: {3}  | Magnitude: {4} (allowed <= {5})",
                       EnumName(GetStateAfterWalking()), currentActionController->GetActionStartPosition(*this), Name(), Position(),
                       magnitude, targetMagnitude, Colors::red);
  Log::MessageFormat(
      LogArea::Movement,
      "[{0}] for [{1}] was canceled since pet is not in the right position! Switching to idle...\nCurrent magnitude: {2} (allowed <= {3})",
      EnumName(currentState), Name(), magnitude, targetMagnitude);
  if (currentActionController) currentActionController->CancelPetGoingToAction(this);
  // An activity that waits for somebody else lets this pet down.
  if (currentState == State::WalkingToAction) CancelActionSequence();
  // This shows only if the steps above have left the pet Idling.
  PlayRefuseAnimation();
}

// --- shared effects -----------------------------------------------------------------------------

REGISTER_COMPONENT(TeleportController);
REGISTER_COMPONENT(FlyingController);

namespace {
template <class Effect>
void Show(Ref<Object> Effect::*particles, bool show) {
  // Does nothing where the effect has no instance or no particles. All pets share that one
  // instance, so a stop by one hides the effect for the others too.
  if (Effect::instance && (*Effect::instance).*particles) ((*Effect::instance).*particles)->SetActive(show);
}
}  // namespace
void TeleportController::PlayTeleportParticles() { Show(&TeleportController::teleportParticles, true); }
void TeleportController::StopTeleportParticles() { Show(&TeleportController::teleportParticles, false); }
void FlyingController::StartFlyingEffects() { Show(&FlyingController::flyingParticles, true); }
void FlyingController::StopFlyingEffects() { Show(&FlyingController::flyingParticles, false); }
