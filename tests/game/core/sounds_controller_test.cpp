// What is heard of the game's sounds.

#include "game/core/sound/sounds_controller.h"
#include "support/tones.h"

using Sounds::SoundsController;

class GameSound : public engine::Sound {
 protected:
  // Others speak of what this small world lacks.
  std::vector<std::string> UnknownSounds() const {
    // Works on a copy, so the problems gathered by the fixture stay complete for whoever else
    // looks at them.
    std::vector<std::string> unknown = problems;
    std::erase_if(unknown, [](const std::string& problem) { return problem.find("there is no sound") == problem.npos; });
    return unknown;
  }
};

TEST_F(GameSound, EachShotKeepsItsOwnVolumeWhileOthersSound) {
  ASSERT_TRUE(engine::Output::OpenForRendering(kRate));
  AudioSource& source = Source("short");
  auto& sounds = Object::Create("sounds").Add<SoundsController>();
  for (const char* name : {"short", "long"}) sounds.AddNewAudioClip(Sounds::Clip(name));
  sounds.UpdateDictionary();
  // The long sound gets one volume and the short ones the opposite, all on the same source. If a
  // later call changed the volume of what already plays, the first round would hear 0.8 instead of
  // 0.2 once the short ones are over. The second round swaps loud and quiet.
  for (const float volume : {0.2f, 0.8f}) {
    sounds.PlayOneShot("long", &source, volume);
    sounds.PlayOneShot("short", &source, 1 - volume);
    sounds.PlayRandom("short", false, &source, 1 - volume, false);
    EXPECT_NEAR(Heard(70), volume, 0.05f) << "the short ones are over";
    // Silence here also keeps the long sound of this round out of the next measurement.
    source.Stop();
    EXPECT_NEAR(Heard(), 0, 0.001f);
  }
}

TEST_F(GameSound, ACrowdIsNotAsManyTimesAsLoud) {
  ASSERT_TRUE(engine::Output::OpenForRendering(kRate));
  AudioSource& source = Source("long");
  auto& sounds = Object::Create("sounds").Add<SoundsController>();
  sounds.AddNewAudioClip(Sounds::Clip("long"));
  sounds.UpdateDictionary();
  // Added up plainly, five times 0.3 would be 1.5. The bounds ask for something louder than a
  // single sound, yet far below that sum.
  for (int bunny = 0; bunny < 5; ++bunny) sounds.PlayOneShot("long", &source, 0.3f);
  const float crowd = Heard(70);
  EXPECT_GT(crowd, 0.35f);
  EXPECT_LT(crowd, 0.6f);
}

// Content names it without asking how many variants there are.
TEST_F(GameSound, AFamilyIsHeardByItsName) {
  for (const char* variant : {"rattle-01", "rattle-02"}) WriteTone(variant, 1, 1);
  ASSERT_TRUE(engine::Output::OpenForRendering(kRate));
  AudioSource& source = Source("short");
  auto& sounds = Object::Create("sounds").Add<SoundsController>();
  for (const char* name : {"rattle-01", "rattle-02"}) sounds.AddNewAudioClip(Sounds::Clip(name));
  sounds.UpdateDictionary();
  // No clip is called "rattle"; the name has to lead to one of the numbered variants, and either
  // will do.
  sounds.PlayOneShot("rattle", &source);
  EXPECT_GT(Heard(), 0.5f);
  source.Stop();
  sounds.PlayOnce("rattle", false, &source);
  EXPECT_GT(Heard(), 0.5f);
  // Stopping takes the family name too, though the caller can't know which variant was picked.
  sounds.StopPlaying("rattle", &source);
  EXPECT_NEAR(Heard(), 0, 0.001f);
  EXPECT_EQ(UnknownSounds(), std::vector<std::string>());
}

TEST_F(GameSound, AMistypedOneIsNamedOnce) {
  AudioSource& source = Source("short");
  auto& sounds = Object::Create("sounds").Add<SoundsController>();
  // No clips are added here, so both names are unknown. Six calls must leave two messages, in the
  // order in which the names were first used, whichever method was called.
  for (int tap = 0; tap < 3; ++tap) {
    sounds.PlayOneShot("shrot", &source);
    sounds.PlayRandom("logn", false, &source, 1, false);
  }
  EXPECT_EQ(UnknownSounds(), (std::vector<std::string>{": there is no sound \"shrot\"", ": there is no sound \"logn\""}));
}
