/*
 * Runs the life of a screen from its enabling to its destruction. While enabled it listens for
 * Play and for tabs, which call Close directly; a button with ScreenCloser goes through
 * OnClickClose, which a screen can override. Close fades the group and destroys the object at the
 * end, and OnDisabled drops both listeners and raises OnClosed.
 */
#include "kit/club/ui/fading_screen.h"

#include "kit/club/subscription_root.h"

namespace Quillon::Subscription {

REGISTER_COMPONENT(FadingScreen)
    .Operation("Show", &FadingScreen::Show)
    .Operation("OnClickClose", &FadingScreen::OnClickClose)
    .Operation("Close", &FadingScreen::Close);

REGISTER_COMPONENT(ScreenCloser).Operation("CloseScreen", &ScreenCloser::CloseScreen);

void ScreenCloser::CloseScreen() {
  if (auto* screen = object().GetInParents<FadingScreen>()) screen->OnClickClose();
}

void FadingScreen::OnEnabled() {
  if (!rootCanvas) rootCanvas = Get<engine::Canvas>();
  if (!rootCanvasGroup) rootCanvasGroup = Get<engine::Group>();
  if (!holder) holder = object().Find("Holder");
  playClicked_ = SubscriptionRoot::PlayButtonClicked.Add(*this, [this] { Close(); });
  tabOpened_ = SubscriptionRoot::TabOpened.Add(*this, [this](ContentTabType) { Close(); });
}

void FadingScreen::OnDisabled() {
  SubscriptionRoot::PlayButtonClicked.Remove(playClicked_);
  SubscriptionRoot::TabOpened.Remove(tabOpened_);
  OnClosed();
  // Emptied after the call, so a screen that is enabled again doesn't call its old listeners.
  OnClosed.Clear();
}

// The game may stand still meanwhile; its screens don't.
void FadingScreen::SlideInFrom(engine::Vec2 place) {
  if (!holder || !holder->Rectangle()) return;
  // The tween names only its goal, so the holder has to stand at the start beforehand.
  holder->Rectangle()->SetPosition(place);
  engine::Tweens::MoveAnchored(*holder, {0, 0}, kSlideTime).SetEase(engine::Ease::InOutSine).SetUnscaled();
}

void FadingScreen::Close() {
  // A second call would begin another fade over the first.
  if (engine::Tweens::IsRunning(closingAnimID_)) return;
  isClosing_ = true;
  // Without a group there is nothing to fade, so the object goes at once.
  if (!rootCanvasGroup) return object().Destroy();
  rootCanvasGroup->interactable = rootCanvasGroup->catchesHits = false;
  closingAnimID_ = engine::Tweens::GroupAlpha(rootCanvasGroup->object(), 0, kSlideTime)
                       .SetEase(engine::Ease::InOutSine)
                       .SetUnscaled()
                       .For(*this)
                       .OnComplete([this] { object().Destroy(); })
                       .Id();
}

}  // namespace Quillon::Subscription
