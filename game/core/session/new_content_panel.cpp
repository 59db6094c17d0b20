/*
 * Puts its content on the panel list at its first run, or destroys its object at once when the
 * saved count for updateName is above zero. Show only starts a routine, so the content appears
 * later.
 */
#include "game/core/session/new_content_panel.h"

#include "game/core/panels/buttons_controller.h"
#include "game/core/panels/panels_controller.h"
#include "game/core/panels/turns.h"
#include "game/core/save/saved_stats.h"

REGISTER_COMPONENT(NewContentPanel)
    .Operation("Show", &NewContentPanel::Show)
    .Operation("Disable", &NewContentPanel::Disable)
    .Priority(-55);  // PlayerController asks for it when created

void NewContentPanel::OnFirstRun() {
  if (WasClosed()) object().Destroy();
  else if (PanelsController::instance && content) PanelsController::instance->AddPanelToList(*content);
}
bool NewContentPanel::WasClosed() const { return SavedStats::GetStat(updateName + UPDATE_STRING) > 0; }
void NewContentPanel::Show() { StartRoutine(ShowInTurn()); }
Routine NewContentPanel::ShowInTurn() {
  // The turn is asked for only after the lesson is over.
  co_await Until([] { return ButtonsController::isLessonOver(); });
  co_await Turns::Of(*this, Turns::NewContent);
  SetActive(content, true);
}
void NewContentPanel::Disable() {
  // Off the list first, while content is still there to name.
  if (PanelsController::instance && content) PanelsController::instance->RemovePanelFromList(*content);
  object().Destroy();
  SavedStats::SetStat(std::string("easter") + UPDATE_STRING, 1);
}
