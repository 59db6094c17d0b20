/*
 * Gives ad tests a scene and a template with the test ads in them, a configuration to fill in, and
 * networks steered through public fields. A FakeNetwork enters itself in a static map when it is
 * constructed, and a test takes it from there with Get to set its flags and read its counters.
 * Call Configure before the program reads app_config.android, since it writes that file.
 */
#pragma once
// A program with the kit in it, a configuration with ads, and two networks that do what a test says.

#include "kit/ads/core/ad_services.h"
#include "kit/ads/core/test_ads.h"
#include "kit/core/app_config.h"
#include "kit/core/kit_settings.h"
#include "kit/core/quillon.h"
#include "support/world.h"

namespace Quillon {

// Loads at once, shows when it is told to, and never ends by itself.
class FakeNetwork : public AdService {
 public:
  // Another network with the same id takes over the entry, so Get gives the latest one.
  explicit FakeNetwork(int id) : AdService(id) { All()[id] = this; }
  static FakeNetwork& Get(int id) { return *All().at(id); }

  void Init() override {
    if (failsToStart) throw std::runtime_error("no library");
    ++starts;
    state = STATE_ENABLED;
  }
  bool LoadAd(AdData& ad, const AdPreferences*) override {
    ++loads;
    ad.SetStartedLoading();
    // Without a fill the ad stays at started loading, while the call still returns true.
    if (fills) ad.SetLoaded();
    return true;
  }
  bool ShowAd(AdData& ad) override {
    // Ahead of the base call, so a failed showing leaves the ad and the list as they were.
    if (throws) throw std::runtime_error("no window");
    AdService::ShowAd(ad);
    ad.SetEmpty();
    shown.push_back(ad.ad_location->keyword.keyword);
    state = STATE_SHOWING_AD;
    return true;
  }
  void Update() override {}
  int starts = 0, loads = 0;
  bool fills = true, throws = false;
  static inline bool failsToStart = false;
  std::vector<std::string> shown;

 private:
  static std::map<int, FakeNetwork*>& All() {
    static std::map<int, FakeNetwork*> all;
    return all;
  }
};

class AdsWorld : public engine::World {
 protected:
  AdsWorld() {
    KitSettings::Set({.bundle_id = "com.quillon.pets.free", .app_version = "1.2.3"});
    Write("scenes/intro.json", R"({ "objects": [
        { "name": "Kit", "components": { "Quillon": {} }, "children": [ { "name": "AdOverlay" } ] },
        { "name": "Test Ads", "components": { "TestAdsController": { "test_ad_template": "view" } } } ] })");
    Write("templates/view.json", R"({ "name": "View", "components": {
        "TestAdsReferences": { "textAdLocationName": "Place", "textAdTypeName": "Kind" }, "TestAdsEvents": {} },
        "children": [ { "name": "Place", "components": { "Rectangle": {}, "Text": {} } },
                      { "name": "Kind", "components": { "Rectangle": {}, "Text": {} } } ] })");
  }
  // The flag is static and would otherwise reach the next test.
  ~AdsWorld() override { FakeNetwork::failsToStart = false; }

  // {"keyword":"start","ad":[{"type":"interstitial","ad_network_id":901}]}; what isn't said is usual.
  void Configure(std::vector<engine::Json> places, engine::Json settings = engine::Json::object()) {
    for (engine::Json& place : places)
      for (engine::Json& ad : place["ad"]) {
        // What the place says wins: a fill_rate of 0 stays 0, and the ad still gains enabled,
        // priority and key.
        engine::Json all{{"enabled", true}, {"fill_rate", 100}, {"priority", 1}, {"key", "k"}};
        all.update(ad);
        ad = all;
      }
    engine::Json all{{"ads_enabled", true}, {"rewarded_ads_enabled", true}, {"interstitial_ads_enabled", true}, {"ad_reward_time", 30}};
    all.update(settings);
    const auto network = [](int id) {
      return engine::Json{{"ad_network_id", id}, {"title", "N" + std::to_string(id)}, {"settings", {{"enabled", true}}}};
    };
    engine::Json config{{"info", {{"country", "LV"}, {"production_app_id", "7"}}},
                        {"settings", all},
                        {"ads", places},
                        {"ad_networks", {network(901), network(902), network(903)}}};
    Write("app_config.android", config.dump());
  }
  // Seconds(2) gives 121.5, cut to 121 frames: one more than two seconds at 60 a second, so that a
  // timer of that length has run out.
  void Seconds(double seconds) { Frames(static_cast<int>(seconds * 60 + 1.5)); }
  bool IsShowing() const { return AdServices::state == AdServices::STATE_SHOWING_AD; }
};

}  // namespace Quillon
