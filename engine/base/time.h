#pragma once
// The one clock. Game time can be scaled; unscaled time ignores the scale. A frame is never counted longer than
// 0.1 s, so time in the background does not jump.

#include <chrono>
#include <cstdint>

namespace engine {

struct Time {
  static float Delta();          // of this frame, scaled
  static float UnscaledDelta();  // of this frame, capped like the other
  static float RealDelta();      // of this frame, as long as it really took; for measuring only
  static double Now();           // game seconds since the start
  static double Unscaled();      // unscaled seconds since the start
  static std::int64_t Frame();   // frames since the start
  static float Scale();
  static void SetScale(float scale);
  static constexpr float kPhysicsStep = 0.02f;
  static constexpr float kLongestFrame = 0.1f;

  // The wall clock, which tests replace. Local and universal time in seconds since 1970.
  static double WallSeconds();
  static void SetWallClock(double (*clock)());  // none = the real one
};

// A calendar moment without a zone, as saved dates have it.
struct DateTime {
  int year = 1, month = 1, day = 1, hour = 0, minute = 0, second = 0;
  auto operator<=>(const DateTime&) const = default;
  static DateTime NowLocal();
  static DateTime FromSeconds(double sinceYear1970);
  double Seconds() const;  // since 1970, the calendar taken as it is
  DateTime AddDays(int days) const;
  bool IsValid() const;
  static int DaysInMonth(int year, int month);
};

}  // namespace engine
