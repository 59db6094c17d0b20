#pragma once
// QuilljamTab: the page of the publishing service, or, until that is there, one that says "soon" and has something to look at.

#include "engine/engine.h"

namespace Quillon::Subscription::UI {

class QuilljamTab : public engine::Component {
 public:
  engine::Ref<engine::Rectangle> holder;                       // the whole page
  engine::Ref<engine::Rectangle> topGroupRoot, infoGroupRoot;  // the second one takes what the first leaves
  engine::Ref<engine::Layout> rootVerticalLayout;
  engine::Ref<engine::Object> bottomComingSoonImage;
  float infoGroupMinHeight = 800;
  float bottomImageAppearAspectFloor = 1;  // only screens that are as square as this have room for it
  engine::Ref<engine::Object> uiWebView, comingSoonView;
  FIELDS(NEEDED(holder), NEEDED(topGroupRoot), NEEDED(infoGroupRoot), NEEDED(rootVerticalLayout), bottomComingSoonImage, infoGroupMinHeight,
         bottomImageAppearAspectFloor, uiWebView, comingSoonView)
  void OnEnabled() override;
  void OnFrame() override;
};

}  // namespace Quillon::Subscription::UI
