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
// exists already are changed in place. A child that the template doesn't have is a mistake, unless it brings a
// "template" or says "new": true. Where the template has no children at all, a "position" or a Rectangle will do.
//
// A list instead of an object under "components" allows two of a type: [ { "type": "AudioSource" },
// { "type": "AudioSource" } ]; their fields stand beside it, or under "fields". A list changes the first,
// second ... of a type that the template has. "enabled" is every component's own switch.
//
// A reference to an object is written as a path: "Bowl/Water" is looked up from the object itself (its
// children), then among its siblings and its parents' siblings, "/Bowl/Water" from the scene's roots, "."
// is the object itself, ".." its parent. A reference to a component names its object; the first component
// that fits is taken.
//
// An event is a list of calls: "on" is an object (left out: its own), "call" an operation of one of its
// components ("Eat", or "Pet.Eat" when several have one), "with" a fixed argument: a number, yes or no, a
// text, or { "object": path }. Without "with" the operation gets the event's value. "SetActive" is an
// operation of every object; called with nothing it shows.

#include <functional>
#include <string>
#include <variant>

#include "engine/base/asset.h"
#include "engine/base/json.h"
#include "engine/base/signal.h"
#include "engine/scene/object.h"

namespace engine {

class Object;
struct Operation;

// What an operation named in content is called with.
using Argument = std::variant<std::monostate, long long, double, bool, std::string, Ref<Object>>;
template <class T>
Argument ToArgument(const T& value) {
  if constexpr (std::is_same_v<T, bool>) return value;
  else if constexpr (std::is_floating_point_v<T>) return static_cast<double>(value);
  else if constexpr (std::is_integral_v<T> || std::is_enum_v<T>) return static_cast<long long>(value);
  else if constexpr (std::is_convertible_v<T, std::string>) return std::string(value);
  else if constexpr (std::is_convertible_v<T, Ref<Object>>) return Ref<Object>(value);
  else return {};
}

// What content wrote behind an event.
struct Calls {
  struct Call {
    Ref<Object> object;
    Ref<Component> component;
    const Operation* operation;  // none: the object's own SetActive
    Argument with;
    bool passesValue;  // the event's own value instead
  };
  std::vector<Call> list;
  void Make(const Argument& value) const;
};
// Such calls as a signal's listener: a type of its own, so that cloning finds them again.
template <class... Args>
struct BoundCalls {
  std::shared_ptr<const Calls> calls;
  void operator()(Args... args) const {
    if constexpr (sizeof...(Args) == 1) calls->Make(ToArgument<std::decay_t<Args>...>(args...));
    else calls->Make({});
  }
};

// Reads authored fields, once all objects of the file and their components exist.
class ContentReader : public ReadContext {
 public:
  template <Described T>
  void ReadFields(T& target) {
    engine::ReadFields(Fields(), target, *this);
  }
  bool WantsUnknownFields() const override { return true; }
  void UnknownField(const std::string& name) override {
    if (!where.empty() || (name != "enabled" && name != "type")) ReadContext::UnknownField(name);
  }

  // The object that a path names; an unknown one is reported and gives none.
  virtual Object* Find(const Json& path) = 0;
  virtual std::shared_ptr<const Calls> Bind(const Json& calls) = 0;
  virtual Component& Owner() = 0;  // that is being read
  virtual const Json& Fields() = 0;
};

template <>
struct JsonForm<Ref<Object>> {
  static void Write(Json& out, const Ref<Object>&) { out = nullptr; }  // references are never saved
  static void Read(const Json& in, Ref<Object>& value, ReadContext& context) {
    auto* content = dynamic_cast<ContentReader*>(&context);
    if (content && !in.is_null()) value = content->Find(in);
  }
};
// The component that a path leads to; nothing is written to `found` where no content is read.
void FindComponent(const Json& in, ReadContext& context, bool (*fits)(const Component*), std::string_view type, Component*& found);
template <class T>
requires std::is_base_of_v<Component, T>
struct JsonForm<Ref<T>> {
  static void Write(Json& out, const Ref<T>&) { out = nullptr; }
  static void Read(const Json& in, Ref<T>& value, ReadContext& context) {
    Component* found = value.get();
    FindComponent(
        in, context, [](const Component* c) { return dynamic_cast<const T*>(c) != nullptr; }, TypeName<T>(), found);
    value = static_cast<T*>(found);
  }
};
template <class... Args>
struct JsonForm<Signal<Args...>> {
  static void Write(Json& out, const Signal<Args...>&) { out = Json::array(); }
  static void Read(const Json& in, Signal<Args...>& value, ReadContext& context) {
    auto* content = dynamic_cast<ContentReader*>(&context);
    if (!content) return;
    value.Add(content->Owner(), BoundCalls<Args...>{content->Bind(in)});
  }
};

// Copies described fields for a clone: references to things inside the copied tree are turned to their
// copies, and so are the calls that content wrote behind events.
class CloneMap {
 public:
  virtual ~CloneMap() = default;
  virtual Object* CopyOf(const Object* original) = 0;  // none when outside the copied tree
  virtual Component* CopyOf(const Component* original) = 0;

  template <Described T>
  void CopyFields(const T& from, T& to) {
    EachPair(from, to, [&](const auto& source, auto& field) {
      field = source;
      Remap(source, field);
    });
  }

 protected:
  virtual std::shared_ptr<const Calls> CopyOf(const Calls& calls) = 0;
  Component* owner_ = nullptr;  // the copy that is being filled

 private:
  // Both are walked in step: the same list of fields, so the same order.
  template <class T, class Visit>
  static void EachPair(const T& from, T& to, Visit&& visit) {
    std::vector<const void*> sources;
    T::EachField(from, [&](const char*, const auto& field) { sources.push_back(&field); });
    std::size_t i = 0;
    T::EachField(to, [&](const char*, auto& field) { visit(*static_cast<const std::decay_t<decltype(field)>*>(sources[i++]), field); });
  }
  template <class T>
  void Remap(const T& from, T& to) {
    if constexpr (Described<T>) EachPair(from, to, [&](const auto& source, auto& field) { Remap(source, field); });
  }
  template <class T>
  requires std::is_base_of_v<Ref<Component>, T>
  void Remap(const T& from, T& to) { Remap(static_cast<const Ref<Component>&>(from), static_cast<Ref<Component>&>(to)); }
  void Remap(const Ref<Object>& from, Ref<Object>& to);
  template <class T>
  requires std::is_base_of_v<Component, T>
  void Remap(const Ref<T>& from, Ref<T>& to) {
    if (Component* copy = from ? CopyOf(static_cast<const Component*>(from.get())) : nullptr) to = dynamic_cast<T*>(copy);
  }
  template <class T>
  void Remap(const std::vector<T>& from, std::vector<T>& to) {
    if constexpr (!std::is_same_v<T, bool>)
      for (std::size_t i = 0; i < to.size(); ++i) Remap(from[i], to[i]);
  }
  template <class K, class T>
  void Remap(const std::map<K, T>& from, std::map<K, T>& to) {
    for (auto& [key, one] : to) Remap(from.at(key), one);
  }
  template <class... Args>
  void Remap(const Signal<Args...>& from, Signal<Args...>& to) {
    from.EachListener([&](const typename Signal<Args...>::Listener& listener) {
      if (auto* bound = listener.template target<BoundCalls<Args...>>()) to.Add(*owner_, BoundCalls<Args...>{CopyOf(*bound->calls)});
    });
  }
};

// The name of a thing of some kind, in a field or as what an operation is called with. It is a text to whoever uses it, but the check of
// content asks whether there is such a thing. A kind has a word for itself (kWord) and knows what Exists.
template <class Kind>
struct NameOf : std::string {
  using std::string::string;
  NameOf(std::string name) : std::string(std::move(name)) {}
};
using TemplateName = NameOf<class Templates>;

using NameExists = bool(const std::string& name);
void CheckName(const std::string& name, const char* kind, NameExists& exists, ReadContext& context);  // "" names nothing
template <class Kind>
void CheckName(const std::string& name, ReadContext& context) {
  CheckName(name, Kind::kWord, Kind::Exists, context);
}
template <class Kind>
struct JsonForm<NameOf<Kind>> {
  static void Write(Json& out, const NameOf<Kind>& value) { WriteJson<std::string>(out, value); }
  static void Read(const Json& in, NameOf<Kind>& value, ReadContext& context) {
    ReadJson<std::string>(in, value, context);
    CheckName<Kind>(value, context);
  }
};

// A template file, made into live objects: position, parent and authored fields are set first, then creation
// and enable hooks run inside the call.
class Templates {
 public:
  static constexpr const char* kWord = "template";
  // None, and a log line, for one that doesn't exist or can't be read: a toy without its bubbles is better than no game.
  static Object* Make(const std::string& name, Object* parent = nullptr, const Vec3* localPosition = nullptr);
  static bool Exists(const std::string& name);
};

}  // namespace engine
