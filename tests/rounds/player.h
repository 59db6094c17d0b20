#pragma once
// Three players who try the little games through the screen, to see whether a level is fun: one sees all, one is a child (a fifth of a
// second late, and one thing in eight is overlooked), one only taps on what it wants.
//
// Each game has a class that looks at it for them; see main.cpp for what is measured.

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/play/driver.h"

namespace rounds {

using engine::Vec2;

enum class Who { SeesAll, Child, OnlyTaps };
enum class State { Playing, SecondChance, Won, Lost };

// What somebody who looks at the game wants to do now.
struct Wish {
  std::uintptr_t about = 0;  // the thing it is about: who has overlooked it goes on doing so
  std::vector<Vec2> way;     // on the screen: one place is a tap, more are a drag
  float holds = 0.08f;       // how long the finger is down, in seconds
  int finger = 0;
};

class LittleGame {
 public:
  virtual ~LittleGame() = default;
  virtual int Levels() const = 0;
  virtual void Begin(int level) = 0;               // the first one is 0
  virtual State Now() const = 0;
  virtual std::optional<Wish> Look(Who who) = 0;  // asked in every frame in which no finger is down
  virtual std::string SecondChance() const = 0;   // its button
};

// Every game's file adds itself: static const bool isHere = Add("Match2", [](auto& play) { return std::make_unique<Match2Player>(play); });
using Make = std::unique_ptr<LittleGame> (*)(engine::Driver& play);
bool Add(const char* scene, Make make);
std::map<std::string, Make>& All();  // by their scenes

void Touch(engine::Driver& play, const Wish& wish);

}  // namespace rounds
