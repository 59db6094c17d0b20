/*
 * Plays the opening of one parcel and gives what is in it. Unbox locks the calendar and starts
 * Perform, which brings the box to its place, waits until OpenParcel sets tapped_, calls Give and
 * starts a Fly routine for each present it can show, towards the place GoalOf picks. Items are
 * given at once, while coins are noted in owedCoins_ and paid by SettleCoins after the flights or
 * at a save, whichever comes first. The calendar is unlocked once the stage has faded.
 */
#include "game/economy/calendar/holiday_unboxing.h"

#include "game/core/panels/notification.h"
#include "game/core/save/player_controller.h"
#include "game/core/save/saved_stats.h"
#include "game/core/save_groups.h"
#include "game/core/session/scenes_management.h"
#include "game/core/sound/sounds_controller.h"
#include "game/core/stats.h"
#include "game/economy/calendar/holiday_pass_card.h"
#include "game/economy/calendar/holiday_pass_controller.h"
#include "game/economy/calendar/parcel_wrapping.h"
#include "game/economy/gift_box_progress_handler.h"
#include "game/things/decor_data_handler.h"
#include "kit/analytics/quill_pulse_events_manager.h"
#include "kit/core/saved_data.h"

using Decor::DataHandling::DecorDataHandler, Decor::DataHandling::RoomType;

namespace {

// Whatever stands for it here shows at once that the player has it.
void GiveItem(const std::string& name) {
  PlayerController::player->AddPurchasedItem(name);
  for (auto* entry : engine::Scenes::Active().GetAll<Purchases::Purchasable>(true))
    if (entry->GetName() == name) entry->OnSuccessfulPurchase(false);
}

RoomType RoomOf(Scenes scene) {
  return scene == Scenes::CatRoom ? RoomType::CatsRoom : scene == Scenes::BunnyRoom ? RoomType::BunniesRoom : RoomType::DogsRoom;
}
// Whatever is worn fits everybody, and nobody dresses up on the map: there it is for all rooms that can be entered.
std::vector<RoomType> OtherWardrobes() {
  // An empty list means here, so GoalOf picks a goal of this scene.
  if (ScenesManagement::IsRoomScene()) return {};  // the player stands beside one
  // The order matters: GoalOf sends the present towards the first room and puts badges on all of
  // them.
  std::vector<RoomType> rooms{RoomType::DogsRoom};
  if (PlayerController::instance->IsMapObjectBuilt(MapObjectEnum::CatsRoom)) rooms.push_back(RoomType::CatsRoom);
  if (PlayerController::instance->IsMapObjectBuilt(MapObjectEnum::BunniesRoom)) rooms.push_back(RoomType::BunniesRoom);
  return rooms;
}

}  // namespace

REGISTER_COMPONENT(HolidayUnboxing).Operation("OpenParcel", &HolidayUnboxing::OpenParcel);

void HolidayUnboxing::OnCreated() {
  // Coins still in flight are paid as part of the save, so that a card saved as claimed doesn't
  // lose them.
  SaveGroups::Add(*this, SaveGroup::BeforePets, [this] { SettleCoins(); });
}

void HolidayUnboxing::Unbox(HolidayPassCard& card) {
  HolidayPassController::instance->canCollect = false;
  HolidayPassController::instance->SetButtonsInteractable(false);
  object().SetActive(true);
  StartRoutine(Perform(Ref(&card)));
}

// --- the play -----------------------------------------------------------------------------------

Routine HolidayUnboxing::Perform(Ref<HolidayPassCard> card) {
  tapped_ = false;
  for (const auto& present : presents) present->object().SetActive(false);
  // Fly switches its goal on and leaves it on, so goals and ways are put away before the next
  // parcel.
  for (const Goal& goal : goals) goal.place->SetActive(false);
  for (const auto& way : ways) way->SetActive(false);
  overlay->alpha = sunrays->alpha = 0;
  Tweens::GroupAlpha(overlay->object(), 1, OVERLAY_FADE_DURATION);
  Tweens::GroupAlpha(sunrays->object(), 1, SUNRAY_FADE_DURATION);

  Object& box = giftBox->object();
  engine::Canvas::LayOutNow(box);
  // Read after the layout and before the box is moved to the door. Both tweens below end at these
  // values, so the next parcel finds the box as this one did.
  const Vec3 home = box.LocalPosition(), size = box.LocalScale();
  box.SetActive(true);
  if (card->parcel) box.SetPosition(card->parcel->Position());
  box.SetLocalScale(size * 0.4f);
  if (const auto* worn = card->parcel ? card->parcel->Get<ParcelWrapping>() : nullptr) {
    auto* wrapping = box.Get<ParcelWrapping>();
    wrapping->skins = worn->skins;
    wrapping->Wrap();
  }
  card->ShowOpened();
  giftBox->SetAnimation("00idle2", 0).SetLoop();
  Tweens::MoveLocal(box, home, GIFT_BOX_ANIMATION_DURATION).SetEase(Ease::OutQuad);
  Tweens::Scale(box, size, GIFT_BOX_ANIMATION_DURATION).SetEase(Ease::OutBack);
  co_await Seconds(GIFT_BOX_ANIMATION_DURATION);

  giftButton->SetActive(true);
  co_await Until([this] { return tapped_; });
  giftButton->SetActive(false);
  Tweens::GroupAlpha(sunrays->object(), 0, SUNRAY_FADE_DURATION);
  Sounds::SoundsController::PlayShot(HolidayPassCard::GIFT_COLLECT_SOUND);
  giftBox->SetAnimation("00activeOpening", 0);
  co_await Seconds(giftBox->GetAnimationDuration("00activeOpening"));

  // Until the tap nothing is given and the card still waits. Give has no pause in it, so presents
  // and claim happen in one step.
  const std::vector<Present> given = Give(*card);
  if (!burst.empty()) engine::Templates::Make(burst, &object());
  const float middle = static_cast<float>(given.size() - 1) / 2;
  // The row is centred: two presents stand at -260 and 260, three at -520, 0 and 520.
  for (std::size_t i = 0; i < std::min(given.size(), presents.size()); ++i)
    presents[i]->object().Rectangle()->SetPosition({(static_cast<float>(i) - middle) * PRESENTS_APART, 0});
  for (std::size_t i = 0; i < given.size(); ++i)
    if (Object* thing = Show(given[i], i)) engine::Routines::Start(*this, Fly(thing, GoalOf(given[i])));
  // Together 4.5 seconds, of which Fly takes 3.9. The flights run as routines of their own and
  // aren't awaited, so a change to Fly's timing must be made here too.
  co_await Seconds(SCALE_DELAY + TWEEN_ANIMATION_DURATION + FLY_ANIMATION_DELAY + TWEEN_ANIMATION_DURATION + UI_RESET_DELAY);

  SettleCoins();
  box.SetActive(false);
  card->ShowState(CardState::Claimed);
  Tweens::GroupAlpha(overlay->object(), 0, OVERLAY_FADE_DURATION);
  co_await Seconds(OVERLAY_FADE_DURATION);
  // Unlocked only after the fade, so that no new parcel starts on a stage about to be switched
  // off.
  HolidayPassController::instance->canCollect = true;
  HolidayPassController::instance->SetButtonsInteractable(true);
  object().SetActive(false);
}

// The pet has an object of its own outside the presents, and its parent is returned so that what
// surrounds it moves along. Null means that nothing flies, though the present has been given.
Object* HolidayUnboxing::Show(const Present& present, std::size_t place) {
  if (present.type == RewardType::Pet) return pet ? pet->object().Parent() : nullptr;
  if (place >= presents.size()) return nullptr;
  const auto& gift = presents[place];
  gift->Show(present.picture, present.amount);
  SetActive(gift->object().Find("Frame"), present.type == RewardType::Decor);  // a sample of a pale floor is hard to make out
  return &gift->object();
}

Routine HolidayUnboxing::Fly(Ref<Object> thing, Ref<Object> goal) {
  thing->SetActive(true);
  engine::Canvas::LayOutNow(*thing);
  // Put back at the end, because the same object serves later parcels and would otherwise stay
  // small and at the goal.
  const Vec3 home = thing->LocalPosition(), size = thing->LocalScale();
  thing->SetLocalScale(Vec3(0));
  Tweens::Scale(*thing, size, TWEEN_ANIMATION_DURATION).SetDelay(SCALE_DELAY).SetEase(Ease::OutBack);
  co_await Seconds(SCALE_DELAY + TWEEN_ANIMATION_DURATION + FLY_ANIMATION_DELAY);
  if (goal) {
    goal->SetActive(true);
    engine::Canvas::LayOutNow(*goal);  // it has no place before
    Tweens::Move(*thing, goal->Position(), TWEEN_ANIMATION_DURATION).SetEase(Ease::InQuad);
  }
  Tweens::Scale(*thing, size * 0.3f, TWEEN_ANIMATION_DURATION).SetEase(Ease::InQuad);
  co_await Seconds(TWEEN_ANIMATION_DURATION);
  thing->SetActive(false);
  thing->SetLocalPosition(home);
  thing->SetLocalScale(size);
}

// What is for other places lies behind the ways there, which wear badges from now on.
Object* HolidayUnboxing::GoalOf(const Present& present) const {
  // A present for another place flies to the way of its first room, while badges go to all its
  // rooms. Others go to the first goal of their type, or to the coin counter if none is listed.
  if (!present.places.empty() && !ScenesManagement::IsActiveScene(present.places.front())) {
    for (const RoomType place : present.places) NavigationButtonNotification::ShowNotification(place);
    return ways.at(static_cast<std::size_t>(present.places.front())).get();
  }
  for (const Goal& goal : goals)
    if (goal.rewardType == present.type) return goal.place.get();
  return coinCounter.get();
}

// --- presents -----------------------------------------------------------------------------------

std::vector<HolidayUnboxing::Present> HolidayUnboxing::Give(HolidayPassCard& card) {
  HolidayPassController& calendar = *HolidayPassController::instance;
  std::vector<Present> given;
  for (const PassReward& reward : calendar.GetPassReward(card)) given.push_back(GiveOne(reward));
  // Claimed only after the rewards, because GiveCoins counts this card among the waiting ones.
  // With ten waiting the coins are halved; claiming first would leave nine and pay in full.
  calendar.ClaimCard(card);
  QuillPulseEventsManager::SendCustomEvent("Advent Calendar", Format("Year {0}", DateTime::NowLocal().year), EnumName(card.cardType),
                                           Format("day_{0}_card_collected", calendar.GetCardIndex(card) + 1),
                                           static_cast<int>(Quillon::SavedData::total_play_time));
  return given;
}

// What the player has already is paid in coins.
HolidayUnboxing::Present HolidayUnboxing::GiveOne(const PassReward& reward) {
  PlayerController& player = *PlayerController::instance;
  // A case that can give its reward returns the present. One that can't breaks out of the switch
  // and ends in GiveCoins.
  switch (reward.rewardType) {
    case RewardType::Coins: break;
    case RewardType::Clothes: {
      if (!reward.clothesAttachment || player.ItemPurchased(reward.clothesAttachment.Name())) break;
      GiveItem(reward.clothesAttachment.Name());
      if (GiftBoxProgressHandler::instance) GiftBoxProgressHandler::instance->TryToShowDressupNotification();
      return {RewardType::Clothes, reward.clothesAttachment->GetThumbnail(), 0, OtherWardrobes()};
    }
    case RewardType::Confetti: {
      if (!giveConfetti) break;
      giveConfetti(reward.amount, reward.type);
      return {RewardType::Confetti, confettiSprites.at(static_cast<std::size_t>(reward.type)), reward.amount};
    }
    case RewardType::Decor: {
      const auto& looks = DecorDataHandler::instance;
      const auto* decor = looks ? looks->GetRandomLockedDecor() : nullptr;
      if (!decor) break;
      looks->UnlockTheme(*decor, Decor::Theme::Cash1);
      return {RewardType::Decor, (*decor)->GetItemThemeChangeData(Decor::Theme::Cash1).buttonImage, 0, {(*decor)->room}};
    }
    case RewardType::Pet: {
      const std::string breed = EnumName(reward.pet);
      if (player.ItemPurchased(breed)) break;
      // PetRewardIsOwned reads this at the next yearly reset.
      SavedStats::SetStat(breed + "_" + Stats::HATCH_CONFIRMED, 1);
      GiveItem(breed);
      DressPet(reward);
      return {RewardType::Pet, {}, 0, {RoomOf(reward.petRoom)}};
    }
  }
  return GiveCoins(reward);
}

// The skeleton follows the room and the skin the breed: a retriever wears "retrieverChild".
void HolidayUnboxing::DressPet(const PassReward& reward) {
  if (!pet) return;
  pet->skeleton = Asset<engine::SkeletonData>(reward.petRoom == Scenes::CatRoom     ? "cat"
                                              : reward.petRoom == Scenes::BunnyRoom ? "bunny"
                                                                                    : "dog");
  pet->skin = EnumName(reward.pet) + "Child";
}

// Who opens many at once gets half of what is in each.
HolidayUnboxing::Present HolidayUnboxing::GiveCoins(const PassReward& reward) {
  // For confetti the amount counts pieces, so it isn't taken as coins.
  int coins = reward.rewardType == RewardType::Confetti ? 0 : reward.amount;
  if (HolidayPassController::instance->GetWaitingCardsCount() >= WAITING_GIFT_COUNT) coins /= 2;
  // Filled in after the halving, so the usual sum is paid whole: with 12 cards waiting, 50 coins
  // become 25, but a pet with amount 0 still brings 500.
  if (coins == 0) coins = reward.rewardType == RewardType::Pet ? COINS_INSTEAD_OF_PET : COINS_INSTEAD_OF_CLOTHES_OR_DECOR;
  owedCoins_ += coins;
  return {RewardType::Coins, coinSprite, coins};
}

void HolidayUnboxing::SettleCoins() {
  // The sum is cleared before it is paid, so that the end of the play and a save can't both pay
  // the same coins.
  if (const int coins = std::exchange(owedCoins_, 0); coins && PlayerController::instance)
    PlayerController::instance->PerformMoneyAddition(coins);
}
