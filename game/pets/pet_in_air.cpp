// How pets get somewhere without walking: through the air onto an activity, and in the player's hand.

#include "game/core/draggable.h"
#include "game/core/log.h"
#include "game/pets/pet_behaviour.h"
#include "game/pets/room_pet_behaviour.h"

namespace {

// Whoever is dropped on something gives way a little, whatever it does there. A grown pet is heavier.
void ShowLanding(PetBehaviour& pet) {
  if (!pet.GetAnimControl()) return;
  const float weight = pet.IsAdult() ? 0.28f : 0.24f, seconds = pet.IsAdult() ? 0.45f : 0.36f;
  const auto give = [&pet, weight](float t) {
    // The swing fades out and is 0 at both ends, so the scale returns to 1. For an adult, flat is
    // 0.21 at t = 0.25, which makes it 0.79 high and about 1.13 wide. At t = 0.75 it is -0.07, a
    // slight stretch.
    const float flat = weight * (1 - t) * std::sin(2 * glm::pi<float>() * t);
    Object& look = pet.GetAnimControl()->object();
    // The sign of x says which way the drawing is mirrored, so it is kept and only the size
    // changes.
    look.SetLocalScale({std::copysign(1 + 0.6f * flat, look.LocalScale().x), 1 - flat, 1});
  };
  Tweens::Value(pet.GetAnimControl()->object(), 0.0f, 1.0f, seconds, give);
}

}  // namespace

// --- timed movements ----------------------------------------------------------------------------

bool PetBehaviour::RefuseBaby(const char* what) {
  if (stage != Stage::Baby) return false;
  engine::Log::Error(Format("[{0}] cannot {1} because stage is: {2}", Name(), what, EnumName(stage)));
  return true;
}

// A jump ends like a snap when somebody takes the pet away: it must not be carried on to where it wanted.
void PetBehaviour::SimulateJumpAnimation(float durationVertical, float durationHorizontal, Object& bone, Vec3 targetPos) {
  // All timed movements share snappingTweenId_, so an older one must end before its id is
  // overwritten.
  CancelSnappingTween();
  const Vec3 start = Position();
  const float longest = std::max(durationVertical, durationHorizontal);
  const auto fly = [this, start, targetPos, durationVertical, durationHorizontal, bone = Ref(&bone)](float time) {
    const Vec3 at = Lerp(start, targetPos, durationHorizontal > 0 ? Clamp01(time / durationHorizontal) : 1);
    // Height comes from the bone while the vertical part lasts, and then stays as it is. With 0.4
    // vertical and 0.6 horizontal, the last 0.2 moves only x and z. The y of targetPos is not
    // used. A horizontal duration of 0 puts the pet over its target at once.
    object().SetPosition({at.x, bone && time <= durationVertical ? bone->Position().y : Position().y, at.z});
  };
  snappingTweenId_ = Tweens::Value(*this, 0.0f, longest, longest, fly).Id();
}

void PetBehaviour::SimulateMovementInFixedDuration(float duration, Object& target, bool followRotation) {
  if (RefuseBaby("simulate movement")) return;
  CancelSnappingTween();
  const Vec3 start = Position();
  const Quat from = object().Rotation();
  if (!followRotation) SetRotationToLookAt(target.Position());
  const auto move = [this, start, from, followRotation, target = Ref(&target)](float t) {
    // The target is read at each step, so a moving one is followed. If it disappears, the pet
    // stays where it has got to.
    if (!target) return;
    if (followRotation) {
      Quat turn = glm::slerp(from, target->Rotation(), t);
      // Dropping the x part leaves a quaternion that is no longer of unit length, hence the
      // normalizing below.
      turn.x = 0;
      object().SetRotation(glm::normalize(turn));
    }
    object().SetPosition(Lerp(start, target->Position(), t));
  };
  snappingTweenId_ = Tweens::Value(*this, 0.0f, 1.0f, duration, move).Id();
}

void PetBehaviour::SimulateMovementInFixedDuration(float duration, Vec3 target, bool followRotation, Vec3 targetRotation) {
  if (RefuseBaby("simulate movement")) return;
  CancelSnappingTween();
  if (!followRotation) SetRotationToLookAt(target);
  const Vec3 start = Position();
  // This overload turns in local space, while the one with an Object turns in world space.
  // targetRotation counts only with followRotation.
  const Quat from = object().LocalRotation(), to = engine::FromEuler(targetRotation);
  const auto move = [this, start, target, from, to, followRotation](float t) {
    if (followRotation) object().SetLocalRotation(glm::slerp(from, to, t));
    object().SetPosition(Lerp(start, target, t));
  };
  snappingTweenId_ = Tweens::Value(*this, 0.0f, 1.0f, duration, move).Id();
}

// --- onto an activity ---------------------------------------------------------------------------

void PetBehaviour::SnapToAction(ActionControllerBase& action) {
  if (RefuseBaby("snap")) return;
  // The state is set before the possible wait, because PlaceOnFreeSpot gives up when it finds it
  // and so doesn't put the pet on the floor meanwhile.
  SetState(State::SnappingToAction);
  DisableUiModule();
  const double sinceGift = Time::Now() - NeedGift::lastGiftOpenTime;
  if (sinceGift < 0.3) {  // the box must have unfolded first
    // If the gift was opened 0.1 seconds ago, the whole call is repeated after 0.2. The wait is
    // kept as a snapping tween, so CancelSnappingTween ends it too.
    snappingTweenId_ = Tweens::Call(*this, static_cast<float>(0.3 - sinceGift), [this, again = Ref(&action)] {
                         if (again) SnapToAction(*again);
                       }).Id();
    return;
  }
  action.OnSnapPetToAction(*this);
  currentActionController = &action;
  const Vec3 start = Position(), target = action.GetActionStartPosition(*this);
  // An infinite x means that there is nowhere to fly to. The pet then finishes on the spot,
  // without the mid-snap actions.
  if (!(target.x < kInfinity)) {
    ResetSortingOrder();
    return FinishSnapping(action);
  }

  float distance = glm::distance(start, target);
  // Long flights are shortened only in duration and height, and still end at the target. With a
  // limit of 5, a distance of 14 counts as 14 - 3 = 11.
  if (distance > SNAP_REF_MAX_DISTANCE) distance -= std::sqrt(distance - SNAP_REF_MAX_DISTANCE);
  const float height = SNAP_ARC_HEIGHT * distance;
  CancelSnappingTween();
  // Both callbacks below hold a copy of passHalfway, so the flag is shared to let the middle
  // happen just once.
  auto halfway = std::make_shared<bool>(false);
  const auto passHalfway = [this, halfway, action = Ref(&action)] {
    if (std::exchange(*halfway, true)) return;
    ResetSortingOrder();  // no longer over everything, as in the player's hand
    if (action) ExecuteMidSnapActions(*action);
  };
  snappingTweenId_ = Tweens::Value(*this, 0.0f, 1.0f, SNAP_DURATION * distance,
                                   [this, start, target, height, passHalfway](float t) {
                                     object().SetPosition(Lerp(start, target, Clamp01(t)) + Vec3(0, snapHeightCurve_.At(t) * height, 0));
                                     if (t > 0.5f) passHalfway();
                                   })
                         .SetEase(Ease::InSine)
                         .OnComplete([this, passHalfway, action = Ref(&action)] {
                           // This makes sure that the mid-snap actions come before FinishSnapping,
                           // even if no step ran past the middle.
                           passHalfway();
                           ShowLanding(*this);
                           if (action) FinishSnapping(*action);
                         })
                         .Id();
}
void PetBehaviour::CancelSnappingTween() { Tweens::Cancel(std::exchange(snappingTweenId_, 0)); }

// --- in the player's hand -----------------------------------------------------------------------

bool PetBehaviour::CanDrag() {
  if (currentState == State::TreeSlide) return false;
  const bool mayWake = petUiModule && petUiModule->WakeUpButtonEnabled();
  // Before the tutorial is finished, a running sleep timer or an enabled wake-up button forbids
  // dragging whatever the pet does. Later the button matters only for sleeping, and an active
  // sponge only for bathing.
  if (!TutorialFinished()) return !(petUiModule && petUiModule->IsSleepTimerActive()) && !mayWake;
  if (IsStateAfterWalking({State::Bathing})) return !PetNeighbours::isSpongeActive();
  return !IsStateAfterWalking({State::Sleeping}) || !mayWake;
}

void PetBehaviour::OnPetPickUp() {
  CancelAllActions(true);
  ResetPetMidAction();
  CancelCurrentActionController();
  CancelPositionAdjustment();
  StopWalking(true);
  placement_.Stop();
  if (agent && agent->IsEnabled()) agent->Stop();
  if (adultCol) adultCol->SetActive(false);
  if (childCol) childCol->SetActive(false);
  ResetState(false);
  // StopWalking resets the agent only for a pet that was walking or flying, so settings made for
  // an activity are undone here.
  ResetAgent();
  if (petUiModule) petUiModule->ClearRemainingStateTimeText();
  if (agent) agent->SetEnabled(false);
  // StopWalking(true) may have just made the pet an obstacle, which it must not be while it is
  // carried.
  DisableObstacle();
  SetState(State::Dragged);
}

void PetBehaviour::OnPetDown(bool playRefuseAnimation) {
  // Idling has to come first: PlaceOnFreeSpot gives up on a dragged pet, and PlayRefuseAnimation
  // does nothing in another state.
  SetState(State::Idling);
  ResetSortingOrder();
  if (petAnimationsController)
    petAnimationsController->SetAnimation(IsAdult() ? "adult02land" : "child02land", 2).SetOnComplete(*this, [this](auto&) {
      petAnimationsController->SetEmptyAnimation(2);
    });
  PlacePetToAvailableSpot();
  if (playRefuseAnimation) PlayRefuseAnimation();
}

void PetBehaviour::PlayRefuseAnimation() {
  if (currentState == State::Idling) PlayThen(animNames.sadEmotions.refuseAction, [this] { SetToIdle(true); });
}

// The list is built anew at each call. Its refs may be empty, so callers test each one before use.
std::vector<Ref<PetBehaviour>> PetBehaviour::Everybody() {
  std::vector<Ref<PetBehaviour>> pets;
  for (PetBehaviour* pet : PetNeighbours::getMapPets()) pets.emplace_back(pet);
  for (const auto& pet : Pet::RoomPetBehaviour::petsInRoom) pets.emplace_back(pet);
  return pets;
}
void PetBehaviour::StopDraggingAllPets() {
  for (const auto& pet : Everybody())
    if (pet && pet->currentState == State::Dragged && pet->petDragController) pet->petDragController->PerformPlacement(false);
}

AT_START(ProgramStart, [] { HeldPets::onStopDragging.Add(engine::Program(), [] { PetBehaviour::StopDraggingAllPets(); }); });
