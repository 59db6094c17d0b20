/*
 * Blends one button between its waiting and its chosen look. A change begins with
 * CaptureTransitionableValues, which stores the present look; UpdateTransitionValues then blends
 * from there to the target as the progress goes from 0 to 1, so the capture has to come first. The
 * motions use separate objects: the blend scales the scaler and moves the holder,
 * UpdateShowHidePos moves the scaler, and OnFrame scales only the button of Play.
 */
#include "kit/club/bars/navigation_bar_button.h"

#include "kit/club/data/subscription_data_config.h"
#include "kit/club/texts/subscription_sounds.h"

namespace Quillon::Subscription::UI {

using engine::Lerp;

REGISTER_COMPONENT(SubscriptionNavigationBarButton);

// Without a loaded record a marked button counts as "soon"; it stops doing so once the settings
// have quilljam_enabled.
bool SubscriptionNavigationBarButton::ComingSoon() const {
  return comingSoon && !(SubscriptionDataConfig::settings && SubscriptionDataConfig::settings->quilljam_enabled);
}
void SubscriptionNavigationBarButton::ShowBadge() {
  if (comingSoonImage) comingSoonImage->object().SetActive(ComingSoon());
}

void SubscriptionNavigationBarButton::OnEnabled() {
  if (button) button->SetLocalScale(engine::Vec3(1));
  pulsingTimer_ = pulsingTimerDecreaseVelocity_ = 0;
  allowPulsing_ = isClicked_ = false;
  // The record may be applied before or after this moment: the call below covers the first case,
  // the listener the second.
  onLoad_ = SubscriptionDataConfig::onLoad.Add(*this, [this] { ShowBadge(); });
  ShowBadge();
}
void SubscriptionNavigationBarButton::OnDisabled() { SubscriptionDataConfig::onLoad.Remove(onLoad_); }

void SubscriptionNavigationBarButton::OnPointerClick(engine::PointerEvent&) {
  Assets::SubscriptionSoundManager::PlaySound(Assets::SubscriptionSound::ButtonClick);
  OnClick(*this);
}

// --- chosen or waiting --------------------------------------------------------------------------

void SubscriptionNavigationBarButton::CaptureTransitionableValues() {
  if (text) lastTextColor_ = text->color;
  if (background) lastBackgroundColor_ = background->color;
  if (icon) lastIconColor_ = icon->color;
  if (comingSoonImage) lastComingSoonImageColor_ = comingSoonImage->color;
  if (small) lastSmallAlpha_ = small->alpha;
  // Despite the name this is the extra size along the bar, in portrait and landscape alike.
  lastPreferredHeight_ = preferredSize_;
  // x is enough, since BlendPlace sets one scale for all axes.
  lastLocalScale_ = scaler->LocalScale().x;
  lastLocalPosition_ = engine::Vec2(holder->LocalPosition());
}

void SubscriptionNavigationBarButton::UpdateTransitionValues(float transitionProgress, bool selected, bool selectedIsPlay) {
  if (playButton) BlendPlay(transitionProgress, selected);
  else BlendTab(transitionProgress, selected);
  if (text) text->color = Lerp(lastTextColor_, selected ? WHITE_TRANSPARENT_COLOR : engine::Color(), transitionProgress);
  BlendPlace(engine::Clamp01(transitionProgress), selected);
  // Breathing waits until the button has fully arrived, and the first step of a change back ends
  // it.
  allowPulsing_ = selected && transitionProgress >= 1;
}

void SubscriptionNavigationBarButton::BlendPlay(float part, bool selected) {
  small->alpha = Lerp(lastSmallAlpha_, selected ? 0.0f : 1.0f, part);
  // The big group has no stored value of its own: the two alphas add up to 1. With small captured
  // at 0.25, half-way to chosen gives small 0.125 and big 0.875. Both groups must be set on a Play
  // button.
  big->alpha = Lerp(1 - lastSmallAlpha_, selected ? 1.0f : 0.0f, part);
  if (!blurImage) return;
  blurImage->object().SetLocalScale(scaler->LocalScale());
  blurImage->color = Lerp(WHITE_TRANSPARENT_COLOR, engine::Color(), big->alpha);
}

void SubscriptionNavigationBarButton::BlendTab(float part, bool selected) {
  const engine::Color white;
  const bool isSoon = ComingSoon();
  // Choosing swaps the colours: the tint goes from the icon to the background. A tab that is still
  // "soon" has its own pair while it waits.
  background->color = Lerp(lastBackgroundColor_, selected ? mainTint : isSoon ? comingSoonBackgroundColor : white, part);
  icon->color = Lerp(lastIconColor_, selected ? white : isSoon ? comingSoonIconColor : mainTint, part);
  if (isSoon && comingSoonImage) comingSoonImage->color = Lerp(lastComingSoonImageColor_, selected ? WHITE_TRANSPARENT_COLOR : white, part);
}

float SubscriptionNavigationBarButton::PlaySize() {
  return SubscriptionRoot::PortraitMode ? SubscriptionRoot::GetDynamicSize(146, 220) : 115;
}
SubscriptionNavigationBarButton::Size SubscriptionNavigationBarButton::TargetSize(bool selected) const {
  const auto fitting = SubscriptionRoot::GetDynamicSize;
  // This comes before the question for Play, so a waiting Play button is as small as any tab.
  if (!selected) return {0, fitting(narrowestNormalScale, widestNormalScale)};
  if (!playButton) return {25, fitting(narrowestSelectedScale, widestSelectedScale)};
  return {PlaySize(), fitting(narrowestSelectedPlayScale, widestSelectedPlayScale)};
}

void SubscriptionNavigationBarButton::BlendPlace(float part, bool selected) {
  const Size target = TargetSize(selected);
  // From 0 towards 25, a part of 0.4 gives 10. If the choice changes then, the next capture starts
  // from 10 and nothing jumps.
  preferredSize_ = Lerp(lastPreferredHeight_, target.along, part);
  scaler->SetLocalScale(engine::Vec3(Lerp(lastLocalScale_, target.scale, part)));
  const engine::Vec2 aside = !selected ? engine::Vec2(0) : playButton ? playButtonSelectedOffset : normalButtonSelectedOffset;
  holder->SetLocalPosition({Lerp(lastLocalPosition_, aside, part), 0});
}

void SubscriptionNavigationBarButton::UpdateShowHidePos(float transitionProgress) {
  constexpr float kHidden = 0.69f;  // of its own size, towards the edge
  const engine::Vec2 size = root->Local().Size();
  engine::Vec3 place = scaler->LocalPosition();
  // For a height of 200, y goes from -138 through -69 to 0. Only one axis is written; the other
  // keeps its value.
  if (SubscriptionRoot::PortraitMode) place.y = -Lerp(kHidden * size.y, 0.0f, transitionProgress);
  else place.x = Lerp(kHidden * size.x, 0.0f, transitionProgress);
  scaler->SetLocalPosition(place);
}

// --- Play breathes ------------------------------------------------------------------------------

// Critically damped: quick, and never too far.
static float SmoothTowards(float from, float to, float& velocity, float smoothTime, float step) {
  // smoothTime must be above zero. From 1 to 0 at rest, with smoothTime 0.1 and a step of 0.05:
  // pull is 20, left about 0.37, moved 1, and the result about 0.74. The velocity has to be kept
  // between calls.
  const float pull = 2 / smoothTime, left = std::exp(-pull * step), off = from - to, moved = (velocity + pull * off) * step;
  velocity = (velocity - pull * moved) * left;
  return to + (off + moved) * left;
}

void SubscriptionNavigationBarButton::OnFrame() {
  if (!playButton) return;
  const float step = engine::Time::UnscaledDelta();
  // Runs on freely while chosen; a finger eases it to the middle of the breath, and losing the
  // choice eases it back to the start.
  if (allowPulsing_ && !isClicked_) pulsingTimer_ += step;
  else
    pulsingTimer_ = SmoothTowards(pulsingTimer_, allowPulsing_ ? pulsingSpeed / 2 : 0, pulsingTimerDecreaseVelocity_,
                                  allowPulsing_ ? 0.05f : 0.1f, step);
  // Subtracting keeps the remainder: with a pulsingSpeed of 1, a timer of 1.02 goes on at 0.02, so
  // the rhythm doesn't stumble.
  if (pulsingTimer_ >= pulsingSpeed) pulsingTimer_ -= pulsingSpeed;
  button->SetLocalScale(engine::Vec3(1 + pulsingIntensity * pulsingCurve.At(pulsingTimer_ / pulsingSpeed)));
}

}  // namespace Quillon::Subscription::UI
