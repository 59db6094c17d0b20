#pragma once
// QuillJamNativeController: the publishing service's web page on the QuillJam tab. The device draws it over everything else, so it hides
// while one of the club's popups is open.

#include "engine/engine.h"

namespace Quillon::Subscription {

class QuillJamNativeController : public engine::Component {
 public:
  engine::Ref<engine::Object> webView;
  FIELDS(webView)
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  engine::Subscription popupOpened_ = 0;
};

}  // namespace Quillon::Subscription
