#pragma once
// SubscriptionRoot: the club's screen shell, and the one way into it. It is made once, survives every change of scene, and shows the
// club's bar with its Play button over the game, and one of the club's tabs. A tab opens as soon as its data is there; when that takes too
// long, the club says so. The game learns through PlayButtonClicked that the player wants to go on playing; that always works, also
// without a network.

#include <functional>
#include <map>
#include <string>

#include "engine/engine.h"
#include "kit/club/ui/overlays/loading_indicator_controller.h"

namespace Quillon::Subscription {

class BaseNavigationBar;
namespace UI {
class SubscriptionAudioButtonGroup;
}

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
  static constexpr float NARROWEST_SUPPORTED_ASPECT = 1.24886f, WIDEST_SUPPORTED_ASPECT = 2.72596f, TABLET_THRESHOLD_ASPECT = 1.5f;

  engine::Ref<BaseNavigationBar> navigationBar;
  engine::Ref<UI::SubscriptionAudioButtonGroup> audioButtonGroup;
  engine::Ref<engine::Group> backgroundOverlay;                  // dims the game behind the club
  engine::Ref<engine::Object> contentTabHolder;                  // the tabs' screens are made in here
  engine::Ref<UI::LoadingIndicatorController> loadingIndicator;  // while a tab waits for its data
  FIELDS(navigationBar, audioButtonGroup, backgroundOverlay, contentTabHolder, loadingIndicator)

  static void Init();
  static void Open(ContentTabType type, SubscriptionButtonPlacement placement, const std::string& subPlacement);
  static void Close();
  static bool IsOpen() { return loadingTab != ContentTabType::Play; }
  static ContentTabType LoadingTab() { return loadingTab; }  // what is shown or waited for
  static ContentTabType CurrentlyOpenTab();                  // None when there is none
  static bool TabReady(ContentTabType type);
  static bool BackgroundOverlayEnabled() { return backgroundOverlayEnabled; }
  static void SetBackgroundOverlayEnabled(bool on);

  // How the screen is held, and whether it is a tablet's: fixed once the first scene has loaded, and anew when the window has changed its
  // shape and the club is closed. Nobody may ask earlier.
  static inline bool PortraitMode = false, TabletMode = false;
  static float ScreenAspectRatio();                       // the long side by the short one
  static float GetDynamicSize(float narrow, float wide);  // for this screen, between what fits the narrowest and the widest

  static inline engine::Signal<> PlayButtonClicked, OnClosed;
  static inline engine::Signal<ContentTabType> TabOpened;
  static inline engine::Signal<bool> OverlayStateChanged;

  // The screens answer these. Where there is no gate, nobody gets through.
  static inline engine::Question<void(std::function<void(bool passed)>)> OpenParentalGate;
  static inline engine::Question<void()> OpenTabUnavailableView, CloseTabUnavailableView;

  void OnCreated() override;
  void OnFrame() override;
  void NavigationBarButtonClicked(ContentTabType type);
  void BackgroundOverlayClicked();

 private:
  engine::Routine OpenWhenReady(ContentTabType type);
  void OpenTab(ContentTabType type);
  void Select(ContentTabType type);
  engine::Object* TabScreen(ContentTabType type);  // made when it is first shown; none where there is no such screen
  void CloseAllTabs();
  void DestroyUnusedTabs();
  bool TabOpen(ContentTabType type) const;
  void ShowOverlay();
  void FitToScreen();

  static inline engine::Ref<SubscriptionRoot> instance;
  static inline ContentTabType loadingTab = ContentTabType::Play;
  static inline bool backgroundOverlayEnabled = true;
  std::map<ContentTabType, engine::Ref<engine::Object>> contentTabs;
  int wish_ = 0;    // counts what the player wanted; routines that serve an older one end
  int leaves_ = 0;  // counts how often he went back to the game
};

}  // namespace Quillon::Subscription
