/*
 * Runs a visit to the wardrobe as a chain of delayed steps: PrepareDressUp starts the glide,
 * SetupDressUp cuts to the podium, DressupInitialSetup gathers the pets, and FinishDressUp leads
 * back through ReturnToRoom and GlideBack. dressUpActive_ holds from an accepted start until
 * ReturnToRoom, while blockInput_ holds during a jump onto the podium and during the whole way
 * out. selectedPetIndex_ says who stands on the podium and selectedPet_ whom the clothes methods
 * dress; ChoosePet moves both together. Tweens belong to the controller and hold pets by Ref, so a
 * pet may vanish while one runs.
 */
#include "game/pets/wardrobe/dressup_controller.h"

#include "engine/draw/frame.h"
#include "game/core/branches.h"
#include "game/core/life/tween_animator.h"
#include "game/core/panels/buttons_controller.h"
#include "game/core/save/saved_stats.h"
#include "game/core/session/game_manager.h"
#include "game/core/session/scenes_management.h"
#include "game/core/sound/sounds_controller.h"
#include "game/core/stats.h"
#include "game/core/time_away.h"
#include "game/core/view/camera_movement_controller.h"
#include "game/pets/room_pet_behaviour.h"
#include "game/pets/wardrobe/clothes_purchasable.h"
#include "game/pets/wardrobe/dressup_companions.h"
#include "game/pets/wardrobe/wardrobe_contract.h"
#include "kit/analytics/quill_pulse_events_manager.h"
#include "kit/core/saved_data.h"

using Sounds::SoundsController;

namespace DressUp {

REGISTER_COMPONENT(DressupController)
    .Operation("PrepareDressUp", &DressupController::PrepareDressUp)
    .Operation("FinishDressUp", &DressupController::FinishDressUp)
    .Operation("ChooseNextPet", &DressupController::ChooseNextPet)
    .Operation("ChoosePreviousPet", &DressupController::ChoosePreviousPet);

void DressupController::OnCreated() {
  ActionWithObject::OnCreated();
  // A newer wardrobe replaces the older one and destroys its object, so instance is the one
  // created last.
  if (instance && instance != this) instance->object().Destroy();
  instance = this;
  ActiveBranch::Answer(Branch::Dressup, *this, [this] { return IsDressUpActive(); });
  WardrobeContract::loadOriginAttachments.Answer(*this, [this](DressupCharacter& pet) {
    // Who stands on the podium stays selected, should a pet hatch meanwhile.
    DressupCharacter* onPodium = GetSelectedPet();
    LoadOriginAttachments(pet);
    if (onPodium) SelectPet(*onPodium);
  });
  WardrobeContract::removeFromAvailablePets.Answer(*this, [this](DressupCharacter& pet) { RemoveFromAvailablePets(pet); });
  dressUpAnimations_.UpdateNamesWithoutPet();
  SetUpSelectedCompanions();
}

void DressupController::OnFirstRun() {
  // Without a podium the three bone numbers stay -1, which PodiumPlace answers with the waiting
  // place, and the Sanctuary setup below is skipped as well.
  if (!podiumAnimationsController) return;
  const engine::Skeleton& podium = podiumAnimationsController->GetSkeletonAnimation()->Pose();
  jumpTargetBone_ = podium.FindBone("standingTarget");
  rightSpawnBone_ = podium.FindBone("spawnRight");
  leftSpawnBone_ = podium.FindBone("spawnLeft");
  // This way in goes past PrepareDressUp: dressUpActive_ stays false, so FinishDressUp does
  // nothing here and the visit is not counted.
  if (ScenesManagement::IsActiveScene(Scenes::Sanctuary)) DressupInitialSetup();  // always open there
}

// --- entering -----------------------------------------------------------------------------------

std::vector<DressupCharacter*> DressupController::WhoCanDress() const {
  std::vector<DressupCharacter*> able;
  const auto add = [&](DressupCharacter* pet) {
    if (pet && pet->IsAvailableForDressup()) able.push_back(pet);
  };
  for (const auto& pet : pets) add(pet.get());
  // What counts is whether the scene lists pets, not whether a listed one is able: a list whose
  // pets are all unavailable gives an empty result and does not fall back to the room.
  if (pets.empty())
    for (Pet::RoomPetBehaviour* pet : Pet::RoomPetBehaviour::PetsInRoom()) add(pet);
  return able;
}

// Remembers the pet so that DressupInitialSetup, a glide later, puts it on the podium first.
// PrepareDressUp returns nothing; a refusal shows in dressUpActive_ still being false.
void DressupController::ExecuteActionSequence(PetBehaviour& pet) {
  if (pet.petAnimationsController) pet.petAnimationsController->SetAnimation(pet.animNames.idle.idle1, 0).SetLoop();
  assignedPet = nullptr;
  manuallySelectedPet_ = &pet;
  PrepareDressUp();
  if (!dressUpActive_) pet.OnActionFinish(false);  // refused: the pet goes on with its life
}

void DressupController::PrepareDressUp() {
  // Every refusal stands before the first visible change, so a refused start leaves camera, gift
  // box and doors as they were. blockInput_ also refuses a new visit while the camera is still
  // gliding back from the last one.
  if (dressUpActive_ || blockInput_ || ActiveBranch::IsBirthdaySequenceActive()) return;
  const auto room = Pet::RoomPetBehaviour::PetsInRoom();
  // A baby at the front of the room's list is reason enough to enter, even when WhoCanDress finds
  // nobody yet. The pets are asked again after the glide.
  const bool hatchesForIt = !room.empty() && room.front()->stage == PetTypes::Stage::Baby;  // before the camera has arrived
  if (!hatchesForIt && WhoCanDress().empty()) return;
  if (CameraMovementController::tutorialRuns()) return;  // one thing after the other
  if (correspondingGiftBox && !correspondingGiftBox->IsUnboxed()) correspondingGiftBox->Unbox(true);
  if (wardrobeAnimationsController) wardrobeAnimationsController->SetAnimation("open", 0);
  // Off for the whole visit, so that the glide and the podium view have the camera to themselves;
  // the end of GlideBack turns it on again.
  if (CameraMovementController::instance) CameraMovementController::instance->SetEnabled(false);
  GameManager::instance->PlaceAllObjects();
  // Set before the glide and not after it, so that a second tap during GLIDE_TIME ends at the
  // first check.
  dressUpActive_ = true;
  if (hatchesForIt) room.front()->SetHatchConfirmed();
  if (Camera* camera = Camera::Main()) {
    engine::ExpectView(dressUpCamPos);
    Tweens::MoveLocal(camera->object(), zoomPos, GLIDE_TIME).SetEase(Ease::InOutSine);
  }
  Tweens::Call(*this, GLIDE_TIME, [this] { SetupDressUp(); });
  if (dressUpFadeIn) dressUpFadeIn->PerformTween(0);
}

void DressupController::SetupDressUp() {
  if (dressUpFadeOut) dressUpFadeOut->PerformTween(0);
  CountVisit();
  // The glide ended at zoomPos; from there the view cuts to dressUpCamPos just as the fade-out
  // begins.
  if (Camera* camera = Camera::Main()) camera->object().SetPosition(dressUpCamPos);
  DressupInitialSetup();
}

void DressupController::CountVisit() {
  const int before = SavedStats::GetStat(Stats::DRESS_UP_ENTER_TIMES);
  std::string name;
  // With 0 earlier visits it reports first_enter_time, with 4 it reports entered_5_times because
  // (4 + 1) % 5 is 0, and with 5 nothing. The counter goes up in each case.
  if (before == 0) name = "first_enter_time";
  else if ((before + 1) % 5 == 0) name = Format("entered_{0}_times", before + 1);
  if (!name.empty())
    QuillPulseEventsManager::SendCustomEvent("Player Behavior", "Enter Times", "Dress Up", name,
                                             static_cast<int>(Quillon::SavedData::total_play_time));
  SavedStats::SetStat(Stats::DRESS_UP_ENTER_TIMES, before + 1);
}

void DressupController::DressupInitialSetup() {
  visitStart_ = Time::WallSeconds();
  clothes_.clear();
  if (dressUpUi)
    for (ClothesPurchasable* entry : dressUpUi->GetAllInChildren<ClothesPurchasable>(true)) clothes_[entry->attachment.Name()] = entry;
  availablePets_.clear();
  selectedPetIndex_ = 0;
  for (DressupCharacter* pet : WhoCanDress()) {
    pet->PrepareForDressUp(exitPodiumPosRight, PetTypes::Rotation::Left);
    // The size before the insertion is the index that this pet is about to get: with two pets
    // already in the list it is 2. If the brought pet is not among them, the index stays 0.
    if (manuallySelectedPet_ == pet) selectedPetIndex_ = static_cast<int>(availablePets_.size());
    availablePets_.emplace_back(pet);
  }
  if (availablePets_.empty()) {  // the last one went away during the glide
    if (dressUpActive_) OnActualDressupFinish();
    return;
  }
  // The first pet jumps in like any later one, so input is blocked until it lands.
  ChoosePet(selectedPetIndex_, Side::Right);
  for (const auto& button : choiceButtons)
    if (button) button->SetActive(availablePets_.size() > 1);
  // Comes after the list is filled, because the pet buttons in the menus read GetAvailablePets
  // when they prepare themselves.
  if (dressUpUi) dressUpUi->SetActive(true);
  SetUiButtonsActive(false);
}

// Only what was shown comes back; the room's bar knows by itself which of its buttons are due.
void DressupController::SetUiButtonsActive(bool state) {
  if (state) {
    // The exchange empties the record before the loop, so a second call with true brings nothing
    // back twice.
    for (const auto& button : std::exchange(hiddenButtons_, {}))
      if (button) button->SetActive(true);
    if (ButtonsController::instance) ButtonsController::instance->TryToEnableButtons();
    return;
  }
  for (const auto& button : disableDuringDressUp) {
    // A button that is already off is not recorded, or leaving would switch on something that was
    // hidden for another reason.
    if (!button || !button->IsActive()) continue;
    hiddenButtons_.push_back(button);
    button->SetActive(false);
  }
}

// --- leaving ------------------------------------------------------------------------------------

void DressupController::FinishDressUp() {
  // Leaving waits for a jump onto the podium to end. Its completion clears blockInput_ and would
  // otherwise open the input in the middle of the way out.
  if (dressUpActive_ && !blockInput_) OnActualDressupFinish();
}

// Blocks input for two glides: one until ReturnToRoom, and one more until the delayed call in
// GlideBack. dressUpActive_ falls in between.
void DressupController::OnActualDressupFinish() {
  manuallySelectedPet_ = nullptr;
  blockInput_ = true;
  if (wardrobeAnimationsController) wardrobeAnimationsController->SetAnimation("close", 0);
  if (dressUpFadeIn) dressUpFadeIn->PerformTween(0);
  SoundsController::PlayShot("VQ-dressup-approved");
  Tweens::Call(*this, GLIDE_TIME, [this] { ReturnToRoom(); });
}

void DressupController::ReturnToRoom() {
  if (dressUpFadeOut) dressUpFadeOut->PerformTween(0);
  dressUpActive_ = false;
  // Taken before the list is emptied, since OnPodium reads availablePets_; GlideBack still needs
  // this pet for the camera's place.
  const Ref<DressupCharacter> last = OnPodium();
  if (last) SetEquippableRemoveButtonsState(*last, false);
  clothes_.clear();
  if (dressUpUi) dressUpUi->SetActive(false);
  // The loop runs over a list of its own while availablePets_ is already empty, so a pet that gets
  // removed meanwhile cannot disturb the iteration.
  for (const auto& pet : std::exchange(availablePets_, {})) {
    if (!pet) continue;
    // Pets that jumped off the podium were faded to 0 and would stay invisible in the room.
    if (AnimationsController* body = pet->GetAnimControl()) body->SetAlpha(1);
    pet->ResetPreviewAttachments();
    LoadOriginAttachments(*pet);
    pet->ReturnFromDressUp();
  }
  TimeAway::Pass(Time::WallSeconds() - visitStart_);  // once for all of them
  GlideBack(last.get());
  SetUiButtonsActive(true);
}

// Starts the camera at the last pet's x, or at zoomPos.x without one, and moves only y and z to
// the room's values. The x is read back after UpdatePosition, so whatever place the controller
// settled on is kept.
void DressupController::GlideBack(DressupCharacter* towards) {
  if (Camera* camera = Camera::Main()) {
    Object& eye = camera->object();
    const Vec3 from{towards ? towards->GetTransform().Position().x : zoomPos.x, zoomPos.y, zoomPos.z};
    if (CameraMovementController::instance) CameraMovementController::instance->UpdatePosition(from);
    else eye.SetPosition(from);
    Tweens::MoveLocal(eye, {eye.LocalPosition().x, roomCamPos.y, roomCamPos.z}, GLIDE_TIME).SetEase(Ease::InOutSine);
  }
  // Runs even without a camera, as nothing else on the way out unblocks the input.
  Tweens::Call(*this, GLIDE_TIME, [this] {
    blockInput_ = false;
    if (CameraMovementController::instance) CameraMovementController::instance->SetEnabled(true);
  });
}

// --- who stands on the podium -------------------------------------------------------------------

DressupCharacter* DressupController::OnPodium() const {
  // Gives null for an empty list, where index 0 is already past the end, and for a pet that has
  // gone.
  return selectedPetIndex_ < static_cast<int>(availablePets_.size()) ? availablePets_[static_cast<std::size_t>(selectedPetIndex_)].get()
                                                                     : nullptr;
}

void DressupController::ChooseNeighbour(int step, Side side) {
  const int count = static_cast<int>(availablePets_.size());
  // Adding count keeps the remainder from going negative: with 3 pets, stepping back from 0 gives
  // (0 - 1 + 3) % 3 = 2, and stepping on from 2 gives 0.
  if (!blockInput_ && count > 1) ChooseAnother((selectedPetIndex_ + step + count) % count, side);
}

void DressupController::ChoosePetByBreed(PetTypes::Breed breed) {
  if (blockInput_ || !OnPodium() || OnPodium()->GetBreed() == breed) return;
  for (std::size_t i = 0; i < availablePets_.size(); ++i)
    if (availablePets_[i] && availablePets_[i]->GetBreed() == breed) return ChooseAnother(static_cast<int>(i), Side::Right);
}

// What the leaving pet only tried on stays behind.
void DressupController::ChooseAnother(int index, Side side) {
  // Must run before ChoosePet, which overwrites the index by which OnPodium finds the leaving pet.
  if (DressupCharacter* leaving = OnPodium()) {
    LoadOriginAttachments(*leaving);
    leaving->ResetPreviewAttachments();
    PlayDeselectionSequence(*leaving, side);
  }
  ChoosePet(index, side);
}

void DressupController::ChoosePet(int index, Side side) {
  selectedPetIndex_ = index;
  if (DressupCharacter* next = OnPodium()) {
    SelectPet(*next);
    PlaySelectionSequence(*next, side);
  }
}

void DressupController::RemoveFromAvailablePets(const DressupCharacter& pet) {
  const auto found = std::find_if(availablePets_.begin(), availablePets_.end(), [&](auto& one) { return one.WasSetTo(&pet); });
  if (found == availablePets_.end()) return;
  const int index = static_cast<int>(found - availablePets_.begin());
  availablePets_.erase(found);
  // Keeps the index on the same pet: with A, B, C and C on the podium at 2, removing A makes it 1.
  // Removing a later pet changes nothing.
  if (index < selectedPetIndex_) --selectedPetIndex_;
  else if (index == selectedPetIndex_) selectedPetIndex_ = 0;
}

// --- jumping on and off the podium --------------------------------------------------------------

Vec3 DressupController::PodiumPlace(int bone) const {
  if (bone < 0 || !podiumAnimationsController) return exitPodiumPosRight;
  engine::WorldSkeleton& podium = *podiumAnimationsController->GetSkeletonAnimation();
  return podium.object().ToWorld(Vec3(podium.Pose().BonePosition(bone), 0));
}

Tween DressupController::Fade(DressupCharacter& character, float from, float to, float duration) {
  // Applied at once, so that the pet does not show its old alpha until the tween's first step.
  if (AnimationsController* body = character.GetAnimControl()) body->SetAlpha(from);
  return Tweens::Value(*this, from, to, duration, [pet = Ref(&character)](float alpha) {
    if (AnimationsController* body = pet ? pet->GetAnimControl() : nullptr) body->SetAlpha(alpha);
  });
}

// The place is read at every step, so that a moving podium takes its guest along.
void DressupController::SimulateMovementInFixedDuration(DressupCharacter& character, float duration, int podiumBone) {
  // The start is fixed here, so a caller puts the pet in its place first, as PlaySelectionSequence
  // does with the spawn bone.
  const Vec3 start = character.GetTransform().Position();
  Tweens::Value(*this, 0, 1, duration, [this, start, podiumBone, pet = Ref(&character)](float part) {
    if (pet) pet->GetTransform().SetPosition(Lerp(start, PodiumPlace(podiumBone), Clamp01(part)));
  });
}

void DressupController::PlaySelectionSequence(DressupCharacter& character, Side side) {
  blockInput_ = true;
  const bool fromRight = side == Side::Right;
  character.SetRotation(fromRight ? PetTypes::Rotation::Left : PetTypes::Rotation::Right);
  character.GetTransform().SetPosition(PodiumPlace(fromRight ? rightSpawnBone_ : leftSpawnBone_));
  AnimationsController* body = character.GetAnimControl();
  // Without a body the duration is 0, but the fade is still started, because its completion is
  // what unblocks the input.
  const float duration = body ? body->GetAnimationDuration(dressUpAnimations_.jump) : 0;
  SimulateMovementInFixedDuration(character, duration, jumpTargetBone_);
  SetEquippableRemoveButtonsState(character, true);
  if (body) body->SetAnimation(dressUpAnimations_.jump, 0);
  // The end belongs to the wardrobe and not to the jump: a pet that vanishes half-way must not leave it
  // blocked.
  Fade(character, 0, 1, duration).SetEase(Ease::InQuart).OnComplete([this, side, pet = Ref(&character)] {
    blockInput_ = false;
    if (!pet) return;
    if (pet->GetAnimControl()) pet->GetAnimControl()->SetAnimation(dressUpAnimations_.idle, 0).SetLoop();
    SetCompanionPosAndRot(side);
  });
}

void DressupController::PlayDeselectionSequence(DressupCharacter& character, Side side) {
  if (PetCompanion* companion = character.GetAttachedCompanion(); companion && companionHidePos)
    companion->TeleportToPos(companionHidePos->Position());
  SetEquippableRemoveButtonsState(character, false);
  const bool toRight = side == Side::Left;  // it makes room for the one who comes from that side
  character.SetRotation(toRight ? PetTypes::Rotation::Right : PetTypes::Rotation::Left);
  AnimationsController* body = character.GetAnimControl();
  // Nothing waits for the leaving pet, so stopping here is harmless to the input; the arriving one
  // handles blockInput_.
  if (!body) return;
  body->SetAnimation(dressUpAnimations_.jump, 0);
  const float duration = body->GetAnimationDuration(dressUpAnimations_.jump);
  // ChooseNextPet passes Side::Right: the new pet comes from the right and this one leaves to the
  // left.
  SimulateMovementInFixedDuration(character, duration, toRight ? rightSpawnBone_ : leftSpawnBone_);
  // OutQuart is at 1 - 0.5^4 = 0.9375 halfway, so alpha is down to about 0.06 by the middle of the
  // jump. At the end the pet is invisible, and the snap to the setup pose goes unseen.
  Fade(character, 1, 0, duration).SetEase(Ease::OutQuart).OnComplete([pet = Ref(&character)] {
    if (!pet) return;
    pet->GetAnimControl()->StopAnimationOnTrack(0);
    pet->GetAnimControl()->SetToSetupPose();
  });
}

}  // namespace DressUp
