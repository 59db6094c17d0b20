#pragma once
// What balls hit: fruits that the level asks for, blocks that stand firm, bumpers that throw them back.

#include "game/core/life/tween_animator.h"
#include "game/core/skeleton/animations_controller.h"
#include "game/core/sound/sound_name.h"
#include "game/minigames/bubble_shooter/level.h"

namespace MiniGames::BubbleShooter {

// A fruit. It takes its kind from the goal that it serves. Hit once, it bursts, and what is left of it flies into a basket.
class Target : public Component {
 public:
  static constexpr float COLLIDER_STAYS = 0.2f, STAYS = 0.5f;  // seconds after the hit

  int goalIndex = 0;
  Ref<SpriteRenderer> sprite, shadowSprite;
  Ref<TweenAnimator> tweenAnimator;
  Ref<engine::Collider2D> col;
  Ref<Object> twig;  // stays where the fruit has been
  TemplateName juice, leaves, flyingFruit;
  FIELDS(goalIndex, NEEDED(sprite), shadowSprite, tweenAnimator, NEEDED(col), twig, juice, leaves, flyingFruit)

  void OnFirstRun() override;
  void OnContactBegin2D(const engine::Contact2D& contact) override;
  TargetType GetTargetType() const { return targetType_; }
  void SetType(TargetType type) { targetType_ = type; }
  bool GetHit() const { return hit_; }

 private:
  void Burst();
  Object* Leave(const std::string& name);
  TargetType targetType_ = TargetType::Watermelon;
  Table<Goal> goal_;
  bool hit_ = false;
};

class IndestructibleTarget : public Component {
 public:
  Ref<TweenAnimator> tweenAnimator;
  FIELDS(tweenAnimator)
  void OnContactBegin2D(const engine::Contact2D& contact) override;
};

// A mushroom of felt, and whatever else only answers a ball.
class AnimateOnCollision : public Component {
 public:
  static constexpr int HIT_ANIMATIONS = 2;  // "hit1", "hit2"
  Sounds::SoundName soundName;              // with variants
  Ref<TweenAnimator> tweenAnimator;
  Ref<AnimationsController> animations;
  FIELDS(soundName, tweenAnimator, animations)
  void OnContactBegin2D(const engine::Contact2D& contact) override;
};

}  // namespace MiniGames::BubbleShooter
