/*
 * Plays the raccoon in two places: at the belt, where his body and the box share most animations
 * while a claw fetches the foods, and inside the box, where a separate figure idles and reacts.
 * BeginStealingSequence sets the time at which StealItems may open the box; StealItems then runs
 * one Grab after another, so no two foods overlap. DriveHand passes the hand from the animation to
 * the code for the grabbing, and back after it. In the box a reaction ends in a random idle, and
 * each idle in the next.
 */
#include "game/minigames/find_missing/racoon_controller.h"

#include "game/core/sound/sounds_controller.h"
#include "game/minigames/find_missing/cat_controller.h"

namespace FindMissingObjects {

REGISTER_COMPONENT(RacoonController).Operation("OnRacoonClicked", &RacoonController::OnRacoonClicked);

using engine::Finished;

void RacoonController::OnFirstRun() {
  DriveHand(false);
  SetUIToRandomIdle();
}

void RacoonController::InitializeParams(const DifficultyParams& params) {
  params_ = params;
  // The bonuses are added onto the fields themselves, so a second call on the same instance would
  // lengthen them again.
  baseAimDuration += params.bonusAimDuration;
  baseClawExtendDuration += params.bonusExtendDuration;
}

void RacoonController::Play(const char* animation, float seconds) {
  for (const auto* one : {&animControl, &breadBox}) {
    (*one)->SetAnimation(animation, 0);
    if (seconds > 0) (*one)->SetDuration(seconds);
  }
}

float RacoonController::PlayHastily(const char* animation) {
  // The box's animation sets the time for both figures, so they finish together: 1 s at a haste of
  // 2 plays in 0.5 s. Haste must not be 0.
  const float seconds = breadBox->GetAnimationDuration(animation) / haste;
  Play(animation, seconds);
  return seconds;
}

// --- at the belt ----------------------------------------------------------------------------------

void RacoonController::BeginStealingSequence() {
  const char* idle = Random::Range(0, 2) == 0 ? "breadBoxClosedIdle1" : "breadBoxClosedIdle3";
  for (const auto* one : {&animControl, &breadBox}) (*one)->SetAnimation(idle, 0, true).SetLoop();
  // The wait counts from here, so time that passes before StealItems is called is already part of
  // it.
  readyAt_ = Time::Now() + params_.timeBeforeSteal;
}

Routine RacoonController::StealItems(std::vector<Ref<InitialItem>> items) {
  co_await Until([this] { return Time::Now() >= readyAt_; });
  co_await Seconds(PlayHastily("breadBoxOpening"));
  co_await Seconds(PlayHastily("breadBoxFoodControl"));
  animControl->SetAnimation("breadBoxGrab", 0).SetLoop();
  DriveHand(true);
  while (!items.empty()) {
    // Range leaves out its upper bound, so the pick stays inside the list, which is the routine's
    // own copy and may shrink.
    const auto pick = items.begin() + Random::Range(0, static_cast<int>(items.size()));
    const Ref<InitialItem> item = *pick;
    items.erase(pick);
    const engine::RoutineHandle grab = StartRoutine(Grab(item));
    co_await Finished(grab);
  }
  DriveHand(false);
  breadBox->SetEmptyAnimation(1);
  breadBox->SetEmptyAnimation(2);
  co_await Seconds(PlayHastily("breadBoxClosing"));
}

Routine RacoonController::Grab(Ref<InitialItem> item) {
  const Vec3 target = item->object().Position() + Vec3(0, clawTargetYOffset, 0);
  const Vec3 way = target - handIK->Position();
  // Only x and y count. With clawHeight 1 and way (3, 4) the hand turns to about 53 degrees and
  // the rod grows to 5 times its length, which StretchRod finds at 0.4 s of its ruler.
  const float angle = glm::degrees(std::atan2(way.y, way.x)), length = glm::length(Vec2(way)) / clawHeight;
  Sounds::SoundsController::Play("VQ-racoon-breadBoxChooseFood");
  Tweens::RotateLocal(*handIK, {0, 0, angle}, baseAimDuration).SetEase(Ease::InOutQuad);
  co_await Seconds(baseAimDuration);

  Sounds::SoundsController::PlayShot(Format("VQ-racoon-breadBoxFood{0}", Random::Range(1, 6)));
  breadBox->StopAnimationOnTrack(1);
  breadBox->SetAnimation("breadBoxClawExtension", 1).SetDuration(baseClawExtendDuration * 1.5f);
  StretchRod(1, length, baseClawExtendDuration);
  co_await Seconds(baseClawExtendDuration);

  // The item may have gone during the waits. Its drop is given the same time as the wait below; by
  // default one food takes 0.25 + 0.2 + 0.308 = 0.758 s.
  if (item) item->Drop(baseClawExtendDuration * 1.54f);
  if (CatController::instance) CatController::instance->ReactToStolenItems();
  StretchRod(length, 1, baseClawExtendDuration);
  co_await Seconds(baseClawExtendDuration * 1.54f);
}

// While he grabs, the hand obeys; otherwise it follows its animation.
void RacoonController::DriveHand(bool on) {
  if (auto* follower = handIK->Get<engine::BoneFollower>()) {
    if (on) follower->UpdateNow();
    follower->SetEnabled(!on);
  }
  if (auto* driven = handIK->Get<engine::BoneOverride>()) driven->SetEnabled(on);
}

// The animation "breadBoxReach" is a ruler: at second t the rod is 1 + 10 t times as long.
void RacoonController::StretchRod(float from, float to, float seconds) {
  breadBox->SetAnimation("breadBoxReach", 2);
  const engine::Entry reach = breadBox->CurrentEntry();
  if (!reach) return;
  // Speed 0 keeps the animation from running by itself, so the tween alone sets its time. Lengths
  // below 1 stay at its start.
  reach->speed = 0;
  Tweens::Value(*this, from, to, seconds, [reach](float length) { reach->trackTime = Clamp((length - 1) / 10, 0.0f, 0.999f); });
}

// --- in the box -----------------------------------------------------------------------------------

void RacoonController::SetUIToRandomIdle() {
  const std::string idle = Format("idle{0}", Random::Range(1, 6));
  animControlUI->SetAnimation(idle, 0).PlaySound(false, "VQ-racoon-" + idle).SetOnComplete(*this, [this](auto&) { SetUIToRandomIdle(); });
}

void RacoonController::React(const std::string& animation) {
  animControlUI->StopAnimationOnTrack(0);
  animControlUI->SetAnimation(animation, 0).PlaySound(false, "VQ-racoon-" + animation).SetOnComplete(*this, [this](auto&) {
    SetUIToRandomIdle();
  });
}
void RacoonController::ReactToCorrectClick() {
  const char* const moods[] = {"angry", "sad", "afraid"};
  React(moods[Random::Range(0, 3)]);
}
void RacoonController::ReactToWrongClick() { React(Format("{0}{1}", Random::Range(0, 2) == 0 ? "laugh" : "tongue", Random::Range(1, 3))); }

void RacoonController::OnRacoonClicked() { React(Format("tongue{0}", Random::Range(1, 3))); }

void RacoonController::ShowInsideBox() {
  Object& racoon = animControlUI->object();
  racoon.SetActive(true);
  // A hiding still under way would switch him off at its end, so it goes first. moveSpeedInBox
  // serves as a time: a larger value is slower.
  Tweens::Cancel(racoon);
  racoon.Rectangle()->SetPosition(initialBoxPos);
  Tweens::MoveAnchored(racoon, targetBoxPos, moveSpeedInBox).SetEase(Ease::OutQuad);
}
void RacoonController::HideFromBox(float seconds) {
  Object& racoon = animControlUI->object();
  Tweens::Cancel(racoon);
  Tweens::MoveAnchored(racoon, initialBoxPos, seconds).OnComplete([&racoon] { racoon.SetActive(false); });
}

}  // namespace FindMissingObjects
