/*
 * Sends what parents enter about letters and keeps AuthenticationData in step with it. The
 * feedback popup waits for the result and closes only on success. The consent popup sends changes
 * alone and closes without waiting for a reply.
 */
#include "kit/club/account/screens/letters.h"

#include "kit/club/account/authentication_data.h"
#include "kit/club/account/database_connector.h"
#include "kit/club/account/screens/while_loading.h"
#include "kit/club/subscription_utils.h"
#include "kit/core/subscription_facade.h"

namespace Quillon::Subscription::Popups {

REGISTER_COMPONENT(FeedbackEmailPopup).Operation("SubmitButtonClicked", &FeedbackEmailPopup::SubmitButtonClicked);
REGISTER_COMPONENT(FeedbackEmailConfirmedPopup);
REGISTER_COMPONENT(EmailConsentPopup).Operation("OnSaveClicked", &EmailConsentPopup::OnSaveClicked);

void FeedbackEmailPopup::Show() {
  SubscriptionPopup::Show();
  SubscriptionFirebaseAnalytics::TrackedEvent("feedback_email_popup_opened");
}

void FeedbackEmailPopup::SubmitButtonClicked() {
  const std::string& address = inputField->value;
  // Until the box is ticked and the address is valid, a click sends nothing and leaves the popup
  // as it is.
  if (!checkbox->on || !SubscriptionUtils::IsEmailValid(address)) return;
  errorMessage->Hide();
  DatabaseConnector::AddFeedbackEmail(address, WhileLoading<bool>(*this, [this](bool success) {
                                        if (!success) return errorMessage->ShowError("Something went wrong, please try again");
                                        FeedbackEmailConfirmedPopup::Open();
                                        // Set only after success, so a failed request leaves the
                                        // value alone.
                                        AuthenticationData::email_added().SetValue(true);
                                        Close();
                                      }));
}

void EmailConsentPopup::OnEnabled() {
  SubscriptionPopup::OnEnabled();
  // The toggles start from the stored consents at each opening, which makes the comparison in
  // OnSaveClicked a test for what the parent changed.
  promotionsToggle->Set(AuthenticationData::promotions_consent().Value(), false);
  newsletterToggle->Set(AuthenticationData::newsletter_consent().Value(), false);
}

void EmailConsentPopup::OnSaveClicked() {
  auto &promotions = AuthenticationData::promotions_consent(), &newsletter = AuthenticationData::newsletter_consent();
  // One difference is enough to send both values: with promotions on and newsletter off, ticking
  // the newsletter sends (true, true).
  if (promotionsToggle->on != promotions.Value() || newsletterToggle->on != newsletter.Value()) {
    DatabaseConnector::SetEmailConsent(promotionsToggle->on, newsletterToggle->on);
    promotions.SetValue(promotionsToggle->on);
    newsletter.SetValue(newsletterToggle->on);
  }
  Close();
}

}  // namespace Quillon::Subscription::Popups
