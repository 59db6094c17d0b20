/*
 * Builds the content folder of a small program before each test and offers the waiting and packing
 * that tests of the club share. The constructor writes the scene, templates, record, banners and
 * packages, and a test may replace any of them before it calls Start(). After a start, Until() and
 * Settle() run frames until loading has come to an end, and Cached() shows which record was kept.
 */
#pragma once
// A program with the club in it, a small catalogue, and no network.

#include "kit/club/club_host.h"
#include "kit/club/data/subscription_data_config.h"
#include "kit/club/media/subscription_asset_loader.h"
#include "kit/club/media/subscription_assets.h"
#include "kit/club/subscription_root.h"
#include "kit/core/kit_settings.h"
#include "support/faulty_service.h"
#include "support/world.h"

namespace engine {

class ClubWorld : public World {
 protected:
  using Config = Quillon::Subscription::SubscriptionDataConfig;
  using Root = Quillon::Subscription::SubscriptionRoot;
  using Tab = Quillon::Subscription::ContentTabType;
  using Media = Quillon::Subscription::Assets::SubscriptionAssets;

  ClubWorld() {
    Write("scenes/first.json", R"({ "objects": [ { "name": "Kit", "components": { "Quillon": {} } },
        { "name": "Tools", "components": { "QuillTools": {} } }, { "name": "Club", "components": { "SubscriptionDataConfig": {} } } ] })");
    // The tabs are bare objects with a name, enough for the club to open them but without any
    // views. Tests that need the real screens replace this content.
    Write("templates/club/subscription-root.json", R"({ "name": "Club", "components": { "SubscriptionRoot": {} } })");
    Write("templates/club/tabs/GamesTab.json", R"({ "name": "Games" })");
    Write("templates/club/tabs/ProfileTab.json", R"({ "name": "Profile" })");
    Write("app_config.android", R"({"info":{"country":"LV"},"settings":{}})");
    Write("subscription_games_data.json", Record("1.0"));
    // Makes 2 * 3 * 2 = 12 banners with names such as phone_top_guest.png.
    for (const char* screen : {"phone", "tablet"})
      for (const char* banner : {"top", "middle", "benefits"})
        for (const char* visitor : {"guest", "member"})
          Write(std::string("club/banners/") + screen + "_" + banner + "_" + visitor + ".png", kPicture);
    Package("games.zip", {{"config.json", kCatalogue}, {"icon.png", kPicture}});
    Package("screenshots/2.zip", {{"shot-1.png", kPicture}, {"shot-2.png", kPicture}});
    UseHost("");
  }

  // The text in more is pasted in just before the closing brace, so it has to be empty or begin
  // with a comma.
  static std::string Record(const std::string& version, const std::string& more = "") {
    return R"({"version":")" + version + R"(","app_info":{"active":true,"android":true,"bundle":"com.quillon.pets.free","rew":true},
               "settings":{"firebase_tracking_config":"{}"})" +
           more + "}";
  }
  // Packs the given files into an archive below content/club. The working folder is removed
  // afterwards, or the next archive would also contain these files.
  void Package(const std::string& name, const std::map<std::string, std::string>& files) {
    for (const auto& [file, text] : files) Files::Write(folder / "package" / file, text);
    std::filesystem::create_directories((folder / "content/club" / name).parent_path());
    Zip::Pack(folder / "package", folder / "content/club" / name);
    std::filesystem::remove_all(folder / "package");
  }
  void UseHost(const std::string& url) { Quillon::KitSettings::Set({.bundle_id = "com.quillon.pets.free", .club_url = url}); }

  // Whatever is on its way has arrived or failed.
  bool Until(const std::function<bool()>& condition) {
    // Stops after 3000 rounds so that a condition that never holds fails the test instead of
    // hanging it. The short sleep gives other threads time to work. The condition is called once
    // more at the end, so it must bear being asked repeatedly.
    for (int i = 0; i < 3000 && !condition(); ++i) Frames(), usleep(500);
    return condition();
  }
  bool Settle() {
    // Holds after a failed load too, because isLoaded is also set when the shipped record is used.
    // Tests therefore check the outcome separately.
    return Until([] { return Config::isLoaded && !Config::isCurrentlyLoading && !Awaiting::IsAnybody(); });
  }
  static bool AreAllTabsReady() { return Root::TabReady(Tab::Profile) && Root::TabReady(Tab::Games) && Root::TabReady(Tab::QuillClub); }
  // Background tasks may still be writing the record, so they are finished before it is read. A
  // missing file gives an empty string.
  std::string Cached() { return Tasks::FinishAll(), Files::Read(folder / "data/games_data.json").value_or(""); }

  static inline const std::string kPicture = "\x89PNG\r\n\x1a\n";  // as far as anybody looks
  // Game 1 has the bundle id of this program and must not be listed, Hats names a picture that
  // isn't packed, and Pet Show is the only one in the full list of top games. The tests count on
  // each of these.
  static constexpr const char* kCatalogue = R"({"apps":[
      {"id":1,"title":"Pets","bundle_id":"com.quillon.pets.free"},
      {"id":2,"title":"Pet Shop","subtitle":"Buy a hat","large_icon":"icon.png","similar_games":[1,3]},
      {"id":3,"title":"Hats","subtitle":"For every pet","large_icon":"icon.png","new_content_image":"missing.png"},
      {"id":4,"title":"Pet Show"}],
    "top_games_short":[2,1,3],"top_games_full":[4],"new_content":[3],"all_quillclub_games_short":[1,2,3]})";
};

}  // namespace engine
