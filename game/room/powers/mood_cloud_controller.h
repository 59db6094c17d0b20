#pragma once
// The moodiCat's cloud. It floats after the cat and shows how the cat feels: a rainbow, rain, a sleepy moon, or pink with hearts. The
// coat of the cat changes with it. MoodCloud is what both forms share; MoodCloudController knows the needs and the activities of a cat in
// its room, MapMoodCloudController hides on rides.

#include "game/pets/room_pet_behaviour.h"

class MoodCloud : public SpecialPowerController {
 public:
  static constexpr const char *FLOAT_ANIM = "00float", *HAPPY_ANIM = "01happy", *SAD_ANIM = "01sad", *SLEEPY_ANIM = "01sleepy",
                              *MOVE_UP_ANIM = "02up", *MOVE_DOWN_ANIM = "02down", *PINK_ANIM = "03pink";
  static constexpr const char *PET_HAPPY_ANIM = "08moodiHappy", *PET_SAD_ANIM = "08moodiSad", *PET_SLEEPY_ANIM = "08moodiSleepy";
  static constexpr const char *HAPPY_SOUND = "VQ-cat-adult00idleSpecialMoodi-rainbow",
                              *SAD_SOUND = "VQ-cat-adult00idleSpecialMoodi-raincloud",
                              *SLEEPY_SOUND = "VQ-cat-adult00idleSpecialMoodi-sleep";
  NAMED_ENUM_IN_CLASS(CloudState, Happy, Sad, Sleepy)

  float followSpeed = 1.6f, maxDistance = 1.1f;  // units a second; farther away it is pulled along
  float pinkCloudDuration = 6;
  Ref<engine::Particles> heartParticles;
  Ref<Object> rainParticles;
  Ref<Object> cloudTransform, followTransform;  // the cloud, and the place above the cat that it trails
  Ref<PetBehaviour> pet;
  Ref<AnimationsController> animControl;
  Ref<AudioSource> audioSource;
  MORE_FIELDS(SpecialPowerController, followSpeed, maxDistance, pinkCloudDuration, heartParticles, rainParticles, NEEDED(cloudTransform),
              NEEDED(followTransform), NEEDED(pet), NEEDED(animControl), audioSource)

  void OnFirstRun() override;

  void SetToHappy();
  void SetToSad();
  void SetToSleepy();
  void ApplyNeedOffset();
  void RemoveNeedOffset();
  void PlayHeartParticleSequence();
  void ResetHeartParticles();
  CloudState GetCloudState() const { return currentState; }

  void SetAlpha(float val) override;

 protected:
  bool CatchUp();  // true when the cat had to pull it along
  void Drift();
  void KeepCoat();

  CloudState currentState = CloudState::Happy;

 private:
  void Show(CloudState state, const char* animation, const char* ofPet, const char* sound);
  void HandleMoodEvent(const std::string& event);

  std::shared_ptr<const engine::SkinData> coat_;        // worn, or on its way
  std::shared_ptr<const engine::SkinData> coatedSkin_;  // the cat's own look with that coat
  const char* petAnimation_ = "";
  int pinkStep_ = 0;
};

class MoodCloudController : public MoodCloud {
 public:
  static constexpr float HEART_PARTICLES_SPAWN_CHANCE = 0.22f;

  Ref<Object> needBubble;
  std::vector<PetTypes::State> statesThatNeedOffset{PetTypes::State::Wc, PetTypes::State::Sleeping};
  MORE_FIELDS(MoodCloud, needBubble, statesThatNeedOffset)

  void OnLateFrame() override;
  void ChooseCorrectEmotion();
  void OnNeedBubbleAppear();
  void OnNeedBubbleDisappear();
  void TryToPlayHeartParticles();

  void OnPetStateChanged(PetBehaviour& pet) override;
  void OnPetHandleAction(PetBehaviour& pet) override;
  void ResetSpecialActionController(PetBehaviour& pet) override;

 private:
  bool NeedsOffset() const;
  bool petStartedSequence_ = false;
};

class MapMoodCloudController : public MoodCloud {
 public:
  std::vector<PetTypes::State> actionsThatNeedOffset;
  std::vector<PetTypes::State> actionsThatNeedCloudDisabling{PetTypes::State::TreeSlide};
  MORE_FIELDS(MoodCloud, actionsThatNeedOffset, actionsThatNeedCloudDisabling)

  void OnFrame() override;
  void ResetMoodCloud();
  void FadeOut();
  void FadeIn();

  void OnPetStateChanged(PetBehaviour& pet) override;
  void ResetSpecialActionController(PetBehaviour& pet) override;

 private:
  void FadeTo(float alpha, float seconds);
  int fadeTweenId_ = 0;
};

// Tells when the need's bubble, on which it lies, shows and hides.
class MoodCloudNeedBubbleEvents : public Component {
 public:
  Signal<> onEnable, onDisable;
  FIELDS(onEnable, onDisable)
  void OnEnabled() override { onEnable(); }
  void OnDisabled() override { onDisable(); }
};
