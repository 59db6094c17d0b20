#pragma once
// FoldingButton: a big button that hides others behind it, so that the screen stays calm. The first tap lets them roll out beside it;
// the second, on the same spot, does what the big one shows. They hurry back after a while, after a choice, or at a tap elsewhere.
// While nobody is hidden but the place where one is already (its child "Here" shows), one tap is enough. Whatever brings the game to a
// hidden button's time just activates it, folded or not.

#include <vector>

#include "game/core/words.h"

class FoldingButton : public Button {
 public:
  static constexpr float STAYS_OPEN = 5, ROLL_OUT = 0.42f, ROLL_BACK = 0.16f, ONE_AFTER_THE_OTHER = 0.07f;

  Ref<Group> hidden;             // its children hide behind the button, the nearest first; it hangs on the same corner
  Vec2 first{0, 0}, step{0, 0};  // where they stand, seen from that corner
  Ref<Object> rims;              // look out from behind the button while somebody hides there
  Ref<Object> badge;             // shown while a hidden button wears one, which is its child "New"
  MORE_FIELDS(Button, NEEDED(hidden), first, step, rims, badge)

  void OnFirstRun() override;
  void OnFrame() override;
  void OnDisabled() override;
  void OnPointerClick(PointerEvent&) override;

  void HoldOpen(bool hold);  // while one of them is introduced
  bool IsOpen() const { return open_; }

 private:
  struct Hidden {
    Ref<Object> place;
    Ref<Button> button;  // none: nobody stands there yet
    Ref<Object> badge, here;
    Vec2 home{0, 0};
    int tween = 0;
    bool IsThere() const { return place && place->IsActive() && button; }
    bool LeadsElsewhere() const { return IsThere() && !(here && here->IsActive()); }
  };
  void RollOut();
  void RollBack();
  void Roll(Hidden& one, Vec2 to, float delay, float seconds, Ease ease);
  bool HidesAnybody() const;
  bool WasTappedElsewhere() const;
  std::vector<Hidden> hidden_;
  bool open_ = false, held_ = false;
  double closesAt_ = 0;
};

// Leads back to the room that one came from. Without a picture of its own it takes that of the room, and its badge tells what is new there.
class WayHomeButton : public Component {
 public:
  std::vector<Ref<Object>> rooms;  // the buttons to all rooms; the first one counts when one came from elsewhere
  FIELDS(rooms)
  void OnCreated() override;
};
