#pragma once
// QuillAdsWrapper: the ad services' adapter of the maker's own ads. It sets up the library from the app's configuration, and turns its
// answers into the states of the ads.

#include "kit/ads/core/ad_service.h"
#include "kit/ads/housead/quill_ads.h"

namespace Quillon::Ads {

class QuillAdsWrapper : public AdService {
 public:
  static inline constinit engine::Signal<const ConversionModel&> ConversionModelUpdatedEvent;

  QuillAdsWrapper();
  void Init() override;
  bool LoadAd(AdData& ad, const AdPreferences* preferences) override;
  bool ShowAd(AdData& ad) override;
  void HidePanelAd(bool show_animation) override;

 private:
  struct Format;
  static const std::vector<Format>& Formats();
  static const Format* FindFormat(const std::string& type);
  void AddDebugConsoleTab(int attempts);  // the console may come a little later
  void Listen(const Format& format);
  void ListenToPanel();
  void Show(const Format& format, AdData& ad);
  void EachOf(const std::string& type, void (AdService::*mark)(const std::string* key, const std::string& type));
  void Fail(const Format& format, const std::string& message);
  void ReportLastLoad(const std::string& type, const std::optional<std::string>& fail_reason = {});

  bool completed = false;                                 // the ad on the screen was watched to its end
  std::map<std::string, engine::Ref<AdData>> lastAdData;  // by type: what was asked for last
};

}  // namespace Quillon::Ads
