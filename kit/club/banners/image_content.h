#pragma once
// ImageContent: a picture as wide as its place and as high as it needs to be. A tap opens its link, or does what
// its page has for a picture without one.

#include <memory>
#include <string>

#include "engine/engine.h"

namespace Quillon::Subscription::UI {

class ImageContent : public engine::Component {
 public:
  engine::Ref<engine::Rectangle> root;  // gets the picture's height
  engine::Ref<engine::RawImage> image;
  engine::Signal<> onClickWithoutLink;
  FIELDS(root, image, onClickWithoutLink)

  // dynamicSize: the height follows the picture.
  void Setup(std::shared_ptr<engine::Texture> texture, const std::string& urlLink, bool dynamicSize);
  void Dispose();
  void OnFrame() override;
  void OnPointerClick(engine::PointerEvent&) override;

 private:
  std::string link;
  bool dynamicSize = true;
};

}  // namespace Quillon::Subscription::UI
