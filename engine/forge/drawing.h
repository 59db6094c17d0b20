#pragma once
// Drawing: an SVG file as a set of pieces. A piece is a named group: a layer of a character, a part of an
// object, one of many buttons on a sheet. Groups that hold nothing but other named groups only keep them
// together.
//
// Characters and some objects also have joints: circles named "joint-NAME" that their pieces hang on
// (data-joint). Exchangeable pieces say in data-slot and data-look when they are shown. How these work
// together is told in content/README.md.

#include <map>
#include <memory>
#include <optional>
#include <pugixml.hpp>
#include <string>
#include <vector>

#include "engine/forge/problems.h"

namespace forge {

struct Point {
  double x = 0, y = 0;  // art pixels, y down, as in the file
};
struct Area {
  double left = 0, top = 0, right = 0, bottom = 0;
};

struct Joint {
  std::string name;
  int parent = -1;  // parents come first
  Point place;
};

struct Piece {
  std::string id;  // of the group around it: drawings use the names for gradients, too
  std::string name, joint, slot;
  std::vector<std::string> looks;
  bool isHidden = false;    // in the drawing as it stands
  bool isEmpty = false;     // draws nothing: a place for clothes
  Point origin;             // its own 0,0
  std::optional<Area> box;  // data-box: what its picture covers exactly; else as much as is painted
  std::vector<double> cut;  // data-cut: left, top, right, bottom margins for nine-slicing
  std::string place;        // file and line
};

using Colours = std::map<std::string, std::string>;  // by class

class Drawing {
 public:
  // None when the text is no SVG; `file` is what problems call it.
  static std::optional<Drawing> Read(const std::string& file, const std::string& text, Problems& problems);

  std::vector<Joint> joints;  // empty when it is no rig
  std::vector<Piece> pieces;  // back to front
  Area view;                  // its viewBox

  int FindJoint(const std::string& name) const;  // -1 when there is none
  // The file's text again, in other colours, with room around the view, and with a group around each piece.
  std::string Text(const Colours& colours = {}) const;
  static constexpr double kRoomAround = 256;

 private:
  void FindJoints(const std::string& file, const std::string& text, Problems& problems);
  void FindPieces(pugi::xml_node in, const std::string& file, const std::string& text);
  void CheckJoints(Problems& problems);
  std::shared_ptr<pugi::xml_document> svg_;
};

}  // namespace forge
