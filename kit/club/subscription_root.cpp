#include "kit/club/subscription_root.h"

#include "kit/core/indicators.h"

namespace Quillon::Subscription {

REGISTER_COMPONENT(SubscriptionRoot)
    .Operation("NavigationBarPlayClicked", &SubscriptionRoot::NavigationBarPlayClicked)
    .Operation("BackgroundOverlayClicked", &SubscriptionRoot::BackgroundOverlayClicked);
REGISTER_COMPONENT(SubscriptionAudioButton).Operation("OnClick", &SubscriptionAudioButton::OnClick);

void SubscriptionPlacement::SetPlacements(SubscriptionButtonPlacement placement, const std::string& subPlacement) {
  Placement = placement;
  SubPlacement = subPlacement;
}

// --- the shell ----------------------------------------------------------------------------------

void SubscriptionRoot::Init() {
  if (!instance) engine::Templates::Make("club/subscription-root");
}

void SubscriptionRoot::OnCreated() {
  instance = this;
  object().KeepAcrossScenes();
  if (backgroundOverlay) backgroundOverlay->alpha = 0;
  Slide();
}

void SubscriptionRoot::Open(ContentTabType type, SubscriptionButtonPlacement placement, const std::string& subPlacement) {
  Init();
  SubscriptionPlacement::SetPlacements(placement, subPlacement);
  if (type != ContentTabType::None && type != ContentTabType::Play)
    engine::Log::Warning(engine::Format("The club has no tab '{0}' yet; its shell opens without one.", engine::EnumName(type)));
  loadingTab = type == ContentTabType::Play ? type : ContentTabType::None;
}

void SubscriptionRoot::Close() {
  if (!instance) return;
  SubscriptionPlacement::ClearPlacements();
  OnClosed();
  loadingTab = ContentTabType::Play;
}

void SubscriptionRoot::SetBackgroundOverlayEnabled(bool on) {
  if (std::exchange(backgroundOverlayEnabled, on) != on) OverlayStateChanged(on);
}

void SubscriptionRoot::NavigationBarPlayClicked() {
  if (!IsOpen()) return;  // the bar may still be sliding away
  Close();
  PlayButtonClicked();
}
void SubscriptionRoot::BackgroundOverlayClicked() {
  if (!IsOpen()) return;
  OnClosed();
  loadingTab = ContentTabType::Play;
}

void SubscriptionRoot::OnFrame() {
  const float before = openCloseTimer_, step = engine::Time::UnscaledDelta();
  openCloseTimer_ = engine::Clamp01(before + (IsOpen() ? step / openTime : -step / closeTime));
  if (before != openCloseTimer_) Slide();
}

void SubscriptionRoot::Slide() {
  const float part = engine::Eased(IsOpen() ? engine::Ease::OutBack : engine::Ease::OutSine, openCloseTimer_);
  const auto place = [&](const engine::Ref<engine::Object>& group, float hiddenX) {
    if (!group) return;
    if (group->IsActive() != (openCloseTimer_ > 0)) group->SetActive(openCloseTimer_ > 0);
    if (engine::Rectangle* rectangle = group->Rectangle()) rectangle->SetPosition({hiddenX * (1 - part), rectangle->position.y});
  };
  place(navigationBar, hiddenBarX);
  place(audioButtons, hiddenAudioX);
  if (!backgroundOverlay) return;
  backgroundOverlay->alpha = backgroundOverlayEnabled ? openCloseTimer_ : 0;
  backgroundOverlay->catchesHits = backgroundOverlay->interactable = backgroundOverlay->alpha > 0;
}

// --- the switches -------------------------------------------------------------------------------

namespace {
Indicators::IndicatorController& SwitchOf(SubscriptionAudioType type) {
  using Indicators::IndicatorType;
  return Indicators::IndicatorManager::GetController(type == SubscriptionAudioType::Sound   ? IndicatorType::Sounds
                                                     : type == SubscriptionAudioType::Music ? IndicatorType::Music
                                                                                            : IndicatorType::Vibration);
}
}  // namespace

void SubscriptionAudioButton::OnCreated() {
  Indicators::IndicatorController& own = SwitchOf(type);
  own.OnValueChanged.Add(*this, [this](bool on) { SetState(on); });
  SetState(own.Value());
  if (type != SubscriptionAudioType::Vibrations) return;
  own.OnEnabledChanged.Add(*this, [this](bool offered) { object().SetActive(offered); });
  object().SetActive(own.Enabled());
}
void SubscriptionAudioButton::SetState(bool on) {
  if (image) image->sprite = on ? enabledSprite : disabledSprite;
}
void SubscriptionAudioButton::OnClick() {
  Indicators::IndicatorController& own = SwitchOf(type);
  own.SetValue(!own.Value());
}

AT_START(AfterFirstScene, [] { SubscriptionRoot::Init(); });

}  // namespace Quillon::Subscription
