#pragma once
// Movement: one piece of motion, bound to the joints and slots of a rig. It knows what it adds to the body at
// any moment; movements use each other and add up. Named animations are movements too. Their texts are read
// by MotionLibrary.

#include <memory>
#include <vector>

#include "engine/skeleton/pose.h"

namespace engine {

// Values over time. Between keys without an ease of their own the curve flows on: it rests only where it
// turns back.
class MotionCurve {
 public:
  static constexpr int kFlow = -1;
  struct Key {
    float time, value;
    int ease = kFlow;  // on the way to this key: kFlow or an Ease
    float slope = 0;
  };
  void Add(float time, float value, int ease) { keys_.push_back({time, value, ease}); }
  void Finish(float loopLength);  // 0 = it doesn't loop
  bool IsEmpty() const { return keys_.empty(); }
  float At(float time) const;

 private:
  std::vector<Key> keys_;
};

// What movements make of the body at one moment.
struct MotionMoment {
  static constexpr float kNoAlpha = -1;
  explicit MotionMoment(const RigFile& rig) : bones(rig.bones.size()), looks(rig.slots.size()), alphas(rig.slots.size()) {}
  void Clear();
  std::vector<Skeleton::Pose::Offset> bones;
  std::vector<int> looks;  // kAsBefore = no say
  std::vector<float> alphas;
};

struct Movement {
  struct Line {
    int bone, channel;
    MotionCurve curve;
  };
  struct SlotLine {
    int slot;
    std::vector<SlotKey> looks;
    MotionCurve alpha;
  };
  struct Swing {  // to and fro, `times` in one length
    int bone, channel;
    float amount, times, lag;
  };
  struct Step {  // a paw that walks on the spot: on the floor it goes back as fast as the body would go on
    int paw;
    float begin, stride, lift, ground, roll;
  };
  struct Use {  // another movement inside this one
    std::shared_ptr<const Movement> movement;
    float at = 0;
    float lasts = kInfinity;
    float speed = 1, amount = 1;
    float fade = 0;  // seconds at both ends
  };

  float length = 0;
  bool loop = false;
  std::vector<Line> lines;
  std::vector<SlotLine> slots;
  std::vector<Swing> swings;
  std::vector<Step> steps;
  std::vector<Use> uses;
  std::vector<OrderKey> order;
  std::vector<EventKey> events;

  void AddTo(MotionMoment& moment, float time, float amount) const;
  // Order and events of this and all it uses; `begin` and `speed` place it in the time of the whole, which
  // ends at `end`.
  void CollectKeys(AnimationData& all, float begin, float speed, float end) const;
};

}  // namespace engine
