/*
 * Keeps track of new things the player has not seen and leads him to them. A mark that is enabled
 * checks its stat; if due, it lights its icon and enters itself with its hint controller. That
 * controller goes through its list frame by frame, strikes off a mark whose card lies wholly in
 * view and has it save its stat. The mark then signals its badge, which fades once nothing below
 * it is due. Marks and badges keep no flag of their own but read the stat afresh.
 */
#include "game/pets/wardrobe/dressup_notifications.h"

#include "game/core/save/saved_stats.h"
#include "game/core/stats.h"
#include "game/pets/wardrobe/clothes_purchasable.h"
#include "game/pets/wardrobe/dressup_companions.h"

REGISTER_COMPONENT(DressupClothesNotification);
REGISTER_COMPONENT(DressupCompanionNotification);
REGISTER_COMPONENT(DressupCategoryNotification);
REGISTER_COMPONENT(DressupButtonNotification)
    .Operation("ShowNotificationIfAvailable", &DressupButtonNotification::ShowNotificationIfAvailable);
REGISTER_COMPONENT(DressupNotificationHintController);

void DressupIcon::SetIcon(bool shown) {
  if (!icon) return;
  // A fade still waiting out its delay would otherwise go on to hide an icon that has just been
  // lit again.
  Tweens::Cancel(std::exchange(tweenId_, 0));
  icon->color.a = shown ? 1 : 0;
}

void DressupIcon::FadeIcon() {
  if (!icon || icon->color.a == 0) return;
  Tweens::Cancel(tweenId_);
  tweenId_ = Tweens::Alpha(icon->object(), 0, CLOSE_ANIMATION_DURATION).SetDelay(DELAY_BEFORE_CLOSE_ANIMATION).Id();
}

// --- one thing ----------------------------------------------------------------------------------

bool DressupNotificationBase::ShouldShowNotification() const { return IsAvailable() && SavedStats::GetStat(GetWasSeenStatKey()) != 1; }

void DressupNotificationBase::ResetNotification() {
  const bool due = ShouldShowNotification();
  SetIcon(due);
  if (due && notificationHintController) notificationHintController->AssignToHintController(*this);
}

void DressupNotificationBase::SaveEquipableStatOnFirstPreview() {
  // The stat is set before the signal goes out: the badge answers by asking its marks again, and
  // this one must no longer count.
  SavedStats::SetStat(GetWasSeenStatKey(), 1);
  FadeIcon();
  OnNotificationSeen();
}

bool DressupClothesNotification::IsAvailable() const { return clothesPurchasable && clothesPurchasable->IsUnlocked(); }
// Needs clothesPurchasable to be set. ShouldShowNotification asks IsAvailable first, which is
// false without it, and so never gets here then.
std::string DressupClothesNotification::GetWasSeenStatKey() const { return clothesPurchasable->GetWasSeenStatKey(); }
bool DressupCompanionNotification::IsAvailable() const { return companionSelection && companionSelection->IsUnlocked(); }
std::string DressupCompanionNotification::GetWasSeenStatKey() const { return companionSelection->GetWasSeenStatKey(); }

// --- badges -------------------------------------------------------------------------------------

void DressupCategoryNotification::OnEnabled() {
  // With the list already filled the marks are not subscribed to a second time; enabling the badge
  // again just refreshes its icon.
  if (dressupNotification_.empty() && notificationsHolder)
    for (DressupNotificationBase* mark : notificationsHolder->GetAllInChildren<DressupNotificationBase>(true)) {
      dressupNotification_.emplace_back(mark);
      mark->OnNotificationSeen.Add(*this, [this] {
        if (!AnyIsDue()) FadeIcon();
      });
    }
  ShowNotificationIfAvailable();
}
void DressupCategoryNotification::ShowNotificationIfAvailable() { SetIcon(AnyIsDue()); }
bool DressupCategoryNotification::AnyIsDue() const {
  return std::any_of(dressupNotification_.begin(), dressupNotification_.end(),
                     [](auto& mark) { return mark && mark->ShouldShowNotification(); });
}

// --- what lies out of sight ---------------------------------------------------------------------

void DressupNotificationHintController::OnFirstRun() {
  const auto onTap = [this](const Ref<Object>& arrow, const std::function<void()>& action) {
    if (Button* button = arrow ? arrow->Get<Button>() : nullptr)
      button->onClick.Add(*this, [this, action] {
        if (IsRunning()) action();  // the panels share their arrows
      });
  };
  onTap(hint, [this] { GlideToNearest(); });
  onTap(back, [this] { TurnOver(-1); });
  onTap(onward, [this] { TurnOver(1); });
  if (scrollRect) scrollRect->onDragStartAction.Add(*this, [this](PointerEvent&) { StopGliding(); });
}

void DressupNotificationHintController::OnEnabled() {
  ShowHint(false);
  StopGliding();
  waitId_ = Tweens::Call(*this, DELAY_BEFORE_GLIDE, [this] { GlideToNearest(); }).Id();
}

void DressupNotificationHintController::StopGliding() {
  // The glide still waiting to start goes too, so it can't pull the view away after the player has
  // dragged or tapped an arrow.
  Tweens::Cancel(waitId_);
  Tweens::Cancel(glideId_);
}

void DressupNotificationHintController::GlideToNearest() {
  if (!scrollRect || !scrollRect->content) return;
  const Object& row = *scrollRect->content;
  const auto placeOf = [&](const engine::Rectangle& card) { return row.ToLocal(card.object().Position()).x - row.Rectangle()->Local().min.x; };
  float nearest = kInfinity;
  for (const auto& mark : dressupNotifications_)
    if (mark && mark->IsRunning() && mark->rectTransform && !ItemFullyVisible(*mark->rectTransform))
      nearest = std::min(nearest, placeOf(*mark->rectTransform));
  // Half the view's width is taken off to bring the card to the middle. With a card at 900, a view
  // 600 wide and a row of 1600, the left edge goes to 300 + 300 = 600, or 0.6 of the 1000 outside.
  // If no card is hidden, nearest is still infinite and nothing moves.
  if (nearest != kInfinity) GlideTo(nearest - scrollRect->object().Rectangle()->Local().Size().x / 2);
}

float DressupNotificationHintController::Outside() const {
  if (!scrollRect || !scrollRect->content) return 0;
  return scrollRect->content->Rectangle()->Local().Size().x - scrollRect->object().Rectangle()->Local().Size().x;
}

void DressupNotificationHintController::GlideTo(float place) {
  const float outside = Outside();
  // A row that fits has nowhere to glide, and the division below needs a length above zero.
  if (outside <= 0) return;
  StopGliding();
  scrollRect->StopMoving();
  const auto glide = [this](float x) { scrollRect->SetNormalized({x, scrollRect->Normalized().y}); };
  glideId_ = Tweens::Value(*scrollRect, scrollRect->Normalized().x, Clamp01(place / outside), GLIDE_DURATION, glide).SetEase(Ease::InOutSine).Id();
}

// What stood at the edge is still seen afterwards.
void DressupNotificationHintController::TurnOver(float pages) {
  if (!scrollRect) return;
  // With 1000 outside and a view 600 wide, taps from the start lead to 480, then 960, then to the
  // end, where GlideTo clamps.
  GlideTo(scrollRect->Normalized().x * Outside() + pages * 0.8f * scrollRect->object().Rectangle()->Local().Size().x);
}

void DressupNotificationHintController::ShowArrows() {
  constexpr float kSlipped = 30;  // about a quarter of a card
  const float outside = Outside(), place = outside > 0 ? scrollRect->Normalized().x * outside : 0;
  if (back) back->SetActive(place > kSlipped);
  if (onward) onward->SetActive(outside - place > kSlipped && !(hint && hint->IsActive()));
}

void DressupNotificationHintController::AssignToHintController(DressupNotificationBase& notification) {
  // A mark reports again whenever it is reset while due, so it may be listed already.
  if (std::none_of(dressupNotifications_.begin(), dressupNotifications_.end(), [&](auto& one) { return one == &notification; }))
    dressupNotifications_.emplace_back(notification);
}

void DressupNotificationHintController::OnFrame() {
  if (Tweens::IsRunning(glideId_)) return;  // nobody sees anything in passing
  bool anyOutside = false;
  // Backwards, because erasing shifts just the entries already looked at.
  for (std::size_t i = dressupNotifications_.size(); i-- > 0;) {
    const Ref<DressupNotificationBase> mark = dressupNotifications_[i];
    // Marks that are not running stay listed for later but don't call for the hint. Empty
    // references pass both tests and are erased.
    if (mark && (!mark->IsRunning() || !mark->rectTransform)) continue;
    if (mark && !ItemFullyVisible(*mark->rectTransform)) {
      anyOutside = true;
      continue;
    }
    dressupNotifications_.erase(dressupNotifications_.begin() + static_cast<std::ptrdiff_t>(i));
    if (mark) mark->SaveEquipableStatOnFirstPreview();
  }
  // The hint goes first: ShowArrows asks whether it is active and hides the onward arrow if so.
  ShowHint(anyOutside);
  ShowArrows();
}

bool DressupNotificationHintController::ItemFullyVisible(const engine::Rectangle& item) const {
  if (!dressupMaskRect) return true;
  // Corners 0 and 2 serve as the lowest and highest x and y. One corner outside is enough for a
  // card not to count as seen.
  const auto visible = dressupMaskRect->WorldCorners(), corners = item.WorldCorners();
  return std::all_of(corners.begin(), corners.end(), [&](const Vec3& corner) {
    return corner.x >= visible[0].x && corner.x <= visible[2].x && corner.y >= visible[0].y && corner.y <= visible[2].y;
  });
}

void DressupNotificationHintController::ShowHint(bool state) {
  if (hint && hint->IsActive() != state) hint->SetActive(state);
}
