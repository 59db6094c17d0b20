// What devices ask about accounts. They send forms; each names the device, and either the account's name or a token.

#include "engine/base/json.h"
#include "service/accounts/serve.h"
#include "service/accounts/wire.h"

namespace service::accounts {
namespace {

using engine::Json;
using httplib::Request, httplib::Response;

// A field that wasn't sent comes as an empty string, so nothing is refused here; that is left to
// whoever uses it.
Who Asking(const Request& request) {
  return {request.get_param_value("deviceId"), request.get_param_value("pseudoId"), request.get_param_value("token")};
}

Json About(const Member& member) {
  return {{"status", "OK"},
          {"anonymousUser", false},
          {"emailAdded", member.hasFeedbackAddress},
          {"promotionsConsent", member.promotions},
          {"newsletterConsent", member.newsletter}};
}

// A refusal is a bad answer, with the same fields: some who ask look at the fields, some at the status.
void Serve(httplib::Server& server, const char* path, Json refused, std::function<Json(const Request&)> act) {
  // Copies all it needs, as it runs long after Serve has returned.
  server.Post(path, [=](const Request& request, Response& answer) {
    Json reply;
    try {
      reply = act(request);
    } catch (const Refusal& refusal) {
      // Starts from a copy of the fields for this path, then adds the code: a refused deletion
      // says successfullyDeleted false and, say, NotAuthorizedException with 401. Other refusals
      // give 400, and what isn't a Refusal isn't caught here.
      reply = refused;
      reply["status"] = refusal.code;
      // Compared as text, since two equal literals needn't share a pointer.
      answer.status = std::string_view(refusal.code) == "NotAuthorizedException" ? 401 : 400;
    }
    answer.set_content(reply.dump(), "application/json");
  });
}

}  // namespace

void ServeMembers(httplib::Server& server, const std::shared_ptr<Members>& members) {
  // One handler for four paths: which of them was asked isn't looked at, only the token and the
  // device.
  const auto signIn = [members](const Request& request) {
    const Member member = members->SignIn(request.get_param_value("token"), request.get_param_value("deviceId"));
    Json reply = About(member);
    reply["pseudoId"] = member.name;
    reply["isNewUser"] = member.isNew;
    return reply;
  };
  const auto leave = [members](const Request& request) {
    members->Delete(Asking(request));
    return Json{{"status", "OK"}, {"successfullyDeleted", true}};
  };
  for (const char* path : {"/signInWithEmailPass", "/signInWithGoogle", "/signInWithApple", "/signInWithAmazon"})
    Serve(server, path, Json::object(), signIn);
  for (const char* path : {"/deleteEmailPassUser", "/deleteGoogleUser", "/deleteAppleUser", "/deleteAmazonUser"})
    Serve(server, path, {{"successfullyDeleted", false}}, leave);

  // That a device may not sign in is a good answer: after a bad one it would keep what it knows.
  Serve(server, "/silentSignIn", Json::object(), [members](const Request& request) {
    const Who who = Asking(request);
    if (who.name.empty() && who.token.empty()) throw Refusal{"InvalidParameterException"};  // no account is gone for that
    // An empty member first, so that a refused device gets every field, too, with status and
    // canLogin set over it. Caught here, the refusal never reaches Serve, and the HTTP status
    // stays good.
    Json reply = About({});
    bool canLogin = true;
    try {
      reply = About(members->Find(who));
    } catch (const Refusal& refusal) {
      reply["status"] = refusal.code;
      canLogin = false;
    }
    reply["canLogin"] = canLogin;
    return reply;
  });
  Serve(server, "/setContactByEmailConsent", Json::object(), [members](const Request& request) {
    // Only "1" is a yes; a field left out counts as a no.
    const bool promotions = request.get_param_value("promotions") == "1", newsletter = request.get_param_value("newsletter") == "1";
    members->SetConsents(Asking(request), promotions, newsletter);
    // True when either is on: the newsletter alone gives true, though promotions are off.
    return Json{{"consentToContactByEmail", promotions || newsletter}};
  });
  Serve(server, "/addFeedbackEmail", Json::object(), [members](const Request& request) {
    members->AddFeedbackAddress(Asking(request), request.get_param_value("emailToAdd"));
    return Json{{"status", "OK"}};
  });
  Serve(server, "/linkAccounts", Json::object(), [members](const Request& request) {
    if (request.get_param_value("platform_to_link") != "1") throw Refusal{"InvalidParameterException"};  // 1: Google
    // The same field serves twice: Asking puts it into the Who, and here it is handed over on its
    // own as well.
    members->LinkGoogle(Asking(request), request.get_param_value("token"));
    return Json{{"status", "OK"}};
  });
}

void ServeMadeUpUsers(httplib::Server& server, const std::shared_ptr<Members>& members) {
  server.Post("/refreshGoogleToken", [members](const Request& request, Response& answer) {
    const std::string code = request.get_param_value("code");
    // The beginning alone isn't enough: something must follow it, else the answer is 401. A good
    // answer is plain text, not JSON like the others.
    if (code.starts_with(kMadeUpCode) && code.size() > kMadeUpCode.size()) answer.set_content(members->TokenForGoogle(code), "text/plain");
    else answer.status = 401;
  });
}

}  // namespace service::accounts
