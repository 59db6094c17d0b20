// What the ad packages say about themselves in the developer console: their versions, and whether they are there, configured and running.

#include "kit/ads/core/ad_services.h"
#include "kit/core/ad_quality.h"
#include "kit/core/app_config.h"
#include "kit/core/integration_test.h"
#include "kit/core/package_version.h"

namespace Quillon {
namespace {

using Result = IntegrationTestResult::Result;

// Base of the network tests: its checks search the kit's live lists for one service id, so a
// subclass hands over just its title, that id and two lists of settings keys. The first list
// decides whether the network counts as configured, the second which values are shown as network
// ids.
class AdServiceTest : public IntegrationTest {
 protected:
  using Settings = AppConfigAdNetworkSettings;
  using Keys = std::vector<std::string Settings::*>;

  AdServiceTest(const char* title, int service_id, Keys needed = {}, Keys shown = {})
      : service_id_(service_id), needed_(std::move(needed)), shown_(std::move(shown)) {
    name = title;
  }
  Result CheckIfPackagesWereAdded() override {
    // StartService copies the pointer and leaves this list as it is, so a network that it has
    // started is still found here.
    return IsSo(std::ranges::any_of(AdServices::unintialized_ad_services, [this](auto& one) { return one->service_id == service_id_; }));
  }
  Result CheckIfConfigsWereLoaded() override {
    // Without needed keys there is nothing to look for, so this succeeds even when the
    // configuration has no entry for the network.
    if (needed_.empty()) return Result::Succeeded;
    for (const AppConfigAdNetwork& network : AppConfig::ad_networks) {
      const auto isSet = [&](std::string Settings::*key) { return !(network.settings.*key).empty(); };
      // One filled key among the needed is enough: Kidoz passes with just key1_no_comp set, and
      // then that value alone is shown. An entry with the right id but no needed key is passed
      // over, and a later one may still succeed.
      if (network.ad_network_id != service_id_ || std::ranges::none_of(needed_, isSet)) continue;
      for (const auto key : shown_)
        if (isSet(key)) network_ids.push_back(network.settings.*key);
      return Result::Succeeded;
    }
    return Result::Failed;
  }
  Result CheckIfPackagesInitialised() override {
    // The service is reached through the ads, so a network that runs but serves no ad fails here.
    // STATE_SHOWING_AD fails too, since the state is compared with STATE_ENABLED alone.
    return IsSo(std::ranges::any_of(AdServices::unique_ads, [this](const auto& ad) {
      return ad->ad_service && ad->ad_service->service_id == service_id_ && ad->ad_service->state == AdService::STATE_ENABLED;
    }));
  }

 private:
  int service_id_;
  Keys needed_, shown_;
};

struct QuillAdsTest : AdServiceTest {
  QuillAdsTest() : AdServiceTest("Quill Ads", AdService::SERVICE_QUILLADS) {}
};
struct IronSourceTest : AdServiceTest {
  IronSourceTest()
      : AdServiceTest("Iron Source", AdService::SERVICE_IRONSOURCE, {&Settings::key1},
                      {&Settings::key1, &Settings::key2, &Settings::key3, &Settings::key1_no_comp, &Settings::key2_no_comp,
                       &Settings::key3_no_comp}) {
    scripting_define_symbols = {"GEN_IRONSOURCE_MEDIATION_ADMOB", "GEN_IRONSOURCE_MEDIATION_VELMOR_ADS", "GEN_IRONSOURCE_MEDIATION_VUNGLE"};
  }
  // Each network behind the mediation has a switch of its own.
  Result CheckIfScriptingSymbolsWereAdded() override {
    static const std::set<std::string> networks = {
        "ironsource_mediation_admob",    "ironsource_mediation_velmor_ads",   "ironsource_mediation_vungle",  "ironsource_mediation_inmobi",
        "ironsource_mediation_facebook", "ironsource_mediation_superawesome", "ironsource_mediation_applovin"};
    // Filled anew at each check, or a second run would list the symbols twice.
    needed_scripting_symbols.clear();
    // An enabled entry with the argument ironsource_mediation_vungle adds
    // GEN_IRONSOURCE_MEDIATION_VUNGLE. Arguments outside the set are left out, so entries for
    // other packages ask for nothing here.
    for (const IntegrationTestData& entry : integration_data)
      if (entry.enabled && networks.contains(entry.argument)) needed_scripting_symbols.push_back("GEN_" + engine::ToUpper(entry.argument));
    return IsSo(std::ranges::none_of(GetScriptingSymbolsResults(), [](auto& line) { return line.result == Result::Failed; }));
  }
};
struct KidozTest : AdServiceTest {
  KidozTest()
      : AdServiceTest("Kidoz", AdService::SERVICE_KIDOZ, {&Settings::key1, &Settings::key1_no_comp},
                      {&Settings::key1, &Settings::key1_no_comp}) {}
};
struct SuperAwesomeTest : AdServiceTest {
  SuperAwesomeTest()
      : AdServiceTest("Super Awesome", AdService::SERVICE_SUPER_AWESOME, {&Settings::key1, &Settings::key1_no_comp},
                      {&Settings::key1, &Settings::key1_no_comp}) {}
};

// Has no service id to search for: its key comes from the general settings instead of a network's
// entry, and whether it runs is told by a flag of the wrapper.
struct ISAdsQualitySdkTest : IntegrationTest {
  ISAdsQualitySdkTest() {
    name = "IS Ads Quality Sdk";
    scripting_define_symbols = needed_scripting_symbols = {"GEN_IS_ADS_QUALITY_SDK"};
  }
  Result CheckIfConfigsWereLoaded() override {
    if (!AppConfig::settings || AppConfig::settings->soomla_app_key.empty()) return Result::Failed;
    network_ids.push_back(AppConfig::settings->soomla_app_key);
    return Result::Succeeded;
  }
  Result CheckIfPackagesInitialised() override { return IsSo(ISAdsQualitySdkWrapper::is_initialized); }
};

// Registration is a side effect of initialising this constant. The && stops at the first Register
// that returns false, and the tests after it would then be missing.
[[maybe_unused]] const bool areTested =
    IntegrationTest::Register<QuillAdsTest>("QuillAdsTest") && IntegrationTest::Register<IronSourceTest>("IronSourceTest") &&
    IntegrationTest::Register<KidozTest>("KidozTest") && IntegrationTest::Register<SuperAwesomeTest>("SuperAwesomeTest") &&
    IntegrationTest::Register<ISAdsQualitySdkTest>("ISAdsQualitySdkTest");

// Chained like the tests above: an Add that returned false would keep the packages after it off
// the list. Dates are given for the kit's own packages, not for the outside libraries they bring
// along.
[[maybe_unused]] const bool areListed =
    PackageVersions::Add(
        12, {{"Quillon QuillAds", "2.0.18", {{2024, 4, 22}}}, {"Google Exoplayer SDK", "2.12.1"}, {"Android GIF Drawable", "1.2.24"}}) &&
    PackageVersions::Add(9, {{"Quillon IronSourceMediation", "2.0.29", {{2024, 4, 15}}},
                             {"IronSource SDK", "8.0.0"},
                             {"AdMob SDK", "23.0.0"},
                             {"IS AdMob Adapter", "4.3.43"},
                             {"VelmorAds SDK", "4.10.0"},
                             {"IS VelmorAds Adapter", "4.3.37"},
                             {"Vungle SDK", "7.1.0"},
                             {"IS Vungle Adapter", "4.3.23"}}) &&
    PackageVersions::Add(10, {{"Quillon Kidoz", "2.0.4", {{2024, 4, 16}}}, {"Kidoz SDK", "9.1.2"}, {"Green Robot Event Bus", "3.3.1"}}) &&
    PackageVersions::Add(
        11,
        {{"Quillon SuperAwesome", "2.0.6", {{2024, 5, 2}}}, {"SuperAwesome plugin", "9.3.4"}, {"SuperAwesome (Android) SDK", "9.3.2"}}) &&
    PackageVersions::Add(8, {{"Quillon Ironsource Ad Quality", "2.0.3", {{2024, 4, 15}}},
                             {"com.ironsource:adqualitysdk", "7.19.0"},
                             {"Ad Quality plugin", "7.19.0"}});

}  // namespace
}  // namespace Quillon
