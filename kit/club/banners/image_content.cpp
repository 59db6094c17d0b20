/*
 * Shows a banner's picture, keeps its height in proportion every frame, and answers a tap with the
 * link or with onClickWithoutLink.
 */
#include "kit/club/banners/image_content.h"

#include "engine/draw/texture.h"
#include "engine/net/address.h"
#include "kit/club/links/links.h"
#include "kit/club/texts/subscription_sounds.h"
#include "kit/club/ui/layout/sizes.h"

namespace Quillon::Subscription::UI {

REGISTER_COMPONENT(ImageContent);

void ImageContent::Setup(std::shared_ptr<engine::Texture> texture, const std::string& urlLink, bool isSizeDynamic) {
  link = urlLink;
  dynamicSize = isSizeDynamic;
  if (!image) return;
  image->texture = std::move(texture);
  // Asks the member, because the parameter is empty after the move.
  image->SetEnabled(image->texture != nullptr);
}

void ImageContent::Dispose() { Setup(nullptr, "", dynamicSize); }

void ImageContent::OnFrame() {
  const engine::Texture* texture = image ? image->texture.get() : nullptr;
  if (!texture || !dynamicSize || !root || texture->width <= 0) return;
  // An 800x400 picture in a root 600 wide gets 600 * 400 / 800 = 300.
  SetHeight(root->object(), SizeOf(root->object()).x * static_cast<float>(texture->height) / static_cast<float>(texture->width));
}

void ImageContent::OnPointerClick(engine::PointerEvent&) {
  const bool hasLink = engine::IsWebAddress(link);
  // With neither a link nor a handler the tap ends here, without the click sound.
  if (!hasLink && onClickWithoutLink.IsEmpty()) return engine::Log::Message("Image was clicked but url '" + link + "' was invalid.");
  if (hasLink) LinkOpener::AskAndOpen(link, false);
  else onClickWithoutLink();
  Assets::SubscriptionSoundManager::PlaySound(Assets::SubscriptionSound::ButtonClick);
}

}  // namespace Quillon::Subscription::UI
