#include "game/core/save/data_handler.h"

#include "engine/base/stages.h"
#include "game/core/draggable.h"
#include "game/core/save/player_controller.h"
#include "game/core/session/scenes_management.h"
#include "game/core/stats.h"
#include "game/core/time_away.h"

REGISTER_COMPONENT(DataHandler).Priority(-100);  // everybody else may read a stat when created

// Whoever fails keeps neither the others' records out of the save nor a curtain closed that waits for its end.
void SaveGroups::SaveAll() {
  const auto snapshot = groups;
  for (auto& [group, entries] : snapshot)
    for (const Entry& entry : entries) {
      if (!entry.owner) continue;
      try {
        entry.save();
      } catch (...) {
        engine::LogException("saving", entry.owner.get());
      }
    }
  for (auto& [group, entries] : groups) std::erase_if(entries, [](const Entry& entry) { return !entry.owner; });
}

void DataHandler::OnCreated() {
  if (!Claim()) return;
  object().KeepAcrossScenes();
  savedStats_ = DataManager::LoadData<SavedStats>("Saved_Stats").value_or(SavedStats());
  savedStats_.InitializeStats();
  SaveGroups::Add(*this, SaveGroup::Player, [this] { SavePlayerData(); });
  SaveGroups::Add(*this, SaveGroup::Stats, [this] { SaveStats(); });
}

void DataHandler::OnFrame() {
  timeSinceSave_ += Time::Delta();
  const bool asked = engine::Keys::WentDown(engine::Key::S) && !engine::InputField::Focused();
  if (timeSinceSave_ < SAVING_FREQUENCY && !asked) return;
  SaveAllData();
  timeSinceSave_ = 0;
}

void DataHandler::OnAppPaused(bool paused) {
  HeldPets::onStopDragging();
  if (paused) {
    pausedBefore_ = true;
    pauseTime_ = Time::WallSeconds();
    SaveForGood();
  } else if (pausedBefore_) {
    TimeAway::PassInBackground(Time::WallSeconds() - pauseTime_);
  }
}

void DataHandler::OnAppQuit() {
  for (Scenes room : {Scenes::DogRoom, Scenes::CatRoom, Scenes::BunnyRoom})
    SavedStats::SetStat(Stats::WAS_TRASH_SPAWNED_AFTER_QUIT + EnumName(room), 0);
  SaveForGood();
}

// A session that ends may end the game without a word.
AT_MOMENT(FocusLost, [] {
  if (DataHandler::instance) DataHandler::instance->SaveForGood();
});

void DataHandler::SaveForGood() {
  SaveAllData();
  DataManager::WaitUntilWritten();
}

void DataHandler::SaveAllData() {
  SaveGroups::SaveAll();
  DataManager::WriteKept();
}

// The profile comes before the stats in a full save, so the map's date belongs to the same save.
void DataHandler::SavePlayerData() {
  if (!PlayerController::player) return;
  PlayerController::player->SetSaveDate();
  if (ScenesManagement::GetCurrentScene() == Scenes::MainMap) PlayerController::SetMapSaveDate();
  Player record = *PlayerController::player;
  record.money += EarnedCoins::onTheirWay();
  DataManager::SaveData("player_data", record);
}

void DataHandler::SaveStats() {
  savedStats_.ReadDictionaryToKeyValue();
  DataManager::SaveData("Saved_Stats", savedStats_);
}

Player DataHandler::LoadPlayerData() { return DataManager::LoadData<Player>("player_data").value_or(Player()); }

std::string DataHandler::FormShelfItemPrefix() const { return engine::Scenes::Active().Name() + "_"; }
