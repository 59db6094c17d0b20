/*
 * Shows the privacy policy in the plugged-in browser and falls back on the shipped page when there
 * is no address or connection. Show subscribes to the browser's signals and opens a page; a
 * connection error switches to the shipped one, a loaded web page ends the watch for errors, and
 * closing clears the state so that Show works again. The popup finds its parts by name and lets a
 * button's animation finish before acting.
 */
#include "kit/core/privacy_policy.h"

#include "engine/motion/animator.h"
#include "kit/core/app_config.h"
#include "kit/core/kit_settings.h"
#include "kit/core/subscription_facade.h"

namespace Quillon {
namespace {

constexpr const char* kOfflinePage = "PrivacyPolicy/PrivacyPolicyNoWifi.html";

engine::Tracked& Listener() {
  // Never deleted, so it outlasts every subscription. Being the one owner of these handlers, it
  // lets RemoveAll drop them without touching those of others.
  static auto* listener = new engine::Tracked;
  return *listener;
}

// The completion callback must be set beforehand: without an animator or clips it is called right
// here, and an empty one would throw.
void Play(PrivacyPolicyCallbacks& part) {
  if (auto* sound = part.Get<engine::AudioSource>()) sound->Play();
  auto* animator = part.Get<engine::Animator>();
  if (animator && !animator->clips.empty()) animator->SetTrigger(animator->clips.front().name);
  else part.anim_completed_callback();  // nothing to wait for
}

}  // namespace

void PrivacyPolicyController::Show() {
  if (!browser || state || SubscriptionFacade::SubscriptionSceneOpened()) return;
  state = true;
  // The shipped page leaves its two loading handlers subscribed when it is closed. Removing them
  // first keeps a later Show from adding them twice.
  browser->OnFinishedLoadingWithError.RemoveAll(Listener());
  browser->OnFinishedLoading.RemoveAll(Listener());
  browser->OnClosed.RemoveAll(Listener());
  browser->OnFinishedLoadingWithError.Add(Listener(), OnBrowserFinishedLoadingWithError);
  browser->OnFinishedLoading.Add(Listener(), OnBrowserFinishedLoading);
  browser->OnClosed.Add(Listener(), OnBrowserClosed);
  const std::string url = GetPrivacyPolicyURL();
  if (!url.empty() && engine::Platform::IsOnline()) browser->OpenURL(url);
  else ShowOfflinePage();
}

void PrivacyPolicyController::ShowOfflinePage() {
  browser->OpenLocalFile(kOfflinePage);
  browser->SetNavigationEnabled(true);
}

std::string PrivacyPolicyController::GetPrivacyPolicyURL() {
  if (AppConfig::settings && !AppConfig::settings->privacy_policy_link.empty()) return AppConfig::settings->privacy_policy_link;
  const auto& pages = KitSettings::Get().privacy_policy_pages;
  const auto account = static_cast<std::size_t>(AppConfig::account);
  // An account without a page of its own gives an empty address, which sends Show to the shipped
  // page. A negative number turns into a huge one here and is caught as well.
  return account < pages.size() ? pages[account] : "";
}

void PrivacyPolicyController::OnBrowserFinishedLoadingWithError(const std::string&, const std::string& error) {
  static constexpr std::string_view kNoConnection[] = {"net::ERR_INTERNET_DISCONNECTED", "net::ERR_NAME_NOT_RESOLVED",
                                                       "net::ERR_CONNECTION_TIMED_OUT", "net::ERR_CONNECTION_ABORTED"};
  // Other errors, such as a failure on the server's side, leave the browser as it is.
  if (std::ranges::find(kNoConnection, error) == std::end(kNoConnection)) return;
  browser->Close();
  ShowOfflinePage();
}

void PrivacyPolicyController::OnBrowserFinishedLoading(const std::string& url) {
  // A local page is passed over, so it keeps the navigation that ShowOfflinePage switched on.
  if (url.find("file:///") != url.npos) return;
  browser->OnFinishedLoadingWithError.RemoveAll(Listener());
  browser->OnFinishedLoading.RemoveAll(Listener());
  browser->SetNavigationEnabled(AppConfig::settings && AppConfig::settings->allow_webview_navigation);
}

void PrivacyPolicyController::OnBrowserClosed() {
  browser->OnClosed.RemoveAll(Listener());
  state = false;
}

void PrivacyPolicyCallbacks::OnPointerClick(engine::PointerEvent&) {
  if (action_callback) action_callback();
}
void PrivacyPolicyCallbacks::OnFrame() {
  const auto* animator = Get<engine::Animator>();
  const bool isPlaying = animator && animator->IsPlaying();
  // The exchange stores this frame's state and returns the last one, so the callback comes once,
  // on the frame where playing turns into not playing.
  if (std::exchange(anim_prev_state, isPlaying) && !isPlaying && anim_completed_callback) anim_completed_callback();
}

// Adds the callbacks to the first rectangle of that name; null means the popup has no such part,
// and it then works without it.
PrivacyPolicyCallbacks* PrivacyPolicyPopupController::Part(const std::string& name) {
  for (auto* rectangle : object().GetAllInChildren<engine::Rectangle>(true))
    if (rectangle->Name() == name) return &rectangle->object().Add<PrivacyPolicyCallbacks>();
  return nullptr;
}

void PrivacyPolicyPopupController::OnFirstRun() {
  object().KeepAcrossScenes();
  if (auto* background = Part("PrivacyPolicyPopupBackground")) background->action_callback = [this] { Close(); };
  Part("PrivacyPolicyPopupMain");  // takes the click, so that one beside the buttons doesn't close the popup
  if (auto* close = Part("PrivacyPolicyPopupBtnClose")) {
    close->action_callback = [close] { Play(*close); };
    close->anim_completed_callback = [this] { Close(); };
  }
  if (auto* again = Part("PrivacyPolicyPopupBtnTryAgain")) {
    again->action_callback = [again] { Play(*again); };
    again->anim_completed_callback = [this] {
      PrivacyPolicyController::Show();
      Close();
    };
  }
}

REGISTER_COMPONENT(PrivacyPolicyPopupController);

}  // namespace Quillon
