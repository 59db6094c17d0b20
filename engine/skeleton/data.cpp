#include "engine/skeleton/data.h"

#include <cstring>

namespace engine {

void JsonForm<std::vector<KeyFrame>>::Write(Json& out, const std::vector<KeyFrame>& value) {
  static_assert(std::is_trivially_copyable_v<KeyFrame>);
  std::vector<std::uint8_t> bytes(value.size() * sizeof(KeyFrame));
  if (!bytes.empty()) std::memcpy(bytes.data(), value.data(), bytes.size());
  out = Json::binary(std::move(bytes));
}
void JsonForm<std::vector<KeyFrame>>::Read(const Json& in, std::vector<KeyFrame>& value, ReadContext& context) {
  if (!in.is_binary() || in.get_binary().size() % sizeof(KeyFrame)) return context.Problem("expected packed keys");
  const auto& bytes = in.get_binary();
  value.resize(bytes.size() / sizeof(KeyFrame));
  if (!bytes.empty()) std::memcpy(value.data(), bytes.data(), bytes.size());
}

}  // namespace engine
