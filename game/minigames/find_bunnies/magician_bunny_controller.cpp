/*
 * Plays the animations of magician, stage and companion, and holds the stage at one point of the
 * view. Idle moves follow one another by their own callbacks until PlayAnimation sets doNotIdle_;
 * a trick that plays once hands back to Idle at its end, a looped one doesn't. On the stage, track
 * 0 idles, catches and lands, track 1 takes the seats and track 2 the row of them. The two skin
 * controllers at the end dress pet and companion, and the second reports the companion here.
 */
#include "game/minigames/find_bunnies/magician_bunny_controller.h"

#include "game/minigames/find_bunnies/level_manager.h"
#include "game/minigames/scene/base_companions_skin_controller.h"
#include "game/minigames/scene/base_pets_skin_controller.h"

namespace FindBunnies {

REGISTER_COMPONENT(MagicianBunnyController);

void MagicianBunnyController::OnFirstRun() {
  const int guests = LevelManager::instance->InitialBunniesCount();
  // LevelManager must have had its first run, or the count is still 0. Seven bunnies get the row
  // of 8, nine get the row of 10.
  stage->SetAnimation(Format("02seats{0}", guests <= 6 ? 6 : guests <= 8 ? 8 : 10), 2);
  stage->SetAnimation("00idle", 0).SetLoop();
  Place();
  Idle();
}

// On the screen it keeps its size while the camera travels. Its row of seats has to fit into upright windows.
void MagicianBunnyController::Place() {
  constexpr float drawnHeight = 10.8f, drawnAspect = 16.0f / 9;
  // A view of size 5.4 at 16:9 gives exactly baseScale; at 4:3 the last factor shrinks it to 0.75
  // of that.
  const float size = baseScale * 2 * cam->size / drawnHeight * std::min(1.0f, cam->Aspect() / drawnAspect);
  object().SetLocalScale({size, size, 1});
  object().SetPosition({Vec2(cam->ViewportToWorld(viewportPos, 10)), object().Position().z});
}

// --- the magician ---------------------------------------------------------------------------------

void MagicianBunnyController::Idle() {
  if (doNotIdle_) return;
  // After 2, the steps 1 and 2 give 3 and 1; the first pick is any of the three.
  previousIndex_ = previousIndex_ == 0 ? Random::Range(1, 4) : (previousIndex_ - 1 + Random::Range(1, 3)) % 3 + 1;  // never the same twice
  animationsController->SetAnimation(Format("{0}Idle{1}", ANIMATIONS_PREFIX, previousIndex_), 0).SetOnComplete(*this, [this](auto&) {
    Idle();
  });
}

void MagicianBunnyController::PlayAnimation(const std::string& animName, bool loop) {
  // Set before the new animation starts, so an idle callback can't put an idle over it.
  doNotIdle_ = true;
  animationsController->SetAnimation(ANIMATIONS_PREFIX + animName, 0);
  if (loop) animationsController->SetLoop();
  else
    animationsController->SetOnComplete(*this, [this](auto&) {
      doNotIdle_ = false;
      Idle();
      if (companion_) companion_->SetEmptyAnimation(3);
    });
  if (companion_ && animName == "Magic")
    companion_->SetAnimation("00talk3", 0).SetOnComplete(*this, [this](auto&) { companion_->SetAnimation("00idle", 0).SetLoop(); });
}

void MagicianBunnyController::SetCompanion(Companion::MinigameCompanionController& companion) {
  companion_ = companion.object().GetInChildren<AnimationsController>();
  if (companion_) companion_->SetAnimation("00idle", 0).SetLoop();
}

// --- the hat --------------------------------------------------------------------------------------

void MagicianBunnyController::PerformHatAnimation(int index) {
  if (index == CATCH) stage->SetAnimation("00catch", 0).SetLoop();
  else stage->SetAnimation("00land", 0).SetOnComplete(*this, [this](auto&) { stage->SetAnimation("00idle", 0).SetLoop(); });
}

Object* MagicianBunnyController::GetBunnyHatPosTransform() {
  for (std::size_t i = 0; i < hatPositions.size(); ++i) {
    // Tests and takes the seat in one step. When none is left the first one is shared, or null
    // returned if the list is empty.
    if (std::exchange(hatPositions[i].taken, true)) continue;
    stage->SetAnimation(Format("01seat{0}", i + 1), 1);
    return hatPositions[i].transform.get();
  }
  engine::Log::Error("All hat positions taken!", Name());
  return hatPositions.empty() ? nullptr : hatPositions.front().transform.get();
}

// --- who comes along ------------------------------------------------------------------------------

// Hat, cape and wand over the pet's own coat.
class FindBunniesPetsSkinController : public BasePetsSkinController {
 public:
  Table<SkeletonSlotAttachment> outfit;
  MORE_FIELDS(BasePetsSkinController, outfit)

  void OnCreated() override {
    // The base class goes first, as DressUp adds the outfit to whatever skin the pet wears by
    // then.
    BasePetsSkinController::OnCreated();
    for (const auto& pet : skeletonAnimationList) DressUp(*pet);
    for (const auto& pet : skeletonGraphicList) DressUp(*pet);
  }

 private:
  void DressUp(engine::SkeletonPlayer& pet) const {
    if (!outfit) return;
    pet.Pose().SetSkin(engine::Skeleton::CombineSkins("Magician", {pet.Pose().Skin(), outfit->GetAttachedSkin(pet.Pose().Data())}));
    // Without this the slots would keep the attachments of the former skin; the update by zero
    // then shows the pose without moving time on.
    pet.Pose().SlotsToSetupPose();
    pet.Update(0);
  }
};
REGISTER_COMPONENT(FindBunniesPetsSkinController);

class FindBunniesCompanionsSkinController : public MiniGames::BaseCompanionsSkinController {
 public:
  MORE_FIELDS(MiniGames::BaseCompanionsSkinController)

 protected:
  void SetActiveCompanion(Companion::MinigameCompanionController& companion) override {
    if (MagicianBunnyController::instance) MagicianBunnyController::instance->SetCompanion(companion);
  }
  void SetMinigameHat(Companion::MinigameCompanionController& companion) override {
    companion.SetDefaultSkin();
    companion.EnableHat("Magician");
  }
};
REGISTER_COMPONENT(FindBunniesCompanionsSkinController);

}  // namespace FindBunnies
