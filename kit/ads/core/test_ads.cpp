/*
 * Plays the part of an ad network with a view of its own. LoadAd reports success after a delay;
 * for ads that cover the game ShowAd only sets a flag, and Update opens the view through
 * TestAdsController. TestAdsEvents reaches CloseAd, whose callback, set by Init, ends the show in
 * the wrapper. A controller must exist before Init, which throws otherwise.
 */
#include "kit/ads/core/test_ads.h"

#include "kit/ads/core/ad_services.h"
#include "kit/core/console.h"

namespace Quillon {

// --- the service --------------------------------------------------------------------------------

void TestAdsWrapper::Init() {
  if (!TestAdsController::instance) throw std::runtime_error("no scene has a controller of test ads");
  // The controller is kept across scenes and may outlive this service, so the callback checks its
  // reference before using it.
  TestAdsController::instance->SetCloseCallback([self = engine::Ref(*this)](bool completed) {
    if (self && self->state == STATE_SHOWING_AD) self->AdCompleted(completed);  // a second finger ends nothing
  });
  state = STATE_ENABLED;
  max_interstitial_attempts = max_interstitial_video_attempts = max_rewarded_video_attempts = max_panel_attempts = max_banner_attempts =
      max_in_game_attempts = -1;
  test_mode = false;
}

static bool CoversTheGame(const std::string& type) {
  return type == AdData::TYPE_INTERSTITIAL || type == AdData::TYPE_INTERSTITIAL_VIDEO || type == AdData::TYPE_VIDEO;
}

bool TestAdsWrapper::LoadAd(AdData& ad, const AdPreferences*) {
  if (ad.state != AdData::STATE_EMPTY) return false;
  ad.SetStartedLoading();
  if (!CoversTheGame(ad.type) && ad.type != AdData::TYPE_PANEL) return false;
  engine::Tweens::Call(*this, RandomLoadTime, [this, loaded = engine::Ref(ad)] {
    if (!loaded) return;
    SetAdLoaded(nullptr, loaded->type);
    ReportLoad(loaded.get());
  }).SetUnscaled();
  return true;
}

bool TestAdsWrapper::ShowAd(AdData& ad) {
  AdService::ShowAd(ad);
  if (ad.type == AdData::TYPE_PANEL && TestAdsController::instance) return TestAdsController::instance->ShowPanelAd(), true;
  if (!CoversTheGame(ad.type)) return false;
  state = STATE_SHOWING_AD;
  try_show_ad = true;
  tries_counter = 0;
  // Emptied at once, because LoadAd accepts only empty ads.
  ad.SetEmpty();
  UpdateSessionAdStats(EVENT_SHOW, ad.type);
  return true;
}
void TestAdsWrapper::HidePanelAd(bool) {
  if (TestAdsController::instance) TestAdsController::instance->HidePanelAd();
}

void TestAdsWrapper::Update() {
  if (try_show_ad) TryShowAd();
}
void TestAdsWrapper::TryShowAd() {
  // Waits for the place to be known. If the limit were 3, calls 1 to 3 would return and the fourth
  // would open the view with undefined names.
  if (!location_showing && ++tries_counter <= TRIES_LIMIT) return;
  // Cleared first, since ShowAd can end the ad within the call when the view can't be made.
  try_show_ad = false;
  if (location_showing) TestAdsController::instance->ShowAd(location_showing->ad->type, location_showing->keyword.keyword);
  else TestAdsController::instance->ShowAd("undefined", "undefined");
}
void TestAdsWrapper::EndLostShow() {
  // Without this a later Update could still open the view of an ad that has ended. CloseAd reaches
  // AdCompleted through the callback; with no controller it is called directly.
  try_show_ad = false;
  if (TestAdsController::instance) TestAdsController::instance->CloseAd(false);
  else AdCompleted(false);
}

AppConfigAdNetwork TestAdsWrapper::GetAdnetworkParameters() {
  return {.ad_network_id = SERVICE_TEST_ADS,
          .keyword = "testads",
          .title = "Test Ads",
          .settings = {.enabled = true, .test_mode = 0, .allow_no_comp = true}};
}

// --- its view -----------------------------------------------------------------------------------

void TestAdsController::OnCreated() {
  // A second controller removes itself, so the instance that holds the callback stays the same.
  if (instance) return object().Destroy();
  instance = this;
  object().KeepAcrossScenes();
}
void TestAdsController::OnFrame() {
  // The panel is visible only while it is wanted and the console is open, and is toggled only when
  // its state differs from that.
  if (panel && panel->IsActive() != (showPanel && Console::IsOpen())) panel->SetActive(!panel->IsActive());
}

void TestAdsController::ShowAd(const std::string& ad_type, const std::string& ad_location) {
  engine::Object* view = engine::Templates::Make(test_ad_template, &object());
  testAdsReferences = view ? view->Get<TestAdsReferences>() : nullptr;
  // Without a view nobody could close the ad, so it ends here as not completed.
  if (!testAdsReferences) return CloseAd(false);
  testAdsReferences->textAdLocationName->Set(ad_location);
  testAdsReferences->textAdTypeName->Set(ad_type);
}
void TestAdsController::CloseAd(bool completed) {
  if (testAdsReferences) testAdsReferences->object().Destroy();
  testAdsReferences = nullptr;
  if (close_callback) close_callback(completed);
}

void TestAdsEvents::CloseCompleted() { TestAdsController::instance->CloseAd(true); }
void TestAdsEvents::CloseNotCompleted() { TestAdsController::instance->CloseAd(false); }

// --- the switch ---------------------------------------------------------------------------------

// One ad of each type is left, and the test service has them all; reading the configuration again undoes it.
void AdServices::SetupTestAds() {
  const auto service = std::make_shared<TestAdsWrapper>();
  service->title = "Test ads";
  // Init comes before the lists are touched, so its exception leaves them as they were.
  service->Init();
  ad_services.push_back(service);
  unique_ads.clear();
  AddLocations();
  std::set<std::string> types;
  // Takes the first ad of each type: of a panel and two videos, the second video gets no service
  // here and is erased below. The test service stands last in ad_services, so it is the last one
  // set on each ad.
  for (const auto& ad : unique_ads)
    if (types.insert(ad->type).second)
      for (const auto& each : ad_services) {
        ad->SetAdService(*each);
        each->ads.push_back(ad.get());
      }
  std::erase_if(unique_ads, [](const auto& ad) { return !ad->ad_service; });
}

REGISTER_COMPONENT(TestAdsController);
REGISTER_COMPONENT(TestAdsEvents)
    .Operation("CloseCompleted", &TestAdsEvents::CloseCompleted)
    .Operation("CloseNotCompleted", &TestAdsEvents::CloseNotCompleted);

}  // namespace Quillon

REGISTER_COMPONENT(TestAdsReferences);
