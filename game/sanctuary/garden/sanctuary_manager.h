#pragma once
// SanctuaryManager: the garden's lesson. It leads through all one can do here once, from the first seed to the first little friend, and
// locks what would lead astray meanwhile. Everybody asks it whether the lesson is over, and tells it when the player has done a step.
//
// The player may leave at any time. So where the lesson goes on is read from what the garden holds, not from what was under way.

#include "game/core/mono_singleton.h"

class DressupCategory;

namespace Sanctuary {

class Module;

// The steps; their numbers are saved.
NAMED_ENUM(SanctuaryTutorial, BuySeeds = 0, GatherPlant, ChooseEgg, HatchEgg, ChooseCompanion, FinishTutorial)

class SanctuaryManager : public MonoSingleton<SanctuaryManager> {
 public:
  Ref<Object> seedPanelLock, selectPlantingSpotHint;     // while a seed is bought
  Ref<Object> hatchPanelLock, pressHatchingMachineHint;  // while a recipe is chosen
  Ref<Object> scrollLeftArrow, scrollRightArrow;
  Ref<Object> tutorialRecipeTransform;  // comes first in its list
  Ref<engine::Button> dressupButton;
  Ref<Object> dressupButtonNotification;
  std::vector<Ref<engine::Button>> disableInteractableButtonsOnZoom;
  Ref<Module> hatchingModule, dressupModule;
  Ref<Object> camPos;  // from where the new friend is seen best
  Ref<engine::Particles> heartParticles;
  FIELDS(seedPanelLock, selectPlantingSpotHint, hatchPanelLock, pressHatchingMachineHint, scrollLeftArrow, scrollRightArrow,
         tutorialRecipeTransform, dressupButton, dressupButtonNotification, disableInteractableButtonsOnZoom, hatchingModule, dressupModule,
         camPos, heartParticles)

  void OnFirstRun() override;
  void OnFrame() override;

  static bool IsTutorialFinished() { return Progress() == SanctuaryTutorial::FinishTutorial; }
  static bool IsTutorialStep(SanctuaryTutorial step) { return IsTutorialFinished() || Progress() == step; }
  // The player has done this step; without a set-up the next one begins when the caller says SetupTutorialStep. Means nothing at any
  // other step, or after the lesson.
  static void Passed(SanctuaryTutorial step, bool setupTutorialStep);
  void IncreaseTutorialProgress(bool setupTutorialStep);
  void SetupTutorialStep();
  void SkipTutorial();  // for developers

 private:
  static SanctuaryTutorial Progress();
  static void SetProgress(SanctuaryTutorial step);
  static SanctuaryTutorial WhereToGoOn();
  void SetLocked(bool locked);
  Routine Celebrate();
};

// Points at what the lesson wants of the wardrobe: first the friends' tab, then the new friend. Its card is the first one of its row, and
// comes back when the player has pushed it away.
class SanctuaryTutorialDressupHint : public Component {
 public:
  Ref<DressupCategory> category;
  Ref<engine::ScrollView> row;
  Ref<Object> tabHand, friendHand;
  FIELDS(category, row, tabHand, friendHand)
  void OnFrame() override;
};

}  // namespace Sanctuary
