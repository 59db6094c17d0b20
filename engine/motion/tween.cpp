/*
 * Changes places, turns, sizes, colours and single numbers over time. Starting a tween fills a
 * record, gives it the next id and adds it to one shared list, where setters and calls by id look
 * it up. Advancing walks that list: it waits out the delay, reads the start value, eases, writes
 * the value and calls back. Finishing and cancelling only mark a record as ended; marked ones
 * leave the list after the walk and their memory is used again. The list has no lock, so it
 * belongs to the main thread.
 */
#include "engine/motion/tween.h"

#include <cassert>

#include "engine/base/log.h"
#include "engine/base/tasks.h"
#include "engine/base/time.h"
#include "engine/draw/camera.h"
#include "engine/draw/renderer.h"
#include "engine/motion/tweens.h"
#include "engine/scene/core.h"
#include "engine/skeleton/skeleton_player.h"
#include "engine/sound/audio.h"
#include "engine/ui/canvas.h"

namespace engine {
namespace {

// Turn blends rotations, while Angles blends the three Euler numbers. Value, Value2 and Nothing
// write to no object and live by their callbacks alone.
enum class Moves { World, Local, Anchored, Turn, Angles, Scale, Size, Tint, Alpha, Field, Value, Value2, Nothing };

// One tween under way. What it moves is found once, when it is started; `part` tells whether that still
// exists.
struct Running {
  Ref<Tracked> owner, part;
  Object* object = nullptr;  // what is moved, for most kinds
  Ref<Object> follows;       // its place is the end value
  Moves moves = Moves::Nothing;
  glm::bvec3 axes{true, true, true};  // World and Local
  Color* color = nullptr;             // Tint and Alpha: of the part, unless it is a skeleton
  SkeletonPlayer* skeleton = nullptr;
  float* field = nullptr;  // Field: of the part
  Vec4 from{0, 0, 0, 0}, to{0, 0, 0, 0};
  float seconds = 0, delay = 0, time = 0;
  int passes = 1;  // left, with the one under way; below 1 = for ever
  bool pingPong = false, isBackwards = false, isUnscaled = false, isPaused = false, hasBegun = false, hasEnded = false;
  Ease ease = Ease::Linear;
  std::shared_ptr<const Curve> curve;
  std::function<void(float)> onValue, onUpdate;
  std::function<void(Vec2)> onValue2;
  std::function<void()> onComplete;

  // Ask this before following the raw pointers: once the owner or the part is gone, they may lead
  // nowhere. Such a tween is over without its completion being called.
  bool IsRunning() const { return !hasEnded && owner && part; }
};

// Sorted by id, as ids only grow. The object stands here too, so that "everything of this object" is one
// short walk.
struct Slot {
  int id;
  const Object* object;
  // On the heap, so that its address holds while the list grows: a tween being advanced may start
  // others from its callbacks.
  std::unique_ptr<Running> tween;
};
struct All {
  std::vector<Slot> slots;
  std::vector<std::unique_ptr<Running>> spare;  // memory of ended ones, for the next
  int lastId = 0;
};
// Made on first use and never deleted, so it is still there for whatever runs while the program
// exits.
All& Tweening() {
  static auto* all = new All;
  return *all;
}

// Null for an id that is unknown, has ended or has lost its owner, which is why setters and calls
// by id then quietly do nothing.
Running* Find(int id) {
  auto& slots = Tweening().slots;
  const auto at = std::lower_bound(slots.begin(), slots.end(), id, [](const Slot& slot, int id) { return slot.id < id; });
  return at != slots.end() && at->id == id && at->tween->IsRunning() ? at->tween.get() : nullptr;
}
template <class Do>
void EachOf(const Object& object, Do&& work) {
  for (const Slot& slot : Tweening().slots)
    if (slot.object == &object && slot.tween->IsRunning()) work(*slot.tween);
}

// --- values ------------------------------------------------------------------------------------------

Color& ColorOf(const Running& t) { return t.skeleton ? t.skeleton->Pose().color : *t.color; }

Vec4 Read(const Running& t) {
  switch (t.moves) {
    case Moves::World: return Vec4(t.object->Position(), 0);
    case Moves::Local: return Vec4(t.object->LocalPosition(), 0);
    case Moves::Anchored: return Vec4(t.object->Get<Rectangle>()->position, 0, 0);
    case Moves::Size: return Vec4(t.object->Get<Rectangle>()->size, 0, 0);
    case Moves::Turn: {
      const Quat turn = t.object->LocalRotation();
      return {turn.x, turn.y, turn.z, turn.w};
    }
    case Moves::Angles: return Vec4(t.object->LocalEuler(), 0);
    case Moves::Scale: return Vec4(t.object->LocalScale(), 0);
    case Moves::Tint:
    case Moves::Alpha: {
      const Color& color = ColorOf(t);
      return {color.r, color.g, color.b, color.a};
    }
    case Moves::Field: return Vec4(*t.field, 0, 0, 0);
    // These kinds have nothing to read back: the start value was given when the tween was made, so
    // it is kept.
    default: return t.from;
  }
}

// Both ends exactly, not as rounding has them.
Vec4 Between(const Running& t, float part) {
  // The part is not clamped. A curve that rises to 1.1 carries a move from 0 to 10 on to 11.
  if (part == 0) return t.from;
  if (part == 1) return t.to;
  if (t.moves != Moves::Turn) return t.from + (t.to - t.from) * part;
  // Quat takes w first, while the Vec4 holds it last. The blend takes the shorter way round, so
  // from 0 to 270 degrees it turns back by 90; blending Euler numbers would go the long way.
  const Quat turn = glm::slerp(Quat(t.from.w, t.from.x, t.from.y, t.from.z), Quat(t.to.w, t.to.x, t.to.y, t.to.z), part);
  return {turn.x, turn.y, turn.z, turn.w};
}

// An axis that is switched off keeps its present value, not the one at the start, so MoveX and
// MoveY can run on one object at the same time.
Vec3 OnAxes(const Running& t, Vec3 now, Vec3 next) { return glm::mix(now, next, t.axes); }

void Write(Running& t, const Vec4& value) {
  const Vec3 place(value);
  switch (t.moves) {
    case Moves::World: return t.object->SetPosition(OnAxes(t, t.object->Position(), place));
    case Moves::Local: return t.object->SetLocalPosition(OnAxes(t, t.object->LocalPosition(), place));
    case Moves::Anchored: return t.object->Get<Rectangle>()->SetPosition(Vec2(place));
    case Moves::Size: return t.object->Get<Rectangle>()->SetSize(Vec2(place));
    case Moves::Turn: return t.object->SetLocalRotation(Quat(value.w, value.x, value.y, value.z));
    case Moves::Angles: return t.object->SetLocalEuler(place);
    case Moves::Scale: return t.object->SetLocalScale(place);
    case Moves::Tint: return void(ColorOf(t) = {value.x, value.y, value.z, value.w});
    // Only the alpha is written, so the other three numbers of the end value do not matter and
    // red, green and blue stay free for others to change.
    case Moves::Alpha: return void(ColorOf(t).a = value.w);
    case Moves::Field: return void(*t.field = value.x);
    default: return;
  }
}

// --- advancing ---------------------------------------------------------------------------------------

// A callback may replace itself, so it is not in its place while it runs.
template <class Value>
void Tell(Running& t, std::function<void(Value)>& callback, Value value) {
  // Asked before each call, as an earlier callback of the same frame may have cancelled the tween
  // or destroyed its owner.
  if (!callback || !t.IsRunning()) return;
  auto running = std::exchange(callback, nullptr);
  try {
    running(value);
  } catch (...) {
    LogException("update of a tween", t.owner.get());
  }
  // Put back only if no new one was set meanwhile. This also happens after an exception, so a
  // callback that throws is logged and called again in the next frame.
  if (!callback) callback = std::move(running);
}

void Show(Running& t, float part) {
  // Read anew each frame, so the end moves along with the object followed. When that object is
  // gone, its last known place remains the end.
  if (t.follows) t.to = Vec4(t.follows->Position(), 0);
  const Vec4 value = Between(t, part);
  Write(t, value);
  Tell(t, t.onValue, value.x);
  Tell(t, t.onValue2, Vec2(value));
  // The callback gets the current number for a Value tween, and the eased part for all other
  // kinds.
  Tell(t, t.onUpdate, t.moves == Moves::Value ? value.x : part);
}

// Moves on by a time; true when the last pass is over.
bool Pass(Running& t, float seconds) {
  constexpr float kRounding = 1e-5f;  // many small frames must add up to the whole length
  t.time += seconds;
  // One long frame may finish several passes. With 0.5 seconds a pass and 3 passes left, a time of
  // 1.2 leaves 1 pass and a time of 0.2. A count below 1 is never lowered, so it goes on for ever.
  // The tolerance can end a pass a hair early, hence the time is held at 0 or above.
  while (t.time + kRounding >= t.seconds) {
    if (t.passes == 1) return true;
    if (t.passes > 1) --t.passes;
    if (t.pingPong) t.isBackwards = !t.isBackwards;
    t.time = std::max(0.0f, t.time - t.seconds);
    if (t.seconds <= 0) break;  // nothing in no time, for ever: one pass a frame
  }
  return false;
}

void Advance(Running& t) {
  if (t.isPaused) return;
  float seconds = t.isUnscaled ? Time::UnscaledDelta() : Time::Delta();
  if (t.delay > 0) {
    t.delay -= seconds;
    if (t.delay > 1e-5f) return;
    // What the frame has left after the delay goes into the motion: a delay of 0.1 and a frame of
    // 0.16 give 0.06 seconds.
    seconds = std::max(0.0f, -t.delay);
    t.delay = 0;
  }
  // The start value is read only now, after the delay, so a tween that waits sets out from
  // wherever its object has got to by then.
  if (!std::exchange(t.hasBegun, true)) t.from = Read(t);
  const bool isOver = Pass(t, seconds);
  float part = t.seconds > 0 ? t.time / t.seconds : 0;
  // The time may have run past the length, and the last frame must show the end exactly.
  if (isOver) part = 1;
  // Turned round before easing, so the way back runs through the same curve in reverse: a quarter
  // of the way back is eased as 0.75.
  if (t.isBackwards) part = 1 - part;
  Show(t, t.curve ? t.curve->At(part) : Eased(t.ease, part));
  // If a callback cancels the tween in its very last frame, completion is not called.
  if (!isOver || !t.IsRunning()) return;
  t.hasEnded = true;  // before completion runs: whoever asks there is told that nothing runs any more
  if (!t.onComplete) return;
  try {
    // This one can run in its place: the tween has ended, so Find no longer gives it out and
    // nothing can replace the callback while it runs.
    t.onComplete();
  } catch (...) {
    LogException("completion of a tween", t.owner.get());
  }
}

void DropEnded() {
  All& all = Tweening();
  if (std::all_of(all.slots.begin(), all.slots.end(), [](const Slot& slot) { return slot.tween->IsRunning(); })) return;
  const std::size_t before = all.spare.size();
  // The condition also moves each ended record to the spare ones. Their contents are let go only
  // after the erasing, because a captured object on its way out may start a tween and so add to
  // this very list.
  std::erase_if(all.slots, [&](Slot& slot) { return !slot.tween->IsRunning() && (all.spare.push_back(std::move(slot.tween)), true); });
  for (std::size_t i = before; i < all.spare.size(); ++i)
    const Running ended = std::exchange(*all.spare[i], {});  // what it held may start tweens on its way out
}

// --- starting ----------------------------------------------------------------------------------------

Running& Start(Tracked& owner, Moves moves, float seconds, Vec4 to, int& id) {
  assert(Tasks::IsMainThread());
  All& all = Tweening();
  std::unique_ptr<Running> tween;
  if (!all.spare.empty()) tween = std::move(all.spare.back()), all.spare.pop_back();
  // A spare record is cleared here too, as one may be taken before DropEnded has got round to
  // emptying it.
  if (tween) *tween = {};
  else tween = std::make_unique<Running>();
  Running& t = *tween;
  // A component stands for the object it sits on. An owner that is neither component nor object
  // leaves this null, and the calls by object do not find its tween.
  auto* component = dynamic_cast<Component*>(&owner);
  t.object = component ? &component->object() : dynamic_cast<Object*>(&owner);
  t.owner = t.part = &owner;
  t.moves = moves;
  t.seconds = seconds;
  t.to = to;
  id = ++all.lastId;
  all.slots.push_back({id, t.object, std::move(tween)});
  return t;
}
Tween Start(Object& object, Moves moves, Vec3 to, float seconds, glm::bvec3 axes = {true, true, true}) {
  int id;
  Start(object, moves, seconds, Vec4(to, 0), id).axes = axes;
  return Tween(id);
}
Tween StartField(Component& part, float& field, float to, float seconds) {
  int id;
  Start(part, Moves::Field, seconds, Vec4(to, 0, 0, 0), id).field = &field;
  return Tween(id);
}
Tween StartElement(Object& element, Moves moves, Vec2 to, float seconds) {
  auto* rectangle = element.Get<Rectangle>();
  if (!rectangle) {
    Log::Error("Not an interface element", SceneCore::PathOf(element));
    return Tween();
  }
  int id;
  // The part is the rectangle, as Read and Write fetch it without a check; the tween must end when
  // it goes.
  Start(element, moves, seconds, Vec4(to, 0, 0), id).part = rectangle;
  return Tween(id);
}
Tween StartColor(Object& object, Moves moves, Vec4 to, float seconds) {
  auto* sprite = object.Get<SpriteRenderer>();
  auto* skeleton = object.Get<SkeletonPlayer>();
  auto* graphic = object.Get<Graphic>();
  if (!sprite && !skeleton && !graphic) {
    Log::Error("Nothing here has a colour", SceneCore::PathOf(object));
    return Tween();
  }
  int id;
  Running& t = Start(object, moves, seconds, to, id);
  // With several present, the sprite comes first, then the skeleton, then the graphic. The part is
  // the component that holds the colour, so the colour pointer is not used once that component is
  // gone.
  if (sprite) t.part = sprite, t.color = &sprite->color;
  else if (skeleton) t.part = dynamic_cast<Component*>(skeleton), t.skeleton = skeleton;
  else t.part = graphic, t.color = &graphic->color;
  return Tween(id);
}

}  // namespace

void TweenCore::Advance() {
  auto& slots = Tweening().slots;
  // Goes by index, since a tween started in a callback may move the list in memory. Nothing is
  // taken out during the walk, so the indexes hold.
  for (std::size_t i = 0, end = slots.size(); i < end; ++i)  // what starts meanwhile begins in the next frame
    if (Running& tween = *slots[i].tween; tween.IsRunning()) engine::Advance(tween);
  DropEnded();
}

// --- Tween -------------------------------------------------------------------------------------------

Tween& Tween::SetEase(Ease ease) {
  // The curve is dropped because Advance prefers it to the named ease.
  if (Running* t = Find(id_)) t->ease = ease, t->curve = nullptr;
  return *this;
}
Tween& Tween::SetEase(const Curve& curve) {
  // An empty curve is ignored and the earlier easing stays. The tween keeps a copy, so the
  // caller's curve may go away.
  if (Running* t = Find(id_); t && !curve.keys.empty()) t->curve = std::make_shared<Curve>(curve);
  return *this;
}
Tween& Tween::SetDelay(float seconds) {
  // Waited out once before the first pass, not between passes.
  if (Running* t = Find(id_)) t->delay = seconds;
  return *this;
}
Tween& Tween::SetLoops(int count) {
  // In the record 0 would mean for ever, so it is taken as a single pass here; a negative count
  // does run for ever.
  if (Running* t = Find(id_)) t->passes = count == 0 ? 1 : count;
  return *this;
}
Tween& Tween::SetPingPong(int count) {
  // Each way counts as a pass: 2 goes there and back, 1 only there.
  if (Running* t = Find(id_)) t->passes = count == 0 ? 1 : count, t->pingPong = true;
  return *this;
}
Tween& Tween::SetUnscaled(bool on) {
  if (Running* t = Find(id_)) t->isUnscaled = on;
  return *this;
}
Tween& Tween::OnUpdate(std::function<void(float)> update) {
  if (Running* t = Find(id_)) t->onUpdate = std::move(update);
  return *this;
}
Tween& Tween::OnComplete(std::function<void()> done) {
  if (Running* t = Find(id_)) t->onComplete = std::move(done);
  return *this;
}

Tween& Tween::For(Tracked& owner) {
  // Changes only whose life the tween depends on. Calls by object still find it under the object
  // it was started for.
  if (Running* t = Find(id_)) t->owner = &owner;
  return *this;
}

// --- Tweens ------------------------------------------------------------------------------------------

Tween Tweens::Move(Object& object, Vec3 to, float seconds) { return Start(object, Moves::World, to, seconds); }
Tween Tweens::MoveTo(Object& object, Object& target, float seconds) {
  const Tween tween = Start(object, Moves::World, target.Position(), seconds);
  // The place given at the start is only a first value: from here on Show reads the target's place
  // each frame.
  if (Running* t = Find(tween.Id())) t->follows = &target;
  return tween;
}
Tween Tweens::MoveLocal(Object& object, Vec3 to, float seconds) { return Start(object, Moves::Local, to, seconds); }
Tween Tweens::MoveX(Object& object, float to, float seconds) {
  // The number is put on all three axes, and the mask lets only x through.
  return Start(object, Moves::World, Vec3(to), seconds, {true, false, false});
}
Tween Tweens::MoveY(Object& object, float to, float seconds) {
  return Start(object, Moves::World, Vec3(to), seconds, {false, true, false});
}
Tween Tweens::MoveZ(Object& object, float to, float seconds) {
  return Start(object, Moves::World, Vec3(to), seconds, {false, false, true});
}
Tween Tweens::MoveLocalX(Object& object, float to, float seconds) {
  return Start(object, Moves::Local, Vec3(to), seconds, {true, false, false});
}
Tween Tweens::MoveLocalY(Object& object, float to, float seconds) {
  return Start(object, Moves::Local, Vec3(to), seconds, {false, true, false});
}
Tween Tweens::MoveLocalZ(Object& object, float to, float seconds) {
  return Start(object, Moves::Local, Vec3(to), seconds, {false, false, true});
}
Tween Tweens::MoveAnchored(Object& element, Vec2 to, float seconds) { return StartElement(element, Moves::Anchored, to, seconds); }
Tween Tweens::RotateLocal(Object& object, Vec3 toEuler, float seconds) {
  const Quat turn = FromEuler(toEuler);
  int id;
  Start(object, Moves::Turn, seconds, {turn.x, turn.y, turn.z, turn.w}, id);
  return Tween(id);
}
Tween Tweens::RotateEuler(Object& object, Vec3 toEuler, float seconds) { return Start(object, Moves::Angles, toEuler, seconds); }
Tween Tweens::Scale(Object& object, Vec3 to, float seconds) { return Start(object, Moves::Scale, to, seconds); }
Tween Tweens::Size(Object& element, Vec2 to, float seconds) { return StartElement(element, Moves::Size, to, seconds); }

Tween Tweens::Tint(Object& object, Color to, float seconds) { return StartColor(object, Moves::Tint, {to.r, to.g, to.b, to.a}, seconds); }
Tween Tweens::Alpha(Object& object, float to, float seconds) { return StartColor(object, Moves::Alpha, Vec4(to), seconds); }
Tween Tweens::GroupAlpha(Object& element, float to, float seconds) {
  if (Group* group = element.Get<Group>()) return StartField(*group, group->alpha, to, seconds);
  Log::Error("There is no group here", SceneCore::PathOf(element));
  return Tween();
}

Tween Tweens::Volume(AudioSource& source, float to, float seconds) { return StartField(source, source.volume, to, seconds); }
Tween Tweens::CameraSize(Camera& camera, float to, float seconds) { return StartField(camera, camera.size, to, seconds); }
Tween Tweens::CameraFieldOfView(Camera& camera, float to, float seconds) { return StartField(camera, camera.fieldOfView, to, seconds); }
Tween Tweens::Value(Tracked& owner, float from, float to, float seconds, std::function<void(float)> update) {
  int id;
  Running& t = Start(owner, Moves::Value, seconds, Vec4(to, 0, 0, 0), id);
  // Set after Start, which clears the record; Read later hands this value back instead of looking
  // at an object.
  t.from.x = from;
  t.onValue = std::move(update);
  return Tween(id);
}
Tween Tweens::Value(Tracked& owner, Vec2 from, Vec2 to, float seconds, std::function<void(Vec2)> update) {
  int id;
  Running& t = Start(owner, Moves::Value2, seconds, Vec4(to, 0, 0), id);
  t.from = Vec4(from, 0, 0);
  t.onValue2 = std::move(update);
  return Tween(id);
}
Tween Tweens::Call(Tracked& owner, float seconds, std::function<void()> call) {
  int id;
  // A plain timer: nothing moves, and the call is the completion. It does not come if the owner is
  // gone or the tween is cancelled before the time is up.
  Start(owner, Moves::Nothing, seconds, Vec4(0), id).onComplete = std::move(call);
  return Tween(id);
}

bool Tweens::IsRunning(int id) { return Find(id); }
void Tweens::Pause(int id) {
  if (Running* t = Find(id)) t->isPaused = true;
}
void Tweens::Resume(int id) {
  if (Running* t = Find(id)) t->isPaused = false;
}
void Tweens::Cancel(int id) {
  // Only a mark, so it may be called from within a callback of the same tween. What was moved
  // stays where it is, and completion is not called.
  if (Running* t = Find(id)) t->hasEnded = true;
}
bool Tweens::IsRunning(const Object& object) {
  // A paused tween still counts as running.
  bool isRunning = false;
  EachOf(object, [&](Running&) { isRunning = true; });
  return isRunning;
}
void Tweens::Pause(const Object& object) {
  EachOf(object, [](Running& t) { t.isPaused = true; });
}
void Tweens::Resume(const Object& object) {
  EachOf(object, [](Running& t) { t.isPaused = false; });
}
void Tweens::Cancel(const Object& object) {
  EachOf(object, [](Running& t) { t.hasEnded = true; });
}
void Tweens::CancelAll() {
  for (const Slot& slot : Tweening().slots) slot.tween->hasEnded = true;
}
int Tweens::RunningCount() {
  const auto& slots = Tweening().slots;
  // Ended ones can stay in the list until the next advance, so its size would be too high.
  return static_cast<int>(std::count_if(slots.begin(), slots.end(), [](const Slot& slot) { return slot.tween->IsRunning(); }));
}

}  // namespace engine
