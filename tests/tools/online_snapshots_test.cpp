// Snapshots that testers share: from a console to the service and back.

#include "game/core/save/data_manager.h"
#include "kit/core/saved_data.h"
#include "service/accounts/secrets.h"
#include "service/server.h"
#include "service/snapshots/snapshots.h"
#include "support/console.h"
#include "support/session.h"
#include "support/test_server.h"
#include "tools/snapshots/game_snapshot_controller.h"
#include "tools/snapshots/saved_files.h"

namespace {

using namespace Quillon::SavedDataManager;
using engine::Driver;
using Quillon::SavedData;
using Controller = GameSnapshotController;

// The console's page of the testers' server, with one tester: mia, whose password is "secret & 50%41".
class OnlineSnapshots : public testing::Test {
 protected:
  // The service keeps its files below this folder and the game its data, so one recursive walk
  // over it sees both.
  const TemporaryFolder folder{"online-snapshots"};

  // Builds the whole road before the test's work begins: a server with its tester, a running game
  // that knows the server's address, and the console's "Saved Data" tab switched to the server.
  // The work gets that page ready to log in.
  void Play(const std::function<void(Driver&, engine::Object& page)>& play) {
    Session([&] {
      tools::GiveConsole();
      service::accounts::SlowHash::cost = 6;  // here nobody guesses
      const service::Server server(0, folder / "service");
      service::snapshots::Snapshots(folder / "service" / "snapshots").SetTester("mia", "secret & 50%41");
      Driver driver({.draw = false, .scene = "Quillon_Intro", .seed = 5, .data = folder / "data"});
      UseServer(server.Address());
      tools::DebugConsole::instance->Show();
      driver.Frames(2);
      engine::Object& page = tools::OpenTab(driver, "Saved Data");
      tools::PressButton(driver, page, "On the server");
      play(driver, page);
      engine::MainLoop::Stop();  // while the service is there
    });
  }
  // Changes one field in a copy of the settings and puts the copy back, so the others stay as they
  // were. A test may call it again later to send the page elsewhere.
  static void UseServer(const std::string& address) {
    Quillon::KitSettings settings = Quillon::KitSettings::Get();
    settings.snapshots_url = address;
    Quillon::KitSettings::Set(settings);
  }
  // Runs the game until the text stands anywhere on the page, or gives up and prints the whole
  // page. A text that was there before passes at once, so ask for one that the last step must
  // bring.
  static testing::AssertionResult Shows(Driver& play, const engine::Object& page, const std::string& text) {
    const engine::Awaiting answer;
    if (play.WaitUntil([&] { return tools::TextOf(page).find(text) != std::string::npos; }, 60)) return testing::AssertionSuccess();
    return testing::AssertionFailure() << text << " is not in " << tools::TextOf(page);
  }
  // Sets the value directly instead of typing it, then runs two frames so that the page can take
  // it up before a button is pressed.
  static void Fill(Driver& play, const engine::Object& page, const std::string& field, const std::string& text) {
    tools::FindControl<engine::InputField>(page, field)->Set(text);
    play.Frames(2);
  }
  // Only sends the login. The answer comes later, so callers wait for it with Shows.
  static void LogIn(Driver& play, const engine::Object& page, const std::string& password) {
    Fill(play, page, "User name", "mia");
    Fill(play, page, "Password", password);
    tools::PressButton(play, page, "Log in");
  }
};

}  // namespace

// One snapshot goes the whole way: a refused login, a good one, save, load, delete, and at last a
// session that the service doesn't know.
TEST_F(OnlineSnapshots, TravelToTheServerAndBack) {
  Play([](Driver& play, engine::Object& page) {
    LogIn(play, page, "wrong");
    EXPECT_TRUE(Shows(play, page, "Authentication failed."));
    EXPECT_EQ(tools::FindControl<engine::InputField>(page, "Password")->value, "");
    LogIn(play, page, "secret & 50%41");
    ASSERT_TRUE(Shows(play, page, "Authenticated successfully."));

    SavedData::SetString("hat", "blue");
    // The name has what each layer could trip over: a letter beyond ASCII, quotes that would end a
    // JSON string, an ampersand that would split a query and a percent sign that would begin an
    // escape.
    Fill(play, page, "New snapshot", "Zoë's \"party\" & 100% snow");
    tools::PressButton(play, page, "Save");
    EXPECT_TRUE(Shows(play, page, "Successfully uploaded game snapshot to server."));
    EXPECT_TRUE(Shows(play, page, "Zoë's \"party\" & 100% snow\n"));
    EXPECT_TRUE(Controller::GetLocalSnapshots().empty());

    // Another value than the saved one, so that blue can only come back from the snapshot.
    SavedData::SetString("hat", "red");
    EXPECT_TRUE(tools::PressButton(play, page, "Load"));
    EXPECT_TRUE(Shows(play, page, "Loaded 'Zoë's"));
    EXPECT_EQ(SavedData::GetString("hat"), "blue");
    // After a load the running game must no longer write, or it would put its old state over the
    // loaded one.
    EXPECT_FALSE(DataManager::IsWriting());
    // Closes the question that follows a load. The one for Delete has the same path, so this one
    // must be gone first.
    play.Tap("Confirmation/Card/Cancel");
    play.Frames(2);

    tools::PressButton(play, page, "Delete");
    play.Tap("Confirmation/Card/Confirm");
    EXPECT_TRUE(Shows(play, page, "Deleted 'Zoë's"));
    const engine::Awaiting list;
    // The list is empty once no "Load" button is left. The line break belongs to the search:
    // without it "Loaded" would match, too.
    EXPECT_TRUE(play.WaitUntil([&] { return tools::TextOf(page).find("Load\n") == std::string::npos; }, 60));

    // Puts a made-up token in place of the real one. The page must say so and let the tester log
    // in again.
    Controller::session_token = "sid=long-ago";
    tools::PressButton(play, page, "Refresh");
    EXPECT_TRUE(Shows(play, page, "Not authenticated"));
    LogIn(play, page, "secret & 50%41");
    EXPECT_TRUE(Shows(play, page, "Authenticated successfully."));
  });
}

// Requests without a valid session get one and the same refusal, and a login over plain http to
// another host fails without leaving a token.
TEST_F(OnlineSnapshots, NeedALoginAndASafeRoad) {
  Play([](Driver& play, engine::Object& page) {
    const std::string address = Quillon::KitSettings::Get().snapshots_url;
    const engine::Awaiting answers;
    // An empty session, none at all, an invented one, and a file asked for with an empty
    // permission or with none.
    for (const char* way : {"get?sid=&bundle_id=x", "get", "delete?sid=1&file=a", "file?permission=", "file"}) {
      const auto call = engine::Http::Send(engine::Program(), engine::HttpRequest::Get(address + "/saved_data_manager/" + way));
      ASSERT_TRUE(play.WaitUntil([&] { return call->IsDone(); }, 60));
      EXPECT_EQ(call->Answer().body, R"({"status":"unauthenticated"})") << way;
    }
    UseServer("http://snapshots.example.org");
    LogIn(play, page, "secret & 50%41");
    EXPECT_TRUE(Shows(play, page, "Failed communicating with server."));
    EXPECT_FALSE(Controller::HasSessionToken());
  });
}

// Four bad downloads, one after another, must each end in a message, with the game's files
// untouched and the game still saving.
TEST_F(OnlineSnapshots, LeaveTheGameAsItIsWhenTheyAreDamaged) {
  Play([this](Driver& play, engine::Object& page) {
    const std::filesystem::path kept = folder / "data" / "Data" / "kept", archive = folder / "all.zip";
    engine::Files::Write(kept, "the only game");
    engine::Files::Write(kept.parent_path() / "xx_evil", "evil");
    ASSERT_TRUE(engine::Zip::Pack(folder / "data" / "Data", archive));
    const std::string bytes = *engine::Files::Read(archive);
    // Both replacements keep the length, four bytes for "only" and "oily", seven for "xx_evil" and
    // "../evil", so the sizes and offsets in the archive still fit. The half one lacks its end,
    // where a zip has its directory.
    const std::map<std::string, std::string> archives{{"/half", bytes.substr(0, bytes.size() / 2)},
                                                      {"/damaged", engine::Replace(bytes, "only", "oily")},
                                                      {"/outside", engine::Replace(bytes, "xx_evil", "../evil")}};
    const TestServer server([&](const TestServer::Request& request) {
      if (request.path == "/page") return TestServer::Answer{.body = "<html>", .headers = "Content-Type: text/html\r\n"};
      return TestServer::Answer{.body = archives.at(request.path), .headers = "Content-Type: application/zip\r\n"};
    });
    LogIn(play, page, "secret & 50%41");
    ASSERT_TRUE(Shows(play, page, "Authenticated successfully."));
    for (const char* one : {"/half", "/damaged", "/outside", "/page"}) {
      // The path serves as the snapshot's name, too, which is why the message is expected to quote
      // it, as in "Failed to load '/half'".
      Controller::LoadOnline({SnapshotStorageType::Online, 0, one, server.Url(one)});
      EXPECT_TRUE(Shows(play, page, one == std::string("/page") ? "Unknown content-type" : "Failed to load '" + std::string(one)));
    }
    EXPECT_EQ(engine::Files::Read(kept), "the only game");
    // A path with ".." would land beside the folder it is unpacked to, so the search covers all of
    // the test's folder. The planted "xx_evil" has another file name and doesn't count.
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) EXPECT_NE(entry.path().filename(), "evil");
    // Unlike a load that succeeds, a failed one leaves writing on, so the player's game goes on
    // being saved.
    EXPECT_TRUE(DataManager::IsWriting());
  });
}
