#include "engine/scene/routine.h"

#include <cassert>

#include "engine/base/signal.h"
#include "engine/base/tasks.h"
#include "engine/base/time.h"
#include "engine/scene/object.h"
#include "engine/scene/routines.h"

namespace engine {

// One started routine. It stays in the list, and its coroutine in memory, until the sweep at the end of a
// frame: so a routine may stop itself, its owner or all others while it runs.
struct RoutineState : std::enable_shared_from_this<RoutineState> {
  Ref<Tracked> owner;
  const Object* object = nullptr;  // that the owner is or sits on
  Routine::Handle coroutine;
  Wait wait;
  std::int64_t frame = 0;  // in which the wait began: it never ends in the same one
  double due = 0;
  unsigned waits = 0;  // so far; tells a late signal from the one that is awaited
  bool ended = false;

  bool IsRunning() const { return !ended && owner; }

  static std::vector<std::shared_ptr<RoutineState>>& All() {
    static auto* all = new std::vector<std::shared_ptr<RoutineState>>;
    return *all;
  }
  static RoutineHandle HandleTo(const std::shared_ptr<RoutineState>& state) {
    RoutineHandle handle;
    handle.state_ = state;
    return handle;
  }

  void Resume() {
    const auto self = shared_from_this();
    while (IsRunning()) {
      wait = {};
      coroutine.resume();
      if (coroutine.done()) return Finish();
      if (!IsRunning() || !Arm()) return;
    }
  }
  void Finish() {
    ended = true;
    const auto& all = All();
    for (std::size_t i = 0, end = all.size(); i < end; ++i)
      if (const auto other = all[i]; other->IsRunning() && other->AwaitsEndOf(*this)) other->Resume();
  }
  bool AwaitsEndOf(const RoutineState& other) const { return wait.kind == Wait::kRoutine && wait.routine.state_.lock().get() == &other; }

  // Gets the wait going. True when it is over already.
  bool Arm() {
    ++waits;
    frame = Time::Frame();
    switch (wait.kind) {
      case Wait::kSeconds: due = Time::Now() + wait.seconds; break;
      case Wait::kUnscaledSeconds: due = Time::Unscaled() + wait.seconds; break;
      case Wait::kRoutine: return !wait.routine.IsRunning();
      case Wait::kSignal: Connect(); break;
      default: break;
    }
    return false;
  }
  // Lives as long as anybody can still resume the routine; without them it would wait for ever, so it ends.
  struct Signalling {
    std::weak_ptr<RoutineState> state;
    unsigned number;
    ~Signalling() {
      if (const auto self = state.lock(); self && self->waits == number) self->ended = true;
    }
    void Resume() const {
      const auto self = state.lock();
      if (self && self->waits == number) ++self->waits, self->Resume();
    }
  };
  void Connect() {
    const auto connect = std::exchange(wait.connect, nullptr);
    try {
      connect([signalling = std::make_shared<Signalling>(weak_from_this(), waits)] { signalling->Resume(); });
    } catch (...) {
      LogException("routine", owner.get());
      ended = true;
    }
  }

  bool IsDue() {
    constexpr double kRounding = 1e-6;  // many small frames must add up to a whole second
    if (frame == Time::Frame()) return false;
    switch (wait.kind) {
      case Wait::kFrame: return true;
      case Wait::kSeconds: return Time::Now() + kRounding >= due;
      case Wait::kUnscaledSeconds: return Time::Unscaled() + kRounding >= due;
      case Wait::kRoutine: return !wait.routine.IsRunning();
      case Wait::kCondition: return Test();
      default: return false;
    }
  }
  bool Test() {
    try {
      return wait.until();
    } catch (...) {
      LogException("condition of a routine", owner.get());
      ended = true;
      return false;
    }
  }
};

namespace {
template <class Which>
void ResumeEach(Which&& which) {
  const auto& all = RoutineState::All();
  for (std::size_t i = 0, end = all.size(); i < end; ++i)
    if (const auto state = all[i]; state->IsRunning() && which(*state)) state->Resume();
}
template <class Which>
void StopEach(Which&& which) {
  for (auto& state : RoutineState::All())
    if (which(*state)) state->ended = true;
}
}  // namespace

bool RoutineHandle::IsRunning() const {
  const auto state = state_.lock();
  return state && state->IsRunning();
}
void RoutineHandle::Stop() {
  if (const auto state = state_.lock()) state->ended = true;
}

void Routine::promise_type::unhandled_exception() {
  const auto running = state.lock();
  LogException("routine", running ? running->owner.get() : nullptr);
}
void Routine::promise_type::Suspended::await_suspend(Handle handle) {
  if (const auto running = handle.promise().state.lock()) running->wait = std::move(wait);
}

RoutineHandle Routines::Start(Tracked& owner, Routine routine) {
  assert(Tasks::IsMainThread());
  if (!owner.IsAlive()) return {};
  const auto state = std::make_shared<RoutineState>();
  state->owner = &owner;
  if (auto* component = dynamic_cast<Component*>(&owner)) state->object = &component->object();
  else state->object = dynamic_cast<Object*>(&owner);
  state->coroutine = routine.Release();
  state->coroutine.promise().state = state;
  RoutineState::All().push_back(state);
  state->Resume();
  return RoutineState::HandleTo(state);
}
void Routines::StopAll(const Tracked& owner) {
  StopEach([&](RoutineState& state) { return state.owner.WasSetTo(&owner); });
}

void RoutineCore::RunDue() {
  ResumeEach([](RoutineState& state) { return state.IsDue(); });
}
void RoutineCore::RunEndOfFrame() {
  ResumeEach([](RoutineState& state) { return state.wait.kind == Wait::kEndOfFrame; });
}
void RoutineCore::StopBelow(const Object& hidden) {
  StopEach([&](RoutineState& state) { return state.IsRunning() && state.object && state.object->IsInside(hidden); });
}
void RoutineCore::StopEverything() {
  StopEach([](RoutineState&) { return true; });
}

void RoutineCore::Sweep() {
  auto& all = RoutineState::All();
  if (std::all_of(all.begin(), all.end(), [](auto& state) { return state->IsRunning(); })) return;
  std::vector<std::shared_ptr<RoutineState>> ended;
  std::erase_if(all, [&](auto& state) { return !state->IsRunning() && (ended.push_back(state), true); });
  for (auto& state : ended) state->coroutine.destroy();  // what its locals do on their way out may start and stop others
}

}  // namespace engine
