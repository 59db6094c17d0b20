#pragma once
// PlantingSpot: a garden bed. A seed that is bought for it takes the player through digging, sowing, burying and watering, each with its
// tool on the bed or with a tap; then the plant grows for a few seconds and waits until it is pulled out.

#include "game/core/skeleton/animations_controller.h"
#include "game/sanctuary/garden/sanctuary_data.h"

namespace Sanctuary {

class PlantingDragObject;

class PlantingSpot : public Component {
 public:
  static constexpr float HINT_DELAY = 5, GROW_TIME = 10, SECOND_STAGE_AT = 5;  // seconds

  int id = 0;  // in the record
  Ref<AnimationsController> animController;
  Ref<Object> plantCollider;               // the ripe plant, which is taller than its bed
  Ref<Object> harvestHintHand;             // points at it
  Ref<AnimationsController> dragHintHand;  // shows the way from the tool to the bed
  Curve dragHintAlpha;
  Ref<Object> dragHintHandToPos;
  Ref<PlantingDragObject> shovel, seeds, wateringCan;
  Ref<Object> timerCanvas;
  Ref<Text> timerLeftText;
  Ref<Image> timerBarImage;
  FIELDS(id, NEEDED(animController), plantCollider, harvestHintHand, dragHintHand, dragHintAlpha, dragHintHandToPos, shovel, seeds,
         wateringCan, timerCanvas, timerLeftText, timerBarImage)

  void OnFirstRun() override;
  void OnPointerClick(PointerEvent&) override;

  void Plant(const SeedPurchasableInfoSO& seed);
  bool HasPlant() const { return seedInfoSO_.PlantName != PlantEnum::None; }
  void PerformAction();  // the step that waits for the player
  void DisableHints();
  void SetToGrownCheat();

 private:
  bool IsWellSeen() const;
  struct HandStep;
  static const HandStep kHandSteps[];

  void Dress();
  void Restore();
  Routine Tend();
  Routine Grow(PlantingSequence stage);
  Routine Ripen();
  Routine Harvest();
  void PickFruit();
  void ShowTimeLeft();
  bool IsGrowing() const {
    return curPlantingSequence_ == PlantingSequence::Growing1 || curPlantingSequence_ == PlantingSequence::Growing2;
  }
  void SetHintState(bool harvestHint);
  Routine PointAtPlant();
  Routine ShowHowToDrag();

  SeedPurchasableInfoSO seedInfoSO_;  // of no plant: the bed is empty
  PlantingSequence curPlantingSequence_ = PlantingSequence::None;
  bool isPerformingAction_ = false;  // taps wait
  bool picked_ = false;
  float timeLeft_ = 0;
  int shownSeconds_ = -1;
  Vec3 initialDragHintPos_{0, 0, 0};
  RoutineHandle hint_;
  int dragHintTweenId_ = 0;
};

}  // namespace Sanctuary
