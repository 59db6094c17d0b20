#pragma once
// How pictures lie in the built content.
//
// A page is one texture with many pictures: <content>/<name>.page, the pixels as premultiplied RGBA, rows
// from top to bottom, each row stored as its difference from the one above and packed with LZ4. That unpacks
// faster than a disk delivers, and our large soft colour fields shrink to a tenth. The smaller sizes
// (mipmaps) are made while loading. Before the pixels lie the outlines of its large pictures.
//
// A sheet says where each picture of one drawing lies: <content>/art/<drawing>.sheet, CBOR of the fields.
// Drawings don't share pages, so a room loads the pages of the things it shows and no others, and a changed
// drawing rebuilds nothing but itself.

#include <cstdint>
#include <filesystem>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/fields.h"
#include "engine/base/math.h"
#include "engine/draw/outline.h"
#include "engine/draw/png.h"

namespace engine {

class Texture;

struct SheetPicture {
  std::string name;  // "" is the whole drawing
  int page = 0;
  Vec2 uvMin{0, 0}, uvMax{0, 0};  // upper left and lower right corner in the page
  Vec2 corner{0, 0}, size{0, 0};  // art pixels, y up: lower left corner as seen from the drawing's origin
  Vec4 border{0, 0, 0, 0};        // left, bottom, right, top, for nine-slicing
  FIELDS(name, page, uvMin, uvMax, corner, size, border)
};
struct SheetFile {
  std::vector<std::string> pages;
  std::vector<SheetPicture> pictures;
  FIELDS(pages, pictures)
};

struct Page : Pixels {
  bool mipmaps = false;  // it is also shown much smaller than it was painted
  std::vector<Outline> outlines = {};
};
std::string PackPage(const Page& page);
Page UnpackPage(std::string_view bytes, bool sizeOnly = false);              // without size when damaged
std::string ReadPageHead(const std::filesystem::path& file, bool outlines);  // what tells the size, and the outlines; empty when missing
// What a page was unpacked into serves the next one, on any thread: the system takes longer to give new memory than the unpacking takes.
void ReuseMemory(PictureBytes pixels);
PictureBytes TakeMemory(std::size_t bytes);  // whatever is in it

// The texture of a page, shared while anybody holds it; none and a log line when it is missing or damaged.
std::shared_ptr<Texture> LoadPage(const std::string& name);
// All that somebody holds, by name, whether they are on the card or not.
std::map<std::string, std::shared_ptr<Texture>> HeldPages();

}  // namespace engine
