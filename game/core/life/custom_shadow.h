#pragma once
// CustomShadow: the blob under a thing. It stays on the floor while the thing is lifted, and gets fainter the
// higher it is.

#include "game/core/words.h"

class CustomShadow : public Component {
 public:
  Ref<Object> parentTransform;  // what casts it
  bool followParent = true;
  float alphaModifier = 1, minAlpha = 0, maxAlpha = 1;
  Vec3 offset{0, 0, 0}, shelfOffset{0, 0, 0};
  std::vector<Ref<SpriteRenderer>> optionalExtraRenderers;
  FIELDS(parentTransform, followParent, alphaModifier, minAlpha, maxAlpha, offset, shelfOffset, optionalExtraRenderers)

  void OnCreated() override;
  void OnLateFrame() override;
  void FadeOut(float duration);
  void SetShadowActiveState(bool value);
  void OnEnterShelf() { isInShelf_ = true; }
  void OnExitShelf() { isInShelf_ = false; }
  void ApplyOffsets(Vec3 floor, Vec3 shelf) { offset = floor, shelfOffset = shelf; }
  void SetFollowParent(bool value) { followParent = value; }

 private:
  Ref<SpriteRenderer> sr_;
  Color shadowColor_;
  bool isInShelf_ = false, fadeOut_ = false;
};
