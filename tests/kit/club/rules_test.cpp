// The club's small rules: versions, addresses, passwords, events, texts and the search.

#include "kit/club/data/subscription_data_config.h"
#include "kit/club/media/games_tab_assets.h"
#include "kit/club/media/subscription_assets.h"
#include "kit/club/subscription_utils.h"
#include "kit/club/texts/subscription_localization.h"
#include "support/world.h"

using namespace Quillon::Subscription;
using namespace Quillon::Subscription::Assets;

namespace {

// Checks small rules for parsing and filtering by calling them directly on literals, with no scene
// or server. Tables hold accepted and malformed input side by side, and the loops print the input
// that failed. Only the event rules carry state from call to call, so the order of their checks
// matters.
TEST(ClubVersion, PartsCountOneByOne) {
  const char* ascending[] = {"", "1.2", "1.2.0", "1.2.1", "1.9", "1.10", "2.0.0.1", "2.1"};
  // Comparing neighbours is enough for an ordered list. Parts compare as numbers, so 1.9 comes
  // before 1.10, and a missing part sorts below a zero: 1.2 before 1.2.0.
  for (std::size_t i = 1; i < std::size(ascending); ++i)
    EXPECT_LT(DataVersion::FromText(ascending[i - 1]), DataVersion::FromText(ascending[i])) << ascending[i];
  // One bad part voids the whole version; nothing is kept of the good ones. Two to four parts are
  // accepted.
  for (const char* none : {"1", "1.x", "1.-2", "1..2", "1.2.3.4.5", "99999999999.1"})
    EXPECT_TRUE(DataVersion::FromText(none).parts.empty()) << none;
}

TEST(ClubRules, EMailAddresses) {
  for (const char* good : {"a@b.cd", "first.last@my-home.example.org", "a@[127.0.0.1]", "\"anna b\"@b.cd", "ö+x@b.cd"})
    EXPECT_TRUE(SubscriptionUtils::IsEmailValid(good)) << good;
  for (const char* bad : {"", "a", "@b.cd", "a@", "a..b@c.de", ".a@c.de", "a@b", "a@b.c", "a@b..cd", "a b@c.de", "a\u00a0b@c.de",
                          "a@b@c.de", "a@[1.2.3]", "a@[1.2.3.4567]", "a@b.c1", "a@b.cd\n"})
    EXPECT_FALSE(SubscriptionUtils::IsEmailValid(bad)) << bad;
  EXPECT_TRUE(SubscriptionUtils::IsEmailValid(std::string(1000000, 'a') + "@b.cd")) << "and no stack is exhausted";
}

TEST(ClubRules, FileNamesHoldTheirVersion) {
  // The number counts only at the end of the name, before any extension: a_1b_7 gives 7. No
  // number, or one too large for an int, gives -1.
  const std::pair<const char*, int> versions[] = {
      {"games_12.zip", 12}, {"top_banner_3.png", 3}, {"intro.mp4", -1}, {"a_1b_7", 7}, {"a_99999999999", -1}};
  for (const auto& [name, version] : versions) EXPECT_EQ(SubscriptionAssets::GetFileVersion(name), version) << name;
  EXPECT_EQ(SubscriptionAssets::GetFileNameWithoutVersion("top_banner_3.png"), "top_banner_.png");
  // The query must go before the last slash is looked for, or the name would be "y".
  EXPECT_EQ(SubscriptionAssets::GetFileNameFromLink("https://a.b/media/games%201.zip?x=/y"), "games 1.zip");
  for (const char* evil : {"/media/..", "/media/%2e%2e", "/media/a%2f..%2f..", "/media/"})
    EXPECT_EQ(SubscriptionAssets::GetFileNameFromLink(evil), "") << evil;
}

TEST(ClubRules, EventsPassAsOftenAsTheirRulesSay) {
  // The rule with false is passed over, so "a" may go twice in all and "x" once. The refused
  // second "x" uses up nothing, which leaves room for one more "a".
  Analytics::SubscriptionEventsConfig rules{{{"a", 5, false, {}}, {"a", 2, true, {{"x", 1, true}}}, {"off", 0, true, {}}}};
  EXPECT_TRUE(rules.CanSendEvent("a", "x"));
  EXPECT_FALSE(rules.CanSendEvent("a", "x"));
  EXPECT_TRUE(rules.CanSendEvent("a", ""));
  EXPECT_FALSE(rules.CanSendEvent("a", ""));
  EXPECT_FALSE(rules.CanSendEvent("off", ""));
  EXPECT_FALSE(rules.CanSendEvent("unknown", ""));
}

TEST(ClubTexts, EscapesAndColours) {
  using namespace Localization;
  // An unknown escape loses its backslash, while a lone one at the end stays.
  EXPECT_EQ(WithoutEscapes(R"(a\nb\\n\u00e9\x41\q\)"), "a\nb\\n\u00e9Aq\\");
  EXPECT_EQ(ReadHtmlColor("#f80"), engine::Color::FromHex("#ff8800"));
  EXPECT_EQ(ReadHtmlColor("#ff880080"), engine::Color::FromHex("#ff880080"));
  EXPECT_TRUE(ReadHtmlColor("Red"));
  for (const char* none : {"", "#", "#12345", "#ggg", "reddish"}) EXPECT_FALSE(ReadHtmlColor(none)) << none;
}

}  // namespace
