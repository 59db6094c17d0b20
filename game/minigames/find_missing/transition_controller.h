#pragma once
// TransitionController: the camera's way into the bread box and back, and the juice at the end.

#include "game/core/mono_singleton.h"
#include "game/core/skeleton/animations_controller.h"

namespace FindMissingObjects {

class TransitionController : public MonoSingleton<TransitionController> {
 public:
  static constexpr float MAX_INITIAL_CAM_SIZE = 7.66f, MAX_INSIDE_BOX_CAM_SIZE = 6.6f;  // in the narrowest windows

  Ref<Object> cameraHolder;
  Ref<Camera> cam;
  float camMoveDuration = 0.45f;
  Vec2 enterBoxCamPos{0, 0}, insideBoxCamPos{0, 0};  // at the box, and in it: that is a place of its own, far away
  float initialCamSize = 5.4f, enterBoxCamSize = 1, insideBoxCamSize = 5.4f, exitBoxCamSize = 4.6f;
  Ref<Object> insideBox;
  Ref<Group> canvasGroup;  // covers everything while the camera jumps
  TemplateName dustParticles;  // it is a dusty place
  float fadeOutDuration = 0.25f, fadeInDuration = 0.25f, delayBeforeExitingBox = 0.55f, breadBoxOpenSpeed = 0.4f;
  Ref<AnimationsController> juicerAnimControl;
  Ref<Object> glass, glassFill, glassTreat;  // what the juice goes into; its juice; straw and slice
  Vec2 glassFillTarget{0, 0};                // under the trunk
  float glassMoveDuration = 0.4f, juicerSpeed = 2;  // times as fast as it is drawn
  FIELDS(NEEDED(cameraHolder), NEEDED(cam), camMoveDuration, enterBoxCamPos, insideBoxCamPos, initialCamSize, enterBoxCamSize,
         insideBoxCamSize, exitBoxCamSize, insideBox, canvasGroup, dustParticles, fadeOutDuration, fadeInDuration, delayBeforeExitingBox,
         breadBoxOpenSpeed, NEEDED(juicerAnimControl), NEEDED(glass), glassFill, glassTreat, glassFillTarget, glassMoveDuration,
         juicerSpeed)

  void OnFirstRun() override;
  void SetupCamSize(float aspect);
  void SetJuiceColor(Color color) { juiceColor_ = color; }
  Routine TransitionToBox();
  Routine TransitionOutOfBox();
  Routine JuicerSequence();
  bool IsInsideBox() const { return isInsideBox_; }

 private:
  float PlayJuicer(const char* animation, bool dontBlend = false);  // how long it takes
  void MoveCamera(Vec2 to, float size, float seconds);
  void JumpTo(Vec2 to, float size);
  void Fade(float from, float to, float seconds);
  Vec2 rest_{0, 0};  // over the kitchen
  float kitchenSize_ = 5.4f, boxSize_ = 5.4f;
  bool isInsideBox_ = false;
  Color juiceColor_;
};

}  // namespace FindMissingObjects
