/*
 * Takes a tapped bunny from its hiding place to its seat. Find, FlyToUi and Land follow one
 * another through tweens: the end of the first scaling starts the flight, and the flight calls
 * Land when it is nearly over. wasClicked_ is never cleared, so a bunny goes this way once. The
 * hint button is off from Find until Land, so a flight that didn't land would leave it off.
 */
#include "game/minigames/find_bunnies/bunny.h"

#include "game/core/sound/haptic_feedback_controller.h"
#include "game/core/sound/sounds_controller.h"
#include "game/minigames/find_bunnies/camera_movement_controller.h"
#include "game/minigames/find_bunnies/level_manager.h"
#include "game/minigames/find_bunnies/magician_bunny_controller.h"

namespace FindBunnies {

REGISTER_COMPONENT(Bunny);

namespace {
engine::AnimationState& Animations(const Component& bunny) { return bunny.Get<engine::WorldSkeleton>()->State(); }

// The bunnies of a level ring up a scale of five notes, 1 to 5, one after the other; then they begin below again.
int NoteOfLast(const Level& level) {
  const auto& all = level.hiddenBunnies;
  const auto found = std::count_if(all.begin(), all.end(), [](const Ref<Bunny>& one) { return one && one->WasClicked(); });
  // The bunny just tapped is in the count: one found gives 0 % 5 + 1 = 1, five give 5, six give 1
  // again.
  return static_cast<int>(found - 1) % 5 + 1;
}
}  // namespace

// They don't all breathe together.
void Bunny::OnFirstRun() { Get<engine::WorldSkeleton>()->Update(Random::Range(0.0f, 3.0f)); }

void Bunny::OnPointerClick(PointerEvent&) {
  const auto* camera = CameraMovementController::instance.get();
  const auto* manager = LevelManager::instance.get();
  // Find uses the manager unchecked, so a missing one must end here. With three or more fingers
  // down, a tap doesn't count.
  if (wasClicked_ || !manager || manager->IsGamePaused() || engine::Pointer::TouchCount() > 2) return;
  if (camera && camera->GetBlockInput()) return;
  Find();
}

void Bunny::Find() {
  LevelManager& manager = *LevelManager::instance;
  manager.DisableHintButton();
  manager.DisableAllHints();
  // Must come before the note is chosen: NoteOfLast would otherwise count one too few, and the
  // first bunny would get -1 % 5 + 1 = 0, which is no note of the scale.
  wasClicked_ = true;
  Get<Collider>()->SetEnabled(false);  // it flies past others, who can be tapped meanwhile
  HapticFeedbackController::Pulse(HapticDuration::Medium);
  auto* picture = Get<engine::WorldSkeleton>();
  picture->order = ABOVE_ALL;
  picture->mask = engine::MaskUse::None;
  Sounds::SoundsController::PlayShot("VQ-findBunnies-bunny-found-" + std::to_string(NoteOfLast(manager.GetCurrentLevel())));
  if (!manager.bunniesFlyParticles.empty()) {
    // Made as a child of the bunny, so the trail travels with it.
    trail_ = engine::Templates::Make(manager.bunniesFlyParticles, &object());
    if (auto* particles = trail_ ? trail_->Get<engine::Particles>() : nullptr) particles->source = picture;
  }
  Animations(*this).Set(0, "clap", false);
  manager.ResetHints();
  Tweens::Scale(object(), object().LocalScale() * 1.1f, 1).SetEase(Ease::OutElastic).OnComplete([this] { FlyToUi(); });
  Tweens::Call(*this, 0.2f, [] {
    if (MagicianBunnyController::instance) MagicianBunnyController::instance->PlayAnimation("Magic", false);
  });
}

// --- into the hat ---------------------------------------------------------------------------------

void Bunny::FlyToUi() {
  const Vec3 start = object().Position();
  const Ref<Object> hat = LevelManager::instance->bunnyTarget;
  // The arc is a third as high as the way is long: over 6 units, a curve value of 1 lifts the
  // bunny by 2.
  const float height = glm::distance(Vec2(start), Vec2(hat->Position())) / 3;
  Tweens::Call(*this, 0.1f, [] { Sounds::SoundsController::PlayShot("VQ-findBunnies-bunny-collect"); });
  Tweens::Call(*this, 0.5f, [this] {
    if (MagicianBunnyController::instance) MagicianBunnyController::instance->PerformHatAnimation(MagicianBunnyController::CATCH);
    const float side = object().LocalScale().x < 0 ? -SEATED_SCALE : SEATED_SCALE;  // it goes on looking the same way
    Tweens::Scale(object(), {side, SEATED_SCALE, SEATED_SCALE}, 1);
  });
  Tweens::RotateLocal(object(), Vec3(0), 0.5f);
  Tweens::Value(object(), 0.0f, 1.0f, 1.5f, [this, start, hat, height](float part) {
    // The hat's place is read afresh at each step, so the path still leads into it if the hat
    // moves meanwhile.
    const Vec2 at = Lerp(Vec2(start), Vec2(hat->Position()), part) + Vec2(0, LevelManager::instance->bunnyFlyCurve.At(part) * height);
    object().SetPosition({at, start.z});
    if (part >= 0.98f) Land();
  });
}

void Bunny::Land() {
  // The flight's own tween calls this from 0.98 on; without the cancel its remaining steps would
  // land the bunny again and pull it out of its seat.
  Tweens::Cancel(object());
  LevelManager& manager = *LevelManager::instance;
  if (auto* particles = trail_ ? trail_->Get<engine::Particles>() : nullptr) particles->ratePerUnit = 0;
  Animations(*this).Set(0, "found", true);
  if (auto* sounds = Sounds::SoundsController::instance.get()) sounds->PlayOneShot("VQ-findMissing-click-item-correct", 0.5f);
  if (auto* magician = MagicianBunnyController::instance.get()) {
    magician->PerformHatAnimation(MagicianBunnyController::LAND);
    magician->PlayAnimation("Happy1", false);
    if (Object* seat = magician->GetBunnyHatPosTransform()) {
      object().SetParent(seat, false);
      object().SetLocalPosition(Vec3(0));
      object().SetLocalEuler(Vec3(0));
      // Set outright, because the cancel may have caught the shrinking halfway. Only the sign is
      // kept, for mirrored bunnies.
      object().SetLocalScale({object().LocalScale().x < 0 ? -SEATED_SCALE : SEATED_SCALE, SEATED_SCALE, SEATED_SCALE});
    }
  }
  // Reached without a magician or a seat too, so the manager still hears of the bunny and the
  // button comes back.
  manager.RemoveBunny(*this);
  manager.EnableHintButton();
}

// --- where is it? ---------------------------------------------------------------------------------

void Bunny::EnableHint() {
  if (hintParticles) hintParticles->SetActive(true);
  Tweens::Call(*this, 1, [this] {
    // A bunny found within that second needs no ring any more.
    if (wasClicked_ || hintRingPrefab.empty()) return;
    if (Object* ring = engine::Templates::Make(hintRingPrefab))
      ring->SetPosition(hintParticles ? hintParticles->Position() : object().Position());
  });
}
void Bunny::DisableHint() {
  if (hintParticles) hintParticles->SetActive(false);
}
void Bunny::EnableTutorialHand() {
  if (tutorialHand) tutorialHand->SetActive(true);
}
void Bunny::DisableTutorialHand() {
  if (tutorialHand) tutorialHand->SetActive(false);
}

}  // namespace FindBunnies
