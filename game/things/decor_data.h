#pragma once
// DecorData: which look each thing of a room wears. Things ask here and listen here; decor mode, which lets the player choose, lives
// on the room's floor and answers. Until it does, everything wears the Default look.
//
// `onThemeChanged` is raised before the thing itself knows its new look: listeners go by the argument.

#include <string>
#include <vector>

#include "game/core/places.h"
#include "game/core/words.h"

struct DecorData {
  static Decor::Theme GetSelectedTheme(const std::string& id) { return selectedTheme(id); }

  static inline Question<Decor::Theme(const std::string& id)> selectedTheme;
  static inline Signal<const std::string& /*id*/, Decor::Theme> onThemeChanged;
  // The gifts of a room that were opened; looks of things that are still wrapped are no prizes.
  static inline Question<std::vector<std::string>(Decor::DataHandling::RoomType)> openedGifts;
};
