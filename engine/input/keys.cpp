/*
 * Sorts the keyboard's events into three lists: keys that are held, keys that went down in this
 * frame, and keystrokes for a text field. BeginKeys must come before a frame's first TakeKeyEvent;
 * it empties the last two, so keystrokes that Typing::Next didn't fetch are gone, while held lasts
 * across frames.
 */
#include "engine/input/keys.h"

#include <SDL.h>

#include "engine/draw/window.h"
#include "engine/input/pointer.h"
#include "engine/input/typing.h"

namespace engine {
namespace {

std::vector<int> held, wentDown;
std::vector<Keystroke> typed;

bool Has(const std::vector<int>& keys, Key key) { return std::find(keys.begin(), keys.end(), static_cast<int>(key)) != keys.end(); }

EditKey EditKeyOf(const DeviceEvent& event) {
  // With control only V and A edit; control with an arrow, for example, gives None.
  if (event.control) return event.key == SDLK_v ? EditKey::Paste : event.key == SDLK_a ? EditKey::MarkAll : EditKey::None;
  switch (event.key) {
    case SDLK_LEFT: return EditKey::Left;
    case SDLK_RIGHT: return EditKey::Right;
    case SDLK_HOME: return EditKey::Home;
    case SDLK_END: return EditKey::End;
    case SDLK_BACKSPACE: return EditKey::Backspace;
    case SDLK_DELETE: return EditKey::Delete;
    case SDLK_RETURN:
    case SDLK_KP_ENTER: return EditKey::Enter;
    case SDLK_ESCAPE: return EditKey::Escape;
    case SDLK_TAB: return EditKey::Tab;
    default: return EditKey::None;
  }
}

}  // namespace

void BeginKeys() {
  wentDown.clear();
  typed.clear();
}

void TakeKeyEvent(const DeviceEvent& event) {
  if (event.kind == DeviceEvent::Text) return typed.push_back({event.text});
  // The key stays in wentDown, so one pressed and released within a frame is still noticed.
  if (event.kind == DeviceEvent::KeyUp) return void(std::erase(held, event.key));
  // A held key repeats: that types again, but went down only once.
  if (const EditKey key = EditKeyOf(event); key != EditKey::None) typed.push_back({{}, key});
  if (std::find(held.begin(), held.end(), event.key) != held.end()) return;
  held.push_back(event.key);
  wentDown.push_back(event.key);
}

// A key still held down after this counts as going down anew at its next repeat.
void ReleaseKeys() { held.clear(); }

bool Keys::WentDown(Key key) { return Has(wentDown, key); }
bool Keys::IsDown(Key key) { return Has(held, key); }

void Typing::Start() {
  // There may be no window, and then there is nothing to switch.
  if (Window::Handle()) SDL_StartTextInput();
}
void Typing::Stop() {
  if (Window::Handle()) SDL_StopTextInput();
}
std::optional<Keystroke> Typing::Next() {
  if (typed.empty()) return {};
  Keystroke next = std::move(typed.front());
  typed.erase(typed.begin());
  return next;
}

}  // namespace engine
