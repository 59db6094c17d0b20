/*
 * Experience enters through AddXp, may raise the level by one, and then goes to the gifts, the
 * bars and the saved stats. The handler loads itself on first use, so its level can be asked for
 * before its first run. The bars keep the level they have shown apart from the level reached, and
 * the last one shown is saved too; levels gained in other scenes can thus be played out on
 * arrival. In mini-games, a small controller wakes the handler of the room the player came from.
 */
#include "game/economy/gift_box_progress_handler.h"

#include "game/core/panels/button_on_click.h"
#include "game/core/panels/buttons_controller.h"
#include "game/core/room_contract.h"
#include "game/core/save/saved_stats.h"
#include "game/core/session/game_manager.h"
#include "game/core/session/scenes_management.h"
#include "game/core/sound/sounds_controller.h"
#include "game/core/stats.h"
#include "game/economy/gift_status.h"
#include "game/pets/room_pet_behaviour.h"
#include "kit/analytics/quill_pulse_events_manager.h"
#include "kit/core/saved_data.h"

REGISTER_COMPONENT(GiftProgressBar);
REGISTER_COMPONENT(GiftBoxProgressHandler).Priority(-45);
REGISTER_COMPONENT(GiftProgressHandlerController);

namespace {
constexpr const char* GIFT_BOX_LVL_SEEN = "gift_box_lvl_seen";  // the level that the room's bar has shown last
}

// --- the bar ------------------------------------------------------------------------------------

void GiftProgressBar::SetInitialValue(float part, bool isMaxLevel) {
  // At the highest level Part gives 0, so a full bar has to be asked for explicitly. ShowNumber
  // also marks the level as shown, and no level-up is played for it.
  if (fill) fill->fillAmount = isMaxLevel ? 1 : part;
  ShowNumber(level_);
}
void GiftProgressBar::UpdateValue(float part, bool isMaxLevel) {
  newValue_ = isMaxLevel ? 1 : part;
  // A hidden bar keeps just the latest target. Several gains before it is shown become one run,
  // though each new level still gets its own.
  shouldUpdate_ = !object().IsActiveInHierarchy();
  if (!shouldUpdate_) Run();
}
void GiftProgressBar::OnEnabled() {
  if (!std::exchange(shouldUpdate_, false)) return;
  Tweens::Call(*this, 1.2f, [this] {  // first one sees what there was
    // A new level is heard anyway.
    if (level_ <= shownLevel_) Sounds::SoundsController::PlayShot("VQ-ui-gift-bar-fill");
    Run();
  });
}
// Each level is a moment of its own: the bar runs full, then the next number comes.
void GiftProgressBar::Run() {
  if (!fill) return ShowNumber(level_);
  const auto run = [this](float from, float to) {
    return Tweens::Value(fill->object(), from, to, 0.5f, [this](float value) { fill->fillAmount = value; }).SetEase(Ease::OutQuad);
  };
  // The runs and the pause between two levels all hang on the fill's object, so cancelling there
  // clears the old sequence before a new one starts from wherever the bar stands.
  Tweens::Cancel(fill->object());
  if (level_ <= shownLevel_) return void(run(fill->fillAmount, newValue_));
  Sounds::SoundsController::PlayShot("VQ-ui-gift-bar-fill");
  // One round for each level not shown yet. From shown level 2 to level 4 the bar fills, shows 3,
  // rests half a second, fills again, shows 4 and then runs from empty to newValue_. The local run
  // is copied into the callback because it is needed after this method has returned.
  run(fill->fillAmount, 1).OnComplete([this, run] {
    ShowNumber(shownLevel_ + 1);
    Sounds::SoundsController::PlayShot("VQ-ui-gift-received");
    if (star) star->SetTrigger("Level");
    fill->fillAmount = 0;
    if (level_ > shownLevel_) Tweens::Call(fill->object(), 0.5f, [this] { Run(); });
    else run(0, newValue_);
  });
}
void GiftProgressBar::ShowNumber(int value) {
  shownLevel_ = value;
  if (level) level->Set(std::to_string(value));
}

// --- the room's progress ------------------------------------------------------------------------

void GiftBoxProgressHandler::OnCreated() {
  if (!Claim()) return;
  RoomContract::addXp.Answer(*this, [this](int value, bool box) { AddXp(value, box); });
  RoomContract::getCurrentLevel.Answer(*this, [this] { return GetCurrentLevel(); });
  RoomContract::setLevel.Answer(*this, [this](int level) { SetLevel(level); });
}
void GiftBoxProgressHandler::OnFirstRun() {
  // The level and the saved floor boxes have to be loaded before the bars and the boxes are shown.
  Initialize();
  ShowFirst();
  GenerateAndSpawnGiftBoxes();
}

// Levels that were gained elsewhere are shown here, one after the other, as soon as the player has arrived.
void GiftBoxProgressHandler::ShowFirst() {
  const int seen = SavedStats::GetStat(Key(GIFT_BOX_LVL_SEEN));
  const bool isMax = currentLevel_ >= GetMaxLevel();
  // 0 means that no bar has shown this room's level yet; then, as when nothing was gained, the
  // bars are set without a run.
  if (seen == 0 || seen >= currentLevel_) return EachBar([&](GiftProgressBar& bar) { bar.SetInitialValue(Part(), isMax); });
  // EachBar is avoided here because it would save the current level as seen. If the player leaves
  // before ShowGained gets to the bars, the gain is still there to show next time.
  for (const auto& bar : progressBars) {
    if (!bar) continue;
    bar->ShowLevel(seen);
    bar->SetInitialValue(0, false);
  }
  StartRoutine(ShowGained());
}
Routine GiftBoxProgressHandler::ShowGained() {
  // Waits once in any case, then asks again every 1.5 seconds while the game is paused.
  do co_await Seconds(1.5f);
  while (GameManager::instance->IsGamePaused());  // behind the start screen
  UpdateBars();
}
void GiftBoxProgressHandler::UpdateBars() {
  EachBar([&](GiftProgressBar& bar) { bar.UpdateValue(Part(), currentLevel_ >= GetMaxLevel()); });
}

std::string GiftBoxProgressHandler::Key(const char* suffix) const { return EnumName(room) + "_" + suffix; }

void GiftBoxProgressHandler::Initialize() {
  if (std::exchange(initialized_, true)) return;
  LoadFloorBoxes();
  currentLevel_ = SavedStats::GetStat(Key(Stats::GIFT_BOX_LVL));
  currentXp_ = SavedStats::GetStat(Key(Stats::GIFT_BOX_XP));
  // The dogs' room gets its minimum level once the tutorial has reached 5; the other rooms have it
  // from the start. On the main map the saved level is taken as it is.
  const bool hasMinimum = room != MapObjectEnum::DogsRoom || SavedStats::GetStat(Stats::TUTORIAL_PROGRESS) >= 5;
  if (ScenesManagement::IsActiveScene(Scenes::MainMap) || !hasMinimum) return;
  currentLevel_ = std::max(GetMinLevel(), currentLevel_);
  SavedStats::SetStat(Key(Stats::GIFT_BOX_LVL), currentLevel_);
}

int GiftBoxProgressHandler::GetMinLevel() const {
  // Dressing up is asked first, so decorating alone does not raise the minimum: without a dress-up
  // visit it is 3, with one 4, with both 5.
  if (SavedStats::GetStat(Stats::DRESS_UP_ENTER_TIMES) < 1) return BASE_ITEMS_LEVEL;
  return SavedStats::GetStat(Stats::DECOR_ENTER_TIMES) > 0 ? DECOR_LEVEL : DRESS_UP_LEVEL;
}
int GiftBoxProgressHandler::GetCurrentLevel() {
  Initialize();
  return currentLevel_;
}

void GiftBoxProgressHandler::AddXp(int value, bool giveCoinGiftBox) {
  Initialize();
  ButtonsController::GiftIsComing();
  currentXp_ += value;
  CheckForLevelUp();
  if (!giveCoinGiftBox) return;
  // This is a record without a place yet; GenerateAndSpawnGiftBoxes deals with placing. The coins
  // equal the experience: a gain of 30 puts 30 coins in the box.
  coinGiftBoxes_.push_back(std::make_shared<CoinGiftBox>());
  coinGiftBoxes_.back()->coinAmount = value;
}

float GiftBoxProgressHandler::Part() const {
  // The list has no entry for the highest level, so this test also guards the index below. A price
  // of 0 counts as 1 to avoid dividing by zero; 30 of 120 gives 0.25.
  if (currentLevel_ >= GetMaxLevel()) return 0;
  return Clamp01(static_cast<float>(currentXp_) /
                 static_cast<float>(std::max(1, xpNeededForLevel[static_cast<std::size_t>(currentLevel_)])));
}
template <class Show>
void GiftBoxProgressHandler::EachBar(Show show) {
  // Without bars nothing was seen, so the saved level stays behind and the gain can be shown where
  // there is a bar.
  if (!progressBars.empty()) SavedStats::SetStat(Key(GIFT_BOX_LVL_SEEN), currentLevel_);
  for (const auto& bar : progressBars) {
    if (!bar) continue;
    bar->ShowLevel(currentLevel_);
    show(*bar);
  }
}
void GiftBoxProgressHandler::SaveLevel() {
  SavedStats::SetStat(Key(Stats::GIFT_BOX_LVL), currentLevel_);
  SavedStats::SetStat(Key(Stats::GIFT_BOX_XP), currentXp_);
}

void GiftBoxProgressHandler::CheckForLevelUp() {
  // At the top there is no price left to reach. A gain may bring a clothes box instead, unless all
  // clothes are unlocked, and neither bars nor stats are touched.
  if (currentLevel_ >= GetMaxLevel()) {
    if (Random::Value() <= MAX_LEVEL_CLOTHES_GIFT_CHANCE && SavedStats::GetStat(Key(Stats::ALL_CLOTHES_UNLOCKED)) == 0)
      clothesGiftBoxes_.push_back(std::make_shared<ClothesGiftBox>());
    return;
  }
  if (currentXp_ >= xpNeededForLevel[static_cast<std::size_t>(currentLevel_)]) {
    ++currentLevel_;
    currentXp_ = 0;
    QuillPulseEventsManager::SendCustomEvent("Player Behavior", "Progress", "Room Levels",
                                             Format("{0}_level_{1}_reached", EnumName(room), currentLevel_),
                                             static_cast<int>(Quillon::SavedData::total_play_time));
    // Outside a room the new gifts cannot be looked at, so the room is marked; GiftBoxController
    // turns the view to them and clears the mark.
    if (!ScenesManagement::IsRoomScene()) GiftStatus::RoomReceivedNewLevelGifts(room);
    // Listeners ask for the level at once, so it has to be raised before they are told.
    onLevelUp(currentLevel_);
    if (ButtonsController::instance) ButtonsController::instance->TryToEnableButtons();
  }
  UpdateBars();
  SaveLevel();
}

void GiftBoxProgressHandler::SetLevel(int level) {
  Initialize();
  currentLevel_ = level;
  currentXp_ = 0;
  SaveLevel();
  UpdateBars();
}

// --- mini-games ---------------------------------------------------------------------------------

void GiftProgressHandlerController::OnFirstRun() {
  const std::pair<Scenes, const Ref<GiftBoxProgressHandler>&> rooms[] = {{Scenes::DogRoom, dogsGiftProgressHandler},
                                                                         {Scenes::CatRoom, catsGiftProgressHandler},
                                                                         {Scenes::BunnyRoom, bunniesGiftProgressHandler}};
  // A reference, so the fallback below changes the room name for everyone who reads it later.
  std::string& previous = ScenesManagement::previousRoomName;
  // A win must always find a room to credit.
  if (std::none_of(std::begin(rooms), std::end(rooms), [&](auto& one) { return EnumName(one.first) == previous; }))
    previous = EnumName(correspondingScene);
  for (const auto& [scene, handler] : rooms) {
    // Just the matching handler is switched on, and the buttons lead back to its room. If that
    // handler is not set, the buttons keep their scene.
    if (EnumName(scene) != previous || !handler) continue;
    handler->object().SetActive(true);
    SetRoomButtonsTo(scene);
  }
}
void GiftProgressHandlerController::SetRoomButtonsTo(Scenes scene) {
  for (const auto& button : roomButtons)
    if (button) button->scene = scene;
}
