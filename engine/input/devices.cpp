/*
 * Turns SDL's events, and those injected by calls, into one ordered list of DeviceEvents.
 * TakeEvent sorts SDL's events to the Take functions, which bring places to pixels from the lower
 * left; the Inject functions build the same kind of event. Both end in Devices::Add, which fills
 * pending, and Take hands that list over once per call. The state here has no lock.
 */
#include "engine/input/devices.h"

#include <SDL.h>

#include "engine/base/stages.h"
#include "engine/base/time.h"
#include "engine/draw/camera.h"
#include "engine/input/inject.h"

namespace engine {
namespace {

// Two lists, so that an event added while the caller walks through the taken one lands in pending
// and doesn't disturb the walk.
std::vector<DeviceEvent> pending, taken;

// The system numbers fingers as it likes; here they count from 0, and a lifted finger's number is free again. So is that of
// a finger that has long been silent when another one comes: systems swallow the end of a touch now and then.
class FingerNumbers {
 public:
  // Looks for the finger among those that are down, then for the first free or silent number, and
  // only then adds one. With A as 0 and B as 1, lifting A lets a new finger C become 0 while B
  // stays 1.
  int Of(SDL_FingerID finger) {
    const double now = Time::Unscaled();
    std::size_t at = 0;
    while (at < held_.size() && !(held_[at].isDown && held_[at].finger == finger)) ++at;
    if (at == held_.size())
      for (at = 0; at < held_.size() && held_[at].isDown && now - held_[at].heardOf < kSilent;) ++at;
    if (at == held_.size()) held_.emplace_back();
    held_[at] = {finger, true, now};
    return static_cast<int>(at);
  }
  void Lift(int number) { held_[static_cast<std::size_t>(number)].isDown = false; }

 private:
  static constexpr double kSilent = 10;  // seconds; a resting finger trembles more often
  struct Held {
    SDL_FingerID finger;
    bool isDown;
    double heardOf;
  };
  std::vector<Held> held_;
} fingers;

// Goes by the share of the window, since its size may differ from the screen's in pixels. Half is
// added to mean the pixel's middle: in a window of 800 by 600 on a screen of 1600 by 1200, (0,
// 599) becomes (1, 1). For an unknown window the size stays 1 by 1, which avoids dividing by zero.
Vec2 FromWindow(Uint32 window, int x, int y) {
  int width = 1, height = 1;
  if (SDL_Window* from = SDL_GetWindowFromID(window)) SDL_GetWindowSize(from, &width, &height);
  const Vec2 part((static_cast<float>(x) + 0.5f) / static_cast<float>(width),
                  1 - (static_cast<float>(y) + 0.5f) / static_cast<float>(height));
  return part * Screen::Size();
}

void TakeFinger(const SDL_TouchFingerEvent& event, DeviceEvent::Kind kind) {
  // SDL can also report the mouse as a touch; it comes as a mouse event anyway and would count
  // twice. TakeButton drops the reverse case, a touch reported as a mouse.
  if (event.touchId == SDL_MOUSE_TOUCHID) return;
  const int number = fingers.Of(event.fingerId);
  // SDL gives a finger's place as a share from 0 to 1, counted from the top.
  Devices::Add({kind, number, Vec2(event.x, 1 - event.y) * Screen::Size()});
  if (kind == DeviceEvent::Up) fingers.Lift(number);
}

void TakeButton(const SDL_MouseButtonEvent& event, DeviceEvent::Kind kind) {
  if (event.which == SDL_TOUCH_MOUSEID || event.button != SDL_BUTTON_LEFT) return;
  Devices::Add({kind, 0, FromWindow(event.windowID, event.x, event.y), true});
}

void TakeKey(const SDL_KeyboardEvent& event, DeviceEvent::Kind kind) {
  DeviceEvent one{kind};
  one.key = event.keysym.sym;
  // KMOD_GUI is the command key on a Mac, where it does what control does elsewhere.
  one.control = (event.keysym.mod & (KMOD_CTRL | KMOD_GUI)) != 0;
  Devices::Add(std::move(one));
}

void TakeEvent(const SDL_Event& event) {
  switch (event.type) {
    case SDL_MOUSEMOTION:
      if (event.motion.which != SDL_TOUCH_MOUSEID)
        Devices::Add({DeviceEvent::Move, 0, FromWindow(event.motion.windowID, event.motion.x, event.motion.y)});
      break;
    case SDL_MOUSEBUTTONDOWN: return TakeButton(event.button, DeviceEvent::Down);
    case SDL_MOUSEBUTTONUP: return TakeButton(event.button, DeviceEvent::Up);
    case SDL_FINGERMOTION: return TakeFinger(event.tfinger, DeviceEvent::Move);
    case SDL_FINGERDOWN: return TakeFinger(event.tfinger, DeviceEvent::Down);
    case SDL_FINGERUP: return TakeFinger(event.tfinger, DeviceEvent::Up);
    case SDL_KEYDOWN: return TakeKey(event.key, DeviceEvent::KeyDown);
    case SDL_KEYUP: return TakeKey(event.key, DeviceEvent::KeyUp);
    case SDL_TEXTINPUT: return InjectText(event.text.text);
    case SDL_WINDOWEVENT:
      // Without the focus, the window may not hear of keys and buttons being let go.
      if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) Devices::Add({DeviceEvent::ReleaseAll});
      break;
    default: break;
  }
}
// Initialising this constant is what registers TakeEvent; nothing needs to read it.
const bool joined = JoinEvents(TakeEvent);

std::vector<bool> injectedDown;

}  // namespace

void Devices::Add(DeviceEvent event) {
  // A mouse reports far more places than a frame can use.
  if (event.kind == DeviceEvent::Move && !pending.empty() && pending.back().kind == DeviceEvent::Move &&
      pending.back().finger == event.finger)
    pending.back() = std::move(event);
  else pending.push_back(std::move(event));
}

const std::vector<DeviceEvent>& Devices::Take() {
  taken.clear();
  // The emptied list becomes pending and keeps its memory for the next events.
  taken.swap(pending);
  return taken;
}

// The number is used as an index and must not be negative.
void InjectPointer(int finger, Vec2 position, bool down) {
  const auto number = static_cast<std::size_t>(finger);
  if (injectedDown.size() <= number) injectedDown.resize(number + 1);
  const bool was = injectedDown[number];
  injectedDown[number] = down;
  // Up to down is Down and down to up is Up; without a change it is a Move, whether pressed or
  // hovering.
  const auto kind = was == down ? DeviceEvent::Move : down ? DeviceEvent::Down : DeviceEvent::Up;
  Devices::Add({kind, finger, position, finger == 0});
}

void InjectKey(int key, bool down, bool withControl) {
  DeviceEvent event{down ? DeviceEvent::KeyDown : DeviceEvent::KeyUp};
  event.key = key;
  event.control = withControl;
  Devices::Add(std::move(event));
}

void InjectText(const std::string& text) {
  DeviceEvent event{DeviceEvent::Text};
  event.text = text;
  Devices::Add(std::move(event));
}

}  // namespace engine
