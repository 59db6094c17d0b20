#pragma once
// What each kit package says about itself at program start; the developer console's version tab lists it.
//
//   static const bool known = PackageVersions::Add(5, {{"Quill Haptics", "1.4.2", {{2024, 6, 4}}}});

#include <optional>
#include <string>
#include <vector>

#include "engine/base/time.h"

struct PackageVersion {
  std::string name, version;
  std::optional<engine::DateTime> date;  // of its release

  std::string ToString() const;          // "Quillon Base: 2.0.154 June 04, 2024"
  std::string GetFormattedName() const;  // "QuillonBase Package" -> "Quillon Base Package"
};

struct PackageVersions {
  // Packages are listed in the order of their numbers, whichever registers first: 1 Base, 2 Singular, 3 QuillPulse, 4 Subscription,
  // 5 Haptics, 6 Firebase Analytics, 7 Firebase, 8 Ad Quality, 9 IronSource, 10 Kidoz, 11 SuperAwesome, 12 QuillAds, 13 Engine Analytics.
  static bool Add(int order, std::vector<PackageVersion> versions);
  static std::vector<PackageVersion> All();
};
