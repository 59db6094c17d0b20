// The half of GiftBoxProgressHandler that looks after the boxes on the floor.

#include <cmath>

#include "game/core/panels/buttons_controller.h"
#include "game/core/save/data_manager.h"
#include "game/core/save_groups.h"
#include "game/core/session/scenes_management.h"
#include "game/core/sound/sounds_controller.h"
#include "game/economy/gift_box_progress_handler.h"

namespace {

// Birthday boxes share spawnIndex with those on the line, which count from 1. Starting at 1000
// keeps the two ranges apart while the line has fewer than 1000 places.
constexpr int kFirstBirthdayPlace = 1000;
constexpr float kCircleStep = -0.74162954f;  // radians; never comes back to the same place

// Null while there is no controller or no button, so callers have to check it.
Object* WardrobeButton() { return ButtonsController::instance ? ButtonsController::instance->dressUpButton.get() : nullptr; }

template <class Record, class Box>
void Take(const std::string& key, std::vector<std::shared_ptr<Box>>& boxes) {
  // A record that doesn't exist counts as an empty one. Boxes are appended and held by shared
  // pointers, because the box on the floor and the list must speak of the same one: a place chosen
  // later has to reach the next save.
  for (const Box& box : DataManager::LoadData<Record>(key).value_or(Record()).giftBoxes) boxes.push_back(std::make_shared<Box>(box));
}
template <class Record, class Box>
void Save(const std::string& key, const std::vector<std::shared_ptr<Box>>& boxes) {
  Record record;
  // Writes the boxes by value; the stored record is replaced as a whole, so boxes no longer in the
  // list are gone from it too.
  for (const auto& box : boxes) record.giftBoxes.push_back(*box);
  DataManager::SaveData(key, record);
}

}  // namespace

// --- records ------------------------------------------------------------------------------------

void GiftBoxProgressHandler::LoadFloorBoxes() {
  Take<CoinGiftBoxes>(Format("{0}_gained_coin_gift_boxes", EnumName(room)), coinGiftBoxes_);
  Take<ClothesGiftBoxes>(Format("{0}_gained_clothes_gift_boxes", EnumName(room)), clothesGiftBoxes_);
  SaveGroups::Add(*this, SaveGroup::GiftBoxes, [this] { SaveCoinGiftBoxesData(), SaveClothesGiftBoxesData(); });
}
void GiftBoxProgressHandler::SaveCoinGiftBoxesData() {
  // Before initialization the list doesn't yet hold what was stored, and saving it would overwrite
  // the record with too little.
  if (initialized_) Save<CoinGiftBoxes>(Format("{0}_gained_coin_gift_boxes", EnumName(room)), coinGiftBoxes_);
}
void GiftBoxProgressHandler::SaveClothesGiftBoxesData() {
  if (initialized_) Save<ClothesGiftBoxes>(Format("{0}_gained_clothes_gift_boxes", EnumName(room)), clothesGiftBoxes_);
}
void GiftBoxProgressHandler::OnFloorGiftUnboxed(const DynamicGiftBox& box) {
  // Compared by address, not by content, since two boxes may well hold the same values. The caller
  // doesn't say which kind it is, so both lists are searched.
  std::erase_if(coinGiftBoxes_, [&](auto& one) { return one.get() == &box; });
  std::erase_if(clothesGiftBoxes_, [&](auto& one) { return one.get() == &box; });
}

// --- placing ------------------------------------------------------------------------------------

// Those gained elsewhere wait in the record until the room is there.
void GiftBoxProgressHandler::GenerateAndSpawnGiftBoxes() {
  if (!ScenesManagement::IsRoomScene()) return;
  for (const auto& box : coinGiftBoxes_) GenerateAndSpawn(coinGiftBoxEntityPrefab, box);
  for (const auto& box : clothesGiftBoxes_) GenerateAndSpawn(clothesGiftBoxEntityPrefab, box);
}

DynamicGiftBoxEntity* GiftBoxProgressHandler::MakeFloorBox(const std::string& prefab, const FloorBox& box) {
  Object* made = prefab.empty() ? nullptr : engine::Templates::Make(prefab);
  auto* entity = made ? made->GetInChildren<DynamicGiftBoxEntity>() : nullptr;
  // Nothing is added to spawnedGiftBoxes_ when there is no prefab or it has no entity; callers
  // must expect null.
  if (!entity) return nullptr;
  // Added at the end, which lets PrepareBirthdayGiftBox hand out the last index as the box's
  // number.
  spawnedGiftBoxes_.emplace_back(entity);
  entity->Show(box);
  return entity;
}

void GiftBoxProgressHandler::GenerateAndSpawn(const std::string& prefab, const FloorBox& box) {
  DynamicGiftBoxEntity* entity = MakeFloorBox(prefab, box);
  if (!entity) return;
  // Place and look are chosen once and kept in the box, so on a later visit it stands where it
  // stood and looks the same.
  if (!box->hasBeenGenerated) {
    int index = 0;
    const Vec3 place = GetRandomSpawnPosition(index);
    box->SetToGenerated(place, entity->ChooseLook(), index);
  }
  entity->SpawnAlreadyGenerated();
  entity->AssignToArrowHint();
}

void GiftBoxProgressHandler::SpawnClothesGiftBox() {
  // Goes into the list before anything is spawned, so the gift is kept even if no entity can be
  // made for it now.
  clothesGiftBoxes_.push_back(std::make_shared<ClothesGiftBox>());
  GenerateAndSpawn(clothesGiftBoxEntityPrefab, clothesGiftBoxes_.back());
}

std::vector<int> GiftBoxProgressHandler::TakenPlaces() const {
  std::vector<int> taken;
  for (const auto& box : coinGiftBoxes_) taken.push_back(box->spawnIndex);
  for (const auto& box : clothesGiftBoxes_) taken.push_back(box->spawnIndex);
  return taken;
}

// The middle of the line first, then a step to the left, to the right, two to the left ...
Vec3 GiftBoxProgressHandler::GetRandomSpawnPosition(int& spawnIndex) const {
  const std::vector<int> taken = TakenPlaces();
  // How many places fit on the line. With a distance of 0.25 there are 4, at 0.5, 0.25, 0.75 and 0
  // of its length. The distance must not be zero.
  const int places = static_cast<int>(1 / dynamicGiftBoxSpawnDistance);
  // Used only when no place is free: the box then lands anywhere on the line with index -1, which
  // blocks no place for others.
  float along = Random::Value();
  spawnIndex = -1;
  for (int place = 1; place <= places && spawnIndex == -1; ++place) {
    if (std::find(taken.begin(), taken.end(), place) != taken.end()) continue;
    spawnIndex = place;
    // Whole division pairs the places: 2 and 3 are both one step from the middle, 4 and 5 both
    // two, with the even ones to the left.
    const auto steps = static_cast<float>(place / 2);
    along = 0.5f + (place % 2 == 0 ? -steps : steps) * dynamicGiftBoxSpawnDistance;
  }
  // The curve adds depth to the straight line between the two ends, so the row can be bent.
  return Lerp(spawnPosStart, spawnPosEnd, Clamp01(along)) + Vec3(0, 0, dynamicGiftBoxSpawnAreaCurve.At(along));
}

// --- birthdays ----------------------------------------------------------------------------------

Vec3 GiftBoxProgressHandler::GetRandomBirthdayBoxSpawnPosition(int& spawnIndex) const {
  const std::vector<int> taken = TakenPlaces();
  // The lowest free number from 1000 up, so the place of an opened box is used again.
  spawnIndex = kFirstBirthdayPlace;
  while (std::find(taken.begin(), taken.end(), spawnIndex) != taken.end()) ++spawnIndex;
  // Neighbouring numbers lie about 42.5 degrees apart. Eight steps make some 340 degrees, so the
  // ninth box comes down about 20 degrees beside the first and not on top of it.
  const float angle = static_cast<float>(spawnIndex) * kCircleStep;
  return {birthdayBoxSpawnPos.x + maxGiftCircleRadius * std::cos(angle), 0, birthdayBoxSpawnPos.z + maxGiftCircleRadius * std::sin(angle)};
}

int GiftBoxProgressHandler::PrepareBirthdayGiftBox(int coinAmount) {
  Initialize();
  coinGiftBoxes_.push_back(std::make_shared<CoinGiftBox>());
  CoinGiftBox& box = *coinGiftBoxes_.back();
  box.coinAmount = coinAmount;
  int index = 0;
  const Vec3 place = GetRandomBirthdayBoxSpawnPosition(index);
  DynamicGiftBoxEntity* entity = MakeFloorBox(coinGiftBoxEntityPrefab, coinGiftBoxes_.back());
  // The coins stay in the list even without an entity, and PlaceBirthdayGiftBox ignores the -1.
  if (!entity) return -1;
  box.SetToGenerated(place, entity->ChooseLook(), index);
  // Only the object is lifted to where the drop begins; the box keeps its place on the floor,
  // which is where PlaceBirthdayGiftBox takes it.
  entity->object().SetPosition(place + GIFT_BOX_DROP_OFFSET);
  return static_cast<int>(spawnedGiftBoxes_.size()) - 1;
}

void GiftBoxProgressHandler::PlaceBirthdayGiftBox(int giftBoxSpawnIndex, bool animateDrop) {
  if (giftBoxSpawnIndex < 0 || giftBoxSpawnIndex >= static_cast<int>(spawnedGiftBoxes_.size())) return;
  DynamicGiftBoxEntity* box = spawnedGiftBoxes_[static_cast<std::size_t>(giftBoxSpawnIndex)].get();
  if (!box) return;
  box->object().SetActive(true);  // the others are hidden while the party goes on
  if (animateDrop) {
    // InCubic gathers speed towards the end, like something falling; the bounce starts when the
    // floor is reached.
    Tweens::Move(box->object(), box->GetBox()->pos, GIFT_BOX_DROP_DURATION).SetEase(Ease::InCubic).OnComplete([this, box] { Land(*box); });
    return;
  }
  box->object().SetPosition(box->GetBox()->pos);
  box->AssignToArrowHint();
}

void GiftBoxProgressHandler::Land(DynamicGiftBoxEntity& box) {
  Object& object = box.object();
  // A duration, despite its name. The first three turns take 2/3, 1 and 1/3 of it, twice the
  // bounce duration together, and the last 0.05 seconds set the box upright.
  const float tilt = GIFT_BOX_BOUNCE_DURATION;
  const auto turn = [&object](float degrees, float seconds, Ease ease) {
    return Tweens::RotateLocal(object, {0, 0, degrees}, seconds).SetEase(ease);
  };
  // Nested because each turn may start only when the one before has ended. The callbacks hold
  // copies of turn and tilt, as they run after Land has returned.
  turn(8, tilt / 1.5f, Ease::OutCubic).OnComplete([turn, tilt] {
    turn(-10, tilt, Ease::Linear).OnComplete([turn, tilt] {
      turn(3, tilt / 3, Ease::InCubic).OnComplete([turn] { turn(0, 0.05f, Ease::InCubic); });
    });
  });
  Tweens::Move(object, box.GetBox()->pos + GIFT_BOX_BOUNCE_OFFSET, GIFT_BOX_BOUNCE_DURATION)
      .SetEase(Ease::InOutQuart)
      .SetPingPong(2)
      .OnComplete([&box] { box.AssignToArrowHint(); });
}

void GiftBoxProgressHandler::SetGiftsTo(bool state) {
  for (const Ref<DynamicGiftBoxEntity>& box : spawnedGiftBoxes_)
    if (box) box->object().SetActive(state);
}

// --- clothes fly to the wardrobe's button --------------------------------------------------------

void GiftBoxProgressHandler::AnimateClothesGiftUnbox(const Asset<Sprite>& sprite, float spriteScale, Vec3 spawnPos) {
  Object* made = clothesGiftPrefab.empty() ? nullptr : engine::Templates::Make(clothesGiftPrefab);
  ClothesGift* gift = made ? made->GetInChildren<ClothesGift>() : nullptr;
  if (!gift) return;
  made->SetPosition(spawnPos + Vec3(0, 0, 0.15f));
  gift->Initialize(sprite, spriteScale);
  // The prefab's own size is noted before it is set to zero, since it is what the gift grows back
  // to.
  const Vec3 size = made->LocalScale();
  made->SetLocalScale(Vec3(0));
  Tweens::Scale(*made, size, 0.35f);
  const float floor = made->LocalPosition().y;
  // Up by 1 in 0.3 seconds, down to half of that in another 0.3, then a rest of 0.2: the flight
  // begins 0.8 seconds after the gift appears.
  Tweens::MoveLocalY(*made, floor + 1, 0.3f).SetEase(Ease::OutQuad).OnComplete([this, made, gift, floor] {
    Tweens::MoveLocalY(*made, floor + 0.5f, 0.3f).SetEase(Ease::InOutQuad).OnComplete([this, gift] {
      Tweens::Call(*gift, 0.2f, [this, gift] { FlyToWardrobe(*gift); });
    });
  });
}

void GiftBoxProgressHandler::FlyToWardrobe(ClothesGift& gift) {
  gift.EnableEffects();
  Sounds::SoundsController::Play("VQ-findMissing-fruit-fly");
  const Vec3 start = gift.object().Position();
  // Shared, because the flag must outlast single calls of the update below and be the same one in
  // any copy of it.
  const auto shrinks = std::make_shared<bool>(false);
  Tweens::Value(gift, 0.0f, 1.0f, 1, [this, &gift, start, shrinks](float part) {
    // Looked up anew on each update, so the gift follows a button that moves. Without a button the
    // target is the start, and only the curve moves the gift.
    const Object* button = WardrobeButton();
    const Vec3 target = button ? Camera::Main()->ScreenToWorld(Vec2(button->Position()), clothesFlyZAxis) : start;
    gift.object().SetPosition(Lerp(start, target, Clamp01(part)) + Vec3(clothesFlyCurve.At(part), 0, 0));
    // Shrinking begins once, at 93 percent of the one-second flight, and takes 0.15 seconds. The
    // gift is thus destroyed about 0.08 seconds after it arrives, not in mid-flight.
    if (part < 0.93f || std::exchange(*shrinks, true)) return;
    Tweens::Scale(gift.object(), Vec3(0), 0.15f).OnComplete([&gift] {
      Sounds::SoundsController::Play("VQ-findMissing-click-item-correct");
      gift.object().Destroy();
    });
  }).OnComplete([this] {
    ScaleOnceDressupBtn();
    TryToShowDressupNotification();
    if (Object* button = WardrobeButton(); button && !clothesGainedParticles.empty())
      engine::Templates::Make(clothesGainedParticles, button);
  });
}

void GiftBoxProgressHandler::TryToShowDressupNotification() {
  const Object* button = WardrobeButton();
  if (auto* badge = button ? button->GetInChildren<DressupButtonNotification>(true) : nullptr) badge->ShowNotificationIfAvailable();
}

void GiftBoxProgressHandler::ScaleOnceDressupBtn() {
  Object* button = WardrobeButton();
  // A second gift may arrive while the button still swells. Measured then, rest would be too
  // large, say 1.15 times the true size, and the button would stay that big.
  if (!button || Tweens::IsRunning(*button)) return;
  const Vec3 rest = button->LocalScale();
  Tweens::Scale(*button, rest * 1.3f, 0.2f).OnComplete([button, rest] { Tweens::Scale(*button, rest, 0.2f); });
}
