// Getting from one scene to the next.
#include "engine/scene/scenes.h"

#include <chrono>

#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/scene/core.h"
#include "engine/scene/scene_file.h"

namespace engine {
namespace {

// The scene comes into being a little every frame; when it is complete it waits for permission.
class HeldLoad : public BackgroundLoad {
 public:
  explicit HeldLoad(std::unique_ptr<SceneFile> file) : file_(std::move(file)) {}
  // A half-built file gives 0.445; building alone stays below 0.9.
  float Progress() const override { return isDone_ ? 1 : isComplete_ ? 0.9f : 0.89f * file_->Progress(); }
  bool IsDone() const override { return isDone_; }
  void AllowActivation(bool allow) override { isAllowed_ = allow; }

  // Headless runs build the same number of parts every frame, so that a run repeats exactly.
  void Advance(bool isHeadless) {
    using Clock = std::chrono::steady_clock;
    const auto end = Clock::now() + std::chrono::milliseconds(4);
    // The clock is read only between steps, so one long step can overrun the 4 ms.
    for (int steps = 0; !isComplete_ && (isHeadless ? steps < 200 : Clock::now() < end); ++steps) isComplete_ = !file_->Step();
  }
  bool IsAllowed() const { return isAllowed_; }
  bool IsDue() const { return isComplete_ && isAllowed_; }
  std::unique_ptr<Scene> Take() {
    isDone_ = true;
    return file_->Take();
  }

 private:
  std::unique_ptr<SceneFile> file_;
  bool isComplete_ = false, isAllowed_ = false, isDone_ = false;
};

struct Requests {
  std::string scene;  // asked for by Load; the last one counts
  std::vector<std::shared_ptr<HeldLoad>> held;
  bool firstScene = true;
};
Requests& Asked() {
  static auto* asked = new Requests;
  return *asked;
}

// Made on first use, because AT_START registers from static initialisers of other source files,
// whose order isn't fixed.
std::array<std::vector<void (*)()>, 3>& StartWork() {
  static auto* work = new std::array<std::vector<void (*)()>, 3>;
  return *work;
}

}  // namespace

Signal<Scene&, bool> Scenes::onLoaded;
Signal<> Scenes::onUnloaded;

Scene& Scenes::Active() { return SceneCore::Active(); }
Scene& Scenes::Persistent() { return SceneCore::Persistent(); }

bool Scenes::Exists(std::string_view name) {
  // Reads and parses the whole file on every call.
  return !name.empty() && ParseJson(Files::Read(Files::Shipped() / "scenes" / (std::string(name) + ".json")).value_or("")).is_object();
}

// Only notes the name; the change waits for Finish. An unknown name leaves an earlier request
// standing.
void Scenes::Load(std::string_view name) {
  if (Exists(name)) return void(Asked().scene = name);
  Json none;
  ContentFiles::Read("scenes/" + std::string(name) + ".json", none);  // says what is wrong with it
}

std::shared_ptr<BackgroundLoad> Scenes::LoadInBackground(std::string_view name) {
  auto file = SceneFile::Open(std::string(name));
  if (!file) return nullptr;
  // The list holds one share and the caller the other; Advance tells by the count whether the
  // caller has let go.
  return Asked().held.emplace_back(std::make_shared<HeldLoad>(std::move(file)));
}

void SceneChange::MakePersistent() {
  constexpr const char* kScene = "Persistent";
  if (!Scenes::Exists(kScene)) return;
  if (auto file = SceneFile::Open(kScene)) SceneCore::Keep(file->Take());
}

void SceneChange::Advance(bool isHeadless) {
  // A load that was already allowed stays, even when its caller has dropped it.
  std::erase_if(Asked().held, [](auto& load) { return load.use_count() == 1 && !load->IsAllowed(); });  // nobody can allow it any more
  // Each load has its own share: two of them may take 8 ms of a frame.
  for (const auto& load : Asked().held) load->Advance(isHeadless);
}

void SceneChange::Finish() {
  // The request is emptied before activation, so that a Load called by a hook of the new scene is
  // kept for the next Finish.
  if (const std::string name = std::exchange(Asked().scene, {}); !name.empty()) {
    if (auto file = SceneFile::Open(name)) SceneCore::Activate(file->Take());
    // A load that is due in the background waits for a later Finish, even if this file couldn't be
    // opened.
    return;
  }
  auto& held = Asked().held;
  const auto due = std::find_if(held.begin(), held.end(), [](auto& load) { return load->IsDue(); });
  if (due == held.end()) return;
  // Copied and erased before activation: hooks may start another load, which can move the list's
  // elements and leave `due` dangling.
  const auto load = *due;
  held.erase(due);
  SceneCore::Activate(load->Take());
}

// Registered start work stays, as static initialisers don't run a second time.
void SceneChange::ForgetAll() { Asked() = {}; }

bool RegisterStart(StartPhase phase, void (*work)()) {
  StartWork()[static_cast<std::size_t>(phase)].push_back(work);
  // The value only lets a static variable be initialised by the call.
  return true;
}
void SceneChange::RunStart(StartPhase phase) {
  // The exchange lets this phase through once, until ForgetAll sets the flag again.
  if (phase == StartPhase::AfterFirstScene && !std::exchange(Asked().firstScene, false)) return;
  for (auto* work : StartWork()[static_cast<std::size_t>(phase)]) {
    // Caught one by one, so that a failure doesn't keep the rest from running.
    try {
      work();
    } catch (...) {
      LogException("start of the program");
    }
  }
}

// --- a scene's objects -------------------------------------------------------------------------------

std::vector<Ref<Object>> Scene::Roots() const {
  std::vector<Ref<Object>> all;
  for (auto& root : roots_)
    if (root->IsAlive()) all.emplace_back(root.get());
  return all;
}

Object* Scene::Find(std::string_view path) const {
  // With a leading slash the path is looked up from the roots only, without the deeper search.
  if (path.starts_with('/')) return SceneCore::Find(roots_, path.substr(1));
  // A match from the roots wins over one further down; after that the search goes depth first, in
  // child order.
  if (Object* found = SceneCore::Find(roots_, path)) return found;
  const auto below = [&](auto& self, const Object& object) -> Object* {
    if (Object* found = object.Find(path)) return found;
    // A child that is no longer alive is passed over with its whole subtree.
    for (int i = 0; i < object.ChildCount(); ++i)
      if (Object* found = object.Child(i).IsAlive() ? self(self, object.Child(i)) : nullptr) return found;
    return nullptr;
  };
  for (auto& root : roots_)
    if (Object* found = root->IsAlive() ? below(below, *root) : nullptr) return found;
  return nullptr;
}

}  // namespace engine
