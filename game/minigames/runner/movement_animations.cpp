// How the run looks and sounds. Dog and board have motions of the same names and play them together.
#include "game/core/save/saved_stats.h"
#include "game/core/sound/sounds_controller.h"
#include "game/core/stats.h"
#include "game/minigames/runner/movement_controller.h"

namespace MiniGames::Runner {

namespace {

// One of them plays without the rocket, the other with it.
struct Motion {
  std::string plain, boosted;
  // The index is the boost flag itself, so kRide[boostEnabled_] picks the right one of the pair
  // without a branch at the call.
  const std::string& operator[](bool boost) const { return boost ? boosted : plain; }
};
const Motion kCrouch{"00crouch", "00crouchSpeedBoost"}, kFall{"00fall", "00fallSpeedBoost"}, kRide{"00ride01", "00rideSpeedBoost"};
const Motion kJump{"00jump01", "00jumpSpeedBoost01"}, kFly{"00jump02", "00jumpSpeedBoost02"};
const Motion kDoubleJump{"00doubleJump", "00doubleJumpSpeedBoost"};
const std::string kFlourish = "00ride02", kRideSound = "VQ-00ride01";
const std::string kFriendRide = "00skateboardRide", kFriendFly = "00skateboardJump2", kFriendFall = "00skateboardFall";

// Starts the motion only if track 0 isn't playing it yet, so it can be asked for in every frame
// without beginning again from its first picture. A null control is let through, because
// FriendOnWheels() gives null when nobody rolls along.
void Loop(AnimationsController* control, const std::string& motion) {
  if (control && !control->IsAnimationPlaying(0, motion)) control->SetAnimation(motion, 0).SetLoop();
}

}  // namespace

void MovementController::OnFrame() {
  const auto isAsked = [](engine::Key key) { return engine::Keys::WentDown(key) && SavedStats::GetStat(Stats::CHEATS_ENABLED) != 0; };
  if (isAsked(engine::Key::B)) SetBoost();
  if (isAsked(engine::Key::S)) SetShield();
  // Friend and rope come before the return below, so they still settle behind the dog while the
  // round is paused or over.
  PullFriend();
  DrawRope();
  if (gameOver_ || gamePaused_) return;
  ShowDistance();
  if (animationsPausedLeft_ <= 0 && !dropping_) Animate();
}

// Picks one motion by rank: ducking first, then the air, then the road.
void MovementController::Animate() {
  const float upwards = rb_->Velocity().y;
  // Rolling off something without a jump counts as falling too. The height keeps a dog at road
  // level out of it, whatever its downward speed is just then.
  const bool falls = upwards < -3 && object().Position().y >= initialPos_.y + 0.1f;
  if (crouching_) Loop(animationsController.get(), kCrouch[boostEnabled_]);
  else if (jumpsCount_ > 0 || falls) AnimateAir(upwards);
  else AnimateRide();
}

// Each jump has its motion once; it floats on until it falls.
void MovementController::AnimateAir(float upwards) {
  if (jumpsCount_ > 0) StopRideSound();
  AnimationsController *dog = animationsController.get(), *little = FriendOnWheels();
  // A second jump turns into the fall sooner than a first: at -5 the first still floats, while the
  // second already falls. Without any jump, a speed between -3 and -8 changes nothing, since
  // shownJump_ and jumpsCount_ are both 0 below.
  if (upwards < -8 || (jumpsCount_ > 1 && upwards < -3)) {
    Loop(dog, kFall[boostEnabled_]);
    return Loop(little, kFriendFall);
  }
  // Remembers which jump was shown last. The second jump makes it 1 against 2 and starts the
  // double jump; in later frames the numbers agree and the motion is left alone. Land() sets both
  // back to 0.
  if (std::exchange(shownJump_, jumpsCount_) == jumpsCount_) return;
  const std::string& jump = (jumpsCount_ > 1 ? kDoubleJump : kJump)[boostEnabled_];
  // The boost is looked up again when the jump motion ends, so a rocket that began or burnt out in
  // the air gets the matching float.
  dog->SetAnimation(jump, 0).SetLoop(false).SetOnComplete(*this, [this](auto&) { Loop(animationsController.get(), kFly[boostEnabled_]); });
  if (little)
    little->SetAnimation("00skateboardJump1", 0).SetLoop(false).SetOnComplete(*this, [little](auto&) { Loop(little, kFriendFly); });
}

void MovementController::AnimateRide() {
  AnimationsController& dog = *animationsController;
  // Counts only in frames on the road; jumps and ducking hold the wait up.
  timeSinceLastIdleAnimation_ += Time::Delta();
  // The wait begins at 0, so the flourish comes with the first ride without a rocket; after that a
  // new wait is drawn each time.
  if (!boostEnabled_ && timeSinceLastIdleAnimation_ >= currentIdleAnimationWaitTime_) {
    timeSinceLastIdleAnimation_ = 0;
    currentIdleAnimationWaitTime_ = Random::Range(idleAnimationsFrequencyRange.x, idleAnimationsFrequencyRange.y);
    dog.SetAnimation(kFlourish, 0).SetLoop(false).SetOnComplete(*this, [this](auto&) { Loop(animationsController.get(), kRide[false]); });
  } else if (boostEnabled_ || !dog.IsAnimationPlaying(0, kFlourish)) {
    Loop(&dog, kRide[boostEnabled_]);
  }
  Loop(FriendOnWheels(), boostEnabled_ ? kFriendFly : kFriendRide);
  if (!boostEnabled_) PlayRideSound();
}

// --- sounds ---------------------------------------------------------------------------------------

void MovementController::PlayEffect(const std::string& sound, float volume) {
  if (auto* sounds = Sounds::SoundsController::instance.get()) sounds->PlayOneShot(sound, effectsAudioSource.get(), volume);
}
void MovementController::PlayRideSound() {
  if (auto* sounds = Sounds::SoundsController::instance.get()) sounds->PlayOnce(kRideSound, true, loopsAudioSource.get());
}
void MovementController::StopRideSound() {
  if (auto* sounds = Sounds::SoundsController::instance.get()) sounds->StopPlaying(kRideSound, loopsAudioSource.get());
}
// Covers the loop source and those of the dog's motions. The source for single effects is left
// out, so a short sound plays to its end even in a pause.
void MovementController::PauseLoops(bool pause) {
  const auto change = [pause](const Ref<AudioSource>& source) {
    if (source) pause ? source->Pause() : source->Resume();
  };
  change(loopsAudioSource);
  for (const auto& source : animationsController->audioSources) change(source);
}
void MovementController::StopMotionSound(std::size_t track) {
  const auto& sources = animationsController->audioSources;
  // The track number serves as the index of its source; a track without one is passed over.
  if (track < sources.size() && sources[track]) sources[track]->Stop();
}

// --- the friend -----------------------------------------------------------------------------------

AnimationsController* MovementController::FriendOnWheels() const {
  // Null means that there is no friend or that it doesn't roll on a board. The callers take this
  // as the sign that there is nothing to pull, animate or tie a rope to.
  if (!companion_ || companion_->movementType != Companion::CompanionMovementType::Walking) return nullptr;
  return companion_->animControl.get();
}

void MovementController::SetCompanion(Companion::MinigameCompanionController& companion) {
  companion_ = companion;
  if (companion.Flies()) {
    companion.object().SetParent(nullptr);
    companion.EnableMovement(*animationsController->GetSkeletonAnimation());
  }
  // Starts the easing in PullFriend() from where the friend is now; from 0 it would first slide in
  // from the wrong height.
  friendHeight_ = companion.object().Position().y;
  AnimationsController* little = FriendOnWheels();
  if (ropeRenderer) ropeRenderer->object().SetActive(little);
  if (!little) return;
  little->SetAnimation(kFriendRide, 0).SetLoop();
  // A friend that joins during a pause missed the call that stopped the others, so it is stopped
  // here and goes on with them later.
  if (gamePaused_) little->PauseAnimations();
}

void MovementController::SetCompanionActive(bool state) {
  if (!companion_ || companion_->object().IsActive() == state) return;
  companion_->object().SetActive(state);
  if (ropeRenderer && FriendOnWheels()) ropeRenderer->object().SetActive(state);
}

// On its rope it meets everything a moment after the dog. Behind the rocket it flies like a kite, clear of the flame.
void MovementController::PullFriend() {
  if (!FriendOnWheels()) return;
  const float height = object().Position().y + (boostEnabled_ ? ABOVE_FLAME : 0);
  // Easing by the exponent covers the same part of the gap at any frame rate. One frame of 1/60 s
  // closes about 18% of it; two of them close about 33%, as does one frame of 1/30 s.
  friendHeight_ = Lerp(friendHeight_, height, 1 - std::exp(-FRIEND_HURRY * Time::Delta()));
  const Vec3 at = companion_->object().Position();
  companion_->object().SetPosition({at.x, friendHeight_, at.z});
}

void MovementController::DrawRope() {
  if (!ropeRenderer || !ropeRenderer->object().IsActive() || !companion_) return;
  // A friend without a place for the rope on its board is tied at its own position.
  const Object& little = companion_->skateboardStickPos ? *companion_->skateboardStickPos : companion_->object();
  ropeRenderer->points = {enginePos->Position(), little.Position() + ROPE_END};
}

}  // namespace MiniGames::Runner
