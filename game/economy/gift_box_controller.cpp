/*
 * At its first run the controller loads the names of appeared and opened gifts, moves entries of
 * giftBoxes until they agree with those names, and shows what the reached levels bring. After
 * that, each onLevelUp of the room's progress handler leads back to PrepareGifts. The level
 * belongs to that handler; currentLevel_ is a working copy, read again whenever gifts are
 * prepared. Gifts are known by name in the saves, so a renamed gift counts as one that has not
 * appeared.
 */
#include "game/economy/gift_box_controller.h"

#include "game/core/ground/nav_mesh_controller.h"
#include "game/core/log.h"
#include "game/core/room_contract.h"
#include "game/core/save/data_manager.h"
#include "game/core/save/saved_stats.h"
#include "game/core/save_groups.h"
#include "game/core/stats.h"
#include "game/core/view/camera_movement_controller.h"
#include "game/economy/gift_box_progress_handler.h"
#include "game/economy/gift_status.h"
#include "game/things/decor_data.h"

REGISTER_COMPONENT(GiftBoxController)
    .Check([](auto& controller, auto& context) { controller.CheckLevels(context); })
    .Priority(-40);  // after GiftBoxProgressHandler, before the pets and the things in the boxes

using Decor::DataHandling::RoomType;

// The answer comes from the saves and needs no living controller. A place outside the four that
// are loaded gets an empty list.
AT_START(BeforeFirstScene, [] {
  DecorData::openedGifts.Answer(engine::Program(), [](RoomType place) { return GiftBoxController::GetOpenedGiftsDict()[place]; });
});

namespace {

// Both reorderings call themselves after a move; this bounds them when boxes keep displacing each
// other.
constexpr int kMostReorderings = 1000;

bool Contains(const std::vector<std::string>& names, const std::string& name) {
  return std::find(names.begin(), names.end(), name) != names.end();
}
void AddOnce(std::vector<std::string>& names, const std::string& name) {
  if (!Contains(names, name)) names.push_back(name);
}

}  // namespace

void GiftBoxController::OnCreated() {
  // An instance that fails to claim its place registers nothing, so it does not write over the
  // room's records.
  if (!Claim()) return;
  SaveGroups::Add(*this, SaveGroup::GiftBoxes, [this] { SaveData(); });
  RoomContract::onUnboxAvailableGifts.Add(*this, [this] { UnboxAvailableGifts(); });
}

GiftBoxProgressHandler* GiftBoxController::Progress() const {
  GiftBoxProgressHandler* handler = GiftBoxProgressHandler::instance.get();
  // The handler of another room counts as none. Callers then keep the level they have, which is 0
  // from the start, and no level is reached.
  return handler && handler->GetRoomsEnum() == room ? handler : nullptr;
}

void GiftBoxController::InitializeOnStart() {
  if (std::exchange(initializedOnStart_, true)) return;
  openedGifts_ = DataManager::LoadData<OpenedGifts>(EnumName(room) + OPENED_GIFTS_SUFFIX).value_or(OpenedGifts());
  spawnedGifts_ = DataManager::LoadData<SpawnedGifts>(EnumName(room) + SPAWNED_GIFTS_SUFFIX).value_or(SpawnedGifts());
  // Whatever was opened must also have appeared. Both reorderings look at the appeared names
  // alone, so the opened ones are added before they run.
  for (const std::string& name : openedGifts_.openedItems) AssignSpawnedItem(name);
  if (GiftBoxProgressHandler* progress = Progress()) {
    currentLevel_ = progress->GetCurrentLevel();
    progress->onLevelUp.Add(*this, [this](int) { PrepareGifts(); });
  }
  reorderIterations_ = 0;
  ReorderOpenedGiftBoxes();
  // A level beyond the end of the list would make MoveToCurrentLevel insert outside it. With 12
  // boxes, level 15 becomes 12 here.
  currentLevel_ = std::min(currentLevel_, static_cast<int>(giftBoxes.size()));
  reorderIterations_ = 0;
  ReorderNewGiftBoxes();
  PrepareGifts();
}

void GiftBoxController::CheckLevels(engine::ReadContext& context) const {
  std::map<const GiftItem*, int> levels;
  for (const GiftBox& box : giftBoxes)
    for (const Ref<GiftItem>& gift : box.rewardObjects) ++levels[gift.get()];
  context.where = {"giftBoxes"};
  // The map yields 0 for a gift that no box mentions, so missing and repeated gifts are found by
  // the same test.
  for (const GiftItem* gift : object().Scene().GetAll<GiftItem>(true))
    if (const int count = levels[gift]; count != 1)
      context.Problem(Format(count == 0 ? "no level brings the gift \"{0}\"" : "the gift \"{0}\" comes {1} times", gift->Name(), count));
  for (const auto* progress : object().Scene().GetAll<GiftBoxProgressHandler>(true))  // a level without a price never comes
    if (const int levels = static_cast<int>(giftBoxes.size()); progress->room == room && progress->GetMaxLevel() != levels)
      context.Problem(Format("{0} levels, but xpNeededForLevel has a price for {1}", levels, progress->GetMaxLevel()));
}

// --- the records --------------------------------------------------------------------------------

void GiftBoxController::SaveData() {
  // Until the records are loaded both lists are empty, and saving them would wipe what the player
  // has.
  if (!initializedOnStart_) return;
  DataManager::SaveData(EnumName(room) + OPENED_GIFTS_SUFFIX, openedGifts_);
  DataManager::SaveData(EnumName(room) + SPAWNED_GIFTS_SUFFIX, spawnedGifts_);
}
bool GiftBoxController::WasGiftboxOpened(const std::string& itemName) const { return Contains(openedGifts_.openedItems, itemName); }
bool GiftBoxController::WasSpawned(const std::string& itemName) const { return Contains(spawnedGifts_.spawnedItems, itemName); }
void GiftBoxController::AssignOpenedItem(const std::string& itemName) { AddOnce(openedGifts_.openedItems, itemName); }
void GiftBoxController::AssignSpawnedItem(const std::string& itemName) { AddOnce(spawnedGifts_.spawnedItems, itemName); }

std::map<RoomType, std::vector<std::string>> GiftBoxController::GetOpenedGiftsDict() {
  std::map<RoomType, std::vector<std::string>> all;
  for (const RoomType place : {RoomType::MainMap, RoomType::DogsRoom, RoomType::CatsRoom, RoomType::BunniesRoom})
    all[place] = DataManager::LoadData<OpenedGifts>(EnumName(place) + OPENED_GIFTS_SUFFIX).value_or(OpenedGifts()).openedItems;
  return all;
}

// --- showing ------------------------------------------------------------------------------------

void GiftBoxController::PrepareGifts() {
  // The handler may have moved on since the last call, by a level-up or by SetLevel during the
  // reordering.
  if (GiftBoxProgressHandler* progress = Progress()) currentLevel_ = progress->GetCurrentLevel();
  int reachedClothes = 0;
  for (std::size_t i = 0; i < giftBoxes.size(); ++i) {
    const int level = static_cast<int>(i) + 1;
    const GiftBox box = giftBoxes[i];
    // Clothes boxes are interchangeable, so they are counted and not shown one by one. With
    // clothes at levels 2, 4 and 7, level 5 counts 2.
    if (box.isClothes) reachedClothes += level <= currentLevel_;
    else ShowGifts(box, level <= currentLevel_);
  }
  SpawnMissingClothes(reachedClothes);
  // At level 0 the subtraction wraps to the largest value, which the size test below turns away.
  const auto newest = static_cast<std::size_t>(currentLevel_) - 1;
  if (newest < giftBoxes.size() && GiftStatus::HasRoomNewGifts(room)) ShowNewLevel(giftBoxes[newest]);
  // Comes last, so that the walkable ground is worked out with the shown gifts in place.
  if (NavMeshController::instance) NavMeshController::instance->RebakeSurfaces();
}

// What was opened once stays, wherever its level has moved.
void GiftBoxController::ShowGifts(const GiftBox& box, bool reached) {
  for (const Ref<GiftItem>& gift : box.rewardObjects) {
    if (!gift) continue;
    const bool wasOpened = WasGiftboxOpened(gift->Name());
    if (!reached && !wasOpened) {
      gift->DisableGiftbox();
      continue;
    }
    gift->Appear();
    // PrepareGifts runs again after each level-up; gifts already out of their boxes are left as
    // they are.
    if (gift->IsUnboxed()) continue;
    if (wasOpened) gift->Unhide(true);
    else SpawnNewGiftbox(*gift);
  }
}

// The level was gained elsewhere: the view opens on what it brought, and not where a pet comes back from its little game.
void GiftBoxController::ShowNewLevel(const GiftBox& box) {
  // The mark is cleared even if there turns out to be nothing to look at, so it does not come back
  // at the next level-up.
  GiftStatus::ResetRoomNewGiftStatus(room);
  const GiftBoxProgressHandler* progress = Progress();
  const GiftItem* gift = box.rewardObjects.empty() ? nullptr : box.rewardObjects.front().get();
  if (!gift && !(box.isClothes && progress)) return;
  const float x = gift ? gift->object().Position().x : (progress->spawnPosStart.x + progress->spawnPosEnd.x) / 2;  // the floor's middle
  Tweens::Call(*this, 0, [x] {  // the pets come after this
    if (auto* view = CameraMovementController::instance.get()) view->UpdateHorizontalPosition(x);
  });
}

void GiftBoxController::SpawnMissingClothes(int reached) {
  const std::string key = EnumName(room) + "_" + Stats::SPAWNED_CLOTHES_GIFT_BOXES;
  GiftBoxProgressHandler* progress = Progress();
  // The stat counts the clothes boxes handed out so far, and the difference is made up: 3 reached
  // and 1 spawned bring 2 more. It is written after each box, so a box is not handed out twice.
  // Without a handler nothing is counted, and the boxes remain due.
  for (int spawned = SavedStats::GetStat(key); progress && spawned < reached; ++spawned) {
    progress->SpawnClothesGiftBox();
    SavedStats::SetStat(key, spawned + 1);
  }
}

void GiftBoxController::SpawnNewGiftbox(GiftItem& gift) {
  AssignSpawnedItem(gift.Name());
  gift.OnNonOpenedGiftAppear();
}

void GiftBoxController::UnboxAvailableGifts() {
  for (std::size_t i = 0; i < giftBoxes.size(); ++i)
    for (const Ref<GiftItem>& gift : giftBoxes[i].rewardObjects) {
      if (!gift) continue;
      const bool reached = static_cast<int>(i) < currentLevel_;
      gift->object().SetActive(reached);
      if (reached) gift->Unbox(true);
    }
}

// --- when the lists have changed -----------------------------------------------------------------

void GiftBoxController::MoveToCurrentLevel(std::size_t index) {
  // A copy is needed, since erasing would leave a reference pointing at the neighbour. Afterwards
  // the box has index currentLevel_ - 1, so the level must be at least 1. At level 3, a box from
  // index 5 lands at 2, and those at 2 to 4 move up by one.
  const GiftBox box = giftBoxes[index];
  giftBoxes.erase(giftBoxes.begin() + static_cast<std::ptrdiff_t>(index));
  giftBoxes.insert(giftBoxes.begin() + currentLevel_ - 1, box);
}

// A gift that has appeared once stays within reach. Its box moves, and the search begins anew inside the running one.
void GiftBoxController::ReorderOpenedGiftBoxes() {
  const std::vector<std::string> appeared = spawnedGifts_.spawnedItems;
  for (const std::string& name : appeared)
    for (std::size_t i = 0; i < giftBoxes.size(); ++i) {
      const auto isIt = [&](const Ref<GiftItem>& gift) { return gift && gift->Name() == name; };
      for (auto times = std::ranges::count_if(giftBoxes[i].rewardObjects, isIt); times > 0; --times) {
        if (reorderIterations_ >= kMostReorderings) return;
        // The box belongs to the very next level, so raising the level by one is enough and the
        // list stays. currentLevel_ itself keeps its value, so several gifts in this box still
        // raise it once. SetLevel does not signal onLevelUp, so no gifts are prepared in the
        // middle of the search.
        if (static_cast<int>(i) == currentLevel_) {
          Log::MessageFormat(LogArea::LevellingSystem, "ONLY INCREASE CURRENT LEVEL");
          if (GiftBoxProgressHandler* progress = Progress()) progress->SetLevel(currentLevel_ + 1);
        } else if (static_cast<int>(i) > currentLevel_ && currentLevel_ > 0) {
          Log::MessageFormat(LogArea::LevellingSystem, "REORDER {0} FROM {1} TO {2}", name, static_cast<int>(i), currentLevel_ - 1);
          // Suppose level 3 and an appeared gift at index 5. Its box goes to index 2, and the one
          // from there now stands at 3. If that one has appeared too, the new search finds it at
          // currentLevel_ and raises the level to 4.
          MoveToCurrentLevel(i);
          ++reorderIterations_;
          ReorderOpenedGiftBoxes();
        }
      }
    }
}

// A reached box that never appeared, though later ones did, is new: it comes as the current level's gift.
void GiftBoxController::ReorderNewGiftBoxes() {
  int clothesSeen = 0;
  for (std::size_t i = 0; i < giftBoxes.size(); ++i) {
    // Boxes at or past the current level need no move, and without an appeared gift from here on
    // there is no sign that this one was passed over.
    if (static_cast<int>(i) >= currentLevel_ - 1 || reorderIterations_ >= kMostReorderings || !BoxesOpenedAfterLevel(i)) continue;
    if (MustMove(giftBoxes[i], clothesSeen)) {
      Log::MessageFormat(LogArea::LevellingSystem, "REORDER BOX FROM {0} TO {1}", static_cast<int>(i), currentLevel_ - 1);
      // The mark has to be set before the move, which copies it along; afterwards index i holds
      // another box. It also keeps the box from being moved a second time.
      giftBoxes[i].wasReordered = true;
      MoveToCurrentLevel(i);
      ReorderNewGiftBoxes();
    }
    ++reorderIterations_;
  }
}

bool GiftBoxController::MustMove(const GiftBox& box, int& clothesSeen) const {
  // Clothes have no names to look up, so their number decides: with 1 spawned, the second one seen
  // is new. The counter goes up before wasReordered is asked, so boxes already moved are counted
  // too.
  if (box.isClothes)
    return ++clothesSeen > SavedStats::GetStat(EnumName(room) + "_" + Stats::SPAWNED_CLOTHES_GIFT_BOXES) && !box.wasReordered;
  return !box.wasReordered &&
         std::any_of(box.rewardObjects.begin(), box.rewardObjects.end(), [this](auto& gift) { return gift && !WasSpawned(gift->Name()); });
}

// The search begins with the box at index itself, so a box of which just some gifts have appeared
// qualifies on its own.
bool GiftBoxController::BoxesOpenedAfterLevel(std::size_t index) const {
  return std::any_of(giftBoxes.begin() + static_cast<std::ptrdiff_t>(index), giftBoxes.end(), [this](const GiftBox& box) {
    return std::any_of(box.rewardObjects.begin(), box.rewardObjects.end(), [this](auto& gift) { return gift && WasSpawned(gift->Name()); });
  });
}
