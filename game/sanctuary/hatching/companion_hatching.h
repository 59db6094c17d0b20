#pragma once
// CompanionHatching: the machine that cooks vegetables and paints an egg with them. The player chooses a recipe; the machine draws the
// vegetables from the tray, paints the egg behind its glass, and its suction cup carries it into an empty basket.
//
// What the egg costs and where it will lie is written down the moment the recipe is chosen. The show that follows may be left at any time:
// whoever comes back finds the egg in its basket.

#include "game/core/mono_singleton.h"
#include "game/pets/wardrobe/dressup_menus.h"
#include "game/sanctuary/garden/plants.h"
#include "game/sanctuary/hatching/egg.h"

class SlideUpPanel;
class VegetableDisplay;

namespace Sanctuary {

class Basket;
class RecipeButton;

class CompanionHatching : public MonoSingleton<CompanionHatching> {
 public:
  static constexpr int COLOR_TRACK = 0, PAINT_TRACK = 1, IDLE_TRACK = 2, ACTION_TRACK = 3;
  static constexpr int IN_BOWL_ORDER = 1, IN_CUP_ORDER = 3;  // of the egg among the parts of the machine
  static constexpr float VEGETABLE_FLY_DURATION = 0.1f;

  Ref<Object> recipePanel;
  Ref<AnimationsController> machineAnimController;
  Ref<SlideUpPanel> vegetableDisplayPanel;
  std::vector<Ref<RecipeButton>> recipeButtons;  // none listed: all of the panel
  Ref<Camera> mainCamera;
  // Each follows its joint; while the machine reaches for something, it drives the joint instead.
  Ref<engine::BoneOverride> nozzleBone, suctionCupBone;
  Ref<Object> collectPos;  // where the nozzle draws vegetables in
  Ref<Object> vegetableParent;
  TemplateName vegetablePrefab;
  Curve fadeCurve;  // a vegetable's alpha on its way
  Vec2 vegetableCollectOffset{0, 0};
  float moveDuration = 0.6f;  // of each way of nozzle and cup
  float spawnDelay = 0.15f;   // between two vegetables
  float vegetableScaleFrom = 1, vegetableScaleTo = 1;
  TemplateName eggPrefab;
  Ref<engine::BoneFollower> eggHolder;  // follows the bowl's joint, and the cup's once that has the egg
  std::vector<Ref<Basket>> baskets;     // in the order in which they are filled
  Vec3 basketOffset{0, 0, 0};           // of the cup, when it lets go
  std::vector<Ref<Object>> suctionCupMasks;
  float enableMasksAtTime = 0.65f;  // part of the grab after which the fingers hold the egg
  Curve yArc;                       // how high the cup swings on its way
  Ref<Button> recipePanelButton;
  std::vector<Ref<VegetableDisplay>> recipesVegetableDisplay;  // they flash when there are too few; none listed: all of the panel
  Ref<DressupCategory> companionsDressupCategory;
  Ref<AudioSource> record, soundtrack;  // its own music while it cooks, the garden's otherwise
  FIELDS(NEEDED(recipePanel), NEEDED(machineAnimController), vegetableDisplayPanel, recipeButtons, NEEDED(mainCamera), NEEDED(nozzleBone),
         NEEDED(suctionCupBone), NEEDED(collectPos), NEEDED(vegetableParent), NEEDED(vegetablePrefab), fadeCurve, vegetableCollectOffset,
         moveDuration, spawnDelay, vegetableScaleFrom, vegetableScaleTo, NEEDED(eggPrefab), NEEDED(eggHolder), baskets, basketOffset,
         suctionCupMasks, enableMasksAtTime, yArc, recipePanelButton, recipesVegetableDisplay, companionsDressupCategory, record,
         soundtrack)

  void OnCreated() override;
  void OnFirstRun() override;
  void OnPointerClick(PointerEvent&) override;

  // --- the book of recipes --------------------------------------------------------------------------
  void OpenRecipePanel();
  void CloseRecipePanel();
  void SelectBasket(Basket& basket);
  void SelectRecipe(RecipeButton& recipeButton);
  void SetRecipePanelButtonInteractable(bool state);
  void UpdateRecipePanelButtonInteractable() { SetRecipePanelButtonInteractable(!IsBusy() && CheckIfAnyBasketEmpty()); }
  bool IsPlayingSequence() const { return playingSequence_; }
  bool CheckIfAnyBasketEmpty() const { return FirstEmptyBasket() != nullptr; }

  // --- for the baskets ------------------------------------------------------------------------------
  Table<RecipeInfoSO> GetRecipeInfoSO(CompanionBreed breed);  // whose egg lies in a basket already
  Egg* SpawnEgg(Object& parent, CompanionBreed breed);
  void SetHatched(const RecipeInfoSO& recipe);

 private:
  bool IsBusy() const;  // an egg is made or hatches: the next one waits
  Basket* FirstEmptyBasket() const;
  void DisplayAllBasketsOccupied();
  RecipeButton* FindButton(CompanionBreed breed) const;
  void SendEvents(const RecipeInfoSO& recipe, bool fromBasket) const;

  Routine Cook(Table<RecipeInfoSO> recipe);
  void PlayRecord(bool on);
  void DrawIn(PlantEnum plant, int left);  // one vegetable; so many wait in the tray for the next ones
  void Gulp();
  void HoldEgg(bool inTheCup);
  // Takes a hand somewhere; places are seen from the machine, which may move with its part of the garden meanwhile.
  engine::Wait Reach(engine::BoneOverride& hand, const std::function<Vec3()>& target, const Curve& arc);

  Ref<Basket> selectedBasket_;
  bool playingSequence_ = false, panelOpenedFromHatchMachine_ = false;
  int arrived_ = 0;  // vegetables
};

}  // namespace Sanctuary
