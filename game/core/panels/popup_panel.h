#pragma once
// PopupPanel: a panel that springs open when its object is shown, with a fade behind it and inner groups that fade in afterwards.

#include "game/core/words.h"

class PopupPanel : public Component {
 public:
  Ref<Group> fade;  // behind the panel
  bool removeFadeOnDisable = false;
  bool persistentFade = false;  // its own, not shared with other popups
  float scaleDuration = 0.65f, bgFadeDuration = 0.65f;
  Signal<> onStartOpenEvent, onOpenEvent, onCloseEvent;
  float fadeInCanvasGroupDuration = 0.3f;
  bool disableInteractibleBeforeFade = true;
  std::vector<Ref<Group>> fadeInCanvasGroups;
  FIELDS(fade, removeFadeOnDisable, persistentFade, scaleDuration, bgFadeDuration, onStartOpenEvent, onOpenEvent, onCloseEvent,
         fadeInCanvasGroupDuration, disableInteractibleBeforeFade, fadeInCanvasGroups)

  void OnCreated() override { initialScale_ = object().LocalScale(); }
  void OnEnabled() override;
  void OnDisabled() override;
  void Open() { object().SetActive(true); }
  void Close() { object().SetActive(false); }
  void CloseWithScale();
  bool HasFade() const { return static_cast<bool>(fade); }
  bool HasPersistentFade() const { return persistentFade; }

 private:
  void ShowFade();
  void RemoveFade();
  void ShowInnerGroups();

  Vec3 initialScale_{1, 1, 1};
  Subscription placeAllObjects_ = 0;
};
