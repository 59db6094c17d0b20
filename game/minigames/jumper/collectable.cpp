/*
 * Pays for coins and runs the magnet's pull. A coin is taken when it touches the player, flies to
 * the counter and pays on arrival; the magnet only draws it to the pet, where the same touch
 * counts. Once taken, the magnet works out in each physics step which platforms to pull and moves
 * them, and OnFrame draws its lines from that same list. Its end has two stages, fading and then
 * release, guarded by flags because a timer and a fall can both ask for it.
 */
#include "game/minigames/jumper/collectable.h"

#include "game/core/log.h"
#include "game/core/sound/haptic_feedback_controller.h"
#include "game/core/sound/sounds_controller.h"
#include "game/minigames/jumper/bunny.h"
#include "game/minigames/jumper/level_generator.h"
#include "game/minigames/jumper/level_manager.h"
#include "game/minigames/jumper/platform_base.h"

namespace Jumper {

REGISTER_COMPONENT(Collectable);
REGISTER_COMPONENT(MagnetPowerup);

// --- coins ----------------------------------------------------------------------------------------

void Collectable::OnTriggerEnter2D(engine::Collider2D& other) {
  // The tag is tested first, so a touch by something else does not mark the coin; the exchange
  // lets only the player's first touch through.
  if (other.Tag() != PLAYER_TAG || std::exchange(collected_, true)) return;
  // The magnet's flight must end here, or two tweens would set the position at once.
  Tweens::Cancel(flight_);
  object().SetParent(nullptr);
  if (auto* sounds = Sounds::SoundsController::instance.get()) sounds->PlayOneShot("VQ-coins-click", 0.4f);
  HapticFeedbackController::Pulse(HapticDuration::Medium);
  animControl->SetAnimation("active", 0).SetLoop();
  FlyToMoneyPanel();
}

// It follows a target that moves on.
Tween Collectable::FlyTo(std::function<Vec3()> target) {
  const Vec3 from = object().Position();
  // The start is kept, but the target is asked again on each update: from 0, with a target that
  // has moved from 4 to 6 by the halfway point, the coin stands at 3.
  return Tweens::Value(*this, 0, 1, 1, [this, from, target](float part) { object().SetPosition(Lerp(from, target(), Clamp01(part))); });
}

void Collectable::FlyToMoneyPanel() {
  LevelManager::instance->CollectableStartFly(1);
  animControl->GetSkeletonAnimation()->SetSorting("Front", 5);
  FlyTo([] { return LevelManager::instance->GetCollectableFlyTarget(); }).SetEase(Ease::InOutQuad).OnComplete([this] {
    Pay();
    LevelManager::instance->CheerForCoin();
    object().Destroy();
  });
}

void Collectable::Pay() {
  // A call before the pick-up leaves the coin payable; after it the first call pays and later ones
  // do nothing, whoever makes them.
  if (collected_ && !std::exchange(isPaid_, true)) LevelManager::instance->AddMoney(rewardAmount);
}

void Collectable::CollectWithMagnet(Object& bunny) {
  // PullRow asks in every physics step, so magnetUsed_ lets just one flight start. collected_
  // stays false, as the coin still has to touch the pet.
  if (collected_ || std::exchange(magnetUsed_, true)) return;
  object().SetParent(nullptr);
  flight_ = FlyTo([pet = Ref<Object>(bunny)] { return pet->Position(); }).SetEase(Ease::InQuad).Id();
}

// --- what gives powers ----------------------------------------------------------------------------

void Powerup::OnTriggerEnter2D(engine::Collider2D& other) {
  if (other.Tag() != Collectable::PLAYER_TAG || collected_) return;
  bunny_ = other.object().GetInParents<Bunny>();
  // collected_ is set only once a Bunny is found, so a touch without one leaves the powerup to be
  // taken later.
  if (!bunny_) return;
  collected_ = true;
  Sounds::SoundsController::PlayShot(POWERUP_TAKE_SOUND);
  HapticFeedbackController::Pulse(HapticDuration::Heavy);
  PowerupTaken();
}

void MagnetPowerup::PowerupTaken() {
  Log::Message("Magnet taken!");
  object().SetParent(nullptr);  // the platform won't stay for long
  bunny_->EnableMagnetPowerup(*this);
  visualGO->SetAnimation("taken", 0).SetOnComplete(*this, [this](auto&) { visualGO->object().SetActive(false); });
  elapsed_ = 0;
  enableMagnet_ = true;
  Tweens::Call(*this, BASE_DURATION, [this] { PrepareForDisable(); });
}

void MagnetPowerup::PrepareForDisable() {
  // The pull goes on while the magnet fades, since enableMagnet_ stays true until the tween ends:
  // 4.5 seconds plus the fade's length in all.
  if (!enableMagnet_ || !bunny_ || std::exchange(isFading_, true)) return;
  Tweens::Call(*this, bunny_->SetMagnetFadingAnimation(), [this] { DisableMagnetEffect(); });
}

// A fall ends it early: then the pet still has to take the magnet off.
void MagnetPowerup::DisableMagnetEffect() {
  // A later call, such as the fade's tween after an early end, stops here.
  if (!std::exchange(enableMagnet_, false)) return;
  if (bunny_ && !std::exchange(isFading_, true)) bunny_->SetMagnetFadingAnimation();
  for (const PlatformRow& row : LevelGenerator::instance->GetPlatformRows())
    for (const auto& platform : row.platforms) {
      // Touched platforms and bases are left as they are; the others get their own movement back,
      // which PullRow had stopped.
      if (!platform || platform->WasTouched() || platform->IsBase()) continue;
      platform->SetMoveState(true);
      platform->SetSpeedMultiplier(1);
    }
  DisableLineRends();
}

// --- the pull -------------------------------------------------------------------------------------

void MagnetPowerup::OnPhysicsStep() {
  if (!enableMagnet_ || !bunny_) return;
  elapsed_ += Time::kPhysicsStep;
  // The list is made anew in each step, because the pet's row and the nearest platform change as
  // it climbs.
  ApplyMagnet();
  for (const Pull& one : pulls_) MovePlatformTowardsBunny(one, Time::kPhysicsStep);
}

// The pet's row and those above it.
void MagnetPowerup::ApplyMagnet() {
  pulls_.clear();
  const int rows = static_cast<int>(LevelGenerator::instance->GetPlatformRows().size()), from = LevelGenerator::instance->GetCurrentRow();
  // With the pet in row 5 this takes 5, 6 and 7; if there are only 7 rows it ends at 6.
  for (int row = from; row < std::min(from + 1 + ROWS_AFFECTED_COUNT, rows); ++row) PullRow(row, row - from);
}

// The nearest comes under the pet, the others line up beside it, each on the side it comes from.
void MagnetPowerup::PullRow(int row, int above) {
  const auto& platforms = LevelGenerator::instance->GetPlatformRows()[static_cast<std::size_t>(row)].platforms;
  if (!platforms.front() || platforms.front()->IsBase()) return;
  left_.clear();
  for (const auto& one : platforms)
    if (one) left_.push_back(one.get());
  const Vec3 pet = bunny_->object().Position();
  const auto far = [&](const PlatformBase* one) { return glm::distance(Vec2(one->object().Position()), Vec2(pet)); };
  int toLeft = 0, toRight = 0;
  for (bool isFirst = true; !left_.empty(); isFirst = false) {
    const auto nearest = std::min_element(left_.begin(), left_.end(), [&](auto* a, auto* b) { return far(a) < far(b); });
    PlatformBase& platform = **nearest;
    left_.erase(nearest);
    platform.SetMoveState(false);
    if (Collectable* coin = platform.GetCollectable(); coin && platform.IsVisible()) coin->CollectWithMagnet(bunny_->object());
    const bool isLeft = platform.object().Position().x < pet.x;
    // With the pet at 0 and platforms at 1, -2 and 3 on its height, the places are 0, -1 and 1; at
    // a width of 2 the offsets become 0, -2.45 and 2.45.
    const int place = isFirst ? 0 : isLeft ? -++toLeft : ++toRight;
    pulls_.push_back({platform, static_cast<float>(place) * (platform.GetWidth() + DISTANCE_BETWEEN_PLATFORMS), above});
  }
}

void MagnetPowerup::MovePlatformTowardsBunny(const Pull& pull, float seconds) {
  PlatformBase& platform = *pull.platform;
  if (!platform.object().IsActive() || !platform.IsVisible()) return;
  const Vec3 at = platform.object().Position();
  const float to = bunny_->object().Position().x + pull.offset, distance = std::abs(at.x - to);
  if (distance <= 0.001f && !platform.WasTouched()) platform.StartShake();
  // The pet's row and the next are pulled in full, the one after at 0.8. At a distance of 2 that
  // is 3.35 units a second, or 2.68 in the weaker row.
  const float strength = pull.row < 2 ? 1 : Clamp01(1 - 0.1f * static_cast<float>(pull.row));
  platform.rb->MoveTo({engine::MoveTowards(at.x, to, (STRENGTH + DISTANCE_BETWEEN_PLATFORMS * distance) * strength * seconds), at.y});
}

// --- the lines one sees ---------------------------------------------------------------------------

void MagnetPowerup::OnFrame() {
  if (!enableMagnet_ || !bunny_) return;
  // All lines are hidden first and only those still needed come back, so a platform that has
  // dropped out loses its line.
  DisableLineRends();
  std::size_t count = 0;
  for (const Pull& one : pulls_)
    if (one.platform && one.platform->object().IsActive() && one.platform->IsVisible())
      DrawMagnetLine(count++, one.platform->object().Position());
}

void MagnetPowerup::DrawMagnetLine(std::size_t index, Vec3 to) {
  if (index == lineRendPool_.size()) {
    const bool isUnderWater = bunny_->GetEnvironment() == Environment::Sand;
    Object* made = engine::Templates::Make(isUnderWater ? lineRendWaterPrefab : lineRendPrefab);
    if (!made) return;
    lineRendPool_.emplace_back(made->Get<engine::LineRenderer>());
  }
  engine::LineRenderer& line = *lineRendPool_[index];
  line.object().SetActive(true);
  line.points.assign({Vec3(Vec2(bunny_->object().Position()), 0), Vec3(Vec2(to), lineRendZValue)});
  // The far end stays solid for the first 4.5 seconds, then pales over 4: at 6.5 seconds its alpha
  // is 0.63.
  const float faded = Clamp01((elapsed_ - BASE_DURATION) / 4);
  line.endColor.a = Lerp(1.0f, 0.26f, faded);
}

void MagnetPowerup::DisableLineRends() {
  for (const auto& line : lineRendPool_)
    if (line) line->object().SetActive(false);
}

}  // namespace Jumper
