#pragma once
// Pointer: mouse and fingers are one thing. A mouse button is also a touch, and the first finger is also the pointer.
//
// Per press: down, potential drag, begin drag, drag, end drag, up, click; enter and exit go on while a button is
// held. The topmost interface element wins and covers the world; then the nearest world shape among the layers
// that its camera draws and lets touch, then drawing order. An event climbs to the nearest object that handles it,
// and all handlers of that object get it. Up always goes to the object that got the down, wherever it happens; when that
// object hides or the window loses the focus, the press ends there and then. A click needs both on the same object, and a
// finger that has tapped.
//
// Small hands slip, hold on and rest a thumb on the glass. So whether a finger has tapped is said here alone, for each by
// itself: ask `IsTap` instead of comparing times and ways. Something may already have followed the finger a little.

#include <vector>

#include "engine/base/math.h"
#include "engine/base/ref.h"
#include "engine/scene/object.h"

namespace engine {

class Camera;

struct PointerEvent {
  int id = -1;          // -1 = the mouse or the first finger as pointer; fingers count from 0
  Vec2 position{0, 0};  // screen pixels, from the lower left
  Vec2 delta{0, 0};     // since the last event
  Vec2 pressPosition{0, 0};
  Ref<Object> target;           // what was hit, before climbing
  Ref<Object> pressed;          // what got the down
  Ref<Object> dragged;          // what gets the drag; a scroll view may set it to itself or another
  Ref<Camera> camera;           // that saw the target; none for a screen canvas
  Vec3 worldPosition{0, 0, 0};  // of the hit
  bool dragging = false;

  Vec2 speed{0, 0};      // pixels a second, as of late; of a lifted finger: as it lifted
  float way = 0;         // the farthest it has been from where it was pressed, as a part of the screen's height
  double pressTime = 0;  // unscaled
  bool mayRoam = false;  // on a button that nothing moves with: it counts wherever the finger has been meanwhile

  static constexpr float kTapWay = 0.04f;  // of the screen's height
  // Whether the press is a tap, so far. Only where holding means something else it may take no longer than `longest` seconds.
  bool IsTap(float longest = kInfinity) const;
};

struct Touch {
  int id = 0;
  Vec2 position{0, 0};
  Vec2 delta{0, 0};  // this frame
  bool began = false, ended = false;
};

struct Pointer {
  // Fingers on the screen, then those lifted in this frame. The held mouse button counts as one.
  static const std::vector<Touch>& Touches();
  static int TouchCount();  // of those on the screen
  static bool IsDown();     // the mouse button or any finger
  // What one finger does, or did until it lifted in this frame. Made when missing.
  static const PointerEvent& Event(int id = -1);
  static bool IsOverInterface(int id = -1);  // an element of a screen canvas
};

enum class Key { A = 'a', B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z, Escape = 27, Enter = 13, Space = 32, Keypad7 = 0x4000005f };
struct Keys {
  static bool WentDown(Key key);  // this frame
  static bool IsDown(Key key);
};

}  // namespace engine
