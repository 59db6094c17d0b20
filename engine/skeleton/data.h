#pragma once
// What the build makes of a drawing and its motions, and how it lies in a pack: the contract between the
// forge, which writes it, and the skeletons, which read it. All lengths are art pixels, y up, origin on the
// floor between the feet; angles are degrees, counter-clockwise.

#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/json.h"
#include "engine/base/math.h"
#include "engine/draw/outline.h"
#include "engine/draw/sprite.h"

namespace engine {

// A joint of the drawing ("joint-head" is named "head"). It turns, moves and scales about its place and takes
// its parts and child joints along. Parents come before children.
struct BoneData {
  std::string name;
  int parent = -1;
  Vec2 place{0, 0};  // in the whole drawing, at rest
  FIELDS(name, parent, place)
};

// A slot shows all parts that list its current look. Parts without a slot in the drawing have one of their
// own name with the single look "on".
struct SlotData {
  std::string name;
  std::vector<std::string> looks;
  int look = -1;  // at rest; -1 = nothing is shown
  FIELDS(name, looks, look)
};

// One layer of the drawing, in order from back to front.
struct PartData {
  std::string name;
  int bone = 0, slot = 0;
  std::vector<int> looks;  // of its slot
  FIELDS(name, bone, slot, looks)
};

// A part as one skin shows it: a piece of one of the skin's textures and where it lies in the drawing at
// rest.
struct PictureData {
  int page = -1;  // -1: this skin has nothing there
  Vec2 uvMin{0, 0}, uvMax{0, 0};
  Vec2 corner{0, 0}, size{0, 0};  // lower left corner in the drawing, size
  FIELDS(page, uvMin, uvMax, corner, size)
  const Outline* outline = nullptr;  // its page has it; looked up when the skin is loaded
};

// How a skin's build differs from the drawing: offsets laid under every pose.
struct BoneBuild {
  int bone = 0;
  float rotate = 0;
  Vec2 move{0, 0}, scale{1, 1};
  FIELDS(bone, rotate, move, scale)
};
struct SlotLook {
  int slot = 0, look = -1;
  FIELDS(slot, look)
};

struct SkinData {  // "retrieverChild"; loaded on its own, so that a room holds only what it shows
  std::string name;
  std::string grown;                  // animation of growth that this skin shows for good ("06age" on adults)
  std::vector<std::string> pages;     // texture packs, by name
  std::vector<PictureData> pictures;  // one per part
  std::vector<BoneBuild> build;
  std::vector<SlotLook> looks;
  FIELDS(name, grown, pages, pictures, build, looks)
  std::vector<std::shared_ptr<Texture>> textures;  // one per page; filled when loaded

  // Made at run time: a sprite in place of a picture (clothes). Its origin lies on the part's joint.
  struct Replaced {
    std::string slot, look;
    Asset<Sprite> sprite;
  };
  std::vector<Replaced> replaced;
};

// Keys of an animation. Values are offsets from rest (scale: factors), so that tracks add up over each other.
struct KeyFrame {
  float time = 0, value = 0;
  int ease = 0;  // Ease on the way to the next key
  FIELDS(time, value, ease)
};
enum class Channel {
  Rotate,
  MoveX,
  MoveY,
  ScaleX,
  ScaleY,
  // For paws, 0..1: at 1 the paw stands in the root's frame, where growth has put it, and its moves are
  // measured from there; its leg turns and stretches to reach it. So feet stay on the floor whatever the body
  // does.
  Stand,
  // 0..1: how much of the move that growth gives this bone is taken back; long legs lift no body that lies
  // down.
  Low,
  Count
};
struct BoneTimeline {
  int bone = 0;
  int channel = 0;                       // Channel
  std::span<const KeyFrame> keys;        // at least one
  std::shared_ptr<const void> keysHold;  // where they lie: in the rig's file, or in a list of their own
};
struct SlotKey {
  float time = 0;
  int look = -1;  // -1 = shows nothing, kAsBefore = leaves it to lower tracks and to rest
  FIELDS(time, look)
};
inline constexpr int kAsBefore = -2;
struct SlotTimeline {
  int slot = 0;
  std::vector<SlotKey> looks;
  std::vector<KeyFrame> alpha;  // the slot's alpha, 0..1; empty = untouched
  FIELDS(slot, looks, alpha)
};
struct OrderKey {  // from `time` on, the joint's parts are drawn directly in front of the part; -1 = as drawn
  float time = 0;
  int bone = 0, part = -1;
  FIELDS(time, bone, part)
};
struct EventKey {
  float time = 0, number = 0;
  std::string name, text;
  FIELDS(time, number, name, text)
};
struct AnimationData {
  std::string name;
  float duration = 0;
  bool whole = false;               // poses the whole body: what it doesn't name is at rest
  bool growth = false;              // changes the build of the body, over which everything else moves
  std::vector<BoneTimeline> bones;  // by far the most of a rig, so they lie apart from the fields
  std::vector<SlotTimeline> slots;
  std::vector<OrderKey> order;
  std::vector<EventKey> events;
  FIELDS(name, duration, whole, growth, slots, order, events)
};

// One rig as it lies in a pack: <content>/rigs/<name>.rig, its skins beside it in
// <content>/rigs/<name>/<skin>.skin, both as CBOR of the described fields. Behind a rig's fields follow the
// lines of its joints, as they lie in memory.
struct RigFile {
  std::string name;
  std::vector<BoneData> bones;
  std::vector<SlotData> slots;
  std::vector<PartData> parts;
  std::vector<AnimationData> animations;
  std::vector<std::string> skins;  // by name; the first is the one shown when none is asked for
  FIELDS(name, bones, slots, parts, animations, skins)
};
std::string PackRig(const RigFile& rig);
bool UnpackRig(const std::shared_ptr<const std::string_view>& bytes, RigFile& rig, ReadContext& context);  // false when damaged

// Motions as people write them (content/motions/*.json), made into animations for one rig. Problems name file
// and place.
struct MotionSource {
  std::string file, text;
};
std::vector<AnimationData> CompileMotions(const RigFile& rig, const std::vector<MotionSource>& sources, std::vector<std::string>& problems);

}  // namespace engine
