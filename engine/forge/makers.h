#pragma once
// What the forge makes out of drawings. Each maker takes texts and gives files, so that results can be kept
// by what went in.

#include <map>
#include <string>
#include <vector>

#include "engine/base/json.h"
#include "engine/forge/drawing.h"
#include "engine/forge/problems.h"
#include "engine/skeleton/data.h"

namespace forge {

struct Made {
  std::map<std::string, std::string> files;  // path below the built content -> bytes
  Problems problems;
};

// How a drawing is painted (content/pictures.json).
struct Rule {
  float scale = 1;                 // pixels per art pixel
  bool mipmaps = false;            // it is also shown much smaller
  bool whole = true;               // besides its pieces there is a picture of it all
  bool things = false;             // a sheet of separate things, each with its own 0,0
  int strips = 0;                  // a background, cut into this many upright strips: "decor-dog/room/wall-Default:1"
  std::vector<float> rows;         // and across at these heights; the next row's strips count on
  std::vector<float> box;          // x, y, width, height that all of its things cover, seen from their 0,0
  std::vector<std::string> apart;  // pieces with a page of their own for each name ("*-door": all that end so)
  std::vector<float> sample;       // x, y, width, height: painted small as well, to choose it by: "samples/decor-dog/carpet-Cash1"
  std::string samples;             // the same of a rig's skins that begin so, each as a whole: "samples/dog-bed/presetBedCash1"
  FIELDS(scale, mipmaps, whole, things, strips, rows, box, apart, sample, samples)
};

struct Source {
  std::string name, file, text;  // "room/ball", "art/room/ball.svg", what stands in it
};

// Sprites: one for each piece, one for the whole. For a drawing with joints also the one skin of its rig.
Made MakeSprites(const Source& source, const Rule& rule);

// A small picture of some pieces (none named: of all that the drawing shows) and the area where they lie.
void AddSample(Made& made, const std::string& name, const Drawing& drawing, const Colours& colours, const std::vector<std::string>& pieces,
               const Area& area);

// A rig with its animations, for a character or an object. Characters have two skins for each breed.
Made MakeRig(const Source& source, const std::vector<std::string>& skins, const std::vector<engine::MotionSource>& motions);
// The skins of one look, on texture pages of their own: "retrieverChild" and "retrieverAdult" of the breed "retriever".
Made MakeSkins(const Source& source, const std::string& name, const engine::Json& look, const std::vector<std::string>& skins,
               const Rule& rule);

inline constexpr const char* kOnlySkin = "default";  // of an object
// The rig without skins and animations.
engine::RigFile RigOf(const std::string& name, const Drawing& drawing);
std::string Packed(const engine::Json& json);
template <class T>
std::string Pack(const T& record) {
  engine::Json json;
  engine::WriteJson(json, record);
  return Packed(json);
}

}  // namespace forge
