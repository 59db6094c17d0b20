/*
 * Shoots small balls out of a toy cannon, either at a tap or when a pet has pressed the button.
 * Both ways meet in ShootBall, which spawns a ball, plays the shot and pushes the ball out.
 * performingSequence_ shuts out taps while a pet is at the button, and nextShotAvailableTime_
 * spaces the taps. Spawned balls are listed in order of birth, so that the search for one to
 * remove can start with the oldest.
 */
#include "game/room/toys/balls_machine_controller.h"

#include "game/room/toys/mini_ball.h"
#include "game/things/decor_data.h"
#include "game/things/object_drag_controller.h"

REGISTER_COMPONENT(BallsMachineAttachments);
REGISTER_COMPONENT(BallsMachineController);

// Falls back on the first theme's balls when the wanted theme has no entry, and on an empty list
// when there are no themes. That list is static because the caller gets a reference.
const std::vector<DressUp::Attachment>& BallsMachineAttachments::GetSkeletonSlotAttachments(Decor::Theme theme) const {
  static const std::vector<DressUp::Attachment> none;
  for (const ThemeBalls& one : themes)
    if (one.theme == theme) return one.miniBallAttachments;
  return themes.empty() ? none : themes.front().miniBallAttachments;
}

void BallsMachineController::OnCreated() {
  Toy::OnCreated();
  // A species named "dog" becomes "Dog", which gives "idleDog" and "shootDog". The skeleton must
  // have animations of exactly these names.
  std::string who = EnumName(petSpecies);
  who[0] = static_cast<char>(std::toupper(who[0]));
  idleAnim_ = "idle" + who;
  shootAnim_ = "shoot" + who;
}

void BallsMachineController::OnFirstRun() {
  Toy::OnFirstRun();
  theme_ = DecorData::GetSelectedTheme(decorItem);
  // The event reports changes of other decor items too, so the id is compared before the theme is
  // taken over.
  DecorData::onThemeChanged.Add(*this, [this](const std::string& id, Decor::Theme theme) {
    if (id == decorItem) theme_ = theme;
  });
  if (auto* drag = Get<ObjectDragController>())
    drag->OnClickEvent.Add(*this, [this] {
      if (IsRunning()) OnShootButtonClicked();
    });
}

void BallsMachineController::ResetObject() {
  // A Course that stops at its co_await never reaches its own line that clears this flag, and taps
  // would stay refused.
  performingSequence_ = false;
  Toy::ResetObject();
}

Routine BallsMachineController::Course(PetBehaviour& pet) {
  const Ref<PetBehaviour> player = pet;
  performingSequence_ = true;
  Begin(pet);
  pet.SetRotationToLookAt(object().Position());
  // The pet's animation says when its paw is down, so the button moves at that event and not when
  // the animation starts.
  pet.GetAnimControl()->AddEventHandleCallback(Use(pet), [this](auto&, const engine::SkeletonEvent& event) {
    if (event.name == "press") animationsController->SetAnimation("button", 3);
  });
  co_await Played(*pet.GetAnimControl(), pet.animNames.toys.ballsMachine.toy0);
  // The pet is done with the machine before the shot, because the new ball is handed to this same
  // pet.
  EndUse(pet);
  performingSequence_ = false;
  SetOpen(true);
  ShootBall(player.get());  // and the pet is off after it
  DropCoin();
}

// --- shooting -----------------------------------------------------------------------------------

void BallsMachineController::OnShootButtonClicked() {
  // After a tap shot at 10.0 s, taps are ignored until 10.5 s. The shot at the end of Course
  // neither checks this time nor moves it.
  if (Time::Now() < nextShotAvailableTime_ || performingSequence_) return;
  animationsController->SetAnimation("button", 3);
  ShootBall();
  nextShotAvailableTime_ = Time::Now() + SHOOT_DELAY;
}

void BallsMachineController::ShootBall(PetBehaviour* pet) {
  MiniBall* ball = SpawnBall(pet);
  if (animationsController->IsAnimationPlaying(shootTrack, shootAnim_)) animationsController->SetEmptyAnimation(shootTrack);
  // On track 0 the shot has replaced the idle loop, so Rest must start it again. On a higher
  // track, emptying the track is enough, as the idle loop runs on beneath.
  animationsController->SetAnimation(shootAnim_, shootTrack).SetOnComplete(*this, [this](auto&) {
    if (shootTrack == 0) Rest();
    else animationsController->SetEmptyAnimation(shootTrack);
  });
  // The muzzle's local x axis, turned by its rotation, is the direction of the shot. Without a
  // ball the animation still plays and only the push is left out.
  if (ball) ball->rb->Push(ballSpawnPos->Rotation() * Vec3(1, 0, 0) * shootPower);
}

MiniBall* BallsMachineController::SpawnBall(PetBehaviour* pet) {
  Object* made = engine::Templates::Make(ballPrefab, object().Parent());
  MiniBall* ball = made ? made->GetInChildren<MiniBall>() : nullptr;
  if (!ball) return nullptr;
  made->SetPosition(ballSpawnPos->Position());
  made->SetLocalScale(made->LocalScale() * miniballScaleMult);
  // The ball starts at the muzzle, where the machine's own colliders could stop it or knock it
  // aside.
  for (Collider* part : object().GetAllInChildren<Collider>(true)) engine::Physics::Ignore(*ball->miniBallCollider, *part);
  ball->SetAttachment(GetRandomAttachment());
  if (pet) ball->InitializeForSpecificPet(*pet, this);
  else ball->InitializeForRandomPet(this);
  // With a shootPower of 6 this is the time of six physics steps. Growing to full size and the
  // special sorting order both last that long, so a change of power shifts them together.
  const float leavesAfter = shootPower * Time::kPhysicsStep;
  ball->SetCorrectSortingOrderForCannon();
  ball->AnimateScaleIn(leavesAfter);
  Tweens::Call(*ball, leavesAfter, [ball] { ball->ResetSortingOrder(); });
  spawnedBalls_.emplace_back(ball);
  // Checked after adding, so the 24th ball is the first to cost an older one its place. One shot
  // removes one ball at most.
  if (spawnedBalls_.size() > MAX_BALL_COUNT) DestroyOldestBall();
  return ball;
}

const DressUp::Attachment& BallsMachineController::GetRandomAttachment() const {
  static const DressUp::Attachment none;
  // No looks, or an empty list for the theme, gives a blank attachment, since Pick needs something
  // to choose from.
  if (!looks || looks->GetSkeletonSlotAttachments(theme_).empty()) return none;
  return Random::Pick(looks->GetSkeletonSlotAttachments(theme_));
}

// --- the balls on the floor ---------------------------------------------------------------------

void BallsMachineController::RemoveMiniBallFromSpawnedList(const MiniBall& ball) {
  std::erase_if(spawnedBalls_, [&](const auto& one) { return one.WasSetTo(&ball); });
}
void BallsMachineController::DestroyOldestBall() {
  // Skips empty refs and balls that a pet is after. If nothing is left, no ball goes and the list
  // may grow past the limit. The entry itself is not erased here; that is the work of
  // RemoveMiniBallFromSpawnedList.
  const auto oldest =
      std::find_if(spawnedBalls_.begin(), spawnedBalls_.end(), [](const auto& ball) { return ball && !ball->HasPetAssigned(); });
  if (oldest != spawnedBalls_.end()) (*oldest)->DisappearAndDestroySelf();
}
void BallsMachineController::HideAllBalls() {
  // Walks over a copy, so that a ball which leaves the list during the call can't upset the loop.
  // RevealAllBalls does the same.
  for (const auto& ball : std::vector(spawnedBalls_))
    if (ball) ball->HideBall();
}
void BallsMachineController::RevealAllBalls() {
  for (const auto& ball : std::vector(spawnedBalls_))
    if (ball) ball->RevealBall();
}
