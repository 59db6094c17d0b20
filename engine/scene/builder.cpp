/*
 * Turns the JSON of scenes and templates into objects and components in two passes. Make creates
 * the planned objects, sets their own values and attaches components, whose fields are put aside.
 * Only when no object is left to make does Step read those fields, one component at a time, so
 * that a path may lead to an object written further down. Finish runs the steps to the end and, if
 * wanted, checks names afterwards. The plans hold addresses into the JSON, so SceneFile and
 * Templates::Make keep it alive while they build.
 */
#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/base/signal.h"
#include "engine/scene/core.h"
#include "engine/scene/layers.h"
#include "engine/scene/registry.h"
#include "engine/scene/scene_file.h"

namespace engine {
namespace {

// The file that is built and, for what stands in templates, their names: the slip may be in any of them.
struct Source {
  // Climbs from the object to its root and puts each template's name in front of those found so
  // far, so the outermost stands first: "scenes/Room.json (table) (lamp): " and then the object's
  // path.
  std::string Of(const Object& object) const {
    std::string within;
    for (const Object* at = &object; at; at = at->Parent())
      if (const auto from = templates.find(at); from != templates.end()) within = " (" + *from->second + ")" + within;
    return file + within + ": " + SceneCore::PathOf(object);
  }
  const std::string& file;
  const std::unordered_map<const Object*, const std::string*>& templates;
};

// Problems with an object's own values.
class ObjectContext : public ReadContext {
 public:
  ObjectContext(const Source& source, const Object& object) : source_(source), object_(object) {}
  void Problem(const std::string& text) override { Log::Error(text, source_.Of(object_) + Where()); }

 private:
  // A copy, because callers pass a temporary. The references inside it lead to the builder's own
  // members, which must outlive this context.
  const Source source_;
  const Object& object_;
};

// What a path written at an object means; see engine/scene/content.h.
Object* Follow(Object& from, std::string_view path) {
  if (path == ".") return &from;
  if (path == "..") return from.Parent();
  // "../Lid/Knob" starts over at the parent with "Lid/Knob", so the whole search below applies
  // there too. At a root it leads nowhere.
  if (path.starts_with("../")) return from.Parent() ? Follow(*from.Parent(), path.substr(3)) : nullptr;
  if (path.starts_with('/')) return SceneCore::Find(SceneCore::RootsOf(from), path.substr(1));
  if (Object* below = from.Find(path)) return below;
  // Nothing below matches, so the path is tried beside the object, then beside each of its
  // ancestors. The nearest match wins, which lets equal names live in separate branches.
  for (Object* at = &from; at; at = at->Parent())
    if (Object* beside = SceneCore::Find(SceneCore::Siblings(*at), path)) return beside;
  return nullptr;
}

// What a component's type gets to read or check its fields with. It finds objects as seen from the
// component's own object and names file, object and type with each problem.
class PartReader : public ContentReader {
 public:
  PartReader(const Source& source, bool standsAlone, Component& component, const Json& fields)
      : source_(source), standsAlone_(standsAlone), component_(component), fields_(fields) {}

  void Problem(const std::string& text) override {
    Log::Error(text, source_.Of(component_.object()) + " " + component_.Type().name + Where());
  }
  bool WantsNeededFields() const override { return Builder::checksNames; }  // in play nobody reads the answer
  Component& Owner() override { return component_; }
  const Json& Fields() override { return fields_; }

  Object* Find(const Json& path) override {
    Object* found = path.is_string() ? Follow(component_.object(), path.get_ref<const std::string&>()) : nullptr;
    // Null is returned either way; a template built alone just stays silent about paths into the
    // scene around it.
    if (!found && !(standsAlone_ && LeadsOutside(path))) Problem("there is no object " + path.dump());
    return found;
  }

  // Never returns null. A call that can't be bound is reported and left out, and the others stay.
  std::shared_ptr<const Calls> Bind(const Json& calls) override {
    auto bound = std::make_shared<Calls>();
    if (!calls.is_array()) Problem("expected a list of calls");
    else
      for (const Json& call : calls) BindOne(call, *bound);
    return bound;
  }

 private:
  // Into the scene that a template will stand in.
  bool LeadsOutside(const Json& path) const {
    if (!path.is_string() || !path.get_ref<const std::string&>().starts_with('/')) return false;
    // "/Room/Bowl" gives "/Room". If that root exists here, the path is meant for this content and
    // a slip further along is still reported.
    const std::string root = path.get<std::string>().substr(0, path.get_ref<const std::string&>().find('/', 1));
    return !Follow(component_.object(), root);
  }
  void BindOne(const Json& call, Calls& calls) {
    const auto name = call.find("call");
    if (name == call.end() || !name->is_string()) return Problem("expected { \"on\": object, \"call\": operation }");
    const auto on = call.find("on");
    // Without "on" the call goes to the component's own object. Find has dealt with reporting a
    // missing one, so the next line just leaves.
    Object* object = on == call.end() ? &component_.object() : Find(*on);
    if (!object) return;
    Calls::Call made{object, nullptr, nullptr, {}, true};
    if (!FindOperation(*object, name->get<std::string>(), made))
      return Problem(SceneCore::PathOf(*object) + " has no operation " + name->dump());
    if (const auto with = call.find("with"); with != call.end()) {
      // A "with" replaces the passed value even when it is null, which gives an empty argument.
      made.passesValue = false;
      made.with = ReadArgument(*with);
      if (made.operation && made.operation->check) made.operation->check(*with, *this);
    }
    calls.list.push_back(std::move(made));
  }

  // "Dog.Eat" asks only components that fit the type Dog, while "Eat" takes the first component in
  // order that has such an operation. An unknown type before the dot fails at once.
  static bool FindOperation(Object& object, const std::string& name, Calls::Call& call) {
    const auto dot = name.find('.');
    const ComponentType* type = dot == name.npos ? nullptr : Registry::Find(name.substr(0, dot));
    if (dot != name.npos && !type) return false;
    const std::string operation = name.substr(dot == name.npos ? 0 : dot + 1);
    for (auto& component : object.Components()) {
      if (type && !type->fits(*component)) continue;
      call.operation = Registry::FindOperation(*component, operation);
      call.component = component.get();
      if (call.operation) return true;
    }
    // SetActive belongs to the object itself, so it succeeds with neither component nor operation.
    // It comes last: a component's own operation of that name goes first.
    call.component = nullptr;
    return name == "SetActive";
  }

  Argument ReadArgument(const Json& with) {
    if (with.is_boolean()) return with.get<bool>();
    // Has to stand before is_number, which is true for integers as well: 3 stays a whole number
    // and 3.5 becomes a double.
    if (with.is_number_integer()) return with.get<long long>();
    if (with.is_number()) return with.get<double>();
    if (with.is_string()) {
      // Reported because a path was probably meant, yet the text is passed on as it stands.
      if (with.get_ref<const std::string&>().starts_with('/')) Problem("an object is given as { \"object\": path }");
      return with.get<std::string>();
    }
    if (const auto object = with.find("object"); object != with.end()) return Ref<Object>(Find(*object));
    if (!with.is_null()) Problem("expected a number, true or false, a text or { \"object\": path }");
    return {};
  }

  const Source source_;
  bool standsAlone_;
  Component& component_;
  const Json& fields_;
};

// True means that the key is known, whatever became of its value; false lets Make report the key.
// The first argument of read gives the type to read and the value to start from.
bool ReadValue(Object& object, const std::string& key, const Json& in, ReadContext& context) {
  const auto read = [&](auto value, auto&& set) {
    ReadJson(in, value, context);
    set(value);
    return true;
  };
  if (key == "tag") return read(std::string(), [&](const std::string& tag) { object.SetTag(tag); });
  if (key == "layer") return read(std::string(), [&](const std::string& layer) { object.SetLayer(Layers::Named(layer)); });
  if (key == "active") return read(true, [&](bool active) { object.SetActive(active); });
  if (key == "position") return read(Vec3(0), [&](Vec3 place) { object.SetLocalPosition(place); });
  if (key == "euler") return read(Vec3(0), [&](Vec3 degrees) { object.SetLocalEuler(degrees); });
  if (key == "scale") return read(Vec3(1), [&](Vec3 scale) { object.SetLocalScale(scale); });
  return false;
}

}  // namespace

// Keeps only the address of the JSON, which must stay in place until the object is made. The plans
// form a stack, so lists are added from the back: for children A and B, B goes in first, and A is
// made with its whole branch before B.
void Builder::Add(const Json& object, Object* parent, Scene* scene) { planned_.push_back({&object, parent, scene}); }

void Builder::Finish() {
  while (Step()) {
  }
  if (checksNames) CheckNames();
}

void Builder::CheckNames() {
  // By now all fields are read, so a check sees finished components. Each type that fits is asked,
  // not just the component's own, and disabled components are left out.
  for (const Unread& one : unread_)
    for (const ComponentType* type : Registry::All())
      if (type->check && one.component->IsEnabled() && type->fits(*one.component)) {
        PartReader reader({file_, templates_}, standsAlone, *one.component, *one.fields);
        try {
          type->check(*one.component, reader);
        } catch (...) {  // it misses what the fields above have been asked for
          LogException("the check", one.component);
        }
      }
}

// Does one piece of work, either an object or the fields of a component, and returns false when
// both lists are used up. The count of these pieces feeds SceneFile::Progress.
bool Builder::Step() {
  if (!planned_.empty()) {
    const Planned next = planned_.back();
    planned_.pop_back();
    Make(next);
  } else if (read_ < unread_.size()) {
    const Unread& next = unread_[read_++];
    PartReader reader({file_, templates_}, standsAlone, *next.component, *next.fields);
    next.component->Type().read(*next.component, reader);
  } else {
    return false;
  }
  ++done_;
  return true;
}

void Builder::Make(const Planned& planned) {
  const Json& content = *planned.content;
  const auto name = content.find("name");
  const bool isNamed = name != content.end() && name->is_string();
  // An object without a name is still made, as "Object", so that the rest of its content gets read
  // and checked.
  Object& object = SceneCore::Make(isNamed ? name->get<std::string>() : "Object", planned.parent, planned.scene);
  // The first object made is the root of a template, which Templates::Make asks for through First.
  if (!first_) first_ = &object;
  // Noted before any value is read, so that problems with this object already name the template.
  if (const auto from = content.find(kMadeFrom); from != content.end()) templates_[&object] = from->get_ptr<const std::string*>();
  ObjectContext context({file_, templates_}, object);
  if (!isNamed) context.Problem("expected an object with a \"name\"");
  for (auto& [key, value] : content.items()) {
    context.where = {key};
    if (key == "name" || key == kMadeFrom) {
      continue;
    } else if (key == "components") {
      MakeComponents(object, value, context);
    } else if (key == "children") {
      if (!value.is_array()) context.Problem("expected a list");
      else
        for (auto child = value.rbegin(); child != value.rend(); ++child) Add(*child, &object, nullptr);
    } else if (!ReadValue(object, key, value, context)) {
      context.Problem("objects have no such value");
    }
  }
}

// Takes { "Dog": { ... } } as well as [{ "type": "Dog", "fields": { ... } }]. Keys of an object
// are unique, so the list is the form that can hold one type twice.
void Builder::MakeComponents(Object& object, const Json& components, ReadContext& context) {
  if (components.is_object()) {
    for (auto& [type, fields] : components.items()) MakeComponent(object, type, fields, context);
  } else if (components.is_array()) {
    for (const Json& fields : components) {
      const bool isNamed = fields.is_object() && fields.contains("type") && fields["type"].is_string();
      // Without "fields" the entry itself serves as the fields. Both choices refer to the JSON in
      // place, as unread_ keeps the address.
      if (isNamed) MakeComponent(object, fields["type"].get<std::string>(), fields.contains("fields") ? fields["fields"] : fields, context);
      else context.Problem("expected an object with a \"type\"");
    }
  } else {
    context.Problem("expected an object or a list");
  }
}

void Builder::MakeComponent(Object& object, const std::string& name, const Json& fields, ReadContext& context) {
  const ComponentType* type = Registry::Find(name);
  if (!type || !type->make) return context.Problem(type ? name + " can't be made" : Registry::WhyNot(name));
  // Attached before the fields are looked at, so even with unusable fields the component is there
  // for others to find.
  Component& component = SceneCore::Attach(object, *type);
  if (!fields.is_object()) return context.Problem("expected fields for " + name);
  if (const auto enabled = fields.find("enabled"); enabled != fields.end() && enabled->is_boolean())
    component.SetEnabled(enabled->get<bool>());
  // Put aside, since the objects that the fields refer to may not be made yet.
  if (type->read) unread_.push_back({&component, &fields});
}

// --- scenes and templates ----------------------------------------------------------------------------

std::unique_ptr<SceneFile> SceneFile::Open(const std::string& name) {
  Json content;
  if (!ContentFiles::Read("scenes/" + name + ".json", content)) return nullptr;
  return std::unique_ptr<SceneFile>(new SceneFile(name, std::move(content)));
}

SceneFile::SceneFile(std::string name, Json content)
    : content_(std::move(content)), scene_(SceneCore::MakeScene(name)), builder_("scenes/" + name + ".json") {
  const auto objects = content_.find("objects");
  // The scene then stays empty and steps_ stays 0, which Progress takes for done.
  if (objects == content_.end() || !objects->is_array()) {
    Log::Error("expected a list of \"objects\"", "scenes/" + name + ".json");
    return;
  }
  for (auto object = objects->rbegin(); object != objects->rend(); ++object) builder_.Add(*object, nullptr, scene_.get());
  // Counts the expected steps: an object with two components and one bare child gives 1 + 2 + 1 =
  // 4. This is an estimate, since a component whose type reads nothing takes no step. The lambda
  // gets itself as an argument to be able to recurse.
  const auto count = [&](auto& self, const Json& list) -> void {
    if (!list.is_array()) return;
    for (const Json& object : list) {
      ++steps_;
      if (!object.is_object()) continue;
      if (const auto parts = object.find("components"); parts != object.end()) steps_ += static_cast<int>(parts->size());
      if (const auto children = object.find("children"); children != object.end()) self(self, *children);
    }
  };
  count(count, *objects);
}
SceneFile::~SceneFile() = default;

float SceneFile::Progress() const {
  return steps_ ? std::min(1.0f, static_cast<float>(builder_.StepsDone()) / static_cast<float>(steps_)) : 1;
}

std::unique_ptr<Scene> SceneFile::Take() {
  // Does whatever steps remain, so the scene may be taken at any point of the build. Afterwards
  // this file holds no scene any more.
  builder_.Finish();
  return std::move(scene_);
}

void CheckName(const std::string& name, const char* kind, NameExists& exists, ReadContext& context) {
  // An empty name counts as none given and is no problem. In play nothing is looked up here.
  if (Builder::checksNames && !name.empty() && !exists(name))
    context.Problem("there is no " + std::string(kind) + " named " + TextOf(name));
}

bool Templates::Exists(const std::string& name) {
  std::error_code none;
  return std::filesystem::is_regular_file(Files::Shipped() / "templates" / (name + ".json"), none);
}

Object* Templates::Make(const std::string& name, Object* parent, const Vec3* localPosition) {
  // Held until the end of this function, because the builder works on addresses inside it.
  const auto content = ContentFiles::Template(name);
  if (!content) {
    Log::Error("there is no usable template \"" + name + "\"", parent ? SceneCore::PathOf(*parent) : "");
    return nullptr;
  }
  Builder builder("templates/" + name + ".json");
  builder.Add(*content, parent, nullptr);
  builder.Finish();
  // There is always a first object, as Make creates one even from content without a name.
  Object& made = *builder.First();
  // Replaces the template's own position; null keeps it. It is set before Refresh, which then
  // works with the final place.
  if (localPosition) made.SetLocalPosition(*localPosition);
  SceneCore::Refresh(made);
  return &made;
}

}  // namespace engine
