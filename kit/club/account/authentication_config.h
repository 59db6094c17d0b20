#pragma once
// AuthenticationConfig: the account server's addresses and the identifiers for Google's sign-in, as the club's record names them. Addresses
// may be paths: ask ClubHost::Url() when sending.

#include <string>

namespace Quillon {

struct AuthenticationConfig {
  static inline std::string db_connector_silent_sign_in = "/silentSignIn", set_contact_by_email_consent = "/setContactByEmailConsent",
                            db_connector_add_feedback_email = "/addFeedbackEmail", db_connector_link_accounts = "/linkAccounts",
                            google_delete_account_url = "/deleteGoogleUser", apple_delete_account_url = "/deleteAppleUser",
                            amazon_delete_account_url = "/deleteAmazonUser", email_pass_delete_account_url = "/deleteEmailPassUser",
                            google_api_sign_in_url = "/signInWithGoogle", google_api_refresh_access_token_url = "/refreshGoogleToken",
                            apple_sign_in_url = "/signInWithApple", amazon_sign_in_url = "/signInWithAmazon",
                            email_pass_sign_in_url = "/signInWithEmailPass", db_connector_aws_authentication = "/awsAuthentication";
  static inline std::string google_api_project_id, google_api_account, google_api_web_client_id;
};

}  // namespace Quillon
