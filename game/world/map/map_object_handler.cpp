/*
 * Leads one site from plan to revealed building by three flags. OnSuccessfulBuy sets
 * isRoomUnlocked_, CheckIfFinishedBuilding sets readyToBeBuilt_ and puts the hammer out, and the
 * hammer sets mapObjectIsBuilt_, which OnFirstRun otherwise takes from the profile. The time left
 * is written to the profile at each check, so that the next visit can go on from it.
 */
#include "game/world/map/map_object_handler.h"

#include "game/core/log.h"
#include "game/core/panels/panels_controller.h"
#include "game/core/room_contract.h"
#include "game/core/save/player_controller.h"
#include "game/core/sound/haptic_feedback_controller.h"
#include "game/core/sound/sounds_controller.h"
#include "game/economy/shop_controller.h"
#include "game/world/map/map_manager.h"

void MapObjectHandler::OnCreated() {
  if (builtByDefault) return;
  Show(timerCanvas, false);
  Show(mapObjectBuildingButton, false);
}

void MapObjectHandler::OnFirstRun() {
  mapObjectIsBuilt_ = IsMapObjectBuilt();
  if (mapObjectIsBuilt_) ShowMapObject(false);
  else ShowPlan(constructionAnimControllers), TrySettingTimer();
  RoomContract::onBalanceChanged.Add(*this, [this] { BeckonIfAffordable(); });
  BeckonIfAffordable();
}

void MapObjectHandler::BeckonIfAffordable() {
  const auto* player = PlayerController::instance.get();
  const RoomPurchasable* item = mapObjectPurchasable.get();
  // All of it must hold, and it is asked again whenever the balance changes.
  Show(unlockHintHand, !mapObjectIsBuilt_ && player && item && player->CanPurchase(*item) && !item->IsLocked());
}

bool MapObjectHandler::IsMapObjectBuilt() const {
  return builtByDefault || (PlayerController::instance && PlayerController::instance->IsMapObjectBuilt(mapObject));
}
int MapObjectHandler::GetPetsNeededToUnlock() const {
  return mapObjectPurchasable ? mapObjectPurchasable->purchasableInfo.petsNeededToUnlock : 0;
}
void MapObjectHandler::SetBuildTime(const std::vector<MapObjectPurchasableInfoSO>& infoList) {
  // Without an entry for this object, buildTime stays as set in the scene.
  for (const MapObjectPurchasableInfoSO& info : infoList)
    if (info.mapObject == mapObject) buildTime = static_cast<float>(info.GetUnlockTime());
}

// --- buying -------------------------------------------------------------------------------------

void MapObjectHandler::LockedMapObjectButtonClicked() {
  // The same button serves before and after the purchase; once the site is owned it works like the
  // hammer, which does nothing until the site is ready.
  if (isRoomUnlocked_) return OnBuildMapObjectButtonClicked();
  const auto* panels = PanelsController::instance.get();
  if (!panels || !panels->AnyPanelEnabled()) Show(buyPopup, true);  // another finger may just have opened a neighbour's
}

void MapObjectHandler::TryToPurchaseMapObject() {
  if (!mapObjectPurchasable || !ShopController::instance) return;
  // Pets in their eggs count too. Without a MapManager the number isn't checked here; the shop
  // gets the purchase directly.
  if (MapManager::instance && MapManager::instance->GetUnlockedPetsCount() < GetPetsNeededToUnlock())
    return Log::Message("Not enough pets are unlocked to purchase the room");
  ShopController::instance->Purchase(*mapObjectPurchasable);
}

void MapObjectHandler::DebugBuildMapObject() {
  if (isRoomUnlocked_ || mapObjectIsBuilt_) return;
  if (mapObjectPurchasable) PlayerController::instance->UnlockPurchasable(*mapObjectPurchasable);
  OnSuccessfulBuy();
}

// The shop may tell so before this object's first run or after it, and of what has long been standing too.
void MapObjectHandler::OnSuccessfulBuy() {
  isRoomUnlocked_ = true;
  PlayerController::instance->UnlockMapObject(mapObject, buildTime);
  // What already stands needs no site; it is only noted as owned.
  if (IsMapObjectBuilt()) return;
  // If the price tables lowered buildTime from 60 to 30 after the first run, 60 left becomes 30.
  // Before the first run the rest is still 0, and TrySettingTimer sets it later.
  buildTimeLeft_ = std::min(buildTimeLeft_, buildTime);
  Show(timerCanvas, !readyToBeBuilt_);
  StartConstruction(constructionAnimControllers, false);
  // The first run may have found the time used up before the shop spoke; then the hammer has to be
  // out, not the timer.
  if (readyToBeBuilt_) CheckIfFinishedBuilding();
}

// --- the timer ----------------------------------------------------------------------------------

// A clock that was set back takes nothing away.
void MapObjectHandler::TrySettingTimer() {
  PlayerController& player = *PlayerController::instance;
  // A site not yet bought keeps its whole time.
  buildTimeLeft_ = buildTime;
  if (!player.WasMapObjectUnlocked(mapObject)) return;
  // With 100 seconds saved and 30 gone since, 70 are left. A clock an hour behind gives -3600,
  // which counts as 0, so 100 stay.
  buildTimeLeft_ = player.GetBuildTime(mapObject) - static_cast<float>(std::max(0, player.GetPassedTimeSinceLastMapSave()));
  CheckIfFinishedBuilding();
}

void MapObjectHandler::OnFrame() {
  if (!isRoomUnlocked_ || mapObjectIsBuilt_ || readyToBeBuilt_) return;
  buildTimeLeft_ -= Time::Delta();
  CheckIfFinishedBuilding();
  ShowTimeLeft();
  buildTimeLeft_ = 0;  // nobody waits
}

void MapObjectHandler::ReduceBuildTime(float seconds) {
  // Time from outside counts only for a site that is owned and still waiting, and the dogs' room
  // never takes any.
  if (mapObject == MapObjectEnum::DogsRoom || mapObjectIsBuilt_ || readyToBeBuilt_ || !isRoomUnlocked_) return;
  buildTimeLeft_ -= seconds;
  CheckIfFinishedBuilding();
  ShowTimeLeft();
}

void MapObjectHandler::CheckIfFinishedBuilding() {
  // Saved before the test, so that a rest of zero or less reaches the profile too and
  // MapObjectBuiltEventNotification can tell that it is over.
  PlayerController::instance->SetBuildTime(mapObject, buildTimeLeft_);
  if (buildTimeLeft_ > 0) return;
  readyToBeBuilt_ = true;
  Show(timerCanvas, false);
  Show(mapObjectBuildingButton, true);
}

void MapObjectHandler::ShowTimeLeft() {
  // With 15 of 60 seconds left the bar is at 0.75. A build time of zero shows it full instead of
  // dividing by zero.
  if (timerBarImage) timerBarImage->fillAmount = buildTime > 0 ? Clamp01(1 - buildTimeLeft_ / buildTime) : 1;
  const int seconds = static_cast<int>(std::max(0.0f, buildTimeLeft_));
  // The text is set only when the whole second has changed; shownSeconds_ starts at -1, so the
  // first one always differs.
  if (!timerText || std::exchange(shownSeconds_, seconds) == seconds) return;
  const int hours = seconds / 3600 % 24, minutes = seconds / 60 % 60;
  // 125 seconds read 02:05, 3725 read 01:02:05.
  timerText->Set(Format(hours < 1 ? "{1:00}:{2:00}" : "{0:00}:{1:00}:{2:00}", hours, minutes, seconds % 60));
}

// --- the reveal ---------------------------------------------------------------------------------

AudioSource* MapObjectHandler::SiteSound() const {
  if (constructionAnimControllers.empty() || !constructionAnimControllers.front()) return nullptr;
  const auto& sources = constructionAnimControllers.front()->audioSources;
  return sources.empty() ? nullptr : sources.front().get();
}

void MapObjectHandler::OnBuildMapObjectButtonClicked() {
  // The flag is touched only when the site is ready, and a second press while the hammer is still
  // shrinking ends here.
  if (!readyToBeBuilt_ || std::exchange(mapObjectIsBuilt_, true)) return;
  // The profile is told first, so that whatever ShowUnlockedContent wakes finds the building
  // finished there.
  PlayerController::instance->SetMapObjectToBuilt(mapObject);
  if (MapManager::instance) MapManager::instance->ShowUnlockedContent();
  if (mapObjectBuildingButton)
    Tweens::Scale(*mapObjectBuildingButton, Vec3(0), 0.5f).SetEase(Ease::InBack).OnComplete([this] {
      Show(mapObjectBuildingButton, false);
    });
  if (transitionParticles) transitionParticles->Play(true);
  Show(sparkleParticles, true);
  ShowMapObject(true);
  HapticFeedbackController::Pulse(HapticDuration::Heavy);
  if (auto* sounds = Sounds::SoundsController::instance.get(); sounds && SiteSound()) {
    sounds->StopPlaying("VQ-map-building", SiteSound());
    sounds->PlayOnce("VQ-map-building-finished", false, SiteSound());
  }
}

void MapObjectHandler::ShowMapObject(bool) {
  // Only clears the site away, with or without a transition; what stands there instead is up to
  // the classes that override this.
  for (const Ref<AnimationsController>& site : constructionAnimControllers)
    if (site) site->object().SetActive(false);
}
