/*
 * Turns the written steps of a tune into timed notes and has FluidSynth play them into a wave.
 * PlayTune adds up the sections, seats each part on a channel and lets a Writer append that part's
 * notes to one common list, with times in steps. Orchestra::Play then sorts the list by frames and
 * renders the stretches between the events. PlayPhrase takes the same way with a tune of a single
 * part. Each tune has an Orchestra of its own, so tunes can be made on several threads, with only
 * the soundfont work behind a lock.
 */
#include "notes.h"

#include <fluidsynth.h>

#include <algorithm>
#include <cmath>
#include <memory>
#include <mutex>

namespace forge {
namespace {

// Channels count from 0, so this is MIDI's channel 10, the one for drums; FluidSynth lists drum
// kits under bank 128.
constexpr int kDrumChannel = 9, kDrumBank = 128;
constexpr int kGrain = 64;  // FluidSynth acts on notes at this grain; loops are cut on it

// Root and bass differ only in chords with a slash: "C/E" has root 0 and bass 4.
struct Chord {
  int root = 0, bass = 0;  // 0..11
  std::vector<int> steps;  // half tones above the root
};

[[noreturn]] void Fail(const Tune& tune, const std::string& what) { throw RecipeError(tune.place + ": " + what); }

// "C", "Bb" or "F#" at `at`, which moves on; -1 when there is none.
int PitchClass(const std::string& text, std::size_t& at) {
  // A letter's place is its distance from C in half tones: D is 2, F is 5, B is 11. The blanks are
  // the black keys, which is why a blank in the text is turned away first.
  static const std::string letters = "C D EF G A B";
  if (at >= text.size() || text[at] == ' ') return -1;
  const auto letter = letters.find(text[at]);
  if (letter == letters.npos) return -1;
  int pitch = static_cast<int>(letter);
  ++at;
  for (; at < text.size() && (text[at] == '#' || text[at] == 'b'); ++at) pitch += text[at] == '#' ? 1 : -1;
  // Brings both ends back into 0..11: "Cb" is -1 and becomes 11, "B#" is 12 and becomes 0.
  return (pitch + 12) % 12;
}

Chord ReadChord(const Tune& tune, const std::string& text) {
  static const std::map<std::string, std::vector<int>> kinds = {
      {"", {0, 4, 7}},         {"m", {0, 3, 7}},     {"7", {0, 4, 7, 10}},    {"m7", {0, 3, 7, 10}},  {"maj7", {0, 4, 7, 11}},
      {"6", {0, 4, 7, 9}},     {"m6", {0, 3, 7, 9}}, {"sus4", {0, 5, 7}},     {"sus2", {0, 2, 7}},    {"dim", {0, 3, 6}},
      {"add9", {0, 4, 7, 14}}, {"aug", {0, 4, 8}},   {"m7b5", {0, 3, 6, 10}}, {"dim7", {0, 3, 6, 9}}, {"9", {0, 4, 10, 14}}};
  std::size_t at = 0;
  Chord chord;
  // Moves `at` behind the root, so that the kind is what lies between there and the slash: "Am7/G"
  // gives root 9, kind "m7" and bass 7.
  chord.root = chord.bass = PitchClass(text, at);
  const auto slash = text.find('/');
  const auto kind = kinds.find(text.substr(at, slash == text.npos ? slash : slash - at));
  if (chord.root < 0 || kind == kinds.end()) Fail(tune, "there is no chord \"" + text + "\"");
  chord.steps = kind->second;
  if (slash != text.npos) {
    at = slash + 1;
    chord.bass = PitchClass(text, at);
  }
  return chord;
}

// The chord's notes close around `middle`, so that one chord leads softly to the next.
std::vector<int> Voicing(const Chord& chord, int middle) {
  std::vector<int> notes;
  for (const int step : chord.steps) {
    const int pitch = (chord.root + step) % 12;
    // Puts each note into the twelve keys from middle - 6 to middle + 5. Around 62, C major
    // becomes 60, 64, 67 and F major 65, 57, 60. The second remainder is needed because C++ leaves
    // negative ones negative.
    notes.push_back(middle - 6 + ((pitch - (middle - 6)) % 12 + 12) % 12);
  }
  return notes;
}

// The chord's first, third, fifth ... from the octave below middle C on.
int Degree(const Chord& chord, int number, int octave) {
  // Only 1 and 8 follow the bass: on "C/E" a 1 is key 52, while a 5 is still 55, counted from C.
  const int root = 48 + (number == 1 || number == 8 ? chord.bass : chord.root) + 12 * octave;
  if (number == 8) return root + 12;
  const std::size_t index = static_cast<std::size_t>(number / 2);
  // 1, 3, 5, 7 become places 0, 1, 2, 3. A chord with too few notes starts over an octave higher:
  // 7 on a plain triad is the root 12 half tones up.
  return root + (index < chord.steps.size() ? chord.steps[index] : chord.steps[index % chord.steps.size()] + 12);
}

const std::map<char, int>& Drums() {
  static const std::map<char, int> drums = {{'k', 36}, {'s', 38}, {'r', 37}, {'c', 39}, {'h', 42}, {'o', 46}, {'m', 70},
                                            {'t', 54}, {'w', 76}, {'W', 77}, {'i', 81}, {'b', 60}, {'B', 61}, {'v', 69},
                                            {'y', 51}, {'g', 73}, {'n', 53}, {'a', 75}, {'T', 47}, {'L', 45}, {'j', 83}};
  return drums;
}

struct Note {
  double on, off;  // steps from the start of the tune
  int channel, key, velocity;
};

// Turns the words of one part in one section into notes.
class Writer {
 public:
  Writer(const Tune& tune, const Part& part, int channel) : tune_(tune), part_(part), channel_(channel) {}

  void Write(const std::string& section, int start, int steps, std::vector<Note>& out) {
    const auto line = part_.sections.find(section);
    if (line == part_.sections.end()) return;
    const auto& words = line->second;
    const auto count = static_cast<int>(words.size());
    // A shorter line repeats until the section is full: 8 words play twice in 16 steps, while 6
    // would break off in the middle and are refused.
    if (steps % count)
      Fail(tune_,
           part_.name + " in section " + section + " has " + std::to_string(count) + " steps, which do not fill " + std::to_string(steps));
    for (int step = 0; step < steps; ++step) {
      const std::string& word = words[static_cast<std::size_t>(step % count)];
      if (word == "." || word == "-") continue;
      // Dashes lengthen the note, also across the line's repeat, but not past the end of the
      // section. A dash behind a rest stays silent.
      int length = 1;
      while (step + length < steps && words[static_cast<std::size_t>((step + length) % count)] == "-") ++length;
      const int velocity = Velocity(step, word);
      // Each key draws its own small delay, up to 0.03 of a step, so a chord's notes do not start
      // at quite the same moment. With a `hold` of 1 a note lasts up to the next step, with 0.5 it
      // ends half a step sooner.
      for (const int key : Keys(word, ChordAt(section, step, steps)))
        out.push_back(
            {When(start + step) + chance_.Between(0, 0.03f), When(start + step + length) - 1 + part_.hold, channel_, key, velocity});
    }
  }

 private:
  // Every second step comes late. With a swing of 1 it lies at 4/3 of a pair that is 2 steps long,
  // which is the feel of triplets. Parity counts from the start of the tune, not of the section.
  double When(int step) const { return step + (step % 2 ? tune_.swing / 3 : 0); }

  // Played as people do: the first step of a bar leans in a little, steps between beats stand back.
  int Velocity(int step, const std::string& word) {
    float velocity = 84 + 4 * chance_.Next();
    if (step % tune_.bar == 0) velocity += 8;
    else if (step % tune_.beat) velocity -= 7;
    if (word.back() == '!') velocity += 18;
    if (word.back() == '?') velocity -= 24;
    // Never 0, as MIDI takes a note-on with velocity 0 for a note-off.
    return std::clamp(static_cast<int>(velocity), 1, 127);
  }

  const std::string* ChordAt(const std::string& section, int step, int steps) const {
    const auto chords = tune_.chords.find(section);
    if (chords == tune_.chords.end()) return nullptr;
    // Spreads the chords evenly: with 4 chords over 32 steps, step 20 gives 20 * 4 / 32 = 2, the
    // third chord. Multiplying first keeps the whole-number division from losing the place.
    return &chords->second[static_cast<std::size_t>(step) * chords->second.size() / static_cast<std::size_t>(steps)];
  }

  std::vector<int> Keys(std::string word, const std::string* chord) const {
    while (word.size() > 1 && (word.back() == '!' || word.back() == '?')) word.pop_back();
    std::vector<int> keys;
    // "1+5" gives two keys. The bound includes the word's end, so a trailing plus yields an empty
    // word, which Add refuses.
    for (std::size_t from = 0; from <= word.size();) {
      const auto plus = std::min(word.find('+', from), word.size());
      Add(keys, word.substr(from, plus - from), chord);
      from = plus + 1;
    }
    return keys;
  }

  void Add(std::vector<int>& keys, const std::string& one, const std::string* chord) const {
    // Drums come first, as on their channel a letter is a drum and not a note or a chord.
    if (channel_ == kDrumChannel) {
      const auto drum = Drums().find(one[0]);
      if (one.size() != 1 || drum == Drums().end()) Fail(tune_, "there is no drum \"" + one + "\"");
      return keys.push_back(drum->second);
    }
    // Notes with a name and an octave, such as "C4", need no chord; what is left is read against
    // the harmony of the step.
    if (const int note = NoteNumber(one); note >= 0) return keys.push_back(note + 12 * part_.octave);
    if (!chord) Fail(tune_, "\"" + one + "\" is no note, and there are no chords");
    const Chord harmony = ReadChord(tune_, *chord);
    if (one == "x") {
      for (const int key : Voicing(harmony, 62 + 12 * part_.octave)) keys.push_back(key);
    } else if (one[0] >= '1' && one[0] <= '9') {
      // Marks add up: "5'" is the fifth an octave higher, "1,," the bass two octaves lower.
      const auto up = std::count(one.begin(), one.end(), '\''), down = std::count(one.begin(), one.end(), ',');
      keys.push_back(Degree(harmony, one[0] - '0', part_.octave + static_cast<int>(up - down)));
    } else {
      Fail(tune_, "there is no note \"" + one + "\"");
    }
  }

  const Tune& tune_;
  const Part& part_;
  int channel_;
  // A fixed seed, so that a tune comes out the same each time it is made.
  Chance chance_{7};
};

// All orchestras share the soundfont's samples, and FluidSynth does not guard their coming and going.
std::mutex samplesLock;

// FluidSynth with the soundfont loaded.
class Orchestra {
 public:
  Orchestra() : settings_(new_fluid_settings(), delete_fluid_settings) {
    const std::lock_guard lock(samplesLock);
    fluid_set_log_function(FLUID_WARN, nullptr, nullptr);
    fluid_set_log_function(FLUID_INFO, nullptr, nullptr);
    fluid_settings_setnum(settings_.get(), "synth.sample-rate", kRate);
    fluid_settings_setnum(settings_.get(), "synth.gain", 0.4);
    fluid_settings_setint(settings_.get(), "synth.chorus.active", 0);
    // Samples are loaded when a preset is chosen and not with the font, so Seat needs the lock as
    // well.
    fluid_settings_setint(settings_.get(), "synth.dynamic-sample-loading", 1);
    fluid_settings_setnum(settings_.get(), "synth.reverb.room-size", 0.45);
    fluid_settings_setnum(settings_.get(), "synth.reverb.damp", 0.5);
    fluid_settings_setnum(settings_.get(), "synth.reverb.width", 0.9);
    fluid_settings_setnum(settings_.get(), "synth.reverb.level", 0.7);
    synth_ = new_fluid_synth(settings_.get());
    font_ = fluid_synth_sfload(synth_, FORGE_SOUNDFONT, 1);
    if (font_ < 0) throw RecipeError("cannot read the soundfont " FORGE_SOUNDFONT);
  }
  ~Orchestra() {
    const std::lock_guard lock(samplesLock);
    // The synth has to go before its settings, which are a member and so outlive this body.
    delete_fluid_synth(synth_);
  }

  // Instruments go by the soundfont's own names: "music-box" is its "Music Box".
  void Seat(const Tune& tune, const Part& part, int channel) {
    const std::lock_guard lock(samplesLock);
    fluid_sfont_t* font = fluid_synth_get_sfont_by_id(synth_, font_);
    fluid_sfont_iteration_start(font);
    for (fluid_preset_t* preset = fluid_sfont_iteration_next(font); preset; preset = fluid_sfont_iteration_next(font)) {
      const int bank = fluid_preset_get_banknum(preset);
      // Drum kits and instruments are kept apart by bank, so a part finds only presets that suit
      // its channel. Names are compared without case, blanks and signs.
      if ((bank == kDrumBank) != (channel == kDrumChannel) || Plain(fluid_preset_get_name(preset)) != Plain(part.instrument)) continue;
      fluid_synth_program_select(synth_, channel, font_, bank, fluid_preset_get_num(preset));
      fluid_synth_cc(synth_, channel, 7, part.level);
      // `side` runs from -100 to 100: 50 gives 64 + 31 = 95, and 0 stays in the middle.
      fluid_synth_cc(synth_, channel, 10, std::clamp(64 + part.side * 63 / 100, 0, 127));
      fluid_synth_cc(synth_, channel, 91, static_cast<int>(part.room * 127));
      // An offset to the preset's own filter: 20000 changes nothing, 10000 lowers it by 1200
      // cents, an octave.
      fluid_synth_set_gen(synth_, channel, GEN_FILTERFC, 1200 * std::log2(part.below / 20000));  // in cents
      return;
    }
    Fail(tune, "the soundfont has no instrument \"" + part.instrument + "\"");
  }

  Wave Play(const std::vector<Note>& notes, double stepSeconds, double length) {
    struct Event {
      std::size_t frame;
      bool on;
      Note note;
    };
    std::vector<Event> events;
    // Swing and delays are in steps; a time before the start becomes frame 0, since a negative
    // number does not fit the unsigned type.
    const auto frame = [&](double step) { return static_cast<std::size_t>(std::max(0.0, step * stepSeconds * kRate)); };
    for (const Note& note : notes) {
      events.push_back({frame(note.on), true, note});
      // Holds a note for at least one grain, or its start and end could fall together and it would
      // not be heard.
      events.push_back({std::max(frame(note.off), frame(note.on) + kGrain), false, note});
    }
    // Stable, so events on the same frame keep the order in which the notes were written.
    std::stable_sort(events.begin(), events.end(), [](auto& a, auto& b) { return a.frame < b.frame; });
    Wave wave{2, std::vector<float>(2 * static_cast<std::size_t>(length * kRate))};
    std::size_t at = 0;
    for (const Event& event : events) {
      // Renders up to the event before telling the synth of it; what is rendered afterwards has
      // the change in it.
      Write(wave, at, event.frame);
      if (event.on) fluid_synth_noteon(synth_, event.note.channel, event.note.key, event.note.velocity);
      else fluid_synth_noteoff(synth_, event.note.channel, event.note.key);
    }
    Write(wave, at, wave.Frames());
    return wave;
  }

 private:
  void Write(Wave& wave, std::size_t& at, std::size_t until) {
    until = std::min(until, wave.Frames());
    // Several events on one frame, or events behind the wave's end, render nothing.
    if (until <= at) return;
    // Both sides go into the same buffer, left from place 0 and right from place 1, each in
    // strides of 2.
    fluid_synth_write_float(synth_, static_cast<int>(until - at), wave.samples.data() + 2 * at, 0, 2, wave.samples.data() + 2 * at, 1, 2);
    at = until;
  }
  static std::string Plain(const std::string& name) {
    std::string plain;
    for (const char c : name)
      if (std::isalnum(static_cast<unsigned char>(c))) plain += static_cast<char>(std::tolower(static_cast<unsigned char>(c)));
    return plain;
  }
  std::unique_ptr<fluid_settings_t, void (*)(fluid_settings_t*)> settings_;
  fluid_synth_t* synth_ = nullptr;
  int font_ = -1;
};

int StepsOf(const Tune& tune, const std::string& section) {
  std::size_t steps = 0;
  for (const Part& part : tune.parts)
    if (const auto line = part.sections.find(section); line != part.sections.end()) steps = std::max(steps, line->second.size());
  // Chords alone make no section, since at least one part must have a line there.
  if (!steps) Fail(tune, "nobody plays in section " + section);
  // The longest line sets the length, and with as many steps as chords at least, ChordAt passes
  // over none.
  if (const auto chords = tune.chords.find(section); chords != tune.chords.end()) steps = std::max(steps, chords->second.size());
  return static_cast<int>(steps);
}

}  // namespace

int NoteNumber(const std::string& name) {
  std::size_t at = 0;
  const int pitch = PitchClass(name, at);
  // Exactly one digit must follow the letter and its signs. -1 is no error here: it tells Add to
  // try the word as part of a chord.
  if (pitch < 0 || at + 1 != name.size() || name[at] < '0' || name[at] > '9') return -1;
  // "A4" gives 12 * 5 + 9 = 69 and "C4" gives 60.
  return 12 * (name[at] - '0' + 1) + pitch;
}

float NoteFrequency(int number) { return 440 * std::exp2(static_cast<float>(number - 69) / 12); }

Wave PlayTune(const Tune& tune) {
  Orchestra orchestra;
  std::vector<Note> notes;
  int steps = 0, channel = 0;
  for (const std::string& section : tune.form) steps += StepsOf(tune, section);
  for (const Part& part : tune.parts) {
    static const std::vector<std::string> kits = {"standard", "brush", "room", "jazz", "electronic", "orchestra-kit"};
    const bool drums = std::find(kits.begin(), kits.end(), part.instrument) != kits.end();
    // Other parts take channels from 0 on and step over 9, so the tenth of them sits on 10. Drum
    // parts share channel 9.
    const int seat = drums ? kDrumChannel : channel == kDrumChannel ? ++channel : channel;
    if (!drums) ++channel;
    orchestra.Seat(tune, part, seat);
    Writer writer(tune, part, seat);
    int start = 0;
    for (const std::string& section : tune.form) {
      writer.Write(section, start, StepsOf(tune, section), notes);
      start += StepsOf(tune, section);
    }
  }
  // At tempo 120 with 4 steps to a beat, a step lasts 0.125 seconds. The tail lets the last notes
  // ring out.
  const double step = 60.0 / tune.tempo / tune.beat, tail = 2.5;
  if (!tune.loop) return orchestra.Play(notes, step, steps * step + tail);

  // Played twice: the second time the last notes of the first still ring, as they will in the game.
  const auto length = static_cast<std::size_t>(steps * step * kRate) / kGrain * kGrain;
  // The cut length back in steps, so that the second round begins exactly on a grain and sounds
  // like the first.
  const double once = static_cast<double>(length) / kRate / step;
  // The count is taken before the list grows, and each note is copied before push_back can move
  // the list.
  for (std::size_t i = 0, count = notes.size(); i < count; ++i) {
    Note again = notes[i];
    again.on += once, again.off += once;
    notes.push_back(again);
  }
  const Wave twice = orchestra.Play(notes, step, 2 * once * step + 0.01);
  // Keeps the second round; the 0.01 seconds added above lie behind its end.
  return Loop(twice, length, length);
}

Wave PlayPhrase(const Layer& layer) {
  Part part{.instrument = layer.flavour, .room = 0.3f};
  part.sections["phrase"] = layer.notes;
  // With one step to a beat, `speed` is steps per second: 2 gives tempo 120 and half a second
  // each. There are no chords, so the words must be named notes, rests or dashes.
  return ToMono(PlayTune({.place = layer.place, .tempo = 60 * layer.speed, .beat = 1, .loop = false, .form = {"phrase"}, .parts = {part}}));
}

}  // namespace forge
