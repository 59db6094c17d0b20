// What leads out of the game and into it: pages, links, and the gate before them.

#include "engine/base/links.h"
#include "engine/base/native.h"
#include "kit/core/app_config.h"
#include "kit/core/browser/in_app_browser.h"
#include "kit/core/browser/web_view.h"
#include "kit/core/deeplinks/deep_links.h"
#include "kit/core/misc/asset_bundles.h"
#include "kit/core/misc/parental_gate.h"
#include "kit/core/privacy_policy.h"
#include "support/interface.h"

using namespace engine;
using Quillon::DeepLinking::DeepLinkController, Quillon::DeepLinking::DeepLinkingManager;

namespace {

using Lines = std::vector<std::string>;

// A scene with a locked door button and a gate that asks for a sum. Clicking the door shows the
// gate, clicking a key submits that key as the answer, and the lock's three events are written
// down in told, so a test can check both what was reported and how often.
class Gate : public World {
 protected:
  // Builds the scene text for any number of keys. The keys follow Question among the children of
  // Gate, which is why each one starts with a comma, while names needs one only from the second
  // key on. A key calls SubmitAnswer on its parent, "..", and hands itself over as the object.
  // Whole starts inactive and is what the gate switches on and off.
  void Open(int buttons) {
    std::string answers, names;
    for (int i = 0; i < buttons; ++i) {
      const std::string name = "Key" + std::to_string(i);
      names += (i ? ", \"" : "\"") + name + "\"";
      answers += R"(, { "name": ")" + name + R"(", "components": { "Button": { "onClick": [
          { "on": "..", "call": "SubmitAnswer", "with": { "object": "." } } ] } }, "children": [ { "name": "n", "components": { "Text": {} } } ] })";
    }
    Write("scenes/s.json", R"({ "objects": [
        { "name": "Door", "components": { "ParentalGateButtonLock": {}, "Button": { "onClick": [
            { "on": "Whole/Gate", "call": "Show", "with": { "object": "." } } ] } } },
        { "name": "Whole", "active": false, "children": [ { "name": "Gate", "components": { "ParentalGate": {
            "questionObj": "Question", "childrenObj": "..", "answersObj": [)" +
                               names + R"(] } }, "children": [
              { "name": "Question", "components": { "Text": {} } })" +
                               answers + "] } ] } ] }");
    Start("s");
    // Pointers into the scene are valid only after Start, and Whole has to be found although it is
    // inactive.
    lock = Scenes::Active().Get<ParentalGateButtonLock>();
    whole = Scenes::Active().Find("Whole");
    lock->onCorrectAnswer.Add(*lock, [this] { told.push_back("right"); });
    lock->onWrongAnswer.Add(*lock, [this] { told.push_back("wrong"); });
    lock->onClose.Add(*lock, [this] { told.push_back("closed"); });
  }
  void Ask() { lock->Get<Button>()->Click(); }
  std::vector<Button*> Keys() { return whole->GetAllInChildren<Button>(); }
  static int Number(Button* key) { return std::stoi(key->object().GetInChildren<Text>()->text); }
  // Question is the first child of Gate, so the first Text found under Whole is the question and
  // not the label of a key. Both numbers must be read, otherwise the check fails.
  int Sum() {
    int a = 0, b = 0;
    EXPECT_EQ(std::sscanf(whole->GetInChildren<Text>()->text.c_str(), "What is %d + %d = ?", &a, &b), 2);
    return a + b;
  }
  ParentalGateButtonLock* lock = nullptr;
  Object* whole = nullptr;
  Lines told;
};

// Forty rounds click the four keys in turn, whether right or wrong. Either answer closes the gate
// and is told exactly once, without a "closed" beside it.
TEST_F(Gate, OnlyTheRightSumOpensIt) {
  Open(4);
  std::set<std::string> questions;
  for (int round = 0; round < 40; ++round) {
    Ask();
    const auto keys = Keys();
    ASSERT_EQ(keys.size(), 4u);
    const int sum = Sum();
    questions.insert(whole->GetInChildren<Text>()->text);
    std::vector<int> numbers;
    for (Button* key : keys) numbers.push_back(Number(key));
    // With less_equal as the order, equal neighbours count as unsorted: 3, 5, 7 passes and 3, 5, 5
    // does not. One check covers both the order and the absence of duplicates.
    EXPECT_TRUE(std::ranges::is_sorted(numbers, std::less_equal())) << "no answer stands there twice";
    EXPECT_EQ(std::ranges::count(numbers, sum), 1);
    EXPECT_TRUE(numbers.front() >= 2 && numbers.back() <= 16);
    Button* key = keys[static_cast<std::size_t>(round % 4)];
    const bool isRight = Number(key) == sum;
    key->Click();
    // The gate is already closed by the click before, so this one must add nothing to told.
    keys[0]->Click();  // a second finger
    EXPECT_FALSE(whole->IsActive());
    EXPECT_EQ(told, Lines{isRight ? "right" : "wrong"});
    told.clear();
  }
  EXPECT_GT(questions.size(), 10u);
  Ask();
  // At scale 0 game time stands still, yet within 30 frames the gate must have grown to its full
  // size.
  Time::SetScale(0);
  Frames(30);
  EXPECT_NEAR(whole->Find("Gate")->LocalScale().x, 1, 0.01f) << "also while the game is paused";
  Time::SetScale(1);
  whole->GetInChildren<ParentalGate>()->Close();
  // Close has made Whole inactive, so the search must include inactive objects. With the gate
  // switched off, asking reports "right" at once and shows nothing.
  whole->GetInChildren<ParentalGate>(true)->parentalGateOn = false;
  Ask();
  EXPECT_EQ(told, (Lines{"closed", "right"}));
  EXPECT_FALSE(whole->IsActive());
}

// Answers run from 2 to 16, which makes 15 different numbers. Of 17 keys two must therefore stay
// hidden, and the shortage is reported as one problem.
TEST_F(Gate, ThereAreOnlySoManySums) {
  Open(17);
  Ask();
  EXPECT_EQ(Keys().size(), 15u);
  EXPECT_EQ(problems.size(), 1u);
}

// --- links --------------------------------------------------------------------------------------

NAMED_ENUM(Pet, Dog = 0, Cat = 1)

class ShopLinks : public DeepLinkController {
 public:
  // The names in a route stand in the order of the method's parameters, and values are matched to
  // them by name. Slashes around a route make no difference: "open/" here, "/open/" in the table
  // and "/open" in a link all meet.
  ShopLinks() : DeepLinkController("pets", "shop") {
    Route("open/", &ShopLinks::Open, {"count", "name", "pet"});
    Route("buy", &ShopLinks::Buy, {"ids", "half"});
    Route("fail", &ShopLinks::Fail, {});
  }
  // A value that is missing or unreadable arrives as the zero of its type, so a bare "open" gives
  // count 0, an empty name and Dog.
  void Open(int count, const std::string& name, Pet pet) { told.push_back(Format("{0} {1} {2}", count, name, EnumName(pet))); }
  void Buy(const std::vector<int>& ids, double half) {
    std::string all;
    for (const int id : ids) all += std::to_string(id) + " ";
    told.push_back(all + NumberText(half));
  }
  void Fail() { throw std::runtime_error("expected by the test"); }
  // Static, because the scene creates the component and the tests need the lines without holding a
  // pointer to it. It keeps its content between tests and has to be cleared.
  static inline Lines told;
};
REGISTER_COMPONENT(ShopLinks);

using Links = World;
// A link runs an operation only if the table for this platform has an enabled entry for it and a
// controller offers the route. The ios entry and the disabled one are there to be passed over.
TEST_F(Links, GoToTheOperationThatTheyName) {
  Write("tables/DeepLinkConfigObject/links.json", R"({ "platform_deep_link_data": [
      { "enabled": true, "platform": "android", "deep_links": [
          { "enabled": true, "scheme": "pets", "authority": "shop", "route": "/open/" }, { "enabled": true, "scheme": "pets", "authority": "shop", "route": "buy" },
          { "enabled": true, "scheme": "pets", "authority": "shop", "route": "fail" }, { "enabled": false, "scheme": "pets", "authority": "shop", "route": "off" } ] },
      { "enabled": true, "platform": "ios", "deep_links": [ { "enabled": true, "scheme": "pets", "authority": "shop", "route": "other" } ] } ] })");
  Write("scenes/s.json", R"({ "objects": [ { "name": "Shop", "components": { "ShopLinks": {} } },
      { "name": "Links", "components": { "DeepLinkingManager": { "deep_link_config": "links", "controllers": ["Shop"] } } },
      { "name": "Last", "components": { "DeepLinkManager": {} } } ] })");
  // A link that opened the game is set before Start and handled during it. Scheme and authority
  // match in any case. The two blanks in the expected "1  Dog" enclose the empty name.
  engine::Links::openedWith = "PETS://Shop/open?count=1";
  ShopLinks::told.clear();
  Start("s");
  engine::Links::openedWith.clear();
  EXPECT_EQ(ShopLinks::told, Lines{"1  Dog"});
  // The rows show how a query is read. What follows # is no part of it, so count stays 0. An enum
  // may be given by name or by number, pet=1 being Cat. Unknown and empty names are skipped, lists
  // are split at semicolons, and 99999999999 does not fit an int and becomes 0 instead of being
  // cut down. A name given twice stops the whole call.
  const std::pair<const char*, Lines> cases[] = {
      {"pets://shop/open/?count=3&name=Max%20Ruby&pet=Cat", {"3 Max Ruby Cat"}},
      {"pets://shop/open?name=Ruby#count=2", {"0 Ruby Dog"}},
      {"pets://shop/open?count=many&pet=1&count2=&=&&x", {"0  Cat"}},
      {"pets://shop/buy?ids=1;2;3&half=0.5", {"1 2 3 0.5"}},
      {"pets://shop/open?count=1&count=2", {}},  // which of the two?
      {"pets://shop/open?count=99999999999", {"0  Dog"}},
      {"pets://shop/fail", {}},
      {"pets://other/open", {}},
      {"pets://shop/off", {}},
      {"pets://shop/", {}},
      {"shop/open", {}},
      {"", {}},
  };
  for (const auto& [link, expected] : cases) {
    ShopLinks::told.clear();
    // An operation that throws must not let the exception out of here; the rows after "fail" rely
    // on it. The last link is kept as it came, even if it led nowhere.
    engine::Links::onLink(link);
    EXPECT_EQ(ShopLinks::told, expected) << link;
    EXPECT_EQ(DeepLinkManager::Instance->deeplinkURL, link);
  }
  // Registering the same controller again must not make one link run its operation twice, and a
  // null controller is ignored.
  DeepLinkingManager::instance->RegisterController(Scenes::Active().Get<ShopLinks>());  // a second time
  DeepLinkingManager::instance->RegisterController(nullptr);
  ShopLinks::told.clear();
  engine::Links::onLink("pets://shop/open");
  EXPECT_EQ(ShopLinks::told.size(), 1u);
}

// --- pages --------------------------------------------------------------------------------------

class Pages : public InterfaceTest {
 protected:
  Pages() {
    using Browser = Quillon::IABrowser::QuillInAppBrowser;
    // Writes each call to the browser bridge as one line, the method followed by its texts and
    // whole numbers; values of other types are left out. setDelegate is skipped, so that the
    // expected lines hold only what a page or view causes.
    Native::SetRecorder([this](std::string_view name, std::string_view method, const std::vector<NativeValue>& with) {
      if (name != Browser::ANDROID_BRIDGE_CLASS || method == "setDelegate") return;
      std::string line(method);
      for (const NativeValue& value : with) {
        if (const auto* text = std::get_if<std::string>(&value)) line += " " + *text;
        if (const auto* number = std::get_if<long long>(&value)) line += " " + std::to_string(*number);
      }
      calls.push_back(line);
    });
    Browser::BrowserFinishedLoadingEvent.Add(life, [this](const std::string&) { told.push_back("loaded"); });
    Browser::BrowserFinishedLoadingWithErrorEvent.Add(life, [this](const std::string&, const std::string&) { told.push_back("refused"); });
    Browser::BrowserClosedEvent.Add(life, [this] { told.push_back("closed"); });
  }
  // The recorder holds a pointer to this object, so it must be gone before the members are.
  ~Pages() override { Native::SetRecorder({}); }
  Lines calls, told;
  Tracked life;
};

// A refused address still reports "closed" after its error, so a caller can rely on that event in
// both cases.
TEST_F(Pages, OnlyWebAddressesAndShippedPagesOpen) {
  using Browser = Quillon::IABrowser::QuillInAppBrowser;
  Write("PrivacyPolicy/Page.html", "<p>");
  // Lies where the address with ".." would lead, so that row is refused for its path and not
  // because the file is missing.
  Files::Write(folder / "secret.html", "x");
  const std::pair<const char*, const char*> cases[] = {
      {"https://example.org/a?b=c", "loaded"},
      {"http://127.0.0.1:1/x", "loaded"},
      {"javascript:alert(1)", "refused"},
      {"file:///etc/passwd", "refused"},
      {"https:/x y", "refused"},
      {"-help", "refused"},
      {"file:///android_asset/../secret.html", "refused"},
      {"file:///android_asset//etc/passwd", "refused"},
      {"file:///android_asset/PrivacyPolicy/Page.html", "loaded"},
  };
  for (const auto& [url, expected] : cases) {
    told.clear();
    Browser::OpenURL(url);
    // Nothing may be told inside OpenURL itself; the events arrive with the following frames.
    EXPECT_TRUE(told.empty());
    Frames();
    EXPECT_EQ(told, (Lines{expected, "closed"})) << url;
  }
  calls.clear();
  // The setting applies where the caller gives no options. The second call passes its own, so
  // there navigation keeps the default, false, even though the setting allows it.
  Quillon::AppConfig::settings.emplace().allow_webview_navigation = true;
  Browser::OpenLocalFile("PrivacyPolicy/Page.html");
  Browser::OpenURL("https://a.b", Quillon::IABrowser::DisplayOptions{.input_html_tags_enabled = true});
  EXPECT_EQ(calls,
            (Lines{R"(openURL file:///android_asset/PrivacyPolicy/Page.html {"navigation_enabled":true,"input_html_tags_enabled":false})",
                   R"(openURL https://a.b {"navigation_enabled":false,"input_html_tags_enabled":true})"}));
  // The settings are static and would otherwise remain set for the tests that follow.
  Quillon::AppConfig::settings.reset();
  Frames();
  Quillon::PrivacyPolicyController::Show();
  EXPECT_TRUE(Quillon::PrivacyPolicyController::state);
  Frames();
  EXPECT_FALSE(Quillon::PrivacyPolicyController::state) << "it can be opened again";
}

// The expected numbers are the distances left free around the rectangle. Taking 20 off the width
// around the same centre turns the last two from 0 into 10 each, while the unchanged height keeps
// the 100.
TEST_F(Pages, AViewFollowsItsRectangleAndThereIsOne) {
  using Quillon::IABrowser::UIWebView;
  Object& view = Element("view", {960, 490}, {1920, 980});
  view.Add<UIWebView>();
  Frames(2);
  EXPECT_EQ(calls, Lines{"showSubview 100 0 0 0"});
  Object& second = Element("second", {100, 100}, {10, 10});
  // Only one view can exist at a time: the second switches its own object off and leaves the first
  // alone.
  second.Add<UIWebView>();
  EXPECT_FALSE(second.IsActive());
  calls.clear();
  view.Rectangle()->SetSize({1900, 980});
  // Three frames but a single resize, since the bridge is called only when the rectangle has
  // changed.
  Frames(3);
  view.SetActive(false);
  EXPECT_EQ(calls, (Lines{"resizeSubview 100 0 10 10", "hideSubview"}));
}

// --- bundles ------------------------------------------------------------------------------------

using Bundles = World;
// A bundle is a zip archive below AssetBundles/CustomPlatform, opened into a folder of its own
// that lasts as long as the bundle object.
TEST_F(Bundles, AreShippedArchivesAndNothingElse) {
  using Quillon::AssetBundlesWrapper;
  Files::Write(folder / "made" / "a" / "names.txt", "Max");
  Files::Write(folder / "content" / "AssetBundles" / "CustomPlatform" / "damaged", "PK");
  ASSERT_TRUE(Zip::Pack(folder / "made", folder / "content" / "AssetBundles" / "CustomPlatform" / "pets"));
  // A proper archive two levels above the bundles. "../../secret" would reach it, so only the
  // check of the name can turn it down.
  ASSERT_TRUE(Zip::Pack(folder / "made", folder / "content" / "secret"));
  Start();
  std::filesystem::path opened;
  {
    // The inner block ends the life of the bundle, after which its folder must be gone from the
    // disk.
    const auto bundle = AssetBundlesWrapper::LoadAssetBundleSync("pets");
    ASSERT_TRUE(bundle);
    opened = bundle->Folder();
    EXPECT_EQ(bundle->Read("a/names.txt"), "Max");
    EXPECT_FALSE(bundle->Read("../../../etc/passwd"));
  }
  EXPECT_FALSE(std::filesystem::exists(opened));
  for (const char* name : {"../../secret", "damaged", "none", "", ".", "/etc/passwd"})
    EXPECT_FALSE(AssetBundlesWrapper::LoadAssetBundleSync(name)) << name;
  Tracked life;
  std::optional<bool> isThere;
  AssetBundlesWrapper::LoadAssetBundle(life, "pets", [&](const auto& bundle) { isThere = bundle != nullptr; });
  // The callback must not run inside the call. It needs the background work to finish and then a
  // frame to bring the result to the main thread.
  EXPECT_FALSE(isThere);
  Tasks::FinishAll();
  Frames();
  EXPECT_EQ(isThere, true);
}

}  // namespace
