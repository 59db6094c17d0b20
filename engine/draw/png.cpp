/*
 * Reads and writes PNG through libpng's simplified interface. The file format holds plain colours
 * while Pixels holds premultiplied ones, so decoding multiplies by alpha and writing divides by it
 * again. ReadPng and WritePng add file access and logging around this.
 */
#include "engine/draw/png.h"

#include <png.h>

#include "engine/base/files.h"
#include "engine/base/log.h"

namespace engine {

Pixels DecodePng(std::string_view bytes) {
  Pixels pixels;
  png_image image{};
  image.version = PNG_IMAGE_VERSION;
  if (!png_image_begin_read_from_memory(&image, bytes.data(), bytes.size())) return pixels;
  // Must be set before the size is computed, since PNG_IMAGE_SIZE depends on the format.
  image.format = PNG_FORMAT_RGBA;
  pixels.rgba.resize(PNG_IMAGE_SIZE(image));
  if (!png_image_finish_read(&image, nullptr, pixels.rgba.data(), 0, nullptr)) return {};
  pixels.width = int(image.width), pixels.height = int(image.height);
  // Adding 127 rounds to the nearest: 200 at alpha 128 becomes 25727 / 255, so 100.
  for (std::size_t i = 0; i < pixels.rgba.size(); i += 4)
    for (int c = 0; c < 3; ++c) pixels.rgba[i + c] = std::uint8_t((pixels.rgba[i + c] * pixels.rgba[i + 3] + 127) / 255);
  return pixels;
}

Pixels ReadPng(const std::filesystem::path& file) {
  const auto bytes = Files::Read(file);
  // A file that could not be read and a damaged one end alike, in empty pixels.
  Pixels pixels = bytes ? DecodePng(*bytes) : Pixels{};
  if (pixels.IsEmpty()) Log::Error("no readable PNG picture", file.string());
  return pixels;
}

bool WritePng(const std::filesystem::path& file, const Pixels& pixels) {
  // A copy, so the caller's pixels stay premultiplied.
  PictureBytes plain = pixels.rgba;
  for (std::size_t i = 0; i + 3 < plain.size(); i += 4)
    if (const int alpha = plain[i + 3]; alpha > 0 && alpha < 255)
      for (int c = 0; c < 3; ++c) plain[i + c] = std::uint8_t(std::min(255, (plain[i + c] * 255 + alpha / 2) / alpha));
  png_image image{};
  image.version = PNG_IMAGE_VERSION;
  image.width = unsigned(pixels.width), image.height = unsigned(pixels.height);
  image.format = PNG_FORMAT_RGBA;
  image.flags = PNG_IMAGE_FLAG_FAST;
  // An upper bound for the buffer; writing replaces `size` with the length really used, and only
  // that part is saved.
  png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(image);
  std::string bytes(size, '\0');
  if (pixels.IsEmpty() || !png_image_write_to_memory(&image, bytes.data(), &size, 0, plain.data(), 0, nullptr)) {
    Log::Error("the picture could not be packed", file.string());
    return false;
  }
  return Files::Write(file, std::string_view(bytes).substr(0, size));
}

}  // namespace engine
