/*
 * Makes lists share the finger with the camera, snap to their items and reset, and bends text.
 * ScrollRectExtended sends a signal after the base class has handled a drag step, and the two
 * controllers hang on these signals. The screen lock stops the camera at the first touch, gives it
 * back for a sideways drag, and otherwise holds it until the list has come to rest.
 * ScrollbarController keeps an index of the current spot and turns it into a normalized position.
 * WarpText works apart from these, on the glyphs of its own text.
 */
#include "game/core/panels/scroll_rect_extended.h"

#include "game/core/fingers.h"
#include "game/core/sound/sounds_controller.h"
#include "game/core/utilities.h"
#include "game/core/view/camera_movement_controller.h"

REGISTER_COMPONENT(ScrollRectExtended);
REGISTER_COMPONENT(ScrollRectScreenLockController);
REGISTER_COMPONENT(ScrollRectResetOnEnable);
REGISTER_COMPONENT(ScrollbarController)
    .Operation("ScrollLeft", &ScrollbarController::ScrollLeft)
    .Operation("ScrollRight", &ScrollbarController::ScrollRight);
REGISTER_COMPONENT(WarpText);

// --- the list -----------------------------------------------------------------------------------

void ScrollRectExtended::OnPotentialDrag(PointerEvent& event) {
  ScrollView::OnPotentialDrag(event);
  onPotentialDragAction(event);
}
void ScrollRectExtended::OnBeginDrag(PointerEvent& event) {
  ScrollView::OnBeginDrag(event);
  onDragStartAction(event);
  onBeginDragAction();
}
void ScrollRectExtended::OnDrag(PointerEvent& event) {
  // Returns before the signal as well, so listeners to onDragAction hear nothing while the list is
  // blocked.
  if (blockDragging) return;
  ScrollView::OnDrag(event);
  onDragAction(event);
}
void ScrollRectExtended::OnEndDrag(PointerEvent& event) {
  ScrollView::OnEndDrag(event);
  onDragEndAction(event);
  onEndDragAction();
}
void ScrollRectExtended::SubscribeToOnBeginDrag(Tracked& owner, std::function<void()> action) {
  onBeginDragAction.Clear();
  onBeginDragAction.Add(owner, std::move(action));
}
void ScrollRectExtended::SubscribeToOnEndDrag(Tracked& owner, std::function<void()> action) {
  onEndDragAction.Clear();
  onEndDragAction.Add(owner, std::move(action));
}

// --- list or camera -----------------------------------------------------------------------------

void ScrollRectScreenLockController::OnFirstRun() {
  if (!useScreenLock || !scrollRect) return;
  scrollRect->onPotentialDragAction.Add(*this, [this](PointerEvent& event) { Hold(event); });
  scrollRect->onDragAction.Add(*this, [this](PointerEvent& event) { OnListDrag(event); });
  scrollRect->onDragEndAction.Add(*this, [this](PointerEvent&) { DragFinished(); });
  // This lets the camera go after a glide: when the finger lifts, the list may still be too fast,
  // and later scroll steps ask again.
  scrollRect->onScrolled.Add(*this, [this](Vec2) { TryToDisableScreenLock(); });
  for (Button* button : object().GetAllInChildren<Button>(true)) button->onClick.Add(*this, [this] { DragFinished(); });
}

// A tap never becomes a drag, so nobody tells its end.
void ScrollRectScreenLockController::OnFrame() {
  if (dragging_ && !Fingers::IsDown(finger_)) DragFinished();
}

void ScrollRectScreenLockController::Hold(const PointerEvent& event) {
  finger_ = event.id;
  DragStarted();
}

void ScrollRectScreenLockController::DragStarted() {
  if (!useScreenLock) return;
  CameraMovementController::ChangeCanMoveState(false);
  // locks_ outlasts dragging_: it stays set while the list glides, which tells OnDisabled that the
  // camera still has to be released.
  locks_ = dragging_ = true;
}

void ScrollRectScreenLockController::OnListDrag(const PointerEvent& event) {
  // The larger part of the step decides. A delta of (12, 3) goes to the camera, (3, 12) to the
  // list, and equal parts count as vertical. Once the list is blocked, no further steps arrive
  // here, so the choice holds until the drag is finished.
  if (std::abs(event.delta.x) > std::abs(event.delta.y) && !blockHorizontalScroll_) {
    CameraMovementController::ChangeCanMoveState(true);
    scrollRect->blockDragging = true;
    scrollRect->StopMoving();
  } else {
    // From the first vertical step on, the drag belongs to the list, even if the finger turns
    // sideways later. DisableScreenLock clears this.
    blockHorizontalScroll_ = true;
  }
}

void ScrollRectScreenLockController::DragFinished() {
  if (!useScreenLock) return;
  dragging_ = false;
  TryToDisableScreenLock();
}

void ScrollRectScreenLockController::TryToDisableScreenLock() {
  if (dragging_ || !scrollRect) return;
  const float place = scrollRect->Normalized().y;
  // The camera waits until the list is slow and within its ends. At a speed of 35, or at a place
  // of 1.05 while it is pulled past the end, the lock stays. The small margin allows for rounding
  // at 0 and 1.
  if (std::abs(scrollRect->velocity.y) < MIN_VELOCITY_FOR_SCREEN_LOCK && place > -0.001f && place < 1.001f) DisableScreenLock();
  // Lifted even if the camera remains locked, so the next drag can move the list.
  scrollRect->blockDragging = false;
}

void ScrollRectScreenLockController::DisableScreenLock() {
  locks_ = blockHorizontalScroll_ = false;
  CameraMovementController::ChangeCanMoveState(true);
}

// A list that is hidden while a finger holds it or while it glides tells nothing more, and the camera would stand still for good.
void ScrollRectScreenLockController::OnDisabled() {
  if (!locks_) return;
  dragging_ = false;
  if (scrollRect) scrollRect->blockDragging = false;
  DisableScreenLock();
}

void ScrollRectResetOnEnable::SetToScrollStartPos() {
  auto* list = Get<engine::ScrollView>();
  if (!list) return;
  const Vec2 now = list->Normalized();
  // An axis that isn't reset keeps its present place.
  list->SetNormalized({resetHorizontally ? 1 : now.x, resetVertically ? 1 : now.y});
}

// --- steps --------------------------------------------------------------------------------------

int ScrollbarController::ItemCount() const { return scrollRect && scrollRect->content ? scrollRect->content->ChildCount() : 0; }

void ScrollbarController::OnFirstRun() {
  if (!scrollRect) return;
  scrollRect->SubscribeToOnEndDrag(*this, [this] { UpdateScrollRectPosition(); });
  // Otherwise the tween would pull the list against the finger.
  scrollRect->SubscribeToOnBeginDrag(*this, [this] { Tweens::Cancel(scrollTweenId_); });
}

void ScrollbarController::ScrollLeft() {
  Sounds::SoundsController::Play("VQ-ui-click-main");
  if (spotIndex_ > 0) --spotIndex_, Scroll();
}
void ScrollbarController::ScrollRight() {
  Sounds::SoundsController::Play("VQ-ui-click-main");
  if (spotIndex_ < LastSpot()) ++spotIndex_, Scroll();
}
// With 10 items of which 4 are visible, LastSpot is 6 and a step is 1/6, so index 3 lies at 0.5.
void ScrollbarController::Scroll() { ScrollToSpecificSpot(Step() * static_cast<float>(spotIndex_)); }

void ScrollbarController::ScrollToSpecificSpot(float target) {
  if (!scrollRect) return;
  Tweens::Cancel(scrollTweenId_);
  scrollRect->StopMoving();
  // The way is measured in steps, so the duration depends on how many items pass: from 0 to 0.5
  // with a step of 1/6 makes 3.
  const float from = scrollRect->Normalized().x, steps = std::abs(target - from) / Step();
  const float duration = ExtensionMethods::Remap(steps, 0, static_cast<float>(std::max(1, ItemCount())), time.x, time.y);
  scrollTweenId_ = Tweens::Value(*this, from, target, duration,
                                 [this](float x) {
                                   // The height is read anew each time, so the tween changes
                                   // nothing but x.
                                   if (scrollRect) scrollRect->SetNormalized({x, scrollRect->Normalized().y});
                                 })
                       .SetEase(easeType)
                       .Id();
}

void ScrollbarController::UpdateScrollRectPosition() {
  if (scrollRect->Normalized().x >= 0) ScrollToSpecificSpot(FindClosestNormalizedSnapPosition());
}

// The next item in the direction of the flick; without a flick the list stays where it is.
float ScrollbarController::FindClosestNormalizedSnapPosition() {
  // A positive speed leads to the lower spot, a negative one to the higher. With a step of 1/6 and
  // a place of 0.4, that is 0.333 (index 2) or 0.5 (index 3).
  const float place = scrollRect->Normalized().x, speed = scrollRect->velocity.x, step = Step();
  for (int i = 0; i < ItemCount(); ++i) {
    const float spot = step * static_cast<float>(i);
    // Kept along with the loop, so at a match the index already belongs to the returned spot and
    // the arrows go on from there.
    spotIndex_ = i;
    if (speed > 0 && spot < place && place < spot + step) return spot;
    // Within the last step the target is exactly 1, not a sum of rounded steps.
    if (speed < 0 && place >= 1 - step) return spotIndex_ = LastSpot(), 1.0f;
    if (speed < 0 && spot - 2 * step < place && place < spot) return spot;
  }
  spotIndex_ = 0;
  return place;
}

void ScrollbarController::ScrollToVegetable(int minIndex, int maxIndex) {
  // Both ends belong to the range: for 2 to 5 the list stays at spot 5, but from spot 6 it goes to
  // 2.
  if (spotIndex_ >= minIndex && spotIndex_ <= maxIndex) return;
  ScrollToSpecificSpot(Step() * static_cast<float>(minIndex));
  spotIndex_ = minIndex;
}

// --- bent text ----------------------------------------------------------------------------------

Vec2 WarpText::SizeNow() const {
  const engine::Rectangle* rectangle = object().Rectangle();
  return rectangle ? rectangle->Local().max - rectangle->Local().min : Vec2(0);
}

void WarpText::OnLateFrame() {
  if (!textComponent_) return;
  const bool isOther = textComponent_->text != warped_ || SizeNow() != warpedSize_;
  // The exchange stands first so that the flag is cleared even if the text or size changed too;
  // otherwise the same change would bend the text again a frame later.
  if (std::exchange(changed_, false) || isOther) CurveText();
}

Routine WarpText::ChangeLater(bool value) {
  co_await engine::EndOfFrame();
  changed_ = value;
}

void WarpText::CurveText() {
  if (!textComponent_) return;
  // Text and size are noted for OnLateFrame, which would otherwise see a difference in every
  // frame.
  warped_ = textComponent_->text;
  warpedSize_ = SizeNow();
  // The corners are changed in place below, so bending has to start from a fresh layout or the
  // bends would add up.
  textComponent_->LayOutAgain();
  auto& glyphs = textComponent_->Glyphs();
  float minX = kInfinity, maxX = -kInfinity;
  for (const Text::Glyph& glyph : glyphs)
    if (glyph.visible) minX = std::min(minX, glyph.corners[0].x), maxX = std::max(maxX, glyph.corners[2].x);
  const float width = maxX - minX;
  // Without a visible glyph the width is minus infinity, and one without extent gives 0; neither
  // can be divided by.
  if (!(width > 0)) return;
  const auto height = [&](float x) { return vertexCurve.At(x) * curveScale * 5; };
  for (Text::Glyph& glyph : glyphs) {
    if (!glyph.visible) continue;
    const Vec2 middle((glyph.corners[0].x + glyph.corners[2].x) / 2, glyph.baseline);
    // The glyph's place along the line, from 0 to 1: a middle 20 to the right of minX in a width
    // of 80 is at 0.25. The second point, just beside it, serves to measure the slope.
    const float at = (middle.x - minX) / width, next = at + 0.0001f;
    const float angle = std::atan2(height(next) - height(at), width * 0.0001f);
    for (Vec2& corner : glyph.corners) {
      const Vec2 arm = corner - middle;
      // Turns the corner about the glyph's middle on the baseline, then lifts it by the curve's
      // height there. Where the curve is level, the glyph just moves up.
      corner =
          middle + Vec2(arm.x * std::cos(angle) - arm.y * std::sin(angle), arm.x * std::sin(angle) + arm.y * std::cos(angle) + height(at));
    }
  }
}
