/*
 * Runs jobs in parallel and leaves their files in the output folder, sparing those whose input
 * hasn't changed. Run compares each job's digest with the record of the last run; where it differs
 * or a file is gone, Fetch takes the result from the kept folder or calls the job. Only when all
 * threads have ended without failure are old files removed and the new record written. A lock on
 * the output folder holds for the whole run.
 */
#include "engine/forge/workshop.h"

#include <sys/file.h>
#include <unistd.h>

#include <fcntl.h>
#include <atomic>
#include <fstream>
#include <mutex>
#include <set>
#include <thread>

#include "engine/base/crypto.h"

namespace forge {
namespace fs = std::filesystem;
namespace {

// What a job of last time left behind.
struct Done {
  std::string name, key;
  std::vector<std::string> files, problems;
  bool unusable = false;
  FIELDS(name, key, files, problems, unusable)
};
struct Record {
  std::vector<Done> jobs;
  FIELDS(jobs)
};

// The first 20 of the 64 bytes of SHA-512, as 40 hex digits, which also serve as a file name in
// the kept folder.
std::string Digest(const std::string& text) {
  engine::Bytes digest = engine::Sha512(text);
  digest.resize(20);
  return engine::ToHex(digest);
}

Done Describe(const Job& job, const std::string& key, const Made& made) {
  Done done{job.name, key, {}, made.problems.lines, made.problems.unusable};
  for (const auto& [file, bytes] : made.files) done.files.push_back(file);
  return done;
}

// Two builds of one checkout share the built content: the second waits for the first.
class Turn {
 public:
  explicit Turn(const fs::path& folder) : file_(open((folder / ".turn").c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0644)) {
    flock(file_, LOCK_EX);
  }
  // Closing the file gives up the lock, and the system does the same for a process that dies, so a
  // leftover .turn file blocks nobody.
  ~Turn() { close(file_); }

 private:
  int file_;
};

// Problems are kept with the files, so a fetched result tells the same ones as a freshly made one.
// A result without files has no "files" entry, which FromKept allows for.
std::string ToKept(const Made& made) {
  engine::Json json = {{"problems", made.problems.lines}, {"unusable", made.problems.unusable}};
  for (const auto& [file, bytes] : made.files) json["files"][file] = engine::Json::binary({bytes.begin(), bytes.end()});
  return Packed(json);
}
Made FromKept(const std::string& bytes) {
  const engine::Json json = engine::Json::from_cbor(bytes);
  Made made;
  json.at("problems").get_to(made.problems.lines);
  json.at("unusable").get_to(made.problems.unusable);
  if (json.contains("files"))
    for (const auto& [file, content] : json["files"].items())
      made.files[file].assign(content.get_binary().begin(), content.get_binary().end());
  return made;
}

}  // namespace

std::string ReadFile(const fs::path& file) {
  std::ifstream in(file, std::ios::binary);
  std::string bytes((std::istreambuf_iterator<char>(in)), {});
  if (!in.is_open() || in.bad()) throw std::runtime_error(file.string() + ": can't be read");
  return bytes;
}

void WriteFile(const fs::path& file, const std::string& bytes) {
  fs::create_directories(file.parent_path());
  // The process number keeps apart builds of different checkouts, which may write the same kept
  // file at once: Turn only covers one output folder.
  const fs::path aside = file.string() + "." + std::to_string(getpid()) + ".new";
  std::ofstream out(aside, std::ios::binary);
  out << bytes;
  // Closing writes out what is still buffered, so a full disk may show only here; the check has to
  // come after it.
  out.close();
  if (!out) throw std::runtime_error(file.string() + ": can't be written");
  // Within one folder a rename replaces the old file in one step, so readers see the old content
  // or the new, never a part.
  fs::rename(aside, file);
}

// An empty kept_ turns the shared folder off. Trouble with that folder never fails a job, but what
// job.make throws goes on to Run.
Made Workshop::Fetch(const Job& job, const std::string& key) {
  const fs::path kept = kept_ / key.substr(0, 2) / key;
  std::error_code missing;
  if (!kept_.empty() && fs::exists(kept, missing)) try {
      Made made = FromKept(ReadFile(kept));
      fs::last_write_time(kept, fs::file_time_type::clock::now(), missing);  // what is used stays
      ++fetched;
      return made;
    } catch (const std::exception&) {
      // Cut short, perhaps by a full disk: made again.
    }
  Made made = job.make();
  ++this->made;
  if (!kept_.empty()) try {
      WriteFile(kept, ToKept(made));
    } catch (const std::exception&) {
      // Only the next checkout will miss it.
    }
  return made;
}

Problems Workshop::Run(const std::vector<Job>& jobs) {
  fs::create_directories(out_);
  const Turn turn(out_);
  const fs::path recordFile = out_ / "forge.json";
  Record before, now;
  if (fs::exists(recordFile)) engine::FromJsonText(ReadFile(recordFile), before);
  std::map<std::string, const Done*> last;
  // Points into before, which must therefore stay unchanged while the threads run.
  for (const Done& done : before.jobs) last[done.name] = &done;

  // Sized beforehand, so that each thread writes its own element without a lock and the record
  // keeps the order of the jobs.
  now.jobs.resize(jobs.size());
  std::atomic<std::size_t> next = 0;
  std::mutex mutex;
  std::string failure;
  const auto work = [&] {
    for (std::size_t i; (i = next++) < jobs.size();) try {
        const std::string key = Digest(jobs[i].input);
        const auto known = last.find(jobs[i].name);
        const auto isThere = [&](const std::string& file) { return fs::exists(out_ / file); };
        // The same key isn't enough: a file deleted from the output folder has to come back.
        if (known != last.end() && known->second->key == key &&
            std::all_of(known->second->files.begin(), known->second->files.end(), isThere)) {
          now.jobs[i] = *known->second, ++same;
          continue;
        }
        const Made result = Fetch(jobs[i], key);
        for (const auto& [file, bytes] : result.files) WriteFile(out_ / file, bytes);
        now.jobs[i] = Describe(jobs[i], key, result);
      } catch (const std::exception& error) {
        const std::lock_guard lock(mutex);
        // The other jobs still go on; of several failures the last one noted is told.
        failure = error.what();
      }
  };
  // hardware_concurrency may answer 0 when it doesn't know; one thread is needed at least.
  std::vector<std::jthread> threads(std::max(1u, std::thread::hardware_concurrency()));
  for (std::jthread& thread : threads) thread = std::jthread(work);
  // Destroying a jthread joins it, so from here on nobody else touches now, failure or the
  // counters.
  threads.clear();
  // Leaves the old record and the old files in place, so the next run still knows what to compare
  // and remove.
  if (!failure.empty()) throw std::runtime_error(failure);

  std::set<std::string> used;
  Problems problems;
  for (const Done& done : now.jobs) {
    used.insert(done.files.begin(), done.files.end());
    problems.lines.insert(problems.lines.end(), done.problems.begin(), done.problems.end());
    problems.unusable |= done.unusable;
  }
  // Checked against the files of all jobs, so one that moved from one job to another stays.
  for (const Done& done : before.jobs)
    for (const std::string& file : done.files)
      if (!used.contains(file)) fs::remove(out_ / file);
  // Last of all: if the run breaks off earlier, the old record still lists the files to be
  // removed.
  WriteFile(recordFile, engine::ToJsonText(now, 1));
  return problems;
}

}  // namespace forge
