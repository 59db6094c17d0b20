#pragma once
// What the dog collects on its way: bones, and now and then a heart, a bubble or a rocket.

#include "engine/physics2d/physics2d.h"
#include "game/core/words.h"

namespace MiniGames::Runner {

// A power-up that may come, drawn anew by each spawner.
struct PowerUp {
  float chance = 0, minDistance = 0;
  TemplateName powerUpPrefab;
  Vec3 spawnPos{0, 0, 0};
  float spawnScale = 1;
  FIELDS(chance, minDistance, powerUpPrefab, spawnPos, spawnScale)
  bool CanSpawn() const;
};

// Stands in pieces of the road. Of those that are drawn the likeliest comes; after it the way is free of power-ups for a while.
class PowerUpSpawner : public Component {
 public:
  std::vector<PowerUp> powerUps;
  FIELDS(powerUps)
  void OnFirstRun() override { SpawnPowerUp(); }
  void SpawnPowerUp();
};

namespace Collectables {

class CoinsCollectable : public Component {
 public:
  Asset<Sprite> normalBone, extraBone;
  int normalAmount = 2, extraAmount = 10;
  bool isExtra = false;
  TemplateName takenParticles;
  FIELDS(normalBone, extraBone, normalAmount, extraAmount, isExtra, takenParticles)

  void OnFirstRun() override;
  void OnTriggerEnter2D(engine::Collider2D& other) override;
  int GetAmount() const { return isExtra ? extraAmount : normalAmount; }
};

// It turns, picture by picture.
class CoinRotation : public Component {
 public:
  std::vector<Asset<Sprite>> coins;
  float spriteChangeFrequency = 0.1f;
  FIELDS(coins, spriteChangeFrequency)
  void OnFirstRun() override { ShowNext(); }
  void OnFrame() override;

 private:
  void ShowNext();
  std::size_t currentIndex_ = 0;
  float timeSinceSpriteChange_ = 0;
};

}  // namespace Collectables

// Something with wings that the dog takes once; it pops when it is taken.
class PickUp : public Component {
 public:
  FIELDS()
  void OnTriggerEnter2D(engine::Collider2D& other) override;

 protected:
  virtual const char* Sound() const = 0;
  virtual void Use() = 0;

 private:
  bool wasTaken_ = false;
};

}  // namespace MiniGames::Runner
