/*
 * Turns each frame's time into a bar and, at a slower pace, the number of frames into a text. The
 * first monitor to run builds the canvas and feeds it from OnFrame; a later one destroys itself. A
 * time passes from OnFrame through Add into heights, and Build draws those heights as quads from
 * left to right.
 */
#include "tools/performance/performance_monitor.h"

#include "engine/draw/draw_list.h"

// --- the bars -----------------------------------------------------------------------------------

void FrameTimeBars::Add(float part) {
  // The oldest height drops off the left, which frees the last slot for the new one. Start keeps
  // at least one slot, as back() needs.
  std::shift_left(heights.begin(), heights.end(), 1);
  heights.back() = engine::Clamp01(part);
}

void FrameTimeBars::Build(engine::DrawList& list) {
  const engine::Box2 area = Area();
  const auto fill = [&](const engine::Box2& box, const engine::Color& tint) {
    Quad(list, engine::Texture::White(), box, {{0, 0}, {1, 1}}, tint);
  };
  fill(area, {0, 0, 0, 0.2f});
  const float width = area.Size().x / static_cast<float>(heights.size());
  float x = area.min.x;
  for (const float height : heights) {
    if (height > 0) fill({{x, area.min.y}, {x + width, area.min.y + height * area.Size().y}}, ShownColor());
    x += width;
  }
}

// --- the monitor --------------------------------------------------------------------------------

void PerformanceMonitor::OnFirstRun() {
  if (first) return object().Destroy();
  first = *this;
  CreateCanvas();
}

void PerformanceMonitor::CreateCanvas() {
  engine::Object* canvas = engine::Templates::Make("performance/monitor", &object());
  if (!canvas) return object().Destroy();
  bars = canvas->GetInChildren<FrameTimeBars>(true);
  label = canvas->GetInChildren<engine::Text>(true);
  bars->Start(maxMsCount);
  object().KeepAcrossScenes();
}

void PerformanceMonitor::OnFrame() {
  if (!bars) return;
  CalculateFps();
  // With maxDeltaTime at 0.1, a frame of 0.05 seconds fills half a bar, and one of 0.3 is clamped
  // to a whole bar in Add.
  bars->Add(engine::Time::RealDelta() / std::max(maxDeltaTime, 0.001f));
  CheckToTurnOffOnGraph();
}

void PerformanceMonitor::CalculateFps() {
  ++frameCount;
  deltaTime += engine::Time::UnscaledDelta();
  const float every = 1 / std::max(fpsUpdateRate, 0.01f);
  if (deltaTime <= every) return;
  fps = static_cast<float>(frameCount) / deltaTime;
  label->Set(engine::Format("{0:0.0} fps", fps));
  // At one update per second, 61 frames in 1.01 seconds give about 60.4, and the 0.01 left over
  // counts towards the next update.
  deltaTime -= every, frameCount = 0;
}

void PerformanceMonitor::CheckToTurnOffOnGraph() {
  const engine::Vec2 corner = engine::Screen::Size() * engine::Vec2(0.12f, 0.935f);
  for (const engine::Touch& touch : engine::Pointer::Touches())
    if (touch.began && touch.position.x <= corner.x && touch.position.y >= corner.y) bars->object().SetActive(!bars->object().IsActive());
}

REGISTER_COMPONENT(FrameTimeBars);
REGISTER_COMPONENT(PerformanceMonitor);
