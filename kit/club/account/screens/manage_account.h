#pragma once
// ManageAccountView: what somebody who is signed in can do with the account. It closes as soon as nobody is signed in any more, for whatever
// reason.

#include "kit/club/account/screens/error_message.h"
#include "kit/club/ui/subscription_popup.h"
#include "kit/club/ui/subscription_view.h"

namespace Quillon::Subscription {

namespace Views {

class ManageAccountView : public SubscriptionView {
 public:
  engine::Ref<engine::Object> editDetailsButton;  // only accounts with a password of ours can change it
  MORE_FIELDS(SubscriptionView, editDetailsButton)
  static ManageAccountView* Open() { return SubscriptionView::Open<ManageAccountView>("ManageAccountView"); }
  void OnClickEditDetails();
  void OnClickUserId();
  void OnClickDeleteAccount();
  void OnClickSignOut();
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void OnSignedInStateChanged(bool isSignedIn);
  engine::Subscription signedIn_ = 0;
};

class ChangePasswordView : public SubscriptionView {
 public:
  static constexpr int kOrderAbove = 196;  // it opens over the view above
  engine::Ref<engine::InputField> currentPasswordInput, newPasswordInput, confirmNewPasswordInput;
  engine::Ref<UI::ErrorMessage> errorMessage;
  MORE_FIELDS(SubscriptionView, NEEDED(currentPasswordInput), NEEDED(newPasswordInput), NEEDED(confirmNewPasswordInput),
              NEEDED(errorMessage))
  static ChangePasswordView* Open() { return SubscriptionView::Open<ChangePasswordView>("ChangePasswordView"); }
  void OnClickChangePassword();
  void OnEnabled() override;

 private:
  void Change(const std::string& token, const std::string& current, const std::string& password);
};

}  // namespace Views

namespace Popups {

class ChangesSavedPopup : public SubscriptionPopup {
 public:
  static ChangesSavedPopup* Open() { return SubscriptionPopup::Open<ChangesSavedPopup>("ChangesSavedPopup"); }
};

// The number by which the maker's helpers find an account.
class ProfileUserIdPopup : public SubscriptionPopup {
 public:
  engine::Ref<engine::Text> userIdText;
  MORE_FIELDS(SubscriptionPopup, userIdText)
  static ProfileUserIdPopup* Open() { return SubscriptionPopup::Open<ProfileUserIdPopup>("ProfileUserIdPopup"); }
  void OnClickUserIdCopy();
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void Refresh();
  engine::Subscription number_ = 0;
};

}  // namespace Popups
}  // namespace Quillon::Subscription
