// Some tests leave threads behind, and a later one that forks would wait for them for ever. So when several are chosen by hand, each gets a
// process of its own, as in ./check.

#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <string>

// As in ./check: what libraries keep to the end is no test's mistake.
extern "C" const char* __asan_default_options() { return "detect_leaks=0"; }

namespace {

bool Passes(const std::string& test) {
  static const std::string program = std::filesystem::read_symlink("/proc/self/exe");
  std::fflush(nullptr);
  const pid_t child = fork();
  if (child == 0) {
    execl(program.c_str(), program.c_str(), ("--gtest_filter=" + test).c_str(), "--gtest_also_run_disabled_tests", "--gtest_brief=1",
          nullptr);
    _exit(127);
  }
  int result = -1;
  waitpid(child, &result, 0);
  return result == 0;
}

class Alone : public testing::Environment {
  void SetUp() override {
    const auto& all = *testing::UnitTest::GetInstance();
    if (all.test_to_run_count() < 2) return;
    int failed = 0;
    for (int i = 0; i < all.total_test_suite_count(); ++i) {
      const auto& suite = *all.GetTestSuite(i);
      for (int j = 0; j < suite.total_test_count(); ++j) {
        if (!suite.GetTestInfo(j)->should_run()) continue;
        const std::string name = std::string(suite.name()) + "." + suite.GetTestInfo(j)->name();
        bool isWell = true;
        for (int round = GTEST_FLAG_GET(repeat); round != 0; --round) isWell &= Passes(name);
        failed += !isWell;
        std::printf("%s %s\n", isWell ? "passed" : "FAILED", name.c_str());
      }
    }
    std::printf("%d passed, %d failed\n", all.test_to_run_count() - failed, failed);
    std::exit(failed > 0);
  }
};
[[maybe_unused]] const auto* alone = testing::AddGlobalTestEnvironment(new Alone);

}  // namespace
