#pragma once
// The tray with the ripe vegetables: a counter for each kind. What is harvested flies there from its bed; what the machine cooks leaves from
// there. Each counter also tells the recipes that need its vegetable how many there are.

#include "game/core/mono_singleton.h"
#include "game/sanctuary/garden/plants.h"

// One on its way through the air, over the garden.
class Vegetable : public Component {
 public:
  Ref<Image> visual;
  PlantEnum fruit = PlantEnum::None;
  FIELDS(visual, fruit)
  void SetVegetable(PlantEnum plant, const Asset<Sprite>& sprite);
  PlantEnum GetVegetableType() const { return fruit; }
  void SetAlpha(float alpha);
};

class VegetableDisplay : public Component {
 public:
  static constexpr int MAX_SCALE_TIMES = 2;

  PlantEnum vegetableType = PlantEnum::None;
  Ref<Image> visual;
  Ref<Text> amount;
  float duration = 0.55f;  // of one pulse
  float scaleRatio = 1.3f;
  FIELDS(vegetableType, visual, amount, duration, scaleRatio)

  void OnCreated() override;
  void UpdateAmount(int count);
  void ScaleVegetableVisual();
  void VisualizeNotEnough(int counter = 0);  // from this pulse on
  bool IsType(PlantEnum plant) const { return vegetableType == plant; }
  PlantEnum GetPlantType() const { return vegetableType; }

 private:
  void Redden(Color to, std::function<void()> then);
  Vec3 initialScale_{1, 1, 1};
  Color initialColor_;
};

namespace Sanctuary {

class RecipeButton;

class VegetableDisplayController : public MonoSingleton<VegetableDisplayController> {
 public:
  static constexpr const char *SPAWN_VEGETABLE_SOUND = "VQ-coins-appear", *VEGETABLE_START_MOVE_SOUND = "VQ-coins-click";

  struct ScrollView {  // a counter, and the recipes that need what it counts
    Ref<VegetableDisplay> display;
    std::vector<Ref<RecipeButton>> recipesButtonsList;
    FIELDS(display, recipesButtonsList)
  };
  struct VegetableSpriteRef {
    Asset<Sprite> sprite;
    PlantEnum type = PlantEnum::None;
    FIELDS(sprite, type)
  };
  std::vector<ScrollView> vegetableDisplayList;
  TemplateName vegetablePrefab;
  float animDuration = 0.9f;  // of a flight
  Curve curve;                // sideways on the way, in pixels of the layout
  Ref<Object> spawnTransform;
  Ref<Camera> mainCamera;
  Ref<AudioSource> audioSource;
  std::vector<VegetableSpriteRef> vegetableSpritesRef;
  FIELDS(vegetableDisplayList, NEEDED(vegetablePrefab), animDuration, curve, spawnTransform, mainCamera, audioSource, vegetableSpritesRef)

  void OnCreated() override;
  void OnFirstRun() override { UpdateVegetableAmounts(); }

  void UpdateVegetableAmounts();
  void SpawnVegetable(Vec3 position, PlantEnum plant);  // ripe, from its bed
  void OnVegetableGain(PlantEnum plant, int amount);    // the counter shows this many from now on
  void OnVegetableDisplayClick();                       // a tap on the tray
  Object* GetVegetableDisplayTransform(PlantEnum plant) const;
  // A vegetable over the interface; none without a template.
  Vegetable* MakeVegetable(const std::string& prefab, Object* parent, PlantEnum plant, Vec3 place) const;

 private:
  const ScrollView* Find(PlantEnum plant) const;
};

}  // namespace Sanctuary
