#pragma once
// The husky is faster than its paws: on a long run it curls up, rolls on as a snowball, and bursts out of it just before it arrives.
// Whoever picks the ball up holds a surprised dog. The pet's own movement says when; here is what it looks and sounds like.

#include "game/pets/neighbours.h"
#include "game/pets/pet_behaviour.h"

class HuskyRunController : public RollController {
 public:
  static constexpr const char *SNOWBALL_EVENT_NAME = "snowball", *SNOW_PARTICLES_EVENT_NAME = "snowParticles";
  static constexpr const char* AUDIO_SNOWBALL_ROLL = "VQ-dog-HuskyDog-snowballRoll";
  static constexpr int EYE_TRACK = 9;

  Ref<PetBehaviour> petBehaviour;
  Ref<AnimationsController> snowball;  // lies around the dog, which has made itself small
  TemplateName frontSnowParticlesPrefab, backSnowParticlesPrefab;
  Ref<Object> frontSnowParticlesPos, backSnowParticlesPos, snowCollider;  // where they burst, and the floor that they fall on
  FIELDS(NEEDED(petBehaviour), NEEDED(snowball), frontSnowParticlesPrefab, backSnowParticlesPrefab, NEEDED(frontSnowParticlesPos),
         NEEDED(backSnowParticlesPos), snowCollider, rollStopDistance, rollSpeedMultiplier, rollAccelerationMultiplier)

  void OnCreated() override;
  void OnFirstRun() override;
  void OnLateFrame() override;
  void OnEnded() override;

  void SetToRoll() override;
  void EndRoll(std::function<void()> actionBeforeRoll) override;
  void ConvertToDrag() override;

 private:
  AnimationsController& Dog() const { return *petBehaviour->GetAnimControl(); }
  const SpecialAnimations::HuskyAnimation& Names() const { return petBehaviour->animNames.special.husky; }
  bool Shows(const std::string& animation) const { return Dog().GetCurrentAnimationName(0) == animation; }
  bool IsInSnowball() const;
  void OnPetRotated(PetTypes::Rotation rotation);
  void OnRollStartComplete();
  void OnEvent(const std::string& event);
  void ShowSnowball();
  void BurstSnowball(float from);
  void MeltSnowball();
  void StopSound();
  void PlaySnowParticles();
  void SetVelocity(engine::Particles& snow, float factor) const;
};

// It has opinions, and six ways to tell them.
class HuskySpecialPower : public SpecialPowerController {
 public:
  bool TryExecuteSpecialIdle(PetBehaviour& pet) override;
};
