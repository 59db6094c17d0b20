/*
 * Collects the processor time between each Begin and End and prints a summary of it.
 */
#include "engine/play/frame_times.h"

#include <sys/resource.h>
#include <time.h>

#include <chrono>
#include <cstdio>
#include <numeric>

namespace engine {
namespace {

// Set while the globals are initialised, before main, so the time to the first picture includes
// the start of the engine.
const auto programStart = std::chrono::steady_clock::now();

double ProcessorMilliseconds() {
  timespec used{};
  clock_gettime(CLOCK_PROCESS_CPUTIME_ID, &used);
  return static_cast<double>(used.tv_sec) * 1e3 + static_cast<double>(used.tv_nsec) / 1e6;
}

}  // namespace

void FrameTimes::Begin() {
  if (milliseconds_.empty()) milliseconds_.reserve(1 << 16);  // a quarter of an hour without growing
  began_ = ProcessorMilliseconds();
}

void FrameTimes::End() {
  // An empty list marks the first frame, so this has to come before the push_back.
  if (milliseconds_.empty())
    firstPicture_ = std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - programStart).count();
  milliseconds_.push_back(static_cast<float>(ProcessorMilliseconds() - began_));
}

void FrameTimes::Print() const {
  if (milliseconds_.empty()) return;
  std::vector<float> sorted = milliseconds_;
  std::sort(sorted.begin(), sorted.end());
  const double mean = std::accumulate(sorted.begin(), sorted.end(), 0.0) / static_cast<double>(sorted.size());
  rusage usage{};
  getrusage(RUSAGE_SELF, &usage);
  // With 600 frames the 99% value is sorted[593], from 599 * 99 / 100 rounded down. Linux gives
  // ru_maxrss in kilobytes, hence the division.
  std::printf("%zu frames, mean %.2f ms, 99%% %.2f ms, first picture %.0f ms, peak %ld MB\n", sorted.size(), mean,
              static_cast<double>(sorted[(sorted.size() - 1) * 99 / 100]), firstPicture_, usage.ru_maxrss / 1024);
}

}  // namespace engine
