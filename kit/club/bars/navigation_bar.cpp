/*
 * Runs the club's bar from two timers, one for sliding in and out and one for the change of the
 * chosen button. A tap is only announced through OnButtonClicked; the choice changes when
 * SwitchToButton is called, which records the present look as the start of a new run. Each frame
 * then moves the bar, shares out its length and draws the mask towards the chosen button. The base
 * class leaves the axis open, and the two bars at the end settle whether it is x or y.
 */
#include "kit/club/bars/navigation_bar.h"

#include "kit/club/bars/navigation_bar_button.h"
#include "kit/club/ui/layout/bar_room.h"
#include "kit/club/ui/overlays/loading_popup.h"

namespace Quillon::Subscription {

namespace UI {
REGISTER_COMPONENT(SubscriptionLandscapeNavigationBar);
REGISTER_COMPONENT(SubscriptionPortraitNavigationBar);
}  // namespace UI

void BaseNavigationBar::OnCreated() {
  transitionTimer_ = transitionTime;
  if (const auto* canvas = Get<engine::Canvas>()) order_ = canvas->order;
  if (!buttonGroup || !holder) return engine::Log::Warning("The club's bar has no buttons", Name());
  for (Button* button : buttonGroup->object().GetAllInChildren<Button>()) {
    buttons_.push_back(button);
    button->OnClick.Add(*this, [this](Button& one) { OnButtonClicked(one.type); });
    // Play is chosen at the start. While selected_ is empty, OnFrame does nothing.
    if (button->playButton) selected_ = button;
  }
  holder->object().SetActive(false);
}

void BaseNavigationBar::SwitchToButton(ContentTabType type) {
  const auto found = std::ranges::find(buttons_, type, [](const engine::Ref<Button>& button) { return button->type; });
  // Asking again for the chosen button does not restart a running transition.
  if (found == buttons_.end() || *found == selected_) return;
  if ((*found)->playButton) basicButtonTransitionFinised_ = false;
  selected_ = *found;
  SetupTransition();
}

// Starts from where things are now, also in the middle of a run: a mask at 220 on its way from 100
// to 300 goes on from 220.
void BaseNavigationBar::StartTransition(float maskLength, float maskPlace) {
  for (const auto& button : buttons_) button->CaptureTransitionableValues();
  transitionTimer_ = 0;
  startingMaskHeight = maskLength;
  startingMaskPositionY = maskPlace;
}

engine::Vec3 BaseNavigationBar::SelectedPlace() const { return selected_->object().Position(); }

void BaseNavigationBar::OnFrame() {
  if ((ShouldClose && IsClosed()) || !selected_) return;
  StayOnTop();
  // MoveBar comes first as it can reset both timers, and ShareLength comes before ShowSelection,
  // which sends the mask to the place the button has just been given.
  MoveBar();
  ShareLength();
  ShowSelection();
  if (!IsClosed()) UpdateHolderSize();
}

// A child can leave also while its parents wait for an answer, and that can take long.
void BaseNavigationBar::StayOnTop() {
  auto* canvas = Get<engine::Canvas>();
  if (!canvas) return;
  const engine::Canvas* loading = Popups::LoadingPopup::IsOpened() ? Popups::LoadingPopup::Current->rootCanvas.get() : nullptr;
  // With an own order of 10 and a popup at 50 the bar gets 51, and 10 again when the popup is
  // gone.
  canvas->order = loading ? std::max(loading->order + 1, order_) : order_;
}

// --- opening and closing ------------------------------------------------------------------------

void BaseNavigationBar::MoveBar() {
  const float step = engine::Time::UnscaledDelta();
  openCloseTimer_ = engine::Clamp(openCloseTimer_ + (ShouldClose ? -step : step), 0.0f, openCloseTimeTotal);
  openCloseTransition_ = engine::Eased(engine::Ease::OutSine, engine::Clamp01(openCloseTimer_ / openCloseTimeBackground));
  // Opening spends one frame here: the timer has become, say, 0.016, the holder goes on and Reset
  // takes the timer back to 0, so the slide starts from the hidden place even after a slow frame.
  if (holder->object().IsActive() != !IsClosed()) {
    holder->object().SetActive(!IsClosed());
    Reset();
  }
  if (ShouldClose && IsClosed()) return;
  holder->SetPosition(engine::Lerp(DisappearedAnchoredPos(), AppearedAnchoredPos(), openCloseTransition_));
  MoveButtons();
}

void BaseNavigationBar::Reset() {
  openCloseTimer_ = openCloseTransition_ = 0;
  // A finished timer puts the mask at the chosen button at once instead of letting it run there.
  transitionTimer_ = transitionTime;
  holder->SetPosition(DisappearedAnchoredPos());
}

// They follow the bar one by one, the last one first, and a bit too far. The chosen one comes with the bar.
void BaseNavigationBar::MoveButtons() {
  constexpr float kLater = 0.05f;
  // With five buttons the last one moves from part 0.05 to 0.8 and the first from 0.25 to 1.
  const float count = static_cast<float>(buttons_.size()), part = openCloseTimer_ / openCloseTimeTotal;
  for (std::size_t i = buttons_.size(); i-- > 0;) {
    const float own = engine::Clamp01((part - kLater * (count - static_cast<float>(i))) / (1 - kLater * count));
    buttons_[i]->UpdateShowHidePos(buttons_[i] == selected_ ? 1 : engine::Eased(engine::Ease::OutBack, own));
  }
}

// --- the chosen button --------------------------------------------------------------------------

// All have the same room, the chosen one has more. They stand in the middle, and fill the bar when Play is chosen.
void BaseNavigationBar::ShareLength() {
  const bool isRow = SubscriptionRoot::PortraitMode;
  const engine::Vec2 group = buttonGroup->Local().Size();
  // For a length of 1000, a PlaySize of 300 and four buttons, share is 175. Preferred sizes that
  // add up to 300 fill the 1000; if they add up to 200, the row is 900 long and starts at -450.
  const float length = isRow ? group.x : group.y, share = (length - Button::PlaySize()) / static_cast<float>(buttons_.size());
  float whole = 0;
  for (const auto& button : buttons_) whole += share + button->PreferredSize();
  float at = -whole / 2;
  for (const auto& button : buttons_) {
    const float own = share + button->PreferredSize(), middle = at + own / 2;
    engine::Rectangle& place = *button->object().Rectangle();
    place.SetSize(isRow ? engine::Vec2(own, group.y) : engine::Vec2(group.x, own));
    place.SetPosition(isRow ? engine::Vec2(middle, 0) : engine::Vec2(0, -middle));
    at += own;
  }
}

void BaseNavigationBar::ShowSelection() {
  if (IsClosed() || (ShouldClose && selected_->playButton)) return;
  const float part = engine::Eased(engine::Ease::OutQuart, engine::Clamp01(transitionTimer_ / transitionTime));
  const bool isPlay = selected_->playButton;
  for (const auto& button : buttons_) button->UpdateTransitionValues(part, button == selected_, isPlay);
  SetMaskLeanPosition(part);
  SetMaskSizeBasedOnAnchors(isPlay ? SubscriptionRoot::GetDynamicSize(playButtonMaskHeight_narrow, playButtonMaskHeight_wide)
                                   : SubscriptionRoot::GetDynamicSize(normalButtonMaskHeight_narrow, normalButtonMaskHeight_wide),
                            part);
  // Towards Play the sprites run backwards. Away from it they run forwards once, and the last one
  // then stays while the mask goes from tab to tab.
  if (isPlay) mask->sprite = GetMaskSpriteFrame(1 - part);
  else if (!basicButtonTransitionFinised_) mask->sprite = GetMaskSpriteFrame(part), basicButtonTransitionFinised_ = part == 1;
  // Counted after drawing, so the first frame of a run shows exactly the recorded start.
  transitionTimer_ = engine::Clamp(transitionTimer_ + engine::Time::UnscaledDelta(), 0.0f, transitionTime);
}

const engine::Asset<engine::Sprite>& BaseNavigationBar::GetMaskSpriteFrame(float part) const {
  static const engine::Asset<engine::Sprite> none;
  if (maskSprites.empty()) return none;
  // Rounded up: with five sprites, 0 gives the first, 0.1 already the second, 0.5 the third and 1
  // the fifth.
  return maskSprites[static_cast<std::size_t>(std::ceil(static_cast<float>(maskSprites.size() - 1) * engine::Clamp01(part)))];
}

// --- the two bars -------------------------------------------------------------------------------

namespace UI {

static void MoveMask(engine::Image& mask, float engine::Vec3::*axis, float to) {
  engine::Vec3 place = mask.object().Position();
  place.*axis = to;
  mask.object().SetPosition(place);
}

void SubscriptionLandscapeNavigationBar::SetupTransition() {
  StartTransition(mask->object().Rectangle()->Local().Size().y, mask->object().Position().y);
}
void SubscriptionLandscapeNavigationBar::UpdateHolderSize() {
  holder->SetSize({HolderWidth(), holder->size.y});
  // The full width is reported at once, also while the bar still slides.
  BarRoom::SetSize(HolderWidth());
}
void SubscriptionLandscapeNavigationBar::SetMaskSizeBasedOnAnchors(float finalMaskHeight, float transitionProgress) {
  engine::Rectangle& place = *mask->object().Rectangle();
  place.SetSize({place.size.x, engine::Lerp(startingMaskHeight, finalMaskHeight, transitionProgress)});
}
void SubscriptionLandscapeNavigationBar::SetMaskLeanPosition(float transitionProgress) {
  // The target is read anew each time, because ShareLength places the buttons again in every
  // frame.
  MoveMask(*mask, &engine::Vec3::y, engine::Lerp(startingMaskPositionY, SelectedPlace().y, transitionProgress));
}

void SubscriptionPortraitNavigationBar::SetupTransition() {
  // For this bar the starting height and y hold the mask's width and x.
  StartTransition(mask->object().Rectangle()->Local().Size().x, mask->object().Position().x);
}
void SubscriptionPortraitNavigationBar::UpdateHolderSize() {
  holder->SetSize({holder->size.x, HolderWidth()});
  BarRoom::SetSize(HolderWidth());
}
void SubscriptionPortraitNavigationBar::SetMaskSizeBasedOnAnchors(float finalMaskHeight, float transitionProgress) {
  engine::Rectangle& place = *mask->object().Rectangle();
  place.SetSize({engine::Lerp(startingMaskHeight, finalMaskHeight, transitionProgress), place.size.y});
}
void SubscriptionPortraitNavigationBar::SetMaskLeanPosition(float transitionProgress) {
  MoveMask(*mask, &engine::Vec3::x, engine::Lerp(startingMaskPositionY, SelectedPlace().x, transitionProgress));
}

}  // namespace UI

}  // namespace Quillon::Subscription
