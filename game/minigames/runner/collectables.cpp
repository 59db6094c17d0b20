/*
 * Rewards the dog for what it touches on the road and decides which power-up a spawner puts there.
 * Bones pay money, sound a note and vanish at once. Power-ups share the touch handler of PickUp,
 * which filters the touch and then calls the derived class's Sound and Use. The effects go through
 * the MovementController and PlayerStatsController instances, so both must exist before the dog
 * reaches anything here.
 */
#include "game/minigames/runner/collectables.h"

#include "game/core/sound/haptic_feedback_controller.h"
#include "game/minigames/runner/collisions.h"
#include "game/minigames/runner/movement_controller.h"
#include "game/minigames/runner/player_stats_controller.h"

namespace MiniGames::Runner {

REGISTER_COMPONENT(PowerUpSpawner);

bool PowerUp::CanSpawn() const { return Random::Value() < chance && MovementController::instance->distanceTravelled > minDistance; }

void PowerUpSpawner::SpawnPowerUp() {
  if (!MovementController::instance || !MovementController::instance->CanSpawnPowerUp()) return;
  const PowerUp* chosen = nullptr;
  // CanSpawn draws a new random number for each entry. If entries with chances 0.2 and 0.5 both
  // pass, the 0.5 one is kept; on a tie the earlier entry stays.
  for (const PowerUp& one : powerUps)
    if (one.CanSpawn() && one.chance > (chosen ? chosen->chance : 0)) chosen = &one;
  if (!chosen) return;
  // Reported before the template is made, so it counts even when Make gives nothing.
  MovementController::instance->SetPowerUpSpawned();
  if (Object* made = engine::Templates::Make(chosen->powerUpPrefab, &object(), &chosen->spawnPos))
    made->SetLocalScale(Vec3(chosen->spawnScale));
}

// --- bones ----------------------------------------------------------------------------------------

namespace {

// Bones hang up and down again like the jump that takes them, and so they sing: notes 1 to 5 and back. After a pause they begin below.
int NextNote() {
  static double last = 0;
  static int inARow = 0;
  const double pause = Time::Now() - std::exchange(last, Time::Now());
  inARow = pause >= 0 && pause < 1 ? inARow + 1 : 0;  // below 0: another run of the program's clock
  // Counts 0 to 8 give 1, 2, 3, 4, 5, 4, 3, 2, 1, so the turn at either end is not sounded twice.
  return 5 - std::abs(4 - inARow % 8);
}

}  // namespace

namespace Collectables {

REGISTER_COMPONENT(CoinsCollectable);
REGISTER_COMPONENT(CoinRotation);

void CoinsCollectable::OnFirstRun() { Get<SpriteRenderer>()->sprite = isExtra ? extraBone : normalBone; }

// The dog has several colliders, but one mouth.
void CoinsCollectable::OnTriggerEnter2D(engine::Collider2D& other) {
  // Several colliders may arrive for one bone; the IsAlive test keeps a later one from being paid
  // again after Destroy below.
  if (!IsDog(other) || !object().IsAlive()) return;
  PlayerStatsController::instance->AddMoney(GetAmount());
  const std::string note = std::to_string(NextNote());  // a golden one takes its turn, too
  MovementController::instance->PlayEffect(isExtra ? "VQ-collect-extra-bone" : "VQ-collect-bone-" + note, isExtra ? 0.5f : 0.3f);
  if (isExtra) HapticFeedbackController::Pulse(HapticDuration::Light);
  // Made without a parent, so the burst does not go down with the bone.
  if (!takenParticles.empty())
    if (Object* burst = engine::Templates::Make(takenParticles)) burst->SetPosition(object().Position());
  object().Destroy();
}

void CoinRotation::OnFrame() {
  timeSinceSpriteChange_ += Time::Delta();
  if (timeSinceSpriteChange_ >= spriteChangeFrequency) ShowNext();
}
void CoinRotation::ShowNext() {
  // Also keeps the modulo below from dividing by zero.
  if (coins.empty()) return;
  timeSinceSpriteChange_ = 0;
  currentIndex_ = (currentIndex_ + 1) % coins.size();
  Get<SpriteRenderer>()->sprite = coins[currentIndex_];
}

// --- power-ups ------------------------------------------------------------------------------------

class LifeCollectable : public PickUp {
  const char* Sound() const override { return "VQ-powerup-life"; }
  void Use() override { PlayerStatsController::instance->AddLife(); }
};
REGISTER_COMPONENT(LifeCollectable);

}  // namespace Collectables

class BoostCollectable : public PickUp {
  const char* Sound() const override { return "VQ-powerup-speed-pickup"; }
  void Use() override { MovementController::instance->SetBoost(); }
};
REGISTER_COMPONENT(BoostCollectable);

class ShieldBoost : public PickUp {
  const char* Sound() const override { return "VQ-powerup-shield"; }
  void Use() override { MovementController::instance->SetShield(); }
};
REGISTER_COMPONENT(ShieldBoost);

void PickUp::OnTriggerEnter2D(engine::Collider2D& other) {
  // The exchange stands last, so a stranger's touch or one after the game is over does not use the
  // pick-up up. The flag is needed because the object lives on while its "take" motion plays.
  if (!IsDog(other) || MovementController::instance->GetGameOver() || std::exchange(wasTaken_, true)) return;
  MovementController::instance->PlayEffect(Sound());
  Use();
  auto* skeleton = object().GetInChildren<engine::WorldSkeleton>();
  if (!skeleton) return object().Destroy();
  skeleton->State().Set(0, "take", false)->onComplete.Add(*this, [this](auto&&...) { object().Destroy(); });
}

}  // namespace MiniGames::Runner
