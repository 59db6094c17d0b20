#pragma once
// CatController: the chef, who is the pet that came along. It watches its food vanish, comes into the box to look for it, and makes the
// juice in the end. Its little friends, one at the juicer and one in the box, feel with it.

#include "game/core/mono_singleton.h"
#include "game/core/skeleton/animations_controller_ui.h"
#include "game/core/skeleton/skeleton_components.h"
#include "game/sanctuary/companions/minigame_companion_controller.h"

namespace FindMissingObjects {

class CatController : public MonoSingleton<CatController> {
 public:
  static constexpr const char *DEFAULT_ANIM = "adult00minigameChefIdle", *DEFAULT_PET_SKIN = "orangeCatAdult";

  Ref<AnimationsController> animControl;                        // at the juicer
  Ref<AnimationsControllerUI> animControlUI;                    // in the box
  std::vector<Ref<engine::InterfaceSkeleton>> petSkeletonList;  // beside the end screens
  Table<SkeletonSlotAttachment> outfit;
  Vec2 initialBoxPos{300, 0}, targetBoxPos{-226, 0};
  float moveSpeedInBox = 0.6f, friendsWayIn = 6;  // seconds; units from beyond the window's edge
  FIELDS(NEEDED(animControl), NEEDED(animControlUI), petSkeletonList, outfit, initialBoxPos, targetBoxPos, moveSpeedInBox, friendsWayIn)

  void OnFirstRun() override;
  void SetCompanion(Companion::MinigameCompanionController& companion);  // the first one stands at the juicer, the next one comes into the box

  void ShowInsideBox();
  void HideFromBox(float seconds);
  void ReactToCorrectClick();
  void ReactToWrongClick();
  void ReactToStolenItems();
  void PlayJuicerAnimation(float speed);  // times as fast as it is drawn
  void PlayGameWonAnimation();
  void Fade(float alpha);  // at the juicer; the game pauses or goes on
  void OnCatClicked();     // in the box

 private:
  void Dress(engine::SkeletonPlayer& cat, const std::string& skin);
  void React(const std::string& animation, const char* friendsMood);
  void Feel(const Ref<AnimationsController>& little, const std::string& mood);  // "": as always
  void MoveBoxFriend(bool in, float seconds);
  void Idle();
  bool reactingToSteal_ = false;
  Ref<AnimationsController> companion_, boxCompanion_;
  Ref<Companion::MinigameCompanionController> boxFriend_;  // whose animations boxCompanion_ plays
};

}  // namespace FindMissingObjects
