/*
 * Draws a rectangle with a colour at each corner, and moves a band of light across a place again
 * and again. The band gets its two end positions when it is enabled, and a timer in unscaled time
 * carries it between them on each frame.
 */
#include "kit/club/ui/effects/image_gradient.h"

#include "engine/draw/draw_list.h"
#include "kit/club/ui/layout/sizes.h"

namespace Quillon::Subscription::UI {

REGISTER_COMPONENT(ImageGradient);

void ImageGradient::Build(engine::DrawList& list) {
  const engine::Box2 area = Area();
  const engine::Box2 uv = sprite ? sprite->uv : engine::Box2{{0, 0}, {1, 1}};
  const float alpha = ShownColor().a;
  const auto corner = [&](float x, float y, const engine::Color& colour) {
    const engine::Vec2 place = area.min + engine::Vec2(x, y) * area.Size();
    // The picture's rows run the other way from the place, hence 1 - y for the texture alone. The
    // shown colour gives only its alpha, which multiplies that of the corner.
    return engine::Vertex{object().ToWorld({place, 0}), uv.min + engine::Vec2(x, 1 - y) * uv.Size(),
                          engine::PackColor(colour.WithAlpha(colour.a * alpha))};
  };
  const engine::Vertex vertices[] = {corner(0, 0, bottomLeftColor), corner(0, 1, topLeftColor), corner(1, 1, topRightColor),
                                     corner(1, 0, bottomRightColor)};
  static constexpr std::uint16_t kTriangles[] = {0, 1, 2, 2, 3, 0};
  list.Mesh(sprite ? sprite->texture : engine::Texture::White(), vertices, kTriangles);
}

}  // namespace Quillon::Subscription::UI

REGISTER_COMPONENT(ImageGradientLoadingAnimation);

void ImageGradientLoadingAnimation::OnEnabled() {
  if (!root || !gradient) return;
  const engine::Vec2 size = Quillon::Subscription::UI::SizeOf(*gradient);
  const float upright = std::min(std::abs(gradient->LocalEuler().z / 90), 1.0f);
  // An unturned band of 200 by 50 over a root 600 wide gives 200 + 300, so it travels from -500 to
  // 500. At 90 degrees its height of 50 counts instead.
  gradientOffset_ = engine::Lerp(size.x, size.y, upright) + Quillon::Subscription::UI::SizeOf(*root).x / 2;
  minPos_ = {-gradientOffset_, 0}, maxPos_ = {gradientOffset_, 0};
  animTimer_ = 0;
}

void ImageGradientLoadingAnimation::OnFrame() {
  if (!gradient || !gradient->Rectangle()) return;
  animTimer_ += engine::Time::UnscaledDelta();
  // The timer goes below zero for the pause, and the clamp then holds the band at its start. With
  // both times at 1, a timer of 1.02 becomes -0.98.
  if (animTimer_ > animTime) animTimer_ -= animTime + delay;
  const float part = engine::Eased(engine::Ease::InOutSine, engine::Clamp01(animTimer_ / animTime));
  gradient->Rectangle()->SetPosition(engine::Lerp(minPos_, maxPos_, part));
}
