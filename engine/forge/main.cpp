// The forge turns content/ into what the game loads: drawings into textures, rigs and motions into skeletons;
// texts are checked and copied.
//
//   forge CONTENT OUT
//
// Problems are told one a line, with file and place, and the rest goes on. OUT/problems.txt repeats them to
// --check-content. It ends with 1 only when the game can't be used with what came out. FORGE_CACHE names the
// folder where results are kept for other checkouts (default: ~/.cache/pets/forge).

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <set>

#include "engine/base/like.h"
#include "engine/forge/workshop.h"

namespace forge {
namespace fs = std::filesystem;
namespace {

using engine::Json;

// Turns the content folder into a list of jobs without doing them. A job has a name, a text joined
// from what its result depends on, and a function that makes the result. Leave something out of
// that text and a change to it can't be told from the text any more. Problems found while planning
// are kept here, apart from those of the jobs.
class Planner {
 public:
  explicit Planner(fs::path content) : content_(std::move(content)) {}
  std::vector<Job> jobs;
  Problems problems;

  void Plan() {
    // Motions and rules come first, since PlanFile puts both into the jobs.
    ReadMotions();
    rules_ = ReadJsonFile("pictures.json");
    std::vector<std::string> files;
    for (const auto& entry : fs::recursive_directory_iterator(content_))
      if (entry.is_regular_file()) files.push_back(entry.path().lexically_relative(content_).generic_string());
    // Folders are listed in no certain order; sorted, jobs and problems come in the same order
    // each time.
    std::sort(files.begin(), files.end());
    for (const std::string& file : files) PlanFile(file);
    // Finds rules that fit no file, for instance after a drawing was renamed. The ending is cut
    // off because keys are written without it.
    for (const auto& [key, fields] : rules_.items())
      if (std::none_of(files.begin(), files.end(), [&](const std::string& file) { return IsFor(key, file.substr(0, file.rfind('.'))); }))
        problems.Add(Shown("pictures.json"), "there is no drawing \"" + key + "\"");
  }

 private:
  void PlanFile(const std::string& file) {
    // A file right in the content folder has no slash, so its whole name counts as the folder;
    // that is how settings.json gets to PlanCopy.
    const std::string folder = file.substr(0, file.find('/')), kind = fs::path(file).extension();
    if (kind == ".svg" && folder == "art") PlanSprites(file);
    else if (kind == ".svg" && folder == "rigs") PlanCharacter(file);
    else if (folder != "rigs" && folder != "motions" && folder != "sounds" && file != "pictures.json" && file != "CMakeLists.txt" &&
             kind != ".md")
      PlanCopy(file, kind == ".json");
  }

  // "art/room/ball.svg" is named "room/ball".
  Source Read(const std::string& file) {
    const std::string name = fs::path(file.substr(file.find('/') + 1)).replace_extension();
    return {name, Shown(file), ReadFile(content_ / file)};
  }
  std::string Shown(const std::string& file) const { return (content_.filename() / file).generic_string(); }

  // Rules are for folders and single drawings; "art/decor-dog/carpet-*" is for all that begin so.
  static bool IsFor(const std::string& key, const std::string& path) {
    // An empty key fits everything. The added slash keeps "art/room" from fitting
    // "art/roomy/ball", while "art/room*" would fit it.
    return key.empty() || path == key || path.starts_with(key + "/") ||
           (key.ends_with('*') && path.starts_with(key.substr(0, key.size() - 1)));
  }
  Rule RuleFor(const std::string& path) const {
    Rule rule;
    engine::ReadContext context;
    // All fitting rules are read into the same Rule, one after another, so a drawing can be under
    // a folder's rule and its own.
    for (const auto& [key, fields] : rules_.items())
      if (IsFor(key, path)) engine::ReadJson(fields, rule, context);
    return rule;
  }

  void PlanSprites(const std::string& file) {
    const Source source = Read(file);
    // The source's name has lost its first folder, but the keys of the rules begin with it.
    const Rule rule = RuleFor("art/" + source.name);
    // The function holds copies, because it is called long after this method has returned.
    jobs.push_back({file, PAINTING_VERSION + engine::ToJsonText(rule) + file + source.text, [=] { return MakeSprites(source, rule); }});
    // A drawing with joints gets a second job for its rig, with a single skin.
    if (source.text.find("id=\"joint-") != std::string::npos) PlanRig(file, source, {kOnlySkin});
  }

  void PlanCharacter(const std::string& file) {
    const Source source = Read(file);
    const Rule rule = RuleFor("rigs/" + source.name);
    // Breeds grow up, so each has two skins; what doesn't grow has simple ones.
    const Json breeds = ReadJsonFile("rigs/" + source.name + "-breeds.json"), simple = ReadJsonFile("rigs/" + source.name + "-skins.json");
    std::vector<std::string> skins;
    // Adds one job for each look and gathers the names of its skins on the way. A breed "spotted"
    // gives one job with the skins "spottedChild" and "spottedAdult". PlanRig needs the full list,
    // so it has to come after both loops.
    const auto plan = [&](const std::string& name, const Json& look, const std::vector<std::string>& itsSkins) {
      skins.insert(skins.end(), itsSkins.begin(), itsSkins.end());
      jobs.push_back({file + ": " + name,
                      PAINTING_VERSION + engine::ToJsonText(rule) + file + Json(itsSkins).dump() + look.dump() + source.text,
                      [=] { return MakeSkins(source, name, look, itsSkins, rule); }});
    };
    for (const auto& [name, look] : breeds.items()) plan(name, WholeLook(look, breeds), {name + "Child", name + "Adult"});
    for (const auto& [name, look] : simple.items()) plan(name, look, {name});
    PlanRig(file, source, skins);
  }

  // A further coat of a breed is like another one but for its colours.
  static Json WholeLook(const Json& look, const Json& breeds) {
    // A name that isn't among the breeds gives an empty object instead of an exception.
    return engine::WithLike(look, [&](const std::string& name) { return breeds.value(name, Json::object()); });
  }

  void PlanRig(const std::string& file, const Source& source, const std::vector<std::string>& skins) {
    std::string input = PAINTING_VERSION MOVING_VERSION + file + Json(skins).dump() + source.text;
    // Every motion goes into the input of every rig, so changing one motion changes them all.
    for (const engine::MotionSource& motion : motions_) input += motion.file + motion.text;
    // This job reads motions_ through the planner, which therefore has to outlive the run of the
    // jobs; Run keeps it until the end.
    jobs.push_back({file + ": rig", input, [=, this] { return MakeRig(source, skins, motions_); }});
  }

  void PlanCopy(const std::string& file, bool isJson) {
    const std::string text = ReadFile(content_ / file), shown = Shown(file);
    jobs.push_back({file, PAINTING_VERSION + file + text, [=] {
                      Made made;
                      made.files[file] = text;
                      std::string problem;
                      // A broken JSON file is copied all the same and only reported. Just
                      // settings.json marks the result as unusable, the mark for which Run returns
                      // 1.
                      if (isJson && engine::ParseJson(text, &problem).is_discarded()) {
                        made.problems.Add(shown, problem);
                        made.problems.unusable = file == "settings.json";
                      }
                      return made;
                    }});
  }

  void ReadMotions() {
    // With an error code, a missing folder gives an empty loop instead of an exception.
    std::error_code none;
    for (const auto& entry : fs::recursive_directory_iterator(content_ / "motions", none)) {
      if (entry.path().extension() != ".json") continue;
      motions_.push_back({Shown(entry.path().lexically_relative(content_)), ReadFile(entry.path())});
      CheckKeys(motions_.back().file, motions_.back().text);
    }
    // The texts are joined into the rigs' input in this order, so it must not depend on how the
    // system lists files.
    std::sort(motions_.begin(), motions_.end(), [](const auto& a, const auto& b) { return a.file < b.file; });
  }

  void CheckKeys(const std::string& shown, const std::string& text) {
    for (const std::string& problem : engine::KeysTwice(text)) problems.Add(shown, problem);
  }

  Json ReadJsonFile(const std::string& file) {
    // A missing file is no problem and counts as empty. Callers get an object in any case and can
    // go through its items without asking.
    if (!fs::exists(content_ / file)) return Json::object();
    std::string problem;
    const std::string text = ReadFile(content_ / file);
    CheckKeys(Shown(file), text);
    Json json = engine::ParseJson(text, &problem);
    if (json.is_object()) return json;
    // The parser has nothing to say about valid JSON such as a list, hence the second wording.
    problems.Add(Shown(file), problem.empty() ? "expected an object" : problem);
    return Json::object();
  }

  fs::path content_;
  Json rules_;
  std::vector<engine::MotionSource> motions_;
};

// The first variable that will do decides. A relative XDG_CACHE_HOME is passed over, and without a
// usable HOME the path is empty.
fs::path KeptFolder() {
  if (const char* named = std::getenv("FORGE_CACHE")) return named;
  if (const char* caches = std::getenv("XDG_CACHE_HOME"); caches && *caches == '/') return fs::path(caches) / "pets/forge";
  const char* home = std::getenv("HOME");
  return home && *home ? fs::path(home) / ".cache/pets/forge" : fs::path();
}

int Run(const fs::path& content, const fs::path& out) {
  const auto start = std::chrono::steady_clock::now();
  // The canonical path ends in the folder's real name, which Shown puts before each file, even if
  // "." was given. It throws when the folder doesn't exist, and main reports that.
  Planner planner(fs::canonical(content));
  planner.Plan();
  Workshop workshop(out, KeptFolder());
  Problems problems = workshop.Run(planner.jobs);
  std::set<std::string> told;
  std::string text;
  for (const std::vector<std::string>* lines : {&planner.problems.lines, &problems.lines})
    for (const std::string& line : *lines)
      if (told.insert(line).second) text += line + "\n";
  std::fputs(text.c_str(), stderr);
  WriteFile(out / "problems.txt", text);
  const std::chrono::duration<double> took = std::chrono::steady_clock::now() - start;
  // Stays quiet when every result was there already.
  if (workshop.made + workshop.fetched)
    std::printf("Content: %d made, %d fetched, %d as before, %.1f s\n", workshop.made.load(), workshop.fetched.load(), workshop.same.load(),
                took.count());
  return problems.unusable ? 1 : 0;
}

}  // namespace
}  // namespace forge

int main(int count, char** arguments) {
  // Wrong use and exceptions end with 1, like unusable content; other problems leave it at 0.
  if (count != 3) return std::fputs("forge CONTENT OUT\n", stderr), 1;
  try {
    return forge::Run(arguments[1], arguments[2]);
  } catch (const std::exception& error) {
    return std::fprintf(stderr, "%s\n", error.what()), 1;
  }
}
