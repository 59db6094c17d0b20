/*
 * Packs folders into zip archives and unpacks archives from a file or from memory, using libzip.
 * The helpers return an error text, where empty means success, and Report turns it into the bool
 * of the public methods. Unpacking handles the entries in order and stops at the first that fails;
 * what was written before stays on the disk. One byte budget runs through all entries of an
 * archive.
 */
#include <zip.h>

#include <algorithm>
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
  // Copied into a string because the text belongs to the error object, which is released next.
  std::string text = zip_error_strerror(&error);
  zip_error_fini(&error);
  return text;
}

bool IsFolder(std::string_view name) { return name.ends_with('/'); }

// A name that stays below the folder it is unpacked into.
bool IsSafe(const fs::path& name) {
  // Checks whole path parts, so "a/../b" is refused while "a..b" passes.
  if (name.empty() || name.is_absolute()) return false;
  return std::ranges::none_of(name, [](const fs::path& part) { return part == ".."; });
}

bool IsPlainEntry(zip_t* archive, zip_uint64_t index) {
  zip_uint8_t system = 0;
  zip_uint32_t attributes = 0;
  zip_file_get_external_attributes(archive, index, 0, &system, &attributes);
  // For entries made on Unix the upper 16 bits hold the file mode. Mode 0100644 gives type
  // 0100000, a regular file; a symbolic link has 0120000 and is refused. Type 0 means that none
  // was recorded.
  const auto type = attributes >> 16 & 0170000;
  return system != ZIP_OPSYS_UNIX || type == 0 || type == 0100000 || type == 0040000;
}

// What is counted is what comes out, as the size an archive claims may be a lie.
std::string Extract(zip_t* archive, zip_uint64_t index, const fs::path& to, std::uint64_t& room) {
  const std::unique_ptr<zip_file_t, int (*)(zip_file_t*)> from(zip_fopen_index(archive, index, 0), zip_fclose);
  if (!from) return zip_strerror(archive);
  // symlink_status looks at a link itself, so even one that leads nowhere counts as existing and
  // is not written through.
  if (fs::exists(fs::symlink_status(to))) return "exists already";
  std::ofstream out(to, std::ios::binary);
  std::array<char, 65536> part;
  for (;;) {
    const auto got = zip_fread(from.get(), part.data(), part.size());
    if (got < 0) return "damaged entry";
    if (got == 0) break;
    // Tested before writing. With 100000 bytes of room a first full part leaves 34464, and a
    // second of 65536 ends the unpacking.
    if (static_cast<std::uint64_t>(got) > room) return "too large";
    room -= static_cast<std::uint64_t>(got);
    out.write(part.data(), got);
  }
  // Closing flushes what is still buffered, so a full disk may show up just here; hence the stream
  // is tested afterwards.
  out.close();
  return out ? "" : "could not be written";
}

void KeepTime(zip_t* archive, zip_uint64_t index, const fs::path& file) {
  zip_stat_t entry;
  std::error_code ignored;
  if (zip_stat_index(archive, index, 0, &entry) == 0 && (entry.valid & ZIP_STAT_MTIME))
    fs::last_write_time(file, std::chrono::file_clock::from_sys(std::chrono::system_clock::from_time_t(entry.mtime)), ignored);
}

std::string UnpackEntry(zip_t* archive, zip_uint64_t index, const fs::path& folder, std::uint64_t& room) {
  const char* name = zip_get_name(archive, index, 0);
  if (!name || !IsSafe(name)) return "leaves the folder";
  // Name and type are checked before anything is created on the disk.
  if (!IsPlainEntry(archive, index)) return "is a link";
  const fs::path to = folder / name;
  std::error_code problem;
  // Parent folders are created for files too, since an archive need not list its folders.
  fs::create_directories(IsFolder(name) ? to : to.parent_path(), problem);
  if (problem) return problem.message();
  if (IsFolder(name)) return "";
  std::string wrong = Extract(archive, index, to, room);
  // Has to follow the closing of the file, as a later write would set a new time.
  if (wrong.empty()) KeepTime(archive, index, to);
  return wrong;
}

std::string UnpackAll(zip_t* archive, const fs::path& folder, std::uint64_t room) {
  const zip_int64_t count = zip_get_num_entries(archive, 0);
  for (zip_int64_t i = 0; i < count; ++i) {
    const auto index = static_cast<zip_uint64_t>(i);
    const std::string wrong = UnpackEntry(archive, index, folder, room);
    if (!wrong.empty()) return std::string(zip_get_name(archive, index, 0)) + ": " + wrong;
  }
  return "";
}

std::string PackAll(zip_t* archive, const fs::path& folder) {
  std::error_code problem;
  for (fs::recursive_directory_iterator at(folder, problem), end; !problem && at != end; at.increment(problem)) {
    // Folders get no entries of their own, so empty ones are missing from the archive.
    if (!at->is_regular_file()) continue;
    zip_source_t* source = zip_source_file(archive, at->path().c_str(), 0, -1);
    const std::string name = at->path().lexically_relative(folder).generic_string();
    if (source && zip_file_add(archive, name.c_str(), source, ZIP_FL_ENC_UTF_8) >= 0) continue;
    // The archive takes over the source when the add succeeds; after a failure it still belongs to
    // this function.
    zip_source_free(source);
    return name + ": " + zip_strerror(archive);
  }
  return problem ? problem.message() : "";
}

bool Report(const char* what, const std::string& wrong, const fs::path& where, std::string* problem) {
  if (wrong.empty()) return true;
  // The caller gets the text or the log does, not both. On success *problem is left untouched.
  if (problem) *problem = wrong;
  else Log::Error(what + wrong, where.string());
  return false;
}

}  // namespace

bool Zip::Pack(const fs::path& folder, const fs::path& archive, std::string* problem) {
  int code = 0;
  zip_t* zip = zip_open(archive.c_str(), ZIP_CREATE | ZIP_TRUNCATE, &code);
  std::string wrong = zip ? PackAll(zip, folder) : WhyNot(code);
  // Asked before zip_close, which frees the handle when it succeeds.
  const bool isEmpty = zip && zip_get_num_entries(zip, 0) == 0;
  // The files are read and the archive is written here, so errors in either can appear this late.
  if (zip && wrong.empty() && zip_close(zip) != 0) wrong = zip_strerror(zip);
  if (isEmpty && wrong.empty() && !Files::Write(archive, std::string("PK\5\6") + std::string(18, '\0')))  // the library writes none
    return Report("Could not pack the folder: ", "could not be written", folder, problem);
  // A failed zip_close leaves the handle open, so this frees it in that case as well as after a
  // failed PackAll.
  if (zip && !wrong.empty()) zip_discard(zip);
  return Report("Could not pack the folder: ", wrong, folder, problem);
}

bool Zip::Unpack(const fs::path& archive, const fs::path& folder, std::uint64_t maxBytes, std::string* problem) {
  int code = 0;
  // Nothing was changed, so the handle is discarded rather than closed.
  const std::unique_ptr<zip_t, void (*)(zip_t*)> zip(zip_open(archive.c_str(), ZIP_RDONLY, &code), zip_discard);
  return Report("Could not unpack: ", zip ? UnpackAll(zip.get(), folder, maxBytes) : WhyNot(code), archive, problem);
}

bool Zip::UnpackBytes(std::string_view archive, const fs::path& folder, std::uint64_t maxBytes, std::string* problem) {
  zip_error_t error;
  zip_error_init(&error);
  // The 0 leaves the bytes with the caller. They are not copied and must last as long as the
  // handle, which ends with this call.
  zip_source_t* source = zip_source_buffer_create(archive.data(), archive.size(), 0, &error);
  const std::unique_ptr<zip_t, void (*)(zip_t*)> zip(source ? zip_open_from_source(source, ZIP_RDONLY, &error) : nullptr, zip_discard);
  // Opening takes over the source just when it succeeds.
  if (source && !zip) zip_source_free(source);
  const std::string wrong = zip ? UnpackAll(zip.get(), folder, maxBytes) : zip_error_strerror(&error);
  zip_error_fini(&error);
  return Report("Could not unpack: ", wrong, folder, problem);
}

}  // namespace engine
