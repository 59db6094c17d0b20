#pragma once
// Notes: how tunes are written, and the orchestra (FluidSynth with a free soundfont) that plays them.
//
// A line holds one word for each step: a note ("E5", "C4+G4"), "-" holds on, "." is silent. With chords, a number is
// a note of the chord (1 3 5 7 8; "," an octave lower, "'" higher) and "x" is the chord itself. "!" behind a note
// makes it louder, "?" softer. Drums have letters. A line that is shorter than its section is repeated.

#include <string>

#include "recipe.h"
#include "wave.h"

namespace forge {

int NoteNumber(const std::string& name);  // C4 = 60; -1 when it is no note
float NoteFrequency(int number);

Wave PlayTune(const Tune& tune);
// A phrase in the layer of a sound.
Wave PlayPhrase(const Layer& layer);

}  // namespace forge
