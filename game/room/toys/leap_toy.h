#pragma once
// LeapToy: a toy that bunnies leap into, romp about in, and leap out of again onto the floor. Toy and bunny move together: both leaps
// last as long as the toy's own, the bunny's height is that of the toy's bone "placeholder", and between the leaps the bone carries it.

#include "game/room/toys/toy.h"

class LeapToy : public Toy {
 public:
  Ref<Object> placeholder;  // follows the bone
  Ref<Object> jumpOutPos;   // where the bunny lands
  MORE_FIELDS(Toy, NEEDED(placeholder), NEEDED(jumpOutPos))

 protected:
  struct Romp {
    const std::string &crouchIn, &leapIn, play, &crouchOut, &leapOut;  // of the bunny
    int number;                                                        // of the game, which toy and bunny play together
  };
  virtual Romp ChooseRomp(PetBehaviour& pet) = 0;
  virtual void Opens() {}
  virtual float LeapsIn() = 0;  // the toy's own part; how long it takes
  virtual void Plays(int number) = 0;
  virtual void Settles() {}
  virtual float LeapsOut() = 0;
  virtual void Closes() {}

  Routine Course(PetBehaviour& pet) override;

 private:
  void Leap(PetBehaviour& pet, float duration, Vec3 from, Vec3 to);
};

class TrampolineController : public LeapToy {
 public:
  MORE_FIELDS(LeapToy)

 protected:
  Romp ChooseRomp(PetBehaviour& pet) override;
  float LeapsIn() override;
  void Plays(int number) override { animationsController->SetAnimation("trampoline" + std::to_string(number), 0); }
  void Settles() override { animationsController->SetAnimation("trampolineBounce", 1); }
  float LeapsOut() override;
  void Rest() override;
};

// The sack of grass is also a thing of its own: the player opens and closes it with a tap, and finds it as they left it.
class GrassBagController : public LeapToy {
 public:
  static constexpr float OPEN_DURATION = 0.7f;
  static constexpr const char* GRASS_BAG_OPEN_SAVE_STAT = "grass_bag_open";
  MORE_FIELDS(LeapToy)
  void OnFirstRun() override;
  void Open();
  void Close();
  void OnClickAction();
  void EnsureClosedState() {
    if (!isClosed_) Close();
  }
  void ResetObject() override;

 protected:
  Romp ChooseRomp(PetBehaviour& pet) override;
  void Opens() override;
  float LeapsIn() override;
  void Plays(int number) override { animationsController->SetAnimation("grassBag" + std::to_string(number), 1); }
  float LeapsOut() override;
  void Closes() override { Close(); }
  void Rest() override;

 private:
  void SetClosed(bool closed);
  bool isClosed_ = true;
};
