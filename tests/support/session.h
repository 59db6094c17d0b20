#pragma once
// A session of the program from its start to its end, in a process of its own: what it leaves on the disk is all that the next
// one finds. The test itself never starts the engine.

#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <functional>

inline void Session(const std::function<void()>& play) {
  std::fflush(nullptr);
  const pid_t child = fork();
  ASSERT_GE(child, 0);
  if (child == 0) {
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
