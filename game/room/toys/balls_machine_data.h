#pragma once
// BallsMachineData: the small ball in a pet's mouth. A grown pet that has taken one shows it about, squeaks with it, and is tired of it
// after a while: then it drops the ball when it next has nothing else to do. Whatever needs the mouth lets it drop the ball first.
//
// The ball itself is gone by then: the pet wears it like a piece of clothing that is never saved.

#include "game/pets/room_pet_behaviour.h"
#include "game/pets/wardrobe/dressup_controller.h"

class BallsMachineData : public CarriedBall {
 public:
  static constexpr float MINIBALL_ANIM_DURATION_UNTIL_GRAB = 0.58f;  // from its first move until the pet has it
  static constexpr const char* SQUEAK_SOUND_NAME = "VQ-bath-toy-click";

  Ref<Object> miniBallGrabTransform;       // there the ball is taken
  Ref<Object> miniBallChildKickTransform;  // and there a child kicks it
  Vec2 miniBallAutoDropDurationRange{3, 100};
  Ref<AudioSource> audioSource;
  FIELDS(miniBallGrabTransform, miniBallChildKickTransform, miniBallAutoDropDurationRange, audioSource)

  bool HasMiniBall() const override { return carry_ != nullptr; }
  bool WantsToDropMiniBall() const override { return carry_ && wantsToDrop_; }
  void ExecuteDropMiniBallSequence(bool resetToIdleState) override;
  void Lose() override;

  void Take(const DressUp::Attachment& look);
  void Hold();  // while it does other things

 private:
  PetBehaviour& Owner() const { return *Get<PetBehaviour>(); }
  void Squeak(const std::string& event);

  std::unique_ptr<Tracked> carry_;  // owner of what goes on while it has a ball
  DressUp::Attachment look_;
  bool wantsToDrop_ = false;
};
