// The self-tests of the analytics packages, for the developer console: are they there, configured and running?

#include "engine/base/native.h"
#include "kit/analytics/engine_analytics_wrapper.h"
#include "kit/analytics/firebase_wrapper.h"
#include "kit/analytics/quill_pulse_wrapper.h"
#include "kit/analytics/singular_wrapper.h"
#include "kit/core/app_config.h"
#include "kit/core/integration_test.h"

namespace Quillon {
namespace {

using Result = IntegrationTestResult::Result;

// Common base of the tests below: it fills in the title and the symbols, and each test overrides
// just the checks that its package can answer, leaving the others to IntegrationTest.
class AnalyticsTest : public IntegrationTest {
 protected:
  AnalyticsTest(const std::string& title, std::vector<std::string> symbols) {
    name = title;
    // Assignment runs from the right: the needed symbols take over the list, and the defined ones
    // get a copy.
    scripting_define_symbols = needed_scripting_symbols = std::move(symbols);
  }
};

struct QuillPulseTest : AnalyticsTest {
  QuillPulseTest() : AnalyticsTest("QuillPulse", {"GEN_QUILL_PULSE"}) {}
  Result CheckIfPackagesInitialised() override { return IsSo(QuillPulsePackage::QuillPulseWrapper::IsInitialized()); }
};

struct FirebaseAnalyticsTest : AnalyticsTest {
  FirebaseAnalyticsTest() : AnalyticsTest("Firebase Analytics", {"GEN_FIREBASE_ANALYTICS"}) {}
  Result CheckIfPackagesWereAdded() override {
    // The native side is asked only when the wrapper is registered. index() turns into a bool, so
    // a reply that holds the first alternative counts as none, and the value of any other isn't
    // looked at.
    return IsSo(engine::Registry::Find("FirebaseWrapper") && engine::Native::Call(FirebaseWrapper::APP, "CheckAndFixDependencies").index());
  }
  Result CheckIfPackagesInitialised() override { return IsSo(FirebaseWrapper::IsInitialized()); }
};

struct SingularTest : AnalyticsTest {
  SingularTest() : AnalyticsTest("Singular", {"GEN_SINGULAR"}) {}
  Result CheckIfPackagesWereAdded() override {
    return IsSo(engine::Registry::Find("SingularWrapper") && engine::AskNative(SingularWrapper::SDK, "instance", false));
  }
  Result CheckIfConfigsWereLoaded() override {
    const auto& settings = AppConfig::settings;
    // A missing key fails before anything is listed. With a key but no secret, the key still
    // appears among the network ids while the result hangs on the secret.
    if (!settings || settings->singular_api_key.empty()) return Result::Failed;
    network_ids.push_back(settings->singular_api_key);
    return IsSo(!settings->singular_api_secret.empty());
  }
  Result CheckIfPackagesInitialised() override { return IsSo(SingularWrapper::IsInitialized()); }
  std::vector<IntegrationTestResult> TestIntegration() override {
    static constexpr const char* kAccounts[] = {"Quillon", "Fernwick", "Marrowgate", "Brightfen"};
    auto lines = IntegrationTest::TestIntegration();
    const int account = AppConfig::account;
    const bool isKnown = account >= 0 && account <= AppConfig::ACCOUNT_MARROWGATE;
    // The title's range ends at BRIGHTFEN and that of isKnown at MARROWGATE, so an account can be
    // named here and still fail. One outside the title's range, such as -1, is shown as Quillon,
    // which keeps the index within the array.
    const char* title = account >= 0 && account <= AppConfig::ACCOUNT_BRIGHTFEN ? kAccounts[account] : kAccounts[0];
    lines.push_back({std::string("Package added to ") + title + " game", IsSo(isKnown)});
    // The account's line was pushed just before, so front() exists even if the base returned no
    // lines.
    if (!isKnown) lines.front().result = Result::Failed;
    return lines;
  }
};

struct EngineAnalyticsTest : AnalyticsTest {
  EngineAnalyticsTest() : AnalyticsTest("Engine Analytics", {"GEN_ENGINE_ANALYTICS", "ENGINE_ANALYTICS"}) {}
  Result CheckIfPackagesInitialised() override { return IsSo(EngineAnalyticsWrapper::IsInitialized()); }
};

// Registers the tests while statics are initialised. The && keeps this order, and a Register that
// returns false keeps the later ones out.
[[maybe_unused]] const bool areKnown = IntegrationTest::Register<QuillPulseTest>("QuillPulseTest") &&
                                       IntegrationTest::Register<FirebaseAnalyticsTest>("FirebaseAnalyticsTest") &&
                                       IntegrationTest::Register<SingularTest>("SingularTest") &&
                                       IntegrationTest::Register<EngineAnalyticsTest>("EngineAnalyticsTest");

}  // namespace
}  // namespace Quillon
