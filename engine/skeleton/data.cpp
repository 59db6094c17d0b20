/*
 * Turns a rig into bytes and back, leaving the keys where they lie. PackRig writes a length, the
 * fields as CBOR, and then for each animation a count and its lines, each a head with raw keys
 * behind it. UnpackRig has to go through them in the same order, since the fields tell how many
 * animations follow. The lines it makes point into the given bytes and share in holding them.
 */
#include "engine/skeleton/data.h"

#include <cstring>

namespace engine {
namespace {

static_assert(std::is_trivially_copyable_v<KeyFrame>);

// A line lies as its head and then its keys, all of them where memory may hold them. Before an animation's lines stands how many they are.
struct LineHead {
  std::int32_t bone, channel, keys;
};

class Unpacking {
 public:
  explicit Unpacking(std::string_view bytes) : rest_(bytes) {}
  bool IsAtEnd() const { return rest_.empty(); }
  template <class T>
  bool Holds(std::size_t count) const {
    // Dividing what is left, rather than multiplying the count, keeps a huge count from
    // overflowing.
    return count <= rest_.size() / sizeof(T);
  }
  template <class T>
  bool Take(T* into, std::size_t count) {
    if (!Holds<T>(count)) return false;
    if (count > 0) std::memcpy(into, rest_.data(), count * sizeof(T));
    rest_.remove_prefix(count * sizeof(T));
    return true;
  }
  std::string_view Take(std::size_t count) {
    const std::string_view taken = rest_.substr(0, count);
    rest_.remove_prefix(taken.size());
    return taken;
  }

 private:
  std::string_view rest_;
};

template <class T>
void Pack(std::string& bytes, const T* from, std::size_t count) {
  bytes.append(reinterpret_cast<const char*>(from), count * sizeof(T));
}

// Keys stay where they are: a pet has hundreds of motions, and shows a few of them.
bool TakeLines(Unpacking& from, const std::shared_ptr<const std::string_view>& bytes, std::vector<BoneTimeline>& lines) {
  std::uint32_t count = 0;
  // The count is checked against the bytes left before the list grows, so a damaged one can't ask
  // for endless memory.
  if (!from.Take(&count, 1) || !from.Holds<LineHead>(count)) return false;
  lines.resize(count);
  for (BoneTimeline& line : lines) {
    LineHead head;
    // Fewer than one key is refused, which also keeps a negative number from becoming a huge size.
    if (!from.Take(&head, 1) || head.keys < 1 || !from.Holds<KeyFrame>(head.keys)) return false;
    const std::string_view keys = from.Take(head.keys * sizeof(KeyFrame));
    // The line keeps `bytes` along with its span, so the keys live as long as the line does.
    line = {head.bone, head.channel, {reinterpret_cast<const KeyFrame*>(keys.data()), static_cast<std::size_t>(head.keys)}, bytes};
  }
  return true;
}

}  // namespace

std::string PackRig(const RigFile& rig) {
  Json json;
  WriteJson(json, rig);
  std::vector<std::uint8_t> fields = Json::to_cbor(json);
  // Rounded up with zeros, so that the keys behind stay aligned: with an alignment of 4, 10 bytes
  // become 12.
  fields.resize((fields.size() + alignof(KeyFrame) - 1) / alignof(KeyFrame) * alignof(KeyFrame));
  const auto length = static_cast<std::uint32_t>(fields.size());
  std::string bytes;
  Pack(bytes, &length, 1);
  Pack(bytes, fields.data(), length);
  for (const AnimationData& animation : rig.animations) {
    const auto count = static_cast<std::uint32_t>(animation.bones.size());
    Pack(bytes, &count, 1);
    for (const BoneTimeline& line : animation.bones) {
      const LineHead head{line.bone, line.channel, static_cast<std::int32_t>(line.keys.size())};
      Pack(bytes, &head, 1);
      Pack(bytes, line.keys.data(), line.keys.size());
    }
  }
  return bytes;
}

bool UnpackRig(const std::shared_ptr<const std::string_view>& bytes, RigFile& rig, ReadContext& context) {
  Unpacking from(*bytes);
  std::uint32_t length = 0;
  if (!from.Take(&length, 1) || !from.Holds<char>(length) || length % alignof(KeyFrame) != 0) return false;
  const Json json = Json::from_cbor(from.Take(length), false, false);  // not strict: zeros may fill up its end
  if (json.is_discarded()) return false;
  ReadJson(json, rig, context);
  for (AnimationData& animation : rig.animations)
    if (!TakeLines(from, bytes, animation.bones)) return false;
  // Bytes left over count as damage too.
  return from.IsAtEnd();
}

}  // namespace engine
