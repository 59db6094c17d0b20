/*
 * Keeps other things in step with the look of a DecorItem through its OnThemeChanged event: the
 * position of an object, the scale and offsets of a shadow, and the picture in a pet's wish. The
 * last class follows decor mode instead and hides its object meanwhile.
 */
#include "game/room/decor/theme_followers.h"

#include "game/core/branches.h"
#include "game/pets/room_pet_behaviour.h"

namespace Decor {

REGISTER_COMPONENT(PositionAdjustmentByTheme);
REGISTER_COMPONENT(ShadowAdjustmentByTheme);
REGISTER_COMPONENT(WishPictureByTheme);
REGISTER_COMPONENT(DisablerOnDecor);

void PositionAdjustmentByTheme::OnCreated() {
  if (decorItem) decorItem->OnThemeChanged.Add(*this, [this](Theme theme) { Adjust(theme); });
}
void PositionAdjustmentByTheme::OnFirstRun() {
  // The event tells of changes, so the look worn at the start is applied here.
  if (decorItem) Adjust(decorItem->GetCurrentTheme());
}
void PositionAdjustmentByTheme::Adjust(Theme theme) {
  ApplyEntriesFor(adjustments, theme, [this](const auto& entry) { object().SetLocalPosition(entry.localPos); });
}

void ShadowAdjustmentByTheme::OnEnabled() {
  if (decorItem) decorItem->OnThemeChanged.Add(*this, [this](Theme theme) { Adjust(theme); });
}
void ShadowAdjustmentByTheme::OnDisabled() {
  // Pairs with OnEnabled, or each time it is switched on would add one more handler.
  if (decorItem) decorItem->OnThemeChanged.RemoveAll(*this);
}
void ShadowAdjustmentByTheme::Adjust(Theme theme) {
  ApplyEntriesFor(shadowAdjustments, theme, [this](const auto& entry) {
    if (customShadow_) customShadow_->ApplyOffsets(entry.offset, entry.shelfOffset);
    object().SetLocalScale(entry.scale);
  });
}

void WishPictureByTheme::OnCreated() {
  if (decorItem) decorItem->OnThemeChanged.Add(*this, [this](Theme theme) { Adjust(theme); });
}
void WishPictureByTheme::OnFirstRun() { Adjust(decorItem ? decorItem->GetCurrentTheme() : Theme::Default); }
void WishPictureByTheme::Adjust(Theme theme) {
  ApplyEntriesFor(pictures, theme, [this](const auto& entry) {
    // Reaches the pets that are in the scene at this moment; one without this need is passed over.
    for (Pet::RoomPetBehaviour* pet : engine::Scenes::Active().GetAll<Pet::RoomPetBehaviour>(true))
      if (Pet::PetNeed* wish = pet->GetNeed(need)) wish->tag = entry.picture;
  });
}

void DisablerOnDecor::OnFirstRun() {
  ActiveBranch::onDecorEnter.Add(*this, [this] {
    // Remembered, so that an object that was hidden before stays hidden afterwards.
    wasActive_ = object().IsActive();
    object().SetActive(false);
  });
  ActiveBranch::onDecorExit.Add(*this, [this] { object().SetActive(wasActive_); });
}

}  // namespace Decor
