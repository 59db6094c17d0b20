/*
 * Checks how the store keeps its pairs in a main file, a backup and the preferences, and how these
 * stand in for one another after damage, loss or a moved folder. The usual path is to change
 * values through SavedData, Save, let the tasks finish, spoil something on disk and Launch again.
 * FinishAll is needed in between because Save leaves the file to a worker task. SavedData is
 * static, so its values live on until the next Launch. The last test kills a second process of
 * this program while it saves, and reads what is left.
 */
#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>

#include <random>

#include "kit/core/kit_fixture.h"
#include "kit/core/store_file.h"
#include "support/test_server.h"

using engine::Preferences;
using Quillon::SavedData;
using Quillon::StoreFile;
namespace fs = std::filesystem;

TEST_F(KitTest, AFreshInstallIsCountedOnceAndRememberedAfterwards) {
  // Makes the store look closed, so HasKey opens it by itself. The Init that follows must not
  // count a second session.
  SavedData::initialized = false;
  EXPECT_FALSE(SavedData::HasKey("x")) << "whoever asks first opens the store";
  SavedData::Init();
  EXPECT_TRUE(SavedData::first_run);
  EXPECT_EQ(SavedData::session_num, 1);
  const std::string player = SavedData::player_id;
  ASSERT_EQ(player.size(), 16u);
  // Compares the first non-digit found from the start with the one found from position 3. They
  // agree only if the first three characters are digits: 123A gives 3 and 3, 12AB gives 2 and 3.
  EXPECT_EQ(player.find_first_not_of("0123456789"), player.find_first_not_of("0123456789", 3)) << player;
  EXPECT_EQ(player.find_first_not_of("0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZ"), player.npos);

  SavedData::total_play_time = 2.5;
  SavedData::Save();
  Launch();
  EXPECT_FALSE(SavedData::first_run);
  EXPECT_EQ(SavedData::session_num, 2);
  EXPECT_EQ(SavedData::player_id, player);
  EXPECT_EQ(SavedData::total_play_time, 2) << "halves round to the even second";
}

TEST_F(KitTest, AnyTextSurvivesASaveAndALoad) {
  Launch();
  const std::map<std::string, std::string> texts = {{"plain", "abc"},
                                                    {"quote", "say \"hi\""},
                                                    {"backslash", "C:\\x\\"},
                                                    {"json", R"({"a":"say \"hi\"","b":[1]})"},
                                                    {"lines", "a\n\tb\x01"},
                                                    {"brace", "{not json"},
                                                    {"empty", ""},
                                                    {"other \"key\"", "Žába 🐸"}};
  for (auto& [key, value] : texts) SavedData::SetString(key, value);
  SavedData::SetInt("count", -7);
  SavedData::SetDouble("part", 0.1);
  SavedData::Save();
  engine::Tasks::FinishAll();
  Preferences::DeleteAll();  // only the file is left
  Launch();
  // With another default than the empty text, a lost key can't pass for the stored empty one.
  for (auto& [key, value] : texts) EXPECT_EQ(SavedData::GetString(key, "lost"), value) << key;
  EXPECT_EQ(SavedData::GetJSON("json"), texts.at("json"));
  EXPECT_EQ(SavedData::GetInt("count"), -7);
  EXPECT_EQ(SavedData::GetDouble("part"), 0.1);
  EXPECT_EQ(SavedData::GetInt("plain", 5), 5) << "what is no number gives the default";
  EXPECT_EQ(SavedData::GetDouble("quote", 0.5), 0.5);
}

TEST_F(KitTest, FilesOfOlderVersionsAreStillRead) {
  const std::string text =
      "{\n\t\"pairs\":[\n\t\t{\n\t\t\t\"k\":\"ads\",\n\t\t\t\"v\":\"{\\\"n\\\":1}\"\n\t\t},\n\t\t{\n\t\t\t"
      "\"k\":\"player_id\",\n\t\t\t\"v\":\"123ABC\"\n\t\t}\n\t]\n}";
  EXPECT_EQ(StoreFile::ToText({{"ads", R"({"n":1})"}, {"player_id", "123ABC"}}).substr(0, text.size()), text);
  engine::Files::Write(engine::Files::Persistent() / "saved_data.json", text + "\n" + std::string(5000, ' '));
  Launch();
  EXPECT_EQ(SavedData::player_id, "123ABC");
  EXPECT_EQ(SavedData::GetJSON("ads"), R"({"n":1})");
  // Here the backslashes are part of the value itself, and GetJSON takes them off.
  Preferences::Set("old", std::string(R"({\"n\":1})"));
  EXPECT_EQ(SavedData::GetJSON("old"), R"({"n":1})");
}

TEST_F(KitTest, TheStoreFileIsPaddedToItsSize) {
  EXPECT_EQ(StoreFile::ToText({}).size(), 100000u);
  EXPECT_EQ(StoreFile::ToText({}).substr(0, 17), "{\n\t\"pairs\":[\n\t]\n}");
  // The value alone fills the size, so nothing is padded and the brace comes last.
  EXPECT_EQ(StoreFile::ToText({{"k", std::string(100000, 'x')}}).back(), '}');
}

TEST_F(KitTest, ALostOrDamagedStoreIsFoundElsewhere) {
  std::string cause;
  // The handler holds a reference to the local cause, so it has to be cleared before the test
  // ends.
  SavedData::OnRecovered.Add(engine::Program(), [&](const std::string& why) { cause = why; });
  const auto launch = [&] {
    cause.clear();
    Launch();
    return SavedData::GetString("toy");
  };
  const auto file = [&](const char* name) { return engine::Files::Persistent() / name; };
  Launch();
  SavedData::SetString("toy", "old");
  SavedData::Save();
  // The second save leaves the first one's state in the backup: the main file has ball, the backup
  // old.
  SavedData::SetString("toy", "ball");
  SavedData::Save();
  engine::Tasks::FinishAll();
  const std::string player = SavedData::player_id;

  engine::Files::Write(file("saved_data.json"), "{\"pairs\":[{\"k\"");
  EXPECT_EQ(launch(), "old") << "from the backup";
  EXPECT_EQ(cause, "");

  SavedData::SetString("toy", "ball");
  SavedData::Save();
  engine::Tasks::FinishAll();
  for (const char* name : {"saved_data.json", "saved_data_backup.json"}) engine::Files::Write(file(name), "");
  EXPECT_EQ(launch(), "ball") << "from the preferences";
  EXPECT_EQ(cause, "file_parse_failed");

  // A write still on its way would bring the file back after its removal.
  engine::Tasks::FinishAll();
  fs::remove(file("saved_data.json"));
  EXPECT_EQ(launch(), "ball");
  EXPECT_EQ(cause, "file_does_not_exist");
  EXPECT_EQ(SavedData::player_id, player);
  engine::Tasks::FinishAll();
  EXPECT_TRUE(fs::exists(file("saved_data.json"))) << "a new main file is written at once";
  SavedData::OnRecovered.Clear();
}

TEST_F(KitTest, AStoreFollowsWhenTheAppsFolderMoves) {
  Launch();
  SavedData::SetString("toy", "ball");
  SavedData::Save();
  engine::Tasks::FinishAll();
  engine::Files::SetFolders(folder / "elsewhere", folder / "shipped");
  Preferences::Set("android_persistentDataPath", (folder / "data").string());  // the same preferences, another folder
  Launch();
  EXPECT_FALSE(SavedData::first_run);
  EXPECT_EQ(SavedData::GetString("toy"), "ball");
  engine::Tasks::FinishAll();
  EXPECT_TRUE(fs::exists(folder / "elsewhere" / "saved_data.json"));
}

TEST_F(KitTest, ChangesReachTheFileAboutASecondLater) {
  Launch();
  engine::Tasks::FinishAll();
  // Reads the file itself, past SavedData, once pending writes are done. A key that isn't there
  // gives an empty text.
  const auto inFile = [&] {
    engine::Tasks::FinishAll();
    std::vector<std::string> problems;
    return StoreFile::Read(engine::Files::Persistent(), problems).value()["toy"];
  };
  SavedData::SetString("toy", "a");
  // Nine frames are 0.9 s, too early for a write. Two more make 1.1 s since a was set but only 0.2
  // s since b, so a later change doesn't start the wait anew.
  for (int i = 0; i < 9; ++i) Frame(0.1);
  EXPECT_EQ(inFile(), "");
  SavedData::SetString("toy", "b");
  engine::Time::SetScale(0);  // the game's pause doesn't stop the kit
  Frame(0.1);
  Frame(0.1);
  EXPECT_EQ(inFile(), "b");
  SavedData::SetAutosaveState(false);
  SavedData::SetString("toy", "c");
  for (int i = 0; i < 20; ++i) Frame(0.1);
  SavedData::SetAutosaveState(true);
  EXPECT_EQ(inFile(), "b");
  // Ten saves in a row may overlap in the tasks; the file must still end up whole, with the c held
  // back while autosave was off.
  for (int i = 0; i < 10; ++i) SavedData::SetInt("n", i), SavedData::Save();
  EXPECT_EQ(inFile(), "c");
}

TEST_F(KitTest, ClearingLeavesNothingBehind) {
  Launch();
  SavedData::SetString("toy", "ball");
  SavedData::Save();
  // The write asked for by Save may still be pending, and must not put the file back.
  SavedData::Clear();
  EXPECT_FALSE(SavedData::HasKey("toy"));
  EXPECT_FALSE(fs::exists(engine::Files::Persistent() / "saved_data.json"));
  Launch();
  EXPECT_TRUE(SavedData::first_run);
}

TEST_F(KitTest, DamagedFilesAreReportedOnlyWhereAHostIsSetAndNotForever) {
  TestServer server([](const TestServer::Request&) { return TestServer::Answer{}; });
  const auto damagedLaunches = [&](int count) {
    for (int i = 0; i < count; ++i) {
      // A write from the launch before must not replace the damaged text.
      engine::Tasks::FinishAll();
      for (const char* name : {"saved_data.json", "saved_data_backup.json"})
        engine::Files::Write(engine::Files::Persistent() / name, "\"&x=1 #");
      SavedData::Reload();
    }
  };
  Launch();
  damagedLaunches(1);
  Quillon::KitSettings::Set({.bundle_id = "a b", .event_endpoint = server.Url("")});
  damagedLaunches(1);
  for (int i = 0; i < 200 && server.Requests().size() < 2; ++i) usleep(5000);
  ASSERT_EQ(server.Requests().size(), 2u);
  const std::string path = server.Requests()[0].path;
  EXPECT_TRUE(
      path.starts_with("/v3/insert/temp_event?title=test&bundle_id=a%20b&param1=saved_data_error_v2&"
                       "param2=error_message&event_data=SavedData%3A%3AGetSavedData%3A%20Failed%20To%20read%20"))
      << path;
}

// --- killed while it saves ----------------------------------------------------------------------------

// The saver is this program once more, as a process that is only forked has none of the worker threads. It saves as fast as it can, and
// says which save is complete.
constexpr const char* kStore = "PETS_STORE_OF_SAVER";
constexpr int kTold = 3;  // where it says so

// Turns this program into the saver when the variable names a folder: SetUp runs before the tests
// and its loop never returns, so the child runs none of them. Without the variable SetUp does
// nothing.
class Saver : public testing::Environment {
  void SetUp() override {
    const char* folder = getenv(kStore);
    if (!folder) return;
    engine::Log::SetQuiet(true);
    engine::Files::SetFolders(folder, folder);
    Quillon::KitSettings::Set({.bundle_id = "com.quillon.test.free"});
    SavedData::Init();
    // Goes on from the stored number, so the numbers rise from one killed saver to the next and a
    // lost store shows as a step back.
    for (int i = SavedData::GetInt("n") + 1;; ++i) {
      SavedData::SetInt("n", i);
      SavedData::Save();
      // The number is told only once the file is written. So few bytes go through a pipe in one
      // piece, so the reader never gets half a number.
      engine::Tasks::FinishAll();
      if (write(kTold, &i, sizeof i) != sizeof i) _exit(1);
    }
  }
};
[[maybe_unused]] static const auto* saver = testing::AddGlobalTestEnvironment(new Saver);

// Kills a saver a random moment after its first save, and tells the last one that it had completed.
static int SaveAndKill(unsigned microseconds) {
  int ends[2];
  // Close-on-exec keeps both ends out of the child, except for the copy that adddup2 makes as
  // kTold.
  if (pipe2(ends, O_CLOEXEC) != 0) return -1;
  posix_spawn_file_actions_t files;
  posix_spawn_file_actions_init(&files);
  posix_spawn_file_actions_addopen(&files, STDOUT_FILENO, "/dev/null", O_WRONLY, 0);
  posix_spawn_file_actions_adddup2(&files, ends[1], kTold);
  char name[] = "saver";
  char* const arguments[] = {name, nullptr};
  pid_t child = 0;
  const int problem = posix_spawn(&child, "/proc/self/exe", &files, nullptr, arguments, environ);
  posix_spawn_file_actions_destroy(&files);
  // While the parent holds a write end, the reading loop below could never see the end of the pipe
  // and would hang.
  close(ends[1]);
  int last = -1, number;
  // Blocks until the first save is complete, so the kill hits a running saver. If the child ends
  // before that, last stays -1.
  if (read(ends[0], &number, sizeof number) == sizeof number) last = number;
  usleep(microseconds);
  // What the child told before its death is still in the pipe and is read afterwards.
  if (problem == 0) kill(child, SIGKILL), waitpid(child, nullptr, 0);
  while (read(ends[0], &number, sizeof number) == sizeof number) last = number;
  close(ends[0]);
  return last;
}

TEST(KitProcess, AStoreKilledAtAnyMomentOfASaveIsNeverLost) {
  const fs::path all = fs::temp_directory_path() / ("pets-kill-" + std::to_string(getpid())), folder = all / "data";
  setenv(kStore, folder.c_str(), 1);
  std::mt19937 chance(1);
  for (int round = 0, before = 0; round < 100; ++round) {
    const int completed = SaveAndKill(chance() % 20000);
    ASSERT_GT(completed, before) << "the saver did not start, or had lost what was saved";
    before = completed;
    std::vector<std::string> problems;
    const auto pairs = StoreFile::Read(folder, problems);
    ASSERT_TRUE(pairs && pairs->contains("n")) << "round " << round;
    EXPECT_TRUE(problems.empty()) << problems.front();
    const int found = std::stoi(pairs->at("n"));
    // One more than told is right when the kill came between the file and the message: save 8 is
    // on disk, but 7 was the last number told.
    EXPECT_TRUE(found == completed || found == completed + 1) << found << " instead of " << completed;
  }
  unsetenv(kStore);
  fs::remove_all(all);
}
