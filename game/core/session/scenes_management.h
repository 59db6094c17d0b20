#pragma once
// ScenesManagement: every change of scene goes through here. It covers the screen with a shaped mask that shrinks and grows,
// lets go of what the player holds, saves every record, loads the next scene, and remembers where the player came from.

#include <functional>
#include <initializer_list>

#include "game/core/mono_singleton.h"
#include "game/core/places.h"

struct MaskSceneSprites {
  Scenes scene = Scenes::DogRoom;
  Asset<Sprite> sprite;
  FIELDS(scene, sprite)
};

class ScenesManagement : public MonoSingleton<ScenesManagement> {
 public:
  static constexpr float FADE_OUT_DURATION = 0.35f, FADE_IN_DURATION = 0.35f, FADE_IN_MASK_SCALE = 7;

  Ref<Object> maskImage;  // the hole; scale 7 leaves the screen open, scale 0 closes it
  Ref<Object> fadeImage;  // the cover that the hole is cut into, shown during a transition
  std::vector<MaskSceneSprites> maskSceneSprites;
  Asset<Sprite> defaultMaskSprite;
  FIELDS(maskImage, fadeImage, maskSceneSprites, defaultMaskSprite)

  static inline std::string previousRoomName;
  static inline Signal<> onStartLoadingScene;
  static inline bool blockSceneLoading = false;  // developer tools: loads by scene are ignored

  void OnCreated() override;
  void OnFirstRun() override;

  void LoadScene(Scenes scene, bool useFade);
  void LoadScene(const std::string& sceneName);
  void LoadSceneIfIsNotActive(Scenes scene, bool useFade);
  void ReloadCurrentScene();
  // Cover and reveal. While one of them runs, another is ignored and its callback is not called.
  void FadeInScreen(const Asset<Sprite>& shape, bool fadeOutSounds, std::function<void()> onFinish = {});
  void FadeInScreen(const std::string& sceneName, bool fadeOutSounds, std::function<void()> onFinish = {});
  void FadeInSceneLoad(const std::string& sceneName, bool resetFade);
  void FadeOut(std::function<void()> onFinish = {});
  bool IsFading() const { return Tweens::IsRunning(maskTween_); }
  const Asset<Sprite>& GetMaskSceneSprite(const std::string& sceneName) const;

  static bool IsActiveScene(std::initializer_list<Scenes> scenes);
  static bool IsActiveScene(Scenes scene) { return IsActiveScene({scene}); }
  static bool IsActiveScene(Decor::DataHandling::RoomType room);
  static bool IsActiveScene(MapObjectEnum room);
  static bool IsRoomScene() { return IsActiveScene({Scenes::DogRoom, Scenes::CatRoom, Scenes::BunnyRoom}); }
  static bool IsGameScene() { return IsRoomScene() || IsActiveScene(Scenes::MainMap); }
  bool WasLastScene(std::initializer_list<Scenes> scenes) const;
  static std::string GetActiveSceneName() { return engine::Scenes::Active().Name(); }
  static Scenes GetActiveSceneByName(const std::string& name);
  static Scenes GetCurrentScene() { return GetActiveSceneByName(GetActiveSceneName()); }
  const std::string& GetPreviousSceneName() const { return previousSceneName_; }
  const std::string& GetMiniGamePetName() const { return miniGamePetName_; }
  const std::string& GetMiniGamePetSkin() const { return miniGamePetSkin_; }
  static bool IsCurrentSceneMiniGame();

  void TrackTrafficEvents(Scenes scene) const;
  static void SendEnterTimesEvent(const std::string& roomName, const std::string& suffix, const std::string& statName);

 private:
  void OnSceneLoaded();
  void LeaveFor(const std::string& sceneName);
  void ContinueMusic();
  void Cover(const Asset<Sprite>& shape, std::function<void()> onFinish);

  std::string previousSceneName_, miniGamePetName_, miniGamePetSkin_;
  std::map<std::string, float> musicTimes_;  // how far the tunes of the scene before were
  int maskTween_ = 0;
};

// Pulses the transparency of an interface element for as long as it is shown.
// For a light over something: a card that fades lets one see through it.
class FadeInOut : public Component {
 public:
  Ref<Object> targetRect;
  float fadeInAlpha = 1, fadeOutAlpha = 0.5f, fadeDuration = 0.5f;
  Ease tweenType = Ease::InQuad;
  FIELDS(targetRect, fadeInAlpha, fadeOutAlpha, fadeDuration, tweenType)
  void OnEnabled() override { Fade(fadeOutAlpha, fadeInAlpha); }
  void OnDisabled() override { Tweens::Cancel(tweenId_); }

 private:
  void Fade(float to, float then);
  int tweenId_ = 0;
};
