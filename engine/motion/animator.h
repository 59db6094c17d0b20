#pragma once
// Animator: plays short authored movements of an object and its children: a counter that shakes, a lid that opens. Values are
// laid over the rest pose (scale as a factor), so one clip suits many objects.
//
//   "Animator": { "clips": [ { "name": "Play", "length": 0.4, "tracks": [
//       { "property": "MoveX", "curve": { "keys": [ { "time": 0 }, { "time": 0.1, "value": 8 }, { "time": 0.4 } ] } } ] } ] }

#include <string>
#include <vector>

#include "engine/base/ease.h"
#include "engine/scene/component.h"

namespace engine {

NAMED_ENUM(AnimatorProperty, MoveX, MoveY, MoveZ, Turn, ScaleX, ScaleY, Scale, Alpha)

struct AnimatorTrack {
  Ref<Object> target;  // none: the animator's own object
  AnimatorProperty property = AnimatorProperty::Scale;
  Curve curve;
  FIELDS(target, property, curve)
};
struct AnimatorClip {
  std::string name;  // also the trigger that starts it
  float length = 1;
  bool loop = false;
  std::vector<AnimatorTrack> tracks;
  FIELDS(name, length, loop, tracks)
};

class Animator : public Component {
 public:
  std::vector<AnimatorClip> clips;
  std::string startClip;
  bool unscaled = false;
  FIELDS(clips, startClip, unscaled)

  void SetTrigger(const std::string& name);  // starts that clip from its beginning; an unknown name does nothing
  void Stop();                               // back to rest
  bool IsPlaying() const { return playing_ >= 0; }
  float ClipLength(const std::string& name) const;  // 0 when there is none

  void OnEnabled() override;
  void OnFrame() override;
  void OnDisabled() override { Stop(); }

 private:
  struct Rest {  // a track's target as it was before the clip
    AnimatorProperty property;
    Ref<Object> object;
    Vec3 position, euler, scale;
    float alpha = 1;
  };
  void Apply(float time);
  void RestoreRest();
  int playing_ = -1;
  float time_ = 0;
  std::vector<Rest> rest_;  // one per track
};

}  // namespace engine
