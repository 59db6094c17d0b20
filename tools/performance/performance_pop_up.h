#pragma once
// PerformancePopUp: what a frame costs and how much memory is used, over the game. Collapsed, these are two lines with a light each;
// expanded, a graph of the last minute stands under each line. Its digits are written into texts of a fixed length, so watching the game
// doesn't change what is watched.

#include "tools/performance/dragable_ui.h"
#include "tools/performance/graph.h"

namespace Quillon::PerformanceMonitor {

// A line of text with a light, and the graph that gives the light its colour.
class Indicator : public engine::Component {
 public:
  engine::Ref<engine::Text> text;
  engine::Ref<engine::Image> image;
  engine::Ref<Graph::Graph> graph;  // may be none
  FIELDS(NEEDED(text), NEEDED(image), graph)

  void OnCreated() override;
  void SetValue(const std::string& buffer, float value);
  void Expand();
  void Collapse();

 private:
  void Resize(bool expand);
  engine::Vec2 size{0, 0};
};

class PerformancePopUp : public QuillDragableUI {
 public:
  engine::Ref<Indicator> frameIndicator, memoryIndicator;
  MORE_FIELDS(QuillDragableUI, NEEDED(frameIndicator), NEEDED(memoryIndicator))

  void OnFirstRun() override;
  void OnFrame() override;
  void OnExpand() override;
  void OnCollapse() override;

  // The texts, for any figures.
  void ShowFPS(float frameTime);
  void ShowMemory(int used, int total);
  const std::string& FrameData() const { return frameData; }
  const std::string& MemoryData() const { return memoryData; }

 private:
  std::string frameData = "FPS: ___", memoryData = "Memory: _____ MB / _____ MB (__._ %)";
  int totalMemory = 0, fps = 0;
  float percent = 0;  // 0 to 1
  double nextMemory = 0;
};

}  // namespace Quillon::PerformanceMonitor
