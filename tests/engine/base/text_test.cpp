#include <gtest/gtest.h>

#include <clocale>

#include "engine/engine.h"

namespace engine {
namespace {

TEST(Text, PatternsGiveTheSameTextOnEveryMachine) {
  std::setlocale(LC_ALL, "");  // whatever the machine speaks
  const std::pair<std::string, std::string> cases[] = {
      {Format("{0} and {1}", "a", "b"), "a and b"},
      {Format("{0:00}:{1:00}", 3, 125), "03:125"},
      {Format("{0:D2}|{1:D3}", -3, 7), "-03|007"},
      {Format("{0:F3}|{1:F1}|{2:F0}", 1.0005, 0.05, 2.5), "1.001|0.1|3"},
      {Format("{0:F2}", -0.001), "0.00"},
      {Format("{0:0.##}|{1:0.##}|{2:.##}|{3:0.00}", 1.5, 2.0, 0.25, 999.999), "1.5|2|.25|1000.00"},
      {Format("{0:0.0}%", 12.34f), "12.3%"},
      {Format("{0} {1} {2}", true, 0.1f, 1e21), "True 0.1 1e+21"},
      {Format("{{0}} {5} {x} {", 1), "{0} {5} {x} {"},
      {Format("{0:00}", kInfinity), "Infinity"},
  };
  for (auto& [made, expected] : cases) EXPECT_EQ(made, expected);
}

TEST(Text, UpperAndLowerCaseReachBeyondAscii) {
  EXPECT_EQ(ToLower("ÄÖ Žába ПЁС I"), "äö žába пёс i");
  EXPECT_EQ(ToUpper("straße é"), "STRAßE É");
  EXPECT_EQ(ToUpperFirst("élan"), "Élan");
  EXPECT_EQ(ToLower("\xFF\xC3"), "\xFF\xC3") << "damaged text stays as it is";
  EXPECT_TRUE(EqualsIgnoringCase("TRUE", "true"));
}

TEST(Text, NumbersAreReadWholeOrNotAtAll) {
  EXPECT_EQ(ParseWhole(" 42 "), 42);
  EXPECT_EQ(ParseWhole("+7"), 7);
  for (const char* bad : {"", " ", "4x", "4.0", "+-4", "99999999999999999999"}) EXPECT_FALSE(ParseWhole(bad)) << bad;
  EXPECT_EQ(ParseNumber("-1.5e3"), -1500);
  for (const char* bad : {"", "1,5", "1.5.2", "x"}) EXPECT_FALSE(ParseNumber(bad)) << bad;
}

TEST(Text, SplitKeepsEmptyPartsOnlyWhenAsked) {
  EXPECT_EQ(Split("a,,b,", ','), (std::vector<std::string>{"a", "", "b", ""}));
  EXPECT_EQ(Split("a,,b,", ',', false), (std::vector<std::string>{"a", "b"}));
  EXPECT_EQ(Split("", ','), std::vector<std::string>{""});
  EXPECT_EQ(Replace("aaa", "a", "aa"), "aaaaaa");
}

NAMED_ENUM(Place, Garden = -1, Kitchen, Attic = 0x10, Cellar)
TEST(Text, NamesOfEnumerationsFollowTheirDeclaredNumbers) {
  EXPECT_EQ(EnumEntries<Place>(), (EnumTable{{-1, "Garden"}, {0, "Kitchen"}, {16, "Attic"}, {17, "Cellar"}}));
  EXPECT_EQ(EnumName(static_cast<Place>(5)), "5");
  EXPECT_EQ(EnumFromName<Place>("Attic"), Place::Attic);
}

}  // namespace
}  // namespace engine
