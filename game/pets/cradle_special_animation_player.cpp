// CradleSpecialAnimationPlayer: on the cradle of a rare breed, whose egg can hardly wait.

#include "game/core/words.h"

class CradleSpecialAnimationPlayer : public Component {
 public:
  void OnFirstRun() override {
    engine::SkeletonPlayer* cradle = Get<engine::WorldSkeleton>();
    if (!cradle) cradle = Get<engine::InterfaceSkeleton>();
    if (cradle) cradle->State().Set(1, "01special", true);
  }
};
REGISTER_COMPONENT(CradleSpecialAnimationPlayer);
