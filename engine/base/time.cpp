/*
 * Keeps the game's frame times and converts between seconds and calendar dates. Clock::NextFrame
 * advances one shared state per frame, and the getters of Time read from it, so their values stay
 * put until the next call. The wall clock is separate from that state: DateTime::NowLocal reads
 * it, and Reset leaves a replaced one in place.
 */
#include "engine/base/time.h"

#include <time.h>

#include <algorithm>
#include <cmath>

#include "engine/base/clock.h"

namespace engine {
namespace {

struct {
  float delta = 0, unscaledDelta = 0, realDelta = 0, scale = 1;
  double now = 0, unscaled = 0;
  std::int64_t frame = 0;
} state;
double (*wallClock)() = nullptr;

std::chrono::sys_days DayOf(const DateTime& t) { return std::chrono::year(t.year) / t.month / t.day; }

}  // namespace

void Clock::NextFrame(double seconds) {
  // The cap comes before the scale: a frame of 0.5 s at scale 2 counts 0.1 unscaled and 0.2
  // scaled, while realDelta keeps 0.5.
  state.unscaledDelta = static_cast<float>(std::clamp<double>(seconds, 0, Time::kLongestFrame));
  state.realDelta = static_cast<float>(seconds);
  state.delta = state.unscaledDelta * state.scale;
  state.now += state.delta;
  state.unscaled += state.unscaledDelta;
  ++state.frame;
}
void Clock::Reset() { state = {}; }

float Time::Delta() { return state.delta; }
float Time::UnscaledDelta() { return state.unscaledDelta; }
float Time::RealDelta() { return state.realDelta; }
double Time::Now() { return state.now; }
double Time::Unscaled() { return state.unscaled; }
std::int64_t Time::Frame() { return state.frame; }
float Time::Scale() { return state.scale; }
// Takes effect with the next NextFrame; the current delta stays. At 0 game time stands still while
// unscaled time and frames go on.
void Time::SetScale(float scale) { state.scale = std::max(scale, 0.0f); }

double Time::WallSeconds() {
  if (wallClock) return wallClock();
  return std::chrono::duration<double>(std::chrono::system_clock::now().time_since_epoch()).count();
}
void Time::SetWallClock(double (*clock)()) { wallClock = clock; }

DateTime DateTime::NowLocal() {
  const auto seconds = static_cast<time_t>(std::floor(Time::WallSeconds()));
  tm local{};
  localtime_r(&seconds, &local);
  // The zone's offset is added before the split into date and time: 10:00 universal time with an
  // offset of 7200 reads 12:00.
  return FromSeconds(static_cast<double>(seconds + local.tm_gmtoff));
}

DateTime DateTime::FromSeconds(double sinceYear1970) {
  using namespace std::chrono;
  // Years 1 to 9999, as far as saved dates go.
  const auto whole = static_cast<std::int64_t>(std::floor(std::clamp(sinceYear1970, -62135596800.0, 253402300799.0)));
  const sys_seconds moment{seconds(whole)};
  // Rounds down, also before 1970: -1 falls on the day before, with 86399 seconds left, which is
  // 23:59:59.
  const auto day = floor<days>(moment);
  const year_month_day date(day);
  const auto rest = static_cast<int>((moment - day).count());
  return {static_cast<int>(date.year()),
          static_cast<int>(static_cast<unsigned>(date.month())),
          static_cast<int>(static_cast<unsigned>(date.day())),
          rest / 3600,
          rest / 60 % 60,
          rest % 60};
}
double DateTime::Seconds() const {
  const auto days = DayOf(*this).time_since_epoch().count();
  return static_cast<double>(days) * 86400 + hour * 3600 + minute * 60 + second;
}
// Goes through seconds, so months and leap years come out right, and results stop at the limits of
// FromSeconds.
DateTime DateTime::AddDays(int days) const { return FromSeconds(Seconds() + days * 86400.0); }

int DateTime::DaysInMonth(int year, int month) {
  using namespace std::chrono;
  return static_cast<int>(static_cast<unsigned>((std::chrono::year(year) / month / last).day()));
}
bool DateTime::IsValid() const {
  // The month is checked before DaysInMonth is asked, as that needs one from 1 to 12.
  return year >= 1 && year <= 9999 && month >= 1 && month <= 12 && day >= 1 && day <= DaysInMonth(year, month) && hour >= 0 && hour < 24 &&
         minute >= 0 && minute < 60 && second >= 0 && second < 60;
}

}  // namespace engine
