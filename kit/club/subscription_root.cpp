/*
 * Decides which tab of the club is shown or waited for, and moves bar, overlay and indicator to
 * match. Open and taps on the bar start OpenWhenReady, which waits for the gate and the data and
 * ends in OpenTab or in the view for an unavailable tab. The shared state is loadingTab: Play
 * means closed, None means open without a tab, and OnFrame derives the rest from it. Routines that
 * wait compare wish_ and leaves_ with their own copies to see whether they still count. The screen
 * modes must be fixed before Init, since the pages are chosen by them.
 */
#include "kit/club/subscription_root.h"

#include "engine/base/stages.h"
#include "engine/scene/scene_file.h"
#include "kit/club/bars/audio_buttons.h"
#include "kit/club/bars/navigation_bar.h"
#include "kit/club/club_analytics.h"
#include "kit/club/data/subscription_data_config.h"
#include "kit/club/media/subscription_assets.h"
#include "kit/club/ui/screens.h"

namespace Quillon::Subscription {

REGISTER_COMPONENT(SubscriptionRoot).Operation("BackgroundOverlayClicked", &SubscriptionRoot::BackgroundOverlayClicked);

void SubscriptionPlacement::SetPlacements(SubscriptionButtonPlacement placement, const std::string& subPlacement) {
  Placement = placement;
  SubPlacement = subPlacement;
}

// --- the shell ----------------------------------------------------------------------------------

namespace {

// That makes 70 looks at most before the tab is given up.
constexpr int kPollMilliseconds = 100, kMostMilliseconds = 7000;  // that long a tab may take to get ready

// A switch, so that the compiler asks for the page of a new tab.
std::string ResourceName(ContentTabType type) {
  switch (type) {
    case ContentTabType::QuillClub: return "QuillClubTab";
    case ContentTabType::Games: return "GamesTab";
    case ContentTabType::Profile: return "ProfileTab";
    case ContentTabType::QuillJam: return "QuilljamTab";
    case ContentTabType::Play:
    case ContentTabType::None: break;  // no page: the game itself
  }
  return "";
}

// The name depends on PortraitMode at the time of the call: Games is "Tabs/Portrait/GamesTab"
// upright and "Tabs/Landscape/GamesTab" otherwise.
std::string PageOf(ContentTabType type) {
  return (SubscriptionRoot::PortraitMode ? "Tabs/Portrait/" : "Tabs/Landscape/") + ResourceName(type);
}

// A tap on a tab shouldn't wait for its files: while the bar slides in they are read, those of one tab in a frame.
void ReadTabsAhead() {
  const auto& tabs = engine::EnumEntries<ContentTabType>();
  // The frame number walks through the entries in turn: with six of them, frames 12 and 18 both
  // pick the first. Entries without a page let their frame pass.
  const auto tab = static_cast<ContentTabType>(tabs[engine::Time::Frame() % tabs.size()].first);
  if (!ResourceName(tab).empty()) engine::ContentFiles::Template(Screens::TemplateOf(PageOf(tab)));
}

void CheckPages() {
  for (const auto& [value, name] : engine::EnumEntries<ContentTabType>())
    if (const std::string page = ResourceName(static_cast<ContentTabType>(value)); !page.empty() && Screens::TemplateOf("Tabs/" + page).empty())
      engine::Log::Error("the page " + name + " has no screen", "templates/club/tabs/" + page + ".json");
}
const bool checksPages = engine::JoinContentCheck(CheckPages);

// False when the screen is held as before.
bool FixScreenModes() {
  const engine::Vec2 size = engine::Screen::Size();
  const bool isUpright = size.y > size.x;
  // The long side by the short one, so turning the device changes nothing: 4:3 gives 1.33 and is a
  // tablet, 16:9 gives 1.78 and is a phone.
  const bool isTablet = std::max(size.x, size.y) / std::min(size.x, size.y) <= SubscriptionRoot::TABLET_THRESHOLD_ASPECT;
  if (isUpright == SubscriptionRoot::PortraitMode && isTablet == SubscriptionRoot::TabletMode) return false;
  SubscriptionRoot::PortraitMode = isUpright, SubscriptionRoot::TabletMode = isTablet;
  Screens::FixForms();
  return true;
}

}  // namespace

// The template's SubscriptionRoot sets instance in OnCreated, so further calls do nothing. If the
// template can't be made, instance stays empty, which is why Open looks again.
void SubscriptionRoot::Init() {
  if (!instance) engine::Templates::Make("club/subscription-root");
}

void SubscriptionRoot::OnCreated() {
  instance = this;
  object().KeepAcrossScenes();
  engine::Scenes::onLoaded.Add(*this, [this](engine::Scene&, bool isAdded) {
    // A scene that replaces the old one is the moment to free hidden tabs; they are made again
    // when they are next opened. One added to the running scene leaves them alone.
    if (!isAdded) DestroyUnusedTabs();
  });
  if (navigationBar) navigationBar->OnButtonClicked.Add(*this, [this](ContentTabType type) { NavigationBarButtonClicked(type); });
  if (loadingIndicator) loadingIndicator->InstantDisable();
  ShowOverlay();
}

float SubscriptionRoot::ScreenAspectRatio() {
  const engine::Vec2 size = engine::Screen::Size();
  return PortraitMode ? size.y / size.x : size.x / size.y;
}

float SubscriptionRoot::GetDynamicSize(float narrow, float wide) {
  // The part is 1 at the narrowest aspect and 0 at the widest, and stays at these ends beyond
  // them. The two forms run in opposite directions, because a long screen is thin when upright and
  // broad when sideways. With sizes 100 and 200 and an aspect of 1.5 the part is 0.83, which gives
  // 183 upright and 117 sideways.
  const float part =
      engine::Clamp01((ScreenAspectRatio() - WIDEST_SUPPORTED_ASPECT) / (NARROWEST_SUPPORTED_ASPECT - WIDEST_SUPPORTED_ASPECT));
  return PortraitMode ? narrow + (wide - narrow) * part : wide + (narrow - wide) * part;
}

void SubscriptionRoot::Open(ContentTabType type, SubscriptionButtonPlacement placement, const std::string& subPlacement) {
  Init();
  SubscriptionPlacement::SetPlacements(placement, subPlacement);
  if (!instance) return;
  // The placement is set by now, so asking for an open tab still changes where the club counts as
  // opened from.
  if (instance->TabOpen(type)) return engine::Log::Message(engine::Format("Tab type '{0}' is already open.", engine::EnumName(type)));
  instance->StartRoutine(instance->OpenWhenReady(type));
}

void SubscriptionRoot::Close() {
  if (!instance) return;
  // The first counter ends routines that wait for data, the second those that still wait at the
  // gate.
  ++instance->wish_, ++instance->leaves_;
  instance->CloseAllTabs();
  // Set last, so listeners of OnClosed still find IsOpen true.
  loadingTab = ContentTabType::Play;
}

void SubscriptionRoot::CloseAllTabs() {
  for (const auto& [type, screen] : contentTabs) engine::SetActive(screen, false);
  SubscriptionPlacement::ClearPlacements();
  OnClosed();
}

void SubscriptionRoot::SetBackgroundOverlayEnabled(bool on) {
  // The exchange gives back the old value, so the signal is raised only when something changes.
  // The overlay itself follows in ShowOverlay, which reads the flag.
  if (std::exchange(backgroundOverlayEnabled, on) != on) OverlayStateChanged(on);
}

void SubscriptionRoot::NavigationBarButtonClicked(ContentTabType type) {
  if (!IsOpen()) return;  // the bar may still be sliding away
  CloseTabUnavailableView();
  if (type == ContentTabType::Play) {
    // Closing comes first, so that those who hear PlayButtonClicked find the club closed.
    Close();
    PlayButtonClicked();
  } else if (!TabOpen(type)) {
    StartRoutine(OpenWhenReady(type));
  }
}
void SubscriptionRoot::BackgroundOverlayClicked() {
  // Only a tap beside the bar while no tab is on screen leads back to the game.
  if (!IsOpen() || CurrentlyOpenTab() != ContentTabType::None) return;
  // A tab may still be on its way here; without the counters it would open over the game.
  ++wish_, ++leaves_;
  OnClosed();
  loadingTab = ContentTabType::Play;
}

// --- the tabs -----------------------------------------------------------------------------------

bool SubscriptionRoot::TabReady(ContentTabType type) {
  using Assets::SubscriptionAssets;
  // Play and None need no data, so the loading indicator goes off for them at once. A value
  // outside the enum passes the switch and is never ready.
  switch (type) {
    case ContentTabType::Play:
    case ContentTabType::QuillJam:
    case ContentTabType::None: return true;
    case ContentTabType::Profile: return SubscriptionDataConfig::isLoadedFromServer;
    case ContentTabType::Games: return SubscriptionAssets::GamesTab() && !SubscriptionAssets::GamesTab()->IsLoading();
    case ContentTabType::QuillClub: return SubscriptionAssets::QuillClubTab() && !SubscriptionAssets::QuillClubTab()->Loading();
  }
  engine::Log::Message(engine::Format("Tab type '{0}' ready condition not implemented. Aborting...", static_cast<int>(type)));
  return false;
}

// Only the latest wish counts, and whoever pressed Play meanwhile stays in the game, whatever arrives. A wish that doesn't pass the gate is
// none: the tab that was on its way before still comes.
engine::Routine SubscriptionRoot::OpenWhenReady(ContentTabType type) {
  if (type == ContentTabType::Profile) {
    // Shared by the routine and the gate's callback, because either may outlast the other. Empty
    // means that no answer has come yet.
    const auto passed = std::make_shared<std::optional<bool>>();
    auto asked = std::make_shared<bool>();  // held by the gate alone: one that dies with its scene never answers
    const std::weak_ptr<bool> gate = asked;
    const int leaves = leaves_;
    OpenParentalGate([passed, asked = std::move(asked)](bool isParent) { *passed = isParent; });
    // Three things end the wait: the player left for the game, the gate answered, or the callback
    // is gone and with it the last hold on asked. Where nobody takes the callback, that last one
    // is true at once.
    const auto isDecided = [this, leaves, passed, gate] { return leaves != leaves_ || *passed || gate.expired(); };
    if (!isDecided()) co_await engine::Until(isDecided);
    if (leaves != leaves_) co_return;
    // A gate that vanished without an answer counts as not passed.
    if (!passed->value_or(false)) {
      engine::Log::Message("Failed to open tab parentalGateSuccess is False.");
      co_return;
    }
  }
  // From here on older routines find their number outdated after their next pause and end without
  // opening anything.
  const int wish = ++wish_;
  loadingTab = type;
  // Loading is asked for once; the loop only looks whether the data has come. A tab that is ready
  // skips both and opens without a pause.
  if (!TabReady(type)) SubscriptionDataConfig::TryLoadingConfig();
  for (int waited = 0; !TabReady(type) && waited < kMostMilliseconds; waited += kPollMilliseconds) {
    co_await engine::UnscaledSeconds(kPollMilliseconds / 1000.0f);
    if (wish != wish_) co_return;
  }
  if (TabReady(type)) {
    OpenTab(type);
  } else {
    // None keeps the club and its bar open without a tab, and being ready, it lets the indicator
    // go.
    loadingTab = ContentTabType::None;
    OpenTabUnavailableView();
  }
}

void SubscriptionRoot::OpenTab(ContentTabType type) {
  if (type == ContentTabType::None || type == ContentTabType::Play) {
    for (const auto& [other, one] : contentTabs) engine::SetActive(one, false);
    return Select(ContentTabType::Play);
  }
  engine::Object* screen = TabScreen(type);
  if (!screen) return void(loadingTab = ContentTabType::None);
  SubscriptionQuillPulseAnalytics::TabOpened(type);
  // Raised before the screens are switched, so listeners run while the former tab is still active.
  TabOpened(type);
  for (const auto& [other, one] : contentTabs) engine::SetActive(one, other == type);
  Select(type);
}

void SubscriptionRoot::Select(ContentTabType type) {
  if (navigationBar) navigationBar->SwitchToButton(type);
}

engine::Object* SubscriptionRoot::TabScreen(ContentTabType type) {
  // An entry can outlive its screen; then the screen is made anew and replaces it. A screen that
  // couldn't be made isn't stored, so the next opening tries again.
  if (const auto made = contentTabs.find(type); made != contentTabs.end() && made->second) return made->second.get();
  engine::Object* screen = Screens::Make(PageOf(type), contentTabHolder.get());
  if (screen) contentTabs[type] = screen;
  return screen;
}

bool SubscriptionRoot::TabOpen(ContentTabType type) const {
  const auto screen = contentTabs.find(type);
  return screen != contentTabs.end() && screen->second && screen->second->IsActive();
}

// Asks for the whole hierarchy, unlike TabOpen, which looks only at the tab's own switch: a tab
// inside a hidden holder isn't the open one.
ContentTabType SubscriptionRoot::CurrentlyOpenTab() {
  if (instance)
    for (const auto& [type, screen] : instance->contentTabs)
      if (screen && screen->IsActiveInHierarchy()) return type;
  return ContentTabType::None;
}

void SubscriptionRoot::DestroyUnusedTabs() {
  std::erase_if(contentTabs, [](const auto& tab) {
    if (tab.second && tab.second->IsActive()) return false;
    if (tab.second) tab.second->Destroy();
    return true;
  });
}

// --- every frame --------------------------------------------------------------------------------

void SubscriptionRoot::OnFrame() {
  const bool isOpen = IsOpen();
  if (navigationBar) {
    // At rest, with the bar gone and the overlay faded out, only the shape of the window is
    // watched. ShouldClose must have been set in an earlier frame, so that the bar gets to slide
    // away first.
    if (!isOpen && navigationBar->ShouldClose && navigationBar->IsClosed() && !(backgroundOverlay && backgroundOverlay->alpha > 0))
      return FitToScreen();
    // Bar and audio buttons get their orders anew from loadingTab here, so opening and closing
    // needn't tell them.
    navigationBar->ShouldClose = !isOpen;
    if (isOpen && navigationBar->OpenCloseTransition() < 1) ReadTabsAhead();
  }
  if (audioButtonGroup) audioButtonGroup->ShouldClose = !isOpen || CurrentlyOpenTab() != ContentTabType::None;
  // Disabled only while it is still active, so the call isn't repeated in later frames.
  if (loadingIndicator && TabReady(loadingTab) && loadingIndicator->object().IsActive()) loadingIndicator->Disable();
  else if (loadingIndicator && !TabReady(loadingTab)) loadingIndicator->Enable();
  ShowOverlay();
}

// Nobody sees the club now: in a window that has become upright, or a tablet's, it is made anew.
void SubscriptionRoot::FitToScreen() {
  if (!FixScreenModes()) return;
  Assets::SubscriptionAssets::TryLoadQuillclubTabAssets();
  // Init makes a root only while instance is empty, so the old one has to go first. Its tabs are
  // forgotten with it, and new ones are made for the new form.
  object().Destroy();
  Init();
}

void SubscriptionRoot::ShowOverlay() {
  if (!backgroundOverlay) return;
  backgroundOverlay->object().SetActive(backgroundOverlayEnabled);
  // The overlay darkens in step with the bar. Without a bar it stays clear, and at 0 it must not
  // catch hits, or the game below would get no taps.
  backgroundOverlay->alpha = navigationBar ? navigationBar->OpenCloseTransition() : 0;
  backgroundOverlay->catchesHits = backgroundOverlay->interactable = backgroundOverlay->alpha > 0;
}

AT_START(AfterFirstScene, [] {
  FixScreenModes();
  Screens::FixForms();  // on a phone held sideways nothing had to change
  SubscriptionRoot::Init();
});

}  // namespace Quillon::Subscription
