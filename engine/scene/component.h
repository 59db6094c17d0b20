#pragma once
// Component: a piece of behaviour on a scene object.
//
// A class overrides the hooks it needs and pays only for those. Hooks run in this order: every OnCreated
// of a scene, then every OnEnabled, then, before the object's first frame step, OnFirstRun. Authored
// fields are in place before any hook. Constructors must leave a usable component, because operations
// of an object that has not been active yet may be called.
//
//   class Spinner : public engine::Component {
//    public:
//     float speed = 90;
//     FIELDS(speed)
//     void OnFrame() override { object().SetLocalEuler(object().LocalEuler() + Vec3(0, 0, speed * Time::Delta())); }
//     void Stop() { speed = 0; }
//   };
//   REGISTER_COMPONENT(Spinner).Operation("Stop", &Spinner::Stop);   // in the .cpp file

#include <string>
#include <vector>

#include "engine/base/fields.h"
#include "engine/base/ref.h"
#include "engine/scene/routine.h"

namespace engine {

class Object;
class Collider;
class Collider2D;
struct PointerEvent;
struct Contact;
struct Contact2D;
struct ComponentType;

class Component : public Tracked {
 public:
  Component() = default;
  Component(const Component&) = delete;
  Component& operator=(const Component&) = delete;

  Object& object() const { return *object_; }
  const std::string& Name() const;  // the object's
  template <class T>
  T* Get() const;  // another component of the same object

  // The component's own switch, and whether its hooks run at all (own switch and active in hierarchy).
  bool IsEnabled() const { return enabled_; }
  void SetEnabled(bool on);
  bool IsRunning() const;

  // Routines end silently with the component and when its object is hidden. An object that is not shown yet may start one.
  RoutineHandle StartRoutine(Routine routine);
  void StopRoutines();

  // --- hooks ---------------------------------------------------------------------------------
  virtual void OnCreated() {}
  virtual void OnEnabled() {}
  virtual void OnFirstRun() {}
  virtual void OnFrame() {}
  virtual void OnLateFrame() {}
  virtual void OnPhysicsStep() {}  // covers Time::kPhysicsStep of game time
  virtual void OnDisabled() {}
  virtual void OnEnded() {}
  virtual void OnDestroying() {}  // somebody destroys it, and all is still there: what shall live on moves out now
  virtual void OnAppPaused(bool paused) {}
  virtual void OnAppQuit() {}

  // Pointer: see engine/input/pointer.h. An event climbs to the nearest object that handles it.
  virtual void OnPointerDown(PointerEvent&) {}
  virtual void OnPointerUp(PointerEvent&) {}
  virtual void OnPointerClick(PointerEvent&) {}
  virtual void OnPointerEnter(PointerEvent&) {}
  virtual void OnPointerExit(PointerEvent&) {}
  virtual void OnPotentialDrag(PointerEvent&) {}
  virtual void OnBeginDrag(PointerEvent&) {}
  virtual void OnDrag(PointerEvent&) {}
  virtual void OnEndDrag(PointerEvent&) {}

  // Physics: delivered after the step, to components on the collider's object and on its body's object.
  virtual void OnTriggerEnter(Collider& other) {}
  virtual void OnTriggerStay(Collider& other) {}  // on every physics step
  virtual void OnTriggerExit(Collider& other) {}
  virtual void OnContactBegin(const Contact&) {}
  virtual void OnContactEnd(const Contact&) {}
  virtual void OnTriggerEnter2D(Collider2D& other) {}
  virtual void OnTriggerExit2D(Collider2D& other) {}
  virtual void OnContactBegin2D(const Contact2D&) {}
  virtual void OnContactEnd2D(const Contact2D&) {}

  // Bits of the hooks above, in their order; a registered type knows which ones it overrides.
  enum Hook : unsigned {
    kCreated = 1u << 0,
    kEnabled = 1u << 1,
    kFirstRun = 1u << 2,
    kFrame = 1u << 3,
    kLateFrame = 1u << 4,
    kPhysicsStep = 1u << 5,
    kDisabled = 1u << 6,
    kEnded = 1u << 7,
    kAppPaused = 1u << 8,
    kAppQuit = 1u << 9,
    kPointerDown = 1u << 10,
    kPointerUp = 1u << 11,
    kPointerClick = 1u << 12,
    kPointerEnter = 1u << 13,
    kPointerExit = 1u << 14,
    kPotentialDrag = 1u << 15,
    kBeginDrag = 1u << 16,
    kDrag = 1u << 17,
    kEndDrag = 1u << 18,
    kTriggerEnter = 1u << 19,
    kTriggerStay = 1u << 20,
    kTriggerExit = 1u << 21,
    kContactBegin = 1u << 22,
    kContactEnd = 1u << 23,
    kContactBegin2D = 1u << 24,
    kContactEnd2D = 1u << 25,
    kDestroying = 1u << 26,
    kTriggerEnter2D = 1u << 27,
    kTriggerExit2D = 1u << 28,
  };
  const ComponentType& Type() const { return *type_; }
  bool Has(Hook hook) const;

 private:
  friend class Object;
  friend class SceneCore;  // engine/scene/core.h: life cycle and frame order
  friend class RunningList;
  Object* object_ = nullptr;
  const ComponentType* type_ = nullptr;
  bool enabled_ = true;
  // Life cycle marks, kept by SceneCore; listed_: in the lists of what runs every frame.
  bool created_ = false, running_ = false, ranFirst_ = false, leaving_ = false, ended_ = false, listed_ = false;
};

}  // namespace engine
