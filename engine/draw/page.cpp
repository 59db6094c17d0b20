#include <lz4hc.h>

#include <cstring>
#include <utility>

#include "engine/draw/pack.h"

namespace engine {
namespace {

constexpr char kMark[8] = {'P', 'A', 'G', 'E', ' ', '2', '\r', '\n'};  // the line end tells files that were "converted"
struct PageHeader {
  char mark[8];
  std::int32_t width, height, mipmaps;
};
static_assert(sizeof(PageHeader) == kPageHeader);

// In steps of one row: each byte less the one above it, and back.
void TakeRowAbove(std::uint8_t* rgba, std::size_t row, int height) {
  for (std::size_t at = row * (height - 1); at > 0; at -= row)
    for (std::size_t i = 0; i < row; ++i) rgba[at + i] = std::uint8_t(rgba[at + i] - rgba[at - row + i]);
}
void AddRowAbove(std::uint8_t* rgba, std::size_t row, int height) {
  for (std::size_t at = row; at < row * height; at += row)
    for (std::size_t i = 0; i < row; ++i) rgba[at + i] = std::uint8_t(rgba[at + i] + rgba[at - row + i]);
}

constexpr std::size_t kLargest = 16 << 20;  // bytes of a page's pixels
thread_local std::vector<std::uint8_t> spare;

}  // namespace

void ReuseMemory(std::vector<std::uint8_t> pixels) {
  if (pixels.capacity() >= kLargest) spare = std::move(pixels);
  else if (spare.empty()) spare.reserve(kLargest);  // takes no more than the largest page that comes
}

std::string PackPage(const Page& page) {
  std::vector<std::uint8_t> rgba = page.rgba;
  TakeRowAbove(rgba.data(), std::size_t(page.width) * 4, page.height);
  PageHeader header{{}, page.width, page.height, page.mipmaps};
  std::memcpy(header.mark, kMark, sizeof kMark);
  std::string out(sizeof header + LZ4_compressBound(int(rgba.size())), '\0');
  std::memcpy(out.data(), &header, sizeof header);
  const int size = LZ4_compress_HC(reinterpret_cast<const char*>(rgba.data()), out.data() + sizeof header, int(rgba.size()),
                                   int(out.size() - sizeof header), LZ4HC_CLEVEL_DEFAULT);
  out.resize(sizeof header + size);
  return out;
}

Page UnpackPage(std::string_view bytes, bool sizeOnly) {
  PageHeader header;
  if (bytes.size() < sizeof header) return {};
  std::memcpy(&header, bytes.data(), sizeof header);
  const auto isSide = [](int length) { return length > 0 && length <= 16384; };
  if (std::memcmp(header.mark, kMark, sizeof kMark) != 0 || !isSide(header.width) || !isSide(header.height)) return {};
  Page page{{header.width, header.height, {}}, header.mipmaps != 0};
  if (sizeOnly) return page;
  const std::size_t bytesOfPixels = std::size_t(header.width) * header.height * 4;
  if (bytesOfPixels <= spare.capacity()) page.rgba = std::exchange(spare, {});
  page.rgba.resize(bytesOfPixels);
  const int size = LZ4_decompress_safe(bytes.data() + sizeof header, reinterpret_cast<char*>(page.rgba.data()),
                                       int(bytes.size() - sizeof header), int(page.rgba.size()));
  if (size != int(page.rgba.size())) return {};
  AddRowAbove(page.rgba.data(), std::size_t(header.width) * 4, header.height);
  return page;
}

}  // namespace engine
