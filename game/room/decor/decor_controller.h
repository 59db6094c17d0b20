#pragma once
// DecorController: decor mode, in which the player restyles a room instead of playing with its pets. Behind a closed curtain the pets go
// out of sight, everything that is in the way hides, and the curtain opens again on a room of things to tap. Leaving puts all of it back
// and gives the pets the time that has passed. One for each scene that can be decorated; everybody else hears of it through ActiveBranch.

#include <vector>

#include "game/core/mono_singleton.h"

class PetBehaviour;

namespace Decor {

class DecorItem;

class DecorController : public MonoSingleton<DecorController> {
 public:
  engine::LayerMask activeLayersOnClick;  // what fingers reach meanwhile
  float selectionEffectDuration = 0.3f;   // seconds; the flash of a thing that is chosen
  Color selectionEffectColor;
  float selectedEffectDuration = 0.8f;  // its pulse from then on
  Color selectedEffectColor;
  float bounceScaleMult = 1.1f;
  Color lockedItemEffectColor;
  Asset<Sprite> fadeSprite;   // the curtain's hole
  Ref<Object> clicksBlockGO;  // catches all taps while the curtain moves
  Ref<Object> clickCollidersContainer;
  std::vector<Ref<Object>> objectsToDisable;
  Ref<Object> petsHidePos;
  std::vector<Ref<DecorItem>> decorItems;  // none listed: all of the scene
  FIELDS(activeLayersOnClick, selectionEffectDuration, selectionEffectColor, selectedEffectDuration, selectedEffectColor, bounceScaleMult,
         lockedItemEffectColor, fadeSprite, clicksBlockGO, clickCollidersContainer, objectsToDisable, petsHidePos, decorItems)

  void OnCreated() override;

  void EnterDecor();
  void ExitDecor();
  bool IsActive() const { return isActive_; }  // from the request to enter until the way out is covered
  static bool IsOpen() { return instance && instance->isActive_; }
  bool HasNewNotifications() const;
  void MovePetFromScene(PetBehaviour& pet);

 private:
  bool Cover(void (DecorController::*then)());
  void PerformEnterActions();
  void PerformExitActions();
  void LookAtNearestBuilding();
  void CountVisit();
  std::vector<PetBehaviour*> Pets() const;
  void SetObjectsActiveState(bool state);

  bool isActive_ = false;
  double enterTime_ = 0;  // wall clock
};

}  // namespace Decor
