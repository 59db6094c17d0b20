// A scene in which nothing new happens must not ask for memory: what is allocated in every frame is time lost
// in every frame.
#include <cstdlib>
#include <new>

#include "support/world.h"

namespace {
long allocations = 0;
}

#pragma GCC diagnostic ignored "-Wmismatched-new-delete"  // where one of these is inlined and the other isn't
// All counting happens here, as the ordinary new below calls this one. A size of 0 asks for 1
// byte, because malloc(0) may return null and that would be taken for a failure.
void* operator new(std::size_t size, const std::nothrow_t&) noexcept {
  ++allocations;
  return std::malloc(size ? size : 1);
}
void* operator new(std::size_t size) {
  if (void* memory = operator new(size, std::nothrow)) return memory;
  throw std::bad_alloc();
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, std::size_t) noexcept { std::free(memory); }

using namespace engine;

namespace {

class Walker : public Component {
 public:
  void OnCreated() override { StartRoutine(Blink()); }
  void OnFrame() override { object().SetLocalPosition(object().LocalPosition() + Vec3(0.01f, 0, 0)); }
  void OnLateFrame() override { Tweens::Pause(object()); }
  void OnPhysicsStep() override { ++steps; }
  int steps = 0;

 private:
  // One routine that never ends and passes four kinds of wait again and again, so a wait that
  // needs memory every time shows up in the count.
  Routine Blink() {
    for (;;) {
      co_await NextFrame();
      co_await Seconds(0.05f);
      co_await Until([this] { return steps % 2 == 0; });
      co_await EndOfFrame();
    }
  }
};

class Steady : public World, public testing::WithParamInterface<bool> {};

TEST_P(Steady, ASceneInWhichNothingNewHappensAllocatesNothing) {
  const bool isDrawn = GetParam();
  ASSERT_TRUE(MainLoop::Start({.headless = true, .draw = isDrawn, .seed = 1, .data = folder / "data", .content = folder / "content"}));
  Object& camera = Object::Create("camera");
  camera.SetPosition({0, 0, -10});
  camera.Add<Camera>();
  for (int i = 0; i < 50; ++i) {
    Object& parent = Object::Create("walker");
    parent.Add<Walker>();
    Object& child = Object::Create("child", &parent);
    child.Add<SpriteRenderer>();
    child.Add<Collider>();
    Tweens::MoveLocal(child, {1, 1, 0}, 0.3f).SetEase(Ease::InOutSine).SetPingPong();
    Tweens::Value(child, 0, 1, 0.2f, [&child](float value) { child.SetLocalScale(Vec3(value)); }).SetLoops(-1);
  }
  Object& canvas = Object::Create("canvas");
  canvas.Add<Canvas>();
  Object::Create("button", &canvas).Add<Image>();
  // Two seconds, enough for the tweens of 0.3 and 0.2 s to turn several times, so what is made
  // once on first use is made before the count.
  Frames(120);
  Tasks::FinishAll();  // what the start left to the workers
  const long before = allocations;
  // Without this the test would pass even if the operators above were not the ones in use.
  ASSERT_GT(before, 0) << "nobody counts";
  Frames(120);
  EXPECT_EQ(allocations - before, 0) << "in 120 frames";
  // The message is built only when the check fails, so problems[0] is not touched on an empty
  // list.
  EXPECT_TRUE(problems.empty()) << problems[0];
}
INSTANTIATE_TEST_SUITE_P(, Steady, testing::Bool(), [](const auto& info) { return info.param ? "Drawn" : "NotDrawn"; });

}  // namespace
