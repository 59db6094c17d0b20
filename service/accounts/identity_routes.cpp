// What clients ask the identity service: one address takes all, "service" names what is wanted and "payload" holds it as JSON. The answer
// is an envelope: a status, and either a payload or the name of what went wrong. It always arrives as a good answer, so that whoever
// asks can read it.

#include <functional>
#include <map>

#include "engine/base/json.h"
#include "engine/base/log.h"
#include "service/accounts/identity.h"
#include "service/accounts/serve.h"

namespace service::accounts {
namespace {

using engine::Json;

// A wish, read: whatever is missing or of another kind is refused.
struct Wish {
  const httplib::Request& request;
  Json payload;

  std::string operator[](const char* key) const { return Text(payload, key); }
  // Without AuthParameters Text gets a null value, which isn't an object, and refuses it like a
  // missing key.
  std::string Parameter(const char* key) const {
    const auto parameters = payload.find("AuthParameters");
    return Text(parameters == payload.end() ? Json() : *parameters, key);
  }
  // From the form itself, beside the payload. A missing field counts as off and is not refused.
  bool IsOn(const char* field) const { return request.get_param_value(field) == "1"; }

 private:
  static std::string Text(const Json& object, const char* key) {
    const auto found = object.is_object() ? object.find(key) : object.end();
    if (!object.is_object() || found == object.end() || !found->is_string()) throw Refusal{"InvalidParameterException"};
    return *found;
  }
};

// "a***@example.org"
Json Delivery(const std::string& address) {
  std::size_t letter = 1;  // its bytes; half a letter can't be sent
  while (letter < address.size() && (address[letter] & 0xC0) == 0x80) ++letter;
  // Without an '@' rfind gives npos; cut down to the size, it makes the tail empty, where substr
  // would throw otherwise.
  const std::string shown = address.substr(0, letter) + "***" + address.substr(std::min(address.rfind('@'), address.size()));
  return {{"AttributeName", "email"}, {"DeliveryMedium", "EMAIL"}, {"Destination", shown}};
}

Json SignIn(Identity& identity, const Wish& wish) {
  Json result{{"ExpiresIn", Accounts::LastsFor(Token::Access)}, {"TokenType", "Bearer"}};
  // Any other flow is taken for a password. A refresh answers with access alone, so the client
  // must hold on to the refresh token it has.
  if (wish["AuthFlow"] == "REFRESH_TOKEN_AUTH") {
    result["AccessToken"] = identity.Refresh(wish.Parameter("REFRESH_TOKEN"));
  } else {
    const Tokens tokens = identity.SignIn(wish.Parameter("USERNAME"), wish.Parameter("PASSWORD"));
    result["AccessToken"] = tokens.access;
    result["RefreshToken"] = tokens.refresh;
  }
  return {{"AuthenticationResult", result}, {"ChallengeParameters", Json::object()}};
}

using Action = Json (*)(Identity&, const Wish&);
// Each entry reads its fields from the wish and calls Identity; a missing field throws before the
// call. Where Identity returns nothing, the comma runs the call first and then yields an empty
// object.
const std::map<std::string, Action> kActions{
    {"SignUp",
     [](Identity& identity, const Wish& wish) -> Json {
       const std::string name = identity.SignUp(wish["Username"], wish["Password"], {wish.IsOn("promotions"), wish.IsOn("newsletter")});
       // Delivery gets the address as it was typed: SignUp puts only its own copy into small
       // letters.
       return {{"CodeDeliveryDetails", Delivery(wish["Username"])}, {"UserConfirmed", false}, {"UserSub", name}};
     }},
    {"ConfirmSignUp",
     [](Identity& identity, const Wish& wish) { return identity.Confirm(wish["ConfirmationCode"], wish["Username"]), Json::object(); }},
    {"ResendConfirmationCode",
     [](Identity& identity, const Wish& wish) -> Json {
       // The answer is the same whether or not there is an account; only the letter tells.
       identity.SendConfirmation(wish["Username"]);
       return {{"CodeDeliveryDetails", Delivery(wish["Username"])}};
     }},
    {"InitiateAuth", SignIn},
    {"ForgotPassword",
     [](Identity& identity, const Wish& wish) -> Json {
       identity.ForgetPassword(wish["Username"]);
       return {{"CodeDeliveryDetails", Delivery(wish["Username"])}};
     }},
    {"ConfirmForgotPassword",
     [](Identity& identity, const Wish& wish) {
       return identity.SetForgotten(wish["Username"], wish["Password"], wish["ConfirmationCode"]), Json::object();
     }},
    {"ChangePassword",
     [](Identity& identity, const Wish& wish) {
       return identity.ChangePassword(wish["AccessToken"], wish["PreviousPassword"], wish["ProposedPassword"]), Json::object();
     }},
    {"GetUser",
     [](Identity& identity, const Wish& wish) -> Json {
       const Profile profile = identity.Whose(wish["AccessToken"]);
       // The verified flag goes out as text, not as a JSON boolean.
       return {{"Username", profile.name},
               {"UserAttributes", Json::array({{{"Name", "sub"}, {"Value", profile.name}},
                                               {{"Name", "email_verified"}, {"Value", profile.isConfirmed ? "true" : "false"}},
                                               {{"Name", "email"}, {"Value", profile.address}}})}};
     }},
    {"RevokeToken", [](Identity& identity, const Wish& wish) { return identity.Revoke(wish["Token"]), Json::object(); }},
    {"DeleteUser", [](Identity& identity, const Wish& wish) { return identity.Delete(wish["AccessToken"]), Json::object(); }}};

// The try spans the whole body, so what the parser or an action throws ends in an envelope, too. A
// Refusal isn't a std::exception and needs its own handler: it gives 400 with its code, while
// other exceptions give 500 with a general name and leave their details to the log.
Json Answer(Identity& identity, const httplib::Request& request) try {
  const auto action = kActions.find(request.get_param_value("service"));
  const Wish wish{request, engine::ParseForeignJson(request.get_param_value("payload"))};
  // Checked before the action is dereferenced or a field is read.
  if (action == kActions.end() || !wish.payload.is_object()) throw Refusal{"InvalidParameterException"};
  // The payload is JSON written out as a string inside the JSON envelope, so clients parse twice.
  return {{"status", 200}, {"payload", action->second(identity, wish).dump()}, {"error", ""}};
} catch (const Refusal& refusal) {
  return {{"status", 400}, {"payload", ""}, {"error", refusal.code}};
} catch (const std::exception& problem) {
  engine::Log::Warning(std::string("The identity service: ") + problem.what());
  return {{"status", 500}, {"payload", ""}, {"error", "InternalErrorException"}};
}

}  // namespace

void ServeIdentity(httplib::Server& server, const std::shared_ptr<Identity>& identity) {
  // The copy of the pointer keeps Identity alive as long as the server has this handler.
  server.Post("/awsAuthentication", [identity](const httplib::Request& request, httplib::Response& answer) {
    answer.set_content(Answer(*identity, request).dump(), "application/json");
  });
}

}  // namespace service::accounts
