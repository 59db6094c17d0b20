#pragma once
// Test ads: what developers see in place of real ones. The service pretends to load, and its ad is a view with two buttons, one for an ad
// that was watched to its end and one for an ad that was not.

#include "engine/engine.h"
#include "kit/ads/core/ad_service.h"

// The labels of the view.
class TestAdsReferences : public engine::Component {
 public:
  engine::Ref<engine::Text> textAdLocationName, textAdTypeName;
  FIELDS(NEEDED(textAdLocationName), NEEDED(textAdTypeName))
};

namespace Quillon {

class TestAdsWrapper : public AdService {
 public:
  static constexpr int TRIES_LIMIT = 5;
  static constexpr float RandomLoadTime = 0.5f;  // seconds

  TestAdsWrapper() : AdService(SERVICE_TEST_ADS) {}
  static AppConfigAdNetwork GetAdnetworkParameters();

  void Init() override;
  bool LoadAd(AdData& ad, const AdPreferences* preferences) override;
  bool ShowAd(AdData& ad) override;
  void HidePanelAd(bool show_animation) override;
  void Update() override;  // a test ad stays open for as long as somebody looks at it
  void EndLostShow() override;

 private:
  void TryShowAd();
  int tries_counter = 0;
  bool try_show_ad = false;
};

class TestAdsController : public engine::Component {
 public:
  engine::TemplateName test_ad_template;
  engine::Ref<engine::Object> panel;  // stands for a panel ad while the console is open
  FIELDS(NEEDED(test_ad_template), panel)

  static inline engine::Ref<TestAdsController> instance;
  bool showPanel = false;

  void SetCloseCallback(std::function<void(bool completed)> callback) { close_callback = std::move(callback); }
  void ShowAd(const std::string& ad_type, const std::string& ad_location);
  void CloseAd(bool completed);
  void ShowPanelAd() { showPanel = true; }
  void HidePanelAd() { showPanel = false; }

  void OnCreated() override;
  void OnFrame() override;

 private:
  engine::Ref<TestAdsReferences> testAdsReferences;
  std::function<void(bool)> close_callback;
};

// The view's two buttons.
class TestAdsEvents : public engine::Component {
 public:
  void CloseCompleted();
  void CloseNotCompleted();
};

}  // namespace Quillon
