/*
 * Five independent components that give a room some life: a tree, curtains, a balloon, a timed
 * sound player and a background object that takes over a chosen theme. They share no state. The
 * animated ones react to pointer events through their animation controller, and where motion must
 * go on, a completion callback or a delayed call starts the next step.
 */
#include "game/room/props/room_props.h"

#include "game/core/save/saved_stats.h"
#include "game/core/session/game_manager.h"
#include "game/core/session/taps.h"
#include "game/core/sound/haptic_feedback_controller.h"
#include "game/core/sound/sounds_controller.h"
#include "game/core/stats.h"
#include "game/economy/calendar/holiday_pass_controller.h"

REGISTER_COMPONENT(ChristmasTreeController);
REGISTER_COMPONENT(CurtainsController);
REGISTER_COMPONENT(BallonController).Operation("PlayBallonExplosionSound", &BallonController::PlayBallonExplosionSound);
REGISTER_COMPONENT(RandomSoundsPlayer);
REGISTER_COMPONENT(BackgroundSkeletonSkinController);

using Sounds::SoundsController;

// --- the tree -----------------------------------------------------------------------------------

void ChristmasTreeController::OnFirstRun() {
  Idle();
  // The lights run on track 1 and idle and click on track 0, so touching the tree doesn't
  // interrupt the lamps.
  PlayLightsAnimation();
}
void ChristmasTreeController::Idle() { animationsController->SetAnimation("00idle", 0).SetLoop(); }
void ChristmasTreeController::PlayLightsAnimation() {
  // Each finished pattern draws the next one, which keeps the lights going without a loop on a
  // single animation.
  animationsController->SetAnimation("01lights" + std::to_string(Random::Range(1, 5)), 1).SetOnComplete(*this, [this](auto&) {
    PlayLightsAnimation();
  });
}

void ChristmasTreeController::OnPointerDown(PointerEvent&) {
  // The click animation plays once, so the idle loop has to be set again afterwards.
  animationsController->SetAnimation("00click", 0).SetOnComplete(*this, [this](auto&) { Idle(); });
}
void ChristmasTreeController::OnPointerClick(PointerEvent&) {
  // The progress must be greater than 4: a player at 4 gets no panel, one at 5 does.
  if (HolidayPassController::instance && GameManager::instance->IsHolidayPeriod(HolidayType::AdventEvent) &&
      SavedStats::GetStat(Stats::TUTORIAL_PROGRESS, 0) > MIN_TUTORIAL_PROGRESS_FOR_ADVENT)
    HolidayPassController::instance->OpenCloseHolidayPassPanel();
}

// --- curtains -----------------------------------------------------------------------------------

void CurtainsController::OnPointerClick(PointerEvent&) {
  // Checked before the flip, so an ignored tap leaves isClosed_ in step with the last animation.
  // The first accepted tap closes the curtains.
  if (!TapsAreHeard()) return;
  isClosed_ = !isClosed_;
  animControl->SetAnimation(isClosed_ ? "close" : "open", 0);
}

// --- a balloon ----------------------------------------------------------------------------------

void BallonController::OnFirstRun() {
  Object& place = Object::Create("Ballon Audio Source");
  // The position is taken once, here; the source doesn't follow the balloon if that is moved
  // later.
  place.SetPosition(object().Position());
  audioSource_ = &place.Add<AudioSource>();
  audioSource_->spatial = true;
  audioSource_->rolloff = distanceCurve;
  // The field maxDistance counts only with overrideMaxDistance set; otherwise the constant 27.64
  // applies.
  audioSource_->maxDistance = overrideMaxDistance ? maxDistance : AUDIO_SOURCE_MAX_DISTANCE;
  if (SoundsController::instance) SoundsController::instance->AddEffectAudioSource(*audioSource_);
}
void BallonController::OnDestroying() {
  if (!audioSource_) return;
  // Undoes the registration from OnFirstRun, and has to come before the source's object is
  // destroyed.
  if (SoundsController::instance) SoundsController::instance->RemoveEffectAudioSource(*audioSource_);
  audioSource_->object().Destroy();
}

void BallonController::OnPointerDown(PointerEvent&) {
  // A burst balloon ignores taps until HangUp clears the flag 12 seconds later.
  if (std::exchange(isBurst_, true)) return;
  animationsController->SetAnimation("pop", 0, true);
  PlayBallonExplosionSound();
  Tweens::Call(*this, HUNG_UP_AGAIN, [this] { HangUp(); });
}
void BallonController::HangUp() {
  isBurst_ = false;
  // Clears the pose that the pop animation left behind before idle starts.
  animationsController->SetToSetupPose();
  animationsController->SetAnimation("idle", 0, true).SetLoop();
  object().SetLocalScale(Vec3(0.1f));
  // OutBack goes a little past full size and settles back.
  Tweens::Scale(object(), Vec3(1), 0.6f).SetEase(Ease::OutBack);
}

void BallonController::PlayBallonExplosionSound() {
  SoundsController* sounds = SoundsController::instance.get();
  // Muted sound skips the haptic pulse too.
  if (!sounds || sounds->GetSoundsMuted()) return;
  HapticFeedbackController::Pulse(HapticDuration::Light);
  // Volume and pitch are drawn anew for each pop, by default from 0.65 to 1 and from 0.6 to 1.7.
  sounds->PlayOneShot("VQ-balloon-pop-0" + std::to_string(Random::Range(1, 4)), audioSource_.get(),
                      Random::Range(volumeRange.x, volumeRange.y), Random::Range(pitchRanges.x, pitchRanges.y));
}

// --- a sound now and then -----------------------------------------------------------------------

void RandomSoundsPlayer::OnFrame() {
  passedTime_ += Time::Delta();
  // If the wait drawn is 12 seconds, the sound starts on the first frame at or after 12. Wait then
  // sets the time to zero and draws again, even when there is no SoundsController, so the gap runs
  // from start to start.
  if (passedTime_ < currWaitTime_) return;
  if (SoundsController::instance) SoundsController::instance->PlayRandom(soundName, false, source.get(), 1, false);
  Wait();
}

// --- far away -----------------------------------------------------------------------------------

void BackgroundSkeletonSkinController::OnFirstRun() {
  if (!skinChanger) skinChanger = object().GetInChildren<Decor::DecoratableSkin>(true);
  if (!skinChanger) return engine::Log::Error(Name() + " doesn't have 'DecoratableSkin' component!");
  // Without item data, or while its building is locked, the skin keeps the look it has.
  if (itemData && !itemData->IsLockedByBuilding()) skinChanger->ChangeItemTheme(DecorData::GetSelectedTheme(itemData->id), false, false);
}
