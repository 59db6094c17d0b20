#pragma once
// MainThreadExecutor: how other threads and native libraries hand work to the main thread. It runs within a frame, in the
// order it was posted; what is posted meanwhile runs in the same frame. Works from program start on.

#include "engine/base/tasks.h"

namespace Quillon {

struct MainThreadExecutor {
  static void Execute(std::function<void()> action) { engine::Tasks::OnMainThread(std::move(action)); }
};

}  // namespace Quillon
