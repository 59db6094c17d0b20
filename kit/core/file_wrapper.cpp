/*
 * Runs whole-file reads, writes and appends as tasks and answers each with a code. The three
 * public methods differ only in the work that they hand to Start, which shares one Operation
 * between the work and the answer: the work leaves its code, and for a read the text, where the
 * answer finds them.
 */
#include "kit/core/file_wrapper.h"

#include <fstream>

#include "engine/base/files.h"
#include "engine/base/tasks.h"

namespace Quillon {
namespace {

struct Operation {
  std::string contents;
  FileTaskCode code = FileTaskCode::NotCompleted;
};

void Start(engine::Tracked& owner, const FileWrapper::Path& path, std::string contents, std::function<void(Operation&)> work,
           std::function<void(const Operation&)> done) {
  // Both closures hold the operation, so it lives until the later of them is gone.
  auto operation = std::make_shared<Operation>(Operation{std::move(contents)});
  if (path.empty()) {
    operation->code = FileTaskCode::FileNotFound;
    // An empty path starts no task: the callback runs before the caller's own call returns.
    return done(*operation);
  }
  engine::Tasks::Run(
      owner, [operation, work] { work(*operation); }, [operation, done] { done(*operation); }, path.string());
}

std::function<void(const Operation&)> Answer(FileWrapper::OnFileSavedCallback callback) {
  return [callback = std::move(callback)](const Operation& operation) {
    // Saving may be asked for without a callback; reading calls its callback unchecked and needs
    // one.
    if (callback) callback(operation.code);
  };
}

}  // namespace

void FileWrapper::ReadFileAsync(engine::Tracked& owner, const Path& path, OnFileReadCallback callback) {
  const auto read = [path](Operation& operation) {
    // Only a failed read asks whether the file exists, to tell a missing file from an unreadable
    // one. The text stays empty in both cases.
    if (auto text = engine::Files::Read(path)) operation = {std::move(*text), FileTaskCode::Success};
    else operation.code = std::filesystem::exists(path) ? FileTaskCode::Error : FileTaskCode::FileNotFound;
  };
  Start(owner, path, {}, read, [callback](const Operation& operation) { callback(operation.code, operation.contents); });
}

void FileWrapper::WriteFileAsync(engine::Tracked& owner, const Path& path, std::string contents, OnFileSavedCallback callback) {
  const auto write = [path](Operation& operation) {
    operation.code = engine::Files::Write(path, operation.contents) ? FileTaskCode::Success : FileTaskCode::Error;
  };
  Start(owner, path, std::move(contents), write, Answer(std::move(callback)));
}

void FileWrapper::AppendFileAsync(engine::Tracked& owner, const Path& path, std::string contents, OnFileSavedCallback callback) {
  const auto append = [path](Operation& operation) {
    std::ofstream file(path, std::ios::binary | std::ios::app);
    file << operation.contents;
    // Closing writes out what is still buffered, so the stream is tested only afterwards;
    // otherwise a failure at that point would pass as success.
    file.close();
    operation.code = file ? FileTaskCode::Success : FileTaskCode::Error;
  };
  Start(owner, path, std::move(contents), append, Answer(std::move(callback)));
}

}  // namespace Quillon
