// The files in which the game keeps its state. Installs of every age have them, so their form is settled to the byte.

#include <iostream>

#include "game/core/save/data_handler.h"
#include "game/core/save/player_controller.h"
#include "support/full_disk.h"
#include "support/world.h"

namespace {

using namespace std::string_literals;

// The values given here show where a text came from: a field that the record lacks keeps them. The
// order in FIELDS is also the order in the written text.
struct Note {
  std::string text = "fresh";
  int number = 7;
  FIELDS(text, number)
};

class Records : public engine::World {
 protected:
  Records() { engine::Files::SetFolders(folder / "data", folder / "content"); }
  // One folder for each type and one file for each key, so equal keys of different types don't
  // meet.
  std::filesystem::path FileOf(const std::string& type, const std::string& key) const {
    return folder / "data/Data" / type / (key + ".data");
  }
};

// The s at the end is needed: without it the string would stop at its first zero byte and be
// empty.
const std::string kHeader = "\x00\x01\x00\x00\x00\xFF\xFF\xFF\xFF\x01\x00\x00\x00\x00\x00\x00\x00"s;
const std::string kText = "\x06\x01\x00\x00\x00"s;

// What the stats of a record become when the game loads them and saves them again.
std::string SavedAgain(const std::string& record) {
  // Goes the whole way of a record: from its text into the stats that the process shares, through
  // a few reads and changes, and back into text. It works only once in a process, because the
  // first InitializeStats settles what the shared stats hold.
  SavedStats stats;
  EXPECT_TRUE(engine::FromJsonText(record, stats));
  stats.InitializeStats();
  SavedStats later;
  later.intData = {{"later", 1}};
  later.InitializeStats();  // changes nothing
  // A record without a level starts from the default 4 and is saved with 5; one that has 8 is
  // saved with 9.
  SavedStats::SetStat("level", SavedStats::GetStat("level", 4) + 1);
  // The two getters differ: a number that was never set is answered with the default and leaves no
  // trace, while a text asked for is stored with its default and turns up in the saved record.
  EXPECT_EQ(SavedStats::GetStat("never set", 5), 5);
  EXPECT_EQ(SavedStats::GetStringStat("asked", "default"), "default");
  SavedStats saved;
  saved.ReadDictionaryToKeyValue();
  return engine::ToJsonText(saved);
}

}  // namespace

TEST_F(Records, AreWrittenAsOneTextInABinaryStream) {
  // The text needs escaping and holds a letter of two bytes. The length in front counts bytes
  // after escaping, 27 here, which is the \x1B below.
  DataManager::SaveData("a note", Note{"é\"", -3});
  DataManager::WaitUntilWritten();
  EXPECT_EQ(engine::Files::Read(FileOf("Note", "a note")), kHeader + kText + "\x1B{\"text\":\"é\\\"\",\"number\":-3}\x0B");
  // The length takes seven bits to a byte, lowest first, and a set top bit says that another byte
  // follows. 200 is 72 + 1 * 128, so it becomes 72 + 128 = C8 and then 01. The values around 127
  // and 128 test the step from one byte to two.
  const std::pair<std::size_t, std::string> lengths[] = {{0, "\0"s},        {100, "\x64"},     {127, "\x7F"},
                                                         {128, "\x80\x01"}, {200, "\xC8\x01"}, {20000, "\xA0\x9C\x01"}};
  for (auto& [length, bytes] : lengths) {
    const std::string text(length, 'x'), stream = DataManager::Wrap(text);
    EXPECT_EQ(stream, kHeader + kText + bytes + text + "\x0B") << length;
    EXPECT_EQ(DataManager::Unwrap(stream), text) << length;
  }
}

TEST_F(Records, DamagedFileIsSetAsideAndTheGameGoesOnWithTheDefault) {
  // The default that comes with the game. It has no number, so it also stands for a record with a
  // field left out.
  Write("Note/key.json", R"({ "text": "shipped" })");
  const std::string whole = DataManager::Wrap(R"({"text":"mine"})");
  // The cuts in the cases count from the front of this stream: 17 bytes of header, one byte at 17
  // that marks a text, and its number from 18 on. The case with another number changes it in both
  // places, since the two have to agree.
  const struct {
    const char* what;
    std::string bytes, read;
    bool isDamaged;
  } cases[] = {
      {"whole", whole, "mine", false},
      {"root with another number", kHeader.substr(0, 1) + "\x05" + kHeader.substr(2) + "\x06\x05" + whole.substr(19), "mine", false},
      {"an empty text hides the default", DataManager::Wrap(""), "none", false},
      {"fields of another version", DataManager::Wrap(R"({"colour":1,"text":"old"})"), "old", false},
      {"empty file", "", "shipped", true},
      {"torn within the header", whole.substr(0, 12), "shipped", true},
      {"torn within the text", whole.substr(0, whole.size() - 4), "shipped", true},
      {"without its end", whole.substr(0, whole.size() - 1), "shipped", true},
      {"length beyond the file", kHeader + kText + "\xFF\xFF\xFF\xFF\x07{}\x0B", "shipped", true},
      {"length that never ends", kHeader + kText + std::string(40, '\xFF'), "shipped", true},
      {"root that is no text", kHeader + "\x05" + whole.substr(18), "shipped", true},
      {"zeros", std::string(whole.size(), '\0'), "shipped", true},
      {"text that is no record", DataManager::Wrap(R"({"text":"mi)"), "shipped", true},
      {"nothing in place of a record", DataManager::Wrap("null"), "shipped", true},
  };
  // A damaged file is moved here and not deleted.
  const std::string file = FileOf("Note", "key"), aside = file + ".damaged";
  for (const auto& one : cases) {
    problems.clear();
    // Written past DataManager, so there is no earlier save to fall back on and a damaged file
    // leaves only the shipped default.
    ASSERT_TRUE(engine::Files::Write(file, one.bytes));
    const auto note = DataManager::LoadData<Note>("key");
    EXPECT_EQ(note ? note->text : "none", one.read) << one.what;
    // Each damaged file is reported exactly once. An empty text is no damage: it gives no record,
    // and silently.
    EXPECT_EQ(problems.size(), one.isDamaged ? 1u : 0u) << one.what;
    EXPECT_EQ(engine::Files::Read(one.isDamaged ? aside : file), one.bytes) << one.what << ": what the player had is lost";
    // The file is still in its place exactly when it was whole.
    EXPECT_NE(std::filesystem::exists(file), one.isDamaged) << one.what;
  }
  EXPECT_FALSE(DataManager::LoadData<Note>("never saved"));
}

TEST_F(Records, DamagedFileGivesWayToTheOneSavedBefore) {
  // Three saves in a row, so that the newest file has a whole predecessor with a text of its own.
  for (const char* text : {"first", "second", "third"}) DataManager::SaveData("key", Note{text, 1});
  DataManager::WaitUntilWritten();
  const std::string file = FileOf("Note", "key");
  // Only the first round does damage. The second must find the rescued record without another
  // report, which is why there is one problem in the end and not two.
  for (int times = 0; times < 2; ++times) {  // found once, it is there for good
    if (times == 0) engine::Files::Write(file, "zzz");
    const auto note = DataManager::LoadData<Note>("key");
    EXPECT_EQ(note ? note->text : "none", "second");
  }
  EXPECT_EQ(problems.size(), 1u);
}

TEST_F(Records, ThatAFullDiskRefusesAreKeptUntilTheyAreWritten) {
  // The two helpers look from both sides: found gives what the game would load, inFile what has
  // really reached the disk. Between a refused write and its repetition they differ.
  const auto found = [](const char* key) { return DataManager::LoadData<Note>(key).value_or(Note{"none", 0}).text; };
  const auto inFile = [&](const char* key) { return DataManager::Unwrap(engine::Files::Read(FileOf("Note", key)).value_or("")).value_or(""); };
  const auto save = [](const char* key, const char* text) { DataManager::SaveData(key, Note{text, 1}); };
  Start();
  for (const char* key : {"left", "changed", "undone"}) save(key, "old");
  DataManager::WaitUntilWritten();
  {
    // Writing fails for as long as this object lives. The key "first" has no file yet, so its
    // record exists nowhere but in memory.
    const FullDisk disk;
    for (const char* key : {"left", "changed", "undone", "first"}) save(key, "new");
    for (const char* key : {"left", "changed", "undone", "first"}) EXPECT_EQ(found(key), "new") << key;
    DataManager::WaitUntilWritten();
    // Trying again while the disk is still full must neither lose the kept records nor harm the
    // old files.
    DataManager::WriteKept();
    DataManager::WaitUntilWritten();
    EXPECT_EQ(found("left"), "new");
    EXPECT_NE(inFile("left").find("old"), std::string::npos);
  }
  save("changed", "newest");
  // The kept "new" is out of date now. If this save were skipped because the file already says
  // "old", WriteKept would put the wrong text there.
  save("undone", "old");  // as its file still is
  DataManager::WriteKept();
  DataManager::WaitUntilWritten();
  for (const auto& [key, text] : {std::pair("left", "new"), {"changed", "newest"}, {"undone", "old"}, {"first", "new"}}) {
    EXPECT_EQ(found(key), text) << key;
    EXPECT_NE(inFile(key).find(Format("\"{0}\"", text)), std::string::npos) << key << " is not in its file";
  }
  // Records that could not be written belong to the game that saved them. Once it has ended they
  // must be forgotten, or they would cover the files of the next one; so the text in the file
  // counts again.
  const auto forgetsAfter = [&](void (*end)()) {
    const FullDisk disk;
    save("left", "of the game before");
    end();
    EXPECT_EQ(found("left"), "new");
  };
  forgetsAfter(engine::MainLoop::Stop);
  Start();
  forgetsAfter(DataManager::StopWriting);  // other records were put in place
}

// Power cuts and crashes don't ask.
TEST_F(Records, AreWrittenWhileTheGameIsPlayed) {
  WriteManagers();
  Start();
  SavedStats::SetStat("bones", 3);
  // A little over half a minute of play at 60 frames to the second. Nothing here asks for a save,
  // so it has to come from the running game.
  Frames(31 * 60);
  DataManager::WaitUntilWritten();
  EXPECT_NE(engine::Files::Read(FileOf("SavedStats", "Saved_Stats")).value_or("").find("bones"), std::string::npos);
}

// The stats are read once in the life of a process, so each record has a fresh one.
TEST(Stats, ComeFromTheNewestFormThatARecordHasAndAreSavedInIt) {
  // This style starts the test program anew for each child instead of going on from a fork, so no
  // child inherits stats that were already read.
  testing::FLAGS_gtest_death_test_style = "threadsafe";
  // In the older form names and numbers belong together by position, and a name without a number,
  // like "a", is dropped. The newer form wins where it has entries, separately for numbers and
  // texts: in the last case "old" is ignored, but the empty stringData lets "s" through.
  const struct {
    const char *record, *saved;
  } cases[] = {
      {"{}", R"({"stringData":[{"k":"asked","v":"default"}],"intData":[{"k":"level","v":5}],)"},
      {R"({"statNames":["b","level","a"],"statOccurrences":[1,2],"stringStatNames":["s"],"stringStatOccurrences":["t"]})",
       R"({"stringData":[{"k":"s","v":"t"},{"k":"asked","v":"default"}],"intData":[{"k":"b","v":1},{"k":"level","v":3}],)"},
      {R"({"intData":[{"k":"level","v":8},{"k":"z","v":-1}],"statNames":["old"],"statOccurrences":[1],
           "stringData":[],"stringStatNames":["s"],"stringStatOccurrences":["t"]})",
       R"({"stringData":[{"k":"s","v":"t"},{"k":"asked","v":"default"}],"intData":[{"k":"level","v":9},{"k":"z","v":-1}],)"},
  };
  // The older lists are still written, but empty, so this end is the same for all cases.
  const std::string older = R"("statNames":[],"statOccurrences":[],"stringStatNames":[],"stringStatOccurrences":[]})";
  // The child hands its result over on the error stream, and its exit code is 0 only if the checks
  // inside SavedAgain held as well.
  for (const auto& one : cases)
    EXPECT_EXIT((std::cerr << SavedAgain(one.record), std::exit(HasFailure())), testing::ExitedWithCode(0), testing::Eq(one.saved + older));
}

TEST_F(Records, ProfileOfAnOlderInstallMovesToItsNewForm) {
  // Dates in the record are local time. With a fixed zone the differences and the written text
  // come out the same on every machine.
  setenv("TZ", "UTC0", 1), tzset();
  // The clock stands at 08:00 of the day in the record: 600 seconds after the last save, and an
  // hour before the one of the cats.
  engine::Time::SetWallClock([] { return 1.8e9; });
  // The old form has one date for the whole game and a list of rooms. A date that can't be read
  // counts as no time passed.
  engine::Files::Write(FileOf("Player", "player_data"), DataManager::Wrap(R"({"money":40,"lastSaveDate":"01/15/2027 07:50:00",
      "lastCatsSaveDate":"01/15/2027 09:00:00","lastBunniesSaveDate":"yesterday","purchasedItems":["Retriever"],
      "unlockedRooms":[{"roomEnum":1,"isBuilt":true,"buildTimeLeft":0.5}],"newPlayer":false})"));
  Write("scenes/DogRoom.json", R"({ "objects": [ { "name": "Player", "components": { "PlayerController": {} } },
                                                 { "name": "Data", "components": { "DataHandler": {} } } ] })");
  Start("DogRoom");
  const PlayerController& player = *PlayerController::instance;
  EXPECT_EQ(player.secondsSinceLastSave, 600);
  EXPECT_EQ(player.GetPassedTimeSinceLastSaveByScene(Scenes::CatRoom), -3600) << "the clock was set back";
  EXPECT_EQ(player.GetPassedTimeSinceLastSaveByScene(Scenes::BunnyRoom), 0);
  EXPECT_TRUE(player.IsRoomBuilt(Decor::DataHandling::RoomType::CatsRoom));
  // Found although the record spells it with a capital letter.
  EXPECT_TRUE(player.ItemPurchased("retriever"));

  // Only the room being played gets a new date. The others stay as they were, even the unreadable
  // one, and the built room moves to unlockedMapObjects with its values.
  DataHandler::instance->SaveAllData();
  DataManager::WaitUntilWritten();
  EXPECT_EQ(engine::Files::Read(FileOf("Player", "player_data")),
            DataManager::Wrap(R"({"money":40,"lastDogsSaveDate":"01/15/2027 08:00:00","lastCatsSaveDate":"01/15/2027 09:00:00",)"
                              R"("lastBunniesSaveDate":"yesterday","lastSanctuarySaveDate":"","purchasedItems":["Retriever"],)"
                              R"("unlockedRooms":[],"unlockedMapObjects":[{"mapObjectEnum":1,"isBuilt":true,"buildTimeLeft":0.5}],)"
                              R"("newPlayer":false})"));
  // The clock belongs to the whole process, so the fixed one must not stay for the tests that
  // follow.
  engine::Time::SetWallClock(nullptr);
}
