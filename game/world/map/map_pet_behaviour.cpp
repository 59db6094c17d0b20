/*
 * Runs one pet's life on the map. OnFirstRun takes its record, hides it if it is asleep elsewhere,
 * or else dresses it, places it and gives it a first state; after that OnFrame counts the timers
 * down and ExecuteRandomState chooses what comes next. SetState changes the state and starts what
 * belongs to it, while SetOnlyState is used where the caller starts that itself. A walk ends in
 * WalkTargetReached, which lets the pet idle or roam on, or hands it to its activity through
 * HandleAction. Pets know each other through the MapManager's list, which they join when enabled
 * and leave when disabled.
 */
#include "game/world/map/map_pet_behaviour.h"

#include "game/core/branches.h"
#include "game/core/ground/walk_bounds_manager.h"
#include "game/core/log.h"
#include "game/core/room_contract.h"
#include "game/core/save/data_manager.h"
#include "game/core/save/player_controller.h"
#include "game/core/save/saved_stats.h"
#include "game/core/stats.h"
#include "game/pets/wardrobe/wardrobe_contract.h"
#include "game/world/map/activity_object_handler.h"
#include "game/world/map/garden_gate.h"
#include "game/world/map/map_manager.h"
#include "game/world/map/room_handler.h"

REGISTER_COMPONENT(MapPetBehaviour);

using State = PetTypes::State;

// Registered once for the whole program and not by each pet; it resets whichever pets are on the
// map when it is called.
AT_START(ProgramStart, [] { RoomContract::onResetActions.Add(engine::Program(), [] { MapPetBehaviour::ResetMapPetActions(); }); });

namespace {
std::vector<MapPetBehaviour*> PetsOnMap() {
  // Without a manager the list is empty, so loops over the neighbours simply do nothing.
  return MapManager::instance ? MapManager::instance->GetActivePetsList() : std::vector<MapPetBehaviour*>{};
}
}  // namespace

void MapPetBehaviour::OnEnabled() {
  if (MapManager::instance) MapManager::instance->AssignPet(*this);
}
void MapPetBehaviour::OnDisabled() {
  if (MapManager::instance) MapManager::instance->RemovePet(*this);
}

// --- its record ---------------------------------------------------------------------------------

bool MapPetBehaviour::SetPetData() {
  // Loaded when first needed, because MapManager asks for the stage of pets that are still hidden
  // and haven't run yet.
  if (!petData_) petData_ = DataManager::LoadData<PetData>(RecordKey(GetBreedString()));
  if (petData_) return true;
  // Only an active pet without a record is an error. A hidden one is just a pet that the player
  // doesn't have, and false is answer enough.
  if (object().IsActiveInHierarchy()) {
    engine::Log::Error("a pet without a record can't be on the map", Name());
    object().SetActive(false);
  }
  return false;
}
bool MapPetBehaviour::IsHatchedStage() { return SetPetData() && GetStatByBreed(Stats::PREVIOUSLY_HATCHED) == 1; }
bool MapPetBehaviour::IsCradleStage() { return SetPetData() && GetStatByBreed(Stats::PREVIOUSLY_HATCHED) == 0; }

int MapPetBehaviour::GetStatByBreed(const std::string& statName) const {
  const int own = SavedStats::GetStat(Name() + "_" + statName);
  // The pet's own value goes before that of its breed, but 0 counts as not set: with 0 under its
  // own name and 1 under its breed, the answer is 1.
  return own != 0 ? own : SavedStats::GetStat(GetBreedString() + "_" + statName);
}

// Asleep in its room, or in its bed. Time away counts forwards only.
bool MapPetBehaviour::IsAway() const {
  // Needs petData_, so SetPetData must have succeeded before. An index of -1 means no bed.
  if (petData_->bedPositionIndex != -1) return true;
  if (petData_->sleepTime <= 0 || !PlayerController::instance) return false;
  const Scenes room = species == Species::dog ? Scenes::DogRoom : species == Species::cat ? Scenes::CatRoom : Scenes::BunnyRoom;
  // With a sleepTime of 600, a pet whose room was left 200 seconds ago is still asleep; after 700
  // it is on the map.
  return petData_->sleepTime > static_cast<float>(std::max(0, PlayerController::instance->GetPassedTimeSinceLastSaveByScene(room)));
}

// --- start --------------------------------------------------------------------------------------

void MapPetBehaviour::OnFirstRun() {
  PetBehaviour::OnFirstRun();
  if (!SetPetData()) return;
  ageAlpha = petData_->ageAlpha;
  age = petData_->age;
  if (IsAway()) {
    CancelCurrentActionController();
    object().SetActive(false);
    // The special power has an object of its own, which wouldn't vanish by itself in every case.
    if (specialPower) specialPower->object().SetActive(false);
    return;
  }
  ShowAge();
  Initialize();
  if (IsSparkleBreed(breed) && stage != Stage::Baby) petAnimationsController->SetAnimation("08sparkle", 8).SetLoop();
  WardrobeContract::loadOriginAttachments(*this);
  SetAttachedCompanion(petData_->attachedCompanion);
  SetNextStateTimer();
  SetToObstacle();
  // Comes before the first state is chosen, since that choice asks whether the pet stands in
  // somebody's way.
  SetRandomPosition();
  ExecuteRandomState();
  if (ActiveBranch::IsDecorBranchActive()) PetNeighbours::movePetFromScene(*this);
}

void MapPetBehaviour::ShowAge() {
  petAnimationsController->StopAnimationOnTrack(6);
  petAnimationsController->SetAnimation("06age", 6).SetLoop();
  agingTrackEntry_ = petAnimationsController->CurrentEntry();
  // Age is an animation on track 6 laid over the others; its alpha says how much of it is seen.
  if (agingTrackEntry_) agingTrackEntry_->alpha = GetAgeAnimationAlpha();
}

// A pet whose growing up nobody has celebrated yet is a child here too.
void MapPetBehaviour::Initialize() {
  if (std::exchange(initialized_, true)) return;
  if (GetStatByBreed(Stats::ADULT_TRANSITION_CONFIRMED) == 0) {
    // Settled before the skin and the animation names are taken, so that these are asked for a
    // child.
    stage = Stage::Child;
    if (adultCol) adultCol->SetActive(false);
    if (childCol) childCol->SetActive(true);
  }
  petAnimationsController->SetSkin(GetSkinName());
  animNames.UpdateNames(*this);
  const auto skin = petAnimationsController->GetSkeletonAnimation()->Pose().Skin();
  // Taken before the attachments are put on, so that the default skin doesn't include them.
  if (skin) defaultSkin = engine::Skeleton::CombineSkins("Default Skin", {skin});
  SetAttachments(std::make_shared<std::vector<std::string>>(petData_->attachments));
}

void MapPetBehaviour::UpdateAgeAlpha() {
  const int step = static_cast<int>(std::floor(ageAlpha * AGE_STEPS));
  // Whoever isn't adult stops ageing at half.
  if (!IsAdult() && ageAlpha >= 0.5f) return;
  ageAlpha = std::min(1.0f, ageAlpha + AGE_ALPHA_INCREASE_SPEED * Time::Delta());
  // Alpha grows a little each frame, but the animation is renewed only when a whole step is
  // passed. If AGE_STEPS were 10, 0.37 would be step 3, and nothing would happen until 0.4.
  if (step <= previousAgeStep_) return;
  previousAgeStep_ = step;
  petAnimationsController->SetAnimation("06age", 6).SetLoop();
  agingTrackEntry_ = petAnimationsController->CurrentEntry();
  if (agingTrackEntry_) agingTrackEntry_->alpha = ageAlpha;
  Log::MessageFormat(LogArea::Aging, "{0} reached age of {1:f2}!", GetBreedString(), ageAlpha);
}

// --- every frame --------------------------------------------------------------------------------

void MapPetBehaviour::OnFrame() {
  if (!petData_ || currentState == State::Disabled) return;
  if (wasRecentlyPickedUp && Time::Now() - lastPickUpTime >= 0.7) wasRecentlyPickedUp = false;
  // While it is held, everything below waits, the timers too.
  if (currentState == State::Dragged) return;
  if (adultCol && adultCol->IsActive() != IsAdult()) adultCol->SetActive(IsAdult());
  if (childCol && childCol->IsActive() != (stage == Stage::Child)) childCol->SetActive(stage == Stage::Child);
  // The timer runs only while no idle animation is playing, so an idle is not cut short by it. If
  // the pet is busy when it runs out, it starts anew and the state stays.
  if (timerToNextState_ <= 0) {
    SetNextStateTimer();
    ExecuteRandomState();
  } else if (idleAnimFinishedPlaying_) {
    timerToNextState_ -= Time::Delta();
  }
  if (currentActionCooldown_ > 0) currentActionCooldown_ -= Time::Delta();
  if ((timerToLookAbout_ -= Time::Delta()) <= 0) {
    timerToLookAbout_ = LOOKS_ABOUT * Random::Range(0.75f, 1.25f);  // or two that stand in each other would both leave
    // A special idle is played to its end, even before somebody's face.
    const bool showsItsMagic = petAnimationsController->GetCurrentAnimationName(0).find("idleSpecial") != std::string::npos;
    if (currentState == State::Idling && !showsItsMagic && StandsInTheWay()) SetState(State::Roaming);
    if (!IsBusy()) ComeAlong();
  }
  if ((isWalking && currentState == State::WalkingToAction) || currentState == State::SnappingToAction) KeepOthersAway();
  Walk();
  timeSinceLastInteractionWithPets += Time::Delta();
  if (petAudioSource) petAudioSource->volume = petAnimationsController->GetSkeletonAnimation()->IsOnScreen() ? 1 : 0;
}

void MapPetBehaviour::KeepOthersAway() {
  // Only those that idle are sent off; whoever walks or has something to do is left alone.
  for (MapPetBehaviour* other : PetsOnMap())
    if (other != this && other->currentState == State::Idling && glm::distance(other->Position(), Position()) < KEEPS_CLEAR_OF_RIDES)
      other->RandomizeWalkTarget();
}

// The village is long, and the player looks about. When nobody is in the picture, the nearest comes; how it gets to the picture's edge
// nobody sees, so that takes no time.
void MapPetBehaviour::ComeAlong() {
  const Camera* camera = Camera::Main();
  if (!camera) return;
  const Vec3 at = Position(), eye = camera->object().Position();
  const auto way = [eye](float x) { return std::abs(x - eye.x); };
  constexpr float kSeen = 0.42f;  // nearer to the picture's edge, little is left of a pet, and buttons cover that
  const auto isSeen = [camera](const MapPetBehaviour& pet) { return std::abs(camera->WorldToViewport(pet.Position()).x - 0.5f) <= kSeen; };
  // The pet stays if anyone is in the picture, itself included, or if another that is free is
  // nearer. All ask the same question, so the nearest one comes and not the whole village.
  for (MapPetBehaviour* other : PetsOnMap())
    if (isSeen(*other) || (other != this && !other->IsBusy() && way(other->Position().x) < way(at.x))) return;
  // Measured at the pet's own depth, because in perspective the picture is wider further back.
  const auto across = [&](float part) { return camera->ViewportToWorld({part, 0.5f}, at.z - eye.z).x; };
  // A tenth of the picture's width outside it, on the side the pet comes from.
  const float edge = across(at.x < eye.x ? -0.1f : 1.1f);
  Vec3 free;
  // Moved only if it is farther away than the edge and there is ground to walk on near it. If the
  // view is at 0, the edge at -6 and the pet at -20, it goes on from about -6; at -5 it would just
  // walk.
  if (way(at.x) > way(edge) && engine::Walking::Nearest({edge, at.y, at.z}, 2, free)) {
    StopWalking(true);
    SetPosition({free.x, at.y, free.z});
    if (companion) companion->TeleportToPet(false);
  }
  // The goal lies in the middle half of the picture, so that the pet really comes into view.
  RandomizeWalkTarget({across(0.25f), across(0.75f)});
}

// --- what to do next ----------------------------------------------------------------------------

// What stands several times in a list comes so much more often.
void MapPetBehaviour::ExecuteRandomState() {
  if (IsBusy()) return;
  using States = std::vector<State>;
  // No list for the time after a ride has WalkingToAction, so nobody goes from ride to ride until
  // the cooldown is over. For the easter bunny, idling is one of three entries before and two of
  // four after.
  static const States plain{State::Idling, State::Roaming, State::WalkingToAction}, plainAfterRide{State::Idling, State::Roaming},
      glitter{State::InvisibilityTransition, State::WalkingToAction}, glitterAfterRide{State::InvisibilityTransition, State::Roaming},
      multi{State::Multiplied, State::Multiplied, State::Idling, State::WalkingToAction},
      multiAfterRide{State::Multiplied, State::Multiplied, State::Multiplied, State::Roaming},
      easter{State::ChocEggSniffingOut, State::WalkingToAction, State::Idling},
      easterAfterRide{State::ChocEggSniffingOut, State::Roaming, State::Idling, State::Idling};
  const bool afterRide = currentActionCooldown_ > 0;
  const States& choice = breed == Breed::glitterBunny  ? (afterRide ? glitterAfterRide : glitter)
                         : breed == Breed::multiBunny  ? (afterRide ? multiAfterRide : multi)
                         : breed == Breed::easterBunny ? (afterRide ? easterAfterRide : easter)
                                                       : (afterRide ? plainAfterRide : plain);
  const State next = Random::Pick(choice);
  // The activity has to be chosen first, because ExecuteState expects currentActionController to
  // be set already and falls back to idling without it.
  if (next == State::WalkingToAction) WalkToRandomAction();
  else SetState(next == State::Idling && StandsInTheWay() ? State::Roaming : next);
}

// Before somebody's face. Who only passes by doesn't count, but when a place is chosen, those count who are on their way there.
bool MapPetBehaviour::StandsInTheWay() const {
  const auto isHidden = [this](const MapPetBehaviour* other) { return !other->isWalking && Hides(Position(), *other); };
  const auto pets = PetsOnMap();
  return std::any_of(pets.begin(), pets.end(), isHidden) || CoversThings(Position());
}
bool MapPetBehaviour::IsGoodToStandAt(Vec3 place) const {
  const auto pets = PetsOnMap();
  return std::none_of(pets.begin(), pets.end(), [&](auto* other) { return Hides(place, *other); }) && !CoversThings(place);
}
bool MapPetBehaviour::Hides(Vec3 from, const MapPetBehaviour& other) const {
  const Vec3 way = other.WhereItStands() - from;  // who stands further back is seen higher, but not by much
  // Depth counts half: 0.3 to the side and 0.8 behind make a length of 0.5, and that is compared
  // with WIDTH.
  return &other != this && glm::length(Vec2(way.x, way.z / 2)) < WIDTH;
}

// A door or a ride that a child may want to see and to tap.
bool MapPetBehaviour::CoversThings(Vec3 place) const {
  constexpr float kDoor = 1, kRide = 2.2f, kCovers = 3.5f;  // half its width, and from how far before it a pet still hides it
  const auto isBefore = [place](const Object& thing, float width) {
    const Vec3 way = thing.Position() - place;
    // For a door at x 0 and z 10, a pet at x 0.5 and z 7 is in the way, as 3 is less than 3.5; at
    // z 6 it no longer is, nor at x 1.5.
    return std::abs(way.x) < width && way.z < kCovers;
  };
  for (const auto& house : MapManager::instance->rooms)
    if (house && house->IsMapObjectBuilt() && isBefore(house->object(), kDoor)) return true;
  for (const auto& ride : MapManager::instance->actionObjects)
    if (ride && isBefore(ride->object(), kRide)) return true;
  const auto gates = object().Scene().GetAll<GardenGate>();
  return std::any_of(gates.begin(), gates.end(), [&](const GardenGate* gate) { return isBefore(gate->object(), kDoor); }) ||
         !PetBehaviour::IsGoodToStandAt(place);
}

void MapPetBehaviour::WalkToRandomAction() {
  const auto actions = ActionControllerBase::GetAllAvailableActions(IsAdult());
  // When no activity is free, the pet takes a stroll instead of standing still.
  if (actions.empty()) RandomizeWalkTarget();
  else SetWalkToAction(Random::Pick(actions));
}

// --- states -------------------------------------------------------------------------------------

void MapPetBehaviour::SetState(State state) {
  // Asked before the state is overwritten, or the particles of a teleport would not be stopped.
  if (currentState == State::Teleport) TeleportController::StopTeleportParticles();
  SetOnlyState(state);
  if (state == State::Idling) {
    SetToRandomIdle();
  } else {
    // Any other state releases the timer that an unfinished idle held.
    idleAnimFinishedPlaying_ = true;
    // The cooldown starts with the way to the activity, not at its end.
    if (state == State::WalkingToAction || state == State::SnappingToAction) currentActionCooldown_ = actionCooldown;
    ExecuteState();
  }
  // Told last. Starting a state may already have led to another, such as idling when there is no
  // activity to walk to, and the power should see the one that holds.
  if (specialPower) specialPower->OnPetStateChanged(*this);
}

void MapPetBehaviour::ExecuteState() {
  const State state = currentState;
  switch (state) {
    case State::Dragged: petAnimationsController->SetAnimation(animNames.care.userInteraction, 0).SetLoop(); break;
    case State::Walking:
    case State::AnimatingMovement:
    case State::Teleport:
    case State::AfterActionAdjustingPos:
    case State::None:
    case State::Disabled:
    case State::Confetti: break;  // the movement or the activity drives them
    case State::SnappingToAction: LoopIdle(); break;
    case State::Roaming: RandomizeWalkTarget(); break;
    case State::Zoomies: RunZoomies(); break;
    case State::WalkingToAction:
      if (currentActionController) currentActionController->AssignPetToAction(*this);
      else SetToIdle(true);
      break;
    default:
      // The pet's own power comes first. States of an activity need nothing here, because
      // HandleAction and FinishSnapping run its sequence right after SetState; what nobody knows
      // ends in idling, so that the pet isn't stuck.
      if (specialPower && specialPower->GetSpecialActionState() == state) return specialPower->ExecuteSequence(*this);
      if (ActionControllerBase::GetSpecificAction(state)) return;
      Log::ErrorFormat(this, "{0} is not implemented in SetState() switch!", EnumName(state));
      SetToIdle(true);
  }
}

void MapPetBehaviour::SetToRandomIdle() {
  if (!IsAdult()) return SetToSpecificIdle(animNames.idle.GetRandom());
  if (Random::Range(0, 3) == 0) {
    if (specialPower && specialPower->TryExecuteSpecialIdle(*this)) return;
    return SetToSpecificIdle(animNames.idle.idleSpecial);
  }
  int index = Random::Range(0, 6);
  // A 1 is drawn again around itself and kept within 0 to 5: minus with 3 gives -2 and so 0, plus
  // with 2 gives 3. That makes the first idle rarer and 0 more frequent.
  if (index == 1) index = Clamp((Random::Range(0, 2) ? 1 : -1) * Random::Range(0, 4) + 1, 0, 5);
  SetToSpecificIdle(animNames.idle.GetByIndex(index));
}

void MapPetBehaviour::SetToSpecificIdle(const std::string& name) {
  StopWalking(true);
  // SetOnlyState and not SetState, which would choose another random idle and come back here.
  if (currentState != State::Idling) SetOnlyState(State::Idling);
  const bool showsItsMagic = name == animNames.idle.idleSpecial, flies = showsItsMagic && breed == Breed::galaxyCat;
  if (flies) {
    isFlying = true;
    FlyingController::StartFlyingEffects();
  }
  // Used both when the animation ends and when it is broken off, so that flying and its effects
  // don't outlast it.
  const auto land = [this, flies] {
    idleAnimFinishedPlaying_ = true;
    if (!flies) return;
    isFlying = false;
    FlyingController::StopFlyingEffects();
  };
  petAnimationsController->SetAnimation(name, 0)
      .SetLoop(false)  // it may be going on since before
      .SetOnComplete(*this,
                     [this, land](auto&) {
                       land();
                       SetToIdle(false);
                     })
      .SetOnInterrupt(*this, [this, land, showsItsMagic](auto&) {
        land();
        if (showsItsMagic) ResetSpecialActionController();
      });
  // Set last, because SetAnimation may break off an idle that is still going on, whose callback
  // sets the flag to true.
  idleAnimFinishedPlaying_ = false;
}

// Far enough to be worth running.
void MapPetBehaviour::RunZoomies() {
  if (!WalkBoundsManager::instance) return SetToIdle(true);
  Vec3 target = WalkBoundsManager::instance->GetRandomWalkTarget(object());
  const Vec3 at = Position();
  if (const float distance = glm::distance(at, target); distance < minDistanceToRun) {
    const auto farther = [&](float own, float there) { return there + (minDistanceToRun - distance) * (own - there < 0 ? -1 : 1); };
    target = {farther(at.x, target.x), target.y, farther(at.z, target.z)};
  }
  WalkToTarget(target);
}

void MapPetBehaviour::StartWalk(Vec3 from, Vec3 to) {
  StartWalk(Vec3(Random::Range(from.x, to.x), Position().y, Random::Range(from.z, to.z)));
}
void MapPetBehaviour::StartWalk(Vec3 target) {
  // The old activity is let go before the new state is written; the walk itself is started by
  // WalkToTarget.
  CancelAllActions(false);
  SetOnlyState(State::Walking);
  WalkToTarget(target);
}

// --- activities ---------------------------------------------------------------------------------

void MapPetBehaviour::WalkTargetReached() {
  // A walk without an activity ends in idling, unless the pet would hide somebody or something
  // there; then it strolls on.
  if (currentState != State::WalkingToAction) return StandsInTheWay() ? SetState(State::Roaming) : SetToIdle(true);
  const bool isRide = IsStateAfterWalking({State::FerrisWheel, State::Seesaw, State::TreeSlide});
  // For the three rides the place must be right before the pet gets on; if the check says no,
  // nothing more is done here.
  if (!isRide || EnsureTargetReachedIsCorrect(1)) HandleAction();
}

void MapPetBehaviour::HandleAction() {
  if (currentState == State::WalkingToAction && currentActionController) {
    // Kept in a reference of its own, since the changes of state that follow may replace or clear
    // currentActionController. It is asked again before the sequence, in case the activity is gone
    // by then.
    const Ref<ActionControllerBase> action = currentActionController;
    SetToIdle(false);
    SetState(action->actionType);
    if (action) action->ExecuteActionSequence(*this);
  }
  if (companion) companion->OnHandleAction(currentState);
}

void MapPetBehaviour::FinishSnapping(ActionControllerBase& action) {
  EnableUiModule();
  // Set before the state, as the activity must be known to whatever SetState wakes.
  currentActionController = &action;
  SetState(action.actionType);
  action.ExecuteActionSequence(*this);
}

// Any that is free, or the first of all would spend its days on the seesaw.
PetBehaviour* MapPetBehaviour::FindPetToInteractWith() {
  auto pets = PetsOnMap();
  std::erase_if(pets, [this](MapPetBehaviour* other) {
    // A partner has to be active, adult and free; if there is none, the caller gets null.
    return other == this || !other->object().IsActiveInHierarchy() || !other->IsAdult() || other->IsBusy();
  });
  return pets.empty() ? nullptr : Random::Pick(pets);
}

void MapPetBehaviour::ExecuteAfterRepositionSequence() {
  SetToObstacle();
  SetState(State::Idling);
}

// Whatever was to tell the end of its idle is gone now.
void MapPetBehaviour::CancelAllActions(bool isPetMidAction) {
  PetBehaviour::CancelAllActions(isPetMidAction);
  // Without this the timer in OnFrame would stand still, and the pet would choose nothing new.
  idleAnimFinishedPlaying_ = true;
}

void MapPetBehaviour::ResetActions(bool resetState) {
  // Babies and pets without a record have nothing to reset.
  if (stage == Stage::Baby || !petData_) return;
  CancelAllActions(false);
  petAnimationsController->StopAnimationOnTrack(0);
  petAnimationsController->StopAnimationOnTrack(1);
  petAnimationsController->SetToSetupPose();
  if (resetState) {
    // Puts it back on the ground, wherever an activity had lifted it, before a free spot is looked
    // for.
    object().SetPosition({Position().x, 0, Position().z});
    PlacePetToAvailableSpot();
    SetState(State::Idling);
  }
  if (!companion) return;
  companion->TeleportToPet(false);
  companion->SetState(State::Idling);
  companion->SetUseTeleport(false);
}
void MapPetBehaviour::ResetMapPetActions() {
  for (MapPetBehaviour* pet : PetsOnMap()) pet->ResetActions(true);
}

void MapPetBehaviour::MovePetFromScene(Vec3 newPos) {
  // Reset without choosing a spot or a state, because the new position is given by the caller.
  ResetActions(false);
  PetBehaviour::MovePetFromScene(newPos);
}
void MapPetBehaviour::ReturnPetToScene() {
  PetBehaviour::ReturnPetToScene();
  // Follows the return, so that the spot is chosen when the pet is back in its scene.
  ResetActions(true);
}

void MapPetBehaviour::ResetParent() {
  SetParent(petsContainer.get());
  EnableSortingGroup();
  ResetSortingOrder();
}

// --- fading -------------------------------------------------------------------------------------

void MapPetBehaviour::SetPetAlpha(float alpha) {
  if (petAnimationsController) petAnimationsController->SetAlpha(alpha);
}
// Without a controller it counts as fully visible, so a fade in has nothing to raise.
float MapPetBehaviour::GetPetAlpha() { return petAnimationsController ? petAnimationsController->GetAlpha() : 1; }
