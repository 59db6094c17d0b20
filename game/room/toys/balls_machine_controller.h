#pragma once
// The balls machine, a small cannon. A tap lets it shoot a ball for the first pet that has time; a pet that presses its button gets the
// ball itself and runs after it. It minds its balls: of too many, the oldest that nobody is after vanishes.

#include "game/core/places.h"
#include "game/pets/wardrobe/dressup_controller.h"
#include "game/room/toys/toy.h"

class MiniBall;

// The looks of the balls, for each look of the machine.
class BallsMachineAttachments : public Component {
 public:
  struct ThemeBalls {
    Decor::Theme theme = Decor::Theme::Default;
    std::vector<DressUp::Attachment> miniBallAttachments;
    FIELDS(theme, miniBallAttachments)
  };
  std::vector<ThemeBalls> themes;
  FIELDS(themes)
  const std::vector<DressUp::Attachment>& GetSkeletonSlotAttachments(Decor::Theme theme) const;
};

class BallsMachineController : public Toy {
 public:
  static constexpr std::size_t MAX_BALL_COUNT = 23;
  static constexpr float SHOOT_DELAY = 0.5f;

  float shootPower = 6;  // also how long the ball takes to leave the muzzle, in steps of physics
  float miniballScaleMult = 1;
  PetTypes::Species petSpecies = PetTypes::Species::dog;  // names its animations
  int shootTrack = 0;
  TemplateName ballPrefab;
  Ref<Object> ballSpawnPos;  // shoots to its right
  std::string decorItem;     // what decor mode calls the machine
  Ref<BallsMachineAttachments> looks;
  MORE_FIELDS(Toy, shootPower, miniballScaleMult, petSpecies, shootTrack, NEEDED(ballPrefab), NEEDED(ballSpawnPos), decorItem, looks)

  BallsMachineController() { needsMouth = true; }
  void OnCreated() override;
  void OnFirstRun() override;
  void ResetObject() override;

  void OnShootButtonClicked();
  void ShootBall(PetBehaviour* pet = nullptr);  // none: for whoever has time
  MiniBall* SpawnBall(PetBehaviour* pet);
  const DressUp::Attachment& GetRandomAttachment() const;
  void RemoveMiniBallFromSpawnedList(const MiniBall& ball);
  void DestroyOldestBall();
  void HideAllBalls();
  void RevealAllBalls();

 protected:
  void Rest() override { animationsController->SetAnimation(idleAnim_, 0).SetLoop(); }
  Routine Course(PetBehaviour& pet) override;

 private:
  std::string idleAnim_, shootAnim_;
  Decor::Theme theme_ = Decor::Theme::Default;
  std::vector<Ref<MiniBall>> spawnedBalls_;  // on the floor, the oldest first
  double nextShotAvailableTime_ = 0;
  bool performingSequence_ = false;
};
