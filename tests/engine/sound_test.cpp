/*
 * Plays clips through audio sources and checks both what a source reports and what leaves the
 * output, in frames of a sixtieth of a second. Most tests open the output for rendering and
 * measure the level with Heard(); the first opens none, and the last two go through SDL's disk
 * driver, where real time counts. The numbers rest on two clips: "short" lasts one second, "long"
 * several. Master volume and the common pause reach beyond one source, so a test that changes them
 * puts them back.
 */
#include <fcntl.h>
#include <sys/stat.h>

#include "engine/sound/all_sounds.h"
#include "support/tones.h"

using namespace engine;

namespace {

TEST_F(Sound, PlayTimeFollowsTheEnginesClockWithoutASoundCard) {
  AudioSource& source = Source("short");
  source.Play();
  Frames(30);
  EXPECT_TRUE(source.IsPlaying());
  EXPECT_NEAR(source.PlayTime(), 0.5f, 0.001f);
  source.Pause();
  Frames(60);
  EXPECT_FALSE(source.IsPlaying());
  source.Resume();
  source.pitch = 2;
  // 12 frames are 0.2 seconds, at pitch 2 0.4 of the clip: 0.5 + 0.4 = 0.9. The next 5 frames add
  // 0.17 and pass the end at 1.
  Frames(12);
  EXPECT_NEAR(source.PlayTime(), 0.9f, 0.001f);
  Frames(5);
  EXPECT_FALSE(source.IsPlaying()) << "it is over";

  source.pitch = 1;
  source.loop = true;
  source.SetPlayTime(0.8f);
  source.Play();
  Frames(30);
  EXPECT_NEAR(source.PlayTime(), 0.3f, 0.001f) << "a loop goes on from the start";
  source.clip = Asset<AudioClip>("long");
  EXPECT_FALSE(source.IsPlaying()) << "another clip ends the one before";
  source.Play();
  EXPECT_EQ(source.PlayTime(), 0);
}

TEST_F(Sound, WhatIsHeardFollowsTheSource) {
  ASSERT_TRUE(Output::OpenForRendering(kRate));
  AudioSource& source = Source("short");
  source.loop = true;
  EXPECT_EQ(Heard(), 0);
  source.Play();
  EXPECT_NEAR(Heard(), 1, 0.05f);
  source.volume = 0.5f;
  EXPECT_NEAR(Heard(), 0.5f, 0.03f);
  source.mute = true;
  EXPECT_NEAR(Heard(), 0, 0.001f);
  source.mute = false;
  AudioSource::SetMasterVolume(0.5f);
  EXPECT_NEAR(Heard(), 0.25f, 0.03f);
  AudioSource::SetMasterVolume(1);
  source.Pause();
  EXPECT_NEAR(Heard(), 0, 0.001f);
  source.Resume();
  EXPECT_NEAR(Heard(), 0.5f, 0.03f);
  source.object().SetActive(false);
  EXPECT_NEAR(Heard(), 0, 0.001f);
}

TEST_F(Sound, AllSoundsRestTogetherButAClickIsHeard) {
  ASSERT_TRUE(Output::OpenForRendering(kRate));
  AudioSource& music = Source("long");
  music.Play();
  EXPECT_NEAR(Heard(), 1, 0.05f);
  AllSounds::SetPaused(true);
  const float before = music.PlayTime();
  EXPECT_NEAR(Heard(), 0, 0.001f);
  music.PlayOneShot(Asset<AudioClip>("short"));
  EXPECT_NEAR(Heard(), 1, 0.05f);
  EXPECT_NEAR(Heard(70), 0, 0.001f);
  EXPECT_EQ(music.PlayTime(), before);
  AllSounds::SetPaused(false);
  EXPECT_NEAR(Heard(), 1, 0.05f) << "the music goes on, and nothing sounds a second time";
}

TEST_F(Sound, PositionedSourcesFadeWithTheDistanceToTheCamera) {
  ASSERT_TRUE(Output::OpenForRendering(kRate));
  Object& camera = Object::Create("camera");
  camera.Add<Camera>();
  AudioSource& source = Source("short");
  source.loop = source.spatial = true;
  source.minDistance = 2, source.maxDistance = 12;
  source.Play();
  // Between the two distances the volume falls in a straight line: at 7 it is (12 - 7) / (12 - 2)
  // = 0.5. Nearer than 2 it stays full, beyond 12 it is gone.
  for (const auto& [distance, volume] : std::map<float, float>{{1, 1}, {7, 0.5f}, {13, 0}}) {
    source.object().SetPosition({0, 0, distance});
    EXPECT_NEAR(Heard(), volume, 0.05f) << "at " << distance;
  }
  // The source still stands at 13, where the fade gave silence, so the 0.25 has to come from the
  // curve.
  source.rolloff.keys = {{0, 0.25f}, {1, 0.25f}};
  EXPECT_NEAR(Heard(), 0.25f, 0.03f) << "an authored curve";
}

TEST_F(Sound, OneShotsFollowTheirSourcesVolumeWhileTheyPlay) {
  ASSERT_TRUE(Output::OpenForRendering(kRate));
  AudioSource& source = Source("long");
  source.PlayOneShot(Asset<AudioClip>("short"));
  EXPECT_NEAR(Heard(), 1, 0.05f);
  EXPECT_FALSE(source.IsPlaying()) << "one-shots are not the source's clip";
  source.volume = 0.25f;
  EXPECT_NEAR(Heard(), 0.25f, 0.03f);
  EXPECT_NEAR(Heard(70), 0, 0.001f) << "and end by themselves";
}

TEST_F(Sound, AShortSoundEchoesOnlyWhileAReverbZoneRuns) {
  ASSERT_TRUE(Output::OpenForRendering(kRate));
  AudioSource& source = Source("short");
  Object& first = Object::Create("tunnel");
  Object& second = Object::Create("cave");
  first.Add<ReverbZone>();
  second.Add<ReverbZone>();
  // The clip is over after 60 of the 70 frames; what is still heard then is the echo.
  const auto echo = [&] {
    source.PlayOneShot(source.clip);
    return Heard(70);
  };
  EXPECT_GT(echo(), 0.01f);
  first.SetActive(false);
  EXPECT_GT(echo(), 0.01f) << "the other one still runs";
  second.SetActive(false);
  // A second for the last echo to die away, or it would be taken for a new one.
  Heard(60);
  EXPECT_LT(echo(), 0.001f);
}

TEST_F(Sound, ALongClipIsStreamedAndLoopsWithoutAGap) {
  ASSERT_TRUE(Output::OpenForRendering(kRate));
  AudioSource& source = Source("long");
  source.loop = true;
  source.Play();
  Heard();
  // Each frame is measured by itself, so a short gap is not lost in an average. The 13 seconds end
  // at a play time of 2 because the loop took off 11.
  for (int frame = 6; frame < 13 * 60; ++frame) ASSERT_NEAR(Heard(1), 1, 0.05f) << "frame " << frame;
  EXPECT_NEAR(source.PlayTime(), 2, 0.01f);
}

// The cards are files that take the wave in real time. One that is full is a card that has gone.
TEST_F(Sound, WhatPlaysIsHeardFromTheNextCardWhenOneHasGone) {
  const auto plug = [](const char* kind, const std::string& file) {
    setenv("SDL_AUDIODRIVER", kind, 1), setenv("SDL_DISKAUDIOFILE", file.c_str(), 1);
  };
  const auto wait = [](const std::function<bool()>& isThere) {
    // Gives up after 20000 frames, at least 20 seconds. The condition is asked again once the
    // tasks are done, so it must bear being called repeatedly.
    for (int frame = 0; frame < 20000 && !isThere(); ++frame) Frames(), std::this_thread::sleep_for(std::chrono::milliseconds(1));
    Tasks::FinishAll();
    return isThere();
  };
  Tracked life;
  bool hasGone = false;
  Log::onLine.Add(life, [&](const LogLine& line) { hasGone |= line.text.find("card has gone") != std::string::npos; });
  AudioSource& source = Source("short");
  source.loop = true;

  plug("disk", "/dev/full");
  ASSERT_TRUE(Output::Open());
  source.Play();
  plug("none", "");
  EXPECT_TRUE(wait([&] { return hasGone; }));
  plug("disk", folder / "card");
  std::vector<float> wave(48000 / 5);  // a tenth of a second
  const std::size_t size = wave.size() * sizeof(float);
  std::string taken;
  // 9600 floats are 38400 bytes. The first block is skipped, the second is measured, and waiting
  // for more than three keeps the copy within what was read.
  ASSERT_TRUE(wait([&] { return (taken = Files::Read(folder / "card").value_or("")).size() > 3 * size; }));
  std::memcpy(wave.data(), taken.data() + size, size);
  EXPECT_NEAR(Loudness(wave), 1, 0.05f);
  unsetenv("SDL_AUDIODRIVER"), unsetenv("SDL_DISKAUDIOFILE");
}

// This card is a pipe that nobody empties.
TEST_F(Sound, ACardThatTakesNothingDoesNotKeepTheProgramFromEnding) {
  const std::string pipe = folder / "pipe";
  ASSERT_EQ(mkfifo(pipe.c_str(), 0600), 0);
  // Open for reading as well as writing, the pipe has a reader, so the card can open it at once;
  // as nothing is read, writes block when it is full.
  const int end = open(pipe.c_str(), O_RDWR | O_CLOEXEC);
  setenv("SDL_AUDIODRIVER", "disk", 1), setenv("SDL_DISKAUDIOFILE", pipe.c_str(), 1);
  ASSERT_TRUE(Output::Open());
  std::this_thread::sleep_for(std::chrono::seconds(1));  // in which it fills up
  Output::Close();
  EXPECT_FALSE(Output::IsOpen());
  // The thread holds the writing end too, so read() meets no end of file and waits on. That is why
  // it is detached and has its own copy of the descriptor.
  std::thread([end] {  // now it goes on, as a server may
    for (char taken[4096]; read(end, taken, sizeof taken) > 0;) {
    }
  })
      .detach();
}

}  // namespace
