/*
 * Keeps the parts of one thing in the same look and separates trying a look on from saving it.
 * ChangeTheme shows a look and tells the listeners, ChangeThemeAndSaveData also writes it down,
 * and LoadSelectedTheme brings the saved one back after a deselection or a visit.
 * ItemLockedByProgress bars choosing and saving, and decides what entering and leaving decor mode
 * do with gifts, tint and shadow.
 */
#include "game/room/decor/decor_item.h"

#include "game/room/decor/decor_ui_controller.h"
#include "game/things/object_drag_controller.h"

namespace Decor {

using DataHandling::DecorDataHandler;

REGISTER_COMPONENT(DecorItem).Check([](auto& item, auto& context) { item.Check(context); });

// Gathered at the first call and kept, so a part that is added later isn't noticed. While nothing
// has been found, each call searches again.
const std::vector<Ref<Decoratable>>& DecorItem::Parts() {
  if (!parts_.empty()) return parts_;
  const auto add = [this](Object& from) {
    for (Decoratable* part : from.GetAllInChildren<Decoratable>(true)) parts_.emplace_back(part);
  };
  if (decoratables.empty()) add(object());
  for (const auto& part : decoratables)
    if (part) add(part->object());
  return parts_;
}

// --- its look -----------------------------------------------------------------------------------

bool DecorItem::PrepareTheme(Theme theme) {
  bool isReady = true;
  // The &= doesn't stop at the first part that isn't ready, so all of them are asked and can load
  // side by side. An empty ref counts as ready.
  for (const auto& part : Parts()) isReady &= !part || part->PrepareTheme(theme);
  return isReady;
}

void DecorItem::ChangeTheme(Theme targetTheme, bool useSelectionEffect, bool canBounce) {
  for (const auto& part : Parts())
    if (part) part->ChangeItemTheme(targetTheme, useSelectionEffect, canBounce);
  if (mapObjectHandler) mapObjectHandler->SetActiveTheme(targetTheme);
  OnThemeChanged(targetTheme);
  if (itemData) DecorData::onThemeChanged(itemData->id, targetTheme);
  // Set last, so listeners to either signal can still compare the old look from GetCurrentTheme
  // with the new one they are given.
  currentTheme_ = targetTheme;
}

void DecorItem::ChangeThemeAndSaveData(Theme targetTheme, bool useSelectionEffect, bool canBounce) {
  if (targetTheme == currentTheme_ || ItemLockedByProgress()) return;
  ChangeTheme(targetTheme, useSelectionEffect, canBounce);
  if (DecorDataHandler::instance) DecorDataHandler::instance->UpdateDecoratableData(itemData, targetTheme);
}

void DecorItem::LoadSelectedTheme() {
  if (!itemData) return;
  const Theme saved = DecorData::GetSelectedTheme(itemData->id);
  // When the saved look is already showing, no part is touched and no signal goes out.
  if (saved != currentTheme_) ChangeTheme(saved, false, false);
}

// Without a data handler every look counts as unlocked. With one, itemData has to be set, as its
// id is read untested.
bool DecorItem::ItemThemeUnlocked(Theme theme) const {
  return !DecorDataHandler::instance || DecorDataHandler::instance->IsThemeUnlocked(itemData->id, theme);
}

std::vector<Ref<GiftItem>> DecorItem::GetGiftItems() const {
  if (!correspondingGiftBox) return {};
  // A copy, so adding the box itself below doesn't change the box's own list.
  auto all = correspondingGiftBox->connectedGifts;
  all.push_back(correspondingGiftBox);
  return all;
}

bool DecorItem::ItemLockedByProgress() const {
  return (mapObjectHandler && !mapObjectHandler->IsMapObjectBuilt()) || (correspondingGiftBox && !correspondingGiftBox->IsUnboxed());
}

// --- decor mode ---------------------------------------------------------------------------------

bool DecorItem::TryToClick() {
  // TryToSelectItem stands last because it changes the selection. It also refuses the item that is
  // already chosen, so a second tap doesn't start the flash again.
  if (ItemLockedByProgress() || !DecorUIController::instance || !DecorUIController::instance->TryToSelectItem(*this)) return false;
  for (const auto& part : Parts())
    if (part) part->OnSelect();
  return true;
}

void DecorItem::OnDeselectItem() {
  // The effects are stopped here because LoadSelectedTheme leaves the parts alone when the look
  // hasn't changed.
  for (const auto& part : Parts())
    if (part) part->OnDeselect();
  LoadSelectedTheme();
}

// What is still wrapped shows what it will be, and nobody can have it yet.
void DecorItem::OnEnterDecor() {
  if (ItemLockedByProgress()) {
    for (const auto& gift : GetGiftItems())
      if (gift && gift->GetItem()) gift->GetItem()->SetActive(true);
    for (const auto& part : Parts())
      if (part) part->EnableLockedItemEffect();
  }
  auto* movable = Get<ObjectDragController>();
  if (!movable || !object().IsActiveInHierarchy()) return;
  if (ItemLockedByProgress()) movable->SetShadowActiveState(false);
  movable->ResetPositionAndScale();
}

void DecorItem::OnExitDecor() {
  LoadSelectedTheme();
  for (const auto& part : Parts())
    if (part) part->OnExitDecor();
  // From here on it undoes what OnEnterDecor did for a locked item: the gifts' contents and the
  // shadow.
  if (!ItemLockedByProgress()) return;
  for (const auto& gift : GetGiftItems())
    if (gift) gift->DisableItemIfNeeded();
  if (auto* movable = Get<ObjectDragController>()) movable->SetShadowActiveState(true);
}

}  // namespace Decor
