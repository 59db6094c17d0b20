/*
 * Declares the interface's parts, which are filled in from content, and the calls through which a
 * pet drives them. Timers and need bubble are fed from outside through UpdateTimer and
 * UpdateNeedTag; the module holds only what it shows, where it rests and what a tap does. Much of
 * the code checks a part before using it, so an interface may lack some of them. Skipping takes
 * two calls, one that opens the panel and one that binds its button to the pet last seen by
 * UpdateTimer.
 */
#pragma once
// PetUiModule: the small interface that floats above a room pet: the bubble of its need, the timers of egg and sleep, the buttons
// that hatch, grow and wake it, and the speech bubble when two pets meet. The pet decides when each shows.

#include "game/pets/pet_types.h"

class PetBehaviour;
namespace Pet {
class PetNeed;
class RoomPetBehaviour;
}  // namespace Pet

class PetUiModule : public Component {
 public:
  static constexpr float UI_ADJUSTMENT_SPEED = 0.5f;
  // In coins, the same for egg and sleep, however much time the skip takes off.
  static constexpr int SKIP_PRICE = 50;

  // One entry for each species: the search stops at the first match, so a second entry for the
  // same species would not be used.
  struct SpeciesConversationImageList {
    PetTypes::Species species = PetTypes::Species::dog;
    std::vector<Asset<Sprite>> conversationImages;
    FIELDS(species, conversationImages)
  };

  // The pet this interface belongs to, for its breed, skin, species and tutorial state. The
  // timers' pet comes separately, with each UpdateTimer call.
  Ref<PetBehaviour> petBehaviour;
  Ref<Text> hatchTimer, sleepTimer, hatchPanelTimer, hatchPanelTimerAfter, sleepPanelTimer;
  std::vector<SpeciesConversationImageList> conversationImagesBySpecies;
  std::vector<Asset<Sprite>> emojis;
  Ref<Object> needTagHolder, conversationBubble;
  Ref<Image> conversationTag;
  Ref<Object> hatchTimerObject, sleepTimerObject;
  // hatchPuppy and hatchCradleAfter are alternatives: the first shows when the offered skip would
  // finish the hatching, the second when time would remain.
  Ref<Object> skipSleepTimePanel, skipHatchTimePanel, hatchPuppy, hatchCradleAfter;
  Ref<Object> hatchButton, transitionButton, wakeUpButton;
  std::vector<Ref<engine::InterfaceSkeleton>> cradles;
  Ref<engine::InterfaceSkeleton> skipSleepSleepingPet, skipSleepAwakePet;
  Ref<Image> hatchTimerBar, sleepTimerBar, hatchPanelTimerBar, hatchPanelTimerAfterBar, sleepPanelTimerBar;
  Ref<Image> needTagIcon, wakeUpButtonIcon;
  Ref<Button> sleepTimerAdButton, hatchSkipTimeButton, sleepSkipTimeButton;
  FIELDS(petBehaviour, hatchTimer, sleepTimer, hatchPanelTimer, hatchPanelTimerAfter, sleepPanelTimer, conversationImagesBySpecies, emojis,
         needTagHolder, conversationBubble, conversationTag, hatchTimerObject, sleepTimerObject, skipSleepTimePanel, skipHatchTimePanel,
         hatchPuppy, hatchCradleAfter, hatchButton, transitionButton, wakeUpButton, cradles, skipSleepSleepingPet, skipSleepAwakePet,
         hatchTimerBar, sleepTimerBar, hatchPanelTimerBar, hatchPanelTimerAfterBar, sleepPanelTimerBar, needTagIcon, wakeUpButtonIcon,
         sleepTimerAdButton, hatchSkipTimeButton, sleepSkipTimeButton)

  static inline Ref<Pet::RoomPetBehaviour> selectedPet;  // whose skip panel was opened last

  // Has to run before anything is placed, as it reads the rest place from the object.
  void OnCreated() override;

  // --- place ------------------------------------------------------------------------------------
  void AdjustPosition(Vec2 adjustment);  // slides away from its rest place, so that neighbours don't overlap
  void AdjustToInitialPosition() { AdjustPosition({0, 0}); }
  void ResetPosition();
  // The height is absolute, not a step: 0 takes the rise back. Hat and face are kept apart, so
  // their heights add up.
  void SetHeadroom(float height) { Raise(forHat_, height); }     // for a hat
  void SetFaceHeight(float height) { Raise(forFace_, height); }  // over a newborn's
  void OffsetZPosition(float zOffset);
  void ResetZPosition() { OffsetZPosition(0); }

  // --- timers -----------------------------------------------------------------------------------
  void UpdateTimer(float remainingStateTime, Pet::RoomPetBehaviour& pet);
  static std::string TimeText(float seconds);  // 04:07, 01:05:09
  bool IsSleepTimerActive() const;
  // An empty text makes the next sleep timer update write it anew.
  void ClearRemainingStateTimeText() { remTimeText_.clear(); }
  void OpenSkipHatchPanel();
  void OpenSkipSleepPanel();
  // Takes seconds. Call it after UpdateTimer, which tells the module whose time is sold.
  void AddHatchTimeButtonListener(float reduceValue);
  void AddSleepTimeButtonListener(float reduceValue);

  // --- buttons ----------------------------------------------------------------------------------
  void EnableWakeUpButton();
  void DisableWakeUpButton();
  bool WakeUpButtonEnabled() const;
  void EnableHatchButton();
  void PressHatchButton();  // the egg itself was tapped
  void DisableHatchButton();
  void EnableTransitionButton();
  void DisableTransitionButton();
  bool IsTransitionButtonActive() const;

  // --- bubbles ----------------------------------------------------------------------------------
  void UpdateNeedTag(const Pet::PetNeed& currentNeed, std::function<void()> tagEvent);
  void OnNeedTagPressed();  // bound to the bubble
  bool NeedTagIsActive() const;
  void DisableNeedTagHolder();
  // UpdateNeedTag doesn't ask this itself, so its caller has to.
  bool CanShowNeedsBubble() const { return !IsTransitionButtonActive() && !conversationHappening_; }
  void EnableConversation();
  void EnableEmojis();
  // Ends both kinds of speech; until it is called, CanShowNeedsBubble stays false.
  void DisableConversation();

 private:
  void ShowHatchTimer(float remaining, Pet::RoomPetBehaviour& pet);
  void ShowSleepTimer(float remaining, Pet::RoomPetBehaviour& pet);
  void Raise(float& part, float height);
  void ScaleBubble(float to);
  void SellSkip(const Ref<Button>& button, const Ref<Object>& panel, std::function<void(Pet::RoomPetBehaviour&)> skip);

  bool conversationHappening_ = false;
  int repositionTweenIdX_ = 0, repositionTweenIdY_ = 0;
  // Seconds the offered skip takes off; 0 until a listener is added.
  float hatchTimeReduceValue_ = 0;
  std::string remTimeText_;
  int shownSeconds_ = -1;
  Ref<Pet::RoomPetBehaviour> correspondingPet_;
  // The rest place, with the heights for hat and face already in it.
  Vec3 initialLocalPos_{0, 0, 0};
  // Raise needs the old value to add only the difference.
  float forHat_ = 0, forFace_ = 0;  // how much higher it hangs
  // Stays when the bubble is hidden, until the next one replaces it.
  std::function<void()> tagEvent_;
};
