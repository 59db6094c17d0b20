/*
 * Plays a pet's birthday party while the game is paused. StartBirthdaySequence raises the age and
 * starts Party, which closes the curtain, sets the stage behind it and goes through the
 * animations, with Grow as a second routine if the pet can still grow. Finish ends the party both
 * after the story and on a skip: it stops the two routines, closes the curtain again and clears
 * the stage. ClearTheStage takes back what the start and SetTheStage have changed, so a new change
 * there needs its counterpart.
 */
#include "game/room/party/birthday_sequence_controller.h"

#include "engine/skeleton/rig_check.h"
#include "game/core/branches.h"
#include "game/core/panels/buttons_controller.h"
#include "game/core/save/saved_stats.h"
#include "game/core/session/game_manager.h"
#include "game/core/session/scenes_management.h"
#include "game/core/sound/sounds_controller.h"
#include "game/core/stats.h"
#include "game/core/view/camera_movement_controller.h"
#include "game/economy/confetti_controller.h"
#include "game/economy/confetti_handler.h"
#include "game/economy/gift_box_progress_handler.h"
#include "game/economy/money_panel.h"
#include "game/room/toys/balls_machine_controller.h"

REGISTER_COMPONENT(BirthdaySequenceController)
    .Operation("FinishCurrentJubileeBirthday", &BirthdaySequenceController::FinishCurrentJubileeBirthday);

using Pet::RoomPetBehaviour;
using State = PetTypes::State;

namespace {

constexpr engine::Key kArrowUp{0x40000052}, kArrowDown{0x40000051};
constexpr const char* kCheer = "adult00birthdayHappy3";

engine::AnimationWishes PlayedAtParties() {
  engine::AnimationWishes wishes;
  for (const char* rig : {"dog", "cat", "bunny"})
    for (const char* name :
         {"adult00birthdaySurprised2", "adult00birthdayHappy1", "adult00birthdayHappy2", "adult00birthdayHappy3", "adult00birthdayAppear",
          "adult00birthdayJubilee", "adult00birthdayBlow", "adult00birthdayEat", "07agePacifierRemove", "07ageDiaperRemove"})
      wishes.push_back({rig, name});
  for (const char* name : {"appear", "idle", "blow", "eat"}) wishes.push_back({"birthday-cake", name});
  return wishes;
}
ASK_FOR_ANIMATIONS(PlayedAtParties);

// True when the curtain is fully closed as well as when it is fully open. Which of the two it
// means depends on what was asked for last.
bool CurtainRests() { return !ScenesManagement::instance->IsFading(); }
void CloseCurtain(const Asset<Sprite>& shape) { ScenesManagement::instance->FadeInScreen(shape, false); }
void OpenCurtain() { ScenesManagement::instance->FadeOut(); }

// The party must never wait for something that somebody has interrupted, since the game stands still until it is over. So it goes by the
// clock.
engine::Wait Shown(AnimationsController& who, const std::string& name, int track = 0) {
  // Starts the animation at once and gives back a wait of its length, which the caller has to
  // co_await.
  who.SetAnimation(name, track).SetLoop(false);
  return Seconds(who.GetAnimationDuration(name));
}

void FadeIn(const Ref<AudioSource>& source, float seconds) {
  if (source && Sounds::SoundsController::instance) Sounds::SoundsController::instance->FadeInSourceIn(seconds, *source);
}
void FadeOut(const Ref<AudioSource>& source, float seconds) {
  if (source && Sounds::SoundsController::instance) Sounds::SoundsController::instance->FadeOutSourceIn(seconds, *source);
}

}  // namespace

void BirthdaySequenceController::OnCreated() {
  // Only the instance that gets the claim answers, so a second one can't start a party too.
  if (!Claim()) return;
  ActiveBranch::Answer(Branch::Birthday, *this, [this] { return isBirthdayActive_; });
  PetNeighbours::startBirthday.Answer(*this, [this](RoomPetBehaviour& pet) { StartBirthdaySequence(pet); });
}

void BirthdaySequenceController::OnFirstRun() {
  if (skipBirthdayButton) skipBirthdayButton->SetActive(false);
  if (decorations) decorations->SetActive(false);
  auto* sounds = Sounds::SoundsController::instance.get();  // who switches music off doesn't want this either
  if (!sounds) return;
  for (const auto& source : {birthdaySoundtrackSource, birthdaySongSource}) sounds->soundtracksSources.push_back(source);
  sounds->UpdateSoundTracks();
}

// For developers.
void BirthdaySequenceController::OnFrame() {
  const bool start = engine::Keys::WentDown(kArrowUp), end = engine::Keys::WentDown(kArrowDown);
  // Needs the cheats stat. If both keys go down in one frame, the end wins. The start looks at the
  // first pet in the room only, and does nothing if that is a baby.
  if ((!start && !end) || SavedStats::GetStat(Stats::CHEATS_ENABLED) == 0) return;
  const auto pets = RoomPetBehaviour::PetsInRoom();
  if (end) FinishCurrentJubileeBirthday();
  else if (!pets.empty() && pets.front()->stage != PetTypes::Stage::Baby) pets.front()->StartBirthday();
}

void BirthdaySequenceController::OnEnded() {
  // If the scene ends in the middle of a party, ClearTheStage doesn't get to lift the pause, so it
  // happens here.
  if (isBirthdayActive_ && GameManager::instance) GameManager::instance->SetGamePaused(false);
  MonoSingleton::OnEnded();
}

// --- the story ----------------------------------------------------------------------------------

void BirthdaySequenceController::StartBirthdaySequence(RoomPetBehaviour& jubilee) {
  // The age is still the old one at this check. Without birthdayProgressionSO there is no limit
  // here.
  if (isBirthdayActive_ || (birthdayProgressionSO && !birthdayProgressionSO->HasBirthdaysLeft(jubilee.GetAge()))) return;
  isBirthdayActive_ = true;
  jubilee_ = &jubilee;
  // The party uses track 8 for the pacifier, so what ran there is noted by name and put back in
  // ClearTheStage.
  glitter_ = jubilee.GetAnimControl()->GetCurrentAnimationName(8);
  jubilee.SetBirthdayEnabled(true);
  jubilee.ignoreGamePause = true;  // or it could not grow
  jubilee.SetAdultTransitionConfirmed(false);
  jubilee.IncreaseAge();
  // The age has already gone up: a pet that turns 1 passes 10 * 1 + 10 = 20, one that turns 3
  // passes 40. The index is kept until the box is placed.
  if (auto* boxes = GiftBoxProgressHandler::instance.get()) giftBoxIndex_ = boxes->PrepareBirthdayGiftBox(10 * jubilee.GetAge() + 10);
  if (birthdayIdleParticles) birthdayIdleParticles->Play();
  GameManager::instance->SetGamePaused(true);
  party_ = StartRoutine(Party());
}

Routine BirthdaySequenceController::Party() {
  if (!CurtainRests()) co_await Until(CurtainRests);
  Camera& camera = *Camera::Main();
  // Noted before the tween below moves the camera; Grow and RestoreView go back to these values.
  initialCameraFieldOfView_ = camera.fieldOfView;
  initialCameraHeight_ = camera.object().LocalPosition().y;
  if (CameraMovementController::instance) CameraMovementController::instance->SetEnabled(false);
  cameraMoveTweenId_ = Tweens::MoveLocal(camera.object(), cameraPos, 0.5f).Id();
  CloseCurtain(fadeSprite);
  // The stage changes only once the screen is covered, so nobody sees the pets jump to their
  // spots.
  co_await Until(CurtainRests);
  SetTheStage();
  OpenCurtain();

  RoomPetBehaviour& pet = *jubilee_;
  AnimationsController &body = *pet.GetAnimControl(), &cake = *cakeAnimationsController;
  PlayAttendeeAnimations(0);
  ShootBirthdayConfetti();
  co_await Shown(body, "adult00birthdaySurprised2");
  PlayAttendeeAnimations(1);
  co_await Shown(body, kCheer);

  cake.object().SetActive(true);
  cake.SetSkin(Format("cake{0}", pet.GetAge()));
  cake.SetAnimation("appear", 0, 0, true);
  cake.SetTimeScale(1);
  Sounds::SoundsController::PlayShot("VQ-cakeAppear");
  PlayAttendeeAnimations(2);
  // On track 8, so that it runs alongside the body's animation on track 0.
  body.SetAnimation("07agePacifierRemove", 8).SetLoop(false);
  co_await Shown(body, "adult00birthdayAppear");

  PlayAttendeeAnimations(3);
  body.SetAnimation("adult00birthdayJubilee", 0).SetLoop();
  cake.SetAnimation("idle", 0).SetLoop();
  co_await Seconds(1.5f);

  PlayAttendeeAnimations(4);
  cake.SetAnimation("blow", 0).SetLoop(false);
  co_await Shown(body, "adult00birthdayBlow");
  cake.SetAnimation("eat", 0).SetLoop(false);
  co_await Shown(body, "adult00birthdayEat");

  body.SetAnimation(kCheer, 0).SetLoop(false);
  // Takes the index and leaves -1, so that ClearTheStage can't hand over the same box a second
  // time.
  if (GiftBoxProgressHandler::instance) GiftBoxProgressHandler::instance->PlaceBirthdayGiftBox(std::exchange(giftBoxIndex_, -1), true);
  // A pet that is at the maximum only cheers; any other grows first. Both ways go through step 5
  // and SetFinalBirthdayStep.
  if (pet.HasReachedMaxAnimationAlpha()) {
    PlayAttendeeAnimations(5);
    co_await Seconds(body.GetAnimationDuration(kCheer));
    SetFinalBirthdayStep();
  } else {
    growth_ = StartRoutine(Grow());
    co_await Finished(growth_);
  }
  co_await Seconds(3);
  // FinishCurrentJubileeBirthday fills the same handle, so the story's own end doesn't start a
  // second Finish beside a skip.
  if (!finish_) finish_ = StartRoutine(Finish(false));
}

Routine BirthdaySequenceController::Grow() {
  RoomPetBehaviour& pet = *jubilee_;
  AnimationsController& body = *pet.GetAnimControl();
  co_await Seconds(1);
  // The zoom is a factor on the view noted at the start: 60 with a multiplier of 0.8 would give
  // 48.
  Zoom(growthSequenceCameraHeight, initialCameraFieldOfView_ * growthSequenceCameraZoomMultiplier);
  co_await Seconds(growthSequenceCameraZoomDuration);
  // The age was raised at the start, so 1 means the first birthday.
  if (pet.GetAge() == 1) co_await Shown(body, "07ageDiaperRemove", 7);

  pet.AnimatePetGrowth();
  PlayAttendeeAnimations(5);
  Sounds::SoundsController::PlayShot(Format("VQ-{0}-growup", EnumName(pet.GetSpecies())));
  co_await Shown(body, "adult00birthdayGrow");
  co_await Shown(body, "adult00birthdayGrowHappy");
  SetFinalBirthdayStep();
  // Not waited for here: the camera goes back while the pet is already on its way. RestoreView
  // sets the exact values in the end.
  Zoom(initialCameraHeight_, initialCameraFieldOfView_);
}

// It comes to the player to be stroked.
void BirthdaySequenceController::SetFinalBirthdayStep() {
  // Also marks this step as done: on a skip, Finish looks at the same flag to see whether the pet
  // still needs it.
  jubilee_->SetBirthdayEnabled(false);
  if (jubilee_->petDragController) jubilee_->petDragController->SetEnabled(true);
  if (ActionControllerBase* closeUp = ActionControllerBase::GetSpecificAction(State::Closeup)) jubilee_->SetWalkToAction(closeUp);
}

// Before the curtain has opened on the party there is nothing to end yet: it is held until then.
void BirthdaySequenceController::FinishCurrentJubileeBirthday() {
  if (isBirthdayActive_ && !finish_) finish_ = StartRoutine(Finish(true));
}

Routine BirthdaySequenceController::Finish(bool early) {
  // Without this wait a skip could clear a stage that isn't set yet, or start a fade in the middle
  // of another.
  const auto mayEnd = [this] { return stageIsSet_ && CurtainRests(); };
  if (!mayEnd()) co_await Until(mayEnd);
  // Finish is a routine of its own, so it outlives these two. Grow has a separate handle and is
  // stopped by itself, or it could go on animating after the party.
  party_.Stop();
  growth_.Stop();
  if (early && jubilee_->IsBirthdayEnabled()) SetFinalBirthdayStep();
  FadeOut(birthdaySoundtrackSource, 2);
  FadeOut(birthdaySongSource, 2);
  CloseCurtain(fadeSprite);
  co_await Until(CurtainRests);
  ClearTheStage();
  OpenCurtain();
}

// --- the stage ----------------------------------------------------------------------------------

void BirthdaySequenceController::SetTheStage() {
  if (skipBirthdayButton) skipBirthdayButton->SetActive(true);
  if (decorations) decorations->SetActive(true);
  FadeOut(mainSoundtrackSource, 1);
  FadeIn(birthdaySoundtrackSource, 1);
  FadeIn(birthdaySongSource, 1);
  // A pet in the player's hand has to be let go before PreparePets gives it a place.
  PetBehaviour::StopDraggingAllPets();
  if (MoneyPanel::instance) MoneyPanel::instance->SetupMoneyPanel(MoneyPanel::MoneyPanelType::NoButtons);
  SetObjectsTo(false);
  PreparePets();
  PrepareConfetti();
  // Comes last, since it allows Finish to take everything down again.
  stageIsSet_ = true;
}

void BirthdaySequenceController::ClearTheStage() {
  stageIsSet_ = false;
  RestoreView();
  AnimationsController& body = *jubilee_->GetAnimControl();
  // A skip can stop Grow halfway, so the scale is brought up to date in any case.
  jubilee_->UpdatePetScale();
  body.ResetTrack(8);
  if (!glitter_.empty()) body.SetAnimation(glitter_, 8).SetLoop();
  body.SetAnimation("07ageDiaperPacifier", 7).SetLoop();
  if (GiftBoxProgressHandler::instance) GiftBoxProgressHandler::instance->PlaceBirthdayGiftBox(std::exchange(giftBoxIndex_, -1), false);

  // From here on Branch::Birthday is answered with no, before the objects, buttons and pets come
  // back.
  isBirthdayActive_ = false;
  if (skipBirthdayButton) skipBirthdayButton->SetActive(false);
  if (decorations) decorations->SetActive(false);
  FadeIn(mainSoundtrackSource, 1);
  jubilee_->ignoreGamePause = false;
  if (birthdayIdleParticles) birthdayIdleParticles->Stop();
  GameManager::instance->SetGamePaused(false);
  if (CameraMovementController::instance) CameraMovementController::instance->SetEnabled(true);
  if (MoneyPanel::instance) MoneyPanel::instance->SetupMoneyPanel(MoneyPanel::MoneyPanelType::Default);
  SetObjectsTo(true);
  ReturnPets();
  cakeAnimationsController->object().SetActive(false);
  for (const auto& cannon : std::exchange(spawnedConfetti_, {}))
    if (cannon) cannon->DestroyConfetti();
}

// Only what was there comes back: some of it may still lie in its gift box.
void BirthdaySequenceController::SetObjectsTo(bool state) {
  if (ConfettiController::instance) ConfettiController::instance->SetSpawnedConfettiTo(state);
  if (GiftBoxProgressHandler::instance) GiftBoxProgressHandler::instance->SetGiftsTo(state);
  for (auto* machine : engine::Scenes::Active().GetAll<BallsMachineController>(true))
    state ? machine->RevealAllBalls() : machine->HideAllBalls();
  if (state) {
    for (const auto& one : std::exchange(hiddenObjects_, {}))
      if (one) one->SetActive(true);
    if (ButtonsController::instance) ButtonsController::instance->TryToEnableButtons();
    return;
  }
  for (const auto& one : objectsToDisable) {
    if (!one || !one->IsActive()) continue;
    hiddenObjects_.push_back(one);
    one->SetActive(false);
  }
}

// Their cannons stand in no list: a player who quits now doesn't find them in the room.
void BirthdaySequenceController::PrepareConfetti() {
  ConfettiController* controller = ConfettiController::instance.get();
  if (!controller) return;
  // Half the pets, rounded up, within both limits: five pets ask for 3 cannons, but with a maximum
  // of 4 and only two spots there are 2.
  const auto half = (RoomPetBehaviour::PetsInRoom().size() + 1) / 2;
  const std::size_t count = std::min({half, static_cast<std::size_t>(maxConfettiCount), confettiSpots.size()});
  for (std::size_t i = 0; i < count; ++i) {
    ConfettiHandler* cannon = controller->SpawnConfetti({ConfettiController::GetRandomConfetti(), confettiSpots[i]->Position()}, true);
    if (!cannon) continue;
    controller->Forget(*cannon);
    spawnedConfetti_.emplace_back(cannon);
  }
}

void BirthdaySequenceController::ShootBirthdayConfetti() {
  float delay = 0;
  // The first goes off after 0.1 seconds, the second after 0.2 and so on. A cannon that is gone or
  // whose state is set already takes no turn and leaves no gap.
  for (const auto& cannon : spawnedConfetti_)
    if (cannon && !cannon->GetConfettiState()) Tweens::Call(*cannon, delay += 0.1f, [cannon] { cannon->ShootConfetti(); });
}

void BirthdaySequenceController::Zoom(float height, float fieldOfView) {
  // An earlier zoom, or the camera move at the start of the party, would pull against the new one.
  StopZoomTweens();
  Camera& camera = *Camera::Main();
  cameraMoveTweenId_ = Tweens::MoveLocalY(camera.object(), height, growthSequenceCameraZoomDuration).SetEase(Ease::OutCubic).Id();
  cameraZoomTweenId_ = Tweens::CameraFieldOfView(camera, fieldOfView, growthSequenceCameraZoomDuration).SetEase(Ease::OutCubic).Id();
}
void BirthdaySequenceController::StopZoomTweens() {
  Tweens::Cancel(std::exchange(cameraMoveTweenId_, 0));
  Tweens::Cancel(std::exchange(cameraZoomTweenId_, 0));
}
void BirthdaySequenceController::RestoreView() {
  // A tween that still runs would overwrite the values set below. Only the view and the height go
  // back; x and z stay as they are.
  StopZoomTweens();
  Camera& camera = *Camera::Main();
  camera.fieldOfView = initialCameraFieldOfView_;
  const Vec3 at = camera.object().LocalPosition();
  camera.object().SetLocalPosition({at.x, initialCameraHeight_, at.z});
}

// --- pets ---------------------------------------------------------------------------------------

void BirthdaySequenceController::PutHatOn(RoomPetBehaviour& pet, const DressUp::Attachment& hat) const {
  auto* wardrobe = DressUp::DressupController::instance.get();
  if (!wardrobe) return;
  // The preview below names no pet, so the right one has to be selected in the wardrobe first.
  wardrobe->SelectPet(pet);
  pet.ResetPreviewAttachments();
  const auto worn = pet.GetPreviewAttachments();
  if (std::find(worn->begin(), worn->end(), hat.Name()) == worn->end()) wardrobe->SetAttachmentPreview(hat, false);
}

BirthdaySpot& BirthdaySequenceController::GetFreeSpot() {
  // When all spots are taken, further guests share the first. That one is used without a check, so
  // a party with guests needs at least one spot.
  const auto free = std::find_if(spots.begin(), spots.end(), [](const BirthdaySpot& spot) { return !spot.IsOccupied(); });
  BirthdaySpot& spot = free == spots.end() ? spots.front() : *free;
  spot.SetOccupied(true);
  return spot;
}

void BirthdaySequenceController::PreparePets() {
  guests_.clear();
  for (RoomPetBehaviour* pet : RoomPetBehaviour::PetsInRoom()) {
    // Babies are hidden and take no part, so they get neither a hat nor a spot.
    if (pet->stage == PetTypes::Stage::Baby) {
      if (pet->babyStageVisual) pet->babyStageVisual->SetActive(false);
      pet->DisableUiModule();
      continue;
    }
    pet->SetBirthdayEnabled(true);
    pet->RemoveFromAction(false);
    if (pet->petDragController) pet->petDragController->SetEnabled(true);  // for taps; nobody is carried while the game stands still
    if (pet == jubilee_.get()) {
      PutHatOn(*pet, jubileeHat);
      pet->SetState(State::Idling);
      pet->SetPosition(jubileePos->Position());
      pet->SetRotation(PetTypes::Rotation::Left);
    } else {
      PutHatOn(*pet, attendeeHat);
      pet->SetOnlyState(State::Disabled);
      BirthdaySpot& spot = GetFreeSpot();
      // GetFreeSpot returns an element of spots, so its distance from the first is its index: 2
      // for the third. PlayAttendeeAnimations finds the spot again with it.
      guests_.push_back({pet, static_cast<std::size_t>(&spot - spots.data())});
      pet->SetPosition(spot.GetPosition());
      pet->SetRotation(spot.GetRotation());
      pet->GetAnimControl()->SetAnimation(Format("adult00birthdayHappy{0}", Random::Range(1, 4)), 0).SetLoop();
    }
    if (PetCompanion* companion = pet->GetAttachedCompanion()) {
      // The pet has just been moved and posed, so its skeleton is updated before the companion is
      // prepared.
      pet->GetAnimControl()->UpdateSkeleton();
      companion->PrepareForBirthday();
    }
  }
}

void BirthdaySequenceController::PlayAttendeeAnimations(int step) {
  for (const Guest& guest : guests_) {
    if (!guest.pet) continue;
    AnimationsController& body = *guest.pet->GetAnimControl();
    // Animations can differ in length between spots; a guest who is done cheers in a loop until
    // the next step replaces that.
    body.SetAnimation(spots[guest.spot].GetAnimationName(step), 0).SetLoop(false).SetOnComplete(*this, [&body](auto&) {
      body.SetAnimation(kCheer, 0).SetLoop();
    });
  }
}

void BirthdaySequenceController::ReturnPets() {
  // PreparePets only marks spots as taken, so they are freed here for the next party.
  for (BirthdaySpot& spot : spots) spot.SetOccupied(false);
  guests_.clear();
  for (RoomPetBehaviour* pet : RoomPetBehaviour::PetsInRoom()) {
    if (pet->stage == PetTypes::Stage::Baby) {
      if (pet->babyStageVisual) pet->babyStageVisual->SetActive(true);
      pet->EnableUiModule();
      continue;
    }
    pet->SetBirthdayEnabled(false);
    pet->ResetPreviewAttachments();
    if (auto* wardrobe = DressUp::DressupController::instance.get()) wardrobe->LoadOriginAttachments(*pet);
    // Guests go back to their action, and those not in bed are given a free place. The pet whose
    // birthday it was is left out, so that the walk from SetFinalBirthdayStep isn't replaced.
    if (pet != jubilee_.get()) {
      pet->ReturnToAction(false);
      if (!pet->IsInBed()) pet->PlacePetToAvailableSpot();  // the toys are back, too
      continue;
    }
    pet->EnableUiModule();
    if (PetCompanion* companion = pet->GetAttachedCompanion()) {
      companion->TeleportToPet(false);
      companion->SetState(State::Idling);
      companion->SetUseTeleport(false);
    }
  }
}
