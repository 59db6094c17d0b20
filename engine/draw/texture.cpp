#include "engine/draw/texture.h"

#include <GLES3/gl3.h>

#include <atomic>
#include <chrono>
#include <cstring>
#include <future>
#include <utility>

#include "engine/base/tasks.h"
#include "engine/base/time.h"
#include "engine/draw/pack.h"
#include "engine/draw/window.h"

namespace engine {
namespace {

std::atomic<std::size_t> bytesInUse = 0;

std::size_t BytesOf(int width, int height, int levels) {
  std::size_t bytes = 0;
  for (int level = 0; level < levels; ++level) bytes += std::size_t(std::max(1, width >> level)) * std::max(1, height >> level) * 4;
  return bytes;
}

// Five halvings: no picture is ever shown smaller than a thirtieth, and tiny levels mix neighbours of the atlas.
int LevelsFor(int width, int height) {
  int levels = 1;
  while (levels < 6 && std::min(width, height) >> levels > 0) ++levels;
  return levels;
}

// Each pixel of the result is the mean of four. Done here rather than by the driver: a software driver compiles a
// shader for it first, which costs more than all our pictures together.
std::vector<std::uint8_t> Halve(const std::uint8_t* from, int width, int height) {
  const int w = std::max(1, width / 2), h = std::max(1, height / 2);
  const int right = width > 1 ? 4 : 0, down = height > 1 ? width * 4 : 0;
  std::vector<std::uint8_t> half(std::size_t(w) * h * 4);
  for (int y = 0; y < h; ++y) {
    const std::uint8_t* row = from + std::size_t(y) * 2 * width * 4;
    std::uint8_t* out = half.data() + std::size_t(y) * w * 4;
    for (int x = 0; x < w; ++x, row += 8, out += 4)
      for (int c = 0; c < 4; ++c) out[c] = std::uint8_t((row[c] + row[c + right] + row[c + down] + row[c + right + down] + 2) / 4);
  }
  return half;
}

// All levels below the picture itself.
std::vector<std::vector<std::uint8_t>> Halvings(const std::uint8_t* rgba, int width, int height, int levels) {
  std::vector<std::vector<std::uint8_t>> smaller;
  for (int level = 1; level < levels; ++level) {
    smaller.push_back(Halve(rgba, width, height));
    rgba = smaller.back().data();
    width = std::max(1, width / 2), height = std::max(1, height / 2);
  }
  return smaller;
}

// Between two mipmaps a software driver takes the better one: mixing both costs half as much again.
int FilterForSmaller() {
  static const bool isSoftware = std::strstr(reinterpret_cast<const char*>(glGetString(GL_RENDERER)), "llvmpipe");
  return isSoftware ? GL_LINEAR_MIPMAP_NEAREST : GL_LINEAR_MIPMAP_LINEAR;
}

unsigned MakeTexture(int width, int height, int levels) {
  unsigned id = 0;
  glGenTextures(1, &id);
  glBindTexture(GL_TEXTURE_2D, id);
  glTexStorage2D(GL_TEXTURE_2D, levels, GL_RGBA8, width, height);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, levels > 1 ? FilterForSmaller() : GL_LINEAR);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
  return id;
}

}  // namespace

std::shared_ptr<Texture> Texture::FromPixels(int width, int height, const std::uint8_t* rgba, bool mipmaps) {
  auto texture = std::make_shared<Texture>();
  texture->width = width, texture->height = height;
  texture->Fill(rgba, mipmaps);
  return texture;
}

std::shared_ptr<Texture> Texture::Later(int width, int height, std::function<Contents()> unpack) {
  auto texture = std::make_shared<Texture>();
  texture->width = width, texture->height = height;
  if (Window::CanDraw()) texture->unpack_ = std::move(unpack);
  return texture;
}

struct Texture::Ahead {
  Contents contents;
  std::vector<std::vector<std::uint8_t>> smaller;  // its mipmaps
  std::future<void> done;
  int level = 0, row = 0;  // where the next piece begins
};

void Texture::Prepare() {
  if (!unpack_) return;
  const auto unpack = std::exchange(unpack_, nullptr);
  const auto ahead = std::exchange(ahead_, nullptr);
  if (ahead) ahead->done.wait();
  Contents contents = ahead ? std::move(ahead->contents) : unpack();
  if (contents.rgba.empty()) return;
  if (!ahead) Fill(contents.rgba.data(), contents.mipmaps);
  else if (id || Allocate(contents.mipmaps)) Upload(contents.rgba.data(), ahead->smaller);
  ReuseMemory(std::move(contents.rgba));
}

// What the card may still take in this frame: a large picture as a whole would be felt, and so would many small ones at once.
static int& BytesLeft() {
  constexpr int kBytes = 3 << 20;
  static std::int64_t frame = -1;
  static int left = 0;
  if (std::exchange(frame, Time::Frame()) != Time::Frame()) left = kBytes;
  return left;
}

// True after the last piece.
bool Texture::SendPiece() {
  Ahead& ahead = *ahead_;
  if (ahead.contents.rgba.empty()) return true;
  if (!id) {
    if (!Allocate(ahead.contents.mipmaps)) return true;
    BytesLeft() -= width * height * 4;  // a software driver clears the memory first, which takes longer than filling it
  }
  glBindTexture(GL_TEXTURE_2D, id);
  glPixelStorei(GL_UNPACK_ALIGNMENT, 4);
  for (int& left = BytesLeft(); left > 0 && ahead.level < levels_;) {
    const int w = std::max(1, width >> ahead.level), h = std::max(1, height >> ahead.level);
    const auto& pixels = ahead.level == 0 ? ahead.contents.rgba : ahead.smaller[static_cast<std::size_t>(ahead.level) - 1];
    const int rows = std::clamp(left / (w * 4), 1, h - ahead.row);
    glTexSubImage2D(GL_TEXTURE_2D, ahead.level, 0, ahead.row, w, rows, GL_RGBA, GL_UNSIGNED_BYTE,
                    pixels.data() + std::size_t(ahead.row) * w * 4);
    left -= rows * w * 4;
    if ((ahead.row += rows) == h) ++ahead.level, ahead.row = 0;
  }
  return ahead.level == levels_;
}

bool Texture::PrepareAhead() {
  if (!unpack_) return true;
  if (!ahead_) {
    ahead_ = std::make_shared<Ahead>();
    ahead_->done = Tasks::Run([ahead = std::weak_ptr(ahead_), unpack = unpack_, w = width, h = height] {
      const auto wanted = ahead.lock();
      if (!wanted) return;
      wanted->contents = unpack();
      const Contents& contents = wanted->contents;
      if (contents.mipmaps && !contents.rgba.empty()) wanted->smaller = Halvings(contents.rgba.data(), w, h, LevelsFor(w, h));
    });
    return false;
  }
  if (ahead_->done.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return false;
  if (BytesLeft() <= 0 || !SendPiece()) return false;
  unpack_ = nullptr, ahead_ = nullptr;
  return false;  // whoever waits goes on in a frame that has nothing else to do
}

void Texture::Fill(const std::uint8_t* rgba, bool mipmaps) {
  if (Allocate(mipmaps)) Update(rgba);
}

bool Texture::Allocate(bool mipmaps) {
  if (!Window::CanDraw() || width <= 0 || height <= 0) return false;
  if (mipmaps) levels_ = LevelsFor(width, height);
  id = MakeTexture(width, height, levels_);
  bytesInUse += BytesOf(width, height, levels_);
  return true;
}

std::shared_ptr<Texture> Texture::ForDrawing(int width, int height) {
  auto texture = std::make_shared<Texture>();
  texture->width = width, texture->height = height;
  if (!Window::CanDraw() || width <= 0 || height <= 0) return texture;
  texture->id = MakeTexture(width, height, 1);
  bytesInUse += BytesOf(width, height, 1);
  glGenFramebuffers(1, &texture->framebuffer);
  glBindFramebuffer(GL_FRAMEBUFFER, texture->framebuffer);
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture->id, 0);
  glClearColor(0, 0, 0, 0);
  glClear(GL_COLOR_BUFFER_BIT);
  return texture;
}

std::shared_ptr<Texture> Texture::White() {
  static std::shared_ptr<Texture> white;
  if (!white || (!white->id && Window::CanDraw())) {
    const std::vector<std::uint8_t> pixels(4 * 4 * 4, 255);
    white = FromPixels(4, 4, pixels.data(), false);
  }
  return white;
}

std::size_t Texture::BytesInUse() { return bytesInUse; }

void Texture::Update(const std::uint8_t* rgba) {
  if (id && rgba) Upload(rgba, Halvings(rgba, width, height, levels_));
}

void Texture::Upload(const std::uint8_t* rgba, const std::vector<std::vector<std::uint8_t>>& smaller) {
  glBindTexture(GL_TEXTURE_2D, id);
  glPixelStorei(GL_UNPACK_ALIGNMENT, 4);
  for (int level = 0; level < levels_; ++level) {
    const std::uint8_t* pixels = level == 0 ? rgba : smaller[static_cast<std::size_t>(level) - 1].data();
    glTexSubImage2D(GL_TEXTURE_2D, level, 0, 0, std::max(1, width >> level), std::max(1, height >> level), GL_RGBA, GL_UNSIGNED_BYTE,
                    pixels);
  }
}

void Texture::UpdateRows(int from, int count, const std::uint8_t* rgba) {
  if (!id) return;
  glBindTexture(GL_TEXTURE_2D, id);
  glPixelStorei(GL_UNPACK_ALIGNMENT, 4);
  glTexSubImage2D(GL_TEXTURE_2D, 0, 0, from, width, count, GL_RGBA, GL_UNSIGNED_BYTE, rgba + std::size_t(from) * width * 4);
}

std::vector<std::uint8_t> Texture::Pixels() {
  Prepare();
  std::vector<std::uint8_t> pixels;
  if (!id) return pixels;
  pixels.resize(std::size_t(width) * height * 4);
  unsigned reader = framebuffer;
  if (!reader) glGenFramebuffers(1, &reader);
  glBindFramebuffer(GL_FRAMEBUFFER, reader);
  if (!framebuffer) glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, id, 0);
  glPixelStorei(GL_PACK_ALIGNMENT, 4);
  glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
  if (!framebuffer) glDeleteFramebuffers(1, &reader);
  return pixels;
}

Texture::~Texture() {
  if (!id) return;
  bytesInUse -= BytesOf(width, height, levels_);
  auto release = [id = id, framebuffer = framebuffer] {
    if (!Window::HasContext()) return;
    if (framebuffer) glDeleteFramebuffers(1, &framebuffer);
    glDeleteTextures(1, &id);
  };
  if (Tasks::IsMainThread()) release();
  else Tasks::OnMainThread(release);
}

}  // namespace engine
