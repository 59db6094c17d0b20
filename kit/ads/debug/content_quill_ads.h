#pragma once
// ContentQuillAds: the developer console's page about the maker's own ads: how often a player may see the same thing, which campaigns are
// allowed, and which ads stand ready. Those can be shown from here, past the ad services.

#include "engine/engine.h"

namespace Quillon::Utils::Debug {

class ContentQuillAds : public engine::Component {
 public:
  engine::Ref<engine::Toggle> campaign_capping_toggle, creative_capping_toggle, game_capping_toggle;
  engine::Ref<engine::InputField> input_ad_filter, input_target_campaign;
  engine::Ref<engine::Text> ad_filters_list_text, target_campaign_text, action_message;
  engine::Ref<engine::Image> cached_interstitial_button_image, cached_interstitial_video_button_image, cached_rewarded_video_button_image,
      cached_playable_button_image;
  FIELDS(NEEDED(campaign_capping_toggle), NEEDED(creative_capping_toggle), NEEDED(game_capping_toggle), NEEDED(input_ad_filter),
         NEEDED(input_target_campaign), ad_filters_list_text, target_campaign_text, NEEDED(action_message),
         NEEDED(cached_interstitial_button_image), NEEDED(cached_interstitial_video_button_image),
         NEEDED(cached_rewarded_video_button_image), NEEDED(cached_playable_button_image))

  void OnAddFilter();
  void OnRemoveFilter();
  void OnSetTargetCampaign();
  void OnClearTargetCampaign();
  void OnClickCachedInterstitialButton();
  void OnClickCachedInterstitialVideoButton();
  void OnClickCachedRewardedVideoButton();
  void OnClickCachedPlayableButton();

  void OnCreated() override;
  void OnFrame() override { UpdateCachedButtonsState(); }

 private:
  void Tell(const std::string& text, bool isFine);
  bool ValidateInput(const std::string& input, const char* success, const char* failure);
  void ShowFilters();
  void ShowTargetCampaign();
  void InitCappingToggleState();
  void UpdateCachedButtonsState();
};

}  // namespace Quillon::Utils::Debug
