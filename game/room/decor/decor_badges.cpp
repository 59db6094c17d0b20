/*
 * Switches badges on and off. A DecorNotification sets its object active by HasNews, on its first
 * run and again whenever the data handler reports a change. The badge on a look instead starts
 * hidden and fades out over three seconds each time it is shown.
 */
#include "game/room/decor/decor_badges.h"

#include "game/core/save/saved_stats.h"
#include "game/core/stats.h"
#include "game/room/decor/decor_controller.h"

namespace Decor {

REGISTER_COMPONENT(DecorThemeChangeNotification);

void DecorThemeChangeNotification::OnCreated() {
  if (image) initialColor_ = image->color;
  object().SetActive(false);
}

void DecorThemeChangeNotification::ShowAndCloseWithAnimation() {
  object().SetActive(true);
  if (!image) return;
  // A fade still running would go on dimming the new one, and a finished one has left the image
  // transparent, hence the stored colour.
  Tweens::Cancel(tweenId_);
  image->color = initialColor_;
  tweenId_ = Tweens::Alpha(image->object(), 0, CLOSE_DURATION).SetEase(Ease::InQuad).Id();
}

}  // namespace Decor

REGISTER_COMPONENT(DecorNavigationNotification);
REGISTER_COMPONENT(DecorClickButtonNotification);
REGISTER_COMPONENT(CustomizationUnlockedNotification);

void DecorNotification::OnFirstRun() {
  Decor::DataHandling::DecorDataHandler::OnNotificationStateChanged.Add(*this, [this] { SetCorrectNotificationState(); });
  SetCorrectNotificationState();
}
bool DecorNavigationNotification::HasNews() const {
  return Decor::DecorController::instance && Decor::DecorController::instance->HasNewNotifications();
}

void CustomizationUnlockedNotification::OnEnabled() {
  // Once the count is no longer zero, the badge hides itself as soon as it is enabled.
  if (SavedStats::GetStat(Stats::DECOR_ENTER_TIMES) != 0) return object().SetActive(false);
  if (customizationBtnPulsate) customizationBtnPulsate->StartPulsate(true);
}
