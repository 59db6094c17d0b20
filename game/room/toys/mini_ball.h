#pragma once
// MiniBall: a small ball that a balls machine has shot. One pet at a time is after it, wherever it rolls. A child kicks it away; a grown
// pet takes it into its mouth and carries it about (BallsMachineData), which is the end of the ball on the floor.
//
// No pet finds a ball by itself: whoever makes it says for whom. A ball that nobody wants any more vanishes after a while.

#include "game/pets/wardrobe/dressup_controller.h"
#include "game/things/activity.h"

class BallsMachineController;
class BallsMachineData;

class MiniBall : public Activity {
 public:
  static constexpr float DURATION_BEFORE_DESTROY = 30;
  static constexpr float FALLS_FROM_SHELF = 1;  // seconds
  static constexpr int CANNON_SORTING_ORDER = 4;
  static constexpr const char* TOY_MACHINE_BALL_BOUNCE_SOUND = "VQ-object-toy-machine-ball-bounce";

  Ref<engine::Body> rb;
  Ref<Collider> miniBallCollider;
  Ref<Object> visualTransform;  // turns as it rolls
  Ref<SpriteRenderer> spriteRenderer;
  Vec3 walkTargetOffset{1.18f, 0, 0}, childKickTargetOffset{1, 0, 0};  // where a pet stands, seen from the ball
  float rotateSpeed = 191;                                             // degrees a unit of its way
  Ref<Object> shadowTransform;
  Ref<SpriteRenderer> shadowSpriteRenderer;
  float alphaModifier = 0.3f, minAlpha = 0.1f, maxAlpha = 1;
  Ref<AudioSource> audioSource;
  DressUp::Attachment fallbackAttachment;  // its look where no machine has one for it
  MORE_FIELDS(Activity, NEEDED(rb), NEEDED(miniBallCollider), NEEDED(visualTransform), NEEDED(spriteRenderer), walkTargetOffset,
              childKickTargetOffset, rotateSpeed, shadowTransform, shadowSpriteRenderer, alphaModifier, minAlpha, maxAlpha, audioSource,
              fallbackAttachment)

  void OnCreated() override {}  // not to be found among the room's activities
  void OnFirstRun() override;
  void OnFrame() override;
  void OnEnded() override;
  void OnPointerDown(PointerEvent&) override;
  void OnContactBegin(const engine::Contact& contact) override;

  // --- whose ball it is ---------------------------------------------------------------------------
  void InitializeForSpecificPet(PetBehaviour& pet, BallsMachineController* machine);
  void InitializeForRandomPet(BallsMachineController* machine);
  void InitializeForPortal(PetBehaviour& pet) { InitializeForSpecificPet(pet, nullptr); }
  bool HasPetAssigned() const { return assignedPet != nullptr; }

  // --- called by the machine ----------------------------------------------------------------------
  void SetAttachment(const DressUp::Attachment& look);
  void SetCorrectSortingOrderForCannon() { spriteRenderer->order = CANNON_SORTING_ORDER; }
  void ResetSortingOrder() { spriteRenderer->order = 0; }
  void AnimateScaleIn(float duration);
  void HideBall() { object().SetActive(false); }
  void RevealBall() { object().SetActive(true); }
  void DisappearAndDestroySelf();

  // --- as an activity -----------------------------------------------------------------------------
  Vec3 GetActionStartPosition(PetBehaviour& pet) override;
  void AssignPetToAction(PetBehaviour& pet) override;
  void CancelPetGoingToAction(PetBehaviour* pet) override;
  void ResetObject() override { LetRoll(); }
  void ResetObjectMidAction(PetBehaviour& pet) override;

 protected:
  Routine Course(PetBehaviour& pet) override { return pet.IsAdult() ? TakeAway(pet) : KickAway(pet); }

 private:
  Routine KickAway(PetBehaviour& pet);
  Routine TakeAway(PetBehaviour& pet);
  Routine FollowBall(PetBehaviour& pet);
  void DrawTo(PetBehaviour& pet, Ref<Object> place, std::function<void()> then);
  void KickBall(Vec3 from);
  void LetRoll();
  void IgnoreBodyOf(PetBehaviour& pet, bool ignore);
  void QueueDisappearSequence();
  void PlaceShadow();

  Ref<BallsMachineController> ballsMachineController_;
  DressUp::Attachment look_;
  Vec3 prevPos_{0, 0, 0};
  bool isInMouth_ = false, isGettingDestroyed_ = false;
};
