#pragma once
// MultiBunnyController: the multiBunny splits into three in a puff of smoke. They run about and tease, and the player finds the real one:
// a false one bursts when it is tapped, the real one becomes the bunny again, right where it is. Meanwhile the bunny itself is hidden.
//
// MultiBunnyClone is one of the three. The controller ends every clone, also when the bunny is wanted for something else.

#include "game/core/ground/navmesh_movable.h"
#include "game/core/sound/sounds_controller.h"
#include "game/pets/room_pet_behaviour.h"

class MultiBunnyController;

class MultiBunnyClone : public NavmeshMovable {
 public:
  static constexpr const char *APPEAR_ANIM = "adult00idle1", *SOUND_PREFIX = "VQ-bunny-", *CLICK_SOUND = "adult00multi-small-dissapear";
  static constexpr float MIN_TIME_FOR_TAUNT = 2;

  Vec2 zWalkRange{2, 6};  // how deep they run where the room has no walk rectangle
  Ref<AnimationsController> animControl;
  Ref<Object> childColliderGO, adultColliderGO;
  TemplateName smokeAnimation;
  Ref<Sounds::SoundsPlayerSpatial> soundsPlayer;
  MORE_FIELDS(NavmeshMovable, zWalkRange, NEEDED(animControl), NEEDED(childColliderGO), NEEDED(adultColliderGO), NEEDED(smokeAnimation),
              NEEDED(soundsPlayer))

  void Clone(PetBehaviour& pet, bool isReal, MultiBunnyController& controller);
  void StartCloneExitTimer(float seconds);
  void DestroyClone();
  bool IsReal() const { return isReal; }
  void OnPointerDown(PointerEvent&) override;

 protected:
  void OnMoveTargetReached() override;

 private:
  void SetSkin(PetBehaviour& pet);
  void SetAge(PetBehaviour& pet);
  void SetColliders(PetBehaviour& pet);
  void PlayAppearSequence();
  void RunToRandomPosition();
  void ExecuteCloneDisappearActions();
  void PlaySmokeEffect();

  bool isReal = false, canClick = false, wasClicked = false;
  double runStartTime = 0;
  Ref<Camera> cam;
  Ref<MultiBunnyController> multiBunnyController;
  SpecialAnimations::MultiplyAnimations multiplyAnimations;
};

class MultiBunnyController : public SpecialPowerController {
 public:
  static constexpr float SCALE_IN_DURATION = 0.15f, MIDDLE_PET_Z_OFFSET = 0.5f;
  static constexpr float LONGEST_SEARCH = 30;  // seconds; then it shows itself
  static constexpr Vec3 SMOKE_PLACE{0, 1.6f, 0};  // above its paws
  static constexpr int CLONES_COUNT = 3;

  float spawnDistance = 2.6f, realCloneExitTimer = 6;
  TemplateName multiBunnyClonePrefab, smokeAnimation;
  Ref<AnimationsController> petAnimControl;
  MORE_FIELDS(SpecialPowerController, spawnDistance, realCloneExitTimer, NEEDED(multiBunnyClonePrefab), NEEDED(smokeAnimation),
              NEEDED(petAnimControl))

  void OnCloneDisappear(bool isReal);

  bool ShouldForceStartExecuteSequence() override;
  bool HasExecuteSequence() override { return true; }
  void ExecuteSequence(PetBehaviour& pet) override;
  void ResetSpecialActionController(PetBehaviour& pet) override;

 private:
  void Split(PetBehaviour& pet);
  Routine SpawnClones();
  void RevealRealBunny();
  void DestroyClones();
  void ShowPet(bool shown);
  void PlaySmoke();

  int revealedCount = 0, realBunnyIndex = 0, scaleInTweenId = 0;
  Vec3 petScale{1, 1, 1};
  Ref<PetBehaviour> clonedPet;
  SpecialAnimations::MultiplyAnimations multiplyAnimations;
  std::vector<Ref<MultiBunnyClone>> spawnedClones;
  RoutineHandle spawning_;
};
