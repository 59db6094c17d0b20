#pragma once
// The last steps: effects by SoX, the common loudness, the compressed file.

#include <filesystem>

#include "wave.h"

namespace forge {

// Sends a wave through SoX: {"reverb", "30"} are the words one would type behind `sox in out`.
Wave WithEffects(const Wave& wave, const std::vector<std::string>& effects, const std::string& place);
void TrimSilence(Wave& wave);
// Clips are heard as equally loud; a recipe's `level` is what they shall differ, in dB. Tunes stand behind effects.
void EvenOut(Wave& wave, bool tune, float level);
void WriteClip(const Wave& wave, const std::filesystem::path& file, double quality);  // 0..1, and 1 loses nothing

}  // namespace forge
