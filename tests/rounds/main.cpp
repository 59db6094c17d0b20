// How the little games play, measured: rounds GAME [--levels 1-9] [--rounds 20] [--who SeesAll|Child|OnlyTaps] [--pictures FOLDER]
//
// A line for each level: how many rounds were won at once and with the second chance, how long one took, the touches in it, the longest
// time without one. Each level runs in a process of its own. A folder for pictures gets one every two seconds.

#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <cstring>
#include <deque>
#include <thread>

#include "engine/engine.h"
#include "rounds/player.h"

namespace rounds {

namespace {

constexpr const char* kNames[] = {"SeesAll", "Child", "OnlyTaps"};
constexpr float kLate = 0.2f, kLongest = 240;  // seconds
constexpr int kOverlooked = 8;                 // one thing in so many
std::string pictures;                          // a folder for them

// Sums over all rounds of one level, which PlayLevel divides by their number; only `longestPause`
// is a maximum.
struct Figures {
  int rounds = 0, won = 0, wonLater = 0, endless = 0, touches = 0;
  double seconds = 0, longestPause = 0, firstTouch = 0;
};

// One round, from its first frame to its end screen.
class Round {
 public:
  Round(engine::Driver& play, LittleGame& game, Who who, Figures& sum) : play_(play), game_(game), who_(who), sum_(sum) {}

  void Play() {
    bool hadChance = false;
    while (seconds_ < kLongest) {
      switch (game_.Now()) {
        case State::Playing: Step(); break;
        case State::SecondChance:
          // The second chance is taken once; when it is offered again, the round counts as lost.
          if (hadChance) return End(false, true);
          hadChance = true;
          play_.Wait(1.2f);
          play_.Tap(game_.SecondChance());
          play_.WaitUntil([&] { return game_.Now() == State::Playing; }, 6);
          // What was planned before the second chance may aim at things that are gone. The waits
          // above don't count towards `seconds_`, and the pause starts afresh.
          wishes_.clear();
          lastTouch_ = seconds_;
          break;
        case State::Won: return End(true, hadChance);
        case State::Lost: return End(false, hadChance);
      }
    }
    // Also counted by End as a round that wasn't won.
    ++sum_.endless;
    End(false, true);
  }

 private:
  struct Planned {
    Wish wish;
    float at;
  };
  void Step() {
    // Look is asked even while a wish is waiting, but its answer is then dropped, so one wish at
    // most is planned. A child's is carried out 0.2 s later, the others' in this same step.
    if (const auto wish = game_.Look(who_); wish && wishes_.empty() && !Overlooks(*wish))
      wishes_.push_back({*wish, seconds_ + (who_ == Who::Child ? kLate : 0)});
    if (!wishes_.empty() && wishes_.front().at <= seconds_) {
      const Wish wish = wishes_.front().wish;
      wishes_.pop_front();
      Touch(wish);
    } else {
      Frame();
    }
  }
  bool Overlooks(const Wish& wish) {
    if (who_ != Who::Child || !wish.about) return false;
    // The draw happens only when the thing is first met; afterwards the stored verdict holds for
    // the rest of the round.
    const auto [at, isNew] = overlooked_.try_emplace(wish.about, false);
    if (isNew) at->second = engine::Random::Range(0, kOverlooked) == 0;
    return at->second;
  }
  void Touch(const Wish& wish) {
    // The condition is the part after the comma: only the first touch of a round adds to
    // `firstTouch`.
    if (sum_.touches++, touches_++ == 0) sum_.firstTouch += seconds_;
    sum_.longestPause = std::max(sum_.longestPause, static_cast<double>(seconds_ - lastTouch_));
    const double pressed = engine::Time::Unscaled();
    rounds::Touch(play_, wish);
    // A touch lasts several frames that Frame doesn't count, so its length is read from the
    // unscaled clock.
    seconds_ += static_cast<float>(engine::Time::Unscaled() - pressed);
    lastTouch_ = seconds_;
  }
  void Frame() {
    play_.Frames(1);
    seconds_ += 1 / 60.0f;
    // The round times 1000 plus the seconds: after three finished rounds, frame 240 becomes
    // 3004.png.
    if (!pictures.empty() && ++frames_ % 120 == 0) play_.Picture(pictures + engine::Format("/{0}.png", sum_.rounds * 1000 + frames_ / 60));
  }
  void End(bool isWon, bool hadChance) {
    ++sum_.rounds;
    sum_.won += isWon && !hadChance, sum_.wonLater += isWon && hadChance;
    sum_.seconds += seconds_;
  }

  engine::Driver& play_;
  LittleGame& game_;
  Who who_;
  Figures& sum_;
  std::deque<Planned> wishes_;
  std::map<std::uintptr_t, bool> overlooked_;
  float seconds_ = 0, lastTouch_ = 0;
  int touches_ = 0, frames_ = 0;
};

void PlayLevel(const std::string& scene, int level, int rounds, Who who) {
  // Named after the process, so that levels running side by side don't share their saved data.
  const auto data = std::filesystem::temp_directory_path() / ("pets-rounds-" + std::to_string(getpid())) / "data";
  engine::Log::SetQuiet(true);
  Figures sum;
  {
    engine::Driver play({.draw = !pictures.empty(), .scene = scene, .seed = 3, .data = data});
    play.Wait(1.6f);
    play.Tap("Club/Frame/Bar/PlayButton");
    play.Wait(1);
    const auto game = All().at(scene)(play);
    for (int round = 0; round < rounds; ++round) {
      // The seed doesn't depend on who plays, so all three start a given round alike: level 2,
      // round 0 has 2001.
      engine::Random::Seed(static_cast<std::uint64_t>(1000 * level + round + 1));
      game->Begin(level);
      Round(play, *game, who, sum).Play();
    }
  }
  std::filesystem::remove_all(data.parent_path());
  const double n = sum.rounds;
  std::printf("%-19s %-8s level %2d: won %3.0f %%, with the second chance %3.0f %%; %5.1f s, %5.1f touches, first after %4.1f s, longest pause %4.1f s%s\n",
              scene.c_str(), kNames[static_cast<int>(who)], level + 1, 100 * sum.won / n, 100 * (sum.won + sum.wonLater) / n, sum.seconds / n,
              sum.touches / n, sum.firstTouch / n, sum.longestPause, sum.endless ? " ENDLESS" : "");
  // The process ends with _exit, which doesn't flush, so the line would be lost in a pipe or file.
  std::fflush(stdout);
}

// Starts the game in a child process, which sends the number through a pipe, so no engine runs in
// the one that forks the levels. Gives 0 when this fails.
int LevelsOf(const std::string& scene) {
  int ends[2];
  if (pipe(ends) != 0) return 0;
  if (fork() == 0) {
    engine::Log::SetQuiet(true);
    engine::Driver play({.draw = false, .scene = scene, .seed = 3});
    play.Wait(2);
    const int levels = All().at(scene)(play)->Levels();
    _exit(write(ends[1], &levels, sizeof levels) != sizeof levels);
  }
  int levels = 0;
  // With this end open here, read would wait forever if the child died without writing.
  close(ends[1]);
  if (read(ends[0], &levels, sizeof levels) != sizeof levels) levels = 0;
  wait(nullptr);
  return levels;
}

}  // namespace
}  // namespace rounds

int main(int count, char** arguments) {
  using namespace rounds;
  std::string scene = count > 1 ? arguments[1] : "", levels;
  int rounds = 20;
  std::vector<Who> who = {Who::SeesAll, Who::Child, Who::OnlyTaps};
  for (int i = 2; i + 1 < count; i += 2) {
    const std::string name = arguments[i], value = arguments[i + 1];
    if (name == "--levels") levels = value;
    if (name == "--pictures") pictures = value;
    if (name == "--rounds") rounds = std::stoi(value);
    if (name == "--who")
      for (int w = 0; w < 3; ++w)
        if (value == kNames[w]) who = {static_cast<Who>(w)};
  }
  if (!All().contains(scene)) return std::fputs("rounds GAME [--levels 1-9] [--rounds 20] [--who SeesAll|Child|OnlyTaps]\n", stderr), 2;
  // "2-5" sets both, "3" only the first, which is then copied. Text without a number leaves 1 to
  // 0, so nothing runs.
  int first = 1, last = 0;
  if (levels.empty()) last = LevelsOf(scene);
  else if (std::sscanf(levels.c_str(), "%d-%d", &first, &last) == 1) last = first;
  // hardware_concurrency may be 0 when unknown, hence at least one.
  const int atOnce = std::max(1, static_cast<int>(std::thread::hardware_concurrency()) / 2);
  int running = 0;
  for (const Who one : who)
    for (int level = first; level <= last; ++level) {
      if (running == atOnce) wait(nullptr), --running;
      // Otherwise the child would inherit unprinted text and print it a second time.
      std::fflush(stdout);
      if (fork() == 0) PlayLevel(scene, level - 1, rounds, one), _exit(0);
      ++running;
    }
  while (running-- > 0) wait(nullptr);
  return 0;
}
