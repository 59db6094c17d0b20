// Scene and template files, with templates worked into the places that use them.
#include <set>

#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/scene/forms.h"
#include "engine/scene/registry.h"
#include "engine/scene/scene_file.h"

namespace engine {
namespace {

struct KeptTemplate {
  std::shared_ptr<const Json> content;  // none: unusable, or just being read
  bool hasForms = false;                // it, or one that it is made from, looks different on other screens
};
struct Kept {
  std::map<std::string, KeptTemplate> templates;
  bool metForms = false;           // since somebody last asked
  std::set<std::string> problems;  // a file is read anew for each kind of screen, but told of once
};
Kept& Cache() {
  static auto* kept = new Kept;
  return *kept;
}

void Report(const std::string& problem, const std::string& place) {
  if (Cache().problems.insert(place + problem).second) Log::Error(problem, place);
}

// A type may be written with or without its namespaces, and is the same one.
Json FullName(Json type) {
  const ComponentType* known = type.is_string() ? Registry::Find(type.get_ref<const std::string&>()) : nullptr;
  if (known && type != known->name) type = known->name;
  return type;
}

Json WithoutType(Json part) {
  part.erase("type");
  return part;
}

// "components" is an object of types or a list; as a list it can be compared part by part. The fields then
// stand by themselves, because one of them may be called "type", too.
Json AsList(Json components) {
  if (components.is_object()) {
    Json list = Json::array();
    for (auto& [type, fields] : components.items()) list.push_back({{"type", FullName(type)}, {"fields", std::move(fields)}});
    return list;
  }
  if (!components.is_array()) return components;
  for (Json& part : components) {
    if (!part.is_object() || !part.contains("type")) continue;
    Json type = FullName(std::move(part["type"]));
    if (part.size() == 2 && part.contains("fields")) {  // as most are: what was merged once is merged again
      part["type"] = std::move(type);
      continue;
    }
    Json fields = part.contains("fields") ? std::move(part["fields"]) : WithoutType(std::move(part));
    part = {{"type", std::move(type)}, {"fields", std::move(fields)}};
  }
  return components;
}

// Makes room for more fields. An object that grows by itself copies all it holds, down to the last child.
void Widen(Json& object, std::size_t more) {
  auto& fields = object.get_ref<Json::object_t&>();
  if (fields.capacity() >= fields.size() + more) return;
  Json::object_t wide;
  wide.reserve(fields.size() + more);
  for (auto& [name, value] : fields) wide.push_back({name, std::move(value)});
  fields.swap(wide);
}

// Merging takes the changes apart: whole scenes come together here, and copying costs more than all the rest.
void MergeFields(Json& base, Json& changes) {
  if (!base.is_object() || !changes.is_object()) return void(base = std::move(changes));
  for (auto& [key, value] : changes.items()) MergeFields(base[key], value);
}

std::string NameOf(const Json& object) {
  const auto name = object.is_object() ? object.find("name") : object.end();
  return name != object.end() && name->is_string() ? name->get<std::string>() : "an object";
}
bool HaveSame(const char* key, const Json& a, const Json& b) { return a.contains(key) && b.contains(key) && a[key] == b[key]; }

// Each change goes to the first part of the same kind and name that no other change has taken, else it is a
// new part.
template <class Merge, class Add>
void MergeParts(Json& base, Json changes, const char* nameKey, Merge&& merge, Add&& add) {
  if (!changes.is_array()) return void(base = std::move(changes));  // reported when it is read
  if (!base.is_array()) base = Json::array();
  std::vector<bool> taken(base.size());
  for (Json& change : changes) {
    std::size_t i = 0;
    while (i < taken.size() && (taken[i] || !HaveSame(nameKey, base[i], change))) ++i;
    if (i == taken.size()) {
      add(base, change);
    } else {
      taken[i] = true;
      merge(base[i], change);
    }
  }
}

bool HasRectangle(const Json& object) {
  const Json parts = AsList(object.value("components", Json::array()));
  return std::ranges::any_of(parts, [](const Json& part) { return part.is_object() && part.value("type", Json()) == "Rectangle"; });
}

// Who changes a child that isn't there has mistyped its name, or the template has given it another one. What is really
// new says so, or begins with a template; a place will do only where there are no others that it could be meant for.
bool IsMeantAsNew(const Json& child, bool hasOthers) {
  return !child.is_object() || child.contains("template") || child.contains("new") ||
         (!hasOthers && (child.contains("position") || HasRectangle(child)));
}

// `place`: the file and the object whose changes these are. None while `base` itself only changes a template: what that
// one has is not known yet.
void MergeObject(Json& base, Json& changes, const std::string& place) {
  if (base.is_object()) Widen(base, changes.size());
  for (auto& [key, value] : changes.items()) {
    if (key == "components") {
      base[key] = AsList(std::move(base[key]));
      MergeParts(base[key], AsList(std::move(value)), "type", MergeFields,
                 [](Json& parts, Json& part) { parts.push_back(std::move(part)); });
    } else if (key == "children") {
      const bool hasOthers = !base[key].empty();
      const auto merge = [&](Json& child, Json& change) { MergeObject(child, change, place); };
      MergeParts(base[key], std::move(value), "name", merge, [&](Json& children, Json& child) {
        if (!place.empty() && !IsMeantAsNew(child, hasOthers))
          Report(NameOf(base) + " has no child " + NameOf(child) + " to change; a new one says \"new\": true", place);
        if (!place.empty() && child.is_object()) child.erase("new");
        children.push_back(std::move(child));
      });
    } else {
      base[key] = std::move(value);
    }
  }
}

std::vector<std::string>& FormWords() {
  static auto* words = new std::vector<std::string>;
  return *words;
}
std::set<std::string>& OfferedWords() {
  static auto* words = new std::set<std::string>;
  return *words;
}

void WorkInForms(Json& object, const std::string& file) {
  const auto when = object.find("when");
  if (when == object.end()) return;
  Cache().metForms = true;
  Json forms = std::move(*when);
  object.erase("when");
  const auto holds = [](const std::string& word) { return std::ranges::find(FormWords(), word) != FormWords().end(); };
  const std::string place = file + ": " + NameOf(object);
  const bool isWhole = !object.contains("template");
  for (auto& [words, changes] : forms.items()) {
    if (Builder::checksNames)
      for (const std::string& word : Split(words, ' '))
        if (!OfferedWords().contains(word)) Report("there is no kind of screen \"" + word + "\"", place);
    if (std::ranges::all_of(Split(words, ' '), holds)) MergeObject(object, changes, isWhole ? place : "");
  }
}

void WorkInTemplates(Json& object, const std::string& file) {
  if (!object.is_object()) return;
  WorkInForms(object, file);
  if (const auto named = object.find("template"); named != object.end()) {
    const std::string name = named->is_string() ? named->get<std::string>() : named->dump();
    const std::string place = file + ": " + NameOf(object);
    object.erase("template");
    if (const auto base = ContentFiles::Template(name)) {
      Json merged = *base;
      Widen(merged, object.size() + 1);
      MergeObject(merged, object, place);
      merged[kMadeFrom] = name;
      object = std::move(merged);
    } else {
      Report("there is no usable template \"" + name + "\"", place);
    }
  }
  if (const auto children = object.find("children"); children != object.end() && children->is_array())
    for (Json& child : *children) WorkInTemplates(child, file);
}

}  // namespace

bool ContentFiles::Read(const std::string& file, Json& out) {
  const auto text = Files::Read(Files::Shipped() / file);
  if (!text) return Log::Error("the file is missing or cannot be read", file), false;
  std::string problem;
  out = ParseJson(*text, &problem);
  if (out.is_discarded()) return Log::Error(problem, file), false;
  if (!out.is_object()) return Log::Error("expected an object", file), false;
  if (const auto objects = out.find("objects"); objects != out.end() && objects->is_array())
    for (Json& object : *objects) WorkInTemplates(object, file);
  WorkInTemplates(out, file);
  return true;
}

std::shared_ptr<const Json> ContentFiles::Template(const std::string& name) {
  const auto [kept, isNew] = Cache().templates.try_emplace(name);
  if (isNew) {
    const bool metBefore = std::exchange(Cache().metForms, false);
    auto content = std::make_shared<Json>();
    if (Read("templates/" + name + ".json", *content)) {
      Widen(*content, 1);
      if (!content->contains("name")) (*content)["name"] = name.substr(name.rfind('/') + 1);
      kept->second.content = content;
    }
    kept->second.hasForms = std::exchange(Cache().metForms, metBefore);
  }
  Cache().metForms |= kept->second.hasForms;
  return kept->second.content;
}

void ContentFiles::ForgetAll() { Cache() = {}; }

bool Forms::Offer(const std::vector<std::string>& words) {
  OfferedWords().insert(words.begin(), words.end());
  return true;
}

void Forms::Set(std::vector<std::string> words) {
  if (FormWords() == words) return;
  FormWords() = std::move(words);
  std::erase_if(Cache().templates, [](const auto& one) { return one.second.hasForms; });
}

}  // namespace engine
