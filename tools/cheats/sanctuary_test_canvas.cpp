// The shortcuts of the secret garden.

#include "game/economy/shop_controller.h"
#include "game/sanctuary/garden/gathering.h"
#include "game/sanctuary/garden/sanctuary_data.h"
#include "game/sanctuary/garden/sanctuary_manager.h"
#include "tools/cheats/test_canvas_controller.h"

REGISTER_COMPONENT(SanctuaryTestCanvasController);

// This class adds no groups of its own: its buttons appear in the shared "General" group, which
// calls this override. The base call must stay, or the coins would be gone from the garden.
void SanctuaryTestCanvasController::FillGeneralCheats(Page& page) {
  MapAndRoomTestCanvasController::FillGeneralCheats(page);
  // Each instance is fetched at the tap, not when the page is filled.
  page.Buttons({{"Add vegetables", [] { SanctuaryDataController::instance->AddFruitsCheat(); }},
                {"Grow all beds", [] { Sanctuary::Gathering::instance->SetToGrownCheat(); }},
                {"Unlock all companions", [] { SanctuaryDataController::instance->UnlockAllCompanions(); }},
                {"Unlock all clothes", [] { ShopController::instance->UnlockAllClothes(); }},
                {"Finish tutorial", [] { Sanctuary::SanctuaryManager::instance->SkipTutorial(); }}});
}
