#pragma once
// The privacy policy page, opened inside the app; without a connection a page that is shipped with the app takes its place.

#include <memory>
#include <string>

#include "engine/engine.h"

namespace Quillon {

// What the page needs of the in-app browser, which plugs itself in here.
class PolicyBrowser {
 public:
  virtual ~PolicyBrowser() = default;
  virtual void OpenURL(const std::string& url) = 0;
  virtual void OpenLocalFile(const std::string& file) = 0;  // below the shipped folder
  virtual void Close() = 0;
  virtual void SetNavigationEnabled(bool enabled) = 0;  // whether links may be followed

  engine::Signal<const std::string& /*url*/, const std::string& /*error*/> OnFinishedLoadingWithError;
  engine::Signal<const std::string& /*url*/> OnFinishedLoading;
  engine::Signal<> OnClosed;
};

class PrivacyPolicyController {
 public:
  static inline std::shared_ptr<PolicyBrowser> browser;
  static inline bool state = false;  // the page is being shown

  static void Show();
  static std::string GetPrivacyPolicyURL();

 private:
  static void ShowOfflinePage();
  static void OnBrowserFinishedLoadingWithError(const std::string& url, const std::string& error);
  static void OnBrowserFinishedLoading(const std::string& url);
  static void OnBrowserClosed();
};

// A part of the popup below: tells of a click on it, and of the end of its animation.
class PrivacyPolicyCallbacks : public engine::Component {
 public:
  std::function<void()> action_callback, anim_completed_callback;

  void OnPointerClick(engine::PointerEvent& event) override;
  void OnFrame() override;

 private:
  bool anim_prev_state = false;
};

// Offers to open the page again, or to close. Its parts are found by their names.
// For an app without a shipped page, which always opens.
class PrivacyPolicyPopupController : public engine::Component {
 public:
  void OnFirstRun() override;

 private:
  PrivacyPolicyCallbacks* Part(const std::string& name);
  void Close() { object().Destroy(); }
};

}  // namespace Quillon
