#pragma once
// What the game and the service say to each other about accounts. Every request is a POST with form fields, here in the order in which they
// are sent; every answer is a JSON object unless it says otherwise. A refusal has an error status (400 and above); /awsAuthentication
// alone always answers with 200 and tells in its envelope how it went. Fields that a reader doesn't know are ignored.
//
// --- who asks ----------------------------------------------------------------------------------
// "WHO" below stands for these fields:
//   device_id_singular, deviceId   both the device's id, 32 hexadecimal digits
//   auth_provider                  0: nobody is signed in; 3: an account that this device has signed in to before
//   country                        "LV"; "XX" when nobody knows
//   platform                       "android"
// and for such an account:
//   publicKey, pseudoId            the app's key, the account's name
//
// --- accounts ----------------------------------------------------------------------------------
// /silentSignIn                    WHO
//   {"status":"OK","canLogin":true,"anonymousUser":false,"emailAdded":false,"promotionsConsent":true,"newsletterConsent":false}
//   Only a clear "canLogin":false signs the player out, so it is for accounts that are gone, never for a trouble of the service or a request
//   that names no account.
// /signInWithEmailPass             device_id_singular, token (from InitiateAuth), deviceId, country, and anonymous_user_id (the pseudoId
//                                  that the game still has) when there is one
// /refreshGoogleToken              code (Google's authorisation code), project_id, deviceId
//   Answers with the access token itself, as plain text.
// /signInWithGoogle                device_id_singular, token, project_id, deviceId, country
//   Both sign-ins answer {"status":"OK","pseudoId":"...","isNewUser":false,"anonymousUser":false,"emailAdded":false,
//   "promotionsConsent":true,"newsletterConsent":false}. The status must contain "OK".
// /setContactByEmailConsent        promotions ("1" or "0"), newsletter ("1" or "0"), WHO
//   {"consentToContactByEmail":true}
// /addFeedbackEmail                emailToAdd, WHO
//   {"status":"OK"}
// /linkAccounts                    token, account, platform_to_link (1: Google), WHO
//   {"status":"OK"}
// /deleteEmailPassUser             token (fresh, from InitiateAuth), WHO
// /deleteGoogleUser                token (fresh, from /refreshGoogleToken), project_id, WHO
//   Both answer {"status":"OK","successfullyDeleted":true}; false means that the account is still there.
//
// --- addresses with passwords ------------------------------------------------------------------
// /awsAuthentication               service (the action), payload (its fields as a JSON object), more fields
//   {"status":200,"payload":"{...}","error":""}: the payload is JSON within a text. A refusal: {"status":400,"payload":"","error":"the code"}
//
//   action                   payload                                                    answered payload, where it has one
//   SignUp                   Password, Username; beside it the fields promotions and    {"CodeDeliveryDetails":{"AttributeName":"email",
//                            newsletter, "1" or "0"                                      "DeliveryMedium":"EMAIL","Destination":"a***@b***"},
//                                                                                        "UserConfirmed":false,"UserSub":"..."}
//   ConfirmSignUp            ConfirmationCode, Username
//   ResendConfirmationCode   Username
//   InitiateAuth             AuthFlow ("USER_PASSWORD_AUTH"), AuthParameters:           {"AuthenticationResult":{"AccessToken":"...",
//                            {USERNAME, PASSWORD}                                        "ExpiresIn":3600,"TokenType":"Bearer"}}
//                            or "REFRESH_TOKEN_AUTH": {REFRESH_TOKEN}                    the first time with "RefreshToken", for 30 days
//   ForgotPassword           Username
//   ConfirmForgotPassword    Password (the new one), Username, ConfirmationCode
//   ChangePassword           AccessToken, PreviousPassword, ProposedPassword
//   GetUser                  AccessToken                                                {"Username":"...","UserAttributes":[{"Name":"email",
//                                                                                        "Value":"..."}]}
//   DeleteUser               AccessToken
//   RevokeToken              Token
//
//   The game tells two codes apart: UserNotConfirmedException (InitiateAuth, only with the right password) and UsernameExistsException
//   (SignUp). The others are CodeMismatchException (also for codes that have ended), NotAuthorizedException, InvalidParameterException,
//   LimitExceededException, CodeDeliveryFailureException and InternalErrorException.

#include <string_view>

namespace service {

// Developers sign in without Google: their authorisation codes are this and an e-mail address. The service takes them in test mode only.
inline constexpr std::string_view kMadeUpCode = "made-up:";

}  // namespace service
