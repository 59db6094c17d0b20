#pragma once
// HolidayUnboxing: the stage in front of a holiday calendar. A day's parcel flies out of its door, waits for a tap, bursts open, and what
// was in it pops out and flies to where the player will find it.
//
// The card counts as emptied in the moment in which its presents are given, so that a save holds both or neither. Coins reach the
// counter when they land there, or with the next save.

#include "game/core/skeleton/animations_controller_ui.h"
#include "game/economy/calendar/holiday_pass_data.h"
#include "game/economy/gift_visual_ui.h"

class HolidayPassCard;

class HolidayUnboxing : public Component {
 public:
  static constexpr int COINS_INSTEAD_OF_CLOTHES_OR_DECOR = 30, COINS_INSTEAD_OF_PET = 500, WAITING_GIFT_COUNT = 10;
  static constexpr float OVERLAY_FADE_DURATION = 0.3f, SUNRAY_FADE_DURATION = 0.4f, GIFT_BOX_ANIMATION_DURATION = 0.35f;
  static constexpr float TWEEN_ANIMATION_DURATION = 0.65f, SCALE_DELAY = 0.1f, FLY_ANIMATION_DELAY = 2.5f, UI_RESET_DELAY = 0.6f;
  static constexpr float PRESENTS_APART = 520;

  struct Goal {  // the button behind which such a present will be found
    RewardType rewardType = RewardType::Coins;
    Ref<Object> place;
    FIELDS(rewardType, NEEDED(place))
  };
  Ref<Group> overlay;
  Ref<Group> sunrays;
  Ref<AnimationsControllerUI> giftBox;      // stands in the middle
  Ref<Object> giftButton;                   // its tap
  std::vector<Ref<GiftVisualUI>> presents;  // what pops out, one for each thing in the parcel
  Ref<Object> coinCounter;
  std::vector<Goal> goals;
  std::vector<Ref<Object>> ways;  // to the map and to each room, where presents for another place are found
  Asset<Sprite> coinSprite;
  std::vector<Asset<Sprite>> confettiSprites;  // one for each kind
  Ref<engine::InterfaceSkeleton> pet;          // who comes out on the last day, with its light around it
  TemplateName burst;
  FIELDS(NEEDED(overlay), NEEDED(sunrays), NEEDED(giftBox), NEEDED(giftButton), presents, NEEDED(coinCounter), goals, NEEDED(ways),
         coinSprite, NEEDED(confettiSprites), pet, burst)

  static inline Question<void(int amount, ConfettiType type)> giveConfetti;

  void OnCreated() override;
  void Unbox(HolidayPassCard& card);
  void OpenParcel() { tapped_ = true; }  // bound to its button

 private:
  struct Present {
    RewardType type = RewardType::Coins;
    Asset<Sprite> picture;
    int amount = 0;                                     // shown beside it
    std::vector<Decor::DataHandling::RoomType> places;  // where it will be found; none: here
  };
  Routine Perform(Ref<HolidayPassCard> card);
  Object* Show(const Present& present, std::size_t place);
  Routine Fly(Ref<Object> thing, Ref<Object> goal);
  std::vector<Present> Give(HolidayPassCard& card);
  Present GiveOne(const PassReward& reward);
  void DressPet(const PassReward& reward);
  Present GiveCoins(const PassReward& reward);
  void SettleCoins();
  Object* GoalOf(const Present& present) const;

  int owedCoins_ = 0;
  bool tapped_ = false;
};
