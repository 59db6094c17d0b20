#include "tools/snapshots/start_anew.h"

#include <unistd.h>

#include <cstdio>
#include <cstdlib>
#include <fstream>

#include "engine/engine.h"

static void RunOnceMore() {
  std::ifstream given("/proc/self/cmdline", std::ios::binary);
  std::vector<std::string> options;
  for (std::string one; std::getline(given, one, '\0');) options.push_back(one);
  std::vector<char*> arguments;
  for (std::string& one : options) arguments.push_back(one.data());
  arguments.push_back(nullptr);
  std::fflush(nullptr);
  closefrom(3);
  execv("/proc/self/exe", arguments.data());
}

void StartAnew() {
  [[maybe_unused]] static const int isAsked = std::atexit(RunOnceMore);  // when all has been saved and the data folder is free again
  engine::Platform::Quit();
}
