#pragma once
// ConfettiHandler: a cannon full of confetti. Tapped, it calls the nearest pet; each that arrives calls the next, and when nobody is on
// the way any more it fires over all who have gathered. It fires once, and then it is gone. Where nobody is free to come it fires at once.

#include "game/economy/confetti_type.h"
#include "game/things/activity.h"
#include "game/things/object_drag_controller.h"

class ConfettiHandler : public Activity {
 public:
  static constexpr float MAX_DISTANCE = 0.162f;  // of a place from the floor where one can walk

  struct ConfettiPosition {  // where a pet stands; the last place is the one behind the cannon, in front of the player's eyes
    Ref<PetBehaviour> pet;
    Ref<Object> placeholder;
    FIELDS(NEEDED(placeholder))
  };

  ConfettiType type = ConfettiType::Love;
  Ref<ObjectDragController> dragController;
  Ref<engine::Particles> confettiParticles;
  Ref<AnimationsController> animationsController;
  std::vector<Ref<Object>> colliders;             // where it is touched; gone once a pet is on its way
  Vec2 xRotExtremum{0, 0}, zDepthExtremum{1, 6};  // tilt of the burst, in degrees, at two depths of the room
  float detectionRadius = 0.5f;                   // half the width of the view around it in which pets are called
  std::vector<ConfettiPosition> confettiPositionList;
  MORE_FIELDS(Activity, type, dragController, confettiParticles, NEEDED(animationsController), colliders, xRotExtremum, zDepthExtremum,
              detectionRadius, NEEDED(confettiPositionList))

  ConfettiHandler() { nearEnough = 3, glides = true; }
  void OnCreated() override {}  // pets don't go there by themselves: it is in no list
  void OnEnabled() override { StandReady(); }
  void OnFirstRun() override;

  void OnClickAction();
  void ShootConfetti();
  void DisableEnableColliders(bool state);
  void DestroyConfetti();
  bool GetConfettiState() const { return wasUsed_; }  // it has fired

  // --- as an activity ---------------------------------------------------------------------------
  void AssignPetToAction(PetBehaviour& pet) override;
  bool CanPetBeAssigned() override;
  bool CanPetBeSnappedOn() override { return CanPetBeAssigned(); }
  void OnSnapPetToAction(PetBehaviour& pet) override;
  Vec3 GetActionStartPosition(PetBehaviour& pet) override;
  void ResetActionController(PetBehaviour& pet) override;
  void ResetObjectMidAction(PetBehaviour& pet) override;
  void ResetObject() override;

 protected:
  Routine Course(PetBehaviour& pet) override;

 private:
  ConfettiPosition* FindClosestPosition(const PetBehaviour& pet);
  static bool IsUsable(const ConfettiPosition& place);
  bool HasPets() const {
    return std::any_of(confettiPositionList.begin(), confettiPositionList.end(), [](auto& place) { return bool(place.pet); });
  }
  void StandReady();  // tapped, it calls somebody
  void CallPetsOnClick();
  void InitializeForRandomPet();
  bool IsPetVisible(const PetBehaviour& pet) const;
  bool IsPlaceInFront(const ConfettiPosition& place) const { return &place == &confettiPositionList.back(); }
  void WaitToShoot(PetBehaviour* pet);
  void Explode();
  void FadeAway();
  Routine LetPetsGoHome();
  bool wasUsed_ = false, performingSequence_ = false;
};
