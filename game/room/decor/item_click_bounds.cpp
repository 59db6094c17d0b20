/*
 * Gives a thing a tap area in decor mode, with a marker, a lock picture, glitter and particles. At
 * the start the area takes the size of its parent, moves to a shared container and is switched
 * off. Entering decor mode places it over the thing and switches it on; leaving switches it off.
 * In between, events from the item and the row of looks drive the marker and the effects, and taps
 * are passed on to the item.
 */
#include "game/room/decor/item_click_bounds.h"

#include "game/core/branches.h"
#include "game/core/session/game_manager.h"
#include "game/core/sound/haptic_feedback_controller.h"
#include "game/core/sound/sounds_controller.h"
#include "game/room/decor/decor_controller.h"
#include "game/room/decor/decor_ui_controller.h"

namespace Decor {

REGISTER_COMPONENT(ItemClickBounds);

void ItemClickBounds::OnCreated() {
  if (!item) item = object().GetInParents<DecorItem>();
  covered_ = object().Parent();
  // Taken while it still hangs below the thing; after the move, Follow finds the place with it.
  offset_ = object().Position() - covered_->Position();
  SetLockedEffect(false);
}

void ItemClickBounds::OnFirstRun() {
  if (!item || !item->itemData) return object().Destroy();  // it has but one look
  ActiveBranch::onDecorEnter.Add(*this, [this] { OnCustomizationEnter(); });
  ActiveBranch::onDecorExit.Add(*this, [this] { OnCustomizationExit(); });
  DecorUIController::OnSelectionChanged.Add(*this, [this](const DecorItem* selected) { OnSelectionChanged(selected); });
  item->OnThemeChanged.Add(*this, [this](Theme theme) { OnThemeChanged(theme); });
  item->OnThemePurchased.Add(*this, [this](Theme) { SetLockedEffect(false); });
  // Fit measures in the scale of the parent, which MoveToContainer then multiplies in, so the two
  // can't change places.
  Fit();
  MoveToContainer();
  if (pointerCanvas) pointerCanvas->SetActive(false);
  object().SetActive(false);
}

void ItemClickBounds::Fit() {
  if (!boundsCollider || !covered_) return;
  const float thickness = boundsCollider->size.z;
  // A collider is copied whole, depth included. A picture has no depth, so there the old thickness
  // stays.
  if (const auto* area = covered_->Get<Collider>()) {
    boundsCollider->size = area->size, boundsCollider->center = area->center;
  } else if (const auto* picture = covered_->Get<SpriteRenderer>(); picture && picture->sprite) {
    // The pivot shifts the middle: at 100 pixels to a unit, a picture of 200 by 100 with a pivot
    // of (0.5, 0) gives a size of 2 by 1 and a centre of (0, 0.5).
    const Vec2 size = picture->sprite->size / engine::kPixelsPerUnit;
    boundsCollider->size = Vec3(size, thickness);
    boundsCollider->center = Vec3((Vec2(0.5f) - picture->sprite->pivot) * size, 0);
  }
}

// What hangs below keeps its own size, however the thing is stretched.
void ItemClickBounds::MoveToContainer() {
  const auto& decor = DecorController::instance;
  if (!decor || !decor->clickCollidersContainer) return;
  // Read before the parent changes. The object's scale then becomes 1 and the collider takes the
  // old one over: 1.5 wide at a scale of 2 becomes 3 wide.
  const Vec3 scale = object().WorldScale();
  object().SetParent(decor->clickCollidersContainer.get());
  object().SetName(item->Name() + "_" + Name());
  object().SetLocalScale(Vec3(1));
  if (!boundsCollider) return;
  boundsCollider->size *= scale, boundsCollider->center *= scale;
  if (autoSetShapeScale && specialThemeParticles) specialThemeParticles->shapeSize = boundsCollider->size;
  // Half of the longer side, within limits: 3 by 1 gives 1.5, 1 by 1 is raised from 0.5 to 0.8,
  // and 8 by 1 is cut from 4 to 2.6.
  if (glitter) glitter->object().SetLocalScale(Vec3(Clamp(std::max(boundsCollider->size.x, boundsCollider->size.y) / 2, 0.8f, 2.6f)));
}

// The thing may have been carried about, or home again.
void ItemClickBounds::Follow() {
  if (covered_) object().SetPosition(covered_->Position() + offset_);
  const Camera* eye = Camera::Main();
  if (!eye || !boundsCollider) return;
  const auto put = [&](Object* one, Vec2 place) {
    if (!one) return;
    one->SetRotation(eye->object().Rotation());
    // The place is a share of the size, counted from the centre: centre (0, 1), size (4, 2) and
    // place (0.5, -0.5) meet at (2, 0).
    one->SetPosition(object().ToWorld(boundsCollider->center + boundsCollider->size * Vec3(place, 0)));
  };
  put(pointerCanvas.get(), pointerPlace);
  put(glitter ? &glitter->object() : nullptr, {0, 0});
  put(specialThemeParticles ? &specialThemeParticles->object() : nullptr, {0, 0});
}

// --- decor mode ---------------------------------------------------------------------------------

void ItemClickBounds::OnCustomizationEnter() {
  Follow();
  // A thing that progress still locks gets no marker, and OnFrame leaves it hidden. The tap area
  // is switched on all the same.
  hasPointer_ = pointerCanvas && !item->ItemLockedByProgress();
  SetActive(pointerCanvas, hasPointer_);
  object().SetActive(true);
}

// No marker peeps out from behind the row of looks.
void ItemClickBounds::OnFrame() {
  if (hasPointer_) pointerCanvas->SetActive(!DecorUIController::instance->Covers(pointerCanvas->Position()));
}
void ItemClickBounds::OnCustomizationExit() {
  if (pointerCanvas) pointerCanvas->SetActive(false);
  ShowSelected(false);
  object().SetActive(false);
}

void ItemClickBounds::OnPointerClick(PointerEvent&) {
  if (GameManager::instance->InputShouldBeBlocked()) return engine::Log::Message("Ignore click (cameraListening || intputBlocked)");
  if (!item || !item->TryToClick()) return;
  Sounds::SoundsController::PlayShot(CLICK_SOUND);
  HapticFeedbackController::Pulse(HapticDuration::Light);
}

// Only the item is compared, so several areas of one item light up together.
void ItemClickBounds::OnSelectionChanged(const DecorItem* selected) { ShowSelected(selected == item.get()); }

void ItemClickBounds::ShowSelected(bool selected) {
  if (pointerImage) pointerImage->overrideSprite = selected ? pointerSelectedSprite : Asset<Sprite>();
  // Losing the selection takes the lock away; being selected doesn't put one there, which is up to
  // OnThemeChanged.
  if (!selected) SetLockedEffect(false);
}

void ItemClickBounds::SetLockedEffect(bool isLocked) {
  if (pointerImage) pointerImage->color = isLocked ? lockedColor : Color();
  if (lockImage) lockImage->object().SetActive(isLocked);
}

void ItemClickBounds::OnThemeChanged(Theme theme) {
  if (!DecorController::IsOpen()) return;
  const bool isSpecial = EnumName(theme).find(PARTICLES_THEME_KEYWORD) != std::string::npos;
  if (specialThemeParticles) {
    if (isSpecial) specialThemeParticles->Play();
    else specialThemeParticles->Stop(), specialThemeParticles->Clear();
  }
  RunGlitter(isSpecial);
  // A look with the lock type Ad shows no lock here, just as ThemeChangeButton treats it as free.
  SetLockedEffect(!item->ItemThemeUnlocked(theme) && item->GetItemThemeChangeData(theme).lockType != DataHandling::LockType::Ad);
}

void ItemClickBounds::RunGlitter(bool isSpecial) {
  if (!glitter) return;
  // Switched on first, as the end of the last run hid it. Track 0 is then stopped before "run" is
  // set, in case the last run is still going.
  glitter->object().SetActive(true);
  glitter->SetSkin(isSpecial ? "presetGlitterSpecial" : "presetGlitterOrdinary");
  glitter->StopAnimationOnTrack(0);
  glitter->SetAnimation("run", 0).SetOnComplete(*this, [this](auto&) { glitter->object().SetActive(false); });
}

}  // namespace Decor
