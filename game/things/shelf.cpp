/*
 * Stands the held thing on the nearest free place of a rack and records where each thing was put.
 * OnObjectSelection names the active thing; OnFrame then looks under the finger each frame and
 * places it or takes it off, until OnObjectDeselect. Records are found by the thing's name and
 * hold the index of its place, which the search for free places and the new layout after a change
 * of theme both use. The save group's callback writes them out.
 */
#include "game/things/shelf.h"

#include "game/core/save/data_handler.h"
#include "game/core/view/camera_movement_controller.h"
#include "game/things/decor_data.h"
#include "game/things/object_drag_controller.h"

REGISTER_COMPONENT(ShelfCustomizableContainer);
REGISTER_COMPONENT(Shelf).Operation("SetState", &Shelf::SetState);

void Shelf::OnCreated() {
  // Without the claim nothing is registered, so such an instance neither saves nor follows the
  // theme.
  if (!Claim()) return;
  SaveGroups::Add(*this, SaveGroup::Shelf, [this] { SaveShelfData(); });
  DecorData::onThemeChanged.Add(*this, [this](const std::string&, Decor::Theme) { StartRoutine(FollowLook()); });
}

// Told before the look has changed.
Routine Shelf::FollowLook() {
  co_await NextFrame();
  // The places come first, since laying out the things reads them.
  UpdatePlacePoints();
  UpdatePositionsInShelf();
}

// --- the thing in the player's hand -------------------------------------------------------------

void Shelf::OnFrame() {
  if (!isEnabled_ || !activeObject_ || !activeObject_->IsDragging()) return;
  if (const auto finger = PointUnderFinger()) {
    const ShelfItem* item = GetShelfItem(activeObject_->Name());
    const auto index = FindShelfIndex(*finger);
    // The thing's own place counts as free while it is held, so the search can return it again.
    // Placing only on a change of index keeps the sound and the entering from being repeated every
    // frame.
    if (index && !(activeObject_->IsInShelf() && item && item->shelfIndex == *index)) PlaceToShelf(*activeObject_, *index, true);
  } else if (activeObject_->IsInShelf()) {
    ExitShelf();
  }
}

std::optional<Vec3> Shelf::PointUnderFinger() const {
  const Camera* camera = Camera::Main();
  if (!camera || !activeObject_ || !reach || !reach->IsRunning()) return std::nullopt;
  engine::RayHit hit;
  // Only the layer of `reach` is tested, so colliders on other layers don't get in the way.
  // Another collider hit on the same layer counts as being off the shelf.
  const engine::LayerMask layer{1u << reach->object().Layer()};
  if (!engine::Physics::Cast(camera->ScreenRay(activeObject_->Finger()), hit, camera->farPlane, layer)) return std::nullopt;
  if (hit.collider != reach) return std::nullopt;
  return hit.point - hit.collider->object().Rotation() * Vec3(0, HELD_HEIGHT, 0);
}

void Shelf::OnObjectSelection(ObjectDragController& thing) {
  if (object().IsActiveInHierarchy()) activeObject_ = &thing;
}
void Shelf::OnObjectDeselect() { activeObject_ = nullptr; }

void Shelf::PlaceToShelf(ObjectDragController& thing, int index, bool playSound) {
  // The thing is moved first because the record stores the position it ends up at.
  SetObjectPosition(thing, index);
  SetShelfItem({thing.Name(), thing.object().Position(), true, index});
  if (std::find(things_.begin(), things_.end(), &thing) == things_.end()) things_.emplace_back(thing);
  thing.OnShelfEnter(playSound);
}

bool Shelf::ReturnToShelf(ObjectDragController& thing, int index) {
  if (placePoints_.empty()) UpdatePlacePoints();
  // A saved index may not fit the present look, such as 5 where there are four places. Then the
  // free place nearest to the shelf's own position is taken.
  if (index < 0 || index >= static_cast<int>(placePoints_.size()) || IsPositionTaken(index)) {
    const auto free = FindShelfIndex(object().Position());
    if (!free) return false;
    index = *free;
  }
  PlaceToShelf(thing, index, false);
  return true;
}

void Shelf::ExitShelf() {
  if (!activeObject_) return;
  activeObject_->OnShelfExit();
  // The record stays with its index and only the flag changes, so the next save stores the thing
  // as off the shelf.
  if (ShelfItem* item = GetShelfItem(activeObject_->Name())) item->isInShelf = false;
}
void Shelf::RemoveFromShelf(ObjectDragController& thing) {
  // ExitShelf works on the active thing only, so this one takes that role for the call. Afterwards
  // no thing is selected.
  activeObject_ = &thing;
  ExitShelf();
  activeObject_ = nullptr;
}

// --- places -------------------------------------------------------------------------------------

std::optional<int> Shelf::FindShelfIndex(Vec3 point) const {
  std::optional<int> best;
  float nearest = kInfinity;
  for (int i = 0; i < static_cast<int>(placePoints_.size()); ++i) {
    const Object* place = placePoints_[static_cast<std::size_t>(i)].get();
    if (!place || IsPositionTaken(i)) continue;
    const float distance = glm::distance(place->Position(), point);
    // At equal distances the lower index wins. With no free place `best` stays empty.
    if (distance < nearest) nearest = distance, best = i;
  }
  return best;
}

// The thing in the player's hand blocks no place, nor does one whose turn to come back has not come yet.
bool Shelf::IsPositionTaken(int index) const {
  return std::any_of(shelfItems_.begin(), shelfItems_.end(), [&](const ShelfItem& item) {
    return item.isInShelf && item.shelfIndex == index && (!activeObject_ || item.name != activeObject_->Name());
  });
}

void Shelf::UpdatePlacePoints() {
  if (const auto* look = object().GetInChildren<ShelfCustomizableContainer>()) placePoints_ = look->GetPlacePoints();
}

void Shelf::UpdatePositionsInShelf() {
  // The loop runs over a copy, so nothing that placing a thing does to things_ can invalidate it.
  for (const auto& thing : std::vector(things_))
    if (const ShelfItem* item = thing ? GetShelfItem(thing->Name()) : nullptr; item && item->isInShelf)
      PlaceToShelf(*thing, item->shelfIndex, false);
}

// What is seen of the thing stands on the board, which leans back like everything in the room.
void Shelf::SetObjectPosition(ObjectDragController& thing, int index) const {
  const std::size_t i = static_cast<std::size_t>(index);
  if (i >= placePoints_.size() || !placePoints_[i]) return;
  const Quat lean = engine::FromEuler({DEFAULT_ROOM_ROTATION, 0, 0});
  // A place without an entry in the list gets no extra height. The lean turns a height of 1 into
  // about 0.91 up and 0.42 along z.
  const float height = thing.shelfHeightOffset + (i < individualRacksHeightOffsets.size() ? individualRacksHeightOffsets[i] : 0);
  thing.object().SetPosition(placePoints_[i]->Position() + thing.GetRendererPosDiff() +
                             lean * Vec3(0, height, zOffset + thing.shelfZOffset));
}

// --- records ------------------------------------------------------------------------------------

namespace {
// The scene's name keeps things of the same name in two rooms apart: "Ball" in scene "Attic" is
// saved as "Attic_Ball".
std::string KeyOf(const std::string& name) { return engine::Scenes::Active().Name() + "_" + name; }
}  // namespace

// The pointer leads into shelfItems_ and may dangle once SetShelfItem appends a record, so don't
// keep it.
ShelfItem* Shelf::GetShelfItem(const std::string& name) {
  const auto at = std::find_if(shelfItems_.begin(), shelfItems_.end(), [&](const ShelfItem& one) { return one.name == name; });
  return at == shelfItems_.end() ? nullptr : &*at;
}
bool Shelf::IsInShelf(const std::string& name) {
  const ShelfItem* item = GetShelfItem(name);
  return item && item->isInShelf;
}
void Shelf::SetShelfItem(ShelfItem item) {
  if (ShelfItem* known = GetShelfItem(item.name)) *known = std::move(item);
  else shelfItems_.push_back(std::move(item));
}

std::optional<ShelfItem> Shelf::LoadShelfData(const std::string& itemName) { return DataManager::LoadData<ShelfItem>(KeyOf(itemName)); }
void Shelf::SaveShelfData() const {
  for (const ShelfItem& item : shelfItems_) DataManager::SaveData(KeyOf(item.name), item);
}
