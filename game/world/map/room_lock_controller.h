#pragma once
// RoomLockController: shows in a house's popup which pets it needs: the player's own with a tick, a shape for each that is still missing.
// While some are, the buy button is grey and has a lock; a tap on it makes them pulse.

#include "game/core/skeleton/animations_controller_ui.h"

class RoomHandler;

// One cell. Of its skeletons, one for each species, the one that knows the pet's skin is shown.
class RoomLockGridElement : public Component {
 public:
  static constexpr float ANIM_DURATION = 0.55f;

  Ref<Object> lockedPetVisual, lockedPetOutline, checkMarkVisual;
  Color lockedElementAnimationColor;
  std::vector<Ref<AnimationsControllerUI>> petsAnimControllers, cradlesAnimControllers;
  FIELDS(lockedPetVisual, lockedPetOutline, checkMarkVisual, lockedElementAnimationColor, petsAnimControllers, cradlesAnimControllers)

  void OnCreated() override;
  void EnablePetSkeleton(const std::string& skinName, float ageAlpha);
  void EnableCradleSkeleton(const std::string& skinName);
  void AnimateLockedPet();

 private:
  void ShowPresent();
  Vec3 lockedPetInitialScale_{1, 1, 1};
};

class RoomLockController : public Component {
 public:
  static constexpr float GAP = 10;  // between cells

  Ref<RoomHandler> roomHandler;
  Ref<Text> priceText;
  Color priceTextGray;
  Ref<Image> buyButtonImage, coinImage;
  Ref<Object> buyButtonLockImage;
  float gridElementScale = 1;  // at most
  TemplateName gridElementPrefab;
  Ref<Object> gridContainer;
  FIELDS(roomHandler, priceText, priceTextGray, buyButtonImage, coinImage, buyButtonLockImage, gridElementScale, NEEDED(gridElementPrefab),
         gridContainer)

  void OnCreated() override;
  void OnFirstRun() override;
  void AnimateLockedElements();

 private:
  void MakeCells(int count);
  Vec3 buyButtonLockInitialScale_{1, 1, 1};
  std::vector<Ref<RoomLockGridElement>> lockedGridElements_;  // those whose pets are missing
};
