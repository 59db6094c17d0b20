// StaysInPicture: what hangs above a pet is seen when the pet is held up high, too. Instead of going behind the buttons at the upper
// edge it comes down beside the head, on the side where the picture is wider.

#include "game/core/words.h"

class StaysInPicture : public Component {
 public:
  float aside = 200;            // so far, in units of its canvas, it has to go to leave the face free
  float forTheButtons = 0.12f;  // a part of the picture's height
  FIELDS(aside, forTheButtons)

  void OnFirstRun() override { rest_ = object().Rectangle()->position; }
  void OnFrame() override {
    const Camera* camera = Camera::Main();
    engine::Rectangle* own = object().Rectangle();
    if (!camera || !own) return;
    const Object& above = *object().Parent();
    const Vec3 head = above.ToWorld({rest_, 0});
    const Vec2 at(camera->WorldToScreen(head));
    const float unit = Vec2(camera->WorldToScreen(above.ToWorld({rest_ + Vec2(0, 1), 0}))).y - at.y;  // pixels
    const float over = unit > 0 ? (at.y - (1 - forTheButtons) * engine::Screen::Size().y) / unit + own->size.y * 0.55f : 0;
    if (over <= 0) side_ = 0;
    else if (side_ == 0) side_ = at.x > engine::Screen::Size().x * 0.5f ? -1 : 1;
    const float part = Clamp01(over / (own->size.y * 0.5f));  // it goes round the ears
    const Vec2 place = over <= 0 ? rest_ : rest_ + Vec2(side_ * aside * part * (2 - part), -over);
    if (own->position != place) own->SetPosition(place);
  }

 private:
  Vec2 rest_{0, 0};
  float side_ = 0;
};
REGISTER_COMPONENT(StaysInPicture);
