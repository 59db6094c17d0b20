#pragma once
// LastWords: what is sent as the program ends gets a moment to leave the machine.

#include "engine/net/http.h"

namespace engine {

struct LastWords {
  static bool WaitFor(const HttpCall& call, float seconds);  // true once the exchange is over; nobody is told of its answer
};

}  // namespace engine
