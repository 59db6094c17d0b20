#pragma once
// FullscreenVideoPopup: a film as large as the screen, with a bar to stop it, to switch its sound and to see how long it lasts. It shows a
// film of its own, or goes on with one that runs on a page already. On an upright screen it lies on its side, so that it fills it.
//
//   FullscreenVideoPopup::Open(videoPlayer);

#include "kit/club/banners/video_content.h"
#include "kit/club/ui/subscription_popup.h"
#include "kit/club/ui/widgets/progress_bar_view.h"

namespace Quillon::Subscription::Popups {

class FullscreenVideoPopup : public SubscriptionPopup {
 public:
  engine::Ref<engine::VideoPlayer> videoPlayer;  // of its own
  engine::Ref<engine::RawImage> videoRawImage;
  engine::Ref<engine::Text> timeText;
  engine::Ref<UI::ToggleSprite> playButtonToggleSprite, soundButtonToggleSprite, fullscreenButtonToggleSprite, centerPlayButtonToggleSprite;
  engine::Ref<UI::ProgressBarView> progressBarView;
  engine::Ref<UI::VideoControlsBar> videoControlsBar;
  engine::Ref<UI::LoadingIndicatorController> loadingIndicatorController;
  float hideVideoControlsBarAfter = 3;  // seconds
  MORE_FIELDS(SubscriptionPopup, NEEDED(videoPlayer), NEEDED(videoRawImage), timeText, playButtonToggleSprite, soundButtonToggleSprite,
              fullscreenButtonToggleSprite, centerPlayButtonToggleSprite, progressBarView, videoControlsBar, loadingIndicatorController,
              hideVideoControlsBarAfter)

  static void Open(const std::string& videoURL);
  static FullscreenVideoPopup* Open(engine::VideoPlayer& existingPlayer);

  void PlayVideo();
  void PauseVideo();
  void TogglePlayVideo();
  void StopVideo();
  void ToggleMuteAudio();
  void ToggleFullscreen() { EndVideo(); }
  void OnClickableAreaClicked();

  void OnCreated() override;
  void OnDisabled() override;
  void OnFrame() override;
  void Close() override;

 private:
  void Setup(engine::VideoPlayer& player);
  void FadeIn();
  void EndVideo();
  void ShowControls();
  void RefreshButtons();
  void ShowTime();
  void FitPicture();
  static std::string TimeOf(float seconds);

  engine::Ref<engine::VideoPlayer> player_;
  double previousTime = -1;
  float videoControlsBarShowTimer = 0;
  bool audioListenerPausedFromGame = false;
};

}  // namespace Quillon::Subscription::Popups
