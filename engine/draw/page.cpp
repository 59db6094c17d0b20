/*
 * Packs pages of pictures into bytes and back, and keeps used pixel memory for the next page. A
 * packed page is a header, the outlines as CBOR, then the pixels. UnpackPage undoes PackPage step
 * by step and returns a page without size as soon as something doesn't fit; it can also stop after
 * the header or the outlines, for which ReadPageHead reads just enough. Pixel memory comes from
 * TakeMemory, and ReuseMemory puts blocks back into a list of spares that a mutex guards.
 */
#include <lz4hc.h>

#include <algorithm>
#include <bit>
#include <cstring>
#include <deque>
#include <mutex>
#include <utility>

#include "engine/base/files.h"
#include "engine/base/json.h"
#include "engine/draw/pack.h"

namespace engine {
namespace {

constexpr char kMark[8] = {'P', 'A', 'G', 'E', ' ', '3', '\r', '\n'};  // the line end tells files that were "converted"
// Goes into the file byte for byte: 24 bytes without gaps, in the machine's byte order. A change
// here needs another kMark, or old files would be misread.
struct PageHeader {
  char mark[8];
  std::int32_t width, height, mipmaps;
  std::int32_t outlines;  // bytes of them, CBOR
};

std::string PackOutlines(const std::vector<Outline>& outlines) {
  Json json;
  WriteJson(json, outlines);
  std::string bytes;
  Json::to_cbor(json, bytes);
  return bytes;
}
bool UnpackOutlines(std::string_view bytes, std::vector<Outline>& outlines) {
  const Json json = Json::from_cbor(bytes, true, false);
  if (json.is_discarded()) return false;
  ReadContext context;
  ReadJson(json, outlines, context);
  // Corner numbers are checked here, so that whoever draws the triangles can index the corners
  // with them.
  return std::ranges::all_of(outlines, [](const Outline& outline) {
    return std::ranges::all_of(outline.triangles, [&](int corner) { return corner >= 0 && corner < int(outline.corners.size()); });
  });
}

// In steps of one row: each byte less the one above it, and back.
void TakeRowAbove(std::uint8_t* rgba, std::size_t row, int height) {
  // From the last row upwards, as each row needs the one above still unchanged. A column of 10,
  // 12, 11 becomes 10, 2, 255, since -1 wraps around.
  for (std::size_t at = row * (height - 1); at > 0; at -= row)
    for (std::size_t i = 0; i < row; ++i) rgba[at + i] = std::uint8_t(rgba[at + i] - rgba[at - row + i]);
}
void AddRowAbove(std::uint8_t* rgba, std::size_t row, int height) {
  // Downwards, as the row above must already be restored: 10, 2, 255 becomes 10, 12, 11 again.
  for (std::size_t at = row; at < row * height; at += row)
    for (std::size_t i = 0; i < row; ++i) rgba[at + i] = std::uint8_t(rgba[at + i] + rgba[at - row + i]);
}

constexpr std::size_t kSpareBytes = 32'000'000;
std::mutex sparesMutex;
auto& spares = *new std::deque<PictureBytes>;  // the newest last; never destroyed: workers may outlive the program's statics

}  // namespace

PictureBytes TakeMemory(std::size_t bytes) {
  constexpr std::size_t kTooLarge = 4;  // times: the next one may need it
  PictureBytes memory;
  {
    const std::scoped_lock lock(sparesMutex);
    auto best = spares.end();
    // Finds the smallest spare that is large enough but not far too large. For 1,000,000 bytes one
    // of 2,097,152 will do; one of 4,194,304 won't, as a quarter of it is 1,048,576.
    for (auto one = spares.begin(); one != spares.end(); ++one)
      if (one->size() >= bytes && one->size() / kTooLarge <= bytes && (best == spares.end() || one->size() < best->size())) best = one;
    if (best != spares.end()) memory = std::move(*best), spares.erase(best);
  }
  // A request for 3,000,000 bytes reserves 4,194,304. The lock is released by now, so other
  // threads needn't wait for the system.
  if (memory.empty()) memory.reserve(std::bit_ceil(bytes));  // of few sizes, each can serve for many pictures
  memory.resize(bytes);
  return memory;
}

void ReuseMemory(PictureBytes pixels) {
  constexpr std::size_t kWorthIt = 1 << 16;
  constexpr std::ptrdiff_t kOfEachSize = 3;
  if (pixels.size() < kWorthIt) return;
  pixels.resize(pixels.capacity());   // whoever takes it only makes it smaller, which costs nothing
  std::vector<PictureBytes> tooMany;  // given back after the lock
  // Locals are destroyed in reverse order, so the lock must be declared after tooMany to be
  // released before that memory is freed.
  const std::scoped_lock lock(sparesMutex);
  const auto isAlike = [size = pixels.size()](const auto& one) { return one.size() == size; };
  if (std::ranges::count_if(spares, isAlike) >= kOfEachSize)
    return tooMany.push_back(std::move(pixels));  // or many small ones drive out the large
  spares.push_back(std::move(pixels));
  std::size_t bytes = 0;
  for (const auto& one : spares) bytes += one.size();
  for (; bytes > kSpareBytes; spares.pop_front()) {
    // Counted before the move, which takes the block's size with it.
    bytes -= spares.front().size();
    tooMany.push_back(std::move(spares.front()));
  }
}

std::string PackPage(const Page& page) {
  PictureBytes rgba = page.rgba;
  TakeRowAbove(rgba.data(), std::size_t(page.width) * 4, page.height);
  const std::string outlines = PackOutlines(page.outlines);
  PageHeader header{{}, page.width, page.height, page.mipmaps, std::int32_t(outlines.size())};
  std::memcpy(header.mark, kMark, sizeof kMark);
  const std::size_t before = sizeof header + outlines.size();
  // Room for the worst case, so that packing can't run out of space; what is left over is cut off
  // below.
  std::string out(before + LZ4_compressBound(int(rgba.size())), '\0');
  std::memcpy(out.data(), &header, sizeof header);
  outlines.copy(out.data() + sizeof header, outlines.size());
  const int size = LZ4_compress_HC(reinterpret_cast<const char*>(rgba.data()), out.data() + before, int(rgba.size()),
                                   int(out.size() - before), LZ4HC_CLEVEL_DEFAULT);
  out.resize(before + size);
  return out;
}

std::string ReadPageHead(const std::filesystem::path& file, bool outlines) {
  PageHeader header;
  std::string bytes = Files::Read(file, sizeof header).value_or("");
  if (bytes.size() < sizeof header) return {};
  std::memcpy(&header, bytes.data(), sizeof header);
  return outlines && header.outlines > 0 ? Files::Read(file, sizeof header + std::size_t(header.outlines)).value_or("") : bytes;
}

Page UnpackPage(std::string_view bytes, bool sizeOnly) {
  PageHeader header;
  if (bytes.size() < sizeof header) return {};
  std::memcpy(&header, bytes.data(), sizeof header);
  // 16384 * 16384 * 4 is 2^30, so the size of the pixels still fits the int that LZ4 takes.
  const auto isSide = [](int length) { return length > 0 && length <= 16384; };
  if (std::memcmp(header.mark, kMark, sizeof kMark) != 0 || !isSide(header.width) || !isSide(header.height)) return {};
  Page page{{header.width, header.height, {}}, header.mipmaps != 0};
  bytes.remove_prefix(sizeof header);
  if (sizeOnly && bytes.empty()) return page;  // nobody will draw it
  if (header.outlines < 0 || std::size_t(header.outlines) > bytes.size()) return {};
  if (!UnpackOutlines(bytes.substr(0, std::size_t(header.outlines)), page.outlines)) return {};
  bytes.remove_prefix(std::size_t(header.outlines));
  if (sizeOnly) return page;
  const std::size_t bytesOfPixels = std::size_t(header.width) * header.height * 4;
  page.rgba = TakeMemory(bytesOfPixels);
  const int size = LZ4_decompress_safe(bytes.data(), reinterpret_cast<char*>(page.rgba.data()), int(bytes.size()), int(bytesOfPixels));
  // LZ4 returns a negative number for malformed data and a smaller one when the data yields too
  // few pixels; both count as damaged.
  if (size != int(bytesOfPixels)) return {};
  AddRowAbove(page.rgba.data(), std::size_t(header.width) * 4, header.height);
  return page;
}

}  // namespace engine
