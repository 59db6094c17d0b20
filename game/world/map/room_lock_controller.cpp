/*
 * Fills a grid with one cell for each pet a house needs and marks those the player has. A cell
 * starts out locked; the first run makes the cells, then gives them to the hatched pets and after
 * those to the cradles, dropping each used cell from the list. What stays in the list is what is
 * missing, and that decides whether the buy button gets its lock and which cells pulse. A cell's
 * OnCreated has to run before a skeleton is enabled, since it hides them all.
 */
#include "game/world/map/room_lock_controller.h"

#include "game/core/log.h"
#include "game/world/map/map_manager.h"
#include "game/world/map/map_pet_behaviour.h"
#include "game/world/map/room_handler.h"

REGISTER_COMPONENT(RoomLockGridElement);
REGISTER_COMPONENT(RoomLockController).Operation("AnimateLockedElements", &RoomLockController::AnimateLockedElements);

namespace {

// 0.55 / 2 = 0.275 seconds: swell, tint and outline each go out in one half and come back in the
// other.
constexpr float kHalf = RoomLockGridElement::ANIM_DURATION / 2;

// The rest scale is passed in and not read from the object, so a swell that begins in the middle
// of another still returns to the true size. The Ref is tested again because the object may be
// gone after the first half.
void Swell(Object& object, Vec3 rest) {
  Tweens::Scale(object, rest * 1.5f, kHalf).OnComplete([at = Ref(&object), rest] {
    if (at) Tweens::Scale(*at, rest, kHalf);
  });
}
// Shows the one that knows the skin.
AnimationsControllerUI* ShowWith(const std::vector<Ref<AnimationsControllerUI>>& skeletons, const std::string& skin) {
  // Stays null if none knows the skin, and then all of them are hidden. If several know it, all of
  // those are shown and the last is returned.
  AnimationsControllerUI* shown = nullptr;
  for (const auto& one : skeletons) {
    if (!one) continue;
    const bool knows = one->HasSkin(skin);
    one->object().SetActive(knows);
    if (!knows) continue;
    one->SetSkin(skin);
    shown = one.get();
  }
  return shown;
}

}  // namespace

// --- a cell -------------------------------------------------------------------------------------

void RoomLockGridElement::OnCreated() {
  for (const auto& one : petsAnimControllers) SetActive(one ? &one->object() : nullptr, false);
  for (const auto& one : cradlesAnimControllers) SetActive(one ? &one->object() : nullptr, false);
  SetActive(checkMarkVisual, false);
  SetActive(lockedPetVisual, true);
  // Noted here, before a pulse can change it; AnimateLockedPet returns to this scale.
  if (lockedPetVisual) lockedPetInitialScale_ = lockedPetVisual->LocalScale();
}

void RoomLockGridElement::ShowPresent() {
  SetActive(lockedPetVisual, false);
  SetActive(checkMarkVisual, true);
}
void RoomLockGridElement::EnablePetSkeleton(const std::string& skinName, float ageAlpha) {
  if (AnimationsControllerUI* pet = ShowWith(petsAnimControllers, skinName)) {
    pet->SetAnimation("06age", 6).SetLoop();
    // The entry's alpha is the weight of the age animation on track 6, so one animation serves for
    // every age between its two ends.
    if (const engine::Entry age = pet->GetSkeletonGraphic()->State().Current(6)) age->alpha = ageAlpha;
  }
  // Stands outside the test, so the cell gets its tick even when no skeleton knew the skin.
  ShowPresent();
}
void RoomLockGridElement::EnableCradleSkeleton(const std::string& skinName) {
  ShowWith(cradlesAnimControllers, skinName);
  ShowPresent();
}

void RoomLockGridElement::AnimateLockedPet() {
  if (!lockedPetVisual) return;
  // A pulse still running is stopped first, or two taps in a row would have two tweens pulling at
  // the same scale.
  Tweens::Cancel(*lockedPetVisual);
  Swell(*lockedPetVisual, lockedPetInitialScale_);
  Tweens::Tint(*lockedPetVisual, lockedElementAnimationColor, kHalf).OnComplete([this] {
    Tweens::Tint(*lockedPetVisual, Color{1, 1, 1, 1}, kHalf);
  });
  if (lockedPetOutline) Tweens::Alpha(*lockedPetOutline, 1, kHalf).OnComplete([this] { Tweens::Alpha(*lockedPetOutline, 0, kHalf); });
}

// --- the popup ----------------------------------------------------------------------------------

void RoomLockController::OnCreated() {
  if (!buyButtonLockImage) return;
  buyButtonLockInitialScale_ = buyButtonLockImage->LocalScale();
  buyButtonLockImage->SetActive(false);
}

// As many side by side as below each other, and as large as the card allows.
void RoomLockController::MakeCells(int count) {
  auto* grid = gridContainer ? gridContainer->Get<engine::Layout>() : nullptr;
  // A count of 0 would give 0 columns and a division by zero below.
  if (count < 1 || !grid) return;
  // The root is rounded up so that all cells fit into the square: 4 pets give 2 columns, 5 give 3.
  grid->columns = static_cast<int>(std::ceil(std::sqrt(count)));
  const float pitch = gridContainer->Rectangle()->size.x / static_cast<float>(grid->columns);
  // A card 300 wide with 3 columns has a pitch of 100. With cells of 120 and a gap of 10 the scale
  // is 100 / 130, about 0.77, unless gridElementScale is smaller still.
  const float scale = std::min(gridElementScale, pitch / (grid->cell.x + GAP));
  // The layout's cell size stays unscaled, so the spacing makes up the difference and may be
  // negative. In the example it is 120 * (0.77 - 1) + 7.7, about -20, which brings the pitch back
  // to 120 - 20 = 100.
  grid->spacing = Vec2(grid->cell.x * (scale - 1) + GAP * scale);
  for (int i = 0; i < count; ++i) {
    Object* cell = engine::Templates::Make(gridElementPrefab, gridContainer.get());
    if (!cell) return;
    cell->SetLocalScale(Vec3(scale));
    lockedGridElements_.emplace_back(cell->Get<RoomLockGridElement>());
  }
}

void RoomLockController::OnFirstRun() {
  if (!roomHandler || !MapManager::instance) return;
  const auto hatched = MapManager::instance->GetHatchedPets(), cradles = MapManager::instance->GetCradlePets();
  const int needed = roomHandler->GetPetsNeededToUnlock();
  // Hatched pets and cradles count alike: if 4 are needed, 2 hatched and 1 in a cradle still leave
  // the button grey.
  if (static_cast<int>(hatched.size() + cradles.size()) < needed) {
    for (const Ref<Image>& image : {buyButtonImage, coinImage})
      if (image) image->grey = true;
    if (priceText) priceText->color = priceTextGray;
  }
  MakeCells(needed);
  // Takes cells from the front until pets or cells run out. With 4 needed, 3 hatched and 2
  // cradles, the hatched take three cells, the first cradle takes the fourth and the second is not
  // shown.
  const auto fill = [this](const std::vector<Ref<MapPetBehaviour>>& pets, auto show) {
    for (const Ref<MapPetBehaviour>& pet : pets) {
      if (lockedGridElements_.empty()) return;
      if (lockedGridElements_.front()) show(*lockedGridElements_.front(), *pet);
      lockedGridElements_.erase(lockedGridElements_.begin());
    }
  };
  fill(hatched, [](RoomLockGridElement& cell, MapPetBehaviour& pet) {
    Log::Message("HATCHED change pet skin to: " + pet.Name() + "  actual skin: " + pet.GetSkinName());
    cell.EnablePetSkeleton(pet.GetSkinName(), pet.GetAgeAnimationAlpha());
  });
  fill(cradles, [](RoomLockGridElement& cell, MapPetBehaviour& pet) {
    Log::Message("CRADLE change pet skin to: " + pet.Name() + "  actual skin:'" + pet.GetBreedString() + "'");
    cell.EnableCradleSkeleton(pet.GetBreedString());
  });
  if (!lockedGridElements_.empty()) SetActive(buyButtonLockImage, true);
}

void RoomLockController::AnimateLockedElements() {
  float delay = 0;
  for (const Ref<RoomLockGridElement>& cell : lockedGridElements_) {
    // Each cell starts 0.05 seconds after the one before, so the pulse runs through the grid as a
    // wave.
    if (cell) Tweens::Call(*cell, delay, [cell] { cell->AnimateLockedPet(); });
    delay += 0.05f;
  }
  if (lockedGridElements_.empty() || !buyButtonLockImage) return;
  Tweens::Cancel(*buyButtonLockImage);
  // The delay is now 0.05 for each missing pet. With 4 of them the lock swells after (0.2 + 0.55)
  // * 0.75, about 0.56 seconds, while the last cell, begun at 0.15, is still pulsing.
  Tweens::Call(*this, (delay + RoomLockGridElement::ANIM_DURATION) * 0.75f,
               [this] { Swell(*buyButtonLockImage, buyButtonLockInitialScale_); });
}
