#pragma once
// MapObjectHandler: a house or ride of the map, from the empty site to the day it stands. The player buys it; at once the site is busy,
// and as soon as its timer has run out, a hammer waits to be pressed, which reveals the finished thing. What was bought and built stands
// in the player's profile; at each visit the shop tells everything that is owned so again, so a site that was left goes on working.

#include "game/core/places.h"
#include "game/core/skeleton/animations_controller.h"
#include "game/economy/purchasables.h"
#include "game/room/decor/decor_item.h"

class MapObjectHandler : public DecorBuilding {
 public:
  Ref<RoomPurchasable> mapObjectPurchasable;
  Ref<Object> unlockHintHand;  // while the player can buy it
  bool builtByDefault = false;
  float buildTime = 10;                                                // seconds; the price tables know better
  std::vector<Ref<AnimationsController>> constructionAnimControllers;  // the first one's source has the sounds
  Ref<Object> buyPopup, timerCanvas, mapObjectBuildingButton;
  Ref<engine::Particles> transitionParticles;
  Ref<Object> sparkleParticles;  // until the house is tapped for the first time
  Ref<Image> timerBarImage;
  Ref<Text> timerText;
  MapObjectEnum mapObject = MapObjectEnum::DogsRoom;
  Ref<AnimationsController> objectAnimController;
  FIELDS(mapObjectPurchasable, unlockHintHand, builtByDefault, buildTime, constructionAnimControllers, buyPopup, timerCanvas,
         mapObjectBuildingButton, transitionParticles, sparkleParticles, timerBarImage, timerText, mapObject, objectAnimController)

  void OnCreated() override;
  void OnFirstRun() override;
  void OnFrame() override;

  bool IsMapObjectBuilt() const override;
  std::optional<MapObjectEnum> ToBeBuilt() const override { return builtByDefault ? std::nullopt : std::optional(mapObject); }
  void SetActiveTheme(Decor::Theme theme) override { activeTheme_ = theme; }
  bool IsBuiltByDefault() const { return builtByDefault; }
  int GetPetsNeededToUnlock() const;
  void SetBuildTime(const std::vector<MapObjectPurchasableInfoSO>& infoList);
  void TryToPurchaseMapObject();  // the popup's button
  void OnSuccessfulBuy();         // it is the player's, since now or for long
  void LockedMapObjectButtonClicked();
  void OnBuildMapObjectButtonClicked();  // the hammer
  void ReduceBuildTime(float seconds);
  void DebugBuildMapObject();

 protected:
  virtual void TrySettingTimer();
  virtual void ShowMapObject(bool useTransition);
  static void Show(const Ref<Object>& object, bool show) {
    if (object) object->SetActive(show);
  }
  // The sign beside the site shows what it is going to be.
  template <class Controller>
  void ShowPlan(const std::vector<Ref<Controller>>& controllers) const {
    for (const Ref<Controller>& one : controllers)
      if (one) one->SetAnimation("plan" + EnumName(mapObject), 2);
  }
  // Several controllers that play the same begin at different places, so that they don't work in step.
  template <class Controller>
  void StartConstruction(const std::vector<Ref<Controller>>& controllers, bool soundsOnce);

 private:
  void BeckonIfAffordable();
  void CheckIfFinishedBuilding();
  void ShowTimeLeft();
  AudioSource* SiteSound() const;

  bool mapObjectIsBuilt_ = false, readyToBeBuilt_ = false, isRoomUnlocked_ = false;
  float buildTimeLeft_ = 0;
  int shownSeconds_ = -1;
  Decor::Theme activeTheme_ = Decor::Theme::Default;
};

template <class Controller>
void MapObjectHandler::StartConstruction(const std::vector<Ref<Controller>>& controllers, bool soundsOnce) {
  if (controllers.empty() || !controllers.front()) return;
  const float step = controllers.front()->GetAnimationDuration("building") / static_cast<float>(controllers.size());
  float start = 0;
  for (const Ref<Controller>& one : controllers) {
    if (!one) continue;
    if (!one->object().IsActiveInHierarchy()) one->object().SetActive(true);
    one->SetAnimation("buildingStart", 0).SetOnComplete(*one, [site = one.get(), start](auto&) {
      site->SetAnimation("building", 0, start).SetLoop().PlaySound(true, "VQ-map-building");
    });
    if (soundsOnce) one->PlaySound(false);
    start += step;
  }
}
