/*
 * Cleared food flies from the board to the bowl, and every landing moves an item from spawnedFood_
 * to foodInBowl_. A meal falls due when enough has landed or when a wanted item lands; OnFrame
 * then starts it, and animation callbacks and delayed calls carry it from StartEating through
 * FinishEating to ResetEatParams. The bubble's clock does not advance while a meal is due. Delayed
 * steps look at isEating_ before they act, because a new level may have ended the meal in between.
 */
#include "game/minigames/match2/pet_controller.h"

#include "game/core/session/scenes_management.h"
#include "game/core/sound/sounds_controller.h"
#include "game/minigames/match2/level_manager.h"
#include "game/minigames/scene/base_pets_skin_controller.h"
#include "game/minigames/scene/goal_ui_container.h"

namespace Match2 {

REGISTER_COMPONENT(PetController)
    .Operation("OnPetClicked", &PetController::OnPetClicked)
    .Operation("ResetWinScreenSkeleton", &PetController::ResetWinScreenSkeleton)
    .Operation("PlayBarkingAnimOnWinScreen", &PetController::PlayBarkingAnimOnWinScreen)
    .Priority(-5);

void PetController::OnFirstRun() {
  std::string skin = ScenesManagement::instance->GetMiniGamePetSkin();
  // Only the skeleton in the game area is asked whether it has the skin, but the answer decides
  // for the whole list below.
  if (skin.empty() || !gameAreaPetSkeleton->HasSkin(skin)) skin = DEFAULT_PET_SKIN;
  for (const auto& pet : petSkeletonList)
    if (pet) BasePetsSkinController::Dress(*pet, skin, DEFAULT_PET_SKIN);
  MoveTo(petDefaultContainer, 0);
  gameAreaPetSkeleton->SetAnimation(DEFAULT_ANIM, 0).SetLoop();
  if (foodBubble) foodBubble->SetActive(false);
}

void PetController::OnFrame() {
  // Only landed food counts, not what is still in the air. Once set, the flag holds until
  // ResetEatParams clears it.
  if (FoodInBowl() >= MIN_FOOD_COUNT_BEFORE_EATING) shouldEat_ = true;
  // A running bark is played to its end first; shouldEat_ stays set, so the meal begins on a later
  // frame.
  if (shouldEat_ && !isEating_ && !gameAreaPetSkeleton->IsAnimationPlaying(0, ON_CLICK_ANIM)) StartEating();
  AdvanceBubble();
}

void PetController::OnNewLevel() {
  DisableFoodBubble();
  for (const auto& item : std::exchange(spawnedFood_, {}))
    if (item) item->Destroy();
  // A full reset puts the bubble's clock at 0, so no progress towards the next wish is carried
  // over from the last level.
  ResetEatParams(true);
  MoveTo(petDefaultContainer, 0.3f);
  gameAreaPetSkeleton->SetAnimation(DEFAULT_ANIM, 0).SetLoop();
  // Track 3 holds the happy animation that StartEating loops on the friend.
  if (auto* little = Friend()) little->SetEmptyAnimation(3);
}

// It keeps its place in the world and then walks over.
void PetController::MoveTo(const Ref<Object>& place, float seconds) {
  if (!place) return;
  Object& pet = gameAreaPetSkeleton->object();
  if (pet.Parent() != place.get()) pet.SetParent(place.get());
  // An earlier walk still under way would go on writing the position against the new one.
  Tweens::Cancel(pet);
  // Local zero is the origin of the new parent, so the parent has to be set before this.
  if (seconds > 0) Tweens::MoveLocal(pet, Vec3(0), seconds).SetEase(Ease::InOutQuad);
  else pet.SetLocalPosition(Vec3(0));
}

// --- the wish -------------------------------------------------------------------------------------

void PetController::AdvanceBubble() {
  const LevelManager* manager = LevelManager::instance.get();
  // With the default of 12 the bubble comes once more than 12 seconds have been counted. Pauses,
  // blocked input, a due meal and an open bubble are not counted.
  if (bubbleTimer_ > timeForBubble) {
    bubbleTimer_ = 0;
    EnableFoodBubble();
  } else if (manager && !manager->isGamePaused && manager->gameInputAllowed && !shouldEat_ && !(foodBubble && foodBubble->IsActive())) {
    bubbleTimer_ += Time::Delta();
  }
}

Asset<Sprite> PetController::GetActiveGoalSprite() const {
  std::vector<Asset<Sprite>> open;
  if (const LevelManager* manager = LevelManager::instance.get())
    for (const auto& goal : manager->goalUiContainers)
      if (goal && goal->object().IsActiveInHierarchy() && !goal->IsCompleted()) open.push_back(goal->GetGoalSprite());
  // With no goal visible and unfinished there is nothing to pick from, and the empty sprite means
  // no wish: IsFoodWanted is then false for whatever comes.
  return open.empty() ? Asset<Sprite>() : Random::Pick(open);
}

void PetController::EnableFoodBubble() {
  wantedFood_ = GetActiveGoalSprite();
  if (wantedFood_ && foodBubbleImage) foodBubbleImage->sprite = wantedFood_;
  if (foodBubble) foodBubble->SetActive(true);
}

void PetController::DisableFoodBubble() {
  // The wish is dropped before the early return below, so it goes even when there is no bubble on
  // show.
  wantedFood_ = {};
  // Lifts a clock that was set back below 0, and leaves progress above 0 as it is.
  bubbleTimer_ = std::max(0.0f, bubbleTimer_);
  if (!foodBubble || !foodBubble->IsActive()) return;
  foodBubble->SetActive(false);
  // The burst hangs on the bubble's parent, since the bubble itself has just been switched off and
  // would hide its children.
  if (!foodBubbleParticles.empty())
    if (Object* burst = engine::Templates::Make(foodBubbleParticles, foodBubble->Parent())) burst->SetPosition(foodBubble->Position());
}

// --- food flies into the bowl ---------------------------------------------------------------------

// In pixels of the window, like all places here.
Vec2 PetController::PosOffset(bool onlyHorizontal) const {
  const float unit = engine::kPixelsPerUnit * foodContainer->WorldScale().x;
  const float x = Random::Range(offsetRange.x, offsetRange.y);
  // The target gets a sideways offset only, so items spread across the bowl but come down at one
  // height.
  return Vec2(x, onlyHorizontal ? 0 : Random::Range(offsetRange.x, offsetRange.y)) * unit;
}

void PetController::SpawnFoodToBowl(Vec3 spawnPos, const std::vector<Asset<Sprite>>& sprites, int tilesCleared) {
  if (sprites.empty() || !foodContainer || !bowlTarget || !gameCam) return;
  // FinishEating reads this time to tell whether food is still coming; it is taken at the throw,
  // not at the landing.
  lastFoodAddedTime_ = Time::Now();
  // The cleared tiles are shared evenly among the foods: 9 tiles and 2 foods give 4 items of each,
  // 3 tiles and 5 foods give 0, raised to 1, and 20 tiles of one food are cut to 7.
  const int count = Clamp(tilesCleared / static_cast<int>(sprites.size()), 1, MOST_ITEMS_OF_A_FOOD);
  // The spawn place is in the world and must be converted; the bowl's position is already in
  // window pixels.
  const Vec2 from(gameCam->WorldToScreen(spawnPos)), to(bowlTarget->Position());
  int number = 0;
  for (const auto& food : sprites) {
    // Must be asked before DisableFoodBubble, which clears the wish. The copy in wanted then goes
    // with each item of this food.
    const bool wanted = wantedFoodEaten_ = IsFoodWanted(food);
    if (wanted) {
      DisableFoodBubble();
      // Sets the clock back by one flight, to -0.8 by default, as it stood at 0 while the bubble
      // was open.
      bubbleTimer_ -= animDuration;
    }
    for (int i = 0; i < count; ++i) {
      Object* item = engine::Templates::Make(foodPrefab, foodContainer.get());
      if (!item) return;
      if (auto* picture = item->Get<Image>()) picture->sprite = food;
      spawnedFood_.emplace_back(item);
      // The number runs on across all foods, so items leave one after another: the ninth starts
      // 0.4 seconds after the first.
      Fly(*item, from + PosOffset(false), to + PosOffset(true), 0.05f * static_cast<float>(number++), wanted);
    }
  }
}

void PetController::Fly(Object& item, Vec2 from, Vec2 to, float delay, bool wanted) {
  const float unit = engine::kPixelsPerUnit * foodContainer->WorldScale().x;
  item.SetPosition({from, 0});
  Tweens::Value(item, 0.0f, 1.0f, animDuration,
                [this, &item, from, to, unit](float part) {
                  // A straight line from start to bowl, with the curve's height added on top in
                  // the same units as the offsets.
                  item.SetPosition({Lerp(from, to, part) + Vec2(0, curve.At(part) * unit), 0});
                })
      .SetDelay(delay)
      .OnComplete([this, &item, wanted] { Land(item, wanted); });
  Tweens::Scale(item, targetScale, animDuration).SetDelay(delay).SetEase(Ease::InQuad);
  Tweens::RotateEuler(item, {0, 0, Random::Range(rotationRange.x, rotationRange.y)}, animDuration).SetDelay(delay);
}

void PetController::Land(Object& item, bool wanted) {
  // Found by identity, so the item leaves the flying list before it joins the landed one and is
  // not held in both.
  std::erase_if(spawnedFood_, [&](auto& one) { return one.get() == &item; });
  foodInBowl_.emplace_back(item);
  if (bowlFoodContainer) item.SetParent(bowlFoodContainer.get());
  // One wanted item is enough for a meal, however little lies in the bowl.
  if (wanted) shouldEat_ = true;
  // During a meal the bowl loops its eating animation, which this one would replace.
  if (!isEating_) MoveBowl("land");
}

void PetController::MoveBowl(const char* animation, bool loop) {
  for (const auto* half : {&bowl, &bowlBack}) {
    if (!*half) continue;
    (*half)->StopAnimationOnTrack(0);
    (*half)->SetAnimation(animation, 0);
    if (loop) (*half)->SetLoop();
  }
}

// --- eating ---------------------------------------------------------------------------------------

void PetController::StartEating() {
  // Keeps OnFrame from starting the same meal again on the next frame.
  isEating_ = true;
  DisableFoodBubble();
  MoveTo(petDefaultContainer, 0.1f);
  const char* first = Random::Range(0, 2) == 0 ? "adult00minigameEatFirst" : "adult00minigameEatFirst2";
  gameAreaPetSkeleton->SetAnimation(first, 0).SetOnComplete(*this, [this](auto&) {
    gameAreaPetSkeleton->SetAnimation("adult00minigameEatSecond", 0).SetLoop();
    MoveBowl("eat", true);
    if (auto* sounds = Sounds::SoundsController::instance.get()) sounds->PlayOnce(EAT_SOUND, true, petAudioSource.get());
    Tweens::Call(*this, 3.5f, [this] { FinishEating(); });
  });
  const float length = gameAreaPetSkeleton->GetAnimationDuration(first);
  // The walk to the bowl takes the last fifth of the first clip: if that lasts 2 seconds, it
  // starts at 1.6 and takes 0.4, arriving as the clip ends.
  Tweens::Call(*this, length * 0.8f, [this, length] {
    if (isEating_) MoveTo(petEatingContainer, length * 0.2f);
  });
  if (auto* little = Friend()) little->SetAnimation(Random::Range(0, 2) == 0 ? "03happy1" : "03happy2", 3).SetLoop();
}

// While food keeps coming it goes on.
void PetController::FinishEating() {
  if (!isEating_) return;
  // Food thrown 1 second ago puts the end off by another 1.5 seconds, and so on until the last
  // throw is more than 1.5 seconds old.
  if (Time::Now() - lastFoodAddedTime_ <= 1.5) return void(Tweens::Call(*this, 1.5f, [this] { FinishEating(); }));
  // Clears isEating_ before the swallow, so a new meal can already begin while that clip plays.
  ResetEatParams(false);
  const char* const swallow = "adult00minigameEatThird";
  gameAreaPetSkeleton->SetAnimation(swallow, 0).SetOnComplete(*this, [this](auto&) {
    gameAreaPetSkeleton->SetAnimation(DEFAULT_ANIM, 0).SetLoop();
  });
  Tweens::Call(*this, gameAreaPetSkeleton->GetAnimationDuration(swallow), [this] {  // even if a tap made it bark meanwhile
    // If a new meal has begun since, the dog's place and the friend's mood belong to that one.
    if (isEating_) return;
    MoveTo(petDefaultContainer, 0.5f);
    if (auto* little = Friend()) little->SetEmptyAnimation(3);
  });
}

void PetController::ResetEatParams(bool fullyResetTimer) {
  // Has to come before the flags are cleared, as it reads isEating_. A bowl that was idle and
  // empty is left alone.
  if (isEating_ || !foodInBowl_.empty()) MoveBowl("empty");
  isEating_ = shouldEat_ = false;
  // A granted wish or a full reset starts the wait anew. After any other meal the clock is held
  // between 4.8 and 11 by default, so the next bubble is between 1 and 7.2 counted seconds away.
  bubbleTimer_ = wantedFoodEaten_ || fullyResetTimer ? 0 : Clamp(bubbleTimer_, 0.4f * timeForBubble, timeForBubble - 1);
  wantedFoodEaten_ = false;
  if (auto* sounds = Sounds::SoundsController::instance.get()) sounds->StopPlaying(EAT_SOUND, petAudioSource.get());
  for (const auto& item : std::exchange(foodInBowl_, {}))
    if (item) item->Destroy();
}

// --- taps -----------------------------------------------------------------------------------------

void PetController::OnPetClicked() {
  Object* hearts = heartParticles.empty() ? nullptr : engine::Templates::Make(heartParticles, &gameAreaPetSkeleton->object());
  auto* effect = hearts ? hearts->Get<engine::InterfaceParticles>() : nullptr;
  if (effect && Time::Now() - lastClickTime_ < 0.5)  // who taps fast gets fewer at a time
    for (auto& burst : effect->bursts) burst.repeats = 1;
  // Every tap renews the time, so steady fast tapping keeps the hearts few.
  lastClickTime_ = Time::Now();
  Bark();
}

void PetController::Bark() {
  // shouldEat_ stays true through the whole meal, so this covers both waiting for food and eating.
  if (shouldEat_ || gameAreaPetSkeleton->IsAnimationPlaying(0, ON_CLICK_ANIM)) return;
  if (auto* sounds = Sounds::SoundsController::instance.get()) sounds->PlayOnce(BARK_SOUND, false, petAudioSource.get(), BARK_START);
  // Sound and animation start at the same offset to stay together.
  gameAreaPetSkeleton->SetAnimation(ON_CLICK_ANIM, 0, BARK_START).SetOnComplete(*this, [this](auto&) {
    gameAreaPetSkeleton->SetAnimation(DEFAULT_ANIM, 0).SetLoop();
  });
  if (auto* little = Friend())
    little->SetAnimation("04specialIdle", 4).SetOnComplete(*this, [little](auto&) { little->SetAnimation("00idle", 4).SetLoop(); });
}

// --- the win screen -------------------------------------------------------------------------------

void PetController::ResetWinScreenSkeleton() {
  if (!gameWonPopupSkeleton) return;
  gameWonPopupSkeleton->StopAnimationOnTrack(0);
  gameWonPopupSkeleton->SetToSetupPose();
  // Brings the setup pose into the skeleton now, after the track has been stopped.
  gameWonPopupSkeleton->UpdateSkeleton();
  if (gameWonAudioSource) gameWonAudioSource->Stop();
}

void PetController::PlayBarkingAnimOnWinScreen() {
  if (!gameWonPopupSkeleton) return;
  if (auto* sounds = Sounds::SoundsController::instance.get()) sounds->PlayOnce(BARK_SOUND, false, gameWonAudioSource.get(), BARK_START);
  gameWonPopupSkeleton->SetAnimation(ON_CLICK_ANIM, 0, BARK_START).SetOnComplete(*this, [this](auto&) {
    gameWonPopupSkeleton->SetAnimation(WALK_ANIM, 0).SetLoop();
    if (gameWonAudioSource) gameWonAudioSource->Stop();
  });
}

// --- sound and the little friend --------------------------------------------------------------------

void PetController::UnmuteSound() {
  auto* sounds = Sounds::SoundsController::instance.get();
  if (!petAudioSource || (sounds && sounds->GetSoundsMuted())) return;
  // A fade still running would go on lowering the volume and mute the source at its end.
  Tweens::Cancel(audioTweenId_);
  petAudioSource->mute = false;
  petAudioSource->volume = MAX_VOLUME;
}
void PetController::GraduallyMuteSound(float duration) {
  if (!petAudioSource) return;
  // The fade starts from full volume, whatever it was before. Its id is kept for UnmuteSound.
  petAudioSource->volume = MAX_VOLUME;
  audioTweenId_ = Tweens::Volume(*petAudioSource, 0, duration).OnComplete([this] { petAudioSource->mute = true; }).Id();
}

void PetController::SetCompanion(Companion::MinigameCompanionController& companion) {
  companion_ = companion;
  if (auto* little = Friend()) {
    // Idling and barking use track 4 and the meal uses track 3, so track 0 is emptied.
    little->SetEmptyAnimation(0);
    little->SetAnimation("00idle", 4).SetLoop();
  }
}
void PetController::FadeCompanion(float value, float duration) {
  if (auto* little = Friend())
    Tweens::Value(*this, little->GetAlpha(), value, duration, [little](float alpha) { little->SetAlpha(alpha); });
}

}  // namespace Match2
