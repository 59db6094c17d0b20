/*
 * Turns taps on the club's switches into changes of the shared indicator controllers and shows the
 * result. A tap goes from a button's OnClick to the group, which flips the matching controller;
 * the controller's OnValueChanged then makes the group repaint its buttons. The buttons therefore
 * keep no on/off state of their own. The group also runs one timer, which ShouldClose sends up or
 * down, and takes both its own place and the slide of its buttons from it.
 */
#include "kit/club/bars/audio_buttons.h"

#include "kit/club/subscription_root.h"
#include "kit/club/texts/subscription_sounds.h"
#include "kit/core/indicators.h"

namespace Quillon::Subscription::UI {

REGISTER_COMPONENT(SubscriptionAudioButton);
REGISTER_COMPONENT(SubscriptionAudioButtonGroup);

static Indicators::IndicatorController& SwitchOf(SubscriptionAudioType type) {
  using Indicators::IndicatorType;
  return Indicators::IndicatorManager::GetController(type == SubscriptionAudioType::Sound   ? IndicatorType::Sounds
                                                     : type == SubscriptionAudioType::Music ? IndicatorType::Music
                                                                                            : IndicatorType::Vibration);
}

// --- one switch ---------------------------------------------------------------------------------

void SubscriptionAudioButton::OnCreated() {
  if (type != SubscriptionAudioType::Vibrations) return;
  SwitchOf(type).OnEnabledChanged.Add(*this, [this](bool offered) { object().SetActive(offered); });
  // The signal only tells of later changes, so the present state is taken once here.
  object().SetActive(SwitchOf(type).Enabled());
}

void SubscriptionAudioButton::SetState(bool on) {
  if (image) image->sprite = on ? enabledSprite : disabledSprite;
}

// Hidden ones wait far beyond the screen's edge.
void SubscriptionAudioButton::UpdateShowHidePos(float transitionProgress) {
  // With a root 100 wide, progress 0 puts the holder at x -300, 0.5 at -150 and 1 at 0.
  const engine::Vec3 place = holder->LocalPosition();
  holder->SetLocalPosition({engine::Lerp(-3 * root->Local().Size().x, 0.0f, transitionProgress), place.y, place.z});
}

void SubscriptionAudioButton::OnPointerDown(engine::PointerEvent&) {
  if (clickScaleAnimation) clickScaleAnimation->SetClicked(true);
}
void SubscriptionAudioButton::OnPointerUp(engine::PointerEvent&) {
  if (clickScaleAnimation) clickScaleAnimation->SetClicked(false);
}
void SubscriptionAudioButton::OnPointerClick(engine::PointerEvent&) {
  // The group flips the switch inside this call, so the click sound is asked for under the new
  // setting.
  OnClick(type);
  Assets::SubscriptionSoundManager::PlaySound(Assets::SubscriptionSound::ButtonClick);
}

// --- all of them --------------------------------------------------------------------------------

// The one for vibration hides itself where there is none, and may show itself later.
void SubscriptionAudioButtonGroup::OnCreated() {
  // buttons_ stays empty after this return, which keeps OnEnabled and OnFrame off the missing
  // parts.
  if (!holder || !root) return engine::Log::Warning("The club's switches are missing", Name());
  for (SubscriptionAudioButton* button : holder->GetAllInChildren<SubscriptionAudioButton>(true)) {
    buttons_.push_back(button);
    button->OnClick.Add(*this, [this](SubscriptionAudioType type) { AudioButtonClicked(type); });
  }
  // Listening to the controllers, not to the taps, also shows changes that are made elsewhere.
  for (const auto type : {SubscriptionAudioType::Sound, SubscriptionAudioType::Music, SubscriptionAudioType::Vibrations})
    SwitchOf(type).OnValueChanged.Add(*this, [this](bool) { UpdateAudioButtonStates(); });
}

void SubscriptionAudioButtonGroup::OnEnabled() {
  if (buttons_.empty()) return;
  openCloseTimer_ = 0;
  root->SetPosition(DisappearedAnchoredPos());
  holder->SetActive(false);
  UpdateAudioButtonStates();
}

engine::Vec2 SubscriptionAudioButtonGroup::DisappearedAnchoredPos() const {
  return {SubscriptionRoot::GetDynamicSize(hiddenHolderXPos_narrow, hiddenHolderXPos_wide), root->position.y};
}

void SubscriptionAudioButtonGroup::OnFrame() {
  if ((ShouldClose && IsClosed()) || buttons_.empty()) return;
  const float step = engine::Time::UnscaledDelta(), whole = ShouldClose ? closeTime : openTime;
  // The clamp uses the length of the present direction: a group fully open at 0.5 drops to 0.25
  // when it starts to close, which is still a part of 1, so nothing jumps.
  openCloseTimer_ = engine::Clamp(openCloseTimer_ + (ShouldClose ? -step : step), 0.0f, whole);
  if (holder->IsActive() != !IsClosed()) {
    holder->SetActive(!IsClosed());
    UpdateAudioButtonStates();
  }
  if (IsClosed()) return;
  Slide();
  FitButtons();
}

// The last one moves first.
void SubscriptionAudioButtonGroup::Slide() {
  constexpr float kLater = 0.05f;
  // With three buttons the last one moves from part 0.05 to 0.9 and the first from 0.15 to 1. The
  // divisor below has to stay above zero, which holds for fewer than twenty buttons.
  const float part = openCloseTimer_ / (ShouldClose ? closeTime : openTime), count = static_cast<float>(buttons_.size());
  root->SetPosition(engine::Lerp(DisappearedAnchoredPos(), AppearedAnchoredPos(), engine::Eased(engine::Ease::OutSine, part)));
  for (std::size_t i = buttons_.size(); i-- > 0;) {
    const float own = engine::Clamp01((part - kLater * (count - static_cast<float>(i))) / (1 - kLater * count));
    buttons_[i]->UpdateShowHidePos(engine::Eased(engine::Ease::OutBack, own));
  }
}

void SubscriptionAudioButtonGroup::FitButtons() {
  // Any count but two takes the sizes meant for three.
  const auto shown = std::ranges::count_if(buttons_, [](const auto& button) { return button->IsRunning(); });
  const engine::Vec2 narrow = shown == 2 ? holderSize2Items_narrow : holderSize3Items_narrow;
  const engine::Vec2 wide = shown == 2 ? holderSize2Items_wide : holderSize3Items_wide;
  const engine::Vec2 size(SubscriptionRoot::GetDynamicSize(narrow.x, wide.x), SubscriptionRoot::GetDynamicSize(narrow.y, wide.y));
  root->SetSize(size);
  // Slide leaves y as it is, so the height is set here: a size of 200 gives y -200.
  if (SubscriptionRoot::PortraitMode) root->SetPosition({root->position.x, -size.y});
}

void SubscriptionAudioButtonGroup::UpdateAudioButtonStates() {
  for (const auto& button : buttons_)
    if (button) button->SetState(SwitchOf(button->type).Value());
}

void SubscriptionAudioButtonGroup::AudioButtonClicked(SubscriptionAudioType type) {
  Indicators::IndicatorController& own = SwitchOf(type);
  own.SetValue(!own.Value());
}

}  // namespace Quillon::Subscription::UI
