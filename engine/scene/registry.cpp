/*
 * Keeps one description for each component class and finds it by C++ type, full name or short
 * name. Add enters a class under its names, while Of only describes it, so content can't find such
 * a class until Add is called for it. The name maps point into byClass, which owns the
 * descriptions; entries are never removed, so pointers handed out stay good.
 */
#include "engine/scene/registry.h"

#include <cassert>

#include "engine/base/log.h"

namespace engine {
namespace {

struct Known {
  std::unordered_map<std::type_index, std::unique_ptr<ComponentType>> byClass;
  std::map<std::string, ComponentType*, std::less<>> byName;
  std::multimap<std::string, ComponentType*, std::less<>> byShortName;
};
// Made on first use, because registrations run from static initializers in no fixed order across
// source files. It is never destroyed.
Known& Types() {
  static auto* known = new Known;
  return *known;
}

std::string ShortName(const std::string& name) {
  const auto colon = name.rfind(':');
  return colon == name.npos ? name : name.substr(colon + 1);
}

}  // namespace

ComponentType& Registry::Add(std::type_index cpp, ComponentType type) {
  auto& known = Types().byClass[cpp];
  // A class that Of has described already keeps that description, and the one passed in is
  // dropped.
  if (!known) known = std::make_unique<ComponentType>(std::move(type));
  // Only a new full name gets a short one, or registering a class twice would make its short name
  // ambiguous.
  if (Types().byName.try_emplace(known->name, known.get()).second)
    Types().byShortName.emplace(ShortName(known->name), known.get());
  assert(Types().byName.at(known->name) == known.get());  // of two classes with one name, content would only ever get the first
  return *known;
}

const ComponentType& Registry::Of(std::type_index cpp, ComponentType (*describe)()) {
  auto& known = Types().byClass[cpp];
  if (!known) known = std::make_unique<ComponentType>(describe());
  return *known;
}

const ComponentType* Registry::Find(std::string_view name) {
  if (const auto found = Types().byName.find(name); found != Types().byName.end()) return found->second;
  const auto [first, last] = Types().byShortName.equal_range(name);
  // With Match2::LevelManager alone, LevelManager finds it; a second class with that ending makes
  // the result null.
  return first != last && std::next(first) == last ? first->second : nullptr;
}

std::string Registry::WhyNot(std::string_view name) {
  const auto [first, last] = Types().byShortName.equal_range(name);
  const std::string quoted = '"' + std::string(name) + '"';
  if (first == last) return "there is no component " + quoted;
  std::string all;
  for (auto it = first; it != last; ++it) all += (all.empty() ? "" : ", ") + it->second->name;
  return quoted + " can be any of " + all;
}

std::vector<const ComponentType*> Registry::All() {
  std::vector<const ComponentType*> all;
  for (auto& [name, type] : Types().byName) all.push_back(type);
  return all;
}

const Operation* ComponentType::FindOperation(std::string_view operation) const {
  for (const Operation& one : operations)
    if (one.name == operation) return &one;
  return nullptr;
}

const Operation* Registry::FindOperation(const Component& component, std::string_view name) {
  if (const Operation* own = component.Type().FindOperation(name)) return own;
  // A base class counts if it is registered and fits the component. If several offer the
  // operation, the first by full name wins.
  for (auto& [typeName, type] : Types().byName)
    if (const Operation* inherited = type->FindOperation(name); inherited && type->fits(component)) return inherited;
  return nullptr;
}

}  // namespace engine
