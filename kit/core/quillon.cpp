/*
 * Drives the kit from one component that outlives scene changes. The first one created becomes the
 * instance, opens the stores and settings, starts the registered services, and from then on passes
 * frames, pauses and the quit to them. The services sit in one list sorted by order, and
 * TellServices calls the wanted operation on those that have it. A second component adds the
 * subscription panel to a start scene.
 */
#include "kit/core/quillon.h"

#include "kit/core/ab_testing.h"
#include "kit/core/ad_quality.h"
#include "kit/core/app_config.h"
#include "kit/core/saved_data.h"
#include "kit/core/sdk_debug.h"
#include "kit/core/system_utils.h"

namespace Quillon {

constexpr const char* PACKAGE_VERSION = "2021-02-25";

// Built at first use, so that AddService also works while other files are still initialising their
// static variables.
static std::multimap<int, KitService>& Services() {
  static std::multimap<int, KitService> services;
  return services;
}
bool Quillon::AddService(KitService service) {
  // Read out before the service is moved from. Services of equal order keep the order in which
  // they were added.
  const int order = service.order;
  Services().emplace(order, std::move(service));
  return true;
}
template <class... Arguments>
static void TellServices(std::function<void(Arguments...)> KitService::*operation, Arguments... arguments) {
  for (const auto& [order, service] : Services())
    if (service.*operation) {
      try {
        (service.*operation)(arguments...);
      } catch (...) {
        engine::LogException("a service of the kit");  // the others and the store go on
      }
    }
}

void Quillon::OnCreated() {
  if (instance) return object().Destroy();
  instance = this;
  adOverlay = object().Find(AD_OVERLAY_NAME);
  SetOverlay(false);
  object().KeepAcrossScenes();
  Init();
}

void Quillon::Init() {
  engine::Log::Message("Bundle ID: " + SystemUtils::GetBundleID() + ", platform: " + engine::Platform::Name() +
                       ", package version: " + PACKAGE_VERSION);
  SavedData::Init();
  AppConfig::Init();
  ABTesting::Init();
  TellServices(&KitService::Init);
  Utils::Debug::SDKDebug::InitDebugService(Utils::Debug::SDKDebug::ServiceName::StatsTracker);
}

void Quillon::OnFrame() {
  if (instance.get() != this) return;
  SavedData::Update();
  AppConfig::Update();
  ISAdsQualitySdkWrapper::Update();
  TellServices(&KitService::Update);
  SetOverlay(isShowingAd());
}
void Quillon::OnAppPaused(bool paused) {
  // A repeated state is ignored, so a quit that follows a pause sends no second OnPause.
  if (instance.get() != this || std::exchange(isPaused_, paused) == paused) return;
  TellServices(&KitService::OnPause, paused);
  if (!paused) return;
  // Save only hands the write to a background task, so the wait has to come after it.
  SavedData::Save();
  engine::Tasks::FinishAll();  // what is in the background may be ended without a word
}
void Quillon::OnAppQuit() {
  if (instance.get() != this) return;
  OnAppPaused(true);  // whoever closes the game also leaves it
  TellServices(&KitService::OnQuit);
  // Once more, for what services stored in OnQuit.
  SavedData::Save();
}

void Quillon::SetOverlay(bool active) {
  if (adOverlay && adOverlay->IsActive() != active) adOverlay->SetActive(active);
}

void StartSceneController::OnFirstRun() {
  if (!engine::Templates::Exists("SubscriptionPanel")) return;
  engine::Object* panel = engine::Templates::Make("SubscriptionPanel");
  if (!panel) return;
  engine::Object* button = panel->Find("SubscriptionButton");
  if (button && !disable_default_subscription_panel) button->SetActive(true);
  panel->SetParent(object().Parent());
}

REGISTER_COMPONENT(Quillon);
REGISTER_COMPONENT(StartSceneController);

}  // namespace Quillon
