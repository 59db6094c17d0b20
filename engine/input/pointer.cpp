#include "engine/input/pointer.h"

#include <array>

#include "engine/base/stages.h"
#include "engine/base/time.h"
#include "engine/draw/camera.h"
#include "engine/input/hit.h"
#include "engine/input/keys.h"
#include "engine/scene/registry.h"

namespace engine {
namespace {

// Hooks that make a component the one an event is for.
constexpr unsigned kPress = Component::kPointerDown | Component::kPointerUp;
constexpr unsigned kAnyDrag = Component::kPotentialDrag | Component::kBeginDrag | Component::kDrag | Component::kEndDrag;
constexpr unsigned kHover = Component::kPointerEnter | Component::kPointerExit;

using Hook = void (Component::*)(PointerEvent&);

// A press becomes a drag once the finger has moved this part of the screen's height. It may still be a tap.
constexpr float kDragStart = 0.01f;

Object* HandlerOf(Object* from, unsigned hooks) {
  for (Object* at = from; at; at = at->Parent())
    for (auto& component : at->Components())
      if (component->IsRunning() && (component->Type().hooks & hooks)) return at;
  return nullptr;
}

// Calls a hook on all components of an object. What ends a press reaches hidden ones too: whoever got the beginning
// must get the end.
void Send(const Ref<Object>& to, unsigned bit, Hook hook, PointerEvent& event, bool hiddenToo = false) {
  if (!to) return;
  std::vector<Ref<Component>> handlers;
  for (auto& component : to->Components())
    if ((component->Type().hooks & bit) && component->IsAlive() && (hiddenToo || component->IsRunning()))
      handlers.emplace_back(component.get());
  for (const Ref<Component>& one : handlers) {
    if (!one || (!hiddenToo && !one->IsRunning())) continue;
    try {
      (one.get()->*hook)(event);
    } catch (...) {
      LogException("pointer", one.get());
    }
  }
}

// How fast a finger goes. One frame tells little, and one that has rested for a moment pushes nothing: the last tenth of a second
// counts, in frames of any length.
class Swing {
 public:
  void Begin() { steps_ = {Step{steps_[0].seconds}}; }
  void NextFrame(float seconds) {
    std::rotate(steps_.begin(), steps_.end() - 1, steps_.end());
    steps_[0] = {seconds};
  }
  void Go(Vec2 way) { steps_[0].way += way; }
  Vec2 Speed() const {
    constexpr float kCounts = 0.1f;
    Vec2 way(0);
    float seconds = 0;
    for (const Step& step : steps_) {
      if (&step == &steps_[0] && step.way == Vec2(0)) continue;  // it may only just be lifting
      if (seconds + step.seconds / 2 > kCounts) break;
      way += step.way, seconds += step.seconds;
    }
    return seconds > 0 ? way / seconds : Vec2(0);
  }

 private:
  struct Step {
    float seconds = 0;
    Vec2 way{0, 0};
  };
  std::array<Step, 8> steps_;
};

// One finger, or the mouse: a press from down to up, and what it hovers over.
class Finger {
 public:
  explicit Finger(int number) { event.id = number == 0 ? -1 : number; }

  void Take(const DeviceEvent& device) {
    switch (device.kind) {
      case DeviceEvent::Down: return Press(device.position);
      case DeviceEvent::Move: return Move(device.position);
      default: return Lift(device.position, device.hovers);
    }
  }

  // Once a frame: things come, go and move under a resting finger.
  void Refresh() {
    if (!present_) event.target = nullptr;
    swing_.NextFrame(Time::UnscaledDelta());
    if (down_) event.speed = swing_.Speed();
    if (down_ && event.pressed && !event.pressed->IsActiveInHierarchy()) Release(false);
    if (down_ && event.dragging && event.dragged && !event.dragged->IsActiveInHierarchy()) EndDrag();
    if (present_) LookUnder();
  }

  void Release(bool mayClick) {
    if (!down_) return;
    down_ = false;
    EndDrag();
    if (!mayClick) event.way = kInfinity, event.mayRoam = false;  // broken off
    const Ref<Object> click = event.IsTap() ? click_ : nullptr;
    const bool isThere = click && HandlerOf(event.target.get(), Component::kPointerClick) == click.get();
    const bool hasWalkedOn = inWorld_ && (!event.target || event.camera);  // from under a finger that held still
    Send(event.pressed, Component::kPointerUp, &Component::OnPointerUp, event, true);
    if (isThere || hasWalkedOn) Send(click, Component::kPointerClick, &Component::OnPointerClick, event);
    event.pressed = event.dragged = click_ = nullptr;
  }

  // The event tells until the next frame what was under the finger.
  void Leave() {
    present_ = false;
    Hover(nullptr);
  }

  PointerEvent event;

 private:
  void Press(Vec2 position) {
    Release(false);
    present_ = true;
    MoveTo(position);
    event.delta = event.speed = {0, 0};
    event.pressPosition = delivered_ = position;
    event.pressTime = Time::Unscaled();
    event.way = 0;
    event.dragging = false;
    swing_.Begin();
    down_ = true;
    LookUnder();
    const Ref<Object> target = event.target;  // handlers may destroy it
    click_ = HandlerOf(target.get(), Component::kPointerClick);
    event.pressed = HandlerOf(target.get(), kPress);
    if (!event.pressed) event.pressed = click_;
    event.dragged = HandlerOf(target.get(), kAnyDrag);
    inWorld_ = event.camera != nullptr;
    event.mayRoam = click_ && !inWorld_ && (!event.dragged || event.dragged == click_);
    Send(event.pressed, Component::kPointerDown, &Component::OnPointerDown, event);
    Send(event.dragged, Component::kPotentialDrag, &Component::OnPotentialDrag, event);
  }

  void Move(Vec2 position) {
    present_ = true;
    MoveTo(position);
    LookUnder();
    if (!down_ || !event.dragged) return;
    if (!event.dragging) {
      if (glm::distance(position, event.pressPosition) <= kDragStart * Screen::Size().y) return;
      BeginDrag();
    }
    Send(event.dragged, Component::kDrag, &Component::OnDrag, event);
    delivered_ = position;
  }

  void BeginDrag() {
    event.dragging = true;
    for (int handedOn = 0; handedOn < 8; ++handedOn) {  // from a scroll view to the one around it
      const Ref<Object> asked = event.dragged;
      Send(asked, Component::kBeginDrag, &Component::OnBeginDrag, event);
      if (event.dragged == asked) return;
      Send(asked, Component::kEndDrag, &Component::OnEndDrag, event, true);
    }
  }

  void EndDrag() {
    if (!event.dragging) return;
    Send(event.dragged, Component::kEndDrag, &Component::OnEndDrag, event, true);
    event.dragging = false;
    event.dragged = nullptr;
  }

  void Lift(Vec2 position, bool hovers) {
    if (position != event.position) Move(position);
    LookUnder();
    Release(true);
    if (!hovers) Leave();
  }

  // The distance counts from the last event that the dragged object got, so that nothing is lost at the start.
  void MoveTo(Vec2 position) {
    if (down_) Measure(position);
    else delivered_ = event.position;
    event.position = position;
    event.delta = position - delivered_;
  }

  void Measure(Vec2 position) {
    event.way = std::max(event.way, glm::distance(position, event.pressPosition) / Screen::Size().y);
    swing_.Go(position - event.position);
    event.speed = swing_.Speed();
  }

  void LookUnder() {
    Hit hit = HitInterface(event.position);
    // An idle mouse is not worth a ray in every frame.
    const bool sameWorld = !event.target || (event.camera && event.target->IsActiveInHierarchy());
    if (!hit.object && !down_ && event.position == looked_ && sameWorld) return;
    looked_ = event.position;
    if (!hit.object) hit = HitWorld(event.position);
    Enter(hit);
  }

  void Enter(const Hit& hit) {
    event.target = hit.object;
    event.camera = hit.camera;
    event.worldPosition = hit.point;
    Hover(hit.object);
  }

  void Hover(Object* over) {
    const Ref<Object> next = HandlerOf(over, kHover);
    if (entered_ == next) return;
    Send(std::exchange(entered_, next), Component::kPointerExit, &Component::OnPointerExit, event, true);
    Send(entered_, Component::kPointerEnter, &Component::OnPointerEnter, event);
  }

  bool down_ = false, present_ = false, inWorld_ = false;  // inWorld_: what was pressed
  Vec2 delivered_{0, 0}, looked_{-1, -1};
  Swing swing_;
  Ref<Object> click_, entered_;
};

std::vector<std::unique_ptr<Finger>>& Fingers() {
  static std::vector<std::unique_ptr<Finger>> fingers;
  return fingers;
}
Finger& FingerOf(int number) {
  auto& fingers = Fingers();
  while (static_cast<int>(fingers.size()) <= number) fingers.push_back(std::make_unique<Finger>(static_cast<int>(fingers.size())));
  return *fingers[static_cast<std::size_t>(number)];
}

std::vector<Touch> touches;  // first those on the screen, then those lifted in this frame

Touch* TouchOf(int id) {
  for (Touch& touch : touches)
    if (touch.id == id && !touch.ended) return &touch;
  return nullptr;
}

void BeginTouches() {
  std::erase_if(touches, [](const Touch& touch) { return touch.ended; });
  for (Touch& touch : touches) touch.began = false, touch.delta = {0, 0};
}

void TakeTouch(const DeviceEvent& event) {
  Touch* touch = TouchOf(event.finger);
  if (event.kind == DeviceEvent::Down && touch) *touch = {event.finger, event.position, {0, 0}, true, false};  // its end got lost
  if (event.kind == DeviceEvent::Down && !touch) {
    const auto behind = std::find_if(touches.begin(), touches.end(), [](const Touch& t) { return t.ended; });
    touches.insert(behind, {event.finger, event.position, {0, 0}, true, false});
  } else if (touch && event.kind != DeviceEvent::Down) {
    touch->delta += event.position - touch->position;
    touch->position = event.position;
    if (event.kind != DeviceEvent::Up) return;
    touch->ended = true;
    std::stable_partition(touches.begin(), touches.end(), [](const Touch& t) { return !t.ended; });
  }
}

void ReleaseAll() {
  for (Touch& touch : touches) touch.ended = true;
  for (std::size_t i = 0; i < Fingers().size(); ++i) Fingers()[i]->Release(false);
  ReleaseKeys();
}

void RunInput() {
  BeginTouches();
  BeginKeys();
  for (std::size_t i = 0; i < Fingers().size(); ++i) Fingers()[i]->Refresh();
  for (const DeviceEvent& event : Devices::Take()) {
    if (event.kind == DeviceEvent::ReleaseAll) {
      ReleaseAll();
    } else if (event.kind >= DeviceEvent::KeyDown) {
      TakeKeyEvent(event);
    } else {
      TakeTouch(event);
      FingerOf(event.finger).Take(event);
    }
  }
}

AT_STAGE(Input, 0, RunInput);
AT_MOMENT(Paused, ReleaseAll);
AT_MOMENT(Stop, [] {
  Devices::Take();
  touches.clear();
  Fingers().clear();
  ReleaseKeys();
});

}  // namespace

bool PointerEvent::IsTap(float longest) const { return (mayRoam || way <= kTapWay) && Time::Unscaled() - pressTime <= longest; }

const std::vector<Touch>& Pointer::Touches() { return touches; }
int Pointer::TouchCount() {
  return static_cast<int>(std::count_if(touches.begin(), touches.end(), [](const Touch& t) { return !t.ended; }));
}
bool Pointer::IsDown() { return TouchCount() > 0; }
const PointerEvent& Pointer::Event(int id) { return FingerOf(std::max(id, 0)).event; }
bool Pointer::IsOverInterface(int id) { return Event(id).target && !Event(id).camera; }

}  // namespace engine
