/*
 * Runs a package's self-test and keeps the register from which tests are made by class name.
 * TestIntegration calls the four virtual checks in a fixed order, turns their results into lines
 * and settles the verdict in the first line at the end. A name that is not registered gets a plain
 * IntegrationTest marked class_not_found, which reports a failure through the same path.
 */
#include "kit/core/integration_test.h"

#include <algorithm>
#include <map>

namespace Quillon {
namespace {

using Makers = std::map<std::string, std::function<std::unique_ptr<IntegrationTest>()>>;
Makers& KnownTests() {
  // Built on the first call, so a registration from another source file's static initialiser finds
  // the map ready, whatever order those run in.
  static Makers makers;  // packages register while the program is loaded
  return makers;
}

std::string WithIds(std::string text, const char* title, const std::vector<std::string>& ids) {
  if (!ids.empty()) text += title;
  for (const std::string& id : ids) text += "\n" + id;
  return text;
}

}  // namespace

std::vector<IntegrationTestResult> IntegrationTest::TestIntegration() {
  // A config check that appends its ids would otherwise list them twice on a second run.
  network_ids.clear();
  std::vector<IntegrationTestResult> lines = {{name, Result::Succeeded}};
  const auto add = [&lines](Result result, const std::string& good, const std::string& bad) {
    if (result != Result::Warning) lines.push_back({result == Result::Succeeded ? good : bad, result});
  };
  if (class_not_found) {
    add(Result::Failed, "", "Could not find test class");
  } else {
    add(CheckIfPackagesWereAdded(), "Packages were added", "Packages were not added");
    add(CheckIfScriptingSymbolsWereAdded(), "Scripting symbols were added", "Scripting symbols were not added");
    // This must run before the next statement, which builds both texts from network_ids. After a
    // failure the same list appears under "Info".
    const Result configs = CheckIfConfigsWereLoaded();  // fills network_ids
    add(configs, WithIds("Configs were loaded", "\nNetwork Ids:", network_ids), WithIds("Configs were not loaded", "\nInfo:", network_ids));
    add(CheckIfPackagesInitialised(), "Packages were initialised", "Packages were not initialised");
  }
  const bool failed = std::ranges::any_of(lines, [](auto& line) { return line.result == Result::Failed; });
  // An earlier failure doesn't stop the later checks, and a warning leaves the verdict at
  // Succeeded.
  if (failed) lines.front().result = Result::Failed;
  return lines;
}

std::vector<IntegrationTestResult> IntegrationTest::GetScriptingSymbolsResults() const {
  std::vector<IntegrationTestResult> lines;
  for (const std::string& needed : needed_scripting_symbols) {
    const bool defined = std::ranges::find(scripting_define_symbols, needed) != scripting_define_symbols.end();
    lines.push_back({needed, defined ? Result::Succeeded : Result::Failed});
  }
  return lines;
}

bool IntegrationTest::Register(std::string className, std::function<std::unique_ptr<IntegrationTest>()> make) {
  // The first maker under a name stays; a second registration changes nothing and returns false.
  return KnownTests().emplace(std::move(className), std::move(make)).second;
}
std::vector<std::string> IntegrationTest::ClassNames() {
  std::vector<std::string> names;
  for (const auto& [name, make] : KnownTests()) names.push_back(name);
  return names;
}
std::unique_ptr<IntegrationTest> IntegrationTest::Make(const std::string& className) {
  if (const auto found = KnownTests().find(className); found != KnownTests().end()) return found->second();
  auto missing = std::make_unique<IntegrationTest>();
  missing->name = className;
  missing->class_not_found = true;
  return missing;
}

}  // namespace Quillon
