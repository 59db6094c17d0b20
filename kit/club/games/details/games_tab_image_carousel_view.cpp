#include "kit/club/games/details/games_tab_image_carousel_view.h"

#include "engine/draw/texture.h"

namespace Quillon::Subscription::UI {

REGISTER_COMPONENT(ImageCarouselChildView);
REGISTER_COMPONENT(GamesTabImageCarouselView).Operation("Close", &GamesTabImageCarouselView::Close);

void ImageCarouselChildView::Setup(std::shared_ptr<engine::Texture> texture, float preferredHeight, float maxWidth) {
  const float aspect = static_cast<float>(texture->width) / static_cast<float>(texture->height);
  const float width = std::min(aspect * preferredHeight, maxWidth);
  root->SetSize({width, width / aspect});
  image->texture = std::move(texture);
}
void ImageCarouselChildView::Dispose() {
  if (image) image->texture = nullptr;
  object().SetLocalScale({1, 1, 1});
}

void GamesTabImageCarouselView::OnCreated() {
  swipeDetector->OnSwiped.Add(*this, [this](SwipeDirection direction) { OnSwiped(direction); });
}

void GamesTabImageCarouselView::Setup(const Textures& screenshots, int initialIndex) {
  Dispose();
  object().SetActive(!screenshots.empty());
  if (screenshots.empty()) return;
  engine::Canvas::LayOutNow(object());
  focusedViewID = std::clamp(initialIndex, 0, static_cast<int>(screenshots.size()) - 1);
  const float height = contentHolder->Local().Size().y, maxWidth = dynamicContainer->Local().Size().x - 2 * horizontalPadding;
  float x = 0;
  for (const auto& screenshot : screenshots) {
    ImageCarouselChildView& child = views.Add(*childTemplate, contentHolder->object());
    child.Setup(screenshot, height, maxWidth);
    const float half = (child.Width() + spacing) / 2;
    if (views.Count() > 1) x += half;
    child.object().SetLocalPosition({x, 0, 0});
    ScaleView(views.Count() - 1, views.Count() - 1 == focusedViewID ? 1 : 0);
    x += half;
  }
  contentHolder->SetSize({x, contentHolder->size.y});
  contentHolder->object().SetLocalPosition(
      {-views[focusedViewID].object().LocalPosition().x, contentHolder->object().LocalPosition().y, 0});
}

void GamesTabImageCarouselView::Dispose() {
  TryCancelScrollToAnimation();
  views.Clear();
}

// --- paging -------------------------------------------------------------------------------------

void GamesTabImageCarouselView::OnSwiped(SwipeDirection direction) {
  if (direction == SwipeDirection::Right) TryScrollTo(focusedViewID + 1);
  if (direction == SwipeDirection::Left) TryScrollTo(focusedViewID - 1);
}

void GamesTabImageCarouselView::TryScrollTo(int newIndex) {
  if (views.Count() == 0) return;  // another finger has closed them
  const int current = focusedViewID, next = std::clamp(newIndex, 0, views.Count() - 1);
  if (next == current) return;
  focusedViewID = next;
  TryCancelScrollToAnimation();
  engine::Object& strip = contentHolder->object();
  const float from = strip.LocalPosition().x, to = -views[next].object().LocalPosition().x;
  const auto move = [this, &strip, from, to, current, next](float part) {
    strip.SetLocalPosition({engine::Lerp(from, to, engine::Eased(engine::Ease::InOutCubic, part)), strip.LocalPosition().y, 0});
    ScaleView(next, part);
    ScaleView(current, 1 - part);
  };
  scrollToPosAnimID = engine::Tweens::Value(*this, 0, 1, animTime, move).SetUnscaled().Id();
}

void GamesTabImageCarouselView::TryCancelScrollToAnimation() {
  engine::Tweens::Cancel(std::exchange(scrollToPosAnimID, 0));
  for (int i = 0; i < views.Count(); ++i) ScaleView(i, i == focusedViewID ? 1 : 0);
}

void GamesTabImageCarouselView::ScaleView(int index, float focus) {
  const float scale = engine::Lerp(unfocusedViewScale, focusedViewScale, engine::Clamp01(focus));
  views[index].object().SetLocalScale({scale, scale, 1});
}

}  // namespace Quillon::Subscription::UI
