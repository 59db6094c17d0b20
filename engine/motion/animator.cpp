/*
 * Plays one named clip at a time on an object and its children. Starting a clip stores the rest
 * pose of each track's target; each frame then puts that pose back and lays the curve values for
 * the current time on top. The stored poses stand in the same order as the clip's tracks, so one
 * index serves both, and they are dropped when the clip ends or is stopped.
 */
#include "engine/motion/animator.h"

#include "engine/base/time.h"
#include "engine/scene/registry.h"
#include "engine/ui/canvas.h"

namespace engine {

REGISTER_COMPONENT(Animator)
    .Operation("SetTrigger", &Animator::SetTrigger)
    .Operation("Stop", &Animator::Stop)
    .Check([](Animator& animator, ReadContext& context) {
      context.where = {"startClip"};
      // An empty start clip means that nothing plays by itself; only a name that no clip has is
      // reported.
      if (!animator.startClip.empty() && std::ranges::find(animator.clips, animator.startClip, &AnimatorClip::name) == animator.clips.end())
        context.Problem("there is no clip \"" + animator.startClip + "\"");
    });

void Animator::OnEnabled() {
  if (!startClip.empty()) SetTrigger(startClip);
}

float Animator::ClipLength(const std::string& name) const {
  for (const AnimatorClip& clip : clips)
    if (clip.name == name) return clip.length;
  return 0;
}

void Animator::SetTrigger(const std::string& name) {
  for (std::size_t i = 0; i < clips.size(); ++i) {
    if (clips[i].name != name) continue;
    // The old clip must be undone before the rest is read, or its offsets would become part of the
    // new rest pose.
    Stop();
    playing_ = static_cast<int>(i), time_ = 0;
    for (const AnimatorTrack& track : clips[i].tracks) {
      Object& target = track.target ? *track.target : object();
      if (target.Rectangle()) Canvas::LayOutNow(target);  // one that was shown just now has no place yet
      const Group* group = target.Get<Group>();
      rest_.push_back(
          {track.property, &target, target.LocalPosition(), target.LocalEuler(), target.LocalScale(), group ? group->alpha : 1});
    }
    return;
  }
}

void Animator::Stop() {
  RestoreRest();
  playing_ = -1;
  rest_.clear();
}

void Animator::OnFrame() {
  if (playing_ < 0) return;
  const AnimatorClip& clip = clips[static_cast<std::size_t>(playing_)];
  time_ += unscaled ? Time::UnscaledDelta() : Time::Delta();
  // With a length of 0.4, a time of 0.5 becomes 0.1. A length of 0 must not reach fmod, which
  // would give NaN.
  if (clip.loop && clip.length > 0) time_ = std::fmod(time_, clip.length);
  RestoreRest();  // several tracks may move one target: each adds to the rest pose
  Apply(std::min(time_, clip.length));
  // A clip that runs out keeps its last pose: the rest is forgotten without being put back.
  if (!clip.loop && time_ >= clip.length) playing_ = -1, rest_.clear();
}

void Animator::RestoreRest() {
  for (const Rest& rest : rest_) {
    // The target may be gone by now; its entry stays, so that the others still match their tracks.
    if (!rest.object) continue;
    switch (rest.property) {  // only what the clip moves: the rest may be somebody else's just now
      case AnimatorProperty::MoveX:
      case AnimatorProperty::MoveY:
      case AnimatorProperty::MoveZ: rest.object->SetLocalPosition(rest.position); break;
      case AnimatorProperty::Turn: rest.object->SetLocalEuler(rest.euler); break;
      case AnimatorProperty::ScaleX:
      case AnimatorProperty::ScaleY:
      case AnimatorProperty::Scale: rest.object->SetLocalScale(rest.scale); break;
      case AnimatorProperty::Alpha:
        if (Group* group = rest.object->Get<Group>()) group->alpha = rest.alpha;
        break;
    }
  }
}

// Needs RestoreRest just before, as offsets are added to what the target has now: a rest of 10 and
// a value of 8 give 18, but without the restore the next frame would give 26.
void Animator::Apply(float time) {
  const std::vector<AnimatorTrack>& tracks = clips[static_cast<std::size_t>(playing_)].tracks;
  for (std::size_t i = 0; i < tracks.size(); ++i) {
    Object* target = rest_[i].object.get();
    if (!target) continue;
    const float value = tracks[i].curve.At(time);
    const Vec3 at = target->LocalPosition(), scale = target->LocalScale();
    switch (tracks[i].property) {
      case AnimatorProperty::MoveX: target->SetLocalPosition(at + Vec3(value, 0, 0)); break;
      case AnimatorProperty::MoveY: target->SetLocalPosition(at + Vec3(0, value, 0)); break;
      case AnimatorProperty::MoveZ: target->SetLocalPosition(at + Vec3(0, 0, value)); break;
      case AnimatorProperty::Turn: target->SetLocalEuler(target->LocalEuler() + Vec3(0, 0, value)); break;
      case AnimatorProperty::ScaleX: target->SetLocalScale({scale.x * value, scale.y, scale.z}); break;
      case AnimatorProperty::ScaleY: target->SetLocalScale({scale.x, scale.y * value, scale.z}); break;
      case AnimatorProperty::Scale: target->SetLocalScale(scale * value); break;
      case AnimatorProperty::Alpha:
        if (Group* group = target->Get<Group>()) group->alpha = rest_[i].alpha * value;
        break;
    }
  }
}

}  // namespace engine
