#pragma once
// RoutineCore: what the frame and the life cycle of objects ask of the running routines.

namespace engine {

class Object;

struct RoutineCore {
  static void RunDue();  // next frame, times, conditions
  static void RunEndOfFrame();
  static void StopBelow(const Object& hidden);  // routines of an object that is hidden, and of all below it
  static void StopEverything();
  static void Sweep();  // frees what has ended; only while no routine runs
};

}  // namespace engine
