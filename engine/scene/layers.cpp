/*
 * Numbers layer names in order of first use and turns lists of them into bit masks.
 */
#include "engine/scene/layers.h"

#include <array>

#include "engine/base/log.h"

namespace engine {
namespace {
std::vector<std::string>& Names() {
  static auto* names = new std::vector<std::string>{"Default"};
  return *names;
}
}  // namespace

int Layers::Named(std::string_view name) {
  auto& names = Names();
  const auto found = std::find(names.begin(), names.end(), name);
  if (found != names.end()) return static_cast<int>(found - names.begin());
  // A 33rd name is logged and falls back to layer 0, which keeps shifts below 32.
  if (names.size() == 32) return Log::Error("There can be no more than 32 layers", name), 0;
  names.emplace_back(name);
  return static_cast<int>(names.size()) - 1;
}

void JsonForm<LayerMask>::Read(const Json& in, LayerMask& value, ReadContext& context) {
  if (in == "Everything") return void(value = {});
  if (in.is_number_unsigned()) return void(value.bits = in.get<std::uint32_t>());
  std::vector<std::string> names;
  ReadJson(in, names, context);
  value.bits = 0;
  // If "Default" is 0 and another name is 1, both together give 1 | 2 = 3; an empty list gives 0.
  for (const std::string& name : names) value.bits |= 1u << Layers::Named(name);
}

}  // namespace engine
