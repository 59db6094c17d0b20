#pragma once
// QuillclubTab: the club's front page. Two banners, what the club is good for, and the way to all games. Everybody here sees what members
// see. The page is there at once and its pictures soon after; they are given back when it closes.

#include <vector>

#include "engine/engine.h"
#include "kit/club/banners/image_or_video_content.h"
#include "kit/club/links/links.h"
#include "kit/club/media/quillclub_tab_assets.h"

namespace Quillon::Subscription::UI {

class QuillclubTab : public engine::Component {
 public:
  engine::Ref<engine::ScrollView> rootScrollRect;
  engine::Ref<engine::Object> subscribeGroup;  // only there where the club is offered
  engine::Ref<ImageOrVideoContent> topContent, middleContent;
  engine::Ref<ImageContent> benefitsImage;
  float benefitsImageAppearAspectFloor = 1.525f;  // upright screens that are longer have no room for it
  FIELDS(rootScrollRect, subscribeGroup, NEEDED(topContent), NEEDED(middleContent), NEEDED(benefitsImage), benefitsImageAppearAspectFloor)
  void OnEnabled() override;
  void OnFrame() override;
  void OnDisabled() override;

 private:
  void ShowBanners(const Assets::QuillClubTabAssets& assets);
  void WhenLoaded(const Assets::QuillClubTabVisualAsset& asset, std::function<void(std::shared_ptr<engine::Texture>)> show);
  engine::Subscription enabledChanged_ = 0;
};

class QuillclubTabBenefits : public engine::Component {
 public:
  std::vector<engine::Ref<QuillclubTabBenefit>> points;
  FIELDS(points)
  void OnFirstRun() override;
};

}  // namespace Quillon::Subscription::UI
