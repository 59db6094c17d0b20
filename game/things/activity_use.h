#pragma once
// ActivityUse: one use of an activity by one pet. Everything the use has started (delayed calls, tweens, listeners, the next step
// after an animation) belongs to it and ends with it, so a pet that is taken away in the middle leaves nothing behind.
//
//   use_.Begin();
//   pet.GetAnimControl()->SetAnimation("eat", 0).SetOnComplete(use_.Then([this] { Leave(); }));
//   Tweens::Call(use_.Owner(), 0.4f, [this] { ... });
//   ...
//   use_.End();      // nothing of the above happens any more

#include <memory>

#include "game/core/words.h"

class ActivityUse {
 public:
  void Begin() { owner_ = std::make_unique<Tracked>(); }
  void End() { owner_.reset(); }
  bool IsRunning() const { return owner_ != nullptr; }
  Tracked& Owner() {
    if (!owner_) Begin();
    return *owner_;
  }
  // For callbacks of animations: does its work only while this use goes on.
  template <class Work>
  auto Then(Work work) {
    return [still = Ref<Tracked>(Owner()), work = std::move(work)](auto&...) {
      if (still) work();
    };
  }

 private:
  std::unique_ptr<Tracked> owner_;
};
