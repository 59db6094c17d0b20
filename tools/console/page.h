#pragma once
// Page: a tab of the developer console that is a list of rows. Whoever adds one says what it is about and never draws anything:
//
//   DebugConsole::AddTab("Garden", [](Page& page) {
//     page.Text([] { return engine::Format("Seeds: {0}", Garden::Seeds()); });
//     page.Switch("Always sunny", [] { return Weather::isFixed; }, [](bool on) { Weather::isFixed = on; });
//     page.Slider("Growth", 1, 100, [] { return Garden::growth; }, [](float times) { Garden::growth = times; });
//     page.Choice("Season", {"Spring", "Summer"}, [] { return Weather::season; }, [](int one) { Weather::SetSeason(one); });
//     page.Buttons({{"Harvest all", Garden::HarvestAll}, {"Forget all", Garden::Clear}});
//   });
//
// Rows are made when the page is first seen. While it is seen they are asked in every frame, so they always show what is;
// a hidden page costs nothing. Content makes pages of its own look from templates instead.

#include <functional>
#include <string>
#include <vector>

#include "engine/engine.h"

namespace Quillon::Utils::Debug::Console {

// What stands on a row: a text, or a function that says it anew in every frame. Tags like <color=#5cb85c> work.
class Words {
 public:
  Words(const char* text) : Words(std::string(text)) {}
  Words(std::string text) : say_([text = std::move(text)] { return text; }) {}
  template <class Say>
  requires std::is_invocable_r_v<std::string, Say> Words(Say say) : say_(std::move(say)) {}
  std::string Now() const { return say_(); }

 private:
  std::function<std::string()> say_;
};

class Page : public engine::Component {
 public:
  using Filling = std::function<void(Page&)>;
  struct Action {
    Words name;
    std::function<void()> act;
    std::function<bool()> isAllowed;       // none = always
    std::function<engine::Color()> color;  // none = white
  };

  engine::Ref<engine::Object> list;  // the rows' parent
  FIELDS(NEEDED(list))

  void Text(Words text);
  void Switch(Words name, std::function<bool()> get, std::function<void(bool)> set);
  // `step` 1 gives whole numbers.
  void Slider(Words name, float min, float max, std::function<float()> get, std::function<void(float)> set, float step = 0);
  void Choice(Words name, std::vector<std::string> options, std::function<int()> get, std::function<void(int)> set);
  // `set` gets the text after every key.
  void Field(Words name, std::function<std::string()> get, std::function<void(const std::string&)> set, bool password = false);
  // `set` gets the text when it has been entered; what is being typed is left alone.
  void Entry(Words name, std::function<std::string()> get, std::function<void(const std::string&)> set);
  void Buttons(std::vector<Action> actions);
  void Button(Words name, std::function<void()> act) { Buttons({{std::move(name), std::move(act), {}, {}}}); }

  // For what no row can say: called in every frame in which the page is seen.
  void EveryFrame(std::function<void()> work);
  // Lists that grow and shrink: all rows are made anew whenever this text has become another one.
  void RefillWhen(std::function<std::string()> changes) { changes_ = std::move(changes); }
  void Refill() { isFilled_ = false; }  // in the next frame, so a row's own button may ask for it

  void FillWith(Filling filling);
  void OnEnabled() override { OnFrame(); }
  void OnFrame() override;

 private:
  engine::Object& Row(const char* kind);
  void Name(engine::Object& row, Words name);
  void Fill();

  Filling filling_;
  bool isFilled_ = false;
  std::function<std::string()> changes_;
  std::string filledFor_;  // what changes_ said then
  std::vector<std::function<void()>> everyFrame_;
};

}  // namespace Quillon::Utils::Debug::Console
