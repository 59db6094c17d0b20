/*
 * Runs the start screen while the next scene loads in the background. SceneSelector names the
 * scene, Loader starts the load and feeds its progress to the bar, and the intro animation sets
 * the pace: its "loader" event reveals the bar and its "sound" event starts the tune. The scene
 * may open only when the bar has reported that it is full and the looping animation has begun.
 */
#include "game/core/session/loader.h"

#include "game/core/places.h"
#include "game/core/save/saved_stats.h"
#include "kit/core/indicators.h"

REGISTER_COMPONENT(ProgressBar);
REGISTER_COMPONENT(Loader);
REGISTER_COMPONENT(SceneSelector);
REGISTER_COMPONENT(IntroSoundController);

// There is no SoundsController yet that would heed the player's switch.
static void PlayTune(AudioSource& player, const Asset<AudioClip>& tune) {
  using namespace Quillon::Indicators;
  player.mute = !IndicatorManager::GetController(IndicatorType::Music).Value();
  player.clip = tune;
  player.Play();
}

// --- the bar ------------------------------------------------------------------------------------

void ProgressBar::OnCreated() {
  fillImage_ = Get<Image>();
  fillText_ = Get<Text>();
}

void ProgressBar::OnFrame() {
  // Runs one frame after the full bar was drawn. Clearing the events makes each handler run once;
  // one added to doneEvent_ later runs on the next frame.
  if (isDone_) {
    doneEvent_();
    doneEvent_.Clear();
    changeEvent_.Clear();
    return;
  }
  const int percent = static_cast<int>(value_ * 100);
  changeEvent_(static_cast<float>(percent));
  if (fillImage_) fillImage_->fillAmount = value_;
  // Exactly 1 still reads 100%; only a value above it shows the other text.
  if (fillText_) fillText_->Set(value_ <= 1 ? std::to_string(percent) + "%" : " Done!");
  isDone_ = value_ >= 1;
}

// --- the loader ---------------------------------------------------------------------------------

void Loader::OnCreated() {
  if (progressBar) {
    progressBar->OnFrame();  // draws its first value
    progressBar->SetValue(progressValue_);
  }
  if (progressBarHolder) progressBarHolder->SetActive(false);
  StartRoutine(LoadMap());
}

void Loader::OnFirstRun() {
  if (!skeleton_animation) return;
  engine::AnimationState& state = skeleton_animation->State();
  // The first animation to complete hands over to the loop, which OnFrame waits for before it
  // opens the scene.
  state.onComplete.Once(*this, [this](engine::TrackEntry&) { skeleton_animation->State().Set(0, loop_animation, true); });
  state.onEvent.Add(*this, [this](engine::TrackEntry&, const engine::SkeletonEvent& event) { OnAnimationEvent(event.name); });
}

Routine Loader::LoadMap() {
  co_await NextFrame();  // by then the selector has chosen, whichever of the two was created first
  load_ = engine::Scenes::LoadInBackground(sceneToLoad.empty() ? EnumName(Scenes::DogRoom) : sceneToLoad);
  while (load_ && !load_->IsDone()) {
    const float progress = load_->Progress();
    // A load progress of 0.9 counts as complete, so 0.45 shows as half. Until then the timer
    // restarts each frame and the bar creeps; afterwards it grows to a full second, when the Lerp
    // lands exactly on 1 and the bar can finish.
    if (progress < 0.9f) timer_ = 0;
    progressValue_ = progress < 0.9f ? Clamp01(progress / 0.9f) : 1;
    co_await NextFrame();
  }
}

void Loader::OnFrame() {
  // Both conditions are needed: a fast load would otherwise cut the intro short.
  if (load_ && sceneLoaded_ && skeleton_animation && skeleton_animation->AnimationOnTrack0() == loop_animation)
    load_->AllowActivation(true);
  if (!load_ || !progressBar) return;
  timer_ += Time::Delta();
  progressBar->SetValue(Lerp(progressBar->Value(), progressValue_, Clamp01(timer_)));
}

void Loader::OnAnimationEvent(const std::string& name) {
  if (name == "loader") ShowLoader();
  if (name == "sound" && audioPlayer) {
    PlayTune(*audioPlayer, intro);
  }
}

void Loader::ShowLoader() {
  if (progressBarHolder) progressBarHolder->SetActive(true);
  if (!progressBar) return;
  // Jumps to the real progress, as the bar may have lagged behind while it was hidden.
  progressBar->SetValue(progressValue_);
  progressBar->OnDone(*this, [this] { sceneLoaded_ = true; });
}

void SceneSelector::OnCreated() {
  const std::string scene = SavedStats::GetStringStat("last_scene", "DogRoom");
  // A saved name that is no longer a scene becomes empty, which LoadMap turns into DogRoom.
  if (loader) loader->sceneToLoad = engine::Scenes::Exists(scene) ? scene : "";
}

void IntroSoundController::OnFirstRun() {
  if (audioPlayer) PlayTune(*audioPlayer, intro);
}
