#pragma once
// The versions of the analytics packages, for the developer console and for the server.

namespace Quillon {

struct QuillPulsePackageVersions {
  static constexpr const char* VERSION = "2.0.29";
  static int GetMajorVersion();
  static int GetMinorVersion();
};

}  // namespace Quillon
