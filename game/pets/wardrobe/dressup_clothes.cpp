// What the wardrobe puts on skeletons.

#include "engine/skeleton/data.h"
#include "game/core/sound/sounds_controller.h"
#include "game/pets/pet_behaviour.h"
#include "game/pets/wardrobe/clothes_purchasable.h"
#include "game/pets/wardrobe/dressup_companions.h"
#include "game/pets/wardrobe/dressup_controller.h"

using Sounds::SoundsController;

namespace DressUp {
namespace {

bool Holds(const std::vector<std::string>& list, const std::string& name) {
  return std::find(list.begin(), list.end(), name) != list.end();
}

// The thing in a list that is worn where this one goes; its end when there is none.
std::vector<std::string>::iterator InSlotOf(const std::string& name, std::vector<std::string>& list) {
  // Things are compared by kind and not by full name: for "Hat 7" the word is "Hat", which is
  // found in a worn "Hat 2". Only the first match is returned, which is enough while a list holds
  // one thing of a kind.
  const std::string slot = DressupController::SlotWord(name);
  return std::find_if(list.begin(), list.end(), [&](const std::string& one) { return one.find(slot) != one.npos; });
}

// Everything from `mark` on goes, with the blanks before it.
void CutOff(std::string& name, std::string_view mark) {
  if (const auto at = name.find(mark); at != name.npos) name.erase(at, mark.size());
  while (!name.empty() && name.back() == ' ') name.pop_back();
}

}  // namespace

// "Hat 3 (Easter)" loses its digit, then the mark, then the trailing blanks, and gives "Hat", the
// same as "Hat 12". The name needs some text besides these: an empty word would be found in any
// name.
std::string DressupController::SlotWord(std::string name) {
  std::erase_if(name, [](char c) { return (c >= '0' && c <= '9') || c == '-'; });
  CutOff(name, "(Easter)");
  CutOff(name, "(Christmas)");
  return name;
}

// --- skins --------------------------------------------------------------------------------------

void DressupController::LoadAttachments(engine::Skeleton& skeleton, const std::shared_ptr<const engine::SkinData>& defaultSkin,
                                        const std::vector<std::string>& names) {
  if (!defaultSkin) return;
  // Built anew from the default skin on each call, so what is missing from the names is no longer
  // worn, and an empty list leaves the default skin.
  std::vector<std::shared_ptr<const engine::SkinData>> worn{defaultSkin};
  for (const std::string& name : names) {
    if (const Attachment* item = FindAttachmentByName(name)) worn.push_back((*item)->GetAttachedSkin(skeleton.Data()));
    else engine::Log::Error("Attachment with name " + name + " was not found", Name());
  }
  skeleton.SetSkin(engine::Skeleton::CombineSkins(defaultSkin->name, worn));
  skeleton.SlotsToSetupPose();
}

void DressupController::Load(DressupCharacter& pet, const DressupCharacter::Clothes& list) {
  SelectPet(pet);
  AnimationsController* body = pet.GetAnimControl();
  engine::WorldSkeleton* skeleton = body ? body->GetSkeletonAnimation() : nullptr;
  // A null list counts as empty, which gives the default skin and a headroom of 0.
  const std::vector<std::string> names = list ? *list : std::vector<std::string>{};
  if (skeleton) LoadAttachments(skeleton->Pose(), pet.GetDefaultSkin(), names);
  if (auto* own = dynamic_cast<PetBehaviour*>(&pet); own && own->GetUiModule()) own->GetUiModule()->SetHeadroom(HatHeight(names));
}

// What floats above a pet must not cover its hat. Some of it sits in the hair.
float DressupController::HatHeight(const std::vector<std::string>& names) {
  constexpr float kHair = 0.15f;
  // Starts at 0, so a hat that sits wholly in the hair gives no negative height. A sprite 80 high
  // with its pivot at 0.25 gives 0.75 * 80 / 100 - 0.15 = 0.45; of several pieces the tallest
  // counts.
  float height = 0;
  for (const std::string& name : names)
    if (const Attachment* item = FindAttachmentByName(name))
      for (const SkeletonAttachmentInfo& piece : (*item)->attachments)
        if (piece.skinSlotName == "hat" && piece.sprite)
          height = std::max(height, (1 - piece.sprite->pivot.y) * piece.sprite->size.y / 100 - kHair);
  return height;
}

void DressupController::LoadOriginAttachments(DressupCharacter& pet) { Load(pet, pet.GetOriginAttachments()); }
void DressupController::LoadPreviewAttachments(DressupCharacter& pet) { Load(pet, pet.GetPreviewAttachments()); }

void DressupController::AddAttachment(const Attachment& attachment) {
  std::erase_if(attachments_, [&](auto& one) { return one.Name() == attachment.Name(); });
  attachments_.push_back(attachment);
}
const Attachment* DressupController::FindAttachmentByName(const std::string& name) {
  const auto found = std::find_if(attachments_.begin(), attachments_.end(), [&](auto& one) { return one.Name() == name; });
  // An unknown name is constructed and kept even if it turns out empty, so the next search finds
  // that entry instead of building it again; the caller gets null for it. The pointer leads into
  // the list, so use it before the list changes.
  const Attachment& item = found != attachments_.end() ? *found : attachments_.emplace_back(name);
  return item ? &item : nullptr;
}

// --- putting on and taking off ------------------------------------------------------------------

void DressupController::ClearSlotOf(const std::string& name, const DressupCharacter::Clothes& list) {
  if (!list) return;
  const auto worn = InSlotOf(name, *list);
  if (worn == list->end()) return;
  // The card must be told first, as erase makes the iterator to the name invalid.
  SetAttachmentRemoveButtonState(*worn, false);
  list->erase(worn);
}

void DressupController::SetAttachment(const Attachment& attachment, bool afterPurchase) {
  if (blockInput_ || !selectedPet_) return;
  // Both lists change together here, so what is put on counts as the pet's own and GetTriedOn
  // passes it over.
  const auto origin = selectedPet_->GetOriginAttachments(), preview = selectedPet_->GetPreviewAttachments();
  if (!origin || !preview) return;
  // Must be read before the slots are cleared below, or the thing would not be found any more.
  const bool comesOff = Holds(*preview, attachment.Name()) && !afterPurchase;
  SoundsController::PlayShot("VQ-dressup-item-on");
  ClearSlotOf(attachment.Name(), origin);
  ClearSlotOf(attachment.Name(), preview);
  if (!comesOff) {
    origin->push_back(attachment.Name());
    preview->push_back(attachment.Name());
    SetAttachmentRemoveButtonState(attachment.Name(), true);
    if (!clothesSelectParticles.empty() && selectParticlesSpawnPos)
      engine::Templates::Make(clothesSelectParticles, selectParticlesSpawnPos.get());
  }
  LoadPreviewAttachments(*selectedPet_);
  if (!comesOff) PlayAnimation();
}

void DressupController::SetAttachmentPreview(const Attachment& attachment, bool playSound) {
  if ((blockInput_ && dressUpActive_) || !selectedPet_) return;
  const auto preview = selectedPet_->GetPreviewAttachments();
  if (!preview) return;
  const bool shown = Holds(*preview, attachment.Name());
  if (!shown && playSound) SoundsController::PlayShot("VQ-dressup-item-on");
  // Only the preview list loses its entry; the origin list keeps the pet's own thing for
  // PutBackOwn. With an own "Hat 2", a tap on "Hat 7" leaves 7 in the preview and 2 in the origin.
  // A second tap removes 7 and brings 2 back, together with its remove button.
  ClearSlotOf(attachment.Name(), preview);
  if (!shown) preview->push_back(attachment.Name());
  else PutBackOwn(attachment.Name(), *preview);
  LoadPreviewAttachments(*selectedPet_);
  PlayAnimation();
}

// What it covered is seen again.
void DressupController::PutBackOwn(const std::string& name, std::vector<std::string>& preview) {
  const auto origin = selectedPet_->GetOriginAttachments();
  if (!origin) return;
  const auto own = InSlotOf(name, *origin);
  if (own == origin->end()) return;
  preview.push_back(*own);
  SetAttachmentRemoveButtonState(*own, true);
}

ClothesPurchasable* DressupController::GetTriedOn() const {
  const auto origin = selectedPet_ ? selectedPet_->GetOriginAttachments() : nullptr;
  const auto preview = selectedPet_ ? selectedPet_->GetPreviewAttachments() : nullptr;
  if (!origin || !preview) return nullptr;
  // Searched from the back because new things are appended. A name counts as tried on when the
  // origin list lacks it and a card is known for it; others are passed over.
  for (auto name = preview->rbegin(); name != preview->rend(); ++name)
    if (const auto entry = clothes_.find(*name); !Holds(*origin, *name) && entry != clothes_.end()) return entry->second.get();
  return nullptr;
}

void DressupController::DropTriedOn() {
  // This also vouches for selectedPet_ below, as GetTriedOn gives null without a pet.
  if (!GetTriedOn()) return;
  selectedPet_->ResetPreviewAttachments();
  LoadPreviewAttachments(*selectedPet_);
  // Trying on switched off the remove buttons of the things it covered; the origin list tells
  // which ones to switch on again.
  SetEquippableRemoveButtonsState(*selectedPet_, true);
}

void DressupController::RemoveAttachment(const Attachment& attachment) {
  if (!selectedPet_) return;
  SoundsController::PlayShot("VQ-dressup-item-off");
  // The whole slot is cleared in both lists, so a thing tried on over this one goes too.
  ClearSlotOf(attachment.Name(), selectedPet_->GetOriginAttachments());
  ClearSlotOf(attachment.Name(), selectedPet_->GetPreviewAttachments());
  LoadPreviewAttachments(*selectedPet_);
}

// Every other time the pet shows how it likes that.
void DressupController::PlayAnimation() {
  // selectedPet_ is used unchecked, so callers must have made sure of it.
  AnimationsController* body = selectedPet_->GetAnimControl();
  if (!dressUpActive_ || !body || Random::Range(0, 2) != 1) return;
  // When the chosen animation completes, the callback starts idle in a loop. idle is captured by
  // value, so the callback needs nothing from the wardrobe.
  body->SetAnimation(dressUpAnimations_.GetRandom(), 0).SetOnComplete(*body, [body, idle = dressUpAnimations_.idle](auto&) {
    body->SetAnimation(idle, 0).SetLoop();
  });
}

// --- what the cards show ------------------------------------------------------------------------

void DressupController::SetAttachmentRemoveButtonState(const std::string& name, bool state) {
  const auto entry = clothes_.find(name);
  if (entry != clothes_.end() && entry->second) entry->second->SetRemoveButtonActiveState(state);
}

void DressupController::SetEquippableRemoveButtonsState(DressupCharacter& pet, bool state) {
  if (const auto worn = pet.GetOriginAttachments())
    for (const std::string& name : *worn) SetAttachmentRemoveButtonState(name, state);
  if (DressupCompanionSelectionButton* button = ButtonOf(pet.GetAttachedCompanion())) button->SetRemoveButtonActiveState(state);
}

}  // namespace DressUp
