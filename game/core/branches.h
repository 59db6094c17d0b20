#pragma once
// ActiveBranch: whether the room is in one of the modes that take it over. The floors above that own a mode say so here.

#include <array>
#include <functional>

#include "engine/base/signal.h"

enum class Branch { Dressup, Decor, Birthday };

class ActiveBranch {
 public:
  // `isOpen` is asked on every query; it must cope with a scene without its mode.
  static void Answer(Branch branch, std::function<bool()> isOpen) { answers[static_cast<int>(branch)] = std::move(isOpen); }

  static bool IsDressupBranchActive() { return Is(Branch::Dressup); }
  static bool IsDecorBranchActive() { return Is(Branch::Decor); }
  static bool IsBirthdaySequenceActive() { return Is(Branch::Birthday); }
  static bool IsAnyBranchActive() { return IsDressupBranchActive() || IsDecorBranchActive() || IsBirthdaySequenceActive(); }

  // Raised by decor mode, when it has opened and when it has closed.
  static inline engine::Signal<> onDecorEnter, onDecorExit;

 private:
  static bool Is(Branch branch) {
    const auto& answer = answers[static_cast<int>(branch)];
    return answer && answer();
  }
  static inline std::array<std::function<bool()>, 3> answers;
};
