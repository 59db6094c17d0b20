#pragma once
// A child of five who plays as it likes. It follows what beckons, shines or moves: hands first, then presents, badges, wishes, what pulses;
// now and then it taps something else, drags the view along, or strokes a pet. It spends half of its time in the rooms and a sixth in the
// little games, where it plays like the child of rounds/.

#include <map>
#include <random>
#include <string>
#include <vector>

#include "engine/engine.h"
#include "engine/play/driver.h"

namespace visits {

class Child {
 public:
  Child(engine::Driver& play, unsigned seed) : play_(play), dice_(seed) {}
  void Do();                                             // one thing, and a moment of rest
  const std::string& LastIdea() const { return idea_; }  // what it did last, and why
  std::string Shares() const;                            // of its time

 private:
  enum Place { Rooms, Games, Elsewhere };
  struct Sight {
    std::string what, why;
    engine::Vec2 at;
    float pull;
  };
  std::vector<Sight> LookAround();
  void LookForHands(std::vector<Sight>& sights);
  void LookAtButtons(std::vector<Sight>& sights);
  void LookAtThings(std::vector<Sight>& sights);
  float PullOf(const engine::Button& button, std::string& why);
  float Curiosity(const std::string& thing);
  bool WantsToGo(const engine::Object& button) const;
  void PlayGame();
  void Care();
  void DragView();
  static Place Here();
  float Share(Place place) const;
  int Chance(int of) { return static_cast<int>(dice_() % static_cast<unsigned>(of)); }

  engine::Driver& play_;
  std::mt19937 dice_;
  std::map<Place, double> spent_;
  std::map<const engine::Object*, float> sizes_;  // at the last look: what pulses has another now
  std::string idea_ = "nothing yet", scene_, where_;
  double cameAt_ = 0;                 // where it is now
  std::map<std::string, int> tried_;  // what nothing calls to is tried more often while it is new
  bool wasCalledToPlay_ = false;      // by a hand
  int followed_ = 0;                  // a hand that leads nowhere is followed less for a minute
  double followedAt_ = 0;
  int bored_ = 0;  // grows until it has seen enough of a place
};

}  // namespace visits
