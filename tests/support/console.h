/*
 * Lets a test work the developer console as a person would: enter lines, turn to a page, read its
 * texts and use its controls. GiveConsole prepares the settings; IsLineShown, Enter and OpenTab
 * then reach the running console through DebugConsole::instance, which has to exist by that time.
 * OpenTab returns the page that the functions after it search.
 */
#pragma once
// The developer console in tests: its access text is "open". Call GiveConsole before the program starts.

#include "engine/input/pointer.h"
#include "engine/play/driver.h"
#include "kit/core/kit_settings.h"
#include "tools/console/debug_console.h"

namespace tools {

using namespace Quillon::Utils::Debug::Console;

inline void GiveConsole() {
  engine::Files::SetFolders(engine::Files::Persistent(), {});
  Quillon::KitSettings settings = Quillon::KitSettings::Get();
  // The settings hold the SHA-512 of the text in hex, not the text itself.
  settings.console_access = engine::ToHex(engine::Sha512("open"));
  Quillon::KitSettings::Set(settings);
}

inline engine::Vec2 TapArea() { return engine::Screen::Size() * engine::Vec2(0.5f, 0.96f); }
inline bool IsLineShown() { return DebugConsole::instance->input_field->object().IsActiveInHierarchy(); }

// A line typed and entered by hand.
inline void Enter(engine::Driver& play, const std::string& line) {
  // Corners 0 and 2 lie opposite each other, so half their sum is the middle of the field.
  const auto corners = DebugConsole::instance->input_field->object().Rectangle()->WorldCorners();
  play.TapAt(engine::Vec2(corners[0] + corners[2]) * 0.5f);
  play.Type(line);
  play.PressKey(static_cast<int>(engine::Key::Enter));
}

// A page, and what can be pressed on it.
inline engine::Object& OpenTab(engine::Driver& play, const std::string& name) {
  Console& console = *DebugConsole::instance->console;
  if (!console.body->IsActive()) console.ShowHideButtons();
  console.ShowCustomTab(name);
  play.Frames(3);
  // The page is used without a check, so the name must be one the console knows.
  return *console.GetPage(name);
}
inline std::string TextOf(const engine::Object& page) {
  std::string all;
  for (const engine::Text* text : page.GetAllInChildren<engine::Text>()) all += text->text + "\n";
  return all;
}
inline engine::Button* FindButton(const engine::Object& page, const std::string& label) {
  for (engine::Button* button : page.GetAllInChildren<engine::Button>()) {
    const engine::Text* text = button->object().GetInChildren<engine::Text>();
    if (text && text->text == label) return button;
  }
  return nullptr;
}
inline bool PressButton(engine::Driver& play, const engine::Object& page, const std::string& label) {
  engine::Button* button = FindButton(page, label);
  if (!button) return false;
  // Clicked directly and not by a finger, so it doesn't matter where on the screen the button
  // lies.
  button->Click();
  play.Frames(2);
  return true;
}
// The switch, slider or field of the row with this name.
template <class Control>
Control* FindControl(const engine::Object& page, const std::string& name) {
  for (Control* control : page.GetAllInChildren<Control>()) {
    // The label is looked up under the control's own parent; a control without one is passed over.
    const engine::Object* label = control->object().Parent()->Find("Name");
    if (label && label->Get<engine::Text>()->text == name) return control;
  }
  return nullptr;
}

}  // namespace tools
