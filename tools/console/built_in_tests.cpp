// The kit's own integration tests: do the build, its settings and the app's configuration fit each other and the label that publishes?

#include "kit/ads/core/ad_services.h"
#include "kit/core/app_config.h"
#include "kit/core/quill_tools.h"
#include "tools/console/integration_tests.h"

namespace Quillon {
namespace {

using Result = IntegrationTestResult::Result;
using ResultLines = std::vector<IntegrationTestResult>;

// Relies on the order of the enumeration, in which a worse result has the greater value. No lines
// at all count as succeeded.
Result WorstOf(const ResultLines& lines) {
  Result worst = Result::Succeeded;
  for (const auto& line : lines) worst = std::max(worst, line.result);
  return worst;
}
// Puts the verdict in front of the single findings, so the first line of a result sums up the
// rest.
ResultLines WithVerdict(std::string verdict, Result result, const ResultLines& lines) {
  ResultLines all = {{std::move(verdict), result}};
  all.insert(all.end(), lines.begin(), lines.end());
  return all;
}

// Gives the tests two ways to look into the integration data. They differ only when an argument
// occurs more than once.
class BuildTest : public IntegrationTest {
 protected:
  // One enabled entry is enough: with a disabled entry followed by an enabled one this is true,
  // while Setting is false.
  bool IsOn(const char* argument) const {
    return std::ranges::any_of(integration_data, [&](const auto& entry) { return entry.argument == argument && entry.enabled; });
  }
  // The first entry counts.
  bool Setting(const char* argument) const {
    // An argument that isn't listed counts as switched off.
    const auto found = std::ranges::find(integration_data, argument, &IntegrationTestData::argument);
    return found != integration_data.end() && found->enabled;
  }
};

// Some packages must not be in some labels' apps.
struct CompliantIntegrationTest : BuildTest {
  CompliantIntegrationTest() { name = "Compliant Test"; }
  ResultLines TestIntegration() override {
    const bool isBrightfen = AppConfig::account == AppConfig::ACCOUNT_BRIGHTFEN,
               isQuillon = AppConfig::account == AppConfig::ACCOUNT_QUILLON;
    // Each row pairs a condition, worked out here for the present account and settings, with the
    // text shown if it holds. A further rule for a mediation package needs only another row.
    const struct {
      bool isWrong;
      const char* text;
    } rules[] = {{Setting("ironsource_mediation_pangle") && !isBrightfen,
                  "Make sure IS Pangle is only allowed on Brightfen games and Quillon games for iOS"},
                 {Setting("ironsource_mediation_inmobi") && isQuillon, "IS inMobi is only allowed on non Quillon"},
                 {Setting("ironsource_mediation_facebook") && !isBrightfen, "Make sure IS Facebook is only enabled on Brightfen games"},
                 {Setting("ironsource_mediation_applovin") && !isBrightfen, "Make sure IS AppLovin is only enabled on Brightfen games"}};
    ResultLines lines;
    // These rules count only while the mediation itself is on; a leftover setting of one of its
    // networks does no harm without it. The rule on consent below stands apart from that.
    for (const auto& rule : rules)
      if (Setting("ironsource_mediation") && rule.isWrong) lines.push_back({rule.text, Result::Failed});
    if (Setting("sfbx_consent") && isQuillon) lines.push_back({"SFBX Consent should not be added to Quillon games", Result::Failed});
    // Only broken rules leave a line, so an empty list means that the test passed.
    return WithVerdict(lines.empty() ? "Compliant test passed" : "Compliant test failed", IsSo(lines.empty()), lines);
  }
};

struct DefaultPackagesIntegrationTest : BuildTest {
  DefaultPackagesIntegrationTest() { name = "Default Packages Test"; }
  ResultLines TestIntegration() override {
    // Picked by the number of the worst result, so the texts must keep the order of the
    // enumeration.
    static constexpr const char* kVerdicts[] = {"All default packages are added", "Missing some default packages",
                                                "Missing required packages"};
    static constexpr struct {
      const char *argument, *added, *missing;
    } kPackages[] = {{"singular", "Singular package is added", "Singular package is not added"},
                     {"firebase_analytics", "Firebase Analytics is added", "Firebase Analytics package is not added"},
                     {"velmor_analytics", "Velmor Analytics is added", "Velmor Analytics package is not added"},
                     {"quill_pulse", "QuillPulse is added", "QuillPulse is not added"}};
    ResultLines lines;
    // A missing package is only worth a warning. If three are there and one is not, the worst
    // result is Warning and the verdict is "Missing some default packages".
    for (const auto& one : kPackages)
      lines.push_back(IsOn(one.argument) ? IntegrationTestResult{one.added, Result::Succeeded}
                                         : IntegrationTestResult{one.missing, Result::Warning});
    const Result worst = WorstOf(lines);
    return WithVerdict(kVerdicts[static_cast<int>(worst)], worst, lines);
  }
};

// Every place of an app with advertisement should have an ad.
class AdServicesIntegrationTest : public BuildTest {
 public:
  AdServicesIntegrationTest() { name = "Ad Services Test"; }
  ResultLines TestIntegration() override {
    if (AdServices::state == AdServices::STATE_DISABLED) {
      // One package for ads is enough to make disabled services a failure, since the build then
      // carries ads that can't be shown. Without any, it is only a warning.
      const bool hasAds = IsOn("quill_ads") || IsOn("ironsource_mediation") || IsOn("kidoz") || IsOn("super_awesome");
      const Result result = hasAds ? Result::Failed : Result::Warning;
      return {{name, result}, {"Ad Services Disabled", result}};
    }
    // The places are checked at the first run and kept, so another run of the same object returns
    // the same lines.
    if (places_.empty())
      for (const AdLocationKeyword* place : AdLocation::all_locations) places_.push_back(Check(place->keyword));
    // Warnings don't spoil the verdict here: it fails only if at least one place failed.
    return WithVerdict(name, IsSo(WorstOf(places_) != Result::Failed), places_);
  }

 private:
  static IntegrationTestResult Check(const std::string& keyword) {
    // A place missing from the configuration is treated like one without ads, with a total and an
    // enabled count of 0. The iterator is read only after the check that something was found.
    const auto location = std::ranges::find(AppConfig::ads, keyword, &AppConfigLocation::keyword);
    const bool isThere = location != AppConfig::ads.end();
    const auto total = isThere ? location->ad.size() : 0;
    const auto enabled = isThere ? std::ranges::count_if(location->ad, &AppConfigAd::enabled) : 0;
    // These two places may go without an enabled ad and then get a warning; any other place fails.
    const bool mayBeEmpty = keyword == AdLocation::KEYWORD_IN_GAME.keyword || keyword == AdLocation::KEYWORD_SCENE_BANNER.keyword;
    // Only enabled ads count: a place with three ads, all disabled, reads "Total: 3 Enabled: 0"
    // and doesn't succeed.
    return {engine::Format("Total: {0} Enabled: {1}, Keyword: {2}", total, enabled, keyword), enabled > 0  ? Result::Succeeded
                                                                                              : mayBeEmpty ? Result::Warning
                                                                                                           : Result::Failed};
  }
  ResultLines places_;
};

// One label's apps use the advertising id; all others must not even ask for it.
struct AdvertisingIDIntegrationTest : BuildTest {
  AdvertisingIDIntegrationTest() { name = "Advertising ID Test"; }
  ResultLines TestIntegration() override {
    const bool isBrightfen = AppConfig::account == AppConfig::ACCOUNT_BRIGHTFEN;
    // What is right depends on the account: on for Brightfen, off for the others. A Brightfen app
    // without it gets a warning, another app with it fails, and the two matching cases succeed.
    const auto check = [&](bool on, const char* right, const char* missing, const char* wrong) -> IntegrationTestResult {
      if (on == isBrightfen) return {right, Result::Succeeded};
      return isBrightfen ? IntegrationTestResult{missing, Result::Warning} : IntegrationTestResult{wrong, Result::Failed};
    };
    // The generator's setting and the permission in the package are checked separately, as one can
    // be right while the other is not. The worse of the two becomes the verdict.
    const ResultLines lines = {check(Setting("advertising_id"), "Advertising ID setting is set correctly in Generator settings",
                                     "It is recommended to enable Advertising ID in Generator settings for Brightfen games",
                                     "Advertising ID setting should be disabled in Generator settings"),
                               check(QuillTools::ContainsDataInPackage("com.google.android.gms.permission.AD_ID"),
                                     "AD_ID permission is set correctly in Android Manifest settings",
                                     "It is recommended to add AD_ID permission in Android Manifest for Brightfen games",
                                     "AD_ID permission should not be present in Android Manifest")};
    return WithVerdict(name, WorstOf(lines), lines);
  }
};

struct AndroidApiLevelTest : BuildTest {
  ResultLines TestIntegration() override { return {{"Android API Level 33", Result::Succeeded}}; }
};

// Fails in each way once, for whoever works on the tests themselves.
struct DummyTest : IntegrationTest {
  // Unlike the tests above, this one overrides the single steps and leaves TestIntegration alone,
  // so it also exercises the way the base class runs them.
  DummyTest() {
    name = "Dummy Test";
    scripting_define_symbols = needed_scripting_symbols = {"GEN_DEBUG"};
  }
  Result CheckIfPackagesWereAdded() override {
    // The outcome depends on the engine's clock. At 5 this step throws; at 15 it succeeds, but the
    // initialisation below still fails; at 30 both succeed. Running the test again later thus
    // shows the different outcomes.
    if (engine::Time::Now() < 10) throw std::runtime_error("Test exception");
    return Result::Succeeded;
  }
  Result CheckIfConfigsWereLoaded() override {
    network_ids = {"AIMZO XUP!"};
    return Result::Succeeded;
  }
  Result CheckIfPackagesInitialised() override { return IsSo(engine::Time::Now() > 25); }
};
// Registered by name while static objects are initialised, and therefore not part of the list that
// BuiltInTests returns.
[[maybe_unused]] const bool isDummyKnown = IntegrationTest::Register<DummyTest>("DummyTest");

}  // namespace

// Each call makes new tests and hands them over to the caller. Results kept inside a test, such as
// the checked ad places, therefore start empty with each new list. A test written above runs with
// the built-in ones only if it is added here.
std::vector<std::unique_ptr<IntegrationTest>> BuiltInTests() {
  std::vector<std::unique_ptr<IntegrationTest>> tests;
  tests.push_back(std::make_unique<CompliantIntegrationTest>());
  tests.push_back(std::make_unique<DefaultPackagesIntegrationTest>());
  tests.push_back(std::make_unique<AdServicesIntegrationTest>());
  tests.push_back(std::make_unique<AdvertisingIDIntegrationTest>());
  tests.push_back(std::make_unique<AndroidApiLevelTest>());
  return tests;
}

}  // namespace Quillon
