/*
 * Finds the program's folders, reads, maps and replaces files, and keeps the preferences in
 * memory. Chosen() holds the folders and Known() the preferences, which are read from their file
 * on first use. Setting a preference changes memory and marks it as changed; Flush then hands a
 * copy to a task that writes it through Files::Write. SetFolders must finish that work before it
 * resets both.
 */
#include "engine/base/files.h"

#include <fcntl.h>
#include <pwd.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>

#include <array>
#include <cstring>
#include <mutex>

#include "engine/base/json.h"
#include "engine/base/log.h"
#include "engine/base/stages.h"
#include "engine/base/tasks.h"

namespace engine {
namespace fs = std::filesystem;
namespace {

fs::path HomeFolder(const char* variable, const char* below) {
  // A relative path in the variable is ignored. Without a usable one the home folder serves, from
  // HOME or else the user database, and /tmp if neither names one.
  if (const char* set = std::getenv(variable); set && *set == '/') return fs::path(set) / "pets";
  const char* home = std::getenv("HOME");
  if (!home || !*home)
    if (const passwd* user = getpwuid(getuid())) home = user->pw_dir;
  return fs::path(home && *home ? home : "/tmp") / below / "pets";
}

struct Folders {
  fs::path persistent = HomeFolder("XDG_DATA_HOME", ".local/share");
  fs::path shipped = Files::Built();
  fs::path preferences = HomeFolder("XDG_CONFIG_HOME", ".config") / "preferences.json";
};
Folders& Chosen() {
  static auto* folders = new Folders;
  return *folders;
}

// Reads errno, so call it before anything else can change that.
bool Fail(const char* what, const fs::path& file) {
  Log::Error(std::string(what) + ": " + std::strerror(errno), file.string());
  return false;
}

bool WriteAll(int to, std::string_view bytes) {
  while (!bytes.empty()) {
    // One call may take only part of the bytes, or be interrupted by a signal; the loop goes on
    // with what is left.
    const ssize_t done = write(to, bytes.data(), bytes.size());
    if (done < 0 && errno != EINTR) return false;
    if (done > 0) bytes.remove_prefix(static_cast<std::size_t>(done));
  }
  // The bytes must be on the disk before Write renames the file, or a crash could leave the new
  // name with incomplete content.
  return fsync(to) == 0;
}

// A file to be read; a folder is none.
struct Opened {
  int file;
  std::size_t size = 0;
  // O_NONBLOCK keeps the open from waiting when the path is a pipe without a writer; the check
  // below then turns down whatever is not a regular file.
  explicit Opened(const fs::path& path) : file(open(path.c_str(), O_RDONLY | O_CLOEXEC | O_NONBLOCK)) {
    struct stat state;
    if (file >= 0 && fstat(file, &state) == 0 && S_ISREG(state.st_mode)) size = static_cast<std::size_t>(state.st_size);
    else if (file >= 0) close(std::exchange(file, -1));
  }
  ~Opened() {
    if (file >= 0) close(file);
  }
  // A copy would close the same descriptor a second time.
  Opened(const Opened&) = delete;
  Opened& operator=(const Opened&) = delete;
};

// Two threads that write the same file take turns, as they share the file aside.
std::mutex& TurnFor(const fs::path& file) {
  static auto& turns = *new std::array<std::mutex, 16>;
  // Different files may share one of the 16 locks, which only makes them wait for each other. A
  // thread that holds one must not start another Write.
  return turns[fs::hash_value(file) % turns.size()];
}

}  // namespace

const fs::path& Files::Persistent() { return Chosen().persistent; }
const fs::path& Files::Shipped() { return Chosen().shipped; }

std::optional<std::string> Files::Read(const fs::path& file, std::size_t most) {
  const Opened from(file);
  if (from.file < 0) return std::nullopt;
  // The size is fixed here: with `most` 4, a file of 10 bytes gives its first 4, and what is
  // appended during the read is left out. An empty file gives empty text, not nullopt.
  std::string bytes(std::min(from.size, most), '\0');
  for (std::size_t done = 0; done < bytes.size();) {
    const ssize_t more = read(from.file, bytes.data() + done, bytes.size() - done);
    if (more < 0 && errno == EINTR) continue;
    if (more < 0) return std::nullopt;
    // Cutting the text to what has arrived also ends the loop.
    if (more == 0) bytes.resize(done);  // somebody has shortened it
    done += static_cast<std::size_t>(more);
  }
  return bytes;
}

// The mapping outlives the descriptor, which closes on return, and lasts until the last holder
// lets go. An empty file gives none, just like a missing one, as mmap takes no length of 0.
std::shared_ptr<const std::string_view> Files::Map(const fs::path& file) {
  const Opened from(file);
  const std::size_t size = from.size;
  void* bytes = size > 0 ? mmap(nullptr, size, PROT_READ, MAP_PRIVATE, from.file, 0) : MAP_FAILED;
  if (bytes == MAP_FAILED) return nullptr;
  return {new std::string_view(static_cast<const char*>(bytes), size), [bytes, size](const std::string_view* view) {
            munmap(bytes, size);
            delete view;
          }};
}

bool Files::Write(const fs::path& file, std::string_view bytes) {
  std::scoped_lock turn(TurnFor(file));
  std::error_code problem;
  if (file.has_parent_path()) fs::create_directories(file.parent_path(), problem);
  // Written beside the target and then renamed over it, so a reader finds either the old content
  // or the new, never a part. Being in the same folder keeps both on one file system, which rename
  // needs.
  const fs::path aside = file.string() + ".new";
  const int to = open(aside.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600);  // its owner's: some of it is about people
  if (to < 0) return Fail("Could not write", file);
  const bool written = WriteAll(to, bytes);
  // Kept because close and unlink may overwrite errno before Fail reports it.
  const int reason = errno;
  close(to);
  if (!written) {
    unlink(aside.c_str());
    errno = reason;
    return Fail("Could not write", file);
  }
  if (rename(aside.c_str(), file.c_str()) != 0) return Fail("Could not replace", file);
  return true;
}

bool Files::Delete(const fs::path& file) {
  std::error_code problem;
  // A file that does not exist is no error here, so the result is true for it too.
  fs::remove(file, problem);
  if (problem) Log::Error("Could not delete: " + problem.message(), file.string());
  return !problem;
}

namespace {

struct Settings {
  Json values = Json::object();
  bool read = false, changed = false;
};
Settings& Known() {
  static auto* settings = new Settings;
  if (!settings->read) {
    // Set before the attempt, so a missing or damaged file is tried once and not at every access.
    settings->read = true;
    if (const auto text = Files::Read(Chosen().preferences)) {
      Json values = ParseJson(*text);
      if (values.is_object()) settings->values = std::move(values);
      else Log::Error("The preferences are damaged; starting with none", Chosen().preferences.string());
    }
  }
  return *settings;
}
template <class T>
void Put(const std::string& key, const T& value) {
  Json& place = Known().values[key];
  // Json finds 1 and 1.0 equal, but GetInt and GetFloat each accept only their own kind, so a
  // change of type counts as a change. A new key starts as null and differs from every value put
  // here.
  if (Json now = value; place != now || place.type() != now.type()) place = std::move(now), Known().changed = true;
}

}  // namespace

void Files::SetFolders(fs::path persistent, fs::path shipped) {
  // Must come first: Flush takes the path from Chosen(), and unsaved changes belong in the old
  // file.
  Preferences::Flush();
  Tasks::FinishAll();  // or the next reader of the same folder would find the file as it was
  // Clears `read` as well, so the next access loads the preferences of the new folder.
  Known() = {};
  Chosen() = {};
  if (!persistent.empty()) {
    persistent = fs::absolute(persistent).lexically_normal();
    // A path that ends in a slash has no last name: "/a/b/" becomes "/a/b", and the preferences go
    // beside it to "/a/b-preferences.json".
    if (!persistent.has_filename()) persistent = persistent.parent_path();
    Chosen().preferences = persistent.string() + "-preferences.json";
    Chosen().persistent = std::move(persistent);
  }
  if (!shipped.empty()) Chosen().shipped = fs::absolute(shipped);
}

std::string Preferences::GetText(const std::string& key, const std::string& otherwise) {
  const auto at = Known().values.find(key);
  return at != Known().values.end() && at->is_string() ? at->get<std::string>() : otherwise;
}
int Preferences::GetInt(const std::string& key, int otherwise) {
  const auto at = Known().values.find(key);
  return at != Known().values.end() && at->is_number_integer() ? at->get<int>() : otherwise;
}
float Preferences::GetFloat(const std::string& key, float otherwise) {
  const auto at = Known().values.find(key);
  return at != Known().values.end() && at->is_number_float() ? at->get<float>() : otherwise;
}
void Preferences::Set(const std::string& key, const std::string& value) { Put(key, value); }
void Preferences::Set(const std::string& key, int value) { Put(key, value); }
void Preferences::Set(const std::string& key, float value) { Put(key, ShortestDouble(value)); }
bool Preferences::Has(const std::string& key) { return Known().values.contains(key); }
void Preferences::Delete(const std::string& key) { Known().changed |= Known().values.erase(key) > 0; }
void Preferences::DeleteAll() {
  Known().changed |= !Known().values.empty();
  Known().values = Json::object();
}
void Preferences::Flush() {
  // The mark is cleared when the write is handed over, not when it is done; changes made after
  // that set it again for the next Flush.
  if (!std::exchange(Known().changed, false)) return;
  // The task gets its own copies of path and values, as both may change before it runs.
  Tasks::RunInLine("preferences", [file = Chosen().preferences, values = Known().values] {
    // With `replace`, text that is not valid UTF-8 is written with substitutes; by default dump
    // would throw.
    Files::Write(file, values.dump(1, ' ', false, Json::error_handler_t::replace));
  });
}
AT_MOMENT(Paused, Preferences::Flush);

}  // namespace engine
