#pragma once
// What the holiday calendars are made of: the record of their cards, and the table of what is in them.

#include <vector>

#include "game/core/holidays.h"
#include "game/core/places.h"
#include "game/core/skeleton/skeleton_components.h"
#include "game/economy/confetti_type.h"
#include "game/pets/pet_types.h"

NAMED_ENUM(CardState, Locked = 0, Waiting = 1 /* can be collected */, Claimed = 2)
NAMED_ENUM(CardType, QRV = 0, Default = 1)  // the two tracks: each day has a card in both
NAMED_ENUM(RewardType, Coins = 0, Clothes = 1, Confetti = 2, Decor = 3, Pet = 4)

// Saved for each holiday under its name; a card's place is its day.
// A record: its name and all names in it are data, as players have them in their files.
class HolidayPassData {
 public:
  std::vector<CardState> qrvCardsStateList, defaultCardsList;
  FIELDS(qrvCardsStateList, defaultCardsList)
  std::vector<CardState>& Of(CardType type) { return type == CardType::QRV ? qrvCardsStateList : defaultCardsList; }
};

struct PassReward {
  RewardType rewardType = RewardType::Coins;
  Table<SkeletonSlotAttachment> clothesAttachment;
  ConfettiType type = ConfettiType::Love;
  int amount = 0;  // coins, or pieces of confetti; of anything else the coins paid in its place, 0 being the usual ones
  PetTypes::Breed pet = PetTypes::Breed::retriever;
  Scenes petRoom = Scenes::DogRoom;
  FIELDS(rewardType, clothesAttachment, type, amount, pet, petRoom)
};

struct RewardDay {
  std::vector<PassReward> defaultRewards, qrvRewards;
  FIELDS(defaultRewards, qrvRewards)
};

struct HolidayPassRewardsSO {
  std::vector<RewardDay> adventRewards, easterRewards;  // a row for each day
  FIELDS(adventRewards, easterRewards)
  const std::vector<PassReward>& TryGetCardReward(HolidayType type, CardType track, int day) const;  // empty beyond the table
};
