#include <cstdlib>

#include "game/core/save/player_controller.h"

// On the sign or button that names a price: grey for as long as the coins don't reach, so that green always means "yes".
class DearPrice : public Component {
 public:
  Ref<Text> price;
  Ref<Object> lock;  // while it is seen, something else is missing
  FIELDS(NEEDED(price), lock)

  void OnEnabled() override { Compare(); }
  void OnLateFrame() override { Compare(); }

 private:
  void Compare() {
    auto* sign = Get<Image>();
    if (!sign || !price || !PlayerController::player) return;
    sign->grey = std::atoi(price->text.c_str()) > PlayerController::player->GetMoney() || (lock && lock->IsActive());
    sign->color = sign->grey ? Color{0.86f, 0.8f, 0.95f, 1} : Color{1, 1, 1, 1};  // with the shops' hint of violet
  }
};
REGISTER_COMPONENT(DearPrice);
