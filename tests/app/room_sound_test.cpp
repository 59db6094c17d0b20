/*
 * Measures what the room sounds like by rendering its mixed output into a buffer, without a sound
 * card. The test first bounds the loudness of the music, then mutes music and effects in turn and
 * compares the loudest sample after a tap on a button.
 */
#include <cmath>

#include "engine/play/driver.h"
#include "engine/sound/output.h"
#include "game/core/session/game_manager.h"
#include "game/core/sound/sounds_controller.h"
#include "support/session.h"

namespace {

// The loudest sample within so many frames of play, as a card would get it.
float Loudest(engine::Driver& play, int frames) {
  // One frame at 60 pictures a second: 2 * 44100 / 60 = 1470 samples, 735 for each of two
  // channels.
  std::vector<float> wave(2 * 44100 / 60);
  float loudest = 0;
  while (frames-- > 0) {
    play.Frames(1);
    engine::Tasks::FinishAll();
    engine::Output::Render(wave);
    for (const float sample : wave) loudest = std::max(loudest, std::abs(sample));
  }
  return loudest;
}

}  // namespace

TEST(RoomSound, MusicAndButtonsAreHeardAndObeyTheirSwitches) {
  const TemporaryFolder data("sound");
  Session([&] {
    engine::Driver play({.draw = false, .scene = "DogRoom", .seed = 3, .data = data});
    ASSERT_TRUE(engine::Output::OpenForRendering(44100));
    const float music = Loudest(play, 120);
    EXPECT_GT(music, 0.05f);
    EXPECT_LT(music, 0.6f) << "leaves no room for other sounds";
    play.Tap("Club/Frame/Bar/PlayButton");
    ASSERT_TRUE(play.WaitUntil([] { return !GameManager::instance->IsGamePaused(); }, 2));
    play.Wait(1);

    auto& sounds = *Sounds::SoundsController::instance;
    sounds.MuteMusic();
    // The result is dropped on purpose: these 30 frames let the music fade out before the
    // measurement that counts.
    Loudest(play, 30);
    EXPECT_LT(Loudest(play, 30), 0.001f);
    play.Find("HUD/Frame/Eggs")->SetActive(true);
    play.Wait(1);
    play.Tap("HUD/Frame/Eggs");
    EXPECT_GT(Loudest(play, 30), 0.02f);
    sounds.MuteSounds();
    Loudest(play, 60);
    play.Tap("Shop/Panel/Close");
    EXPECT_LT(Loudest(play, 30), 0.001f);
  });
}
