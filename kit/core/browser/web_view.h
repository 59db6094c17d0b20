#pragma once
// UIWebView: a web page in a rectangle of the interface. The phone draws it over the game, so there can only be one, and it follows its
// rectangle by the pixels that it leaves free at each edge of the screen.

#include <functional>
#include <string>

#include "engine/engine.h"

namespace Quillon::IABrowser {

class UIWebView : public engine::Component {
 public:
  std::function<void(const std::string&)> OnJsValueReceived;
  void SetLink(const std::string& url);
  void SetHtml(const std::string& html);

  void OnEnabled() override;
  void OnLateFrame() override;
  void OnDisabled() override;

 private:
  void RecalculatePoints();
  static inline engine::Ref<UIWebView> currentInstance;
  engine::Vec2 minCorner{0, 0}, maxCorner{0, 0};  // free pixels to the left and below, to the right and above
};

}  // namespace Quillon::IABrowser
