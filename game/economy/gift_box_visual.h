#pragma once
// GiftBoxVisual: how a wrapped gift looks: a box put together from a shape, a paper, a bow and a colour, in any proportions. It can
// hardly wait to be opened. Everything wrapped in the rooms is drawn by it, whether a level's gift or a box on the floor.

#include "game/core/skeleton/animations_controller.h"

class GiftItem;

// The look that a floor box keeps from one visit to the next.
struct GiftBoxVisualPattern {
  std::string pattern, bow, color;
  FIELDS(pattern, bow, color)
};

// Shapes, papers, bows and colours are skins of the box.
struct GiftBoxSkin {
  static constexpr const char* kWord = "gift box skin";
  static bool Exists(const std::string& name);
};
using GiftBoxSkinName = engine::NameOf<GiftBoxSkin>;

// What a box consists of, in its template.
class GiftBoxContainerReferences : public Component {
 public:
  Ref<AnimationsController> animControl;
  TemplateName particlesPrefab;  // the burst, with GiftOpenParticles
  Ref<Object> particlesParent;
  Ref<Object> container;         // is scaled and moved
  Ref<Collider> boundsCollider;  // where a finger or a carried pet touches it
  FIELDS(NEEDED(animControl), particlesPrefab, particlesParent, NEEDED(container), boundsCollider)
};

class GiftBoxVisual : public Component {
 public:
  static constexpr float BOUNDS_DEFAULT_SIZE = 1.4f, BOUNDS_DEFAULT_SIZE_Z = 0.1f;

  GiftBoxSkinName shapeSkin = "shapeCube", patternSkin = "patternDots", bowSkin = "bowBig";
  GiftBoxSkinName ribbonSkin;  // only on a flat box
  GiftBoxSkinName colorAnim = "colorPreset1";
  float tallAlpha = 0, shortAlpha = 0, slimAlpha = 0, wideAlpha = 0;  // 0..1, how much of each
  float size = 1, yOffset = 0, xOffset = 0;
  float xBoundsPosOffset = 0, yBoundsPosOffset = 0;  // of the place where it is touched
  float yBoundsSizeOffset = 0, xBoundsSizeOffset = 0, zBoundsSizeOffset = 0;
  bool destroyParentAfterUnbox = false;
  bool showHintArrows = true;
  bool autoSpawnGiftContainer = false;
  bool overrideShapeToEgg = false;  // during Easter
  TemplateName giftContainerPrefab = "gifts/box";
  Ref<Object> rootTransform;  // where the arrows point
  Ref<GiftItem> giftItem;     // that it wraps; floor boxes wrap none
  FIELDS(shapeSkin, patternSkin, bowSkin, ribbonSkin, colorAnim, tallAlpha, shortAlpha, slimAlpha, wideAlpha, size, yOffset, xOffset,
         xBoundsPosOffset, yBoundsPosOffset, yBoundsSizeOffset, xBoundsSizeOffset, zBoundsSizeOffset, destroyParentAfterUnbox,
         showHintArrows, autoSpawnGiftContainer, overrideShapeToEgg, giftContainerPrefab, rootTransform, giftItem)

  void OnCreated() override;
  void OnEnabled() override;  // decor mode shows it again
  void OnDisabled() override { RemoveFromArrowHint(); }

  void SpawnGiftContainer();
  void InitializeGiftBox();
  void ApplyPattern(const GiftBoxVisualPattern& pattern);
  GiftBoxVisualPattern RandomizePattern();

  void StartIdleAnimations();
  void PlayClickAnimation();
  void PlayExplosionAnimation(bool autoReveal, bool playSound);
  void AssignToArrowHint();
  bool WasSpawned() const { return static_cast<bool>(containerRefs_); }

 private:
  void ApplySkins();
  void ApplyDimensions();
  void ApplyOffsets();
  void RemoveFromArrowHint();
  std::string GetShapeSkin(const engine::SkeletonData& skeleton) const;

  Ref<GiftBoxContainerReferences> containerRefs_;
  bool wantsArrow_ = false, assignedToArrowHint_ = false, opened_ = false;
};

// The burst. When its last piece has fallen, the box goes.
class GiftOpenParticles : public Component {
 public:
  Ref<engine::Particles> particles;
  FIELDS(particles)
  void Initialize(Object& box, bool destroyParentOnFinish, bool calledViaButton);
  void OnFrame() override;

 private:
  Ref<Object> giftBoxVisual_;
  bool destroyParentOnFinish_ = false, calledViaButton_ = false;
};

// Opens a level's gift when a pet is carried into it.
class GiftUnboxTrigger : public Component {
 public:
  FIELDS()
  void SetGiftItem(GiftItem& gift);
  void OnTriggerEnter(Collider& other) override;

 private:
  Ref<GiftItem> giftItem_;
};
