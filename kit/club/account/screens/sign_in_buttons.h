#pragma once
// The ways into the account screens, for whatever screen wants to offer them.

#include "kit/club/ui/subscription_popup.h"
#include "kit/club/ui/widgets/basic_button.h"

namespace Quillon::Subscription {

namespace UI {

// Asks for a grown-up, then opens the sign-in view. It stands beside a BasicButton: "OnClick": [ { "call": "SignInButton.OnClick" } ].
class SignInButton : public engine::Component {
 public:
  FIELDS()
  void OnClick();
};

// Is there for whoever has no account yet. Hidden, it still hears of a change, or it could never come back.
class SignInGroup : public engine::Component {
 public:
  FIELDS()
  void OnCreated() override;
  void OnEnabled() override { Refresh(); }

 private:
  void Refresh();
};

// "Manage account" or "Sign in", whichever makes sense. It stands behind the gate already.
class ManageAccountButton : public engine::Component {
 public:
  engine::Ref<engine::Text> buttonText;
  FIELDS(buttonText)
  void OnClick();
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void Refresh();
  engine::Subscription listening_ = 0;
};

// Who is signed in: the address, and its first letter as a picture.
class DisplayNameContent : public engine::Component {
 public:
  engine::Ref<engine::Text> imageLetterText, emailText;
  FIELDS(imageLetterText, emailText)
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void Refresh();
  engine::Subscription signedIn_ = 0, anonymous_ = 0, address_ = 0;
};

}  // namespace UI

namespace Popups {

// Tells what an account is good for, and leads to it.
// For games that are played by who can read; elsewhere the account's card says it.
class SuggestSignInPopup : public SubscriptionPopup {
 public:
  static SuggestSignInPopup* Open() { return SubscriptionPopup::Open<SuggestSignInPopup>("SuggestSignInPopup"); }
  void SignInButtonClicked();
};

// Shows the platform's own way to sign in, when there is one.
class SignInWithThirdPartyButton : public engine::Component {
 public:
  engine::Ref<engine::Object> googleSignInButton, appleSignInButton, amazonSignInButton;
  FIELDS(googleSignInButton, appleSignInButton, amazonSignInButton)
  void OnEnabled() override;
};

}  // namespace Popups
}  // namespace Quillon::Subscription
