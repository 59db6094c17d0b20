/*
 * Draws glyphs with FreeType, packs them into pages of ink and remembers where each one lies. Find
 * draws a glyph when it is first asked for and writes it to memory; Upload sends the changed rows
 * to the textures, so it must run between Find and drawing. With too many pages the atlas still
 * grows until the end of the frame and is then emptied, which raises the version and tells holders
 * of pictures to ask again.
 */
#include "engine/text/glyph_atlas.h"

#include <ft2build.h>

#include "engine/base/stages.h"
#include "engine/draw/texture.h"
#include "engine/text/font.h"
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_OUTLINE_H
#include FT_STROKER_H

namespace engine {
namespace {

constexpr int kPageSize = 1024, kMostPages = 6, kMargin = 2;

// Glyphs stand in rows, next to each other; a new row begins below the tallest of the last one.
struct Page {
  std::vector<std::uint8_t> ink = std::vector<std::uint8_t>(kPageSize * kPageSize);
  std::shared_ptr<Texture> texture = Texture::ForInk(kPageSize, kPageSize);
  int x = kMargin, y = kMargin, rowHeight = 0;
  // From above to means that nothing has changed.
  int changedFrom = kPageSize, changedTo = 0;

  // Begins a new row if the glyph doesn't fit beside the last one: at x = 1000 a width of 30 needs
  // 1032 of 1024 pixels. Even when this returns false, x and y may have moved; Pack then goes on
  // with a new page and doesn't come back to this one.
  bool Reserve(int width, int height, int& left, int& top) {
    if (x + width + kMargin > kPageSize) x = kMargin, y += rowHeight + kMargin, rowHeight = 0;
    if (y + height + kMargin > kPageSize) return false;
    left = x, top = y;
    x += width + kMargin;
    rowHeight = std::max(rowHeight, height);
    return true;
  }
  void Copy(const FT_Bitmap& bitmap, int left, int top) {
    for (int row = 0; row < static_cast<int>(bitmap.rows); ++row)
      std::copy_n(bitmap.buffer + row * bitmap.pitch, bitmap.width, &ink[(top + row) * kPageSize + left]);
    changedFrom = std::min(changedFrom, top - kMargin);  // the clear pixels around a letter are seen, too
    changedTo = std::max(changedTo, top + static_cast<int>(bitmap.rows) + kMargin);
  }
};

struct Key {
  const Font* font;
  std::uint32_t glyph;
  int pixels, outline;
  bool operator==(const Key&) const = default;
};
struct KeyHash {
  std::size_t operator()(const Key& key) const {
    return reinterpret_cast<std::size_t>(key.font) ^
           (key.glyph * 0x9e3779b97f4a7c15u + static_cast<std::size_t>(key.pixels * 64 + key.outline) * 0xc2b2ae3d27d4eb4fu);
  }
};

struct Atlas {
  std::unordered_map<Key, GlyphPicture, KeyHash> pictures;
  std::vector<std::unique_ptr<Page>> pages;
  int version = 1;
  bool full = false;
};
Atlas& TheAtlas() {
  static Atlas atlas;
  return atlas;
}

// The glyph as a picture, with its outline if one is asked for.
FT_BitmapGlyph Draw(const Font& font, std::uint32_t glyph, int pixels, int outline) {
  FT_Set_Pixel_Sizes(font.Face(), 0, static_cast<FT_UInt>(pixels));
  // Outlines are needed here, since a ready-made bitmap could be neither thickened nor stroked
  // below.
  if (FT_Load_Glyph(font.Face(), glyph, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP) != 0) return nullptr;
  FT_GlyphSlot slot = font.Face()->glyph;
  // In FreeType's units of 1/64 pixel: 0.045 em at 40 pixels gives 115, about 1.8 pixels. The
  // outline grows to the right and up, so it is moved back by half.
  if (const auto wider = static_cast<FT_Pos>(font.Thicker() * static_cast<float>(pixels) * 64); wider > 0) {
    FT_Outline_Embolden(&slot->outline, wider);
    FT_Outline_Translate(&slot->outline, -wider / 2, -wider / 2);
  }
  FT_Glyph shape = nullptr;
  if (FT_Get_Glyph(slot, &shape) != 0) return nullptr;
  if (outline > 0) {
    static FT_Stroker stroker = nullptr;
    if (!stroker) FT_Stroker_New(slot->library, &stroker);
    FT_Stroker_Set(stroker, outline * 64, FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
    // Takes the outer border alone and puts it into shape, freeing the old one.
    FT_Glyph_StrokeBorder(&shape, stroker, false, true);
  }
  // Success frees the outline and puts the bitmap into shape; on failure the outline is still
  // there to be freed.
  if (FT_Glyph_To_Bitmap(&shape, FT_RENDER_MODE_NORMAL, nullptr, true) == 0) return reinterpret_cast<FT_BitmapGlyph>(shape);
  FT_Done_Glyph(shape);
  return nullptr;
}

GlyphPicture Pack(FT_BitmapGlyph drawn, int pixels) {
  const auto width = static_cast<int>(drawn->bitmap.width), height = static_cast<int>(drawn->bitmap.rows);
  // No ink, as for a space, or too large even for an empty page: a picture without a page.
  if (width == 0 || height == 0 || width + 2 * kMargin > kPageSize || height + 2 * kMargin > kPageSize) return {};
  Atlas& atlas = TheAtlas();
  int left = 0, top = 0;
  if (atlas.pages.empty() || !atlas.pages.back()->Reserve(width, height, left, top)) {
    atlas.pages.push_back(std::make_unique<Page>());
    atlas.pages.back()->Reserve(width, height, left, top);
    atlas.full = atlas.pages.size() > kMostPages;
  }
  Page& page = *atlas.pages.back();
  page.Copy(drawn->bitmap, left, top);
  // Half a pixel more on each side keeps the soft edge.
  const Vec2 from(static_cast<float>(left) - 0.5f, static_cast<float>(top) - 0.5f), size(width + 1, height + 1);
  // FreeType's top counts upwards from the baseline to the upper edge; less the height it gives
  // the lower edge.
  const Vec2 corner(static_cast<float>(drawn->left) - 0.5f, static_cast<float>(drawn->top - height) - 0.5f);
  const auto em = static_cast<float>(pixels), whole = static_cast<float>(kPageSize);
  return {page.texture, {from / whole, (from + size) / whole}, {corner / em, (corner + size) / em}};
}

}  // namespace

const GlyphPicture& GlyphAtlas::Find(const Font& font, std::uint32_t glyph, int pixels, int outline) {
  // An empty picture goes in first, so a glyph that can't be drawn isn't tried again until the
  // atlas begins anew. The reference stays good while the map grows and ends when BeginAnew clears
  // it.
  const auto [found, isNew] = TheAtlas().pictures.try_emplace({&font, glyph, pixels, outline});
  if (!isNew || !font.Face()) return found->second;
  if (FT_BitmapGlyph drawn = Draw(font, glyph, pixels, outline)) {
    found->second = Pack(drawn, pixels);
    FT_Done_Glyph(&drawn->root);
  }
  return found->second;
}

int GlyphAtlas::Version() { return TheAtlas().version; }

void GlyphAtlas::Upload() {
  for (auto& page : TheAtlas().pages) {
    if (page->changedFrom >= page->changedTo) continue;
    page->texture->WriteInk(page->changedFrom, page->changedTo - page->changedFrom, &page->ink[page->changedFrom * kPageSize]);
    page->changedFrom = kPageSize, page->changedTo = 0;
  }
}

namespace {

void BeginAnew() {
  Atlas& atlas = TheAtlas();
  atlas.pictures.clear();
  atlas.pages.clear();
  atlas.full = false;
  ++atlas.version;
}
// Between two frames nobody draws from it.
AT_STAGE(EndOfFrame, 100, [] {
  if (TheAtlas().full) BeginAnew();
});
AT_MOMENT(Start, BeginAnew);  // perhaps there is a drawing context now

}  // namespace

}  // namespace engine
