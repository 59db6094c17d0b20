#pragma once
// From a room into a little game and home again, as the dogs' lessons ask for it.

#include <gtest/gtest.h>

#include "engine/play/driver.h"
#include "engine/scene/scene.h"
#include "game/core/session/scenes_management.h"
#include "support/company.h"

inline void VisitLittleGame(engine::Driver& play) {
  const std::string home = engine::Scenes::Active().Name();
  const auto isIn = [&](const std::string& scene, float seconds) {
    return play.WaitUntil([&] { return engine::Scenes::Active().Name() == scene && !ScenesManagement::instance->IsFading(); }, seconds);
  };
  for (int tries = 0; tries < 3 && !isIn("Match2", 3); ++tries) {  // whatever else may just be shown
    if (!play.Find("Games/Panel")->IsActive()) play.Tap("HUD/Frame/Games");
    play.Wait(1.2f);
    play.Tap("Games/Panel/Cards/Match2/Play");
  }
  ASSERT_TRUE(isIn("Match2", 3));
  play.Wait(1);
  play.Tap("HUD/Frame/Pause");
  play.Wait(1);
  play.Tap("End Screens/Pause/Panel/Home");
  ASSERT_TRUE(isIn(home, 12));
  play.Wait(1);
}
