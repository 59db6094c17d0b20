#pragma once
// CheatsController: what developers have over a scene: shortcuts into any state of the game, a clean picture for films, and views of what
// goes on inside. Each has a switch on the console's page "Settings", which it remembers. Nothing of it is made before the console was
// opened or a switch is on; a game without a console, as players have it, has no controller either.

#include "game/core/mono_singleton.h"
#include "game/core/stats.h"

// The way to a picture without buttons.
class UiHider : public Component {
 public:
  Ref<engine::Button> hideButton;
  FIELDS(NEEDED(hideButton))
};

class CheatsController : public MonoSingleton<CheatsController> {
 public:
  static constexpr const char* SKELETON_ANIMS_VIEW_ENABLED = "skeleton_anims_view_enabled";  // a stat like the others

  engine::TemplateName testCanvasPrefab, marketingCanvasPrefab;
  std::vector<Ref<Object>> elementsToHide;  // the game's own buttons and signs
  FIELDS(testCanvasPrefab, marketingCanvasPrefab, elementsToHide)

  void OnCreated() override;
  void OnFrame() override;

  void EnableCheats() { Set(cheats_, true); }
  void DisableCheats() { Set(cheats_, false); }
  void EnableMarketing() { Set(marketing_, true); }
  void DisableMarketing() { Set(marketing_, false); }
  void EnableFpsTracking() { Set(fpsTracking_, true); }
  void DisableFpsTracking() { Set(fpsTracking_, false); }
  void EnableAgeChanger() { Set(ageChanger_, true); }
  void DisableAgeChanger() { Set(ageChanger_, false); }
  void ToggleAgeChanger() { Set(ageChanger_, !ageChanger_.enabled); }
  void EnableSkeletonAnimsView() { Set(skeletonAnimsView_, true); }
  void DisableSkeletonAnimsView() { Set(skeletonAnimsView_, false); }
  void EnableCameraControlView() { Set(cameraControlView_, true); }
  void DisableCameraControlView() { Set(cameraControlView_, false); }

  bool CheatsInstantiated() const { return cheatsInstantiated_; }
  bool CheatsEnabled() const { return cheats_.enabled; }
  void ToggleHideUi();  // hides the game's interface, then shows it again

 private:
  struct Switch {
    const char* stat;
    bool enabled = false;
    Ref<Object> canvas;
  };
  static void Set(Switch& one, bool enabled);
  static void Make(Switch& one, const std::string& canvasTemplate);
  void PrepareCheats();

  Switch cheats_{Stats::CHEATS_ENABLED}, marketing_{Stats::MARKETING_ENABLED}, fpsTracking_{Stats::FPS_TRACKING_ENABLED},
      ageChanger_{Stats::AGE_CHANGER_ENABLED}, skeletonAnimsView_{SKELETON_ANIMS_VIEW_ENABLED},
      cameraControlView_{Stats::CAMERA_CONTROL_VIEW_ENABLED};
  bool cheatsInstantiated_ = false, currentUiState_ = false;
};
