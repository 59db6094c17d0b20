#include "kit/club/account/screens/registration_popups.h"

#include "kit/club/account/aws_cognito_wrapper.h"
#include "kit/club/account/cognito_manager.h"
#include "kit/club/account/screens/while_loading.h"

namespace Quillon::Subscription::Popups {

using AmazonAWS::Cognito::CognitoManager;
using AmazonAWS::Cognito::Response::Response;

REGISTER_COMPONENT(RegistrationPopup)
    .Operation("OnClickContinue", &RegistrationPopup::OnClickContinue)
    .Operation("OnClickResendCode", &RegistrationPopup::OnClickResendCode);
REGISTER_COMPONENT(SuccessfulRegistrationPopup);
REGISTER_COMPONENT(FailedRegistrationPopup);

bool RegistrationPopup::IsAnyOpen() {
  return std::ranges::any_of(engine::Scenes::GetAll<RegistrationPopup>(), [](const auto* popup) { return !popup->IsClosing(); });
}

void RegistrationPopup::OnClickContinue() {
  AWSCognitoWrapper::Login(email, password, WhileLoading<bool>(*this, [this](bool success) { OnSignedIn(success); }));
}
void RegistrationPopup::OnClickResendCode() { CognitoManager::ResendConfirmationCode(email, WhileLoading<const Response<bool>&>(*this)); }

void SuccessfulRegistrationPopup::OnSignedIn(bool success) {
  if (!success)
    if (auto* popup = FailedRegistrationPopup::Open()) popup->SetEmailPassword(email, password);
  Close();
}
void FailedRegistrationPopup::OnSignedIn(bool success) {
  if (success) Close();  // else for another try
}

}  // namespace Quillon::Subscription::Popups
