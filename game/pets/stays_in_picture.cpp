// StaysInPicture: what hangs above a pet is seen when the pet is held up high, too. Instead of going behind the buttons at the upper
// edge it comes down beside the head, on the side where the picture is wider. Above pets that stand close together they move apart.

#include "engine/scene/running.h"
#include "game/core/words.h"

class StaysInPicture : public Component {
 public:
  float aside = 200;            // so far, in units of its canvas, it has to go to leave the face free
  float forTheButtons = 0.12f;  // a part of the picture's height
  FIELDS(aside, forTheButtons)

  void OnFirstRun() override { place_ = rest_ = object().Rectangle()->position; }
  void OnEnabled() override { isNew_ = true; }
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
    place_ = over <= 0 ? rest_ : rest_ + Vec2(side_ * aside * part * (2 - part), -over);
    const float apart = unit > 0 ? Apart(*camera) / unit : 0;
    apart_ = std::exchange(isNew_, false) || std::abs(apart - apart_) < 0.5f ? apart : Lerp(apart_, apart, Clamp01(Time::Delta() * 8));
    const Vec2 place = place_ + Vec2(apart_, 0);
    if (own->position != place) own->SetPosition(place);
  }

 private:
  struct Round {  // as it is seen, in pixels
    Vec2 home;
    float width, x;
  };
  Round Seen(const Camera& camera) const {
    const Object& above = *object().Parent();
    const Vec2 home(camera.WorldToScreen(above.ToWorld({place_, 0})));
    const Vec2 rim(camera.WorldToScreen(above.ToWorld({place_ + Vec2(object().Rectangle()->size.x, 0), 0})));
    return {home, std::abs(rim.x - home.x), home.x};
  }
  // How far this one goes aside when all make room for each other. They keep the order in which their pets stand.
  float Apart(const Camera& camera) const {
    static std::vector<Round> all;  // keeps its memory
    all.clear();
    std::size_t own = 0;
    engine::EachRunning<StaysInPicture>([&](StaysInPicture& one) {
      if (&one == this) own = all.size();
      all.push_back(one.Seen(camera));
    });
    constexpr int kRounds = 12;
    for (int round = 0; round < kRounds; ++round)
      for (std::size_t i = 0; i < all.size(); ++i)
        for (std::size_t j = i + 1; j < all.size(); ++j) {
          Round &left = all[all[i].home.x <= all[j].home.x ? i : j], &right = all[all[i].home.x <= all[j].home.x ? j : i];
          const float least = (left.width + right.width) / 2, height = left.home.y - right.home.y;
          const float missing = std::sqrt(std::max(0.0f, least * least - height * height)) - (right.x - left.x);
          if (missing <= 0 || std::abs(height) >= least) continue;
          left.x -= missing / 2, right.x += missing / 2;
        }
    return all.empty() ? 0 : all[own].x - all[own].home.x;
  }

  Vec2 rest_{0, 0}, place_{0, 0};  // without the others
  float side_ = 0, apart_ = 0;
  bool isNew_ = true;
};
REGISTER_COMPONENT(StaysInPicture);
