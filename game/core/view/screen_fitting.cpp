/*
 * Fits objects to the window's shape in two ways. ScaleWithAspect is called back on a resize,
 * while ViewportPosAdjuster and ViewKeeper compare the aspect with the last one each frame.
 * OrientationFix and SetCanvasPosByStage choose once, when first run or enabled.
 */
#include "game/core/view/screen_fitting.h"

#include "game/core/log.h"
#include "game/core/view/camera_movement_controller.h"

REGISTER_COMPONENT(ScaleWithAspect);
REGISTER_COMPONENT(ViewportPosAdjuster);
REGISTER_COMPONENT(OrientationFix);
REGISTER_COMPONENT(SetCanvasPosByStage);
REGISTER_COMPONENT(ViewKeeper);

using engine::Screen;

Subscription AspectRatioListener::AddAspectChangeCallback(Tracked& owner, std::function<void(float)> callback) {
  // Static, so the log line is subscribed once, however many callbacks are added.
  static const Subscription logged = Screen::onResized.Add(engine::Program(), [] { Log::Message("Resolution changed!", Colors::orange); });
  (void)logged;
  return Screen::onResized.Add(owner, [callback = std::move(callback)] { callback(Screen::Aspect()); });
}

void AspectRatioListener::RemoveAspectChangeCallback(Subscription callback) { Screen::onResized.Remove(callback); }

void ScaleWithAspect::OnFirstRun() {
  if (const Camera* camera = Camera::Main()) AdjustScaleToAspect(camera->Aspect());
  AspectRatioListener::AddAspectChangeCallback(*this, [this](float aspect) { AdjustScaleToAspect(aspect); });
}

void ViewportPosAdjuster::OnFrame() {
  const Camera* camera = Camera::Main();
  // The aspect begins as 0, so the first frame with a camera places the object.
  if (!camera || camera->Aspect() == currentAspect_) return;
  currentAspect_ = camera->Aspect();
  const Vec3 at = camera->ViewportToWorld(viewportPos, 0);
  object().SetPosition({at.x, at.y, object().Position().z});
}

void OrientationFix::OnFirstRun() {
  const Vec2 screen = Screen::Size();
  if (owl && screen.y > screen.x) owl->SetLocalScale({0.3f, 0.3f, owl->LocalScale().z});
}

void SetCanvasPosByStage::OnEnabled() {
  const auto* skeleton = Get<engine::InterfaceSkeleton>();
  object().SetLocalPosition(skeleton && skeleton->skin.ends_with("Child") ? childPos : adultPos);
}

void ViewKeeper::OnLateFrame() {
  // If the player left the view at 6 and a wider window allows 4, wish_ stays 6 and shown_ becomes
  // 4; narrowing brings 6 back. An x other than shown_ means that somebody moved the view, and
  // becomes the new wish.
  const float before = std::exchange(currentAspect_, Screen::Aspect());
  auto* view = Get<CameraMovementController>();
  if (view && before != 0 && before != currentAspect_) view->UpdateHorizontalPosition(wish_);
  else if (object().Position().x != shown_) wish_ = object().Position().x;
  shown_ = object().Position().x;
}
