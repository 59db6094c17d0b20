#pragma once
// Window: what the game is seen in, with its drawing context. Headless runs draw into a texture of the same size.
// Context and textures outlive Close: a test may start the program many times.

#include <memory>

#include "engine/base/options.h"
#include "engine/draw/texture.h"

struct SDL_Window;

namespace engine {

struct Window {
  static bool Open(const ProgramOptions& options);
  static void Close();
  // In the shape of the screen, and within what the system leaves free of it. On an upright screen it lies, too.
  static glm::ivec2 SizeFor(glm::ivec2 screen, glm::ivec2 room, int height);
  static SDL_Window* Handle();                         // none when headless or closed
  static bool CanDraw();                               // open, and able to draw
  static bool HasContext();                            // still true after Close: textures may be let go of
  static void Resize(int width, int height);           // as if somebody had dragged the window's corner
  static const std::shared_ptr<Texture>& Offscreen();  // where headless frames are painted; none with a window
  static void Show();                                  // the picture that was painted
};

}  // namespace engine
