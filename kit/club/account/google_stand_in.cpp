// Developers have no account of Google's at hand: while the club is in test mode, they choose a made-up one from a small dialog. The club's
// service knows such accounts in its own test mode only.

#include "engine/engine.h"
#include "kit/club/account/google_sign_in_wrapper.h"
#include "kit/core/sdk_debug.h"
#include "service/accounts/wire.h"

namespace Quillon {
namespace {

class GoogleStandIn : public engine::Component {
 public:
  GoogleSignInWrapper::OnCode then;

  void Choose(const std::string& account) {
    code_ = std::string(service::kMadeUpCode) + account;
    object().Destroy();
  }
  void Cancel() { object().Destroy(); }
  void OnEnded() override {
    if (then) then(code_);
  }

 private:
  std::string code_;
};
REGISTER_COMPONENT(GoogleStandIn).Operation("Choose", &GoogleStandIn::Choose).Operation("Cancel", &GoogleStandIn::Cancel);

void OpenStandIn(const GoogleSignInWrapper::OnCode& then) {
  engine::Object* dialog = engine::Templates::Make("console/choose-account");
  if (!dialog) return then("");
  dialog->KeepAcrossScenes();
  dialog->Get<GoogleStandIn>()->then = then;
}

AT_START(AfterFirstScene, [] {
  using Utils::Debug::SDKDebug;
  if (SDKDebug::IsServiceInTestMode(SDKDebug::ServiceName::Subscription))
    GoogleSignInWrapper::chooseAccount.Answer(engine::Program(), OpenStandIn);
  else GoogleSignInWrapper::chooseAccount.Withdraw();
});

}  // namespace
}  // namespace Quillon
