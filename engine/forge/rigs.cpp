/*
 * Turns a drawing with joints into a rig file, and into skin files with the texture pages they
 * share. MakeRig and MakeSkins run separately but both number bones, slots, looks and parts
 * through RigOf, so their files fit together only if they are given the same drawing. Within a
 * skin, stamps, pictures, parts and pieces all go by the same index. What is wrong with the
 * content is gathered in Made::problems, and exceptions while a skin is made end up there too.
 */
#include <algorithm>
#include <regex>
#include <set>

#include "engine/draw/pack.h"
#include "engine/forge/atlas.h"
#include "engine/forge/makers.h"
#include "engine/forge/outline.h"

namespace forge {
namespace {

using engine::Json;

constexpr const char* kGrowth = "06age";  // the animation that makes an adult of the child

int IndexOf(const std::vector<std::string>& list, const std::string& name) {
  const auto at = std::find(list.begin(), list.end(), name);
  return at == list.end() ? -1 : int(at - list.begin());
}
template <class T>
int Find(const std::vector<T>& list, const std::string& name) {
  const auto at = std::find_if(list.begin(), list.end(), [&](const T& one) { return one.name == name; });
  return at == list.end() ? -1 : int(at - list.begin());
}

// New looks go to the end, so numbers that parts already hold stay right.
int AddLook(engine::SlotData& slot, const std::string& look) {
  if (const int known = IndexOf(slot.looks, look); known >= 0) return known;
  slot.looks.push_back(look);
  return int(slot.looks.size()) - 1;
}

// The looks of each slot that this breed can show: its own one, those it may change to ("also"), and all of a
// slot that breeds say nothing about (eyes, mouth).
bool Shows(const Piece& piece, const Json& look) {
  const Json slots = look.value("slots", Json::object());
  // When the breed says nothing about the slot, a hidden piece is still painted if it has one, as
  // the slot may change to it later. A hidden piece without a slot is left out.
  if (piece.slot.empty() || !slots.contains(piece.slot)) return !piece.isHidden || !piece.slot.empty();
  // With "long" in slots and ["short"] in also, pieces that have either look are painted, and one
  // that has only "round" is not.
  std::vector<std::string> shown = {slots.value(piece.slot, "")};
  for (const Json& also : look.value("also", Json::object()).value(piece.slot, Json::array())) shown.push_back(also);
  return std::any_of(shown.begin(), shown.end(), [&](const std::string& one) { return IndexOf(piece.looks, one) >= 0; });
}

// Lays a pose's changes over a build: turns and moves add up, scales multiply. Files turn clockwise with y
// down.
void LayOver(std::vector<engine::BoneBuild>& build, const engine::RigFile& rig, const Json& pose, const std::string& place,
             Problems& problems) {
  const Json joints = pose.value("joints", Json::object());
  for (const auto& [joint, change] : joints.items()) {
    const int bone = Find(rig.bones, joint);
    if (bone < 0) {
      problems.Add(place, "there is no joint \"" + joint + "\"");
      continue;
    }
    // A joint that the build already changes gets this change on top; otherwise it gets an entry
    // of its own.
    auto at = std::find_if(build.begin(), build.end(), [&](const engine::BoneBuild& one) { return one.bone == bone; });
    if (at == build.end()) at = build.insert(build.end(), {bone});
    const Json move = change.value("move", Json{0, 0}), scale = change.value("scale", Json(1));
    // Turn and y change their sign because rigs have y up: rotate 10 and move [3, 5] add -10 and
    // (3, -5). A single scale counts for both directions. Values of the wrong kind throw, which
    // MakeSkins catches.
    at->rotate -= change.value("rotate", 0.0f);
    at->move += engine::Vec2(move.at(0).get<float>(), -move.at(1).get<float>());
    at->scale *= scale.is_array() ? engine::Vec2(scale.at(0).get<float>(), scale.at(1).get<float>()) : engine::Vec2(scale.get<float>());
  }
}

std::vector<engine::SlotLook> LooksOf(const engine::RigFile& rig, const Json& look, const std::string& place, Problems& problems) {
  std::vector<engine::SlotLook> looks;
  // Kept in a variable, since items() only refers to the object and a temporary one would be gone
  // during the loop.
  const Json slots = look.value("slots", Json::object());
  for (const auto& [name, chosen] : slots.items()) {
    const int slot = Find(rig.slots, name);
    const int index = slot < 0 ? -1 : IndexOf(rig.slots[slot].looks, chosen);
    // "none" is allowed without being a look of the slot: it stays -1, which leaves the slot
    // empty. Other unknown names are told and skipped.
    if (slot < 0 || (index < 0 && chosen != "none")) problems.Add(place, "no slot \"" + name + "\" has the look " + chosen.dump());
    else looks.push_back({slot, index});
  }
  return looks;
}

Colours ColoursOf(const Json& look) {
  Colours colours;
  const Json classes = look.value("colours", Json::object());
  for (const auto& [name, colour] : classes.items()) colours[name] = colour;
  return colours;
}
// Whether the drawing has the class; some programs write ".fur{" for ".fur {".
bool HasColour(const std::string& drawing, const std::string& name) {
  const std::string rule = '.' + name;
  // Goes on after a miss, because the first hit may be a longer name: ".furDark {" doesn't count
  // as "fur", but a ".fur {" after it does.
  for (auto at = drawing.find(rule); at != drawing.npos; at = drawing.find(rule, at + 1))
    if (const auto next = drawing.find_first_not_of(" \t\r\n", at + rule.size()); next != drawing.npos && drawing[next] == '{') return true;
  return false;
}

bool IsSeenAtRest(const engine::PartData& part, const engine::RigFile& rig, const engine::SkinData& skin) {
  // The skin's choice goes before the rig's own. A look of -1 is in no part's list, so nothing of
  // that slot is seen.
  int look = rig.slots[part.slot].look;
  for (const engine::SlotLook& chosen : skin.looks)
    if (chosen.slot == part.slot) look = chosen.look;
  return std::count(part.looks.begin(), part.looks.end(), look) > 0;
}

void AddSampleOf(const engine::SkinData& skin, Made& made, const std::string& name, const Drawing& drawing, const Colours& colours,
                 const std::vector<Stamp>& stamps, double scale) {
  const engine::RigFile rig = RigOf("", drawing);
  std::vector<std::string> seen;
  // Inside out at first, so that the first stamp sets all four sides.
  Area area{1e9, 1e9, -1e9, -1e9};
  for (std::size_t i = 0; i < stamps.size(); ++i) {
    const Stamp& stamp = stamps[i];
    if (stamp.pixels.IsEmpty() || !IsSeenAtRest(rig.parts[i], rig, skin)) continue;
    seen.push_back(drawing.pieces[i].id);
    // Stamps are in pixels of the grid and samples in art pixels, hence the division. The clear
    // margin of each stamp counts as part of the area.
    area.left = std::min(area.left, stamp.left / scale), area.right = std::max(area.right, (stamp.left + stamp.pixels.width) / scale);
    area.top = std::min(area.top, stamp.top / scale), area.bottom = std::max(area.bottom, (stamp.top + stamp.pixels.height) / scale);
  }
  if (!seen.empty()) AddSample(made, name, drawing, colours, seen, area);
}

}  // namespace

std::string Packed(const Json& json) {
  std::string bytes;
  Json::to_cbor(json, bytes);
  return bytes;
}

engine::RigFile RigOf(const std::string& name, const Drawing& drawing) {
  engine::RigFile rig;
  rig.name = name;
  // Drawings have y down and rigs y up.
  for (const Joint& joint : drawing.joints) rig.bones.push_back({joint.name, joint.parent, {joint.place.x, -joint.place.y}});
  // One part for each piece, in the same order, hidden ones included; MakeSkins and AddSampleOf
  // find their parts by that index.
  for (const Piece& piece : drawing.pieces) {
    engine::PartData part{piece.name, drawing.FindJoint(piece.joint), 0, {}};
    // A piece without a slot gets one under its own name, and without looks its only look is "on",
    // so it can be switched like the others.
    const std::string slot = piece.slot.empty() ? piece.name : piece.slot;
    part.slot = Find(rig.slots, slot);
    if (part.slot < 0) {
      part.slot = int(rig.slots.size());
      rig.slots.push_back({slot, {}, -1});
    }
    for (const std::string& look : piece.looks) part.looks.push_back(AddLook(rig.slots[part.slot], look));
    if (piece.looks.empty()) part.looks.push_back(AddLook(rig.slots[part.slot], "on"));
    rig.parts.push_back(part);
  }
  // At rest a slot shows the look that all its visible parts share.
  for (std::size_t i = 0; i < rig.slots.size(); ++i)
    for (int look = int(rig.slots[i].looks.size()) - 1; look >= 0; --look) {
      // A look fits if the slot's visible parts have it and its hidden ones don't. With an open
      // eye visible and a closed one hidden, "open" fits and "closed" doesn't. The looks are tried
      // from last to first, so the first that fits wins; if none does, -1 stays.
      bool shown = false, fits = true;
      for (std::size_t p = 0; p < rig.parts.size(); ++p) {
        if (rig.parts[p].slot != int(i)) continue;
        const bool has = std::count(rig.parts[p].looks.begin(), rig.parts[p].looks.end(), look) > 0;
        shown |= has && !drawing.pieces[p].isHidden;
        fits &= has == !drawing.pieces[p].isHidden;
      }
      if (shown && fits) rig.slots[i].look = look;
    }
  return rig;
}

Made MakeRig(const Source& source, const std::vector<std::string>& skins, const std::vector<engine::MotionSource>& motions) {
  Made made;
  const auto drawing = Drawing::Read(source.file, source.text, made.problems);
  if (drawing && drawing->joints.empty()) made.problems.Add(source.file, "a character without joints");
  if (skins.empty()) made.problems.Add(source.file, "a character without breeds");
  // Checked only after both complaints are made, so one run tells them all.
  if (!drawing || drawing->joints.empty() || skins.empty()) {
    made.problems.unusable = skins != std::vector<std::string>{kOnlySkin};  // a game without pets is none
    return made;
  }
  engine::RigFile rig = RigOf(source.name, *drawing);
  rig.skins = skins;
  rig.animations = engine::CompileMotions(rig, motions, made.problems.lines);
  made.files["rigs/" + source.name + ".rig"] = engine::PackRig(rig);
  return made;
}

Made MakeSkins(const Source& source, const std::string& name, const Json& look, const std::vector<std::string>& skins, const Rule& rule) {
  Made made;
  Problems known;  // the rig tells them
  const auto drawing = Drawing::Read(source.file, source.text, known);
  if (!drawing) return made;
  // "art/dog.svg" gives "art/dog-breeds.json: retriever" with two skins and "art/dog-skins.json:
  // ..." with one.
  const std::string place = source.file.substr(0, source.file.rfind('.')) + (skins.size() > 1 ? "-breeds.json: " : "-skins.json: ") + name;
  const engine::RigFile rig = RigOf(source.name, *drawing);
  const std::string folder = "rigs/" + source.name + "/";
  try {
    std::vector<Stamp> stamps;
    const Painter painter(drawing->Text(ColoursOf(look)), drawing->view, rule.scale);
    // Pieces that aren't shown still get an empty stamp, or the indices would no longer match the
    // parts.
    for (const Piece& piece : drawing->pieces) stamps.push_back(!piece.isEmpty && Shows(piece, look) ? painter.Paint(piece.id) : Stamp{});
    const Atlas atlas(stamps, rule.mipmaps);

    engine::SkinData skin;
    std::vector<engine::Page> pages;
    for (const engine::Pixels& pixels : atlas.pages) pages.push_back({pixels, rule.mipmaps});
    for (std::size_t i = 0; i < stamps.size(); ++i) {
      const engine::PictureData& picture = skin.pictures.emplace_back(atlas.Find(i, rule.scale));
      // A page below 0 means the piece has no picture. Outlines have to be in place before
      // PackPage turns the pages into bytes further down.
      if (picture.page >= 0) AddOutline(pages[picture.page], picture.uvMin, picture.uvMax, rule.scale);
    }
    for (std::size_t i = 0; i < pages.size(); ++i) {
      // The first page has the plain name, the next ones end in "-2", "-3" and so on.
      skin.pages.push_back(folder + name + (i ? "-" + std::to_string(i + 1) : ""));
      made.files[skin.pages.back() + ".page"] = engine::PackPage(pages[i]);
    }
    // Three or four pairs of digits: "#ffcb45" and "#ffcb45ff" pass, "#fff" doesn't. A wrong
    // colour is told but doesn't stop the skin.
    static const std::regex hex("#([0-9a-fA-F]{2}){3,4}");
    for (const auto& [colour, paint] : ColoursOf(look)) {
      if (!HasColour(source.text, colour)) made.problems.Add(place, "the drawing has no colour \"" + colour + "\"");
      if (!std::regex_match(paint, hex)) made.problems.Add(place, "expected a colour like \"#ffcb45\", not \"" + paint + "\"");
    }
    skin.looks = LooksOf(rig, look, place, made.problems);
    LayOver(skin.build, rig, look, place, made.problems);
    if (!rule.samples.empty() && name.starts_with(rule.samples))
      AddSampleOf(skin, made, source.name + "/" + name, *drawing, ColoursOf(look), stamps, rule.scale);
    for (const std::string& one : skins) {
      // All skins of one look share pages, pictures, looks and build; only the name and the growth
      // differ. Of "retrieverChild" and "retrieverAdult", only the second gets kGrowth.
      skin.name = one;
      skin.grown = one == name + "Adult" ? kGrowth : "";
      made.files[folder + one + ".skin"] = Pack(skin);
    }
  } catch (const std::exception& error) {
    made.problems.Add(place, error.what());
    // No half-made set stays behind: skins without their pages, or pages without skins, are of no
    // use.
    made.files.clear();
  }
  return made;
}

}  // namespace forge
