#include "engine/skeleton/animation_state.h"

#include <cmath>

#include "engine/base/log.h"
#include "engine/skeleton/pose.h"

namespace engine {
namespace {

// Frame times don't add up to exactly one length; a pass that misses its end by less than this has reached
// it.
constexpr float kNearly = 1e-5f;
// Enough for any fade. Who sets another animation in every frame of a paused skeleton gets no longer chain.
constexpr int kLongestMix = 6;

float Smooth(float part) { return part * part * (3 - 2 * part); }

}  // namespace

struct AnimationState::Tracks {
  std::array<Entry, kTracks> current;
  std::vector<Skeleton::Pose::Layer> layers;  // kept from frame to frame
};

float TrackEntry::AnimationTime() const {
  if (end <= 0) return 0;
  return loop ? std::fmod(std::max(0.0f, trackTime), end) : Clamp(trackTime, 0.0f, end);
}

AnimationState::AnimationState(std::shared_ptr<const SkeletonData> data) : data_(std::move(data)), tracks_(std::make_unique<Tracks>()) {
  tracks_->layers.reserve(2 * kTracks);
}
AnimationState::~AnimationState() = default;

// --- setting ------------------------------------------------------------------------------------

Entry AnimationState::Current(int track) const { return track >= 0 && track < kTracks ? tracks_->current[track] : nullptr; }

Entry AnimationState::Make(int track, std::string_view animation, bool loop) const {
  auto entry = std::make_shared<TrackEntry>();
  entry->track = Clamp(track, 0, kTracks - 1);
  entry->name = animation;
  entry->loop = loop;
  entry->mixDuration = defaultMix;
  entry->animation = data_->FindAnimation(animation);
  if (entry->animation) {
    entry->end = entry->animation->duration;
  } else if (const auto* rig = dynamic_cast<const Rig*>(data_.get()); rig && rig->IsFirstMiss(entry->name)) {
    Log::Warning("there is no animation \"" + entry->name + "\"", rig->file.name);
  }
  return entry;
}

Entry AnimationState::MakeEmpty(int track, float mixDuration) const {
  auto entry = std::make_shared<TrackEntry>();
  entry->track = Clamp(track, 0, kTracks - 1);
  entry->isEmpty_ = true;
  entry->end = entry->mixDuration = std::max(0.0f, mixDuration);
  return entry;
}

Entry AnimationState::Set(int track, std::string_view animation, bool loop) { return Put(Make(track, animation, loop)); }
Entry AnimationState::SetEmpty(int track, float mixDuration) { return Put(MakeEmpty(track, mixDuration)); }
Entry AnimationState::Queue(int track, std::string_view animation, bool loop, float delay) {
  return Append(Make(track, animation, loop), delay);
}

Entry AnimationState::Put(Entry entry) {
  const auto keep = weak_from_this().lock();  // a callback may destroy the skeleton
  Entry& current = tracks_->current[entry->track];
  // What a callback sets here is replaced in its turn, and told so; but two that keep answering each other
  // end.
  for (int told = 0; current && !current->ended_ && told < kLongestMix; ++told) {
    const Entry old = current;
    old->ended_ = true;
    old->next_.reset();
    old->onInterrupt(*old);
  }
  if (current) {
    current->ended_ = true;
    entry->mixingFrom_ = current;
    Entry* tail = &entry->mixingFrom_;
    for (int depth = 1; *tail && depth < kLongestMix; ++depth) tail = &(*tail)->mixingFrom_;
    tail->reset();
  } else if (!entry->isEmpty_) {
    entry->mixDuration = 0;  // nothing was there: it is there at once
  }
  return current = entry;
}

Entry AnimationState::Append(Entry entry, float delay) {
  Entry last = tracks_->current[entry->track];
  if (!last) return Put(std::move(entry));
  while (last->next_) last = last->next_;
  entry->delay = delay;
  return last->next_ = entry;
}

void AnimationState::Clear(int track) {
  if (track < 0 || track >= kTracks) return;
  const Entry old = std::exchange(tracks_->current[track], nullptr);
  if (old) old->ended_ = true, old->next_.reset();
}

// --- advancing ----------------------------------------------------------------------------------

void AnimationState::Advance(float seconds) {
  const float step = seconds * speed;
  if (!(step > 0)) return;
  const auto keep = weak_from_this().lock();
  const auto entries = tracks_->current;  // what callbacks set begins with the next update
  for (const Entry& entry : entries) {
    if (!entry || entry->ended_) continue;
    for (TrackEntry* old = entry->mixingFrom_.get(); old; old = old->mixingFrom_.get())
      old->trackTime += step * old->speed, old->mixTime += step;
    entry->mixTime += step;
    const bool hasEnded = AdvanceEntry(*entry, step * entry->speed);
    if (entry->ended_ || !entry->next_ || !hasEnded) continue;
    if (entry->loop || entry->trackTime + kNearly >= entry->end + entry->next_->delay) Put(entry->next_);
  }
}

// Whether it is over: at its end, or a loop at the end of a pass.
bool AnimationState::AdvanceEntry(TrackEntry& entry, float seconds) {
  const float from = entry.begun_ ? entry.trackTime + kNearly : entry.trackTime - kNearly;
  entry.begun_ = true;
  if (!std::isfinite(seconds)) seconds = entry.end;  // a duration of 0 was asked for
  entry.trackTime += seconds;
  if (entry.complete_ && (!entry.loop || entry.end <= 0)) return true;
  if (entry.end <= 0) return Complete(entry), true;

  const float to = entry.trackTime + kNearly, end = entry.end;
  const float first = entry.loop ? std::max(0.0f, std::floor(from / end)) : 0;
  const float last = entry.loop ? std::floor(to / end) : (to >= end ? 1.0f : 0.0f);
  for (float pass = first;; ++pass) {
    RaiseEvents(entry, from, to, pass * end);
    if (entry.ended_ || pass >= last) return last > first;
    Complete(entry);
    if (entry.ended_) return true;
  }
}

void AnimationState::RaiseEvents(TrackEntry& entry, float from, float to, float passStart) {
  if (!entry.animation) return;
  for (const EventKey& event : entry.animation->events) {
    const float time = passStart + event.time;
    if (time <= from || time > to) continue;
    onEvent(entry, {event.name, event.number, event.text});
    if (entry.ended_) return;
  }
}

void AnimationState::Complete(TrackEntry& entry) {
  entry.complete_ = true;
  entry.onInterrupt.Clear();
  entry.onComplete(entry);
  onComplete(entry);
}

// --- posing -------------------------------------------------------------------------------------

void AnimationState::Apply(Skeleton& skeleton) {
  auto& pose = skeleton.pose();
  auto& layers = tracks_->layers;
  layers.clear();
  std::array<int, kTracks + 1> begins{};

  // Oldest first: each entry has what is left of the weight by the ones that replaced it.
  const auto gather = [&](auto& self, const TrackEntry& entry, float weight, bool decides) -> void {
    const bool mixes = entry.mixingFrom_ && entry.mixTime < entry.mixDuration;
    const float mix = mixes ? Smooth(entry.mixTime / entry.mixDuration) : 1;
    const bool shows = decides && mix >= 0.5f;
    if (entry.mixingFrom_) self(self, *entry.mixingFrom_, weight * (1 - mix), decides && !shows);
    const Vec2* step = nullptr;  // a walk that is set anew with every round is still the same one
    for (const auto& walk : pose.walks)
      if (!step && walk.entry && walk.entry->animation == entry.animation) step = &walk.step;
    if (entry.animation && !pose.IsGrown(*entry.animation))
      layers.push_back({entry.animation, entry.AnimationTime(), weight * mix * entry.alpha, shows, step});
  };
  for (int track = 0; track < kTracks; ++track) {
    if (const auto& entry = tracks_->current[track]) gather(gather, *entry, 1, true);
    begins[track + 1] = static_cast<int>(layers.size());
  }

  pose.Begin(layers);
  for (int track = 0; track < kTracks; ++track)
    if (const int count = begins[track + 1] - begins[track]) pose.AddTrack(&layers[begins[track]], count);
  pose.End();

  // What has faded out was posed once more, with a weight of 0, so that nothing of it is left.
  for (auto& entry : tracks_->current)
    if (entry && entry->mixingFrom_ && entry->mixTime >= entry->mixDuration) entry->mixingFrom_.reset();
}

}  // namespace engine
