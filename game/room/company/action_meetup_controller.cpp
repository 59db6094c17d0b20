/*
 * Brings two pets together and lets them talk. The first pet opens a pair and calls a partner,
 * whose own assignment fills the second place and sends both walking. Course then runs for each
 * pet as it arrives: the earlier one idles, and the later one starts Talk for both or has one of
 * them moved first. The pairs in petMeetPairs_ are the shared state; the teller's Talk removes its
 * pair at the end, and ResetObjectMidAction removes it when the meeting breaks off.
 */
#include "game/room/company/action_meetup_controller.h"

#include "game/core/ground/walk_bounds_manager.h"

REGISTER_COMPONENT(ActionMeetupController);

using State = PetTypes::State;

ActionMeetupController::PetMeetPair* ActionMeetupController::Find(const PetBehaviour& pet) {
  const auto found = std::find_if(petMeetPairs_.begin(), petMeetPairs_.end(),
                                  [&](const PetMeetPair& pair) { return pair.pet1 == &pet || pair.pet2 == &pet; });
  return found == petMeetPairs_.end() ? nullptr : &*found;
}

// --- finding each other -------------------------------------------------------------------------

// The first pet asks a second one to come, which arrives here inside that call.
void ActionMeetupController::AssignPetToAction(PetBehaviour& pet) {
  if (!pet.IsAdult()) return pet.CancelActionSequence();
  // A pair without a second pet is one whose first pet is asking right now, further up the call
  // stack.
  for (PetMeetPair& pair : petMeetPairs_)
    if (!pair.pet2) {
      pair.pet2 = &pet;
      return MovePairToMeetupTarget(pair);
    }
  if (PetBehaviour* partner = pet.FindPetToInteractWith()) {
    petMeetPairs_.push_back({.pet1 = &pet});
    partner->SetWalkToAction(this);
    // The partner is in a pair if its assignment went through; otherwise the half pair must go, or
    // the next pet to come would be joined to it.
    if (Find(*partner)) return;
    std::erase_if(petMeetPairs_, [&](const PetMeetPair& pair) { return pair.pet1 == &pet; });  // it has other plans
  }
  pet.CancelActionSequence();
}

void ActionMeetupController::MovePairToMeetupTarget(PetMeetPair& pair) const {
  const Vec3 one = pair.pet1->Position(), other = pair.pet2->Position();
  Vec3 middle = (one + other) * 0.5f;
  if (const WalkBoundsManager* bounds = WalkBoundsManager::instance.get()) {
    const auto [left, right] = bounds->GetXClamp();
    const auto [front, back] = bounds->GetZClamp();
    // The margin leaves room for a pet on both sides. With a left bound of 0 and a middle of 1,
    // the middle becomes 1.8 and the pets stand at 0 and 3.6.
    middle = {Clamp(middle.x, left + xOffset, right - xOffset), middle.y, Clamp(middle.z, front, back)};
  }
  // The first pet takes the side of the middle it is already on, and the second takes the other.
  const Vec3 aside(one.x > middle.x ? xOffset : -xOffset, 0, 0);
  pair.pet1->WalkToTarget(middle + aside);
  pair.pet2->WalkToTarget(middle - aside);
}

// --- meeting ------------------------------------------------------------------------------------

Routine ActionMeetupController::Course(PetBehaviour& pet) {
  PetMeetPair* pair = Find(pet);
  if (!pair) {
    Leave(pet);
    co_return;
  }
  (pair->pet1 == &pet ? pair->pet1ReachedTarget : pair->pet2ReachedTarget) = true;
  pet.SetToIdle(false);
  // The earlier pet ends its course here without Leave, so it stays in the meeting until the later
  // one arrives.
  if (!pair->pet1ReachedTarget || !pair->pet2ReachedTarget) co_return;
  if (!AreCloseEnough(*pair)) {
    // One correction is allowed for each pair. If the pets are still apart after it, or no place
    // is free, the meeting is given up instead of walking to and fro.
    if (std::exchange(pair->wasRepositioned, true) || !LookForAvailableReposition(*pair)) CancelPetGoingToAction(&pet);
    co_return;
  }
  PetBehaviour &teller = *pair->pet1, &listener = *pair->pet2;
  GoOnWith(teller, Talk(teller, true));
  GoOnWith(listener, Talk(listener, false));
}

bool ActionMeetupController::AreCloseEnough(const PetMeetPair& pair) const {
  const Vec3 apart = glm::abs(pair.pet1->Position() - pair.pet2->Position());
  // With an offset of 1.8 they may be up to 4.05 apart sideways, but 0.55 in depth.
  return apart.z <= MOST_APART_IN_DEPTH && apart.x <= 2 * xOffset + MOST_APART_SIDEWAYS;
}

// Something stood in the way: one of them goes to the other's side, where there is room.
bool ActionMeetupController::LookForAvailableReposition(PetMeetPair& pair) const {
  const auto moves = [this](PetBehaviour& mover, bool& reached, const PetBehaviour& stays, float side) {
    const Vec3 target = stays.Position() + Vec3(side * 2 * xOffset, 0, 0);
    Vec3 free;
    // The nearest walkable point has to be the target itself, since a shifted one could leave them
    // too far apart again.
    if (!engine::Walking::Nearest(target, 1, free) || free.x != target.x || free.z != target.z) return false;
    // Clearing the mover's flag makes Course wait for its second arrival; the one that stays keeps
    // its own flag.
    reached = false;
    mover.SetOnlyState(State::WalkingToAction);
    mover.WalkToTarget(target);
    return true;
  };
  // The first move that succeeds ends the search, so just one pet walks.
  return moves(*pair.pet1, pair.pet1ReachedTarget, *pair.pet2, 1) || moves(*pair.pet1, pair.pet1ReachedTarget, *pair.pet2, -1) ||
         moves(*pair.pet2, pair.pet2ReachedTarget, *pair.pet1, 1) || moves(*pair.pet2, pair.pet2ReachedTarget, *pair.pet1, -1);
}

Routine ActionMeetupController::Talk(PetBehaviour& pet, bool begins) {
  AnimationsController& body = *pet.GetAnimControl();
  const TalkingAnimations& talk = pet.animNames.talk;
  // This refers into the vector, whose elements may shift when other pairs come or go, so it is
  // read before the first wait and not after.
  const PetMeetPair& pair = *Find(pet);
  pet.SetRotationToLookAt((begins ? pair.pet2 : pair.pet1)->Position());
  pet.timeSinceLastInteractionWithPets = 0;
  if (PetUiModule* bubble = pet.GetUiModule()) begins ? bubble->EnableConversation() : bubble->EnableEmojis();
  if (body.AnimationExists(talk.talkingBody)) body.SetAnimation(talk.talkingBody, 0).SetLoop();
  // The head plays on track 1 over the looping body on track 0, in two parts of 3 seconds each.
  co_await Played(body, begins ? talk.talkingHead1 : talk.talkingHead2, TALK_DURATION, 1);
  co_await Played(body, begins ? talk.talkingHead3 : talk.talkingHead4, TALK_DURATION, 1);
  if (begins) std::erase_if(petMeetPairs_, [&](const PetMeetPair& one) { return one.pet1 == &pet; });
  FinishConversation(pet);
  Leave(pet);
}

void ActionMeetupController::FinishConversation(PetBehaviour& pet) {
  pet.GetAnimControl()->StopAnimationOnTrack(1);
  pet.GetAnimControl()->SetToSetupPose();
  if (PetUiModule* bubble = pet.GetUiModule()) bubble->DisableConversation();
  if (PetCompanion* companion = pet.GetAttachedCompanion()) companion->FinishAction();
}

// --- broken off ---------------------------------------------------------------------------------

void ActionMeetupController::ResetActionController(PetBehaviour& pet) {
  ResetObjectMidAction(pet);
  EndUse(pet);
}

// The other one, too, hears that nothing comes of it.
void ActionMeetupController::ResetObjectMidAction(PetBehaviour& pet) {
  const PetMeetPair* found = Find(pet);
  if (!found) return;
  // A copy, because erasing makes the found pointer invalid. The pair is gone before the other pet
  // is cancelled, so if that leads back here, Find gives nothing and the call ends.
  const PetMeetPair pair = *found;
  std::erase_if(petMeetPairs_, [&](const PetMeetPair& one) { return one.pet1 == pair.pet1; });
  for (const auto& one : {pair.pet1, pair.pet2}) {
    if (!one) continue;
    FinishConversation(*one);
    // The pet that was passed in is left to the caller, and a partner that already has another
    // activity keeps it.
    if (one == &pet || one->GetCurrentActionController() != this) continue;
    EndUse(*one);
    one->CancelActionSequence();
  }
}
