#pragma once

#include <cstdint>
#include <string>

#include "engine/base/fields.h"

namespace Quillon {

// Where an install of another of the maker's games came from.
struct InstallTrackerData {
  std::int64_t timestamp = 0;  // whole seconds since 1970, UTC
  std::string keyword, source, target, referrer;
  FIELDS(timestamp, keyword, source, target, referrer)

  InstallTrackerData() = default;
  InstallTrackerData(std::string keyword, std::string target, std::string referrer);  // now, from this app
};

}  // namespace Quillon
