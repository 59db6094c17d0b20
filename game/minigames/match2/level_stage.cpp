// What LevelManager shows: the camera over the board, the frame around it, the screens and the numbers.

#include "engine/ui/canvas.h"
#include "game/minigames/match2/level_manager.h"
#include "game/minigames/match2/pet_controller.h"
#include "game/minigames/scene/goal_ui_container.h"

namespace Match2 {

// The stage is laid out from the board's size and the window's shape: the camera is sized first,
// then moved so that the board stands at the right, and the frame and the picnic are fitted to the
// result. The rest fades, shows and hides the game area and the screens, and animates turns,
// combos and coins. Nothing here decides a result; the coin counters read rewardData_, which has
// to be filled before they run. Fades and pop-ups cancel the earlier tween on their object, so
// that a late ending cannot undo a new start.
constexpr float kRim = 0.43f;  // of the board's frame

// --- the camera -----------------------------------------------------------------------------------

// The board fits the window with room for the dog on its left.
void LevelManager::SetupCamera(float aspect) {
  if (!gameCam || !spawnedLevel || aspect <= 0) return;
  const float cell = spawnedLevel->GetBackgroundTileSize();
  const float width = cell * static_cast<float>(spawnedLevel->Width()), height = cell * static_cast<float>(spawnedLevel->Height());
  const float margin = aspect / 1.7777778f * (widthOffsetPercent / 100);
  // The camera's size is half the height it sees. At 16:9 and 90 percent, a board 8 wide wants a
  // view 15.2 wide, so a size of 4.275; 8 high with 32 percent on top wants 5.28, and the larger
  // one wins.
  float byWidth = width * (1 + margin) / aspect * 0.5f;
  // In narrow windows the view also grows with the share that the safe area cuts off on the left.
  if (aspect < 1.4f && safeAreaRect && safeAreaRect->Rectangle())
    byWidth += 2 * byWidth * aspect * safeAreaRect->Rectangle()->anchorMin.x * 1.75f / margin;
  gameCam->size = std::max(byWidth, height * (1 + heightOffsetPercent / 100) * 0.5f);

  const Vec2 corner = spawnedLevel->topCornerPos;
  // topCornerPos is the centre of the first cell, not its outer corner, hence the cell taken off:
  // 8 cells of 1 put the middle 3.5 away from it.
  const Vec3 middle(corner.x + (width - cell) / 2, corner.y - (height - cell) / 2, 0);
  Object& camera = gameCam->object();
  camera.Parent()->SetPosition({middle.x, middle.y + 0.5f, camera.Parent()->Position().z});
  // This puts the window's right edge boardMargin beyond the board. The board's edge is width / 2
  // from the parent, and half the view is size * aspect, so whatever width is to spare falls to
  // the left.
  camera.SetLocalPosition({width / 2 + boardMargin - gameCam->size * aspect, 0, 0});
  PlaceFrame(middle, {width, height});
  // A screen is 10.8 units high in the drawings; in a narrow one the picnic is smaller, so that its bowl stands beside the board.
  constexpr float kPicnicWidth = 7.8f;
  // One unit of the drawings in world units, and the room left of the frame.
  const float unit = gameCam->size / 5.4f, left = 2 * gameCam->size * aspect - width - boardMargin - kRim;
  const float picnic = std::min(1.0f, left / unit / kPicnicWidth);
  // A smaller picnic asks for a wider canvas in the same measure: at 0.75 the least width grows by
  // a third.
  if (auto* canvas = pupCanvasGroup ? pupCanvasGroup->Get<engine::Canvas>() : nullptr) canvas->leastWidth = canvas->reference.y * aspect / picnic;
  if (!viewCorner) return;
  // The lower left corner of the view, seen from the camera; the scale lets the children be placed
  // in units of the drawings.
  viewCorner->SetLocalPosition({-gameCam->size * aspect, -gameCam->size, 10});
  viewCorner->SetLocalScale(Vec3(unit * picnic));
}

// The picture's origin is its upper left corner; the field inside is where its rims end.
void LevelManager::PlaceFrame(Vec3 middle, Vec2 size) {
  if (!boardFrame) return;
  constexpr float kLowerRim = 0.6f, kEarX = 0.36f, kEarY = -0.27f;
  // The lower rim is deeper than the others: a field of 8 by 8 gets a picture of 8.86 by 9.03.
  const Vec2 whole = size + Vec2(2 * kRim, kRim + kLowerRim);
  boardFrame->SetPosition(middle + Vec3(-size.x / 2 - kRim, size.y / 2 + kRim, 0));
  if (auto* picture = boardFrame->Get<SpriteRenderer>()) picture->size = whole;
  if (Object* left = boardFrame->Find("Ear Left")) left->SetLocalPosition({kEarX, kEarY, 0});
  if (Object* right = boardFrame->Find("Ear Right")) right->SetLocalPosition({whole.x - kEarX, kEarY, 0});
}

void LevelManager::FlapEars(int tilesCleared) {
  if (!boardFrame || tilesCleared < Level::TILE_COUNT_FOR_POWERUP) return;
  // The swing grows by 2 for each tile: 10 tiles give 28, and from 13 on it stays at 34.
  const float most = std::min(34.0f, 8 + 2 * static_cast<float>(tilesCleared));
  for (const auto& [name, side] : {std::pair{"Ear Left", -1.0f}, std::pair{"Ear Right", 1.0f}}) {
    Object* ear = boardFrame->Find(name);
    if (!ear) continue;
    Tweens::Cancel(*ear);
    Tweens::Value(*ear, 0.0f, 1.0f, 1, [ear, turn = side * most](float part) {
      // Nearly three swings that die away; the squared factor reaches zero at the end, so the ear
      // comes to rest straight. The side's sign makes the two ears mirror each other.
      ear->SetLocalEuler({0, 0, turn * std::sin(part * 18) * (1 - part) * (1 - part)});
    });
  }
}

// --- the screens ----------------------------------------------------------------------------------

Routine LevelManager::EndScreenPopup(Ref<Object> screen) {
  // With a delay of 1 the area fades for 0.55 seconds and stays empty for another 0.3 before the
  // screen comes. The board is hidden last, when the screen is already up.
  SetActiveGameArea(false, onFinishDelay * 0.55f);
  co_await Seconds(onFinishDelay * 0.85f);
  SetActiveGameCanvas(false);
  SetActive(screen, true);
  SetActiveSceneObjects(false);
}

void LevelManager::SetActiveGameCanvas(bool value) {
  for (const auto& panel : goalUiContainers) {
    if (!panel) continue;
    if (value) panel->PrepareForLevel();
    else panel->object().SetActive(false);
  }
  if (pupCanvasGroup) pupCanvasGroup->object().SetActive(value);
  SetActiveGameArea(value, 0);
}

void LevelManager::SetActiveGameArea(bool value, float duration) {
  const float alpha = value ? 1 : 0;
  if (gameAreaCanvasGroup) {
    Tweens::Cancel(gameAreaCanvasGroup->object());
    // Input follows the new state at once, while the picture is still fading, so nothing can be
    // pressed on the way out.
    gameAreaCanvasGroup->interactable = gameAreaCanvasGroup->catchesHits = value;
    Tweens::GroupAlpha(gameAreaCanvasGroup->object(), alpha, duration).SetEase(Ease::OutQuart);
  }
  if (!value)
    for (const auto& panel : goalUiContainers)
      if (panel) panel->DisableOutline();
  if (!PetController::instance) return;
  PetController::instance->FadeCompanion(alpha, duration);
  if (value) PetController::instance->UnmuteSound();
  else PetController::instance->GraduallyMuteSound(duration);
}

void LevelManager::SetActiveSceneObjects(bool value) {
  SetActive(tilesParent_, value);
  SetActive(backgroundTilesParent_, value);
  SetActive(boardFrame, value);
}
void LevelManager::DisableGameOverCanvas() {
  for (const auto* screen : {&winScreen, &outOfMovesScreen, &gameOverScreen, &pauseScreen}) SetActive(*screen, false);
}

// --- the numbers ----------------------------------------------------------------------------------

void LevelManager::ShowTurns(int turnsLeft) {
  if (!turnsLeftImage) return;
  // The warning picture starts at FEW_TURNS itself: 5 turns show it, 6 do not.
  turnsLeftImage->sprite = turnsLeft <= FEW_TURNS ? fewTurnsSprite : turnsSprite;
  PulsateOnce(turnsLeftImage->object(), 1.12f, 0.2f);
}

void LevelManager::RewardForCombo(int movesRewarded) {
  if (!comboRewardText) return;
  comboRewardText->Show(movesRewarded);
  Object& badge = comboRewardText->object().Parent() ? *comboRewardText->object().Parent() : comboRewardText->object();
  // An earlier badge may still be waiting to shrink; left running, it would switch the new one
  // off.
  Tweens::Cancel(badge);
  badge.SetActive(true);
  badge.SetLocalScale(Vec3(0));
  Tweens::Scale(badge, Vec3(1), 0.5f).SetEase(Ease::OutBack).OnComplete([&badge] {
    Tweens::Scale(badge, Vec3(0), 0.25f).SetDelay(0.8f).OnComplete([&badge] { badge.SetActive(false); });
  });
}

void LevelManager::AnimateCoinGainWin() {
  if (coinVisual) PulsateOnce(*coinVisual, 1.5f, 0.55f);
  if (rewardData_ && rewardText) rewardText->CountUpTo(rewardData_->reward);
}
void LevelManager::AnimateCoinGainGameOver() {
  if (coinVisualGameOver) PulsateOnce(*coinVisualGameOver, 1.5f, 0.55f);
  if (rewardData_ && rewardGameOverText) rewardGameOverText->CountUpTo(rewardData_->reward);
}

}  // namespace Match2
