/*
 * Works out how often a recorded frame paints each place of the screen, without drawing anything.
 * Count sorts the frame's indices by command and goes through the commands in order, as what
 * covers what depends on it. Paint splits them into triangles, and PaintTriangle lays a coat on
 * each place inside, in the topmost of a stack of targets. The coats of a place form a chain
 * through their indices, which Cover follows when something opaque comes on top. The sums are kept
 * by texture and at the end divided by the number of places.
 */
#include "painted.h"

#include <cmath>

using namespace engine;

namespace {

constexpr int kStep = 4;  // pixels

float Cross(Vec2 a, Vec2 b) { return a.x * b.y - a.y * b.x; }

bool PutsDown(const DrawCommand& command) { return command.kind == DrawCommand::EndAside; }

}  // namespace

Painted PaintCounter::Count(const DrawList::State& frame) {
  frame_ = &frame;
  columns_ = int(frame.size.x) / kStep, rows_ = int(frame.size.y) / kStep;
  byTexture.clear(), targets_.clear(), coats_.clear();
  Begin();

  std::vector<std::vector<std::uint32_t>> corners(frame.commands.size());
  for (const IndexRun& run : frame.runs) {
    const auto from = frame.indices.begin() + run.first;
    corners[std::size_t(run.command)].insert(corners[std::size_t(run.command)].end(), from, from + run.count);
  }
  Painted painted;
  for (std::size_t i = 0; i < corners.size(); ++i) {
    const DrawCommand& command = frame.commands[i];
    if (command.kind == DrawCommand::BeginAside || command.kind == DrawCommand::BeginMask) Begin();
    if (command.kind == DrawCommand::EndMask) targets_.pop_back();
    if (PutsDown(command) || command.kind == DrawCommand::Shapes) Paint(command, corners[i]);
    painted.calls += command.count > 0;
  }
  // A frame of 1920 x 1080 has 480 x 270 = 129,600 places, so a picture that fills it once adds
  // 1.0 to all.
  const double places = columns_ * rows_;
  for (auto& [texture, one] : byTexture) {
    one.all /= places, one.clear /= places, one.hidden /= places;
    painted.all += one.all, painted.clear += one.clear, painted.hidden += one.hidden;
  }
  return painted;
}

void PaintCounter::Begin() {
  const auto places = std::size_t(columns_ * rows_);
  targets_.push_back({std::vector<int>(places, -1), std::vector<char>(places)});
}

void PaintCounter::Paint(const DrawCommand& command, const std::vector<std::uint32_t>& corners) {
  Target aside;
  // The picture aside leaves the stack first, so that its triangles paint the target beneath it.
  if (PutsDown(command)) std::swap(aside, targets_.back()), targets_.pop_back();
  for (std::size_t i = 0; i + 2 < corners.size(); i += 3) {
    const ScreenVertex* triangle[3];
    for (std::size_t n = 0; n < 3; ++n) triangle[n] = &frame_->vertices[corners[i + n]];
    PaintTriangle(command, triangle, PutsDown(command) ? &aside : nullptr);
  }
}

void PaintCounter::PaintTriangle(const DrawCommand& command, const ScreenVertex* corners[3], const Target* putDown) {
  // Whole numbers are the middles of places: with z = 1, pixel 10 becomes 10 / 4 - 0.5 = 2, and
  // place 2 spans pixels 8 to 12.
  const auto on = [&](int n) { return Vec2(corners[n]->place) / std::max(1e-3f, corners[n]->place.z) / float(kStep) - 0.5f; };
  const Vec2 from = on(0), toB = on(1) - from, toC = on(2) - from;
  const float area = Cross(toB, toC);
  if (std::abs(area) < 1e-6f) return;
  const Vec2 low = from + glm::min(Vec2(0), glm::min(toB, toC)), high = from + glm::max(Vec2(0), glm::max(toB, toC));
  const int left = std::max(0, int(std::ceil(low.x))), right = std::min(columns_ - 1, int(std::floor(high.x)));
  const int bottom = std::max(0, int(std::ceil(low.y))), top = std::min(rows_ - 1, int(std::floor(high.y)));
  Painted& of = byTexture[command.texture.get()];
  for (int y = bottom; y <= top; ++y)
    for (int x = left; x <= right; ++x) {
      const Vec2 at = Vec2(x, y) - from;
      // Area keeps its sign, so triangles of either winding give positive parts inside.
      const float partB = Cross(at, toC) / area, partC = Cross(toB, at) / area;
      if (partB < 0 || partC < 0 || partB + partC >= 1) continue;
      const auto place = std::size_t(y * columns_ + x);
      const Vec2 uv = corners[0]->uv + (corners[1]->uv - corners[0]->uv) * partB + (corners[2]->uv - corners[0]->uv) * partC;
      const float tint = float(corners[0]->color >> 24) / 255;
      const float alpha = putDown ? tint * float(putDown->isOpaque[place]) : Opacity(command, uv) * (command.look == Look::MaskShape ? 1 : tint);
      Target& target = targets_.back();
      ++of.all;
      if (!putDown && alpha <= 0) {
        ++of.clear;
        continue;
      }
      // Cover comes before the new coat is pushed, or that coat would count itself as hidden.
      if (alpha >= 1) Cover(target.top[place]), target.isOpaque[place] = true;
      coats_.push_back({&of, std::exchange(target.top[place], int(coats_.size()))});
    }
}

// Leaves top at -1, so no coat is counted as hidden twice: over three coats an opaque one hides
// three, the next opaque one hides only that one.
void PaintCounter::Cover(int& top) {
  for (; top >= 0; top = coats_[std::size_t(top)].below) ++coats_[std::size_t(top)].of->hidden;
}

float PaintCounter::Opacity(const DrawCommand& command, Vec2 uv) {
  if (!command.texture) return 1;
  Texture& texture = *command.texture;
  // Kept from frame to frame, so a texture's pixels are read once. Places without pixel data stay
  // at 255, opaque.
  auto& alpha = alpha_[&texture];
  if (alpha.empty()) {
    const engine::PictureBytes pixels = texture.Pixels();
    alpha.assign(std::size_t(texture.width) * texture.height, 255);
    for (std::size_t i = 0; i < alpha.size() && i * 4 + 3 < pixels.size(); ++i) alpha[i] = pixels[i * 4 + 3];
  }
  const int x = std::clamp(int(uv.x * float(texture.width)), 0, texture.width - 1), y = std::clamp(int(uv.y * float(texture.height)), 0, texture.height - 1);
  return float(alpha[std::size_t(y * texture.width + x)]) / 255;
}
