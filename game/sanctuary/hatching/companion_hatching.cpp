/*
 * Runs the machine from the choice of a recipe to the egg in its basket, and keeps the recipe
 * buttons in step with what is hatching or hatched. A tap on the machine or on an empty basket
 * leads to the panel; SelectRecipe checks the choice, books the cost and starts Cook, a routine
 * that awaits animations, arm movements and arriving vegetables in turn. playingSequence_ is true
 * from the booking until the glass is closed, and together with Basket::IsHatching it holds off a
 * second egg. selectedBasket_ keeps the goal meanwhile and is let go after the handover.
 */
#include "game/sanctuary/hatching/companion_hatching.h"

#include "game/core/panels/slide_up_panel.h"
#include "game/core/session/game_manager.h"
#include "game/core/sound/sounds_controller.h"
#include "game/core/view/camera_movement_controller.h"
#include "game/sanctuary/companions/sanctuary_companion_controller.h"
#include "game/sanctuary/garden/garden_music.h"
#include "game/sanctuary/garden/garden_neighbours.h"
#include "game/sanctuary/garden/sanctuary_data.h"
#include "game/sanctuary/garden/sanctuary_manager.h"
#include "game/sanctuary/hatching/basket.h"
#include "game/sanctuary/hatching/recipe_button.h"
#include "game/sanctuary/hatching/vegetable_display.h"
#include "kit/analytics/quill_pulse_events_manager.h"
#include "kit/core/saved_data.h"

REGISTER_COMPONENT(Egg);

namespace Sanctuary {

REGISTER_COMPONENT(CompanionHatching)
    .Operation("OpenRecipePanel", &CompanionHatching::OpenRecipePanel)
    .Operation("CloseRecipePanel", &CompanionHatching::CloseRecipePanel);

void CompanionHatching::OnCreated() {
  if (!Claim()) return;
  if (recipeButtons.empty())
    for (RecipeButton* button : recipePanel->GetAllInChildren<RecipeButton>(true)) recipeButtons.emplace_back(button);
  if (recipesVegetableDisplay.empty())
    for (VegetableDisplay* counter : recipePanel->GetAllInChildren<VegetableDisplay>(true)) recipesVegetableDisplay.emplace_back(counter);
  GardenNeighbours::setRecipePanelButtonInteractable.Answer(*this, [this](bool state) { SetRecipePanelButtonInteractable(state); });
  GardenNeighbours::closeRecipePanel.Answer(*this, [this] { CloseRecipePanel(); });
  machineAnimController->SetAnimation("02idle", IDLE_TRACK).SetLoop();
  machineAnimController->SetAnimation("03music", ACTION_TRACK).SetLoop();
  // Stays off until UpdateRecipePanelButtonInteractable is called, which a Basket does in its
  // OnFirstRun after restoring its egg.
  if (recipePanelButton) recipePanelButton->interactable = false;
}

void CompanionHatching::OnFirstRun() {
  // PlayRecord may have left this at 0.1 if a cooking was cut short, so it is put back to full
  // volume.
  GardenMusic::besideMachine = 1;
  for (const auto& button : recipeButtons)
    if (button && button->recipe && SanctuaryDataController::instance->IsCompanionUnlocked(button->recipe->Breed)) button->SetHatched();
}

// --- the book of recipes ----------------------------------------------------------------------------

void CompanionHatching::OnPointerClick(PointerEvent&) {
  if (GameManager::instance->InputShouldBeBlocked()) return;
  // Set before the call, because OpenRecipePanel clears it again when the machine is busy or the
  // panel is already open.
  panelOpenedFromHatchMachine_ = true;
  OpenRecipePanel();
}

// The order of the checks decides the answer: with all baskets full the eggs pulse even if
// something hatches, while a busy machine with a free basket just ignores the call.
void CompanionHatching::OpenRecipePanel() {
  if (!SanctuaryManager::IsTutorialStep(SanctuaryTutorial::ChooseEgg)) return;
  if (!CheckIfAnyBasketEmpty()) return DisplayAllBasketsOccupied();
  if (IsBusy() || recipePanel->IsActive()) {
    panelOpenedFromHatchMachine_ = false;
    return;
  }
  if (VegetableDisplayController::instance) VegetableDisplayController::instance->UpdateVegetableAmounts();
  recipePanel->SetActive(true);
  if (vegetableDisplayPanel) vegetableDisplayPanel->Hide();
}

void CompanionHatching::CloseRecipePanel() {
  panelOpenedFromHatchMachine_ = false;
  // Cook still needs the basket to bring the egg there, so the choice is forgotten only when
  // nothing is cooking.
  if (!playingSequence_) selectedBasket_ = nullptr;
  recipePanel->SetActive(false);
  if (vegetableDisplayPanel) vegetableDisplayPanel->Show();
}

// The basket is remembered before the panel opens, so that SelectRecipe fills this one rather than
// the first free one.
void CompanionHatching::SelectBasket(Basket& basket) {
  if (IsBusy()) return;
  selectedBasket_ = basket;
  OpenRecipePanel();
}

void CompanionHatching::SelectRecipe(RecipeButton& recipeButton) {
  const Table<RecipeInfoSO> recipe = recipeButton.recipe;
  if (playingSequence_ || recipeButton.IsTaken() || !recipe) return;  // the second of two quick taps
  auto& store = *SanctuaryDataController::instance;
  const auto [plant, needed] = recipe->ResourcesNeeded;
  // With too few plants the panel stays open and only the counters of the plant in question flash.
  if (store.GetPlantsAmount(plant) < needed) {
    Sounds::SoundsController::Play("VQ-ui-not-enough-money");
    for (const auto& counter : recipesVegetableDisplay)
      if (counter && counter->IsType(plant)) counter->VisualizeNotEnough();
    return;
  }
  recipePanel->SetActive(false);
  if (vegetableDisplayPanel) vegetableDisplayPanel->Show();
  if (auto* view = CameraMovementController::instance.get()) view->UpdateHorizontalPosition(object().Position().x, 0.3f);
  // A basket tapped earlier is used only if it is still without an egg; otherwise the first empty
  // one in the list takes its place. With none left the method stops before anything is spent.
  const bool fromBasket = selectedBasket_ && !selectedBasket_->HasEgg();
  if (!fromBasket) selectedBasket_ = FirstEmptyBasket();
  if (!selectedBasket_) return DisplayAllBasketsOccupied();

  SendEvents(*recipe, fromBasket);
  // Comes before the button update, which reads it through IsBusy. The basket doesn't count as
  // filled until Incubate, so this flag is what holds off further choices until then.
  playingSequence_ = true;
  UpdateRecipePanelButtonInteractable();
  selectedBasket_->SetRecipeInfo(recipe);
  // The whole price leaves the store here, not as the vegetables fly; DrawIn makes up for that in
  // the tray's counters.
  store.AddRemovePlants(plant, -needed);
  store.Incubated(selectedBasket_->GetId(), *recipe);
  SanctuaryManager::Passed(SanctuaryTutorial::ChooseEgg, true);
  recipeButton.SetHatching();
  StartRoutine(Cook(recipe));
}

// A chosen basket outranks panelOpenedFromHatchMachine_, so an egg started from a basket is
// reported as such even if the flag is set.
void CompanionHatching::SendEvents(const RecipeInfoSO& recipe, bool fromBasket) const {
  const int playTime = static_cast<int>(Quillon::SavedData::total_play_time);
  const char* from = fromBasket                     ? "eggs_planted_from_basket"
                     : panelOpenedFromHatchMachine_ ? "eggs_planted_from_shop"
                                                    : "eggs_planted_from_machine";
  QuillPulseEventsManager::SendCustomEvent("Player Behavior", "Sanctuary", "Eggs Planted From", from, playTime);
  QuillPulseEventsManager::SendCustomEvent("Player Behavior", "Progress", "Purchases", EnumName(recipe.Breed) + "_purchase_time", playTime);
}

// The tutorial has the last word: until it is finished the button stays off, whatever state is
// asked for.
void CompanionHatching::SetRecipePanelButtonInteractable(bool state) {
  if (recipePanelButton) recipePanelButton->interactable = state && SanctuaryManager::IsTutorialFinished();
}

// --- the show ---------------------------------------------------------------------------------------

namespace {
// A hand goes along with the machine's motions, or leads its arm.
void Drive(engine::BoneOverride& hand, bool on) {
  // Puts the hand on its joint before the switch, so that a reach starts from the joint's present
  // place without a jump. Follower and override are switched in opposite directions, so that hand
  // and joint don't chase each other.
  if (auto* follower = hand.Get<engine::BoneFollower>()) {
    follower->UpdateNow();
    follower->SetEnabled(!on);
  }
  hand.SetEnabled(on);
}
}  // namespace

// Wraps a tween so that a routine can co_await it: its OnComplete calls resume. hand and arc are
// held by reference and must live until then, as members and Cook's local curve do; target is
// copied. It is asked again on each step, so a moving goal is still met.
engine::Wait CompanionHatching::Reach(engine::BoneOverride& hand, const std::function<Vec3()>& target, const Curve& arc) {
  const auto reach = [this, &hand, target, &arc](std::function<void()> resume) {
    Sounds::SoundsController::PlayShot("VQ-machine-arm");
    const Vec3 start = hand.object().LocalPosition();
    Tweens::Value(*this, 0.0f, 1.0f, moveDuration,
                  [&hand, target, &arc, start](float part) {
                    hand.object().SetLocalPosition(Lerp(start, target(), Clamp01(part)) + Vec3(0, arc.At(part), 0));
                  })
        .SetEase(Ease::InOutSine)
        .OnComplete(std::move(resume));
  };
  return engine::Completion(reach);
}

// Without a sound controller or a record the garden music keeps its volume. Otherwise it sinks to
// 0.1 over 0.8 s while the record fades in over 0.3 s; switching off brings it back to 1 as the
// record fades out.
void CompanionHatching::PlayRecord(bool on) {
  auto* sounds = Sounds::SoundsController::instance.get();
  if (!sounds || !record) return;
  Tweens::Value(*this, GardenMusic::besideMachine, on ? 0.1f : 1, 0.8f, [this](float volume) {
    GardenMusic::besideMachine = volume;
    GardenMusic::Update(soundtrack.get());
  });
  if (!on) return sounds->FadeOutSourceIn(0.8f, *record);
  sounds->PlayOnce("VQ-machine-cooking", true, record.get());
  sounds->FadeInSourceIn(0.3f, *record);
}

Routine CompanionHatching::Cook(Table<RecipeInfoSO> recipe) {
  AnimationsController& machine = *machineAnimController;
  // Animation names are built from the enum's name: a colour X needs "00colorX" and
  // "01colorXPaint", so renaming a value means renaming its animations. Both loop on tracks of
  // their own and go on beneath the steps on ACTION_TRACK.
  const std::string colors = EnumName(recipe->PaintColor);
  machine.SetAnimation("00color" + colors, COLOR_TRACK).SetLoop();
  machine.SetAnimation("01color" + colors + "Paint", PAINT_TRACK).SetLoop();

  PlayRecord(true);

  const Curve straight;
  co_await Played(machine, "03collectFruit1", 0, ACTION_TRACK);
  Drive(*nozzleBone, true);
  // Read once Drive has put the nozzle on its joint, and kept as a fixed value to return to.
  const Vec3 nozzleHome = nozzleBone->object().LocalPosition();
  const std::function<Vec3()> collect = [this] { return collectPos->LocalPosition(); }, home = [nozzleHome] { return nozzleHome; };
  co_await Reach(*nozzleBone, collect, straight);

  const int needed = recipe->ResourcesNeeded.plantsAmount;
  // Reset before the first vegetable leaves, as DrawIn may call Gulp at once. With needed = 3,
  // left runs 2, 1, 0 with a pause after the first two: by default they leave at about 0, 0.15 and
  // 0.3 s and fly for 0.1 s each.
  arrived_ = 0;
  for (int left = needed - 1; left >= 0; --left) {
    DrawIn(recipe->ResourcesNeeded.plantName, left);
    if (left > 0) co_await Seconds(spawnDelay);
  }
  // This ends only because each DrawIn leads to one Gulp; a path without it would hold the routine
  // here for good. With needed = 0 it goes on at once.
  const auto allAreIn = [this, needed] { return arrived_ >= needed; };
  co_await Until(allAreIn);

  co_await Reach(*nozzleBone, home, straight);
  Drive(*nozzleBone, false);
  co_await Played(machine, "03openGlass", 0, ACTION_TRACK);
  // Brings the holder to the bowl before the egg becomes its child, so the egg appears in the
  // right place and order.
  HoldEgg(false);
  const Ref<Egg> egg = SpawnEgg(eggHolder->object(), recipe->Breed);
  co_await Played(machine, "03paint", 0, ACTION_TRACK);

  // Scheduled before the wait, since it has to happen during the grab: with a grab of 1 s and the
  // default of 0.65, the cup takes over after 0.65 s.
  Tweens::Call(*this, machine.GetAnimationDuration("03grab") * enableMasksAtTime, [this] { HoldEgg(true); });
  co_await Played(machine, "03grab", 0, ACTION_TRACK);
  co_await Played(machine, "03place", 0, ACTION_TRACK);
  Drive(*suctionCupBone, true);
  const Vec3 cupHome = suctionCupBone->object().LocalPosition();
  // Turns the basket's world position into the space of the cup's parent, because Reach sets local
  // positions. If the basket is gone, the cup's own place serves as the goal.
  const std::function<Vec3()> toBasket = [this] {
    const Object& from = *suctionCupBone->object().Parent();
    return selectedBasket_ ? from.ToLocal(selectedBasket_->object().Position()) + basketOffset : suctionCupBone->object().LocalPosition();
  };
  const std::function<Vec3()> back = [cupHome] { return cupHome; };
  co_await Reach(*suctionCupBone, toBasket, yArc);

  if (Sounds::SoundsController::instance && !machine.audioSources.empty())
    Sounds::SoundsController::instance->PlayOneShot("JVQ-hatch-machine-releasing-egg", machine.audioSources[0].get());
  // Incubate moves the egg from the holder to the basket, so it must come before HoldEgg(false),
  // which would otherwise carry the egg back to the bowl. Basket and egg are tested because either
  // may have gone during the waits.
  if (selectedBasket_ && egg) selectedBasket_->Incubate(*egg);
  HoldEgg(false);
  selectedBasket_ = nullptr;

  machine.SetAnimation("03place", ACTION_TRACK).SetLoop();
  co_await Reach(*suctionCupBone, back, yArc);
  Drive(*suctionCupBone, false);
  co_await Played(machine, "03closeGlass", 0, ACTION_TRACK);
  PlayRecord(false);
  // Cleared only with the arm home and the glass closed; any earlier, a second Cook could drive
  // the same bones and tracks.
  playingSequence_ = false;
  UpdateRecipePanelButtonInteractable();
  machine.SetAnimation("03music", ACTION_TRACK);
}

// The store has already paid for all vegetables, so those yet to leave are added to the number
// shown. With 10 plants and 3 needed the store holds 7, and the counter shows 9, 8, 7.
void CompanionHatching::DrawIn(PlantEnum plant, int left) {
  auto* tray = VegetableDisplayController::instance.get();
  if (tray) tray->OnVegetableGain(plant, SanctuaryDataController::instance->GetPlantsAmount(plant) + left);
  const Object* counter = tray ? tray->GetVegetableDisplayTransform(plant) : nullptr;
  Vegetable* made = counter ? tray->MakeVegetable(vegetablePrefab, vegetableParent.get(), plant, counter->Position()) : nullptr;
  // Without a tray, counter or vegetable there is nothing to fly, but it must still count as
  // arrived for Cook to go on.
  if (!made) return Gulp();

  const auto* skeleton = machineAnimController->GetSkeletonAnimation();
  auto& pose = machineAnimController->GetSkeletonAnimation()->Pose();
  // The nozzle's mouth goes from skeleton to world space and then to the screen, where the flight
  // ends. The offset is scaled by the parent's x for both axes, which presumes an even scale.
  const Vec3 mouth = skeleton->object().ToWorld({pose.BonePosition(pose.FindBone("nozzleFront")), 0});
  const Vec2 offset = vegetableCollectOffset * vegetableParent->WorldScale().x;
  const Vec3 start = made->object().Position(), end(Vec2(mainCamera->WorldToScreen(mouth)) + offset, 0);
  const Ref<Vegetable> vegetable = made;
  // The tween belongs to the machine and not to the vegetable, and its callbacks test the
  // reference, so a vegetable destroyed on its way is still counted.
  Tweens::Value(*this, 0.0f, 1.0f, VEGETABLE_FLY_DURATION, [this, vegetable, start, end](float part) {
    if (!vegetable) return;
    vegetable->object().SetPosition(Lerp(start, end, part));
    vegetable->object().SetLocalScale(Vec3(Lerp(vegetableScaleFrom, vegetableScaleTo, part)));
    vegetable->SetAlpha(fadeCurve.At(part));
  }).OnComplete([this, vegetable] {
    if (vegetable) vegetable->object().Destroy();
    Gulp();
  });
}

void CompanionHatching::Gulp() {
  ++arrived_;
  AnimationsController& machine = *machineAnimController;
  // A vegetable that arrives during a gulp is counted but doesn't restart the motion. The loop
  // then runs until Cook puts its next animation on the same track.
  for (const char* gulp : {"03collectFruit2", "03collectFruitLoop"})
    if (machine.IsAnimationPlaying(ACTION_TRACK, gulp)) return;
  machine.SetAnimation("03collectFruit2", ACTION_TRACK).SetOnComplete(*this, [this](auto&) {
    machineAnimController->SetAnimation("03collectFruitLoop", ACTION_TRACK).SetLoop();
  });
}

// In the bowl the egg stands behind the glass; in the cup it hangs before the machine, between its fingers.
void CompanionHatching::HoldEgg(bool inTheCup) {
  for (const auto& mask : suctionCupMasks)
    if (mask) mask->SetActive(inTheCup);
  eggHolder->SetBone(inTheCup ? "carried" : "egg");
  // Moves the holder to the new joint at once, instead of leaving the egg at the old one until the
  // follower's next update.
  eggHolder->UpdateNow();
  if (auto* group = eggHolder->Get<engine::SortingGroup>()) group->order = inTheCup ? IN_CUP_ORDER : IN_BOWL_ORDER;
}

// --- for the baskets --------------------------------------------------------------------------------

Egg* CompanionHatching::SpawnEgg(Object& parent, CompanionBreed breed) {
  Object* made = engine::Templates::Make(eggPrefab, &parent);
  // The result is null when nothing could be made or the template has no Egg; both callers test
  // for that.
  Egg* egg = made ? made->Get<Egg>() : nullptr;
  if (egg && egg->animController) egg->animController->SetSkin(Companion::SkinOf(breed));
  return egg;
}

bool CompanionHatching::IsBusy() const { return playingSequence_ || Basket::IsHatching(); }

// A basket whose egg is still being cooked has only its recipe and counts as empty here, so
// callers that start an egg must also ask IsBusy.
Basket* CompanionHatching::FirstEmptyBasket() const {
  for (const auto& basket : baskets)
    if (basket && !basket->HasEgg()) return basket.get();
  return nullptr;
}
void CompanionHatching::DisplayAllBasketsOccupied() {
  for (const auto& basket : baskets)
    if (basket) basket->ShowOccupied();
}

RecipeButton* CompanionHatching::FindButton(CompanionBreed breed) const {
  for (const auto& button : recipeButtons)
    if (button && button->recipe && button->recipe->Breed == breed) return button.get();
  return nullptr;
}
// More than a lookup: it also marks the button as hatching, so that a restored egg's recipe is
// shown as under way. The result is empty when no button has this breed.
Table<RecipeInfoSO> CompanionHatching::GetRecipeInfoSO(CompanionBreed breed) {
  RecipeButton* button = FindButton(breed);
  if (!button) return {};
  button->SetHatching();
  return button->recipe;
}

void CompanionHatching::SetHatched(const RecipeInfoSO& recipe) {
  if (RecipeButton* button = FindButton(recipe.Breed)) button->SetHatched();
  const std::string family = Companion::FamilyOf(recipe.Breed);
  // Inactive companions have to be found too, since this is what wakes them. Only the first of the
  // same family is switched on, and Initialize follows once it is active.
  for (auto* one : engine::Scenes::Active().GetAll<Companion::SanctuaryCompanionController>(true)) {
    if (Companion::FamilyOf(one->breed) != family) continue;
    one->object().SetActive(true);
    one->Initialize();
    break;
  }
  if (!companionsDressupCategory || !companionsDressupCategory->IsCategoryOpen()) return;
  companionsDressupCategory->SetCategoryActiveState(false);  // so that its list shows the new one
  companionsDressupCategory->SetCategoryActiveState(true);
}

}  // namespace Sanctuary
