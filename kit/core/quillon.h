#pragma once
// Quillon: the kit's central component. It sits in the intro scene, keeps its first instance for the whole run, starts the
// kit's services in a fixed order and advances them each frame. Services of higher floors join with AddService.

#include <functional>

#include "engine/scene/component.h"

namespace Quillon {

// Started, advanced and told of pause and quit after the kit's own services, lower `order` first.
struct KitService {
  int order = 0;
  std::function<void()> Init, Update;
  std::function<void(bool paused)> OnPause;
  std::function<void()> OnQuit;
};

class Quillon : public engine::Component {
 public:
  static constexpr const char* AD_OVERLAY_NAME = "AdOverlay";

  static inline engine::Ref<Quillon> instance;
  static bool AddService(KitService service);          // while the program is loaded
  static inline engine::Question<bool()> isShowingAd;  // the overlay is shown exactly while this says so

  static void SetOverlay(bool active);

  void OnCreated() override;
  void OnFrame() override;
  void OnAppPaused(bool paused) override;
  void OnAppQuit() override;

 private:
  static void Init();
  bool isPaused_ = false;
  static inline engine::Ref<engine::Object> adOverlay;
};

// Puts the club's entry panel into a start scene, as long as there is a club.
// Where there is a HUD, that places the club's button.
class StartSceneController : public engine::Component {
 public:
  bool disable_default_subscription_panel = false;  // leave the panel's button as the template has it
  FIELDS(disable_default_subscription_panel)
  void OnFirstRun() override;
};

}  // namespace Quillon
