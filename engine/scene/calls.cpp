// Named operations: called by what content binds to events, and by name for answers of the phone's native
// side.
#include "engine/scene/registry.h"
#include "engine/scene/scene.h"

namespace engine {

void Calls::Make(const Argument& value) const {
  for (const Call& call : list) {
    try {
      const Argument& with = call.passesValue ? value : call.with;
      if (call.operation) {
        if (call.component) call.operation->call(*call.component, with);
      } else if (call.object) {
        call.object->SetActive(std::holds_alternative<std::monostate>(with) || ArgumentAs<bool>(with));
      }
    } catch (...) {
      LogException(call.operation ? call.operation->name.c_str() : "SetActive", call.component.get());
    }
  }
}

bool CallOperation(std::string_view objectName, std::string_view operation, const std::string& text) {
  for (Scene* scene : {&Scenes::Active(), &Scenes::Persistent()})
    if (Object* object = scene->Find(objectName))
      for (auto& component : object->Components())
        if (const Operation* found = Registry::FindOperation(*component, operation))
          return found->call(*component, text), true;
  return false;
}

}  // namespace engine
