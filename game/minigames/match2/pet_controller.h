#pragma once
// PetController: the dog beside the board. It wants food: now and then a bubble shows one that the level still asks for. Whatever is
// cleared flies into its bowl; when the wish comes true, or the bowl is full, it eats. A tap makes it bark, hearts fly, and its little
// friend joins in.

#include "game/core/mono_singleton.h"
#include "game/core/skeleton/animations_controller_ui.h"
#include "game/sanctuary/companions/minigame_companion_controller.h"

class GoalUIContainer;

namespace Match2 {

class PetController : public MonoSingleton<PetController> {
 public:
  static constexpr int MIN_FOOD_COUNT_BEFORE_EATING = 8, MOST_ITEMS_OF_A_FOOD = 7;
  static constexpr float MAX_VOLUME = 0.7f, BARK_START = 2;  // the bark begins late in its clip
  static constexpr const char *DEFAULT_PET_SKIN = "retrieverAdult", *DEFAULT_ANIM = "adult01idle2", *ON_CLICK_ANIM = "adult00idle4",
                              *WALK_ANIM = "adult01walk2", *BARK_SOUND = "VQ-dog-adult00idle4",
                              *EAT_SOUND = "VQ-dog-adult00careActivityEatSecond";

  Ref<AnimationsControllerUI> gameAreaPetSkeleton, gameWonPopupSkeleton;
  std::vector<Ref<engine::InterfaceSkeleton>> petSkeletonList;  // all that wear the skin of the pet that came along
  Ref<AudioSource> petAudioSource, gameWonAudioSource;
  TemplateName heartParticles, foodBubbleParticles, foodPrefab;
  float timeForBubble = 12, animDuration = 0.8f;
  Vec3 targetScale{0.7f, 0.7f, 1};
  Vec2 rotationRange{-50, 50}, offsetRange{-0.45f, 0.45f};
  Curve curve;                                               // how high food flies
  Ref<AnimationsControllerUI> bowl, bowlBack;                // its front and its back
  Ref<Object> bowlTarget, foodContainer, bowlFoodContainer;  // in the bowl food lies behind its front
  Ref<Object> petEatingContainer, petDefaultContainer;
  Ref<Object> foodBubble;
  Ref<Image> foodBubbleImage;
  Ref<Camera> gameCam;
  FIELDS(NEEDED(gameAreaPetSkeleton), gameWonPopupSkeleton, petSkeletonList, petAudioSource, gameWonAudioSource, heartParticles,
         foodBubbleParticles, NEEDED(foodPrefab), timeForBubble, animDuration, targetScale, rotationRange, offsetRange, curve, bowl,
         bowlBack, bowlTarget, NEEDED(foodContainer), bowlFoodContainer, petEatingContainer, petDefaultContainer, foodBubble,
         foodBubbleImage, gameCam)

  void OnFirstRun() override;
  void OnFrame() override;

  void OnNewLevel();
  void SpawnFoodToBowl(Vec3 spawnPos, const std::vector<Asset<Sprite>>& sprites, int tilesCleared);
  void OnPetClicked();
  void Cheer() { Bark(); }

  // --- the win screen -----------------------------------------------------------------------------
  void ResetWinScreenSkeleton();
  void PlayBarkingAnimOnWinScreen();

  // --- sound and the little friend ------------------------------------------------------------------
  void UnmuteSound();
  void GraduallyMuteSound(float duration);
  void SetCompanion(Companion::MinigameCompanionController& companion);
  void FadeCompanion(float value, float duration);

  int FoodInBowl() const { return static_cast<int>(foodInBowl_.size()); }

 private:
  AnimationsController* Friend() const { return companion_ ? companion_->object().GetInChildren<AnimationsController>() : nullptr; }
  void Bark();
  void AdvanceBubble();
  void EnableFoodBubble();
  void DisableFoodBubble();
  Asset<Sprite> GetActiveGoalSprite() const;
  bool IsFoodWanted(const Asset<Sprite>& food) const { return wantedFood_ && wantedFood_ == food; }
  Vec2 PosOffset(bool onlyHorizontal) const;
  void MoveBowl(const char* animation, bool loop = false);
  void Fly(Object& item, Vec2 from, Vec2 to, float delay, bool wanted);
  void Land(Object& item, bool wanted);
  void StartEating();
  void FinishEating();
  void ResetEatParams(bool fullyResetTimer);
  void MoveTo(const Ref<Object>& place, float seconds);

  bool isEating_ = false, shouldEat_ = false, wantedFoodEaten_ = false;
  int audioTweenId_ = 0;
  float bubbleTimer_ = 0;
  double lastClickTime_ = -10, lastFoodAddedTime_ = -10;
  Asset<Sprite> wantedFood_;
  std::vector<Ref<Object>> spawnedFood_, foodInBowl_;  // in the air; landed
  Ref<Companion::MinigameCompanionController> companion_;
};

}  // namespace Match2
