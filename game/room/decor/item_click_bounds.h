#pragma once
// ItemClickBounds: where a thing is tapped in decor mode, with a marker that says so. It hangs below a picture or a tap area and is as
// large as that; when the scene starts it moves away, so that it is there while the thing is hidden. Long things like a wall have several,
// which change together.
//
// Glitter runs over the thing whenever it changes, and goes on for as long as it shows a special look.

#include "game/core/skeleton/animations_controller.h"
#include "game/room/decor/decor_item.h"

namespace Decor {

class ItemClickBounds : public Component {
 public:
  static constexpr const char* PARTICLES_THEME_KEYWORD = "Special";
  static constexpr const char* CLICK_SOUND = "Click";

  Ref<DecorItem> item;  // none: the one above
  Ref<Object> pointerCanvas;
  Vec2 pointerPlace{0, 0};  // on what is tapped: (-0.5, -0.5) is its lower left corner
  Ref<Image> pointerImage, lockImage;
  Color lockedColor;
  Asset<Sprite> pointerSelectedSprite;
  Ref<Collider> boundsCollider;   // where they lie on each other, the thicker one is tapped
  bool autoSetShapeScale = true;  // the particles cover what can be tapped
  Ref<engine::Particles> specialThemeParticles;
  Ref<AnimationsController> glitter;
  float constSizeMult = 1;
  FIELDS(item, pointerCanvas, pointerPlace, pointerImage, lockImage, lockedColor, pointerSelectedSprite, boundsCollider, autoSetShapeScale,
         specialThemeParticles, glitter, constSizeMult)

  void OnCreated() override;
  void OnFirstRun() override;
  void OnFrame() override;
  void OnPointerClick(PointerEvent&) override;

  bool HasNewNotification() const { return item && item->itemData && item->itemData->AnyThemeHasNotification(); }
  float GetPointerSize() const { return constSizeMult / 2; }

 private:
  void Fit();
  void MoveToContainer();
  void Follow();
  void OnCustomizationEnter();
  void OnCustomizationExit();
  void OnSelectionChanged(const DecorItem* selected);
  void OnThemeChanged(Theme theme);
  void ShowSelected(bool selected);
  void SetLockedEffect(bool isLocked);
  void RunGlitter(bool isSpecial);

  bool hasPointer_ = false;  // the player can choose the thing
  Ref<Object> covered_;      // the picture or tap area
  Vec3 offset_{0, 0, 0};     // from there
};

}  // namespace Decor
