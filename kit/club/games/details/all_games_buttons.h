#pragma once
// The ways from the club's other tabs into the catalogue of games:
//
//   "BasicButton": { "OnClick": [ { "call": "OpenGames" } ] }, "CheckAllGamesButton": {}

#include "engine/engine.h"

namespace Quillon::Subscription::UI {

// On the QuillJam tab.
class QuillJamCheckAllGamesButton : public engine::Component {
 public:
  FIELDS()
  virtual void OpenGames();
};

// On the club's own tab. The club's media may name a page for members, which opens instead.
class CheckAllGamesButton : public QuillJamCheckAllGamesButton {
 public:
  void OpenGames() override;
};

}  // namespace Quillon::Subscription::UI
