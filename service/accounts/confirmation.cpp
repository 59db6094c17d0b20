// The page that a letter leads to. Opening it changes nothing, as programs that look through letters do that, too: its button confirms the
// address.

#include "service/accounts/serve.h"

namespace service::accounts {

static std::string Page(const std::string& title, const std::string& text) {
  return "<!doctype html>\n<html lang=\"en\">\n<meta charset=\"utf-8\">\n<meta name=\"viewport\" content=\"width=device-width\">\n"
         "<title>" +
         title + "</title>\n<link rel=\"stylesheet\" href=\"/page.css\">\n<h1>" + title + "</h1>\n" + text + "\n</html>\n";
}

static std::string Confirm(Identity& identity, const std::string& code) try {
  identity.Confirm(code);
  return Page("Welcome to the club!", "<p>Your address is confirmed. Go back to the game and sign in.</p>");
} catch (const Refusal&) {
  return Page("This letter is too old",
              "<p>Each letter can be used for one day. Go back to the game and sign in: it will offer to send you a new one.</p>");
}

void ServeConfirmation(httplib::Server& server, const std::shared_ptr<Identity>& identity) {
  // Its parameter stands in the page as it came, so nothing but a token may pass.
  server.Get("/confirm", [](const httplib::Request& request, httplib::Response& answer) {
    const std::string code = request.get_param_value("code");
    const bool isToken = std::ranges::all_of(code, [](unsigned char c) { return std::isxdigit(c); });
    answer.set_content(Page("Is this your address?",
                            "<p>Somebody made an account in the club with it. If it was you, press the button.</p>\n"
                            "<form method=\"post\" action=\"/confirm\"><input type=\"hidden\" name=\"code\" value=\"" +
                                (isToken ? code : "") + "\"><button>Yes, that was me</button></form>"),
                       "text/html");
  });
  server.Post("/confirm", [identity](const httplib::Request& request, httplib::Response& answer) {
    answer.set_content(Confirm(*identity, request.get_param_value("code")), "text/html");
  });
}

}  // namespace service::accounts
