#include <zip.h>

#include <array>
#include <fstream>
#include <memory>

#include "engine/base/crypto.h"
#include "engine/base/files.h"
#include "engine/base/log.h"

namespace engine {
namespace fs = std::filesystem;
namespace {

std::string WhyNot(int code) {
  zip_error_t error;
  zip_error_init_with_code(&error, code);
  std::string text = zip_error_strerror(&error);
  zip_error_fini(&error);
  return text;
}

bool IsFolder(std::string_view name) { return name.ends_with('/'); }

// A name that stays below the folder it is unpacked into.
bool IsSafe(const fs::path& name) {
  if (name.empty() || name.is_absolute()) return false;
  return std::ranges::none_of(name, [](const fs::path& part) { return part == ".."; });
}

bool IsPlainEntry(zip_t* archive, zip_uint64_t index) {
  zip_uint8_t system = 0;
  zip_uint32_t attributes = 0;
  zip_file_get_external_attributes(archive, index, 0, &system, &attributes);
  const auto type = attributes >> 16 & 0170000;
  return system != ZIP_OPSYS_UNIX || type == 0 || type == 0100000 || type == 0040000;
}

// What is counted is what comes out, as the size an archive claims may be a lie.
std::string Extract(zip_t* archive, zip_uint64_t index, const fs::path& to, std::uint64_t& room) {
  const std::unique_ptr<zip_file_t, int (*)(zip_file_t*)> from(zip_fopen_index(archive, index, 0), zip_fclose);
  if (!from) return zip_strerror(archive);
  std::ofstream out(to, std::ios::binary);
  std::array<char, 65536> part;
  for (;;) {
    const auto got = zip_fread(from.get(), part.data(), part.size());
    if (got < 0) return "damaged entry";
    if (got == 0) break;
    if (static_cast<std::uint64_t>(got) > room) return "too large";
    room -= static_cast<std::uint64_t>(got);
    out.write(part.data(), got);
  }
  out.close();
  return out ? "" : "could not be written";
}

std::string UnpackEntry(zip_t* archive, zip_uint64_t index, const fs::path& folder, std::uint64_t& room) {
  const char* name = zip_get_name(archive, index, 0);
  if (!name || !IsSafe(name)) return "leaves the folder";
  if (!IsPlainEntry(archive, index)) return "is a link";
  const fs::path to = folder / name;
  std::error_code problem;
  fs::create_directories(IsFolder(name) ? to : to.parent_path(), problem);
  if (problem) return problem.message();
  return IsFolder(name) ? "" : Extract(archive, index, to, room);
}

}  // namespace

bool Zip::Pack(const fs::path& folder, const fs::path& archive) {
  int code = 0;
  zip_t* zip = zip_open(archive.c_str(), ZIP_CREATE | ZIP_TRUNCATE, &code);
  if (!zip) {
    Log::Error("Could not make the archive: " + WhyNot(code), archive.string());
    return false;
  }
  std::error_code problem;
  bool fine = true;
  for (fs::recursive_directory_iterator at(folder, problem), end; !problem && at != end; at.increment(problem)) {
    if (!at->is_regular_file()) continue;
    zip_source_t* source = zip_source_file(zip, at->path().c_str(), 0, -1);
    const std::string name = fs::relative(at->path(), folder).generic_string();
    if (source && zip_file_add(zip, name.c_str(), source, ZIP_FL_ENC_UTF_8) >= 0) continue;
    zip_source_free(source);
    fine = false;
  }
  if (fine && !problem && zip_close(zip) == 0) return true;
  Log::Error(std::string("Could not pack the folder: ") + (problem ? problem.message() : zip_strerror(zip)), folder.string());
  zip_discard(zip);
  return false;
}

bool Zip::Unpack(const fs::path& archive, const fs::path& folder, std::uint64_t maxBytes, std::string* problem) {
  int code = 0;
  const std::unique_ptr<zip_t, void (*)(zip_t*)> zip(zip_open(archive.c_str(), ZIP_RDONLY, &code), zip_discard);
  std::string wrong = zip ? "" : WhyNot(code);
  const auto count = zip ? zip_get_num_entries(zip.get(), 0) : 0;
  for (zip_int64_t i = 0; i < count && wrong.empty(); ++i) {
    wrong = UnpackEntry(zip.get(), static_cast<zip_uint64_t>(i), folder, maxBytes);
    if (!wrong.empty()) wrong = std::string(zip_get_name(zip.get(), static_cast<zip_uint64_t>(i), 0)) + ": " + wrong;
  }
  if (wrong.empty()) return true;
  Log::Error("Could not unpack: " + wrong, archive.string());
  if (problem) *problem = std::move(wrong);
  return false;
}

}  // namespace engine
