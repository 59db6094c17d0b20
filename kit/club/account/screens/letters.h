/*
 * Declares a feedback popup, which takes an address and hands over to a confirmation once that
 * address is accepted, and a separate popup that edits two stored consents.
 */
#pragma once
// Letters to parents: an address for questions about the games, and what the maker may write about.

#include "kit/club/account/screens/error_message.h"
#include "kit/club/ui/subscription_popup.h"

namespace Quillon::Subscription::Popups {

class FeedbackEmailPopup : public SubscriptionPopup {
 public:
  engine::Ref<engine::Toggle> checkbox;
  engine::Ref<engine::InputField> inputField;
  engine::Ref<UI::ErrorMessage> errorMessage;
  // The code uses these three without testing for null, so the screen has to supply them.
  MORE_FIELDS(SubscriptionPopup, NEEDED(checkbox), NEEDED(inputField), NEEDED(errorMessage))
  static FeedbackEmailPopup* Open() { return SubscriptionPopup::Open<FeedbackEmailPopup>("FeedbackEmailPopup"); }
  void SubmitButtonClicked();
  // Adds an analytics event to the usual showing.
  void Show() override;
};

class FeedbackEmailConfirmedPopup : public SubscriptionPopup {
 public:
  static FeedbackEmailConfirmedPopup* Open() { return SubscriptionPopup::Open<FeedbackEmailConfirmedPopup>("FeedbackEmailConfirmedPopup"); }
};

class EmailConsentPopup : public SubscriptionPopup {
 public:
  // Ticking changes nothing that is stored; only OnSaveClicked writes the two values back.
  engine::Ref<engine::Toggle> promotionsToggle, newsletterToggle;
  MORE_FIELDS(SubscriptionPopup, NEEDED(promotionsToggle), NEEDED(newsletterToggle))
  static EmailConsentPopup* Open() { return SubscriptionPopup::Open<EmailConsentPopup>("EmailConsentPopup"); }
  void OnSaveClicked();
  void OnEnabled() override;
};

}  // namespace Quillon::Subscription::Popups
