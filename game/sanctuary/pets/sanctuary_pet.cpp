/*
 * Gets a pet ready for the wardrobe from its saved record and hands back a record for saving.
 * PrepareForDressUp loads the record, sets age, clothes and companion from it, and registers the
 * pet with SanctuaryPetController, whose save callback later collects the records. Clothes live in
 * two lists, the original one that is saved and a preview that can be thrown away. A pet without a
 * record still gets a place and a default skin, but is not registered there.
 */
#include "game/sanctuary/pets/sanctuary_pet.h"

#include "game/core/save/data_manager.h"
#include "game/core/save/saved_stats.h"
#include "game/core/save_groups.h"
#include "game/core/stats.h"
#include "game/economy/shop_controller.h"
#include "game/pets/wardrobe/dressup_controller.h"
#include "game/sanctuary/companions/companion_spawner.h"

REGISTER_COMPONENT(SanctuaryPet);
REGISTER_COMPONENT(SanctuaryPetController);

namespace {
constexpr Vec3 kLeft{25, 0, 0}, kRight{-25, 180, 0};
}  // namespace

// The lists start empty rather than null, because ResetPreviewAttachments and GetPetData read
// through the original one without a check.
SanctuaryPet::SanctuaryPet()
    : originAttachments(std::make_shared<std::vector<std::string>>()), previewAttachments(std::make_shared<std::vector<std::string>>()) {}

int SanctuaryPet::GetStat(const char* name) const { return SavedStats::GetStat(EnumName(breed) + "_" + name); }

// Needs both a confirmed hatching and a bought pet; without a ShopController the answer is no. The
// pet is hidden on a no, but not shown again on a yes.
bool SanctuaryPet::IsAvailableForDressup() {
  const bool isHere = GetStat(Stats::HATCH_CONFIRMED) == 1 && ShopController::instance && ShopController::instance->IsPetBought(breed);
  if (!isHere) object().SetActive(false);
  return isHere;
}

void SanctuaryPet::PrepareForDressUp(Vec3 startPosition, Rotation rotation) {
  object().SetPosition(startPosition);
  SetRotation(rotation);
  // Gives a pet without a record a default skin as well; with a record, SetAgeAlpha replaces it.
  KeepSkin();
  petData = DataManager::LoadData<PetData>(PetTypes::RecordKey(EnumName(breed)));
  if (petData) {
    SetAgeAlpha(birthdayProgressionSO ? birthdayProgressionSO->GetAnimationAlphaFromAge(petData->age) : 0);
    // A copy, so changes to the worn clothes don't reach the loaded record; GetPetData brings the
    // two together.
    SetAttachments(std::make_shared<std::vector<std::string>>(petData->attachments));
    if (SanctuaryPetController::instance) SanctuaryPetController::instance->AddPet(*this);
    SetAttachedCompanion(petData->attachedCompanion);
    if (companion) {
      companion->PrepareForDressup();
      const auto wardrobe = DressUp::DressupController::instance;  // it comes out with its pet
      if (wardrobe && wardrobe->companionHidePos) companion->TeleportToPos(wardrobe->companionHidePos->Position());
    }
  }
  // SetAgeAlpha already made this call, but before the clothes of the record were set, so it is
  // needed again here.
  if (DressUp::DressupController::instance) DressUp::DressupController::instance->LoadOriginAttachments(*this);
}

void SanctuaryPet::ReturnFromDressUp() { throw std::logic_error("the garden's wardrobe is never left"); }

// --- how it looks -------------------------------------------------------------------------------

void SanctuaryPet::SetRotation(Rotation rotation) {
  if (animControl && rotation != Rotation::None) animControl->object().SetLocalEuler(rotation == Rotation::Left ? kLeft : kRight);
}
// Anything not within 0.001 of the left angles counts as right, also a pet without an animControl.
PetTypes::Rotation SanctuaryPet::GetRotationEnum() {
  return animControl && glm::distance(animControl->object().LocalEuler(), kLeft) < 0.001f ? Rotation::Left : Rotation::Right;
}

// Combines the skin worn at this moment into a new one, so it has to run before clothes are put
// on, or they would become part of the default.
void SanctuaryPet::KeepSkin() {
  defaultSkin = engine::Skeleton::CombineSkins("Default Skin", {animControl->GetSkeletonAnimation()->Pose().Skin()});
}

void SanctuaryPet::SetAgeAlpha(float ageAlpha) {
  // The order matters: the child skin is set, then kept as the default, and only then are the
  // clothes loaded on top of it.
  animControl->SetSkin(EnumName(breed) + "Child");
  KeepSkin();
  if (DressUp::DressupController::instance) DressUp::DressupController::instance->LoadOriginAttachments(*this);
  animControl->StopAnimationOnTrack(6);
  if (GetStat(Stats::ADULT_TRANSITION_CONFIRMED) == 1) animControl->SetAnimation("07ageDiaperPacifier", 7).SetLoop();
  animControl->SetAnimation("06age", 6).SetLoop();
  if (const auto& age = animControl->CurrentEntry()) age->alpha = ageAlpha;
  animControl->UpdateSkeleton();
}

// --- what it wears and who is with it -----------------------------------------------------------

void SanctuaryPet::SetAttachments(Clothes attachments) {
  // The list is taken over, not copied, so whoever still holds the same pointer changes what will
  // be saved.
  originAttachments = std::move(attachments);
  ResetPreviewAttachments();
}
// A copy of its own, so that trying things on leaves the original list alone.
void SanctuaryPet::ResetPreviewAttachments() { previewAttachments = std::make_shared<std::vector<std::string>>(*originAttachments); }

void SanctuaryPet::SetAttachedCompanion(int companionBreed) {
  const auto spawner = Companion::CompanionSpawner::instance;
  // 0 stands for no companion. It doesn't send away one that is already there;
  // RemoveAttachedCompanion does that.
  if (companionBreed == 0 || !spawner) return;
  // Beside it: its part of the garden moves with all that is in it.
  companion = spawner->SpawnCompanion(static_cast<CompanionBreed>(companionBreed), object().Parent(), object().Position(), nullptr);
}
void SanctuaryPet::RemoveAttachedCompanion() {
  // The field is emptied before Remove runs, so the pet no longer counts as having a companion
  // during that call.
  if (auto leaving = std::exchange(companion, nullptr)) leaving->Remove();
}

std::optional<PetData> SanctuaryPet::GetPetData() const {
  // Starts from the record as it was loaded, so the age and whatever else isn't set below goes
  // back unchanged.
  std::optional<PetData> record = petData;
  if (!record) return record;
  record->attachments = *originAttachments;
  record->attachedCompanion = companion ? companion->Breed() : 0;
  return record;
}

// --- saving -------------------------------------------------------------------------------------

void SanctuaryPetController::OnCreated() {
  if (Claim()) SaveGroups::Add(*this, SaveGroup::SanctuaryPets, [this] { SavePets(); });
}
void SanctuaryPetController::SavePets() {
  for (const auto& pet : pets)
    if (const auto record = pet ? pet->GetPetData() : std::nullopt)
      DataManager::SaveData(PetTypes::RecordKey(EnumName(pet->breed)), *record);
}
