/*
 * Handlers on this console page check the text of an input field, hand it to QuillAds and then ask
 * QuillAds again, so the lists show what the library holds and not what was typed. Before
 * QuillAds::Init the changes and questions about campaigns wait in one queue and later run in the
 * order they were made. The lights on the cached-ad buttons take another way: they are worked out
 * from AdServices::unique_ads.
 */
#include "kit/ads/debug/content_quill_ads.h"

#include "kit/ads/core/ad_services.h"
#include "kit/ads/housead/quill_ads.h"
#include "kit/core/app_config.h"

namespace Quillon::Utils::Debug {

using Ads::QuillAds;

// The library answers once it has started.
void ContentQuillAds::OnCreated() {
  ShowTargetCampaign();
  ShowFilters();
  // The list itself is ignored: the question serves as a sign that the library has started. That
  // can be long after this call, so the page is held as a Ref and checked before use.
  QuillAds::GetFilters([self = engine::Ref(*this)](const auto&) {
    if (self) self->InitCappingToggleState();
  });
}
void ContentQuillAds::InitCappingToggleState() {
  if (!AppConfig::settings) return;
  const auto follow = [this](engine::Toggle& toggle, bool on, void (*set)(bool)) {
    // The toggle gets its value before its handler, so filling in the page does not send the
    // configured state back to the library.
    toggle.Set(on, false);
    toggle.onChanged.Add(*this, set);
  };
  // The start positions come from the configuration; the library is not asked.
  follow(*campaign_capping_toggle, AppConfig::settings->quill_ads_capping_campaign_capping_enabled, QuillAds::SetCampaignCappingState);
  follow(*creative_capping_toggle, AppConfig::settings->quill_ads_capping_creative_capping_enabled, QuillAds::SetCreativeCappingState);
  follow(*game_capping_toggle, AppConfig::settings->quill_ads_capping_game_capping_enabled, QuillAds::SetGameCappingState);
}

// --- which campaigns ----------------------------------------------------------------------------

void ContentQuillAds::ShowFilters() {
  // Captures the Ref of the label and not the page, and the label may be absent since it is not a
  // NEEDED field. Two filters give two lines, each ended by a line break; an empty list clears the
  // label.
  QuillAds::GetFilters([text = ad_filters_list_text](const std::vector<std::string>& filters) {
    std::string lines;
    for (const std::string& filter : filters) lines += filter + "\n";
    if (text) text->Set(lines);
  });
}
void ContentQuillAds::ShowTargetCampaign() {
  QuillAds::GetTargetAdCampaign([text = target_campaign_text](const std::string& campaign) {
    if (text) text->Set(campaign + "\n");
  });
}

void ContentQuillAds::Tell(const std::string& text, bool isFine) {
  action_message->Set(text);
  action_message->color = isFine ? engine::Color{0, 1, 0, 1} : engine::Color{1, 0, 0, 1};
}
// Blanks count as empty, but only for the check: callers pass the text on untrimmed. The message
// judges the input alone, as it is written before the library is called.
bool ContentQuillAds::ValidateInput(const std::string& input, const char* success, const char* failure) {
  const bool isFine = !engine::Trim(input).empty();
  Tell(isFine ? success : failure, isFine);
  return isFine;
}

void ContentQuillAds::OnAddFilter() {
  const std::string& filter = input_ad_filter->value;
  if (ValidateInput(filter, "Successfully added filter.", "Ad Filter cannot be empty.")) QuillAds::AddFilter(filter);
  // Asked even after a refused input. Behind an AddFilter that still waits for Init, this question
  // waits too, so its answer comes after the change.
  ShowFilters();
}
void ContentQuillAds::OnRemoveFilter() {
  const std::string& filter = input_ad_filter->value;
  if (ValidateInput(filter, "Successfully removed filter.", "Ad Filter cannot be empty.")) QuillAds::RemoveFilter(filter);
  ShowFilters();
}
void ContentQuillAds::OnSetTargetCampaign() {
  const std::string& campaign = input_target_campaign->value;
  if (ValidateInput(campaign, "Successfully set the target campaign.", "Ad Campaign cannot be empty."))
    QuillAds::SetTargetAdCampaign(campaign);
  ShowTargetCampaign();
}
void ContentQuillAds::OnClearTargetCampaign() {
  Tell("Cleared target ad campaign.", true);
  // The empty text means any campaign. It goes to QuillAds directly because ValidateInput would
  // refuse it.
  QuillAds::SetTargetAdCampaign("");
  ShowTargetCampaign();
}

// --- ads that stand ready -----------------------------------------------------------------------

void ContentQuillAds::OnClickCachedInterstitialButton() { QuillAds::ShowCachedInterstitial(); }
void ContentQuillAds::OnClickCachedInterstitialVideoButton() { QuillAds::ShowCachedInterstitialVideo(); }
void ContentQuillAds::OnClickCachedRewardedVideoButton() { QuillAds::ShowCachedRewardedVideo(); }
void ContentQuillAds::OnClickCachedPlayableButton() { QuillAds::ShowCachedPlayable(); }

// Asked anew in every frame: another configuration brings other ads.
void ContentQuillAds::UpdateCachedButtonsState() {
  const auto lightFor = [](std::initializer_list<std::string_view> types) {
    const bool isReady = std::ranges::any_of(AdServices::unique_ads, [&](const auto& ad) {
      return ad->is_ad_cached && ad->ad_service && ad->ad_service->service_id == AdService::SERVICE_QUILLADS &&
             std::ranges::find(types, ad->type) != types.end();
    });
    return isReady ? engine::Color{0, 1, 0, 1} : engine::Color{1, 1, 1, 1};
  };
  cached_interstitial_button_image->color = lightFor({AdData::TYPE_INTERSTITIAL});
  cached_playable_button_image->color = lightFor({AdData::TYPE_PLAYABLE});
  // Both buttons share one light: a single cached ad of either type turns both green.
  cached_interstitial_video_button_image->color = cached_rewarded_video_button_image->color =
      lightFor({AdData::TYPE_VIDEO, AdData::TYPE_INTERSTITIAL_VIDEO});
}

REGISTER_COMPONENT(ContentQuillAds)
    .Operation("OnAddFilter", &ContentQuillAds::OnAddFilter)
    .Operation("OnRemoveFilter", &ContentQuillAds::OnRemoveFilter)
    .Operation("OnSetTargetCampaign", &ContentQuillAds::OnSetTargetCampaign)
    .Operation("OnClearTargetCampaign", &ContentQuillAds::OnClearTargetCampaign)
    .Operation("OnClickCachedInterstitialButton", &ContentQuillAds::OnClickCachedInterstitialButton)
    .Operation("OnClickCachedInterstitialVideoButton", &ContentQuillAds::OnClickCachedInterstitialVideoButton)
    .Operation("OnClickCachedRewardedVideoButton", &ContentQuillAds::OnClickCachedRewardedVideoButton)
    .Operation("OnClickCachedPlayableButton", &ContentQuillAds::OnClickCachedPlayableButton);

}  // namespace Quillon::Utils::Debug
