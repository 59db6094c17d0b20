// Presses as a child makes them, against elements that write down what they get.

#include <SDL_events.h>

#include "engine/base/stage_list.h"
#include "engine/input/devices.h"
#include "support/interface.h"
#include "support/long_frame.h"

namespace engine {
namespace {

std::vector<std::string> told;
// Hands over the events since the last call, joined by commas, and empties the list, so each check
// sees just what is new. Some tests call it merely to drop what came before.
std::string Told() {
  std::string all;
  for (const std::string& one : std::exchange(told, {})) all += (all.empty() ? "" : ", ") + one;
  return all;
}

// Parts of an element that listen to some of the events.
struct Presses : Component {
  void OnPointerDown(PointerEvent&) override { told.push_back(Name() + " down"); }
  void OnPointerUp(PointerEvent&) override { told.push_back(Name() + " up"); }
};
struct Clicks : Component {
  void OnPointerClick(PointerEvent&) override { told.push_back(Name() + " click"); }
};
struct Hovers : Component {
  void OnPointerEnter(PointerEvent&) override { told.push_back(Name() + " enter"); }
  void OnPointerExit(PointerEvent&) override { told.push_back(Name() + " exit"); }
};
struct Drags : Component {
  void OnPotentialDrag(PointerEvent&) override { told.push_back(Name() + " potential"); }
  void OnBeginDrag(PointerEvent&) override { told.push_back(Name() + " begin"); }
  void OnDrag(PointerEvent& event) override {
    told.push_back(Name() + " drag");
    moved += event.delta;
  }
  void OnEndDrag(PointerEvent&) override { told.push_back(Name() + " end"); }
  Vec2 moved{0, 0};
};

class PointerTest : public InterfaceTest {
 protected:
  // The list is global and would carry a former test's leftovers into this one.
  PointerTest() { told.clear(); }
  // Fixes the size at 200 by 200: an element at 500, 500 reaches from 400 to 600 both ways.
  Object& Element(std::string name, Vec2 middle, Object* parent = nullptr) {
    return InterfaceTest::Element(std::move(name), middle, {200, 200}, parent);
  }
};

TEST_F(PointerTest, APressGoesThroughItsStepsInOrder) {
  Object& toy = Element("toy", {500, 500});
  toy.Add<Presses>(), toy.Add<Clicks>(), toy.Add<Hovers>();
  Drags& drags = toy.Add<Drags>();
  Frames();
  Press({500, 500});
  EXPECT_EQ(Told(), "toy enter, toy down, toy potential");
  Move({505, 500});
  EXPECT_EQ(Told(), "") << "a trembling finger drags nothing";
  Move({530, 520});
  EXPECT_EQ(Told(), "toy begin, toy drag");
  Frames(3);
  EXPECT_EQ(Told(), "") << "a resting finger repeats nothing";
  // The first drag brought the whole way from the press, 30, 20; this step adds 10, 0, which makes
  // 40, 20. The finger is still over the toy, so the drag does not cost it the click.
  Move({540, 520});
  Lift({540, 520});
  EXPECT_EQ(Told(), "toy drag, toy end, toy up, toy click");
  EXPECT_EQ(drags.moved, Vec2(40, 20)) << "the movement before the drag began is not lost";
}

TEST_F(PointerTest, UpGoesWhereDownWentAndAClickNeedsBoth) {
  Object& one = Element("one", {500, 500});
  one.Add<Presses>(), one.Add<Clicks>(), one.Add<Hovers>();
  Object& two = Element("two", {900, 500});
  two.Add<Presses>(), two.Add<Clicks>(), two.Add<Hovers>();
  Press({500, 500});
  Move({900, 500});
  EXPECT_EQ(Told(), "one enter, one down, one exit, two enter");
  // The finger is over two, but two was not pressed: one gets the up, and nobody gets a click.
  Lift({900, 500});
  EXPECT_EQ(Told(), "one up");
}

TEST_F(PointerTest, AHiddenObjectIsLetGoAtOnce) {
  Object& toy = Element("toy", {500, 500});
  toy.Add<Presses>(), toy.Add<Clicks>(), toy.Add<Drags>();
  Press({500, 500});
  Move({560, 500});
  Told();
  // Hiding ends the drag before the press and gives no click. The finger stays down, yet its later
  // move and lift reach the toy no more.
  toy.SetActive(false);
  Frames();
  EXPECT_EQ(Told(), "toy end, toy up");
  toy.SetActive(true);
  Move({600, 500});
  Lift({560, 500});
  EXPECT_EQ(Told(), "") << "shown again it is not in the hand again";
}

TEST_F(PointerTest, LosingTheWindowReleasesEverything) {
  Object& toy = Element("toy", {500, 500});
  toy.Add<Presses>(), toy.Add<Clicks>();
  Press({500, 500});
  EXPECT_TRUE(Pointer::IsDown());
  Told();
  Devices::Add({DeviceEvent::ReleaseAll});
  Frames();
  EXPECT_EQ(Told(), "toy up");
  EXPECT_FALSE(Pointer::IsDown());
  Lift({500, 500});
  EXPECT_EQ(Told(), "");
}

TEST_F(PointerTest, EventsClimbToTheNearestObjectThatHandlesThem) {
  Object& panel = Element("panel", {500, 500});
  panel.Add<Clicks>(), panel.Add<Presses>();
  Object& button = Element("button", {500, 500}, &panel);
  button.Add<Clicks>(), button.Add<Clicks>();
  Element("picture", {500, 500}, &button);
  // The picture on top listens to nothing, and each event climbs by itself: down and up pass the
  // button, which has no Presses, and end at the panel; the click stops at the button, where both
  // Clicks hear it.
  Tap({500, 500});
  EXPECT_EQ(Told(), "panel down, panel up, button click, button click");
  // The other Clicks still listens, so the button goes on handling the click and it does not climb
  // to the panel.
  button.Get<Clicks>()->SetEnabled(false);
  Tap({500, 500});
  EXPECT_EQ(Told(), "panel down, panel up, button click") << "what is switched off hears nothing";
}

TEST_F(PointerTest, HandlersMayEndTheirOwnObject) {
  struct EndsItself : Component {
    void OnPointerDown(PointerEvent&) override {
      if (atDown) object().DestroyNow();
    }
    void OnPointerClick(PointerEvent&) override { object().Destroy(); }
    bool atDown = false;
  };
  for (const bool atDown : {false, true}) {
    Object& toy = Element("toy", {500, 500});
    // Added first, it hears an event before the others. In the first round the click destroys the
    // object, and Clicks is told nothing; in the second the object is gone during the down, before
    // Presses hears of it.
    toy.Add<EndsItself>().atDown = atDown;
    toy.Add<Presses>(), toy.Add<Clicks>(), toy.Add<Drags>();
    const Ref<Object> watched = toy;
    Frames();
    Tap({500, 500});
    EXPECT_FALSE(watched);
    EXPECT_EQ(Told(), atDown ? "" : "toy down, toy potential, toy up");
  }
}

TEST_F(PointerTest, AnExceptionInOneHandlerStopsNoOther) {
  struct Throws : Component {
    void OnPointerDown(PointerEvent&) override { throw std::runtime_error("oops"); }
  };
  Object& toy = Element("toy", {500, 500});
  toy.Add<Throws>(), toy.Add<Presses>();
  Tap({500, 500});
  EXPECT_EQ(Told(), "toy down, toy up");
}

TEST_F(PointerTest, SeveralFingersPressSeveralThings) {
  Element("left", {300, 500}).Add<Presses>();
  Element("right", {900, 500}).Add<Presses>();
  Press({300, 500}, 0);
  Press({900, 500}, 1);
  EXPECT_EQ(Pointer::TouchCount(), 2);
  EXPECT_EQ(Pointer::Event().position, Vec2(300, 500)) << "the first finger is the pointer";
  Lift({300, 500}, 0);
  Lift({900, 500}, 1);
  EXPECT_EQ(Told(), "left down, right down, left up, right up");
  EXPECT_EQ(Pointer::TouchCount(), 0);
}

TEST_F(PointerTest, APressAndReleaseWithinOneFrameIsATap) {
  Element("toy", {500, 500}).Add<Clicks>();
  // No frame runs between the two, so the press has to be kept until the frame that handles both.
  InjectPointer(0, {500, 500}, true);
  InjectPointer(0, {500, 500}, false);
  Frames();
  EXPECT_EQ(Told(), "toy click");
  ASSERT_EQ(Pointer::Touches().size(), 1u) << "whoever looks only once a frame sees it too";
  EXPECT_TRUE(Pointer::Touches()[0].began && Pointer::Touches()[0].ended);
}

TEST_F(PointerTest, OnAButtonAFingerMayRoamButInAListItOnlySlips) {
  Element("button", {300, 500}).Add<Clicks>();
  Object& list = Element("list", {900, 500});
  list.Add<Drags>();
  Element("card", {900, 500}, &list).Add<Clicks>();
  // Finger 1 stays down through all the rounds, 140 pixels from where it began; that must not
  // count against finger 0.
  Press({960, 900}, 1);  // a thumb that has slipped and rests
  Move({1100, 900}, 1);
  for (const Vec2 place : {Vec2(300, 500), Vec2(900, 500)})
    for (const float way : {40.0f, 80.0f}) {  // of a screen 1080 high
      Press(place);
      Frames(60);
      // There and back, so the lift is where the press was and the farthest point alone can cost
      // the click. The button clicks after both ways; the card in the list does after 40 but not
      // after 80.
      Move(place + Vec2(way, 0));
      Move(place);
      Told();
      Lift(place);
      const std::string heard = Told();
      EXPECT_EQ(heard.ends_with("click"), place.x < 600 || way < 50) << place.x << ", " << way << ": " << heard;
    }
  Lift({1100, 900}, 1);
}

TEST_F(PointerTest, AFingerIsAsFastAsItWasOfLateAtAnyFrameRate) {
  const auto flick = [&](int frames, int restsFor) {  // 600 pixels in 0.2 seconds
    Press({300, 500});
    for (int i = 1; i <= 12; ++i) {
      InjectPointer(0, {300 + i * 50, 500}, true);
      // The steps are a sixtieth of a second apart, and `frames` of them share one long frame. The
      // counts tried divide 12, so no step is left over: with 6 there are two frames of 0.1
      // seconds, and still 600 / 0.2 = 3000.
      if (i % frames == 0) LongFrame(frames / 60.0);
    }
    Frames(restsFor);
    Lift({900, 500});
    return Pointer::Event().speed.x;
  };
  for (const int frames : {1, 2, 4, 6}) EXPECT_NEAR(flick(frames, 0), 3000, 10) << frames;
  EXPECT_EQ(flick(1, 12), 0) << "it rested before it was lifted";
}

// --- what lies on top --------------------------------------------------------------------------------

TEST_F(PointerTest, WhatIsSeenOnTopIsTouched) {
  // Moves the pointer without pressing. The frame before lets a changed order take effect, the one
  // after finds the target.
  const auto touched = [&] {
    Frames();
    InjectPointer(0, {500, 500}, false);
    Frames();
    return Pointer::Event().target ? Pointer::Event().target->Name() : "";
  };
  Object& under = Element("under", {500, 500});
  Object& over = Element("over", {500, 500});
  EXPECT_EQ(touched(), "over");
  over.MoveToFirst();
  EXPECT_EQ(touched(), "under");
  // Popups hangs below under, which over covers; the order 5 of its own canvas lifts it above
  // both.
  Object& popups = Object::Create("Popups", &under);
  popups.Add<Canvas>().order = 5;
  Element("popup", {500, 500}, &popups);
  over.MoveToLast();
  EXPECT_EQ(touched(), "popup") << "a nested canvas has an order of its own";
  // The group speaks for the popup inside it too, so the hit falls through to over.
  popups.Add<Group>().catchesHits = false;
  EXPECT_EQ(touched(), "over");
  over.Get<Image>()->catchesHits = false;
  EXPECT_EQ(touched(), "under");
  under.Add<Group>().catchesHits = false;
  EXPECT_EQ(touched(), "");
}

TEST_F(PointerTest, WhatAMaskCutsOffCannotBeTouched) {
  Object& window = Element("window", {500, 500});
  window.Add<RectangleMask>();
  // The window shows x 400 to 600 and the item spans 600 to 800, so at first none of it is seen.
  Element("item", {700, 500}, &window).Add<Clicks>();
  Frames();
  Tap({620, 500});
  EXPECT_EQ(Told(), "");
  Tap({599, 500});
  EXPECT_EQ(Told(), "") << "the item begins at 600";
  window.SetPosition({600, 500, 0});
  Frames();
  Tap({699, 500});
  EXPECT_EQ(Told(), "") << "it moved along with the window";
  // A place in the world, not in the window: the item now spans 550 to 750, and the window, at 500
  // to 700, shows it at 690.
  window.Find("item")->SetPosition({650, 500, 0});
  Tap({690, 500});
  EXPECT_EQ(Told(), "item click");
}

// --- in the world ------------------------------------------------------------------------------------

class WorldTouchTest : public PointerTest {
 protected:
  void SetUp() override {
    PointerTest::SetUp();
    camera = &Object::Create("Camera").Add<Camera>();
    camera->object().SetPosition({0, 0, -10});
  }
  Object& Box(std::string name, Vec3 place, int order = 0) {
    Object& box = Object::Create(std::move(name));
    box.SetPosition(place);
    box.Add<Collider>();
    box.Add<SpriteRenderer>().order = order;
    return box;
  }
  std::string Touched(Vec2 at = {960, 540}) {
    // The detour to the corner takes the pointer off what it touched before, and the two frames
    // let moved objects settle.
    InjectPointer(0, {0, 0}, false);
    Frames(2);
    InjectPointer(0, at, false);
    Frames();
    return Pointer::Event().target ? Pointer::Event().target->Name() : "";
  }
  Camera* camera = nullptr;
};

TEST_F(WorldTouchTest, TheNearestShapeOfTheCameraIsTouchedAndTheInterfaceCoversAll) {
  Box("far", {0, 0, 5});
  EXPECT_EQ(Touched(), "far");
  Object& near = Box("near", {0, 0, 2});
  EXPECT_EQ(Touched(), "near");
  EXPECT_FALSE(Pointer::IsOverInterface());
  // The point on the front face: the box stands at 2 and reaches half a unit towards the camera at
  // -10.
  EXPECT_NEAR(Pointer::Event().worldPosition.z, 1.5f, 1e-3f);
  near.SetLayer(Layers::Named("Toys"));
  // Leaves bit 0 alone, which stands for the layer that the other box is still in.
  camera->touchLayers.bits = 1;
  EXPECT_EQ(Touched(), "far") << "the camera lets only some layers be touched";
  // far, behind and before share the depth 5, so their orders 0, -1 and 1 decide.
  Box("behind", {0, 0, 5}, -1);
  Box("before", {0, 0, 5}, 1);
  EXPECT_EQ(Touched(), "before") << "at the same depth the picture drawn on top";
  Element("button", {960, 540});
  EXPECT_EQ(Touched(), "button");
  EXPECT_TRUE(Pointer::IsOverInterface());
  EXPECT_EQ(Touched({800, 540}), "") << "beside everything";
}

TEST_F(WorldTouchTest, WhatWalksOnUnderAFingerIsMeantAllTheSame) {
  Object& walker = Box("walker", {0, 0, 5});
  walker.Add<Clicks>();
  Box("behind", {0, 0, 8}).Add<Clicks>();
  const auto tap = [&](Vec2 up) {
    told.clear();
    walker.SetPosition({0, 0, 5});
    Frames(2);
    Press({960, 540});
    // Takes the walker out from under the resting finger, which then has behind beneath it; the
    // click still belongs to what was pressed.
    walker.SetPosition({3, 0, 5});
    Frames(2);
    Lift(up);
    return Told();
  };
  EXPECT_EQ(tap({960, 540}), "walker click");
  EXPECT_EQ(tap({1160, 540}), "") << "the finger went elsewhere";
  Object& panel = Element("panel", {960, 540});
  panel.SetActive(false);
  told.clear();
  walker.SetPosition({0, 0, 5});
  Frames(2);
  Press({960, 540});
  // Lifting where the press was is not enough: an interface element that appears in between takes
  // the click from the walker.
  panel.SetActive(true);
  Frames(2);
  Lift({960, 540});
  EXPECT_EQ(Told(), "") << "a panel came between";
}

TEST_F(WorldTouchTest, ACanvasInTheWorldIsTouchedWhereItStands) {
  Box("toy", {2, 0, 0});
  Object& bubble = Object::Create("Bubble");
  bubble.Add<Canvas>().place = CanvasPlace::World;
  bubble.SetLocalScale(Vec3(0.01f));
  bubble.SetPosition({2, 0, 3});
  Object& heart = Object::Create("heart", &bubble);
  heart.Add<Rectangle>().SetSize({50, 50});
  heart.Add<Image>();
  heart.Add<Clicks>();
  Frames();
  const Vec2 place(camera->WorldToScreen({2, 0, 3}));
  EXPECT_EQ(Touched(place), "heart") << "an interface element, though it stands behind the toy";
  EXPECT_FALSE(Pointer::IsOverInterface()) << "it belongs to the world";
  Tap(place);
  EXPECT_EQ(Told(), "heart click");
  bubble.SetPosition({-2, 0, 3});
  // The line from the camera at 0, 0, -10 to the old place 2, 0, 3 passes z = 0 at x = 2 * 10 / 13
  // = 1.54, just inside the toy, which begins at 1.5.
  EXPECT_EQ(Touched(place), "toy");
  EXPECT_EQ(heart.Position(), Vec3(-2, 0, 3));
}

// --- the real devices --------------------------------------------------------------------------------

TEST_F(PointerTest, MouseAndFingersOfTheWindowAreTheSame) {
  Element("toy", {480, 270}).Add<Presses>();
  const auto finger = [&](Uint32 type, SDL_TouchID device, SDL_FingerID id, float x, float y) {
    SDL_Event event{};
    event.type = type;
    event.tfinger.touchId = device, event.tfinger.fingerId = id, event.tfinger.x = x, event.tfinger.y = y;
    StageList::Tell(event);
    Frames();
  };
  // SDL gives finger places as shares of the window with y downwards: 0.25 * 1920 = 480 and (1 -
  // 0.75) * 1080 = 270, the middle of the toy.
  finger(SDL_FINGERDOWN, 1, 77, 0.25f, 0.75f);
  finger(SDL_FINGERDOWN, 1, 78, 0.9f, 0.75f);
  EXPECT_EQ(Pointer::Event().position, Vec2(480, 270));
  EXPECT_EQ(Pointer::TouchCount(), 2);
  finger(SDL_FINGERUP, 1, 77, 0.25f, 0.75f);
  finger(SDL_FINGERDOWN, 1, 79, 0.25f, 0.75f);
  // Fingers 78 and 79 are down by now; if this one counted too, there would be three touches and
  // another down for the toy.
  finger(SDL_FINGERDOWN, SDL_MOUSE_TOUCHID, 1, 0.25f, 0.75f);  // the system's own imitation of a finger
  EXPECT_EQ(Pointer::TouchCount(), 2);
  EXPECT_EQ(Told(), "toy down, toy up, toy down");
}

}  // namespace
}  // namespace engine
