#pragma once
// WarmUp: the first request of a run sets up encryption, which takes longer than a frame. Whoever knows that there will be one calls this
// on a worker beforehand.

namespace engine {

struct WarmUp {
  static void Network();
};

}  // namespace engine
