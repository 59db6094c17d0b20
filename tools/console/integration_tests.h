#pragma once
// IntegrationTestController: runs the self-tests of all packages, and again after ever longer waits until none fails. Which ones a build
// has stands in content/tables/IntegrationTestDataRoot. The console's tab "Integration tests" shows the results.

#include "kit/core/integration_test.h"
#include "tools/console/lines.h"

namespace Quillon {

struct IntegrationTestDataRoot {
  std::vector<IntegrationTestData> data;
  FIELDS(data)
};

class IntegrationTestController : public engine::Component {
 public:
  using ResultLines = std::vector<IntegrationTestResult>;

  std::vector<std::unique_ptr<IntegrationTest>> integration_tests;
  float timer = 5, next_timer = 10;  // seconds
  bool all_tests_passed = false;
  bool has_failed = false;               // since the last attempt that passed
  std::string not_connected;             // packages that this build has, and leaves alone
  Utils::Debug::Console::Lines results;  // one for each verdict
  std::string Status() const;

  static inline engine::Ref<IntegrationTestController> instance;
  void OnFirstRun() override;
  void OnFrame() override;

 private:
  void GetTests();
  void Attempt();
  void UpdateTestResult(const ResultLines& lines);
};

// What the kit checks of every app: see built_in_tests.cpp.
std::vector<std::unique_ptr<IntegrationTest>> BuiltInTests();

}  // namespace Quillon
