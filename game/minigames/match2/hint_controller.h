#pragma once
// HintController: when the board shows a move to a player who waits, and the hand that points at it in the first two levels.

#include "game/core/mono_singleton.h"

namespace Match2 {

class HintController : public MonoSingleton<HintController> {
 public:
  float timeForHint = 5, timeForFirstHint = 3;  // idle seconds, in the first levels
  float timeForDefaultHint = 10, defaultHintDuration = 4;
  Vec2 handOffset{0, 0};
  Ref<Object> handObject;
  Color grayOutColor{0.78f, 0.78f, 0.84f, 1};
  FIELDS(timeForHint, timeForFirstHint, timeForDefaultHint, defaultHintDuration, handOffset, handObject, grayOutColor)

  void OnFirstRun() override { DisableHint(); }
  void HintAt(Vec3 position);
  void DisableHint() {
    if (handObject) handObject->SetActive(false);
  }
};

}  // namespace Match2
