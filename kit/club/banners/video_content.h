#pragma once
// VideoContent: a film that runs again and again in its place on a page. Its first round is heard while it can be seen and the player's
// Sounds switch is on, and the game's own sounds rest for as long. A tap switches its sound and shows a bar, which leads to the whole screen.

#include "engine/engine.h"
#include "engine/video/video_player.h"
#include "kit/club/ui/overlays/loading_indicator_controller.h"
#include "kit/club/ui/widgets/toggle_sprite.h"

namespace Quillon::Subscription::UI {

// What lies over a film and goes when nobody has touched it for a while.
class VideoControlsBar : public engine::Component {
 public:
  engine::Ref<engine::Group> canvasGroup;
  FIELDS(canvasGroup)
  bool Shown() const { return canvasGroup && canvasGroup->alpha > 0; }
  void Show(bool show);

 private:
  int showAnimationID = 0;
};

class VideoContent : public engine::Component {
 public:
  engine::Ref<engine::Rectangle> root;  // gets the film's height
  engine::Ref<engine::VideoPlayer> videoPlayer;
  engine::Ref<engine::RawImage> videoRawImage;
  engine::Ref<ToggleSprite> centerButtonToggleSprite;  // on: muted
  engine::Ref<VideoControlsBar> videoControlsBar;
  engine::Ref<LoadingIndicatorController> loadingIndicator;
  float hideVideoControlsBarAfter = 3;                         // seconds
  float defaultMobileHeight = 500, defaultTabletHeight = 500;  // before the film's size is known
  FIELDS(root, videoPlayer, videoRawImage, centerButtonToggleSprite, videoControlsBar, loadingIndicator, hideVideoControlsBarAfter,
         defaultMobileHeight, defaultTabletHeight)

  void Setup(const std::string& videoURL);  // a file; the one that is shown already goes on
  void Dispose();
  void OnClickableAreaClicked();
  void OpenFullscreen();

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnFrame() override;

 private:
  void MuteAfterFirstTime();
  void UpdateLoadingIndicator();
  void UpdateSound();
  void UpdateControls();
  void UpdateHeight();

  float videoControlsBarShowTimer = 0, playTime = 0;
  bool audioListenerPausedFromGame = false, mutedManually = false, isFirstTime = true;
  bool isFullscreen_ = false;  // the popup has the film, and its sound
};

}  // namespace Quillon::Subscription::UI
