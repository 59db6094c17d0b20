#pragma once
// Typing: what a text field needs of the keyboard. On phones it comes up while somebody types.

#include <string>
#include <vector>

namespace engine {

enum class EditKey { None, Left, Right, Home, End, Backspace, Delete, Enter, Escape, Paste };

// Either text or a key that edits.
struct Keystroke {
  std::string text;
  EditKey key = EditKey::None;
};

struct Typing {
  static void Start();
  static void Stop();
  static const std::vector<Keystroke>& ThisFrame();
};

}  // namespace engine
