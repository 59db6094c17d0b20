/*
 * Offers the button into decor mode, holds the one chosen item and works the row of look buttons
 * for it. A tapped item asks TryToSelectItem, which opens the row; ChangeTheme then shows a look
 * on that item, at once or through a routine that waits until it is ready. Selecting, deselecting,
 * changing the look and leaving all stop that routine first, so a late look can't land on the
 * wrong item. DecorNavigationButton swaps the enter and exit buttons when decor mode reports that
 * it has begun or ended.
 */
#include "game/room/decor/decor_ui_controller.h"

#include "game/core/branches.h"
#include "game/core/log.h"
#include "game/core/panels/button_introduction_panel.h"
#include "game/core/panels/buttons_controller.h"
#include "game/core/panels/folding_button.h"
#include "game/core/room_contract.h"
#include "game/core/save/saved_stats.h"
#include "game/core/session/scenes_management.h"
#include "game/core/stats.h"
#include "game/room/decor/decor_controller.h"
#include "game/room/decor/theme_change_button.h"

namespace Decor {

REGISTER_COMPONENT(DecorUIController).Operation("DeselectItem", &DecorUIController::DeselectItem);
REGISTER_COMPONENT(DecorNavigationButton).Operation("OnEnterButtonClicked", &DecorNavigationButton::OnEnterButtonClicked);

void DecorUIController::OnCreated() {
  if (!Claim()) return;
  ButtonsController::onTryToEnableDecorButton.Add(*this, [this] { TryToEnableDecorButton(); });
}
void DecorUIController::OnFirstRun() {
  if (buttonsPanelGO) buttonsPanelGO->SetActive(false);
  if (ScenesManagement::IsActiveScene(Scenes::MainMap)) TryToEnableDecorButton();  // rooms have a controller that says when
}

// Where it hides behind another button, it waits for that one.
void DecorUIController::TryToEnableDecorButton() {
  const auto& intro = decorIntroductionPanel;
  // With minLevel 3, a request at level 2 ends here and one at level 3 goes on. Nothing is
  // remembered, so the button needs another request later.
  if (RoomContract::getCurrentLevel() < minLevel || (intro && intro->fold && !intro->fold->object().IsActive())) return;
  if (intro && SavedStats::GetStat(Stats::DECOR_PANEL_SHOWN) == 0) {
    // The stat is written by the callback, not here, so an introduction that doesn't get as far as
    // calling it is offered again at the next request.
    intro->StartIntroductionSequence([] { SavedStats::SetStat(Stats::DECOR_PANEL_SHOWN, 1); });
  } else if (decorButtonGO) {
    decorButtonGO->SetActive(true);
  }
}

void DecorUIController::DecorButtonSetInteractable(bool value) {
  if (auto* button = decorButtonGO ? decorButtonGO->Get<Button>() : nullptr) button->interactable = value;
}

// --- the thing that is chosen -------------------------------------------------------------------

bool DecorUIController::TryToSelectItem(DecorItem& item) {
  if (selectedItem_ == &item) return false;
  changing_.Stop();
  // Sent while GetSelectedItem still gives the last item, so listeners have to go by the argument.
  OnSelectionChanged(&item);
  if (selectedItem_) {
    // The row is reset and switched off for the old item before ShowButtons fills it for the new
    // one, and the old item drops a look that was only tried on.
    ResetButtons(true);
    selectedItem_->OnDeselectItem();
  }
  selectedItem_ = item;
  ShowButtons();
  return true;
}

void DecorUIController::DeselectItem() {
  changing_.Stop();
  // The choice is cleared before the item and the listeners hear of it. With nothing chosen no
  // signal goes out, but the row is still closed.
  if (const Ref<DecorItem> last = std::exchange(selectedItem_, nullptr)) {
    last->OnDeselectItem();
    OnSelectionChanged(nullptr);
  }
  if (buttonsPanelGO) buttonsPanelGO->SetActive(false);
  ResetButtons(true);
}

void DecorUIController::OnExitDecor() {
  Log::Message("Exiting Decor branch");
  changing_.Stop();
  if (buttonsPanelGO) buttonsPanelGO->SetActive(false);
  // Unlike DeselectItem this sends no OnSelectionChanged; the end of the visit is told by
  // ActiveBranch::onDecorExit, which DecorController sends before calling here.
  if (const Ref<DecorItem> last = std::exchange(selectedItem_, nullptr)) last->OnDeselectItem();
  ResetButtons(false);
}

void DecorUIController::ChangeTheme(Theme theme) {
  // Tapping a second look while the first still loads drops the first, so the last tap wins.
  changing_.Stop();
  if (selectedItem_ && selectedItem_->PrepareTheme(theme)) selectedItem_->ChangeTheme(theme, true, true);
  else if (selectedItem_) changing_ = StartRoutine(ShowWhenReady(theme));
  ResetButtons(false);
}

// Large pictures come a few frames later, so that none of them takes long.
Routine DecorUIController::ShowWhenReady(Theme theme) {
  // Also ends when the item is gone, since nothing would ever become ready then; that is why the
  // item is tested again before the change.
  co_await Until([this, theme] { return !selectedItem_ || selectedItem_->PrepareTheme(theme); });
  if (selectedItem_) selectedItem_->ChangeTheme(theme, true, true);
}

// --- the row ------------------------------------------------------------------------------------

void DecorUIController::ShowButtons() {
  // Needs selectedItem_ to be set, as each button is handed the item by reference.
  if (buttonsPanelGO) buttonsPanelGO->SetActive(true);
  for (const auto& button : buttons) {
    if (!button) continue;
    button->object().SetActive(true);
    button->OnItemSelected(*selectedItem_);
  }
}
void DecorUIController::ResetButtons(bool disable) {
  for (const auto& button : buttons) {
    if (!button) continue;
    if (disable) button->object().SetActive(false);
    button->ResetButton();
  }
}

bool DecorUIController::Covers(Vec3 place) const {
  constexpr float kMargin = 0.06f;  // of the picture's height: as large as a marker
  const Camera* eye = Camera::Main();
  if (!eye || !buttonsPanelGO || !buttonsPanelGO->IsActiveInHierarchy()) return false;
  const auto corners = buttonsPanelGO->Rectangle()->WorldCorners();
  // The margin is taken from the height for both directions: on a screen 1000 high it is 60, so a
  // row from 0 to 200 covers places up to 260. The panel's corners are compared with screen points
  // as they are, so both must use the same units.
  const Vec2 at(eye->WorldToScreen(place)), margin(kMargin * engine::Screen::Size().y);
  const Vec2 low = Vec2(corners[0]) - margin, high = Vec2(corners[2]) + margin;
  return at.x > low.x && at.x < high.x && at.y > low.y && at.y < high.y;
}

// --- in and out ---------------------------------------------------------------------------------

void DecorNavigationButton::OnCreated() {
  if (exitButton) exitButton->SetActive(false);
}
void DecorNavigationButton::OnFirstRun() {
  // The swap hangs on the signals and not on the tap, so a refused request leaves the buttons as
  // they were. The exit handler has to work while this object is inactive, because entering
  // switches it off.
  ActiveBranch::onDecorEnter.Add(*this, [this] {
    if (exitButton) exitButton->SetActive(true);
    object().SetActive(false);
  });
  ActiveBranch::onDecorExit.Add(*this, [this] {
    if (exitButton) exitButton->SetActive(false);
    object().SetActive(true);
  });
}
void DecorNavigationButton::OnEnterButtonClicked() {
  if (DecorController::instance) DecorController::instance->EnterDecor();
}

}  // namespace Decor
