/*
 * Gathers the running skeletons when enabled, reads the tracks of the chosen one in each frame and
 * copies what plays into rows that only show it.
 */
#pragma once
// SkeletonAnimsDisplayCanvasController: what plays on the tracks of any skeleton of the scene, in the world or on the screen.

#include "tools/performance/test_panel.h"

// A row of the list.
class SkeletonAnimsTrackDisplay : public Component {
 public:
  Ref<engine::Text> trackText, percentText, loopingText, alphaText, animationNameText;
  FIELDS(NEEDED(trackText), NEEDED(percentText), NEEDED(loopingText), NEEDED(alphaText), NEEDED(animationNameText))
  void SetTrackState(bool shown) { object().SetActive(shown); }
  void UpdateTrackText(int trackIndex, float percent, bool looping, float alpha, const std::string& animationName);
};

class SkeletonAnimsDisplayCanvasController : public Component {
 public:
  // One playing track as it stood in this frame. It is a copy, so the rows keep no hold on the
  // skeleton's own entries.
  struct ActiveAnimation {
    std::string name;
    int trackIndex = 0;
    float percentComplete = 0;
    bool loop = false;
    float alpha = 0;
  };
  FIELDS()

  void OnCreated() override;
  // A skeleton that appears later is missing from the choice until LoadSkeletons runs again.
  void OnEnabled() override { LoadSkeletons(); }
  void OnDisabled() override;
  void OnFrame() override { UpdateAnimationList(); }

  void LoadSkeletons();
  void IncreaseDepth() { SetDepth(maxDepth + 1); }
  void DecreaseDepth() { SetDepth(std::max(maxDepth - 1, 2)); }
  void SelectSkeletonObject(int index);  // those of the world come first

 private:
  void SetDepth(int depth);
  std::string GetObjectPath(const Object& object) const;
  void UpdateAnimationList();
  void UpdateAnimationsDisplay();
  void Fill(TestPanel::Page& page);

  std::vector<Ref<engine::WorldSkeleton>> skeletonAnimations;
  std::vector<Ref<engine::InterfaceSkeleton>> skeletonGraphics;
  // World skeletons first, then those of the interface, in step with the two lists above.
  std::vector<std::string> paths;  // of both
  Ref<engine::WorldSkeleton> selectedSkeletonAnimation;
  Ref<engine::InterfaceSkeleton> selectedSkeletonGraphic;
  std::vector<ActiveAnimation> currentAnimations;
  std::vector<Ref<SkeletonAnimsTrackDisplay>> animsTrackDisplays;
  // maxDepth counts the names in a path, the object's own included. selectedIndex runs over both
  // lists, and -1 means none.
  int maxDepth = 2, selectedIndex = -1;
};
