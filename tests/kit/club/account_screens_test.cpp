// A parent's way through the account screens, with fingers and keys, on the real screens and against the real service.
#include "engine/input/inject.h"
#include "engine/input/pointer.h"
#include "engine/net/http.h"
#include "kit/club/account/authentication_data.h"
#include "kit/club/account/screens/registration_popups.h"
#include "kit/club/club_host.h"
#include "kit/club/subscription_root.h"
#include "kit/club/ui/overlays/loading_popup.h"
#include "kit/core/app_config.h"
#include "kit/core/indicators.h"
#include "kit/core/kit_settings.h"
#include "kit/core/privacy_policy.h"
#include "kit/core/subscription_facade.h"
#include "support/faulty_service.h"
#include "support/world.h"

using namespace Quillon::Subscription;

namespace engine {

// Drives the club's parent screens by injected pointer and keys, and checks what stands on them by
// finding scene objects by name. A test calls OpenProfile first, which starts the game, waits for
// the stored account and passes the gate. Then it taps and types, and each Tap returns once
// loading is over, so the next line can read the outcome. FromLetter and Confirm play the parent's
// mailbox, reading the letters the service writes into its folder. Analytics events gather in
// events for the whole test.
class AccountScreens : public World {
 protected:
  AccountScreens() {
    std::filesystem::create_directories(folder / "content");
    // The scenes folder is left out of the links, so that the scene written next doesn't land
    // among the built ones.
    for (const auto& entry : std::filesystem::directory_iterator(engine::Files::Built()))
      if (entry.path().filename() != "scenes") std::filesystem::create_symlink(entry.path(), folder / "content" / entry.path().filename());
    Write("scenes/first.json",
          R"({ "objects": [ { "name": "Kit", "components": { "Quillon": {} } }, { "name": "Tools", "components": { "QuillTools": {} } },
        { "name": "Club Data", "components": { "SubscriptionDataConfig": {}, "Authentication": {} } } ] })");
    Quillon::KitSettings::Set({.bundle_id = "com.quillon.pets.free"});
    // Subscribed before the game starts, so events holds what is tracked from the first frame on,
    // in order of arrival.
    SubscriptionFirebaseAnalytics::TrackedEvent.Add(life, [this](const std::string& event) { events.push_back(event); });
  }
  // A signed-in account is kept in this file and outlives the game. Left behind, it would have the
  // next test in this folder start with it.
  ~AccountScreens() override { std::filesystem::remove(folder.string() + "/data-phone.json"); }

  // Waits for the stored account as well as for the tab, because a screen opened earlier could
  // show a state that is about to change. The profile tab lies behind the parental gate, hence
  // PassGate between Open and the wait for the tab.
  void OpenProfile() {
    Start("first");
    ASSERT_TRUE(Until([] { return SubscriptionRoot::TabReady(ContentTabType::Profile) && AuthenticationData::IsSettled(); }));
    problems.clear();  // the club's bar also has parts of the game, which isn't here
    SubscriptionRoot::Open(ContentTabType::Profile, SubscriptionButtonPlacement::none, "");
    PassGate();
    ASSERT_TRUE(Until([] { return SubscriptionRoot::CurrentlyOpenTab() == ContentTabType::Profile; }));
    Frames(30);
  }

  // What is being asked and answered takes real time, everything else the game's.
  static bool Until(const std::function<bool()>& condition) {
    // Each round runs a frame and sleeps half a millisecond, so 20000 rounds give a service at
    // least ten seconds. The condition is called again and again and once more for the result, so
    // it must not change anything.
    for (int i = 0; i < 20000 && !condition(); ++i) Frames(), usleep(500);
    return condition();
  }
  // Whatever is loading has loaded, and whatever slides or fades has arrived.
  static void Rest() {
    Until([] { return !Popups::LoadingPopup::IsOpened(); });
    Frames(40);
  }

  // Looks among the roots of the active scene first, then among the persistent objects. The scene
  // owns what is returned, so ask again after anything that may have closed the screen.
  static Object* Screen(const std::string& name) {
    for (const auto& root : Scenes::Active().Roots())
      if (root && root->Name() == name) return root.get();
    return Scenes::Persistent().Find(name);
  }
  // Searches depth first and counts top itself as a match. A hidden object is passed over with
  // everything below it, and a null top gives null, so calls can be chained without checks between
  // them.
  static Object* Below(Object* top, const std::string& name) {
    if (!top || !top->IsActive() || top->Name() == name) return top && top->IsActive() ? top : nullptr;
    for (const auto& child : top->Children())
      if (Object* found = Below(child.get(), name)) return found;
    return nullptr;
  }
  // Each part of the name is looked for at any depth below the one before. "Password/Box" is
  // therefore the box inside Password, while "Box" alone is the first one on the screen. The tap
  // goes to the middle between two opposite corners, so the element has to be in view.
  static void Tap(const std::string& screen, const std::string& name) {
    Object* element = Screen(screen);
    for (const std::string& part : Split(name, '/')) element = Below(element, part);
    ASSERT_TRUE(element) << "nobody can tap " << name << " on " << screen;
    const auto corners = element->Rectangle()->WorldCorners();
    TapAt(Vec2(corners[0] + corners[2]) * 0.5f);
  }
  // The press lasts three frames before the release. Rest then waits out a loading popup, so this
  // can't be used to act while a request is still running.
  static void TapAt(Vec2 place) {
    InjectPointer(0, place, true), Frames(3);
    InjectPointer(0, place, false), Frames(1);
    Rest();
  }
  // The caret's place is at the left edge of the word's first letter; half a font size to the
  // right and a little up lands on the word itself. Links inside a text can be told apart only by
  // such a place.
  static void TapWord(engine::Text& text, const std::string& word) {
    TapAt(Vec2(text.object().ToWorld({text.CaretPlace(text.text.find(word)) + Vec2(0.5f, 0.3f) * text.fontSize, 0})));
  }
  static void MarkAll() { InjectKey('a', true, true), InjectKey('a', false), Frames(); }
  static void Key(int code) { InjectKey(code, true), InjectKey(code, false), Frames(); }
  // Text goes in where the caret is and replaces only what is marked, so call MarkAll before
  // typing over an old entry. With sends off the form stays unsent, for a test that wants to press
  // Enter without the waiting in Rest.
  static void Type(const std::vector<std::string>& fields, bool sends = true) {  // the first one has the focus
    for (std::size_t i = 0; i < fields.size(); ++i) {
      if (i > 0) Key(kTab);
      InjectText(fields[i]), Frames();
    }
    if (sends) Key(kEnter), Rest();
  }
  // The first 40 frames let the gate arrive. The fourth digit makes it answer, so a shorter string
  // leaves it open with those digits entered.
  static void PassGate(const std::string& year = "1985") {
    Frames(40);
    for (const char digit : year) Tap("SubscriptionParentalGatePopup", std::string("Key ") + digit);
  }

  // Takes the newest letter by its time of writing; of two with the same time, the one visited
  // later wins. The result runs from the end of before to the next space, dot or line break, so
  // before has to stand in the letter.
  std::string FromLetter(const std::string& before) const {
    std::string newest;
    auto time = std::filesystem::file_time_type::min();
    for (const auto& letter : std::filesystem::directory_iterator(ClubHost::ServiceFolder() / "accounts/letters"))
      if (letter.last_write_time() >= time) time = letter.last_write_time(), newest = Files::Read(letter.path()).value_or("");
    const auto at = newest.find(before) + before.size();
    return newest.substr(at, newest.find_first_of(" .\n", at) - at);
  }
  // The button on the page that the letter leads to.
  void Confirm() const {
    // The client wants scheme, host and port without a path, so the slash at the end is cut off.
    httplib::Client browser(ClubHost::Url("/").substr(0, ClubHost::Url("/").size() - 1));
    // The result is true as soon as any answer arrives, whatever its status. Whether the code was
    // accepted shows only when the sign-in after it succeeds.
    ASSERT_TRUE(browser.Post("/confirm", httplib::Params{{"code", FromLetter("/confirm?code=")}}));
  }
  // Gives the first text at or below the element. A missing or hidden screen gives "" just as an
  // empty text does, so a test that expects "" should know by other means that the screen is
  // there.
  static std::string Text(const std::string& screen, const std::string& name) {
    Object* element = Below(Screen(screen), name);
    const auto* text = element ? element->GetInChildren<engine::Text>() : nullptr;
    return text ? text->text : "";
  }

  // The first four are the ASCII control codes of these keys.
  static constexpr int kBackspace = 8, kTab = 9, kEnter = 13, kDelete = 127, kHome = 0x4000004a;
  Tracked life;
  std::vector<std::string> events;
};

TEST_F(AccountScreens, ThePrivacyPolicyOpensAlsoWhileNoAddressIsKnown) {
  // Notes which page it is asked for and shows nothing. Both ways of opening go into one list, so
  // the test also sees if more than one page is opened.
  struct Browser : Quillon::PolicyBrowser {
    std::vector<std::string> pages;
    void OpenURL(const std::string& url) override { pages.push_back(url); }
    void OpenLocalFile(const std::string& file) override { pages.push_back(file); }
    void Close() override {}
    void SetNavigationEnabled(bool) override {}
  };
  OpenProfile();
  const auto browser = std::make_shared<Browser>();
  Quillon::PrivacyPolicyController::browser = browser;
  Tap("Club", "Footer/Privacy");
  EXPECT_EQ(browser->pages, std::vector<std::string>{"PrivacyPolicy/PrivacyPolicyNoWifi.html"});
  // Nobody closes this browser, so the test reports it closed before taking it away. The
  // controller's browser is static and would otherwise stay set for later tests.
  browser->OnClosed();
  Quillon::PrivacyPolicyController::browser = nullptr;
}

// One account goes through its whole life here, and each part builds on the one before: the
// password is Kittens42 until the reset and Puppies43 after it, and the old one then serves as the
// wrong password.
TEST_F(AccountScreens, AParentMakesAnAccountForgetsThePasswordAndLeaves) {
  OpenProfile();
  EXPECT_EQ(events, std::vector<std::string>{"parental_gate_success"});
  EXPECT_EQ(Text("Club", "Letter"), "G");

  // Three fields make an account.
  Tap("Club", "Manage");
  Tap("SignInQuillclubView", "New");
  // Both references point into the open screen and are used only until the agreement is ticked,
  // while that screen stays open.
  const auto& terms = *Below(Screen("CreateQuillClubAccountView"), "Terms")->Get<Toggle>();
  auto& words = *terms.object().GetInChildren<engine::Text>();
  std::vector<std::string> pages;
  Tracked reader;
  // A page that would be opened shows up as a log line. Only the part from the last slash on is
  // kept, which leaves the name of the page or, for a letter, of its file.
  Log::onLine.Add(reader, [&pages](const LogLine& line) {
    if (line.text.starts_with("Would open ")) pages.push_back(line.text.substr(line.text.rfind('/')));
  });
  TapWord(words, "privacy policy"), TapWord(words, "terms of use");
  EXPECT_EQ(pages, (std::vector<std::string>{"/embeded", "/terms"}));
  EXPECT_FALSE(terms.on) << "who reads has not agreed yet";
  TapWord(words, "accept");
  EXPECT_TRUE(terms.on);
  Tap("CreateQuillClubAccountView", "Box");
  // The passwords are fine and only the address is wrong, because of the three characters in front
  // of it.
  Type({"<b>anna@example.org", "Kittens42", "Kittens42"});
  EXPECT_NE(Text("CreateQuillClubAccountView", "Error").find("This is not an e-mail address."), std::string::npos);
  Tap("CreateQuillClubAccountView", "Box");
  Key(kHome);
  for (int i = 0; i < 3; ++i) Key(kDelete);
  Key(kEnter), Rest();
  ASSERT_TRUE(Screen("SuccessfulRegistrationPopup"));
  // Forgets the two pages from the terms, so that the size below counts the letter alone.
  pages.clear();
  Tap("SuccessfulRegistrationPopup", "Letter");
  ASSERT_EQ(pages.size(), 1u);
  EXPECT_TRUE(pages[0].ends_with(".txt")) << "letters lie where no parent would look";

  // Too early: exactly one popup says so, and no view beneath it has anything to add.
  Tap("SuccessfulRegistrationPopup", "Continue");
  EXPECT_FALSE(Screen("SuccessfulRegistrationPopup"));
  EXPECT_EQ(Scenes::GetAll<Popups::RegistrationPopup>().size(), 1u);
  EXPECT_EQ(Text("CreateQuillClubAccountView", "Error"), "");
  // The account becomes valid outside the game. The Continue of the second popup then tries the
  // same sign-in again, without the parent typing anything.
  Confirm();
  Tap("FailedRegistrationPopup", "Continue");
  EXPECT_TRUE(AuthenticationData::signed_in().Value());
  EXPECT_FALSE(Screen("FailedRegistrationPopup"));
  EXPECT_FALSE(Screen("CreateQuillClubAccountView"));
  EXPECT_EQ(Text("Club", "Letter"), "A");

  Tap("Club", "Manage");
  Tap("ManageAccountView", "Sign Out");
  EXPECT_FALSE(Screen("ManageAccountView"));
  EXPECT_FALSE(AuthenticationData::signed_in().Value());

  // A forgotten password, with a wrong code first.
  Tap("Club", "Manage");
  Tap("SignInQuillclubView", "Box");
  Type({"anna@example.org", "Hamsters1"});
  EXPECT_NE(Text("SignInQuillclubView", "Error").find("wrong"), std::string::npos);
  Tap("SignInQuillclubView", "Forgotten");
  Tap("ForgotPasswordPopup", "Box");
  Type({"anna@example.org"});
  Tap("ResetPasswordPopup", "Box");
  // Both password fields get the same dot, so the complaint is about what the password lacks and
  // not about two that differ.
  Type({"000000", ".", "."});
  const std::string missing = Text("ResetPasswordPopup", "Error");
  EXPECT_EQ(std::ranges::count(missing, '\n'), 3) << "a line for each thing that is missing: " << missing;
  Tap("ResetPasswordPopup", "Password/Box");
  // The dots from the first try are still in the fields and have to be marked, or the new password
  // would be added to them.
  MarkAll(), InjectText("Puppies43"), Key(kTab);
  MarkAll(), InjectText("Puppies43"), Key(kEnter), Rest();
  // The password is now acceptable, so the form reaches the service, and 000000 is refused there.
  EXPECT_NE(Text("ResetPasswordPopup", "Error").find("Something went wrong, please try again"), std::string::npos);
  Tap("ResetPasswordPopup", "Box");
  MarkAll();
  // Only the code is replaced. The new passwords from the try before still stand below it and are
  // sent along.
  Type({FromLetter("minutes:\n\n    ")});
  EXPECT_FALSE(Screen("ResetPasswordPopup"));
  Tap("ChangesSavedPopup", "Good");
  EXPECT_EQ(Text("SignInQuillclubView", "Error"), "") << "that was about the old password";
  Tap("SignInQuillclubView", "Password/Box");
  Type({"Kittens42"});  // and no address: it still stands there
  EXPECT_NE(Text("SignInQuillclubView", "Error").find("wrong"), std::string::npos) << "the old password";
  Tap("SignInQuillclubView", "Password/Box");
  MarkAll();
  Type({"Puppies43"});
  EXPECT_TRUE(AuthenticationData::signed_in().Value());
  EXPECT_FALSE(Screen("SignInQuillclubView"));

  // Another one, for which the present one has to be right.
  Tap("Club", "Manage");
  Tap("ManageAccountView", "Password");
  Tap("ChangePasswordView", "Box");
  Type({"Kittens42", "Hamsters1", "Hamsters1"});
  EXPECT_NE(Text("ChangePasswordView", "Error").find("the password is wrong"), std::string::npos);
  Tap("ChangePasswordView", "Close");
  Tap("ManageAccountView", "Close");

  // Leaving for good takes a grown-up who knows the password. A child that gets as far changes nothing.
  const auto startDeleting = [](const std::string& year) {
    Tap("Club", "Manage");
    Tap("ManageAccountView", "Delete");
    Tap("DeleteAccountPopup", "Delete");
    PassGate(year);
  };
  startDeleting("2020");
  EXPECT_FALSE(Screen("DeleteAccountPasswordPopup"));
  EXPECT_EQ(events.back(), "parental_gate_failed");
  Tap("ManageAccountView", "Close");
  startDeleting("1985");
  Tap("DeleteAccountPasswordPopup", "Box");
  Type({"Kittens42"});
  EXPECT_TRUE(AuthenticationData::signed_in().Value());
  EXPECT_NE(Text("DeleteAccountPasswordPopup", "Error").find("the password is wrong"), std::string::npos);
  Tap("DeleteAccountPasswordPopup", "Box");
  // Nine backspaces are exactly the length of Kittens42, and the field is empty for the right
  // password.
  for (int i = 0; i < 9; ++i) Key(kBackspace);
  Type({"Puppies43"});
  ASSERT_TRUE(Until([] { return !AuthenticationData::signed_in().Value(); }));
  EXPECT_EQ(Text("WarningHeaderPopup", "Text"), "Your account has been deleted.");
  Rest();
  EXPECT_FALSE(Screen("ManageAccountView"));
  EXPECT_EQ(Text("Club", "Letter"), "G");
  // The message is built only when the check fails, so front() is never called on an empty list.
  // The list was emptied in OpenProfile and covers everything since.
  EXPECT_TRUE(problems.empty()) << problems.front();
}

// Somebody pulls the plug while the parents' page is open: each screen says that it didn't work, none stays busy, and Play works.
TEST_F(AccountScreens, WithoutTheServiceEveryFormAnswers) {
  FaultyService service(folder / "service", folder / "content");
  // Set gets the settings as a whole, so the bundle_id from the constructor is given again beside
  // the address.
  Quillon::KitSettings::Set({.bundle_id = "com.quillon.pets.free", .club_url = service.Address()});
  OpenProfile();
  // The faults start only now, because OpenProfile needs a service that answers.
  service.faults = {{"/", FaultyService::Cut}};
  Tap("Club", "Manage");
  Tap("SignInQuillclubView", "Box");
  Type({"anna@example.org", "Kittens42"});
  EXPECT_NE(Text("SignInQuillclubView", "Error").find("try again later"), std::string::npos) << "the password isn't wrong";
  Tap("SignInQuillclubView", "Forgotten");
  Tap("ForgotPasswordPopup", "Box");
  Type({"anna@example.org"});
  EXPECT_NE(Text("ForgotPasswordPopup", "Error"), "");
  Tap("ForgotPasswordPopup", "Back");
  Tap("SignInQuillclubView", "New");
  // Agreed to first, so that the missing tick can't be what the error is about.
  Tap("CreateQuillClubAccountView", "Terms/Box");
  Tap("CreateQuillClubAccountView", "Box");
  Type({"anna@example.org", "Kittens42", "Kittens42"});
  EXPECT_NE(Text("CreateQuillClubAccountView", "Error"), "");
  Tap("CreateQuillClubAccountView", "Close");
  Tap("Club", "Parents");
  Tap("FeedbackEmailPopup", "Agree");
  Tap("FeedbackEmailPopup", "Box");
  Type({"anna@example.org"});
  EXPECT_NE(Text("FeedbackEmailPopup", "Error"), "");
  EXPECT_FALSE(AuthenticationData::email_added().Value());
  SubscriptionRoot::Close();
  EXPECT_FALSE(SubscriptionRoot::IsOpen());
}

// The parent's request hangs, and the child wants to play.
TEST_F(AccountScreens, PlayWorksWhileARequestHangs) {
  FaultyService service(folder / "service", folder / "content");
  Quillon::KitSettings::Set({.bundle_id = "com.quillon.pets.free", .club_url = service.Address()});
  OpenProfile();
  service.faults = {{"/awsAuthentication", FaultyService::Slow}};
  // Does what TapAt does but without Rest, which would wait for the loading popup to go and so for
  // the very answer that is meant to be late.
  const auto press = [](const std::string& where) {
    const auto corners = Below(Screen("Club"), where)->Rectangle()->WorldCorners();
    const Vec2 place(Vec2(corners[0] + corners[2]) * 0.5f);
    InjectPointer(0, place, true), Frames(3);
    InjectPointer(0, place, false), Frames(1);
  };
  Tap("Club", "Manage");
  Tap("SignInQuillclubView", "New");
  Tap("CreateQuillClubAccountView", "Terms/Box");
  Tap("CreateQuillClubAccountView", "Box");
  Type({"anna@example.org", "Kittens42", "Kittens42"}, false);
  // Twenty frames are enough for the popup to open and far too few for the slow answer.
  Key(kEnter), Frames(20);
  ASSERT_TRUE(Popups::LoadingPopup::IsOpened());
  press("PlayButton");
  EXPECT_FALSE(SubscriptionRoot::IsOpen());
  // The game goes on until the one request has been answered and nobody waits any more. Only then
  // does it mean something that no screen has opened.
  Until([&] { return service.Asked("/awsAuthentication") == 1 && !Awaiting::IsAnybody(); });
  Rest();
  EXPECT_TRUE(Scenes::GetAll<FadingScreen>().empty()) << "the answer comes too late to open anything over the game";
}

TEST_F(AccountScreens, TheGateAsksOnceAndAGateThatIsGoneNeverAnswers) {
  Start("first");
  ASSERT_TRUE(Until([] { return Quillon::AppConfig::info.has_value(); }));
  // The gate reckons from this date, so the years below hold whatever today is. In 2024 a parent
  // born in 2006 turns 18 and passes, 2007 gives 17 and fails; 1904 gives 120 and passes, 1903
  // gives 121 and fails.
  Quillon::AppConfig::info->updated_readable = "2024-05-01";
  std::vector<bool> answers;
  // The answers go into a list and not into a single value, so that a gate answering twice is
  // noticed.
  const auto ask = [&] {
    answers.clear();
    SubscriptionRoot::OpenParentalGate([&](bool passed) { answers.push_back(passed); });
  };
  const std::pair<const char*, bool> years[] = {{"2006", true},  {"2007", false}, {"1904", true},
                                                {"1903", false}, {"2030", false}, {"0000", false}};
  for (const auto& [year, passes] : years) {
    ask();
    PassGate(year);
    EXPECT_EQ(answers, std::vector<bool>{passes}) << year;
    EXPECT_FALSE(Screen("SubscriptionParentalGatePopup"));
  }
  ask();
  // The 2 is deleted again, so 198 makes three digits and the gate keeps waiting. Had the 2
  // remained, 2198 would be four digits and bring an answer.
  PassGate("2");
  Tap("SubscriptionParentalGatePopup", "Delete");
  PassGate("198");
  EXPECT_TRUE(answers.empty());
  Tap("SubscriptionParentalGatePopup", "Close");
  EXPECT_EQ(answers, std::vector<bool>{false});
  ask();
  Frames(40);
  // Loading the scene again takes the open gate away. Unlike Close, which counts as a no, this
  // must not call back, since whoever asked may be gone too.
  Scenes::Load("first");
  Frames(3);
  EXPECT_TRUE(answers.empty());
}

TEST_F(AccountScreens, ThePictureOfAllGamesLeadsToThem) {
  OpenProfile();
  SubscriptionRoot::Open(ContentTabType::QuillClub, SubscriptionButtonPlacement::none, "");
  ASSERT_TRUE(Until([] { return SubscriptionRoot::CurrentlyOpenTab() == ContentTabType::QuillClub; }));
  Rest();
  // A tap goes to a place on the screen, so the picture is scrolled into view first. Its texture
  // arrives later, hence the wait below.
  Below(Screen("Club"), "Middle")->GetInParents<ScrollView>()->SetNormalized({0, 0});
  ASSERT_TRUE(Until([] { return Below(Below(Screen("Club"), "Middle"), "Picture")->Get<RawImage>()->texture != nullptr; }));
  Tap("Club", "Middle/Picture");
  EXPECT_EQ(SubscriptionRoot::CurrentlyOpenTab(), ContentTabType::Games);
}

TEST_F(AccountScreens, TheSwitchesCountEverywhereAndAnswersUnfold) {
  using Quillon::Indicators::IndicatorManager, Quillon::Indicators::IndicatorType;
  OpenProfile();
  auto& sounds = IndicatorManager::GetController(IndicatorType::Sounds);
  ASSERT_TRUE(sounds.Value());
  Tap("Club", "Sounds/Toggle");
  EXPECT_FALSE(sounds.Value());
  // The pointer is kept, because Below passes over hidden objects and the height is read once more
  // after the club has closed.
  Object* question = Below(Screen("Club"), "Question");
  ASSERT_TRUE(question);
  const auto height = [&] { return question->Rectangle()->Local().Size().y; };
  const float closed = height();
  // Tap rests for 40 frames, so the answer has finished unfolding when its height is compared.
  Tap("Club", "Question");
  EXPECT_GT(height(), closed + 40);
  SubscriptionRoot::Close();
  Frames(2);
  EXPECT_EQ(height(), closed);
}

}  // namespace engine
