/*
 * Lists the skeletons that run in the scene and shows what plays on the tracks of a chosen one.
 * LoadSkeletons gathers them and refills the page, whose choice row hands an index to
 * SelectSkeletonObject. In each frame UpdateAnimationList then copies the state of the tracks into
 * currentAnimations, and UpdateAnimationsDisplay writes that copy into the rows that Fill has
 * made.
 */
#include "tools/performance/skeleton_anims.h"

#include "engine/scene/running.h"

// --- a row --------------------------------------------------------------------------------------

void SkeletonAnimsTrackDisplay::UpdateTrackText(int trackIndex, float percent, bool looping, float alpha,
                                                const std::string& animationName) {
  trackText->Set(std::to_string(trackIndex));
  percentText->Set(Format("{0:F0}", percent));
  loopingText->Set(looping ? "+" : "");
  alphaText->Set(Format("{0:F3}", alpha));
  animationNameText->Set(animationName);
}

// --- the skeletons ------------------------------------------------------------------------------

void SkeletonAnimsDisplayCanvasController::OnCreated() {
  TestPanel::PageOf(*this).FillWith([this](TestPanel::Page& page) { Fill(page); });
}

void SkeletonAnimsDisplayCanvasController::LoadSkeletons() {
  // All three lists are rebuilt in one go, world before interface, so that a place in paths also
  // tells which skeleton it belongs to.
  skeletonAnimations.clear(), skeletonGraphics.clear(), paths.clear();
  engine::EachRunning<engine::WorldSkeleton>([this](engine::WorldSkeleton& one) {
    skeletonAnimations.emplace_back(one);
    paths.push_back(GetObjectPath(one.object()));
  });
  engine::EachRunning<engine::InterfaceSkeleton>([this](engine::InterfaceSkeleton& one) {
    skeletonGraphics.emplace_back(one);
    paths.push_back(GetObjectPath(one.object()));
  });
  TestPanel::PageOf(*this).Refill();
}

std::string SkeletonAnimsDisplayCanvasController::GetObjectPath(const Object& object) const {
  std::string path;
  const Object* at = &object;
  // Climbs from the object towards the root, so the nearest name comes first. With maxDepth at 2,
  // Body under Pet under Map gives Body and Pet; a shorter chain simply ends at the root.
  for (int depth = 0; at && depth < maxDepth; ++depth, at = at->Parent()) path += at->Name() + "<b>\\</b>";
  return path;
}

void SkeletonAnimsDisplayCanvasController::SetDepth(int depth) {
  maxDepth = depth;
  LoadSkeletons();
}

// One of the world stays chosen beside one of the screen, and is the one that is shown.
void SkeletonAnimsDisplayCanvasController::SelectSkeletonObject(int index) {
  selectedIndex = index;
  // With three in the world and two on the screen, index 3 becomes place 0 of the second list.
  const int ofWorld = static_cast<int>(skeletonAnimations.size());
  if (index < ofWorld) selectedSkeletonAnimation = skeletonAnimations.at(index);
  else selectedSkeletonGraphic = skeletonGraphics.at(index - ofWorld);
}

// --- what plays ---------------------------------------------------------------------------------

void SkeletonAnimsDisplayCanvasController::UpdateAnimationList() {
  engine::SkeletonPlayer* shown = selectedSkeletonAnimation.get();
  if (!shown) shown = selectedSkeletonGraphic.get();
  if (!shown) return;
  currentAnimations.clear();
  // Tracks without an entry are left out, so tracks 0 and 3 land in rows 0 and 1 and have to carry
  // their own number. Half a second into an animation that ends at 2 gives 25 percent; an end of
  // zero gives 0 instead of a division by it.
  for (int track = 0; track < engine::AnimationState::kTracks; ++track)
    if (const engine::Entry entry = shown->State().Current(track))
      currentAnimations.push_back(
          {entry->name, track, entry->end > 0 ? entry->AnimationTime() / entry->end * 100 : 0, entry->loop, entry->alpha});
  UpdateAnimationsDisplay();
}

void SkeletonAnimsDisplayCanvasController::UpdateAnimationsDisplay() {
  for (std::size_t i = 0; i < animsTrackDisplays.size(); ++i) {
    if (!animsTrackDisplays[i]) continue;
    animsTrackDisplays[i]->SetTrackState(i < currentAnimations.size());
    if (i >= currentAnimations.size()) continue;
    const ActiveAnimation& one = currentAnimations[i];
    animsTrackDisplays[i]->UpdateTrackText(one.trackIndex, one.percentComplete, one.loop, one.alpha, one.name);
  }
}

void SkeletonAnimsDisplayCanvasController::OnDisabled() {
  selectedSkeletonAnimation = nullptr, selectedSkeletonGraphic = nullptr;
  selectedIndex = -1;
  // Emptied first, so that the update below hides the rows. UpdateAnimationList can't do that, as
  // it returns early when nothing is chosen.
  currentAnimations.clear();
  UpdateAnimationsDisplay();
}

void SkeletonAnimsDisplayCanvasController::Fill(TestPanel::Page& page) {
  std::vector<std::string> numbers;  // the panel is too narrow for a name beside them
  for (std::size_t i = 1; i <= paths.size(); ++i) numbers.push_back(Format("{0}/{1}", i, paths.size()));
  page.Choice(
      "Skeleton", numbers, [this] { return selectedIndex; }, [this](int index) { SelectSkeletonObject(index); });
  page.Text([this] {
    // As an unsigned number -1 is larger than any index in use, so one comparison covers both no
    // choice and an index past the end.
    const auto chosen = static_cast<std::size_t>(selectedIndex);
    return chosen < paths.size() ? paths[chosen] : "";
  });
  animsTrackDisplays.clear();
  for (int track = 0; track < engine::AnimationState::kTracks; ++track) {
    if (Object* row = engine::Templates::Make("performance/track", page.list.get()))
      animsTrackDisplays.emplace_back(row->Get<SkeletonAnimsTrackDisplay>());
  }
  page.Buttons({{"Shorter names", [this] { DecreaseDepth(); }, [this] { return maxDepth > 2; }, {}},
                {[this] { return Format("Longer names ({0})", maxDepth); }, [this] { IncreaseDepth(); }}});
  // The new rows are put right at once: with nothing chosen, no later frame would hide them.
  UpdateAnimationsDisplay();
}

REGISTER_COMPONENT(SkeletonAnimsTrackDisplay);
REGISTER_COMPONENT(SkeletonAnimsDisplayCanvasController);
