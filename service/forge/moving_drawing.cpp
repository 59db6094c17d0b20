/*
 * Puts the elements of an SVG that have a data-move attribute where they belong at a moment from 0
 * to 1, and returns the drawing as text. Each call parses the text afresh and keeps nothing, so
 * moments can be made in any order and on several threads. Every movement makes whole rounds in
 * that time, so the end meets the beginning; a new one must do the same.
 */
#include "service/forge/moving_drawing.h"

#include <cmath>
#include <numbers>
#include <pugixml.hpp>
#include <sstream>

namespace club {
namespace {

// Neighbours must not move in step.
double Phase(int element) { return std::fmod(element * 0.618, 1); }
double Wave(double rounds) { return std::sin(rounds * 2 * std::numbers::pi); }

// The space at the end lets transforms be joined. SVG's rotate takes one number or three, so the
// second must be left out there.
std::string Text(const char* operation, double a, double b = 0, bool both = true) {
  std::ostringstream text;
  text << operation << '(' << a;
  if (both) text << ' ' << b;
  text << ") ";
  return text.str();
}

void Put(pugi::xml_node node, const char* name, const std::string& value) {
  pugi::xml_attribute attribute = node.attribute(name);
  if (!attribute) attribute = node.append_attribute(name);
  attribute.set_value(value.c_str());
}

struct Mover {
  double moment, height;

  void Move(pugi::xml_node node, int element) const {
    const std::string how = node.attribute("data-move").value(), place = node.attribute("transform").value();
    // Element 1 starts at 0.618 of a round, element 2 at 0.236.
    const double phase = Phase(element);
    // Falling replaces the transform. A sway goes before it and moves in the parent's directions;
    // hop and wave go after it and act around the element's own origin.
    if (how == "fall") Put(node, "transform", Fallen(place, phase));
    else if (how == "sway") Put(node, "transform", Text("translate", 5 * Wave(moment + phase), 7 * Wave(2 * moment + phase)) + place);
    else if (how == "hop") Put(node, "transform", place + " " + Hop(5 * moment + phase));
    else if (how == "wave") Put(node, "transform", place + " " + Text("rotate", 14 * Wave(5 * moment + phase), 0, false));
    else if (how == "blink" && LooksUp(std::fmod(moment + phase, 1))) Put(node, "xlink:href", "#eye-dark");
  }
  static std::string Hop(double rounds) {
    const double squash = 0.025 * Wave(rounds);
    return Text("scale", 1 + squash, 1 - squash);
  }
  // Open for a while, with a wink of a moment in between.
  static bool LooksUp(double time) { return time < 0.45 && std::abs(time - 0.25) > 0.02; }
  std::string Fallen(const std::string& place, double phase) const {
    constexpr double kAbove = 20;  // out of sight
    double x = 0, y = 0, turn = 0;
    std::sscanf(place.c_str(), "translate(%lf %lf) rotate(%lf)", &x, &y, &turn);
    // Wraps from below the picture to above it: with height 100, y 90 at moment 0.5 gives 180,
    // less 140 is 40, less 20 is 20.
    y = std::fmod(y + kAbove + moment * (height + 2 * kAbove), height + 2 * kAbove) - kAbove;
    return Text("translate", x + 14 * Wave(2 * moment + phase), y) + Text("rotate", turn + 360 * moment, 0, false);
  }
};

}  // namespace

std::string DrawingAt(const std::string& text, double moment, double height) {
  pugi::xml_document drawing;
  drawing.load_string(text.c_str(), pugi::parse_default | pugi::parse_ws_pcdata);
  int element = 0;
  const auto isEye = [](pugi::xml_node node) { return std::string(node.attribute("data-move").value()) == "blink"; };
  for (const pugi::xpath_node& found : drawing.select_nodes("//*[@data-move]")) {
    // Whitespace is kept as nodes, so eyes are a pair only with nothing between them.
    if (!isEye(found.node()) || !isEye(found.node().previous_sibling())) ++element;  // both eyes do the same
    Mover{moment, height}.Move(found.node(), element);
  }
  std::ostringstream out;
  drawing.save(out, "", pugi::format_raw);
  return out.str();
}

}  // namespace club
