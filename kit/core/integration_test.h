#pragma once
// IntegrationTest: base of the self-test that a kit package brings along: is the package there, configured and running?
// The developer console creates the tests by name and shows their lines.

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/enum.h"
#include "engine/base/fields.h"

namespace Quillon {

struct IntegrationTestResult {
  NAMED_ENUM_IN_CLASS(Result, Succeeded = 0, Warning = 1, Failed = 2)
  std::string text;
  Result result;
};

// An entry of the list of tests that a build brings along.
struct IntegrationTestData {
  std::string argument, test_class;  // a switch of the build; a test to run, if any
  bool enabled = false;
  FIELDS(argument, test_class, enabled)
};

class IntegrationTest {
 public:
  using Result = IntegrationTestResult::Result;
  virtual ~IntegrationTest() = default;

  std::string name;
  bool class_not_found = false;                                                 // the list of tests names a class that doesn't exist
  std::vector<std::string> scripting_define_symbols, needed_scripting_symbols;  // what the package defines and needs
  std::vector<std::string> network_ids;                                         // shown with the result
  std::vector<IntegrationTestData> integration_data;                            // the whole list

  // The first line is the verdict; it has the test's name.
  virtual std::vector<IntegrationTestResult> TestIntegration();
  // A warning adds no line.
  virtual Result CheckIfPackagesWereAdded() { return Result::Succeeded; }
  virtual Result CheckIfScriptingSymbolsWereAdded() { return Result::Succeeded; }
  virtual Result CheckIfConfigsWereLoaded() { return Result::Succeeded; }
  virtual Result CheckIfPackagesInitialised() { return Result::Succeeded; }
  std::vector<IntegrationTestResult> GetScriptingSymbolsResults() const;

  // Makes a test known under its class name: `static const bool known = IntegrationTest::Register<MyTest>("MyTest");`
  template <class T>
  static bool Register(std::string className) {
    return Register(std::move(className), [] { return std::unique_ptr<IntegrationTest>(new T); });
  }
  static std::unique_ptr<IntegrationTest> Make(const std::string& className);  // a failing one for an unknown name
  static std::vector<std::string> ClassNames();

 protected:
  static Result IsSo(bool what) { return what ? Result::Succeeded : Result::Failed; }

 private:
  static bool Register(std::string className, std::function<std::unique_ptr<IntegrationTest>()> make);
};

}  // namespace Quillon
