#pragma once
// The room's bath. A pet climbs in and waits under the shower; as soon as the player takes the sponge, foam rises and the pet is
// washed, rinsed and climbs out. Who waits is shown the sponge, and ten seconds later the bath goes on by itself. A pet that came on
// its own is washed at once.

#include "game/pets/room_pet_behaviour.h"
#include "game/things/activity.h"

class BathSponge;

class BathController : public Activity {
 public:
  static constexpr float SPONGE_SHOWN_AFTER = 2.5f, TIME_TO_EXIT_BATH = 10;
  static constexpr float OVER_THE_RIM = 0.45f;  // of the leap out: from then on the pet is before the bath

  Ref<Object> parent;  // the pet hangs here while it bathes
  Ref<AnimationsController> animationsController;
  Ref<Collider> clickCollider;
  Ref<engine::WorldSkeleton> bathRenderer;  // its bone "placeholder" carries the pet
  Ref<BathSponge> bathSponge;
  Ref<AudioSource> audioSource;
  Ref<engine::Particles> bubblesParticleSystem;
  MORE_FIELDS(Activity, parent, NEEDED(animationsController), clickCollider, bathRenderer, bathSponge, audioSource, bubblesParticleSystem)

  BathController() { nearEnough = 1.2f, glides = true, needsMouth = true; }
  void OnCreated() override;
  void ResetObject() override;
  bool IsSpongeActive() const;

 protected:
  Routine Course(PetBehaviour& pet) override;

 private:
  void ClimbIn(Pet::RoomPetBehaviour& pet);
  void LeapOut(PetBehaviour& pet);
  Routine Rinse();
  // The water must not blend from one height to the next.
  AnimationsController& SetWater(const char* name) { return animationsController->SetAnimation(name, 0, true); }
  void SetFoam(bool on);
  void SetTapArea(bool on);

  bool isFull_ = false;  // of water, which runs out when the pet is taken away
};

// The sponge. It grows in beside the bath, follows the finger, and glides home when it is let go or taken too far.
class BathSponge : public Component {
 public:
  Ref<SpriteRenderer> spongeBubble;  // a hint drawn around it
  Ref<AudioSource> spongeAudioSource;
  Ref<Object> hand;  // shows what to do with it
  FIELDS(spongeBubble, spongeAudioSource, hand)

  void OnEnabled() override;
  void OnFirstRun() override;
  void OnFrame() override;
  void OnPointerDown(PointerEvent&) override;
  void OnPointerUp(PointerEvent&) override;
  void SetClicked(bool state);
  bool IsClicked() const { return clicked_; }
  void ChangeSpongeScaleIn(float duration, float targetScale, std::function<void()> then = {});
  void ReturnSpongeToInitialPosIn(float duration);
  void ShowHand();  // to who hasn't found it
  void Disable();   // shrinks away, then switches itself off

 private:
  Vec3 initialPos_{0, 0, 0};
  bool clicked_ = false, wasTaken_ = false, ignoreClicks_ = false, started_ = false;
  int spongeMoveTweenId_ = 0, finger_ = -1;
};
