#pragma once
// Question: what a lower floor asks without knowing who answers. One answer at a time, the latest counts; it belongs to an owner
// and ends with it. Where nobody answers, asking gives R{} and costs nothing, so callers need no test of their own:
//
//   static inline Question<bool()> isSpongeActive;                        // below
//   isSpongeActive.Answer(*this, [this] { return IsSpongeActive(); });    // above
//   if (isSpongeActive()) ...                                             // anywhere
//   if (!startBirthday) GrowAtOnce();                                     // whether anybody answers

#include <functional>
#include <memory>

#include "engine/base/ref.h"
#include "engine/base/signal.h"

namespace engine {

template <class Signature>
class Question;

template <class R, class... Args>
class Question<R(Args...)> {
 public:
  void Answer(Tracked& owner, std::function<R(Args...)> answer) {
    given_ = std::make_shared<const Given>(Given{&owner, std::move(answer)});
  }
  void Withdraw() { given_ = nullptr; }
  explicit operator bool() const { return given_ && given_->owner; }

  R operator()(Args... args) const {
    if (!*this) return R();
    const auto given = given_;  // answering may bring another answer, or end this one
    try {
      return given->answer(std::forward<Args>(args)...);
    } catch (...) {
      LogException("answer", given->owner.get());
      return R();
    }
  }

 private:
  struct Given {
    Ref<Tracked> owner;
    std::function<R(Args...)> answer;
  };
  std::shared_ptr<const Given> given_;
};

}  // namespace engine
