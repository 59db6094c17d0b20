/*
 * Plays a film over everything else with a player that is either its own or borrowed from a page.
 * Both Open methods end in Setup, which keeps the player in player_ and starts it; after that
 * OnFrame reads the player's state and brings picture, sounds, buttons, time and bar into line
 * with it. The button methods therefore need to change little more than the player. Closing stops
 * the film, and OnDisabled puts the sounds back as they were.
 */
#include "kit/club/banners/fullscreen_video_popup.h"

#include "engine/sound/all_sounds.h"
#include "kit/club/ui/layout/sizes.h"
#include "kit/club/ui/time_formatter.h"

namespace Quillon::Subscription::Popups {

REGISTER_COMPONENT(FullscreenVideoPopup)
    .Operation("TogglePlayVideo", &FullscreenVideoPopup::TogglePlayVideo)
    .Operation("PlayVideo", &FullscreenVideoPopup::PlayVideo)
    .Operation("PauseVideo", &FullscreenVideoPopup::PauseVideo)
    .Operation("StopVideo", &FullscreenVideoPopup::StopVideo)
    .Operation("ToggleMuteAudio", &FullscreenVideoPopup::ToggleMuteAudio)
    .Operation("ToggleFullscreen", &FullscreenVideoPopup::ToggleFullscreen)
    .Operation("OnClickableAreaClicked", &FullscreenVideoPopup::OnClickableAreaClicked);

static FullscreenVideoPopup* Make() {
  return Screens::Make<FullscreenVideoPopup>("Popups/" + SubscriptionPopup::GetPopupName("FullscreenVideoPopup"));
}

void FullscreenVideoPopup::Open(const std::string& videoURL) {
  FullscreenVideoPopup* popup = Make();
  if (!popup) return;
  popup->videoPlayer->SetURL(videoURL);
  popup->Setup(*popup->videoPlayer);
}
FullscreenVideoPopup* FullscreenVideoPopup::Open(engine::VideoPlayer& existingPlayer) {
  FullscreenVideoPopup* popup = Make();
  if (popup) popup->Setup(existingPlayer);
  return popup;
}

// The state to go back to: OnFrame keeps the sounds paused if they were, and OnDisabled restores
// it.
void FullscreenVideoPopup::OnCreated() { audioListenerPausedFromGame = engine::AllSounds::ArePaused(); }

void FullscreenVideoPopup::Setup(engine::VideoPlayer& player) {
  player_ = &player;
  player.mute = false;
  player.onEnded.Add(*this, [this] { EndVideo(); });
  player.Prepare();
  videoControlsBarShowTimer = hideVideoControlsBarAfter;
  FadeIn();
  PlayVideo();
  OnFrame();
}

void FullscreenVideoPopup::FadeIn() {
  if (!rootCanvasGroup) return;
  // Asked before PlayVideo: a film that already runs shows at once, one that has yet to start
  // fades in. Unscaled, so that it also works while game time stands still.
  rootCanvasGroup->alpha = player_->IsPlaying() ? 1 : 0;
  engine::Tweens::GroupAlpha(rootCanvasGroup->object(), 1, kSlideTime).SetEase(engine::Ease::InOutSine).SetUnscaled();
}

// --- what the buttons do ------------------------------------------------------------------------

void FullscreenVideoPopup::PlayVideo() {
  if (player_) player_->Play();
}
void FullscreenVideoPopup::PauseVideo() {
  if (player_) player_->Pause();
}
void FullscreenVideoPopup::TogglePlayVideo() {
  if (!player_) return;
  if (player_->IsPlaying()) PauseVideo();
  else PlayVideo();
}
void FullscreenVideoPopup::StopVideo() {
  if (player_) player_->Stop();
}
void FullscreenVideoPopup::ToggleMuteAudio() {
  if (player_) player_->mute = !player_->mute;
}

// The first tap shows the bar, the next one stops the film.
void FullscreenVideoPopup::OnClickableAreaClicked() {
  if (videoControlsBar && videoControlsBar->Shown()) TogglePlayVideo();
  else ShowControls();
}

void FullscreenVideoPopup::EndVideo() {
  StopVideo();
  Close();
}

// Also when Play closes it: nobody hears a film that is gone.
void FullscreenVideoPopup::Close() {
  // A second Close leaves the player alone, since the page it was borrowed from may have started
  // it again by then.
  if (!IsClosing()) StopVideo();
  SubscriptionPopup::Close();
}
void FullscreenVideoPopup::OnDisabled() {
  if (videoRawImage) videoRawImage->texture = nullptr;
  engine::AllSounds::SetPaused(audioListenerPausedFromGame);
  SubscriptionPopup::OnDisabled();
}

// --- every frame --------------------------------------------------------------------------------

void FullscreenVideoPopup::OnFrame() {
  if (IsClosing()) return;
  // Also guards the helpers below, which use player_ without a check.
  if (!player_) return Close();  // its page is gone
  videoRawImage->texture = player_->Picture();
  videoRawImage->SetEnabled(player_->Picture() != nullptr);
  if (loadingIndicatorController) {
    const bool isShown = loadingIndicatorController->object().IsActive();
    if (!player_->Picture() && !isShown) loadingIndicatorController->Enable();
    else if (player_->Picture() && isShown) loadingIndicatorController->InstantDisable();
  }
  // A film that can be heard silences the rest; paused or muted, it gives the sounds back unless
  // they were paused before.
  engine::AllSounds::SetPaused((player_->IsPlaying() && !player_->mute) || audioListenerPausedFromGame);
  RefreshButtons();
  ShowTime();
  FitPicture();
  if (!videoControlsBar) return;
  // The timer runs down only while the film plays and the bar is shown: with 3 left and 0.5 a
  // frame, the sixth frame hides it.
  if (!player_->IsPlaying() && !videoControlsBar->Shown()) ShowControls();
  else if (player_->IsPlaying() && videoControlsBar->Shown() && (videoControlsBarShowTimer -= engine::Time::UnscaledDelta()) <= 0)
    videoControlsBar->Show(false);
}

void FullscreenVideoPopup::ShowControls() {
  if (videoControlsBar) videoControlsBar->Show(true);
  videoControlsBarShowTimer = hideVideoControlsBarAfter;
}

void FullscreenVideoPopup::RefreshButtons() {
  const bool isPlaying = player_->IsPlaying();
  if (playButtonToggleSprite) playButtonToggleSprite->SetState(isPlaying);
  if (soundButtonToggleSprite) soundButtonToggleSprite->SetState(player_->mute);
  if (fullscreenButtonToggleSprite) fullscreenButtonToggleSprite->SetState(true);
  if (!centerPlayButtonToggleSprite) return;
  centerPlayButtonToggleSprite->SetState(isPlaying);
  // While there is no picture yet, the loading indicator has the place, not this button.
  centerPlayButtonToggleSprite->object().SetActive(player_->Picture() && !isPlaying);
}

std::string FullscreenVideoPopup::TimeOf(float seconds) {
  char text[8];
  const int whole = static_cast<int>(seconds);
  // Minutes start again at 0 after an hour: 125.9 seconds is 125 whole ones, so "02:05".
  std::snprintf(text, sizeof text, "%02d:%02d", whole / 60 % 60, whole % 60);
  return text;
}
void FullscreenVideoPopup::ShowTime() {
  const float at = player_->PlayTime(), length = player_->Length();
  if (progressBarView && length > 0) progressBarView->SetFillPercent(at / length);
  if (!timeText || (previousTime >= 0 && !UI::TimeFormatter::ShouldUpdateTimeString(previousTime, at))) return;
  timeText->Set(TimeOf(at) + " / " + TimeOf(length));
  // As long as the length is unknown this stays -1, so the text is written every frame until it is
  // there.
  previousTime = length > 0 ? at : -1;
}

// As large as its place allows.
void FullscreenVideoPopup::FitPicture() {
  const engine::Object* place = videoRawImage->object().Parent();
  const auto width = static_cast<float>(player_->Width()), height = static_cast<float>(player_->Height());
  if (!place || width <= 0 || height <= 0) return;
  const engine::Vec2 room = UI::SizeOf(*place);
  // The smaller ratio keeps the shape and lets nothing stick out: 1920x1080 in 1280x800 gives
  // min(0.667, 0.741), so 1280x720.
  UI::SetWholeSize(videoRawImage->object(), engine::Vec2(width, height) * std::min(room.x / width, room.y / height));
}

}  // namespace Quillon::Subscription::Popups
