/*
 * Compares when paws leave and reach the floor with when hop and land sounds are heard. Look runs
 * once a frame, keeps the clock that Hear stamps its sounds with, and turns changes of the lowest
 * paw's height into leaps and landings. Tell then sets each sound beside the nearest moment of its
 * kind.
 */
#include "motions/heard.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <utility>

#include "engine/skeleton/pose.h"

namespace motions {

namespace {
constexpr float kFrame = 1 / 60.0f, kFalls = 4, kStops = 1;  // pixels of the drawing in a frame
constexpr float kApart = 0.06f, kElsewhere = 0.4f;           // seconds; beyond that it belongs to something else
}  // namespace

float LowestPaw(engine::Skeleton::Pose& pose) {
  pose.Place();
  float lowest = engine::kInfinity;
  for (const int paw : pose.rig.paws)
    if (paw >= 0) lowest = std::min(lowest, pose.bones[paw](pose.rig.file.bones[paw].place).y);
  return lowest;
}

void LeapWatch::Look(float lowestPaw) {
  const float way = time_ > 0 ? lowestPaw - before_ : 0;
  // A rise lasts several frames, but stood_ keeps still meanwhile, so the same leap is not entered
  // twice.
  if (way > kFalls && (leaps_.empty() || leaps_.back() < stood_)) leaps_.push_back(stood_);
  if (way < -kFalls) falls_ = true;
  if (way > -kStops && std::exchange(falls_, false)) landings_.push_back(time_);
  if (way < kStops) stood_ = time_;
  before_ = lowestPaw, time_ += kFrame;
}

void LeapWatch::Hear(const std::string& event, const std::string& motion) {
  if (event.ends_with("-hop") || event.ends_with("-land")) sounds_.push_back({motion, time_, event.ends_with("-land")});
}

int LeapWatch::Tell() const {
  int late = 0;
  for (const Sound& sound : sounds_) {
    // A landing at 1.00 heard at 1.10 lies 0.10 apart and is told; one heard at 1.50 finds no
    // partner and is passed over.
    float apart = kElsewhere;
    for (const float moment : sound.lands ? landings_ : leaps_)
      if (std::abs(sound.time - moment) < std::abs(apart)) apart = sound.time - moment;
    if (std::abs(apart) <= kApart || std::abs(apart) >= kElsewhere) continue;
    std::printf("%-50s %s at %.2f, heard %.2f s %s\n", sound.motion.c_str(), sound.lands ? "lands" : "leaps", sound.time - apart,
                std::abs(apart), apart > 0 ? "later" : "earlier");
    ++late;
  }
  return late;
}

}  // namespace motions
