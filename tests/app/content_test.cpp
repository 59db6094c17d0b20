// Content is whole, and the check finds what isn't: somebody who adds a toy learns of a slip at once, not a child at a tap.

#include <gtest/gtest.h>

#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/play/content_check.h"
#include "support/session.h"

using engine::Files;

TEST(Content, HasNoBrokenReference) { EXPECT_EQ(engine::CheckContent({.content = Files::Built()}), 0) << "see the lines above"; }

namespace {

// A slip of the pen in one file, and what the check's line about it has to name besides the file.
struct Mistake {
  std::string file, is, becomes;
  std::vector<std::string> names;
};
const std::vector<Mistake> kMistakes = {
    {"templates/toys/lava-lamp.json", "\"LavaLampController\": {", "\"LavaLampControler\": {", {"LavaLampControler"}},
    {"templates/dog-room/gifts.json", "{ \"rewardObjects\": [\"SwingTire\"] }", "{ \"isClothes\": true }", {"giftBoxes", "SwingTire"}},
    {"templates/cat-room/gifts.json", "[\"Bed\", \"Toilet\"]", "[\"Bed\", \"Toilet\", \"Massager\"]", {"giftBoxes", "Massager"}},
    {"templates/toys/trampoline.json", "\"actionType\": \"Trampoline\"", "\"actionType\": \"Xylophone\"", {"actionType", "Xylophone"}},
};

}  // namespace

// All at once, as one check takes its time.
TEST(Content, NamesEachMistakeWithFileAndField) {
  const TemporaryFolder folder("mistakes");
  std::filesystem::create_directories(folder);
  for (const auto& entry : std::filesystem::directory_iterator(Files::Built())) {
    const auto name = entry.path().filename();
    if (name == "scenes" || name == "templates" || name == "tables") std::filesystem::copy(entry, folder / name, std::filesystem::copy_options::recursive);
    else std::filesystem::create_symlink(entry.path(), folder / name);
  }
  for (const Mistake& one : kMistakes) {
    std::string text = Files::Read(folder / one.file).value_or("");
    const auto at = text.find(one.is);
    ASSERT_NE(at, text.npos) << one.file << " has no " << one.is;
    Files::Write(folder / one.file, text.replace(at, one.is.size(), one.becomes));
  }
  std::vector<std::string> lines;
  engine::Log::SetQuiet(true);
  const auto listening = engine::Log::onLine.Add(engine::Program(), [&](const engine::LogLine& line) { lines.push_back(line.place + ": " + line.text); });
  engine::CheckContent({.content = folder});
  engine::Log::onLine.Remove(listening);
  engine::Log::SetQuiet(false);
  for (const Mistake& one : kMistakes)
    EXPECT_TRUE(std::any_of(lines.begin(), lines.end(), [&](const std::string& line) {
      return line.find(one.file) != line.npos && std::all_of(one.names.begin(), one.names.end(), [&](auto& name) { return line.find(name) != line.npos; });
    })) << one.file << ": nobody minds " << one.becomes;
}
