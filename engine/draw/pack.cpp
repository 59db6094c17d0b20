/*
 * Finds pictures by name in the built content and turns them into sprites and textures.
 * Sprite::Load looks the name up in the drawing's sheet and gets the page named there from
 * LoadPage. Of a page, just the head is read at once, for size and outlines; the pixels are read
 * by a worker and unpacked later, by a function given to the texture. Sprites and pages are
 * remembered through weak pointers and go with their last holder, while sheets stay.
 */
#include "engine/draw/pack.h"

#include <map>
#include <mutex>
#include <unordered_map>

#include "engine/base/files.h"
#include "engine/base/json.h"
#include "engine/base/log.h"
#include "engine/base/stages.h"
#include "engine/base/tasks.h"
#include "engine/draw/sprite.h"
#include "engine/draw/texture.h"
#include "engine/draw/window.h"

namespace engine {
namespace {

// A worker reads it, or whoever can't wait until one is free.
class PackedPage {
 public:
  explicit PackedPage(std::filesystem::path file) : file_(std::move(file)) {}
  const std::string& Bytes() {
    // Whoever comes second waits here until the first has read the file. A missing file gives
    // empty bytes, which UnpackPage then treats as damaged.
    std::call_once(isRead_, [this] { bytes_ = Files::Read(file_).value_or(""); });
    return bytes_;
  }

 private:
  const std::filesystem::path file_;
  std::once_flag isRead_;
  std::string bytes_;
};

std::shared_ptr<Texture> ReadTexture(const std::filesystem::path& file) {
  const std::string head = ReadPageHead(file, Window::CanDraw());
  if (head.empty()) return Log::Error("missing page of pictures", file.string()), nullptr;
  Page size = UnpackPage(head, true);
  if (!size.width) return Log::Error("damaged page of pictures", file.string()), nullptr;
  const auto packed = std::make_shared<PackedPage>(file);
  // Both lambdas share the packed bytes, which live until the last of them is gone.
  if (Window::CanDraw()) Tasks::RunInLine("pages", [packed] { packed->Bytes(); });
  const auto unpack = [file, packed]() -> Texture::Contents {
    Page page = UnpackPage(packed->Bytes());
    if (!page.width) Log::Error("damaged page of pictures", file.string());
    return {std::move(page.rgba), page.mipmaps};
  };
  auto texture = Texture::Later(size.width, size.height, unpack, true);
  texture->outlines = std::move(size.outlines);
  return texture;
}

std::map<std::filesystem::path, std::weak_ptr<Texture>>& Pages() {
  static std::map<std::filesystem::path, std::weak_ptr<Texture>> pages;
  return pages;
}

// Sheets stay: they are small, and content asks for their pictures again and again. None when there is no
// such drawing.
const SheetFile* FindSheet(const std::string& drawing) {
  static std::map<std::string, std::unique_ptr<SheetFile>> sheets;
  // A missing or damaged sheet stays in the map as null, so the disk is asked once and later calls
  // return none straight away.
  const auto [at, isNew] = sheets.try_emplace(Files::Shipped() / "art" / (drawing + ".sheet"));
  if (!isNew) return at->second.get();
  const auto bytes = Files::Read(at->first);
  if (!bytes) return nullptr;
  const Json json = Json::from_cbor(*bytes, true, false);
  if (json.is_discarded()) return Log::Error("damaged sheet of pictures", at->first), nullptr;
  at->second = std::make_unique<SheetFile>();
  ReadContext context;
  ReadJson(json, *at->second, context);
  return at->second.get();
}

const SheetPicture* FindPicture(const SheetFile& sheet, const std::string& name) {
  // A picture whose page number lies outside the sheet counts as not there, so ReadSprite can
  // index pages with it.
  for (const SheetPicture& picture : sheet.pictures)
    if (picture.name == name && picture.page >= 0 && picture.page < int(sheet.pages.size())) return &picture;
  return nullptr;
}

std::shared_ptr<const Sprite> ReadSprite(const std::string& name) {
  // "cat:tail" is the picture "tail" of the drawing "cat"; plain "cat" asks for the picture named
  // "".
  const std::size_t colon = name.find(':');
  const SheetFile* sheet = FindSheet(name.substr(0, colon));
  const SheetPicture* picture = sheet ? FindPicture(*sheet, colon == name.npos ? "" : name.substr(colon + 1)) : nullptr;
  if (!picture) return Log::Error("there is no picture \"" + name + "\""), nullptr;
  auto sprite = std::make_shared<Sprite>();
  sprite->name = name;
  sprite->texture = LoadPage(sheet->pages[picture->page]);
  if (!sprite->texture) return nullptr;
  sprite->uv = {picture->uvMin, picture->uvMax};
  sprite->size = picture->size;
  // Where the drawing's origin lies, as a fraction of the picture: corner (-20, -10) and size (80,
  // 40) give (0.25, 0.25).
  sprite->pivot = -picture->corner / picture->size;
  sprite->border = picture->border;
  return sprite;
}

}  // namespace

std::shared_ptr<Texture> LoadPage(const std::string& name) {
  const std::filesystem::path file = Files::Shipped() / (name + ".page");
  std::weak_ptr<Texture>& known = Pages()[file];
  auto texture = known.lock();
  // A page that failed leaves null here, so the next call tries again.
  if (!texture) known = texture = ReadTexture(file);
  return texture;
}

std::map<std::string, std::shared_ptr<Texture>> HeldPages() {
  std::map<std::string, std::shared_ptr<Texture>> held;
  // Turns <content>/art/cat.page back into "art/cat", the name that LoadPage takes.
  for (const auto& [file, page] : Pages())
    if (auto texture = page.lock()) held[file.lexically_relative(Files::Shipped()).replace_extension()] = std::move(texture);
  return held;
}

// A room shows some pictures hundreds of times.
std::shared_ptr<const Sprite> Sprite::Load(const std::string& name) {
  static std::unordered_map<std::string, std::weak_ptr<const Sprite>> sprites;
  std::weak_ptr<const Sprite>& known = sprites[Files::Shipped().native() + '/' + name];
  auto sprite = known.lock();
  if (!sprite) known = sprite = ReadSprite(name);
  return sprite;
}

// The first pages shouldn't wait for memory either: one large scenery, two figures, a panel.
AT_MOMENT(Start, [] {
  if (!Window::CanDraw()) return;
  Tasks::Run([] {
    // Together these are 30 << 20 = 31,457,280 bytes, just under the 32,000,000 that ReuseMemory
    // keeps, so none of them drives out another.
    for (const int megabytes : {16, 4, 4, 2, 2, 1, 1}) ReuseMemory(PictureBytes(std::size_t(megabytes) << 20, 0));
  });
});

}  // namespace engine
