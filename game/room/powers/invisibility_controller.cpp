/*
 * Runs a bunny's attempts to vanish and the time it then spends invisible. An attempt plays an
 * animation on the body and listens to the skeleton's events; the event invisibilityOn inside it
 * makes the change, not the code that began the attempt. From then on OnFrame counts the time down
 * and keeps the duplicate in step with the hidden body, while OnPetStateChanged decides when it
 * ends. A nonzero events_ means that an attempt is being watched, IsInvisible that one has worked,
 * and the two are ended separately.
 */
#include "game/room/powers/invisibility_controller.h"

#include "engine/skeleton/rig_check.h"
#include "game/core/session/scenes_management.h"

REGISTER_COMPONENT(InvisibilityController);

using Stage = PetTypes::Stage;

namespace {

// Animations on different tracks play together, so the glitter, the age and the invisibility go on
// while the body's animation on track 0 changes.
enum Track { kBody = 0, kEmotion = 2, kAge = 6, kDiaper = 7, kPattern = 8, kInvisibility = 9 };
constexpr const char *kVanishes = "adult00invisibility", *kTries = "adult00idleSpecialGlitterBunny", *kRefuses = "child00refuseAction",
                     *kTaDa = "adult00idleSpecialBlackBunny", *kGlitter = "08pattern", *kInvisible = "09invisibility", *kGrows = "06age",
                     *kGrownUp = "07ageDiaperPacifier";
constexpr const char *kBubble = "vanish", *kFizzle = "fizzle";

ASK_FOR_ANIMATIONS([] {
  engine::AnimationWishes wishes{{"shimmer", kBubble}, {"shimmer", kFizzle}};
  for (const char* name : {kVanishes, kTries, kRefuses, kTaDa, kGlitter, kInvisible}) wishes.push_back({"bunny", name});
  return wishes;
});

}  // namespace

void InvisibilityController::OnCreated() {
  animControlDuplicate->object().SetActive(false);
  shimmer->object().SetActive(false);
}

// --- every frame --------------------------------------------------------------------------------

void InvisibilityController::OnFrame() {
  if (IsBaby()) return;
  // Started once, on the first frame on which the bunny is no baby, since it may grow up while the
  // component lives.
  if (!std::exchange(patternEnabled, true)) animControl->SetAnimation(kGlitter, kPattern).SetLoop();
  if (IsInvisible) ApplyInvisibility();
}

void InvisibilityController::ApplyInvisibility() {
  // Runs on below zero and ends nothing by itself. With 10 drawn, a bunny that does the same thing
  // for 12 stays invisible until its next change of state.
  invisibilityTimeLeft -= Time::Delta();
  SyncInvisibleSkeletonParams();
}

void InvisibilityController::SyncInvisibleSkeletonParams() {
  // Starts at -1, which no alpha from 0 to 1 equals, so the first pass sets the track. After that
  // it is touched only when the bunny has grown.
  if (ageAlpha != GetPetAgeAlpha()) {
    ageAlpha = GetPetAgeAlpha();
    animControlDuplicate->StopAnimationOnTrack(kAge);
    trackEntry = animControlDuplicate->SetAnimation(kGrows, kAge).SetLoop().CurrentEntry();
    trackEntry->alpha = ageAlpha;
  }
  // The walk's speed changes all the time; the glitter must stay on the body.
  const engine::Entry own = animControl->GetSkeletonAnimation()->State().Current(kBody);
  const engine::Entry twin = animControlDuplicate->GetSkeletonAnimation()->State().Current(kBody);
  // Only between entries of the same name: a time in one animation says nothing about another.
  if (own && twin && own->name == twin->name) twin->trackTime = own->trackTime;
  if (!petBehaviour->IsAdult()) return;
  if (!std::exchange(adultTransitionMade, true)) animControlDuplicate->SetAnimation(kGrownUp, kDiaper).SetLoop();
  // Tried on each invisible frame until the main map is the active scene, then done once.
  if (!changedSyncedSkeletonSkinToAdult && ScenesManagement::IsActiveScene(Scenes::MainMap)) {
    changedSyncedSkeletonSkinToAdult = true;
    animControlDuplicate->SetSkin("glitterBunnyAdult");
  }
}

// --- there and gone -----------------------------------------------------------------------------

void InvisibilityController::EnableInvisibility() {
  IsInvisible = true;
  invisibilityTimeLeft = Random::Range(invisibilityDurationRange.x, invisibilityDurationRange.y);
  // The duplicate takes over in the middle of the bunny's movement.
  const engine::Entry playing = animControl->GetSkeletonAnimation()->State().Current(kBody);
  animControlDuplicate->object().SetActive(true);
  animControlDuplicate->StopAnimationOnTrack(kBody);
  // Clears what the last time left in the pose. If nothing plays on the body, the duplicate stays
  // like this.
  animControlDuplicate->SetToSetupPose();
  if (playing) animControlDuplicate->SetAnimation(playing->name, kBody, playing->trackTime, true).SetLoop(playing->loop);
  // Works out the pose now, so that it does not wait for the skeleton's next update.
  animControlDuplicate->UpdateSkeleton();
  // Lies on a track above the body, whose own animation plays on underneath;
  // SyncInvisibleSkeletonParams reads its time from there.
  animControl->SetAnimationWithPlaceholder(kInvisible, kInvisibility).SetLoop();
  walkParticles->Play();
}

void InvisibilityController::DisableInvisibility() {
  IsInvisible = false;
  animControl->SetEmptyAnimation(kInvisibility);
  animControlDuplicate->object().SetActive(false);
  walkParticles->Stop();
}

void InvisibilityController::HandleEvent(const std::string& event) {
  if (event == "invisibilityOn") EnableInvisibility();
  else if (event == "invisibilityOff") DisableInvisibility();
}

// --- trying -------------------------------------------------------------------------------------

void InvisibilityController::Prepare(PetBehaviour& pet) {
  pet.SetToIdle(false);
  animControl->SetEmptyAnimation(kEmotion);
  // Comes after SetToIdle: if that leads to OnPetStateChanged, GiveUp would drop a subscription
  // made before it. An attempt already being watched keeps the one it has.
  if (!events_)
    events_ = animControl->AddEventHandleCallback(*this, [this](auto&, const engine::SkeletonEvent& event) { HandleEvent(event.name); });
}

void InvisibilityController::Play(const std::string& animation, std::function<void()> then) {
  // The callback must not be empty, as it is called without a test.
  animControl->SetAnimation(animation, kBody).SetOnComplete(*this, [then = std::move(then)](auto&) { then(); });
}

void InvisibilityController::Show(const char* bubble, engine::Particles* effect) {
  effect->Play();
  shimmer->object().SetActive(true);
  // A bubble still showing from the last attempt would otherwise carry on instead of starting
  // afresh.
  shimmer->StopAnimationOnTrack(kBody);
  shimmer->SetAnimation(bubble, kBody, true).SetOnComplete(*this, [this](auto&) { shimmer->object().SetActive(false); });
}

void InvisibilityController::StopWatching() { animControl->RemoveEventHandleCallback(std::exchange(events_, 0)); }
void InvisibilityController::GiveUp() {
  // Once the first animation is over nothing is watched, so a later change of state lets the
  // bubble and particles finish.
  if (!events_) return;
  StopWatching();
  shimmer->object().SetActive(false);
  failedParticles->Stop();
  particles->Stop();
}

void InvisibilityController::ExecuteSequence(PetBehaviour& pet) {
  if (IsInvisible) return pet.SetToIdle(true);
  Prepare(pet);
  const auto end = [this] { petBehaviour->SetToIdle(true); };
  // Holds end by value and is itself copied into the callbacks below, which run long after this
  // function has returned.
  const auto next = [this, end](const char* animation) {
    StopWatching();
    Play(animation, end);
  };
  if (pet.IsAdult()) {
    Show(kBubble, particles.get());
    // A grown bunny goes from kVanishes to kTaDa to idle, a young one from kTries to kRefuses to
    // idle. The events are heard only during the first of the two.
    Play(kVanishes, [next] { next(kTaDa); });
  } else {
    Show(kFizzle, failedParticles.get());
    Play(kTries, [next] { next(kRefuses); });
  }
}

bool InvisibilityController::TryExecuteSpecialIdle(PetBehaviour& pet) {
  Prepare(pet);
  // Grown bunnies get the failing version here too, and it goes to idle without a second
  // animation.
  Show(kFizzle, failedParticles.get());
  Play(kTries, [this] {
    StopWatching();
    petBehaviour->SetToIdle(true);
  });
  return true;
}

// Whatever else it begins, it has given up trying.
void InvisibilityController::OnPetStateChanged(PetBehaviour& pet) {
  const PetTypes::State state = pet.GetCurrentState();
  if (state != specialActionState) GiveUp();
  const auto& shown = statesToRemoveInvisibility;
  // With 4 left, a change to Eating ends it and a change to a state outside the list does not;
  // with nothing left, any change does.
  if (IsInvisible && (invisibilityTimeLeft <= 0 || std::find(shown.begin(), shown.end(), state) != shown.end())) DisableInvisibility();
}

void InvisibilityController::ResetSpecialActionController(PetBehaviour&) {
  GiveUp();
  if (IsInvisible) DisableInvisibility();
}
