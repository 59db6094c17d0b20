#pragma once
// The cats' bubble machine. A tap lets it blow, and the nearest free cat comes to play in the bubbles. A cat that comes by itself may
// also sit down and ask for them, until somebody taps or it gives up.

#include "game/room/decor/decoratables.h"
#include "game/room/toys/toy.h"

class BubbleController;

class BubbleMachineController : public Toy {
 public:
  Ref<Object> bubbleSpawnTransform;
  Ref<Object> placeholderBone;                           // where the horn's aim leads the cat
  Ref<Decor::DecoratablePrefab> bubblesParticlesPrefab;  // the BubbleMachineParticles of each look
  MORE_FIELDS(Toy, NEEDED(bubbleSpawnTransform), NEEDED(placeholderBone), NEEDED(bubblesParticlesPrefab))

  void OnCreated() override;
  void AssignPetToAction(PetBehaviour& pet) override;
  void OnSnapPetToAction(PetBehaviour& pet) override;
  void ResetObject() override;
  void OnShootButtonClicked();

 protected:
  void Rest() override;
  Routine Course(PetBehaviour& pet) override { return asks_ ? Ask(pet) : Play(pet); }

 private:
  Routine Ask(PetBehaviour& pet);
  Routine Play(PetBehaviour& pet);
  void CallNearestPet();
  void StartSpawningBubbles(bool loop);
  void StopSpawningBubbles();
  void ShootBubble();

  bool isSpawningBubbles_ = false, asks_ = false;
};

// The bubbles that the machine blows in one of its looks.
class BubbleMachineParticles : public Component {
 public:
  std::vector<Ref<BubbleController>> bubblesList;  // hidden ones, to be copied
  FIELDS(NEEDED(bubblesList))
};

// A soap bubble drifts up and away, wobbles, and bursts by itself or at a touch.
class BubbleController : public Component {
 public:
  Ref<engine::SpriteRenderer> picture;
  Asset<engine::Sprite> burst;
  FIELDS(NEEDED(picture), burst)
  void OnEnabled() override;
  void OnPointerDown(PointerEvent&) override;

 private:
  void Burst();
  bool isBurst_ = false;
};
