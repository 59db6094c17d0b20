#pragma once
// BodyWatch: sees in a skeleton, frame by frame, what no living body does: a part that is suddenly somewhere else, a foot that slides
// while it stands, a trunk as thin as paper, limbs of rubber.

#include <map>
#include <string>
#include <vector>

#include "engine/skeleton/pose.h"

namespace motions {

using engine::Vec2;

struct Figures {
  // How far a part is within a frame from where it was heading, in pixels of the drawing. Fast is no jump, straight on or round: who turns
  // a somersault is heading for the next part of the circle.
  float jump = 0;
  std::string jumper;  // whose
  int jumpFrame = 0;   // and when
  int jumps = 0;       // frames with more than kJump
  float slide = 0;     // how far a foot gets while it stands, the body staying where it is
  float slip = 0, way = 0;  // of standing feet and of the body, while it goes somewhere
  float width = 1;     // the thinnest that trunk or head get
  float limb = 1;      // the longest that a leg gets
  Vec2 headMin{engine::kInfinity, engine::kInfinity}, headMax{-engine::kInfinity, -engine::kInfinity};
  int frames = 0;
  float HeadTravel() const { return frames > 0 ? glm::length(headMax - headMin) : 0; }
  void Add(const Figures& other);
};

class BodyWatch {
 public:
  static constexpr float kJump = 20;
  static constexpr float kLifted = 4;  // so high, a foot is in the air; so deep, it scrapes
  // `place`: where the body is, in pixels in the plane of the drawing; `size` is below 0 when it is mirrored. Figures go to whatever
  // plays now.
  void Look(engine::Skeleton::Pose& pose, Vec2 place, float size, Figures& figures);
  void Forget() { parts_.clear(), feet_.clear(); }  // the next frame has nothing to do with the last one

 private:
  struct Part {
    Vec2 at, way, turn;  // since the frame before: where to, and how that has changed
    int look;
    bool hasWay;
  };
  struct Foot {
    bool stands = false;
    Vec2 at{0, 0}, since{0, 0};  // where it is, and where it came down
  };
  void LookAtParts(engine::Skeleton::Pose& pose, Figures& figures);
  void LookAtFeet(engine::Skeleton::Pose& pose, Vec2 place, float size, Figures& figures);
  void LookAtBuild(engine::Skeleton::Pose& pose, Figures& figures);

  std::map<int, Part> parts_;
  std::map<int, Foot> feet_;
  Vec2 place_{0, 0};
  bool isMirrored_ = false;  // some motions turn the drawing round
};

}  // namespace motions
