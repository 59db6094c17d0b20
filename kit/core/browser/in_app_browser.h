#pragma once
// QuillInAppBrowser: web pages over the game, shown by the phone's own view: a whole page, or one that fills a part of the screen
// (UIWebView). Here the system's browser takes the view's place, see browser_library.cpp.
//
//   QuillInAppBrowser::OpenURL("https://example.org/terms");

#include <optional>
#include <string>

#include "engine/base/signal.h"

namespace Quillon::IABrowser {

struct DisplayOptions {
  bool navigation_enabled = false;  // links may be followed
  bool input_html_tags_enabled = false;

  static DisplayOptions GetDefaultOptions();  // as the configuration has it at that moment
  std::string ToNative() const;
};

class QuillInAppBrowser {
 public:
  static constexpr const char* ANDROID_BRIDGE_CLASS = "com.quillon.inappbrowser.velmor.VelmorBridge";

  static constexpr const char* NO_BROWSER = "net::ERR_UNKNOWN_URL_SCHEME";  // an error: nothing on this device opens pages

  static void OpenURL(const std::string& url, const std::optional<DisplayOptions>& options = {});
  static void OpenLocalFile(const std::string& relative_path, const std::optional<DisplayOptions>& options = {});  // shipped with the app
  static void LoadHTML(const std::string& html, const std::optional<DisplayOptions>& options = {});
  static void CloseBrowser();
  static void ExecuteJS(const std::string& command);
  static void ClearCache();
  static void SetDisplayOptions(const DisplayOptions& options);
  static bool IsInAppBrowserOpened();

  static bool HasSubview();
  // The page that fills a part of the screen: pixels between it and the screen's edges.
  static void Show(int top, int bottom, int left, int right);
  static void Resize(int top, int bottom, int left, int right);
  static void Hide();
  static void OpenSubviewUrl(const std::string& url);
  static void OpenSubviewHtml(const std::string& html);

  // On the main thread, in the order in which the view tells them.
  static inline constinit engine::Signal<> BrowserClosedEvent;
  static inline constinit engine::Signal<const std::string& /*url*/> BrowserStartedLoadingEvent, BrowserFinishedLoadingEvent;
  static inline constinit engine::Signal<const std::string& /*url*/, const std::string& /*error*/> BrowserFinishedLoadingWithErrorEvent;
  static inline constinit engine::Signal<const std::string& /*url*/, const std::string& /*status*/> BrowserHttpResponseEvent;
  static inline constinit engine::Signal<const std::string&> BrowserJSCallbackEvent;
};

}  // namespace Quillon::IABrowser
