// EventTrigger: lets content act when an object is shown or hidden.

#include "engine/engine.h"

namespace Quillon::Utils::Debug {

class EventTrigger : public engine::Component {
 public:
  engine::Signal<> DisabledEvent, EnabledEvent;
  FIELDS(DisabledEvent, EnabledEvent)
  void OnEnabled() override { EnabledEvent(); }
  void OnDisabled() override { DisabledEvent(); }
};
REGISTER_COMPONENT(EventTrigger);

}  // namespace Quillon::Utils::Debug
