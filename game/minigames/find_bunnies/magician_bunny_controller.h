#pragma once
// MagicianBunnyController: the magician, who is the pet that came along, with its hat and the seats on its little stage. The stage keeps
// to the lower left corner of the view, whatever the camera does. Between its tricks the magician looks around by itself.

#include "game/core/mono_singleton.h"
#include "game/core/skeleton/animations_controller.h"
#include "game/sanctuary/companions/minigame_companion_controller.h"

namespace FindBunnies {

class MagicianBunnyController : public MonoSingleton<MagicianBunnyController> {
 public:
  static constexpr const char* ANIMATIONS_PREFIX = "adult00minigameFinder";
  enum HatAnimation { LAND = 0, CATCH = 2 };

  struct HatPosition {
    Ref<Object> transform;
    FIELDS(transform)
    bool taken = false;
  };
  float baseScale = 1;
  Ref<Camera> cam;
  Vec2 viewportPos{0, 0};
  Ref<AnimationsController> animationsController, stage;
  std::vector<HatPosition> hatPositions;
  FIELDS(baseScale, NEEDED(cam), viewportPos, NEEDED(animationsController), NEEDED(stage), hatPositions)

  void OnFirstRun() override;
  void OnLateFrame() override { Place(); }

  void PlayAnimation(const std::string& animName, bool loop);
  void PerformHatAnimation(int index);
  Object* GetBunnyHatPosTransform();  // the next free seat, which is then taken
  void SetCompanion(Companion::MinigameCompanionController& companion);

 private:
  void Place();
  void Idle();
  int previousIndex_ = 0;
  bool doNotIdle_ = false;
  Ref<AnimationsController> companion_;
};

}  // namespace FindBunnies
