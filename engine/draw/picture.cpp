/*
 * Turns the bytes of a PNG or JPEG into RGBA pixels, or into empty ones when they cannot be used.
 * DecodePicture first checks the size stated in the header and only then hands the bytes to the
 * decoder their first bytes call for. JPEG is unpacked here with stb_image, PNG by DecodePng.
 */
#include "engine/draw/picture.h"

#include <memory>

#define STB_IMAGE_IMPLEMENTATION
#define STB_IMAGE_STATIC
#define STBI_ONLY_JPEG
#define STBI_NO_STDIO
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wunused-function"
#pragma GCC diagnostic ignored "-Wsign-compare"
#include <stb/stb_image.h>
#pragma GCC diagnostic pop

namespace engine {

PictureKind KindOfPicture(std::string_view firstBytes) {
  if (firstBytes.starts_with("\x89PNG\r\n\x1a\n")) return PictureKind::Png;
  return firstBytes.starts_with("\xff\xd8\xff") ? PictureKind::Jpeg : PictureKind::None;
}

static Pixels DecodeJpeg(std::string_view bytes) {
  Pixels pixels;
  // The holder frees the buffer on each way out. Four channels are asked for; a JPEG has no alpha,
  // so it becomes 255 and the colours already count as premultiplied.
  const std::unique_ptr<stbi_uc, decltype(&stbi_image_free)> rgba(
      stbi_load_from_memory(reinterpret_cast<const stbi_uc*>(bytes.data()), static_cast<int>(bytes.size()), &pixels.width, &pixels.height,
                            nullptr, 4),
      stbi_image_free);
  // A fresh result, because width and height may have been written before the failure.
  if (!rgba) return {};
  pixels.rgba.assign(rgba.get(), rgba.get() + std::size_t{4} * pixels.width * pixels.height);
  return pixels;
}

// What a picture says of its size is believed only up to here, for memory is taken for it before anything else is read.
static bool IsBelievable(std::string_view bytes) {
  // At this limit the RGBA pixels take 4096 * 4096 * 4 bytes, which is 64 MiB.
  constexpr int kLargest = 4096;
  int width = 0, height = 0, channels = 0;
  if (KindOfPicture(bytes) == PictureKind::Png) {
    const auto number = [&](std::size_t at) {  // the highest byte first
      int value = 0;
      // Missing bytes or a value too large to shift give 4097, and further bytes cannot bring it
      // back under the limit. The bytes 0, 0, 16, 0 give 4096, which just passes.
      for (std::size_t i = at; i < at + 4; ++i) value = i < bytes.size() && value < 1 << 20 ? value << 8 | std::uint8_t(bytes[i]) : kLargest + 1;
      return value;
    };
    width = number(16), height = number(20);
  } else {
    // Bytes that cannot be read leave both sizes at 0 and are refused below.
    stbi_info_from_memory(reinterpret_cast<const stbi_uc*>(bytes.data()), static_cast<int>(bytes.size()), &width, &height, &channels);
  }
  return width > 0 && height > 0 && width <= kLargest && height <= kLargest;
}

Pixels DecodePicture(std::string_view bytes) {
  if (!IsBelievable(bytes)) return {};
  switch (KindOfPicture(bytes)) {
    case PictureKind::Png: return DecodePng(bytes);
    case PictureKind::Jpeg: return DecodeJpeg(bytes);
    case PictureKind::None: break;
  }
  return {};
}

}  // namespace engine
