/*
 * Gathers what the packages register at program start, lists it by order number, and turns names
 * and dates into readable text.
 */
#include "kit/core/package_version.h"

#include <map>

static std::string DateText(const engine::DateTime& date) {
  static constexpr const char* kMonths[] = {"January", "February", "March",     "April",   "May",      "June",
                                            "July",    "August",   "September", "October", "November", "December"};
  return engine::Format("{0} {1:00}, {2}", kMonths[date.month - 1], date.day, date.year);
}

std::string PackageVersion::ToString() const { return name + ": " + version + " " + (date ? DateText(*date) : ""); }

std::string PackageVersion::GetFormattedName() const {
  std::string spaced;
  for (std::size_t i = 0; i < name.size(); ++i) {
    // A capital begins a word only before a small letter: "SDKTools" becomes "SDK Tools". The
    // blank this puts before a first word is trimmed below.
    const bool beginsWord = name[i] >= 'A' && name[i] <= 'Z' && i + 1 < name.size() && name[i + 1] >= 'a' && name[i + 1] <= 'z';
    if (beginsWord) spaced += ' ';
    spaced += name[i];
  }
  // An existing "Package" is taken out first, so that it doesn't appear twice.
  return std::string(engine::Trim(engine::Replace(spaced, "Package", ""))) + " Package";
}

// Built on the first call, so registration works whichever source file is initialized first.
// Entries with equal numbers keep the order they came in.
static std::multimap<int, std::vector<PackageVersion>>& KnownPackages() {
  static std::multimap<int, std::vector<PackageVersion>> versions;  // packages register while the program is loaded
  return versions;
}
bool PackageVersions::Add(int order, std::vector<PackageVersion> versions) {
  KnownPackages().emplace(order, std::move(versions));
  return true;
}
std::vector<PackageVersion> PackageVersions::All() {
  std::vector<PackageVersion> all;
  for (const auto& [order, versions] : KnownPackages()) all.insert(all.end(), versions.begin(), versions.end());
  return all;
}

[[maybe_unused]] static const bool isKnown = PackageVersions::Add(1, {{"Quillon Base", "2.0.154", {{2024, 6, 4}}}});
