#pragma once
// Small components that let skeletons and sprites animate without code of their own.

#include "game/core/skeleton/animations_controller.h"

// Plays an animation when the object starts.
class AnimationPlayerOnStart : public Component {
 public:
  std::string animName;
  int trackIndex = 0;
  bool loop = true;
  FIELDS(animName, trackIndex, loop)
  void OnFirstRun() override;
};

// Plays a numbered series over and over: idle1, idle2, idle3, idle1 ...
class AnimationsLooper : public Component {
 public:
  std::string animationName;
  int track = 0;
  Vec2 range{1, 1};  // first and last number
  FIELDS(animationName, track, range)
  void OnFirstRun() override;
  void PlayNextAnimation();

 private:
  int animationIndex_ = 0;
};

// Plays an animation again and again with random pauses.
class PeriodicAnimationPlayer : public Component {
 public:
  std::string animName;
  int trackIndex = 0;
  bool queueNewAnimAfterInterrupt = true;
  Vec2 delayPeriodRange{1, 3};
  FIELDS(animName, trackIndex, queueNewAnimAfterInterrupt, delayPeriodRange)
  void OnFirstRun() override { PlayAnimation(); }
  void PlayAnimation();
};

// Answers a tap with animations.
class ClickAnimationPlayer : public Component {
 public:
  struct ClickAnim {
    std::string animName = "click";
    int trackIndex = 1;
    bool waitToFinish = false;
    FIELDS(animName, trackIndex, waitToFinish)
  };
  std::vector<ClickAnim> clickAnims{{}};
  FIELDS(clickAnims)
  void OnPointerClick(PointerEvent&) override;
};

// Keeps a skeleton in one colour.
class SkeletonColorSetter : public Component {
 public:
  Color color;
  FIELDS(color)
  void OnEnabled() override { skeletonAnim_ = Get<engine::WorldSkeleton>(); }
  void OnFrame() override {
    if (skeletonAnim_) skeletonAnim_->Pose().color = color;
  }

 private:
  Ref<engine::WorldSkeleton> skeletonAnim_;
};

// Gives parts of a skeleton that are drawn by themselves their place among the rest.
// For several at once; one says it itself.
class SkeletonPartsSortingLayerSetter : public Component {
 public:
  std::vector<Ref<engine::SkeletonParts>> skeletonParts;
  engine::SortingLayer sortingLayerName;
  int sortingOrder = 0;
  FIELDS(skeletonParts, sortingLayerName, sortingOrder)
  void OnEnabled() override;
};

// Shows a whole thing pale, all its layers as one picture: what the player cannot have yet.
class SkeletonRenderTextureColorChange : public Component {
 public:
  FIELDS()
  void OnDisabled() override { DisableRenderQuad(); }
  void RenderToTexture(Color color);
  void DisableRenderQuad() { RenderToTexture({0, 0, 0, 0}); }
};

// A picture that changes frame by frame, then hides.
// For drawn films: puffs and sparks are finer as Particles.
class SpriteSheetAnimation : public Component {
 public:
  float framesPerSecond = 30;
  bool fpsDependant = true;  // skips pictures when the game runs slower
  std::vector<Asset<Sprite>> sprites;
  FIELDS(framesPerSecond, fpsDependant, sprites)
  bool DestroyAfterFinish = false, IsAnimating = false;
  void OnCreated() override;
  void PlayAnimation();
  void StopAnimation();
  void CalculateDelay() { delay_ = 1 / framesPerSecond; }

 private:
  void ShowFrame();
  void Finish();
  int index_ = 0;
  float delay_ = 0;
  bool lastSpriteShown_ = false;
};

// Clothes and the like: sprites that take the place of a skin's pictures.
struct SkeletonAttachmentInfo {
  Asset<Sprite> sprite;      // none: the slot shows nothing (hair under a hat)
  std::string skinSlotName;  // the slot whose picture the sprite replaces
  FIELDS(sprite, skinSlotName)
};
struct SkeletonSlotAttachment {
  std::string skeletonSkinTemplateName;  // the skin with the placeholders
  Asset<Sprite> thumbnail;
  std::vector<SkeletonAttachmentInfo> attachments;
  FIELDS(skeletonSkinTemplateName, thumbnail, attachments)
  std::shared_ptr<const engine::SkinData> GetAttachedSkin(const engine::SkeletonData& skeleton) const;
  const Asset<Sprite>& GetThumbnail() const;
};
