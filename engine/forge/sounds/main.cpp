// forge_sounds RECIPES CLIPS KEPT: makes every sound of the game out of its recipe. Finished clips are kept in KEPT
// under the hash of all that went into them, so that only what changed is made again, whoever changed it back.

#include <openssl/sha.h>
#include <unistd.h>

#include <atomic>
#include <cstdio>
#include <functional>
#include <iostream>
#include <mutex>
#include <set>
#include <thread>

#include "finish.h"
#include "make.h"
#include "notes.h"

namespace fs = std::filesystem;
using namespace forge;

namespace {

struct Job {
  std::string clip, ending, ingredients;
  std::function<void(const fs::path& file)> make;
};

std::string Hash(const std::string& text) {
  unsigned char bytes[SHA256_DIGEST_LENGTH];
  SHA256(reinterpret_cast<const unsigned char*>(text.data()), text.size(), bytes);
  std::string hex;
  for (int i = 0; i < 16; ++i) {
    char two[3];
    std::snprintf(two, sizeof two, "%02x", bytes[i]);
    hex += two;
  }
  return hex;
}

std::vector<Job> JobsFor(const Recipes& recipes) {
  std::vector<Job> jobs;
  for (auto& [name, tune] : recipes.tunes) {  // first, since they take longest
    jobs.push_back({name, ".ogg", tune.text, [&tune](const fs::path& file) {
                      Wave wave = PlayTune(tune);
                      if (!tune.loop) TrimSilence(wave);
                      EvenOut(wave, true, tune.level);
                      WriteClip(wave, file, 0.2);
                    }});
  }
  for (auto& [name, sound] : recipes.sounds) {
    for (int variant = sound.variants ? 1 : 0; variant <= sound.variants; ++variant) {
      const std::string clip = ClipName(sound, variant);
      jobs.push_back(
          {clip, sound.loop ? ".flac" : ".ogg", clip + Ingredients(recipes, sound), [&recipes, &sound, variant](const fs::path& file) {
             Wave wave = MakeSound(recipes, sound, variant);
             EvenOut(wave, false, sound.level);
             WriteClip(wave, file, sound.loop ? 1 : 0.4);  // a loop's ends must meet exactly
           }});
    }
  }
  return jobs;
}

// Brings one clip up to date; true when it had to be made.
bool Bring(const Job& job, const fs::path& clips, const fs::path& kept) {
  const fs::path result = kept / (Hash(FORGE_VERSION + job.ingredients) + job.ending), clip = clips / (job.clip + job.ending);
  const bool isNew = !fs::exists(result);
  if (isNew) {
    const fs::path aside = result.string() + "." + std::to_string(getpid());  // two builds may run at once
    job.make(aside);
    fs::rename(aside, result);
  }
  if (!fs::exists(clip) || !fs::equivalent(clip, result)) {
    fs::remove(clip);
    fs::create_hard_link(result, clip);
  }
  return isNew;
}

// All jobs, on all cores; the problems, one a line.
std::string Work(const std::vector<Job>& jobs, const fs::path& clips, const fs::path& kept, int& made) {
  std::atomic<std::size_t> next = 0;
  std::atomic<int> count = 0;
  std::mutex lock;
  std::set<std::string> problems;
  std::vector<std::jthread> workers;
  for (unsigned i = 0; i < std::max(1u, std::thread::hardware_concurrency()); ++i) {
    workers.emplace_back([&] {
      for (std::size_t at = next++; at < jobs.size(); at = next++) {
        try {
          count += Bring(jobs[at], clips, kept);
        } catch (const std::exception& error) {
          const std::lock_guard guard(lock);
          problems.insert(error.what());
        }
      }
    });
  }
  workers.clear();
  made = count;
  std::string text;
  for (auto& problem : problems) text += problem + "\n";
  return text;
}

void RemoveOthers(const std::vector<Job>& jobs, const fs::path& clips) {
  std::set<std::string> wanted;
  for (const Job& job : jobs) wanted.insert(job.clip + job.ending);
  std::vector<fs::path> others;
  for (auto& entry : fs::directory_iterator(clips))
    if (!wanted.contains(entry.path().filename())) others.push_back(entry.path());
  for (auto& other : others) fs::remove(other);
}

}  // namespace

int main(int count, char** words) {
  if (count != 4) return std::cerr << "forge_sounds RECIPES CLIPS KEPT\n", 2;
  const fs::path clips = words[2], kept = words[3];
  try {
    fs::create_directories(clips);
    fs::create_directories(kept);
    const Recipes recipes = ReadRecipes(words[1]);
    const std::vector<Job> jobs = JobsFor(recipes);
    int made = 0;
    const std::string problems = Work(jobs, clips, kept, made);
    RemoveOthers(jobs, clips);
    if (made) std::cout << "sounds: made " << made << " of " << jobs.size() << "\n";
    std::cerr << problems;
    return problems.empty() ? 0 : 1;
  } catch (const std::exception& error) {
    return std::cerr << error.what() << "\n", 1;
  }
}
