/*
 * Turns taps on room objects into a pet's walk, an animation with sound, or the next bound action.
 * The components work independently of each other, and each decides for itself when a tap is
 * ignored. Animations run on two tracks: idles loop on one, with an occasional variation that
 * leads back to the loop, and answers to taps play on the other. A number drawn from a range is
 * appended to a name, and the content check goes through the same numbers in advance.
 */
#include "game/things/object_taps.h"

#include "game/core/session/game_manager.h"
#include "game/core/session/taps.h"
#include "game/core/sound/haptic_feedback_controller.h"
#include "game/core/sound/sounds_controller.h"
#include "game/pets/room_pet_behaviour.h"

REGISTER_COMPONENT(NeedObjectOnClick);
REGISTER_COMPONENT(ObjectClickHandler).Check([](auto& handler, auto& context) {
  const auto ask = [&](const std::string& name, Vec2 range) {
    if (!handler.animationsController) return;
    for (const std::string& one : ObjectClickHandler::Variants(name, range))
      engine::CheckAnimation(*handler.animationsController, one, context);
  };
  // Names are checked only if the settings let them play: the idle when it is switched on, the one
  // in between when its interval is above 0.
  if (handler.playIdleAnimation) ask(handler.idleAnimationName, handler.idleAnimationsIndices);
  if (handler.interIdleFrequency > 0) ask(handler.interIdleAnimationName, handler.interIdleAnimationsIndices);
  ask(handler.clickAnimationName, handler.clickAnimationsIndices);
  context.where = {"clickAnimationSound"};
  // Sounds go through the range of the click animation, because OnPointerClick appends the same
  // number to both.
  for (const std::string& one : ObjectClickHandler::Variants(handler.clickAnimationSound, handler.clickAnimationsIndices))
    engine::CheckName<Sounds::AnySound>(one, context);
});
REGISTER_COMPONENT(ActionOnClick);

void NeedObjectOnClick::OnPointerClick(PointerEvent&) {
  if (GameManager::instance->InputShouldBeBlocked()) return;
  // Sound and pulse answer the tap even when no pet can be sent.
  Sounds::SoundsController::PlayShot(clickSound.empty() ? "Click" : clickSound);
  HapticFeedbackController::Pulse(HapticDuration::Light);
  if (!actionController || !actionController->CanPetBeAssigned()) return;
  if (auto* pet = Pet::RoomPetBehaviour::GetPetWithNeed(actionController->actionType)) {
    pet->ShowActivity(actionController->actionType);
    // The pet lets go of its current action before it gets the new one. The walk leads to whatever
    // GetSpecificAction returns for this type, which needn't be the controller set here.
    pet->ResetCurrentActionController();
    pet->SetWalkToAction(ActionControllerBase::GetSpecificAction(actionController->actionType));
  }
}

// --- reactions ----------------------------------------------------------------------------------

std::vector<std::string> ObjectClickHandler::Variants(const std::string& name, Vec2 range) {
  if (name.empty() || range.x < 1) return {name};
  std::vector<std::string> all;
  // The upper end is left out: "Tap" with (1, 4) gives Tap1, Tap2 and Tap3.
  for (int i = static_cast<int>(range.x); i < static_cast<int>(range.y); ++i) all.push_back(name + std::to_string(i));
  return all;
}
std::string ObjectClickHandler::Variant(Vec2 range) {
  const int from = static_cast<int>(range.x);
  return from == 0 ? "" : std::to_string(Random::Range(from, static_cast<int>(range.y)));
}

void ObjectClickHandler::PlayIdleAnimation(const std::string& index) {
  if (playIdleAnimation && animationsController && !idleAnimationName.empty())
    animationsController->SetAnimation(idleAnimationName + index, idleTrack).SetLoop();
}
void ObjectClickHandler::StartIdle() { PlayIdleAnimation(Variant(idleAnimationsIndices)); }
void ObjectClickHandler::OnFirstRun() { StartIdle(); }

void ObjectClickHandler::OnFrame() {
  if (!useUpdateToChangeIdles || interIdleFrequency <= 0 || !animationsController) return;
  if (GameManager::instance->IsGamePaused()) return;
  // The frequency is an interval, not a rate: with 5, the timer has to add up to 5 before the next
  // one plays. Time in a paused game doesn't count.
  if (timeSinceLastInterIdle_ >= interIdleFrequency) {
    // It plays on the idle's own track and so replaces the loop, which is why the loop must be
    // started again at its end.
    animationsController->SetAnimation(interIdleAnimationName + Variant(interIdleAnimationsIndices), idleTrack)
        .SetOnComplete(*this, [this](auto&) { StartIdle(); });
    timeSinceLastInterIdle_ = 0;
  }
  timeSinceLastInterIdle_ += Time::Delta();
}

void ObjectClickHandler::OnPointerClick(PointerEvent&) {
  if (!animationsController) return;
  // Emptied first, because the IsAnimationPlaying test below would otherwise turn down a tap while
  // the same animation runs.
  if (restartSameAnimOnClick) animationsController->SetEmptyAnimation(clickTrack);
  if ((waitForAnimationToFinish && isPlayingAnim_) || (actionController && !actionController->CanPetBeSnappedOn())) return;
  // The number is drawn once, so that animation and sound belong together: variant 2 plays
  // animation 2 with sound 2.
  const std::string variant = Variant(clickAnimationsIndices), idle = Variant(idleAnimationsIndices), name = clickAnimationName + variant;
  if (!TapsAreHeard() || animationsController->IsAnimationPlaying(clickTrack, name)) return;
  // Starts the interval anew, so that no variation of the idle cuts in right after the tap.
  timeSinceLastInterIdle_ = 0;
  HapticFeedbackController::Pulse(HapticDuration::Light);
  if (!clickAnimationSound.empty()) Sounds::SoundsController::PlayShot(clickAnimationSound + variant);
  isPlayingAnim_ = true;
  animationsController->SetAnimation(name, clickTrack)
      .SetOnComplete(*this,
                     [this, idle](auto&) {
                       if (clearClickTrackAfterAnimation) animationsController->StopAnimationOnTrack(clickTrack);
                       isPlayingAnim_ = false;
                       PlayIdleAnimation(idle);
                     })
      .SetOnInterrupt(*this, [this](auto&) { isPlayingAnim_ = false; });
}

void ActionOnClick::OnPointerClick(PointerEvent&) {
  if (GameManager::instance->InputShouldBeBlocked() || actions.empty()) return;
  // Wraps at the next tap and not right after the last action. With two actions done the index is
  // 2: a third one added meanwhile gets its turn, otherwise the first runs again.
  if (currentAction_ >= actions.size()) currentAction_ = 0;
  actions[currentAction_++]();
}
// Every call appends a Signal of its own, so the action gets a tap to itself.
void ActionOnClick::AddAction(Tracked& owner, std::function<void()> action) { actions.emplace_back().Add(owner, std::move(action)); }
void ActionOnClick::ClearActions() {
  actions.clear();
  currentAction_ = 0;
}
