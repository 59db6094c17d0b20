/*
 * Works out what a movement does to the body at a given time. AddTo lets the movements it uses add
 * to the same MotionMoment first, each in its own time and with its share of the amount, and then
 * adds its own curves, slots, swings and steps. As all of them share that one moment, it must be
 * cleared before the outermost AddTo. A curve needs its keys in order of time, and one call of
 * Finish before At reads it. CollectKeys goes down the same tree for draw order and events, which
 * are copied with their times rather than blended.
 */
#include "engine/skeleton/movement.h"

#include "engine/base/ease.h"

namespace engine {
namespace {

constexpr float kTurn = 2 * 3.14159265f;

bool IsFactor(int channel) { return channel == static_cast<int>(Channel::ScaleX) || channel == static_cast<int>(Channel::ScaleY); }
bool IsSwitch(int channel) { return channel >= static_cast<int>(Channel::Stand); }

// Turns and moves add up, factors multiply, and switches go over to the new value, so for them the
// order of calls counts. A factor is weakened towards 1: 1.2 with an amount of 0.5 multiplies by
// 1.1.
void AddValue(Skeleton::Pose::Offset& offset, int channel, float value, float amount) {
  float& sum = offset[channel];
  if (IsFactor(channel)) sum *= 1 + (value - 1) * amount;
  else if (IsSwitch(channel)) sum = Lerp(sum, value, amount);
  else sum += value * amount;
}

}  // namespace

// --- curves -------------------------------------------------------------------------------------

// What overshoots is a body on its way, and no body has its full speed at once.
static bool Swings(int ease) { return ease == static_cast<int>(Ease::OutBack); }

void MotionCurve::Finish(float loopLength) {
  if (loopLength > 0 && keys_.size() > 1) {  // one key more at both ends, so that it flows through the end of the loop
    const Key first = keys_.front(), last = keys_.back();
    // A closed loop has a key at its end already, so the copies come from the keys next to the
    // ends: 0, 0.5, 1.5 and 2 in a loop of 2 get -0.5 and 2.5. Keys at 0 and 1 alone get -1 and 2.
    const bool isClosed = last.time >= loopLength - 1e-4f;
    const Key before = isClosed ? keys_[keys_.size() - 2] : last, after = isClosed ? keys_[1] : first;
    keys_.insert(keys_.begin(), {before.time - loopLength, before.value, before.ease});
    keys_.push_back({after.time + loopLength, after.value, after.ease});
  }
  for (std::size_t i = 1; i + 1 < keys_.size(); ++i) {
    const Key &a = keys_[i - 1], &b = keys_[i], &c = keys_[i + 1];
    const float in = (b.value - a.value) / std::max(1e-4f, b.time - a.time);
    const float out = (c.value - b.value) / std::max(1e-4f, c.time - b.time);
    // Slopes of 10 and 30 give 15, nearer to the flatter one. At a turning point or beside a level
    // stretch the slope stays 0.
    if (in * out > 0) keys_[i].slope = 2 * in * out / (in + out);  // never overshoots
  }
}

float MotionCurve::At(float time) const {
  // Of keys at the same time the last one wins, and the next lies truly later, so span is never 0.
  // The curve must not be empty.
  std::size_t next = 0;
  while (next < keys_.size() && keys_[next].time <= time) ++next;
  if (next == 0) return keys_.front().value;
  if (next == keys_.size()) return keys_.back().value;
  const Key &a = keys_[next - 1], &b = keys_[next];
  const float span = b.time - a.time, part = (time - a.time) / span;
  if (b.ease != kFlow) return Lerp(a.value, b.value, Eased(static_cast<Ease>(b.ease), Swings(b.ease) ? part * part * (2 - part) : part));
  const float two = part * part, three = two * part;
  return a.value * (2 * three - 3 * two + 1) + a.slope * span * (three - 2 * two + part) + b.value * (3 * two - 2 * three) +
         b.slope * span * (three - two);
}

// --- movements ----------------------------------------------------------------------------------

void MotionMoment::Clear() {
  std::fill(bones.begin(), bones.end(), Skeleton::Pose::Offset{});
  std::fill(looks.begin(), looks.end(), kAsBefore);
  std::fill(alphas.begin(), alphas.end(), kNoAlpha);
}

namespace {

void AddStep(MotionMoment& moment, const Movement::Step& step, float phase, float amount) {
  auto& paw = moment.bones[step.paw];
  phase -= std::floor(phase);
  if (phase < step.ground) {
    // With a stride of 40 the paw goes evenly from 20 to -20 on the floor, and in the air it
    // swings back to 20.
    paw.move.x += amount * step.stride * (0.5f - phase / step.ground);
    return;
  }
  const float air = (phase - step.ground) / (1 - step.ground);
  paw.move.x += amount * step.stride * (air * air * (3 - 2 * air) - 0.5f);
  paw.move.y += amount * step.lift * std::sin(kTurn / 2 * std::pow(air, 0.85f));
  paw.rotate -= amount * step.roll * std::sin(kTurn * air);  // heel first up, then toes
}

void AddSlot(MotionMoment& moment, const Movement::SlotLine& line, float time, float amount) {
  int look = kAsBefore;
  for (const SlotKey& key : line.looks)
    if (key.time <= time) look = key.look;
  if (look != kAsBefore && amount >= 0.5f) moment.looks[line.slot] = look;
  if (line.alpha.IsEmpty()) return;
  float& alpha = moment.alphas[line.slot];
  // No alpha yet counts as 1. Two lines that ask for 0.5 with half the amount leave 0.75 * 0.75.
  alpha = (alpha < 0 ? 1 : alpha) * (1 + (line.alpha.At(time) - 1) * amount);
}

}  // namespace

void Movement::AddTo(MotionMoment& moment, float time, float amount) const {
  for (const Use& use : uses) {
    const float since = time - use.at;
    // A loop stops after its time, but a movement that doesn't loop holds its last moment, unless
    // a fade has taken it out.
    if (since < 0 || (use.movement->loop && since > use.lasts)) continue;
    float part = 1;
    if (use.fade > 0) part = Clamp01(std::min(since, use.lasts - since) / use.fade), part = part * part * (3 - 2 * part);
    const float inside = since * use.speed, end = use.movement->length;
    use.movement->AddTo(moment, use.movement->loop ? std::fmod(inside, end) : std::min(inside, end), amount * use.amount * part);
  }
  // What it says itself comes last, so that it has the last word about looks and standing paws.
  for (const Line& line : lines) AddValue(moment.bones[line.bone], line.channel, line.curve.At(time), amount);
  for (const SlotLine& line : slots) AddSlot(moment, line, time, amount);
  for (const Swing& swing : swings) {
    const float value = swing.amount * std::sin(kTurn * (swing.times * time / length - swing.lag));
    AddValue(moment.bones[swing.bone], swing.channel, IsFactor(swing.channel) ? 1 + value : value, amount);
  }
  for (const Step& step : steps) AddStep(moment, step, time / length + step.begin, amount);
}

void Movement::CollectKeys(AnimationData& all, float begin, float speed, float end) const {
  const float nearly = 1e-4f;
  // Each round of a loop gives its keys again, shifted by its length in the time of the whole. A
  // round that would only begin at the end is left out.
  for (float pass = begin; pass < end - nearly; pass += length / speed) {
    for (OrderKey key : order)
      if ((key.time = pass + key.time / speed) < end + nearly) all.order.push_back(key);
    for (EventKey key : events)
      if ((key.time = pass + key.time / speed) < end + nearly) all.events.push_back(key);
    // Speeds multiply on the way down. With a speed of 2, something used at 1 for 2 seconds runs
    // from 0.5 to 1.5 after the start of this pass.
    for (const Use& use : uses)
      use.movement->CollectKeys(all, pass + use.at / speed, use.speed * speed, std::min(end, pass + (use.at + use.lasts) / speed));
    if (!loop || length <= 0) break;
  }
}

}  // namespace engine
