// Finds the interface element under a point of the screen.

#include "engine/ui/touching.h"
#include "engine/draw/camera.h"
#include "engine/draw/frame.h"
#include "engine/input/hit.h"
#include "engine/scene/running.h"
#include "engine/ui/painting.h"

namespace engine {
namespace {

// Where a ray meets the plane that an element lies in, in the element's own units.
bool MeetsPlane(const Object& object, const Ray& ray, Vec2& at) {
  // Both ends of one step go through ToLocal and are subtracted, so the object's position cancels
  // out and step is the direction in local units.
  const Vec3 from = object.ToLocal(ray.from), step = object.ToLocal(ray.from + ray.direction) - from;
  if (step.z == 0) return false;  // seen from the side, or scaled to nothing
  // Goes along the ray until z is 0: from (3, 4, -1) with step (0, 0, 1) the quotient is -1 and
  // the place is (3, 4).
  at = Vec2(from - step * (from.z / step.z));
  return true;
}
bool Covers(const Object& object, const Ray& ray) {
  Vec2 at;
  return MeetsPlane(object, ray, at) && object.Rectangle()->Local().Contains(at);
}
bool IsCutOff(const Object& object, const Ray& ray) {  // by a mask above
  for (const Object* at = object.Parent(); at && at->Rectangle(); at = at->Parent())
    if (IfOn(at->Get<RectangleMask>()) && !Covers(*at, ray)) return true;
  return false;
}

// What is drawn last is touched first.
Object* Topmost(Object& object, Surroundings around, const Ray& ray, bool root = false) {
  const ElementParts& parts = ElementParts::Of(object);
  // A nested canvas ends this walk together with everything below it; root lets the canvas that
  // the walk began with pass.
  if (!root && parts.HasOwnCanvas()) return nullptr;
  // around is a copy, so what a group changes reaches the children but not the siblings.
  around.Enter(IfOn(parts.group));
  // A mask that the ray misses rules out the children only; the element's own graphics are still
  // tried below.
  if (!IfOn(parts.mask) || Covers(object, ray))
    for (int i = object.ChildCount() - 1; i >= 0; --i)
      if (Object& child = object.Child(i); TakesPart(child))
        if (Object* hit = Topmost(child, around, ray)) return hit;
  if (!around.catchesHits) return nullptr;
  for (const Graphic* graphic : parts.graphics)
    if (IfOn(graphic) && graphic->catchesHits && Covers(object, ray)) return &object;
  return nullptr;
}
Object* Topmost(Canvas& canvas, const Ray& ray) {
  // The walk starts at the canvas and doesn't look above it, so masks and surroundings from there
  // are taken in first.
  if (IsCutOff(canvas.object(), ray)) return nullptr;
  const Object* parent = canvas.object().Parent();
  return Topmost(canvas.object(), parent ? Surroundings::Of(*parent) : Surroundings(), ray, true);
}

}  // namespace

bool PlaceOn(const Object& element, Vec2 screen, Vec2& place) {
  const Canvas* canvas = element.GetInParents<Canvas>();
  const Camera* camera = canvas && canvas->IsInWorld() ? Camera::Main() : nullptr;
  return MeetsPlane(element, camera ? camera->ScreenRay(screen) : Ray{{screen, -1}, {0, 0, 1}}, place);
}

Hit HitInterface(Vec2 screen) {
  const Ray forward{{screen, -1}, {0, 0, 1}};
  const auto& canvases = ScreenCanvases();
  for (std::size_t i = canvases.size(); i-- > 0;)
    if (Object* object = Topmost(*canvases[i], forward)) return {object, nullptr, {screen, 0}};

  Hit best;
  const CanvasRenderer* over = nullptr;
  EachRunning<CanvasRenderer>([&](CanvasRenderer& renderer) {
    EachRunning<Camera>([&](Camera& camera) {
      // over changes only with a hit, so a canvas that the ray goes through without touching
      // anything hides nothing behind it.
      if (!camera.layers.Has(renderer.object().Layer()) || (over && !IsDrawnOver(renderer, *over))) return;
      const Ray ray = camera.ScreenRay(screen);
      Object* object = Topmost(*renderer.Get<Canvas>(), ray);
      if (!object) return;
      Vec2 at;
      // Can't fail here: Topmost returned the object because Covers had met its plane with this
      // same ray.
      MeetsPlane(*object, ray, at);
      best = {object, &camera, object->ToWorld({at, 0})};
      over = &renderer;
    });
  });
  return best;
}

}  // namespace engine
