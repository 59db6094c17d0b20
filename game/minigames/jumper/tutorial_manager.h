#pragma once
// TutorialManager: the first leap of all. The game waits until the first platform hangs over the pet; then it gets a little darker, the
// pet sparkles, and a hand shows what to do. The first tap ends the lesson.

#include "game/core/mono_singleton.h"

namespace Jumper {

class TutorialManager : public MonoSingleton<TutorialManager> {
 public:
  Ref<Object> hintHand, bunnyTransform;
  Ref<SpriteRenderer> fadeSr;  // darkens all but the pet and its platforms
  TemplateName hintParticlePrefab;
  float fadeAlpha = 0.5f;
  FIELDS(NEEDED(hintHand), bunnyTransform, NEEDED(fadeSr), NEEDED(hintParticlePrefab), fadeAlpha)

  void OnCreated() override;
  void PrepareForTutorialLevel();
  void EnableHints();
  void DisableHints();

 private:
  void HideHints();
  Ref<Object> spawnedParticles_;
};

}  // namespace Jumper
