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
    // Names of templates: in a list, in a table, in a list of records.
    {"templates/toys/bubble-machine.json",
     "\"toys/bubbles-cash1\"",
     "\"toys/bubblesx\"",
     {"DecoratablePrefab.prefabs[1].prefab", "toys/bubblesx"}},
    {"tables/CompanionPrefabs/pets.json", "\"companions/frog\"", "\"companions/frogs\"", {"companions[0].prefab", "companions/frogs"}},
    {"templates/bubble-shooter/levels.json", "layouts/garland", "layouts/girland", {"LevelManager.levels", "layout", "layouts/girland"}},
    // Changes of a child that the template doesn't have.
    {"templates/pets/dog.json", "\"name\": \"Wake Up\"", "\"name\": \"Wake up\"", {"Interface", "Wake up"}},
    {"templates/toys/xylophone.json", "\"name\": \"Coins\"", "\"name\": \"Coin\"", {"Xylophone has no child Coin"}},
    // Names of sounds: in lists, of variants, behind a prefix, in calls.
    {"templates/toys/big-ball.json", "VQ-item-lands-softly", "VQ-item-lands-soft", {"customDropSounds[0]", "VQ-item-lands-soft"}},
    {"templates/toys/box.json", "VQ-box-rustle", "VQ-box-russel", {"clickAnimationSound", "VQ-box-russel"}},
    {"scenes/FindMissingObjects.json", "VQ-cat-happy-0", "VQ-cat-hapy-0", {"clickAnimationSound", "VQ-cat-hapy-01"}},
    {"templates/shop/shop.json", "\"with\": \"Click\"", "\"with\": \"Clik\"", {"onClick", "Clik"}},
    // Other names that only their owners know.
    {"templates/club/bars/bar.json", "\"btn_games\"", "\"btn_game\"", {"bindings[0].binding", "btn_game"}},
    {"templates/club/games/details-news.json", "\"upright\"", "\"uprigth\"", {"uprigth"}},
    {"templates/map/work.json", "\"startClip\": \"Turn\"", "\"startClip\": \"Trun\"", {"Animator.startClip", "Trun"}},
    {"templates/cat-room/gifts.json", "\"shapeCube\"", "\"shapeCub\"", {"GiftBoxVisual.shapeSkin", "shapeCub"}},
    {"templates/cat-room/gifts.json", "\"colorPreset3\"", "\"colourPreset3\"", {"GiftBoxVisual.colorAnim", "colourPreset3"}},
    {"templates/confetti/cannon.json", "\"burst\"", "\"brust\"", {"BoneFollower", "brust"}},
    {"templates/toys/xylophone.json", "\"back-home\"", "\"back-hom\"", {"SkeletonParts", "back-hom"}},
    {"templates/confetti/burst.json", "\"Front\"", "\"Fornt\"", {"Particles.sortingLayer", "Fornt"}},
    {"templates/calendar/card.json", "\"#ffffff00\"", "\"#ffffff0\"", {"Image.color", "#ffffff0"}},
    // Of these only one would count.
    {"templates/toys/water-toy.json",
     "\"shelfSizeReduce\": 0.46",
     "\"shelfSizeReduce\": 0.46, \"shelfSizeReduce\": 0.64",
     {"line 6", "shelfSizeReduce"}},
    {"tables/DecorDataContainerSO/dogs-piano.json", "\"id\": \"dogs-piano\"", "\"id\": \"dogs-lava-lamp\"", {"id", "dogs-lava-lamp"}},
    // What the code can't do without.
    {"templates/toys/scratcher.json",
     "\"distanceMeasurePoint\": \"Rope\", ",
     "",
     {"ScratcherController.separatedPositions[0].distanceMeasurePoint"}},
    {"templates/powers/chocolate-eggs.json", "[\"Pink\", \"Blue\", \"Green\", \"Yellow\", \"Purple\", \"Orange\"]", "[]", {".eggColors"}},
    {"templates/economy/level-dogs.json",
     "\"GiftBoxProgressHandler\": {",
     "\"GiftBoxProgressHandler\": { \"coinGiftBoxEntityPrefab\": \"\",",
     {"GiftBoxProgressHandler.coinGiftBoxEntityPrefab"}},
    // What is forgotten of a new toy: its word in State, the tap of its rig.
    {"templates/toys/piano.json", "\"actionType\": \"Piano\", ", "", {"PianoController.actionType"}},
    {"templates/toys/xylophone.json",
     "\"actionType\": \"Xylophone\"",
     "\"actionType\": \"Drum\"",
     {"XylophoneController.actionType", "Drum", "PetTypes::State"}},
    {"templates/toys/massager.json", "\"skeleton\": \"massager\"", "\"skeleton\": \"dog\"", {"ObjectClickHandler", "dog", "01click"}},
    {"templates/club/profile/help.json", "\"childViewPrefab\": \"club/profile/question\", ", "", {"FAQGroup.childViewPrefab"}},
    {"templates/performance/pop-up.json", "\"expandCollapseButton\": \"Frames/Expand\", ", "", {"expandCollapseButton"}},
    // Things with looks. Where the mistake may be in the table or in the room, the table's file is named.
    {"templates/toys/piano.json", ", \"correspondingGiftBox\": \"/Gifts/Piano\"", "", {"comes in the gift Piano", "correspondingGiftBox"}},
    {"templates/room/lamp-tree.json", "{ \"template\": \"decor/marker\" }", "", {"Lamp Tree", "ItemClickBounds"}},
    {"templates/toys/trampoline.json", "\"bunnies-trampoline\"", "null", {"Trampoline", "DecorDataContainerSO"}},
    {"templates/room/shelf.json", " \"DecoratableSkin\": {},", "", {"Shelf", "Special2"}},
    {"tables/DecorDataContainerSO/cats-box.json", "\"Box\"", "\"Bocks\"", {"correspondingGiftName", "[Box]"}},
    {"tables/DecorDataContainerSO/bunnies-bed.json", "\"BunniesRoom\"", "\"CatsRoom\"", {"room", "[BunniesRoom]"}},
    {"tables/DecorDataContainerSO/map-seesaw.json", "\"needsToBeBuilt\": true, ", "", {"buildableMapObject"}},
    {"tables/DecorDataContainerSO/dogs-bath.json", "\"thing\"", "\"think\"", {"like \"think\"", "no such table"}},
    // Gifts of the rooms' levels, and activities that idle pets choose.
    {"templates/dog-room/gifts.json", "{ \"rewardObjects\": [\"SwingTire\"] }", "{ \"isClothes\": true }", {"giftBoxes", "SwingTire"}},
    {"templates/cat-room/gifts.json", "[\"Bed\", \"Toilet\"]", "[\"Bed\", \"Toilet\", \"Massager\"]", {"giftBoxes", "Massager"}},
    {"templates/bunny-room/gifts.json",
     "{ \"isClothes\": true }",
     "{ \"isClothes\": true }, { \"isClothes\": true }",
     {"giftBoxes", "xpNeededForLevel"}},
    {"templates/toys/trampoline.json", "\"dynamicPositions\": [\"Left\", \"Right\"], ", "", {"TrampolineController", "dynamicPositions"}},
    {"templates/toys/box.json", "\"actionType\": \"Box\"", "\"actionType\": \"Scratcher\"", {"BoxController.actionType", "Scratcher"}},
};

// Of what stands in a scene, a line names the scene and the template.
bool Names(const std::string& line, const std::string& file) {
  const std::string name = engine::Replace(engine::Replace(file, "templates/", ""), ".json", "");
  return line.find(file) != line.npos || line.find('(' + name + ')') != line.npos;
}

}  // namespace

// All at once, as one check takes its time.
TEST(Content, NamesEachMistakeWithFileAndField) {
  const TemporaryFolder folder("mistakes");
  std::filesystem::create_directories(folder);
  for (const auto& entry : std::filesystem::directory_iterator(Files::Built())) {
    const auto name = entry.path().filename();
    if (name == "scenes" || name == "templates" || name == "tables")
      std::filesystem::copy(entry, folder / name, std::filesystem::copy_options::recursive);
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
  const auto listening =
      engine::Log::onLine.Add(engine::Program(), [&](const engine::LogLine& line) { lines.push_back(line.place + ": " + line.text); });
  engine::CheckContent({.content = folder});
  engine::Log::onLine.Remove(listening);
  engine::Log::SetQuiet(false);
  for (const Mistake& one : kMistakes)
    EXPECT_TRUE(std::any_of(lines.begin(), lines.end(),
                            [&](const std::string& line) {
                              return Names(line, one.file) && std::all_of(one.names.begin(), one.names.end(),
                                                                          [&](auto& name) { return line.find(name) != line.npos; });
                            }))
        << one.file << ": nobody minds " << one.becomes;
}
