/*
 * Keeps the chocolate eggs of a room, from loading or spawning to the last bite. The wrapper's
 * list is the centre: it is what gets saved, what counts towards the limit and where pets are
 * given a free egg. An egg enters it through AddEgg, can be carried once Settle is called, and
 * leaves it through DestroyEgg when eaten or when a pet is disturbed while eating.
 */
#include "game/room/powers/choc_eggs.h"

#include "game/core/save/data_handler.h"

// Saving reads the stored position, not the object's, so this operation has to run after an egg
// was moved or it reappears at its old place.
REGISTER_COMPONENT(ChocEggAction).Operation("UpdatePositionData", &ChocEggAction::UpdatePositionData);
REGISTER_COMPONENT(ChocEggWrapper);

// --- one egg ------------------------------------------------------------------------------------

void ChocEggAction::OnFirstRun() {
  if (!shadow) return;
  const Vec3 size = shadow->LocalScale();
  shadow->SetLocalScale(Vec3(0));
  Tweens::Scale(*shadow, size, SHADOW_GROWS);
}

// The object must already stand in its place, since its position replaces the one in the data.
void ChocEggAction::SetReferences(ChocEggWrapper& wrapper, const ChocEgg& data) {
  chocEggWrapper_ = &wrapper;
  data_ = data;
  UpdatePositionData();
  eggAnimController->SetSkin("egg" + data.color);
  dragController->DisableDrag();
}

void ChocEggAction::Settle() {
  if (areaCollider) areaCollider->SetActive(true);
  dragController->EnableDrag();
}

Routine ChocEggAction::Course(PetBehaviour& pet) {
  // Set before anything else: from here on no other pet can be assigned, and a reset destroys the
  // egg instead of leaving it.
  isEaten_ = true;
  dragController->DisableDrag();
  eggAnimController->AddEventHandleCallback(*this, [this](auto&, const engine::SkeletonEvent& event) {
    if (event.name == SHADOW_EVENT && shadow) shadow->SetActive(false);
  });
  eggAnimController->SetAnimation(EGG_EAT_ANIMATION, 0);
  pet.SetRotationToLookAt(object().Position());
  co_await Played(*pet.GetAnimControl(), pet.animNames.special.chocEgg.chocEggEat);
  Leave(pet);
  DestroyEgg();
}

// Nobody wants what somebody else has bitten into. An egg that a pet was only on its way to stays.
void ChocEggAction::ResetObjectMidAction(PetBehaviour&) {
  if (!isEaten_) return;
  if (colliders) colliders->SetActive(false);
  eggAnimController->StopAnimationOnTrack(0);
  // The scale is multiplied onto the already shrunken one, so after steps of 0.9 and 0.8 it is
  // 0.72 while the alpha is 0.8. The egg counts towards the limit until the fade ends.
  Tweens::Value(*this, 1.0f, 0.0f, FADES, [this](float left) {
    eggAnimController->SetAlpha(left);
    object().SetLocalScale(object().LocalScale() * left);
  }).OnComplete([this] { DestroyEgg(); });
}
void ChocEggAction::ResetObject() {
  if (isEaten_) DestroyEgg();
}

void ChocEggAction::DestroyEgg() {
  if (chocEggWrapper_) chocEggWrapper_->RemoveEgg(*this);
  object().Destroy();
}

// --- all eggs of the room -----------------------------------------------------------------------

void ChocEggWrapper::OnFirstRun() {
  recordKey_ = DataHandler::instance->FormShelfItemPrefix() + RECORD;
  SaveGroups::Add(*this, SaveGroup::ChocolateEggs, [this] { Save(); });
  for (const ChocEgg& egg : DataManager::LoadData<ChocEggData>(recordKey_).value_or(ChocEggData{}).chocEggs)
    if (ChocEggAction* made = AddEgg(egg, eggsHolder.get())) made->Settle();
}

void ChocEggWrapper::Save() const {
  ChocEggData record;
  for (const auto& egg : spawnedChocEggs_)
    if (egg) record.chocEggs.push_back(egg->GetChocEggData());
  DataManager::SaveData(recordKey_, record);
}

// Doesn't check the limit; whoever spawns a new egg asks GetAmountThatCanBeSpawned first.
ChocEggAction* ChocEggWrapper::AddEgg(const ChocEgg& egg, Object* parent) {
  Object* made = engine::Templates::Make(eggPrefab, parent);
  auto* action = made ? made->Get<ChocEggAction>() : nullptr;
  if (!action) return nullptr;
  made->SetPosition(egg.position);
  spawnedChocEggs_.emplace_back(action);
  action->SetReferences(*this, egg);
  return action;
}
void ChocEggWrapper::RemoveEgg(ChocEggAction& egg) {
  // References to eggs that are gone are swept out too, as they would still take up room in the
  // limit.
  std::erase_if(spawnedChocEggs_, [&](const auto& one) { return !one || one == &egg; });
}

ChocEggAction* ChocEggWrapper::FreeEgg() const {
  for (const auto& egg : spawnedChocEggs_)
    if (egg && egg->CanPetBeAssigned()) return egg.get();
  return nullptr;
}

void ChocEggWrapper::AssignPetToAction(PetBehaviour& pet) {
  ChocEggAction* egg = FreeEgg();
  if (!egg) return pet.SetToIdle(true);
  pet.ChangeActionSequence(*egg);
  egg->AssignPetToAction(pet);
}
