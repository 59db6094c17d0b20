#include "kit/core/time_utils.h"

#include "kit/core/app_config.h"

namespace Quillon::Utils {

constexpr float DEFAULT_UNSCALED_DELTA_TIME_CAP = 5;
constexpr float kShortest = std::numeric_limits<float>::min();  // so that nobody divides by nothing

// A headless run is much quicker than time, and shall report the same again and again.
double TimeUtils::real_time() {
  using Clock = std::chrono::steady_clock;
  static const Clock::time_point start = Clock::now();
  return engine::MainLoop::IsHeadless() ? engine::Time::Unscaled() : std::chrono::duration<double>(Clock::now() - start).count();
}

float TimeUtils::capped_unscaled_delta_time() { return std::max(engine::Time::UnscaledDelta(), kShortest); }
float TimeUtils::unscaled_delta_time() {
  const float cap = AppConfig::settings ? AppConfig::settings->unscaled_delta_time_cap : DEFAULT_UNSCALED_DELTA_TIME_CAP;
  return engine::Clamp(engine::Time::RealDelta(), kShortest, cap);
}

}  // namespace Quillon::Utils
