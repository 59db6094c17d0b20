#pragma once
// Scene and template files: JSON with comments in content/scenes and content/templates.
//
//   { "objects": [
//       { "name": "Bowl", "tag": "Ground", "layer": "Room", "active": true,
//         "position": [2, 0, 5], "euler": [0, 0, 0], "scale": 1,          // local place
//         "template": "food-bowl",                                        // begin with a copy of that file
//         "components": { "SpriteRenderer": { "sprite": "room/bowl", "order": 3 },
//                         "Button": { "onClick": [ { "on": "/Dog", "call": "Pet.Eat", "with": 2 } ] } },
//         "children": [ ... ] } ] }
//
// With "template", "components" change fields of the copied ones (or add new ones), and children whose name
// exists already are changed in place. A list instead of an object under "components" allows two of a type:
// [ { "type": "AudioSource" }, { "type": "AudioSource" } ].
//
// A reference to an object is written as a path: "Bowl/Water" is looked up from the object itself (its
// children), then among its siblings and its parents' siblings, "/Bowl/Water" from the scene's roots, "."
// is the object itself, ".." its parent. A reference to a component names its object; the first component
// that fits is taken.

#include <functional>
#include <string>

#include "engine/base/asset.h"
#include "engine/base/json.h"
#include "engine/base/signal.h"
#include "engine/scene/component.h"

namespace engine {

class Object;

// Reads authored fields; references are resolved once all objects of the file exist.
class ContentReader : public ReadContext {
 public:
  template <Described T>
  void ReadFields(T& target) { engine::ReadFields(fields_(), target, *this); }

  // `found` gets the object that the path names (never none: an unknown path is reported instead).
  virtual void Link(const Json& path, std::function<void(Object&)> found) = 0;
  // Connects a signal to the named operations in `calls`; `value` is what the signal carries, if anything.
  using Raise = std::function<void(const Json* value)>;
  virtual Raise Bind(const Json& calls) = 0;
  // Owner of the bindings: the component that is being read.
  virtual Component& Owner() = 0;

 protected:
  virtual const Json& fields_() = 0;
};

template <>
struct JsonForm<Ref<Object>> {
  static void Write(Json& out, const Ref<Object>&) { out = nullptr; }  // references are never saved
  static void Read(const Json& in, Ref<Object>& value, ReadContext& context) {
    auto* content = dynamic_cast<ContentReader*>(&context);
    if (content && !in.is_null()) content->Link(in, [&value](Object& found) { value = &found; });
  }
};
Component* FirstComponentOf(Object& object, const std::function<Component*(Component&)>& fits);
template <class T>
  requires std::is_base_of_v<Component, T>
struct JsonForm<Ref<T>> {
  static void Write(Json& out, const Ref<T>&) { out = nullptr; }
  static void Read(const Json& in, Ref<T>& value, ReadContext& context) {
    auto* content = dynamic_cast<ContentReader*>(&context);
    if (!content || in.is_null()) return;
    content->Link(in, [&value, content, path = in.dump()](Object& found) {
      Component* one = FirstComponentOf(found, [](Component& c) -> Component* { return dynamic_cast<T*>(&c); });
      if (one) value = static_cast<T*>(one);
      else content->Problem(path + " has no " + std::string(TypeName<T>()));
    });
  }
};
template <class... Args>
struct JsonForm<Signal<Args...>> {
  static void Write(Json& out, const Signal<Args...>&) { out = Json::array(); }
  static void Read(const Json& in, Signal<Args...>& value, ReadContext& context) {
    auto* content = dynamic_cast<ContentReader*>(&context);
    if (!content) return;
    value.Add(content->Owner(), [raise = content->Bind(in)](Args... args) {
      Json carried;
      if constexpr (sizeof...(Args) == 1 && (requires { WriteJson(carried, args); } && ...)) {
        (WriteJson(carried, args), ...);
        raise(&carried);
      } else {
        raise(nullptr);
      }
    });
  }
};

// Copies described fields for a clone: references to things inside the copied tree are turned to their copies.
class CloneMap {
 public:
  virtual ~CloneMap() = default;
  virtual Object* CopyOf(const Object* original) = 0;        // none when outside the copied tree
  virtual Component* CopyOf(const Component* original) = 0;

  template <Described T>
  void CopyFields(const T& from, T& to) {
    // Both are walked in step: the same list of fields, so the same order.
    std::vector<const void*> sources;
    T::EachField(from, [&](const char*, const auto& field) { sources.push_back(&field); });
    std::size_t i = 0;
    T::EachField(to, [&](const char*, auto& field) {
      using F = std::decay_t<decltype(field)>;
      field = *static_cast<const F*>(sources[i++]);
      Remap(field);
    });
  }

 private:
  void Remap(auto&) {}
  void Remap(Ref<Object>& ref);
  template <class T>
    requires std::is_base_of_v<Component, T>
  void Remap(Ref<T>& ref) {
    if (Component* copy = ref ? CopyOf(static_cast<const Component*>(ref.get())) : nullptr) ref = dynamic_cast<T*>(copy);
  }
  template <class T>
  void Remap(std::vector<T>& list) {
    if constexpr (!std::is_same_v<T, bool>)
      for (T& one : list) Remap(one);
  }
  template <Described T>
  void Remap(T& record) {
    T::EachField(record, [&](const char*, auto& field) { Remap(field); });
  }
};

// A template file, made into live objects: position, parent and authored fields are set first, then creation
// and enable hooks run inside the call.
class Templates {
 public:
  static Object* Make(const std::string& name, Object* parent = nullptr, const Vec3* localPosition = nullptr);
  static bool Exists(const std::string& name);
};

}  // namespace engine
