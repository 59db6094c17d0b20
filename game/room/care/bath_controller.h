#pragma once
// The room's bath. A pet climbs in and waits under the shower; as soon as the player takes the sponge, foam rises and the pet is
// washed, rinsed and climbs out. Without the player it goes on by itself after ten seconds, and a pet that came on its own is
// washed at once.

#include "game/pets/room_pet_behaviour.h"
#include "game/things/activity_use.h"

class BathSponge;

class BathController : public ActionWithObject {
 public:
  static constexpr float TIME_TO_EXIT_BATH = 10;
  static constexpr float OVER_THE_RIM = 0.45f;  // of the leap out: from then on the pet is before the bath

  Ref<Object> parent;  // the pet hangs here while it bathes
  Ref<AnimationsController> animationsController;
  Ref<Collider> clickCollider;
  Ref<engine::WorldSkeleton> bathRenderer;  // its bone "placeholder" carries the pet
  Ref<BathSponge> bathSponge;
  Ref<AudioSource> audioSource;
  Ref<engine::Particles> bubblesParticleSystem;
  MORE_FIELDS(ActionWithObject, parent, animationsController, clickCollider, bathRenderer, bathSponge, audioSource, bubblesParticleSystem)

  void OnCreated() override;
  void OnFrame() override;
  void ExecuteActionSequence(PetBehaviour& pet) override;
  void ResetObjectMidAction(PetBehaviour&) override { ResetObject(); }
  void ResetObject() override;
  bool IsSpongeActive() const;

 private:
  enum class Step { WaitingForSponge = 0, Washing = 1, RinsingIsDue = 2, Rinsing = 3 };
  void FreeFromStrayPet();
  void ChangeBathSequenceStep();
  void Wash();
  void Rinse();
  void FinishBath();
  void Leave();
  void ResetPetDirt();
  void PlayBath(const char* name, std::function<void()> then);
  void SetFoam(bool on);
  void SetTapArea(bool on);

  Ref<Pet::RoomPetBehaviour> roomPetBehaviour_;
  float timeSinceLastBathAction_ = 0;
  Step step_ = Step::WaitingForSponge;
  bool isActive_ = false, petIsTouchedInBath_ = false;
  ActivityUse use_;
};

// The sponge. It grows in beside the bath, follows the finger, and glides home when it is let go or taken too far.
class BathSponge : public Component {
 public:
  Ref<SpriteRenderer> spongeBubble;  // a hint drawn around it
  Ref<AudioSource> spongeAudioSource;
  FIELDS(spongeBubble, spongeAudioSource)

  void OnEnabled() override;
  void OnFirstRun() override;
  void OnFrame() override;
  void OnPointerDown(PointerEvent&) override { SetClicked(true); }
  void OnPointerUp(PointerEvent&) override { SetClicked(false); }
  void SetClicked(bool state);
  bool IsClicked() const { return clicked_; }
  void ChangeSpongeScaleIn(float duration, float targetScale, std::function<void()> then = {});
  void ReturnSpongeToInitialPosIn(float duration);
  void Disable();  // shrinks away, then switches itself off

 private:
  Vec3 initialPos_{0, 0, 0};
  bool clicked_ = false, ignoreClicks_ = false, started_ = false;
  int spongeMoveTweenId_ = 0;
};
