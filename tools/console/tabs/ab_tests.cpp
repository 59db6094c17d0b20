// The console's A/B tab: the tests of the app's configuration, and the assignment by hand to any of them. It outlives a restart.

#include <set>

#include "kit/core/ab_testing.h"
#include "kit/core/app_config.h"
#include "kit/core/saved_data.h"
#include "tools/console/debug_console.h"

namespace Quillon::Utils::Debug::Console {
namespace {

// Kept outside the page, so the open tests stay open when the rows are made anew.
std::set<int> expanded;  // tests whose variants are seen
std::string typedTest, typedVariant;

// Sets the values in use and the saved ones together, so the assignment holds at once and can be
// read again later.
void AssignTest(int test_id, int variant_id, const std::string& variant_parameters) {
  ABTesting::test_id = test_id;
  ABTesting::variant_id = variant_id;
  ABTesting::variant_parameters = variant_parameters;
  SavedData::SetInt("ab_test_id", test_id);
  SavedData::SetInt("ab_test_variant_id", variant_id);
  SavedData::SetString("ab_test_variant_parameters", variant_parameters);
}

// What isn't a whole number stays in the fields.
void AssignTyped() {
  const auto test = engine::ParseWhole(typedTest), variant = engine::ParseWhole(typedVariant);
  const auto fits = [](const auto& number) { return number && std::in_range<int>(*number); };
  // Both numbers must fit before either is used, so there is no half assignment. 3000000000 is a
  // whole number but too large for a 32-bit int, and stays in its field too.
  if (!fits(test) || !fits(variant)) return;
  typedTest = typedVariant = "";
  AssignTest(static_cast<int>(*test), static_cast<int>(*variant), "");
}

void AddTest(Page& page, const AppConfigABTest& test) {
  const int id = test.test_id;
  // The percentage is a fraction: 0.25 is shown as 25.00 %.
  page.Text(engine::Format("Test {0}, countries: {1}, share: {2:0.00} %, variants: {3}", id, test.enabled_countries, test.percentage * 100,
                           test.variants.size()));
  // A test without variants is assigned with variant 0 and no parameters.
  if (test.variants.empty()) return page.Button("Assign Test", [id] { AssignTest(id, 0, ""); });
  const bool isExpanded = expanded.contains(id);
  page.Button(isExpanded ? "-" : "+", [id] {
    // erase returns 0 if the test was closed, and then it is opened. Either way the text given to
    // RefillWhen changes, and the next frame makes the rows anew.
    if (!expanded.erase(id)) expanded.insert(id);
  });
  if (!isExpanded) return;
  // Each action keeps its own copy of the variant, so it doesn't depend on the configuration's
  // list staying in place.
  std::vector<Page::Action> variants;
  for (const AppConfigABTestVariant& variant : test.variants)
    variants.push_back({engine::Format("Variant {0}", variant.variant_id),
                        [id, variant] { AssignTest(id, variant.variant_id, variant.parameters); },
                        {},
                        {}});
  page.Buttons(std::move(variants));
}

void FillTests(Page& page) {
  // Covers what decides which rows there are: the configuration's state and the open tests. The
  // set is sorted, so the same tests always give the same text.
  page.RefillWhen([] {
    std::string seen = std::to_string(AppConfig::state);
    for (const int id : expanded) seen += " " + std::to_string(id);
    return seen;
  });
  page.Text([] { return engine::Format("Current test: {0}, variant: {1}", ABTesting::test_id, ABTesting::variant_id); });
  page.Field(
      "Test", [] { return typedTest; }, [](const std::string& text) { typedTest = text; });
  page.Field(
      "Variant", [] { return typedVariant; }, [](const std::string& text) { typedVariant = text; });
  page.Buttons({{"Assign", AssignTyped, [] { return !engine::Trim(typedTest).empty() && !engine::Trim(typedVariant).empty(); }, {}}});
  // Only the list of tests needs the configuration. The fields above work without it, so a test
  // can be assigned by hand at any time.
  if (AppConfig::state != AppConfig::STATE_LOADED || !AppConfig::settings || !AppConfig::settings->ab_tests) return;
  for (const AppConfigABTest& test : AppConfig::settings->ab_tests->tests) AddTest(page, test);
}

[[maybe_unused]] const bool areTestsKnown = DebugConsole::AddDefaultTab({.order = 100, .name = "A/B", .fill = FillTests});

}  // namespace
}  // namespace Quillon::Utils::Debug::Console
