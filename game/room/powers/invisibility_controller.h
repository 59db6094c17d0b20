#pragma once
// InvisibilityController: the glitterBunny can vanish for a while. Its body goes and its glitter stays; a faint duplicate stands in its
// place, so that a child still finds it. Grown bunnies can do it; young ones only try, and all of them practise.
//
// It comes back when it begins something new after its time is up, and at once for whatever one wants to watch: meals, baths, rides.

#include "game/pets/room_pet_behaviour.h"

class InvisibilityController : public SpecialPowerController {
 public:
  Ref<PetBehaviour> petBehaviour;
  Ref<AnimationsController> animControl, animControlDuplicate;
  Ref<AnimationsController> shimmer;                                 // the bubble around a bunny that vanishes, or its failure
  Ref<engine::Particles> particles, failedParticles, walkParticles;  // it vanishes, it fails, it is invisible
  Vec2 invisibilityDurationRange{6.5f, 25};
  std::vector<PetTypes::State> statesToRemoveInvisibility{PetTypes::State::Sleeping,
                                                          PetTypes::State::Eating,
                                                          PetTypes::State::Drinking,
                                                          PetTypes::State::Bathing,
                                                          PetTypes::State::Closeup,
                                                          PetTypes::State::DressUp,
                                                          PetTypes::State::InteractingWithPets,
                                                          PetTypes::State::ObstacleCourse,
                                                          PetTypes::State::FerrisWheel,
                                                          PetTypes::State::TreeSlide,
                                                          PetTypes::State::Seesaw};
  MORE_FIELDS(SpecialPowerController, NEEDED(petBehaviour), NEEDED(animControl), NEEDED(animControlDuplicate), NEEDED(shimmer),
              NEEDED(particles), NEEDED(failedParticles), NEEDED(walkParticles), invisibilityDurationRange, statesToRemoveInvisibility)

  void OnCreated() override;
  void OnFrame() override;

  void EnableInvisibility();
  void DisableInvisibility();
  bool IsInvisible = false;
  bool IsBaby() const { return petBehaviour->stage == PetTypes::Stage::Baby; }
  float GetPetAgeAlpha() const { return petBehaviour->GetAgeAnimationAlpha(); }

  void OnPetStateChanged(PetBehaviour& pet) override;
  bool HasExecuteSequence() override { return true; }
  void ExecuteSequence(PetBehaviour& pet) override;
  bool TryExecuteSpecialIdle(PetBehaviour& pet) override;
  void ResetSpecialActionController(PetBehaviour& pet) override;

 private:
  void ApplyInvisibility();
  void SyncInvisibleSkeletonParams();
  void Prepare(PetBehaviour& pet);
  void Play(const std::string& animation, std::function<void()> then);
  void Show(const char* bubble, engine::Particles* effect);
  void HandleEvent(const std::string& event);
  void StopWatching();
  void GiveUp();

  float invisibilityTimeLeft = 0, ageAlpha = -1;
  bool patternEnabled = false, adultTransitionMade = false, changedSyncedSkeletonSkinToAdult = false;
  engine::Entry trackEntry;
  Subscription events_ = 0;  // of the bunny's skeleton, while it tries
};
