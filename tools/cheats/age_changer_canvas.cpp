/*
 * Fills a page with controls that try out the age and size of room pets. Sliders and entries go
 * through SetAge and SetScale, which clamp the value, keep it for the page to show and pass it to
 * static test functions of RoomPetBehaviour. The Child and Adult buttons also swap the range that
 * ages are clamped to.
 */
#include "tools/cheats/age_changer_canvas.h"

#include "game/core/log.h"
#include "game/pets/room_pet_behaviour.h"

using Pet::RoomPetBehaviour;

REGISTER_COMPONENT(AgeChangerCanvasController);

void AgeChangerCanvasController::OnCreated() {
  object().GetInChildren<Page>(true)->FillWith([this](Page& page) { Fill(page); });
}

// Text that is no number is logged and never reaches take. NaN is turned away too, since
// std::clamp would let it through.
static std::function<void(const std::string&)> TakeNumber(const char* name, std::function<void(float)> take) {
  return [=](const std::string& text) {
    if (const std::optional<double> number = engine::ParseNumber(text); number && !std::isnan(*number)) take(static_cast<float>(*number));
    else Log::Error(std::string(name) + " should use float values as string");
  };
}

void AgeChangerCanvasController::Fill(Page& page) {
  page.Slider(
      "Age", minAgeAlpha, maxAgeAlpha, [this] { return ageAlpha_; }, [this](float alpha) { SetAge(alpha); });
  page.Entry(
      "Age, 0 to 1", [this] { return engine::Format("{0:0.00}", ageAlpha_); }, TakeNumber("Age", [this](float alpha) { SetAge(alpha); }));
  page.Slider(
      "Size", minScaleAlpha, maxScaleAlpha, [this] { return scaleAlpha_; }, [this](float alpha) { SetScale(alpha); });
  // Shown and typed in percent but kept as a factor: 150 becomes 1.5 before it is clamped.
  page.Entry(
      "Size in %", [this] { return engine::Format("{0:F1}", scaleAlpha_ * 100); },
      TakeNumber("Size", [this](float percent) { SetScale(percent / 100); }));
  page.Buttons({{"Child", [this] { ChildButtonPressed(); }}, {"Adult", [this] { AdultButtonPressed(); }}});
  // The age slider gets its ends when the page is filled, so a new range needs a refill.
  page.RefillWhen([this] { return engine::Format("{0} {1}", minAgeAlpha, maxAgeAlpha); });
}

void AgeChangerCanvasController::SetAge(float alpha) {
  ageAlpha_ = std::clamp(alpha, minAgeAlpha, maxAgeAlpha);
  RoomPetBehaviour::TestSetAgeAlpha(ageAlpha_);
}
void AgeChangerCanvasController::SetScale(float alpha) {
  scaleAlpha_ = std::clamp(alpha, minScaleAlpha, maxScaleAlpha);
  RoomPetBehaviour::TestSetPetScale(scaleAlpha_);
}

// The range must be set before the age: with 0 to 0.5 still in force, an age of 1 would be clamped
// to 0.5.
void AgeChangerCanvasController::SetAgeRange(float min, float max, float age) {
  minAgeAlpha = min, maxAgeAlpha = max;
  SetAge(age);
}
void AgeChangerCanvasController::ChildButtonPressed() {
  SetAgeRange(0, 0.5f, 0);
  RoomPetBehaviour::TestSetToChild();
}
void AgeChangerCanvasController::AdultButtonPressed() {
  SetAgeRange(0.5f, 1, 1);
  RoomPetBehaviour::TestSetToAdult();
}
