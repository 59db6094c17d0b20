#pragma once
// SubscriptionRoot: the club's screen shell. It is made once, survives every change of scene, and shows the club's bar with its Play
// button over the game. The game learns through PlayButtonClicked that the player wants to go on playing; that always works, also
// without a network. The club's content tabs are not there yet: only its shell can be opened.

#include <string>

#include "engine/engine.h"

namespace Quillon::Subscription {

NAMED_ENUM(ContentTabType, Play = 0,  // the game runs, no club on screen
           Profile = 1, QuillJam = 2, Games = 3, QuillClub = 4,
           None = 999)  // the club without a content tab
NAMED_ENUM(SubscriptionButtonPlacement, none = 0, intro = 1, special_content = 2, iap_store = 3)

// Where the club was opened from.
struct SubscriptionPlacement {
  static inline SubscriptionButtonPlacement Placement = SubscriptionButtonPlacement::none;
  static inline std::string SubPlacement;
  static void SetPlacements(SubscriptionButtonPlacement placement, const std::string& subPlacement);
  static void ClearPlacements() { SetPlacements(SubscriptionButtonPlacement::none, ""); }
};

class SubscriptionRoot : public engine::Component {
 public:
  engine::Ref<engine::Group> backgroundOverlay;  // dims the game behind the club
  engine::Ref<engine::Object> navigationBar, audioButtons;
  float hiddenBarX = 420, hiddenAudioX = -420;  // beyond the screen's edges
  float openTime = 0.5f, closeTime = 0.25f;
  FIELDS(backgroundOverlay, navigationBar, audioButtons, hiddenBarX, hiddenAudioX, openTime, closeTime)

  static void Init();
  static void Open(ContentTabType type, SubscriptionButtonPlacement placement, const std::string& subPlacement);
  static void Close();
  static bool IsOpen() { return loadingTab != ContentTabType::Play; }
  static ContentTabType LoadingTab() { return loadingTab; }
  static bool BackgroundOverlayEnabled() { return backgroundOverlayEnabled; }
  static void SetBackgroundOverlayEnabled(bool on);

  static inline engine::Signal<> PlayButtonClicked, OnClosed;
  static inline engine::Signal<bool> OverlayStateChanged;

  void OnCreated() override;
  void OnFrame() override;
  void NavigationBarPlayClicked();
  void BackgroundOverlayClicked();

 private:
  void Slide();
  static inline engine::Ref<SubscriptionRoot> instance;
  static inline ContentTabType loadingTab = ContentTabType::Play;
  static inline bool backgroundOverlayEnabled = true;
  float openCloseTimer_ = 0;  // 0 closed, 1 open
};

NAMED_ENUM(SubscriptionAudioType, Sound = 0, Music = 1, Vibrations = 2)

// One of the switches beside the bar. Vibration shows only on devices that offer it.
class SubscriptionAudioButton : public engine::Component {
 public:
  SubscriptionAudioType type = SubscriptionAudioType::Sound;
  engine::Ref<engine::Image> image;
  engine::Asset<engine::Sprite> enabledSprite, disabledSprite;
  FIELDS(type, image, enabledSprite, disabledSprite)
  void OnCreated() override;
  void OnClick();

 private:
  void SetState(bool on);
};

}  // namespace Quillon::Subscription
