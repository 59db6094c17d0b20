#pragma once
// ImageOrVideoContent: the place of a banner, which is a picture with a link or a film.

#include "kit/club/banners/image_content.h"
#include "kit/club/banners/video_content.h"

namespace Quillon::Subscription::UI {

class ImageOrVideoContent : public engine::Component {
 public:
  engine::Ref<VideoContent> videoContentController;
  engine::Ref<ImageContent> imageContentController;
  FIELDS(videoContentController, imageContentController)
  void Setup(bool isImage, const std::string& videoURL, std::shared_ptr<engine::Texture> image, const std::string& imageClickLink);
  void Dispose();
};

}  // namespace Quillon::Subscription::UI
