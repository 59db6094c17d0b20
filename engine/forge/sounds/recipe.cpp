/*
 * Turns the .sounds files of a folder into Recipes. ReadRecipes hands the files one by one to
 * ReadFile, which wraps each line in a Reader and passes it to the reader of the sound or tune
 * that is open at that point. These take words from left to right, and a key word decides what is
 * read after it. Mistakes they notice go through Reader::Fail, which throws a RecipeError that
 * begins with file and line.
 */
#include "recipe.h"

#include <algorithm>
#include <cmath>
#include <fstream>
#include <functional>
#include <sstream>

#include "layers.h"
#include "notes.h"

namespace forge {
namespace {

using Words = std::vector<std::string>;

// Reads one line's words from left to right.
class Reader {
 public:
  // Splitting at white space means that no word is empty, so looking at a word's first letter is
  // fine.
  Reader(std::string place, const std::string& line) : place(std::move(place)) {
    std::istringstream in(line);
    for (std::string word; in >> word;) words_.push_back(word);
  }
  bool AtEnd() const { return next_ >= words_.size(); }
  // Looks at the first letter only, without taking the word. "growl" uses it for its optional
  // rate: in "growl .5 breath .2" the rate stays 0, and Voice then growls at half the pitch.
  bool AtNumber() const { return !AtEnd() && std::string("0123456789.-+").find(words_[next_][0]) != std::string::npos; }
  std::string Word() {
    if (AtEnd()) Fail("something is missing at the end of the line");
    return words_[next_++];
  }
  // std::stof stops quietly at the first letter it can't use, so "3x" would pass as 3. Comparing
  // `used` with the word's length catches that, and also a word that made it throw, as `used` is
  // then still 0.
  float Number() {
    const std::string word = Word();
    std::size_t used = 0;
    float value = 0;
    try {
      value = std::stof(word, &used);
    } catch (const std::exception&) {
    }
    if (used != word.size()) Fail("expected a number, not \"" + word + "\"");
    return value;
  }
  Words Rest() {
    Words rest(words_.begin() + static_cast<long>(next_), words_.end());
    next_ = words_.size();
    return rest;
  }
  // The key word itself is not taken, so that ReadLayer finds it as its next key.
  Words Until(const std::function<bool(const std::string&)>& isKey) {
    Words taken;
    while (!AtEnd() && !isKey(words_[next_])) taken.push_back(Word());
    return taken;
  }
  // Values up to the next key word, spread evenly unless they say when: "440 880@30 660".
  std::vector<std::pair<float, std::string>> Timed(const std::function<bool(const std::string&)>& isValue) {
    std::vector<std::pair<float, std::string>> all;
    while (!AtEnd() && isValue(words_[next_].substr(0, words_[next_].find('@')))) {
      const std::string word = Word();
      const auto sign = word.find('@');
      // Percent become a part from 0 to 1, so "880@30" gives 0.3. A value without a time is marked
      // with -1 until Spread fills it in.
      all.emplace_back(sign == word.npos ? -1 : std::stof(word.substr(sign + 1)) / 100, word.substr(0, sign));
    }
    if (all.empty()) Fail("expected at least one value");
    Spread(all);
    return all;
  }
  [[noreturn]] void Fail(const std::string& what) const { throw RecipeError(place + ": " + what); }

  const std::string place;

 private:
  // Gives a time to the values that came without one. The first gets 0 and the last gets 1 unless
  // they say otherwise; a single value gets 0.
  static void Spread(std::vector<std::pair<float, std::string>>& all) {
    if (all.front().first < 0) all.front().first = 0;
    if (all.back().first < 0) all.back().first = 1;
    for (std::size_t i = 1; i < all.size(); ++i) {
      if (all[i].first >= 0) continue;
      // The search for the next known time ends at the last value at the latest, because that one
      // has been given its time above.
      std::size_t known = i;
      while (all[known].first < 0) ++known;
      // For "1 2 3@60 4", the 2 stands between 0 and 0.6: i is 1, known is 2, the step is 0.6 / 2,
      // and it gets 0.3.
      const float from = all[i - 1].first, step = (all[known].first - from) / static_cast<float>(known - i + 1);
      for (std::size_t k = i; k < known; ++k) all[k].first = from + step * static_cast<float>(k - i + 1);
    }
  }
  Words words_;
  std::size_t next_ = 0;
};

// At least one digit is needed, so "-" and "." alone are no numbers.
bool IsNumber(const std::string& word) {
  return word.find_first_not_of("0123456789.-") == word.npos && word.find_first_of("0123456789") != word.npos;
}
// A comment starts at a # that begins a word: C#5 is a note.
std::string WithoutComment(const std::string& line) {
  for (std::size_t i = 0; i < line.size(); ++i)
    if (line[i] == '#' && (i == 0 || line[i - 1] == ' ')) return line.substr(0, i);
  return line;
}

// Numbers, or notes as their frequency.
Curve ReadCurve(Reader& in) {
  Curve curve;
  // Reading stops at the first word that is neither number nor note, which is left for the caller
  // as the next key.
  for (auto& [part, word] : in.Timed([](const std::string& w) { return IsNumber(w) || NoteNumber(w) >= 0; }))
    curve.points.push_back({part, IsNumber(word) ? std::stof(word) : NoteFrequency(NoteNumber(word))});
  return curve;
}

using LayerKeys = std::map<std::string, std::function<void(Reader&, Layer&)>>;
// Declared ahead because the table and IsLayerKey need each other: the entry for "notes" takes
// words until one of them is a key of this same table.
const LayerKeys& KeysOfLayers();
bool IsLayerKey(const std::string& word) { return KeysOfLayers().contains(word); }

const LayerKeys& KeysOfLayers() {
  // Built at the first call. Where an entry reads two numbers, the comma keeps their order:
  // "wobble .5 6" sets wobble to .5, then wobbleRate to 6.
  static const LayerKeys keys = {
      {"at", [](Reader& in, Layer& l) { l.at = in.Number(); }},
      {"for", [](Reader& in, Layer& l) { l.length = in.Number(); }},
      {"level", [](Reader& in, Layer& l) { l.level = in.Number(); }},
      {"pitch", [](Reader& in, Layer& l) { l.pitch = ReadCurve(in); }},
      {"loud", [](Reader& in, Layer& l) { l.loud = ReadCurve(in); }},
      {"below", [](Reader& in, Layer& l) { l.below = ReadCurve(in); }},
      {"above", [](Reader& in, Layer& l) { l.above = ReadCurve(in); }},
      {"wobble", [](Reader& in, Layer& l) { l.wobble = in.Number(), l.wobbleRate = in.Number(); }},
      {"tremble", [](Reader& in, Layer& l) { l.tremble = in.Number(), l.trembleRate = in.Number(); }},
      {"scatter", [](Reader& in, Layer& l) { l.scatter = static_cast<int>(in.Number()); }},
      {"over", [](Reader& in, Layer& l) { l.over = in.Number(); }},
      {"vary", [](Reader& in, Layer& l) { l.vary = in.Number(); }},
      {"says", [](Reader& in, Layer& l) { l.says = in.Timed([](const std::string& w) { return IsVowel(w); }); }},
      {"throat", [](Reader& in, Layer& l) { l.throat = in.Number(); }},
      {"breath", [](Reader& in, Layer& l) { l.breath = in.Number(); }},
      {"growl", [](Reader& in, Layer& l) { l.growl = in.Number(), l.growlRate = in.AtNumber() ? in.Number() : 0; }},
      {"speed", [](Reader& in, Layer& l) { l.speed = in.Number(); }},
      {"shift", [](Reader& in, Layer& l) { l.shift = in.Number(); }},
      {"notes", [](Reader& in, Layer& l) { l.notes = in.Until(IsLayerKey); }},
  };
  return keys;
}

// The kind has been taken already. Noise and voice go straight to their keys, the other kinds need
// a flavour first. "tone soft for .1 pitch C5 G5" gives the flavour soft, a length of 0.1 and a
// pitch curve from C5 to G5. Keys may come in any order, and a repeated one replaces what it set
// before.
Layer ReadLayer(Reader& in, std::string kind) {
  Layer layer{.kind = std::move(kind), .place = in.place};
  if (layer.kind != "noise" && layer.kind != "voice") layer.flavour = in.Word();
  while (!in.AtEnd()) {
    const std::string key = in.Word();
    const auto known = KeysOfLayers().find(key);
    if (known == KeysOfLayers().end()) in.Fail("a layer has no \"" + key + "\"");
    known->second(in, layer);
  }
  return layer;
}

// A kind of layer or "with" uses up the rest of the line, so each layer has a line of its own.
void ReadSoundLine(Reader& in, Sound& sound) {
  static const Words kinds = {"tone", "struck", "noise", "voice", "play", "clip"};
  const std::string word = in.Word();
  if (std::find(kinds.begin(), kinds.end(), word) != kinds.end()) sound.layers.push_back(ReadLayer(in, word));
  else if (word == "level") sound.level = in.Number();
  else if (word == "loop") sound.loop = true;
  else if (word == "with") sound.effects = in.Rest();
  else in.Fail("a sound has no \"" + word + "\"");
}

Part ReadPart(Reader& in) {
  // Initialisers in braces run from left to right, so the name is read before the instrument.
  Part part{.name = in.Word(), .instrument = in.Word()};
  while (!in.AtEnd()) {
    const std::string key = in.Word();
    if (key == "level") part.level = static_cast<int>(in.Number());
    else if (key == "side") part.side = static_cast<int>(in.Number());
    else if (key == "octave") part.octave = static_cast<int>(in.Number());
    else if (key == "room") part.room = in.Number();
    else if (key == "hold") part.hold = in.Number();
    else if (key == "below") part.below = in.Number();
    else in.Fail("a part has no \"" + key + "\"");
  }
  return part;
}

// Chords between bar lines share that bar, so each step gets its own. Without bar lines they share the section.
Words SpreadChords(const Words& words, int bar) {
  if (std::find(words.begin(), words.end(), "|") == words.end()) return words;
  Words steps, now;
  const auto count = static_cast<std::size_t>(bar);
  const auto closeBar = [&] {
    // Whole-number division picks the chord for each step. With a bar of 8, two chords get 4 steps
    // each, and three get 3, 3 and 2. An empty bar adds nothing, so a bar line at the beginning or
    // end does no harm.
    for (std::size_t i = 0; i < count && !now.empty(); ++i) steps.push_back(now[i * now.size() / count]);
    now.clear();
  };
  for (const std::string& word : words) word == "|" ? closeBar() : now.push_back(word);
  // The last bar needs no bar line behind it.
  closeBar();
  return steps;
}

// "section A" begins one; then each line is a part's name and its notes. Between notes, bar lines are for the eye, and checked.
void ReadSectionLine(Reader& in, Tune& tune, const std::string& section, const std::string& name) {
  Words notes = in.Rest();
  // Counts notes but not bar lines. With a bar of 8, a bar line may come after 8 or 16 notes, but
  // not after 7. Chords are exempt, as a bar may hold fewer of them than steps.
  int steps = 0;
  const bool chords = name == "chords";
  for (const std::string& word : notes) {
    if (word != "|") ++steps;
    else if (!chords && steps % tune.bar) in.Fail("the bar line after note " + std::to_string(steps) + " cuts a bar");
  }
  if (chords) return void(tune.chords[section] = SpreadChords(notes, tune.bar));
  std::erase(notes, "|");
  // The part must have been declared before the section that uses its name.
  const auto part = std::find_if(tune.parts.begin(), tune.parts.end(), [&](Part& p) { return p.name == name; });
  if (part == tune.parts.end()) in.Fail("there is no part named \"" + name + "\"");
  auto& line = part->sections[section];
  line.insert(line.end(), notes.begin(), notes.end());  // a long line goes on in the next one
}

// `section` belongs to ReadFile and lasts from line to line. Once it is set, any first word but
// "section" is taken for a part's name or "chords", so tempo, bar, form and parts have to come
// before the first section.
void ReadTuneLine(Reader& in, Tune& tune, std::string& section) {
  const std::string word = in.Word();
  if (word == "section") section = in.Word();
  else if (!section.empty()) ReadSectionLine(in, tune, section, word);
  else if (word == "tempo") tune.tempo = in.Number();
  else if (word == "bar") tune.bar = static_cast<int>(in.Number());
  else if (word == "beat") tune.beat = static_cast<int>(in.Number());
  else if (word == "swing") tune.swing = in.Number();
  else if (word == "level") tune.level = in.Number();
  else if (word == "once") tune.loop = false;
  else if (word == "form") tune.form = in.Rest();
  else if (word == "part") tune.parts.push_back(ReadPart(in));
  else in.Fail("a tune has no \"" + word + "\"");
}

void ReadFile(const std::filesystem::path& file, Recipes& recipes) {
  std::ifstream in(file);
  // At most one of the two is set, and it tells where indented lines go. Both point into a
  // std::map, whose entries stay where they are when others are added.
  Sound* sound = nullptr;
  Tune* tune = nullptr;
  std::string section, line;
  for (int number = 1; std::getline(in, line); ++number) {
    // Done before the line is added to `text`, so the words of a comment are not part of what is
    // hashed.
    line = WithoutComment(line);
    Reader words(file.string() + ":" + std::to_string(number), line);
    if (words.AtEnd()) continue;
    // A line that starts without a space opens a new sound or tune; indented lines belong to the
    // one that is open.
    if (line[0] != ' ') {
      const std::string kind = words.Word(), name = words.Word();
      // Sounds and tunes share their names, across all files of the folder.
      if (recipes.sounds.contains(name) || recipes.tunes.contains(name)) words.Fail("\"" + name + "\" exists already");
      // Without clearing the section, the settings of the next tune would be read as notes.
      sound = nullptr, tune = nullptr, section.clear();
      if (kind == "sound") {
        sound = &(recipes.sounds[name] = {.name = name, .place = words.place});
        if (!words.AtEnd()) sound->variants = std::stoi(words.Word().substr(1));  // x3
      } else if (kind == "tune") {
        tune = &(recipes.tunes[name] = {.name = name, .place = words.place});
      } else {
        words.Fail("expected \"sound NAME\" or \"tune NAME\"");
      }
    } else if (sound) {
      ReadSoundLine(words, *sound);
    } else if (tune) {
      ReadTuneLine(words, *tune, section);
    }
    (sound ? sound->text : tune->text) += line + "\n";
  }
}

}  // namespace

// Outside its points the curve keeps its first or last value. An empty curve gives 1, which
// changes nothing where it is used as a factor.
float Curve::At(float part) const {
  if (points.empty()) return 1;
  if (part <= points.front().part) return points.front().value;
  for (std::size_t i = 1; i < points.size(); ++i) {
    const Point &from = points[i - 1], &to = points[i];
    // For "440 880@30 660" at 0.65 this is 880 - 220 * 0.35 / 0.7 = 770. Of two points at the same
    // time the later one counts from there on, and as `part` is then not below it, the division
    // never meets a gap of 0.
    if (part < to.part) return from.value + (to.value - from.value) * (part - from.part) / (to.part - from.part);
  }
  return points.back().value;
}

Recipes ReadRecipes(const std::filesystem::path& folder) {
  std::vector<std::filesystem::path> files;
  for (auto& entry : std::filesystem::recursive_directory_iterator(folder))
    if (entry.path().extension() == ".sounds") files.push_back(entry.path());
  // Directories are listed in no particular order; sorting makes the files come in the same order
  // each time, and so decides which of two equal names is reported.
  std::sort(files.begin(), files.end());
  Recipes recipes;
  for (auto& file : files) ReadFile(file, recipes);
  return recipes;
}

}  // namespace forge
