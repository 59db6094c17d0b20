/*
 * Holds what a companion does and feels: idling, walking, talking, sleeping and dancing.
 * currentState says what it does now, and stateAfterWalking what waits until it arrives;
 * OnTargetReached hands that over to SetAction. Body, emotion, special moves and accessories run
 * on separate animation tracks, so one can change while the others go on. The companion's place is
 * that of companionMovementContainer, which glides and teleports move, while in bed the whole
 * object hangs on its pet until LeaveBed takes it off.
 */
#include "game/sanctuary/companions/companion_controller_base.h"

#include "game/core/ground/nav_mesh_controller.h"
#include "game/core/save/saved_stats.h"
#include "game/core/session/game_manager.h"
#include "game/core/sound/sounds_controller.h"
#include "game/core/stats.h"
#include "game/sanctuary/companions/turning.h"

namespace Companion {

namespace {
constexpr float kLandsWithin = 5;
constexpr float kSpecialChance = 5;  // one arrival in so many

// The upper end of the range is excluded, hence the + 1: with 4 variants the suffix is 1 to 4.
std::string OneOf(const char* animation, int variants) { return animation + std::to_string(Random::Range(1, variants + 1)); }
Vec3 LookAngles(PetTypes::Rotation rotation) { return rotation == PetTypes::Rotation::Left ? Vec3(25, 0, 0) : Vec3(-25, 180, 0); }
}  // namespace

// A drawing has two sides. So that a turn is seen, it gets slim and tall on its way to the other one.
void ShowTurn(Object& look, Quat from) {
  constexpr float kSeconds = 0.2f, kSlim = 0.36f, kTall = 0.08f;
  // The look already has its new rotation here. Between two equal rotations the dot product is 1,
  // between the two of LookAngles it is 0, so just a real change of side is shown. During a
  // running turn the scale is in between and mustn't be taken for the true size.
  if (std::abs(glm::dot(from, look.Rotation())) > 0.5f || Tweens::IsRunning(look)) return;
  const auto turn = [look = Ref(&look), size = look.LocalScale()](float t) {
    // turned goes from 0 to 1 at half time and back. At t = 0.25 it is 0.5: the width is -0.82 and
    // the height 1.04 of the size. The minus mirrors the look in the first half, so it seems to
    // face the old side still.
    const float turned = 1 - std::abs(2 * t - 1), side = t < 0.5f ? -1.0f : 1.0f;
    if (look) look->SetLocalScale(size * Vec3(side * (1 - kSlim * turned), 1 + kTall * turned, 1));
  };
  // Applied at once, or the new side could be seen for a moment before the tween's first step.
  turn(0);
  Tweens::Value(look, 0.0f, 1.0f, kSeconds, turn);
}

void CompanionControllerBase::OnCreated() {
  // Begins in the idle state, without the chance of a special animation.
  OnTargetReached(false);
  Loop(ACCESSORY_02_ANIM, ACCESSORY_TRACK);
}
void CompanionControllerBase::OnEnabled() { companionsInRoom.emplace_back(this); }
void CompanionControllerBase::OnDisabled() {
  // Takes out entries whose companion is gone as well.
  std::erase_if(companionsInRoom, [this](auto& one) { return !one || one == this; });
}
void CompanionControllerBase::OnPointerClick(PointerEvent&) {
  if (currentState != State::Dancing || GameManager::instance->InputShouldBeBlocked()) return;
  ChangeDanceAnim();
  TryDisableTapHint();
}

void CompanionControllerBase::SetBreedAndSkin(CompanionBreed newBreed) {
  breed = newBreed;
  if (animControl) animControl->SetSkin(SkinOf(breed));
  // Has to follow the new breed, since it acts on the third tier alone.
  SetParticlesState(true);
}

// --- states -------------------------------------------------------------------------------------

void CompanionControllerBase::Loop(const std::string& animation, int track) {
  if (animControl) animControl->SetAnimation(animation, track).SetLoop();
}
// The next step hangs on the animation's end: without animControl, then isn't called at all.
void CompanionControllerBase::PlayThen(const char* animation, std::function<void()> then) {
  if (animControl) animControl->SetAnimation(animation, 0).SetOnComplete(*this, [then = std::move(then)](auto&) { then(); });
}

// Sleep leaves the idle loop at speed 0, so the speeds are set to 1 again here.
void CompanionControllerBase::SetToIdle() {
  currentState = State::Idling;
  Loop(IDLE_ANIM, 0);
  if (animControl) animControl->SetCurrentTrackTimeScale(1);
  Loop(MOVEMENT_01_ANIM, MOVEMENT_TRACK);
  if (animControl) animControl->SetCurrentTrackTimeScale(1);
}

void CompanionControllerBase::OnTargetReached(bool canPlaySpecial) {
  SetToIdle();
  // A waiting action goes before any special animation.
  if (stateAfterWalking != State::None) return SetAction();
  const std::string feeling = animControl ? animControl->GetCurrentAnimationName(EMOTION_TRACK) : "";
  const bool suffers = feeling == EMOTION_SAD_ANIM || feeling == EMOTION_SLEEPY_ANIM;
  // The chance is one in five: a random 0.15 gives 0.75 and plays, 0.3 gives 1.5 and doesn't.
  if (emotion == CompanionEmotion::Happy && !suffers && canPlaySpecial && Random::Value() * kSpecialChance < 1) PlaySpecialAnimation();
}

void CompanionControllerBase::SetAction() {
  if (currentState != State::DressUp && currentState != State::Idling) return;  // it arrives first
  // Taken out as it is read, so the next arrival doesn't repeat it. Before that, a call in another
  // state has returned and left it waiting. Actions other than sleeping and talking are dropped
  // here.
  const State action = std::exchange(stateAfterWalking, State::None);
  if (action == State::Sleeping) return SetToSleeping();
  if (action != State::InteractingWithPets) return;
  currentState = State::InteractingWithPets;
  Loop(OneOf(TALK_ANIM, 4), 0);
  SetRotation(GetPetRotation());
}

void CompanionControllerBase::FinishAction() {
  stateAfterWalking = State::None;
  SetToIdle();
}

// Unlike FinishAction, it leaves stateAfterWalking as it is. The bed comes first because SetToIdle
// overwrites the state by which it is known.
void CompanionControllerBase::CancelAllActions() {
  if (currentState == State::Sleeping) LeaveBed();
  CancelMoving();
  SetToIdle();
}

// --- feelings -----------------------------------------------------------------------------------

// Asked for again and again while the mood lasts.
void CompanionControllerBase::Feel(const std::string& animation) {
  if (animControl && animControl->GetCurrentAnimationName(EMOTION_TRACK) != animation) Loop(animation, EMOTION_TRACK);
}
void CompanionControllerBase::SetToHappy() {
  // Compares just the beginning of the name, so either happy variant may run on and isn't swapped
  // at each call.
  if (animControl && !animControl->GetCurrentAnimationName(EMOTION_TRACK).starts_with(EMOTION_HAPPY_ANIM))
    Loop(OneOf(EMOTION_HAPPY_ANIM, 2), EMOTION_TRACK);
}

void CompanionControllerBase::PlaySpecialAnimation() {
  if (!animControl) return;
  animControl->SetEmptyAnimation(SPECIAL_TRACK);
  animControl->SetAnimation(SPECIAL_COMPANION_ANIM, SPECIAL_TRACK).SetOnComplete(*this, [this](auto&) {
    animControl->SetEmptyAnimation(SPECIAL_TRACK);
    // Takes up an action that was asked for meanwhile; false keeps a second special animation from
    // following at once.
    if (currentState == State::Idling) OnTargetReached(false);  // it may have set out or gone to bed meanwhile
  });
}

// --- bed ----------------------------------------------------------------------------------------

void CompanionControllerBase::SetToSleeping() {
  // The wish to lie there at once holds for one time; the next sleep begins with the jump again.
  if (std::exchange(resetToSleep, false)) return ResetToSleep();
  currentState = State::Sleeping;
  if (!Flies()) return JumpIntoBed();
  LieDown();
  Sleep();
}

// From now on it moves with its pet.
void CompanionControllerBase::LieDown() {
  if (const PetBehaviour* pet = GetPet()) object().SetParent(&pet->object());
  SetSortingOrder(IN_BED_ORDER);
}

// Three animations follow one another, each started by the end of the last. The glide lasts as
// long as the middle one, so both arrive together.
void CompanionControllerBase::JumpIntoBed() {
  PlayThen(JUMP_START_ANIM, [this] {
    Object* place = GetFollowTransform();
    const float duration = animControl->GetAnimationDuration(JUMP_ANIM);
    if (place) {
      SetRotationToLookAt(place->Position());
      SimulateMovementInFixedDuration(duration, *place);
    }
    // Halfway through the jump it changes to the pet's parent and order: after 0.4 seconds of 0.8.
    // The id is kept so that LeaveBed can call this off.
    changesPlace_ = Tweens::Call(*this, duration / 2, [this] { LieDown(); }).Id();
    PlayThen(JUMP_ANIM, [this] {
      PlayThen(JUMP_END_ANIM, [this] {
        Sleep();
      });
    });
  });
}

// Back in the room after a while: both have slept on.
void CompanionControllerBase::ResetToSleep() {
  CancelMoving();
  // The pet's skeleton goes first, because TeleportToPet finds the place by a bone.
  if (const PetBehaviour* pet = GetPet(); pet && pet->petAnimationsController) pet->petAnimationsController->UpdateSkeleton(1);
  TeleportToPet(true);
  SetToIdle();
  // Set after SetToIdle, which has just made it Idling.
  currentState = State::Sleeping;
  LieDown();
  if (animControl) animControl->SetEmptyAnimation(SPECIAL_TRACK);
  Sleep();
}

// Nobody looks about who sleeps: what it does when it idles stands still meanwhile.
void CompanionControllerBase::Sleep() {
  if (!animControl) return;
  animControl->GetSkeletonAnimation()->State().Set(0, IDLE_ANIM, true)->speed = 0;
  Loop(EMOTION_SLEEPING_ANIM, EMOTION_TRACK);
}

// A jumper stays in the Sleeping state until FinishAction at the end of its landing, so
// CancelAllActions in mid-jump still gets it out of bed. Flyers leave without a jump.
void CompanionControllerBase::JumpOutOfBed() {
  if (currentState != State::Sleeping) return;
  SetToHappy();
  if (!Flies()) return PlayThen(JUMP_START_ANIM, [this] { LandBesideBed(); });
  LeaveBed();
  FinishAction();
}

void CompanionControllerBase::LandBesideBed() {
  Vec3 landing = Position();
  landing.y = 0;
  if (NavMeshController::instance) landing = NavMeshController::instance->FindPositionWithinNavmesh(landing, kLandsWithin).second;
  SimulateMovementInFixedDuration(animControl->GetAnimationDuration(JUMP_ANIM), landing);
  PlayThen(JUMP_ANIM, [this, landing] {
    LeaveBed();
    // LeaveBed ends the glide and keeps the place reached so far; this then puts it exactly on the
    // landing.
    TeleportToPos(landing);
    PlayThen(JUMP_END_ANIM, [this] { FinishAction(); });
  });
}

// Undoes LieDown, also in the middle of a jump. Both tweens are cancelled first: a late LieDown
// would hang it on the pet again, and a running glide would go on moving it.
void CompanionControllerBase::LeaveBed() {
  Tweens::Cancel(std::exchange(changesPlace_, 0));
  Tweens::Cancel(std::exchange(glide_, 0));
  // Read before the parent changes and given back to the container afterwards, so it stays where
  // it is seen while its object goes back to the origin of the pet's container.
  const Vec3 place = Position();
  object().SetParent(GetPet() ? GetPet()->GetPetContainer() : nullptr);
  object().SetLocalPosition(Vec3(0));
  object().SetLocalEuler(Vec3(0));
  if (companionMovementContainer) companionMovementContainer->SetPosition(place);
  SetSortingOrder(0);
}

// --- dancing ------------------------------------------------------------------------------------

void CompanionControllerBase::StartDancing() {
  // Gets it out of bed and stops its walk. It ends in Idling, so Dancing has to be set after it.
  CancelAllActions();
  currentState = State::Dancing;
  // The dance runs on the special track, above the idle loop that CancelAllActions has started;
  // EndDancing just empties that track.
  Loop(Random::Value() < 0.5f ? DANCE_ANIM : SPECIAL_COMPANION_ANIM, SPECIAL_TRACK);
  SetTouchable(true);
  TryEnableTapHint();
}
// Swaps between the two dances, so each tap shows a change.
void CompanionControllerBase::ChangeDanceAnim() {
  const bool special = animControl && animControl->GetCurrentAnimationName(SPECIAL_TRACK) == SPECIAL_COMPANION_ANIM;
  Loop(special ? DANCE_ANIM : SPECIAL_COMPANION_ANIM, SPECIAL_TRACK);
}
void CompanionControllerBase::EndDancing() {
  currentState = State::Idling;
  if (animControl) animControl->SetEmptyAnimation(SPECIAL_TRACK);
  SetTouchable(false);
  DisableTapHint();
}
// Otherwise fingers reach what is behind it.
void CompanionControllerBase::SetTouchable(bool on) {
  // The collider sits on the movement container and is switched on for the dance alone by these
  // methods.
  if (auto* touch = companionMovementContainer ? companionMovementContainer->Get<Collider>() : nullptr) touch->SetEnabled(on);
}

// One hand for all, beside somebody whom the player sees.
void CompanionControllerBase::TryEnableTapHint() {
  if (!tapHintHand || SavedStats::GetStat(Stats::COMPANION_DANCE_CLICKED) != 0) return;
  const auto points = [](const auto& one) { return one && one->tapHintHand && one->tapHintHand->IsActive(); };
  // Shows the hand if no companion in the room has an active one and this one is on screen. Who
  // comes on screen later isn't asked again here.
  if (std::none_of(companionsInRoom.begin(), companionsInRoom.end(), points) && animControl->GetSkeletonAnimation()->IsOnScreen())
    tapHintHand->SetActive(true);
}
void CompanionControllerBase::TryDisableTapHint() {
  if (!tapHintHand || SavedStats::GetStat(Stats::COMPANION_DANCE_CLICKED) != 0) return;
  // From now on both hint methods return at their first check, so the hands of all companions are
  // hidden in this call.
  SavedStats::SetStat(Stats::COMPANION_DANCE_CLICKED, 1);
  for (const auto& companion : std::vector(companionsInRoom))
    if (companion) companion->DisableTapHint();
}
void CompanionControllerBase::DisableTapHint() {
  if (tapHintHand) tapHintHand->SetActive(false);
}

// --- places -------------------------------------------------------------------------------------

Vec3 CompanionControllerBase::Position() const {
  return companionMovementContainer ? companionMovementContainer->Position() : object().Position();
}
Object* CompanionControllerBase::GetFollowTransform() const { return boneFollower ? &boneFollower->object() : nullptr; }

void CompanionControllerBase::EnableMovement() {
  if (auto* mover = MoveController()) mover->EnableMovement();
}
void CompanionControllerBase::CancelMoving() {
  if (auto* mover = MoveController()) mover->CancelMoving();
  else engine::Log::Error(Name() + " has a move controller missing!");
}

// The bone follower is brought up to date first, or the companion would land where the bone was
// before. The effects are stopped for the move and started again after it. Just a walker that
// doesn't ignore the agent hands its goal to the mover.
void CompanionControllerBase::TeleportToPet(bool ignoreAgent) {
  UpdateBoneFollower();
  SetParticlesState(false);
  Object* place = GetFollowTransform();
  if (auto* mover = MoveController()) mover->Teleport(!Flies() && !ignoreAgent ? place : nullptr);
  else if (place && companionMovementContainer) companionMovementContainer->SetPosition(place->Position());
  SetParticlesState(true);
}
void CompanionControllerBase::TeleportToPos(Vec3 position) {
  SetParticlesState(false);
  if (companionMovementContainer) companionMovementContainer->SetPosition(position);
  SetParticlesState(true);
}
void CompanionControllerBase::SetWalkToPos(Vec3 position) {
  // Moves the goal, not the companion: this is the object that GetFollowTransform gives to others
  // as the place to go to.
  if (Object* place = GetFollowTransform()) place->SetPosition(position);
}

void CompanionControllerBase::SetRotation(Rotation rotation) {
  if (rotation == Rotation::None || !animControl) return;
  Object& look = animControl->object();
  // Kept from before the change, because ShowTurn compares the old side with the new one.
  const Quat before = look.Rotation();
  look.SetEuler(LookAngles(rotation));
  ShowTurn(look, before);
}
void CompanionControllerBase::SetRotationToLookAt(Vec3 position) {
  // A goal further right gives a negative difference and so Right. Rounding to four places makes
  // tiny differences 0: from 2.00001 to 2.00003 counts as the same place and gives Left.
  SetRotation(engine::RoundHalfEven(Position().x - position.x, 4) >= 0 ? Rotation::Left : Rotation::Right);
}
void CompanionControllerBase::SetSortingOrder(int order) {
  if (sortingGroup) sortingGroup->order = order;
}
void CompanionControllerBase::SetSortingLayer(const std::string& layerName) {
  if (sortingGroup) sortingGroup->sortingLayer = layerName;
}

void CompanionControllerBase::EnableBoneFollower(engine::WorldSkeleton& skeleton, const std::string& boneName) {
  if (!boneFollower) return;
  // The skeleton needs its bones before the follower is told to look for one by name.
  skeleton.Initialize();
  boneFollower->skeleton = static_cast<Component*>(&skeleton);
  boneFollower->SetBone(boneName);
  boneFollower->SetEnabled(true);
}
void CompanionControllerBase::DisableBoneFollower() {
  if (boneFollower) boneFollower->SetEnabled(false);
}
void CompanionControllerBase::UpdateBoneFollower() {
  if (boneFollower && boneFollower->IsEnabled()) boneFollower->UpdateNow();
}

void CompanionControllerBase::SimulateMovementInFixedDuration(float duration, Object& target) {
  // The goal is asked for at each step, so the glide follows a pet that moves. If the object
  // disappears, its last known place is used to the end.
  Glide(duration, [place = Ref(&target), last = target.Position()]() mutable { return last = place ? place->Position() : last; });
}
void CompanionControllerBase::SimulateMovementInFixedDuration(float duration, Vec3 targetPosition) {
  Glide(duration, [targetPosition] { return targetPosition; });
}
// The start stays fixed while the goal may move: halfway from 0 to 4 is 2, but if the goal has
// gone to 6 by then, it is 3.
void CompanionControllerBase::Glide(float duration, std::function<Vec3()> target) {
  if (!companionMovementContainer) return;
  SetRotationToLookAt(target());
  const auto move = [this, start = Position(), target = std::move(target)](float part) {
    if (companionMovementContainer) companionMovementContainer->SetPosition(engine::Lerp(start, target(), Clamp01(part)));
  };
  // Two glides at once would both set the position, so a new one replaces the old. LeaveBed needs
  // the id to stop it.
  Tweens::Cancel(glide_);
  glide_ = Tweens::Value(*this, 0, 1, duration, move).Id();
}

// --- the rest -----------------------------------------------------------------------------------

void CompanionControllerBase::SetParticlesState(bool on) {
  if (!IsTierThree() || !particles) return;
  particles->SetActive(on);
  // The list includes inactive children, and each effect is started or stopped by itself.
  for (auto* effect : particles->GetAllInChildren<engine::Particles>(true)) on ? effect->Play(false) : effect->Stop(false);
}
// Takes away the particles already in the air, which stopping the effects is not asked to do.
void CompanionControllerBase::ResetParticles() {
  if (!IsTierThree() || !particles) return;
  for (auto* effect : particles->GetAllInChildren<engine::Particles>(true)) effect->Clear(false);
}
void CompanionControllerBase::RemoveAudioSource() {
  if (!animControl || !Sounds::SoundsController::instance) return;
  for (const auto& source : animControl->audioSources)
    if (source) Sounds::SoundsController::instance->RemoveEffectAudioSource(*source);
}
void CompanionControllerBase::Remove() {
  // The sources are signed off while animControl can still name them, before the object goes.
  RemoveAudioSource();
  object().Destroy();
}

}  // namespace Companion
