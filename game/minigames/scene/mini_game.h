#pragma once
// MiniGame: what all six games do alike when a round begins, is won or is lost: count, report, pay.
//
//   constexpr MiniGame kGame{"Match2", Stats::MATCH2_PLAY_TIMES};
//   kGame.CountEntry();

#include <string>

namespace MiniGames {

struct MiniGame {
  const char* label;      // the game's name in reports
  const char* playTimes;  // the stat that counts its rounds

  // Once for every start of the game's scene. The very first one is reported with the time played until then.
  void CountEntry() const;
  void Report(const std::string& statName, int value = -1) const;
  // Every level up to the 19th, then every fifth up to the 200th.
  void ReportLevelCompleted(int number, int value = -1) const;

  // A won round: experience for the room that the player came from, and a gift box with the coins, which waits there.
  static void PayWin(int reward);
  // A lost one: a few coins at once.
  static void PayConsolation(int coins);
};

}  // namespace MiniGames
