// The club: its record, its media and its pages. What it gives away was made by the build and stands in the content folder: the record
// (subscription_games_data.json, the one that is also shipped), the texts, and below club/ the packages, banners and pages. A media file's
// name holds a version, the time when it was last written, so that whoever has an older one fetches it.

#include <algorithm>
#include <chrono>
#include <map>

#include "engine/base/files.h"
#include "engine/base/json.h"
#include "service/routes.h"

namespace service {
namespace {

using engine::Json;
namespace fs = std::filesystem;

// A file that can't be read gives the same "" as an empty one, and Give makes a 404 of it.
std::string ReadAll(const fs::path& file) { return engine::Files::Read(file).value_or(""); }

// Seconds since 2020.
int VersionOf(const fs::path& file) {
  // A file written at midnight UTC on 2 January 2020 has version 86400. Counting from 2020 and not
  // from 1970 keeps the number within a 32-bit int until 2088.
  constexpr std::chrono::sys_seconds kStart = std::chrono::sys_days(std::chrono::year(2020) / 1 / 1);
  const auto written = std::chrono::file_clock::to_sys(fs::last_write_time(file));
  return static_cast<int>(std::chrono::duration_cast<std::chrono::seconds>(written - kStart).count());
}

// The constructor works out the record and the names of the offered files once; requests then only
// read them. The contents are read from the disk for each request, but the versions stay those of
// the start, so a file replaced meanwhile goes out under its old name until the service starts
// again.
class Club {
 public:
  explicit Club(const fs::path& content) : content_(content), media_(content / "club") {
    record_ = engine::ParseJson(ReadAll(content / "subscription_games_data.json"));
    const Json texts = engine::ParseJson(ReadAll(content / "tables/SubscriptionLocalizationSettings/texts.json"));
    // Without a record nothing is offered: Record gives "" and WhereIs says no, while the pages
    // and the policy are still read from the folder.
    if (!record_.is_object()) return;
    if (texts.is_object()) record_["translations"] = texts.value("default_translations", Json::object());
    // Offer asks for the time of writing, which throws for a missing file, so it is called only
    // for one that is there.
    if (fs::exists(media_ / "games.zip")) record_["media_files"]["app_assets"] = Offer("games.zip");
    AddScreenshots();
    AddBanners();
  }

  std::string Record() const { return record_.is_object() ? record_.dump() : ""; }
  // By the name in a link; "" for what isn't offered.
  std::string Media(const std::string& name) const {
    // The name is only looked up among the offered ones and never made into a path, so a link
    // reaches no other file.
    const auto file = offered_.find(name);
    return file == offered_.end() ? "" : ReadAll(file->second);
  }
  // Takes a package as AddScreenshots lists it in the record, without prefix and ending:
  // "abc_1234" is looked up as "screenshots_abc_1234.zip".
  Json WhereIs(const std::string& screenshots) const {
    const std::string name = "screenshots_" + screenshots + ".zip";
    if (!offered_.contains(name)) return {{"success", false}, {"url", ""}, {"duration", 0}};
    return {{"success", true}, {"url", "/media/" + name}, {"duration", 600}};
  }
  std::string Page(const std::string& name) const { return ReadAll(media_ / name); }
  std::string Policy() const { return ReadAll(content_ / "PrivacyPolicy/PrivacyPolicyNoWifi.html"); }  // the game shows the same one

 private:
  // "banners/phone_top_guest.png" is offered as "/media/phone_top_guest_1234.png".
  std::string Offer(const fs::path& file) {
    // The folder is not part of the name, so files from different folders need different stems, or
    // the later one could take the earlier one's place.
    const std::string name = file.stem().string() + "_" + std::to_string(VersionOf(media_ / file)) + file.extension().string();
    offered_[name] = media_ / file;
    return "/media/" + name;
  }
  void AddScreenshots() {
    record_["R2_url_endpoint"] = "/api/v2/download";
    record_["screenshot_files"] = Json::array();
    std::error_code missing;
    // With the error code a missing folder throws nothing and gives an empty loop, so the record
    // then holds an empty list.
    for (const auto& entry : fs::directory_iterator(media_ / "screenshots", missing)) {
      if (entry.path().extension() != ".zip") continue;
      const std::string package = entry.path().stem().string() + "_" + std::to_string(VersionOf(entry.path()));
      // The link gets the prefix "screenshots_", which the file on the disk doesn't have; WhereIs
      // adds the same one, so both must stay alike.
      offered_["screenshots_" + package + ".zip"] = entry.path();
      record_["screenshot_files"].push_back(package);
    }
  }
  // Upright there is room for the large ones, also on phones.
  void AddBanners() {
    if (!fs::exists(media_ / "banners")) return;
    // First the record's key, then the word in the file names.
    const std::pair<const char*, const char*> places[] = {{"top_banner", "top"}, {"mid_banner", "middle"}, {"benefits_banner", "benefits"}};
    for (const auto& [place, banner] : places) {
      // For "phone" and "top" the guest's file is banners/phone_top_guest.png, and the member's is
      // phone_top_member.mp4 if there is one, else phone_top_member.png. Once the banners folder
      // exists all the pictures named here must be in it, since Offer throws for a missing one.
      const auto asset = [&, banner = std::string(banner)](const std::string& screen) {
        const std::string file = "banners/" + screen + "_" + banner;
        const bool isFilm = fs::exists(media_ / (file + "_member.mp4"));
        return Json{{"default_asset", Offer(file + "_guest.png")},
                    {"default_type", "image"},
                    {"default_url", ""},
                    {"subscribed_asset", Offer(file + (isFilm ? "_member.mp4" : "_member.png"))},
                    {"subscribed_type", isFilm ? "video" : "image"},
                    {"subscribed_url", ""}};
      };
      record_["quillclub_main_page"]["landscape"][place] = {{"mobile", asset("phone")}, {"tablet", asset("tablet")}};
      record_["quillclub_main_page"]["portrait"][place] = {{"mobile", asset("tablet")}, {"tablet", asset("tablet")}};
    }
  }

  fs::path content_, media_;
  Json record_;
  // From the name in a link, version included, to the file on the disk.
  std::map<std::string, fs::path> offered_;
};

void Give(httplib::Response& answer, const std::string& content, const char* type) {
  if (content.empty()) answer.status = 404;
  answer.set_content(content, type);
}
const char* TypeOf(const std::string& name) {
  return name.ends_with(".png")   ? "image/png"
         : name.ends_with(".mp4") ? "video/mp4"
         : name.ends_with(".css") ? "text/css"
         : name.ends_with(".zip") ? "application/zip"
                                  : "text/html";
}

const bool clubAdded = Routes::Add([](httplib::Server& server, const Place& place) {
  if (place.content.empty()) return;
  // It is const because the server may answer several requests at once, and they share it without
  // a lock.
  const auto club = std::make_shared<const Club>(place.content);
  server.Get("/api/v2/get_data",
             [club](const httplib::Request&, httplib::Response& answer) { Give(answer, club->Record(), "application/json"); });
  server.Get("/api/v2/download", [club](const httplib::Request& request, httplib::Response& answer) {
    // The answer is JSON even for an unknown package, so it is never empty and never a 404; the
    // reader has to look at "success".
    Give(answer, club->WhereIs(request.get_param_value("file")).dump(), "application/json");
  });
  // Before the ending only letters, digits and underscores match, so a file whose name has a
  // hyphen or another dot can't be fetched, even if it is offered.
  server.Get("/media/([A-Za-z0-9_]+\\.(zip|png|mp4))", [club](const httplib::Request& request, httplib::Response& answer) {
    const std::string name = request.matches[1];
    Give(answer, club->Media(name), TypeOf(name));
  });
  // Neither a dot nor a slash matches, so the request can't lead out of the store folder. Pictures
  // have their own pattern below.
  server.Get("/store/([a-z-]+)", [club](const httplib::Request& request, httplib::Response& answer) {
    Give(answer, club->Page("store/" + request.matches[1].str() + ".html"), "text/html");
  });
  server.Get("/store/([a-z-]+\\.png)", [club](const httplib::Request& request, httplib::Response& answer) {
    Give(answer, club->Page("store/" + request.matches[1].str()), "image/png");
  });
  server.Get("/privacy_policy/embeded",
             [club](const httplib::Request&, httplib::Response& answer) { Give(answer, club->Policy(), "text/html"); });
  for (const auto& [path, page] : {std::pair("/terms/embeded", "pages/terms.html"),
                                   {"/terms", "pages/terms.html"},
                                   {"/page.css", "pages/page.css"}})
    server.Get(path, [club, page = std::string(page)](const httplib::Request&, httplib::Response& answer) {
      Give(answer, club->Page(page), TypeOf(page));
    });
});

}  // namespace
}  // namespace service
