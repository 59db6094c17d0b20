/*
 * Runs the sound maker as a command on small recipes and checks what it says, its exit code and
 * the clips it leaves. Make writes the recipes and runs the program, so it has to come before Has
 * and Heard, which look at the results. Clips and kept pieces stay in the folder from one Make to
 * the next within a test, and the test of what is made again depends on that.
 */
#include <gtest/gtest.h>
#include <sndfile.h>
#include <sys/wait.h>

#include <array>
#include <cmath>
#include <filesystem>
#include <fstream>
#include <vector>

namespace {

namespace fs = std::filesystem;

class ForgeSounds : public testing::Test {
 protected:
  ForgeSounds() { fs::create_directories(folder / "recipes"); }
  ~ForgeSounds() override { fs::remove_all(folder); }

  // What the program says about these recipes.
  std::string Make(const std::string& recipes, int expected = 0) {
    // The unnamed stream closes at the end of this statement, so the recipes are on disk before
    // the program starts. They replace those of the call before.
    std::ofstream(folder / "recipes" / "some.sounds") << recipes;
    const std::string command =
        FORGE_SOUNDS " " + (folder / "recipes").string() + " " + (folder / "clips").string() + " " + (folder / "kept").string() + " 2>&1";
    FILE* out = popen(command.c_str(), "r");
    std::string said;
    std::array<char, 256> piece;
    while (fgets(piece.data(), piece.size(), out)) said += piece.data();
    // pclose waits for the program and gives a wait status, from which the exit code has to be
    // taken out.
    EXPECT_EQ(WEXITSTATUS(pclose(out)), expected) << said;
    return said;
  }
  bool Has(const std::string& clip) const { return fs::exists(folder / "clips" / (clip + ".ogg")); }
  std::vector<float> Heard(const std::string& clip, const std::string& ending = ".ogg") const {
    SF_INFO info{};
    SNDFILE* file = sf_open((folder / "clips" / (clip + ending)).c_str(), SFM_READ, &info);
    // Samples of all channels lie interleaved, while sf_readf_float counts whole frames.
    std::vector<float> wave(static_cast<std::size_t>(info.frames * info.channels));
    sf_readf_float(file, wave.data(), info.frames);
    sf_close(file);
    return wave;
  }

  // The process id keeps runs at the same time apart. As a member with an initializer it is ready
  // before the constructor's body uses it.
  const fs::path folder = fs::temp_directory_path() / ("forge-sounds-" + std::to_string(getpid()));
};

TEST_F(ForgeSounds, OnlyWhatChangedIsMadeAgainAndWhatIsGoneIsRemoved) {
  const std::string pop = "sound pop x2\n  tone soft for .1 pitch C5\n";
  // Three clips: x2 gives pop-01 and pop-02, and both is the third.
  EXPECT_EQ(Make(pop + "sound both\n  clip pop-01\n"), "sounds: made 3 of 3\n");
  EXPECT_TRUE(Has("pop-01") && Has("pop-02") && Has("both"));
  EXPECT_EQ(Make(pop + "sound both\n  clip pop-01\n"), "");
  EXPECT_EQ(Make("sound pop x2\n  tone soft for .1 pitch D5\nsound both\n  clip pop-01\n"), "sounds: made 3 of 3\n")
      << "a sound is made again when one inside it changed";
  // The recipe from the first call is back, so its clips come from the kept ones and nothing is
  // reported as made.
  EXPECT_EQ(Make(pop), "") << "what was made once is kept";
  EXPECT_FALSE(Has("both"));
}

TEST_F(ForgeSounds, LoopsCloseWithoutAClick) {
  Make("sound hum\n  loop\n  tone soft for 1.13 pitch 190 wobble .2 3\n");
  const std::vector<float> hum = Heard("hum", ".flac");
  ASSERT_GT(hum.size(), 20000u);
  // The fourth difference of five neighbours, which is zero for any smooth curve up to the third
  // degree, while a step of height 1 gives up to 3. The index wraps around, so the end is measured
  // against the beginning.
  const auto bend = [&](std::size_t i) {  // a click is a sudden one
    const auto at = [&](std::size_t j) { return hum[j % hum.size()]; };
    return std::abs(at(i) - 4 * at(i + 1) + 6 * at(i + 2) - 4 * at(i + 3) + at(i + 4));
  };
  float elsewhere = 0;
  for (std::size_t i = 100; i + 100 < hum.size(); ++i) elsewhere = std::max(elsewhere, bend(i));
  // The last four of these five windows reach across the seam; the very last takes one sample from
  // the end and four from the start.
  for (std::size_t i = hum.size() - 5; i < hum.size(); ++i) EXPECT_LE(bend(i), 1.5f * elsewhere);
}

TEST_F(ForgeSounds, ChordsKeepToTheirBars) {
  const std::string band = "  once\n  form A\n  part bass acoustic-bass\n  section A\n";
  // The 1 is the root of the chord: C for the whole first bar, then F and G for half a bar each.
  // The second tune writes out the same notes, so the samples have to be equal.
  Make("tune by-chords\n" + band + "    chords C | F G\n    bass 1 . . .\n" +  //
       "tune by-notes\n" + band + "    bass C3 . . . C3 . . . | F3 . . . G3 . . .\n");
  EXPECT_EQ(Heard("by-chords"), Heard("by-notes"));
}

TEST_F(ForgeSounds, MistakesAreNamedWithTheirLine) {
  const std::array<std::pair<const char*, const char*>, 7> cases = {{
      {"sound a\n  tone soft for .1 pitsch 440\n", "some.sounds:2: a layer has no \"pitsch\""},
      {"sound a\n  tone soft for soon\n", "some.sounds:2: expected a number, not \"soon\""},
      {"sound a\n  clip b\n", "some.sounds:2: there is no sound \"b\""},
      {"sound a\n  clip b\nsound b\n  clip a\n", "is made of itself"},
      {"sound a\n  struck cheese pitch 200\n", "some.sounds:2: nothing is made of \"cheese\""},
      {"tune a\n  form A\n  part p harp\n  section A\n    p C4 D4 | E4\n", "some.sounds:5: the bar line after note 2 cuts a bar"},
      {"tune a\n  form A\n  part p hrap\n  section A\n    p C4\n", "some.sounds:1: the soundfont has no instrument \"hrap\""},
  }};
  // Each recipe has to end with exit code 1. The unknown instrument is reported at the line of its
  // tune, 1, and not at that of the part, 3.
  for (const auto& [recipe, problem] : cases) EXPECT_NE(Make(recipe, 1).find(problem), std::string::npos) << problem;
}

}  // namespace
