#include "engine/base/ref.h"

namespace engine {

Tracked& Program() {
  static auto* program = new Tracked;  // never ended: owners of static signals may outlive everything else
  return *program;
}

}  // namespace engine
