// The console's Settings tab: the developers' switches.

#include "game/core/log.h"
#include "game/core/save/saved_stats.h"
#include "game/core/session/game_manager.h"
#include "tools/cheats/cheats_controller.h"
#include "tools/console/debug_console.h"

namespace {

using Quillon::Utils::Debug::Console::DebugConsole;
using Quillon::Utils::Debug::Console::Page;

// Where no scene is played there is no controller; the next one finds the wish.
void AddSwitch(Page& page, const char* name, const char* stat, void (CheatsController::*enable)(), void (CheatsController::*disable)()) {
  // The state shown is read from the saved stat and not from the controller. The controller writes
  // each change there too, so the switch is right with a scene and without one.
  page.Switch(
      name, [stat] { return SavedStats::GetStat(stat) == 1; },
      [=](bool on) {
        // With a controller the change goes through its own method, which also shows or hides the
        // canvas. Without one only the stat is written, and OnCreated of the next controller reads
        // it.
        if (CheatsController* cheats = CheatsController::instance.get()) (cheats->*(on ? enable : disable))();
        else SavedStats::SetStat(stat, on);
      });
}
// The flag is captured by reference and must outlive the page, as the static members of
// GameManager do.
void AddAdSwitch(Page& page, const char* name, bool& shown, const char* hiddenStat) {
  page.Switch(
      name, [&shown] { return shown; },
      [&shown, hiddenStat](bool on) {
        shown = on;
        // The stat says "hidden" while the switch says "shown", so the value is turned round:
        // switching the ads on stores false. The flag takes effect in this run, the stat is what
        // is kept.
        SavedStats::SetStat(hiddenStat, !on);
      });
}

void FillSettings(Page& page) {
  using Cheats = CheatsController;
  AddSwitch(page, "Cheats", Stats::CHEATS_ENABLED, &Cheats::EnableCheats, &Cheats::DisableCheats);
  AddSwitch(page, "Age changer", Stats::AGE_CHANGER_ENABLED, &Cheats::EnableAgeChanger, &Cheats::DisableAgeChanger);
  AddSwitch(page, "Marketing (hide the interface)", Stats::MARKETING_ENABLED, &Cheats::EnableMarketing, &Cheats::DisableMarketing);
  AddSwitch(page, "FPS tracking", Stats::FPS_TRACKING_ENABLED, &Cheats::EnableFpsTracking, &Cheats::DisableFpsTracking);
  AddSwitch(page, "Skeleton animations", Cheats::SKELETON_ANIMS_VIEW_ENABLED, &Cheats::EnableSkeletonAnimsView,
            &Cheats::DisableSkeletonAnimsView);
  AddSwitch(page, "Camera settings", Stats::CAMERA_CONTROL_VIEW_ENABLED, &Cheats::EnableCameraControlView,
            &Cheats::DisableCameraControlView);
  AddAdSwitch(page, "Interstitials in the game", GameManager::showInterstitials, Stats::HIDE_INTERSTITIALS);
  AddAdSwitch(page, "Rewarded ads in the game", GameManager::showRewarded, Stats::HIDE_REWARDED);
  // Logging has no stat here; its state is asked from the log itself.
  page.Switch("Logging", Log::IsOn, [](bool on) { on ? LogWrapperManager::EnableLogging() : LogWrapperManager::DisableLogging(); });
}

// Initialising this constant adds the tab; nothing else has to call FillSettings.
[[maybe_unused]] const bool areSettingsKnown = DebugConsole::AddDefaultTab({.order = 85, .name = "Settings", .fill = FillSettings});

}  // namespace
