/*
 * Keeps one SDL window with its OpenGL ES context, and the size that the rest of the program reads
 * through Screen. Open makes the context once and later calls reuse it, while Close only hides the
 * window and lets go of the offscreen texture. A new size comes from an SDL event or from Resize;
 * SetSize stores it at once, and ReportResize tells Screen::onResized when it has stood still for
 * a while. Headless runs share this path but paint into the texture.
 */
#include "engine/draw/window.h"

#include <GLES3/gl3.h>
#include <SDL2/SDL.h>

#include "engine/base/log.h"
#include "engine/base/stages.h"
#include "engine/base/time.h"
#include "engine/draw/camera.h"

namespace engine {
namespace {

constexpr double kSettled = 0.25;                            // seconds without a further change of size
constexpr float kSquarest = 4.0f / 3, kWidest = 22.0f / 9;  // shapes that the game is drawn for

SDL_Window* window = nullptr;
SDL_GLContext context = nullptr;
bool isOpen = false, isOffscreen = false;
std::shared_ptr<Texture> offscreen;
Vec2 size{1920, 1080};
double resizedAt = -1;  // below 0: nothing to report

// Sides below 1 become 1, because Aspect divides by the height. An equal size returns before the
// clock is read, so repeated events don't put off the report.
void SetSize(int width, int height) {
  const Vec2 now{std::max(1, width), std::max(1, height)};
  if (now == size) return;
  size = now;
  resizedAt = Time::Unscaled();
}

glm::ivec2 FittingSize(const ProgramOptions& options) {
  SDL_Rect screen, room;
  if (SDL_GetDisplayBounds(0, &screen) != 0 || SDL_GetDisplayUsableBounds(0, &room) != 0) return {options.width, options.height};
  return Window::SizeFor({screen.w, screen.h}, {room.w, room.h}, options.height);
}

bool OpenContext(const ProgramOptions& options) {
  const bool hidden = options.headless;
  // SDL picks its driver when the video part starts, so the hint has to come first.
  if (hidden) SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
  if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) return false;
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
  SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
  SDL_GL_SetAttribute(SDL_GL_STENCIL_SIZE, 0);
  const unsigned flags = unsigned(SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE) | unsigned(hidden ? SDL_WINDOW_HIDDEN : 0);
  const glm::ivec2 wanted = hidden ? glm::ivec2(16) : FittingSize(options);
  window = SDL_CreateWindow(options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, wanted.x, wanted.y, flags);
  context = window ? SDL_GL_CreateContext(window) : nullptr;
  if (context) {
    std::atexit([] { context = nullptr; });  // runs before the driver's own clean-up: no calls to it after that
    return true;
  }
  // Undoes what was done so far, so that a later Open can begin afresh.
  if (window) SDL_DestroyWindow(window);
  window = nullptr;
  SDL_QuitSubSystem(SDL_INIT_VIDEO);
  return false;
}

void TakeEvent(const SDL_Event& event) {
  // The hidden window of a headless run is only 16 by 16; its events would overwrite the size of
  // the texture.
  if (event.type == SDL_WINDOWEVENT && event.window.event == SDL_WINDOWEVENT_SIZE_CHANGED && !isOffscreen)
    SetSize(event.window.data1, event.window.data2);
}

void ReportResize() {
  // Changes at 10.0 s and 10.2 s give one report, in the first frame from 10.45 s on.
  if (resizedAt < 0 || Time::Unscaled() - resizedAt < kSettled) return;
  // Cleared before the signal: if a listener resizes again, that starts a new wait which must not
  // be wiped out.
  resizedAt = -1;
  Screen::onResized();
}

// Without drawing nothing opens a window, yet layouts and cameras need a size.
void TakeSizeWithoutWindow() {
  if (!isOpen) size = {Options().width, Options().height};
  resizedAt = -1;
}

}  // namespace

// A screen of 1920x1080 with 1920x1040 free and height 1080 wants 1920x1080; the height fits only
// 0.963 times, so both sides shrink to 1849x1040. It never grows beyond the wanted height.
glm::ivec2 Window::SizeFor(glm::ivec2 screen, glm::ivec2 room, int height) {
  const Vec2 sides = glm::max(Vec2(screen), Vec2(1));
  const float aspect = Clamp(std::max(sides.x, sides.y) / std::min(sides.x, sides.y), kSquarest, kWidest);
  const Vec2 wanted(float(height) * aspect, height), fit = glm::max(Vec2(room), Vec2(1)) / wanted;
  return glm::round(wanted * std::min({1.0f, fit.x, fit.y}));
}

bool Window::Open(const ProgramOptions& options) {
  if (!context && !OpenContext(options)) {
    Log::Error(std::string("no drawing context: ") + SDL_GetError(), "window");
    return false;
  }
  isOffscreen = options.headless;
  size = {std::max(1, options.width), std::max(1, options.height)};
  isOpen = true;
  if (isOffscreen) {
    offscreen = Texture::ForDrawing(int(size.x), int(size.y));
  } else {
    SDL_ShowWindow(window);
    SDL_GL_SetSwapInterval(1);
    int width = 0, height = 0;
    SDL_GL_GetDrawableSize(window, &width, &height);
    size = {width, height};
  }
  return true;
}

void Window::Close() {
  offscreen.reset();
  if (window && !isOffscreen) SDL_HideWindow(window);
  isOpen = false;
}

SDL_Window* Window::Handle() { return isOpen && !isOffscreen ? window : nullptr; }
bool Window::CanDraw() { return isOpen; }
bool Window::HasContext() { return context != nullptr; }
const std::shared_ptr<Texture>& Window::Offscreen() { return offscreen; }

void Window::Resize(int width, int height) {
  // Here only SDL is asked; the stored size follows when its event reaches TakeEvent.
  if (Handle()) return SDL_SetWindowSize(window, width, height);
  SetSize(width, height);
  if (offscreen) offscreen = Texture::ForDrawing(int(size.x), int(size.y));
}

void Window::Show() {
  if (Handle()) SDL_GL_SwapWindow(window);
  else glFlush();
}

Signal<> Screen::onResized;
Vec2 Screen::Size() { return size; }
float Screen::Aspect() { return size.x / size.y; }
Box2 Screen::SafeArea() { return {{0, 0}, size}; }

[[maybe_unused]] static const bool joinedEvents = JoinEvents(TakeEvent);
AT_STAGE(Input, -10, ReportResize);
AT_MOMENT(Start, TakeSizeWithoutWindow);

}  // namespace engine
