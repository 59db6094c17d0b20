/*
 * Measures, frame by frame, how far a skeleton's motion strays from what a body can do, and folds
 * the results into the Figures the caller passes. Look places the pose first, because the three
 * examinations read the bones' transforms. The parts come before the feet: when the drawing turns
 * round, they clear the memory of both. The body's place is stored last, since the feet still need
 * the one from the frame before.
 */
#include "motions/watch.h"

namespace motions {

using Pose = engine::Skeleton::Pose;

// The name and frame of a jump travel with the larger jump, and on a tie the present one stays.
// Sums add up, extremes widen.
void Figures::Add(const Figures& other) {
  if (other.jump > jump) jump = other.jump, jumper = other.jumper, jumpFrame = other.jumpFrame;
  jumps += other.jumps, frames += other.frames, slip += other.slip, way += other.way;
  slide = std::max(slide, other.slide), width = std::min(width, other.width), limb = std::max(limb, other.limb);
  headMin = glm::min(headMin, other.headMin), headMax = glm::max(headMax, other.headMax);
}

void BodyWatch::Look(Pose& pose, Vec2 place, float size, Figures& figures) {
  ++figures.frames;
  pose.Place();
  LookAtParts(pose, figures);
  LookAtFeet(pose, place, size, figures);
  LookAtBuild(pose, figures);
  place_ = place;
}

void BodyWatch::LookAtParts(Pose& pose, Figures& figures) {
  if (const bool isMirrored = pose.bones[0].x.x < 0; isMirrored != isMirrored_) isMirrored_ = isMirrored, Forget();
  std::map<int, Part> now;
  float furthest = 0;
  for (const Pose::Shape& shape : pose.Shapes()) {
    const int slot = pose.rig.file.parts[shape.part].slot;
    // A part that is nearly invisible is left out of `now`, so when it reappears it has no past
    // and can't count as a jump.
    if (pose.slots[slot].alpha < 0.3f) continue;
    Part part{shape.corner + (shape.right + shape.up) * 0.5f, {0, 0}, {0, 0}, pose.slots[slot].look, false};
    if (const auto before = parts_.find(shape.part); before != parts_.end() && before->second.look == part.look) {
      part.way = part.at - before->second.at;
      part.hasWay = true;
      if (before->second.hasWay) part.turn = part.way - before->second.way;
      // A resting part that leaps 50 pixels and stays there gives 50 twice: first the turn is 50,
      // then it is -50 after 50, the smaller of 50 and 100. Steady circling turns by nearly the
      // same each frame, so the second distance stays small.
      const float jump = std::min(glm::length(part.turn), glm::distance(part.turn, before->second.turn));
      furthest = std::max(furthest, jump);
      if (jump > figures.jump)
        figures.jump = jump, figures.jumpFrame = figures.frames, figures.jumper = pose.rig.file.parts[shape.part].name;
    }
    now[shape.part] = part;
  }
  // One frame adds one at most, however many parts jump in it.
  figures.jumps += furthest > kJump;
  parts_ = std::move(now);
}

void BodyWatch::LookAtFeet(Pose& pose, Vec2 place, float size, Figures& figures) {
  const float way = glm::distance(place, place_);
  const bool goes = way > 0.2f && way < 30;
  float slip = 0;
  int standing = 0;
  for (const int paw : pose.rig.paws) {
    if (paw < 0) continue;
    Foot& foot = feet_[paw];
    const auto& move = pose.moves[paw];
    const bool stands =
        move.stand > 0.9f && std::abs(move.move.y) < kLifted && std::abs(move.rotate) < 1 && std::abs(pose.moves[0].move.y) < 1;
    // Only x takes the sign of the size, so a mirrored body isn't upside down: at size -0.5, (100,
    // 40) becomes (-50, 20).
    const Vec2 at = place + Vec2(size, std::abs(size)) * pose.bones[paw](pose.rig.file.bones[paw].place);
    if (stands && foot.stands) {
      if (goes) slip += glm::distance(at, foot.at), ++standing;
      else figures.slide = std::max(figures.slide, glm::distance(at, foot.since) / std::abs(size));
    }
    // While body and foot stay, `since` is kept, so slow drift adds up: ten frames of 1 pixel at
    // size 1 make a slide of 10.
    if (goes || !stands || !foot.stands) foot.since = at;
    foot.stands = stands, foot.at = at;
  }
  if (goes && standing > 0) figures.slip += slip / static_cast<float>(standing), figures.way += way;
}

void BodyWatch::LookAtBuild(Pose& pose, Figures& figures) {
  const auto& bones = pose.rig.file.bones;
  for (int bone = 0; bone < static_cast<int>(bones.size()); ++bone) {
    const engine::Affine& place = pose.bones[bone];
    const std::string& name = bones[bone].name;
    if (name == "chest" || name == "hips" || name == "head") {
      float grown = 1;
      // Growth along the whole chain of parents is divided out, so a trunk that is meant to be
      // small doesn't count as thin.
      for (int one = bone; one >= 0; one = bones[one].parent) grown *= pose.growth[one].scale.x;
      figures.width = std::min(figures.width, glm::length(place.x) / grown);
    }
    if (name == "head") {
      const Vec2 at = place(bones[bone].place);
      figures.headMin = glm::min(figures.headMin, at), figures.headMax = glm::max(figures.headMax, at);
    }
    if (const int paw = pose.rig.paws[bone]; paw >= 0) {
      const auto& above = pose.bones[bones[bone].parent];
      const float length = glm::length(place.y) / std::max(0.01f, glm::length(above.y)) / pose.growth[bone].scale.y;
      figures.limb = std::max(figures.limb, length);
    }
  }
}

}  // namespace motions
