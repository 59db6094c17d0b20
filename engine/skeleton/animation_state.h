#pragma once
// AnimationState: what plays on a skeleton. Animations run on tracks 0..9; a higher track poses over the
// lower ones. Setting an animation gives an entry, which the caller may keep and change while it plays.
//
// Interruption is reported inside the call that replaces the entry, before it returns. Completion is reported
// while the skeleton advances, on every pass of a loop; an entry counts as complete inside its own completion
// callbacks and from then on. Once an entry has completed, its interruption callbacks are dropped before the
// completion callbacks run. A replaced or cleared entry never reports completion.

#include <array>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/signal.h"
#include "engine/skeleton/skeleton_data.h"

namespace engine {

struct TrackEntry;
using Entry = std::shared_ptr<TrackEntry>;  // entries are shared, never pooled: callers keep them

struct SkeletonEvent {
  std::string name;
  float number = 0;
  std::string text;
};

struct TrackEntry : Tracked, std::enable_shared_from_this<TrackEntry> {
  const AnimationData* animation = nullptr;  // none for the empty animation and for a name without animation
  std::string name;                          // as asked for; "" for the empty animation
  int track = 0;
  bool loop = false;
  float speed = 1;
  float trackTime = 0;                     // seconds since it began, passes of a loop added up
  float end = 0;                           // length of the animation; of the empty one: how long it fades
  float alpha = 1;                         // weight; may change while it plays
  float mixTime = 0, mixDuration = 0.25f;  // fading in from what was on the track before
  float delay = 0;                         // of a queued entry: seconds after the end of the one before
  Signal<TrackEntry&> onInterrupt, onComplete;

  float AnimationTime() const;  // within the current pass
  bool IsComplete() const { return complete_; }
  bool IsEmpty() const { return isEmpty_; }

 private:
  friend class AnimationState;
  bool complete_ = false, isEmpty_ = false, ended_ = false;
  bool begun_ = false;  // it has advanced, so that its first moment is over
  Entry mixingFrom_, next_;
};

class AnimationState : public std::enable_shared_from_this<AnimationState> {
 public:
  static constexpr int kTracks = 10;

  explicit AnimationState(std::shared_ptr<const SkeletonData> data);
  ~AnimationState();

  Entry Current(int track) const;
  // Set inside an interruption callback, an animation is replaced at once by the one whose setting
  // interrupted.
  Entry Set(int track, std::string_view animation, bool loop);
  Entry Queue(int track, std::string_view animation, bool loop, float delay = 0);  // behind the current one
  Entry SetEmpty(int track, float mixDuration);
  void Clear(int track);  // at once: the pose stays, nothing is reported

  float speed = 1;  // 0 = paused; a factor beside the component's time scale
  float defaultMix = 0.2f;
  Signal<TrackEntry&, const SkeletonEvent&> onEvent;  // named events of all tracks
  Signal<TrackEntry&> onComplete;                     // completions of all tracks

  // Callbacks may do anything, also destroy the skeleton's object. An entry set inside one first advances at
  // the next update. Advancing by exactly one duration completes inside the call; by 0 applies the current
  // state.
  void Advance(float seconds);
  void Apply(class Skeleton& skeleton);

 private:
  struct Tracks;
  Entry Make(int track, std::string_view animation, bool loop) const;
  Entry MakeEmpty(int track, float mixDuration) const;
  Entry Put(Entry entry);
  Entry Append(Entry entry, float delay);
  bool AdvanceEntry(TrackEntry& entry, float seconds);
  void RaiseEvents(TrackEntry& entry, float from, float to, float passStart);
  void Complete(TrackEntry& entry);
  std::shared_ptr<const SkeletonData> data_;
  std::unique_ptr<Tracks> tracks_;
};

}  // namespace engine
