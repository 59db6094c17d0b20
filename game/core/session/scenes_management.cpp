/*
 * Takes the game from one scene to the next. LoadScene with an enum value checks the target,
 * counts the visit and, with a fade, closes the mask before it calls LoadScene with the name; that
 * one tidies up, saves and hands over to LeaveFor. When the engine reports the new scene,
 * OnSceneLoaded sets up the camera, the music and the reveal. maskTween_ tells both halves whether
 * a fade is running, and previousSceneName_ is what the traffic events and WasLastScene go by.
 */
#include "game/core/session/scenes_management.h"

#include "game/core/panels/notification.h"
#include "game/core/room_contract.h"
#include "game/core/save/data_handler.h"
#include "game/core/save/player_controller.h"
#include "game/core/session/game_manager.h"
#include "game/core/sound/sounds_controller.h"
#include "game/core/stats.h"
#include "game/core/view/camera_movement_controller.h"
#include "kit/analytics/quill_pulse.h"
#include "kit/analytics/quill_pulse_events_manager.h"
#include "kit/core/saved_data.h"

REGISTER_COMPONENT(ScenesManagement).Operation("ReloadCurrentScene", &ScenesManagement::ReloadCurrentScene);
REGISTER_COMPONENT(FadeInOut);

namespace {

void SendProgressEvent(const std::string& statName) {
  QuillPulseEventsManager::SendCustomEvent("Player Behavior", "Progress", "Misc", statName, -1);
}

// Asked twice on the way with a fade: before the curtain closes, and again by the load itself,
// which can also be called directly with a name.
bool IsThere(const std::string& sceneName) {
  const bool exists = engine::Scenes::Exists(sceneName);
  if (!exists) engine::Log::Error("there is no such scene, or its file cannot be read", sceneName);
  return exists;
}

}  // namespace

void ScenesManagement::OnCreated() {
  // Only the instance that gets the claim lives on across scenes.
  if (!Claim()) return;
  object().KeepAcrossScenes();
}

void ScenesManagement::OnFirstRun() {
  // The listener for loaded scenes is added further down, so the scene this object starts in is
  // tracked and revealed here. The intro gets no reveal.
  Quillon::QuillPulse::TrackPageView(GetActiveSceneName());
  if (!IsActiveScene(Scenes::Quillon_Intro)) FadeOut();
  engine::Scenes::onLoaded.Add(*this, [this](engine::Scene&, bool added) {
    // A scene that is added to the present one is no change of place.
    if (!added) OnSceneLoaded();
  });
}

// --- the switch ---------------------------------------------------------------------------------

void ScenesManagement::LoadScene(Scenes scene, bool useFade) {
  if (blockSceneLoading || !IsThere(EnumName(scene))) return;  // behind the curtain the sounds would be gone already
  TrackTrafficEvents(scene);
  // Taken while the room is still the active scene. Outside a room the old values stay, so a mini
  // game can go on reading them.
  if (IsRoomScene()) std::tie(miniGamePetName_, miniGamePetSkin_) = RoomContract::getMiniGamePetNameAndSkin();
  // Coming home from a mini game early in the tutorial earns 50 experience: progress 4 still gets
  // it, 5 no longer does.
  if (scene == Scenes::DogRoom && IsCurrentSceneMiniGame() && SavedStats::GetStat(Stats::TUTORIAL_PROGRESS) <= 4)
    RoomContract::addXp(50, false);
  if (useFade) FadeInSceneLoad(EnumName(scene), true);
  else LoadScene(EnumName(scene));
}

void ScenesManagement::LoadScene(const std::string& sceneName) {
  if (!IsThere(sceneName)) return FadeOut();  // the player goes on where he is
  // Listeners run while the old scene still stands; each enabled AnimationsController calls its
  // outstanding interrupt callbacks here.
  onStartLoadingScene();
  Time::SetScale(1);
  previousSceneName_ = GetActiveSceneName();
  // Changes only when a room is left. After DogRoom, Runner, MainMap the previous scene is Runner,
  // but the previous room is still DogRoom.
  if (IsRoomScene()) previousRoomName = previousSceneName_;
  GameManager::instance->PlaceAllObjects();
  RoomContract::onClearActions();
  Tweens::CancelAll();
  // Saved after the held objects are put down, so the records contain where they ended up.
  DataHandler::instance->SaveAllData();
  LeaveFor(sceneName);
}

void ScenesManagement::OnSceneLoaded() {
  CameraMovementController::blockCanMoveChanges = false;
  CameraMovementController::ChangeCanMoveState(true);
  const std::string name = GetActiveSceneName();
  // LoadScene called for the scene that is already active leaves both names equal; that counts as
  // no new place and no page view.
  if (previousSceneName_ != name) {
    Quillon::QuillPulse::TrackPageView(name);
    RoomContract::onOtherPlace();
  }
  // Rooms and the map only: whoever quits in a mini game finds the last room or the map stored
  // here.
  if (IsGameScene()) SavedStats::SetStringStat("last_scene", name);
  NavigationButtonNotification::OnArrival();
  GameManager::instance->OnNewSceneLoad();
  ContinueMusic();
  FadeOut();
}

void ScenesManagement::LoadSceneIfIsNotActive(Scenes scene, bool useFade) {
  if (!IsActiveScene(scene)) LoadScene(scene, useFade);
}

// Unlike LoadScene, this neither raises onStartLoadingScene nor changes previousSceneName_, so
// WasLastScene answers as it did before the reload.
void ScenesManagement::ReloadCurrentScene() {
  Tweens::CancelAll();
  DataHandler::instance->SaveAllData();
  Time::SetScale(1);  // the reveal runs on game time
  LeaveFor(GetActiveSceneName());
}

void ScenesManagement::LeaveFor(const std::string& sceneName) {
  // Only the tunes of the scene being left may count. Their times are read before the load and
  // kept by clip name; if two sources share a clip, the later one wins.
  musicTimes_.clear();
  if (const auto& sounds = Sounds::SoundsController::instance)
    for (const auto& source : sounds->soundtracksSources)
      if (source) musicTimes_[source->clip.Name()] = source->PlayTime();
  engine::Scenes::Load(sceneName);
}

// A tune that was heard in the scene before goes on where it was: a game's next round is no new beginning.
void ScenesManagement::ContinueMusic() {
  const auto& sounds = Sounds::SoundsController::instance;
  if (!sounds) return;
  for (const auto& source : sounds->soundtracksSources) {
    // A tune that the new scene has not started is not started here either.
    if (!source || !source->IsPlaying()) continue;
    const auto before = musicTimes_.find(source->clip.Name());
    if (before == musicTimes_.end()) continue;
    source->SetPlayTime(before->second);
    // The source's own volume becomes the goal and the source itself starts silent: a tune set to
    // 0.8 rises from 0 to 0.8 in 0.35 seconds.
    const float volume = std::exchange(source->volume, 0.0f);
    Tweens::Volume(*source, volume, FADE_OUT_DURATION);  // comes back with the picture
  }
}

// --- cover and reveal ---------------------------------------------------------------------------

void ScenesManagement::Cover(const Asset<Sprite>& shape, std::function<void()> onFinish) {
  // Without a mask there is nothing to wait for, but the callback still has to run: for
  // FadeInSceneLoad it is the load itself.
  if (!maskImage || !fadeImage) {
    if (onFinish) onFinish();
    return;
  }
  fadeImage->SetActive(true);
  if (auto* image = maskImage->Get<Image>()) image->sprite = shape;
  // Runs on unscaled time, so the mask closes even while game time stands still. Its id is what
  // makes IsFading true.
  maskTween_ =
      Tweens::Scale(*maskImage, Vec3(0), FADE_IN_DURATION).SetEase(Ease::InOutQuad).SetUnscaled().OnComplete(std::move(onFinish)).Id();
}

void ScenesManagement::FadeInScreen(const Asset<Sprite>& shape, bool fadeOutSounds, std::function<void()> onFinish) {
  if (IsFading()) return;
  // The sounds take as long to fade as the mask takes to close.
  if (fadeOutSounds && Sounds::SoundsController::instance) Sounds::SoundsController::instance->FadeOutAllSourcesIn(FADE_IN_DURATION);
  Cover(shape, std::move(onFinish));
}
void ScenesManagement::FadeInScreen(const std::string& sceneName, bool fadeOutSounds, std::function<void()> onFinish) {
  FadeInScreen(GetMaskSceneSprite(sceneName), fadeOutSounds, std::move(onFinish));
}

void ScenesManagement::FadeInSceneLoad(const std::string& sceneName, bool resetFade) {
  // FadeInScreen asks this too, but by then the mask would have been reset to scale 7 and the hole
  // of a running fade would jump open.
  if (IsFading()) return;
  if (resetFade && maskImage) maskImage->SetLocalScale(Vec3(FADE_IN_MASK_SCALE));
  FadeInScreen(GetMaskSceneSprite(sceneName), true, [this, sceneName] { LoadScene(sceneName); });
}

void ScenesManagement::FadeOut(std::function<void()> onFinish) {
  // Unlike Cover, this drops onFinish when the mask or the cover is not set.
  if (IsFading() || !maskImage || !fadeImage) return;
  fadeImage->SetActive(true);
  // Starts closed whatever the scale was before, so it also works where no Cover came first.
  maskImage->SetLocalScale(Vec3(0));
  maskTween_ = Tweens::Scale(*maskImage, Vec3(FADE_IN_MASK_SCALE), FADE_OUT_DURATION)
                   .SetEase(Ease::InOutQuad)
                   .OnComplete([this, onFinish = std::move(onFinish)] {
                     if (onFinish) onFinish();
                     fadeImage->SetActive(false);
                   })
                   .Id();
}

const Asset<Sprite>& ScenesManagement::GetMaskSceneSprite(const std::string& sceneName) const {
  // The first entry for a scene wins. The result is a reference into this component's own fields,
  // so it must not outlive them.
  for (const MaskSceneSprites& one : maskSceneSprites)
    if (EnumName(one.scene) == sceneName) return one.sprite;
  return defaultMaskSprite;
}

// --- where we are -------------------------------------------------------------------------------

bool ScenesManagement::IsActiveScene(std::initializer_list<Scenes> scenes) {
  // Scenes are recognized by name, so each enumerator must be spelled exactly like its scene.
  const std::string& name = engine::Scenes::Active().Name();
  return std::any_of(scenes.begin(), scenes.end(), [&](Scenes one) { return EnumName(one) == name; });
}
bool ScenesManagement::IsActiveScene(Decor::DataHandling::RoomType room) {
  using Decor::DataHandling::RoomType;
  // Room types without a case of their own count as the dogs' room, and so do the other map
  // objects in the overload below.
  switch (room) {
    case RoomType::MainMap: return IsActiveScene(Scenes::MainMap);
    case RoomType::CatsRoom: return IsActiveScene(Scenes::CatRoom);
    case RoomType::BunniesRoom: return IsActiveScene(Scenes::BunnyRoom);
    default: return IsActiveScene(Scenes::DogRoom);
  }
}
bool ScenesManagement::IsActiveScene(MapObjectEnum room) {
  return IsActiveScene(room == MapObjectEnum::CatsRoom      ? Scenes::CatRoom
                       : room == MapObjectEnum::BunniesRoom ? Scenes::BunnyRoom
                                                            : Scenes::DogRoom);
}
bool ScenesManagement::WasLastScene(std::initializer_list<Scenes> scenes) const {
  return std::any_of(scenes.begin(), scenes.end(), [&](Scenes one) { return EnumName(one) == previousSceneName_; });
}
Scenes ScenesManagement::GetActiveSceneByName(const std::string& name) {
  // A name that is no enumerator gives Quillon_Intro, so that result does not prove that the intro
  // is active.
  return EnumFromName<Scenes>(name).value_or(Scenes::Quillon_Intro);
}
bool ScenesManagement::IsCurrentSceneMiniGame() {
  return IsActiveScene(
      {Scenes::Match2, Scenes::Runner, Scenes::BubbleShooter, Scenes::FindMissingObjects, Scenes::Jumper, Scenes::FindBunnies});
}

// --- room traffic -------------------------------------------------------------------------------

// "Came from" is the scene that was left to reach the scene being left now.
void ScenesManagement::TrackTrafficEvents(Scenes scene) const {
  // LoadScene calls this before it overwrites previousSceneName_. On the way MainMap, CatRoom,
  // DogRoom, the name is still MainMap while CatRoom is being left.
  if (WasLastScene({Scenes::SceneSelection})) return;
  const int money = PlayerController::player ? PlayerController::player->GetMoney() : 0;
  const bool fromMap = WasLastScene({Scenes::MainMap});
  // Read before the counters below go up, so a first visit to the cats does not yet count as
  // knowing them.
  const bool knowsCats = SavedStats::GetStat(Stats::CATS_ROOM_ENTER_TIMES) > 0,
             knowsBunnies = SavedStats::GetStat(Stats::BUNNIES_ROOM_ENTER_TIMES) > 0;
  const auto canPay = [&](MapObjectEnum room) { return fromMap && money >= GameManager::instance->GetPriceOf(room); };

  if (scene == Scenes::DogRoom) {
    if (!knowsCats && canPay(MapObjectEnum::CatsRoom)) SendProgressEvent("did_not_buy_cats_when_could");
    if (knowsCats && canPay(MapObjectEnum::BunniesRoom)) SendProgressEvent("did_not_buy_bunnies_when_could");
    // Whoever knows both other rooms is counted under the cats only. The plain counter below goes
    // up in either case.
    if (knowsCats || knowsBunnies)
      SendEnterTimesEvent("Dogs Room", knowsCats ? "_after_cats" : "_after_bunnies", Stats::DOGS_ROOM_ENTER_TIMES);
    SendEnterTimesEvent("Dogs Room", "", Stats::DOGS_ROOM_ENTER_TIMES);
  } else if (scene == Scenes::BunnyRoom) {
    SendEnterTimesEvent("Bunnies Room", "", Stats::BUNNIES_ROOM_ENTER_TIMES);
  } else if (scene == Scenes::CatRoom) {
    if (knowsCats && canPay(MapObjectEnum::BunniesRoom)) SendProgressEvent("did_not_buy_bunnies_when_could");
    if (knowsBunnies) SendEnterTimesEvent("Cats Room", "_after_bunnies", Stats::CATS_ROOM_ENTER_TIMES);
    SendEnterTimesEvent("Cats Room", "", Stats::CATS_ROOM_ENTER_TIMES);
  }
}

// Every entry counts; analytics see the first and every fifth.
void ScenesManagement::SendEnterTimesEvent(const std::string& roomName, const std::string& suffix, const std::string& statName) {
  // Each suffix has a counter of its own. With 4 stored for "_after_cats", this entry makes 5 and
  // sends "entered_5_times_after_cats"; entries 2 to 4 are only stored.
  const std::string key = statName + suffix;
  const int times = SavedStats::GetStat(key) + 1, playTime = static_cast<int>(Quillon::SavedData::total_play_time);
  if (times == 1)
    QuillPulseEventsManager::SendCustomEvent("Player Behavior", "Enter Times", roomName, "first_enter_time" + suffix, playTime);
  else if (times % 5 == 0)
    QuillPulseEventsManager::SendCustomEvent("Player Behavior", "Enter Times", roomName, Format("entered_{0}_times{1}", times, suffix),
                                             playTime);
  SavedStats::SetStat(key, times);
}

void FadeInOut::Fade(float to, float then) {
  if (!targetRect) return;
  // Each end starts the way back with the two values swapped, so the pulse goes on until
  // OnDisabled cancels it. The id must be stored anew each time, or the cancel would miss the
  // running tween.
  tweenId_ = Tweens::Alpha(*targetRect, to, fadeDuration).SetEase(tweenType).OnComplete([this, to, then] { Fade(then, to); }).Id();
}
