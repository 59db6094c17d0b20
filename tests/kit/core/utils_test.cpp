/*
 * Checks the kit's small helpers one by one, from parsing and encryption to file tasks, switches
 * and self-tests. Tables of inputs and expected results drive the parsing tests, where what can't
 * be read has to give a default or -1. Tests on KitTest work with its folder or with a store
 * opened by Launch; the plain ones need neither. Some change the engine's global log and clock,
 * and set them back at their end for the tests that follow.
 */
#include "kit/core/aes.h"
#include "kit/core/file_wrapper.h"
#include "kit/core/indicators.h"
#include "kit/core/integration_test.h"
#include "kit/core/kit_fixture.h"
#include "kit/core/math_utils.h"
#include "kit/core/package_version.h"
#include "kit/core/sdk_debug.h"
#include "kit/core/system_utils.h"

using namespace Quillon;
using engine::DateTime;

TEST(KitUtils, VersionsBecomeCodes) {
  engine::Log::SetQuiet(true);
  // Parts count from the right in thousands: 1.2.3 is 1 * 1000000 + 2 * 1000 + 3, and a lone 7
  // stays 7. What is no number or doesn't fit an int gives -1; 99999.0.0 would be 99999000000.
  const std::pair<const char*, int> cases[] = {{"1.2.3", 1002003}, {"2.0.154", 2000154}, {"7", 7},           {"1.x", -1},
                                               {"", -1},           {"99999.0.0", -1},    {"3000000000", -1}, {"2147483647", 2147483647}};
  for (auto [text, code] : cases) EXPECT_EQ(SystemUtils::ConvertVersionStringToCode(text), code) << text;
  EXPECT_EQ(SystemUtils::ConvertVersionCodeToString(1002003), "1_2_3");
  engine::Log::SetQuiet(false);
}

TEST(KitUtils, DatesAreUnderstoodHoweverTheyAreWritten) {
  engine::Log::SetQuiet(true);
  setenv("TZ", "UTC", 1);
  // The clock stands at noon on 4 June 2024, as the limit for dates ahead is reckoned from it.
  engine::Time::SetWallClock([] { return DateTime{2024, 6, 4, 12}.Seconds(); });
  const DateTime none{2000, 1, 1};
  // Slashes mean month first unless that can't be, as in 25/12; points mean day first. A date over
  // a week ahead gets day and month swapped: 2024-12-05 becomes 12 May, while 2024-12-25 has no
  // month 25 and gives the default.
  const std::pair<const char*, DateTime> cases[] = {{"2024-06-03", {2024, 6, 3}},
                                                    {"2024-06-03T10:11:12.500Z", {2024, 6, 3, 10, 11, 12}},
                                                    {"3.6.2024 7:05", {2024, 6, 3, 7, 5}},
                                                    {"06/03/2024", {2024, 6, 3}},
                                                    {"25/12/2023", {2023, 12, 25}},
                                                    {"6/3/2024 12:15:00 AM", {2024, 6, 3, 0, 15}},
                                                    {"6/3/2024 3:15 PM", {2024, 6, 3, 15, 15}},
                                                    {"June 03, 2024", {2024, 6, 3}},
                                                    {"Mon, 03 Jun 2024 10:11:12 GMT", {2024, 6, 3, 10, 11, 12}},
                                                    {"3-Jun-2024", {2024, 6, 3}},
                                                    {"3 cats 2024", none},
                                                    {"2024-06-10", {2024, 6, 10}},  // less than 7 days ahead
                                                    {"2024-12-05", {2024, 5, 12}},  // day and month were swapped
                                                    {"2024-12-25", none},           // too far ahead, and can't be swapped
                                                    {"2024-02-30", none},
                                                    {"soon", none},
                                                    {"", none},
                                                    {"12:30", none},
                                                    {"1 cat 2 dogs 3", none}};
  for (auto& [text, date] : cases) EXPECT_EQ(SystemUtils::DateTimeParse(text, none), date) << text;
  EXPECT_EQ(SystemUtils::DateTimeParse("?"), (DateTime{2024, 6, 4, 12}));
  engine::Time::SetWallClock(nullptr);
  engine::Log::SetQuiet(false);
}

TEST(KitUtils, NumbersMayHaveACommaOrAPoint) {
  engine::Log::SetQuiet(true);
  // When both signs occur, the last one is the decimal sign, so 1.234,5 and 1,234.5 are the same
  // number. 1.2.3 fits neither way and gives the default.
  const std::pair<const char*, double> cases[] = {{"1.5", 1.5}, {"1,5", 1.5}, {"1.234,5", 1234.5}, {"1,234.5", 1234.5}, {"-2e3", -2000},
                                                  {"", 9},      {"x", 9},     {"1.2.3", 9}};
  for (auto [text, number] : cases) EXPECT_EQ(MathUtils::ParseDouble(text, 9), number) << text;
  // The C library's parsers take nan for a number; here it must give the default.
  EXPECT_EQ(MathUtils::ParseFloat("nan", 2), 2);
  engine::Log::SetQuiet(false);
}

TEST(KitUtils, EncryptedTextsSurviveATripThroughAnAddress) {
  const Cryptography::AES aes("password", "salt", "0123456789abcdef"), other("else", "salt", "0123456789abcdef");
  // The lengths cover nothing at all, exactly one AES block of 16 bytes, and many blocks with a
  // rest.
  for (const std::string& text : {std::string(), std::string("sixteen bytes..."), std::string("Žába 🐸"), std::string(500, '?')}) {
    std::string cipher = aes.Encrypt(text);
    // A plus in base64 turns into a space when an address is decoded, and Decrypt has to take it.
    EXPECT_EQ(aes.Decrypt(engine::Replace(cipher, "+", " ")), text);
    EXPECT_NE(other.Decrypt(cipher), text);
  }
  EXPECT_FALSE(aes.Decrypt("no base64!"));
}

TEST_F(KitTest, FilesOfOnePathAreWrittenInTheOrderAskedFor) {
  const auto file = folder / "notes.txt";
  std::vector<std::string> order;
  // Builds a callback that records its name with the code: first1 means that the call named first
  // got code 1.
  const auto note = [&](std::string what) {
    return [&order, what](FileTaskCode code) { order.push_back(what + std::to_string(int(code))); };
  };
  // Asked for before the file exists, so it must fail with code 2, whatever is written to the same
  // path after it.
  FileWrapper::ReadFileAsync(*this, file, [&](FileTaskCode code, const std::string& text) { note("read" + text)(code); });
  FileWrapper::WriteFileAsync(*this, file, "one", note("first"));
  FileWrapper::WriteFileAsync(*this, file, "two", note("second"));
  FileWrapper::AppendFileAsync(*this, file, "+", note("append"));
  FileWrapper::ReadFileAsync(*this, file, [&](FileTaskCode code, const std::string& text) { note(text)(code); });
  FileWrapper::WriteFileAsync(*this, "", "", note("nowhere"));
  engine::Tasks::FinishAll();
  // Callbacks of finished file work wait for the main thread, so the list is complete only after
  // this.
  engine::Tasks::DrainMainThread();
  EXPECT_EQ(order, (std::vector<std::string>{"nowhere2", "read2", "first1", "second1", "append1", "two+1"}));
}

TEST_F(KitTest, SwitchesTellOnlyOfChangesAndKeepThem) {
  using namespace Indicators;
  Launch();
  auto& vibration = IndicatorManager::GetController(IndicatorType::Vibration);
  auto& music = IndicatorManager::GetController(IndicatorType::Music);
  EXPECT_TRUE(vibration.Value() && !vibration.Enabled());
  EXPECT_TRUE(music.Value() && music.Enabled());
  std::vector<bool> told;
  music.OnValueChanged.Add(*this, [&](bool on) { told.push_back(on); });
  // The switch is on already, so nothing is told and no key is written.
  music.SetValue(true);
  EXPECT_FALSE(SavedData::HasKey("QuillIndicator_Music"));
  music.SetValue(false);
  EXPECT_EQ(told, std::vector<bool>{false});
  // The stored number is turned round: 1 means off, while a missing key left the music on.
  EXPECT_EQ(SavedData::GetInt("QuillIndicator_Music"), 1);
  EXPECT_THROW(IndicatorManager::GetController(static_cast<IndicatorType>(9)), std::out_of_range);
  music.SetValue(true);
}

TEST_F(KitTest, ServicesLogAndTestWithoutAConsole) {
  using Utils::Debug::SDKDebug;
  Launch();
  SDKDebug::Log(SDKDebug::ServiceName::Kidoz, "one");
  SDKDebug::Log(SDKDebug::ServiceName::QuillAds, "two");
  EXPECT_EQ(SDKDebug::Lines().front().message, "two");
  EXPECT_FALSE(SDKDebug::IsServiceInTestMode(SDKDebug::ServiceName::QuillAds));
  SavedData::SetInt("SDKDebugging_QuillAds_enabled", 1);
  EXPECT_TRUE(SDKDebug::IsServiceInTestMode(SDKDebug::ServiceName::QuillAds));
}

TEST(KitPackages, SayWhoTheyAre) {
  EXPECT_EQ(PackageVersions::All().at(0).ToString(), "Quillon Base: 2.0.154 June 04, 2024");
  EXPECT_EQ((PackageVersion{"QuillAdsPackage", "1"}.GetFormattedName()), "Quill Ads Package");
  EXPECT_EQ((PackageVersion{"x", "1"}.ToString()), "x: 1 ");
}

TEST(KitPackages, ASelfTestFailsWithItsWorstCheck) {
  // Replaces three checks with one result of each kind. The first line carries the worst, Failed,
  // and the Warning gets no line of its own.
  struct Half : IntegrationTest {
    Result CheckIfPackagesWereAdded() override { return Result::Warning; }
    Result CheckIfConfigsWereLoaded() override { return network_ids = {"7"}, Result::Succeeded; }
    Result CheckIfPackagesInitialised() override { return Result::Failed; }
  };
  IntegrationTest::Register<Half>("Half");
  std::vector<std::string> lines;
  // Nobody isn't registered, yet Make returns an object whose two lines report the failure.
  for (const char* name : {"Half", "Nobody"})
    for (const auto& line : IntegrationTest::Make(name)->TestIntegration())
      lines.push_back(engine::EnumName(line.result) + ": " + line.text);
  EXPECT_EQ(lines, (std::vector<std::string>{"Failed: ", "Succeeded: Scripting symbols were added",
                                             "Succeeded: Configs were loaded\nNetwork Ids:\n7", "Failed: Packages were not initialised",
                                             "Failed: Nobody", "Failed: Could not find test class"}));
}
