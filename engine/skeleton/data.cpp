#include "engine/skeleton/data.h"

#include <cstring>

namespace engine {
namespace {

static_assert(std::is_trivially_copyable_v<KeyFrame>);

// A line lies as its head and then its keys, all lines of an animation one after the other.
struct LineHead {
  std::int32_t bone, channel, keys;
};

class Unpacking {
 public:
  explicit Unpacking(const std::vector<std::uint8_t>& bytes) : bytes_(bytes) {}
  bool IsAtEnd() const { return at_ == bytes_.size(); }
  template <class T>
  bool Holds(std::size_t count) const {
    return count <= (bytes_.size() - at_) / sizeof(T);
  }
  template <class T>
  bool Take(T* into, std::size_t count) {
    if (!Holds<T>(count)) return false;
    if (count > 0) std::memcpy(into, &bytes_[at_], count * sizeof(T));
    at_ += count * sizeof(T);
    return true;
  }

 private:
  const std::vector<std::uint8_t>& bytes_;
  std::size_t at_ = 0;
};

template <class T>
void Pack(std::vector<std::uint8_t>& bytes, const T* from, std::size_t count) {
  const auto* first = reinterpret_cast<const std::uint8_t*>(from);
  bytes.insert(bytes.end(), first, first + count * sizeof(T));
}

}  // namespace

void JsonForm<std::vector<BoneTimeline>>::Write(Json& out, const std::vector<BoneTimeline>& lines) {
  std::vector<std::uint8_t> bytes;
  for (const BoneTimeline& line : lines) {
    const LineHead head{line.bone, line.channel, static_cast<std::int32_t>(line.keys.size())};
    Pack(bytes, &head, 1);
    Pack(bytes, line.keys.data(), line.keys.size());
  }
  out = Json::binary(std::move(bytes));
}

void JsonForm<std::vector<BoneTimeline>>::Read(const Json& in, std::vector<BoneTimeline>& lines, ReadContext& context) {
  const auto damaged = [&] { lines.clear(), context.Problem("damaged keys"); };
  lines.clear();
  if (!in.is_binary()) return damaged();
  Unpacking bytes(in.get_binary());
  while (!bytes.IsAtEnd()) {
    LineHead head;
    if (!bytes.Take(&head, 1) || head.keys < 1 || !bytes.Holds<KeyFrame>(head.keys)) return damaged();
    BoneTimeline& line = lines.emplace_back(BoneTimeline{head.bone, head.channel, {}});
    line.keys.resize(head.keys);
    bytes.Take(line.keys.data(), line.keys.size());
  }
}

}  // namespace engine
