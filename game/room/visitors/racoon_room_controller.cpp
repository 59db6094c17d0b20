/*
 * Runs a chain of timed visits as routines: Visit waits, plays the walk and then the window scene,
 * and OnSequenceFinish begins the next wait. His ways are tweens on object(), and a scene goes on
 * when its tween completes, so a paused tween holds the routine too. The renderer's mask also
 * tells a tap which of the two scenes is on. GoAway can break off a visit at any point, and
 * StartSequence calls it before each new one.
 */
#include "game/room/visitors/racoon_room_controller.h"

#include "game/core/branches.h"
#include "game/core/save/saved_stats.h"
#include "game/core/session/game_manager.h"
#include "game/core/stats.h"

REGISTER_COMPONENT(RacoonRoomController).Operation("StartSequence", &RacoonRoomController::StartSequence);

// He doesn't disturb the first visit of a room, and doesn't come every time.
void RacoonRoomController::OnFirstRun() {
  visualTransform->SetActive(false);
  // The second condition lets him come in about one of two visits to the room. When he stays away,
  // the decor listeners aren't added either, so leaving the decor mode doesn't bring him.
  if (SavedStats::GetStat(Stats::DOGS_ROOM_ENTER_TIMES) <= 1 || Random::Range(0, 2) != 0) return;
  ActiveBranch::onDecorEnter.Add(*this, [this] { GoAway(); });
  ActiveBranch::onDecorExit.Add(*this, [this] { StartSequence(); });
  StartSequence();
}

// Also clears the flags: a fright that was cut off would otherwise make OnPointerClick ignore taps
// and keep OnFrame from resuming his way. sequencesPlayed_ stays, so the waits don't become short
// again.
void RacoonRoomController::GoAway() {
  StopRoutines();
  Tweens::Cancel(object());
  visualTransform->SetActive(false);
  isStartled_ = isPullingAFace_ = false;
}

// The world's clock runs on while the game is paused.
void RacoonRoomController::OnFrame() {
  const bool paused = GameManager::instance->IsGamePaused();
  // The exchange stores the new state and returns the old one, so what follows runs just on the
  // frame of a change.
  if (std::exchange(isPaused_, paused) == paused) return;
  if (paused) Tweens::Pause(object()), animControl->PauseAnimations();
  else animControl->UnpauseAnimations();
  // If he is still startled, his way stays paused; the end of the fright resumes it.
  if (!paused && !isStartled_) Tweens::Resume(object());
}

void RacoonRoomController::OnPointerClick(PointerEvent&) {
  if (GameManager::instance->InputShouldBeBlocked()) return;
  if (rend->mask != engine::MaskUse::None) return PullAFace();
  // A second tap during the fright is ignored, so the animation isn't begun anew.
  if (std::exchange(isStartled_, true)) return;
  Tweens::Pause(object());
  animControl->SetAnimation("afraid", 0).PlaySound(false, "VQ-racoon-afraid").SetOnComplete(*this, [this](auto&) {
    isStartled_ = false;
    animControl->SetAnimation("sideRun", 0).SetLoop();
    Tweens::Resume(object());
  });
}

// --- a visit ------------------------------------------------------------------------------------

void RacoonRoomController::StartSequence() {
  GoAway();
  // With two visits played, the factor is 3, and the default range of 20 to 60 seconds becomes 60
  // to 180.
  StartRoutine(Visit(Random::Range(sequenceDelayRange.x, sequenceDelayRange.y) * static_cast<float>(sequencesPlayed_ + 1)));
}

Routine RacoonRoomController::Visit(float delay) {
  co_await Seconds(delay);
  co_await Until([this] { return !isPaused_; });  // or he would run behind the panel
  co_await Finished(StartRoutine(PlayWalkSequence()));
  co_await Finished(StartRoutine(PlayNearWindowSequence()));
  OnSequenceFinish();
}

Routine RacoonRoomController::PlayWalkSequence() {
  // The window scene of the last visit has left its own layer, mask and size behind, so all three
  // are set back before he is shown.
  rend->SetSorting(DEFAULT_LAYER, DEFAULT_LAYER_ORDER);
  rend->mask = engine::MaskUse::None;
  visualTransform->SetLocalScale(Vec3(defaultSize));
  object().SetPosition(WhereOneLooks(leftSidePos1));
  visualTransform->SetActive(true);
  animControl->SetAnimation("sideRun", 0).PlaySound(false, "VQ-racoon-idle3");  // he has a plan
  co_await MoveTo(rightSidePos1, true);
  co_await MoveTo(leftSidePos2, false);
  co_await MoveTo(rightSidePos2, true);
}

Routine RacoonRoomController::PlayNearWindowSequence() {
  rend->SetSorting(NEAR_WINDOW_LAYER, NEAR_WINDOW_LAYER_ORDER);
  rend->mask = engine::MaskUse::VisibleInside;
  visualTransform->SetLocalScale(Vec3(nearWindowSize));
  object().SetPosition(NearestWindow());
  animControl->SetToSetupPose();
  animControl->SetAnimation("idle1", 0, true).SetLoop().PlaySound(false, "VQ-racoon-idle1");
  // Read after he was put below the window, as the height to which he ducks again. From 4 he rises
  // to 6.3 and returns to 4.
  const float hidden = object().LocalPosition().y;
  co_await Rises(hidden + PEEP_HEIGHT, RISES);
  PullAFace();
  // A tap meanwhile sets the flag again with a new face, and so can keep him at the window longer.
  co_await Until([this] { return !isPullingAFace_; });
  co_await Rises(hidden, DUCKS);
}

void RacoonRoomController::OnSequenceFinish() {
  ++sequencesPlayed_;
  StartSequence();
}

std::string RacoonRoomController::GetRandomReactionAnimName() {
  static const std::vector<std::string> faces{"tongue1", "tongue2", "angry", "laugh1", "laugh2"};
  return Random::Pick(faces);
}

// --- on the way ---------------------------------------------------------------------------------

// The places lie around the middle of the picture.
Vec3 RacoonRoomController::WhereOneLooks(const Ref<Object>& place) const {
  // Shifts a place by as much as the camera is away from the middle of the first two places. With
  // these at -10 and 10 and the camera at 4, he runs from -6 to 14.
  const float middle = (leftSidePos1->Position().x + rightSidePos1->Position().x) / 2;
  return place->Position() + Vec3(Camera::Main()->object().Position().x - middle, 0, 0);
}

Vec3 RacoonRoomController::NearestWindow() const {
  const float view = Camera::Main()->object().Position().x;
  Vec3 nearest = glm::mix(nearWindowLeftPos->Position(), nearWindowRightPos->Position(), Random::Value());
  // Begins with a random spot along the near window; another window replaces it if it is strictly
  // closer to the view. With the view at 3, a window at 5 beats a spot at -1.
  for (const auto& window : otherWindows)
    if (std::abs(window->Position().x - view) < std::abs(nearest.x - view)) nearest = window->Position();
  return nearest;
}

engine::Wait RacoonRoomController::MoveTo(const Ref<Object>& place, bool right) {
  Face(right);
  animControl->SetAnimation("sideRun", 0).SetLoop();
  // The goal is worked out once as the run begins, so a camera that moves meanwhile changes just
  // the next run.
  return {engine::Wait::kSignal, 0, {}, {}, [this, to = WhereOneLooks(place)](std::function<void()> resume) {
            Tweens::Move(object(), to, walkDuration).SetEase(Ease::Linear).OnComplete(std::move(resume));
          }};
}

void RacoonRoomController::PullAFace() {
  isPullingAFace_ = true;
  // Draws again until the face differs from the running animation, so a tap visibly changes it.
  // That ends because there are several faces to choose from.
  std::string face = GetRandomReactionAnimName();
  while (face == animControl->GetCurrentAnimationName()) face = GetRandomReactionAnimName();
  animControl->SetAnimation(face, 0).PlaySound(false, "VQ-racoon-" + face).SetOnComplete(*this, [this](auto&) { isPullingAFace_ = false; });
}

engine::Wait RacoonRoomController::Rises(float height, float seconds) {
  return {engine::Wait::kSignal, 0, {}, {}, [this, height, seconds](std::function<void()> resume) {
            Tweens::MoveLocalY(object(), height, seconds).SetEase(Ease::InCubic).OnComplete(std::move(resume));
          }};
}

void RacoonRoomController::Face(bool right) {
  // Takes the size without its sign, so facing the same way twice doesn't flip him: -0.8 becomes
  // 0.8 for right and stays -0.8 for left.
  const Vec3 size = visualTransform->LocalScale();
  visualTransform->SetLocalScale({right ? std::abs(size.x) : -std::abs(size.x), size.y, size.z});
}
