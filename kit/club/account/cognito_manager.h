/*
 * Gives the account calls their signatures and the records their answers are read into. A reply is
 * unpacked in two steps: first the envelope, then Data() reads its payload, which is JSON text of
 * its own, into the record named by T. Test Successfull() first, because Data() reports no
 * failure. Calls whose only news is success use bool for T and need no payload.
 */
#pragma once
// CognitoManager: accounts with an address and a password. They live in an identity service, which the account server asks for us; it answers
// with an envelope that says how it went.
//
//   CognitoManager::SignUp(email, password, true, false, {*this, [this](const auto& reply) {
//     if (!reply.Successfull()) ShowError(reply.error == ErrorCodes::UsernameExistsException ? ... : ...);
//   }});

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/engine.h"
#include "kit/club/account/request.h"

namespace AmazonAWS::Cognito {

namespace Response {

struct ErrorCodes {
  // Each constant spells its own name. Compare them with a std::string, as IsWrongPassword does:
  // between two bare pointers == would compare addresses, not letters.
  static constexpr const char *AliasExistsException = "AliasExistsException",
                              *CodeDeliveryFailureException = "CodeDeliveryFailureException",
                              *CodeMismatchException = "CodeMismatchException", *ExpiredCodeException = "ExpiredCodeException",
                              *ForbiddenException = "ForbiddenException", *InternalErrorException = "InternalErrorException",
                              *InvalidLambdaResponseException = "InvalidLambdaResponseException",
                              *InvalidParameterException = "InvalidParameterException", *LimitExceededException = "LimitExceededException",
                              *NotAuthorizedException = "NotAuthorizedException", *ResourceNotFoundException = "ResourceNotFoundException",
                              *TooManyFailedAttemptsException = "TooManyFailedAttemptsException",
                              *TooManyRequestsException = "TooManyRequestsException",
                              *UnexpectedLambdaException = "UnexpectedLambdaException",
                              *UserLambdaValidationException = "UserLambdaValidationException",
                              *UserNotConfirmedException = "UserNotConfirmedException", *UserNotFoundException = "UserNotFoundException",
                              *UsernameExistsException = "UsernameExistsException";
  // Or the address: which of the two is nobody's business.
  static bool IsWrongPassword(const std::string& error) { return error == NotAuthorizedException || error == UserNotFoundException; }
};

struct CodeDeliveryDetails {
  std::string AttributeName, DeliveryMedium, Destination;
  FIELDS(AttributeName, DeliveryMedium, Destination)
};
struct SignUpResponse {
  // Response:: is needed, because the member has the name of its type and would otherwise change
  // what that name means inside the struct.
  Response::CodeDeliveryDetails CodeDeliveryDetails;
  bool UserConfirmed = false;
  std::string UserSub;
  FIELDS(CodeDeliveryDetails, UserConfirmed, UserSub)
};
// Where a code was sent that the player types next.
struct ForgotPasswordResponse {
  Response::CodeDeliveryDetails CodeDeliveryDetails;
  FIELDS(CodeDeliveryDetails)
};
using ResendConfirmationCodeResponse = ForgotPasswordResponse;
struct NewDeviceMetadata {
  std::string DeviceGroupKey, DeviceKey;
  FIELDS(DeviceGroupKey, DeviceKey)
};
struct AuthenticationResult {
  std::string AccessToken, IdToken, RefreshToken, TokenType;
  int ExpiresIn = 0;
  Response::NewDeviceMetadata NewDeviceMetadata;
  FIELDS(AccessToken, ExpiresIn, IdToken, NewDeviceMetadata, RefreshToken, TokenType)
};
struct LoginResponse {
  // Empty when the answer brings no tokens, such as one that names a challenge instead.
  // AccessToken() then gives "", so check that text even after a successful status.
  std::optional<Response::AuthenticationResult> AuthenticationResult;
  std::string ChallengeName, Session;
  std::map<std::string, std::string> ChallengeParameters;
  FIELDS(AuthenticationResult, ChallengeName, ChallengeParameters, Session)
  std::string AccessToken() const { return AuthenticationResult ? AuthenticationResult->AccessToken : ""; }
};
struct AttributeType {
  std::string Name, Value;
  FIELDS(Name, Value)
};
struct MFAOptionType {
  std::string AttributeName, DeliveryMedium;
  FIELDS(AttributeName, DeliveryMedium)
};
struct GetUserDataResponse {
  std::vector<MFAOptionType> MFAOptions;  // a second proof of who one is
  std::string PreferredMfaSetting, Username;
  std::vector<AttributeType> UserAttributes;
  std::vector<std::string> UserMFASettingList;
  FIELDS(MFAOptions, PreferredMfaSetting, UserAttributes, UserMFASettingList, Username)
};

// status stays 0 when the JSON names none, which PostRequest takes for no envelope at all. Success
// runs from 200 to 399, so 302 counts and 400 does not.
struct Envelope {
  int status = 0;
  std::string payload, error;  // error: one of ErrorCodes, or another text
  FIELDS(status, payload, error)
  bool Successfull() const { return status >= 200 && status <= 399; }
};
// Has to come after the records above: they write Response:: for the namespace, and once this
// template is declared, that name would find the template first.
template <class T>
struct Response : Envelope {
  // Reads the payload anew on each call, so keep the result if it is needed twice. Fields that the
  // payload does not fill keep their defaults, such as ExpiresIn at 0.
  T Data() const {
    T data{};
    engine::FromJsonText(payload, data);
    return data;
  }
};
// No payload is read here; the status is the whole answer, so Data() and Successfull() agree.
template <>
struct Response<bool> : Envelope {
  bool Data() const { return Successfull(); }
};

}  // namespace Response

struct JSONBuilder {
  static std::string Build(const engine::Json& value);  // {"Username": "a@b.org", "Code": "1"}
};

struct CognitoManager {
  // T is what the payload holds; the callback gets the envelope around it. The reply is a local of
  // the sender, so copy what must outlive the callback.
  template <class T>
  using Then = Quillon::Subscription::Then<const Response::Response<T>&>;

  static void SignUp(const std::string& email, const std::string& password, bool promotions, bool newsletter,
                     const Then<Response::SignUpResponse>& then = {});
  static void ConfirmSignUp(const std::string& email, const std::string& code, const Then<bool>& then = {});
  static void ResendConfirmationCode(const std::string& email, const Then<bool>& then = {});
  // `then` has no default here or in GetUser, as the reply is the whole point of these two calls.
  static void InitiateAuth(const std::string& email, const std::string& password, const Then<Response::LoginResponse>& then);
  static void ForgotPassword(const std::string& email, const Then<bool>& then = {});
  static void ConfirmForgotPassword(const std::string& email, const std::string& password, const std::string& code,
                                    const Then<bool>& then = {});
  static void ChangePassword(const std::string& accessCode, const std::string& oldPassword, const std::string& newPassword,
                             const Then<bool>& then = {});
  static void GetUser(const std::string& accessCode, const Then<Response::GetUserDataResponse>& then);
  static void DeleteUser(const std::string& accessCode, const Then<bool>& then = {});
  static void RevokeToken(const std::string& accessCode, const Then<bool>& then = {});
};

}  // namespace AmazonAWS::Cognito
