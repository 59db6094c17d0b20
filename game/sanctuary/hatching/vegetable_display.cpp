/*
 * Shows the stock of vegetables without changing it: counts are read from SanctuaryDataController
 * and passed to the counters and to the recipes listed under them. A harvest comes in through a
 * GardenNeighbours hook, flies from its bed's place on the screen to the counter, and on landing
 * makes the counter pulse and show the new number. If the flight can't be made, the number is
 * updated at once. A tap on the tray moves the camera to the machine or the seed shop and opens
 * its panel.
 */
#include "game/sanctuary/hatching/vegetable_display.h"

#include "game/core/log.h"
#include "game/core/sound/sounds_controller.h"
#include "game/core/view/camera_movement_controller.h"
#include "game/sanctuary/garden/garden_neighbours.h"
#include "game/sanctuary/garden/gathering.h"
#include "game/sanctuary/garden/sanctuary_data.h"
#include "game/sanctuary/hatching/companion_hatching.h"
#include "game/sanctuary/hatching/recipe_button.h"

REGISTER_COMPONENT(Vegetable);
REGISTER_COMPONENT(VegetableDisplay);

// --- a vegetable ----------------------------------------------------------------------------------

void Vegetable::SetVegetable(PlantEnum plant, const Asset<Sprite>& sprite) {
  fruit = plant;
  if (visual) visual->sprite = sprite;
}
void Vegetable::SetAlpha(float alpha) {
  if (visual) visual->color.a = alpha;
}

// --- a counter ------------------------------------------------------------------------------------

void VegetableDisplay::OnCreated() {
  initialScale_ = object().LocalScale();
  if (amount) initialColor_ = amount->color;
}

void VegetableDisplay::UpdateAmount(int count) {
  if (amount) amount->text = std::to_string(count);
}

// Both halves aim at multiples of the scale kept in OnCreated, not of the current one, so a pulse
// that interrupts another can't make the counter grow step by step. With the defaults it swells to
// 1.3 times its size in 0.275 seconds and shrinks back in as many.
void VegetableDisplay::ScaleVegetableVisual() {
  Tweens::Cancel(object());
  if (amount) amount->color = initialColor_;
  Tweens::Scale(object(), initialScale_ * scaleRatio, duration / 2).SetEase(Ease::OutQuad).OnComplete([this] {
    Tweens::Scale(object(), initialScale_, duration / 2).SetEase(Ease::InOutQuad);
  });
}

void VegetableDisplay::VisualizeNotEnough(int counter) {
  // The counter is the number of pulses already done: from 0 there are two, from 1 there is one,
  // from 2 none.
  if (counter >= MAX_SCALE_TIMES || !amount) return;
  ScaleVegetableVisual();
  // The pulse has to come first, because it puts the initial colour back and Redden takes the
  // colour it finds as its start. The next round begins only when the text has faded back from
  // red.
  Redden({1, 0, 0, 1}, [this, counter] { Redden(initialColor_, [this, counter] { VisualizeNotEnough(counter + 1); }); });
}
void VegetableDisplay::Redden(Color to, std::function<void()> then) {
  // Kept once for the whole fade; reading the colour anew at each step would blend from an already
  // blended value.
  const Color from = amount->color;
  Tweens::Value(*this, 0.0f, 1.0f, duration / 2, [this, from, to](float part) {
    if (amount) amount->color = Lerp(from, to, part);
  }).OnComplete(std::move(then));
}

// --- the tray -------------------------------------------------------------------------------------

namespace Sanctuary {

REGISTER_COMPONENT(VegetableDisplayController)
    .Operation("UpdateVegetableAmounts", &VegetableDisplayController::UpdateVegetableAmounts)
    .Operation("OnVegetableDisplayClick", &VegetableDisplayController::OnVegetableDisplayClick);

void VegetableDisplayController::OnCreated() {
  if (!Claim()) return;
  GardenNeighbours::spawnVegetable.Answer(*this, [this](Vec3 from, PlantEnum plant) { SpawnVegetable(from, plant); });
  GardenNeighbours::updateVegetableAmounts.Answer(*this, [this] { UpdateVegetableAmounts(); });
}

const VegetableDisplayController::ScrollView* VegetableDisplayController::Find(PlantEnum plant) const {
  // The first counter of a kind wins. Entries without a display are passed over, so callers may
  // use the display of what they get without a check.
  for (const ScrollView& one : vegetableDisplayList)
    if (one.display && one.display->IsType(plant)) return &one;
  return nullptr;
}
Object* VegetableDisplayController::GetVegetableDisplayTransform(PlantEnum plant) const {
  const ScrollView* counter = Find(plant);
  return counter ? &counter->display->object() : nullptr;
}

// Brings everything up to date without a pulse, unlike OnVegetableGain. Recipes that are already
// taken ignore the amount they are given here.
void VegetableDisplayController::UpdateVegetableAmounts() {
  if (!SanctuaryDataController::instance) return;
  for (const ScrollView& one : vegetableDisplayList) {
    if (!one.display) continue;
    const int amount = SanctuaryDataController::instance->GetPlantsAmount(one.display->GetPlantType());
    one.display->UpdateAmount(amount);
    for (const auto& recipe : one.recipesButtonsList)
      if (recipe) recipe->SetUp(amount);
  }
}

// The amount is the new total, not what was added.
void VegetableDisplayController::OnVegetableGain(PlantEnum plant, int amount) {
  const ScrollView* counter = Find(plant);
  if (!counter) return;
  counter->display->ScaleVegetableVisual();
  counter->display->UpdateAmount(amount);
  for (const auto& recipe : counter->recipesButtonsList)
    if (recipe) recipe->SetUp(amount);
}

Vegetable* VegetableDisplayController::MakeVegetable(const std::string& prefab, Object* parent, PlantEnum plant, Vec3 place) const {
  Object* made = engine::Templates::Make(prefab, parent);
  Vegetable* vegetable = made ? made->Get<Vegetable>() : nullptr;
  if (!vegetable) return nullptr;
  made->SetPosition(place);
  const auto isOfPlant = [plant](const VegetableSpriteRef& one) { return one.type == plant; };
  const auto picture = std::find_if(vegetableSpritesRef.begin(), vegetableSpritesRef.end(), isOfPlant);
  // A missing picture is only logged: the vegetable is still returned and keeps the look of its
  // template.
  if (picture == vegetableSpritesRef.end()) Log::ErrorFormat(this, "{0} fruit sprite was not found", EnumName(plant));
  else vegetable->SetVegetable(plant, picture->sprite);
  return vegetable;
}

void VegetableDisplayController::SpawnVegetable(Vec3 position, PlantEnum plant) {
  auto* sounds = Sounds::SoundsController::instance.get();
  if (sounds) sounds->PlayOneShot(SPAWN_VEGETABLE_SOUND, audioSource.get());
  // The stock is read on landing, not at the start, so with several vegetables in the air each
  // landing shows the total of that moment.
  const auto arrive = [this, plant] {
    if (SanctuaryDataController::instance) OnVegetableGain(plant, SanctuaryDataController::instance->GetPlantsAmount(plant));
  };
  // The bed lies in the world and the flight runs over the interface, so the start is converted to
  // screen coordinates and its depth dropped.
  const Vec3 start = mainCamera ? Vec3(Vec2(mainCamera->WorldToScreen(position)), 0) : Vec3(0);
  Vegetable* vegetable = MakeVegetable(vegetablePrefab, spawnTransform.get(), plant, start);
  Ref<Object> counter = GetVegetableDisplayTransform(plant);
  if (!vegetable || !counter) return arrive();
  if (sounds) sounds->PlayOnce(VEGETABLE_START_MOVE_SOUND, false, audioSource.get());

  const float startScale = vegetable->object().LocalScale().x;
  Tweens::Value(*vegetable, 0.0f, 1.0f, animDuration, [this, vegetable, counter, start, startScale](float part) {
    // The counter's position is read at each step, so the flight still ends on it if the tray
    // moves meanwhile.
    const Vec3 end = counter ? counter->Position() : start;
    const float unit = spawnTransform ? spawnTransform->WorldScale().x : 1;
    // The curve is given in layout pixels and scaled to world units: a value of 40 under a world
    // scale of 0.5 shifts the vegetable by 20.
    vegetable->object().SetPosition(Lerp(start, end, Clamp01(part)) + Vec3(curve.At(part) * unit, 0, 0));
    vegetable->object().SetLocalScale(Vec3(Lerp(startScale, 1.0f, Clamp01(part))));
  }).OnComplete([arrive, vegetable] {
    arrive();
    vegetable->object().Destroy();
  });
}

void VegetableDisplayController::OnVegetableDisplayClick() {
  auto* machine = CompanionHatching::instance.get();
  auto* camera = CameraMovementController::instance.get();
  auto* shop = Gathering::instance.get();
  if (!machine || !shop || !camera) return;
  const auto distance = [&](const Component& thing) { return std::abs(thing.object().Position().x - camera->GetCurrentPosition().x); };
  // Full baskets answer for themselves.
  const bool goesToMachine = !machine->CheckIfAnyBasketEmpty() || distance(*shop) > distance(*machine);
  camera->UpdateHorizontalPosition((goesToMachine ? machine->object() : shop->object()).Position().x, 0.25f);
  if (goesToMachine) machine->OpenRecipePanel();
  else shop->OpenSeedShop();
}

}  // namespace Sanctuary
