#pragma once
// What lies on platforms: coins, which fly to the counter and are paid there, and a magnet that pulls the next platforms under the pet.

#include "game/core/skeleton/animations_controller.h"

namespace Jumper {

class Bunny;
class PlatformBase;

class Collectable : public Component {
 public:
  static constexpr const char* PLAYER_TAG = "Player";

  int rewardAmount = 1;
  Ref<AnimationsController> animControl;
  FIELDS(rewardAmount, NEEDED(animControl))

  void OnTriggerEnter2D(engine::Collider2D& other) override;
  void CollectWithMagnet(Object& bunny);
  void Pay();  // once, if it has been picked up

 private:
  void FlyToMoneyPanel();
  Tween FlyTo(std::function<Vec3()> target);
  bool collected_ = false, magnetUsed_ = false, isPaid_ = false;
  int flight_ = 0;
};

class Powerup : public Component {
 public:
  static constexpr const char* POWERUP_TAKE_SOUND = "VQ-jumper-magnet-pickup";
  FIELDS()
  void OnTriggerEnter2D(engine::Collider2D& other) override;

 protected:
  virtual void PowerupTaken() = 0;
  Ref<Bunny> bunny_;

 private:
  bool collected_ = false;
};

class MagnetPowerup : public Powerup {
 public:
  static constexpr int ROWS_AFFECTED_COUNT = 2;
  static constexpr float STRENGTH = 2.45f, BASE_DURATION = 4.5f, DISTANCE_BETWEEN_PLATFORMS = 0.45f;

  Ref<AnimationsController> visualGO;
  TemplateName lineRendPrefab, lineRendWaterPrefab;
  float lineRendZValue = 4;
  MORE_FIELDS(Powerup, NEEDED(visualGO), lineRendPrefab, lineRendWaterPrefab, lineRendZValue)

  void OnFrame() override;
  void OnPhysicsStep() override;
  void DisableMagnetEffect();
  bool IsOn() const { return enableMagnet_; }

 protected:
  void PowerupTaken() override;

 private:
  // A platform that is pulled, and where to.
  struct Pull {
    Ref<PlatformBase> platform;
    float offset;
    int row;
  };
  void PrepareForDisable();
  void ApplyMagnet();
  void PullRow(int row, int above);
  void MovePlatformTowardsBunny(const Pull& pull, float seconds);
  void DrawMagnetLine(std::size_t index, Vec3 to);
  void DisableLineRends();

  bool enableMagnet_ = false, isFading_ = false;
  float elapsed_ = 0;                // seconds since it was taken
  std::vector<Pull> pulls_;          // of the last step
  std::vector<PlatformBase*> left_;  // of a row, while it is looked through
  std::vector<Ref<engine::LineRenderer>> lineRendPool_;
};

}  // namespace Jumper
