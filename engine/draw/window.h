#pragma once
// Window: what the game is seen in, with its drawing context. Headless runs draw into a texture of the same size, so
// that a picture can be taken at any time. Context and textures outlive Close: a test may start the program many times.

#include <filesystem>

#include "engine/play/program.h"

struct SDL_Window;

namespace engine {

struct Window {
  static bool Open(const ProgramOptions& options);
  static void Close();
  static SDL_Window* Handle();     // none when headless or closed
  static bool CanDraw();           // whether there is a drawing context at all
  static void Resize(int width, int height);   // as if somebody had dragged the window's corner
  static unsigned Framebuffer();   // where the frame is painted
  static void Show();
  static bool SavePicture(const std::filesystem::path& png);
};

}  // namespace engine
