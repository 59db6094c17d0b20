#pragma once
// FileWrapper: whole files read and written without holding up a frame. Operations on one path keep their order, different
// paths run side by side. Answers come on the main thread, or never when their owner has ended.

#include <filesystem>
#include <functional>
#include <memory>
#include <string>

#include "engine/base/json.h"
#include "engine/base/ref.h"

namespace Quillon {

enum class FileTaskCode { NotCompleted = 0, Success = 1, FileNotFound = 2, Error = 3 };

class FileWrapper {
 public:
  using Path = std::filesystem::path;
  using OnFileReadCallback = std::function<void(FileTaskCode code, const std::string& text)>;
  using OnFileSavedCallback = std::function<void(FileTaskCode code)>;

  static void ReadFileAsync(engine::Tracked& owner, const Path& path, OnFileReadCallback callback);
  static void WriteFileAsync(engine::Tracked& owner, const Path& path, std::string contents, OnFileSavedCallback callback = {});
  static void AppendFileAsync(engine::Tracked& owner, const Path& path, std::string contents, OnFileSavedCallback callback = {});

  template <class T>
  static void Serialize(engine::Tracked& owner, const Path& path, const T& record, OnFileSavedCallback callback = {}) {
    WriteFileAsync(owner, path, engine::ToJsonText(record), std::move(callback));
  }
  // The callback gets none on any failure.
  template <class T>
  static void Deserialize(engine::Tracked& owner, const Path& path, std::function<void(const T* record)> callback) {
    ReadFileAsync(owner, path, [callback = std::move(callback)](FileTaskCode code, const std::string& text) {
      T record;
      callback(code == FileTaskCode::Success && engine::FromJsonText(text, record) ? &record : nullptr);
    });
  }
};

}  // namespace Quillon
