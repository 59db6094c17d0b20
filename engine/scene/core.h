#pragma once
// SceneCore: the life cycle of objects and components, and the steps of a frame that run their hooks.
//
// Two rules keep it sound whatever hooks do. First, memory is freed only in Sweep, at the end of a frame,
// when no hook is under way; so a list of components gathered before a round of hooks stays valid during it,
// and each entry is asked for its state when its turn comes. Second, everything that changes whether an
// object is shown goes through Refresh, which compares what should be with what is.

#include <memory>
#include <vector>

#include "engine/base/signal.h"
#include "engine/scene/object.h"
#include "engine/scene/scene.h"

namespace engine {

class RunningList;

class SceneCore {
 public:
  // --- making things: nothing runs before Refresh --------------------------------------------------
  static Object& Make(std::string name, Object* parent, Scene* scene = nullptr);
  static Component& Attach(Object& object, const ComponentType& type);
  // To another parent, or to the root of a scene; hooks run when that shows or hides it.
  static void Move(Object& object, Object* parent, Scene* scene, bool keepWorldPlace);
  // Brings active-in-hierarchy up to date from here down and runs the hooks of all that changed.
  static void Refresh(Object& root);
  static void Refresh(Component& component);

  // --- ending things -------------------------------------------------------------------------------
  static void Doom(Object& object);  // ends in the next Sweep
  static void Doom(Component& component);
  static void EndNow(Object& object);
  // Ends what is doomed, then frees all that has ended. Only while no hook runs.
  static void Sweep();

  // --- a frame -------------------------------------------------------------------------------------
  static void FirstRuns();
  static void PhysicsSteps();
  static void Frames();
  static void LateFrames();
  static void AppPaused(bool paused);
  static void AppQuit();

  // --- scenes --------------------------------------------------------------------------------------
  static Scene& Active();
  static Scene& Persistent();
  // The active scene ends and this one begins, up to its first runs.
  static void Activate(std::unique_ptr<Scene> scene);
  static void Keep(std::unique_ptr<Scene> scene);  // as the persistent one, before any other
  static std::unique_ptr<Scene> MakeScene(std::string name);
  static void EndAll();  // both scenes; then everything is as at program start

  static Object* Find(const std::vector<std::unique_ptr<Object>>& among, std::string_view path);
  static std::vector<std::unique_ptr<Object>>& Siblings(const Object& object);
  static const std::vector<std::unique_ptr<Object>>& RootsOf(const Object& object) { return SceneOf(object)->roots_; }
  static std::string PathOf(const Object& object);
  static std::string Describe(const Tracked& owner);  // for the log
  static Scene* SceneOf(const Object& object);

 private:
  friend class Object;
  friend class RunningList;
  static void Show(Object& object, bool shown, std::vector<Component*>& changed);
  static void Awaken(Scene& scene);  // its creation hooks run
  static void Start(std::vector<Component*>& components);
  static void Stop(const std::vector<Component*>& components);
  static void EnableIfDue(Component& component);
  static void DisableIfDue(Component& component);
  static void Announce(Object& object);  // that it will be destroyed
  static void Announce(Component& component);
  static void Forget(Object& object);
  static void RunEnd(Object& object);
  static void End(Scene& scene);
  static void EndActive();
  static void Detach(Object& object);
  static void SortByPriority(std::vector<Component*>& components);
  static void DropFirstRuns();  // of what has ended
  template <class Step>
  static void EachStep(RunningList& list, const char* name, Step&& step);
};

// Runs a hook; what it throws is logged and everything else goes on.
template <class Hook>
void CallHook(Component& component, const char* name, Hook&& hook) {
  try {
    hook(component);
  } catch (...) {
    LogException(name, &component);
  }
}

}  // namespace engine
