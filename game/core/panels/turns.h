#pragma once
// Turns: for whatever shows itself unasked, such as the daily bonus, a calendar or a new button. Much may be due at once, above all when
// somebody comes back. So one comes after the other, in the order of the list below, and none behind the start screen, a panel or another
// mode, or while a finger carries something. Nor does one fall over the care that the player sees to; but who is always busy gets it, too.
//
//   co_await Turns::Of(*this, Turns::Calendar);
//
// Whoever is next has to open a panel at once: that is what the others wait for.

#include <vector>

#include "game/core/words.h"

class Turns {
 public:
  static constexpr float LONGEST_CARE = 60;  // seconds that one waits for its end
  enum Order { NewContent, DailyBonus, Calendar, Introduction };
  static engine::Wait Of(Component& who, Order order);
  static void LetPass(float seconds);  // a pet says hello first
  // Whether the player has sent somebody in the picture or beside it to eat, to bathe and so on.
  static inline engine::Question<bool()> isCareWatched;

 private:
  struct Waiting {
    Ref<Component> who;
    Order order;
    float patience = LONGEST_CARE;
  };
  static bool IsScreenFree();
  static bool IsNext(const Component& who);
  static inline std::vector<Waiting> waiting;  // in their order
  static inline double freeFrom = 0;
};
