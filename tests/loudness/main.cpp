// How loud each place gets, measured: loudness [PLACE...] [--minutes 5] [--seed 1] [--at-once 3]
//
// A child plays with everything that can be had, in one place at a time, each in a process of its own, and somebody listens: to the highest
// peak (from 1 on a card cuts it off, and it rattles) and what sounded in the loudest moments; to how many sounds come in a
// minute, and which come most often; and where in its tune the music goes on whenever it begins anew.

#include <sys/wait.h>
#include <unistd.h>

#include <cmath>
#include <cstdio>
#include <deque>
#include <filesystem>
#include <map>

#include "engine/engine.h"
#include "engine/scene/routine.h"
#include "engine/scene/running.h"
#include "engine/sound/output.h"
#include "engine/sound/overheard.h"
#include "rounds/player.h"
#include "support/everything.h"
#include "support/session.h"
#include "visits/child.h"

namespace {

constexpr int kRate = 44100, kFrame = kRate / 60;

class Ear {
 public:
  void Open() {
    engine::Output::OpenForRendering(kRate);
    engine::Overheard::onClip.Add(engine::Program(), [this](const engine::AudioSource& source, const engine::AudioClip& clip) {
      if (clip.name.starts_with("music")) return void(beginning_ = source);  // where, is known a moment later
      const auto dash = clip.name.rfind("-0");                               // one of several like it
      ++heard_[clip.name.substr(0, dash == clip.name.size() - 3 ? dash : clip.name.npos)];
      justNow_.push_back({frames_, clip.name});
    });
    engine::Routines::Start(engine::Program(), Listen());
  }

  void Tell(const std::string& place) const {
    const double minutes = frames_ / 3600.0;
    int all = 0;
    std::multimap<int, std::string, std::greater<>> often;
    for (const auto& [name, times] : heard_) all += times, often.emplace(times, name);
    std::string told = engine::Format("{0}: highest peak {1:0.00}; {2:0} sounds a minute:", place, highest_, all / minutes);
    for (auto one = often.begin(); one != often.end() && std::distance(often.begin(), one) < 5; ++one)
      told += engine::Format(" {0} {1:0.0}", one->second, one->first / minutes);
    for (const auto& [peak, moment] : loudest_) told += engine::Format("\n    {0:0.00}{1}", peak, moment.first);
    std::printf("%s\n    tunes begin at:%s\n", told.c_str(), tunes_.c_str());
  }

 private:
  engine::Routine Listen() {
    std::vector<float> wave(2 * kFrame);
    for (;; ++frames_) {
      engine::Output::Render(wave);
      float peak = 0;
      for (const float sample : wave) peak = std::max(peak, std::abs(sample));
      while (!justNow_.empty() && justNow_.front().first < frames_ - 20) justNow_.pop_front();
      highest_ = std::max(highest_, peak);
      if (const auto tune = std::exchange(beginning_, {}))
        tunes_ += engine::Format(" {0} {1:0}", tune->clip.Name().substr(6), tune->PlayTime());
      if (peak > 0.8f) Note(peak);
      co_await engine::NextFrame();
    }
  }
  void Note(float peak) {
    std::string names;
    for (const auto& [frame, name] : justNow_) names += " " + name;
    engine::EachRunning<engine::AudioSource>([&](const engine::AudioSource& one) {
      if (one.IsPlaying() && !one.mute) names += engine::Format(" {0}({1:0.0})", one.clip.Name(), one.volume);
    });
    for (auto one = loudest_.begin(); one != loudest_.end() && frames_ - toldAt_ < 30; ++one)
      if (one->second.second == toldAt_) {  // still the same moment
        if (one->first >= peak) return;
        loudest_.erase(one);
        break;
      }
    toldAt_ = frames_;
    loudest_.emplace(peak, std::pair(names, frames_));
    if (loudest_.size() > 6) loudest_.erase(std::prev(loudest_.end()));
  }

  std::map<std::string, int> heard_;
  std::deque<std::pair<int, std::string>> justNow_;                            // when, what
  std::multimap<float, std::pair<std::string, int>, std::greater<>> loudest_;  // what was heard, and in which frame
  engine::Ref<const engine::AudioSource> beginning_;
  std::string tunes_;
  float highest_ = 0;
  int frames_ = 0, toldAt_ = -60;
};

// Round after round, without going home.
void PlayRounds(engine::Driver& play, const std::string& place, float minutes) {
  const auto game = rounds::All().at(place)(play);
  const double begin = Time::Unscaled();
  for (int level = 0; Time::Unscaled() - begin < minutes * 60; level = (level + 1) % game->Levels()) {
    game->Begin(level);
    const double since = Time::Unscaled();
    while (game->Now() == rounds::State::Playing && Time::Unscaled() - since < 60)
      if (const auto wish = game->Look(rounds::Who::Child)) rounds::Touch(play, *wish);
      else play.Frames(1);
    play.Wait(3);
  }
}

void Measure(const std::string& place, float minutes, unsigned seed) {
  engine::Log::SetQuiet(true);
  engine::Time::SetWallClock(OrdinaryDay);
  const TemporaryFolder data("loudness");
  engine::Driver play({.draw = false, .scene = "DogRoom", .seed = seed, .data = data});
  OwnEverything(play);
  Enter(play, place);
  Ear ear;
  ear.Open();
  visits::Child child(play, seed);
  const double begin = Time::Unscaled();
  if (rounds::All().contains(place)) PlayRounds(play, place, minutes);
  while (Time::Unscaled() - begin < minutes * 60) {
    child.Do();
    if (engine::Scenes::Active().Name() != place) Enter(play, place);
  }
  ear.Tell(place);
  std::fflush(stdout);
}

}  // namespace

int main(int count, char** arguments) {
  std::vector<std::string> places;
  float minutes = 5;
  unsigned seed = 1;
  int atOnce = 3, running = 0;
  for (int i = 1; i < count; ++i) {
    const std::string name = arguments[i], value = i + 1 < count ? arguments[i + 1] : "";
    if (!name.starts_with("--")) places.push_back(name);
    else if (++i; name == "--minutes") minutes = std::stof(value);
    else if (name == "--seed") seed = static_cast<unsigned>(std::stoul(value));
    else if (name == "--at-once") atOnce = std::stoi(value);
    else return std::fputs("loudness [PLACE...] [--minutes 5] [--seed 1] [--at-once 3]\n", stderr), 2;
  }
  if (places.empty())
    places = {"DogRoom",     "CatRoom",       "BunnyRoom", "MainMap", "Sanctuary", "Match2", "FindMissingObjects",
              "FindBunnies", "BubbleShooter", "Jumper",    "Runner"};
  for (const std::string& place : places) {
    if (running == atOnce) wait(nullptr), --running;
    if (++running; fork() == 0) Measure(place, minutes, seed), _exit(0);
  }
  while (running-- > 0) wait(nullptr);
  return 0;
}
