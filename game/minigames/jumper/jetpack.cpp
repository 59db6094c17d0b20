// Marks a jetpack among a level's things. It lifts nobody yet.

#include "game/core/words.h"

namespace Jumper {

class Jetpack : public Component {
 public:
  FIELDS()
};
REGISTER_COMPONENT(Jetpack);

}  // namespace Jumper
