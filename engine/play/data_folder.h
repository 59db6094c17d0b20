#pragma once
// DataFolder: whose the folder is that a run saves into.

#include <filesystem>

namespace engine {

struct DataFolder {
  // Two programs on one folder would take back what the other one saved: false when another holds it already. Held until this
  // program ends.
  static bool Claim();
  // What a run without a player saves belongs to no game: a new folder, which goes with the run.
  static std::filesystem::path MakeTemporary();
  static void RemoveTemporary();
};

}  // namespace engine
