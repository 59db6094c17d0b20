#include "engine/base/time.h"
#include "engine/scene/registry.h"
#include "engine/ui/touching.h"
#include "engine/ui/widgets.h"

namespace engine {

REGISTER_COMPONENT(ScrollView).Operation("StopMoving", &ScrollView::StopMoving);

namespace {

constexpr float kSpring = 14;     // how fast content that was pulled too far comes back
constexpr float kPull = 0.55f;    // how much of a pull over the end is followed at first
constexpr float kStandstill = 1;  // units a second that nobody sees

// Pulled over the end, the content follows less and less, never further than the view's own length.
float Stretched(float over, float length) {
  return length <= 0 ? 0 : (1 - 1 / (std::abs(over) * kPull / length + 1)) * length * Sign(over);
}

// The pull that stretches so far: content caught on its way back stays under the finger.
float PullFor(float over, float length) {
  const float part = std::min(std::abs(over) / std::max(length, 0.001f), 0.95f);
  return part / (1 - part) * length / kPull * Sign(over);
}

// A spring that comes to rest without swinging, solved exactly: right for a frame of any length.
void Spring(float& away, float& speed, float seconds) {
  const float push = speed + kSpring * away, left = std::exp(-kSpring * seconds);
  const float next = (away + push * seconds) * left;
  speed = push * left - kSpring * next;
  away = next;
}

}  // namespace

// In the view's units.
struct ScrollView::Boxes {
  Box2 view, content;
  Vec2 Hidden() const { return content.Size() - view.Size(); }
  // How far the content is beyond its place; what fits into the view lies at the upper left.
  Vec2 Over() const {
    Vec2 over(0);
    if (Hidden().x <= 0 || content.min.x > view.min.x) over.x = content.min.x - view.min.x;
    else if (content.max.x < view.max.x) over.x = content.max.x - view.max.x;
    if (Hidden().y <= 0 || content.max.y < view.max.y) over.y = content.max.y - view.max.y;
    else if (content.min.y > view.min.y) over.y = content.min.y - view.min.y;
    return over;
  }
};

bool ScrollView::Measure(Boxes& boxes) const {
  const Rectangle* inner = content ? content->Rectangle() : nullptr;
  const Rectangle* outer = content && content->Parent() ? content->Parent()->Rectangle() : nullptr;
  if (!inner || !outer) return false;
  const Vec2 at(content->LocalPosition()), scale(content->LocalScale());
  boxes.view = outer->Local();
  boxes.content = {at + inner->Local().min * scale, at + inner->Local().max * scale};
  return true;
}

void ScrollView::MoveContent(Vec2 by) {
  if (by != Vec2(0)) content->Rectangle()->SetPosition(content->Rectangle()->position + by);
}

Vec2 ScrollView::Normalized() const {
  Boxes boxes;
  if (!Measure(boxes)) return {0, 1};
  const Vec2 hidden = boxes.Hidden(), before = boxes.view.min - boxes.content.min;
  return {hidden.x > 0 ? before.x / hidden.x : 0, hidden.y > 0 ? before.y / hidden.y : 1};
}

void ScrollView::SetNormalized(Vec2 place) {
  Boxes boxes;
  if (content) Canvas::LayOutNow(*content);  // perhaps it was only just filled
  if (!Measure(boxes)) return;
  const Vec2 hidden = boxes.Hidden(), to = boxes.view.min - place * hidden;
  MoveContent({hidden.x > 0 ? to.x - boxes.content.min.x : 0, hidden.y > 0 ? to.y - boxes.content.min.y : 0});
}

// --- dragging ----------------------------------------------------------------------------------------

ScrollView* ScrollView::Outer() const { return object().Parent() ? object().Parent()->GetInParents<ScrollView>() : nullptr; }

void ScrollView::OnPotentialDrag(PointerEvent& event) {
  StopMoving();
  if (ScrollView* outer = Outer()) outer->StopMoving();
}

void ScrollView::OnBeginDrag(PointerEvent& event) {
  const Vec2 way = glm::abs(event.position - event.pressPosition);
  ScrollView* outer = Outer();
  // A drag along the other axis is meant for the view around this one.
  if (outer && !(way.x > way.y ? horizontal : vertical)) {
    event.dragged = outer->object();
    return;
  }
  Boxes boxes;
  dragging_ = Measure(boxes) && PlaceOn(*content->Parent(), event.pressPosition, grabbed_);
  if (!dragging_) return;
  const Vec2 over = boxes.Over(), view = boxes.view.Size();
  started_ = content->Rectangle()->position - over + Vec2(PullFor(over.x, view.x), PullFor(over.y, view.y));
}

void ScrollView::OnDrag(PointerEvent& event) {
  Boxes boxes;
  Vec2 finger;
  if (!dragging_ || !Measure(boxes) || !PlaceOn(*content->Parent(), event.position, finger)) return;
  const Vec2 wish = started_ + finger - grabbed_ - content->Rectangle()->position;
  boxes.content.min += wish, boxes.content.max += wish;
  const Vec2 over = boxes.Over(), view = boxes.view.Size();
  const Vec2 allowed = elastic ? Vec2(Stretched(over.x, view.x), Stretched(over.y, view.y)) : Vec2(0);
  MoveContent((wish - over + allowed) * Vec2(horizontal, vertical));
}

// A tap that slipped has moved the list a little, but it doesn't push it.
void ScrollView::OnEndDrag(PointerEvent& event) {
  dragging_ = false;
  if (event.IsTap()) StopMoving();
}

// --- moving on ---------------------------------------------------------------------------------------

void ScrollView::OnLateFrame() {
  const float seconds = Time::UnscaledDelta();
  if (!content || !content->Rectangle() || seconds <= 0) return;
  if (last_.x == kInfinity) return void(last_ = content->Rectangle()->position);  // it was only just made, and nobody has laid it out yet
  if (dragging_)
    velocity = Lerp(velocity, (content->Rectangle()->position - last_) / seconds, std::min(1.0f, 20 * seconds));
  else Glide(seconds);
  const Vec2 now = content->Rectangle()->position;
  const bool moved = now != last_;
  last_ = now;
  if (moved) onScrolled(Normalized());
}

void ScrollView::Glide(float seconds) {
  Boxes boxes;
  if (!Measure(boxes)) return;
  const Vec2 over = boxes.Over();
  Vec2 step(0);
  for (int axis = 0; axis < 2; ++axis) {
    float& speed = velocity[axis];
    if (!(axis == 0 ? horizontal : vertical)) {
      speed = 0;
    } else if (over[axis] != 0 && elastic) {
      float away = over[axis];
      Spring(away, speed, seconds);
      if (std::abs(away) < 0.1f && std::abs(speed) < kStandstill) away = speed = 0;
      step[axis] = away - over[axis];
    } else if (over[axis] != 0) {
      step[axis] = -over[axis], speed = 0;
    } else {
      speed = inertia && std::abs(speed) >= kStandstill ? speed * std::pow(deceleration, seconds) : 0;
      step[axis] = speed * seconds;
    }
  }
  MoveContent(step);
}

}  // namespace engine
