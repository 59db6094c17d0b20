#pragma once
// Conditions let screens differ from platform to platform without code: EvaluateCondition asks one and calls what content has written behind
// its two events. ActionOnEnable and ActionOnDisable call theirs whenever their object comes and goes.

#include "engine/engine.h"

namespace Quillon::Subscription::UI {

class BaseCondition : public engine::Component {
 public:
  FIELDS()
  virtual bool ConditionMet() { return true; }
  bool Met() { return ConditionMet(); }
};

// What this build is made for; GetValue is for code that needs no component.
template <bool kValue>
class PlatformCondition : public BaseCondition {
 public:
  static constexpr bool GetValue() { return kValue; }
  bool ConditionMet() override { return kValue; }
};
class IsAndroidCondition : public PlatformCondition<true> {};
class IsAmazonCondition : public PlatformCondition<false> {};
class IsIOSCondition : public PlatformCondition<false> {};
class IsEditorCondition : public PlatformCondition<false> {};

// For screens without code; code asks the condition itself.
class EvaluateCondition : public engine::Component {
 public:
  engine::Ref<BaseCondition> condition;
  bool evaluateOnEnable = false;
  engine::Signal<> conditionTrue, conditionFalse;
  FIELDS(condition, evaluateOnEnable, conditionTrue, conditionFalse)
  void Evaluate();
  void OnEnabled() override;
};

class ActionOnEnable : public engine::Component {
 public:
  engine::Signal<> action;
  FIELDS(action)
  void OnEnabled() override { action(); }
};

// For what doesn't rest by itself when it is hidden; pulses do.
class ActionOnDisable : public engine::Component {
 public:
  engine::Signal<> action;
  FIELDS(action)
  void OnDisabled() override { action(); }
};

}  // namespace Quillon::Subscription::UI
