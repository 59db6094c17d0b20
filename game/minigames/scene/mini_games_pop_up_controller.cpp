#include "game/minigames/scene/mini_games_pop_up_controller.h"

#include "game/core/panels/button_on_click.h"
#include "game/core/panels/panels_controller.h"
#include "game/core/places.h"
#include "game/core/save/saved_stats.h"
#include "game/core/stats.h"

REGISTER_COMPONENT(MiniGamesPopUpController).Operation("EnableMiniGames", &MiniGamesPopUpController::EnableMiniGames);

namespace {

void Show(const std::vector<Ref<Object>>& all, bool show) {
  for (const auto& one : all)
    if (one) one->SetActive(show);
}

}  // namespace

void MiniGamesPopUpController::OnCreated() {
  if (!PanelsController::instance || !panel) return;
  PanelsController::instance->AddPanelToList(*panel);
  PanelsController::instance->miniGamesPanel = panel;
}

void MiniGamesPopUpController::EnableMiniGames() {
  const auto isOpen = [](MapObjectEnum room) { return SavedStats::GetStat(EnumName(room) + "_" + Stats::GIFT_BOX_LVL) >= LEVEL_TO_PLAY; };
  const bool cats = isOpen(MapObjectEnum::CatsRoom), bunnies = isOpen(MapObjectEnum::BunniesRoom);
  Show(catsLocks, !cats);
  Show(catsPlayButtons, cats);
  Show(bunniesLocks, !bunnies);
  Show(bunniesPlayButtons, bunnies);
  for (auto* play : panel->GetAllInChildren<ButtonOnClick>(true))
    if (play->loadScene) play->object().Parent()->SetActive(engine::Scenes::Exists(EnumName(play->scene)));
}
