/*
 * Plays a film inside a page, with a bar that fades away while it runs. OnEnabled starts the
 * player and resets the state; from then on OnFrame reads the player and derives indicator, sound,
 * bar, height and picture from it. The tap, the end of the first round and the return from
 * fullscreen all act on the sound through mutedManually. While isFullscreen_ is set, OnFrame does
 * nothing, because FullscreenVideoPopup drives the same player.
 */
#include "kit/club/banners/video_content.h"

#include "engine/sound/all_sounds.h"
#include "kit/club/banners/fullscreen_video_popup.h"
#include "kit/club/subscription_root.h"
#include "kit/club/ui/layout/sizes.h"
#include "kit/club/ui/renderer_extensions.h"
#include "kit/core/indicators.h"

namespace Quillon::Subscription::UI {

REGISTER_COMPONENT(VideoControlsBar);
REGISTER_COMPONENT(VideoContent)
    .Operation("OnClickableAreaClicked", &VideoContent::OnClickableAreaClicked)
    .Operation("OpenFullscreen", &VideoContent::OpenFullscreen);

void VideoControlsBar::Show(bool show) {
  constexpr float kSeconds = 0.35f;
  if (!canvasGroup) return;
  // Two tweens at once would pull the same alpha in different directions.
  engine::Tweens::Cancel(showAnimationID);
  showAnimationID = engine::Tweens::GroupAlpha(canvasGroup->object(), show ? 1 : 0, kSeconds).SetEase(engine::Ease::InOutSine).Id();
  // Taps are caught or let through at once, without waiting for the fade.
  canvasGroup->interactable = canvasGroup->catchesHits = show;
}

// --- what is shown ------------------------------------------------------------------------------

void VideoContent::OnCreated() {
  if (!videoPlayer) return;
  videoPlayer->loop = true;
  videoPlayer->onError.Add(*this, [](const std::string& problem) { engine::Log::Warning("Video player received error: " + problem); });
}

void VideoContent::Setup(const std::string& videoURL) {
  // The same address leaves a running film alone. If the component is not running, OnEnabled plays
  // it later.
  if (!videoPlayer || videoPlayer->URL() == videoURL) return;
  videoPlayer->SetURL(videoURL);
  if (!IsRunning()) return;
  videoPlayer->Play();
  OnFrame();
}

void VideoContent::Dispose() {
  if (videoRawImage) videoRawImage->texture = nullptr;
  if (videoPlayer) videoPlayer->SetURL("");
}

void VideoContent::OnEnabled() {
  // Taken before OnFrame below touches the sounds, for OnDisabled to restore.
  audioListenerPausedFromGame = engine::AllSounds::ArePaused();
  mutedManually = !Indicators::IndicatorManager::GetController(Indicators::IndicatorType::Sounds).Value();
  isFirstTime = true, isFullscreen_ = false;
  playTime = 0;
  videoControlsBarShowTimer = hideVideoControlsBarAfter;
  if (videoPlayer) videoPlayer->Play();
  OnFrame();
}

void VideoContent::OnDisabled() {
  if (videoPlayer) videoPlayer->Stop();
  if (videoRawImage) videoRawImage->texture = nullptr;
  engine::AllSounds::SetPaused(audioListenerPausedFromGame);
}

void VideoContent::OnClickableAreaClicked() {
  if (videoControlsBar) videoControlsBar->Show(true);
  videoControlsBarShowTimer = hideVideoControlsBarAfter;
  mutedManually = !mutedManually;
}

// It comes back from there stopped, and plays on.
void VideoContent::OpenFullscreen() {
  auto* popup = videoPlayer ? Popups::FullscreenVideoPopup::Open(*videoPlayer) : nullptr;
  if (!popup) return;
  isFullscreen_ = true;
  popup->OnClosed.Add(*this, [this] {
    isFullscreen_ = false;
    mutedManually = true;
    // If the page was disabled meanwhile, the film stays stopped until OnEnabled.
    if (IsRunning()) videoPlayer->Play();
  });
}

// --- every frame --------------------------------------------------------------------------------

void VideoContent::OnFrame() {
  if (!videoPlayer || !videoRawImage || isFullscreen_) return;
  UpdateLoadingIndicator();
  // Before UpdateSound, so that the second round is silent from its first frame.
  MuteAfterFirstTime();
  UpdateSound();
  UpdateControls();
  UpdateHeight();
  videoRawImage->texture = videoPlayer->Picture();
  videoRawImage->SetEnabled(videoPlayer->IsPlaying());
}

void VideoContent::UpdateLoadingIndicator() {
  if (!loadingIndicator) return;
  const bool isShown = loadingIndicator->object().IsActive();
  if (!videoPlayer->IsPlaying() && !isShown) loadingIndicator->Enable();
  else if (videoPlayer->IsPlaying() && isShown && !loadingIndicator->IsDisabling()) loadingIndicator->InstantDisable();
}

// Nobody wants the same few notes again and again while reading the page.
void VideoContent::MuteAfterFirstTime() {
  const float before = std::exchange(playTime, videoPlayer->PlayTime());
  // Time that runs backwards means the loop began again: 0.1 after 9.8. isFirstTime falls just
  // once, so somebody who taps the sound back on keeps it in later rounds.
  if (playTime < before && std::exchange(isFirstTime, false)) mutedManually = true;
}

void VideoContent::UpdateSound() {
  // Out of sight it is silent, but mutedManually stays as it was, so the sound comes back on
  // scrolling back.
  videoPlayer->mute = mutedManually || !RendererExtensions::IsPartiallyVisible(*videoRawImage->object().Rectangle());
  engine::AllSounds::SetPaused(videoPlayer->IsPlaying() && !videoPlayer->mute);
}

void VideoContent::UpdateControls() {
  const bool isPlaying = videoPlayer->IsPlaying();
  if (centerButtonToggleSprite) {
    centerButtonToggleSprite->object().SetActive(isPlaying);
    if (isPlaying) centerButtonToggleSprite->SetState(mutedManually);
  }
  if (!videoControlsBar) return;
  if (!isPlaying && !videoControlsBar->Shown()) {
    videoControlsBar->Show(true);
    videoControlsBarShowTimer = hideVideoControlsBarAfter;
  } else if (isPlaying && videoControlsBar->Shown() && (videoControlsBarShowTimer -= engine::Time::Delta()) <= 0) {
    videoControlsBar->Show(false);
    // Keeps Show(false) from being repeated if Shown() still says yes in the next frames. Whoever
    // shows the bar sets the timer anew.
    videoControlsBarShowTimer = std::numeric_limits<float>::max();
  }
}

void VideoContent::UpdateHeight() {
  if (!root) return;
  const float width = static_cast<float>(videoPlayer->Width()), height = static_cast<float>(videoPlayer->Height());
  // A 1280x720 film in a root 640 wide gets 360. Until the width is known, a default height holds
  // the place.
  SetHeight(root->object(), width > 0                      ? SizeOf(root->object()).x * height / width
                            : SubscriptionRoot::TabletMode ? defaultTabletHeight
                                                           : defaultMobileHeight);
}

}  // namespace Quillon::Subscription::UI
