#pragma once
// Routines: work that waits, written as one function.
//
//   Routine Blink() {
//     while (true) {
//       co_await Seconds(2);
//       eyes->SetActive(false);
//       co_await NextFrame();
//       eyes->SetActive(true);
//     }
//   }
//   StartRoutine(Blink());
//
// A routine runs up to its first wait inside the start call, belongs to an owner, and ends silently with it
// or when it is stopped. One that brings its own end about runs on to its next wait, which never begins. One
// whose signal can no longer come ends too. Write routines as member functions or free functions, never as
// lambdas with captures (the captures die before the routine does).

#include <coroutine>
#include <functional>
#include <memory>
#include <optional>

#include "engine/base/ref.h"

namespace engine {

struct RoutineState;  // engine/scene/routine.cpp

// Names a started routine. Cheap to copy; safe to keep after the routine has ended.
class RoutineHandle {
 public:
  RoutineHandle() = default;
  bool IsRunning() const;
  void Stop();
  explicit operator bool() const { return IsRunning(); }

 private:
  friend struct RoutineState;
  friend class Routines;
  std::weak_ptr<RoutineState> state_;
};

// What a routine function returns: not yet started.
class Routine {
 public:
  struct promise_type;
  using Handle = std::coroutine_handle<promise_type>;
  explicit Routine(Handle handle) : handle_(handle) {}
  Routine(Routine&& other) noexcept : handle_(std::exchange(other.handle_, nullptr)) {}
  Routine& operator=(Routine&&) = delete;
  ~Routine();
  Handle Release() { return std::exchange(handle_, nullptr); }

 private:
  Handle handle_;
};

// What a routine can wait for. Waits are values without state: one may be shared by several routines.
struct Wait {
  enum Kind { kFrame, kEndOfFrame, kSeconds, kUnscaledSeconds, kCondition, kRoutine, kSignal } kind = kFrame;
  float seconds = 0;
  std::function<bool()> until;                                // kCondition: tested once a frame
  RoutineHandle routine;                                      // kRoutine
  std::function<void(std::function<void()> resume)> connect;  // kSignal: resumes inside the completing call
};
inline Wait NextFrame() { return {}; }
inline Wait EndOfFrame() { return {Wait::kEndOfFrame}; }
inline Wait Seconds(float game) { return {Wait::kSeconds, game}; }  // 0 = next frame
inline Wait UnscaledSeconds(float real) { return {Wait::kUnscaledSeconds, real}; }
template <class Closure>
constexpr void CheckNamed() {
  static_assert(std::is_lvalue_reference_v<Closure> || std::is_trivially_destructible_v<Closure>,
                "give this a name before co_await; see the top of engine/scene/routine.h");
}
template <class Condition>
Wait Until(Condition&& condition) {
  CheckNamed<Condition>();
  return {Wait::kCondition, 0, std::forward<Condition>(condition)};
}
inline Wait Finished(RoutineHandle routine) { return {Wait::kRoutine, 0, {}, std::move(routine)}; }
// `connect` gets the function to call on completion.
template <class Connect>
Wait Completion(Connect&& connect) {
  CheckNamed<Connect>();
  return {Wait::kSignal, 0, {}, {}, std::forward<Connect>(connect)};
}

struct Routine::promise_type {
  std::weak_ptr<RoutineState> state;
  Routine get_return_object() { return Routine(Handle::from_promise(*this)); }
  std::suspend_always initial_suspend() noexcept { return {}; }
  std::suspend_always final_suspend() noexcept { return {}; }
  void return_void() {}
  void unhandled_exception();  // logged with the owner; the routine ends
  struct Suspended {
    Wait wait;
    bool await_ready() const { return false; }
    void await_suspend(Handle handle);
    void await_resume() {}
  };
  Suspended await_transform(Wait wait) { return {std::move(wait)}; }
};
inline Routine::~Routine() {
  if (handle_) handle_.destroy();
}

class Routines {
 public:
  static RoutineHandle Start(Tracked& owner, Routine routine);
  static void StopAll(const Tracked& owner);
};

}  // namespace engine
