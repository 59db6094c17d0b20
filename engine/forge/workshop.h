#pragma once
// Workshop: does what has to be done and nothing else. Each job has a key, a digest of all that goes into it;
// a job whose key is the one of last time is done already. Results are also kept by their key in a folder
// that all checkouts share, so that a fresh one is built in seconds.

#include <atomic>
#include <filesystem>
#include <functional>
#include <string>
#include <vector>

#include "engine/forge/makers.h"

namespace forge {

struct Job {
  std::string name;   // what the next run knows it by
  std::string input;  // everything that decides the result
  std::function<Made()> make;
};

class Workshop {
 public:
  Workshop(std::filesystem::path out, std::filesystem::path kept) : out_(std::move(out)), kept_(std::move(kept)) {}
  // Brings the built content up to date: does the jobs, in as many threads as there are cores, and removes
  // what jobs of last time made and none makes now. Tells the problems of all jobs, also of those that were
  // done already.
  Problems Run(const std::vector<Job>& jobs);
  std::atomic<int> made = 0, fetched = 0, same = 0;

 private:
  Made Fetch(const Job& job, const std::string& key);
  std::filesystem::path out_, kept_;
};

std::string ReadFile(const std::filesystem::path& file);                      // throws when it can't be read
void WriteFile(const std::filesystem::path& file, const std::string& bytes);  // whole or not at all; throws

}  // namespace forge
