// Scene and template files, with templates worked into the places that use them.
#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/scene/forms.h"
#include "engine/scene/scene_file.h"

namespace engine {
namespace {

struct Kept {
  std::map<std::string, std::shared_ptr<const Json>> templates;  // none: unusable, or just being read
};
Kept& Cache() {
  static auto* kept = new Kept;
  return *kept;
}

// "components" is an object of types or a list; as a list it can be compared part by part. The fields then
// stand by themselves, because one of them may be called "type", too.
Json AsList(const Json& components) {
  Json list = Json::array();
  if (components.is_object()) {
    for (auto& [type, fields] : components.items()) list.push_back({{"type", type}, {"fields", fields}});
    return list;
  }
  if (!components.is_array()) return components;
  for (const Json& part : components) {
    if (!part.is_object() || part.contains("fields") || !part.contains("type")) {
      list.push_back(part);
      continue;
    }
    Json fields = part;
    fields.erase("type");
    list.push_back({{"type", part["type"]}, {"fields", std::move(fields)}});
  }
  return list;
}

void MergeFields(Json& base, const Json& changes) {
  if (!base.is_object() || !changes.is_object()) return void(base = changes);
  for (auto& [key, value] : changes.items()) MergeFields(base[key], value);
}

void MergeObject(Json& base, const Json& changes);

bool HaveSame(const char* key, const Json& a, const Json& b) { return a.contains(key) && b.contains(key) && a[key] == b[key]; }

// Each change goes to the first part of the same kind and name that no other change has taken, else it is a
// new part.
void MergeParts(Json& base, const Json& changes, const char* nameKey, void (*merge)(Json&, const Json&)) {
  if (!changes.is_array()) return void(base = changes);  // reported when it is read
  if (!base.is_array()) base = Json::array();
  std::vector<bool> taken(base.size());
  for (const Json& change : changes) {
    std::size_t i = 0;
    while (i < taken.size() && (taken[i] || !HaveSame(nameKey, base[i], change))) ++i;
    if (i == taken.size()) {
      base.push_back(change);
    } else {
      taken[i] = true;
      merge(base[i], change);
    }
  }
}

void MergeObject(Json& base, const Json& changes) {
  for (auto& [key, value] : changes.items()) {
    if (key == "components") {
      base[key] = AsList(base.value(key, Json::array()));
      MergeParts(base[key], AsList(value), "type", MergeFields);
    } else if (key == "children") {
      MergeParts(base[key], value, "name", MergeObject);
    } else {
      base[key] = value;
    }
  }
}

std::vector<std::string>& FormWords() {
  static auto* words = new std::vector<std::string>;
  return *words;
}

void WorkInForms(Json& object) {
  const auto when = object.find("when");
  if (when == object.end()) return;
  const Json forms = std::move(*when);
  object.erase("when");
  const auto holds = [](const std::string& word) { return std::ranges::find(FormWords(), word) != FormWords().end(); };
  for (auto& [words, changes] : forms.items())
    if (std::ranges::all_of(Split(words, ' '), holds)) MergeObject(object, changes);
}

void WorkInTemplates(Json& object, const std::string& file) {
  if (!object.is_object()) return;
  WorkInForms(object);
  if (const auto named = object.find("template"); named != object.end()) {
    const std::string name = named->is_string() ? named->get<std::string>() : named->dump();
    object.erase("template");
    if (const auto base = ContentFiles::Template(name)) {
      Json merged = *base;
      MergeObject(merged, object);
      merged[kMadeFrom] = name;
      object = std::move(merged);
    } else {
      Log::Error("there is no usable template \"" + name + "\"", file + ": " + object.value("name", std::string("an object")));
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
  if (!isNew) return kept->second;
  auto content = std::make_shared<Json>();
  if (!Read("templates/" + name + ".json", *content)) return nullptr;
  if (!content->contains("name")) (*content)["name"] = name.substr(name.rfind('/') + 1);
  return Cache().templates[name] = content;
}

void ContentFiles::ForgetAll() { Cache() = {}; }

void Forms::Set(std::vector<std::string> words) {
  if (FormWords() == words) return;
  FormWords() = std::move(words);
  ContentFiles::ForgetAll();
}

}  // namespace engine
