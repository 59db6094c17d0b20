#pragma once
// DataHandler: owns the moment of saving. It is the first thing created in the intro scene, loads the stats store before
// anybody reads a stat, and lives for the whole process. A full save writes every record group in a fixed order (see
// SaveGroups): at every change of scene, every 30 seconds of play, when the app goes to the background or quits, and when
// the player pauses.

#include "game/core/mono_singleton.h"
#include "game/core/save/data_manager.h"
#include "game/core/save/player.h"
#include "game/core/save/saved_stats.h"
#include "game/core/save_groups.h"

class DataHandler : public MonoSingleton<DataHandler> {
 public:
  static constexpr float SAVING_FREQUENCY = 30;  // seconds of game time

  void OnCreated() override;
  void OnFrame() override;
  void OnAppPaused(bool paused) override;
  void OnAppQuit() override;

  void SaveAllData();
  void SaveForGood();  // and waits until all is written: the game may end now
  void SavePlayerData();
  void SaveStats();
  Player LoadPlayerData();

  // Keys of records that belong to a scene begin with its name.
  std::string FormShelfItemPrefix() const;

 private:
  SavedStats savedStats_;
  bool pausedBefore_ = false;
  double pauseTime_ = 0;
  float timeSinceSave_ = 0;
};
