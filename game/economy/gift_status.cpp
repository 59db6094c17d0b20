/*
 * Shows a badge with the number of gifts a room has gained, and clears all rooms' counts when
 * onOtherPlace is signalled.
 */
#include "game/economy/gift_status.h"

#include "game/core/room_contract.h"

REGISTER_COMPONENT(GiftGainedTracker);

AT_START(ProgramStart, [] { RoomContract::onOtherPlace.Add(engine::Program(), [] { GiftStatus::ResetRoomGiftGainedCount(); }); });

void GiftGainedTracker::OnEnabled() {
  // Hidden first, so a count of zero leaves no old badge standing.
  if (container) container->SetActive(false);
  TryToShowGainedGifts();
}

void GiftGainedTracker::TryToShowGainedGifts() {
  const int count = GiftStatus::GetGiftGainedCount(room);
  if (count <= 0) return;
  if (container) container->SetActive(true);
  if (giftCountText) giftCountText->Set(std::to_string(count));
}
