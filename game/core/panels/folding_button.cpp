/*
 * Rolls a row of hidden buttons out from behind a big one and back again, and sets up the button
 * that leads to the previous room. The first run gives each hidden child its place and starts
 * folded. From then on taps, the closing time and HoldOpen drive the open and held flags, and each
 * roll replaces the tween still running on that child. All timing here is unscaled, so it goes on
 * while the game's time stands still.
 */
#include "game/core/panels/folding_button.h"

#include "game/core/panels/button_on_click.h"
#include "game/core/panels/notification.h"
#include "game/core/session/scenes_management.h"

REGISTER_COMPONENT(FoldingButton);
REGISTER_COMPONENT(WayHomeButton);

namespace {

// A button needs no place when it leads where the big one leads already.
bool IsNeedless(const ButtonOnClick* way, const ButtonOnClick* big) {
  // Both have to load a scene; equal scene fields on a button that doesn't load don't count.
  return way && way->loadScene && big && big->loadScene && big->scene == way->scene;
}

}  // namespace

void FoldingButton::OnFirstRun() {
  if (!hidden) return;
  for (const Ref<Object>& place : hidden->object().Children()) {
    if (IsNeedless(place->Get<ButtonOnClick>(), Get<ButtonOnClick>())) {
      place->Destroy();
      continue;
    }
    // The index counts the kept buttons, so a destroyed one leaves no gap. With first (100, 0) and
    // step (80, 0), the third child stands at (180, 0) if the second was dropped.
    const Vec2 home = first + step * static_cast<float>(hidden_.size());
    hidden_.push_back({place, place->Get<Button>(), place->Find("New"), place->Find("Here"), home});
    if (Button* button = hidden_.back().button.get()) button->onClick.Add(*this, [this] { RollBack(); });
  }
  OnDisabled();
}

// Folded at once, for the next time.
void FoldingButton::OnDisabled() {
  // The hold is dropped too, or it would block the next rolling back.
  open_ = held_ = false;
  for (Hidden& one : hidden_) {
    Tweens::Cancel(one.tween);
    if (one.place && one.place->Rectangle()) one.place->Rectangle()->SetPosition(object().Rectangle()->position);
  }
  if (hidden) hidden->alpha = 0, hidden->interactable = hidden->catchesHits = false;
}

void FoldingButton::OnFrame() {
  const auto wearsBadge = [](const Hidden& one) { return one.IsThere() && one.badge && one.badge->IsActive(); };
  SetActive(rims, !open_ && CanInteract() && HidesAnybody());  // one that is yet to be introduced isn't seen itself
  SetActive(badge, !open_ && std::any_of(hidden_.begin(), hidden_.end(), wearsBadge));
  if (open_ && !held_ && (Time::Unscaled() >= closesAt_ || WasTappedElsewhere())) RollBack();
}

bool FoldingButton::HidesAnybody() const {
  return std::any_of(hidden_.begin(), hidden_.end(), [](const Hidden& one) { return one.LeadsElsewhere(); });
}

bool FoldingButton::WasTappedElsewhere() const {
  for (const engine::Touch& touch : engine::Pointer::Touches()) {
    const Object* target = engine::Pointer::Event(touch.id).target.get();
    // A touch on nothing counts as elsewhere. One on the big button or in the row doesn't, so
    // their own click handling decides what happens.
    if (touch.began && !(target && (target->IsInside(object()) || target->IsInside(hidden->object())))) return true;
  }
  return false;
}

void FoldingButton::OnPointerClick(PointerEvent& event) {
  if (!CanInteract()) return;
  // The return keeps this tap from reaching the big button's own click.
  if (!open_ && HidesAnybody()) return RollOut();
  Button::OnPointerClick(event);
  RollBack();
}

void FoldingButton::RollOut() {
  // The exchange comes last, so that the flag is set only when there is something to roll. A row
  // that is already open keeps its closing time.
  if (!hidden || hidden_.empty() || std::exchange(open_, true)) return;
  closesAt_ = Time::Unscaled() + STAYS_OPEN;
  hidden->alpha = 1, hidden->interactable = hidden->catchesHits = true;
  const auto farthest = std::find_if(hidden_.rbegin(), hidden_.rend(), [](const Hidden& one) { return one.IsThere(); });
  float delay = 0;
  for (Hidden& one : hidden_) {
    Roll(one, one.home, delay, ROLL_OUT, &one == &*farthest ? Ease::OutBack : Ease::OutCubic);  // that one swings past its place
    // Absent buttons roll as well, to be in place if activated later, but take no time. With the
    // second of three absent the delays are 0, 0.07 and 0.07.
    if (one.IsThere()) delay += ONE_AFTER_THE_OTHER;
  }
}

void FoldingButton::RollBack() {
  // The hold is tested first, so that a refused call leaves the open flag alone.
  if (held_ || !hidden || !std::exchange(open_, false)) return;
  hidden->interactable = hidden->catchesHits = false;
  for (Hidden& one : hidden_) Roll(one, object().Rectangle()->position, 0, ROLL_BACK, Ease::InQuad);
  Tweens::Call(*this, ROLL_BACK, [this] {
    // A tap within the 0.16 seconds may have opened the row again, and it must then stay visible.
    if (!open_) hidden->alpha = 0;
  }).SetUnscaled();
}

void FoldingButton::HoldOpen(bool hold) {
  if (hold) RollOut();
  // Set after rolling out. Letting go doesn't fold the row itself; the next frame does if its 5
  // seconds are over.
  held_ = hold;
}

// Turned as far as a ball of that size would be on this way; at home it stands upright.
void FoldingButton::Roll(Hidden& one, Vec2 to, float delay, float seconds, Ease ease) {
  Tweens::Cancel(one.tween);
  if (!one.place || !one.place->Rectangle()) return;
  const auto move = [place = one.place, home = one.home](Vec2 at) {
    if (!place) return;
    place->Rectangle()->SetPosition(at);
    // Distance over radius gives the angle in radians. A button 100 wide that is 100 short of home
    // has turned 100 / 50 = 2, about 115 degrees.
    place->SetLocalEuler({0, 0, glm::degrees((home.x - at.x) / (place->Rectangle()->size.x / 2))});
  };
  // Starting from the current position lets a roll be reversed halfway without a jump.
  one.tween = Tweens::Value(*this, one.place->Rectangle()->position, to, seconds, move).SetEase(ease).SetDelay(delay).SetUnscaled().Id();
}

void WayHomeButton::OnCreated() {
  const std::string from = ScenesManagement::instance->GetPreviousSceneName();
  const Object* home = nullptr;
  for (const Ref<Object>& room : rooms) {
    const auto* way = room ? room->Get<ButtonOnClick>() : nullptr;
    // The first usable room is the fallback, and a later one replaces it only if its scene is the
    // one the player came from.
    if (way && (!home || EnumName(way->scene) == from)) home = room.get();
  }
  auto* own = Get<ButtonOnClick>();
  if (!home || !own) return;
  own->scene = home->Get<ButtonOnClick>()->scene;
  auto* badge = object().GetInChildren<NavigationButtonNotification>(true);
  if (const auto* its = home->GetInChildren<NavigationButtonNotification>(true); badge && its) badge->roomType = its->roomType;
  auto *picture = Get<Image>(), *its = home->Get<Image>();
  if (!picture || !its || !picture->sprite.Name().empty()) return;
  picture->sprite = its->sprite;
  own->pressedSprite = home->Get<ButtonOnClick>()->pressedSprite;
}
