#pragma once
// CreateQuillClubAccountView: makes an account from an address and a password that is typed twice. The terms have to be accepted; the two kinds
// of letters are up to the parent.

#include "kit/club/account/screens/sign_in_view.h"

namespace Quillon::Subscription::Views {

class CreateQuillClubAccountView : public SignInFormView {
 public:
  engine::Ref<engine::InputField> confirmPasswordInputField;
  engine::Ref<engine::Toggle> termsAndConditionsToggle, promotionsConsentToggle, newsletterConsentToggle;
  engine::Ref<engine::Image> termsGraphic;  // the box that is ticked
  engine::Asset<engine::Sprite> termsMissing;
  MORE_FIELDS(SignInFormView, NEEDED(confirmPasswordInputField), NEEDED(termsAndConditionsToggle), NEEDED(promotionsConsentToggle),
              NEEDED(newsletterConsentToggle), termsGraphic, termsMissing)

  static CreateQuillClubAccountView* Open() { return SubscriptionView::Open<CreateQuillClubAccountView>("CreateQuillClubAccountView"); }
  void OnClickCreateAccountButton();
  void OnClickLoginWithThirdPartyButton() { SignInWithProvider(); }
  void OnClickSignIn();
  void OnEnabled() override;
  void OnDisabled() override;

  bool InvokeEventsOnSignIn = false;  // who waits for this view waits for the next one, too

 protected:
  void OnSignInFailed(const std::string& error) override;

 private:
  std::string FindFaults();  // a line for each
  void SignUp();
  void ShakeTerms();
  engine::Subscription termsChanged_ = 0;
};

}  // namespace Quillon::Subscription::Views
