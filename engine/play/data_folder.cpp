/*
 * Locks the save folder for as long as the program runs, and makes and removes the throwaway
 * folder of a run without a player.
 */
#include "engine/play/data_folder.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>
#include <cstdlib>

#include "engine/base/files.h"
#include "engine/base/log.h"

namespace engine {
namespace fs = std::filesystem;

bool DataFolder::Claim() {
  static int held = -1;
  // A lock belongs to its open descriptor, so a second claim would be refused by the program's own
  // first one if that stayed open.
  if (held >= 0) close(std::exchange(held, -1));
  std::error_code none;
  fs::create_directories(Files::Persistent(), none);
  fs::permissions(Files::Persistent(), fs::perms::owner_all, none);  // a saved game is nobody else's business
  held = open(Files::Persistent().c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
  return held < 0 || flock(held, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK;  // a disk without locks is no reason not to play
}

static fs::path temporary;

fs::path DataFolder::MakeTemporary() {
  std::string name = (fs::temp_directory_path() / "pets-XXXXXX").string();
  // mkdtemp writes the real name over the X's in place.
  if (!mkdtemp(name.data())) return Log::Error("There is no room for temporary files", name), fs::path();
  temporary = name;
  return temporary / "data";
}

void DataFolder::RemoveTemporary() {
  std::error_code none;
  if (!temporary.empty()) fs::remove_all(std::exchange(temporary, {}), none);
}

}  // namespace engine
