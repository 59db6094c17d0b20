/*
 * Registers the names and versions of the analytics packages while the program starts, and reads
 * the major and minor numbers out of the QuillPulse version text.
 */
#include "kit/analytics/package_versions.h"

#include "kit/core/package_version.h"

namespace Quillon {

static int Part(std::size_t index) {
  // Splits the version at its dots: "2.0.29" gives 2 for index 0 and 0 for index 1. A part that is
  // not a whole number counts as 0, but a missing part makes at() throw.
  return static_cast<int>(engine::ParseWhole(engine::Split(QuillPulsePackageVersions::VERSION, '.').at(index)).value_or(0));
}
int QuillPulsePackageVersions::GetMajorVersion() { return Part(0); }
int QuillPulsePackageVersions::GetMinorVersion() { return Part(1); }

// Exists for its side effect. The calls run from left to right, and one that returns false keeps
// those after it from running.
[[maybe_unused]] static const bool areKnown =
    PackageVersions::Add(3, {{"Quillon QuillPulse", QuillPulsePackageVersions::VERSION, {{2024, 6, 3}}}}) &&
    PackageVersions::Add(6, {{"Quillon FirebaseAnalytics", "2.0.9", {{2024, 5, 17}}}, {"Firebase Analytics SDK", "12.0.0"}}) &&
    PackageVersions::Add(7, {{"Quillon Firebase", "2.0.8", {{2024, 5, 17}}},
                             {"Firebase SDK", "12.0.0"},
                             {"com.google.firebase:firebase-analytics", "22.0.0"},
                             {"com.google.firebase:firebase-common", "21.0.0"},
                             {"com.google.android.gms:play-services-base", "18.4.0"}}) &&
    PackageVersions::Add(
        2, {{"Quillon VuzizezuDaro", "2.0.13", {{2024, 5, 24}}}, {"Singular plugin", "4.4.1-KIDS"}, {"Singular SDK", "12.5.5"}}) &&
    PackageVersions::Add(13, {{"Quillon Engine Analytics", "2.0.5", {{2024, 6, 7}}}, {"Engine Analytics", "4.0.1"}});

}  // namespace Quillon
