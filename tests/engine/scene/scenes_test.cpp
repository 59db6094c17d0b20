/*
 * Writes scene and template files, starts the engine on them and checks the objects, references,
 * events and reported problems that come out. Loading reads a file, applies templates and the
 * changes made to them, and sets fields and references before hooks run. Tellers named in the
 * files record their hooks in told, and World collects complaints in problems, so a test can
 * compare both as exact lists. Since the files have to exist first, a test calls Write before
 * Start.
 */
#include "teller.h"

namespace {
class Silent : public engine::Component {};  // without fields
REGISTER_COMPONENT(Silent);

class Early : public engine::Component {
 public:
  // Used in OnCreated without a check, so it works only if references from the file are resolved
  // before the first hook.
  engine::Ref<engine::Object> friendly;
  FIELDS(friendly)
  void OnCreated() override { engine::told.push_back("early, with " + friendly->Name()); }
};
// Puts Early before the Tellers, although the scene file lists a Teller on an earlier object and
// ahead of it on the same one.
REGISTER_COMPONENT(Early).Priority(-1);
}  // namespace

namespace Leap {
struct Level : engine::Component {
  void Go() { engine::told.push_back("leap"); }
};
REGISTER_COMPONENT(Level).Operation("Go", &Level::Go);
}  // namespace Leap

namespace Throw {
struct Level : engine::Component {
  void Go() { engine::told.push_back("throw"); }
};
// The second Level with a Go: the short name now fits two classes, and just the name with its
// namespace decides.
REGISTER_COMPONENT(Level).Operation("Go", &Level::Go);
struct Arm : engine::Component {
  int strength = 1, length = 1;
  FIELDS(strength, length)
};
REGISTER_COMPONENT(Arm);
}  // namespace Throw

// Registered here and not in teller.h, which other test files include too. Scene files can then
// name it simply "Teller".
REGISTER_COMPONENT(engine::Teller).Operation("Say", &engine::Teller::Say);

using namespace engine;

namespace {

class SceneFiles : public World {
 protected:
  SceneFiles() { told.clear(); }
  // The active scene must hold an object of this name with a Teller; kept objects are in
  // Scenes::Persistent() instead.
  static Teller& Find(const std::string& name) { return *Scenes::Active().Find(name)->Get<Teller>(); }
};

TEST_F(SceneFiles, AChangeOfSceneEndsTheOldOneBeforeTheNewOneIsCreated) {
  Write("scenes/one.json",
        R"({ "objects": [ { "name": "a", "components": { "Teller": {} } }, { "name": "b", "components": { "Teller": {} } } ] })");
  Write("scenes/two.json", R"({ "objects": [ { "name": "c", "components": { "Teller": {} }, "children": [
      { "name": "off", "active": false, "components": { "Teller": {} } }, { "name": "d", "components": { "Teller": {} } } ] } ] })");
  Start("one");
  EXPECT_EQ(Scenes::Active().Name(), "one");
  EXPECT_EQ(Told(), (Lines{"a created", "b created", "a enabled", "b enabled", "a first run", "b first run"}));

  Find("b").object().KeepAcrossScenes();
  // Load only asks for the change: "asked" is told before anything ends. During a's disabled hook
  // the old scene is still the active one, and what is created there must not turn up in the new
  // one.
  Find("a").also = [](Teller&, const std::string& hook) {
    if (hook == "frame") Scenes::Load("two"), told.push_back("asked");
    if (hook == "disabled")
      told.push_back("still in " + Scenes::Active().Name() + (Scenes::Active().Find("a") ? ", a is there" : "")), Object::Create("late");
  };
  // Has to outlive MainLoop::Stop() below for the last "unloaded" to be told.
  Tracked listener;
  Scenes::onUnloaded.Add(listener, [] { told.push_back("unloaded"); });
  Scenes::onLoaded.Add(listener, [](Scene& scene, bool) { told.push_back("loaded " + scene.Name()); });
  Frames(2);
  // b is missing because it is kept, and "off" because the file hides it. The first runs come
  // after "loaded two", so a listener of onLoaded acts before them.
  EXPECT_EQ(Told(), (Lines{"asked", "a disabled", "still in one, a is there", "a ended", "unloaded", "c created", "d created", "c enabled",
                           "d enabled", "loaded two", "c first run", "d first run"}));
  EXPECT_EQ(Scenes::Active().Find("late"), nullptr);
  EXPECT_TRUE(Scenes::Persistent().Find("b")->IsKeptAcrossScenes());
  EXPECT_TRUE(problems.empty()) << problems[0];

  // A scene without a file costs one problem, and the current scene stays.
  Scenes::Load("nowhere");
  Frames();
  EXPECT_EQ(Scenes::Active().Name(), "two");
  EXPECT_EQ(problems.size(), 1u);
  MainLoop::Stop();
  // All are told of the quit before the first is disabled. Then the scene ends, and the kept b
  // goes last, after "unloaded".
  EXPECT_EQ(Told(),
            (Lines{"b quit", "c quit", "d quit", "c disabled", "d disabled", "c ended", "d ended", "unloaded", "b disabled", "b ended"}));
}

TEST_F(SceneFiles, FieldsAreInPlaceBeforeAnyHookAndPrioritiesComeBeforeTheOrderOfTheFile) {
  Write("scenes/s.json", R"({ "objects": [ { "name": "a", "components": { "Teller": {} } },
      { "name": "b", "components": { "Teller": {}, "Early": { "friendly": "c" } } }, { "name": "c" } ] })");
  Start("s");
  // c stands last in the file, yet the hook on b already knows its name.
  EXPECT_EQ(Told(), (Lines{"early, with c", "a created", "b created", "a enabled", "b enabled", "a first run", "b first run"}));
}

TEST_F(SceneFiles, ABackgroundLoadWaitsAtNineTenthsUntilItIsAllowed) {
  Write("scenes/one.json", R"({ "objects": [] })");
  std::string objects;
  // Each piece ends with a comma, so the list needs the object "last" to close it.
  for (int i = 0; i < 500; ++i) objects += R"({ "name": "x", "components": { "Teller": {} } },)";
  Write("scenes/big.json", R"({ "objects": [)" + objects + R"({ "name": "last", "components": { "Silent": {} } }] })");
  Start("one");
  const auto load = Scenes::LoadInBackground("big");
  EXPECT_EQ(load->Progress(), 0);
  Frames();
  // One frame creates just a part of the 501 objects. After 20 more the load stands at exactly 0.9
  // and stays there.
  EXPECT_GT(load->Progress(), 0);
  EXPECT_LT(load->Progress(), 0.9f);
  Frames(20);
  EXPECT_EQ(load->Progress(), 0.9f);
  EXPECT_EQ(Scenes::Active().Name(), "one");
  EXPECT_EQ(Told(), Lines{}) << "no hook before the scene is activated";
  load->AllowActivation(true);
  // Permission alone changes nothing; the switch comes with the next frame.
  EXPECT_FALSE(load->IsDone());
  Frames();
  EXPECT_TRUE(load->IsDone());
  EXPECT_EQ(Scenes::Active().Name(), "big");
  // 500 Tellers with created, enabled and first run each make 1500 lines; Silent adds none.
  EXPECT_EQ(Told().size(), 1500u);
  // The returned handle is dropped at once, so the load must go on without it.
  Scenes::LoadInBackground("one")->AllowActivation(true);  // nobody keeps it
  Frames(2);
  EXPECT_EQ(Scenes::Active().Name(), "one");
}

TEST_F(SceneFiles, TemplatesAreChangedInPlaceAndReferencesFindTheirWay) {
  Write("templates/bowl.json", R"({ "tag": "food",  // everything may be changed by who uses it
      "components": { "Teller": { "word": "yum", "other": "water" } },
      "children": [ { "name": "water", "position": [1, 2, 3] }, { "name": "lid" } ] })");
  // A name or path is searched for, a leading "/" starts at the top of the scene, "." is the
  // object itself and ".." its parent. The components of nose are a list because an object of
  // names couldn't hold two Tellers.
  Write("scenes/room.json", R"({ "objects": [
      { "name": "shelf", "children": [
        { "name": "mine", "template": "bowl", "layer": "Room", "components": { "Teller": { "other": "dog/nose" } },
          "children": [ { "name": "lid", "active": false }, { "name": "spoon", "new": true, "components": { "Teller": { "other": ".." } } } ] } ] },
      { "name": "dog", "scale": 2, "children": [ { "name": "nose", "components": [
          { "type": "Teller", "other": "/shelf/mine/water" }, { "type": "Teller", "enabled": false, "other": "." } ] } ] } ] })");
  Start("room");
  Scene& scene = Scenes::Active();
  Object& bowl = *scene.Find("mine");
  EXPECT_EQ(bowl.Tag(), "food");
  EXPECT_EQ(bowl.Layer(), Layers::Named("Room"));
  EXPECT_EQ(bowl.ChildCount(), 3);
  EXPECT_FALSE(bowl.Find("lid")->IsActive());
  EXPECT_EQ(bowl.Find("water")->LocalPosition(), Vec3(1, 2, 3));
  // The scene changes just "other" of this Teller, so the template's word remains.
  EXPECT_EQ(Find("mine").word, "yum");
  EXPECT_EQ(Find("mine").other, scene.Find("/dog/nose"));
  EXPECT_EQ(Find("spoon").other, &bowl);
  const auto both = scene.Find("nose")->GetAll<Teller>();
  EXPECT_EQ(both[0]->other, bowl.Find("water"));
  EXPECT_EQ(both[1]->other, scene.Find("nose"));
  EXPECT_FALSE(both[1]->IsRunning());

  Told();
  const Vec3 place(7, 0, 0);
  Object* made = Templates::Make("bowl", &bowl, &place);
  EXPECT_EQ(Told(), (Lines{"bowl created", "bowl enabled"}));
  EXPECT_EQ(made->LocalPosition(), place);
  // The new bowl lies inside one that has a "water" too, and its reference must still lead to its
  // own.
  EXPECT_EQ(made->Get<Teller>()->other, made->Find("water"));
  EXPECT_TRUE(problems.empty()) << problems[0];
}

TEST_F(SceneFiles, EventsCallOperationsWithTheirFixedArgumentOrTheEventsValueAndClonesCallTheirOwn) {
  // Without "with" the listener gets the value of the event. "call" can name an operation alone or
  // together with its component, and SetActive works on the object itself.
  Write("scenes/s.json", R"({ "objects": [ { "name": "pad", "children": [
      { "name": "button", "components": { "Teller": { "onCalled": [
          { "on": "lamp", "call": "Say", "with": 5 }, { "on": "lamp", "call": "Teller.Say" }, { "on": "lamp", "call": "SetActive", "with": false },
          { "on": "/far", "call": "Say" } ] } } },
      { "name": "lamp", "components": { "Teller": { "word": "on" } } } ] },
      { "name": "far", "components": { "Teller": {} } } ] })");
  Start("s");
  Object& copy = Object::Clone(*Scenes::Active().Find("pad"));
  Told();
  // The new name tells the copy's lamp from the original in the lines below. "/far" lies outside
  // the cloned pad, so both buttons call the same one.
  copy.Find("lamp")->SetName("copied lamp");
  copy.Find("button")->Get<Teller>()->onCalled(7);
  EXPECT_EQ(Told(), (Lines{"copied lamp says on5", "copied lamp says on7", "copied lamp disabled", "far says 7"}));
  EXPECT_TRUE(Scenes::Active().Find("lamp")->IsActive());
  // A listener whose target has ended is passed over; the others are still called.
  Scenes::Active().Find("far")->Destroy();
  Find("button").onCalled(8);
  EXPECT_EQ(Told(), (Lines{"lamp says on5", "lamp says on8", "lamp disabled"}));
  // Only queued here: nothing is told until the main thread's tasks are drained. The text "3" does
  // not become a number for Say, which gets 0.
  Native::Deliver("lamp", "Say", "3");
  EXPECT_EQ(Told(), Lines{});
  Tasks::DrainMainThread();
  EXPECT_EQ(Told(), (Lines{"lamp says on0"}));
}

TEST_F(SceneFiles, EachProblemOfAFileIsNamedWithItsPlaceAndTheRestIsLoaded) {
  Write("scenes/s.json", R"({ "objects": [
      { "name": "a", "components": { "Nothing": {}, "Teller": { "word": 3, "othr": "b", "other": "c", "onCalled": [ { "on": "b", "call": "Sing" } ] } } },
      { "name": "b", "size": 3, "template": "none" },
      { "name": "ok", "components": { "Teller": { "word": "fine" } } } ] })");
  Start("s");
  EXPECT_EQ(Find("ok").word, "fine");
  // The order counts as well. Problems with the structure of all objects come first, so /b.size
  // stands before /a Teller.word; fields and references follow, and unknown fields come last.
  const Lines expected{"templates/none.json: the file is missing or cannot be read",
                       "scenes/s.json: b: there is no usable template \"none\"",
                       "scenes/s.json: /a.components: there is no component \"Nothing\"",
                       "scenes/s.json: /b.size: objects have no such value",
                       "scenes/s.json: /a Teller.word: expected a text",
                       "scenes/s.json: /a Teller.other: there is no object \"c\"",
                       "scenes/s.json: /a Teller.onCalled: /b has no operation \"Sing\"",
                       "scenes/s.json: /a Teller: there is no field \"othr\""};
  EXPECT_EQ(problems, expected);
}

TEST_F(SceneFiles, AChangeOfAChildThatTheTemplateDoesNotHaveIsNamed) {
  Write("templates/bowl.json", R"({ "children": [ { "name": "water", "children": [ { "name": "fish" } ] }, { "name": "lid" } ] })");
  // fisch is reported because water has children in the template and none is called that. lid has
  // none there, so its two new ones pass without "new". An object with its own "template", like
  // made, needs no "new" either, but its children are checked against that template.
  Write("scenes/s.json", R"({ "objects": [ { "name": "mine", "template": "bowl", "children": [
      { "name": "water", "tag": "wet", "children": [ { "name": "fish", "tag": "red" }, { "name": "fisch", "position": [1, 0, 0] } ] },
      { "name": "lid", "children": [ { "name": "placed", "position": [1, 0, 0] }, { "name": "drawn", "components": { "Rectangle": {} } } ] },
      { "name": "made", "template": "bowl", "children": [ { "name": "watr" } ] },
      { "name": "said", "new": true, "children": [ { "name": "inside" } ] } ] } ] })");
  Start("s");
  EXPECT_EQ(problems, (Lines{"scenes/s.json: mine: water has no child fisch to change; a new one says \"new\": true",
                             "scenes/s.json: made: made has no child watr to change; a new one says \"new\": true"}));
}

TEST_F(SceneFiles, AChangeFindsItsComponentWithAndWithoutNamespaces) {
  Write("templates/thrower.json", R"({ "components": { "Throw::Arm": { "strength": 2, "length": 3 } } })");
  // The short name must find the Throw::Arm of the template and change it, not add a second one:
  // strength becomes 5 and length stays 3.
  Write("scenes/s.json", R"({ "objects": [ { "name": "a", "template": "thrower", "components": { "Arm": { "strength": 5 } } } ] })");
  Start("s");
  const auto arms = Scenes::Active().Find("a")->GetAll<Throw::Arm>();
  ASSERT_EQ(arms.size(), 1u);
  EXPECT_EQ(arms[0]->strength, 5);
  EXPECT_EQ(arms[0]->length, 3);
}

TEST_F(SceneFiles, ClassesOfTheSameNameAreToldApartByTheirNamespaces) {
  Write("scenes/s.json", R"({ "objects": [
      { "name": "a", "components": { "Leap::Level": {}, "Throw::Level": {}, "Level": {} } },
      { "name": "b", "components": { "Teller": { "onCalled": [ { "on": "a", "call": "Throw::Level.Go" } ] } } } ] })");
  Start("s");
  // Just the ambiguous entry is dropped; the two with full names are created.
  EXPECT_EQ(problems, Lines{"scenes/s.json: /a.components: \"Level\" can be any of Leap::Level, Throw::Level"});
  Told();
  // Go takes no argument, so the event's value is left out.
  Find("b").onCalled(1);
  EXPECT_EQ(Told(), Lines{"throw"});
}

TEST_F(SceneFiles, ADamagedFileLeavesTheSceneThatIsThere) {
  Write("scenes/good.json", R"({ "objects": [ { "name": "a" } ] })");
  Write("scenes/cut.json", R"({ "objects": [ { "name": "a" )");
  Start("good");
  Scenes::Load("cut");
  Frames(2);
  EXPECT_EQ(Scenes::Active().Name(), "good");
  ASSERT_EQ(problems.size(), 1u);
  // Just the file name is compared, not the wording of the parse error after it.
  EXPECT_TRUE(problems[0].starts_with("scenes/cut.json: ")) << problems[0];
}

}  // namespace
