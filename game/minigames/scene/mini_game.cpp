/*
 * Keeps the books of a round: stats, reports and payment. BookWin joins the steps of a win and
 * saves last, so that the save holds the new level and the reward; PayConsolation pays and saves
 * by itself.
 */
#include "game/minigames/scene/mini_game.h"

#include "game/core/save/data_handler.h"
#include "game/core/save/player_controller.h"
#include "game/core/save/saved_stats.h"
#include "game/economy/gift_box_progress_handler.h"
#include "kit/analytics/quill_pulse_events_manager.h"
#include "kit/core/saved_data.h"

namespace MiniGames {

void MiniGame::CountEntry() const {
  const int count = SavedStats::GetStat(playTimes);
  // Must read the old count before it is raised, as 0 is what marks the first entry.
  if (count == 0) Report("first_enter_time", static_cast<int>(Quillon::SavedData::total_play_time));
  SavedStats::SetStat(playTimes, count + 1);
}

void MiniGame::Report(const std::string& statName, int value) const {
  QuillPulseEventsManager::SendCustomEvent("Player Behavior", "Mini Games", label, statName, value);
}

void MiniGame::ReportLevelCompleted(int number, int value) const {
  // 19 is reported, and so are 20 and 25; 21 and 205 are not.
  if (number < 20 || (number <= 200 && number % 5 == 0)) Report(Format("{0}_level_completed", number), value);
}

void MiniGame::BookWin(int number, int reward, float playTime, int completedValue) const {
  // A game without a level stat skips this and is still paid and reported.
  if (level) SavedStats::SetStat(level, number);
  PayWin(reward);
  ReportLevelCompleted(number, completedValue);
  Report("gold_gained_per_level", reward);
  Report("session_time_won", static_cast<int>(playTime));
  if (DataHandler::instance) DataHandler::instance->SaveAllData();
}

void MiniGame::PayWin(int reward) {
  // Without a handler the reward is logged as an error and not paid, while BookWin carries on with
  // its reports and the save.
  if (GiftBoxProgressHandler::instance) GiftBoxProgressHandler::instance->AddXp(reward, true);
  else engine::Log::Error("there is no room to bring the reward to", "MiniGame");
}

void MiniGame::PayConsolation(int coins) {
  if (PlayerController::instance) PlayerController::instance->IncreaseMoney(coins, false);
  if (DataHandler::instance) DataHandler::instance->SaveAllData();
}

}  // namespace MiniGames
