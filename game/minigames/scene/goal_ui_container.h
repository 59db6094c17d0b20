#pragma once
// GoalUIContainer: one goal on the sign: a food and how many of it are still wanted. It counts down, and is ticked off when it is met.

#include "game/core/panels/popup.h"

class GoalUIContainer : public Component {
 public:
  static constexpr float SCORE_CHANGE_DURATION = 0.5f, ANIM_DURATION = 0.4f;

  Ref<Image> thumbnail;
  Ref<Object> checkmark, amountObject;
  Ref<Text> goalAmountText;
  Ref<Object> outline;
  TemplateName particles;
  FIELDS(thumbnail, checkmark, amountObject, goalAmountText, outline, particles)

  void PrepareForLevel();
  void SetThumbnailSprite(const Asset<Sprite>& sprite);
  void SetAmountText(int amount);
  void GoalCompleted();
  void DisableOutline();
  Asset<Sprite> GetGoalSprite() const { return thumbnail ? thumbnail->sprite : Asset<Sprite>(); }
  bool IsCompleted() const { return goalCompleted_; }

 private:
  void PulsateThumbnailOnce(std::function<void()> then = {});
  void FadeThumbnailOut();
  int previousGoalAmount_ = 0;
  bool goalCompleted_ = false;
  int countTween_ = 0;
};
