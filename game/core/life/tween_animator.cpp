/*
 * Plays the steps in data as sets of tweens, one for each value that has to change. PerformTween
 * is the way in, for content as for OnEnabled: it turns the step down or cancels what runs, keeps
 * the first values once, and puts the ids of the new tweens in tweenIds_. Waiting, pausing and
 * cancelling all work from that list, while ResetToInitialValues works from initial_. Disabling
 * pauses or cancels, and the next enabling resumes or resets to match.
 */
#include "game/core/life/tween_animator.h"

REGISTER_COMPONENT(TweenAnimator)
    .Operation("PerformTween", &TweenAnimator::PerformTween)
    .Operation("CancelTween", &TweenAnimator::CancelTween)
    .Operation("ResetToInitialValues", &TweenAnimator::ResetToInitialValues);

namespace {

// What can wear a colour; an object has one of them as a rule.
template <class Do>
void EachColor(const Component& on, Do&& work) {
  if (auto* image = on.Get<Image>()) work(image->color);
  if (auto* sprite = on.Get<SpriteRenderer>()) work(sprite->color);
  if (auto* text = on.Get<Text>()) work(text->color);
}

// An object with a rectangle is placed by its anchored position. Its z reads as 0, so a step
// counts as already there only if its own z is 0 too.
Vec3 PlaceOf(const Object& object) { return object.Rectangle() ? Vec3(object.Rectangle()->position, 0) : object.LocalPosition(); }
void Place(Object& object, Vec3 to) {
  if (object.Rectangle()) object.Rectangle()->SetPosition(Vec2(to));
  else object.SetLocalPosition(to);
}

// The event lists may be shorter than data; a step without an entry raises nothing.
void Raise(const std::vector<Signal<>>& events, int index) {
  if (index >= 0 && index < static_cast<int>(events.size())) events[index]();
}

}  // namespace

void TweenAnimator::OnEnabled() {
  // The index is -1 only until the first step starts and isn't set back when a step ends, so later
  // enablings come in here even when nothing was running.
  if (currentTweenIndex_ != -1) {
    if (!pauseOnDisable) ResetToInitialValues();
    else
      for (int id : tweenIds_) Tweens::Resume(id);
  }
  if (pauseOnDisable) return;
  // While one step of this loop runs, a later one is turned down, unless it has
  // doNotWaitForComplete; then it cancels the earlier one and takes over.
  for (int i = 0; i < static_cast<int>(data.size()); ++i)
    if (data[i].performOnEnable) PerformTween(i);
}

void TweenAnimator::OnDisabled() {
  if (!pauseOnDisable || currentTweenIndex_ == -1) return CancelTween();
  for (int id : tweenIds_) Tweens::Pause(id);
}

void TweenAnimator::PerformTween(int index) {
  if (index < 0 || index >= static_cast<int>(data.size()))
    return engine::Log::Error("TweenAnimator has no step " + std::to_string(index), Name());
  // A copy, so that a begin event which changes data can't alter this step halfway through or
  // leave a dangling reference.
  const TweenData step = data[index];
  if ((IsObjectTweening() && !step.doNotWaitForComplete) || !object().IsActiveInHierarchy()) return;
  currentTweenIndex_ = index;
  // Also drops the ids of tweens that have run out, so that tweenIds_ holds those of this step
  // alone.
  CancelTween();
  // Taken once, before this component has changed anything; taken again later, it would keep the
  // result of an earlier step. A group's alpha replaces that of the colours.
  if (!initial_) {
    initial_ = Values{object().LocalPosition(), object().LocalEuler(), object().LocalScale()};
    EachColor(*this, [&](const Color& color) { initial_->color = color, initial_->alpha = color.a; });
    if (auto* group = Get<Group>()) initial_->alpha = group->alpha;
  }
  if (step.performBeginEvent) Raise(customBeginEvents, index);

  // Takes the latest tween started. Values that already match start none, and if all match, its id
  // stays unset and no complete event is attached.
  Tween last;
  const auto start = [&](Tween tween) {
    last = tween.SetEase(step.easeType).SetDelay(step.delay).SetLoops(step.loopCount);
    tweenIds_.push_back(tween.Id());
  };
  Object& own = object();
  if (step.move && PlaceOf(own) != step.position)
    start(own.Rectangle() ? Tweens::MoveAnchored(own, Vec2(step.position), step.duration)
                          : Tweens::MoveLocal(own, step.position, step.duration));
  if (step.rotate && own.LocalEuler() != step.rotation) start(Tweens::RotateLocal(own, step.rotation, step.duration));
  if (step.changeScale && own.LocalScale() != step.scale) start(Tweens::Scale(own, step.scale, step.duration));
  if (step.changeColor) StartColor(step, start);
  if (step.changeAlpha) StartAlpha(step, start);
  // All of a step end in the same frame. The event comes with the last of them, so that it finds the step
  // over and may start the next one.
  if (last.Id() && step.performCompleteEvent) last.OnComplete([this, index] { Raise(customCompleteEvents, index); });
}

// The image's colour is compared before the sprite's. A Text alone ends in the error.
void TweenAnimator::StartColor(const TweenData& step, const std::function<void(Tween)>& start) {
  const auto* image = Get<Image>();
  const auto* sprite = Get<SpriteRenderer>();
  if (!image && !sprite) return engine::Log::Error("No components found!", Name());
  if (!((image ? image->color : sprite->color) == step.color)) start(Tweens::Tint(object(), step.color, step.duration));
}

// A group and a colour fade in separate tweens, so one step may start both. Differences up to
// TOLERANCE count as there already: from 0.5 to 0.5005 nothing starts.
void TweenAnimator::StartAlpha(const TweenData& step, const std::function<void(Tween)>& start) {
  const auto* group = Get<Group>();
  if (group && std::abs(group->alpha - step.alpha) > TOLERANCE) start(Tweens::GroupAlpha(object(), step.alpha, step.duration));
  std::optional<float> shown;  // of the first that there is
  // Once set, the value hands itself back: an image at 0.3 followed by a text at 1 leaves 0.3.
  EachColor(*this, [&](const Color& color) { shown = shown.value_or(color.a); });
  if (!shown && !group) return engine::Log::Error("No components found!", Name());
  if (shown && std::abs(*shown - step.alpha) > TOLERANCE) start(Tweens::Alpha(object(), step.alpha, step.duration));
}

void TweenAnimator::CancelTween() {
  for (int id : tweenIds_) Tweens::Cancel(id);
  tweenIds_.clear();
}

bool TweenAnimator::IsObjectTweening() const {
  // Finished tweens keep their ids in the list until the next CancelTween, so a filled list alone
  // doesn't mean that something runs.
  return std::any_of(tweenIds_.begin(), tweenIds_.end(), [](int id) { return Tweens::IsRunning(id); });
}

void TweenAnimator::ResetToInitialValues() {
  // Nothing is kept before the first step. Tweens still running are left alone; on the way through
  // OnEnabled, OnDisabled has cancelled them before.
  if (!initial_) return;
  object().SetLocalPosition(initial_->position);
  object().SetLocalEuler(initial_->rotation);
  object().SetLocalScale(initial_->scale);
  EachColor(*this, [&](Color& color) { color = initial_->color.WithAlpha(initial_->alpha); });
  if (auto* group = Get<Group>()) group->alpha = initial_->alpha;
}

// --- for whoever writes the steps: from the object into a step and back ----------------------------

TweenData TweenAnimator::CollectCurrentData(int index) {
  // Empty data gives a default step, but a wrong index into a filled list throws from at().
  if (data.empty()) return {};
  TweenData& step = data.at(index);
  step.position = PlaceOf(object());
  step.rotation = object().LocalEuler();
  step.scale = object().LocalScale();
  if (auto* sprite = Get<SpriteRenderer>()) step.color = sprite->color;
  if (auto* image = Get<Image>()) step.alpha = image->color.a;
  // Comes after the image, so the group's alpha wins where both exist.
  if (auto* group = Get<Group>()) step.alpha = group->alpha;
  return step;
}

void TweenAnimator::ApplyCurrentData(int index) {
  const TweenData& step = data.at(index);
  if (step.move) Place(object(), step.position);
  if (step.changeScale) object().SetLocalScale(step.scale);
  if (step.rotate) object().SetLocalEuler(step.rotation);
  EachColor(*this, [&](Color& color) {
    // The recolouring keeps the present alpha: at 0.4 it stays 0.4 whatever the step's colour
    // holds, until changeAlpha sets it on the next line.
    if (step.changeColor) color = step.color.WithAlpha(color.a);
    if (step.changeAlpha) color.a = step.alpha;
  });
  if (auto* group = Get<Group>(); group && step.changeAlpha) group->alpha = step.alpha;
}
