#include "engine/draw/texture.h"

#include <GLES3/gl3.h>

#include <atomic>
#include <chrono>
#include <cstring>
#include <future>
#include <limits>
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
PictureBytes Halve(const std::uint8_t* from, int width, int height) {
  const int w = std::max(1, width / 2), h = std::max(1, height / 2);
  const int right = width > 1 ? 4 : 0, down = height > 1 ? width * 4 : 0;
  constexpr std::uint32_t kEveryOther = 0x00ff00ff, kHalf = 0x00020002;
  const auto at = [](const std::uint8_t* pixel) {
    std::uint32_t colour;
    std::memcpy(&colour, pixel, sizeof colour);
    return colour;
  };
  PictureBytes half = TakeMemory(std::size_t(w) * h * 4);
  for (int y = 0; y < h; ++y) {
    const std::uint8_t* row = from + std::size_t(y) * 2 * width * 4;
    std::uint8_t* out = half.data() + std::size_t(y) * w * 4;
    for (int x = 0; x < w; ++x, row += 8, out += 4) {  // two channels at once
      std::uint32_t even = kHalf, odd = kHalf;
      for (const std::uint32_t colour : {at(row), at(row + right), at(row + down), at(row + right + down)})
        even += colour & kEveryOther, odd += colour >> 8 & kEveryOther;
      const std::uint32_t mean = (even >> 2 & kEveryOther) | (odd >> 2 & kEveryOther) << 8;
      std::memcpy(out, &mean, sizeof mean);
    }
  }
  return half;
}

// So much of 256 of the second colour, all four channels at once.
std::uint32_t Mix(std::uint32_t first, std::uint32_t second, std::uint32_t part) {
  constexpr std::uint32_t kEveryOther = 0x00ff00ff, kHalf = 0x00800080;
  const std::uint32_t even = (first & kEveryOther) * (256 - part) + (second & kEveryOther) * part + kHalf;
  const std::uint32_t odd = (first >> 8 & kEveryOther) * (256 - part) + (second >> 8 & kEveryOther) * part + kHalf;
  return (even >> 8 & kEveryOther) | (odd & ~kEveryOther);
}

// To a size that isn't much smaller: as the card would draw it.
PictureBytes Shrink(const PictureBytes& from, int width, int height, int toWidth, int toHeight) {
  PictureBytes shrunk = TakeMemory(std::size_t(toWidth) * toHeight * 4);
  struct Between {
    int first, second;
    std::uint32_t part;  // of the second, out of 256
  };
  const auto between = [](int at, int length, int toLength) {
    const int place = std::clamp(int((at + 0.5f) * float(length) / float(toLength) * 256) - 128, 0, (length - 1) * 256);
    return Between{place / 256, std::min(place / 256 + 1, length - 1), std::uint32_t(place % 256)};
  };
  std::vector<Between> columns;
  for (int x = 0; x < toWidth; ++x) columns.push_back(between(x, width, toWidth));
  const std::size_t wide = std::size_t(width), bytes = wide * 4;
  std::vector<std::uint32_t> upper(wide), lower(wide), row(wide), out(columns.size());
  for (int y = 0; y < toHeight; ++y) {
    const Between rows = between(y, height, toHeight);
    std::memcpy(upper.data(), &from[std::size_t(rows.first) * bytes], bytes);
    std::memcpy(lower.data(), &from[std::size_t(rows.second) * bytes], bytes);
    for (std::size_t x = 0; x < row.size(); ++x) row[x] = Mix(upper[x], lower[x], rows.part);
    for (std::size_t x = 0; x < out.size(); ++x)
      out[x] = Mix(row[std::size_t(columns[x].first)], row[std::size_t(columns[x].second)], columns[x].part);
    std::memcpy(&shrunk[std::size_t(y) * out.size() * 4], out.data(), out.size() * 4);
  }
  return shrunk;
}

// All levels below the picture itself.
std::vector<PictureBytes> Halvings(const std::uint8_t* rgba, int width, int height, int levels) {
  std::vector<PictureBytes> smaller;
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

unsigned MakeTexture(int width, int height, int levels, unsigned form = GL_RGBA8) {
  bytesInUse += BytesOf(width, height, levels) / (form == GL_R8 ? 4 : 1);
  unsigned id = 0;
  glGenTextures(1, &id);
  glBindTexture(GL_TEXTURE_2D, id);
  glTexStorage2D(GL_TEXTURE_2D, levels, form, width, height);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, levels > 1 ? FilterForSmaller() : GL_LINEAR);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
  return id;
}

void Release(unsigned id, unsigned framebuffer, std::size_t bytes) {
  if (!id) return;
  bytesInUse -= bytes;
  auto release = [id, framebuffer] {
    if (!Window::HasContext()) return;
    if (framebuffer) glDeleteFramebuffers(1, &framebuffer);
    glDeleteTextures(1, &id);
  };
  if (Tasks::IsMainThread()) release();
  else Tasks::OnMainThread(release);
}

}  // namespace

std::shared_ptr<Texture> Texture::FromPixels(int width, int height, const std::uint8_t* rgba, bool mipmaps) {
  auto texture = std::make_shared<Texture>();
  texture->width = width, texture->height = height;
  texture->Fill(rgba, mipmaps);
  return texture;
}

std::shared_ptr<Texture> Texture::ForInk(int width, int height) {
  auto texture = std::make_shared<Texture>();
  texture->width = width, texture->height = height, texture->isInk_ = true;
  if (!Window::CanDraw()) return texture;
  MakeRoom(texture->bytes_ = std::size_t(width) * height, true);
  texture->id = MakeTexture(width, height, 1, GL_R8);
  for (const int channel : {GL_TEXTURE_SWIZZLE_G, GL_TEXTURE_SWIZZLE_B, GL_TEXTURE_SWIZZLE_A})
    glTexParameteri(GL_TEXTURE_2D, channel, GL_RED);
  return texture;
}

void Texture::WriteInk(int fromRow, int rows, const std::uint8_t* ink) {
  if (!id) return;
  glBindTexture(GL_TEXTURE_2D, id);
  glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
  glTexSubImage2D(GL_TEXTURE_2D, 0, 0, fromRow, width, rows, GL_RED, GL_UNSIGNED_BYTE, ink);
}

// --- those that come when they are seen ----------------------------------------------------------

constexpr std::size_t kRoom = 96'000'000, kSpare = 8'000'000;  // a cheap tablet has little more; the largest page of a view
constexpr std::int64_t kMoment = 10, kLongAgo = 300;           // frames

static std::vector<std::weak_ptr<Texture>>& Returning() {  // that can leave the card and come back
  static std::vector<std::weak_ptr<Texture>> textures;
  return textures;
}

std::shared_ptr<Texture> Texture::Later(int width, int height, std::function<Contents()> unpack, bool again) {
  auto texture = std::make_shared<Texture>();
  texture->width = width, texture->height = height;
  if (!Window::CanDraw()) return texture;
  texture->unpack_ = std::move(unpack), texture->again_ = again;
  if (again) Returning().push_back(texture);
  return texture;
}

// Each step down takes half the memory.
static float PartAfter(int steps) { return std::pow(0.5f, float(steps) / 2); }

// On its way to the card, where it takes the place of a smaller size, if there is one.
struct Texture::Coming {
  std::vector<PictureBytes> sizes;  // each half as large as the one before
  std::atomic_flag isTaken;         // by whoever unpacks it: a worker, or the frame that can't wait until one is free
  std::future<void> unpacked;
  const int wantedSteps;
  int steps = 0, width = 0, height = 0;  // of the largest
  unsigned id = 0;
  std::size_t bytes = 0;
  int level = 0, row = 0;  // where the next piece begins
  int waited = 0;          // frames for room

  explicit Coming(int wantedSteps) : wantedSteps(wantedSteps) {}
  ~Coming() {
    Release(id, 0, bytes);
    if (sizes.empty()) return;
    Tasks::Run([sizes = std::move(sizes)]() mutable {  // giving memory back takes a while
      for (auto& size : sizes) ReuseMemory(std::move(size));
    });
  }
  void Unpack(const std::function<Contents()>& unpack, int wholeWidth, int wholeHeight) {
    Contents contents = unpack();
    if (contents.rgba.empty()) return;
    width = wholeWidth, height = wholeHeight;
    if (contents.mipmaps) {
      for (; steps + 2 <= wantedSteps; steps += 2) {
        ReuseMemory(std::exchange(contents.rgba, Halve(contents.rgba.data(), width, height)));
        width = std::max(1, width / 2), height = std::max(1, height / 2);
      }
      if (steps < wantedSteps) {
        const int w = int(std::ceil(float(width) * PartAfter(1))), h = int(std::ceil(float(height) * PartAfter(1)));
        ReuseMemory(std::exchange(contents.rgba, Shrink(contents.rgba, width, height, w, h)));
        width = w, height = h, ++steps;
      }
    }
    sizes.push_back(std::move(contents.rgba));
    if (!contents.mipmaps) return;
    for (auto& smaller : Halvings(sizes[0].data(), width, height, LevelsFor(width, height))) sizes.push_back(std::move(smaller));
  }
};

// Nobody sees that a picture is a tenth larger than it was painted.
int Texture::StepsUnseen() const {
  int steps = 0;
  while (again_ && scale_ > 0 && steps < 4 && scale_ < 1.1f * PartAfter(steps + 1)) ++steps;
  return steps;
}

void Texture::ShowAt(float scale) { scale_ = std::max(scale_, scale), drawn_ = Time::Frame(); }

void Texture::Prepare() {
  drawn_ = Time::Frame();
  if (!unpack_ || IsSharp()) return;
  constexpr float kBlurred = 1.4f;  // whoever comes nearer doesn't reach that before the larger size is there
  if (id && scale_ < kBlurred * PartAfter(steps_)) return void(PrepareAhead());
  if (!coming_ || coming_->wantedSteps > StepsUnseen()) coming_ = std::make_shared<Coming>(StepsUnseen());
  if (coming_->isTaken.test_and_set()) coming_->unpacked.wait();
  else coming_->Unpack(unpack_, width, height);
  int all = std::numeric_limits<int>::max();
  Send(all, true);
  Arrive();
}

// What the card may still take in this frame: a large picture as a whole would be felt, and so would many small ones at once.
static int& BytesLeft() {
  constexpr int kBytes = 3 << 20;
  static std::int64_t frame = -1;
  static int left = 0;
  if (std::exchange(frame, Time::Frame()) != Time::Frame()) left = kBytes;
  return left;
}

// As many bytes; true after the last piece.
bool Texture::Send(int& left, bool isNeededNow) {
  Coming& c = *coming_;
  const int count = int(c.sizes.size());
  if (count == 0) return true;
  if (!c.id) {
    MakeRoom(c.bytes = BytesOf(c.width, c.height, count), isNeededNow);
    c.id = MakeTexture(c.width, c.height, count);
    left -= c.width * c.height * 4;  // a software driver clears the memory first, which takes longer than filling it
  }
  glBindTexture(GL_TEXTURE_2D, c.id);
  glPixelStorei(GL_UNPACK_ALIGNMENT, 4);
  while (left > 0 && c.level < count) {
    const int w = std::max(1, c.width >> c.level), h = std::max(1, c.height >> c.level);
    const int rows = std::clamp(left / (w * 4), 1, h - c.row);
    glTexSubImage2D(GL_TEXTURE_2D, c.level, 0, c.row, w, rows, GL_RGBA, GL_UNSIGNED_BYTE,
                    c.sizes[std::size_t(c.level)].data() + std::size_t(c.row) * w * 4);
    left -= rows * w * 4;
    if ((c.row += rows) == h) ++c.level, c.row = 0;
  }
  return c.level == count;
}

void Texture::Arrive() {
  std::swap(id, coming_->id), std::swap(bytes_, coming_->bytes);
  steps_ = coming_->steps;
  coming_ = nullptr;
  if (!again_ || !id) unpack_ = nullptr;
}

bool Texture::PrepareAhead() {
  drawn_ = Time::Frame();
  if (!unpack_ || (!coming_ && IsSharp())) return true;
  if (!coming_) {
    coming_ = std::make_shared<Coming>(StepsUnseen());
    coming_->unpacked = Tasks::Run([coming = std::weak_ptr(coming_), unpack = unpack_, w = width, h = height] {
      if (const auto wanted = coming.lock(); wanted && !wanted->isTaken.test_and_set()) wanted->Unpack(unpack, w, h);
    });
    return false;
  }
  if (coming_->unpacked.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return false;
  if (!coming_->id && bytesInUse > kRoom - kSpare && coming_->waited++ < 2 * kMoment) {
    MakeRoom(kSpare, false);  // what was seen a moment ago may be about to leave
    return false;
  }
  // All that is there is seen, too: this one stays unpacked until it is drawn itself. A sharper size comes, as it takes the place of another.
  if (!id && !coming_->id && again_ && bytesInUse + BytesOf(coming_->width, coming_->height, int(coming_->sizes.size())) > kRoom)
    return true;
  if (BytesLeft() > 0 && Send(BytesLeft(), false)) Arrive();
  return false;  // whoever waits goes on in a frame that has nothing else to do
}

void Texture::Leave() {
  Release(std::exchange(id, 0), 0, std::exchange(bytes_, 0));
  scale_ = 0;
}

// Who was drawn longest ago leaves first. What this frame draws stays, and so does what was there a moment ago unless the frame itself needs
// the room: it would only come back.
void Texture::MakeRoom(std::size_t bytes, bool isNeededNow) {
  std::erase_if(Returning(), [](const auto& one) {
    const auto texture = one.lock();
    if (texture && texture->coming_ && std::abs(Time::Frame() - texture->drawn_) > kLongAgo) texture->coming_ = nullptr;
    return !texture;
  });
  while (bytesInUse + bytes > kRoom) {
    std::shared_ptr<Texture> oldest;
    std::int64_t longest = isNeededNow ? 0 : kMoment;
    for (const auto& one : Returning())
      if (const auto texture = one.lock(); texture && texture->id && std::abs(Time::Frame() - texture->drawn_) > longest)
        oldest = texture, longest = std::abs(Time::Frame() - texture->drawn_);
    if (!oldest) return;
    oldest->Leave();
  }
}

// --- all others ----------------------------------------------------------------------------------

void Texture::Fill(const std::uint8_t* rgba, bool mipmaps) {
  if (Allocate(mipmaps)) Update(rgba);
}

bool Texture::Allocate(bool mipmaps) {
  if (!Window::CanDraw() || width <= 0 || height <= 0) return false;
  if (mipmaps) levels_ = LevelsFor(width, height);
  MakeRoom(bytes_ = BytesOf(width, height, levels_), true);
  id = MakeTexture(width, height, levels_);
  return true;
}

std::shared_ptr<Texture> Texture::ForDrawing(int width, int height) {
  auto texture = std::make_shared<Texture>();
  texture->width = width, texture->height = height;
  if (!Window::CanDraw() || width <= 0 || height <= 0) return texture;
  MakeRoom(texture->bytes_ = BytesOf(width, height, 1), true);
  texture->id = MakeTexture(width, height, 1);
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

void Texture::Upload(const std::uint8_t* rgba, const std::vector<PictureBytes>& smaller) {
  glBindTexture(GL_TEXTURE_2D, id);
  glPixelStorei(GL_UNPACK_ALIGNMENT, 4);
  for (int level = 0; level < levels_; ++level) {
    const std::uint8_t* pixels = level == 0 ? rgba : smaller[static_cast<std::size_t>(level) - 1].data();
    glTexSubImage2D(GL_TEXTURE_2D, level, 0, 0, std::max(1, width >> level), std::max(1, height >> level), GL_RGBA, GL_UNSIGNED_BYTE,
                    pixels);
  }
}

PictureBytes Texture::Pixels() {
  Prepare();
  PictureBytes pixels;
  if (!id) return pixels;
  pixels.resize(std::size_t(width) * height * 4);
  unsigned reader = framebuffer;
  if (!reader) glGenFramebuffers(1, &reader);
  glBindFramebuffer(GL_FRAMEBUFFER, reader);
  if (!framebuffer) glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, id, 0);
  glPixelStorei(GL_PACK_ALIGNMENT, 4);
  glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
  if (!framebuffer) glDeleteFramebuffers(1, &reader);
  for (std::size_t i = 0; isInk_ && i < pixels.size(); ++i) pixels[i] = pixels[i / 4 * 4];
  return pixels;
}

Texture::~Texture() { Release(id, framebuffer, bytes_); }

}  // namespace engine
