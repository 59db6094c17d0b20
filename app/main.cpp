// The program: reads the command line, then plays.
#include <algorithm>
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <cstring>

#include "engine/base/links.h"
#include "engine/base/time.h"
#include "engine/play/content_check.h"
#include "engine/play/program.h"
#include "engine/skeleton/film.h"
#include "engine/sound/unplayed.h"
#include "game/core/places.h"

namespace {

// Printed to stdout for --help and to stderr after a complaint. TakeSwitch and TakeValue compare
// the names themselves, so a new option has to be added both there and here.
constexpr const char* kHelp = R"(Options:
  --scene NAME       starts in this scene
  --headless         plays offscreen, as fast as it can
  --seconds N        ends after N seconds of game time
  --no-draw          headless: draws nothing
  --paint-all        headless: paints every frame, not only those that are saved (to measure)
  --screenshot FILE  saves the last picture (PNG)
  --size 1440x1080   headless: the picture's size; without it 1920x1080. A window takes the shape of the screen
  --seed N           the same run every time
  --date DATE        headless: starts on this date (2026-12-24) or moment (2026-12-24T18:00:00), universal time
  --data DIR         where saved games are; without it a headless run saves nothing
  --link ADDRESS     as if this link had opened the program
  --check-content    loads all content and names each problem; --unplayed-sounds also lists the sounds that nothing plays
  --film RIG ANIMATION FILE   saves a strip of pictures of an animation (PNG); --skin NAME chooses the skin
)";

constexpr double kSeededDate = 1778659200;  // an ordinary morning in May: no holiday, no winter
// Outside CommandLine, so that the clock lambda in main can read it without a capture. TakeDate
// fills it.
double startDate = 0;                       // seconds since 1970; 0 = the present

struct CommandLine {
  engine::ProgramOptions options{.scene = engine::EnumName(Scenes::Quillon_Intro)};
  bool checkContent = false, unplayedSounds = false, help = false;
  engine::FilmWish film;
  // Points into the program's arguments, not to a copy. Null means that all were understood; the
  // first bad one ends the reading.
  const char* problem = nullptr;  // an argument that makes no sense

  CommandLine(int count, char** arguments) {
    for (int i = 1; i < count && !problem; ++i) {
      // Null for the last argument, so a closing "--seed" becomes the problem instead of being
      // read past the end.
      const char* value = i + 1 < count ? arguments[i + 1] : nullptr;
      if (TakeSwitch(arguments[i])) continue;
      // With fewer than three arguments behind it, --film falls through to TakeValue, which
      // doesn't know it, and is reported.
      if (i + 3 < count && !std::strcmp(arguments[i], "--film")) {
        film.rig = arguments[i + 1], film.animations = arguments[i + 2], film.picture = arguments[i + 3];
        i += 3;
        continue;
      }
      // A refused value is blamed on its option: "--seed x" reports "--seed". An accepted one is
      // skipped here, and the loop then moves on to the next option.
      if (value && TakeValue(arguments[i], value)) ++i;
      else problem = arguments[i];
    }
  }
  bool TakeSwitch(const char* name) {
    if (!std::strcmp(name, "--headless")) return options.headless = true;
    // The comma answers true; the assignment alone would yield false, which means "not a switch".
    if (!std::strcmp(name, "--no-draw")) return options.draw = false, true;
    if (!std::strcmp(name, "--paint-all")) return options.paintAll = true;
    if (!std::strcmp(name, "--check-content")) return checkContent = true;
    // Turns on the check too, because main lists the sounds only within it.
    if (!std::strcmp(name, "--unplayed-sounds")) return checkContent = unplayedSounds = true;
    if (!std::strcmp(name, "--help")) return help = true;
    return false;
  }
  bool TakeValue(const char* name, const char* value) {
    if (!std::strcmp(name, "--skin")) return film.skin = value, true;
    if (!std::strcmp(name, "--scene")) return options.scene = value, true;
    if (!std::strcmp(name, "--link")) return engine::Links::openedWith = value, true;
    if (!std::strcmp(name, "--data")) return options.data = value, true;
    if (!std::strcmp(name, "--screenshot")) return options.screenshot = value, true;
    if (!std::strcmp(name, "--date")) return TakeDate(value);
    if (!std::strcmp(name, "--size")) return TakeSize(value);
    // Where the number stopped. "12x" leaves end at the x and is refused; an empty text leaves it
    // at the terminator, hence the extra test of *value.
    char* end = nullptr;
    // strtod also reads "inf" and "nan", which isfinite keeps out.
    if (!std::strcmp(name, "--seconds"))
      return options.seconds = std::strtod(value, &end), *value && !*end && std::isfinite(options.seconds) && options.seconds > 0;
    if (!std::strcmp(name, "--seed")) return options.seed = std::strtoull(value, &end, 10), *value && !*end;
    return false;
  }
  bool TakeSize(const char* value) {
    int end = 0;
    // %n stores the characters read and doesn't count as a match, hence 2. "1440x1080" gives end =
    // 9, the terminator; "1440x1080p" is refused. Both sides must lie within 1 and 8192.
    return std::sscanf(value, "%dx%d%n", &options.width, &options.height, &end) == 2 && !value[end] &&
           std::min(options.width, options.height) > 0 && std::max(options.width, options.height) <= 8192;
  }
  bool TakeDate(const char* value) {
    engine::DateTime date;
    int read = 0, end = 0;
    if (std::sscanf(value, "%d-%d-%d%n", &date.year, &date.month, &date.day, &read) != 3) return false;
    // "2026-12-24" gives read = 10 and stops there, with end still 0. A "T18:00:00" behind it
    // gives end = 9, so the last check looks at character 19.
    if (value[read] && std::sscanf(value + read, "T%d:%d:%d%n", &date.hour, &date.minute, &date.second, &end) != 3) return false;
    // Set even for an invalid date, but then main leaves before using it.
    startDate = date.Seconds();
    return date.IsValid() && !value[read + end];
  }
};

}  // namespace

int main(int count, char** arguments) {
  const CommandLine line(count, arguments);
  // Comes before the help, so a wrong argument beside --help still ends with 2.
  if (line.problem) {
    std::fprintf(stderr, "What is \"%s\"?\n%s", line.problem, kHelp);
    return 2;
  }
  if (line.help) return std::fputs(kHelp, stdout), 0;
  if (!line.film.rig.empty()) return engine::MakeFilm(line.options, line.film);
  if (line.checkContent) {
    // The check alone decides the exit code; unplayed sounds are printed without changing it.
    const int result = engine::CheckContent(line.options);
    if (line.unplayedSounds)
      for (const std::string& sound : engine::UnplayedSounds())
        if (sound != "music-club-welcome") std::printf("nothing plays %s\n", sound.c_str());  // which the club's film brings along
    return result;
  }
  // Only a headless run with a seed other than 0 and no date of its own gets this one. In a window
  // the real clock stays, even with --date.
  if (line.options.headless && line.options.seed && startDate == 0) startDate = kSeededDate;
  // The day belongs to a run that can be repeated, and goes on with its own time.
  if (line.options.headless && startDate != 0) engine::Time::SetWallClock([] { return startDate + engine::Time::Unscaled(); });
  return engine::MainLoop::Run(line.options);
}
