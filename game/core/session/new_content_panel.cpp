#include "game/core/session/new_content_panel.h"

#include "game/core/panels/panels_controller.h"
#include "game/core/save/saved_stats.h"

REGISTER_COMPONENT(NewContentPanel)
    .Operation("Show", &NewContentPanel::Show)
    .Operation("Disable", &NewContentPanel::Disable)
    .Priority(-55);  // PlayerController asks for it when created

void NewContentPanel::OnFirstRun() {
  if (SavedStats::GetStat(updateName + UPDATE_STRING) > 0) object().Destroy();
  else if (PanelsController::instance && content) PanelsController::instance->AddPanelToList(*content);
}
void NewContentPanel::Show() {
  if (content) content->SetActive(true);
}
void NewContentPanel::Disable() {
  if (PanelsController::instance && content) PanelsController::instance->RemovePanelFromList(*content);
  object().Destroy();
  SavedStats::SetStat(std::string("easter") + UPDATE_STRING, 1);
}
