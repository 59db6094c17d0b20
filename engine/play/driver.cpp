/*
 * Runs the main loop headless and feeds it pointer, key and text input between frames. Gestures on
 * named objects first find a place on the screen, then go through Press, MoveTo and Release, which
 * each inject one change and play a frame so that the game can react. held_ knows where each
 * pressed finger is, which tells a drag from a mere move and gives the release its place.
 */
#include "engine/play/driver.h"

#include "engine/base/time.h"
#include "engine/draw/camera.h"
#include "engine/draw/renderer.h"
#include "engine/input/inject.h"
#include "engine/physics/physics.h"
#include "engine/ui/canvas.h"

namespace engine {
namespace {

// The middle lies halfway between two opposite corners. Only a canvas in the world needs the
// camera; elsewhere the corners serve as screen places already.
Vec2 MiddleOf(const Rectangle& element) {
  const auto corners = element.WorldCorners();
  const Vec3 middle = (corners[0] + corners[2]) * 0.5f;
  const Canvas* canvas = element.object().GetInParents<Canvas>();
  return canvas && canvas->IsInWorld() ? Vec2(Camera::Main()->WorldToScreen(middle)) : Vec2(middle);
}

// Joins the bounds of all renderers at and below the object. Colliders count only when no renderer
// has bounds, and the object's own position when those have none either.
Vec3 MiddleOf(const Object& object) {
  Box3 seen;
  const auto add = [&](const Box3& bounds) {
    if (!bounds.IsEmpty()) seen.Add(bounds.min), seen.Add(bounds.max);
  };
  for (Renderer* renderer : object.GetAllInChildren<Renderer>()) add(renderer->Bounds());
  if (seen.IsEmpty())
    for (Collider* collider : object.GetAllInChildren<Collider>()) add(collider->Bounds());
  return seen.IsEmpty() ? object.Position() : seen.Center();
}

}  // namespace

Driver::Driver(ProgramOptions options) {
  options.headless = true;
  if (!MainLoop::Start(options)) throw std::runtime_error("the program did not start");
  Frames(1);
}
Driver::~Driver() { MainLoop::Stop(); }

void Driver::Frames(int count) {
  while (count-- > 0) MainLoop::Frame();
}
// A headless frame counts 1/60 second, so half a second is 30 frames, however long they really
// take.
void Driver::Wait(float seconds) { Frames(static_cast<int>(std::lround(seconds * 60))); }
// The condition is asked before the clock, so it is tried once even with atMost 0, and still
// counts when it comes true just at the end.
bool Driver::WaitUntil(const std::function<bool()>& condition, float atMost) {
  for (const double end = Time::Unscaled() + atMost; !condition(); Frames(1))
    if (Time::Unscaled() >= end) return false;
  return true;
}

Object* Driver::Find(const std::string& path) {
  if (Object* found = Scenes::Active().Find(path)) return found;
  return Scenes::Persistent().Find(path);
}

Vec2 Driver::ScreenPlace(const std::string& name) {
  Object* object = Find(name);
  if (!object) throw std::runtime_error("there is no object " + name);
  if (const Rectangle* element = object->Rectangle()) return MiddleOf(*element);
  const Camera* camera = Camera::Main();
  if (!camera) throw std::runtime_error("no camera sees " + name);
  return Vec2(camera->WorldToScreen(MiddleOf(*object)));
}

void Driver::Press(Vec2 screen, int finger) {
  held_[finger] = screen;
  InjectPointer(finger, screen, true);
  Frames(1);
}
void Driver::MoveTo(Vec2 screen, int finger) {
  if (held_.contains(finger)) return Press(screen, finger);
  InjectPointer(finger, screen, false);
  Frames(1);
}
void Driver::Release(int finger) {
  InjectPointer(finger, held_[finger], false);
  held_.erase(finger);
  Frames(1);
}

void Driver::Tap(const std::string& object) { TapAt(ScreenPlace(object)); }
void Driver::TapAt(Vec2 screen) {
  // The finger is down for four frames, one in Press and three of rest, and goes up in the fifth.
  Press(screen);
  Frames(3);  // a quick finger rests on the glass for about that long
  Release();
}

void Driver::Drag(const std::string& from, const std::string& to, float seconds) { DragTo(ScreenPlace(from), ScreenPlace(to), seconds); }
void Driver::DragTo(Vec2 from, Vec2 to, float seconds) {
  Press(from);
  // 0.3 seconds make 18 moves. Even a drag of no length in time gets two, so it passes the halfway
  // point; the last one lands exactly on the goal.
  const int steps = std::max(2, static_cast<int>(std::lround(seconds * 60)));
  for (int i = 1; i <= steps; ++i) MoveTo(Lerp(from, to, static_cast<float>(i) / static_cast<float>(steps)));
  Release();
}

void Driver::PressKey(int key) {
  InjectKey(key, true);
  // Down and up need a frame each, or the game would meet both changes in the same one.
  Frames(1);
  InjectKey(key, false);
  Frames(1);
}
void Driver::Type(const std::string& text) {
  InjectText(text);
  Frames(1);
}

void Driver::Picture(const std::string& file) { MainLoop::SavePicture(file); }

}  // namespace engine
