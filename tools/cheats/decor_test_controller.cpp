/*
 * Shows a room's decoration in one theme, with outlines, or without its pets and items. OnCreated
 * gathers the skins and decor items once, and the buttons and switches of the page run over these
 * lists, so things made later are not in them. An entry can become empty, which is why each loop
 * tests it first. UnlockAllItems works on the gift boxes instead and saves the result.
 */
#include "tools/cheats/decor_test_controller.h"

#include "game/core/action_outlines.h"
#include "game/core/save/data_handler.h"
#include "game/economy/floor_gifts.h"
#include "game/economy/gift_box_controller.h"
#include "game/economy/gift_box_progress_handler.h"
#include "game/room/visitors/trash_controller.h"

namespace Decor {

void DecorTestController::OnCreated() {
  for (DecoratableSkin* one : engine::Scenes::Active().GetAll<DecoratableSkin>(true)) decoratableItems_.emplace_back(*one);
  for (DecorItem* one : engine::Scenes::Active().GetAll<DecorItem>(true)) decorItems_.emplace_back(*one);
}

void DecorTestController::Fill(Quillon::Utils::Debug::Console::Page& page) {
  page.Buttons({{"Default", [this] { ChangeToDefault(); }},
                {"Cash", [this] { ChangeToCash(); }},
                {"Special", [this] { ChangeToSpecial(); }},
                {"Unlock all items", [this] { UnlockAllItems(); }}});
  page.Switch(
      "Pets", [this] { return petsAreShown_; }, [this](bool on) { ShowPets(on); });
  page.Switch(
      "Outlines", [this] { return outlinesAreShown_; }, [this](bool on) { ShowOutlines(on); });
  page.Switch(
      "Hide items", [this] { return itemsAreHidden_; }, [this](bool on) { HideItems(on); });
}

void DecorTestController::ShowPets(bool on) {
  petsAreShown_ = on;
  // Pets are looked up when the switch is first used, and again as long as none was found. After
  // that the list stays.
  if (petBehaviours_.empty())
    for (PetBehaviour* pet : engine::Scenes::Active().GetAll<PetBehaviour>()) petBehaviours_.emplace_back(*pet);
  for (const auto& pet : petBehaviours_)
    if (pet) pet->object().Parent()->SetActive(on);
}

void DecorTestController::ShowOutlines(bool on) {
  outlinesAreShown_ = on;
  for (const auto& item : decoratableItems_) {
    engine::WorldSkeleton* figure = item ? item->Figure() : nullptr;
    if (!figure) continue;
    if (on) ActionOutlines::animateSkeleton(*figure, true);
    else ActionOutlines::stopSkeleton(*figure);
  }
}

void DecorTestController::HideItems(bool on) {
  itemsAreHidden_ = on;
  for (const auto& item : decorItems_) {
    if (!item) continue;
    const std::string name = engine::ToLower(item->itemData.Name());
    // A part of the lower-case name is enough: "Back Wall 2" stays visible while "Sofa" is hidden.
    // When the switch goes off, everything is shown again.
    const bool isRoom = name.find("wall") != std::string::npos || name.find("floor") != std::string::npos;
    item->object().SetActive(!on || isRoom);
  }
}

void DecorTestController::ChangeTo(Theme theme) {
  // Items without data, or still locked by progress, keep the look they have.
  for (const auto& item : decorItems_)
    if (item && item->itemData && !item->ItemLockedByProgress()) item->ChangeTheme(theme, false, false);
}

void DecorTestController::UnlockAllItems() {
  // The order matters: the level is raised before the gifts are prepared, and they are prepared
  // before they are unboxed. Leftover boxes and trash are then removed, and the save comes last so
  // that it follows all changes.
  GiftBoxProgressHandler::instance->SetLevel(100);
  GiftBoxController::instance->PrepareGifts();
  GiftBoxController::instance->UnboxAvailableGifts();
  for (DynamicGiftBoxEntity* box : engine::Scenes::Active().GetAll<DynamicGiftBoxEntity>()) box->object().Destroy();
  for (Trash* piece : engine::Scenes::Active().GetAll<Trash>()) piece->object().Destroy();
  DataHandler::instance->SaveAllData();
}

REGISTER_COMPONENT(DecorTestController);

}  // namespace Decor
