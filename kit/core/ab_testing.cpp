/*
 * Draws a test and a variant at random and keeps both in the saved data. Init has to run first: on
 * a first run it only sets the initializing state, otherwise it restores what was saved.
 * AssignTest acts in that initializing state alone, so later launches can't draw again.
 */
#include "kit/core/ab_testing.h"

#include "kit/core/app_config.h"
#include "kit/core/saved_data.h"

namespace Quillon {
namespace {

constexpr const char* KEY_AB_TEST_ID = "ab_test_id";
constexpr const char* KEY_AB_TEST_VARIANT_ID = "ab_test_variant_id";
constexpr const char* KEY_AB_TEST_VARIANT_PARAMETERS = "ab_test_variant_parameters";

bool NamesCountry(const std::string& list, const std::string& country) {
  if (list == "ALL") return true;
  const auto codes = engine::Split(list, ';', false);
  // Whole codes are compared: "DE;FR" names FR but not F.
  return std::ranges::find(codes, country) != codes.end();
}

// The shares of the tests that this player may take part in lie side by side in 0..1; the draw falls into one of them or
// beyond all. A test without variants is none.
const AppConfigABTest* Choose(const AppConfigABTests& all, const std::string& country, double draw) {
  const bool allEligible = NamesCountry(all.enabled_countries, country);
  double sum = 0;
  for (const AppConfigABTest& test : all.tests) {
    if (test.variants.empty()) continue;
    // A test's own country list replaces the general one; only an empty list falls back to it.
    if (!(test.enabled_countries.empty() ? allEligible : NamesCountry(test.enabled_countries, country))) continue;
    // Shares of 0.25 and 0.5 cover 0 to 0.25 and 0.25 to 0.75, so a draw of 0.8 gets no test.
    sum += test.percentage;
    if (draw < sum) return &test;
  }
  return nullptr;
}

// From 0 up to, but never, 1.
double Draw() { return static_cast<double>(engine::Random::Next() >> 11) * 0x1p-53; }

}  // namespace

void ABTesting::Init() {
  if (SavedData::first_run) {
    state = STATE_INITIALIZING;
    return;
  }
  test_id = SavedData::GetInt(KEY_AB_TEST_ID);
  variant_id = test_id ? SavedData::GetInt(KEY_AB_TEST_VARIANT_ID) : 0;
  variant_parameters = test_id ? SavedData::GetString(KEY_AB_TEST_VARIANT_PARAMETERS) : "";
  state = test_id ? STATE_ENABLED : STATE_DISABLED;
}

void ABTesting::AssignTest() {
  if (state != STATE_INITIALIZING) return;
  const auto* tests = AppConfig::settings && AppConfig::settings->ab_tests ? &*AppConfig::settings->ab_tests : nullptr;
  const auto* test = tests ? Choose(*tests, AppConfig::info ? AppConfig::info->country : "", Draw()) : nullptr;
  if (!test) return DisableTest();
  // There is a variant to pick, because Choose skips tests without any.
  const AppConfigABTestVariant& variant = engine::Random::Pick(test->variants);
  test_id = test->test_id;
  variant_id = variant.variant_id;
  variant_parameters = variant.parameters;
  SavedData::SetInt(KEY_AB_TEST_ID, test_id);
  SavedData::SetInt(KEY_AB_TEST_VARIANT_ID, variant_id);
  SavedData::SetString(KEY_AB_TEST_VARIANT_PARAMETERS, variant_parameters);
  // Set last, so that whoever sees STATE_ENABLED finds the ids and parameters in place.
  state = STATE_ENABLED;
  engine::Log::Message(engine::Format("ABTesting selected test: {0}, variant: {1}", test_id, variant_id));
}

}  // namespace Quillon
