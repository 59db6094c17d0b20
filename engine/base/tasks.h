#pragma once
// Work on other threads, and the way back to the main one.

#include <atomic>
#include <functional>
#include <future>
#include <string>

#include "engine/base/ref.h"

namespace engine {

struct Tasks {
  // Runs `work` on a worker thread. Wait for the future, or pass `done`, which runs on the main thread.
  static std::future<void> Run(std::function<void()> work);
  static void Run(Tracked& owner, std::function<void()> work, std::function<void()> done, const std::string& line = {});
  // Work of one line runs in the order it was asked for, one after the other; different lines run side by side.
  // Run() takes part in it when it is given a line.
  static void RunInLine(const std::string& line, std::function<void()> work);
  // Runs on the main thread at step 2 of a frame. What is posted while the queue drains runs in the same frame.
  // Works from any thread and from program start on.
  static void OnMainThread(std::function<void()> work);
  static void DrainMainThread();
  static bool IsMainThread();
  static void FinishAll();                       // waits until nothing is left to do; at quit
  static void WaitForMainThread(float seconds);  // until something is posted, or so long
};

// While one of these exists, somebody waits for an answer that takes real time: a server's, a worker's. Headless runs, whose clock
// runs as fast as it can, then slow down to the real one, or minutes of play would pass before the answer comes.
class Awaiting {
 public:
  Awaiting() { ++count_; }
  ~Awaiting() { --count_; }
  Awaiting(const Awaiting&) = delete;
  static bool IsAnybody() { return count_ > 0; }

 private:
  static inline std::atomic<int> count_ = 0;
};

}  // namespace engine
