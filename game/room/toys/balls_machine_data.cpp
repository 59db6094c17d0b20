/*
 * Lets a pet wear a ball in its mouth from Take until Lose. The carry_ object is both the sign
 * that there is a ball and the owner of the squeak handler and the timer. The timer only raises a
 * wish to drop; ExecuteDropMiniBallSequence plays the drop and ends in Lose.
 */
#include "game/room/toys/balls_machine_data.h"

#include "game/core/sound/sounds_controller.h"

REGISTER_COMPONENT(BallsMachineData);

namespace {

// The wardrobe dresses whoever is selected, and somebody may be on its podium.
template <class Change>
void Dress(PetBehaviour& pet, Change change) {
  // Selects the pet just for the change and then gives the wardrobe back to whoever was selected.
  // If nobody was, the pet stays selected.
  DressUp::DressupController* wardrobe = DressUp::DressupController::instance.get();
  if (!wardrobe) return;
  DressupCharacter* before = wardrobe->GetSelectedPet();
  wardrobe->SelectPet(pet);
  change(*wardrobe);
  if (before) wardrobe->SelectPet(*before);
}

}  // namespace

void BallsMachineData::Take(const DressUp::Attachment& look) {
  // Must come before look_ is overwritten, because Lose takes off the look stored there.
  if (carry_) Lose();
  carry_ = std::make_unique<Tracked>();
  wantsToDrop_ = false;
  look_ = look;
  Dress(Owner(), [&](auto& wardrobe) { wardrobe.SetAttachmentPreview(look, false); });
  Owner().GetAnimControl()->AddEventHandleCallback(*carry_, [this](auto&, const engine::SkeletonEvent& event) { Squeak(event.name); });
  // With the default range this is between 3 and 100 seconds. Then only the flag changes, and the
  // ball stays until a drop is asked for.
  const float tiredOfIt = Random::Range(miniBallAutoDropDurationRange.x, miniBallAutoDropDurationRange.y);
  Tweens::Call(*carry_, tiredOfIt, [this] { wantsToDrop_ = true; });
}

void BallsMachineData::Squeak(const std::string& event) {
  if (event == "squeak" && Sounds::SoundsController::instance)
    Sounds::SoundsController::instance->PlayOneShot(SQUEAK_SOUND_NAME, audioSource.get(), 0.3f);
}

void BallsMachineData::Hold() {
  if (carry_) Owner().GetAnimControl()->SetAnimation(Owner().animNames.toys.ballsMachine.toy, 5).SetLoop();
}

void BallsMachineData::Lose() {
  if (!carry_) return;
  // Cleared first, so HasMiniBall is false at once and a second call returns early.
  carry_ = nullptr;
  Owner().GetAnimControl()->ResetTrack(5);
  Dress(Owner(), [&](auto& wardrobe) { wardrobe.RemoveAttachment(look_); });
}

// Taken by the player meanwhile, it has lost the ball all the same.
void BallsMachineData::ExecuteDropMiniBallSequence(bool resetToIdleState) {
  if (!carry_) {
    if (resetToIdleState) Owner().SetState(PetTypes::State::Idling);
    return;
  }
  AnimationsController& body = *Owner().GetAnimControl();
  // Track 5 holds the looping carry animation from Hold, which would otherwise lie over the drop
  // on track 0.
  body.SetEmptyAnimation(5);
  body.SetAnimation(Owner().animNames.toys.ballsMachine.toy3, 0)
      .SetOnComplete(*this,
                     [this, resetToIdleState](auto&) {
                       // The ball goes before the pet turns idle. An interrupted drop also loses
                       // it, but leaves the state to whatever interrupted.
                       Lose();
                       Owner().SetToIdle(resetToIdleState);
                     })
      .SetOnInterrupt(*this, [this](auto&) { Lose(); });
}
