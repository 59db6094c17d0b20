/*
 * Gathers what the motion files say for one rig and makes movements, animations and loose parts of
 * it. The constructor parses the files and sorts their entries by name into tables, where an entry
 * meant for fewer rigs replaces one meant for more. Loose parts are read at once, animations when
 * Animations is called. Movements that are asked for by name go through Find, which keeps them by
 * name and stage. Whatever is wrong is added to the caller's list of problems, and the reading
 * goes on.
 */
#include "engine/skeleton/motion_library.h"

#include "engine/skeleton/movement_text.h"

namespace engine {
namespace {

constexpr const char* kStage = "{stage}";
const std::vector<std::string> kStages = {"child", "adult"};

std::string Replaced(std::string text, std::string_view word, const std::string& by) {
  // Each search starts at the front again, so `by` must not contain `word`, or this would not end.
  for (std::size_t at; (at = text.find(word)) != text.npos;) text.replace(at, word.size(), by);
  return text;
}

std::string With(const std::string& text, const std::string& stage) { return stage.empty() ? text : Replaced(text, kStage, stage); }

// For how many rigs the file speaks; 0 = not for this one. Without a list it speaks for the rig it is named
// after: bath.json for room/bath.
int ReachOf(const Json& json, const std::string& path, const std::string& rig) {
  const std::string file = path.substr(path.find_last_of('/') + 1);
  const auto list = json.find("for");
  if (list == json.end() || !list->is_array()) return file.substr(0, file.find('.')) == rig.substr(rig.rfind('/') + 1) ? 1 : 0;
  const bool found = std::any_of(list->begin(), list->end(), [&](const Json& one) { return one == Json(rig); });
  // The length of the list is the reach: a file for three rigs gives 3, and so yields to one that
  // names this rig alone.
  return found ? static_cast<int>(list->size()) : 0;
}

}  // namespace

// The rig and the list of problems are kept by reference and must outlive the library.
MotionLibrary::MotionLibrary(const RigFile& rig, const std::vector<MotionSource>& sources, std::vector<std::string>& problems)
    : rig_(rig), problems_(problems) {
  for (const MotionSource& source : sources) {
    std::string problem;
    Json json = ParseJson(source.text, &problem);
    if (json.is_discarded() || !json.is_object()) {
      Problem(source.file, problem.empty() ? "expected an object" : problem);
      continue;
    }
    // Each file lies in memory of its own, because the tables point into it and the list may move
    // its items as it grows.
    files_.push_back(std::make_unique<Json>(std::move(json)));
    if (ReachOf(*files_.back(), source.file, rig.name)) ReadFile(source.file, *files_.back());
  }
  // Only after all files, since a later one may still replace an entry or add to the names known
  // elsewhere.
  for (const auto& [name, text] : looseTexts_) ReadLoose(text);
}

void MotionLibrary::ReadFile(const std::string& file, const Json& json) {
  const int reach = ReachOf(json, file, rig_.name);
  for (const auto& [word, section] : json.items()) {
    const std::string place = file + ": " + word;
    if (word == "groups") Collect(section, place, reach, groups_);
    else if (word == "poses") Collect(section, place, reach, poses_);
    else if (word == "movements") Collect(section, place, reach, movements_);
    else if (word == "animations") Collect(section, place, reach, animations_);
    else if (word == "loose") Collect(section, place, reach, looseTexts_);
    else if (word == "elsewhere" && section.is_array())
      for (const Json& name : section) elsewhere_.insert(name.is_string() ? name.get<std::string>() : "");
    else if (word != "for") Problem(place, "unknown word");
  }
}

void MotionLibrary::Collect(const Json& section, const std::string& place, int reach, Texts& into) {
  if (!section.is_object()) return Problem(place, "expected an object");
  for (const auto& [name, json] : section.items()) {
    const Text text{&json, place + " / " + name, reach};
    // The first entry under a name goes in as it is; a later one has to beat its reach.
    const auto [at, isNew] = into.try_emplace(name, text);
    if (isNew) continue;
    // With equal reach neither counts more, so this is reported and the one read first stays.
    if (at->second.reach == reach) Problem(text.place, "described twice, also in " + at->second.place);
    if (reach < at->second.reach) at->second = text;
  }
}

int MotionLibrary::FindBone(std::string_view name) const {
  for (std::size_t i = 0; i < rig_.bones.size(); ++i)
    if (rig_.bones[i].name == name) return static_cast<int>(i);
  return -1;
}
int MotionLibrary::FindSlot(std::string_view name) const {
  for (std::size_t i = 0; i < rig_.slots.size(); ++i)
    if (rig_.slots[i].name == name) return static_cast<int>(i);
  return -1;
}

void MotionLibrary::ReadLoose(const Text& text) {
  // The name is what follows the last space of the place: "bath.json: loose / tail" gives "tail".
  // A joint's name can therefore hold no space here.
  const std::string name = text.place.substr(text.place.rfind(' ') + 1);
  // What isn't written keeps these values; the weight then hangs 50 art pixels straight below the
  // joint.
  LoosePart part{FindBone(name), {0, -50}, 120, 8, 0, 40};
  if (part.bone < 0) {
    // A joint that another rig of the same file has is passed over in silence; others are
    // reported, as they may be misspelt.
    if (!elsewhere_.contains(name)) Problem(text.place, "this rig has no such joint");
    return;
  }
  if (!text.json->is_object()) return Problem(text.place, "expected an object");
  for (const auto& [word, value] : text.json->items()) {
    // In the text y points down, so it is turned round here: [0, 50] becomes (0, -50).
    if (word == "towards" && value.is_array() && value.size() == 2 && value[0].is_number() && value[1].is_number())
      part.towards = {value[0].get<float>(), -value[1].get<float>()};
    else if (!value.is_number()) Problem(text.place + " / " + word, "expected a number");
    else if (word == "stiff") part.stiff = value.get<float>();
    else if (word == "damp") part.damp = value.get<float>();
    else if (word == "hang") part.hang = value.get<float>();
    else if (word == "most") part.most = value.get<float>();
    else Problem(text.place + " / " + word, "unknown word");
  }
  loose_.push_back(part);
}

std::vector<MotionLibrary::Named> MotionLibrary::Animations() {
  std::vector<Named> all;
  for (const auto& [pattern, text] : animations_) {
    // A name without the placeholder is read once, with no stage. "{stage}00walk1" is read for
    // each stage and gives "child00walk1" and "adult00walk1".
    if (pattern.find(kStage) == pattern.npos) {
      ReadAnimation(pattern, text, "", all);
      continue;
    }
    for (const std::string& stage : kStages)  // one that is written out counts more
      if (!animations_.contains(With(pattern, stage))) ReadAnimation(pattern, text, stage, all);
  }
  return all;
}

void MotionLibrary::ReadAnimation(const std::string& pattern, const Text& text, const std::string& stage, std::vector<Named>& all) {
  if (!text.json->is_object()) return Problem(text.place, "expected an object");
  Named named{.name = With(pattern, stage)};
  // Must be set before the movement is read, since Expand and Find put it into names and keys.
  stage_ = stage;
  Json body = Json::object();  // what is left is a movement
  // Takes out the numbers that belong to the animation as a whole. Other words go to `rest`, or
  // are reported when there is none.
  const auto takeNumbers = [&](const Json& words, const std::string& place, Json* rest) {
    for (const auto& [word, value] : words.items()) {
      float* number = word == "speed" ? &named.speed : word == "amount" ? &named.amount : word == "loose" ? &named.loose : nullptr;
      // Multiplied, not replaced, so a stage's own number works on top of the common one: speed 2
      // and then 0.5 for the child give 1.
      if (number && value.is_number()) *number *= value.get<float>();
      else if (rest) (*rest)[word] = value;
      else Problem(place + " / " + word, "expected speed, amount or loose and a number");
    }
  };
  takeNumbers(*text.json, text.place, &body);
  // The sections of both stages leave the body, whichever is being read, so that they aren't taken
  // for parts of the movement. Only the current stage's numbers are used.
  for (const std::string& one : kStages) {
    const auto own = body.find(one);
    if (own == body.end()) continue;
    if (one == stage && own->is_object()) takeNumbers(*own, text.place + " / " + one, nullptr);
    body.erase(one);
  }
  // Only a plain true switches growth on; the word is removed in either case.
  if (body.contains("growth")) named.growth = body["growth"] == Json(true), body.erase("growth");
  named.movement = Reader(*this, text.place).Read(body);
  // Written this way round so that a NaN is refused as well. It comes after the reading, so
  // problems within the movement are reported too.
  if (!(named.speed > 0)) return Problem(text.place, "speed: expected more than 0");
  all.push_back(std::move(named));
}

std::string MotionLibrary::Expand(const std::string& text) const { return With(Replaced(text, "{rig}", rig_.name), stage_); }

std::shared_ptr<const Movement> MotionLibrary::Find(const std::string& name, const std::string& user) {
  const std::string full = Expand(name);
  // The stage is part of the key because the same text can mean something else for another stage.
  // The entry starts out empty, and that is what a movement finds if it comes back to itself while
  // being read: it gets a problem instead of an endless loop.
  const auto [known, isNew] = read_.try_emplace(full + "|" + stage_);
  if (!isNew) {
    // A name that wasn't found also stays empty, so each further user is reported with its own
    // place.
    if (!known->second) Problem(user, "\"" + full + "\" doesn't exist or uses itself");
    return known->second;
  }
  const Text* text = nullptr;
  if (const auto at = movements_.find(full); at != movements_.end()) text = &at->second;
  if (!text) return Problem(user, "there is no movement \"" + full + "\""), nullptr;
  const auto movement = Reader(*this, text->place).Read(*text->json);
  // Only a finished movement fills the entry; from then on all users in this stage share it.
  return read_[full + "|" + stage_] = movement;
}

}  // namespace engine
