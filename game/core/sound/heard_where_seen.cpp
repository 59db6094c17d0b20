// HeardWhereSeen: whatever sounds by itself is loud where one sees it, and grows quiet beyond the edge of the picture. Rooms are seen from
// far away, so that the edge is hardly farther than the middle.

#include "game/core/words.h"

class HeardWhereSeen : public Component {
 public:
  static constexpr float LOUD = 46, SILENT = 52;  // from the camera
  FIELDS()
  void OnCreated() override {
    if (auto* source = Get<AudioSource>()) source->spatial = true, source->minDistance = LOUD, source->maxDistance = SILENT;
  }
};
REGISTER_COMPONENT(HeardWhereSeen);
