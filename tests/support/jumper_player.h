#pragma once
// Somebody who plays the Jumper: looks where the next platform will be and leaps when it comes by. Or leaps at any time.

#include "engine/play/driver.h"
#include "game/minigames/jumper/bunny.h"
#include "game/minigames/jumper/level_generator.h"
#include "game/minigames/jumper/level_manager.h"
#include "game/minigames/jumper/platform_base.h"

class JumperPlayer {
 public:
  static Jumper::LevelManager& Game() { return *Jumper::LevelManager::instance; }
  static Jumper::Bunny& Pet() { return *Game().bunny; }

  // Called every frame. With `reach` a leap counts on a platform that passes so near.
  bool WantsToLeap(float reach = 0.5f) {
    const auto& rows = Jumper::LevelGenerator::instance->GetPlatformRows();
    if (!Pet().IsTouchingGround() || !Game().InputAllowed || !Pet().LandedPlatform()) return false;
    const float pet = Pet().object().Position().x, height = Pet().LandedPlatform()->object().Position().y;
    bool leaps = false;
    for (const auto& row : rows)
      for (const auto& one : row.platforms)
        if (one && one->object().IsActive() && std::abs(one->object().Position().y - height - 3) < 0.1f)
          leaps |= WillPass(*one, pet, reach);
    return leaps;
  }

 private:
  // The feet pass the next row 0.27 seconds after they left the ground, and again at 0.75.
  bool WillPass(const Jumper::PlatformBase& platform, float pet, float reach) {
    Seen& seen = seen_[&platform];
    const float x = platform.object().Position().x, now = static_cast<float>(engine::Time::Now());
    const float speed = now > seen.at ? (x - seen.x) / (now - seen.at) : 0;
    const bool isSteady = std::abs(speed - seen.speed) < 0.2f || !platform.IsMoving();
    seen = {x, speed, now};
    return isSteady && std::abs(x + speed * 0.29f - pet) < reach;
  }
  struct Seen {
    float x = 0, speed = 99, at = 0;
  };
  std::map<const Jumper::PlatformBase*, Seen> seen_;
};
