#pragma once
// The gallery paints every screen of the club, on each kind of screen and with little, usual and far too much text, so that people can look at
// them side by side:
//
//   build/dev/tests/gallery FOLDER [NAME]      all of them, or those whose name contains NAME
//
// A screen joins with one line in any .cpp file of this folder. What it does brings the screen up; it may wait.
//
//   GALLERY("help-popup", [](engine::Driver&) { HelpPopup::Open(); });

#include <functional>
#include <string>
#include <vector>

#include "engine/engine.h"
#include "engine/play/driver.h"

struct GalleryScreen {
  std::string name;
  std::function<void(engine::Driver&)> open;
};
inline std::vector<GalleryScreen>& Gallery() {
  static std::vector<GalleryScreen> screens;
  return screens;
}
#define GALLERY(name, ...) \
  [[maybe_unused]] static const bool ENGINE_JOIN(joinsGallery_, __COUNTER__) = (Gallery().push_back({name, __VA_ARGS__}), true)
