/*
 * Decides which buttons of a room's bar show and what calls the player to them. The first run
 * notes which room is active, then derives the buttons from saved stats, the room's level and what
 * is built, so the same refresh can be repeated later. Dress-up and the sanctuary may go through
 * an introduction panel instead of just being activated, and a saved stat keeps that from
 * happening twice. Each frame then weighs shop news, waiting gifts and the time since the last
 * gift to choose between the hands. The navigation controller sets its markers and links once, on
 * its own.
 */
#include "game/core/panels/buttons_controller.h"

#include "game/core/life/pulsate.h"
#include "game/core/panels/button_introduction_panel.h"
#include "game/core/panels/button_on_click.h"
#include "game/core/panels/hint_hand.h"
#include "game/core/panels/notification.h"
#include "game/core/room_contract.h"
#include "game/core/save/player_controller.h"
#include "game/core/save/saved_stats.h"
#include "game/core/session/scenes_management.h"
#include "game/core/stats.h"

REGISTER_COMPONENT(ButtonsController).Operation("TryToEnableButtons", &ButtonsController::TryToEnableButtons);
REGISTER_COMPONENT(NavigationButtonsController);

namespace {

int TutorialProgress() { return SavedStats::GetStat(Stats::TUTORIAL_PROGRESS); }
// Counts as not built while there is no player controller.
bool IsBuilt(MapObjectEnum room) { return PlayerController::instance && PlayerController::instance->IsMapObjectBuilt(room); }
void Call(const Ref<HintHand>& hand, bool call) {
  if (!hand) return;
  if (call) hand->Activate();
  else hand->Deactivate();
}

}  // namespace

void ButtonsController::OnFirstRun() {
  // These flags have to be set before the buttons are refreshed, because the room conditions below
  // read them.
  dogRoomActive_ = ScenesManagement::IsActiveScene(Scenes::DogRoom);
  catRoomActive_ = ScenesManagement::IsActiveScene(Scenes::CatRoom);
  bunniesRoomActive_ = ScenesManagement::IsActiveScene(Scenes::BunnyRoom);
  EnableArcadeHint();
  TryToEnableButtons();
  if (firstVisit) StartRoutine(CallToMap());
}
Routine ButtonsController::CallToMap() {
  co_await Until([] { return isLessonOver(); });
  SetActive(firstVisit, true);
}

void ButtonsController::TryToEnableButtons() {
  TryToEnableCatsButton();
  TryToEnableBunniesButton();
  EnableMapButton();
  TryToEnableDressUpButton();
  TryToEnableSanctuaryButton();
  TryToEnableDecorButton();
  TryToEnableShopButton();
  TryToEnableArcadeButton();
  TryToEnableConfettiButton();
  TryToEnableEventButton();
}

// In other rooms the button is left as it is, not hidden.
void ButtonsController::TryToEnableCatsButton() {
  if (dogRoomActive_) SetActive(catsRoomButton, IsBuilt(MapObjectEnum::CatsRoom));
}
void ButtonsController::TryToEnableBunniesButton() {
  if (dogRoomActive_ || catRoomActive_) SetActive(bunniesRoomButton, IsBuilt(MapObjectEnum::BunniesRoom));
}
void ButtonsController::EnableMapButton() {
  SetActive(mapButtons, true);
  SetActive(dogButtons, true);
}

void ButtonsController::TryToEnableDressUpButton() {
  // In the dog room an earlier visit counts only from tutorial step 5. At level 2 with one visit,
  // step 4 keeps the button hidden and step 5 shows it; from level 4 on it shows regardless.
  const bool entered = SavedStats::GetStat(Stats::DRESS_UP_ENTER_TIMES) > 0 && (!dogRoomActive_ || TutorialProgress() >= 5);
  const bool show = RoomContract::getCurrentLevel() >= minLevelForDressUp_ || entered;
  const bool isNew = PlayerController::instance && PlayerController::instance->IsNewPlayer();
  if (show && dressupIntroductionPanel && isNew && SavedStats::GetStat(Stats::DRESSUP_PANEL_SHOWN) == 0) {
    // The stat is written when the introduction begins, not when it is requested. One that is lost
    // while waiting for its turn is therefore requested again at a later refresh.
    dressupIntroductionPanel->StartIntroductionSequence([] { SavedStats::SetStat(Stats::DRESSUP_PANEL_SHOWN, 1); });
  } else {
    SetActive(dressUpButton, show);
  }
}

void ButtonsController::TryToEnableSanctuaryButton() {
  const bool shown = SavedStats::GetStat(Stats::SANCTUARY_PANEL_SHOWN) != 0;
  // Once introduced, the button stays whatever the level. Before that it needs both the level and
  // a panel, so a room without the panel keeps it hidden even at level 5.
  const bool show = shown || (sanctuaryIntroductionPanel && RoomContract::getCurrentLevel() >= MIN_LEVEL_FOR_SANCTUARY);
  if (show && sanctuaryIntroductionPanel && !shown) {
    sanctuaryIntroductionPanel->StartIntroductionSequence([] {
      // Starts the sanctuary's tutorial from 0. The stat set next keeps a later refresh from
      // resetting that progress.
      SavedStats::SetStat(Stats::SANCTUARY_TUTORIAL_PROGRESS, 0);
      SavedStats::SetStat(Stats::SANCTUARY_PANEL_SHOWN, 1);
    });
  } else {
    SetActive(sanctuaryButton, show);
  }
}

void ButtonsController::TryToEnableShopButton() {
  // The dog room compares with >, so the shop opens at tutorial step 5; the other two rooms use >=
  // and open it at level 3. Outside the three rooms it is hidden.
  SetActive(shopButton, (dogRoomActive_ && TutorialProgress() > DOGS_MIN_TUTORIAL_FOR_SHOP) ||
                            (catRoomActive_ && RoomContract::getCurrentLevel() >= CATS_MIN_LEVEL_FOR_SHOP) ||
                            (bunniesRoomActive_ && RoomContract::getCurrentLevel() >= BUNNIES_MIN_LEVEL_FOR_SHOP));
}
void ButtonsController::TryToEnableArcadeButton() {
  // Here too the dog room's bound is exclusive: step 4 opens the arcade, while level 3 is enough
  // in the other rooms.
  SetActive(arcadeButton, (dogRoomActive_ && TutorialProgress() > DOGS_MIN_LEVEL_FOR_ARCADE) ||
                              (catRoomActive_ && RoomContract::getCurrentLevel() >= CATS_MIN_LEVEL_FOR_ARCADE) ||
                              (bunniesRoomActive_ && RoomContract::getCurrentLevel() >= BUNNIES_MIN_LEVEL_FOR_ARCADE));
}
void ButtonsController::TryToEnableConfettiButton() { SetActive(confettiButton, TutorialProgress() > MIN_TUTORIAL_PROGRESS_FOR_CONFETTI); }

// --- hands --------------------------------------------------------------------------------------

void ButtonsController::EnableArcadeHint() {
  // Ignoring only keeps the hint from being set; one that is already set lasts until
  // DisableArcadeHint.
  if (!ignoreArcadeHintHand_ && arcadePulsate && arcadePulsate->object().IsActiveInHierarchy()) everybodyIsContent_ = true;
}
void ButtonsController::DisableArcadeHint() { everybodyIsContent_ = false; }

void ButtonsController::OnFrame() {
  const bool shopCalls = shopNews && shopNews->IsActiveInHierarchy(), giftWaits = countWrappedGifts() > 0;
  // With the last gift at 300 seconds the games are overdue from 420, unless a gift still waits in
  // the room.
  const bool isOverdue = !giftWaits && Time::Now() - lastGift >= LONGEST_WITHOUT_GIFT;
  Call(shopHintHand, shopCalls && isLessonOver());
  // Being overdue makes the games pulsate even while the shop has news, but the hand still yields
  // to the news. When nothing is overdue, the hand also needs that no pet can be bought.
  CallToGames(isOverdue || everybodyIsContent_, !shopCalls && !giftWaits && !isEggInView() && (isOverdue || !canBuyPets()));
}

void ButtonsController::CallToGames(bool call, bool withHand) {
  Call(arcadeHintHand, call && withHand);
  // Forgetting the call while the button is hidden makes the pulsation start anew once it shows
  // again.
  if (!arcadePulsate || !arcadePulsate->object().IsActiveInHierarchy()) return void(gamesCall_ = false);
  // This runs every frame, so only a change may start or stop the pulsation.
  if (std::exchange(gamesCall_, call) == call) return;
  if (call) arcadePulsate->StartPulsate(true);
  else arcadePulsate->StopPulsate();
}

void ButtonsController::DisableDressupButtonSortingOverride() {
  if (dressupIntroductionPanel) dressupIntroductionPanel->LowerButton();
}

// --- navigation ---------------------------------------------------------------------------------

void NavigationButtonsController::OnFirstRun() {
  const struct {
    Scenes scene;
    const Ref<Object>& arrow;
    const Ref<ButtonOnClick>& button;
  } places[] = {{Scenes::MainMap, mapButtonArrow, mapButton},
                {Scenes::DogRoom, dogsButtonArrow, dogsButton},
                {Scenes::CatRoom, catsButtonArrow, catsButton},
                {Scenes::BunnyRoom, bunniesButtonArrow, bunniesButton},
                {Scenes::Sanctuary, sanctuaryButtonArrow, sanctuaryButton}};
  const bool onMap = ScenesManagement::IsActiveScene(Scenes::MainMap);
  for (const auto& place : places) {
    const bool here = ScenesManagement::IsActiveScene(place.scene);
    SetActive(place.arrow, here);
    // On the map the other buttons keep their own settings.
    if (place.button && (!onMap || here)) place.button->loadScene = !here;
  }
}
