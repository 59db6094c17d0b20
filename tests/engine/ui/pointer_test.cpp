// Presses as a child makes them, against elements that write down what they get.

#include "engine/input/devices.h"
#include "support/interface.h"

namespace engine {
namespace {

std::vector<std::string> told;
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
  PointerTest() { told.clear(); }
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
  Lift({900, 500});
  EXPECT_EQ(Told(), "one up");
}

TEST_F(PointerTest, AHiddenObjectIsLetGoAtOnce) {
  Object& toy = Element("toy", {500, 500});
  toy.Add<Presses>(), toy.Add<Clicks>(), toy.Add<Drags>();
  Press({500, 500});
  Move({560, 500});
  Told();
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
  Tap({500, 500});
  EXPECT_EQ(Told(), "panel down, panel up, button click, button click");
  button.Get<Clicks>()->SetEnabled(false);
  Tap({500, 500});
  EXPECT_EQ(Told(), "panel down, panel up, button click") << "what is switched off hears nothing";
}

TEST_F(PointerTest, HandlersMayEndTheirOwnObject) {
  struct EndsItself : Component {
    void OnPointerDown(PointerEvent&) override { if (atDown) object().DestroyNow(); }
    void OnPointerClick(PointerEvent&) override { object().Destroy(); }
    bool atDown = false;
  };
  for (const bool atDown : {false, true}) {
    Object& toy = Element("toy", {500, 500});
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
  EXPECT_EQ(Pointer::Position(), Vec2(300, 500)) << "the first finger is the pointer";
  Lift({300, 500}, 0);
  Lift({900, 500}, 1);
  EXPECT_EQ(Told(), "left down, right down, left up, right up");
  EXPECT_EQ(Pointer::TouchCount(), 0);
}

TEST_F(PointerTest, APressAndReleaseWithinOneFrameIsATap) {
  Element("toy", {500, 500}).Add<Clicks>();
  InjectPointer(0, {500, 500}, true);
  InjectPointer(0, {500, 500}, false);
  Frames();
  EXPECT_EQ(Told(), "toy click");
  ASSERT_EQ(Pointer::Touches().size(), 1u) << "whoever looks only once a frame sees it too";
  EXPECT_TRUE(Pointer::Touches()[0].began && Pointer::Touches()[0].ended);
}

// --- what lies on top --------------------------------------------------------------------------------

TEST_F(PointerTest, WhatIsSeenOnTopIsTouched) {
  const auto touched = [&] {
    Frames();
    InjectPointer(0, {500, 500}, false);
    Frames();
    return Pointer::Over() ? Pointer::Over()->Name() : "";
  };
  Object& under = Element("under", {500, 500});
  Object& over = Element("over", {500, 500});
  EXPECT_EQ(touched(), "over");
  over.MoveToFirst();
  EXPECT_EQ(touched(), "under");
  Object& popups = Object::Create("Popups", &under);
  popups.Add<Canvas>().order = 5;
  Element("popup", {500, 500}, &popups);
  over.MoveToLast();
  EXPECT_EQ(touched(), "popup") << "a nested canvas has an order of its own";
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
  window.Find("item")->SetPosition({650, 500, 0});
  Tap({690, 500});
  EXPECT_EQ(Told(), "item click");
}

}  // namespace
}  // namespace engine
