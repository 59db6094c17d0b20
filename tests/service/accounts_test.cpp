// Accounts as a game asks for them, from outside.

#include <fstream>

#include "engine/base/json.h"
#include "service/accounts/secrets.h"
#include "service/routes.h"
#include "service/server.h"
#include "service/store/database.h"

namespace {

using engine::Json;
namespace fs = std::filesystem;
using Form = httplib::Params;

class AccountsTest : public testing::Test {
 protected:
  AccountsTest() {
    fs::remove_all(data);
    service::accounts::SlowHash::cost = 6;  // here nobody guesses
  }

  Json Post(const char* path, const Form& form, int status = 200) {
    const auto answer = httplib::Client("127.0.0.1", server.Port()).Post(path, form);
    EXPECT_TRUE(answer && answer->status == status) << path << " " << (answer ? answer->status : 0);
    return answer ? Json::parse(answer->body, nullptr, false) : Json();
  }
  // The payload, or the name of what went wrong.
  Json Ask(const char* service, const Json& payload, Form more = {}) {
    more.emplace("service", service);
    more.emplace("payload", payload.dump());
    const Json reply = Post("/awsAuthentication", more);
    if (reply.at("status") == 200) return Json::parse(reply.at("payload").get<std::string>());
    return reply.at("error");
  }
  Json SignUp(const std::string& address, const std::string& password = kPassword) {
    return Ask("SignUp", {{"Password", password}, {"Username", address}}, {{"promotions", "1"}, {"newsletter", "0"}});
  }
  Json SignIn(const std::string& address, const std::string& password = kPassword) {
    return Ask("InitiateAuth", {{"AuthFlow", "USER_PASSWORD_AUTH"}, {"AuthParameters", {{"USERNAME", address}, {"PASSWORD", password}}}});
  }
  std::string TokenOf(const std::string& address, const std::string& password = kPassword) {
    const Json reply = SignIn(address, password);
    return reply.is_object() ? reply["AuthenticationResult"]["AccessToken"].get<std::string>() : "";
  }
  std::vector<std::string> LettersTo(const std::string& address) const {
    std::vector<std::pair<fs::file_time_type, std::string>> letters;
    for (const auto& entry : fs::directory_iterator(data / "accounts/letters")) {
      std::ostringstream text;
      text << std::ifstream(entry.path()).rdbuf();
      if (text.str().starts_with("To: " + address + "\n")) letters.emplace_back(entry.last_write_time(), text.str());
    }
    std::ranges::sort(letters);
    std::vector<std::string> texts;
    for (const auto& letter : letters) texts.push_back(letter.second);
    return texts;
  }
  std::string LinkIn(const std::string& letter) const {
    const auto start = letter.find(server.Address());
    return start == letter.npos ? "" : letter.substr(start, letter.find('\n', start) - start);
  }
  // As somebody does who opens the letter and presses the button.
  std::string Confirm(const std::string& address) {
    const std::string link = LinkIn(LettersTo(address).back()), code = link.substr(link.find('=') + 1);
    const auto answer = httplib::Client("127.0.0.1", server.Port()).Post("/confirm", Form{{"code", code}});
    return answer ? answer->body : "";
  }
  std::string Join(const std::string& address) { return SignUp(address), Confirm(address), TokenOf(address); }
  Json EnterWith(const std::string& token, const std::string& device) {
    return Post("/signInWithEmailPass", {{"token", token}, {"deviceId", device}, {"device_id_singular", device}, {"country", "LV"}});
  }
  static Form As(const std::string& name, const std::string& device, Form more = {}) {
    more.merge(Form{{"deviceId", device}, {"auth_provider", "3"}, {"publicKey", "key"}, {"pseudoId", name}});
    return more;
  }
  // Time passes for everything that ends.
  void Wait(int seconds) {
    service::store::Database database(data / "accounts/accounts.db", {""});
    service::store::Change change(database);
    for (const char* table : {"tokens", "codes"}) change.Run("UPDATE " + std::string(table) + " SET ends = ends - ?", seconds);
    change.Keep();
  }

  static inline const std::string kPassword = "Kittens42", kOther = "Puppies43";
  fs::path data = fs::temp_directory_path() / ("pets-accounts-test-" + std::to_string(getpid()));
  service::Server server{0, data, {}, {}, true};
};

TEST_F(AccountsTest, SomebodyJoinsAndStaysSignedIn) {
  const Json joined = SignUp("Anna@Example.org");
  EXPECT_EQ(joined["CodeDeliveryDetails"]["Destination"], "A***@Example.org");
  EXPECT_EQ(SignUp("anna@example.org"), "UsernameExistsException");
  EXPECT_EQ(SignIn("anna@example.org"), "UserNotConfirmedException");
  EXPECT_EQ(SignIn("anna@example.org", kOther), "NotAuthorizedException") << "only who has the password hears that";

  const auto page =
      httplib::Client("127.0.0.1", server.Port()).Get(LinkIn(LettersTo("anna@example.org").back()).substr(server.Address().size()));
  EXPECT_NE(page->body.find("<button>"), std::string::npos);
  EXPECT_EQ(SignIn("anna@example.org"), "UserNotConfirmedException") << "opening the page is not enough";
  EXPECT_NE(Confirm("anna@example.org").find("Welcome"), std::string::npos);

  const Json first = EnterWith(TokenOf("anna@example.org"), "phone"), second = EnterWith(TokenOf("ANNA@example.org"), "tablet");
  EXPECT_EQ(first["status"], "OK");
  EXPECT_EQ(first["isNewUser"], true);
  EXPECT_EQ(first["promotionsConsent"], true);
  EXPECT_EQ(second["isNewUser"], false);
  EXPECT_EQ(first["pseudoId"], second["pseudoId"]);
  EXPECT_EQ(Post("/silentSignIn", As(first["pseudoId"], "phone"))["canLogin"], true);
  EXPECT_EQ(Post("/silentSignIn", As(first["pseudoId"], "stranger"))["canLogin"], false) << "a name alone opens nothing";
}

}  // namespace
