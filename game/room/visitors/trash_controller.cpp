/*
 * Keeps a room's trash as a record of picture and place, and makes the visible pieces from it. On
 * the first run the saved pieces are put down again, then new ones are added for the time away;
 * afterwards OnFrame adds one per interval, out of view. SpawnTrash writes the record and makes
 * the piece, while SpawnTrashPrefab makes just the piece. A tapped piece hands its own data back
 * through Forget, which finds the entry by equality. The save group writes the record to a key
 * that belongs to the scene.
 */
#include "game/room/visitors/trash_controller.h"

#include "game/core/branches.h"
#include "game/core/ground/nav_mesh_controller.h"
#include "game/core/log.h"
#include "game/core/save/data_manager.h"
#include "game/core/save/player_controller.h"
#include "game/core/save/saved_stats.h"
#include "game/core/save_groups.h"
#include "game/core/session/game_manager.h"
#include "game/core/session/scenes_management.h"
#include "game/core/sound/haptic_feedback_controller.h"
#include "game/core/sound/sounds_controller.h"
#include "game/core/stats.h"
#include "game/core/view/camera_movement_controller.h"
#include "game/economy/coin_controller.h"
#include "game/pets/room_pet_behaviour.h"

REGISTER_COMPONENT(Trash);
// Without pictures SpawnTrashPrefab makes nothing, so an empty list is reported here.
REGISTER_COMPONENT(TrashController).Check([](auto& trash, auto& context) {
  if (trash.trashSprites.empty()) context.Problem("Trash controller sprites list is empty!!");
});

// Looks for an equal picture and exactly equal position, and takes out the first match. Data that
// isn't in the record changes nothing.
void TrashDataManager::RemoveTrashData(const TrashData& data) {
  const auto at = std::find(trashData.begin(), trashData.end(), data);
  if (at != trashData.end()) trashData.erase(at);
}

// --- a piece ------------------------------------------------------------------------------------

void Trash::SetTrashInformation(const TrashData& data, const Asset<Sprite>& sprite, int giveCoinsAmount) {
  data_ = data;
  giveCoinsAmount_ = giveCoinsAmount;
  spriteRenderer->sprite = sprite;
}

void Trash::OnPointerClick(PointerEvent&) {
  if (GameManager::instance->InputShouldBeBlocked()) return;
  HapticFeedbackController::Pulse(HapticDuration::Light);
  Sounds::SoundsController::PlayShot("VQ-bubbleShooter-hit-bush-0" + std::to_string(Random::Range(1, 3)));
  if (CoinController::instance) CoinController::instance->SpawnCoinsFromBox(giveCoinsAmount_, giveCoinsAmount_, object().Position());
  if (TrashController::instance) TrashController::instance->Forget(data_);
  // Must come before Destroy, as it still needs the piece's picture, parent and position.
  FlyAway();
  object().Destroy();
}

void Trash::FlyAway() {
  // A picture with size.y 80 gives a height of 0.8, and so a middle 0.4 above the piece's origin.
  // Without a picture the height is 1.
  const float height = spriteRenderer->sprite ? spriteRenderer->sprite->size.y / 100 : 1;  // it begins as it lay there
  const Vec3 middle = object().ToWorld({0, height / 2, 0});
  Object* made = engine::Templates::Make(destroyParticle, object().Parent(), &middle);
  auto* flight = made ? made->Get<engine::Particles>() : nullptr;
  // Without the particles the piece just disappears; the tap has already paid and cleared the
  // record.
  if (!flight) return;
  flight->sprites = {spriteRenderer->sprite};
  flight->size = Vec2(height);
}

// --- what lies there when the player comes ------------------------------------------------------

void TrashController::OnCreated() {
  // If the claim fails, no record is loaded and neither the saving nor the decor listeners are set
  // up.
  if (!Claim()) return;
  const std::string& scene = engine::Scenes::Active().Name();
  // Both keys contain the scene's name, so a renamed scene would no longer find its trash.
  recordKey_ = scene + "_trash_data";
  spawnedAfterQuit_ = Stats::WAS_TRASH_SPAWNED_AFTER_QUIT + scene;
  trashDataManager_ = DataManager::LoadData<TrashDataManager>(recordKey_).value_or(TrashDataManager());
  SaveGroups::Add(*this, SaveGroup::Trash, [this] { DataManager::SaveData(recordKey_, trashDataManager_); });
  ActiveBranch::onDecorEnter.Add(*this, [this] { SetTrashVisibility(false); });
  ActiveBranch::onDecorExit.Add(*this, [this] { SetTrashVisibility(true); });
}

void TrashController::OnFirstRun() {
  // The first corner needs the smaller x and z: the widths in PlaceOutOfView are differences that
  // rely on this order.
  const Vec3 from = minRoomPos->Position(), to = maxRoomPos->Position();
  minMaxRoomWidth_ = {from.x, to.x};
  minMaxRoomDepth_ = {from.z, to.z};
  if (MayLieHere()) {
    const std::vector<TrashData> saved = trashDataManager_.GetAllTrashData();
    // These are in the record already, so they are made without SpawnTrash, which would enter them
    // twice.
    SpawnSavedTrashObjects(saved);
    SpawnNewTrashObjects(static_cast<int>(saved.size()));
  }
  // Comes after the spawning because PiecesForTimeAway has to read the value from before this
  // visit. While it stays 1, time away counts by playingTrashSpawnTimer.
  SavedStats::SetStat(spawnedAfterQuit_, 1);
}

// Nobody has to tidy up before the first pet is there and its lesson is over.
bool TrashController::MayLieHere() const {
  return SavedStats::GetStat(Stats::TUTORIAL_PROGRESS) >= MIN_TUTORIAL_PROGRESS && Pet::RoomPetBehaviour::IsAnyPetHatched();
}

void TrashController::SpawnSavedTrashObjects(const std::vector<TrashData>& saved) {
  for (const TrashData& data : saved) SpawnTrashPrefab(data);
}

void TrashController::SpawnNewTrashObjects(int savedPieces) {
  const int room = trashAmountLimit - savedPieces;
  // With a limit of 4 and one saved piece there is room for 3; 7200 seconds at 3600 each bring 2,
  // and 600 seconds at 120 each would bring 5, cut to 3. A trashSpawnTimer of 0 fills the room. If
  // more pieces are saved than the limit allows, room is negative and the loop doesn't run.
  const int pieces = trashSpawnTimer > 0 ? std::min(PiecesForTimeAway(), room) : room;
  for (int i = 0; i < pieces; ++i)
    if (const auto place = AnyPlace()) SpawnTrash(*place);
}

int TrashController::PiecesForTimeAway() const {
  if (!PlayerController::instance) return 0;
  const int away = PlayerController::instance->GetPassedTimeSinceLastSaveByScene(ScenesManagement::GetCurrentScene());
  const float each = SavedStats::GetStat(spawnedAfterQuit_) == 1 ? playingTrashSpawnTimer : trashSpawnTimer;
  // Parts of an interval are dropped: 7199 seconds at 3600 give 1. A negative time away counts as
  // 0, and an interval of 0 or less gives the full limit, so nothing is divided by zero.
  return each > 0 ? static_cast<int>(static_cast<float>(std::max(away, 0)) / each) : trashAmountLimit;
}

void TrashController::SpawnTrash(Vec3 place) {
  const TrashData data{Random::Range(0, static_cast<int>(trashSprites.size())), place};
  trashDataManager_.AddTrashData(data);
  SpawnTrashPrefab(data);
}

void TrashController::SpawnTrashPrefab(const TrashData& data) {
  Object* made = trashSprites.empty() ? nullptr : engine::Templates::Make(trashPrefab, trashHolderParent.get(), &data.position);
  Trash* piece = made ? made->Get<Trash>() : nullptr;
  if (!piece) return;
  const auto index = static_cast<std::size_t>(data.spriteIndex);  // of another version of the game it may be any number
  // A negative index becomes huge in the cast and so gets a random picture too. The piece still
  // keeps the data as saved, or Forget wouldn't find its entry.
  piece->SetTrashInformation(data, index < trashSprites.size() ? trashSprites[index] : Random::Pick(trashSprites), giveAmountOfCoins);
}

// The pieces hang below the holder, so this reaches them together, and a piece made while it is
// hidden stays hidden with it.
void TrashController::SetTrashVisibility(bool visible) { trashHolderParent->SetActive(visible); }

// --- while the game is played -------------------------------------------------------------------

void TrashController::OnFrame() {
  // The cheat key goes past the limit, the timer and MayLieHere.
  if (engine::Keys::WentDown(engine::Key::Keypad7) && SavedStats::GetStat(Stats::CHEATS_ENABLED) != 0) SpawnTrashOutsideCameraView();
  // In a full room the timer stands still, so waiting there doesn't save up pieces.
  if (static_cast<int>(trashDataManager_.trashData.size()) >= trashAmountLimit) return;
  spawnTimer_ += Time::Delta();
  if (spawnTimer_ < playingTrashSpawnTimer) return;
  // Starts over even if no piece comes of it; the next try is a whole interval later.
  spawnTimer_ = 0;
  if (MayLieHere()) SpawnTrashOutsideCameraView();
}

void TrashController::SpawnTrashOutsideCameraView() {
  for (int i = 0; i < TRIES; ++i) {
    const auto place = PlaceOutOfView();
    if (place && IsInReach(*place)) return SpawnTrash(*place);
  }
  Log::Message("Couldn't spawn trash on either side of the camera");
}

// --- places -------------------------------------------------------------------------------------

namespace {
// Moves a point to the walkable floor and sets its height to 0. The result may have another x and
// z than were asked for, so callers check it again.
std::optional<Vec3> OnTheFloor(float x, float z) {
  if (!NavMeshController::instance) return {};
  const auto [found, place] = NavMeshController::instance->FindPositionWithinNavmesh({x, 0, z}, TrashController::FAR_FROM_THE_FLOOR);
  if (!found) return {};
  return Vec3(place.x, 0, place.z);
}
}  // namespace

// Gives up after TRIES random points; the caller then leaves that piece out, so fewer may appear
// than were due.
std::optional<Vec3> TrashController::AnyPlace() const {
  for (int i = 0; i < TRIES; ++i) {
    const auto place =
        OnTheFloor(Random::Range(minMaxRoomWidth_.x, minMaxRoomWidth_.y), Random::Range(minMaxRoomDepth_.x, minMaxRoomDepth_.y));
    if (place && IsInReach(*place)) return place;
  }
  return {};
}

// Beside the view, on a side that has floor to spare. What the floor's shape pulls into view is put to the nearer wall.
std::optional<Vec3> TrashController::PlaceOutOfView() const {
  if (!CameraMovementController::instance) return {};
  const auto [leftEdge, rightEdge] = CameraMovementController::instance->GetCameraXOutsideBounds();
  const float minX = minMaxRoomWidth_.x, maxX = minMaxRoomWidth_.y, left = leftEdge - minX, right = maxX - rightEdge;
  const bool leftIsFree = left > OUTSIDE_CAMERA_SPAWN_TRESHOLD, rightIsFree = right > OUTSIDE_CAMERA_SPAWN_TRESHOLD;
  if (!leftIsFree && !rightIsFree) return {};

  // One draw picks both side and distance: negative is left, positive right. In a room from -10 to
  // 10 with a view from -4 to 7, left is 6 and right is 3, so the draw lies between -6 and 3 and
  // falls on the left twice as often. A draw of -2 gives x = -8, and 2 gives x = 8. A side that
  // isn't free has 0 as its end.
  const float fromWall = Random::Range(leftIsFree ? -left : 0, rightIsFree ? right : 0);
  const float z = Random::Range(minMaxRoomDepth_.x, minMaxRoomDepth_.y);
  const auto isSeen = [&, from = leftEdge, to = rightEdge](Vec3 place) { return place.x > from && place.x < to; };
  auto place = OnTheFloor((fromWall < 0 || !rightIsFree ? minX : maxX) - fromWall, z);
  if (!place || !isSeen(*place)) return place;
  // In a room from -10 to 10, a place pulled to -1 is 9 from the left wall and 11 from the right,
  // so the left wall is tried. If the floor pulls that into view as well, there is no place.
  place = OnTheFloor(place->x - minX < maxX - place->x || !rightIsFree ? minX : maxX, z);
  return place && !isSeen(*place) ? place : std::nullopt;
}

// Whether a finger on the piece would reach it and nothing else, seen from straight before it. Pets come and go.
bool TrashController::IsInReach(Vec3 place) const {
  const Camera* camera = Camera::Main();
  if (!camera) return true;
  // The eye takes the piece's x, so the answer doesn't depend on where the camera stands along the
  // room just now.
  const Vec3 eye{place.x, camera->object().Position().y, camera->object().Position().z};
  // Four points stand for the piece: low in the middle, one to each side, and near the top. Each
  // ray runs on to the far plane, so a collider behind the piece counts as much as one before it.
  // Those that belong to a pet are passed over.
  for (const Vec2 part : {Vec2(0, 0.1f), Vec2(-0.8f, 0.3f), Vec2(0.8f, 0.3f), Vec2(0, 0.9f)}) {
    const engine::Ray ray{eye, glm::normalize(place + Vec3(part, 0) - eye)};
    for (const engine::RayHit& hit : engine::Physics::CastAll(ray, camera->farPlane, camera->touchLayers))
      if (hit.collider && !hit.collider->object().GetInParents<PetBehaviour>()) return false;
  }
  return true;
}
