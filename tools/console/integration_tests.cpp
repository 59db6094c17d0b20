/*
 * Runs the integration tests in rounds, with growing pauses, until a round has no failed test.
 * OnFrame counts down to Attempt, which runs the tests and passes their lines to UpdateTestResult;
 * the first line of each result is its headline and decides whether it failed. The console's tab
 * adds the controller to the console's object and reads its results, status and warning light
 * through instance.
 */
#include "tools/console/integration_tests.h"

#include "kit/core/time_utils.h"
#include "tools/console/content_text.h"
#include "tools/console/debug_console.h"

namespace Quillon {

using Result = IntegrationTestResult::Result;

// --- attempts -----------------------------------------------------------------------------------

void IntegrationTestController::OnFirstRun() {
  instance = this;
  GetTests();
}

void IntegrationTestController::GetTests() {
  const engine::Table<IntegrationTestDataRoot> list("integration_tests");
  // Leaves before the built-in tests are taken, so without the table they don't run either.
  if (!list) return engine::Log::Message("No test integration data file found!");
  integration_tests = BuiltInTests();
  for (const IntegrationTestData& entry : list->data) {
    // Entries without a class are left out entirely, even from the list of those not connected.
    if (entry.test_class.empty()) continue;
    if (entry.enabled) integration_tests.push_back(IntegrationTest::Make(entry.test_class));
    else not_connected += (not_connected.empty() ? "" : ", ") + entry.argument;
  }
  // Every test, built-in ones included, gets the whole table rather than its own entry.
  for (const auto& test : integration_tests) test->integration_data = list->data;
}

void IntegrationTestController::OnFrame() {
  if (all_tests_passed) return;
  timer -= Utils::TimeUtils::capped_unscaled_delta_time();
  if (timer < 0) Attempt();
}

static IntegrationTestController::ResultLines Run(IntegrationTest& test) {
  try {
    return test.TestIntegration();
  } catch (const std::exception& error) {
    // An exception becomes an ordinary failed result with a headline and the error's text, so the
    // remaining tests still run.
    return {{test.name.empty() ? "Failed test" : test.name, Result::Failed}, {error.what(), Result::Failed}};
  }
}

void IntegrationTestController::Attempt() {
  all_tests_passed = true;
  timer = next_timer;
  // Doubled after use: starting from 5, the pauses would be 5, 10 and 20 seconds.
  next_timer *= 2;
  ResultLines symbols = {{"Scripting Define Symbols", Result::Succeeded}};
  for (const auto& test : integration_tests) {
    const ResultLines lines = Run(*test);
    // Relies on each test giving at least one line, as front needs one.
    if (lines.front().result == Result::Failed) all_tests_passed = false;
    UpdateTestResult(lines);
    for (IntegrationTestResult& line : test->GetScriptingSymbolsResults()) {
      // A failed symbol marks the headline of the symbols as failed, but doesn't keep the round
      // from passing.
      if (line.result == Result::Failed) symbols.front().result = Result::Failed;
      symbols.push_back(std::move(line));
    }
  }
  UpdateTestResult(symbols);
  // Must follow the last UpdateTestResult, which can set has_failed again.
  if (all_tests_passed) has_failed = false;
}

// --- what is seen of them -----------------------------------------------------------------------

void IntegrationTestController::UpdateTestResult(const ResultLines& lines) {
  // Indexed by the value of Result, so the order here must match the enum's.
  static constexpr const char* kColors[] = {"#2f7d1f", "#9a6200", "#c2203e"};
  if (lines.front().result == Result::Failed) has_failed = true;
  std::string text;
  for (const IntegrationTestResult& line : lines)
    text += std::string("<color=") + kColors[static_cast<int>(line.result)] + ">" + line.text + "</color>\n";
  // Looks for an earlier entry with the same headline, so that new rounds update it instead of
  // piling up. For the headline "Login" it searches ">Login<", which leaves out the color: a test
  // that goes from failed to passed still finds its entry, and "Login 2" doesn't match. Headlines
  // must therefore be distinct and stay the same between rounds.
  for (const auto& entry : results.All())
    if (entry.ShortText().find(">" + lines.front().text + "<") != std::string::npos)
      return results.UpdateText(*results.Find(entry.number), std::move(text));
  // ContentText passes has_tags on to the row's text, which needs it for the color tags.
  results.AddLog(std::move(text)).has_tags = true;
}

std::string IntegrationTestController::Status() const {
  const std::string state = all_tests_passed ? "All integration tests passed" : engine::Format("Time till next attempt: {0:0.##}", timer);
  return state + "\nNot connected, so not tested: " + not_connected;
}

REGISTER_COMPONENT(IntegrationTestController);

namespace Utils::Debug::Console {

[[maybe_unused]] static const bool isKnown = DebugConsole::AddDefaultTab(
    {.order = 70,
     .name = "Integration tests",
     .fill =
         [](Page& page) {
           // The filling is handed over before start adds the controller, and instance is set only
           // in OnFirstRun, so there may be none yet.
           page.Text([] { return IntegrationTestController::instance ? IntegrationTestController::instance->Status() : ""; });
           if (IntegrationTestController::instance) page.Get<ContentText>()->Show(IntegrationTestController::instance->results);
         },
     .pageTemplate = "console/lines",
     .warning =
         [] {
           const auto& tests = IntegrationTestController::instance;
           return tests && tests->has_failed ? std::optional(engine::Color::FromHex("#f0353f")) : std::nullopt;
         },
     .start = [] { DebugConsole::instance->object().Add<IntegrationTestController>(); }});

}  // namespace Utils::Debug::Console
}  // namespace Quillon
