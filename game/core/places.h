#pragma once
// The places of the game and how different parts of it name them. Names are data: scenes are loaded and records are keyed by
// them, so they stay as they are.

#include "engine/base/enum.h"

// The scenes; a value is the scene's place in the list, a name is the scene's name.
NAMED_ENUM(Scenes, Quillon_Intro = 0, DogRoom = 1, Match2 = 2, Runner = 3, OddOneOut = 4, FindMissingObjects = 5, BubbleShooter = 6,
           MainMapOld = 7, CatRoom = 8, SceneSelection = 9, MainMap = 10, Jumper = 11, BunnyRoom = 12, FindBunnies = 13, Sanctuary = 14)

// What the player builds on the world map.
NAMED_ENUM(MapObjectEnum, DogsRoom = 0, CatsRoom = 1, BunniesRoom = 2, TreeSlide = 3, Seesaw = 4, FerrisWheel = 5)

namespace Decor {

// The themes a room can wear. Skins and sounds end in their names.
NAMED_ENUM(Theme, Default = 0, Cash1 = 1, Special1 = 20, Special2 = 21)

namespace DataHandling {
NAMED_ENUM(RoomType, MainMap = 0, DogsRoom = 1, CatsRoom = 2, BunniesRoom = 3)
}

}  // namespace Decor
