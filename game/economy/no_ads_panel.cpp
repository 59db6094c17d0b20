// NoAdsPanel: opens what a shop without advertisement has to offer. The game has no such offer: the club is its own.

#include "game/core/mono_singleton.h"

class NoAdsPanel : public MonoSingleton<NoAdsPanel> {
 public:
  Ref<Object> panel;
  FIELDS(NEEDED(panel))
  void OpenPanel() { panel->SetActive(true); }
};
REGISTER_COMPONENT(NoAdsPanel).Operation("OpenPanel", &NoAdsPanel::OpenPanel);
