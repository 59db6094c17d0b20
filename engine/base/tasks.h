#pragma once
// Work on other threads, and the way back to the main one.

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
  static void FinishAll();  // waits until nothing is left to do; at quit
};

}  // namespace engine
