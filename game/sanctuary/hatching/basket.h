#pragma once
// Basket: where a painted egg waits until the player taps it open. Each tap cracks it a little more; the last one lets the friend out,
// which is shown from near by and then flies into the dress-up button, where it waits to be given to a pet.
//
// The friend belongs to the player from the last tap on, whatever becomes of the show.

#include "game/pets/wardrobe/dressup_notifications.h"
#include "game/sanctuary/companions/companion_prefabs.h"
#include "game/sanctuary/companions/minigame_companion_controller.h"
#include "game/sanctuary/garden/plants.h"
#include "game/sanctuary/hatching/egg.h"

class SlideUpPanel;

namespace Sanctuary {

class Basket : public Component {
 public:
  static constexpr int MAX_CRACK_CLICKS = 4;
  static constexpr const char *EGG_CRACK_ANIMATION_NAME_PREFIX = "00crack", *EGG_OPEN_ANIMATION_NAME = "00open",
                              *EGG_EXCITED_ANIMATION_NAME = "01excited", *EGG_ACCESSORY_ANIMATION_NAME = "02accessory",
                              *ANIMATE_FLY_SOUND_START = "VQ-findMissing-fruit-fly",
                              *ANIMATE_FLY_SOUND_END = "VQ-findMissing-click-item-correct";
  static constexpr float LID_FLIES_AT = 0.34f;  // seconds into the opening

  int id = 0;  // in the garden's record
  Ref<Camera> mainCamera;
  float flyZAxis = 40;  // how far in front of the camera the dress-up button is
  float eggScale = 1;
  TemplateName eggCrackParticles, hatchedEggParticles, companionGainedParticles;
  Ref<Object> zoomPos;  // where the camera sees the newborn best
  Curve curve;          // sideways on its way there
  float curveIntensity = 0, zoomDuration = 1;
  Ref<SlideUpPanel> collectedFruitsPanel;
  float companionShowTime = 2, companionScaleMultiply = 1;
  Table<Companion::CompanionPrefabs> companionsPrefabs;
  int companionOrder = 0, companionOrderWhenFlying = 0;
  Ref<Object> dressupUIBtn;
  Ref<DressupButtonNotification> dressupBtnNotification;
  Ref<DressupCategoryNotification> dressupCategoryNotification;
  Curve companionFlyCurve;  // sideways on its way to the button
  Vec3 companionSpawnOffset{0, 0, 0};
  Ref<Object> hatchHintHand;
  float hatchHintDelay = 3;
  Ref<AnimationsController> wicker;  // the basket itself, which gives way and shakes its head
  FIELDS(id, NEEDED(mainCamera), flyZAxis, eggScale, NEEDED(eggCrackParticles), NEEDED(hatchedEggParticles),
         NEEDED(companionGainedParticles), NEEDED(zoomPos), curve, curveIntensity, zoomDuration, collectedFruitsPanel, companionShowTime,
         companionScaleMultiply, companionsPrefabs, companionOrder, companionOrderWhenFlying, dressupUIBtn, dressupBtnNotification,
         dressupCategoryNotification, companionFlyCurve, companionSpawnOffset, hatchHintHand, hatchHintDelay, wicker)

  static bool IsHatching() { return static_cast<bool>(hatching); }  // any of them; one at a time

  void OnFirstRun() override;
  void OnPointerClick(PointerEvent&) override;

  int GetId() const { return id; }
  bool HasEgg() const { return recipeInfoSO_ && spawnedEgg_; }
  void SetRecipeInfo(const Table<RecipeInfoSO>& recipe) { recipeInfoSO_ = recipe; }  // its egg is on the way
  void Incubate(Egg& egg);
  void ShowOccupied();
  void TryHatching();

 private:
  static inline Ref<Basket> hatching;

  void SetReady();
  void LookHere();
  void ShowHintLater();
  void HideHint();
  Routine Hatch();
  void FinishHatching();
  void UpdateButtons();
  Tween Zoom(Vec3 to);
  Companion::MinigameCompanionController* ShowCompanion();
  void FlyToButton(Object& companion);
  void Announce();

  Table<RecipeInfoSO> recipeInfoSO_;
  Ref<Egg> spawnedEgg_;
  int crackIndex_ = 0, hatchHintTweenId_ = 0;
};

}  // namespace Sanctuary
