// Accounts against the real service: a player's way through a year with one, and everything that can go wrong on the line.

#include "engine/net/address.h"
#include "kit/club/account/authentication.h"
#include "kit/club/account/authentication_data.h"
#include "kit/club/account/aws_cognito_wrapper.h"
#include "kit/club/account/cognito_manager.h"
#include "kit/club/account/database_connector.h"
#include "kit/club/account/google_sign_in_wrapper.h"
#include "kit/club/club_world.h"
#include "kit/core/aes.h"
#include "kit/core/saved_data.h"
#include "kit/core/sdk_debug.h"
#include "kit/core/subscription_facade.h"

using namespace Quillon;
using AmazonAWS::Cognito::CognitoManager;
using Subscription::Request;

namespace engine {

// Runs the account code without its screens against a service that can be told to fail on chosen
// paths. Ask turns each call with a callback into a plain bool and checks that the callback came
// exactly once; the helpers below it are built on that. Account puts the whole visible state into
// one string, so a test can compare before and after in one line. MainLoop::Stop followed by Open
// is a restart of the game, with the account read back from the phone's file. Join leaves a
// confirmed account signed in.
class AccountWorld : public ClubWorld {
 protected:
  AccountWorld() {
    Write("scenes/first.json", R"({ "objects": [ { "name": "Kit", "components": { "Quillon": {} } },
        { "name": "Tools", "components": { "QuillTools": {} } },
        { "name": "Club", "components": { "SubscriptionDataConfig": {}, "Authentication": {} } } ] })");
    Write("app_config.android", R"({"info":{},"settings":{"app_key":"pets"}})");
    // The service is a member and so already runs when this body does; its address has to be set
    // before a test starts the game.
    UseHost(service.Address());
    std::filesystem::remove(folder.string() + "/data-phone.json");
    Request::longest = kPatient;
  }
  void TearDown() override {
    // The limit is static and would carry over into other tests, so it goes back before the base
    // class tidies up.
    Request::longest = 15;
    ClubWorld::TearDown();
  }

  // Returns only when the stored account is settled and no request is under way, so the silent
  // sign-in at the start can't interfere with what a test does next. After MainLoop::Stop it may
  // be called again.
  void Open() {
    Start("first");
    ASSERT_TRUE(Settle());
    ASSERT_TRUE(Until([] { return !Awaiting::IsAnybody(); }));
  }
  // Runs until whoever asked is told.
  bool Ask(const std::function<void(const std::function<void(bool)>& then)>& ask) {
    // Empty means that nobody has answered yet, which a bool couldn't tell from a no.
    std::optional<bool> result;
    int answers = 0;
    ask([&](bool success) { result = success, ++answers; });
    // Waits for the answer and also until no request is left, which gives a second, mistaken
    // answer the time to be counted.
    EXPECT_TRUE(Until([&] { return result && !Awaiting::IsAnybody(); }));
    EXPECT_EQ(answers, 1);
    return result.value_or(false);
  }
  template <class Reply>
  static Quillon::Subscription::Then<const Reply&> IfSuccessful(const std::function<void(bool)>& then) {
    // Holds a copy of then, because the reply comes long after the expression that made it has
    // ended.
    return {Program(), [then](const Reply& reply) { then(reply.Successfull()); }};
  }
  using Plain = AmazonAWS::Cognito::Response::Response<bool>;
  using Registered = AmazonAWS::Cognito::Response::Response<AmazonAWS::Cognito::Response::SignUpResponse>;

  // The two flags are the consents, promotions yes and newsletter no, and come back as the last
  // two digits of Account. The account can't be used for signing in before Confirm.
  bool SignUp(const std::string& email) {
    return Ask([&](auto then) { CognitoManager::SignUp(email, kPassword, true, false, IfSuccessful<Registered>(then)); });
  }
  bool Login(const std::string& email, const std::string& password = kPassword) {
    return Ask([&](auto then) { AWSCognitoWrapper::Login(email, password, {Program(), then}); });
  }
  // Gives "" when the sign-in fails. The callback reports true in either case, so Ask only checks
  // here that one answer came, and the caller has to look at the token.
  std::string TokenFor(const std::string& email, const std::string& password = kPassword) {
    std::string token;
    Ask([&](auto then) {
      AWSCognitoWrapper::RequestToken(email, password, {Program(), [&, then](const std::string& got, const std::string&) {
                                                          token = got;
                                                          then(true);
                                                        }});
    });
    return token;
  }
  // What stands in the newest letter behind these words.
  std::string FromLetter(const std::string& before) const {
    std::string newest;
    auto time = std::filesystem::file_time_type::min();
    for (const auto& letter : std::filesystem::directory_iterator(folder / "service/accounts/letters"))
      if (letter.last_write_time() >= time) time = letter.last_write_time(), newest = Files::Read(letter.path()).value_or("");
    const auto at = newest.find(before);
    EXPECT_NE(at, newest.npos) << newest;
    // The length is the end less the start of the words and less their own length. With the 14
    // characters of "/confirm?code=" at 100 and a line break at 120, the code is the 6 characters
    // from 114 on. Without an end mark it reaches to the end of the letter.
    return at == newest.npos ? ""
                             : newest.substr(at + before.size(), newest.find_first_of(" .\n", at + before.size()) - at - before.size());
  }
  // Reads the code from the newest letter, whomever it is for, so call it before another letter is
  // sent.
  bool Confirm(const std::string& email) {
    return Ask([&](auto then) { CognitoManager::ConfirmSignUp(email, FromLetter("/confirm?code="), IfSuccessful<Plain>(then)); });
  }
  // Each step needs the one before, and the first that fails keeps the rest from running.
  void Join(const std::string& email) { ASSERT_TRUE(SignUp(email) && Confirm(email) && Login(email)); }

  // Six digits in the order of the list, then the id and the address, with a space before each. A
  // fresh account made by SignUp reads "100110", its id and its address: signed in, by e-mail,
  // with promotions but no newsletter.
  static std::string Account() {
    using Data = AuthenticationData;
    std::string all;
    for (const auto* value : {&Data::signed_in(), &Data::anonymous_user(), &Data::email_added(), &Data::signed_in_using_email(),
                              &Data::promotions_consent(), &Data::newsletter_consent()})
      all += value->Value() ? '1' : '0';
    return all + " " + Data::pseudo_id().Value() + " " + Data::display_email().Value();
  }
  // Six times no, and two spaces because the id and the address are both empty.
  static constexpr const char* kNobody = "000000  ";

  static constexpr float kPatient = 60;  // passwords cost much on purpose, and the machine may be busy
  static inline const std::string kPassword = "Kittens42", kOther = "Puppies43";
  // Needs folder from the base class, which is complete before the members here are made.
  FaultyService service{folder / "service", folder / "content"};
};

// The password changes twice on the way, to kOther and by the forgotten-password letter back to
// kPassword, so the later calls can rely on the default again.
TEST_F(AccountWorld, AParentMakesAnAccountAndItLastsUntilItIsDeleted) {
  Open();
  EXPECT_EQ(Account(), kNobody);
  std::vector<std::string> events;
  Tracked listener;
  // Three sources write into one list, so the comparison below also checks their order: the
  // tracked event comes before the callback, for the failure as for the success.
  Quillon::Subscription::SubscriptionFirebaseAnalytics::TrackedEvent.Add(listener,
                                                                         [&](const std::string& name) { events.push_back(name); });
  Authentication::UserSignedInFailed.Add(listener, [&](const std::string& error) { events.push_back(error); });
  Authentication::UserSignedInSuccessfully.Add(listener, [&](const std::string&, const UserData& data) { events.push_back(data.status); });

  const std::string email = "anna@example.org";
  ASSERT_TRUE(SignUp(email));
  EXPECT_FALSE(Login(email));
  ASSERT_TRUE(Confirm(email));
  EXPECT_TRUE(Login(email));
  EXPECT_EQ(events, (std::vector<std::string>{"sign_in_failed", "UserNotConfirmedException", "sign_in_success", "OK"}));
  const std::string account = Account();
  EXPECT_EQ(account, "100110 " + AuthenticationData::pseudo_id().Value() + " " + email);
  EXPECT_FALSE(AuthenticationData::pseudo_id().Value().empty());

  // After the restart the account can only come from what was stored, as nobody signs in by hand.
  MainLoop::Stop();
  Open();
  EXPECT_EQ(Account(), account);
  EXPECT_EQ(Authentication::authentication_provider, Authentication::AuthenticationProviders::LOCAL_GOOGLE_PLAY);
  EXPECT_TRUE(Ask([&](auto then) { DatabaseConnector::AddFeedbackEmail("mother@example.org", {Program(), then}); }));

  // TokenFor is an argument and so finishes its own Ask before the change of password is sent.
  const auto change = [&](auto then) { CognitoManager::ChangePassword(TokenFor(email), kPassword, kOther, IfSuccessful<Plain>(then)); };
  EXPECT_TRUE(Ask(change));
  EXPECT_FALSE(Login(email));
  EXPECT_TRUE(Login(email, kOther));
  EXPECT_TRUE(Ask([&](auto then) { CognitoManager::ForgotPassword(email, IfSuccessful<Plain>(then)); }));
  const std::string code = FromLetter("minutes:\n\n    ");
  EXPECT_TRUE(Ask([&](auto then) { CognitoManager::ConfirmForgotPassword(email, kPassword, code, IfSuccessful<Plain>(then)); }));

  // Fetched while the password still works; the deletion is asked for with this token. The game
  // itself still counts as signed in after that, until SignOut(false) clears it.
  const std::string token = TokenFor(email);
  EXPECT_TRUE(Ask([&](auto then) { DatabaseConnector::DeleteEmailPassAccount(token, {Program(), then}); }));
  Authentication::SignOut(false);
  EXPECT_EQ(Account(), kNobody);
  MainLoop::Stop();
  Open();
  EXPECT_EQ(Account(), kNobody);
  EXPECT_FALSE(Login(email));
}

// Whatever happens to an answer: the account that is there stays as it was, whoever asked is told once, and the next try succeeds.
TEST_F(AccountWorld, FaultsHarmNoAccount) {
  Open();
  const std::string email = "anna@example.org";
  Join(email);
  const std::string account = Account();
  using Act = std::function<void(const std::function<void(bool)>& then)>;
  const std::string kIdentity = "/awsAuthentication";
  // The count lives in the lambda, which the rows of the table share by reference, so each try in
  // the whole test gets a new address.
  auto somebody = [count = 0]() mutable { return "somebody" + std::to_string(++count) + "@example.org"; };  // letters are few for each
  // Each row names the path to disturb and something that asks for it. The acts run many times
  // over, so they have to leave the account as they found it when they succeed.
  const struct {
    std::string path;
    Act act;
  } table[] = {
      {kIdentity, [&](auto then) { CognitoManager::ResendConfirmationCode(somebody(), IfSuccessful<Plain>(then)); }},
      {kIdentity, [&](auto then) { CognitoManager::ForgotPassword(somebody(), IfSuccessful<Plain>(then)); }},
      {"/signInWithEmailPass",
       [&](auto then) {
         AWSCognitoWrapper::Login(email, kPassword, {Program(), then});
       }},
      {"/silentSignIn",
       [&](auto then) {
         // Here the game forgets its sign-in but not the account: the string from Account is the
         // same afterwards even if the silent sign-in fails. SignOut(false) would leave nobody.
         Authentication::SignOut(true);
         Authentication::UpdateAuthenticationProvider();
         // A failed request brings an empty reply, so it is checked before canLogin is read.
         DatabaseConnector::SignInSilently({Program(), [then](const auto& reply) { then(reply && *reply->canLogin); }});
       }},
      {"/addFeedbackEmail",
       [&](auto then) {
         DatabaseConnector::AddFeedbackEmail(email, {Program(), then});
       }},
      {"/setContactByEmailConsent",
       [&](auto then) {
         // The same consents as in SignUp, so the digits in Account stay as they are when this
         // gets through.
         DatabaseConnector::SetEmailConsent(true, false, {Program(), then});
       }},
  };
  using Fault = FaultyService::Fault;
  // Six acts with five faults each make 30 cases, and each case is the disturbed try followed by
  // an undisturbed one.
  for (const auto& [path, act] : table)
    for (const Fault fault : {Fault::Cut, Fault::Error, Fault::WrongJson, Fault::Nonsense, Fault::Silent}) {
      SCOPED_TRACE(path + " " + std::to_string(fault));
      // Some answers count by their status alone, others by what they say.
      const bool isStatusAll = path == "/addFeedbackEmail" || path == "/setContactByEmailConsent";
      // Nonsense on /addFeedbackEmail is still a success, on /signInWithEmailPass it is a failure.
      // The requests to kIdentity are the only ones that come out well under Fault::Error.
      const bool isGood = isStatusAll ? fault == Fault::WrongJson || fault == Fault::Nonsense : path == kIdentity && fault == Fault::Error;
      service.faults = {{path, fault}};
      // A silent service never answers, so only the time limit ends the request. With kPatient the
      // six silent cases would take six minutes.
      Request::longest = fault == Fault::Silent ? 0.3f : kPatient;
      EXPECT_EQ(Ask(act), isGood);
      EXPECT_EQ(Account(), account);
      service.faults.clear();
      // The undisturbed try gets the long limit back, or a slow password check could fail it.
      Request::longest = kPatient;
      EXPECT_TRUE(Ask(act));
      EXPECT_EQ(Account(), account);
    }

  // At the start, too; only a clear no ends the account.
  for (const Fault fault : {Fault::Cut, Fault::Error, Fault::WrongJson, Fault::Nonsense}) {
    // The game is stopped before the fault is set, so that the fault meets the silent sign-in of
    // the next start.
    MainLoop::Stop();
    service.faults = {{"/silentSignIn", fault}};
    Open();
    EXPECT_EQ(Account(), account) << fault;
  }
  service.faults.clear();

  // A sign-in that fails while the silent one waits for its turn says nothing about the stored account.
  DatabaseConnector::SignInSilently({});
  EXPECT_TRUE(Ask([](auto then) {
    DatabaseConnector::SignInSilently({Program(), [then](const auto& reply) { then(reply && *reply->canLogin); }});
    Authentication::SignedInFailedCallback(Authentication::AuthenticationProviders::EMAIL_PASS, "NotAuthorizedException");
  }));

  // The service deletes the account, and the answer is lost: the game finds out before it says anything.
  const std::string token = TokenFor(email);
  service.faults = {{"/deleteEmailPassUser", Fault::Cut}};
  // True although the answer was cut off, because the account is really gone.
  EXPECT_TRUE(Ask([&](auto then) { DatabaseConnector::DeleteEmailPassAccount(token, {Program(), then}); }));
}

// A killed game leaves on the phone what it had written by then: no account, or a whole one.
TEST_F(AccountWorld, AKilledGameHasAWholeAccountOrNone) {
  Open();
  ASSERT_TRUE(SignUp("anna@example.org") && Confirm("anna@example.org"));
  const std::filesystem::path phone = folder / "data-phone.json";
  const Quillon::Cryptography::AES aes;
  // Looks for the encrypted name and value just as they stand in the file. That works because the
  // same text encrypts to the same result each time.
  const auto isSignedIn = [signedIn = "\"" + aes.Encrypt("subscription_signed_in") + "\":\"" + aes.Encrypt("1")](const std::string& text) {
    return text.find(signedIn) != text.npos;
  };
  std::vector<std::string> written;
  Tracked listener;
  Authentication::UserSignedInSuccessfully.Add(listener, [&](auto&&...) {
    // Holds the game inside the callback and reads the file over and over until the signed-in mark
    // is there. Each new content is kept, so written holds the states in which a killed game could
    // have left the phone. A file that can't be read counts as an empty one.
    while (written.empty() || !isSignedIn(written.back()))
      if (const std::string now = Files::Read(phone).value_or(""); written.empty() || now != written.back()) written.push_back(now);
  });
  ASSERT_TRUE(Login("anna@example.org"));
  const std::string account = Account();
  for (const std::string& text : written) {
    // Stopped before the file is put back, so that the running game can't write over it.
    MainLoop::Stop();
    Files::Write(phone, text);
    Open();
    EXPECT_EQ(Account(), isSignedIn(text) ? account : kNobody);
  }
}

// The game keeps a copy of the address and the phone has its own, which is read a little after the
// start. The table gives the phone's side: an address there wins, a missing one empties the
// game's, and one that can't be decrypted leaves the game's as it was.
TEST_F(AccountWorld, ThePhoneDecidesWhoIsSignedIn) {
  service.faults = {{"/api", FaultyService::Error}};  // nobody signs in or out meanwhile
  const auto phone = [this](const std::map<std::string, std::string>& values) {
    Files::Write(folder / "data-phone.json", Json{{"values", values}}.dump());
  };
  const Quillon::Cryptography::AES aes;
  const std::string key = aes.Encrypt("subscription_display_email");
  const struct {
    std::map<std::string, std::string> phone;
    std::string expected;
  } table[] = {{{{key, aes.Encrypt("phone@example.org")}}, "phone@example.org"}, {{}, ""}, {{{key, "damaged"}}, "game@example.org"}};
  for (const auto& one : table) {
    phone(one.phone);
    // Empties the game's own store, so nothing is left over from the row before.
    Files::Write(folder / "data/saved_data.json", "");
    Start("first");
    // Set after the start but before the phone has been read, so the check below still sees the
    // game's value.
    SavedData::SetString("subscription_display_email", "game@example.org");
    EXPECT_EQ(AuthenticationData::display_email().Value(), "game@example.org");
    ASSERT_TRUE(Until(&AuthenticationData::IsSettled));
    EXPECT_EQ(AuthenticationData::display_email().Value(), one.expected);
    MainLoop::Stop();
  }
  phone({{key, aes.Encrypt("phone@example.org")}});
  Start("first");
  AuthenticationData::display_email().SetValue("new@example.org");
  ASSERT_TRUE(Until(&AuthenticationData::IsSettled));
  EXPECT_EQ(AuthenticationData::display_email().Value(), "new@example.org") << "what was set meanwhile is newer";
}

TEST_F(AccountWorld, AConsentIsKeptUntilTheServerHasIt) {
  Open();
  Join("anna@example.org");
  // The choice is set in the game whether or not the server took it, so both can differ until it
  // is sent again.
  const auto consent = [this](bool promotions, bool newsletter) {  // as the popup does
    const bool isSent = Ask([&](auto then) { DatabaseConnector::SetEmailConsent(promotions, newsletter, {Program(), then}); });
    AuthenticationData::promotions_consent().SetValue(promotions);
    AuthenticationData::newsletter_consent().SetValue(newsletter);
    return isSent;
  };
  service.faults = {{"/setContactByEmailConsent", FaultyService::Gone}};
  EXPECT_FALSE(consent(false, true));
  const std::string account = Account();
  // Three starts: without the server the consent stays unsent, with it the consent is delivered,
  // and on the third nothing is left to send. The account reads the same each time, so no older
  // consent from the server replaces the newer one.
  for (const bool isServerThere : {false, true, true}) {
    if (isServerThere) service.faults.clear();
    MainLoop::Stop();
    Open();
    EXPECT_EQ(Account(), account);
    EXPECT_EQ(DatabaseConnector::HasUnsentConsent(), !isServerThere);
  }

  // Requests to one address go one after the other; others don't wait for them.
  std::vector<std::string> order;
  const auto note = [&](const std::string& what) { return DatabaseConnector::Done(Program(), [&, what](bool) { order.push_back(what); }); };
  Tracked listener;
  // Shows when the silent sign-in begins and ends, in the same list as the answers.
  DatabaseConnector::OnSilentSignInRunningValueChanged().Add(listener, [&](bool on) { order.push_back(on ? "on" : "off"); });
  DatabaseConnector::SignInSilently({Program(), [&](const auto&) { order.push_back("silent"); }});
  EXPECT_TRUE(DatabaseConnector::SilentSignInRunning());
  DatabaseConnector::SetEmailConsent(true, true, note("first"));
  DatabaseConnector::SetEmailConsent(false, false, note("second"));
  ASSERT_TRUE(Until([&] { return order.size() == 5; }));
  // The two consents go to another address and may arrive anywhere between the other entries, so
  // only the remaining three have a fixed order.
  std::erase_if(order, [](const std::string& one) { return one == "first" || one == "second"; });
  EXPECT_EQ(order, (std::vector<std::string>{"on", "off", "silent"}));
  MainLoop::Stop();
  Open();
  // The fifth and sixth digits are the two consents. They were 01 before, and the pair sent last
  // was no and no.
  EXPECT_EQ(Account().substr(4, 2), "00") << "the last one counts";
}

TEST_F(AccountWorld, GooglesAccountsComeFromWhoeverOffersThem) {
  Open();
  std::vector<std::string> events;
  Tracked listener, google;
  Authentication::UserSignedInFailed.Add(listener, [&](const std::string& error) { events.push_back(error); });
  Authentication::UserSignedInSuccessfully.Add(listener, [&](const std::string& message, auto&&) { events.push_back(message); });
  std::string code;
  EXPECT_FALSE(GoogleSignInWrapper::IsAvailable());
  // The chooser reads code at the moment it is asked, so the loop only has to change the variable
  // before each sign-in.
  GoogleSignInWrapper::chooseAccount.Answer(google, [&](const GoogleSignInWrapper::OnCode& then) { then(code); });
  for (const char* one : {"", "unknown", "made-up:anna@example.org"}) {
    const std::size_t before = events.size();
    code = one;
    Authentication::SignIn();
    // Each sign-in ends in one of the two events, so waiting for one more keeps the tries apart.
    ASSERT_TRUE(Until([&] { return events.size() > before; }));
  }
  const std::string kNoToken = "Error: GoogleSignInWrapper - failed to acquire access token.";
  EXPECT_EQ(events, (std::vector<std::string>{kNoToken, kNoToken, "GoogleSignInWrapper - signed in successfully."}));
  EXPECT_EQ(Account(), "100000 " + AuthenticationData::pseudo_id().Value() + " ") << "no address, no password of ours";
  // The chooser still gives the last, valid code, so a new token for the same account can be had
  // for deleting it.
  EXPECT_TRUE(Ask([&](auto then) {
    GoogleSignInWrapper::RequestToken({Program(), [then](const std::string& token) {
                                         DatabaseConnector::DeleteGoogleAccount(token, {Program(), then});
                                       }});
  }));
}

TEST_F(AccountWorld, DevelopersChooseAMadeUpAccount) {
  const std::string dialog = "templates/console/choose-account.json";
  // The dialog's template is copied from the built files, so that the game finds it in the content
  // of this test.
  Write(dialog, Files::Read(Files::Built() / dialog).value_or(""));
  Open();
  using Utils::Debug::SDKDebug;
  // Comes before the restart, and the made-up accounts are on offer in the game started after it.
  SDKDebug::SetServiceInTestMode(SDKDebug::ServiceName::Subscription, true);
  MainLoop::Stop();
  Open();
  ASSERT_TRUE(GoogleSignInWrapper::IsAvailable());
  int failed = 0;
  Tracked listener;
  Authentication::UserSignedInFailed.Add(listener, [&](const std::string&) { ++failed; });
  for (const char* choice : {"Cancel", "Anna"}) {
    Authentication::SignIn();
    Frames(2);
    Object* button = Scenes::Persistent().Find(std::string("Choose Account/") + choice);
    ASSERT_TRUE(button);
    button->Get<Button>()->Click();
    // Cancel has to raise failed to 1, and Anna must leave it there and sign in. One condition
    // therefore serves both rounds.
    ASSERT_TRUE(Until([&] { return failed == 1 && (choice[0] == 'C' || AuthenticationData::signed_in().Value()); }));
    EXPECT_FALSE(Scenes::Persistent().Find("Choose Account"));
  }
}

TEST_F(AccountWorld, OneAccountCanHaveSeveralWaysIn) {
  Open();
  Join("anna@example.org");
  // Kept for later: the id has to come back by the other way in, and the token has to stop working
  // once it is revoked.
  const std::string id = AuthenticationData::pseudo_id().Value(), token = TokenFor("anna@example.org");
  // Asks the service whose token this is. A token that isn't accepted brings no address, so the
  // result is "".
  const auto owner = [&](const std::string& of) {
    std::string address;
    Ask([&](auto then) {
      CognitoManager::GetUser(of, {Program(), [&, then](const auto& reply) {
                                     for (const auto& one : reply.Data().UserAttributes)
                                       if (one.Name == "email") address = one.Value;
                                     then(reply.Successfull());
                                   }});
    });
    return address;
  };
  EXPECT_EQ(owner(token), "anna@example.org");

  Tracked google;
  GoogleSignInWrapper::chooseAccount.Answer(google, [](const GoogleSignInWrapper::OnCode& then) { then("made-up:anna"); });
  const auto link = [](auto then) {
    GoogleSignInWrapper::RequestToken({Program(), [then](const std::string& other) {
                                         DatabaseConnector::LinkAccount(other, 1, {Program(), then});
                                       }});
  };
  EXPECT_TRUE(Ask(link));
  // Signs out completely, so the same id can come back only through the linked Google account.
  Authentication::SignOut(false);
  Authentication::SignIn();
  EXPECT_TRUE(Until([&] { return AuthenticationData::pseudo_id().Value() == id; }));

  EXPECT_TRUE(Ask([&](auto then) { CognitoManager::RevokeToken(token, IfSuccessful<Plain>(then)); }));
  EXPECT_EQ(owner(token), "");
  // Revoking ended the old token but not the password, so a new token can be had. After DeleteUser
  // the password gives none either.
  const std::string fresh = TokenFor("anna@example.org");
  EXPECT_TRUE(Ask([&](auto then) { CognitoManager::DeleteUser(fresh, IfSuccessful<Plain>(then)); }));
  EXPECT_EQ(TokenFor("anna@example.org"), "");
}

TEST_F(AccountWorld, SecretsTravelSafelyOrNotAtAll) {
  // Encrypted addresses may go anywhere, plain http only to this machine. In 127.0.0.1.example.org
  // the number is just the beginning of another host's name, and before an @ it is a user name,
  // with example.org as the host.
  const std::pair<const char*, bool> table[] = {{"https://club.example.org/x", true},
                                                {"http://club.example.org/x", false},
                                                {"http://127.0.0.1:8123/x", true},
                                                {"http://localhost/x", true},
                                                {"http://127.0.0.1.example.org/", false},
                                                {"http://127.0.0.1@example.org/", false},
                                                {"ftp://127.0.0.1/", false},
                                                {"/x", false}};
  for (const auto& [url, may] : table) EXPECT_EQ(MayCarrySecrets(url), may) << url;

  // Listens before the game starts, so the lines about signing up and in are included.
  std::string log;
  Tracked listener;
  Log::onLine.Add(listener, [&](const LogLine& line) { log += line.text + line.place; });
  Open();
  Join("anna@example.org");
  const std::string token = TokenFor("anna@example.org");
  // Failing requests are logged too, so the sign-in is repeated with faults before the log is
  // searched. Of these three only Error still yields a token.
  for (const auto fault : {FaultyService::Cut, FaultyService::Error, FaultyService::HalfArchive}) {
    service.faults = {{"/", fault}};
    EXPECT_EQ(TokenFor("anna@example.org").empty(), fault != FaultyService::Error);
  }
  for (const std::string& secret : {kPassword, token, AuthenticationData::pseudo_id().Value()}) EXPECT_EQ(log.find(secret), log.npos);
}

}  // namespace engine
