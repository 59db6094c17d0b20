/*
 * Keeps a cloud near its cat and gives both the same mood. The three mood setters all pass through
 * Show, which starts the animations and the sound and notes the mood; KeepCoat reads that note on
 * later frames and changes the cat's skin once the pictures are ready. The room's controller
 * chooses the mood from the cat's current need, the map's goes back to happy and fades the cloud
 * for certain states. Following is shared: CatchUp limits the distance and Drift closes the rest
 * at a steady speed.
 */
#include "game/room/powers/mood_cloud_controller.h"

#include "engine/skeleton/data.h"
#include "engine/skeleton/rig_check.h"
#include "game/core/sound/sounds_controller.h"
#include "game/room/decor/decoratables.h"

REGISTER_COMPONENT(MoodCloudController)
    .Operation("OnNeedBubbleAppear", &MoodCloudController::OnNeedBubbleAppear)
    .Operation("OnNeedBubbleDisappear", &MoodCloudController::OnNeedBubbleDisappear);
REGISTER_COMPONENT(MapMoodCloudController);
REGISTER_COMPONENT(MoodCloudNeedBubbleEvents);

using State = PetTypes::State;

ASK_FOR_ANIMATIONS([] {
  engine::AnimationWishes wishes;
  for (const char* name : {MoodCloud::FLOAT_ANIM, MoodCloud::HAPPY_ANIM, MoodCloud::SAD_ANIM, MoodCloud::SLEEPY_ANIM,
                           MoodCloud::MOVE_UP_ANIM, MoodCloud::MOVE_DOWN_ANIM, MoodCloud::PINK_ANIM})
    wishes.push_back({"mood-cloud", name});
  for (const char* name : {MoodCloud::PET_HAPPY_ANIM, MoodCloud::PET_SAD_ANIM, MoodCloud::PET_SLEEPY_ANIM}) wishes.push_back({"cat", name});
  return wishes;
});

namespace {

constexpr int kBreedEffect = 8;  // the cat's track

bool Holds(const std::vector<State>& states, State state) { return std::find(states.begin(), states.end(), state) != states.end(); }

std::shared_ptr<engine::SkinData> InCoat(const engine::SkinData& skin, const engine::SkinData& coat) {
  // Works on a copy, so neither skin given is altered. Only the pictures come from the coat; all
  // else stays as in the first skin.
  auto changed = std::make_shared<engine::SkinData>(skin);
  changed->pages = coat.pages;
  changed->pictures = coat.pictures;
  changed->textures = coat.textures;
  return changed;
}

}  // namespace

// --- moods --------------------------------------------------------------------------------------

void MoodCloud::OnFirstRun() {
  // The cloud's tracks play together: 0 floats, 1 shows the mood, 2 moves it up or down, 3 turns
  // it pink.
  animControl->SetAnimation(FLOAT_ANIM, 0).SetLoop();
  pet->GetAnimControl()->AddEventHandleCallback(*this, [this](auto&, const engine::SkeletonEvent& event) { HandleMoodEvent(event.name); });
  SetToHappy();
}

void MoodCloud::HandleMoodEvent(const std::string& event) {
  if (event == "moodiHappy") SetToHappy();
  else if (event == "moodiSad") SetToSad();
  else if (event == "moodiSleepy") SetToSleepy();
}

void MoodCloud::SetToHappy() { Show(CloudState::Happy, HAPPY_ANIM, PET_HAPPY_ANIM, HAPPY_SOUND); }
void MoodCloud::SetToSad() {
  Show(CloudState::Sad, SAD_ANIM, PET_SAD_ANIM, SAD_SOUND);
  // Hearts and pink belong to a happy cloud, so the other two moods end them.
  ResetHeartParticles();
}
void MoodCloud::SetToSleepy() {
  Show(CloudState::Sleepy, SLEEPY_ANIM, PET_SLEEPY_ANIM, SLEEPY_SOUND);
  ResetHeartParticles();
}

void MoodCloud::Show(CloudState state, const char* animation, const char* ofPet, const char* sound) {
  if (!pet || !animControl) return;  // the scene ends
  // Noted for KeepCoat, which may need several frames before it can follow.
  currentState = state;
  petAnimation_ = ofPet;
  animControl->SetAnimation(animation, 1).SetLoop();
  pet->GetAnimControl()->SetAnimation(ofPet, kBreedEffect).SetLoop();
  if (rainParticles) rainParticles->SetActive(state == CloudState::Sad);
  // A cat out of sight changes its mood without a sound.
  const bool isHeard = animControl->GetSkeletonAnimation()->IsOnScreen();
  if (isHeard && Sounds::SoundsController::instance) Sounds::SoundsController::instance->PlayOneShot(sound, audioSource.get(), 1);
}

// The coat changes as soon as its pictures are there, and again when the cat has got a new look. Its clothes stay on.
void MoodCloud::KeepCoat() {
  if (pet->stage == PetTypes::Stage::Baby) return;
  // A sad moodiCat gets moodiCatSadChild, for example.
  const std::string name = EnumName(pet->breed) + EnumName(currentState) + "Child";  // grown cats have the same pictures
  std::shared_ptr<engine::SkinData>& own = pet->GetDefaultSkin();
  const bool isNew = !coat_ || coat_->name != name;
  // The second test notices a new look: when the cat's default skin is no longer the one made
  // here, the coat has to be put on again.
  if (!isNew && own == coatedSkin_) return;
  engine::WorldSkeleton& cat = *pet->GetAnimControl()->GetSkeletonAnimation();
  if (isNew) {
    coat_ = cat.skeleton->FindSkin(name);
    // On the next frame the name already fits. If the old skin still counted as coated, the test
    // above would return and the new coat would never be put on.
    coatedSkin_ = nullptr;
  }
  const auto worn = cat.Pose().Skin();
  // Left for the next frame when something is not ready. The coat is tested before PrepareSkin,
  // which is asked again until it says yes.
  if (!coat_ || !worn || !own || own->pictures.empty() || !Decor::PrepareSkin(coat_)) return;
  cat.Pose().SetSkin(InCoat(*worn, *coat_));
  // own refers to the pet's default skin, so this replaces it, and the equal pointers stop the
  // work on later frames. The worn skin is changed separately because it carries the clothes.
  coatedSkin_ = own = InCoat(*own, *coat_);
  pet->GetAnimControl()->SetAnimation(petAnimation_, kBreedEffect).SetLoop();
}

void MoodCloud::ApplyNeedOffset() { animControl->SetAnimation(MOVE_UP_ANIM, 2); }
void MoodCloud::RemoveNeedOffset() { animControl->SetAnimation(MOVE_DOWN_ANIM, 2); }

void MoodCloud::PlayHeartParticleSequence() {
  if (heartParticles) heartParticles->Play();
  animControl->SetAnimation(PINK_ANIM, 3).SetLoop();
  // A second start 4 seconds into a pink of 6 would otherwise be cut short by the first timer
  // after 2 seconds.
  Tweens::Cancel(pinkStep_);
  pinkStep_ = Tweens::Call(*this, pinkCloudDuration, [this] { animControl->SetEmptyAnimation(3); }).Id();
}
void MoodCloud::ResetHeartParticles() {
  Tweens::Cancel(pinkStep_);
  if (animControl) animControl->SetEmptyAnimation(3);
  if (heartParticles) heartParticles->Stop();
}

void MoodCloud::SetAlpha(float val) {
  animControl->SetAlpha(val);
  // Hearts show only at full alpha; at 0.99 they are already hidden.
  if (heartParticles) heartParticles->object().SetActive(val >= 1);
}

// --- following ----------------------------------------------------------------------------------

bool MoodCloud::CatchUp() {
  const Vec3 at = cloudTransform->Position(), target = followTransform->Position();
  const float distance = glm::distance(at, target);
  if (distance <= maxDistance) return false;
  // With a limit of 1.1, a distance of 1.5 gives 0.4 / 1.5, about 0.27 of the way, which leaves
  // the cloud exactly 1.1 away. From 2.2 on it jumps straight to the target.
  const float part = distance >= 2 * maxDistance ? 1 : (distance - maxDistance) / distance;
  cloudTransform->SetPosition(glm::mix(at, target, part));
  // A jump or a tiny pull counts as none: at 1.105 the part is about 0.0045, so the room's cloud
  // also drifts in that frame.
  return part >= 0.005f && part < 1;
}

void MoodCloud::Drift() {
  const Vec3 at = cloudTransform->Position(), way = followTransform->Position() - at;
  const float distance = glm::length(way), step = followSpeed * Time::Delta();
  // At speed 1.6 and a frame of 0.02 the step is 0.032. A cloud nearer than that lands on the
  // target, which prevents overshooting and a division by zero.
  cloudTransform->SetPosition(distance <= step ? at + way : at + way * (step / distance));
}

// --- in the room --------------------------------------------------------------------------------

void MoodCloudController::OnLateFrame() {
  if (!pet || !cloudTransform || !followTransform) return;
  const bool isHidden = pet->stage == PetTypes::Stage::Baby && !(pet->babyStageVisual && pet->babyStageVisual->IsActive());
  // True only when the object is in the wrong state, so it is switched just on a change.
  if (cloudTransform->IsActive() == isHidden) cloudTransform->SetActive(!isHidden);
  if (isHidden) return;
  KeepCoat();
  // In the room a pulled cloud does not drift in the same frame; on the map it does both.
  if (!CatchUp()) Drift();
}

bool MoodCloudController::NeedsOffset() const {
  if (needBubble && needBubble->IsActiveInHierarchy()) return true;
  // The state alone is not enough: the cat must have begun the activity through OnPetHandleAction
  // and not yet been reset.
  return petStartedSequence_ && Holds(statesThatNeedOffset, pet->GetCurrentState());
}

void MoodCloudController::ChooseCorrectEmotion() {
  auto* cat = dynamic_cast<Pet::RoomPetBehaviour*>(pet.get());
  if (!cat || !animControl) return;  // the bubble also hides when the scene ends
  // The empty need is ruled out before the next line reads it. Dressing up counts as happy
  // whatever the need.
  if (cat->IsCurrentNeedNull() || cat->GetCurrentState() == State::DressUp) SetToHappy();
  else if (cat->GetCurrentNeed()->state == State::Sleeping) SetToSleepy();
  else SetToSad();
  NeedsOffset() ? ApplyNeedOffset() : RemoveNeedOffset();
}

void MoodCloudController::OnNeedBubbleAppear() { ChooseCorrectEmotion(); }
void MoodCloudController::OnNeedBubbleDisappear() {
  if (!pet || !animControl) return;
  // A sleeping cat keeps the mood it has; only the cloud comes down.
  if (pet->GetCurrentState() == State::Sleeping) return RemoveNeedOffset();
  ResetHeartParticles();
  ChooseCorrectEmotion();
}

void MoodCloudController::TryToPlayHeartParticles() {
  if (currentState == CloudState::Happy && Random::Value() < HEART_PARTICLES_SPAWN_CHANCE) PlayHeartParticleSequence();
}

void MoodCloudController::OnPetStateChanged(PetBehaviour& cat) {
  if (cat.IsState({State::Idling, State::Dragged})) TryToPlayHeartParticles();
  else if (cat.GetCurrentState() == State::Wc) ResetHeartParticles();
}

void MoodCloudController::OnPetHandleAction(PetBehaviour& cat) {
  petStartedSequence_ = true;
  const State state = cat.GetCurrentState();
  if (state == State::Sleeping) SetToSleepy();
  // Sleeping is in the default list, so a cat going to bed gets the sleepy mood and the raised
  // cloud together.
  if (Holds(statesThatNeedOffset, state)) ApplyNeedOffset();
  else if (state == State::Closeup) PlayHeartParticleSequence();
}

void MoodCloudController::ResetSpecialActionController(PetBehaviour&) {
  // Cleared before the choice below, since NeedsOffset reads it and would still raise the cloud
  // for an activity that is over.
  petStartedSequence_ = false;
  ResetHeartParticles();
  ChooseCorrectEmotion();
}

// --- on the map ---------------------------------------------------------------------------------

void MapMoodCloudController::OnFrame() {
  if (!pet || !cloudTransform || !followTransform) return;
  KeepCoat();
  CatchUp();
  Drift();
}

void MapMoodCloudController::ResetMoodCloud() {
  ResetHeartParticles();
  SetToHappy();
}

void MapMoodCloudController::FadeTo(float alpha, float seconds) {
  // Only one fade may run, or two would set the alpha in turn. The new one starts from the present
  // alpha, so turning back halfway makes no jump.
  Tweens::Cancel(fadeTweenId_);
  fadeTweenId_ = Tweens::Value(*this, animControl->GetAlpha(), alpha, seconds, [this](float value) { animControl->SetAlpha(value); }).Id();
}
void MapMoodCloudController::FadeOut() { FadeTo(0, 0.1f); }
void MapMoodCloudController::FadeIn() {
  if (animControl->GetAlpha() != 1) FadeTo(1, 1);
}

void MapMoodCloudController::OnPetStateChanged(PetBehaviour& cat) {
  if (cat.GetBreed() != PetTypes::Breed::moodiCat) return;
  Holds(actionsThatNeedOffset, cat.GetCurrentState()) ? ApplyNeedOffset() : RemoveNeedOffset();
  // The states in the list go on below: the cloud is first made happy and free of hearts, then
  // faded out.
  if (!Holds(actionsThatNeedCloudDisabling, cat.GetCurrentState())) return FadeIn();
  ResetMoodCloud();
  FadeOut();
}

void MapMoodCloudController::ResetSpecialActionController(PetBehaviour&) {
  if (!cloudTransform) return;
  cloudTransform->SetActive(true);
  RemoveNeedOffset();
  ResetMoodCloud();
}
