#pragma once
// Scrolling lists in a world that can be dragged too: which of the two does a finger mean?

#include "game/core/words.h"

// A scroll view that tells about its drags and can refuse them.
class ScrollRectExtended : public engine::ScrollView {
 public:
  MORE_FIELDS(engine::ScrollView)
  Signal<PointerEvent&> onPotentialDragAction, onDragStartAction, onDragAction, onDragEndAction;
  Signal<> onBeginDragAction, onEndDragAction;
  bool blockDragging = false;  // drag steps do nothing at all

  void OnPotentialDrag(PointerEvent& event) override;
  void OnBeginDrag(PointerEvent& event) override;
  void OnDrag(PointerEvent& event) override;
  void OnEndDrag(PointerEvent& event) override;
  // Replace whoever listened before.
  void SubscribeToOnBeginDrag(Tracked& owner, std::function<void()> action);
  void SubscribeToOnEndDrag(Tracked& owner, std::function<void()> action);
};

// Stops the drag camera while a vertical list is dragged, and hands a mostly horizontal drag over to the camera.
// For upright lists over a room: one that runs sideways would never move again.
class ScrollRectScreenLockController : public Component {
 public:
  static constexpr float MIN_VELOCITY_FOR_SCREEN_LOCK = 20;
  bool useScreenLock = true;
  Ref<ScrollRectExtended> scrollRect;
  FIELDS(useScreenLock, scrollRect)
  void OnFirstRun() override;
  void OnDisabled() override;
  void OnFrame() override;
  void OnPointerDown(PointerEvent& event) override { Hold(event); }
  void OnPointerUp(PointerEvent&) override { DragFinished(); }
  void DragStarted();
  void DragFinished();
  void TryToDisableScreenLock();
  void DisableScreenLock();

 private:
  void Hold(const PointerEvent& event);
  void OnListDrag(const PointerEvent& event);
  int finger_ = -1;
  bool locks_ = false, dragging_ = false, blockHorizontalScroll_ = false;
};

// Returns a list to its start when it first runs and whenever it is hidden.
// For lists that begin above and on the right; others would go to their far end.
class ScrollRectResetOnEnable : public Component {
 public:
  bool resetVertically = true, resetHorizontally = true;
  FIELDS(resetVertically, resetHorizontally)
  void OnFirstRun() override { SetToScrollStartPos(); }
  void OnDisabled() override { SetToScrollStartPos(); }
  void SetToScrollStartPos();
};

// A horizontal list moved step by step with arrows, which snaps to its items after a drag.
// For lists that nobody else scrolls: it doesn't know where code has led them.
class ScrollbarController : public Component {
 public:
  Ref<ScrollRectExtended> scrollRect;
  int buttonsShowAmount = 4;  // items visible at once
  Vec2 time{0.2f, 1};         // for the shortest and the longest way
  Ease easeType = Ease::OutQuad;
  FIELDS(scrollRect, buttonsShowAmount, time, easeType)
  void OnFirstRun() override;
  void ScrollLeft();
  void ScrollRight();
  void Scroll();
  void ScrollToSpecificSpot(float normalizedPos);
  void UpdateScrollRectPosition();
  float FindClosestNormalizedSnapPosition();
  void ScrollToVegetable(int minIndex, int maxIndex);

 private:
  int ItemCount() const;
  int LastSpot() const { return std::max(0, ItemCount() - buttonsShowAmount); }
  float Step() const { return 1.0f / static_cast<float>(std::max(1, LastSpot())); }  // normalized, between two items
  int spotIndex_ = 0, scrollTweenId_ = 0;
};

// Bends a line of text along a curve.
class WarpText : public Component {
 public:
  Curve vertexCurve{{{0, 0, 0, 10}, {0.5f, 2, 0, 0}, {1, 0, -10, 0}}};
  float curveScale = 1;
  FIELDS(vertexCurve, curveScale)
  void OnCreated() override { textComponent_ = Get<Text>(); }
  void OnEnabled() override { CurveText(); }
  void OnLateFrame() override;
  void CurveText();
  void SetPropertiesChanged(bool value) { changed_ = value; }
  void SetPropertiesChangedOnNextFrame(bool value) { StartRoutine(ChangeLater(value)); }

 private:
  Routine ChangeLater(bool value);
  Ref<Text> textComponent_;
  std::string warped_;  // the text that was bent last
  Vec2 warpedSize_{0, 0};
  Vec2 SizeNow() const;
  bool changed_ = false;
};
