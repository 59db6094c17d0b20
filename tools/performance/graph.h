#pragma once
// Graph: a figure over the last minute, as a line in front of coloured bands. Each band stretches its own range of values over its own
// height, so that the range that matters gets the room. The colour of the band that the line's worst point lies in is the indicator's.

#include "engine/draw/draw_list.h"
#include "engine/engine.h"

namespace Quillon::PerformanceMonitor::Graph {

struct GraphVerticalSection {
  engine::Color color, indicatorColor;
  int size = 0;   // the band's height, in canvas units
  int value = 0;  // its upper end, in what is measured; its lower one is the next band's
  FIELDS(color, indicatorColor, size, value)
  engine::Ref<engine::Text> textElement;
};
using Sections = std::vector<GraphVerticalSection>;  // highest first

// The bands, with their values to the left and the seconds below.
class BackgroundRenderer : public engine::Graphic {
 public:
  std::vector<engine::Ref<engine::Text>> horizontalSection;  // from the oldest to now
  engine::TemplateName legend;                               // a band's label; none = no labels
  MORE_FIELDS(Graphic, horizontalSection, legend)
  void SetSections(const Sections& list);
  void SetSecondsToSave(float seconds);
  void Build(engine::DrawList& list) override;

 private:
  void UpdateVerticalLegend();
  Sections sections;
};

class UILineRenderer : public engine::Graphic {
 public:
  int dataLength = 300;
  float lineWidth = 3;
  float startValue = 0;  // part of the full height, before anything was measured
  MORE_FIELDS(Graphic, dataLength, lineWidth, startValue)

  void Init(float secondsToSave, engine::Vec2 area, double now = engine::Time::Unscaled());
  void SetSections(const Sections& list);
  // In every frame; what comes sooner than the next point is due is dropped. After a pause the points that were missed get this value.
  void AddValue(float value, double now = engine::Time::Unscaled());

  float RecalculateValue(float value) const;  // its height
  engine::Color GetColorForGraphValue(float height) const;
  const std::vector<float>& Heights() const { return data; }  // oldest first
  float MinValue() const { return minValue; }                 // of all points; heights
  float MaxValue() const { return maxValue; }
  engine::Color MinValueColor() const { return minValueColor; }
  engine::Color MaxValueColor() const { return maxValueColor; }
  void Build(engine::DrawList& list) override;

 private:
  int StepsSince(double lastUpdated, double now) const;
  void RecalculateMinAndMax();
  void MakeLine();
  void AddPiece(engine::Vec2 from, engine::Vec2 to);

  Sections sections;
  std::vector<float> data;
  engine::Vec2 area{0, 0};
  float minTimeForElement = 0, maxVerticalValue = 1, minValue = 0, maxValue = 0;
  int totalSectionsSize = 0;
  double lastUpdated = 0;
  engine::Color minValueColor, maxValueColor;
  std::tuple<double, unsigned, float> madeFor{-1, 0, 0};  // time of the newest point, the object's place, alpha
  std::vector<engine::Vertex> vertices;
  std::vector<std::uint16_t> corners;
};

class Graph : public engine::Image {
 public:
  Sections sections;
  engine::Ref<BackgroundRenderer> backgroundRenderer;
  engine::Ref<UILineRenderer> lineRenderer;
  float secondsToSave = 60, bottomPadding = 30;
  bool useMaxValueForIndicator = false;  // high values are the bad ones
  MORE_FIELDS(Image, sections, NEEDED(backgroundRenderer), NEEDED(lineRenderer), secondsToSave, bottomPadding, useMaxValueForIndicator)

  void Init();
  void AddValue(float value) { lineRenderer->AddValue(value); }
  engine::Color GetColorForIndicator() const {
    return useMaxValueForIndicator ? lineRenderer->MaxValueColor() : lineRenderer->MinValueColor();
  }
};

}  // namespace Quillon::PerformanceMonitor::Graph
