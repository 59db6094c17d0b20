// GiftBoxAnimation: a present that shakes now and then, so that nobody forgets that there is something in it.

#include "game/core/words.h"

class GiftBoxAnimation : public Component {
 public:
  Vec2 shakeTimeRange{7, 15};  // seconds between two shakes
  Ref<Animator> animator;      // with a clip "Shake"
  FIELDS(shakeTimeRange, NEEDED(animator))
  void OnEnabled() override { SetTimer(); }
  void OnFrame() override;
  void SetTimer();

 private:
  float timer_ = 0, currentTime_ = 0, part_ = 0;
};
REGISTER_COMPONENT(GiftBoxAnimation);

void GiftBoxAnimation::OnFrame() {
  if ((currentTime_ += Time::Delta()) < timer_) return;
  animator->SetTrigger("Shake");
  SetTimer();
}

// Steps of the golden section seem to follow no rule, and take no luck away from the game.
void GiftBoxAnimation::SetTimer() {
  currentTime_ = 0;
  part_ = std::fmod(part_ + 0.618f, 1.0f);
  timer_ = Lerp(shakeTimeRange.x, shakeTimeRange.y, part_);
}
