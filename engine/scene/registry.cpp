#include "engine/scene/registry.h"

#include "engine/base/log.h"

namespace engine {
namespace {

struct Known {
  std::unordered_map<std::type_index, std::unique_ptr<ComponentType>> byClass;
  std::map<std::string, ComponentType*, std::less<>> byName;
};
Known& Types() {
  static auto* known = new Known;
  return *known;
}

}  // namespace

ComponentType& Registry::Add(std::type_index cpp, ComponentType type) {
  auto& known = Types().byClass[cpp];
  if (!known) known = std::make_unique<ComponentType>(std::move(type));
  const auto [named, isNew] = Types().byName.try_emplace(known->name, known.get());
  if (!isNew && named->second != known.get())
    Log::Error("Two component classes have the same name", known->name);
  return *known;
}

const ComponentType& Registry::Of(std::type_index cpp, ComponentType (*describe)()) {
  auto& known = Types().byClass[cpp];
  if (!known) known = std::make_unique<ComponentType>(describe());
  return *known;
}

const ComponentType* Registry::Find(std::string_view name) {
  const auto found = Types().byName.find(name);
  return found == Types().byName.end() ? nullptr : found->second;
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
  for (auto& [typeName, type] : Types().byName)
    if (const Operation* inherited = type->FindOperation(name); inherited && type->fits(component))
      return inherited;
  return nullptr;
}

}  // namespace engine
