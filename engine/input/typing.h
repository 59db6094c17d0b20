#pragma once
// Typing: what a text field needs of the keyboard. On phones it comes up while somebody types.

#include <optional>
#include <string>

namespace engine {

enum class EditKey { None, Left, Right, Home, End, Backspace, Delete, Enter, Escape, Paste, Tab, MarkAll };

// Either text or a key that edits.
struct Keystroke {
  std::string text;
  EditKey key = EditKey::None;
};

struct Typing {
  static void Start();
  static void Stop();
  static std::optional<Keystroke> Next();  // of this frame's; each is handed out once
};

}  // namespace engine
