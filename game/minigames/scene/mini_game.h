#pragma once
// MiniGame: what all six games do alike when a round begins, is won or is lost: count, report, pay.
//
//   constexpr MiniGame kGame{"Jumper", Stats::JUMPER_PLAY_TIMES, Stats::JUMPER_LVL};
//   kGame.CountEntry();
//   kGame.BookWin(++currentLevel_, reward, playTime_);

#include <string>

namespace MiniGames {

struct MiniGame {
  const char* label;            // the game's name in reports
  const char* playTimes;        // the stat that counts its rounds
  const char* level = nullptr;  // the stat that counts the levels won; Match2 has a record of its own

  // Once for every start of the game's scene. The very first one is reported with the time played until then.
  void CountEntry() const;
  void Report(const std::string& statName, int value = -1) const;
  // Every level up to the 19th, then every fifth up to the 200th.
  void ReportLevelCompleted(int number, int value = -1) const;

  // A won round, all at once and saved: whoever ends the program on the win screen has the coins and finds the next level. Games call it
  // once a round, before that screen opens. `number` is the level just won, as the player counts.
  void BookWin(int number, int reward, float playTime, int completedValue = -1) const;

  // Experience for the room that the player came from, and a gift box with the coins, which waits there.
  static void PayWin(int reward);
  // A lost round: a few coins at once, and saved.
  static void PayConsolation(int coins);
};

}  // namespace MiniGames
