#include "tools/performance/performance_pop_up.h"

#include "kit/core/quill_tools.h"

namespace Quillon::PerformanceMonitor {

// --- a line -------------------------------------------------------------------------------------

void Indicator::OnCreated() {
  size = object().Rectangle()->size;
  if (graph) graph->Init();
}
void Indicator::SetValue(const std::string& buffer, float value) {
  if (text->text != buffer) text->text = buffer;
  if (!graph) return;
  graph->AddValue(value);
  image->color = graph->GetColorForIndicator();
}
void Indicator::Expand() {
  if (graph) Resize(true);
}
void Indicator::Collapse() {
  if (graph) Resize(false);
}
void Indicator::Resize(bool expand) {
  graph->object().SetActive(expand);
  const float more = expand ? graph->object().Rectangle()->Local().Size().y : 0;
  object().Rectangle()->SetSize({size.x, size.y + more});
}

// --- digits -------------------------------------------------------------------------------------

static char GetPlace(int value, int place, bool showZero) {
  const int digit = value / place % 10;
  return digit == 0 && !showZero ? ' ' : static_cast<char>('0' + digit);
}
// Zeros in front stay away, but a digit is always there.
static void WriteNumber(std::string& text, std::size_t at, int value) {
  text[at] = GetPlace(value, 10000, false);
  for (int place = 1000; place > 0; place /= 10, ++at) text[at + 1] = GetPlace(value, place, text[at] != ' ' || place == 1);
}

// A frame can have taken no time at all. A sixtieth of a second is a little more than that as a float, and still means 60.
void PerformancePopUp::ShowFPS(float frameTime) {
  fps = frameTime > 0 ? static_cast<int>(std::min(1 / frameTime + 0.01f, 9999.f)) : 0;
  frameData[5] = GetPlace(fps, 100, false);
  frameData[6] = GetPlace(fps, 10, true);
  frameData[7] = GetPlace(fps, 1, true);
}

// Of what nobody knows, nothing is used.
void PerformancePopUp::ShowMemory(int used, int total) {
  used = std::max(used, 0), total = std::max(total, 0);
  percent = total > 0 ? static_cast<float>(used) / static_cast<float>(total) : 0;
  WriteNumber(memoryData, 8, used);
  WriteNumber(memoryData, 19, total);
  const int tenths = static_cast<int>(std::min(percent, 1000.f) * 1000);
  memoryData[29] = GetPlace(tenths, 100, false);
  memoryData[30] = GetPlace(tenths, 10, true);
  memoryData[32] = GetPlace(tenths, 1, true);
}

// --- the pop-up ---------------------------------------------------------------------------------

void PerformancePopUp::OnFirstRun() {
  totalMemory = QuillTools::GetTotalAvailableMemory();
  Resize();
}

// The system is asked for the memory as often as the graph takes a point.
void PerformancePopUp::OnFrame() {
  constexpr double kEvery = 0.2;
  ShowFPS(engine::Time::RealDelta());
  if (const double now = engine::Time::Unscaled(); now >= nextMemory) {
    ShowMemory(QuillTools::GetCurrentlyUsedMemory(), totalMemory);
    nextMemory = now + kEvery;
  }
  frameIndicator->SetValue(frameData, static_cast<float>(fps));
  memoryIndicator->SetValue(memoryData, percent * 100);
}

void PerformancePopUp::OnExpand() {
  frameIndicator->Expand();
  memoryIndicator->Expand();
}
void PerformancePopUp::OnCollapse() {
  frameIndicator->Collapse();
  memoryIndicator->Collapse();
}

REGISTER_COMPONENT(Indicator);
REGISTER_COMPONENT(PerformancePopUp);

}  // namespace Quillon::PerformanceMonitor
