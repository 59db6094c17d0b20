/*
 * Registers the conditions for use in content and lets EvaluateCondition fire one of two events,
 * on enabling or when its "Evaluate" operation is called.
 */
#include "kit/club/ui/conditions.h"

namespace Quillon::Subscription::UI {

REGISTER_COMPONENT(BaseCondition);
REGISTER_COMPONENT(IsAndroidCondition);
REGISTER_COMPONENT(IsAmazonCondition);
REGISTER_COMPONENT(IsIOSCondition);
REGISTER_COMPONENT(IsEditorCondition);
REGISTER_COMPONENT(EvaluateCondition).Operation("Evaluate", &EvaluateCondition::Evaluate);
REGISTER_COMPONENT(ActionOnEnable);
REGISTER_COMPONENT(ActionOnDisable);

void EvaluateCondition::OnEnabled() {
  if (evaluateOnEnable) Evaluate();
}
void EvaluateCondition::Evaluate() {
  // Without a condition neither event fires.
  if (condition) (condition->ConditionMet() ? conditionTrue : conditionFalse)();
}

}  // namespace Quillon::Subscription::UI
