#pragma once
// AgeChangerCanvasController: all pets of a room at any age and in any size, to see how they look in between.

#include "game/core/words.h"
#include "tools/console/page.h"

class AgeChangerCanvasController : public Component {
 public:
  using Page = Quillon::Utils::Debug::Console::Page;
  float minAgeAlpha = 0, maxAgeAlpha = 1, minScaleAlpha = 0, maxScaleAlpha = 1;
  FIELDS(minAgeAlpha, maxAgeAlpha, minScaleAlpha, maxScaleAlpha)

  void OnCreated() override;
  void SetAge(float alpha);
  void SetScale(float alpha);
  void ChildButtonPressed();
  void AdultButtonPressed();

 private:
  void Fill(Page& page);
  void SetAgeRange(float min, float max, float age);
  float ageAlpha_ = 1, scaleAlpha_ = 1;  // as shown; nothing changes before somebody moves them
};
