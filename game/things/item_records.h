#pragma once
// Where the player has put things: one record for each thing, kept under the name of its scene and its own.

#include <string>

#include "game/core/words.h"

struct ItemPosition {
  float x = 0, y = 0, z = 0;
  FIELDS(x, y, z)
  ItemPosition() = default;
  ItemPosition(Vec3 at) : x(at.x), y(at.y), z(at.z) {}
  operator Vec3() const { return {x, y, z}; }
};

// A thing that may stand on the shelf.
// A record: its name and all names in it are data, as players have them in their files.
struct ShelfItem {
  std::string name;
  ItemPosition pos;
  bool isInShelf = false;
  int shelfIndex = 0;  // the place there; stays when the thing is taken down
  FIELDS(name, pos, isInShelf, shelfIndex)
};

// Any other thing.
// A record: its name and all names in it are data, as players have them in their files.
struct MapItem {
  std::string name;
  ItemPosition lastPos;
  FIELDS(name, lastPos)
};
