#pragma once
// ButtonsController: the room's bar of buttons. They appear one after another as the player gets on with the tutorial and the
// room's levels. Buttons that belong to floors above (decor mode, the holiday calendar) are decided there.
//
// Two of them have a hand that calls the player: the eggs while one can be bought, and the games, since only they bring the next gift.
// There is one hand at a time. None leads to the games while a gift waits in the room or an egg is in the picture, and none to the shop
// while the room's first egg waits.

#include "game/core/mono_singleton.h"
#include "game/core/places.h"

class ButtonIntroductionPanel;
class ButtonOnClick;
class HintHand;
class Pulsate;

class ButtonsController : public MonoSingleton<ButtonsController> {
 public:
  static constexpr int DOGS_MIN_LEVEL_FOR_DRESS_UP = 4, CATS_MIN_LEVEL_FOR_DRESS_UP = 4, BUNNIES_MIN_LEVEL_FOR_DRESS_UP = 4;
  static constexpr int DOGS_MIN_TUTORIAL_FOR_SHOP = 4, CATS_MIN_LEVEL_FOR_SHOP = 3, BUNNIES_MIN_LEVEL_FOR_SHOP = 3;
  // In the dog room the arcade's minimum is one of the tutorial, not of the level.
  static constexpr int DOGS_MIN_LEVEL_FOR_ARCADE = 3, CATS_MIN_LEVEL_FOR_ARCADE = 3, BUNNIES_MIN_LEVEL_FOR_ARCADE = 3;
  static constexpr int MIN_TUTORIAL_PROGRESS_FOR_CONFETTI = 4, MIN_LEVEL_FOR_SANCTUARY = 5;
  static constexpr float LONGEST_WITHOUT_GIFT = 120;  // seconds; then the games call, whatever else there is to do: a round takes one minute more

  Ref<Object> shopButton, dressUpButton, arcadeButton;
  Ref<Pulsate> dressUpPulsate, arcadePulsate;
  Ref<HintHand> arcadeHintHand, shopHintHand;
  Ref<Object> shopNews;    // the badge that shows until somebody has looked at what can be bought
  Ref<Object> firstVisit;  // calls to the map
  Ref<Object> mapButtons, dogButtons, catsRoomButton, bunniesRoomButton, confettiButton, sanctuaryButton;
  Ref<ButtonIntroductionPanel> dressupIntroductionPanel, sanctuaryIntroductionPanel;
  FIELDS(shopButton, dressUpButton, arcadeButton, dressUpPulsate, arcadePulsate, arcadeHintHand, shopHintHand, shopNews, firstVisit,
         mapButtons, dogButtons, catsRoomButton, bunniesRoomButton, confettiButton, sanctuaryButton, dressupIntroductionPanel,
         sanctuaryIntroductionPanel)

  // The owners of these buttons decide whether they show.
  static inline Signal<> onTryToEnableDecorButton, onTryToEnableEventButton;
  // Whether the shop has a pet that the player can buy now.
  static inline Question<bool()> canBuyPets;
  // Whether the room's first pet has hatched and taught the player all it needs. Before that nothing else calls.
  static inline Question<bool()> isLessonOver;
  static inline Question<int()> countWrappedGifts;  // that wait in this room
  static inline Question<bool()> isEggInView;

  static void GiftIsComing() { lastGift = Time::Now(); }

  void OnFirstRun() override;
  void OnFrame() override;
  void TryToEnableButtons();
  void TryToEnableCatsButton();
  void TryToEnableBunniesButton();
  void EnableMapButton();
  void TryToEnableDressUpButton();
  void TryToEnableSanctuaryButton();
  void TryToEnableDecorButton() { onTryToEnableDecorButton(); }
  void TryToEnableShopButton();
  void TryToEnableArcadeButton();
  void TryToEnableConfettiButton();
  void TryToEnableEventButton() { onTryToEnableEventButton(); }
  void EnableArcadeHint();
  void DisableArcadeHint();
  void SetIgnoreArcadeHintHand(bool state) { ignoreArcadeHintHand_ = state; }
  void DisableDressupButtonSortingOverride();
  int GetMinLevelForDressUp() const { return minLevelForDressUp_; }

 private:
  Routine CallToMap();
  void CallToGames(bool call, bool withHand);

  static inline double lastGift = 0;  // when it was won
  int minLevelForDressUp_ = 4;
  bool everybodyIsContent_ = false, gamesCall_ = false;
  bool ignoreArcadeHintHand_ = false, dogRoomActive_ = false, catRoomActive_ = false, bunniesRoomActive_ = false;
};

// The buttons between the map, the rooms and the sanctuary, with a marker on the place where the player is.
class NavigationButtonsController : public Component {
 public:
  Ref<Object> mapButtonArrow, dogsButtonArrow, catsButtonArrow, bunniesButtonArrow, sanctuaryButtonArrow;
  Ref<ButtonOnClick> mapButton, dogsButton, catsButton, bunniesButton, sanctuaryButton;
  FIELDS(mapButtonArrow, dogsButtonArrow, catsButtonArrow, bunniesButtonArrow, sanctuaryButtonArrow, mapButton, dogsButton, catsButton,
         bunniesButton, sanctuaryButton)
  void OnFirstRun() override;
};
