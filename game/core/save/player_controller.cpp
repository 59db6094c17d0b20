/*
 * Holds the loaded profile and carries out each purchase and gain of coins. The profile changes at
 * once, then notifications and listeners hear of the new balance, while the shown amount counts
 * towards it over the following frames. What can be bought therefore depends on the profile, not
 * on the number on screen. DataHandler has to exist before this component, as the profile is
 * loaded through it.
 */
#include "game/core/save/player_controller.h"

#include "game/core/panels/notification.h"
#include "game/core/room_contract.h"
#include "game/core/save/data_handler.h"
#include "game/core/session/new_content_panel.h"
#include "game/core/sound/haptic_feedback_controller.h"
#include "game/core/sound/sounds_controller.h"
#include "game/core/stats.h"

REGISTER_COMPONENT(PlayerController).Priority(-50);  // before pets and activities, after NewContentPanel

// Only an update's first start tells who is new: later these players have finished the lesson, too, and still get to know new buttons.
static void GreetAfterUpdate(NewContentPanel& news) {
  const bool finishedTutorial = SavedStats::GetStat(Stats::FINISHED_TUTORIAL_EVENT_SENT) != 0;
  PlayerController::player->SetNewPlayer(!finishedTutorial);
  if (finishedTutorial) news.Show();
  else news.Disable();
}

void PlayerController::OnCreated() {
  if (!Claim()) return;
  player = DataHandler::instance->LoadPlayerData();
  // Has to come before any question about map objects, because lookups search only the newer list.
  player->TryTransferringData();
  // Needs the loaded profile, since the greeting writes the new-player flag into it; once the
  // panel was closed, the saved flag stands.
  if (NewContentPanel::instance && !NewContentPanel::instance->WasClosed()) GreetAfterUpdate(*NewContentPanel::instance);
  secondsSinceLastSave = GetPassedTimeSinceLastSave();
  ShowMoney(player->GetMoney());
  RoomContract::onPrepareRegistries();
}

void PlayerController::OnFirstRun() { UpdateNotifications(); }

bool PlayerController::PerformPurchase(const Purchases::Purchasable& item) {
  // An owned item is refused quietly, before the price is looked at, so it can't be paid twice.
  if (ItemPurchased(item)) return false;
  const int price = item.GetPrice();
  if (player->GetMoney() < price) return ShowNotEnoughMoney(), false;
  // The name is added before Pay, because Pay signals the new balance and whoever looks again must
  // already find the item owned.
  player->AddPurchasedItem(item.GetName());
  Pay(price);
  return true;
}

bool PlayerController::PerformPurchase(int price) {
  if (player->GetMoney() < price) return ShowNotEnoughMoney(), false;
  Pay(price);
  return true;
}

void PlayerController::Pay(int price) {
  // Taken before the coins leave, as the count starts here: with 120 coins and a price of 50, the
  // text runs from 120 down to 70 within a second.
  previousMoneyAmount_ = static_cast<float>(player->GetMoney());
  player->DecreaseMoneyBy(price);
  UpdateNotifications();
  StartRoutine(CountMoney(player->GetMoney(), 1));
  RoomContract::onBalanceChanged();
  Sounds::SoundsController::Play("VQ-ui-purchase");
  HapticFeedbackController::Pulse(HapticDuration::Medium);
}

void PlayerController::ShowNotEnoughMoney() {
  Sounds::SoundsController::Play("VQ-ui-not-enough-money");
  HapticFeedbackController::Pulse(HapticDuration::Heavy);
  if (moneyTextAnimator) moneyTextAnimator->SetTrigger("Play");
}

bool PlayerController::CanPurchase(const Purchases::Purchasable& item) const {
  if (ItemPurchased(item)) return false;
  return item.priceType != Purchases::Purchasable::PriceType::Coins || player->GetMoney() >= item.GetPrice();
}

// Some names were once stored with a capital letter.
bool PlayerController::ItemPurchased(const std::string& name) const {
  // Works in one direction: asking for "husky" also finds "Husky", but asking for "Husky" does not
  // find "husky".
  const std::string upper = engine::ToUpperFirst(name);
  const auto& owned = player->GetPurchasedItems();
  return std::any_of(owned.begin(), owned.end(), [&](const std::string& one) { return one == name || one == upper; });
}

void PlayerController::PerformMoneyAddition(int coins) {
  previousMoneyAmount_ = static_cast<float>(player->GetMoney());
  player->IncreaseMoneyBy(coins);
  UpdateNotifications();
  StartRoutine(CountMoney(player->GetMoney(), 1));
  RoomContract::onBalanceChanged();
}

void PlayerController::IncreaseMoney(int coins, float increaseTime, bool updateUI) {
  previousMoneyAmount_ = static_cast<float>(player->GetMoney());
  player->IncreaseMoneyBy(coins);
  UpdateNotifications();
  RoomContract::onBalanceChanged();
  // The balance has already changed; only the text waits half a second. The target is read when
  // the wait ends, so coins that came or went meanwhile are included.
  if (playerMoneyTextField && updateUI)
    Tweens::Call(*this, 0.5f, [this, increaseTime] { StartRoutine(CountMoney(player->GetMoney(), increaseTime)); });
}

// Several of these may run at once: they share the shown amount, and each ends on the real balance.
Routine PlayerController::CountMoney(int target, float duration) {
  // The start is fixed when the routine begins. From 100 to 200 in one second, the text shows 125
  // after a quarter; Clamp01 keeps a long last frame from overshooting, and a duration of 0 skips
  // the loop and its division.
  const float start = previousMoneyAmount_;
  for (float passed = 0; passed < duration;) {
    passed += Time::Delta();
    previousMoneyAmount_ = Lerp(start, static_cast<float>(target), Clamp01(passed / duration));
    ShowMoney(static_cast<int>(previousMoneyAmount_));
    co_await engine::EndOfFrame();
  }
  ShowMoney(player->GetMoney());
}

void PlayerController::ShowMoney(int amount) {
  // The field is tested first, so shownMoney_ remembers only amounts that were really shown.
  // Counting calls this every frame, and the text is set only when the whole number changes.
  if (playerMoneyTextField && std::exchange(shownMoney_, amount) != amount) playerMoneyTextField->Set(std::to_string(amount));
}

void PlayerController::UpdateNotifications() {
  for (const Ref<Notification>& one : purchasableNotifications)
    if (one) one->SetupPurchasables(player->GetMoney());
}

bool PlayerController::IsRoomBuilt(Decor::DataHandling::RoomType room) const {
  using Decor::DataHandling::RoomType;
  switch (room) {
    case RoomType::MainMap:
    // The map and the dogs' room are there from the start, whatever the profile says about
    // building.
    case RoomType::DogsRoom: return true;
    case RoomType::CatsRoom: return IsMapObjectBuilt(MapObjectEnum::CatsRoom);
    case RoomType::BunniesRoom: return IsMapObjectBuilt(MapObjectEnum::BunniesRoom);
  }
  return false;
}

// The map's date is kept in the stats, not in the profile; before the first one is stored, 0
// seconds count as passed.
int PlayerController::GetPassedTimeSinceLastMapSave() const { return SecondsSince(SavedStats::GetStringStat(MAP_SAVE_DATE_KEY, "")); }
void PlayerController::SetMapSaveDate() { SavedStats::SetStringStat(MAP_SAVE_DATE_KEY, SaveDateText(DateTime::NowLocal())); }
