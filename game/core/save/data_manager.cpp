#include "game/core/save/data_manager.h"

#include <cstring>
#include <future>
#include <map>
#include <mutex>

#include "engine/base/stages.h"
#include "engine/base/tasks.h"

namespace fs = std::filesystem;
using engine::Files;

namespace {

constexpr std::string_view kDataLocation = "Data", kExtension = ".data", kJsonExtension = ".json";
// Stream header: record 0, root object 1, header -1, version 1.0; then a string record that is object 1.
constexpr std::string_view kHead("\x00\x01\x00\x00\x00\xFF\xFF\xFF\xFF\x01\x00\x00\x00\x00\x00\x00\x00\x06\x01\x00\x00\x00", 22);
constexpr char kEnd = 0x0B;

fs::path FolderOf(const std::string& type) { return Files::Persistent() / kDataLocation / type; }
fs::path FileOf(const std::string& type, const std::string& key) { return FolderOf(type) / (key + std::string(kExtension)); }

fs::path BeforeOf(const fs::path& file) { return file.string() + ".before"; }
void KeepBeside(const fs::path& file) {
  std::error_code failed, none;
  fs::remove(BeforeOf(file), none);
  fs::create_hard_link(file, BeforeOf(file), failed);
  if (failed) fs::copy_file(file, BeforeOf(file), none);  // a disk without links
}

bool isWriting = true;

// The newest text of each record that is not in its file yet: it leaves when it is there and no newer one has come.
struct Kept {
  std::string text;
  int number = 0;  // of all that were ever kept
  bool hasFailed = false;
};
std::mutex keptMutex;
std::map<fs::path, Kept> kept;

void ForgetKept() {
  DataManager::WaitUntilWritten();
  std::scoped_lock lock(keptMutex);
  kept.clear();
}
AT_MOMENT(Stop, [] {
  isWriting = true;
  ForgetKept();
});

bool PutInFile(const fs::path& file, const std::string& text) {
  const std::string bytes = DataManager::Wrap(text);
  const auto known = Files::Read(file);
  if (known == bytes) return true;  // most records are as they were, and to look costs little beside waiting for the disk
  if (known && DataManager::Unwrap(*known)) KeepBeside(file);
  return Files::Write(file, bytes);
}

// Each text is written in its turn, also when a newer one waits behind it: the order of the records keeps coins from being lost or paid
// twice when the game is killed.
constexpr const char* kLine = "records";
void Hand(const fs::path& file, const Kept& one) {
  engine::Tasks::RunInLine(kLine, [file, text = one.text, number = one.number] {
    const bool isWritten = PutInFile(file, text);
    std::scoped_lock lock(keptMutex);
    const auto newest = kept.find(file);
    if (newest == kept.end() || newest->second.number != number) return;
    if (isWritten) kept.erase(newest);
    else newest->second.hasFailed = true;
  });
}

// A stream may number its root object otherwise; what counts is that the root is the string that follows.
bool IsTextRoot(std::string_view bytes) {
  if (bytes.size() < kHead.size() || bytes[0] != 0 || bytes[17] != 6) return false;
  return std::memcmp(bytes.data() + 1, bytes.data() + 18, 4) == 0 && std::memcmp(bytes.data() + 9, kHead.data() + 9, 4) == 0;
}

}  // namespace

std::string DataManager::Wrap(std::string_view text) {
  std::string bytes(kHead);
  std::size_t length = text.size();
  do {  // seven bits a byte, low ones first
    bytes += static_cast<char>((length & 0x7F) | (length > 0x7F ? 0x80 : 0));
    length >>= 7;
  } while (length);
  return bytes.append(text) += kEnd;
}

std::optional<std::string> DataManager::Unwrap(std::string_view bytes) {
  if (!IsTextRoot(bytes)) return std::nullopt;
  std::size_t at = kHead.size(), length = 0;
  for (int shift = 0;; shift += 7) {
    if (at >= bytes.size() || shift > 28) return std::nullopt;
    const auto byte = static_cast<unsigned char>(bytes[at++]);
    length |= static_cast<std::size_t>(byte & 0x7F) << shift;
    if (!(byte & 0x80)) break;
  }
  if (length + 1 > bytes.size() - at || bytes[at + length] != kEnd) return std::nullopt;
  return std::string(bytes.substr(at, length));
}

std::optional<std::string> DataManager::TryLoadDefault(const std::string& typeName, const std::string& key) {
  return Files::Read(Files::Shipped() / typeName / (key + std::string(kJsonExtension)));
}

void DataManager::StopWriting() {
  isWriting = false;
  ForgetKept();
}
bool DataManager::IsWriting() { return isWriting; }

void DataManager::WriteText(const std::string& type, const std::string& key, const std::string& text) {
  if (!isWriting) return;
  static int last = 0;
  const fs::path file = FileOf(type, key);
  const Kept one{text, ++last};
  {
    std::scoped_lock lock(keptMutex);
    kept[file] = one;
  }
  Hand(file, one);
}

void DataManager::WriteKept() {
  std::scoped_lock lock(keptMutex);
  for (auto& [file, one] : kept)
    if (std::exchange(one.hasFailed, false)) Hand(file, one);
}

void DataManager::WaitUntilWritten() {
  std::promise<void> last;
  engine::Tasks::RunInLine(kLine, [&last] { last.set_value(); });
  last.get_future().wait();
}

std::optional<std::string> DataManager::ReadText(const std::string& type, const std::string& key) {
  const fs::path file = FileOf(type, key);
  {
    std::scoped_lock lock(keptMutex);
    if (const auto newer = kept.find(file); newer != kept.end()) return newer->second.text;
  }
  std::error_code unknown;
  while (fs::exists(file, unknown)) {
    const auto bytes = Files::Read(file);
    auto text = bytes ? Unwrap(*bytes) : std::nullopt;
    if (text && (text->empty() || engine::ParseJson(*text).is_object())) return text;
    SetAside(type, key, !bytes ? "it does not open" : !text ? "it is not a record file" : "its text is not a record");
    std::error_code failed;  // the one before takes its place, for good
    fs::rename(BeforeOf(file), file, failed);
    if (failed) break;
  }
  return std::nullopt;
}

void DataManager::SetAside(const std::string& type, const std::string& key, std::string_view why) {
  const fs::path file = FileOf(type, key);
  std::error_code failed;
  fs::rename(file, fs::path(file) += ".damaged", failed);
  engine::Log::Error(
      Format("The saved record {0} cannot be read ({1}); it is set aside, and the one before or a fresh one is used.", key, why),
      file.string());
}

int DataManager::CountEntries(const std::string& type) {
  int count = 0;
  std::error_code failed;
  for (const auto& entry : fs::directory_iterator(FolderOf(type), failed)) count += entry.path().extension() == kJsonExtension;
  return count;
}
