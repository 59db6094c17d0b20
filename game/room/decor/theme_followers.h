#pragma once
// What else changes with a thing's look, or with decor mode itself.

#include "game/core/life/custom_shadow.h"
#include "game/pets/pet_types.h"
#include "game/room/decor/decor_item.h"

namespace Decor {

// Something that stands elsewhere in some looks.
// For looks that are drawn in another size.
class PositionAdjustmentByTheme : public Component {
 public:
  struct PositionAdjustmentData {
    Theme theme = Theme::Default;
    Vec3 localPos{0, 0, 0};
    FIELDS(theme, localPos)
  };
  Ref<DecorItem> decorItem;
  std::vector<PositionAdjustmentData> adjustments;
  FIELDS(decorItem, adjustments)
  void OnCreated() override;
  void OnFirstRun() override;

 private:
  void Adjust(Theme theme);
};

// A shadow fits the shape that casts it.
// For looks of another outline.
class ShadowAdjustmentByTheme : public Component {
 public:
  struct ShadowAdjustmentData {
    Theme theme = Theme::Default;
    Vec3 scale{1, 1, 1}, offset{0, 0, 0}, shelfOffset{0, 0, 0};
    FIELDS(theme, scale, offset, shelfOffset)
  };
  Ref<DecorItem> decorItem;
  std::vector<ShadowAdjustmentData> shadowAdjustments;
  FIELDS(decorItem, shadowAdjustments)
  void OnCreated() override { customShadow_ = Get<CustomShadow>(); }
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void Adjust(Theme theme);
  Ref<CustomShadow> customShadow_;
};

// Pets wish for the thing as it looks now.
class WishPictureByTheme : public Component {
 public:
  struct WishPictureData {
    Theme theme = Theme::Default;
    Asset<Sprite> picture;
    FIELDS(theme, picture)
  };
  Ref<DecorItem> decorItem;  // none: it has one look only
  PetTypes::State need = PetTypes::State::None;
  std::vector<WishPictureData> pictures;
  FIELDS(decorItem, need, pictures)
  void OnCreated() override;
  void OnFirstRun() override;

 private:
  void Adjust(Theme theme);
};

// Out of the way while decor mode is open.
class DisablerOnDecor : public Component {
 public:
  FIELDS()
  void OnFirstRun() override;

 private:
  bool wasActive_ = false;
};

}  // namespace Decor
