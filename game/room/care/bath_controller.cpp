#include "game/room/care/bath_controller.h"

#include "game/core/sound/sounds_controller.h"
#include "game/core/view/camera_movement_controller.h"

REGISTER_COMPONENT(BathController);
REGISTER_COMPONENT(BathSponge);

using State = PetTypes::State;
using Rotation = PetTypes::Rotation;

void BathController::OnCreated() {
  ActionWithObject::OnCreated();
  PetNeighbours::isSpongeActive = [bath = Ref(this)] { return bath && bath->IsSpongeActive(); };
}

bool BathController::IsSpongeActive() const { return bathSponge && bathSponge->object().IsActive(); }
void BathController::SetFoam(bool on) {
  if (!bubblesParticleSystem) return;
  if (on) bubblesParticleSystem->Play();
  else bubblesParticleSystem->Stop();
}
void BathController::SetTapArea(bool on) {
  if (clickCollider && clickCollider->IsEnabled() != on) clickCollider->SetEnabled(on);
}
void BathController::PlayBath(const char* name, std::function<void()> then) {
  animationsController->SetAnimation(name, 0, true).SetOnComplete(*this, use_.Then(std::move(then)));
}
void BathController::ResetPetDirt() {
  AnimationsController& pet = *roomPetBehaviour_->GetAnimControl();
  pet.SetEmptyAnimation(3);
  pet.SetAnimation(roomPetBehaviour_->animNames.dirt.dirt0, 4);
}

// --- the course of a bath -----------------------------------------------------------------------

void BathController::ExecuteActionSequence(PetBehaviour&) {
  auto* pet = dynamic_cast<Pet::RoomPetBehaviour*>(assignedPet.get());
  if (!pet) return;
  use_.Begin();
  roomPetBehaviour_ = pet;
  step_ = Step::WaitingForSponge;
  const std::string species = EnumName(pet->species);
  pet->SetRotation(Rotation::Right);
  animationsController->SetAnimation("bath0" + species, 0, true).SetOnComplete(*this, use_.Then([this] {
    if (step_ == Step::WaitingForSponge) animationsController->SetAnimation("bath2", 0, true).SetLoop();
  }));
  const float climbs = pet->species == PetTypes::Species::dog ? 0.16f : pet->species == PetTypes::Species::cat ? 0.6f : 0.4f;
  Tweens::Call(use_.Owner(), climbs, [this] {
    if (roomPetBehaviour_) roomPetBehaviour_->SetParent(parent.get());
  });
  pet->GetAnimControl()->SetAnimation(pet->animNames.care.shower1, 0).SetOnComplete(*this, use_.Then([this] {
    isActive_ = true;
    timeSinceLastBathAction_ = 0;
    roomPetBehaviour_->GetAnimControl()->SetAnimation(roomPetBehaviour_->animNames.care.shower2, 0).SetLoop();
  }));
  if (!pet->IsPerformingNeedAutonomously() && bathSponge) {
    bathSponge->object().SetActive(false);  // it may still be shrinking away from the bath before
    bathSponge->object().SetActive(true);
  }
  if (bathRenderer) pet->EnableBoneFollower(*bathRenderer, "placeholder");
}

// Nobody else can bathe while a pet that went elsewhere still counts as the one in the bath.
void BathController::FreeFromStrayPet() {
  if (!assignedPet || assignedPet->GetStateAfterWalking() == State::Bathing) return;
  engine::Log::Error(
      Format("Bath controller was not cleared! Pet assigned to Bath: {0}. Previous state: {1}. Current state: {2}. State after: {3}",
             assignedPet->Name(), EnumName(assignedPet->GetPrevState()), EnumName(assignedPet->GetCurrentState()),
             EnumName(assignedPet->GetStateAfterWalking())));
  ResetObject();
  assignedPet = nullptr;
}

void BathController::OnFrame() {
  if (!isActive_) return FreeFromStrayPet();
  if (!roomPetBehaviour_) return ResetObject();
  timeSinceLastBathAction_ += Time::Delta();
  SetTapArea(false);
  roomPetBehaviour_->ResetTimeSinceLastNeed();
  if (timeSinceLastBathAction_ >= TIME_TO_EXIT_BATH) {
    petIsTouchedInBath_ = true;
    if (bathSponge) bathSponge->Disable();
  }
  ChangeBathSequenceStep();
  if (!engine::Pointer::IsDown()) CameraMovementController::ChangeCanMoveState(true);
}

void BathController::ChangeBathSequenceStep() {
  if (roomPetBehaviour_->GetCurrentState() != State::Bathing) return;
  const bool isHeld = bathSponge && bathSponge->IsClicked();
  if (step_ == Step::WaitingForSponge && (isHeld || petIsTouchedInBath_ || roomPetBehaviour_->IsPerformingNeedAutonomously())) Wash();
  else if (step_ == Step::RinsingIsDue) Rinse();
}

void BathController::Wash() {
  step_ = Step::Washing;
  ResetPetDirt();
  timeSinceLastBathAction_ = 0;
  SetFoam(true);
  PlayBath("bath3", [this] {
    animationsController->SetAnimation("bath4", 0, true).SetLoop();
    step_ = Step::RinsingIsDue;
  });
  AnimationsController& pet = *roomPetBehaviour_->GetAnimControl();
  const CareActivityAnimations& care = roomPetBehaviour_->animNames.care;
  pet.SetAnimation(care.shower3, 0).SetOnComplete(*this, use_.Then([&pet, &care] { pet.SetAnimation(care.shower4, 0).SetLoop(); }));
}

void BathController::Rinse() {
  step_ = Step::Rinsing;
  if (bathSponge) bathSponge->Disable();
  timeSinceLastBathAction_ = 0;
  PlayBath("bath5", [this] { PlayBath("bath6", [] {}); });
  AnimationsController& pet = *roomPetBehaviour_->GetAnimControl();
  const CareActivityAnimations& care = roomPetBehaviour_->animNames.care;
  pet.SetAnimation(care.shower5, 0).SetOnComplete(*this, use_.Then([this, &pet, &care] {
    pet.SetAnimation(care.shower6, 0).SetOnComplete(*this, use_.Then([this] { FinishBath(); }));
  }));
}

void BathController::FinishBath() {
  isActive_ = petIsTouchedInBath_ = false;
  ResetPetDirt();
  timeSinceLastBathAction_ = 0;
  step_ = Step::WaitingForSponge;
  SetFoam(false);
  if (roomPetBehaviour_->GetRotationEnum() == Rotation::Right) roomPetBehaviour_->SetRotation(Rotation::Left);
  animationsController->SetAnimation("bath7" + EnumName(roomPetBehaviour_->species), 0);
  CameraMovementController::ChangeCanMoveState(true);
  Tweens::Call(use_.Owner(), OVER_THE_RIM, [this] {
    if (roomPetBehaviour_) roomPetBehaviour_->ResetParent();
  });
  roomPetBehaviour_->GetAnimControl()->SetAnimation(roomPetBehaviour_->animNames.care.shower7, 0).SetOnComplete(*this, use_.Then([this] {
    Leave();
  }));
}

void BathController::Leave() {
  Pet::RoomPetBehaviour& pet = *roomPetBehaviour_;
  use_.End();
  roomPetBehaviour_ = nullptr;
  assignedPet = nullptr;
  if (audioSource) audioSource->Stop();
  SetTapArea(true);
  animationsController->SetAnimation("bathIdle", 0).SetLoop();
  pet.DisableBoneFollower();
  const Vec3 landed = GetActionStartPosition(pet);  // the leap out of the bath ends there
  if (landed.x < kInfinity) pet.object().SetPosition(landed);
  pet.OnActionFinish(false);
  if (!pet.TutorialFinished()) pet.IncreaseTutorialStep();
  pet.RecheckNeedAfter(State::Bathing);
}

void BathController::ResetObject() {
  use_.End();
  timeSinceLastBathAction_ = 0;
  SetFoam(false);
  if (bathSponge) bathSponge->Disable();
  if (audioSource) audioSource->Stop();
  isActive_ = petIsTouchedInBath_ = false;
  SetTapArea(true);
  if (std::exchange(step_, Step::WaitingForSponge) == Step::WaitingForSponge || !animationsController) return;
  animationsController->SetAnimation("bath8", 0).SetOnComplete(*this, [this](auto&) {
    animationsController->SetAnimation("bathIdle", 0).SetLoop();
  });
}

// --- the sponge ---------------------------------------------------------------------------------

void BathSponge::OnEnabled() {
  Tweens::Cancel(object());
  ignoreClicks_ = false;
  if (started_) object().SetPosition(initialPos_);
  ChangeSpongeScaleIn(0.5f, 1);
}
void BathSponge::OnFirstRun() {
  initialPos_ = object().Position();
  started_ = true;
}

void BathSponge::OnFrame() {
  const Camera* camera = Camera::Main();
  if (!clicked_ || !camera) return;
  const engine::Ray ray = camera->ScreenRay(engine::Pointer::Position());
  const Vec3 normal = object().Rotation() * Vec3(0, 0, 1);
  const float slope = glm::dot(ray.direction, normal), distance = glm::dot(initialPos_ - ray.from, normal) / slope;
  if (std::abs(slope) < 1e-6f || distance < 0) return SetClicked(false);
  object().SetPosition(ray.from + ray.direction * distance);
  if (glm::distance(object().Position(), initialPos_) > 4.35f) return SetClicked(false);
  if (Sounds::SoundsController::instance)
    Sounds::SoundsController::instance->PlayOnce("VQ-bath-sponge-brushing", true, spongeAudioSource.get());
}

void BathSponge::SetClicked(bool state) {
  if (ignoreClicks_) return;
  clicked_ = state;
  if (spongeBubble) {
    Tweens::Cancel(spongeBubble->object());
    Tweens::Alpha(spongeBubble->object(), state ? 0 : 1, 0.5f).SetEase(Ease::OutCubic);
  }
  if (state) return CameraMovementController::ChangeCanMoveState(false);
  ReturnSpongeToInitialPosIn(0.5f);
  if (spongeAudioSource) spongeAudioSource->Stop();
}
void BathSponge::ChangeSpongeScaleIn(float duration, float targetScale, std::function<void()> then) {
  if (targetScale > 0) object().SetLocalScale(Vec3(0.001f));
  Tweens::Scale(object(), Vec3(targetScale), duration).SetEase(Ease::OutCubic).OnComplete(std::move(then));
}
void BathSponge::ReturnSpongeToInitialPosIn(float duration) {
  Tweens::Cancel(spongeMoveTweenId_);
  if (started_) spongeMoveTweenId_ = Tweens::Move(object(), initialPos_, duration).SetEase(Ease::OutCubic).Id();
}
void BathSponge::Disable() {
  if (!object().IsActive() || ignoreClicks_) return;
  SetClicked(false);
  ignoreClicks_ = true;
  ChangeSpongeScaleIn(0.5f, 0, [this] {
    if (started_) object().SetPosition(initialPos_);
    ignoreClicks_ = false;
    object().SetActive(false);
  });
}
