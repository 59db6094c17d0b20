#pragma once
// ActiveBranch: whether the room is in one of the modes that take it over. The floors above that own a mode say so here.

#include <array>

#include "engine/base/question.h"

enum class Branch { Dressup, Decor, Birthday };

class ActiveBranch {
 public:
  // Asked on every query.
  static void Answer(Branch branch, engine::Tracked& owner, std::function<bool()> isOpen) {
    answers[static_cast<int>(branch)].Answer(owner, std::move(isOpen));
  }

  static bool IsDressupBranchActive() { return Is(Branch::Dressup); }
  static bool IsDecorBranchActive() { return Is(Branch::Decor); }
  static bool IsBirthdaySequenceActive() { return Is(Branch::Birthday); }
  static bool IsAnyBranchActive() { return IsDressupBranchActive() || IsDecorBranchActive() || IsBirthdaySequenceActive(); }

  // Raised by decor mode, when it has opened and when it has closed.
  static inline engine::Signal<> onDecorEnter, onDecorExit;

 private:
  static bool Is(Branch branch) { return answers[static_cast<int>(branch)](); }
  static inline std::array<engine::Question<bool()>, 3> answers;
};
