/*
 * Checks how files, preferences, archives, ciphers and JSON records are written and read back, and
 * that bad input is refused. FilesTest points the shared folders of Files into a temporary one for
 * each test and resets them afterwards. The tests of ciphers and JSON work in memory and need no
 * folder.
 */
#include <gtest/gtest.h>
#include <sys/stat.h>
#include <zip.h>

#include <fstream>

#include "engine/engine.h"

namespace engine {
namespace {
namespace fs = std::filesystem;

class FilesTest : public testing::Test {
 protected:
  void SetUp() override {
    folder = fs::temp_directory_path() / ("pets-files-" + std::to_string(getpid()));
    fs::remove_all(folder);
    Files::SetFolders(folder / "saves", folder / "shipped");
  }
  void TearDown() override {
    // The folders are shared by the whole process, so a later test would otherwise write into this
    // one's.
    Files::SetFolders({}, {});
    fs::remove_all(folder);
  }
  fs::path folder;
};

TEST_F(FilesTest, AFileIsReplacedWholeOrNotAtAll) {
  const fs::path file = Files::Persistent() / "a" / "b.txt";
  EXPECT_FALSE(Files::Read(file));
  ASSERT_TRUE(Files::Write(file, "one"));
  const std::ifstream reader(file);  // whoever has the old file open keeps the old text
  // The length is given because a plain literal would end at the zero byte, and the file has to
  // keep all four bytes.
  ASSERT_TRUE(Files::Write(file, std::string("t\0wo", 4)));
  std::stringstream old;
  old << reader.rdbuf();
  EXPECT_EQ(old.str(), "one");
  EXPECT_EQ(Files::Read(file), std::string("t\0wo", 4));
  EXPECT_EQ(std::distance(fs::directory_iterator(file.parent_path()), {}), 1) << "nothing is left aside";
  Log::SetQuiet(true);
  // The parent of this path is a file, so no folder can be made there. The log is quiet because
  // the failure is wanted.
  EXPECT_FALSE(Files::Write(file / "below-a-file", "x"));
  Log::SetQuiet(false);
  EXPECT_FALSE(Files::Read(file.parent_path())) << "a folder is no text";
}

TEST_F(FilesTest, PreferencesStayApartFromSavesAndKeepTheirKinds) {
  Preferences::Set("volume", 0.1f);
  Preferences::Set("count", 3);
  Preferences::Set("name", std::string("Bällchen \"x\""));
  // Preferences go with the folder of saves: under another one there is no count.
  Files::SetFolders(folder / "other", {});
  EXPECT_FALSE(Preferences::Has("count"));
  // The saves are deleted and the same path is set again. The values must still be there, so they
  // can't lie inside that folder.
  fs::remove_all(folder / "saves");
  Files::SetFolders(folder / "saves", {});
  EXPECT_EQ(Preferences::GetFloat("volume"), 0.1f);
  EXPECT_EQ(Preferences::GetInt("count"), 3);
  EXPECT_EQ(Preferences::GetText("name"), "Bällchen \"x\"");
  EXPECT_EQ(Preferences::GetInt("name", 7), 7) << "a value of another kind counts as missing";
  Preferences::DeleteAll();
  EXPECT_FALSE(Preferences::Has("count"));
}

TEST_F(FilesTest, ArchivesComeBackAsTheyWere) {
  Files::Write(folder / "in" / "deep" / "er.txt", "text");
  // An empty file has to come back as present and empty, not as missing.
  Files::Write(folder / "in" / "empty", "");
  ASSERT_TRUE(Zip::Pack(folder / "in", folder / "a.zip"));
  ASSERT_TRUE(Zip::Unpack(folder / "a.zip", folder / "out"));
  EXPECT_EQ(Files::Read(folder / "out" / "deep" / "er.txt"), "text");
  EXPECT_EQ(Files::Read(folder / "out" / "empty"), "");
}

TEST_F(FilesTest, HostileArchivesAreRefused) {
  // Builds an archive with a single entry directly with libzip, tries to unpack it with a limit of
  // 1000 bytes and returns the reason for the refusal.
  const auto refusal = [&](const std::string& name, const std::string& content, zip_uint32_t mode) {
    const std::string archive = (folder / "bad.zip").string();
    fs::create_directories(folder);
    zip_t* zip = zip_open(archive.c_str(), ZIP_CREATE | ZIP_TRUNCATE, nullptr);
    // The source only points at the content, which must therefore live until zip_close writes the
    // archive.
    const auto index = zip_file_add(zip, name.c_str(), zip_source_buffer(zip, content.data(), content.size(), 0), 0);
    // Unix keeps the kind of file and its rights in the upper 16 bits of these attributes; that is
    // how an entry becomes a link.
    zip_file_set_external_attributes(zip, static_cast<zip_uint64_t>(index), 0, ZIP_OPSYS_UNIX, mode << 16);
    zip_close(zip);
    std::string problem;
    Log::SetQuiet(true);
    // Unpacks two folders deep, so that "../up.txt" would land in out, still inside the test's
    // folder, where the last check looks for it.
    EXPECT_FALSE(Zip::Unpack(archive, folder / "out" / "here", 1000, &problem)) << name;
    Log::SetQuiet(false);
    return problem;
  };
  EXPECT_EQ(refusal("../up.txt", "x", S_IFREG | 0644), "../up.txt: leaves the folder");
  EXPECT_EQ(refusal("/tmp/pets-up.txt", "x", S_IFREG | 0644), "/tmp/pets-up.txt: leaves the folder");
  EXPECT_EQ(refusal("link", "/etc", S_IFLNK | 0777), "link: is a link");
  EXPECT_EQ(refusal("bomb", std::string(100000, 'a'), S_IFREG | 0644), "bomb: too large");
  EXPECT_FALSE(fs::exists(folder / "out" / "up.txt"));
}

TEST(Crypto, TextsAreEncryptedAsOthersDo) {
  const Bytes salt = {'s', 'a', 'l', 't'};
  // Fixed answers show that other programs get the same result; a round trip alone would also pass
  // with a mistake made in both directions.
  EXPECT_EQ(ToHex(Pbkdf2("password", salt, 4096, 20)), "4b26e5f19ecd8cad1b1bff6b7839d8b12183b633");
  EXPECT_EQ(ToHex(Sha512("abc")).substr(0, 32), "ddaf35a193617abacc417349ae204131");
  const Bytes key(32, 1), iv(16, 2);
  // The empty text and the one of exactly 16 bytes, the block size of AES, are the edges of
  // padding; the last has letters of several bytes.
  for (const std::string& text : {std::string(), std::string("16 bytes of text"), std::string("Bärli 🐻")})
    EXPECT_EQ(AesDecrypt(AesEncrypt(text, key, iv), key, iv), text);
  EXPECT_FALSE(AesDecrypt(Bytes(15), key, iv));
  EXPECT_FALSE(AesDecrypt(AesEncrypt("x", key, iv), Bytes(32, 9), iv));
  for (const char* text : {"", "YQ==", "YWI=", "YWJj"}) EXPECT_EQ(ToBase64(FromBase64(text).value()), text);
  // In turn: padding left out, too much of it, a foreign character, and a last group that is too
  // short.
  for (const char* bad : {"YQ", "Y===", "Y*==", "YWJjYQ"}) EXPECT_FALSE(FromBase64(bad)) << bad;
  EXPECT_NE(StrongRandom(16), StrongRandom(16));
}

// The order in FIELDS is the order in the text, and the alias lets an old "kilos" fill weight.
struct Pup {
  std::string name = "Rex";
  float weight = 0.1f;
  std::vector<int> toys;
  std::optional<int> age;
  FIELDS(name, weight, toys, age)
  FIELD_ALIASES({"kilos", "weight"})
};
TEST(Json, RecordsKeepTheirOrderAndTheirDefaults) {
  // The float is written as 0.1, not with the digits of its nearest double, and an empty optional
  // becomes null.
  EXPECT_EQ(ToJsonText(Pup{}), R"({"name":"Rex","weight":0.1,"toys":[],"age":null})");
  Pup pup;
  // Comments, unknown fields and blanks at the end are accepted, and a field that is missing, like
  // the name, keeps its value.
  ASSERT_TRUE(FromJsonText("{ /* heavier */ \"kilos\": 2.5, \"toys\": [1, 2], \"unknown\": {} }  ", pup));
  EXPECT_EQ(pup.name, "Rex");
  EXPECT_EQ(pup.weight, 2.5f);
  EXPECT_EQ(pup.toys, (std::vector{1, 2}));
  EXPECT_FALSE(FromJsonText("{\"name\": ", pup));
  std::string problem;
  EXPECT_TRUE(ParseJson("{\n  broken\n}", &problem).is_discarded());
  EXPECT_NE(problem.find("line 2"), problem.npos) << problem;
}

}  // namespace
}  // namespace engine
