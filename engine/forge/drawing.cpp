/*
 * Reads an SVG text into joints and pieces, and writes it out again in other colours. Read parses
 * the text and takes the viewBox, then runs FindJoints, FindPieces and CheckJoints; the last needs
 * the lists of the other two. FindPieces changes the kept document by putting a group with a
 * generated id around each piece, and Text hands out a copy with these groups in it. Wrong joints
 * are reported and mended by hanging things on the root, while a text that can't be read as an SVG
 * with a viewBox gives no drawing.
 */
#include "engine/forge/drawing.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <regex>
#include <sstream>

namespace forge {
namespace {

std::string PlaceOf(const std::string& file, const std::string& text, std::ptrdiff_t offset) {
  const auto end = text.begin() + std::clamp<std::ptrdiff_t>(offset, 0, std::ptrdiff_t(text.size()));
  return file + ":" + std::to_string(1 + std::count(text.begin(), end, '\n'));
}

// Commas count as spaces, so "1,2 3" gives three numbers. Reading stops at the first word that is
// no number: "10 auto 30" gives only 10. The classic locale keeps the point as decimal sign
// whatever the system is set to.
std::vector<double> Numbers(std::string text) {
  std::replace(text.begin(), text.end(), ',', ' ');
  std::istringstream in(text);
  in.imbue(std::locale::classic());
  std::vector<double> numbers;
  for (double number; in >> number;) numbers.push_back(number);
  return numbers;
}
std::vector<std::string> Words(const std::string& text) {
  std::istringstream in(text);
  return {std::istream_iterator<std::string>(in), {}};
}

// a b c d e f, as in SVG's matrix().
struct Matrix {
  double a = 1, b = 0, c = 0, d = 1, e = 0, f = 0;
  Point operator*(Point p) const { return {a * p.x + c * p.y + e, b * p.x + d * p.y + f}; }
  // The right-hand matrix acts on a point first. translate(10 0) times scale(2) takes 1,0 to 2,0
  // and then to 12,0.
  Matrix operator*(const Matrix& m) const {
    return {a * m.a + c * m.b, b * m.a + d * m.b, a * m.c + c * m.d, b * m.c + d * m.d, a * m.e + c * m.f + e, b * m.e + d * m.f + f};
  }
};

// Steps are multiplied in the order they are written, so the last one acts on a point first.
// Missing numbers get SVG's defaults: scale(2) scales both ways, translate(5) moves by 5,0. Kinds
// not listed here change nothing.
Matrix ReadTransform(const std::string& text) {
  static const std::regex step(R"((\w+)\s*\(([^)]*)\))");
  Matrix all;
  for (std::sregex_iterator at(text.begin(), text.end(), step), end; at != end; ++at) {
    const std::string kind = (*at)[1];
    std::vector<double> n = Numbers((*at)[2]);
    if (n.empty()) continue;
    const auto number = [&](std::size_t i, double otherwise) { return i < n.size() ? n[i] : otherwise; };
    if (kind == "translate") all = all * Matrix{1, 0, 0, 1, n[0], number(1, 0)};
    if (kind == "scale") all = all * Matrix{n[0], 0, 0, number(1, n[0]), 0, 0};
    if (kind == "matrix" && n.size() == 6) all = all * Matrix{n[0], n[1], n[2], n[3], n[4], n[5]};
    if (kind == "rotate") {
      const double turn = n[0] * 3.14159265358979 / 180, x = number(1, 0), y = number(2, 0);
      // Moves the centre to 0,0, turns, and moves it back. rotate(90 10 0) takes 11,0 to 1,0, then
      // to 0,1 and at last to 10,1.
      all = all * Matrix{1, 0, 0, 1, x, y} * Matrix{std::cos(turn), std::sin(turn), -std::sin(turn), std::cos(turn), 0, 0} *
            Matrix{1, 0, 0, 1, -x, -y};
    }
  }
  return all;
}
// Climbs to the top and puts each parent's transform in front, which leads from the node's own
// coordinates to those of the whole drawing.
Matrix TransformOf(pugi::xml_node node) {
  Matrix all;
  for (; node; node = node.parent()) all = ReadTransform(node.attribute("transform").value()) * all;
  return all;
}

bool IsGroup(pugi::xml_node node) { return std::strcmp(node.name(), "g") == 0; }
bool IsHidden(pugi::xml_node node) { return std::strcmp(node.attribute("display").value(), "none") == 0; }

// Nothing but named groups inside, perhaps in nameless ones that set them out: it isn't a piece itself.
bool OnlyKeepsTogether(pugi::xml_node group) {
  // A joint or a box of its own makes a group a piece, whatever it holds.
  if (group.attribute("data-joint") || group.attribute("data-box")) return false;
  bool any = false;
  for (const pugi::xml_node child : group.children()) {
    if (child.type() != pugi::node_element) continue;
    if (!IsGroup(child) || (!child.attribute("id") && !OnlyKeepsTogether(child))) return false;
    any = true;
  }
  // False for a group without elements, so a named empty group still becomes a piece.
  return any;
}

Piece ReadPiece(pugi::xml_node group) {
  Piece piece;
  piece.name = group.attribute("id").value();
  piece.joint = group.attribute("data-joint").value();
  piece.slot = group.attribute("data-slot").value();
  piece.looks = Words(group.attribute("data-look").value());
  piece.isHidden = IsHidden(group);
  piece.isEmpty = !group.first_child();
  piece.cut = Numbers(group.attribute("data-cut").value());
  const Matrix transform = TransformOf(group);
  piece.origin = transform * Point{0, 0};
  if (const auto box = Numbers(group.attribute("data-box").value()); box.size() == 4) {
    const Point one = transform * Point{box[0], box[1]}, other = transform * Point{box[0] + box[2], box[1] + box[3]};
    // A mirroring transform swaps the corners, hence the sorting: the box 0 0 10 5 under scale(-1
    // 1) has its left at -10 and its right at 0.
    piece.box = Area{std::min(one.x, other.x), std::min(one.y, other.y), std::max(one.x, other.x), std::max(one.y, other.y)};
  }
  return piece;
}

// A class keeps its kinds of paint and gets another colour: ".fur { fill: #f5b661; stop-color: #f5b661 }".
std::string Recolour(const std::string& css, const Colours& colours) {
  // The look-ahead leaves "none" alone, so a shape without a fill doesn't get one: with a new
  // colour, ".fur { fill: none; stroke: #111111 }" changes only its stroke. stroke-width doesn't
  // match, as a colon must follow the word.
  static const std::regex rule(R"(\.([\w-]+)\s*\{([^}]*)\})"), paint(R"((fill|stroke|stop-color)(\s*:\s*)(?!none)[^;\s]+)");
  std::string out;
  auto last = css.begin();
  for (std::sregex_iterator at(css.begin(), css.end(), rule), end; at != end; ++at) {
    const auto colour = colours.find((*at)[1]);
    if (colour == colours.end()) continue;
    // Copies everything since the last changed rule, so skipped rules and the text between them
    // come through untouched.
    out.append(last, (*at)[2].first);
    out += std::regex_replace((*at)[2].str(), paint, "$1$2" + colour->second);
    last = (*at)[2].second;
  }
  return out.append(last, css.end());
}

}  // namespace

std::optional<Drawing> Drawing::Read(const std::string& file, const std::string& text, Problems& problems) {
  Drawing drawing;
  drawing.svg_ = std::make_shared<pugi::xml_document>();
  const auto parsed = drawing.svg_->load_string(text.c_str(), pugi::parse_default | pugi::parse_ws_pcdata_single);
  const pugi::xml_node root = drawing.svg_->child("svg");
  if (!parsed) return problems.Add(PlaceOf(file, text, parsed.offset), std::string("no SVG: ") + parsed.description()), std::nullopt;
  const std::vector<double> view = Numbers(root.attribute("viewBox").value());
  if (!root) return problems.Add(file + ":1", "no SVG: its first element is not <svg>"), std::nullopt;
  if (view.size() != 4 || view[2] <= 0 || view[3] <= 0)
    return problems.Add(PlaceOf(file, text, root.offset_debug()), "an SVG without a viewBox"), std::nullopt;
  // From x, y, width, height to edges: "-10 0 100 50" becomes left -10, top 0, right 90, bottom
  // 50.
  drawing.view = {view[0], view[1], view[0] + view[2], view[1] + view[3]};
  drawing.FindJoints(file, text, problems);
  // With a group "parts" right under the svg element, named groups outside it are no pieces.
  const pugi::xml_node parts = root.find_child_by_attribute("g", "id", "parts");
  drawing.FindPieces(parts ? parts : root, file, text);
  drawing.CheckJoints(problems);
  return drawing;
}

void Drawing::FindJoints(const std::string& file, const std::string& text, Problems& problems) {
  struct Found {
    std::string name, parent, place;
    Point at;
  };
  std::vector<Found> left;
  for (const pugi::xml_node circle : svg_->child("svg").find_child_by_attribute("g", "id", "joints").children("circle")) {
    const std::string id = circle.attribute("id").value();
    if (id.starts_with("joint-"))
      left.push_back({id.substr(6),
                      circle.attribute("data-parent").value(),
                      PlaceOf(file, text, circle.offset_debug()),
                      {circle.attribute("cx").as_double(), circle.attribute("cy").as_double()}});
  }
  if (left.empty()) return;
  const auto root = std::find_if(left.begin(), left.end(), [](const Found& one) { return one.name == "root"; });
  // The root always comes first, at index 0, and stands at 0,0 if the drawing has no circle for
  // it. Joints without a parent rely on that index.
  joints.push_back({"root", -1, root == left.end() ? Point{} : root->at});
  if (root != left.end()) left.erase(root);

  // Each round takes over the joints whose parent is already listed, so parents come before
  // children in whatever order the file has them. If the hand stands before the arm it hangs on,
  // the arm goes in the first round and the hand in the second.
  while (!left.empty()) {
    const std::size_t before = left.size();
    std::erase_if(left, [&](const Found& one) {
      const int parent = one.parent.empty() ? 0 : FindJoint(one.parent);
      if (parent >= 0) joints.push_back({one.name, parent, one.at});
      return parent >= 0;
    });
    if (left.size() < before) continue;
    // Nothing fits any more: some parent is missing. Hung on the root, the others find theirs.
    const auto isMissing = [&](const Found& one) {
      return std::none_of(left.begin(), left.end(), [&](const Found& other) { return other.name == one.parent; });
    };
    auto lost = std::find_if(left.begin(), left.end(), isMissing);
    // All parents are there, yet none can be placed: the joints form a ring, such as a on b and b
    // on a. Hanging the first on the root breaks it.
    if (lost == left.end()) lost = left.begin();
    problems.Add(lost->place, "joint \"" + lost->name + "\" hangs on \"" + lost->parent + "\", which doesn't exist");
    // An empty parent means the root, so the next round places this joint; that is why the loop
    // comes to an end.
    lost->parent.clear();
  }
}

void Drawing::FindPieces(pugi::xml_node in, const std::string& file, const std::string& text) {
  const auto children = in.children("g");
  // Goes through a copy of the list, because the body moves groups to another parent while the
  // loop runs.
  for (const pugi::xml_node group : std::vector<pugi::xml_node>(children.begin(), children.end())) {
    const std::string id = group.attribute("id").value();
    if (id == "joints") continue;
    if (OnlyKeepsTogether(group)) {
      FindPieces(group, file, text);
    } else if (!id.empty()) {
      // The group becomes one piece with all it holds; named groups inside it aren't looked for.
      Piece piece = ReadPiece(group);
      piece.place = PlaceOf(file, text, group.offset_debug());
      // Counted over the whole drawing, nested calls included, so no two pieces share an id: the
      // third is "to-paint-2".
      piece.id = "to-paint-" + std::to_string(pieces.size());
      // The new group takes the place of the old one among its siblings, which keeps the order of
      // painting.
      pugi::xml_node around = in.insert_child_before("g", group);
      around.append_attribute("id").set_value(piece.id.c_str());
      around.append_attribute("class").set_value("to-paint");
      around.append_move(group);
      pieces.push_back(std::move(piece));
    }
  }
}

void Drawing::CheckJoints(Problems& problems) {
  if (joints.empty()) return;
  for (Piece& piece : pieces) {
    // Only drawings with joints get this far; in the others a piece keeps its joint's name
    // unchecked.
    if (piece.joint.empty()) piece.joint = "root";
    if (FindJoint(piece.joint) >= 0) continue;
    problems.Add(piece.place, "\"" + piece.name + "\" hangs on joint \"" + piece.joint + "\", which doesn't exist");
    piece.joint = "root";
  }
}

int Drawing::FindJoint(const std::string& name) const {
  for (std::size_t i = 0; i < joints.size(); ++i)
    if (joints[i].name == name) return int(i);
  return -1;
}

std::string Drawing::Text(const Colours& colours) const {
  pugi::xml_document copy;
  // Works on a copy, so the kept document stays as it is and can be written again in other
  // colours.
  copy.reset(*svg_);

  pugi::xml_node root = copy.child("svg");
  std::ostringstream view;
  view.imbue(std::locale::classic());
  // With 256 around it, a viewBox of "0 0 100 50" becomes "-256 -256 612 562".
  const double width = this->view.right - this->view.left + 2 * kRoomAround, height = this->view.bottom - this->view.top + 2 * kRoomAround;
  view << this->view.left - kRoomAround << ' ' << this->view.top - kRoomAround << ' ' << width << ' ' << height;
  root.attribute("viewBox").set_value(view.str().c_str());
  // These described the old view; without them the viewBox alone gives the size.
  root.remove_attribute("width"), root.remove_attribute("height");
  for (pugi::xml_node style : root.children("style"))
    if (!colours.empty()) style.text().set(Recolour(style.text().get(), colours).c_str());

  std::ostringstream out;
  copy.save(out, "", pugi::format_raw | pugi::format_no_declaration);
  return out.str();
}

}  // namespace forge
