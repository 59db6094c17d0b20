// ScenesManagementWrapper: for an interface that fades by itself when a scene begins or ends: what fades, and for how long. The shaped mask
// of ScenesManagement needs neither.

#include "game/core/mono_singleton.h"

class ScenesManagementWrapper : public MonoSingleton<ScenesManagementWrapper> {
 public:
  static constexpr float FADE_OUT_DURATION = 0.15f, FADE_IN_DURATION = 0.5f;  // seconds
  Ref<engine::Group> fadeGroupCanvas;
  FIELDS(fadeGroupCanvas)
};
REGISTER_COMPONENT(ScenesManagementWrapper);
