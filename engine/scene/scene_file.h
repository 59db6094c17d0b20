#pragma once
// SceneFile: a scene on its way from its file into objects. It is built object by object, so that a load in
// the background takes a little of each frame; no hook runs before the scene is activated.
//
// First all objects and components of the file are made, then the authored fields are read: by then
// everything that a reference may name exists.

#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/base/json.h"
#include "engine/scene/scene.h"

namespace engine {

// An object that began as a template keeps its name under this key, so that a mistake can be found in its file.
constexpr const char* kMadeFrom = "madeFrom";

// Makes objects out of one piece of content. The content must outlive it.
class Builder {
 public:
  explicit Builder(std::string file) : file_(std::move(file)) {}
  void Add(const Json& object, Object* parent, Scene* scene);
  bool Step();  // false when all is done
  void Finish();
  int StepsDone() const { return done_; }
  Object* First() const { return first_; }
  inline static bool checksNames = false;  // --check-content: also asks for needed fields, and what ComponentType::check knows
  bool standsAlone = false;                // a template without its scene, to be checked: what it refers to outside is not known

 private:
  struct Planned {
    const Json* content;
    Object* parent;
    Scene* scene;
  };
  struct Unread {
    Component* component;
    const Json* fields;
  };
  void CheckNames();
  void Make(const Planned& planned);
  void MakeComponents(Object& object, const Json& components, ReadContext& context);
  void MakeComponent(Object& object, const std::string& type, const Json& fields, ReadContext& context);

  std::string file_;
  Object* first_ = nullptr;
  std::unordered_map<const Object*, const std::string*> templates_;  // that objects were made from, for messages
  std::vector<Planned> planned_;  // last one first
  std::vector<Unread> unread_;
  std::size_t read_ = 0;
  int done_ = 0;
};

class SceneFile {
 public:
  static std::unique_ptr<SceneFile> Open(const std::string& name);  // none, and a log line, when missing or damaged
  bool Step() { return builder_.Step(); }
  float Progress() const;         // about: how much of the file has been built
  std::unique_ptr<Scene> Take();  // builds what is left
  ~SceneFile();

 private:
  explicit SceneFile(std::string name, Json content);
  Json content_;
  int steps_ = 0;
  std::unique_ptr<Scene> scene_;
  Builder builder_;
};

// Files below the shipped folder, read and with all templates worked in; a problem is logged with its place.
struct ContentFiles {
  static bool Read(const std::string& file, Json& out);                  // "scenes/DogRoom.json"
  static std::shared_ptr<const Json> Template(const std::string& name);  // kept after the first use
  static void ForgetAll();  // the shipped folder may have changed
};

}  // namespace engine
