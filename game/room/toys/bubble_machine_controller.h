#pragma once
// The cats' bubble machine. A tap lets it blow, and the nearest free cat comes to play in the bubbles. A cat that comes by itself may
// also sit down and ask for them, until somebody taps or it gives up.

#include "game/core/places.h"
#include "game/room/toys/toy.h"

class BubbleMachineController : public Toy {
 public:
  Ref<Object> bubbleSpawnTransform;
  Ref<Object> placeholderBone;  // where the horn's aim leads the cat
  std::vector<TemplateName> bubblesList;
  MORE_FIELDS(Toy, NEEDED(bubbleSpawnTransform), NEEDED(placeholderBone), NEEDED(bubblesList))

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

// A soap bubble drifts up and away, wobbles, and bursts by itself or at a touch.
class BubbleController : public Component {
 public:
  Ref<engine::SpriteRenderer> picture;
  Asset<engine::Sprite> burst;
  FIELDS(NEEDED(picture), burst)
  void OnEnabled() override;
  void OnPointerDown(PointerEvent&) override;
  void SetLook(const std::string& look);  // the name of a Decor::Theme

 private:
  void Burst();
  bool isBurst_ = false;
};
