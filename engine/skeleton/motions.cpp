// CompileMotions: plays every animation of the motion texts once, moment by moment, and writes down what it
// saw as keys. So movements may be put together in any way and cost nothing later.

#include "engine/skeleton/motion_library.h"

namespace engine {
namespace {

constexpr float kRate = 60;        // moments a second
constexpr int kSettlingLoops = 4;  // what hangs loosely needs some rounds until it swings evenly
constexpr int kChannels = static_cast<int>(Channel::Count);
// How far a straight line between two keys may miss the curve: degrees, art pixels, factors.
constexpr float kMiss[kChannels] = {0.06f, 0.1f, 0.1f, 0.001f, 0.001f, 0.01f, 0.01f};

struct Film {
  float length;
  bool loop;
  std::vector<MotionMoment> moments;  // the last one is the end
  std::vector<char> steps{};          // whether paws walk at that moment: they know themselves when they stand
  float Time(int moment) const { return length * moment / (static_cast<float>(moments.size()) - 1); }
};

// --- what hangs loosely -------------------------------------------------------------------------

// Weights on springs, carried about by the joints they hang on.
class LooseParts {
 public:
  static constexpr float kAir = 300;  // degrees a second; what swings faster is held back by the air

  LooseParts(const RigFile& rig, const std::vector<LoosePart>& parts)
      : rig_(rig), parts_(parts), states_(parts.size()), bones_(rig.bones.size()) {}

  void Hang(Film& film, float amount) {
    if (parts_.empty() || amount <= 0) return;
    const int end = static_cast<int>(film.moments.size()) - 1, rounds = film.loop ? kSettlingLoops : 1;
    std::vector<std::vector<float>> turns(parts_.size(), std::vector<float>(end + 1));
    for (int round = 0; round < rounds; ++round) {
      for (int i = 0; i < (film.loop ? end : end + 1); ++i) {
        Step(film.moments[i], film.length / end, amount);
        for (std::size_t p = 0; p < parts_.size(); ++p) turns[p][i] = Turn(p);
      }
    }
    for (std::size_t p = 0; p < parts_.size(); ++p) {
      if (film.loop) turns[p][end] = turns[p][0];
      for (int i = 0; i <= end; ++i) film.moments[i].bones[parts_[p].bone].rotate += turns[p][i];
    }
  }

 private:
  struct State {
    int seen = 0;
    float angle = 0, speed = 0, carrier = 0, carrierSpeed = 0;
    Vec2 place{0, 0}, placeSpeed{0, 0};
  };

  // The further it has swung, the harder it is to go on: a tail that hits a wall cracks like a whip.
  float Turn(std::size_t part) const { return parts_[part].most * std::tanh(states_[part].angle / parts_[part].most); }

  void Step(const MotionMoment& moment, float seconds, float amount) {
    for (int bone = 0; bone < static_cast<int>(bones_.size()); ++bone) {
      auto offset = moment.bones[bone];
      const int parent = rig_.bones[bone].parent;
      if (parent < 0) offset.scale.x = 1;  // a drawing that shows its other side has not swung round within a frame
      const Affine above = parent < 0 ? Affine{} : bones_[parent];
      const auto part = std::find_if(parts_.begin(), parts_.end(), [&](const LoosePart& one) { return one.bone == bone; });
      if (part != parts_.end()) {
        // Laid round the body, a tail shows its other side: there it rests on something, and doesn't swing.
        const float open = Clamp01((above.x.x * above.y.y - above.y.x * above.x.y) / std::max(0.01f, glm::dot(above.x, above.x)));
        State& state = states_[part - parts_.begin()];
        Swing(state, *part, above, above(rig_.bones[bone].place + offset.move), offset.rotate, seconds, amount * open);
        offset.rotate += Turn(part - parts_.begin());
      }
      bones_[bone] = above * JointMotion(rig_.bones[bone].place, offset.rotate, offset.move, offset.scale);
    }
  }

  static void Swing(State& state, const LoosePart& part, const Affine& above, Vec2 place, float rotate, float seconds, float amount) {
    const float carrier = std::atan2(above.x.y, above.x.x) / kDegrees + rotate;
    const float tilt = -part.hang * std::sin(carrier * kDegrees) / kDegrees * amount;
    if (state.seen == 0) state.angle = tilt;
    const Vec2 placeSpeed = state.seen ? (place - state.place) / seconds : Vec2(0, 0);
    const float carrierSpeed = state.seen ? std::remainder(carrier - state.carrier, 360.0f) / seconds : 0;  // 180 is -180
    const Vec2 push = state.seen > 1 ? (placeSpeed - state.placeSpeed) / seconds : Vec2(0, 0);
    const float twist = state.seen > 1 ? (carrierSpeed - state.carrierSpeed) / seconds : 0;

    const float angle = (carrier + state.angle) * kDegrees, cos = std::cos(angle), sin = std::sin(angle);
    const Vec2 arm(cos * part.towards.x - sin * part.towards.y, sin * part.towards.x + cos * part.towards.y);
    const float length2 = std::max(100.0f, glm::dot(arm, arm));
    const float pulled = -(arm.x * push.y - arm.y * push.x) / length2 / kDegrees;  // the weight stays behind
    state.speed /= 1 + seconds * part.damp * std::abs(state.speed) / kAir;
    state.speed += seconds * (part.stiff * (tilt - state.angle) - part.damp * state.speed + amount * (pulled - twist));
    state.angle = Clamp(state.angle + seconds * state.speed, -3 * part.most, 3 * part.most);
    state = {state.seen + 1, state.angle, state.speed, carrier, carrierSpeed, place, placeSpeed};
  }

  const RigFile& rig_;
  const std::vector<LoosePart>& parts_;
  std::vector<State> states_;
  std::vector<Affine> bones_;
};

// --- feet ---------------------------------------------------------------------------------------

bool IsPaw(const BoneData& bone) { return bone.name.starts_with("paw-"); }

bool HasSteps(const Movement& movement, float time) {
  return !movement.steps.empty() || std::any_of(movement.uses.begin(), movement.uses.end(), [&](const Movement::Use& use) {
    const float since = time - use.at;
    return since >= 0 && since <= use.lasts && HasSteps(*use.movement, since * use.speed);
  });
}

// Nobody pushes a foot across the floor: who puts it elsewhere lifts it on the way. Only a slow one slides, as in a long stretch.
class LiftedFeet {
 public:
  static constexpr float kFar = 10, kQuick = 40, kCreep = 15, kHighest = 20;  // pixels, pixels a second

  LiftedFeet(Film& film, int bone) : film_(film), bone_(bone) {
    const int end = static_cast<int>(film_.moments.size()) - 1;
    for (int from = 0, to = 0; from < end; from = std::max(to, from + 1)) {
      const float ahead = X(from + 1) > X(from) ? 1 : -1;
      for (to = from; to < end && Stands(to) && Stands(to + 1) && (X(to + 1) - X(to)) * ahead > kCreep / kRate;) ++to;
      const float way = std::abs(X(to) - X(from));
      if (way > kFar && way > kQuick * (film_.Time(to) - film_.Time(from))) Lift(from, to, way);
    }
  }

 private:
  float X(int moment) const { return film_.moments[moment].bones[bone_].move.x; }
  bool Stands(int moment) const {
    const auto& foot = film_.moments[moment].bones[bone_];
    return !film_.steps[moment] && foot.stand > 0.9f && std::abs(foot.move.y) < 2.5f;
  }
  void Lift(int from, int to, float way) {
    const float start = X(from);
    for (int i = from; i <= to; ++i)
      film_.moments[i].bones[bone_].move.y += std::min(kHighest, way * 0.45f) * std::sin(3.14159265f * std::abs(X(i) - start) / way);
  }

  Film& film_;
  int bone_;
};

// --- weight -------------------------------------------------------------------------------------

// What has weight doesn't start, stop or turn round within a frame. Where a text asks for that, a joint takes a few frames, and does before
// and after what it would have done.
class Weight {
 public:
  static constexpr float kHardest[kChannels] = {3, 4.5f, 4.5f, 0.04f, 0.04f, 1, 0.08f};  // change of speed, per frame and frame
  static constexpr float kFurthest[kChannels] = {30, 30, 30, 0.5f, 0.5f, 0.5f, 0.5f};  // within a frame; beyond that it is shown elsewhere
  static constexpr int kRounds = 10;

  static void Give(Film& film, const RigFile& rig) {
    const int end = static_cast<int>(film.moments.size()) - 1;
    for (int bone = 0; bone < static_cast<int>(film.moments[0].bones.size()); ++bone)
      for (int channel = 0; channel < kChannels; ++channel)
        for (int round = 0; round < kRounds; ++round)  // forwards and backwards, so that nothing gets earlier or later
          for (int i = 1; i < end; ++i)
            if (const int at = round % 2 ? end - i : i; !film.steps[at] || !IsPaw(rig.bones[bone])) Soften(film, at, bone, channel);
  }

 private:
  static void Soften(Film& film, int at, int bone, int channel) {
    auto &before = film.moments[at - 1].bones, &now = film.moments[at].bones, &after = film.moments[at + 1].bones;
    if (before[0].scale.x * now[0].scale.x < 0 || now[0].scale.x * after[0].scale.x < 0) return;  // the drawing's other side
    const float come = now[bone][channel] - before[bone][channel], go = after[bone][channel] - now[bone][channel];
    if (std::max(std::abs(come), std::abs(go)) > kFurthest[channel]) return;
    now[bone][channel] += (go - come - Clamp(go - come, -kHardest[channel], kHardest[channel])) / 2;
  }
};

// --- keys ---------------------------------------------------------------------------------------

// As few keys as tell the same: a stretch gets one more where the straight line misses it most.
template <class ValueAt>
void AddKeys(std::vector<KeyFrame>& keys, const Film& film, int from, int to, float miss, const ValueAt& valueAt) {
  float most = miss;
  int worst = -1;
  const float first = valueAt(from), last = valueAt(to);
  for (int i = from + 1; i < to; ++i) {
    const float off = std::abs(valueAt(i) - Lerp(first, last, static_cast<float>(i - from) / (to - from)));
    if (off > most) most = off, worst = i;
  }
  if (worst >= 0) AddKeys(keys, film, from, worst, miss, valueAt);
  if (worst >= 0) AddKeys(keys, film, worst, to, miss, valueAt);
  else keys.push_back({film.Time(to), last, 0});
}

template <class ValueAt>
std::vector<KeyFrame> KeysOf(const Film& film, float miss, const ValueAt& valueAt) {
  std::vector<KeyFrame> keys = {{0, valueAt(0), 0}};
  const int end = static_cast<int>(film.moments.size()) - 1;
  AddKeys(keys, film, 0, end, miss, valueAt);
  const bool still = std::all_of(keys.begin(), keys.end(), [&](const KeyFrame& key) { return std::abs(key.value - keys[0].value) < miss; });
  if (still) keys.resize(1);
  return keys;
}

// Between one side of a drawing and the other lies a line as thin as paper, which nobody should see.
void ShowOtherSideAtOnce(std::vector<KeyFrame>& keys) {
  for (std::size_t i = 1; i < keys.size(); ++i) {
    if (keys[i - 1].value * keys[i].value >= 0) continue;
    keys.insert(keys.begin() + static_cast<std::ptrdiff_t>(i), {keys[i].time - 0.0001f, keys[i - 1].value, 0});
    ++i;
  }
}

void WriteBones(AnimationData& animation, const Film& film) {
  for (int bone = 0; bone < static_cast<int>(film.moments[0].bones.size()); ++bone) {
    for (int channel = 0; channel < kChannels; ++channel) {
      const float rest = Skeleton::Pose::Offset{}[channel];
      auto keys = KeysOf(film, kMiss[channel], [&](int i) { return Skeleton::Pose::Offset(film.moments[i].bones[bone])[channel]; });
      if (channel == static_cast<int>(Channel::ScaleX)) ShowOtherSideAtOnce(keys);
      if (keys.size() == 1 && std::abs(keys[0].value - rest) < kMiss[channel]) continue;
      const auto kept = std::make_shared<const std::vector<KeyFrame>>(std::move(keys));
      animation.bones.push_back({bone, channel, *kept, kept});
    }
  }
}

void WriteSlots(AnimationData& animation, const Film& film) {
  const auto& moments = film.moments;
  for (int slot = 0; slot < static_cast<int>(moments[0].looks.size()); ++slot) {
    SlotTimeline line{slot, {}, {}};
    int last = kAsBefore;
    bool hasAlpha = false;
    for (int i = 0; i < static_cast<int>(moments.size()); ++i) {
      hasAlpha |= moments[i].alphas[slot] >= 0;
      if (moments[i].looks[slot] == last) continue;
      last = moments[i].looks[slot];
      line.looks.push_back({film.Time(i), last});
    }
    if (hasAlpha) line.alpha = KeysOf(film, 0.005f, [&](int i) { return moments[i].alphas[slot] < 0 ? 1 : moments[i].alphas[slot]; });
    if (!line.looks.empty() || hasAlpha) animation.slots.push_back(std::move(line));
  }
}

// "adult00walk1" moves the whole body, and so does a name without a track; "01talkingHead1" doesn't.
bool IsWhole(const std::string& name) {
  for (std::size_t i = 0; i + 1 < name.size(); ++i)
    if (name[i] == '0' && name[i + 1] >= '0' && name[i + 1] <= '9') return name[i + 1] == '0';
  return true;
}

AnimationData Write(const RigFile& rig, const MotionLibrary::Named& named, const std::vector<LoosePart>& loose) {
  const Movement& movement = *named.movement;
  Film film{movement.length / named.speed, movement.loop};
  const int steps = std::max(1, static_cast<int>(std::lround(film.length * kRate)));
  film.moments.assign(steps + 1, MotionMoment(rig));
  film.steps.resize(steps + 1);
  for (int i = 0; i <= steps; ++i) {
    film.moments[i].Clear();
    // The end of a loop is its beginning.
    const bool again = film.loop && i == steps;
    const float time = again ? 0 : movement.length * i / steps;
    movement.AddTo(film.moments[i], time, named.amount);
    film.steps[i] = HasSteps(movement, time);
  }
  AnimationData animation;
  animation.name = named.name;
  animation.duration = film.length;
  animation.growth = named.growth;
  animation.whole = !named.growth && IsWhole(named.name);
  const bool hasWeight = animation.whole && std::any_of(rig.bones.begin(), rig.bones.end(), IsPaw);
  if (hasWeight) Weight::Give(film, rig);
  if (animation.whole) LooseParts(rig, loose).Hang(film, named.loose);
  if (hasWeight) Weight::Give(film, rig);
  for (int bone = 0; animation.whole && bone < static_cast<int>(rig.bones.size()); ++bone) LiftedFeet(film, bone);
  WriteBones(animation, film);
  WriteSlots(animation, film);
  movement.CollectKeys(animation, 0, named.speed, film.length);
  std::stable_sort(animation.order.begin(), animation.order.end(), [](auto& a, auto& b) { return a.time < b.time; });
  std::stable_sort(animation.events.begin(), animation.events.end(), [](auto& a, auto& b) { return a.time < b.time; });
  return animation;
}

}  // namespace

std::vector<AnimationData> CompileMotions(const RigFile& rig, const std::vector<MotionSource>& sources,
                                          std::vector<std::string>& problems) {
  MotionLibrary library(rig, sources, problems);
  std::vector<AnimationData> all;
  for (const auto& named : library.Animations()) all.push_back(Write(rig, named, library.LooseParts()));
  return all;
}

}  // namespace engine
