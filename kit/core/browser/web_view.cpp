/*
 * Shows a web page where the component's rectangle is. Enabling measures the rectangle, shows the
 * page and passes on the values from its scripts; each late frame measures again and resizes the
 * page only when a margin has changed. The static currentInstance marks who holds the page, and
 * disabling the holder gives it up.
 */
#include "kit/core/browser/web_view.h"

#include "kit/core/browser/in_app_browser.h"

namespace Quillon::IABrowser {

using engine::Vec2;

void UIWebView::SetLink(const std::string& url) { QuillInAppBrowser::OpenSubviewUrl(url); }
void UIWebView::SetHtml(const std::string& html) { QuillInAppBrowser::OpenSubviewHtml(html); }

// World units of an element on a screen canvas are pixels.
void UIWebView::RecalculatePoints() {
  const auto corners = object().Rectangle()->WorldCorners();
  Vec2 low(corners[0]), high(corners[0]);
  for (const engine::Vec3& corner : corners) low = glm::min(low, Vec2(corner)), high = glm::max(high, Vec2(corner));
  minCorner = low;
  maxCorner = engine::Screen::Size() - high;
}

static void Tell(void (*operation)(int, int, int, int), Vec2 minCorner, Vec2 maxCorner) {
  // The order is top, bottom, left, right. On a screen of 1000 by 2000, a rectangle from (100,
  // 200) to (900, 1700) gives 300, 200, 100, 100.
  operation(static_cast<int>(maxCorner.y), static_cast<int>(minCorner.y), static_cast<int>(minCorner.x), static_cast<int>(maxCorner.x));
}

void UIWebView::OnEnabled() {
  if (currentInstance) {
    engine::Log::Warning("Only one instance can be active at the time. Disabling latest...");
    return object().SetActive(false);
  }
  currentInstance = this;
  RecalculatePoints();
  Tell(QuillInAppBrowser::Show, minCorner, maxCorner);
  QuillInAppBrowser::BrowserJSCallbackEvent.Add(*this, [this](const std::string& value) {
    if (OnJsValueReceived) OnJsValueReceived(value);
  });
}

void UIWebView::OnLateFrame() {
  const Vec2 min = minCorner, max = maxCorner;
  RecalculatePoints();
  if (min != minCorner || max != maxCorner) Tell(QuillInAppBrowser::Resize, minCorner, maxCorner);
}

void UIWebView::OnDisabled() {
  // An instance turned away in OnEnabled never held the page, so it must not hide the holder's.
  if (!currentInstance.WasSetTo(this)) return;
  QuillInAppBrowser::BrowserJSCallbackEvent.RemoveAll(*this);
  QuillInAppBrowser::Hide();
  currentInstance = nullptr;
}

REGISTER_COMPONENT(UIWebView);

}  // namespace Quillon::IABrowser
