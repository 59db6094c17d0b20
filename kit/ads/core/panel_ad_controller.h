#pragma once
// PanelAdController: shows the panel of a start scene as soon as the club allows it and an ad is there, and takes it away with the scene.
// For apps that begin with an ad.

#include "engine/engine.h"

class PanelAdController : public engine::Component {
 public:
  static constexpr int STATE_DISABLED = 0, STATE_WAITING = 1, STATE_SHOWING = 2;
  bool animationOnClose = false, autoShow = true, autoClose = true;
  FIELDS(animationOnClose, autoShow, autoClose)
  int state = STATE_DISABLED;

  void Show();
  void Hide();

  void OnFirstRun() override;
  void OnFrame() override;
  void OnEnded() override;

 private:
  bool printLogs = false;
};
