/*
 * Turns requests for a light, medium or heavy pulse into a timed vibration and runs the switch
 * that silences them. Both Vibrate overloads end in the same check of device and switch; the one
 * with a target asks IsObjectVisible first. The switch is kept by the IndicatorManager and read
 * afresh at each use, so after a change the button's picture has to be refreshed through
 * UpdateHaptics.
 */
#include "game/core/sound/haptic_feedback_controller.h"

#include "game/core/save/saved_stats.h"
#include "game/core/session/scenes_management.h"
#include "game/core/sound/haptics.h"
#include "game/core/stats.h"
#include "kit/analytics/quill_pulse_events_manager.h"
#include "kit/core/indicators.h"
#include "kit/core/saved_data.h"

REGISTER_COMPONENT(HapticFeedbackController)
    .Operation("OnButtonClick_VibrateLight", &HapticFeedbackController::OnButtonClick_VibrateLight)
    .Operation("OnButtonClick_VibrateMedium", &HapticFeedbackController::OnButtonClick_VibrateMedium)
    .Operation("OnButtonClick_VibrateHeavy", &HapticFeedbackController::OnButtonClick_VibrateHeavy)
    .Operation("DisableVibrations", &HapticFeedbackController::DisableVibrations);

namespace {
auto& Switch() { return Quillon::Indicators::IndicatorManager::GetController(Quillon::Indicators::IndicatorType::Vibration); }
}  // namespace

void HapticFeedbackController::OnFirstRun() {
  Switch().SetEnabled(true);
  UpdateHaptics();
}

void HapticFeedbackController::Vibrate(HapticDuration duration) {
  auto& haptics = Quillon::HapticsPackage::Haptics::Instance();
  if (!haptics.SupportsHaptics() || !Switch().Value()) return;
  switch (duration) {
    case HapticDuration::Light: return haptics.VibrateFor(LIGHT_VIBRATION_DURATION, 0.5f);
    case HapticDuration::Medium: return haptics.VibrateFor(MEDIUM_VIBRATION_DURATION, 0.5f);
    case HapticDuration::Heavy: return haptics.VibrateFor(HEAVY_VIBRATION_DURATION, 0.5f);
  }
}

void HapticFeedbackController::Vibrate(HapticDuration duration, const Object* target) {
  if (IsObjectVisible(target)) Vibrate(duration);
  else engine::Log::Message("Object is off-camera. Do not vibrate");
}

bool HapticFeedbackController::IsObjectVisible(const Object* target) const {
  if (!target || !mainCamera) return false;
  const Vec3 at = mainCamera->WorldToViewport(target->Position());
  // Only the object's position is tested, not its extent. The picture spans 0 to 1 in x and y, so
  // (0.5, 0.5) is its middle and (1.2, 0.5) lies outside. z must be positive because a point
  // behind the camera can still land within that range.
  return at.x >= 0 && at.x <= 1 && at.y >= 0 && at.y <= 1 && at.z > 0;
}

void HapticFeedbackController::DisableVibrations() {
  Switch().SetValue(!Switch().Value());
  UpdateHaptics();
  // The switch is already flipped here, so a true value means that vibration was just turned on
  // and there is nothing to report. The stat set to 1 below keeps later flips from sending the
  // event again.
  if (Switch().Value() || SavedStats::GetStat(Stats::HAPTICS_DISABLED_EVENT_SENT) == 1) return;
  QuillPulseEventsManager::SendCustomEvent("Others", "Haptics disabled", "Haptics",
                                           "disabled_in_" + engine::ToLower(EnumName(ScenesManagement::GetCurrentScene())),
                                           static_cast<int>(Quillon::SavedData::total_play_time));
  SavedStats::SetStat(Stats::HAPTICS_DISABLED_EVENT_SENT, 1);
}

void HapticFeedbackController::UpdateHaptics() { UpdateHaptics(!Switch().Value()); }
void HapticFeedbackController::UpdateHaptics(bool muted) {
  if (hapticsButton) hapticsButton->SetButtonImage(muted);
}
