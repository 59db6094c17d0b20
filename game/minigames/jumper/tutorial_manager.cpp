/*
 * Holds input back from PrepareForTutorialLevel until the fade begun by EnableHints has ended,
 * then shows the hand; DisableHints clears it all away.
 */
#include "game/minigames/jumper/tutorial_manager.h"

#include "game/minigames/jumper/level_manager.h"

namespace Jumper {

REGISTER_COMPONENT(TutorialManager);

void TutorialManager::OnCreated() {
  if (Claim()) HideHints();
}

void TutorialManager::HideHints() {
  if (hintHand) hintHand->SetActive(false);
  if (fadeSr) fadeSr->object().SetActive(false);
}

void TutorialManager::PrepareForTutorialLevel() { LevelManager::instance->InputAllowed = false; }

void TutorialManager::EnableHints() {
  spawnedParticles_ = engine::Templates::Make(hintParticlePrefab, bunnyTransform.get());
  fadeSr->object().SetActive(true);
  // The fade starts from the current alpha, so it is set to 0 first.
  fadeSr->color.a = 0;
  Tweens::Alpha(fadeSr->object(), fadeAlpha, 0.15f).OnComplete([this] {
    // Input opens together with the hand, not before.
    LevelManager::instance->InputAllowed = true;
    hintHand->SetActive(true);
  });
}

void TutorialManager::DisableHints() {
  HideHints();
  if (spawnedParticles_) spawnedParticles_->Destroy();
}

}  // namespace Jumper
