/*
 * Loads the shipped scenes, templates and tables so that their mistakes land in the log, and turns
 * the number of new errors into an exit code. CheckContent sets the folders, empties the caches
 * and switches name checks on before it notes the error count that the result is measured from.
 * Scenes are built and dropped again; templates are built alone, first plain and then once more
 * for each set of form words that changes them.
 */
#include "engine/play/content_check.h"

#include <cstdio>
#include <set>

#include "engine/base/asset.h"
#include "engine/base/content_names.h"
#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/base/stage_list.h"
#include "engine/base/text.h"
#include "engine/scene/core.h"
#include "engine/scene/forms.h"
#include "engine/scene/scene_file.h"

namespace engine {
namespace {

int CheckScenes() {
  int count = 0;
  for (const std::string& name : NamesIn("scenes")) {
    ++count;
    // Take finishes the build, name checks included, and the scene it returns is destroyed at
    // once. A file that can't be opened still counts.
    if (const auto file = SceneFile::Open(name)) file->Take();
  }
  return count;
}

// Templates that other files begin with: what they refer to is there, not in themselves.
void FindIncluded(const Json& json, std::set<std::string>& included) {
  if (const auto name = json.find("template"); json.is_object() && name != json.end() && name->is_string()) included.insert(*name);
  for (const Json& part : json)
    if (part.is_structured()) FindIncluded(part, included);
}
std::set<std::string> IncludedTemplates() {
  std::set<std::string> included;
  for (const char* folder : {"scenes", "templates"})
    for (const std::string& name : NamesIn(folder))
      if (const Json json = ParseJson(Files::Read(Files::Shipped() / folder / (name + ".json")).value_or("")); json.is_object())
        FindIncluded(json, included);
  return included;
}

void CheckTemplate(const std::string& name, const Json& content) {
  const auto scene = SceneCore::MakeScene(name);
  Builder builder("templates/" + name + ".json");
  // With this set, a path like "/Room/Bowl" is not reported when "/Room" is missing here, since it
  // may mean the scene around the template.
  builder.standsAlone = true;
  builder.Add(content, nullptr, scene.get());
  builder.Finish();
}

// The kinds of screen that content names; see engine/scene/forms.h.
void FindForms(const Json& json, std::set<std::string>& forms) {
  if (const auto when = json.find("when"); json.is_object() && when != json.end() && when->is_object())
    for (auto& [words, changes] : when->items()) forms.insert(words);
  for (const Json& part : json)
    if (part.is_structured()) FindForms(part, forms);
}

int CheckTemplates() {
  const auto names = NamesIn("templates");
  const auto included = IncludedTemplates();
  std::map<std::string, std::shared_ptr<const Json>> plain;
  std::set<std::string> forms;
  for (const std::string& name : names) {
    FindForms(ParseJson(Files::Read(Files::Shipped() / "templates" / (name + ".json")).value_or("")), forms);
    // Its form words have been gathered by now, so skipping the template loses none of them.
    if (included.contains(name)) continue;
    if (const auto content = ContentFiles::Template(name))
      CheckTemplate(name, *(plain[name] = content));  // else its problem has been logged
  }
  for (const std::string& words : forms) {
    // "a b" sets both words together, as one form. Only templates whose content then differs from
    // the plain one are built again.
    Forms::Set(Split(words, ' '));
    for (const auto& [name, content] : plain)
      if (const auto changed = ContentFiles::Template(name); changed && *changed != *content)
        CheckTemplate(name + " (" + words + ")", *changed);
  }
  // Without this the tables, which are checked next, would be read under the last form.
  Forms::Set({});
  return static_cast<int>(names.size());
}

int CheckTables() {
  const auto names = NamesIn("tables");
  for (const std::string& name : names) {
    const auto slash = name.find('/');
    const auto type = TableTypes::All().find(name.substr(0, slash));
    // A table "foods/apple" goes to the reader of "foods", which gets "apple". A name without a
    // slash is reported here, before slash + 1 could be used.
    if (slash == name.npos || type == TableTypes::All().end())
      Log::Error("nothing in the program reads this table", "tables/" + name + ".json");
    else type->second(name.substr(slash + 1));
  }
  return static_cast<int>(names.size());
}

void CheckKeys() {
  for (const std::string& name : NamesIn(""))
    for (const std::string& problem : KeysTwice(Files::Read(Files::Shipped() / (name + ".json")).value_or("")))
      Log::Error(problem, name + ".json");
}

// What the build found wrong with drawings, rigs and motions.
void RepeatProblemsOfTheBuild() {
  for (const std::string& line : Split(Files::Read(Files::Shipped() / "problems.txt").value_or(""), '\n', false))
    Log::Error(line);
}

}  // namespace

int CheckContent(ProgramOptions options) {
  Files::SetFolders(options.data, options.content);
  ContentFiles::ForgetAll();
  // Has to be on before the first scene is built, because Finish and CheckName ask for it.
  Builder::checksNames = true;
  const int before = Log::ErrorCount();
  const int scenes = CheckScenes(), templates = CheckTemplates(), tables = CheckTables();
  CheckKeys();
  RepeatProblemsOfTheBuild();
  StageList::RunContentChecks();
  const int problems = Log::ErrorCount() - before;
  std::printf("%d scenes, %d templates, %d tables: ", scenes, templates, tables);
  if (problems == 0) std::puts("all is well");
  else std::printf("%d problem%s\n", problems, problems == 1 ? "" : "s");
  return problems == 0 ? 0 : 1;
}

}  // namespace engine
