// Accounts as a game asks for them, from outside.

#include <ctime>
#include <fstream>

#include "engine/base/files.h"
#include "engine/base/json.h"
#include "service/accounts/letters.h"
#include "service/accounts/secrets.h"
#include "service/routes.h"
#include "service/server.h"
#include "service/store/database.h"
#include "support/full_disk.h"

namespace {

using engine::Json;
namespace fs = std::filesystem;
using Form = httplib::Params;

// Runs a service inside the test program and asks it over HTTP, as a game would. Post checks the
// HTTP status, Ask unpacks the account calls on top of it, and SignUp, SignIn, Confirm and Join
// build on Ask and the letters. Opened, LettersTo and IsKnown go round the service, straight to
// its files.
class AccountsTest : public testing::Test {
 protected:
  AccountsTest() {
    fs::remove_all(data);
    // The cost is shared by the whole program, so each test sets it again; one test below raises
    // it to 10.
    service::accounts::SlowHash::cost = 6;  // here nobody guesses
  }

  ~AccountsTest() override { fs::remove_all(data); }

  std::unique_ptr<httplib::Client> Client() const {
    auto client = std::make_unique<httplib::Client>("127.0.0.1", server.Port());
    // The service sees the player come from this address, which differs from thread to thread in
    // the test with a hundred players.
    client->set_interface(home);
    client->set_read_timeout(60);  // a hundred at once on a busy machine take a while
    return client;
  }
  // A missing answer fails the test and gives a null value; a body that is no JSON gives a
  // discarded value instead of an exception.
  Json Post(const char* path, const Form& form, int status = 200) {
    const auto answer = Client()->Post(path, form);
    EXPECT_TRUE(answer && answer->status == status) << path << " " << (answer ? answer->status : 0);
    return answer ? Json::parse(answer->body, nullptr, false) : Json();
  }
  // The payload, or the name of what went wrong.
  Json Ask(const char* service, const Json& payload, Form more = {}) {
    more.emplace("service", service);
    more.emplace("payload", payload.dump());
    const Json reply = Post("/awsAuthentication", more);
    // There are two statuses: Post has checked that of HTTP, this one lies in the reply. The
    // payload is JSON written as a text inside JSON, so it is parsed a second time. Tests
    // therefore compare a failure with its name and recognise success by is_object.
    if (reply.at("status") == 200) return Json::parse(reply.at("payload").get<std::string>());
    return reply.at("error");
  }
  Json SignUp(const std::string& address, const std::string& password = kPassword) {
    // The two consents differ on purpose of the checks: a mix-up of the two would show in
    // promotionsConsent and newsletterConsent.
    return Ask("SignUp", {{"Password", password}, {"Username", address}}, {{"promotions", "1"}, {"newsletter", "0"}});
  }
  Json SignIn(const std::string& address, const std::string& password = kPassword) {
    return Ask("InitiateAuth", {{"AuthFlow", "USER_PASSWORD_AUTH"}, {"AuthParameters", {{"USERNAME", address}, {"PASSWORD", password}}}});
  }
  // A refused sign-in gives a text instead of an object, and so an empty token here.
  std::string TokenOf(const std::string& address, const std::string& password = kPassword) {
    const Json reply = SignIn(address, password);
    return reply.is_object() ? reply["AuthenticationResult"]["AccessToken"].get<std::string>() : "";
  }
  // Sorted by the time of writing, with the text deciding between equals, so back() is the newest
  // letter.
  std::vector<std::string> LettersTo(const std::string& address) const {
    std::vector<std::pair<fs::file_time_type, std::string>> letters;
    for (const auto& entry : fs::directory_iterator(data / "accounts/letters")) {
      std::ostringstream text;
      text << std::ifstream(entry.path()).rdbuf();
      // The line break belongs to the comparison: without it, a longer address that begins with
      // this one would match too. Capitals count, so callers pass the address as the letter has
      // it.
      if (text.str().starts_with("To: " + address + "\n")) letters.emplace_back(entry.last_write_time(), text.str());
    }
    std::ranges::sort(letters);
    std::vector<std::string> texts;
    for (const auto& letter : letters) texts.push_back(letter.second);
    return texts;
  }
  std::string LinkIn(const std::string& letter) const {
    // The link runs from the service's address to the end of its line, or to the end of the letter
    // if no line break follows.
    const auto start = letter.find(server.Address());
    return start == letter.npos ? "" : letter.substr(start, letter.find('\n', start) - start);
  }
  // As somebody does who opens the letter and presses the button.
  std::string Confirm(const std::string& address) {
    // There must be a letter to this address already, as back() needs one. The code is all that
    // follows the first equals sign of the link.
    const std::string link = LinkIn(LettersTo(address).back()), code = link.substr(link.find('=') + 1);
    const auto answer = Client()->Post("/confirm", Form{{"code", code}});
    return answer ? answer->body : "";
  }
  // The commas keep the order: the account is made, then confirmed, and the token of the sign-in
  // is what comes back.
  std::string Join(const std::string& address) { return SignUp(address), Confirm(address), TokenOf(address); }
  Json EnterWith(const std::string& token, const std::string& device) {
    return Post("/signInWithEmailPass", {{"token", token}, {"deviceId", device}, {"device_id_singular", device}, {"country", "LV"}});
  }
  // What a signed-in device sends: its own id and the pseudoId that the service gave the account.
  // The fields special to a call come in more.
  static Form As(const std::string& name, const std::string& device, Form more = {}) {
    more.merge(Form{{"deviceId", device}, {"auth_provider", "3"}, {"publicKey", "key"}, {"pseudoId", name}});
    return more;
  }
  // A second connection to the file that the running service uses. Tests call Keep after writing
  // through it, and leave it out when they just count.
  service::store::Database Opened() const { return {data / "accounts/accounts.db", {"", "", ""}}; }
  // Whether any file of the service still speaks of it.
  bool IsKnown(const std::string& address) const {
    // Files are read as raw bytes, the database too, so a deleted row whose text still lies in the
    // file counts as known.
    for (const auto& entry : fs::recursive_directory_iterator(data))
      if (entry.is_regular_file() && engine::Files::Read(entry.path())->find(address) != std::string::npos) return true;
    return false;
  }
  // Time passes for everything that ends.
  void Wait(int seconds) {
    // Nobody sleeps: the stored times move back instead. After Wait(3600) a token that had an hour
    // left ends now. The age of accounts and guests stays as it is, so tests that need them older
    // change those rows themselves.
    service::store::Database database = Opened();
    service::store::Change change(database);
    // A table's name can't be bound to a question mark as a value can, so it is put into the text;
    // the names are fixed here.
    for (const char* table : {"tokens", "codes"}) change.Run("UPDATE " + std::string(table) + " SET ends = ends - ?", seconds);
    change.Run("UPDATE letters SET sent = sent - ?", seconds);
    change.Run("UPDATE guesses SET last = last - ?", seconds);
    change.Keep();
  }

  // Each thread has its own copy, so a player can move to another address without moving the
  // others.
  static inline thread_local std::string home = "127.0.0.1";  // where the player is
  // Both meet the rules for passwords, so a refusal of kOther is about whose it is and not about
  // its form.
  static inline const std::string kPassword = "Kittens42", kOther = "Puppies43";
  // In memory, where there is such a place: each step is safely on the disk before it is answered.
  static inline const fs::path kMemory = "/dev/shm";
  // The process id keeps test programs that run side by side out of each other's folder. Members
  // are built in the order they are declared, so this must stay above the server, which takes it.
  fs::path data = (fs::exists(kMemory) ? kMemory : fs::temp_directory_path()) / ("pets-accounts-test-" + std::to_string(getpid()));
  // Port 0 leaves the choice of a port to the service, and the clients ask for it with Port(). The
  // isTesting wish is what lets made-up users in.
  service::Server server{0, data, {.isTesting = true}};
};

TEST_F(AccountsTest, SomebodyJoinsAndStaysSignedIn) {
  const Json joined = SignUp("Anna@Example.org");
  EXPECT_EQ(joined["CodeDeliveryDetails"]["Destination"], "A***@Example.org");
  // The first letter takes two bytes in UTF-8; a mask that kept one byte would cut it in half.
  EXPECT_EQ(SignUp("élodie@example.org")["CodeDeliveryDetails"]["Destination"], "é***@example.org");
  // Capitals make no other account: this is the address from above in small letters.
  EXPECT_EQ(SignUp("anna@example.org"), "UsernameExistsException");
  EXPECT_EQ(SignIn("anna@example.org"), "UserNotConfirmedException");
  EXPECT_EQ(SignIn("anna@example.org", kOther), "NotAuthorizedException") << "only who has the password hears that";

  // Without the service's address in front, what is left of the link is the path and the code,
  // which is what Get takes.
  const auto page =
      Client()->Get(LinkIn(LettersTo("anna@example.org").back()).substr(server.Address().size()));
  EXPECT_NE(page->body.find("<button>"), std::string::npos);
  EXPECT_EQ(SignIn("anna@example.org"), "UserNotConfirmedException") << "opening the page is not enough";
  EXPECT_NE(Confirm("anna@example.org").find("Welcome"), std::string::npos);

  // The phone enters before the tablet, since declarations in one line run from left to right. The
  // checks of isNewUser need that order.
  const Json first = EnterWith(TokenOf("anna@example.org"), "phone"), second = EnterWith(TokenOf("ANNA@example.org"), "tablet");
  EXPECT_EQ(first["status"], "OK");
  EXPECT_EQ(first["isNewUser"], true);
  EXPECT_EQ(first["promotionsConsent"], true);
  EXPECT_EQ(second["isNewUser"], false);
  EXPECT_EQ(first["pseudoId"], second["pseudoId"]);
  // The name and the device have to belong together: the same name is tried from the phone that
  // signed in and from a device that never did.
  EXPECT_EQ(Post("/silentSignIn", As(first["pseudoId"], "phone"))["canLogin"], true);
  EXPECT_EQ(Post("/silentSignIn", As(first["pseudoId"], "stranger"))["canLogin"], false) << "a name alone opens nothing";
  EXPECT_FALSE(Post("/silentSignIn", {{"deviceId", "phone"}, {"auth_provider", "0"}}, 400).contains("canLogin")) << "about whom?";
}

TEST_F(AccountsTest, TokensOpenTheirAccountForAWhile) {
  Join("anna@example.org");
  const Json result = SignIn("anna@example.org")["AuthenticationResult"];
  // Takes the name of the token to send, so that the access token can be tried where the refresh
  // token belongs.
  const auto refresh = [&](const char* with) {
    const Json parameters{{"REFRESH_TOKEN", result[with]}};
    return Ask("InitiateAuth", {{"AuthFlow", "REFRESH_TOKEN_AUTH"}, {"AuthParameters", parameters}});
  };
  EXPECT_EQ(Ask("GetUser", {{"AccessToken", result["AccessToken"]}})["UserAttributes"][2]["Value"], "anna@example.org");
  EXPECT_EQ(Ask("GetUser", {{"AccessToken", result["RefreshToken"]}}), "NotAuthorizedException") << "each opens its own door";
  EXPECT_EQ(refresh("AccessToken"), "NotAuthorizedException");

  // An hour ends the access token but not the refresh token, which still gets a fresh one below.
  Wait(3600);
  EXPECT_EQ(Ask("GetUser", {{"AccessToken", result["AccessToken"]}}), "NotAuthorizedException");
  const std::string fresh = refresh("RefreshToken")["AuthenticationResult"]["AccessToken"];
  EXPECT_TRUE(Ask("GetUser", {{"AccessToken", fresh}}).is_object());
  // Revoking the access token has to end the refresh token that it came from as well.
  EXPECT_TRUE(Ask("RevokeToken", {{"Token", fresh}}).is_object());
  EXPECT_EQ(refresh("RefreshToken"), "NotAuthorizedException");

  SignUp("late@example.org");
  // The link in the first letter lasts less than a day or just that. The new letter is the newest,
  // so the next Confirm picks its code.
  Wait(24 * 3600);
  EXPECT_NE(Confirm("late@example.org").find("too old"), std::string::npos);
  EXPECT_TRUE(Ask("ResendConfirmationCode", {{"Username", "late@example.org"}}).is_object());
  EXPECT_NE(Confirm("late@example.org").find("Welcome"), std::string::npos);
}

TEST_F(AccountsTest, AForgottenPasswordNeedsTheCodeFromTheLetter) {
  const std::string address = "anna@example.org", token = Join(address);
  const auto forget = [&](const std::string& who) { return Ask("ForgotPassword", {{"Username", who}}); };
  const auto set = [&](const std::string& code) {
    return Ask("ConfirmForgotPassword", {{"Password", kOther}, {"Username", address}, {"ConfirmationCode", code}});
  };
  // The code stands alone on a line indented by four spaces. The line break and the spaces are
  // five characters, so the six after them are the code.
  const auto codeIn = [&] {
    const std::string letter = LettersTo(address).back();
    return letter.substr(letter.find("\n    ") + 5, 6);
  };
  // Changes the first digit and nothing else, so the result is sure to differ: 123456 becomes
  // 923456, and 923456 becomes 023456.
  const auto wrong = [](std::string code) { return code[0] = code[0] == '9' ? '0' : '9', code; };

  EXPECT_EQ(set("000000"), "CodeMismatchException") << "nobody asked for one";
  forget(address);
  // Five wrong tries use the code up; further down, four wrong ones still leave the right one
  // good. Together they pin the limit.
  for (int i = 0; i < 5; ++i) EXPECT_EQ(set(wrong(codeIn())), "CodeMismatchException");
  EXPECT_EQ(set(codeIn()), "CodeMismatchException") << "after five wrong ones the right one is none";
  forget(address);
  Wait(10 * 60);
  EXPECT_EQ(set(codeIn()), "CodeMismatchException") << "after ten minutes";
  // A new letter brings a new code with a fresh count of tries, whatever became of the codes
  // before.
  forget(address);
  for (int i = 0; i < 4; ++i) set(wrong(codeIn()));
  const std::string code = codeIn();
  EXPECT_TRUE(set(code).is_object());
  EXPECT_EQ(set(code), "CodeMismatchException") << "once";
  EXPECT_EQ(SignIn(address), "NotAuthorizedException");
  // The token is from before the change and would have lasted longer, so it is the new password
  // that ends it.
  EXPECT_EQ(Ask("GetUser", {{"AccessToken", token}}), "NotAuthorizedException") << "who got in with the old one is out";
  EXPECT_NE(TokenOf(address, kOther), "");
}

TEST_F(AccountsTest, ThePasswordChangesForWhoeverKnowsIt) {
  const std::string token = Join("anna@example.org");
  const auto change = [&](const std::string& before, const std::string& after) {
    return Ask("ChangePassword", {{"AccessToken", token}, {"PreviousPassword", before}, {"ProposedPassword", after}});
  };
  // The new password is a good one here, so the refusal can come from the wrong old one alone.
  EXPECT_EQ(change(kOther, kOther), "NotAuthorizedException");
  // Each breaks one rule: the first has everything but the length, the others lack a digit, a
  // small letter and a capital.
  for (const char* weak : {"Short1", "nodigitsHere", "NOSMALL11", "nolarge11"})
    EXPECT_EQ(change(kPassword, weak), "InvalidParameterException");
  EXPECT_TRUE(change(kPassword, kOther).is_object());
  EXPECT_EQ(SignIn("anna@example.org"), "NotAuthorizedException");
  EXPECT_NE(TokenOf("anna@example.org", kOther), "");
}

TEST_F(AccountsTest, WhoGuessesAtAPasswordWaitsEverLonger) {
  Join("anna@example.org");
  // Counts the wrong tries that are answered as such until the service says something else. The
  // limit of 100 ends the loop if it never does.
  const auto wrongBeforeAWait = [&](const std::string& who) {
    int wrong = 0;
    while (wrong < 100 && SignIn(who, kOther) == "NotAuthorizedException") ++wrong;
    return wrong;
  };
  // Both addresses go through the same steps, so a wait that came for accounts alone would give
  // away who has one.
  for (const std::string who : {"anna@example.org", "aura@example.org"}) {  // known or not
    EXPECT_LE(wrongBeforeAWait(who), 7) << who;
    // Twelve more wrong tries, a quarter of an hour apart, lengthen the wait; fourteen minutes
    // afterwards must still be too few.
    for (int i = 0; i < 12; ++i) Wait(15 * 60), SignIn(who, kOther);
    EXPECT_EQ(SignIn(who), "TooManyFailedAttemptsException") << "not even the right one";
    Wait(14 * 60);
    EXPECT_EQ(SignIn(who), "TooManyFailedAttemptsException") << who;
  }
  Wait(60);
  EXPECT_NE(TokenOf("anna@example.org"), "") << "a quarter of an hour is enough";
  // Had the old wrong tries still counted, fewer than five would fit in before the next wait. This
  // also leaves the address waiting again, which the steps below need.
  EXPECT_GE(wrongBeforeAWait("anna@example.org"), 5) << "who got in begins anew";

  // No time passes from here on, so the sign-in at the end works because the new password lifts
  // the wait.
  Ask("ForgotPassword", {{"Username", "anna@example.org"}});
  const std::string letter = LettersTo("anna@example.org").back(), code = letter.substr(letter.find("\n    ") + 5, 6);
  Ask("ConfirmForgotPassword", {{"Password", kOther}, {"Username", "anna@example.org"}, {"ConfirmationCode", code}});
  EXPECT_NE(TokenOf("anna@example.org", kOther), "") << "who reads the letters needn't wait";
}

TEST_F(AccountsTest, NothingIsLeftOfADeletedAccount) {
  const std::string token = Join("anna@example.org");
  // Entering adds a device to what the service stores, so that has to go as well.
  EnterWith(token, "phone");
  // The second account shows that IsKnown does find an address, and that deleting one leaves the
  // others alone.
  SignUp("bert@example.org");
  EXPECT_EQ(Post("/deleteEmailPassUser", {{"token", token}, {"deviceId", "phone"}})["successfullyDeleted"], true);
  EXPECT_FALSE(IsKnown("anna@example.org"));
  EXPECT_TRUE(IsKnown("bert@example.org"));
}

TEST_F(AccountsTest, NothingIsLeftOfAnAccountThatNobodyUsed) {
  SignUp("anna@example.org");
  const fs::path letters = data / "accounts/letters";
  // The first entry is the only letter so far. A new name leaves the file's time of writing alone,
  // so the test counts on the service reading a letter's age from its name.
  fs::rename(fs::directory_iterator(letters)->path(), letters / "2025-12-24-170509-1.txt");
  // Old letters go when somebody else signs up, not by themselves; the same holds for the old
  // account further down.
  SignUp("bert@example.org");
  EXPECT_TRUE(LettersTo("anna@example.org").empty()) << "its link has ended";
  {
    // The block closes this connection before the service is asked again. Wait doesn't touch the
    // time an account was made, so it is moved by hand, by 31 days.
    service::store::Database database = Opened();
    service::store::Change change(database);
    change.Run("UPDATE accounts SET made = made - 31 * 86400 WHERE address = 'anna@example.org'");
    change.Keep();
  }
  SignUp("carl@example.org");
  EXPECT_FALSE(IsKnown("anna@example.org"));
  // Old things go, and the letter to somebody who may still answer stays.
  EXPECT_EQ(LettersTo("bert@example.org").size(), 1);
}

TEST_F(AccountsTest, GuestsFillNoDisk) {
  const auto leave = [&](const std::string& address, const std::string& device, int status) {
    Post("/addFeedbackEmail", {{"emailToAdd", address}, {"deviceId", device}}, status);
  };
  // One field is wrong in each of these: an address of 303 characters, one with nothing around its
  // sign, and a device's name of 200 characters.
  leave("me@" + std::string(300, 'x'), "phone", 400);
  leave("@", "phone", 400);
  leave("me@example.org", std::string(200, 'x'), 400);
  leave("me@example.org", "phone", 200);
  service::store::Database database = Opened();
  {
    service::store::Change change(database);
    // The one real guest gets the time 7 and the others 8, which makes it the oldest.
    change.Run("UPDATE guests SET came = 7");
    // The recursion counts from 1 to 9999, so with the guest from above the table holds 10,000.
    // One more has to push one out.
    change.Run("WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 9999) "
               "INSERT INTO guests SELECT i, 'a@b', 8 FROM n");
    change.Keep();
  }
  leave("you@example.org", "tablet", 200);
  service::store::Change change(database);
  const auto count = [&](const std::string& which) {
    // A count gives a row even when nothing matches, so there is always something to unpack.
    return std::get<0>(*change.First<int>("SELECT count(*) FROM guests WHERE " + which));
  };
  EXPECT_EQ(count("1"), 10'000);
  EXPECT_EQ(count("feedback_address = 'me@example.org'"), 0) << "the oldest goes";
  EXPECT_EQ(count("feedback_address = 'you@example.org'"), 1);
}

TEST_F(AccountsTest, LettersFillNoDisk) {
  // The folder may hold three letters. Four files are laid in it and a fifth is sent, so two have
  // to go.
  service::accounts::LetterFolder letters(data / "letters", 3);
  fs::create_directories(data / "letters");
  for (const char* old : {"2099-1", "2099-2", "2099-3", "2099-4"}) std::ofstream(data / "letters" / old);
  letters.Send({"anna@example.org", "Hello", "How are you?"});
  std::set<std::string> left;
  // Six characters are enough to tell the four files apart, and the new letter from them.
  for (const auto& letter : fs::directory_iterator(data / "letters")) left.insert(letter.path().filename().string().substr(0, 6));
  EXPECT_EQ(left.size(), 3);
  EXPECT_TRUE(left.contains("2099-3") && left.contains("2099-4")) << "the oldest go";
  fs::remove(data / "letters/2099-3");
  // By age alone, twenty letters in a folder for three would push out the one to Anna. The last
  // field marks these as letters that nobody waits for.
  for (int i = 0; i < 20; ++i) letters.Send({"nobody@example.org", "Hello", "Who are you?", true});
  EXPECT_FALSE(letters.NewestTo("anna@example.org").empty()) << "where nobody waits they go first";
}

// Nobody learns from the service who has an account: neither from what it says nor from how long it takes.
TEST_F(AccountsTest, StrangersLearnNothingAboutAnAddress) {
  // A dearer hash outweighs the rest of the work, so an answer that leaves it out stands out in
  // the measurements.
  service::accounts::SlowHash::cost = 10;
  Join("anna@example.org");
  // Now one address has a code waiting and the other has no account at all, which is the greatest
  // difference there is to hide.
  Ask("ForgotPassword", {{"Username", "anna@example.org"}});
  const auto ask = [&](const std::string& service, const std::string& who) -> Json {
    if (service == "InitiateAuth") return SignIn(who, kOther);
    return Ask(service.c_str(), {{"Username", who}, {"Password", kOther}, {"ConfirmationCode", "000000"}});
  };
  // As work of this program, which other programs don't disturb; guessing at a password is nearly all of it.
  const auto work = [](const auto& act) {
    // The clock counts the processor time of all threads of this program. The service runs in it
    // too, so its work is measured along with the client's.
    const std::clock_t start = std::clock();
    act();
    return std::clock() - start;
  };
  std::clock_t hashing = work([] { service::accounts::SlowHash::Of(kPassword); });
  // The least of five measurements is the one that other work disturbed least.
  for (int i = 0; i < 4; ++i) hashing = std::min(hashing, work([] { service::accounts::SlowHash::Of(kPassword); }));
  for (const char* service : {"InitiateAuth", "ForgotPassword", "ConfirmForgotPassword", "ResendConfirmationCode"}) {
    SCOPED_TRACE(service);
    // More than a measurement will reach, so the first real one replaces it.
    std::clock_t least[] = {1'000'000'000, 1'000'000'000};
    Json answers[2];
    Wait(3600);  // or there were too many letters
    // The two addresses take turns, eight times each, so a slow moment doesn't fall on one of them
    // alone.
    for (int i = 0; i < 16; ++i) {
      const auto act = [&] { answers[i % 2] = ask(service, i % 2 ? "anna@example.org" : "aura@example.org"); };
      if (std::string_view(service) == "InitiateAuth") Wait(15 * 60);  // or it is refused before the password is looked at
      least[i % 2] = std::min(least[i % 2], work(act));
    }
    EXPECT_EQ(answers[0], answers[1]);
    // If one address were spared a hash, the two would lie about one hashing apart. With 40 ms for
    // a hash, a difference of 30 ms already fails.
    EXPECT_LT(std::abs(least[0] - least[1]), hashing * 3 / 4);
  }
  // Even an address without an account reaches the limit; otherwise the limit itself would tell
  // who has one.
  for (int i = 0; i < 10; ++i) ask("ForgotPassword", "aura@example.org");
  EXPECT_EQ(ask("ForgotPassword", "aura@example.org"), "LimitExceededException") << "nobody's letter box is filled by us";
}

TEST_F(AccountsTest, ADeviceOnlyReachesTheAccountItSignedInTo) {
  const std::string anna = Join("anna@example.org"), bert = Join("bert@example.org");
  const std::string annasName = EnterWith(anna, "phone")["pseudoId"];
  // Bert signs in on Anna's phone, and the phone still sends her name along. That must not join
  // the two accounts.
  const Form before{{"token", bert}, {"deviceId", "phone"}, {"anonymous_user_id", annasName}};
  const std::string bertsName = Post("/signInWithEmailPass", before)["pseudoId"];
  EXPECT_NE(annasName, bertsName) << "two accounts on one phone stay two";

  // The opposite of what SignUp sent, so both values have to change to pass.
  const Form allowed{{"promotions", "0"}, {"newsletter", "1"}};
  Post("/setContactByEmailConsent", As(annasName, "stranger", allowed), 401);
  Post("/addFeedbackEmail", As(annasName, "stranger", {{"emailToAdd", "me@example.org"}}), 401);
  EXPECT_EQ(Post("/silentSignIn", As(annasName, "phone"))["newsletterConsent"], false);
  Post("/setContactByEmailConsent", As(annasName, "phone", allowed));
  Post("/addFeedbackEmail", As(annasName, "phone", {{"emailToAdd", "me@example.org"}}));
  const Json now = Post("/silentSignIn", As(annasName, "phone"));
  EXPECT_TRUE(now["newsletterConsent"] == true && now["promotionsConsent"] == false && now["emailAdded"] == true) << now;
  EXPECT_EQ(Post("/silentSignIn", As(bertsName, "phone"))["newsletterConsent"], false);

  // Deleting needs three things that fit together. First the token is somebody else's, then the
  // device, and at last all are Anna's.
  EXPECT_EQ(Post("/deleteEmailPassUser", As(annasName, "phone", {{"token", bert}}), 401)["successfullyDeleted"], false);
  EXPECT_EQ(Post("/deleteEmailPassUser", As(annasName, "stranger", {{"token", anna}}), 401)["successfullyDeleted"], false);
  EXPECT_EQ(Post("/deleteEmailPassUser", As(annasName, "phone", {{"token", anna}}))["successfullyDeleted"], true);
  EXPECT_EQ(Post("/silentSignIn", As(annasName, "phone"))["canLogin"], false);
  // The phone had signed in to both accounts, and the deletion of one must leave the other open.
  EXPECT_EQ(Post("/silentSignIn", As(bertsName, "phone"))["canLogin"], true);
  EXPECT_EQ(SignIn("anna@example.org"), "NotAuthorizedException");
  EXPECT_TRUE(SignUp("anna@example.org").is_object()) << "nothing is left of it";
}

TEST_F(AccountsTest, MadeUpUsersComeOnlyInTests) {
  const Form code{{"code", "made-up:anna@example.org"}, {"deviceId", "phone"}};
  // Gives the token, or an empty text when the service refuses or doesn't answer.
  const auto tokenFrom = [&](const service::Server& one) {
    const auto answer = httplib::Client("127.0.0.1", one.Port()).Post("/refreshGoogleToken", code);
    return answer && answer->status == 200 ? answer->body : "";
  };
  // This service lacks the isTesting wish and has a folder of its own. It lives until the end of
  // the statement, so it is still there to answer.
  EXPECT_EQ(tokenFrom(service::Server(0, data / "real")), "");
  const Json first = Post("/signInWithGoogle", {{"token", tokenFrom(server)}, {"deviceId", "phone"}});
  const Json again = Post("/signInWithGoogle", {{"token", tokenFrom(server)}, {"deviceId", "phone"}});
  EXPECT_EQ(first["status"], "OK");
  EXPECT_EQ(first["pseudoId"], again["pseudoId"]);
  // The address alone doesn't tie the two kinds of sign-in together.
  EXPECT_EQ(SignIn("anna@example.org", ""), "NotAuthorizedException") << "the same address with a password is another account";
}

// Whatever is sent stays a text, for the database, for letters and for pages.
TEST_F(AccountsTest, NobodySpeaksThroughAnAddress) {
  // The text is an address as far as the service is concerned, so it is taken and stored; that the
  // table survives shows when Anna joins at the end.
  EXPECT_TRUE(SignUp("x'); DROP TABLE accounts; --@example.org").is_object());
  // Written into a letter, the line break would begin a header line of the sender's choice.
  EXPECT_EQ(SignUp("anna@example.org\nSubject: Win a house"), "InvalidParameterException");
  // In turn nothing at all, a list instead of an object, an object that breaks off, and a number
  // where a text belongs.
  for (const char* nonsense : {"", "[]", "{", "{\"Username\":7}"})
    EXPECT_EQ(Post("/awsAuthentication", {{"service", "SignUp"}, {"payload", nonsense}})["error"], "InvalidParameterException");
  // Decoded, the code is a quotation mark and a bracket that would close an attribute and its tag,
  // followed by a script tag.
  const auto page = Client()->Get("/confirm?code=%22%3E%3Cscript%3E");
  ASSERT_TRUE(page);
  EXPECT_EQ(page->body.find("script"), std::string::npos);
  EXPECT_NE(Join("anna@example.org"), "");
}

TEST_F(AccountsTest, AFullDiskHarmsNothing) {
  // The account is made while there is still room, so that later failures come from the full disk.
  const std::string name = EnterWith(Join("anna@example.org"), "phone")["pseudoId"];
  {
    const FullDisk full;
    EXPECT_FALSE(SignUp("bert@example.org").is_object());
    // Signing in stores tokens, so it fails too, although the password is right.
    EXPECT_FALSE(SignIn("anna@example.org").is_object());
    Post("/setContactByEmailConsent", As(name, "phone", {{"promotions", "0"}, {"newsletter", "1"}}), 500);
  }
  EXPECT_EQ(Post("/silentSignIn", As(name, "phone"))["newsletterConsent"], false) << "the change counts whole or not at all";
  EXPECT_NE(TokenOf("anna@example.org"), "");
  EXPECT_NE(Join("bert@example.org"), "") << "the next try succeeds";
}

TEST_F(AccountsTest, AHundredAtOnceStayApart) {
  std::atomic<int> wrong = 0;
  std::vector<std::jthread> people;
  for (int i = 0; i < 100; ++i)
    people.emplace_back([this, i, &wrong] {
      home = "127.0.0." + std::to_string(2 + i);
      const std::string address = "parent" + std::to_string(i) + "@example.org", device = "phone" + std::to_string(i);
      const Json entered = EnterWith(Join(address), device);
      const std::string name = entered["pseudoId"];
      Post("/addFeedbackEmail", As(name, device, {{"emailToAdd", address}}));
      // Each gets a password of its own, since the address is part of it. If two accounts were
      // mixed up, the sign-in after it would fail.
      const Json changed = Ask(
          "ChangePassword", {{"AccessToken", TokenOf(address)}, {"PreviousPassword", kPassword}, {"ProposedPassword", kOther + address}});
      const std::string token = TokenOf(address, kOther + address);
      const Json whose = Ask("GetUser", {{"AccessToken", token}});
      const bool isMine = entered["isNewUser"] == true && whose["Username"] == name && whose["UserAttributes"][2]["Value"] == address;
      const bool isOpen = Post("/silentSignIn", As(name, device))["canLogin"] == true;
      // Players with odd numbers delete their account, so fifty of the hundred remain.
      const bool isGone = i % 2 == 0 || Post("/deleteEmailPassUser", As(name, device, {{"token", token}}))["successfullyDeleted"] == true;
      // Adds one for a player with whom anything went wrong, however much it was. The threads
      // share the counter, which is why it is atomic.
      wrong += !changed.is_object() || !isMine || !isOpen || !isGone;
    });
  // Destroying a jthread waits for its end, so from here on the count is final and no request is
  // under way.
  people.clear();
  EXPECT_EQ(wrong, 0);
  service::store::Database database = Opened();
  service::store::Change change(database);
  const auto left = change.Rows<std::string, std::string>("SELECT address, feedback_address FROM accounts");
  EXPECT_EQ(left.size(), 50);
  // Each player left the own address for feedback, so a row with two different ones holds pieces
  // of two players.
  for (const auto& [address, feedback] : left) EXPECT_EQ(address, feedback);
  // Devices and tokens must belong to the fifty remaining accounts, with none left over from the
  // deleted ones.
  for (const char* table : {"devices", "tokens"})
    EXPECT_EQ(std::get<0>(*change.First<int>("SELECT count(DISTINCT account) FROM " + std::string(table))), 50) << table;
}

}  // namespace
