/*
 * Plays the chef at the juicer and a second one in the box, each with a little friend if one was
 * brought. One-off reactions run on track 0 and return to the idle loop by callback, while the
 * friends' moods lie on track 3 over their own movement. ShowInsideBox and HideFromBox slide the
 * box chef and its friend together, and the end of hiding also sets the juicer chef back to idle.
 * Moves and fades use unscaled time, so a pause doesn't freeze them.
 */
#include "game/minigames/find_missing/cat_controller.h"

#include "game/core/session/scenes_management.h"
#include "game/core/sound/sounds_controller.h"
#include "game/minigames/find_missing/level_manager.h"
#include "game/minigames/scene/base_companions_skin_controller.h"
#include "game/minigames/scene/base_pets_skin_controller.h"

namespace FindMissingObjects {

REGISTER_COMPONENT(CatController).Operation("OnCatClicked", &CatController::OnCatClicked);

namespace {
std::string OneOfTwo(const char* name) { return Format("{0}{1}", name, Random::Range(1, 3)); }
}  // namespace

void CatController::OnFirstRun() {
  const std::string skin = ScenesManagement::instance->GetMiniGamePetSkin();
  Dress(*animControl->GetSkeletonAnimation(), skin);
  Dress(*animControlUI->GetSkeletonGraphic(), skin);
  for (const auto& cat : petSkeletonList)
    if (cat) Dress(*cat, skin);
  Idle();
  animControlUI->SetAnimation(DEFAULT_ANIM, 0).SetLoop();
}

void CatController::Dress(engine::SkeletonPlayer& cat, const std::string& skin) {
  // The coat goes on first, since the outfit is combined with the skin the cat wears at that
  // moment.
  BasePetsSkinController::Dress(cat, skin.empty() ? DEFAULT_PET_SKIN : skin, DEFAULT_PET_SKIN);
  if (!outfit) return;
  cat.Pose().SetSkin(engine::Skeleton::CombineSkins("Chef", {cat.Pose().Skin(), outfit->GetAttachedSkin(cat.Pose().Data())}));
  cat.Pose().SlotsToSetupPose();
}

void CatController::Idle() {
  reactingToSteal_ = false;
  animControl->SetAnimation(DEFAULT_ANIM, 0).SetLoop();
  Feel(companion_, "");
}

// --- the little friends ---------------------------------------------------------------------------

void CatController::SetCompanion(Companion::MinigameCompanionController& companion) {
  // Both lines must test companion_ before place is assigned, as place may refer to companion_
  // itself. A first friend without an animation controller leaves it empty, so the next one goes
  // to the juicer; further ones replace the friend in the box.
  if (companion_) boxFriend_ = companion;
  auto& place = companion_ ? boxCompanion_ : companion_;
  place = companion.object().GetInChildren<AnimationsController>();
  if (place) place->SetAnimation("00idle", 0).SetLoop();
}
void CatController::Feel(const Ref<AnimationsController>& little, const std::string& mood) {
  if (!little) return;
  if (mood.empty()) little->SetEmptyAnimation(3);
  else little->SetAnimation(mood, 3).SetLoop();
}

// It comes and goes with the chef, and looks where it goes.
void CatController::MoveBoxFriend(bool in, float seconds) {
  if (!boxFriend_ || !boxCompanion_) return;
  Object& little = boxFriend_->object();
  const Vec3 outside(friendsWayIn, 0, 0);
  boxFriend_->SetRotation(in ? PetTypes::Rotation::Left : PetTypes::Rotation::Right);
  boxCompanion_->SetAnimation(boxFriend_->Flies() ? boxFriend_->FLY_ANIM : boxFriend_->RUN_ANIM, 0).SetLoop();
  Tweens::Cancel(little);
  // Only the way in starts from outside; the way out starts from wherever the friend is, so an
  // arrival cut short doesn't jump.
  if (in) little.SetLocalPosition(outside);
  Tweens::MoveLocal(little, in ? Vec3(0) : outside, seconds).SetUnscaled().OnComplete([this] {
    boxCompanion_->SetAnimation("00idle", 0).SetLoop();
  });
}

// --- at the juicer --------------------------------------------------------------------------------

void CatController::ReactToStolenItems() {
  // Thefts during the angry animation are passed over; Idle clears the flag when it ends.
  if (std::exchange(reactingToSteal_, true)) return;
  Feel(companion_, "03sad");
  animControl->SetAnimation(OneOfTwo("adult00minigameChefAngry"), 0).SetOnComplete(*this, [this](auto&) { Idle(); });
}
void CatController::PlayJuicerAnimation(float speed) {
  const char* const press = "adult00minigameChefStartMix";
  // speed must not be zero; a 3 second animation at speed 2 is fitted into 1.5 seconds.
  const float seconds = animControl->GetAnimationDuration(press) / speed;
  animControl->SetAnimation(press, 0).SetDuration(seconds).SetOnComplete(*this, [this](auto&) { Idle(); });
}
void CatController::PlayGameWonAnimation() {
  animControl->SetAnimation("adult00minigameChefHappy3", 0).SetLoop();
  if (companion_) companion_->SetAnimation("04specialIdle", 4).SetLoop();
}

void CatController::Fade(float alpha) {
  // Each fade starts from the present alpha, so turning round midway doesn't jump. The tween
  // outlives the loop, hence the captured pointer instead of the loop variable.
  for (const Ref<AnimationsController>& one : {animControl, companion_})
    if (one) Tweens::Value(*one, one->GetAlpha(), alpha, 0.1f, [pet = one.get()](float value) { pet->SetAlpha(value); }).SetUnscaled();
}

// --- in the box -----------------------------------------------------------------------------------

// These moves go on while the game is paused.
void CatController::ShowInsideBox() {
  if (LevelManager::instance && LevelManager::instance->isPaused) return;
  Object& cat = animControlUI->object();
  cat.SetActive(true);
  // A way out still running would switch the cat off at its end.
  Tweens::Cancel(cat);
  cat.Rectangle()->SetPosition(initialBoxPos);
  Tweens::MoveAnchored(cat, targetBoxPos, moveSpeedInBox).SetEase(Ease::OutQuad).SetUnscaled();
  MoveBoxFriend(true, moveSpeedInBox);
}
void CatController::HideFromBox(float seconds) {
  MoveBoxFriend(false, seconds);
  Object& cat = animControlUI->object();
  Tweens::Cancel(cat);
  Tweens::MoveAnchored(cat, initialBoxPos, seconds).SetUnscaled().OnComplete([this, &cat] {
    // Back to idle before it is switched off, so that a reaction cut short isn't seen at the next
    // entry.
    animControlUI->SetAnimation(DEFAULT_ANIM, 0).SetLoop();
    cat.SetActive(false);
    // Also ends an angry animation at the juicer and lets thefts be noticed again.
    Idle();
  });
}

void CatController::React(const std::string& animation, const char* friendsMood) {
  Feel(boxCompanion_, friendsMood);
  // A quick second click cuts the running reaction short instead of waiting for it.
  animControlUI->StopAnimationOnTrack(0);
  animControlUI->SetAnimation(animation, 0).SetOnComplete(*this, [this](auto&) {
    animControlUI->SetAnimation(DEFAULT_ANIM, 0).SetLoop();
    Feel(boxCompanion_, "");
  });
}
void CatController::ReactToCorrectClick() {
  // The friend's mood is drawn apart from the chef's animation, so four pairs can come up.
  React(OneOfTwo("adult00minigameChefHappy"), Random::Range(0, 2) == 0 ? "03happy1" : "03happy2");
}
void CatController::ReactToWrongClick() { React(OneOfTwo("adult00minigameChefConfused"), "03sleepy"); }

void CatController::OnCatClicked() {
  Sounds::SoundsController::PlayShot("VQ-cat-happy");
  ReactToCorrectClick();
}

// --- who brings them ------------------------------------------------------------------------------

class CompanionsSkinController : public MiniGames::BaseCompanionsSkinController {
 public:
  MORE_FIELDS(MiniGames::BaseCompanionsSkinController)

 protected:
  void SetActiveCompanion(Companion::MinigameCompanionController& companion) override {
    if (CatController::instance) CatController::instance->SetCompanion(companion);
  }
  void SetMinigameHat(Companion::MinigameCompanionController& companion) override {
    companion.SetDefaultSkin();
    companion.EnableHat("Chef");
  }
};
REGISTER_COMPONENT(CompanionsSkinController);

}  // namespace FindMissingObjects
