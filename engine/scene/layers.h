#pragma once
// Layers decide which cameras draw an object and which rays and triggers see it.

#include <cstdint>
#include <string_view>

#include "engine/base/json.h"

namespace engine {

struct Layers {
  static int Named(std::string_view name);  // a new name takes the next free layer; 0 is "Default"
};

// A set of layers; in content a list of names, or "Everything".
struct LayerMask {
  std::uint32_t bits = ~0u;
  bool Has(int layer) const { return bits >> layer & 1u; }
  bool operator==(const LayerMask&) const = default;
};
template <>
struct JsonForm<LayerMask> {
  static void Write(Json& out, const LayerMask& value) { out = value.bits; }
  static void Read(const Json& in, LayerMask& value, ReadContext& context);
};

}  // namespace engine
