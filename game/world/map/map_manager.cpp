/*
 * Keeps account of who lives and walks on the map and flies the camera over it. OnCreated fills
 * the lists from the scene, OnFirstRun places the view and sorts the pets by their records, and
 * from then on walkers come and go through the Assign and Remove methods. The fades work on
 * snapshots of those lists, so that somebody may leave meanwhile. EnterRoom, ZoomIn and ZoomOut
 * share zoomTweenId_, so a new flight ends the one before it, and once a house is being entered
 * isEnteringRoom_ keeps the zooms out. Build time goes on to every house and ride.
 */
#include "game/world/map/map_manager.h"

#include "game/core/club_gate.h"
#include "game/core/save/player_controller.h"
#include "game/core/save/saved_stats.h"
#include "game/core/session/game_manager.h"
#include "game/core/session/scenes_management.h"
#include "game/core/sound/sounds_controller.h"
#include "game/core/stats.h"
#include "game/core/time_away.h"
#include "game/core/view/camera_movement_controller.h"
#include "game/room/decor/decor_ui_controller.h"
#include "game/world/map/activity_object_handler.h"
#include "game/world/map/garden_gate.h"
#include "game/world/map/hidden_content.h"
#include "game/world/map/map_pet_behaviour.h"
#include "game/world/map/room_handler.h"
#include "kit/analytics/quill_pulse_events_manager.h"
#include "kit/core/saved_data.h"

REGISTER_COMPONENT(MapManager)
    .Operation("OnPlayButtonPressed", &MapManager::OnPlayButtonPressed)
    .Operation("ZoomOut", &MapManager::ZoomOut)
    .Operation("FadeInPets", &MapManager::FadeInPets);

void MapManager::OnCreated() {
  // When the claim fails nothing below happens, so a second manager neither fills lists nor takes
  // part in any event.
  if (!Claim()) return;
  const auto fill = [this]<class T>(std::vector<Ref<T>>& list) {
    if (list.empty())
      for (T* one : object().Scene().template GetAll<T>(true)) list.emplace_back(one);
  };
  // A list that was filled by hand stays as it is; only an empty one gets everything of its type.
  fill(rooms), fill(actionObjects), fill(pets);
  for (HiddenContentByRoom* content : object().Scene().GetAll<HiddenContentByRoom>()) lockedContentControllers_.emplace_back(content);
  SetActive(dogsRoomHintHand, false);
  SetActive(dogRoomParticles, false);
  TimeAway::onBackground.Add(*this, [this](float seconds) { ReduceBuildTimesBy(seconds); });
  PetNeighbours::getMapPets.Answer(*this, [this] {
    const auto active = GetActivePetsList();
    return std::vector<PetBehaviour*>(active.begin(), active.end());
  });
}

void MapManager::OnFirstRun() {
  cam_ = Camera::Main();
  // Comes before initialCamPos_ is read, because ZoomIn measures its way from that place and
  // should start at the door.
  LookWhereOneWentIn();
  if (cam_) initialCamPos_ = cam_->object().Position();
  finishedMapTutorial_ = SavedStats::GetStat(Stats::DOGS_ROOM_ENTER_TIMES) > 0;
  InitializePets();
  ClubGate::onPlayButtonClicked.Add(*this, [this] { OnPlayButtonPressed(); });
  if (hatchedPets_.empty() && !GameManager::instance->IsGamePaused()) OnPlayButtonPressed();  // who comes from a room presses no Play
  // Coming from the choice of scenes doesn't count as a visit.
  if (!ScenesManagement::instance->WasLastScene({Scenes::SceneSelection})) CountVisit();
}

// Who comes from a room or from the garden stands before its door. Pets, who appear where the player looks, aren't there yet.
void MapManager::LookWhereOneWentIn() {
  auto* view = CameraMovementController::instance.get();
  const auto look = [view](Scenes from, const Component& door) {
    if (view && ScenesManagement::instance->WasLastScene({from})) view->UpdateHorizontalPosition(door.object().Position().x);
  };
  // Every door is tried, but only one that leads to the scene just left moves the view.
  for (const Ref<RoomHandler>& room : rooms)
    if (room) look(room->sceneToEnter, *room);
  for (const GardenGate* gate : object().Scene().GetAll<GardenGate>()) look(Scenes::Sanctuary, *gate);
}

void MapManager::CountVisit() {
  // Only for players who have been in the dogs' room while the end of the tutorial hasn't been
  // reported; the event below is sent for everybody.
  if (SavedStats::GetStat(Stats::FINISHED_TUTORIAL_EVENT_SENT) != 1 && finishedMapTutorial_)
    QuillPulseEventsManager::SendCustomEvent("Player Behavior", "Enter Times", "Map", "entered_before_tutorial_finish",
                                             static_cast<int>(Quillon::SavedData::total_play_time));
  ScenesManagement::SendEnterTimesEvent("Map", "", Stats::MAP_ENTER_TIMES);
}

void MapManager::OnPlayButtonPressed() {
  // Both must be true to do without the hints: a player who has seen the dogs' room but has no
  // hatched pet still gets them.
  if (finishedMapTutorial_ && !hatchedPets_.empty()) return;
  SetActive(dogsRoomHintHand, true);
  SetActive(dogRoomParticles, true);
}

// --- pets and walkers ---------------------------------------------------------------------------

// Pets lie under hidden parents. Their records tell who is to be shown, before any of them is created.
void MapManager::InitializePets() {
  // The flag is set before the loop, so whoever asks for the lists while a parent is being
  // switched on gets what is there so far and doesn't start the sorting again. As it runs once, a
  // pet that hatches later stays in the list it was put in.
  if (std::exchange(petsInitialized_, true)) return;
  for (const Ref<MapPetBehaviour>& pet : pets) {
    if (!pet) continue;
    // A pet without a record is neither hatched nor in its cradle, so it lands in no list and its
    // parent isn't switched on here.
    if (pet->IsHatchedStage()) {
      hatchedPets_.push_back(pet);
      if (Object* parent = pet->object().Parent()) parent->SetActive(true);
    } else if (pet->IsCradleStage()) {
      cradlePets_.push_back(pet);
    }
  }
}
// The comma sorts first, so a caller may come before OnFirstRun, but not before OnCreated has
// filled the pets: the sorting isn't repeated.
const std::vector<Ref<MapPetBehaviour>>& MapManager::GetHatchedPets() { return InitializePets(), hatchedPets_; }
const std::vector<Ref<MapPetBehaviour>>& MapManager::GetCradlePets() { return InitializePets(), cradlePets_; }
int MapManager::GetUnlockedPetsCount() { return static_cast<int>(GetHatchedPets().size() + GetCradlePets().size()); }

bool MapManager::CheckUnlockedPetsByBreed(const std::vector<std::string>& unlocked, const std::string& breed) {
  const std::string upper = engine::ToUpperFirst(breed);  // some names were once stored so
  // With the breed "pug", a stored "pug" or "Pug" matches. It works one way only: asked for "Pug",
  // it doesn't find "pug".
  return std::any_of(unlocked.begin(), unlocked.end(), [&](const std::string& one) { return one == breed || one == upper; });
}

void MapManager::AssignWalkable(IMapWalkable& walker) {
  // The walker is kept twice: as a component reference, which tells whether it still lives, and as
  // the plain interface pointer, which can't tell. One that is no Component would get an empty
  // reference and be left out by Walkers.
  if (std::none_of(activeWalkableList_.begin(), activeWalkableList_.end(), [&](const Walker& one) { return one.walker == &walker; }))
    activeWalkableList_.push_back({dynamic_cast<Component*>(&walker), &walker});
}
void MapManager::RemoveWalkable(const IMapWalkable& walker) {
  // Entries whose component is gone are swept out on the same occasion.
  std::erase_if(activeWalkableList_, [&](const Walker& one) { return !one.component || one.walker == &walker; });
}
void MapManager::AssignPet(MapPetBehaviour& pet) {
  if (std::none_of(activePetsLists_.begin(), activePetsLists_.end(), [&](auto& one) { return one == &pet; }))
    activePetsLists_.emplace_back(pet);
  // A pet is in both lists: this one lets it fade like any other walker.
  AssignWalkable(pet);
}
void MapManager::RemovePet(const MapPetBehaviour& pet) {
  std::erase_if(activePetsLists_, [&](auto& one) { return !one || one == &pet; });
  RemoveWalkable(pet);
}

std::vector<MapManager::Walker> MapManager::Walkers() const {
  std::vector<Walker> living;
  std::copy_if(activeWalkableList_.begin(), activeWalkableList_.end(), std::back_inserter(living),
               [](const Walker& one) { return one.component; });
  return living;
}

std::vector<MapPetBehaviour*> MapManager::GetActivePetsList() {
  std::vector<MapPetBehaviour*> active;
  active.reserve(activePetsLists_.size());
  for (const Ref<MapPetBehaviour>& pet : activePetsLists_)
    if (pet) active.push_back(pet.get());
  return active;
}

// --- the camera ---------------------------------------------------------------------------------

void MapManager::EnterRoom(Vec3 target, const Curve& curve, float curveIntensity, Scenes sceneToEnter, const Object& roomTransform) {
  // The flag comes last, so a missing camera or scene doesn't set it and the next tap can try
  // again. Nothing here sets it back.
  if (!cam_ || !engine::Scenes::Exists(EnumName(sceneToEnter)) || std::exchange(isEnteringRoom_, true)) return;
  CameraMovementController::ChangeCanMoveState(false);
  if (Decor::DecorUIController::instance) Decor::DecorUIController::instance->DecorButtonSetInteractable(false);
  SetActive(ScenesManagement::instance->fadeImage, true);  // whoever leaves can't open anything else; the curtain itself closes later
  FadeOutPets(roomEnterZoomDuration, roomTransform);
  if (Sounds::SoundsController::instance) Sounds::SoundsController::instance->PlayOnce("VQ-findMissing-breadbox-transition", 0.2f);
  Tweens::Cancel(zoomTweenId_);
  const Vec3 start = cam_->object().Position();
  // Shared, because the lambda is copied into the update and into OnComplete, and both copies must
  // see that one of them has already gone in.
  auto entered = std::make_shared<bool>(false);
  const auto goIn = [this, entered, sceneToEnter] {
    if (!std::exchange(*entered, true)) StartRoutine(GoInto(sceneToEnter));
  };
  zoomTweenId_ = Tweens::Value(*this, 0.0f, 1.0f, roomEnterZoomDuration,
                               [this, start, target, curve, curveIntensity, goIn](float v) {
                                 const Vec3 straight = Lerp(start, target, Clamp01(v));
                                 // The curve bends the flight sideways only; where it isn't zero
                                 // at its end, the camera arrives beside the target.
                                 cam_->object().SetPosition(straight + Vec3(curve.At(v) * curveIntensity, 0, 0));
                                 // The curtain is ordered at 0.45 of the flight, while the camera
                                 // still moves; OnComplete helps when no update got past that.
                                 if (v > FADE_STARTS_AT) goIn();
                               })
                     .OnComplete(goIn)
                     .Id();
}

// A curtain that still opens takes no orders: who came in a hurry waits for it.
Routine MapManager::GoInto(Scenes scene) {
  ScenesManagement* const scenes = ScenesManagement::instance.get();
  co_await Until([scenes] { return !scenes->IsFading(); });
  scenes->FadeInScreen(EnumName(scene), true, [scenes, scene] { scenes->LoadScene(scene, false); });
}

void MapManager::ZoomIn(Vec3 target) {
  if (!cam_ || isEnteringRoom_) return;
  Tweens::Cancel(zoomTweenId_);
  // Measured from the first place, not from the present one, or repeated zooms would creep closer:
  // with a strength of 0.5, a start at 0 and a target at 10, it is 5 each time.
  const Vec3 start = cam_->object().Position(), end = Lerp(initialCamPos_, target, Clamp01(zoomStrength));
  auto dragged = std::make_shared<bool>(false);  // from then on the view belongs to the finger
  zoomTweenId_ = Tweens::Value(*this, 0.0f, 1.0f, zoomDuration, [this, start, end, dragged](float v) {
                   Vec3 at = Lerp(start, end, Clamp01(v));
                   // Once a drag was seen, x is left to the player for the rest of the flight,
                   // even if the finger is lifted; y and z go on.
                   if ((*dragged |= CameraMovementController::cameraListening)) at.x = cam_->object().Position().x;
                   cam_->object().SetPosition(at);
                 }).Id();
}

void MapManager::ZoomOut() {
  if (!cam_ || isEnteringRoom_) return;
  Tweens::Cancel(zoomTweenId_);
  const Vec3 start = cam_->object().Position();
  zoomTweenId_ = Tweens::Value(*this, 0.0f, 1.0f, zoomDuration, [this, start](float v) {
                   const Vec3 at = Lerp(start, initialCamPos_, Clamp01(v));
                   // Only height and depth go back. Taking x anew at each step lets the player
                   // drag meanwhile.
                   cam_->object().SetPosition({cam_->object().Position().x, at.y, at.z});
                 }).Id();
}

void MapManager::FadeOutPets(float duration, const Object& reference) {
  Tweens::Value(*this, 0.0f, 1.0f, duration, [this, depth = reference.Position().z](float v) {
    for (const Walker& one : Walkers()) {
      // With fadeCof 8 and a house at depth 10, a walker at 6 has the part 0.5 and ends half
      // visible; one at 9 has 0.125, below the threshold of 0.15, and vanishes. Whoever is behind
      // the house or 8 or more before it stays as it is.
      const float distance = depth - one.walker->GetTransform().Position().z, part = distance / fadeCof;
      if (distance > 0 && part < 1) one.walker->SetPetAlpha(Lerp(1.0f, part <= fadeHideThreshold ? 0 : part, v));
    }
  });
}

void MapManager::FadeInPets(float duration) {
  struct Faded {
    Walker walker;
    float alpha;
  };
  std::vector<Faded> faded;
  // The alphas are noted once, so that each walker rises evenly from where it was; reading them at
  // each step would speed the fade up.
  for (const Walker& one : Walkers()) faded.push_back({one, one.walker->GetPetAlpha()});
  Tweens::Value(*this, 0.0f, 1.0f, duration, [faded](float v) {
    for (const Faded& one : faded)
      if (one.walker.component) one.walker.walker->SetPetAlpha(Lerp(one.alpha, 1.0f, v));
  });
}

// --- what is built ------------------------------------------------------------------------------

std::vector<MapObjectHandler*> MapManager::MapObjects() const {
  std::vector<MapObjectHandler*> all;
  for (const Ref<RoomHandler>& room : rooms)
    if (room) all.push_back(room.get());
  for (const Ref<ActivityObjectHandler>& ride : actionObjects)
    if (ride) all.push_back(ride.get());
  return all;
}

void MapManager::ReduceBuildTimesBy(float seconds) {
  for (MapObjectHandler* one : MapObjects()) one->ReduceBuildTime(seconds);
}
void MapManager::ShowUnlockedContent() {
  for (const Ref<HiddenContentByRoom>& content : lockedContentControllers_)
    if (content) content->UnlockIfAvailable();
}

void MapManager::Build(MapObjectEnum mapObject) {
  for (MapObjectHandler* one : MapObjects()) {
    if (one->mapObject != mapObject) continue;
    one->DebugBuildMapObject();
    // Must follow the purchase, since a site that isn't owned takes no time. It goes to all sites,
    // so others under construction move on too.
    return ReduceBuildTimesBy(100000);
  }
}
