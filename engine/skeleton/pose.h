#pragma once
// Skeleton::Pose: the numbers behind a pose. Animations add their offsets here, lowest track first; Place()
// makes places in the plane of them. Lengths are art pixels, y up.
//
// Growth is kept apart from movement: it says how the body is built, and feet stand where that puts them.

#include <array>
#include <vector>

#include "engine/skeleton/rig.h"
#include "engine/skeleton/skeleton.h"

namespace engine {

struct TrackEntry;

// A linear map of the plane.
struct Affine {
  Vec2 x{1, 0}, y{0, 1}, at{0, 0};
  Vec2 Turned(Vec2 v) const { return x * v.x + y * v.y; }
  Vec2 operator()(Vec2 p) const { return Turned(p) + at; }
  friend Affine operator*(const Affine& m, const Affine& n) { return {m.Turned(n.x), m.Turned(n.y), m(n.at)}; }
};

// How a joint moves what hangs on it: scale, then turn (degrees), both about its place; then move.
inline Affine JointMotion(Vec2 place, float degrees, Vec2 move, Vec2 scale) {
  const float angle = degrees * kDegrees, cos = std::cos(angle), sin = std::sin(angle);
  Affine m{Vec2(cos, sin) * scale.x, Vec2(-sin, cos) * scale.y, {}};
  m.at = place + move - m.Turned(place);
  return m;
}

struct Skeleton::Pose {
  // What is added to one bone.
  struct Offset {
    float rotate = 0;
    Vec2 move{0, 0}, scale{1, 1};
    float stand = 0, low = 0;
    float& operator[](int channel) {
      switch (static_cast<Channel>(channel)) {
        case Channel::MoveX: return move.x;
        case Channel::MoveY: return move.y;
        case Channel::ScaleX: return scale.x;
        case Channel::ScaleY: return scale.y;
        case Channel::Stand: return stand;
        case Channel::Low: return low;
        default: return rotate;
      }
    }
  };
  struct Slot {
    int look = -1;
    float alpha = 1;  // what animations make of it
    Color color;      // what the game makes of it
  };
  struct Layer {
    const AnimationData* animation;
    float time, weight;
    bool showsLooks;     // a look can't be half there: of two that mix, one shows its own
    const Vec2* step = nullptr;  // what becomes of a step of 1, if it walks
  };

  explicit Pose(const Rig& rig);

  // A new pose: what any of the layers names starts from rest, what none names stays as it was left.
  void Begin(const std::vector<Layer>& layers);
  // The layers of one track. While animations fade into each other there are several, oldest first.
  void AddTrack(const Layer* layers, int count);
  void End();

  void ToRest();
  void SlotsToRest();
  void SetSkin(const SkinData* skin);

  void Place();  // brings `bones` up to date
  // What is seen of it, back to front; brings itself up to date too.
  struct Shape {
    int part;
    Vec2 corner, right, up;  // lower left corner and the two sides
  };
  const std::vector<Shape>& Shapes();
  bool IsBent(int part) const;             // and so no rectangle any more
  Vec2 Bent(int part, Vec2 p) const;       // where a place of the drawing at rest comes then
  bool IsCovered(int part, Vec2 p) const;  // there the picture on the other side of the joint shows the same
  const Box2& Bounds() { return Shapes(), bounds_; }
  const SkinData::Replaced* ReplacedPart(int part) const { return replacedParts_.empty() ? nullptr : replacedParts_[part]; }
  bool IsGrown(const AnimationData& animation) const {  // the skin shows this for good already
    return animation.growth && skin && skin->grown == animation.name;
  }

  const Rig& rig;
  const SkinData* skin = nullptr;
  std::vector<Offset> moves, growth;  // per bone
  std::vector<Slot> slots;
  std::vector<int> order;     // parts, back to front
  std::vector<Affine> bones;  // the drawing at rest -> as posed
  bool placed = false;        // set to false by whoever changes anything above
  bool wasReset = false;      // since animations posed it last
  Vec2 gaze{0, 0};            // what the eyes look at, in the skeleton's own space
  float gazeStrength = 0;
  // An entry that walks, and what becomes of a step of 1 that it takes straight on: see engine/skeleton/steps.h. Those before it may
  // still be fading out.
  struct Walk {
    std::shared_ptr<TrackEntry> entry;
    Vec2 step{1, 0};
  };
  std::array<Walk, 3> walks;  // newest first
  struct Foot {
    Vec2 drawn{0, 0}, before{0, 0};  // what its walk makes of it, and made of it a frame ago
    Vec2 held{0, 0};                 // and what is added to that, so that it stays where it was put down
    bool stands = false;
  };
  std::vector<Foot> feet;  // per bone
  bool holdsFeet = false;
  bool isMirrored = false;  // the drawing, when that was measured
  struct Override {
    int bone;
    Vec2 position;
    float angle;
  };
  std::vector<Override> overrides;

 private:
  struct Lift {  // a bone's parts, drawn directly in front of a part
    int bone, part;
    bool operator==(const Lift&) const = default;
  };
  void Clear(const AnimationData& animation);
  void Add(const Layer& layer, bool mixes);
  void AddSlot(const SlotTimeline& timeline, const Layer& layer, bool mixes);
  void AddLifts(const Layer& layer);
  void Reorder();
  Affine Joint(int bone) const;
  Affine StandingPaw(int paw) const;
  Affine Overridden(int bone, const Affine& free) const;  // where the game puts it; `free`: where it would be
  void Reach(int leg, int paw);
  void Look(int eye);
  void PlaceStance();
  bool Stands(int paw) const { return paw >= 0 && moves[paw].stand > 0; }

  std::vector<Offset> build_;      // of the skin
  std::vector<int> restLooks_;     // of the skin, per slot
  std::vector<Vec2> mixedScales_;  // sums of a track in which animations mix
  std::vector<float> mixedAlphas_;
  std::vector<Lift> lifts_, newLifts_;
  std::vector<Offset> stanceGrowth_;                      // the growth that `stance_` was made for
  std::vector<Affine> stance_;                            // the bones as growth alone places them
  std::vector<const SkinData::Replaced*> replacedParts_;  // empty when nothing is
  std::vector<Shape> shapes_;
  Box2 bounds_;
  bool shaped_ = false;
};

}  // namespace engine
