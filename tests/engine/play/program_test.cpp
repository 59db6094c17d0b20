/*
 * Runs the program as a whole: the order of work in a frame, pausing and quitting, what happens
 * when it is started twice, play by a script, and the check of content. Inside one process a
 * component writes notes, and the tests compare them with the expected order. Where two programs
 * are needed, the test forks; the child plays the first one, and pipes tell when a side is ready.
 * The content tests write small JSON files and read the complaints from the list that the fixture
 * keeps.
 */
#include <SDL2/SDL.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>

#include "engine/base/links.h"
#include "engine/base/stages.h"
#include "engine/play/content_check.h"
#include "engine/play/data_folder.h"
#include "engine/play/driver.h"
#include "support/world.h"

using namespace engine;

// Asks for a frame and hinges; the bell is a matter of taste.
struct Door : Component {
  struct Hinge {
    std::string metal;
    FIELDS(NEEDED(metal))
  };
  Ref<Object> frame;
  std::vector<Hinge> hinges;
  std::string bell;
  // A field marked NEEDED may be filled by a template or by whoever uses it; the check complains
  // only if the finished object lacks it.
  FIELDS(NEEDED(frame), NEEDED(hinges), bell)
};
REGISTER_COMPONENT(Door);

namespace {

// Notes what happens to it in a frame.
class Scribe : public Component {
 public:
  // Static, as the tests read it after MainLoop::Stop has taken the component away. It outlives a
  // test too, so the fixture clears it.
  static inline std::vector<std::string> notes;
  static void Note(const std::string& what) {
    // A repeat in a row is noted once, so a frame with two steps reads like a frame with one.
    if (notes.empty() || notes.back() != what) notes.push_back(what);
  }
  // Leaves one piece of work to each of three ways of waiting. The tween's call with no delay
  // still comes in this frame; the posted work opens the next one, and the routine goes on after
  // that frame's OnFrame and again after its OnLateFrame.
  void OnFirstRun() override {
    Note("first run");
    StartRoutine(Wait());
    Tweens::Call(*this, 0, [] { Note("tween"); });
    Tasks::OnMainThread([] { Note("posted work"); });
  }
  void OnPhysicsStep() override { Note("physics"), ++physicsSteps; }
  void OnFrame() override { Note("frame"); }
  void OnLateFrame() override { Note("late frame"); }
  void OnAppPaused(bool paused) override { Note(paused ? "paused" : "resumed"); }
  void OnAppQuit() override { Note(Scenes::Active().Find("friend") ? "quit with friend" : "quit alone"); }
  int physicsSteps = 0;

 private:
  Routine Wait() {
    co_await NextFrame();
    Note("routine");
    co_await EndOfFrame();
    Note("end of frame");
  }
};

class ProgramTest : public World {
 protected:
  ProgramTest() { Scribe::notes.clear(); }
  using Notes = std::vector<std::string>;
};

TEST_F(ProgramTest, AFrameRunsItsStagesInOrder) {
  Start();
  Object::Create("scribe").Add<Scribe>();
  Frames(1);
  EXPECT_EQ(Scribe::notes, (Notes{"first run", "frame", "tween", "late frame"}));
  Scribe::notes.clear();
  Frames(1);
  EXPECT_EQ(Scribe::notes, (Notes{"posted work", "physics", "frame", "routine", "late frame", "end of frame"}));
}

TEST_F(ProgramTest, GameTimeCanBeScaledAndPhysicsKeepsItsOwnStep) {
  Start();
  Scribe& scribe = Object::Create("scribe").Add<Scribe>();
  Frames(60);
  EXPECT_NEAR(scribe.physicsSteps, 50, 1);
  Time::SetScale(0.5f);
  Frames(60);
  // Half speed turns 60 frames into half a second of game time: 25 steps more, 75 in all. The step
  // stays at 0.02.
  EXPECT_NEAR(scribe.physicsSteps, 75, 1);
  EXPECT_NEAR(Time::Now(), 1.5, 1e-3);
  EXPECT_NEAR(Time::Unscaled(), 2, 1e-3);
}

TEST_F(ProgramTest, HiddenWindowPausesEverythingAndAClosedOneQuitsBeforeAnythingIsTornDown) {
  setenv("SDL_VIDEODRIVER", "offscreen", 1);  // a window that nobody sees
  ASSERT_TRUE(MainLoop::Start({.data = folder / "data", .content = folder / "content"}));
  Object::Create("friend");
  Object::Create("scribe").Add<Scribe>();
  Frames(3);
  SDL_Event event{};
  event.type = SDL_WINDOWEVENT;
  event.window.event = SDL_WINDOWEVENT_HIDDEN;
  SDL_PushEvent(&event);
  Frames(1);
  const auto frame = Time::Frame();
  Scribe::notes.clear();
  Frames(2);
  EXPECT_EQ(Time::Frame(), frame);
  event.window.event = SDL_WINDOWEVENT_SHOWN;
  SDL_PushEvent(&event);
  Frames(2);
  // The notes were cleared after the pause was told, so finding this in front also shows that
  // nothing was noted while the window was hidden.
  EXPECT_EQ(Scribe::notes.front(), "resumed");
  EXPECT_GT(Time::Frame(), frame);
  event.type = SDL_QUIT;
  SDL_PushEvent(&event);
  EXPECT_FALSE(MainLoop::Frame());
  MainLoop::Stop();
  EXPECT_EQ(Scribe::notes.back(), "quit with friend");
}

TEST_F(ProgramTest, ALinkReachesTheGameThatRunsAlready) {
  const ProgramOptions options{.headless = true, .draw = false, .seconds = 1e6, .data = folder / "data", .content = folder / "content"};
  int playing[2];
  ASSERT_EQ(pipe(playing), 0);
  const pid_t first = fork();
  if (first == 0) {
    static bool isHeard = false;
    static int tell = playing[1];
    Links::onLink.Add(Program(), [](const std::string& link) { isHeard = link == "pets://hat", Platform::Quit(); });
    // Writes one byte in the first frame, when the game surely runs, and then only sleeps; the
    // parent waits for it before it starts the second program. The exchange leaves -1, so nothing
    // is written twice.
    JoinStage(Stage::Frames, 5, [] {
      if (tell >= 0 && write(std::exchange(tell, -1), "x", 1) != 1) _exit(3);
      usleep(1000);
    });
    MainLoop::Run(options);
    // _exit keeps the child from going on with the other tests. The code carries the result: 0 if
    // the link was heard, 2 if not.
    _exit(isHeard ? 0 : 2);
  }
  char said = 0;
  ASSERT_EQ(read(playing[0], &said, 1), 1);
  Links::openedWith = "pets://hat";
  EXPECT_EQ(MainLoop::Run(options), 0);
  Links::openedWith.clear();
  int how = -1;
  waitpid(first, &how, 0);
  EXPECT_EQ(how, 0);
  EXPECT_FALSE(std::filesystem::exists(folder / "data-link"));
}

TEST_F(ProgramTest, ASystemThatEndsTheProgramGetsAnOrderlyQuit) {
  static bool isStarted = false;
  JoinStage(Stage::Frames, 5, [] {
    if (!std::exchange(isStarted, true)) Object::Create("friend"), Object::Create("scribe").Add<Scribe>();
    else raise(SIGTERM);
  });
  EXPECT_EQ(MainLoop::Run({.headless = true, .draw = false, .data = folder / "data", .content = folder / "content"}), 0);
  EXPECT_EQ(Scribe::notes.back(), "quit with friend");
}

TEST_F(ProgramTest, ASecondOneOnTheSameDataFolderEndsAtOnce) {
  const ProgramOptions options{.headless = true, .draw = false, .seconds = 0.1, .data = folder / "data", .content = folder / "content"};
  int playing[2], over[2];
  ASSERT_TRUE(pipe(playing) == 0 && pipe(over) == 0);
  const pid_t first = fork();
  if (first == 0) {
    Files::SetFolders(options.data, options.content);
    // Claims the folder, says so, and holds it until the parent has tried in vain. _exit runs none
    // of the program's clean-up, so the end of the process alone has to free the folder.
    char said = DataFolder::Claim();
    if (write(playing[1], &said, 1) != 1 || read(over[0], &said, 1) != 1) _exit(1);
    _exit(0);
  }
  char said = 0;
  ASSERT_EQ(read(playing[0], &said, 1), 1);
  EXPECT_EQ(MainLoop::Run(options), 1);
  EXPECT_EQ(write(over[1], &said, 1), 1);
  waitpid(first, nullptr, 0);
  EXPECT_EQ(MainLoop::Run(options), 0) << "the first one has ended";
}

TEST_F(ProgramTest, ARunWithoutAFolderLeavesNothing) {
  ASSERT_TRUE(MainLoop::Start({.headless = true, .draw = false, .seed = 1, .content = folder / "content"}));
  const std::filesystem::path used = Files::Persistent();
  EXPECT_TRUE(Files::Write(used / "save", "x"));
  MainLoop::Stop();
  EXPECT_FALSE(std::filesystem::exists(used));
}

TEST_F(ProgramTest, TheDriverPlaysWhatIsOnTheScreen) {
  Write("scenes/play.json", R"({ "objects": [
    { "name": "Camera", "tag": "MainCamera", "position": [0, 0, -10], "components": { "Camera": { "orthographic": true } } },
    { "name": "Canvas", "components": { "Canvas": {} }, "children": [
      { "name": "Button", "components": { "Rectangle": { "position": [300, 200], "size": [100, 100] }, "Image": {},
          "Button": { "onClick": [ { "on": "/Ball", "call": "SetActive", "with": true } ] } } } ] },
    { "name": "Ball", "active": false, "position": [2, 1, 0], "components": { "Collider": {} } } ] })");
  Driver play({.draw = false, .scene = "play", .seed = 1, .data = folder / "data", .content = folder / "content"});
  play.TapAt({10, 10});
  EXPECT_FALSE(play.Find("Ball")->IsActive());
  play.Tap("Button");
  EXPECT_TRUE(play.WaitUntil([&] { return play.Find("Ball")->IsActive(); }, 0.1f));
  // The middle of the picture is (960, 540) and a unit is 108 pixels, so 2 to the right and 1 up
  // add 216 and 108.
  EXPECT_EQ(play.ScreenPlace("Ball"), Vec2(960 + 216, 540 + 108));
  EXPECT_THROW(play.Tap("Cat"), std::runtime_error);
  const double before = Time::Now();
  EXPECT_FALSE(play.WaitUntil([] { return false; }, 0.5f));
  EXPECT_NEAR(Time::Now() - before, 0.5, 0.02);
}

TEST_F(ProgramTest, TheContentCheckFindsEveryBrokenReference) {
  const ProgramOptions options{.content = folder / "content"};
  Write("scenes/good.json", R"({ "objects": [ { "name": "a", "template": "used" }, { "name": "b" } ] })");
  Write("templates/used.json", R"({ "components": { "BoneFollower": { "bone": "x" } } })");
  Write("templates/alone.json", R"({ "components": { "Collider": { "shape": "Sphere" } } })");
  EXPECT_EQ(CheckContent(options), 0);
  Write("templates/alone.json", R"({ "components": { "Collider": { "shape": "Cone" } } })");
  Write("tables/Unheard/of.json", "{}");
  // The answer is not the number of complaints: there are two here. The template is complained
  // about although no scene uses it.
  EXPECT_EQ(CheckContent(options), 1);
  EXPECT_EQ(problems, (Notes{"templates/alone.json: /alone Collider.shape: unknown value \"Cone\" of Collider::Shape",
                             "tables/Unheard/of.json: nothing in the program reads this table"}));
}

// In the first round the door template lacks its frame, but the scene and the outer template each
// add one. In the second the scene replaces the hinges by one without metal and gives no frame; in
// the outer template null and an empty list count as left out. The unfinished door template is
// never reported on its own, only through its user.
TEST_F(ProgramTest, TheContentCheckAsksWholeObjectsForWhatTheyNeed) {
  Write("templates/door.json", R"({ "components": { "Door": { "hinges": [ { "metal": "iron" } ] } } })");
  Write("templates/outer.json", R"({ "template": "door", "components": { "Door": { "frame": "/House" } } })");
  Write("scenes/good.json", R"({ "objects": [ { "name": "a", "template": "door", "components": { "Door": { "frame": "." } } } ] })");
  const ProgramOptions options{.content = folder / "content"};
  EXPECT_EQ(CheckContent(options), 0) << "the scene completes the first template; the second leads into a scene";
  Write("scenes/good.json", R"({ "objects": [ { "name": "a", "template": "door", "components": { "Door": { "hinges": [ {} ] } } } ] })");
  Write("templates/outer.json", R"({ "components": { "Door": { "frame": null, "hinges": [] } } })");
  EXPECT_EQ(CheckContent(options), 1);
  EXPECT_EQ(problems, (Notes{"scenes/good.json (door): /a Door.frame: this is needed, and left out",
                             "scenes/good.json (door): /a Door.hinges[0].metal: this is needed, and left out",
                             "templates/outer.json: /outer Door.frame: this is needed, and left out",
                             "templates/outer.json: /outer Door.hinges: this is needed, and left out"}));
}

}  // namespace
