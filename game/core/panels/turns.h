#pragma once
// Turns: for whatever shows itself unasked, such as the daily bonus, a calendar or a new button. Much may be due at once, above all when
// somebody comes back. So one comes after the other, in the order of the list below, and none behind the start screen, a panel or another
// mode, or while a finger carries something.
//
//   co_await Turns::Of(*this, Turns::Calendar);
//
// Whoever is next has to open a panel at once: that is what the others wait for.

#include <vector>

#include "game/core/words.h"

class Turns {
 public:
  enum Order { NewContent, DailyBonus, Calendar, Introduction };
  static engine::Wait Of(Component& who, Order order);
  static void LetPass(float seconds);  // a pet says hello first

 private:
  struct Waiting {
    Ref<Component> who;
    Order order;
  };
  static bool IsScreenFree();
  static bool IsNext(const Component& who);
  static inline std::vector<Waiting> waiting;  // in their order
  static inline double freeFrom = 0;
};
