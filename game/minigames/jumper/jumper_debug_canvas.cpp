/*
 * Ties each slider to a text field and to one parallax setting of the level. A typed number goes
 * through the slider, whose handler rewrites the text and calls the level, so changes take a
 * single path.
 */
#include "game/minigames/jumper/jumper_debug_canvas.h"

#include <charconv>

#include "game/core/save/saved_stats.h"
#include "game/core/stats.h"
#include "game/minigames/jumper/bunny.h"
#include "game/minigames/jumper/level_generator.h"

namespace Jumper {

REGISTER_COMPONENT(JumperDebugCanvas);
REGISTER_COMPONENT(FlyControl);

void JumperDebugCanvas::OnFirstRun() {
  if (SavedStats::GetStat(Stats::CHEATS_ENABLED) == 0 || !LevelGenerator::instance) return object().SetActive(false);
  LevelGenerator& level = *LevelGenerator::instance;
  // A range without width gives 0 instead of a division by zero; 3 in a range of 2 to 6 gives
  // 0.25, which the upside-down strength slider shows as 0.75.
  const auto part = [](Vec2 range, float value) { return range.x == range.y ? 0 : Clamp01((value - range.x) / (range.y - range.x)); };
  Join(*parallaxStrengthSlider, *parallaxStrengthInput, 1 - part(level.parallaxRange, level.parallax),
       [&level](float value) { level.ChangeParallaxStrength(1 - value); });
  Join(*parallaxIncrementSlider, *parallaxIncrementInput, part(level.parallaxIncrementRange, level.parallaxIncrement),
       [&level](float value) { level.ChangeParallaxLayers(value); });
}

void JumperDebugCanvas::Join(engine::Slider& slider, engine::InputField& input, float value, std::function<void(float)> change) {
  slider.Set(value, false);
  input.Set(Format("{0:F3}", value), false);
  slider.onChanged.Add(*this, [&input, change](float moved) {
    input.Set(Format("{0:F3}", moved), false);
    change(moved);
  });
  input.onEndEdit.Add(*this, [&slider](const std::string& typed) {
    float number = 0;
    // Text that does not start with a number changes nothing; 1.7 becomes 1.
    if (std::from_chars(typed.data(), typed.data() + typed.size(), number).ec == std::errc()) slider.Set(Clamp01(number));
  });
}

void FlyControl::OnFrame() {
  if (isHeld_ && bunny) down ? bunny->FlyDown() : bunny->FlyUp();
}

}  // namespace Jumper
