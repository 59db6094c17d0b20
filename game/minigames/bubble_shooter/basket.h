#pragma once
// Basket: dozes until a fruit comes flying; then it wakes, catches it and keeps it. Balls pass in front of it.

#include "game/core/skeleton/animations_controller.h"

namespace MiniGames::BubbleShooter {

class Basket : public Component {
 public:
  static constexpr int MOST_FRUITS = 3;  // more don't fit; the oldest sinks to the bottom

  Ref<AnimationsController> animations;
  Ref<Object> inside;  // where its fruits lie
  float flightTime = 0.7f;
  Curve flight;         // how high they fly
  int orderInside = 0;  // between its back and its front
  FIELDS(NEEDED(animations), NEEDED(inside), flightTime, flight, orderInside)

  void OnFirstRun() override { Doze(); }
  void Catch(Object& fruit);
  static void CatchInNearest(Object& fruit);  // without a basket the fruit is gone

 private:
  void Land(Object& fruit);
  void Doze();
  int coming_ = 0, caught_ = 0;
};

}  // namespace MiniGames::BubbleShooter
