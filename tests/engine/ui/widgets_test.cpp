// Widgets in the hands of a child.

#include <SDL_keycode.h>

#include "support/interface.h"

namespace engine {
namespace {

// A canvas with widgets on it, worked by taps, drags and keys as a player would. List() builds
// what the tests of scrolling share: a masked window with its content hung into it.
class WidgetsTest : public InterfaceTest {
 protected:
  // A list of `length` along one axis, seen through a window of 400 by 400.
  ScrollView& List(Vec2 middle, Vec2 length, Object* parent = nullptr) {
    Object& view = Element("List", middle, {400, 400}, parent);
    view.Add<RectangleMask>();
    Object& content = Object::Create("Content", &view);
    Rectangle& rectangle = content.Add<Rectangle>();
    // Pivot and anchors are both at the top left, so position {0, 0} is the start of the list.
    // Scrolling down makes position.y grow, scrolling right makes position.x fall below 0.
    rectangle.pivot = {0, 1};
    rectangle.SetAnchors({0, 1}, {0, 1});
    rectangle.SetSize(length);
    rectangle.SetPosition({0, 0});
    ScrollView& scroll = view.Add<ScrollView>();
    scroll.content = content;
    // An axis scrolls only if the content is longer than the window. A list of 2000 has 2000 - 400
    // = 1600 to go, which is what the fractions below are counted in.
    scroll.horizontal = length.x > 400, scroll.vertical = length.y > 400;
    return scroll;
  }
};

TEST_F(WidgetsTest, ButtonsClickUnlessSwitchedOff) {
  Object& panel = Element("Panel", {500, 500}, {600, 600});
  Group& group = panel.Add<Group>();
  Button& button = Element("Button", {500, 500}, {100, 100}, &panel).Add<Button>();
  int clicks = 0;
  button.onClick.Add(button, [&] { ++clicks; });
  Tap({500, 500});
  Tap({600, 600});  // beside it
  EXPECT_EQ(clicks, 1);
  button.interactable = false;
  Tap({500, 500});
  // The button itself is on again, but its group is off, and that is enough to stop both a tap and
  // a Click() from code.
  button.interactable = true, group.interactable = false;
  Tap({500, 500});
  button.Click();
  EXPECT_EQ(clicks, 1);
  group.interactable = true;
  button.Click();
  EXPECT_EQ(clicks, 2);
}

TEST_F(WidgetsTest, TogglesAndSlidersTellOnlyChanges) {
  Toggle& toggle = Element("Toggle", {300, 500}, {100, 100}).Add<Toggle>();
  Object& mark = Element("Mark", {300, 500}, {50, 50}, &toggle.object());
  toggle.mark = mark;
  std::vector<float> told;
  toggle.onChanged.Add(toggle, [&](bool on) { told.push_back(on); });
  // It is off already, so nothing is told. The tap is the one change that is: Set(true) changes
  // nothing after it, and the false as second argument of the last Set keeps that change quiet.
  toggle.Set(false);
  EXPECT_FALSE(mark.IsActive());
  Tap({300, 500});
  EXPECT_TRUE(mark.IsActive());
  toggle.Set(true);
  toggle.Set(false, false);
  EXPECT_EQ(told, std::vector<float>{1});

  told.clear();
  Slider& slider = Element("Slider", {800, 500}, {200, 50}).Add<Slider>();
  slider.min = 10, slider.max = 20;
  Object& handle = Element("Handle", {800, 500}, {50, 50}, &slider.object());
  slider.handle = handle;
  slider.onChanged.Add(slider, [&](float value) { told.push_back(std::round(value)); });
  // The slider reaches from 700 to 900. 750 is a quarter of it, so 10 + 10 / 4 = 12.5, told as 13
  // after rounding. 1500 is far beyond the right end and is held at 20, which is told once.
  Drag({750, 500}, {1500, 500}, 2);
  EXPECT_EQ(slider.value, 20);
  EXPECT_EQ(told, (std::vector<float>{13, 20}));
  Frames();
  // The handle is placed by its anchors, as a fraction of the slider: 1 is the right end.
  EXPECT_EQ(handle.Rectangle()->anchorMin.x, 1);
}

// --- scroll views ------------------------------------------------------------------------------------

TEST_F(WidgetsTest, AListFollowsTheFingerGlidesOnAndStopsAtItsEnd) {
  ScrollView& list = List({500, 500}, {400, 2000});
  int scrolled = 0;
  list.onScrolled.Add(list, [&](Vec2) { ++scrolled; });
  Frames();
  EXPECT_EQ(list.Normalized(), Vec2(0, 1));
  Press({500, 400});
  Move({500, 500});
  // The content moves as far as the finger, without losing the first part of the way.
  EXPECT_FLOAT_EQ(list.content->Rectangle()->position.y, 100);
  Move({500, 560});
  EXPECT_GT(list.velocity.y, 500);
  Lift({500, 560});
  const float released = list.content->Rectangle()->position.y;
  Frames(30);
  EXPECT_GT(list.content->Rectangle()->position.y, released + 50) << "it glides on";
  EXPECT_GT(scrolled, 10);
  // Fast enough to shoot over the end, so that the spring has to bring it back.
  list.velocity = {0, 8000};
  Frames(120);
  EXPECT_NEAR(list.Normalized().y, 0, 1e-4f) << "and springs back to its end";
  EXPECT_EQ(list.velocity, Vec2(0));
  // At rest the list must be quite still: a spring that only came closer and closer would go on
  // telling of it.
  scrolled = 0;
  Frames(10);
  EXPECT_EQ(scrolled, 0);

  list.content->Rectangle()->SetPosition({0, -200});  // caught while it springs back
  Press({500, 500});
  // Read after the press, as the spring may have moved the content by then. From here on the
  // finger holds it, so 11 of movement may not make it jump.
  const float caught = list.content->Rectangle()->position.y;
  Move({500, 511});
  EXPECT_NEAR(list.content->Rectangle()->position.y, caught, 15);
  Lift({500, 511});
}

TEST_F(WidgetsTest, AListThatIsNotElasticStaysWithinItsEnds) {
  ScrollView& list = List({500, 500}, {1000, 400});
  list.elastic = false;
  // Pulled to the right at its very start, where there is nothing more to show.
  Drag({400, 500}, {600, 510});
  EXPECT_EQ(list.Normalized(), Vec2(0, 1));
  list.SetNormalized({1, 0});
  // 1000 - 400 = 600 to the left is the end. There is no room to scroll up or down, so the 0 for y
  // has no effect and Normalized() goes on giving 1 for it.
  EXPECT_EQ(list.content->Rectangle()->position, Vec2(-600, 0));
  list.velocity = {-500, 0};
  Frames(60);
  EXPECT_EQ(list.Normalized(), Vec2(1, 1));
}

TEST_F(WidgetsTest, DraggingAListPressesNoButtonInIt) {
  ScrollView& list = List({500, 500}, {400, 2000});
  Button& button = Element("Button", {500, 500}, {300, 100}, list.content.get()).Add<Button>();
  int clicks = 0;
  button.onClick.Add(button, [&] { ++clicks; });
  // The button goes along with the list: it reached from 450 to 550 and is at 520 to 620
  // afterwards. The finger is thus lifted over the button, and it is the drag alone that keeps it
  // from clicking.
  Drag({500, 490}, {500, 560});
  EXPECT_EQ(clicks, 0);
  // Otherwise the list could glide on and take the button away from under the tap.
  list.StopMoving();
  Tap({500, 560});
  EXPECT_EQ(clicks, 1);
}

TEST_F(WidgetsTest, NestedListsShareADragByItsDirection) {
  ScrollView& page = List({500, 500}, {400, 2000});
  // The row lies in the content of the page, so a press on it could be meant for either of them.
  ScrollView& row = List({500, 500}, {2000, 400}, page.content.get());
  Frames();
  Press({500, 500});
  // 60 to the side and 10 up, so the row takes the drag. It keeps it when the finger then goes 90
  // further up, and the page stays at its top.
  Move({440, 510});
  Move({440, 600});  // decided once, at the start
  EXPECT_NEAR(row.Normalized().x, 60 / 1600.0f, 1e-4f);
  EXPECT_EQ(page.Normalized().y, 1);
  Lift({440, 600});
  // A row still gliding would spoil the comparison with `before`.
  row.StopMoving();
  const float before = row.Normalized().x;
  Press({500, 500});
  Move({510, 560});
  EXPECT_NEAR(page.Normalized().y, 1 - 60 / 1600.0f, 1e-4f);
  EXPECT_EQ(row.Normalized().x, before);
  Lift({510, 560});
}

// --- typing ------------------------------------------------------------------------------------------

TEST_F(WidgetsTest, AFieldTakesWhatIsTyped) {
  InputField& field = Element("Field", {500, 500}, {400, 60}).Add<InputField>();
  Text& label = Element("Label", {500, 500}, {400, 60}, &field.object()).Add<Text>();
  field.label = label;
  std::vector<std::string> told;
  field.onChanged.Add(field, [&](const std::string& value) { told.push_back(value); });
  field.onSubmit.Add(field, [&](const std::string& value) { told.push_back("submit " + value); });
  field.onEndEdit.Add(field, [&](const std::string& value) { told.push_back("end " + value); });
  const auto key = [&](int code) { InjectKey(code, true), InjectKey(code, false), Frames(); };

  InjectText("lost"), Frames();
  EXPECT_EQ(field.value, "") << "nobody types into a field without the focus";
  Tap({500, 500});
  EXPECT_TRUE(field.HasFocus());
  InjectText("Zo\u00eb"), Frames();
  // The caret goes back over the last letter, and the backspace takes the "o" before it.
  key(SDLK_LEFT), key(SDLK_BACKSPACE);
  EXPECT_EQ(field.value, "Z\u00eb");
  EXPECT_EQ(field.Caret(), 1);
  field.maxLength = 4;
  // Two letters are there and four are allowed, so "12" goes in at the caret and "345" is dropped.
  // Letters count, not bytes: the last one has two bytes.
  InjectText("12345"), Frames();
  EXPECT_EQ(label.text, "Z12\u00eb");
  field.password = true;
  Frames();
  EXPECT_EQ(label.text, "\u2022\u2022\u2022\u2022");
  told.clear();
  key(SDLK_RETURN);
  // The end of editing is told before the submit, and with the real value, though the label shows
  // dots.
  EXPECT_EQ(told, (std::vector<std::string>{"end Z12\u00eb", "submit Z12\u00eb"}));
  Tap({500, 500});
  told.clear();
  // The key has to reach the field before the tap takes the focus away, or the last change would
  // be lost. The caret is at the end here, so the last letter goes.
  InjectKey(SDLK_BACKSPACE, true), Tap({1500, 900});  // elsewhere, in the same frame
  EXPECT_EQ(told, (std::vector<std::string>{"Z12", "end Z12"}));
  EXPECT_EQ(InputField::Focused(), nullptr);
}

TEST_F(WidgetsTest, WhatIsMarkedIsSeenAndGivesWayToWhatComesNext) {
  InputField& field = Element("Field", {500, 500}, {400, 60}).Add<InputField>();
  Text& label = Element("Label", {500, 500}, {400, 60}, &field.object()).Add<Text>();
  label.wrap = false, label.align = Align::MiddleLeft;
  field.label = label;
  field.maxLength = 6;
  const auto key = [](int code) { InjectKey(code, true), InjectKey(code, false), Frames(); };
  const auto markAll = [] { InjectKey(SDLK_a, true, true), InjectKey(SDLK_a, false), Frames(); };
  // One object serves as caret and as mark: it is as narrow as a caret when nothing is marked and
  // grows over the marked letters.
  const auto markedWidth = [&] { return label.object().Find("Caret")->Rectangle()->Local().Size().x; };
  field.Focus();
  struct {
    const char* what;
    std::function<void()> then;
    const char* left;
  } const cases[] = {{"a letter", [] { InjectText("z"), Frames(); }, "z"},
                     {"a text as long as there is room", [] { InjectText("123456"), Frames(); }, "123456"},
                     {"backspace", [&] { key(SDLK_BACKSPACE); }, ""},
                     {"delete", [&] { key(SDLK_DELETE); }, ""},
                     {"to its start", [&] { key(SDLK_LEFT), InjectText("z"), Frames(); }, "zkitty"},
                     {"a tap, and it is marked no more",
                      [&] {
                        // 690 is near the right end of the field and far behind the text, so the
                        // caret goes to the end and the backspace takes only the "y".
                        Tap({690, 500}), key(SDLK_BACKSPACE);
                      },
                      "kitt"}};
  for (const auto& one : cases) {
    SCOPED_TRACE(one.what);
    field.Set("kitty");
    // Leaves the caret alone with nothing marked, so that its width can be measured for the
    // comparisons below.
    key(SDLK_END);
    const float caret = markedWidth();
    markAll();
    EXPECT_GT(markedWidth(), caret + 50);
    one.then();
    EXPECT_EQ(field.value, one.left);
    EXPECT_EQ(markedWidth(), caret);
  }
  field.password = true;
  field.Set("kitty");
  Tap({320, 500});
  EXPECT_EQ(field.Caret(), 5) << "nobody sees between which letters a tap in a password is";
}

TEST_F(WidgetsTest, TabGoesThroughTheFieldsOfAScreenAndWhatFollowsIsTypedThere) {
  InputField* fields[3];
  // At 800, 600 and 400: from top to bottom is also the order in which they were made.
  for (int i = 0; i < 3; ++i) fields[i] = &Element("Field", {500, 800 - 200 * i}, {400, 60}).Add<InputField>();
  fields[1]->interactable = false;
  fields[2]->Focus();
  // Events of one frame are handled in their order, so the "a" must already go to the field that
  // Tab has chosen.
  InjectKey(SDLK_TAB, true), InjectText("a"), Frames();  // in one frame, from the last to the first
  EXPECT_TRUE(fields[0]->HasFocus());
  InjectKey(SDLK_TAB, false), InjectText("b"), Frames();
  InjectKey(SDLK_TAB, true), Frames();
  EXPECT_TRUE(fields[2]->HasFocus()) << "one that can't be used is passed over";
  EXPECT_EQ(fields[0]->value + "," + fields[1]->value + "," + fields[2]->value, "ab,,");
}

TEST_F(WidgetsTest, ALongTextFollowsTheCaret) {
  InputField& field = Element("Field", {500, 500}, {400, 60}).Add<InputField>();
  Text& label = Element("Label", {500, 500}, {400, 60}, &field.object()).Add<Text>();
  label.wrap = false, label.align = Align::MiddleLeft;
  field.label = label;
  const auto key = [&](int code) { InjectKey(code, true), InjectKey(code, false), Frames(2); };
  const float start = label.object().Position().x;
  Tap({500, 500});
  InjectText("mother"), Frames(2);
  EXPECT_EQ(label.object().Position().x, start) << "it fits";
  InjectText(std::string(200, 'm')), Frames(2);
  // The label is 400 wide around 500, so 700 is the right edge. The whole label is pushed to the
  // left until the caret stands there.
  EXPECT_NEAR(label.object().ToWorld({label.CaretPlace(label.text.size()), 0}).x, 700, 1) << "the end is seen";
  key(SDLK_HOME);
  EXPECT_EQ(label.object().Position().x, start);
  key(SDLK_END);
  // The caret was at the end, so the label was pushed aside again. Without the focus the text
  // shows its beginning, with no frame needed in between.
  field.Unfocus();
  EXPECT_EQ(label.object().Position().x, start);
}

}  // namespace
}  // namespace engine
