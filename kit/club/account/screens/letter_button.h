#pragma once
// LetterButton: opens the newest letter to an address. While the game is its own service, letters lie in a folder that no parent would find;
// where they are really sent, the button isn't there.

#include <string>

#include "engine/engine.h"

namespace Quillon::Subscription::UI {

class LetterButton : public engine::Component {
 public:
  std::string address;
  void OnCreated() override;
  void Open();
};

}  // namespace Quillon::Subscription::UI
