/*
 * Passes browser calls to the native bridge by method name and brings the bridge's events back as
 * the signals of QuillInAppBrowser. Call is the one way out and Tell the one way in; the first
 * call registers Tell before it sends anything else. Display options travel as JSON text. The
 * privacy policy's page is a client of the same calls and signals.
 */
#include "kit/core/browser/in_app_browser.h"

#include "engine/base/native.h"
#include "kit/core/app_config.h"
#include "kit/core/privacy_policy.h"

namespace Quillon::IABrowser {
namespace {

using Browser = QuillInAppBrowser;

// A text that the bridge leaves out is passed on as an empty one, so an error event with only an
// address still reaches its handlers, with an empty error. Event names not listed here are
// dropped.
void Tell(const std::string& event, const std::vector<std::string>& with) {
  const auto text = [&with](std::size_t index) { return index < with.size() ? with[index] : std::string(); };
  if (event == "onBrowserClosed") Browser::BrowserClosedEvent();
  else if (event == "onBrowserStartedLoading") Browser::BrowserStartedLoadingEvent(text(0));
  else if (event == "onBrowserFinishedLoading") Browser::BrowserFinishedLoadingEvent(text(0));
  else if (event == "onBrowserFinishedLoadingWithError") Browser::BrowserFinishedLoadingWithErrorEvent(text(0), text(1));
  else if (event == "onBrowserHttpResponse") Browser::BrowserHttpResponseEvent(text(0), text(1));
  else if (event == "onBrowserJSCallback") Browser::BrowserJSCallbackEvent(text(0));
}

engine::NativeValue Call(const char* method, std::vector<engine::NativeValue> with = {}) {
  // A static local is initialised once, so the first OpenURL sends setDelegate and then openURL,
  // and later calls send just their own method. The registration uses Native::Call directly,
  // because going through this function would enter its own unfinished initialisation.
  static const bool listens = [] {  // from the first use on
    engine::Native::Call(Browser::ANDROID_BRIDGE_CLASS, "setDelegate", {engine::NativeListener::Add(engine::Program(), Tell)});
    return true;
  }();
  return listens ? engine::Native::Call(Browser::ANDROID_BRIDGE_CLASS, method, std::move(with)) : engine::NativeValue();
}

// The bridge gets these by position, so the order top, bottom, left, right matters for both Show
// and Resize.
std::vector<engine::NativeValue> Margins(int top, int bottom, int left, int right) {
  return {static_cast<long long>(top), static_cast<long long>(bottom), static_cast<long long>(left), static_cast<long long>(right)};
}

}  // namespace

DisplayOptions DisplayOptions::GetDefaultOptions() {
  // Until a configuration has been parsed there are no settings, and links cannot be followed.
  return {.navigation_enabled = AppConfig::settings && AppConfig::settings->allow_webview_navigation};
}
std::string DisplayOptions::ToNative() const {
  return engine::Json{{"navigation_enabled", navigation_enabled}, {"input_html_tags_enabled", input_html_tags_enabled}}.dump();
}

// The default is worked out at each call, so a page opened after the configuration has arrived
// gets its value without a restart.
static std::string OrDefault(const std::optional<DisplayOptions>& options) {
  return options.value_or(DisplayOptions::GetDefaultOptions()).ToNative();
}
void Browser::OpenURL(const std::string& url, const std::optional<DisplayOptions>& options) { Call("openURL", {url, OrDefault(options)}); }
void Browser::OpenLocalFile(const std::string& relative_path, const std::optional<DisplayOptions>& options) {
  OpenURL("file:///android_asset/" + relative_path, options);
}
void Browser::LoadHTML(const std::string& html, const std::optional<DisplayOptions>& options) {
  Call("loadHTML", {html, OrDefault(options)});
}
void Browser::CloseBrowser() { Call("closeBrowser"); }
void Browser::ExecuteJS(const std::string& command) { Call("executeJS", {command}); }
void Browser::ClearCache() { Call("clearCache"); }
void Browser::SetDisplayOptions(const DisplayOptions& options) { Call("setDisplayOptions", {options.ToNative()}); }
bool Browser::IsInAppBrowserOpened() {
  const engine::NativeValue answer = Call("isInAppBrowserOpened");
  // An answer that is not a boolean counts as not open.
  const bool* isOpen = std::get_if<bool>(&answer);
  return isOpen && *isOpen;
}

// Phones have one and answer nothing.
bool Browser::HasSubview() {
  const engine::NativeValue answer = Call("hasSubview");
  const bool* known = std::get_if<bool>(&answer);
  return !known || *known;
}
void Browser::Show(int top, int bottom, int left, int right) { Call("showSubview", Margins(top, bottom, left, right)); }
void Browser::Resize(int top, int bottom, int left, int right) { Call("resizeSubview", Margins(top, bottom, left, right)); }
void Browser::Hide() { Call("hideSubview", {false}); }
void Browser::OpenSubviewUrl(const std::string& url) {
  engine::Log::Message(url);
  Call("loadSubviewUrl", {url});
}
void Browser::OpenSubviewHtml(const std::string& html) { Call("loadSubviewHtml", {html}); }

// --- the privacy policy's page ------------------------------------------------------------------

namespace {

// Links the policy's code to the browser in both directions. The signals are shared by the whole
// class, so events of pages that other code has opened arrive here as well.
class PolicyPage : public PolicyBrowser, public engine::Tracked {
 public:
  PolicyPage() {
    Browser::BrowserFinishedLoadingWithErrorEvent.Add(*this, [this](auto& url, auto& error) { OnFinishedLoadingWithError(url, error); });
    Browser::BrowserFinishedLoadingEvent.Add(*this, [this](auto& url) { OnFinishedLoading(url); });
    Browser::BrowserClosedEvent.Add(*this, [this] { OnClosed(); });
  }
  void OpenURL(const std::string& url) override { Browser::OpenURL(url); }
  // A shipped file opens with links enabled whatever the configuration says, while OpenURL above
  // takes the configured default.
  void OpenLocalFile(const std::string& file) override { Browser::OpenLocalFile(file, DisplayOptions{.navigation_enabled = true}); }
  void Close() override { Browser::CloseBrowser(); }
  void SetNavigationEnabled(bool enabled) override { Browser::SetDisplayOptions({.navigation_enabled = enabled}); }
};
// The page connects its handlers while it is built, so creating it here is all the setup it needs.
AT_START(ProgramStart, [] { PrivacyPolicyController::browser = std::make_shared<PolicyPage>(); });

}  // namespace
}  // namespace Quillon::IABrowser
