#pragma once
// Whether one hears a body leap and land when one sees it.

#include <string>
#include <vector>

#include "engine/skeleton/skeleton.h"

namespace motions {

// Watches the paws and listens. Paws that fall and then stop have come down, on the floor or on a toy; paws that stood and then fly up have
// left it.
class LeapWatch {
 public:
  void Look(float lowestPaw);  // once a frame; in pixels of the drawing
  void Hear(const std::string& event, const std::string& motion);
  int Tell() const;  // every leap and landing that sounds more than 60 ms beside its picture; how many there are

 private:
  struct Sound {
    std::string motion;
    float time;
    bool lands;
  };
  std::vector<float> leaps_, landings_;
  std::vector<Sound> sounds_;
  float time_ = 0, before_ = 0, stood_ = 0;
  bool falls_ = false;
};

float LowestPaw(engine::Skeleton::Pose& pose);

}  // namespace motions
