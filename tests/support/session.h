#pragma once
// A session of the program from its start to its end, in a process of its own: what it leaves on the disk is all that the next
// one finds. The test itself never starts the engine.

#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <cmath>
#include <cstdio>
#include <filesystem>
#include <functional>

#include "engine/base/time.h"

// Sessions happen on an ordinary day in autumn: no feast greets the player, whenever the tests run. The clock runs on from session to
// session.
inline double OrdinaryDay() {
  const auto now = [] { return std::chrono::duration<double>(std::chrono::system_clock::now().time_since_epoch()).count(); };
  constexpr double day = 24 * 60 * 60;
  static const double since = std::floor((now() - engine::DateTime{2025, 10, 8}.Seconds()) / day) * day;
  return now() - since;
}

// Is gone when the test is, after whoever writes into it; so it stands before them among a fixture's members. A game keeps some files
// beside the folder that it gets, so this one lies within another, which is the test's own.
struct TemporaryFolder : std::filesystem::path {
  explicit TemporaryFolder(const std::string& name)
      : path(std::filesystem::temp_directory_path() / ("pets-" + name + "-" + std::to_string(getpid())) / "data") {
    std::filesystem::create_directories(parent_path());
  }
  ~TemporaryFolder() {
    std::error_code none;
    std::filesystem::remove_all(parent_path(), none);
  }
};

inline void Session(const std::function<void()>& play) {
  std::fflush(nullptr);
  OrdinaryDay();
  const pid_t child = fork();
  ASSERT_GE(child, 0);
  if (child == 0) {
    engine::Time::SetWallClock(OrdinaryDay);
    try {
      play();
    } catch (const std::exception& problem) {
      ADD_FAILURE() << problem.what();
    }
    std::fflush(nullptr);
    _exit(testing::Test::HasFailure() ? 1 : 0);
  }
  int result = 0;
  waitpid(child, &result, 0);
  EXPECT_EQ(result, 0) << "the session above failed";
}
