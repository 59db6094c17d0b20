/*
 * Each change of the balance plays the cheer once on track 0, with the looping idle queued behind
 * it, unless the pet is inactive.
 */
#include "game/economy/coin_cheer.h"

#include "game/core/room_contract.h"

REGISTER_COMPONENT(CoinCheer).Check([](auto& pet, auto& context) {
  for (const std::string& name : {pet.cheer, pet.idle}) engine::CheckAnimation(pet, name, context);
});

void CoinCheer::OnCreated() {
  RoomContract::onBalanceChanged.Add(*this, [this] {
    auto* pet = Get<engine::InterfaceSkeleton>();
    if (!pet || !object().IsActiveInHierarchy()) return;
    pet->State().Set(0, cheer, false);
    pet->State().Queue(0, idle, true);
  });
}
