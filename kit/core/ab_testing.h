#pragma once
// ABTesting: puts a player into at most one test of the remote configuration, on the very first launch, and keeps that
// assignment for good.

#include <string>

#include "kit/core/service_state.h"

namespace Quillon {

class ABTesting {
 public:
  static constexpr int STATE_DISABLED = 0, STATE_INITIALIZING = 1, STATE_ENABLED = 2;

  static inline constinit engine::Signal<int> OnStateChanged;
  static inline ServiceState state{OnStateChanged, STATE_DISABLED};
  static inline int test_id = 0, variant_id = 0;  // 0 = none
  static inline std::string variant_parameters;

  static void Init();
  static void AssignTest();  // once a configuration has been parsed
  static void DisableTest() { state = STATE_DISABLED; }
};

}  // namespace Quillon
