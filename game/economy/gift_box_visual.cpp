/*
 * Builds a wrapped box from its template, dresses its skeleton in combined skins and runs its
 * idle, click and bursting animations. The box is reached through containerRefs_, so
 * SpawnGiftContainer has to come first; until then the dressing and animation methods return
 * early. Once the explosion has set opened_, no idle or click animation starts again. The
 * explosion hands the box to the burst's own component, which hides or destroys it when the last
 * particle is gone. A dragged pet comes to the same explosion through the gift item.
 */
#include "game/economy/gift_box_visual.h"

#include "game/core/session/game_manager.h"
#include "game/core/sound/sounds_controller.h"
#include "game/economy/gift_item.h"
#include "game/economy/gift_position_hints.h"
#include "game/pets/room_pet_behaviour.h"

REGISTER_COMPONENT(GiftBoxContainerReferences);
REGISTER_COMPONENT(GiftBoxVisual);
REGISTER_COMPONENT(GiftOpenParticles);
REGISTER_COMPONENT(GiftUnboxTrigger);

using engine::Skeleton;

namespace {

constexpr const char* kIdleAnimations[] = {"00idle1", "00idle2"};

std::vector<std::string> NamesWith(const std::vector<std::string>& all, std::string_view word) {
  std::vector<std::string> found;
  for (const std::string& name : all)
    if (name.find(word) != name.npos) found.push_back(name);
  return found;
}

}  // namespace

bool GiftBoxSkin::Exists(const std::string& name) {
  // Without the skeleton's data the list is empty, so no name counts as existing.
  const auto box = engine::SkeletonData::Load("gift-box");
  const auto names = box ? box->SkinNames() : std::vector<std::string>();
  return std::ranges::find(names, name) != names.end();
}

void GiftBoxVisual::OnCreated() {
  if (autoSpawnGiftContainer) SpawnGiftContainer();
}
void GiftBoxVisual::OnEnabled() {
  // An unopened box takes up its idling again whenever it is shown.
  if (WasSpawned() && !opened_) StartIdleAnimations();
  // OnDisabled takes the place off the hints but leaves wantsArrow_ set, which is how a box shown
  // again gets its arrow back.
  if (wantsArrow_) AssignToArrowHint();
}

void GiftBoxVisual::SpawnGiftContainer() {
  // A second call makes nothing, because made stays null while a box already stands.
  Object* made = WasSpawned() ? nullptr : engine::Templates::Make(giftContainerPrefab, &object());
  if (!made) return;
  containerRefs_ = made->GetInChildren<GiftBoxContainerReferences>(true);
  if (!containerRefs_) return engine::Log::Error("'" + giftContainerPrefab + "' is no gift box");
  // The trigger goes on the collider's own object, where a carried pet enters. A box that wraps no
  // gift gets none.
  if (giftItem && containerRefs_->boundsCollider) containerRefs_->boundsCollider->object().Add<GiftUnboxTrigger>().SetGiftItem(*giftItem);
  InitializeGiftBox();
  StartIdleAnimations();
}

// --- looks --------------------------------------------------------------------------------------

void GiftBoxVisual::InitializeGiftBox() {
  // Looks set before the box is spawned are merely kept in the fields; SpawnGiftContainer calls
  // this again to show them.
  if (!WasSpawned()) return;
  ApplySkins();
  ApplyDimensions();
  ApplyOffsets();
  containerRefs_->animControl->SetToSetupPose();
  containerRefs_->animControl->UpdateSkeleton();  // no frame shows it half dressed
}

void GiftBoxVisual::ApplySkins() {
  Skeleton& pose = containerRefs_->animControl->GetSkeletonAnimation()->Pose();
  std::vector<std::string> names{GetShapeSkin(pose.Data()), patternSkin, bowSkin};
  if (!ribbonSkin.empty() && shapeSkin == "shapeFlat") names.push_back(ribbonSkin);
  names.push_back(colorAnim);  // paints all the others
  std::vector<std::shared_ptr<const engine::SkinData>> skins;
  // The combined skin is named after the parts that were found: the default fields give
  // "NewSkinshapeCubepatternDotsbowBigcolorPreset1". A missing part is logged and left out, and
  // the rest is still worn.
  std::string whole = "NewSkin";
  for (const std::string& name : names) {
    if (auto skin = pose.Data().FindSkin(name)) skins.push_back(skin), whole += name;
    else engine::Log::Error("No gift box is wrapped in '" + name + "'");
  }
  pose.SetSkin(Skeleton::CombineSkins(whole, skins));
}

std::string GiftBoxVisual::GetShapeSkin(const engine::SkeletonData& skeleton) const {
  // The egg needs both the flag and the holiday. GameManager is asked only when the flag is set.
  if (!overrideShapeToEgg || !GameManager::instance->IsHolidayPeriod(HolidayType::EasterEvent)) return shapeSkin;
  if (skeleton.FindSkin("shapeEgg")) return "shapeEgg";
  engine::Log::Message("'shapeEgg' skin not found for " + Name() + ". Using the default shape skin...");
  return shapeSkin;
}

void GiftBoxVisual::ApplyDimensions() {
  AnimationsController& control = *containerRefs_->animControl;
  // The order here fixes the tracks: tall on 1, short on 2, slim on 3, wide on 4. Track 0 stays
  // free for the idle, click and explosion animations.
  const std::pair<const char*, float> sizes[] = {
      {"03tall", tallAlpha}, {"01short", shortAlpha}, {"02slim", slimAlpha}, {"04wide", wideAlpha}};
  int track = 0;
  for (const auto& [name, weight] : sizes) {
    // Stopped even when the weight is zero, or a proportion used before would go on shaping the
    // box. A tallAlpha of 0.5 then plays "03tall" on track 1 at half strength.
    control.StopAnimationOnTrack(++track);
    if (weight <= 0) continue;
    control.SetAnimation(name, track, true).SetLoop();
    control.CurrentEntry()->alpha = weight;
  }
  containerRefs_->container->SetLocalScale(Vec3(size));
}

void GiftBoxVisual::ApplyOffsets() {
  Object& container = *containerRefs_->container;
  // Only x and y come from the fields; the depth stays as it is.
  container.SetLocalPosition({xOffset, yOffset, container.LocalPosition().z});
  if (!containerRefs_->boundsCollider) return;
  Collider& bounds = *containerRefs_->boundsCollider;
  bounds.object().SetLocalPosition({xBoundsPosOffset, yBoundsPosOffset, bounds.object().LocalPosition().z});
  // Computed afresh from the defaults, so repeated calls do not add up. An xBoundsSizeOffset of
  // 0.2 makes the width 1.6.
  bounds.size = {BOUNDS_DEFAULT_SIZE + xBoundsSizeOffset, BOUNDS_DEFAULT_SIZE + yBoundsSizeOffset,
                 BOUNDS_DEFAULT_SIZE_Z + zBoundsSizeOffset};
}

void GiftBoxVisual::ApplyPattern(const GiftBoxVisualPattern& pattern) {
  // The ribbon is no part of a pattern and stays as it was.
  patternSkin = pattern.pattern, bowSkin = pattern.bow, colorAnim = pattern.color;
  InitializeGiftBox();
}

GiftBoxVisualPattern GiftBoxVisual::RandomizePattern() {
  // Without a box there is no skeleton to list the choices, so the present look is returned
  // unchanged.
  if (!WasSpawned()) return {patternSkin, bowSkin, colorAnim};
  const engine::SkeletonData& skeleton = containerRefs_->animControl->GetSkeletonAnimation()->Pose().Data();
  const std::vector<std::string> skins = skeleton.SkinNames();
  const auto choose = [](std::string& skin, const std::vector<std::string>& among) {
    // With nothing to choose from, the former name stays.
    if (!among.empty()) skin = Random::Pick(among);
  };
  choose(patternSkin, NamesWith(skins, "pattern"));
  choose(bowSkin, NamesWith(skins, "bow"));
  // The presets are listed from the animations, yet ApplySkins looks the chosen name up among the
  // skins, so a preset has to exist under one name as both.
  choose(colorAnim, NamesWith(skeleton.AnimationNames(), "colorPreset"));
  if (shapeSkin == "shapeFlat") choose(ribbonSkin, NamesWith(skins, "flatRibbon"));
  InitializeGiftBox();
  return {patternSkin, bowSkin, colorAnim};
}

// --- moves --------------------------------------------------------------------------------------

void GiftBoxVisual::StartIdleAnimations() {
  if (!WasSpawned() || opened_) return;
  // Each idle animation plays once, and its end calls back here to draw the next, until opened_
  // breaks the chain.
  containerRefs_->animControl->SetAnimation(kIdleAnimations[Random::Range(0, 2)], 0).SetLoop(false).SetOnComplete(*this, [this](auto&) {
    containerRefs_->animControl->StopAnimationOnTrack(0);  // or the same one would just go on
    StartIdleAnimations();
  });
}
void GiftBoxVisual::PlayClickAnimation() {
  if (!WasSpawned() || opened_) return;
  // Takes the place of the idle animation on track 0 and leads back to idling when it ends.
  containerRefs_->animControl->SetAnimation("00click", 0).SetLoop(false).SetOnComplete(*this, [this](auto&) { StartIdleAnimations(); });
}

void GiftBoxVisual::PlayExplosionAnimation(bool autoReveal, bool playSound) {
  if (playSound && Sounds::SoundsController::instance) Sounds::SoundsController::instance->PlayOneShot("VQ-present-unwrap", 0.5f);
  // Cleared first, so that showing the object again cannot bring the arrow back.
  wantsArrow_ = false;
  RemoveFromArrowHint();
  // The sound and the arrow's removal happen even without a box; what follows happens once. An
  // unspawned box returns before the exchange and so does not become opened.
  if (!WasSpawned() || std::exchange(opened_, true)) return;
  // No touch or pet should reach a box that is already bursting.
  if (containerRefs_->boundsCollider) containerRefs_->boundsCollider->SetEnabled(false);
  AnimationsController& control = *containerRefs_->animControl;
  control.SetAnimation("00explode", 0).SetLoop(false);
  // The box fades over the length of the explosion, slowly at first: halfway through, the cubic
  // easing has taken off 0.125, and alpha is still 0.875.
  Tweens::Value(control, 1, 0, control.GetAnimationDuration("00explode"), [&control](float alpha) {
    control.SetAlpha(alpha);
  }).SetEase(Ease::InCubic);
  Object* burst = engine::Templates::Make(containerRefs_->particlesPrefab, containerRefs_->particlesParent.get());
  if (GiftOpenParticles* particles = burst ? burst->GetInChildren<GiftOpenParticles>() : nullptr)
    particles->Initialize(object(), destroyParentAfterUnbox, autoReveal);
  if (autoReveal && giftItem && giftItem->GetItem()) giftItem->GetItem()->SetActive(true);
}

void GiftBoxVisual::AssignToArrowHint() {
  if (!showHintArrows || opened_) return;
  // Set before the checks below, so that a box that is inactive now is assigned later by
  // OnEnabled.
  wantsArrow_ = true;
  // The exchange stands last, so the flag is set only when the place is really handed over, and
  // one box is never listed twice.
  if (!GiftPositionHints::instance || !rootTransform || !object().IsActiveInHierarchy() || std::exchange(assignedToArrowHint_, true))
    return;
  GiftPositionHints::instance->AssignToArrowHint(rootTransform->Position());
}
void GiftBoxVisual::RemoveFromArrowHint() {
  // The hints find a place by its value, so rootTransform has to be where it was when the arrow
  // was assigned.
  if (std::exchange(assignedToArrowHint_, false) && GiftPositionHints::instance && rootTransform)
    GiftPositionHints::instance->RemoveFromArrowHint(rootTransform->Position());
}

// --- the burst ----------------------------------------------------------------------------------

void GiftOpenParticles::Initialize(Object& box, bool destroyParentOnFinish, bool calledViaButton) {
  giftBoxVisual_ = box;
  destroyParentOnFinish_ = destroyParentOnFinish;
  calledViaButton_ = calledViaButton;
  if (particles) particles->Play();
}

void GiftOpenParticles::OnFrame() {
  // Waits until the emitter has stopped and its last particle is gone. Without particles the box
  // goes in the first frame after Initialize.
  if (!giftBoxVisual_ || (particles && (particles->IsPlaying() || particles->Count() > 0))) return;
  // Emptied at once, so the box is dealt with a single time.
  const Ref<Object> box = std::exchange(giftBoxVisual_, nullptr);
  // A box opened with autoReveal is only hidden and can be shown again; otherwise it is destroyed,
  // with its parent if that was asked for.
  if (calledViaButton_) return box->SetActive(false);
  Object* parent = destroyParentOnFinish_ ? box->Parent() : nullptr;
  (parent ? *parent : *box).Destroy();
}

// --- a pet is carried into it --------------------------------------------------------------------

void GiftUnboxTrigger::SetGiftItem(GiftItem& gift) { giftItem_ = gift; }

void GiftUnboxTrigger::OnTriggerEnter(Collider& other) {
  if (!giftItem_ || other.Tag() != "Highlighter") return;
  const auto* pet = other.object().GetInParents<Pet::RoomPetBehaviour>();
  // A pet that walks in by itself opens nothing. Entering repeatedly does no harm, as Unbox
  // returns once the gift is open.
  if (pet && pet->GetCurrentState() == PetTypes::State::Dragged) giftItem_->Unbox(true);
}
