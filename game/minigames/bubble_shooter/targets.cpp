/*
 * Answers what touches the things on the wall. A fruit takes its looks and kind from its goal; the
 * first ball sets hit_, starts the burst, sets the times for the fruit's removal and then tells
 * the level manager. Whatever must outlast the fruit goes under the fruit's parent. The other two
 * components remember no hits and answer each contact that they accept with movement, sound and a
 * pulse.
 */
#include "game/minigames/bubble_shooter/targets.h"

#include "game/core/sound/haptic_feedback_controller.h"
#include "game/core/sound/sounds_controller.h"
#include "game/minigames/bubble_shooter/ball.h"
#include "game/minigames/bubble_shooter/basket.h"
#include "game/minigames/bubble_shooter/level_manager.h"

namespace MiniGames::BubbleShooter {

REGISTER_COMPONENT(Target);
REGISTER_COMPONENT(IndestructibleTarget);
REGISTER_COMPONENT(AnimateOnCollision);

namespace {

void PlayVariant(const std::string& name, float volume) {
  if (auto* sounds = Sounds::SoundsController::instance.get()) sounds->PlayRandom(name, volume);
}
Ball* BallOf(const engine::Contact2D& contact) { return contact.other ? contact.other->object().GetInParents<Ball>() : nullptr; }

}  // namespace

// --- fruits ---------------------------------------------------------------------------------------

void Target::OnFirstRun() {
  goal_ = LevelManager::instance->GetGoalInfo(goalIndex).goal;
  if (!goal_) return;
  SetType(goal_->targetType);
  sprite->sprite = goal_->thumbnail;
  if (!shadowSprite) return;
  shadowSprite->sprite = goal_->shadow;
  shadowSprite->object().SetLocalPosition({goal_->shadowPos, 0});
  shadowSprite->object().SetLocalScale(Vec3(goal_->shadowScale));
}

void Target::OnContactBegin2D(const engine::Contact2D& contact) {
  Ball* ball = BallOf(contact);
  // The order matters: without a ball the exchange isn't reached, so another contact doesn't use
  // up the fruit's only hit. A second ball finds hit_ true and is ignored, though the collider
  // stays for 0.2 seconds.
  if (!ball || std::exchange(hit_, true)) return;
  ball->IncreaseCombo();
  ball->PlayPop();
  Burst();
  Tweens::Call(*this, COLLIDER_STAYS, [this] { col->SetEnabled(false); });
  Tweens::Call(*this, STAYS, [this] { object().Destroy(); });
  LevelManager::instance->UpdateGoals(*this);
}

// Something that stays on the wall, or leaves on its own.
Object* Target::Leave(const std::string& name) {
  // An empty name means that nothing is to be left, so callers must expect null.
  Object* made = name.empty() ? nullptr : engine::Templates::Make(name, object().Parent());
  if (made) made->SetPosition(object().Position());
  return made;
}

void Target::Burst() {
  if (tweenAnimator) tweenAnimator->PerformTween(0);
  if (shadowSprite) shadowSprite->object().SetActive(false);
  // The fruit is destroyed half a second after the hit, and a twig still hanging on it would go
  // too.
  if (twig) twig->SetParent(object().Parent());
  Leave(leaves);
  if (Object* splash = Leave(juice)) {
    splash->Get<SpriteRenderer>()->sprite = goal_->splash;
    splash->SetLocalScale(Vec3(0.3f));
    Tweens::Scale(*splash, Vec3(1), 0.16f).SetEase(Ease::OutBack);
    // The splash fades from 0.35 to 0.85 seconds, so it outlives the fruit, which goes at 0.5.
    Tweens::Alpha(*splash, 0, 0.5f).SetDelay(0.35f).OnComplete([splash] { splash->Destroy(); });
  }
  if (Object* fruit = Leave(flyingFruit)) {
    fruit->Get<SpriteRenderer>()->sprite = goal_->hit;
    Basket::CatchInNearest(*fruit);
  }
}

// --- what stays -----------------------------------------------------------------------------------

void IndestructibleTarget::OnContactBegin2D(const engine::Contact2D&) {
  PlayVariant("VQ-match2-ice-break", 0.3f);
  HapticFeedbackController::Pulse(HapticDuration::Medium);
  if (tweenAnimator) tweenAnimator->PerformTween(0);
}

void AnimateOnCollision::OnContactBegin2D(const engine::Contact2D& contact) {
  if (!contact.other || contact.other->Tag() != "Ball") return;
  if (tweenAnimator) tweenAnimator->PerformTween(0);
  if (animations) {
    animations->StopAnimationOnTrack(0);
    // The upper bound is left out: Range(1, 3) gives 1 or 2.
    animations->SetAnimation(Format("hit{0}", Random::Range(1, HIT_ANIMATIONS + 1)), 0).SetOnComplete(*this, [this](auto&) {
      animations->SetAnimation("idle", 0).SetLoop();
    });
  }
  PlayVariant(soundName, 0.5f);
  HapticFeedbackController::Pulse(HapticDuration::Medium);
}

}  // namespace MiniGames::BubbleShooter
