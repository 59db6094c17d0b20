/*
 * Paints the joined screens in six window shapes, three times each: with the usual text, with none
 * and with far too much. A temporary content folder supplies the scene, and a new driver is
 * started for each shape. Once the club's tabs are ready, the chosen screens are opened, painted
 * and taken down one after another, because they share one running scene. Pictures land in
 * FOLDER/shape/screen-kind.png.
 */
#include <unistd.h>

#include <cstdio>
#include <filesystem>

#include "gallery/gallery.h"
#include "kit/club/subscription_root.h"
#include "kit/club/ui/fading_screen.h"
#include "kit/club/ui/overlays/toast.h"

using namespace Quillon::Subscription;

namespace {

struct Form {
  const char* name;
  int width, height;
};
// The second row is the first with its sides swapped; each name is also the name of a folder.
constexpr Form kForms[] = {{"phone", 1560, 720},         {"tablet", 1200, 900},         {"window", 1280, 720},
                           {"phone-upright", 720, 1560}, {"tablet-upright", 900, 1200}, {"window-upright", 720, 1280}};

// The game's content, with a scene of its own: the kit before a green wall.
struct Content {
  Content() {
    std::filesystem::create_directories(folder / "scenes");
    // Links all built content but its scenes, so the folder can hold a scene of its own while the
    // real content stays untouched.
    for (const auto& entry : std::filesystem::directory_iterator(engine::Files::Built()))
      if (entry.path().filename() != "scenes") std::filesystem::create_symlink(entry.path(), folder / entry.path().filename());
    engine::Files::Write(folder / "scenes/Gallery.json", R"({ "objects": [
        { "name": "Kit", "components": { "Quillon": {} } }, { "name": "Tools", "components": { "QuillTools": {} } },
        { "name": "Data", "components": { "SubscriptionDataConfig": {} } },
        { "name": "Wall", "components": { "Canvas": {} }, "children": [ { "name": "Green", "components": {
            "Rectangle": { "anchorMin": [0, 0], "anchorMax": [1, 1], "size": [0, 0] }, "Image": { "color": "#9fce9a" } } } ] } ] })");
  }
  // Removes the links themselves, not what they point to.
  ~Content() { std::filesystem::remove_all(folder); }
  // Initialised before the constructor's body runs, which needs it. The process id keeps two
  // galleries running at once apart.
  const std::filesystem::path folder = std::filesystem::temp_directory_path() / ("pets-gallery-" + std::to_string(getpid()));
};

bool IsReady() {
  using enum ContentTabType;
  return SubscriptionRoot::TabReady(Games) && SubscriptionRoot::TabReady(QuillClub) && SubscriptionRoot::TabReady(Profile);
}

// What is written on all canvases of the club.
class Words {
 public:
  // Copies the texts once, so each Change starts from the original words and not from the last
  // replacement. An order of 100 or more tells the club's canvases from the wall.
  Words() {
    for (engine::Canvas* canvas : engine::Scenes::GetAll<engine::Canvas>())
      if (canvas->order >= 100)
        for (engine::Text* text : canvas->object().GetAllInChildren<engine::Text>()) written_.push_back({text, text->text});
  }
  void Change(const std::function<std::string(const std::string&)>& change) const {
    for (const auto& [text, words] : written_) {
      // Skips texts destroyed since then and those that were empty from the start.
      if (!text || words.empty()) continue;
      // Toasts and self-sizing texts go through their own setters, so that their layout follows
      // the new length.
      if (auto* toast = text->object().GetInParents<UI::ToastMessageView>()) toast->text->SetText(change(words)), toast->UpdateLayout();
      else if (auto* sized = text->Get<UI::DynamicLayoutText>()) sized->SetText(change(words));
      else text->Set(change(words));
    }
  }

 private:
  std::vector<std::pair<engine::Ref<engine::Text>, std::string>> written_;
};

void Paint(engine::Driver& play, const GalleryScreen& screen, const std::filesystem::path& folder) {
  screen.open(play);
  play.Wait(1);
  const auto save = [&](const char* kind) {
    // Gives new words a few frames to be laid out.
    play.Frames(3);
    play.Picture(folder / (screen.name + "-" + kind + ".png"));
  };
  save("usual");
  const Words words;
  words.Change([](const std::string&) { return std::string(); });
  save("empty");
  words.Change([](const std::string& text) { return text + " Donaudampfschifffahrtsgesellschaft " + text + " " + text + " and so on"; });
  save("long");
  words.Change([](const std::string& text) { return text; });  // some of them stay

  SubscriptionRoot::Close();
  for (auto* one : engine::Scenes::GetAll<FadingScreen>(true)) one->object().Destroy();
  // Removes what Close has left, by the same limit as in Words, so the green wall stays for the
  // next screen.
  for (const auto& root : engine::Scenes::Active().Roots())
    if (root && root->Get<engine::Canvas>() && root->Get<engine::Canvas>()->order >= 100) root->Destroy();
  play.Wait(0.5f);
}

}  // namespace

int main(int count, char** arguments) {
  if (count < 2) return std::fputs("gallery FOLDER [NAME]\n", stderr), 2;
  const std::filesystem::path folder = arguments[1];
  // An empty text is found in every name, at position 0, so without NAME all screens are painted.
  const std::string wanted = count > 2 ? arguments[2] : "";
  // Outlives the drivers in the loop, which read from its folder.
  const Content content;
  for (const Form& form : kForms) {
    engine::Driver play({.scene = "Gallery", .seed = 1, .content = content.folder, .width = form.width, .height = form.height});
    std::filesystem::create_directories(folder / form.name);
    // Gives up after 5000 tries, at least five seconds, and paints even then.
    for (int i = 0; i < 5000 && !IsReady(); ++i) play.Frames(1), usleep(1000);  // files are read beside the frames
    for (const GalleryScreen& screen : Gallery())
      if (screen.name.find(wanted) != screen.name.npos) Paint(play, screen, folder / form.name);
    std::printf("%s\n", (folder / form.name).c_str());
  }
  return 0;
}
