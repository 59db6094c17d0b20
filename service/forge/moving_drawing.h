#pragma once
// A drawing that moves. Elements say in data-move what they do:
//
//   fall    down through the picture, turning     sway    gently from side to side, like a balloon
//   hop     squashes and stretches on its feet    wave    an arm
//   blink   a laughing eye that looks up now and then
//
// After the whole time everything is where it began, so that a film of it can run for ever.

#include <string>

namespace club {

// The drawing's text at a moment, 0..1 of the whole time.
std::string DrawingAt(const std::string& text, double moment, double height);

}  // namespace club
