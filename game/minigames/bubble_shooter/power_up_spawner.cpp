/*
 * Puts one power-up at a time into a place that a burst fruit has left. SetSpawnPositions notes
 * the places at the start, because a destroyed fruit could no longer tell its own. Spawn raises
 * both flags: powerUpActive_ falls when a ball takes the thing, and spawned_, which blocks a
 * second one, falls only through OnBallThrown.
 */
#include "game/minigames/bubble_shooter/power_up_spawner.h"

#include "game/core/save/saved_stats.h"
#include "game/core/sound/sounds_controller.h"
#include "game/core/stats.h"
#include "game/minigames/bubble_shooter/level_manager.h"
#include "game/minigames/bubble_shooter/targets.h"

namespace MiniGames::BubbleShooter {

REGISTER_COMPONENT(PowerUpSpawner).Priority(10);  // after the level manager, who hangs up the fruits

void PowerUpSpawner::OnFirstRun() { SetSpawnPositions(); }

void PowerUpSpawner::SetSpawnPositions() {
  targets_.clear();
  spawnParentsPositions_.clear();
  // Both lists grow together, so an index means the same fruit in each.
  for (Target* target : engine::Scenes::Active().GetAll<Target>()) {
    targets_.emplace_back(target);
    spawnParentsPositions_.push_back(target->object().LocalPosition());
    layout_ = target->object().Parent();
  }
}

// For developers.
void PowerUpSpawner::OnFrame() {
  if (!spawned_ && engine::Keys::WentDown(engine::Key::S) && SavedStats::GetStat(Stats::CHEATS_ENABLED) != 0) Spawn();
}

void PowerUpSpawner::SpawnBigBallPowerUp() {
  if (!spawned_ && LevelManager::instance->CanSpawnPowerUps()) Spawn();
}

void PowerUpSpawner::Spawn() {
  Object* made = engine::Templates::Make(bigBallPowerUp, layout_.get());
  auto* look = made ? made->Get<AnimationsController>() : nullptr;
  if (!look) return;
  made->SetLocalPosition(GetAvailablePosition());
  look->SetAnimation("appear", 0).SetOnComplete(*look, [look](auto&) { look->SetAnimation("idle", 0).SetLoop(); });
  if (auto* sounds = Sounds::SoundsController::instance.get()) sounds->PlayOneShot("VQ-findMissing-click-item-correct", 0.3f);
  spawned_ = powerUpActive_ = true;
  ballsToShootLeft_ = THROWS_TO_TAKE_IT;
}

Vec3 PowerUpSpawner::GetAvailablePosition() const {
  // With one fruit of twenty gone, one try in twenty succeeds, so a thousand all but never fail.
  // An empty list goes straight to the error and to the layout's origin.
  for (int tries = 0; tries < TRIES && !targets_.empty(); ++tries) {
    const auto index = static_cast<std::size_t>(Random::Range(0, static_cast<int>(targets_.size())));
    if (!targets_[index] || targets_[index]->GetHit()) return spawnParentsPositions_[index];
  }
  engine::Log::Error(Format("DID NOT MANAGE TO FIND AVAILABLE POSITION IN {0} tries!", TRIES), Name());
  return Vec3(0);
}

void PowerUpSpawner::OnBallThrown() {
  // Spawn sets 3, so the third throw brings 0, and only that one can lift the block. Later throws
  // count on below zero, and taking the power-up then brings no new one.
  if (--ballsToShootLeft_ == 0 && !powerUpActive_) spawned_ = false;
}

bool PowerUpSpawner::Take(Object& powerUp) {
  // The object stays for another 0.4 seconds, and a second ball that meets it meanwhile gets
  // false.
  if (!std::exchange(powerUpActive_, false)) return false;
  powerUp.Get<AnimationsController>()->SetAnimation("taken", 0);
  Tweens::Call(powerUp, 0.4f, [&powerUp] { powerUp.Destroy(); });
  return true;
}

}  // namespace MiniGames::BubbleShooter
