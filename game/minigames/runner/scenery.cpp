/*
 * Moves the camera after the object it follows, shifts and tiles the layers behind it, and fades
 * one scenery into another. ObjectFollower sets both place and size of the main camera in OnFrame;
 * the layers and the sky read them in OnLateFrame and derive their own places from them.
 * ThemedScenery doesn't look at the camera: it goes by the distance travelled plus the ground
 * offset.
 */
#include "game/minigames/runner/scenery.h"

#include "game/minigames/runner/level_generator.h"
#include "game/minigames/runner/movement_controller.h"

namespace MiniGames::Runner {

// The dog is placed first, then the camera, then what stands behind them.
REGISTER_COMPONENT(Animations::ObjectFollower).Priority(5);
REGISTER_COMPONENT(ScrollingBackground).Priority(6);
// After ScrollingBackground, because the edge to fill is measured from the layer's own position,
// which that one may just have moved.
REGISTER_COMPONENT(BackgroundController).Priority(7);
REGISTER_COMPONENT(Background).Operation("SetGameBg", &Background::SetGameBg).Operation("SetGameOverBg", &Background::SetGameOverBg);
REGISTER_COMPONENT(ThemedScenery);

namespace {

// The size of a camera is half the height of its view: size 5 at an aspect of 1.6 gives 8.
float HalfWidth(const Camera& camera) { return camera.size * camera.Aspect(); }

}  // namespace

// --- the camera -----------------------------------------------------------------------------------

namespace Animations {

void ObjectFollower::OnFirstRun() {
  restY_ = object().Position().y;
  // Kept before Follow changes it. Follow scales from this value each time, otherwise the zoom
  // would multiply from frame to frame.
  if (const Camera* camera = Camera::Main()) restSize_ = camera->size;
  Follow();
}

void ObjectFollower::OnFrame() {
  const Vec3 before = object().Position();
  Follow();
  // Follow has already run, so its height and camera size stay in force; only x and z are put
  // back.
  if (MovementController::instance->GetFinished()) object().SetPosition({before.x, object().Position().y, before.z});
}

void ObjectFollower::Follow() {
  Camera* camera = Camera::Main();
  if (!camera || !objectToFollow) return;
  const Vec3 place = object().Position(), target = objectToFollow->Position();
  // The lift starts softly and later trails the jumper by nearly 1.8. With freeHeight 2 and the
  // target at 3.8, above is 1.8, lift is 3.24 / 3.6 = 0.9 and the view grows by 6.3 percent.
  const float above = freeHeight > 0 ? std::max(0.0f, target.y - freeHeight) : 0, lift = above * above / (above + 1.8f);
  camera->size = restSize_ * (1 + 0.07f * lift);
  // HalfWidth reads the size set just above, so the offset holds in the widened view too. At a
  // half width of 8, an offset of 0.25 puts the camera 4 left of the target.
  object().SetPosition({xAxis ? target.x - 2 * HalfWidth(*camera) * viewportOffsetX : place.x, yAxis ? target.y : restY_ + lift, place.z});
}

}  // namespace Animations

// --- layers ---------------------------------------------------------------------------------------

void ScrollingBackground::OnLateFrame() {
  const float camera = Camera::Main()->object().Position().x;
  // The local x set in the scene counts as the distance from the camera at this first moment.
  if (!std::exchange(isPlaced_, true)) {
    cameraStartX_ = camera;
    startX_ = camera + object().LocalPosition().x;
  }
  const Vec3 place = object().Position();
  // At speed 0.8 a camera that went 10 on takes the layer 8 along, so it slips back by 2 in the
  // picture.
  object().SetPosition({startX_ + (camera - cameraStartX_) * movementSpeed, place.y, place.z});
}

void BackgroundController::OnLateFrame() {
  if (loops.empty()) return;
  const Camera& camera = *Camera::Main();
  const float edge = camera.object().Position().x + HalfWidth(camera) - object().Position().x;
  while (currentX < edge + 1) LayNext();
}

void BackgroundController::LayNext() {
  const std::size_t index = backgroundObjects_.size();
  // Laying set 3 removes set 0, so the three newest must fill the view. The list itself keeps its
  // entries, since its size is the running index for the templates.
  if (index > 2 && backgroundObjects_[index - 3]) backgroundObjects_[index - 3]->Destroy();
  Object& set = Object::Create("Set", &object());
  backgroundObjects_.emplace_back(set);
  for (const auto* list : {&preLoops, &loops, &postLoops})
    if (!list->empty()) engine::Templates::Make((*list)[index % list->size()], &set);
  const float before = currentX;
  for (auto* picture : set.GetAllInChildren<SpriteRenderer>()) {
    const float width = picture->sprite->size.x / engine::kPixelsPerUnit;
    // currentX is the left edge of the next picture. A picture 4 wide with its pivot at 0.5 goes
    // from 10 to 14 by standing at 12.
    picture->object().SetLocalPosition({currentX + width * picture->sprite->pivot.x, backgroundHeight, 0});
    currentX += width;
  }
  if (currentX > before) return;
  engine::Log::Error("a backdrop without pictures", loops[index % loops.size()]);
  loops.clear();
}

// --- the sky --------------------------------------------------------------------------------------

void Background::OnLateFrame() {
  const Camera& camera = *Camera::Main();
  const Vec2 view = Vec2(HalfWidth(camera), camera.size) * 2.0f;
  auto& picture = *Get<SpriteRenderer>();
  if (picture.size != view) picture.size = view;
  const Vec3 middle = camera.object().Position();
  const Vec2 pivot = picture.sprite ? picture.sprite->pivot : Vec2(0.5f);
  // The object stands where the sprite's pivot is, so the pivot's distance from the middle is
  // added. With pivot x 0 and a view 16 wide, it stands 8 left of the camera.
  object().SetPosition({middle.x + (pivot.x - 0.5f) * view.x, middle.y + (pivot.y - 0.5f) * view.y, object().Position().z});
}

// --- from one to the other ------------------------------------------------------------------------

engine::PictureGroup* ThemedScenery::Reached() const {
  const float distance = MovementController::instance->distanceTravelled + LevelGenerator::instance->groundOffset;
  // Works only with the farthest part first: of parts at 500 and 0, a distance of 620 finds the
  // one at 500.
  for (const Part& part : parts)
    if (part.distance <= distance) return part.scenery.get();
  return nullptr;
}

void ThemedScenery::OnFirstRun() {
  current_ = Reached();
  for (const Part& part : parts)
    if (part.scenery) part.scenery->object().SetActive(part.scenery.get() == current_.get());
}

// The new one appears before the old one, which goes when it is covered.
void ThemedScenery::OnFrame() {
  engine::PictureGroup* next = Reached();
  // With no part reached, the current scenery stays.
  if (!next || next == current_.get()) return;
  const Ref<engine::PictureGroup> old = std::exchange(current_, next);
  next->order = old ? old->order + 1 : 0;
  next->alpha = 0;
  next->object().SetActive(true);
  // If the old scenery has become current again by the end of the fade, it isn't switched off.
  Tweens::Value(*this, 0.0f, 1.0f, transitionDuration, [next](float part) { next->alpha = part; }).OnComplete([this, old] {
    if (old && old.get() != current_.get()) old->object().SetActive(false);
    current_->order = 0;
  });
}

}  // namespace MiniGames::Runner
