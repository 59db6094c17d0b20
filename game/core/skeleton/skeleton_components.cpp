/*
 * Holds the behaviour of small components that start animations by themselves or on a tap, and of
 * helpers for sorting, paleness, sprite sheets and skins. The skeleton players find the
 * AnimationsController on their own object and do nothing without one. Repetition comes from
 * callbacks: a completed animation or an elapsed delay calls the method that starts the next step.
 * The registrations also check the configured animation names, so a misspelt one is noticed there.
 */
#include "game/core/skeleton/skeleton_components.h"

#include "game/core/session/taps.h"
#include "game/core/sound/haptic_feedback_controller.h"

REGISTER_COMPONENT(AnimationPlayerOnStart).Check([](auto& player, auto& context) {
  engine::CheckAnimation(player, player.animName, context);
});
REGISTER_COMPONENT(AnimationsLooper).Check([](auto& looper, auto& context) {
  for (int i = static_cast<int>(looper.range.x); i <= static_cast<int>(looper.range.y); ++i)
    engine::CheckAnimation(looper, looper.animationName + std::to_string(i), context);
});
REGISTER_COMPONENT(PeriodicAnimationPlayer)
    .Operation("PlayAnimation", &PeriodicAnimationPlayer::PlayAnimation)
    .Check([](auto& player, auto& context) { engine::CheckAnimation(player, player.animName, context); });
REGISTER_COMPONENT(ClickAnimationPlayer).Check([](auto& player, auto& context) {
  for (const auto& click : player.clickAnims) engine::CheckAnimation(player, click.animName, context);
});
REGISTER_COMPONENT(SkeletonColorSetter);
REGISTER_COMPONENT(SkeletonPartsSortingLayerSetter);
REGISTER_COMPONENT(SkeletonRenderTextureColorChange);
REGISTER_COMPONENT(SpriteSheetAnimation)
    .Operation("PlayAnimation", &SpriteSheetAnimation::PlayAnimation)
    .Operation("StopAnimation", &SpriteSheetAnimation::StopAnimation);

void AnimationPlayerOnStart::OnFirstRun() {
  if (auto* control = Get<AnimationsController>()) control->SetAnimation(animName, trackIndex).SetLoop(loop);
}

void AnimationsLooper::OnFirstRun() {
  // One below the first number, because PlayNextAnimation counts up before it plays.
  animationIndex_ = static_cast<int>(range.x) - 1;
  PlayNextAnimation();
}
void AnimationsLooper::PlayNextAnimation() {
  // With a range of 1 to 3 the index runs 0, 1, 2, 3, then 4 is past the end and becomes 1.
  if (++animationIndex_ > static_cast<int>(range.y)) animationIndex_ = static_cast<int>(range.x);
  if (auto* control = Get<AnimationsController>())
    control->SetAnimation(animationName + std::to_string(animationIndex_), track).SetOnComplete(*this, [this](auto&) {
      PlayNextAnimation();
    });
}

// Exactly one follow-up per play: after completion, or after an interruption.
void PeriodicAnimationPlayer::PlayAnimation() {
  // The pause comes before the first play too. With the default range it lasts between 1 and 3
  // seconds and is drawn anew for each round.
  Tweens::Call(*this, Random::Range(delayPeriodRange.x, delayPeriodRange.y), [this] {
    auto* control = Get<AnimationsController>();
    if (!control) return;
    control->SetAnimation(animName, trackIndex)
        .SetOnComplete(*this,
                       [this, control](auto&) {
                         if (trackIndex > 0) control->SetEmptyAnimation(trackIndex);  // its last pose would lie over what goes on below
                         PlayAnimation();
                       })
        .SetOnInterrupt(*this, [this](auto&) {
          // With the flag off, an interruption ends the series until PlayAnimation is called from
          // outside.
          if (queueNewAnimAfterInterrupt) PlayAnimation();
        });
  });
}

void ClickAnimationPlayer::OnPointerClick(PointerEvent&) {
  auto* control = Get<AnimationsController>();
  if (!control || !TapsAreHeard()) return;
  HapticFeedbackController::Pulse(HapticDuration::Light);
  for (const ClickAnim& click : clickAnims) {
    const int track = click.trackIndex;
    // Lets a running animation finish. Completion empties the track, so the name no longer matches
    // and the next tap is answered.
    if (click.waitToFinish && control->GetCurrentAnimationName(track) == click.animName) continue;
    // Emptying first makes a tap restart its animation; setting one that is still playing would
    // change nothing.
    control->SetEmptyAnimation(track);
    control->SetAnimation(click.animName, track).SetOnComplete(*this, [control, track](auto&) { control->SetEmptyAnimation(track); });
  }
}

void SkeletonPartsSortingLayerSetter::OnEnabled() {
  for (const auto& part : skeletonParts)
    if (part) part->SetSorting(sortingLayerName, sortingOrder);
}

// What is drawn in several layers turns pale as a whole, or they would show through each other.
void SkeletonRenderTextureColorChange::RenderToTexture(Color color) {
  // A group takes only the alpha, and zero stands for fully visible: 0.5 gives 0.5, while the
  // all-zero colour from DisableRenderQuad gives 1.
  if (auto* whole = object().GetInParents<engine::PictureGroup>()) whole->alpha = color.a > 0 ? color.a : 1;
  else if (auto* skeleton = Get<engine::WorldSkeleton>()) skeleton->flat = color;
}

// --- sprite sheets ------------------------------------------------------------------------------

void SpriteSheetAnimation::OnCreated() {
  // The delay is worked out here once; code that changes framesPerSecond later has to call
  // CalculateDelay.
  CalculateDelay();
  if (!IsAnimating) object().SetActive(false);
}

void SpriteSheetAnimation::PlayAnimation() {
  if (sprites.empty()) return engine::Log::Error(Name() + " cannot play animation with 0 sprites", Name());
  // Set before the object is activated, because OnCreated hides an object that is not animating.
  IsAnimating = true;
  object().SetActive(true);
  index_ = 0;
  lastSpriteShown_ = false;
  // Drops the step still pending from an earlier play, or two chains would advance the same index.
  Tweens::Cancel(object());
  ShowFrame();
}

void SpriteSheetAnimation::ShowFrame() {
  const int last = static_cast<int>(sprites.size()) - 1;
  // Clamping makes sure the last picture is shown, even when skipping jumps past it, and it stays
  // for one full delay before Finish.
  if (index_ >= last) index_ = last, lastSpriteShown_ = true;
  const Asset<Sprite>& picture = sprites[static_cast<std::size_t>(index_)];
  if (auto* renderer = Get<SpriteRenderer>()) renderer->sprite = picture;
  else if (auto* image = Get<Image>()) image->sprite = picture;
  // At 30 pictures a second and a frame of 0.07 seconds, 0.07 / 0.033 gives a step of 2, so six
  // sprites show as 0, 2, 4, 5. A fast frame gives 0, which is raised to 1 to keep moving.
  index_ += fpsDependant ? std::max(1, static_cast<int>(Time::Delta() / delay_)) : 1;
  Tweens::Call(*this, delay_, [this] { lastSpriteShown_ ? Finish() : ShowFrame(); });
}

void SpriteSheetAnimation::Finish() {
  IsAnimating = false;
  if (DestroyAfterFinish) object().Destroy();
  object().SetActive(false);
}
void SpriteSheetAnimation::StopAnimation() {
  Tweens::Cancel(object());
  object().SetActive(false);
}

// --- slot attachments ---------------------------------------------------------------------------

std::shared_ptr<const engine::SkinData> SkeletonSlotAttachment::GetAttachedSkin(const engine::SkeletonData& skeleton) const {
  std::vector<std::shared_ptr<const engine::SkinData>> from;
  // An unknown template name leaves the list empty, and the skin is then built from the
  // attachments alone.
  if (auto placeholder = skeleton.FindSkin(skeletonSkinTemplateName)) from.push_back(std::move(placeholder));
  auto skin = engine::Skeleton::CombineSkins("AttachedSkin", from);
  for (const SkeletonAttachmentInfo& one : attachments) {
    // Attachments are applied in list order on top of the template. One without a sprite hides its
    // slot.
    if (one.sprite.Name().empty()) engine::Skeleton::HideSlot(*skin, skeleton, one.skinSlotName);
    else engine::Skeleton::ReplacePicture(*skin, one.skinSlotName, "", one.sprite);
  }
  return skin;
}
const Asset<Sprite>& SkeletonSlotAttachment::GetThumbnail() const {
  // Falls back to the first attachment's sprite, which may itself be nameless if that one hides a
  // slot. The reference points into this struct and must not outlive it.
  return thumbnail.Name().empty() && !attachments.empty() ? attachments.front().sprite : thumbnail;
}
