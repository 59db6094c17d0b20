/*
 * Draws coloured bands and, in front of them, a line of recent values. Graph::Init has to come
 * first: it sorts the bands, hands them to both renderers and gives the line the size of the
 * background. After that AddValue turns each value into a height and stores it, so the line's data
 * are heights and not what was measured. Bands are kept highest first, so code that stacks them
 * walks the list in reverse, from the bottom up.
 */
#include "tools/performance/graph.h"

#include <ranges>

namespace Quillon::PerformanceMonitor::Graph {

// --- the bands ----------------------------------------------------------------------------------

static int TotalSize(const Sections& sections) {
  int total = 0;
  for (const GraphVerticalSection& band : sections) total += band.size;
  return total;
}

void BackgroundRenderer::SetSections(const Sections& list) {
  sections = list;
  engine::Rectangle& own = *object().Rectangle();
  // The height follows from the bands and the width is kept. Graph::Init relies on this when it
  // reads the size.
  own.SetSize({own.size.x, TotalSize(sections)});
  UpdateVerticalLegend();
}

void BackgroundRenderer::UpdateVerticalLegend() {
  float y = 0;
  for (GraphVerticalSection& band : sections | std::views::reverse) {
    y += static_cast<float>(band.size);
    // A label is made once for each band and used again at later calls. Without a template the
    // band just has none.
    if (!band.textElement && !legend.empty())
      if (engine::Object* label = engine::Templates::Make(legend, &object())) band.textElement = label->Get<engine::Text>();
    if (!band.textElement) continue;
    engine::Rectangle& label = *band.textElement->object().Rectangle();
    // Here y is the band's upper edge: bands of 40 and 60 from the bottom give 40 and then 100.
    label.SetPosition({label.position.x, y - label.size.y / 2});
    band.textElement->Set(std::to_string(band.value));
  }
}

void BackgroundRenderer::SetSecondsToSave(float seconds) {
  // Seven labels over 60 seconds have six gaps of 10, from "-60s" to "-0s". Counting at least two
  // labels avoids a division by zero when there is just one.
  const auto gaps = static_cast<float>(std::max<std::size_t>(horizontalSection.size(), 2) - 1);
  float x = 0, ago = seconds;
  for (const auto& label : horizontalSection) {
    engine::Rectangle& place = *label->object().Rectangle();
    place.SetPosition({x, place.position.y});
    label->Set(engine::Format("-{0}s", static_cast<int>(ago)));
    x += Area().Size().x / gaps, ago -= seconds / gaps;
  }
}

void BackgroundRenderer::Build(engine::DrawList& list) {
  const engine::Box2 area = Area();
  float y = area.min.y;
  for (const GraphVerticalSection& band : sections | std::views::reverse) {
    const float top = y + static_cast<float>(band.size);
    Quad(list, engine::Texture::White(), {{area.min.x, y}, {area.max.x, top}}, {{0, 0}, {1, 1}}, band.color * ShownColor());
    y = top;
  }
}

// --- the line -----------------------------------------------------------------------------------

void UILineRenderer::Init(float secondsToSave, engine::Vec2 size, double now) {
  area = size;
  // MakeLine divides by the number of points less one, so there must be two. The upper limit keeps
  // four vertices for each piece, at most 39996, within the 16-bit indices.
  data.assign(static_cast<std::size_t>(std::clamp(dataLength, 2, 10000)), area.y * startValue);
  // The time one point stands for: 60 seconds over 300 points make 0.2.
  minTimeForElement = secondsToSave / static_cast<float>(data.size());
  lastUpdated = now;
}

void UILineRenderer::SetSections(const Sections& list) {
  sections = list;
  // At least 1, as heights are divided by it even when there are no bands.
  totalSectionsSize = std::max(TotalSize(sections), 1);
  maxVerticalValue = 1;
  for (const GraphVerticalSection& band : sections) maxVerticalValue = std::max(maxVerticalValue, static_cast<float>(band.value));
  // Needs the data and area from Init. Heights already stored stay as they are; the extremes and
  // their colours are found anew.
  RecalculateMinAndMax();
}

// Each band is stretched on its own. With bands up to 30 (size 50) and 60 (size 100) in an area
// 150 high, 45 lies halfway up the second: 50 + 15 / 30 * 100 = 100. One even scale would give
// 112.5.
float UILineRenderer::RecalculateValue(float value) const {
  if (!(value > 0)) return 0;  // nor what is no number
  if (value >= maxVerticalValue) return area.y;
  if (sections.size() < 2) return value / maxVerticalValue * area.y;
  const float unit = area.y / static_cast<float>(totalSectionsSize);
  float base = 0, lower = 0;
  for (const GraphVerticalSection& band : sections | std::views::reverse) {
    const auto upper = static_cast<float>(band.value), height = static_cast<float>(band.size);
    // With the bands in order, the value is above lower here, so upper - lower can't be zero, even
    // if two bands share a value.
    if (value <= upper) return unit * (base + (value - lower) / (upper - lower) * height);
    base += height, lower = upper;
  }
  return unit * base;
}

engine::Color UILineRenderer::GetColorForGraphValue(float height) const {
  float top = 0;
  for (const GraphVerticalSection& band : sections | std::views::reverse) {
    top += area.y * static_cast<float>(band.size) / static_cast<float>(totalSectionsSize);
    // The small allowance keeps a height on a band's upper edge in that band despite rounding.
    // Bands without height at the bottom are passed over.
    if (top > 0 && height <= top + 0.001f) return band.indicatorColor;
  }
  return {};
}

int UILineRenderer::StepsSince(double then, double now) const {
  const double steps = (now - then) / std::max(minTimeForElement, 0.001f);
  // Limited before the cast, so a long pause can't overflow the int. It leaves at least one old
  // point, and a clock that went back gives 0.
  return static_cast<int>(std::clamp(steps, 0.0, static_cast<double>(data.size() - 1)));
}

void UILineRenderer::AddValue(float value, double now) {
  if (data.empty()) return;
  const int steps = StepsSince(lastUpdated, now);
  // lastUpdated stays as it was, so short frames add up until a point is due.
  if (steps == 0) return;
  std::shift_left(data.begin(), data.end(), steps);
  // With 0.2 s for a point, 0.5 s make two steps: the data move left by two and both new slots get
  // this value.
  std::fill(data.end() - steps, data.end(), RecalculateValue(value));
  RecalculateMinAndMax();
  lastUpdated = now;
}

// Of all points, or the worst one would be remembered after it has left the picture.
void UILineRenderer::RecalculateMinAndMax() {
  minValue = area.y, maxValue = 0;
  for (const float height : data) minValue = std::min(minValue, height), maxValue = std::max(maxValue, height);
  minValueColor = GetColorForGraphValue(minValue), maxValueColor = GetColorForGraphValue(maxValue);
}

// The line is made anew when a point is added or the panel has moved, and is only shown in all other frames.
void UILineRenderer::Build(engine::DrawList& list) {
  if (data.size() < 2) return;
  // The vertices hold world positions and a packed colour, so a new place or alpha makes them
  // stale just as a new point does.
  if (madeFor != std::tuple(lastUpdated, object().PlaceVersion(), ShownColor().a)) MakeLine();
  list.Mesh(engine::Texture::White(), vertices, corners);
}

void UILineRenderer::MakeLine() {
  madeFor = {lastUpdated, object().PlaceVersion(), ShownColor().a};
  vertices.clear(), corners.clear();
  const float step = area.x / static_cast<float>(data.size() - 1);
  // The end of one piece is the start of the next. Heights 5, 5, 5, 8 give two pieces: from point
  // 0 to 2 and from 2 to 3.
  for (std::size_t from = 0, to = 1; to < data.size(); from = to++) {
    while (to + 1 < data.size() && data[to] == data[from] && data[to + 1] == data[from]) ++to;  // a level stretch is one piece
    AddPiece({step * static_cast<float>(from), data[from]}, {step * static_cast<float>(to), data[to]});
  }
}

// A little longer than the way, so that the corners are closed.
void UILineRenderer::AddPiece(engine::Vec2 from, engine::Vec2 to) {
  // Both vectors are half the line's width long. The lower limit on the distance avoids a division
  // by zero.
  const engine::Vec2 along = (to - from) * (lineWidth / 2 / std::max(glm::distance(from, to), 0.001f)), across(-along.y, along.x);
  const engine::Vec2 origin = Area().min;
  const auto first = static_cast<std::uint16_t>(vertices.size());
  for (const engine::Vec2 at : {from - along + across, from - along - across, to + along + across, to + along - across})
    vertices.push_back({object().ToWorld({origin + at, 0}), {0.5f, 0.5f}, engine::PackColor(ShownColor())});
  // Two triangles share the edge between vertices 1 and 2 and make up the quad.
  for (const int one : {0, 1, 2, 2, 1, 3}) corners.push_back(static_cast<std::uint16_t>(first + one));
}

// --- both ---------------------------------------------------------------------------------------

void Graph::Init() {
  // Everything that stacks bands depends on this order, so it comes before either renderer gets
  // them.
  std::ranges::stable_sort(sections, std::greater(), &GraphVerticalSection::value);
  backgroundRenderer->SetSections(sections);
  backgroundRenderer->SetSecondsToSave(secondsToSave);
  const engine::Vec2 area = backgroundRenderer->object().Rectangle()->Local().Size();
  engine::Rectangle& own = *object().Rectangle();
  own.SetSize({own.size.x, area.y + bottomPadding});
  // Init goes before SetSections, which looks for the extremes in the data that Init has made.
  lineRenderer->Init(secondsToSave, area);
  lineRenderer->SetSections(sections);
}

REGISTER_COMPONENT(BackgroundRenderer);
REGISTER_COMPONENT(UILineRenderer);
REGISTER_COMPONENT(Graph);

}  // namespace Quillon::PerformanceMonitor::Graph
