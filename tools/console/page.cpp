/*
 * Builds a page's rows from its filling and keeps them in step with the values they show. Each
 * kind of row makes its object from a template, connects the widget's event to `set`, and
 * registers work that reads `get` again in every frame. The value therefore lives with whoever
 * added the row, and the widget only follows it. A page is filled when it is first seen, after
 * Refill, and when the text given to RefillWhen changes.
 */
#include "tools/console/page.h"

namespace Quillon::Utils::Debug::Console {

// --- filling ------------------------------------------------------------------------------------

void Page::FillWith(Filling filling) {
  filling_ = std::move(filling);
  Refill();
}
void Page::Fill() {
  for (const auto& row : list->Children()) row->DestroyNow();
  // The work holds references to widgets of the rows just destroyed, so it has to go together with
  // them.
  everyFrame_.clear();
  changes_ = nullptr;
  // Set before the filling runs, so that a Refill asked for by the filling itself still counts in
  // the next frame.
  isFilled_ = true;
  if (filling_) filling_(*this);
  filledFor_ = changes_ ? changes_() : "";
}
void Page::OnFrame() {
  // After filling there is nothing left to do in this frame, because EveryFrame has already run
  // each piece of work once.
  if (!isFilled_ || (changes_ && changes_() != filledFor_)) return Fill();
  for (std::size_t i = 0; i < everyFrame_.size(); ++i) everyFrame_[i]();
}
void Page::EveryFrame(std::function<void()> work) {
  // Run at once, so a new row never stands there with its template's text.
  work();
  everyFrame_.push_back(std::move(work));
}

// --- rows ---------------------------------------------------------------------------------------

// Through a Ref, which throws when there is no such row: then the log says so, and the page is shorter.
engine::Object& Page::Row(const char* kind) {
  return *engine::Ref<engine::Object>(engine::Templates::Make(std::string("console/row-") + kind, list.get()));
}

static void Say(engine::Text& label, const Words& words) {
  // A label is set only when its words differ, though they are asked for in every frame.
  if (std::string now = words.Now(); now != label.text) label.Set(std::move(now));
}
void Page::Name(engine::Object& row, Words name) {
  EveryFrame([label = row.Find("Name")->Get<engine::Text>(), name = std::move(name)] { Say(*label, name); });
}

void Page::Text(Words text) {
  EveryFrame([label = Row("text").GetInChildren<engine::Text>(), text = std::move(text)] { Say(*label, text); });
}

void Page::Switch(Words name, std::function<bool()> get, std::function<void(bool)> set) {
  engine::Object& row = Row("switch");
  Name(row, std::move(name));
  auto& toggle = *row.GetInChildren<engine::Toggle>();
  toggle.onChanged.Add(toggle, std::move(set));
  // The toggle is brought back to what `get` says, so if `set` refuses a change, the switch
  // returns by itself.
  EveryFrame([&toggle, state = row.Find("State")->Get<engine::Text>(), get = std::move(get)] {
    const bool on = get();
    if (toggle.on != on) toggle.Set(on, false);
    Say(*state, on ? "Enabled" : "Disabled");
    state->color = engine::Color::FromHex(on ? "#3f8a2e" : "#c23e5e");
  });
}

void Page::Slider(Words name, float min, float max, std::function<float()> get, std::function<void(float)> set, float step) {
  engine::Object& row = Row("slider");
  Name(row, std::move(name));
  auto& slider = *row.GetInChildren<engine::Slider>();
  slider.min = min, slider.max = max;
  // Steps are counted from min, not from zero: with min 1 and step 5, a value of 12.3 lies 2.26
  // steps up, is rounded to 2 and gives 11. A step of 0 passes the value on as it is.
  slider.onChanged.Add(
      slider, [set = std::move(set), min, step](float value) { set(step > 0 ? min + std::round((value - min) / step) * step : value); });
  EveryFrame([&slider, number = row.Find("Value")->Get<engine::Text>(), get = std::move(get)] {
    const float value = get();
    if (slider.value != value) slider.Set(value, false);
    Say(*number, engine::Format("{0:0.##}", value));
  });
}

void Page::Choice(Words name, std::vector<std::string> options, std::function<int()> get, std::function<void(int)> set) {
  engine::Object& row = Row("choice");
  Name(row, std::move(name));
  const int count = static_cast<int>(options.size());
  const auto step = [&](const char* button, int by) {
    // The handler copies `get`, `set` and the count, because it outlives this call. Adding count
    // before the second remainder keeps the index from going negative: with 3 options, one step
    // before 0 is -1, then 2.
    row.Find(button)->Get<engine::Button>()->onClick.Add(row, [=] {
      if (count > 0) set(((get() + by) % count + count) % count);
    });
  };
  step("Before", -1), step("Next", 1);
  EveryFrame([value = row.Find("Value")->Get<engine::Text>(), get, options = std::move(options)] {
    // A negative index turns into a huge one here, so the check below catches it as well and the
    // row shows nothing.
    const std::size_t at = static_cast<std::size_t>(get());
    Say(*value, at < options.size() ? options[at] : "");
  });
}

void Page::Field(Words name, std::function<std::string()> get, std::function<void(const std::string&)> set, bool password) {
  engine::Object& row = Row("field");
  Name(row, std::move(name));
  auto& field = *row.GetInChildren<engine::InputField>();
  field.password = password;
  field.onChanged.Add(field, std::move(set));
  EveryFrame([&field, get = std::move(get)] {
    if (std::string now = get(); field.value != now) field.Set(std::move(now), false);
  });
}

void Page::Entry(Words name, std::function<std::string()> get, std::function<void(const std::string&)> set) {
  engine::Object& row = Row("field");
  Name(row, std::move(name));
  auto& field = *row.GetInChildren<engine::InputField>();
  field.onEndEdit.Add(field, std::move(set));
  EveryFrame([&field, get = std::move(get)] {
    // While the field has the focus its text may differ from `get`. Without this check each frame
    // would overwrite what is being typed.
    if (std::string now = get(); !field.HasFocus() && field.value != now) field.Set(std::move(now), false);
  });
}

void Page::Buttons(std::vector<Action> actions) {
  engine::Object& row = Row("buttons");
  engine::Object& first = row.Child(0);
  // All copies are made before any button gets its action, so none is cloned from a button that
  // already has one.
  for (std::size_t i = 1; i < actions.size(); ++i) engine::Object::Clone(first, &row);
  for (std::size_t i = 0; i < actions.size(); ++i) {
    engine::Object& one = row.Child(static_cast<int>(i));
    auto& button = *one.Get<engine::Button>();
    // `act` is copied here because the whole action is moved into the work below. The two steps
    // can't change places.
    button.onClick.Add(button, actions[i].act);
    EveryFrame([&button, image = one.Get<engine::Image>(), label = one.GetInChildren<engine::Text>(), action = std::move(actions[i])] {
      Say(*label, action.name);
      button.interactable = !action.isAllowed || action.isAllowed();
      image->color = (action.color ? action.color() : engine::Color()).WithAlpha(button.interactable ? 1 : 0.5f);
    });
  }
}

REGISTER_COMPONENT(Page);

}  // namespace Quillon::Utils::Debug::Console
