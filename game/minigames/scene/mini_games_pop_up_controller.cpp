/*
 * Decides for two rooms whether locks or play buttons are shown. The room's gift box level opens
 * it, and a second saved stat remembers that the unlocking has been started, so the animation
 * belongs to the first showing after the room has opened.
 */
#include "game/minigames/scene/mini_games_pop_up_controller.h"

#include "game/core/panels/button_on_click.h"
#include "game/core/panels/panels_controller.h"
#include "game/core/save/saved_stats.h"
#include "game/core/sound/sounds_controller.h"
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
  ShowRoom(MapObjectEnum::CatsRoom, catsLocks, catsPlayButtons);
  ShowRoom(MapObjectEnum::BunniesRoom, bunniesLocks, bunniesPlayButtons);
  // The button's parent is switched, not the button itself, so a game whose scene does not exist
  // disappears whatever ShowRoom decided about its lock.
  for (auto* play : panel->GetAllInChildren<ButtonOnClick>(true))
    if (play->loadScene) play->object().Parent()->SetActive(engine::Scenes::Exists(EnumName(play->scene)));
}

void MiniGamesPopUpController::ShowRoom(MapObjectEnum room, const std::vector<Ref<Object>>& locks,
                                        const std::vector<Ref<Object>>& playButtons) {
  const bool isOpen = SavedStats::GetStat(EnumName(room) + "_" + Stats::GIFT_BOX_LVL) >= LEVEL_TO_PLAY;
  const std::string seen = EnumName(room) + "_" + OPENED;
  const bool isNew = isOpen && SavedStats::GetStat(seen) == 0;
  // At level 2 the locks stay. At level 3 the first showing still starts with locks, which then
  // fall; later ones start with the play buttons.
  Show(locks, !isOpen || isNew);
  Show(playButtons, isOpen && !isNew);
  if (!isNew) return;
  // Saved before the animation starts: if that is cut short, the next showing goes straight to the
  // play buttons.
  SavedStats::SetStat(seen, 1);
  // The lists are captured by value, because the call outlives this method's arguments. Locks and
  // buttons are paired by index, and a surplus in either list is left alone.
  Tweens::Call(*this, 1.1f, [this, locks, playButtons] {
    Sounds::SoundsController::PlayShot("VQ-gift-collect");
    for (std::size_t i = 0; i < std::min(locks.size(), playButtons.size()); ++i)
      if (locks[i]) Unlock(*locks[i], playButtons[i]);
  });
}

// The padlock falls, the veil fades, and one can play.
void MiniGamesPopUpController::Unlock(Object& lock, const Ref<Object>& playButton) {
  if (Object* padlock = lock.Find("Padlock")) {
    Tweens::RotateEuler(*padlock, {0, 0, -70}, 0.5f);
    Tweens::MoveLocalY(*padlock, padlock->LocalPosition().y - 130, 0.5f).SetEase(Ease::InQuad);
  }
  // The lock is switched off once it is invisible, and the play button appears in the same moment,
  // so the two do not overlap.
  Tweens::GroupAlpha(lock, 0, 0.5f).OnComplete([&lock, playButton] {
    lock.SetActive(false);
    if (!playButton) return;
    playButton->SetActive(true);
    engine::Templates::Make("core/stars", playButton.get());
  });
}
