/*
 * Switches a banner between picture and film: one controller is active, the other is off and
 * emptied.
 */
#include "kit/club/banners/image_or_video_content.h"

namespace Quillon::Subscription::UI {

REGISTER_COMPONENT(ImageOrVideoContent);

void ImageOrVideoContent::Setup(bool isImage, const std::string& videoURL, std::shared_ptr<engine::Texture> image,
                                const std::string& imageClickLink) {
  if (!videoContentController || !imageContentController) return;
  videoContentController->object().SetActive(!isImage);
  imageContentController->object().SetActive(isImage);
  // Before Setup, or it would clear the new content. The emptied address also makes
  // VideoContent::Setup start the same film anew.
  Dispose();
  if (isImage) imageContentController->Setup(std::move(image), imageClickLink, true);
  else videoContentController->Setup(videoURL);
}

void ImageOrVideoContent::Dispose() {
  if (videoContentController) videoContentController->Dispose();
  if (imageContentController) imageContentController->Dispose();
}

}  // namespace Quillon::Subscription::UI
