// Snapshots of the saved game: what they hold, and that putting one back never costs the game that is there.

#include <csignal>
#include <fstream>

#include "game/core/save/data_handler.h"
#include "game/core/save/player_controller.h"
#include "kit/core/saved_data.h"
#include "support/console.h"
#include "support/full_disk.h"
#include "support/session.h"
#include "tools/snapshots/content_saved_data.h"
#include "tools/snapshots/saved_files.h"

namespace {

using namespace Quillon::SavedDataManager;
using engine::Driver;
using engine::Files;
using Quillon::SavedData;
namespace fs = std::filesystem;
using Controller = GameSnapshotController;

// OnDisk and Play work on the same data folder, so a test can leave a game with one and look at
// it, or start it again, with the other.
class Snapshots : public testing::Test {
 protected:
  using Contents = std::map<std::string, std::string>;  // of all kept files but the club's pictures, which may arrive meanwhile
  const TemporaryFolder folder{"snapshots"};
  const fs::path data = folder / "cache" / "data";  // a home below a folder whose files would be left out

  // Maps each kept file's path, relative to the given folder, to its text, so a snapshot and the
  // live game can be compared directly. A file that can't be read stays in the map as "unreadable"
  // and isn't silently missing. What SavedFiles::List leaves out doesn't show here.
  static Contents Kept(const fs::path& where = Files::Persistent()) {
    Contents all;
    for (const fs::path& file : SavedFiles::List(where))
      if (*file.begin() != "subscription") all[file] = Files::Read(where / file).value_or("unreadable");
    return all;
  }
  // Files only, without a game.
  void OnDisk(const std::function<void()>& work) {
    // The folders are set before the work, and tasks still under way are finished before the
    // session ends.
    Session([&] {
      engine::Log::SetQuiet(true);
      Files::SetFolders(data, {});
      work();
      engine::Tasks::FinishAll();
    });
  }
  void Play(const std::function<void(Driver&)>& play, const std::string& scene = "DogRoom") {
    Session([&] {
      tools::GiveConsole();
      Driver driver({.draw = false, .scene = scene, .seed = 5, .data = data});
      play(driver);
    });
  }
  // Spreads the files over three folders: with "old" and 20, file 7 lands in "old1", as 7 % 3 is
  // 1. Each holds the game's name, and "both" is written by every game, so its text tells whose
  // turn was last. Files of an earlier game aren't removed.
  static void WriteGame(const std::string& name, int files) {
    for (int i = 0; i < files; ++i) Files::Write(Files::Persistent() / "Data" / (name + std::to_string(i % 3)) / std::to_string(i), name);
    Files::Write(Files::Persistent() / "Data" / "both", name);
  }
};

}  // namespace

// A snapshot equals the live files, a reset stays a reset although the game saves afterwards, and
// a loaded game outlives the end of the running one and is there at the next start.
TEST_F(Snapshots, BringAGameBackToTheByteAndLeaveItAloneUntilTheNextStart) {
  Contents rich;
  Play([&](Driver& play) {
    PlayerController::instance->IncreaseMoney(777, false);
    SavedData::SetString("hat", "blue");
    play.Wait(2);
    Controller::CreateSnapshotLocal("Rich & old");
    const fs::path snapshot = Controller::GetLocalSnapshot("Rich & old")->path;
    rich = Kept(snapshot);
    EXPECT_EQ(rich, Kept());
    // Two empty maps would be equal, too, so the snapshot must hold a fair number of files, among
    // them the kit's store and the player's record.
    EXPECT_GT(rich.size(), 8u);
    EXPECT_TRUE(rich.contains("saved_data.json") && rich.contains("Data/Player/player_data.data"));

    PlayerController::instance->IncreaseMoney(111, false);
    // The saves come after the reset on purpose: the running game still has its state in memory,
    // and neither its records nor the kit's store may reach the disk again.
    Controller::ResetSavedData();
    DataHandler::instance->SaveAllData();
    SavedData::Save();
    engine::Tasks::FinishAll();
    EXPECT_EQ(Kept(), Contents()) << "the old game must not come back";
    EXPECT_FALSE(SavedData::HasKey("hat"));

    // Tries the exchange of files alone first. The callback fills the folder it is given, and
    // Replace puts that in place of the saved game.
    SavedFiles::Replace([&](const fs::path& to) { SavedFiles::Copy(snapshot, to); });
    EXPECT_EQ(Kept(), rich) << "before the kit's store opens again";
    Controller::LoadLocal(*Controller::GetLocalSnapshot("Rich & old"));
    EXPECT_EQ(SavedData::GetString("hat"), "blue");
  });
  OnDisk([&] {  // the quitting game saved, too
    for (const auto& [file, text] : rich) {
      // Only the records must match to the byte; other files, such as the kit's store, may be
      // written again as the game ends.
      const bool isRecord = file.starts_with("Data/");
      EXPECT_TRUE(!isRecord || Files::Read(data / file) == text) << file;
    }
  });
  // At least 777, because the player may have had money before the gift.
  Play([](Driver&) { EXPECT_GE(PlayerController::player->GetMoney(), 777); });
}

// Each file has its own path as text. The second snapshot is taken while the first exists, which
// shows that snapshots don't hold each other, and a reset spares both them and the caches.
TEST_F(Snapshots, HoldTheGameButNoCachesAndNoOtherSnapshots) {
  OnDisk([] {
    for (const char* file : {"Data/a", "kitcache/b", "cache/c", "no_backup/d", "app_config.json", "deep/er/e", "deep/.DS_Store"})
      Files::Write(Files::Persistent() / file, file);
    fs::create_directories(Files::Persistent() / "empty" / "folder");
    Controller::CreateSnapshotLocal("first");
    Controller::CreateSnapshotLocal("second");
    const fs::path second = Controller::GetLocalSnapshot("second")->path;
    EXPECT_TRUE(fs::exists(second / "Data/a") && fs::exists(second / "deep/er/e"));
    for (const char* other : {"kitcache", "cache", "no_backup", "app_config.json", "game_snapshots", "empty", "deep/.DS_Store"})
      EXPECT_FALSE(fs::exists(second / other)) << other;
    Controller::ResetSavedData();
    EXPECT_TRUE(fs::exists(Files::Persistent() / "kitcache/b") && fs::exists(Files::Persistent() / "no_backup/d"));
    EXPECT_EQ(Controller::GetLocalSnapshots().size(), 2u);
  });
}

// Names that would lead out of the snapshots' folder, or mean the folder itself as the empty one
// does, must do nothing in create, remove and load alike.
TEST_F(Snapshots, StayWithinTheirFolder) {
  OnDisk([this] {
    WriteGame("live", 3);
    const Contents before = Kept();
    for (const char* name : {".", "..", "...", "../up", "a/b", "a\\b", "", " "}) {
      Controller::CreateSnapshotLocal(name);
      Controller::RemoveSnapshotLocal({.name = name});
      Controller::LoadLocal({.name = name});
      EXPECT_FALSE(Controller::GetLocalSnapshot(name)) << name;
    }
    const Contents after = Kept();
    for (const auto& [file, text] : before) EXPECT_TRUE(after.contains(file)) << file;
    EXPECT_TRUE(Controller::GetLocalSnapshots().empty());
    // The parent folder may hold one entry, the data folder itself.
    EXPECT_EQ(std::distance(fs::directory_iterator(data.parent_path()), {}), 1) << "something was written beside the data folder";
  });
}

// Loading and saving both fail for want of room, and each must leave what was there: the live
// game, and the older snapshot of the same name.
TEST_F(Snapshots, LeaveTheGameAsItIsOnAFullDisk) {
  OnDisk([] {
    WriteGame("old", 20);
    Controller::CreateSnapshotLocal("old");
    WriteGame("new", 30);
    engine::Tasks::FinishAll();
    // Taken once all tasks are finished, so that no late write makes a difference. By now the home
    // has files of both games, while the snapshot has only the old one's.
    const Contents before = Kept(), old = Kept(Controller::snapshots_folder_path() / "old");
    std::string told;
    // Keeps only the last message, so each one is checked before the next action.
    Controller::MessageEvent.Add(engine::Program(), [&](const Controller::Message& message) { told = message.text; });
    {
      const FullDisk disk;
      Controller::LoadLocal(*Controller::GetLocalSnapshot("old"));
      EXPECT_EQ(told, "Failed to load 'old'. Check console for details.");
      Controller::CreateSnapshotLocal("old");
      EXPECT_EQ(told, "Failed creating snapshot. Check console for details.");
    }
    EXPECT_TRUE(DataManager::IsWriting());
    EXPECT_EQ(Kept(), before);
    EXPECT_EQ(Kept(Controller::snapshots_folder_path() / "old"), old) << "a new one takes its place only when it is whole";
  });
}

// Killed again and again, each time a little later, until it gets through.
TEST_F(Snapshots, AreLoadedWholeOrNotAtAllWheneverTheProgramIsKilled) {
  const auto make = [](const fs::path& where, const std::string& name, int files) {
    for (int i = 0; i < files; ++i) {
      fs::create_directories(where / name);
      std::ofstream(where / name / std::to_string(i)) << name;
    }
    std::ofstream(where / "both") << name;
  };
  Files::SetFolders(data, {});
  make(folder / "old", "old", 30), make(folder / "new", "new", 20);
  const Contents old = Kept(folder / "old"), fresh = Kept(folder / "new");
  int endings[2] = {};
  // The wait grows by a fifth and ten microseconds: 0, 10, 22, 36, 53 and so on. Early kills lie
  // close together, and later ones spread out so that the loop reaches its end.
  for (auto after = std::chrono::microseconds(0);; after += after / 5 + std::chrono::microseconds(10)) {
    // Each round begins with the old game alone, whatever the last kill left. The parent must
    // exist first, since the copy makes only the data folder itself.
    fs::remove_all(data);
    fs::create_directories(data.parent_path());
    fs::copy(folder / "old", data, fs::copy_options::recursive);
    const pid_t loading = fork();
    if (loading == 0) {
      SavedFiles::Replace([&](const fs::path& to) {
        fs::copy(folder / "new", to, fs::copy_options::recursive);
        // The child halts once the new files are copied, before Replace goes on. The wait is thus
        // measured from the exchange and not from the copying.
        raise(SIGSTOP);
      });
      // Leaves without destructors or exit handlers, which are the parent's business in a forked
      // copy.
      _exit(0);
    }
    int result = 0;
    // WUNTRACED makes this return when the child has stopped; otherwise it would wait for an end
    // that can't come before SIGCONT.
    waitpid(loading, &result, WUNTRACED);
    kill(loading, SIGCONT);
    std::this_thread::sleep_for(after);
    // The child may have ended already. It can still be signalled then, as its process id isn't
    // free until the wait below, which tells how it ended.
    kill(loading, SIGKILL);
    waitpid(loading, &result, 0);
    // A start of the program must clear up after the kill: the working folder is gone afterwards,
    // and the game is judged only then.
    Session([this] {
      engine::MainLoop::Start({.headless = true, .draw = false, .data = data});
      EXPECT_FALSE(fs::exists(data / "no_backup" / "snapshots"));
    });
    Contents now = Kept();
    std::erase_if(now, [](const auto& one) { return one.first.starts_with("saved_data"); });  // the kit's store is open by then
    ASSERT_TRUE(now == old || now == fresh) << "after " << after.count() << " microseconds: " << testing::PrintToString(now);
    // Index 0 counts rounds that ended with the old game, 1 those with the new one. A child killed
    // after the exchange but before its exit counts as new, too.
    ++endings[now == fresh];
    // True only if the child ended by itself before the kill, so longer waits would show nothing
    // more.
    if (WIFEXITED(result)) break;
  }
  EXPECT_GT(endings[0], 0) << "not even at once";
  EXPECT_GT(endings[1], 0);
}

// The same work as a tester does it by hand, on the console's page: a refused name, save, load,
// delete and reset, with the questions that come between.
TEST_F(Snapshots, AreKeptAndPutBackFromTheConsole) {
  using Quillon::Utils::Debug::Console::ContentSavedData;
  Play(
      [](Driver& play) {
        tools::DebugConsole::instance->Show();
        play.Frames(2);
        engine::Object& page = tools::OpenTab(play, "Saved Data");
        const auto name = [&](const std::string& text) {
          tools::FindControl<engine::InputField>(page, "New snapshot")->Set(text);
          play.Frames(2);
        };
        // Fills in the name and presses the button, with no wait for an answer, as these snapshots
        // are local.
        const auto save = [&](const std::string& text) { name(text), tools::PressButton(play, page, "Save"); };
        const auto shows = [&](const std::string& text) { return tools::TextOf(page).find(text) != std::string::npos; };
        name("a/b");
        EXPECT_FALSE(ContentSavedData::ValidateInput("a/b"));
        SavedData::SetString("hat", "blue");
        // Blanks around the name are dropped: the message after loading quotes 'Blue hat' without
        // them.
        save("  Blue hat ");
        EXPECT_TRUE(shows(" Blue hat\n") && shows("Snapshots: 1"));
        SavedData::SetString("hat", "red");
        EXPECT_TRUE(tools::PressButton(play, page, "Load"));
        EXPECT_TRUE(shows("Loaded 'Blue hat'"));
        EXPECT_EQ(SavedData::GetString("hat"), "blue");
        play.Tap("Confirmation/Card/Cancel");  // not now
        play.Frames(2);
        // After a load that wasn't followed by a new start, memory and disk hold different games,
        // so saving is refused, both from the page and by a direct call. The count stays at one.
        save("the old game");
        EXPECT_EQ(Controller::GetLocalSnapshots().size(), 1u) << "what lies on the disk is another game by now";
        engine::Log::SetQuiet(true);
        Controller::CreateSnapshotLocal("the old game");
        EXPECT_EQ(Controller::GetLocalSnapshots().size(), 1u);
        EXPECT_TRUE(tools::FindButton(page, "Start anew"));
        EXPECT_TRUE(tools::PressButton(play, page, "Delete"));
        EXPECT_TRUE(shows("Blue hat"));
        play.Tap("Confirmation/Card/Confirm");
        play.Frames(2);
        EXPECT_TRUE(shows("Deleted 'Blue hat' snapshot"));
        EXPECT_TRUE(Controller::GetLocalSnapshots().empty());
        // Only asks. The key must survive until the tap on Confirm and be gone after it.
        EXPECT_TRUE(tools::PressButton(play, page, "Reset saved data"));
        EXPECT_TRUE(SavedData::HasKey("hat")) << "it asks first";
        play.Tap("Confirmation/Card/Confirm");
        play.Frames(2);
        EXPECT_TRUE(shows("Saved data resetted"));
        EXPECT_FALSE(SavedData::HasKey("hat"));
      },
      "Quillon_Intro");
}
