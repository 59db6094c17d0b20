// Signing in with Apple or Amazon belongs to their own devices. Their objects may stand in scenes of every platform, and are gone from this
// one before anybody sees them.

#include "engine/engine.h"

namespace Quillon {

struct SignInWithAppleWrapper : engine::Component {
  void OnCreated() override { object().Destroy(); }
};
struct LoginWithAmazonWrapper : engine::Component {
  void OnCreated() override { object().Destroy(); }
};
REGISTER_COMPONENT(SignInWithAppleWrapper);
REGISTER_COMPONENT(LoginWithAmazonWrapper);

}  // namespace Quillon
