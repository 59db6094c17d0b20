#pragma once
// Scenes: which one is active, and how to get to the next.

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/signal.h"
#include "engine/scene/object.h"

namespace engine {

class Scene {
 public:
  const std::string& Name() const { return name_; }
  bool IsPersistent() const { return persistent_; }
  std::vector<Ref<Object>> Roots() const;
  Object* Find(std::string_view path) const;  // "Root/Child"; a single name is searched in the whole tree
  template <class T>
  T* Get(bool hidden = false) const {
    for (auto& root : roots_)
      if (T* found = root->GetInChildren<T>(hidden)) return found;
    return nullptr;
  }
  template <class T>
  std::vector<T*> GetAll(bool hidden = false) const {
    std::vector<T*> all;
    for (auto& root : roots_) root->EachBelow<T>(hidden, [&](T* one) { return all.push_back(one), false; });
    return all;
  }

 private:
  friend class Object;
  friend class SceneCore;
  enum class State { Asleep, Awake, Ending };  // hooks run only in an awake scene
  std::string name_;
  bool persistent_ = false;
  State state_ = State::Asleep;
  std::vector<std::unique_ptr<Object>> roots_;
};

// A load that waits for permission: Progress rises to 0.9 and stays there until AllowActivation(true).
class BackgroundLoad {
 public:
  virtual ~BackgroundLoad() = default;
  virtual float Progress() const = 0;  // 0..1
  virtual bool IsDone() const = 0;
  virtual void AllowActivation(bool allow) = 0;
};

struct Scenes {
  static Scene& Active();
  static Scene& Persistent();  // scenes/Persistent.json, and what was kept since: lives as long as the program
  // At the end of the frame: old objects are disabled and ended -> new creation hooks -> onLoaded -> first runs.
  // The active scene's name stays the old one until then. An unknown name is logged and changes nothing.
  static void Load(std::string_view name);
  static std::shared_ptr<BackgroundLoad> LoadInBackground(std::string_view name);  // none for an unknown name
  static bool Exists(std::string_view name);  // and can be read: who asks first never waits for a scene that doesn't come
  // Raised after the new scene's creation and enable hooks, before its first runs. `added` tells a scene that
  // came beside the others from one that replaced them.
  static Signal<Scene&, bool /*added*/> onLoaded;
  // For static state that must not outlive a scene: raised after the old objects are gone.
  static Signal<> onUnloaded;

  // All components of a type in the active and the persistent scene.
  template <class T>
  static std::vector<T*> GetAll(bool hidden = false) {
    auto all = Persistent().GetAll<T>(hidden);
    for (T* one : Active().GetAll<T>(hidden)) all.push_back(one);
    return all;
  }
};

// Work to be registered when the program is loaded, in three phases; nothing may depend on order within one.
//   AT_START(BeforeFirstScene, [] { ... });
enum class StartPhase { ProgramStart, BeforeFirstScene, AfterFirstScene };
bool RegisterStart(StartPhase phase, void (*work)());
#define AT_START(phase, ...) \
  [[maybe_unused]] static const bool ENGINE_JOIN(atStart_, __COUNTER__) = ::engine::RegisterStart(::engine::StartPhase::phase, __VA_ARGS__)

}  // namespace engine
