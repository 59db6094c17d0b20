#pragma once
// FadingScreen: what popups and views have in common. A screen slides in, stays until it closes itself, fades out and is gone; whoever waits
// for that hears OnClosed, once. While it fades it takes no more touches, and closing it again changes nothing. Play and any tab that opens
// close them all: nothing may stay in the way of the game.

#include "engine/engine.h"

namespace Quillon::Subscription {

class FadingScreen : public engine::Component {
 public:
  static constexpr float kSlideTime = 0.35f;

  // What is left out is taken from the screen itself: its canvas, its group, and the child "Holder".
  engine::Ref<engine::Canvas> rootCanvas;
  engine::Ref<engine::Object> holder;  // slides in
  engine::Ref<engine::Group> rootCanvasGroup;
  FIELDS(rootCanvas, holder, rootCanvasGroup)

  bool IsClosing() const { return isClosing_; }
  // Raised when the screen is hidden or destroyed, then emptied: who wants to hear the next time listens again.
  engine::Signal<> OnClosed;

  void OnEnabled() override;
  void OnDisabled() override;
  virtual void Show() = 0;
  virtual void OnClickClose() { Close(); }
  virtual void Close();

 protected:
  void SlideInFrom(engine::Vec2 place);
  bool isClosing_ = false;

 private:
  int closingAnimID_ = 0;
  engine::Subscription playClicked_ = 0, tabOpened_ = 0;
};

// On a button: closes the screen that it stands in.
class ScreenCloser : public engine::Component {
 public:
  FIELDS()
  void CloseScreen();
};

}  // namespace Quillon::Subscription
