#pragma once
// Tweens: values that move by themselves, and calls that come later. Everything is started for an owner and ends
// silently with it.
//
//   int id = Tweens::MoveLocal(ball, {0, 2, 0}, 0.5f).SetEase(Ease::OutBounce).OnComplete([this] { Land(); }).Id();
//   Tweens::Call(*this, 3.0f, [this] { Blink(); });
//   Tweens::Move(pet, seat, 0.5f).For(ride);  // who takes the pet off the ride also stops this
//
// The start value is read when the delay is over. The last update delivers exactly the end value, then completion
// runs. Cancelling never calls completion. Completion may start tweens, cancel everything or change the scene.

#include <functional>

#include "engine/base/ease.h"
#include "engine/base/math.h"
#include "engine/base/ref.h"

namespace engine {

class Object;
class AudioSource;
class Camera;

// Names a started tween and sets it up; safe to use after it has ended. Ids are never reused, 0 is none.
class Tween {
 public:
  explicit Tween(int id = 0) : id_(id) {}
  Tween& SetEase(Ease ease);
  Tween& SetEase(const Curve& curve);
  Tween& SetDelay(float seconds);
  Tween& SetLoops(int count);          // each from the start value; completion after the last; -1 = for ever
  Tween& SetPingPong(int count = -1);  // there and back again counts as two
  Tween& SetUnscaled(bool on = true);
  Tween& OnUpdate(std::function<void(float)> update);  // the eased part, or the value of a number tween
  Tween& OnComplete(std::function<void()> done);
  Tween& For(Tracked& owner);  // ends with this one too, not only with what it moves
  int Id() const { return id_; }

 private:
  int id_;
};

struct Tweens {
  // Objects
  static Tween Move(Object& object, Vec3 to, float seconds);
  static Tween MoveTo(Object& object, Object& target, float seconds);  // a moving target is read at every step
  static Tween MoveLocal(Object& object, Vec3 to, float seconds);
  static Tween MoveX(Object& object, float to, float seconds);
  static Tween MoveY(Object& object, float to, float seconds);
  static Tween MoveZ(Object& object, float to, float seconds);
  static Tween MoveLocalX(Object& object, float to, float seconds);
  static Tween MoveLocalY(Object& object, float to, float seconds);
  static Tween MoveLocalZ(Object& object, float to, float seconds);
  static Tween MoveAnchored(Object& element, Vec2 to, float seconds);
  static Tween RotateLocal(Object& object, Vec3 toEuler, float seconds);  // the shortest way
  static Tween RotateEuler(Object& object, Vec3 toEuler, float seconds);  // each angle counted, full turns too
  static Tween Scale(Object& object, Vec3 to, float seconds);
  static Tween Size(Object& element, Vec2 to, float seconds);  // an interface element's rectangle
  // Looks: of the sprite, skeleton, image or text on the object, whichever is there
  static Tween Tint(Object& object, Color to, float seconds);
  static Tween Alpha(Object& object, float to, float seconds);
  static Tween GroupAlpha(Object& element, float to, float seconds);
  // Others
  static Tween Volume(AudioSource& source, float to, float seconds);
  static Tween CameraSize(Camera& camera, float to, float seconds);
  static Tween CameraFieldOfView(Camera& camera, float to, float seconds);
  static Tween Value(Tracked& owner, float from, float to, float seconds, std::function<void(float)> update);
  static Tween Value(Tracked& owner, Vec2 from, Vec2 to, float seconds, std::function<void(Vec2)> update);
  static Tween Call(Tracked& owner, float seconds, std::function<void()> call);

  static bool IsRunning(int id);
  static void Pause(int id);
  static void Resume(int id);
  static void Cancel(int id);
  // A tween counts as an object's when it moves the object, one of its components, or was started for either.
  static bool IsRunning(const Object& object);
  static void Pause(const Object& object);  // cheap and harmless when repeated every frame
  static void Resume(const Object& object);
  static void Cancel(const Object& object);
  static void CancelAll();
  static int RunningCount();
};

}  // namespace engine
