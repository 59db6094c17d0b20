#pragma once
// TimeUtils: the frame times that kit timers run on. The game's own pause does not stop them, and time in the background
// counts as one short frame.

namespace Quillon::Utils {

struct TimeUtils {
  static float capped_unscaled_delta_time();
  static float unscaled_delta_time();  // nearly as long as it really took, for measuring frame rates
  static double real_time();           // seconds since the program was loaded, in the background too
};

}  // namespace Quillon::Utils
