#pragma once
// Close-up petting: a pet comes to the front of the picture, puts its paws on the rim and wants to be stroked. One stroke makes it
// happy, and it goes. Several come side by side, each to a place of its own before the middle of the view.

#include "game/things/activity.h"

// The player's finger on one pet, and its hearts. Lies before the pet, which it would pick up otherwise.
class CloseUpController : public Component {
 public:
  Ref<Collider> closeUpCol;
  Ref<engine::Particles> hearts;
  float initialHeartParticlesEmission = 1.2f, actionHeartParticlesEmission = 6, finalHeartParticlesEmission = 10;  // a second
  FIELDS(NEEDED(closeUpCol), NEEDED(hearts), initialHeartParticlesEmission, actionHeartParticlesEmission, finalHeartParticlesEmission)

  void Await(PetBehaviour& pet);  // from now on a touch strokes it
  bool WasStroked() const { return wasStroked_; }
  bool IsForgotten(float seconds) const { return Time::Now() - lastTouched_ > seconds; }
  void Thank();
  void End();

  void OnPointerDown(PointerEvent&) override;
  void OnPointerUp(PointerEvent&) override;
  void OnDisabled() override;

 private:
  void LetCameraMove(bool may);
  Ref<PetBehaviour> pet_;
  bool isActive_ = false, wasStroked_ = false, holdsCamera_ = false;
  double lastTouched_ = 0;  // game time
};

class CloseUpWrapper : public Activity {
 public:
  static constexpr std::size_t CLOSE_UP_LIMIT = 2;                             // that pets may start by themselves
  static constexpr float LONGEST_WAIT = 15;                                    // seconds without a touch
  static constexpr float MIN_DISTANCE_TO_CANCEL_CLOSE_UP = 130, TAKEN = 1.5f;  // the first one squared

  static constexpr float LOWER_EDGE = 0.08f;  // of the picture

  Ref<Object> closeUpSnapArea;  // the front edge of the floor: a pet that is put down there comes near
  TemplateName closeUpControllerPrefab;
  float childZPos = -2.4f, adultZPos = -2.4f, minGapBetweenPets = 1.7f;
  MORE_FIELDS(Activity, NEEDED(closeUpSnapArea), NEEDED(closeUpControllerPrefab), childZPos, adultZPos, minGapBetweenPets)
  CloseUpWrapper() { nearEnough = 8, glides = true; }

  void OnFrame() override;
  void AssignPetToAction(PetBehaviour& pet) override;
  bool CanPetBeAssigned() override { return places_.size() < CLOSE_UP_LIMIT; }
  bool CanPetBeSnappedOn() override { return true; }
  void OnSnapPetToAction(PetBehaviour& pet) override;
  Vec3 GetActionStartPosition(PetBehaviour& pet) override;
  void ResetActionController(PetBehaviour& pet) override;
  void ResetObjectMidAction(PetBehaviour& pet) override;
  void ResetObject() override {}  // there is no thing

 protected:
  Routine Course(PetBehaviour& pet) override;

 private:
  struct Place {
    Ref<PetBehaviour> pet;
    float x = 0;
    Ref<CloseUpController> finger;
  };
  Place* Find(const PetBehaviour& pet);
  float FindFreeX(const PetBehaviour& pet) const;
  CloseUpController* Attend(PetBehaviour& pet);  // none without its template

  std::vector<Place> places_;
};
