// Analytics: says how events are to be reported, and keeps what is reported. What it knows stands in the data folder below "analytics":
//
//   config.json           the answer to /api/v1/config, as it is; without the file a rule that lets every event of the kit and the game pass
//   events.jsonl          every record that came, one a line
//   events-before.jsonl   those before them; what is older is gone, for anybody may send some

#include <chrono>
#include <fstream>
#include <mutex>
#include <sstream>

#include "engine/base/json.h"
#include "service/routes.h"

namespace service {
namespace {

using engine::Json;
namespace fs = std::filesystem;

class Analytics {
 public:
  explicit Analytics(const fs::path& data) : folder_(data / "analytics") { fs::create_directories(folder_); }

  std::string Config(const std::string& address) const {
    if (const std::string own = Read("config.json"); !own.empty()) return own;
    const auto now = std::chrono::system_clock::now().time_since_epoch();
    Json config{{"country", "LV"},
                {"trackingEndpoint", address + "/api/v1/events"},
                {"defaultEventsEnabled", true},
                {"customEventsEnabled", true},
                {"maxSessionLength", 86400},
                {"value_schema", ""},
                {"platformId", 1},
                {"timestamp", std::chrono::duration_cast<std::chrono::milliseconds>(now).count()}};
    for (const char* event :
         {"first_open", "app_open", "session_start", "ad_impression", "gameplay_time", "app_config", "fps", "fps_location", "crash", "anr",
          "ad_load", "quillclub_config", "quillpulse_config", "page_view", "crosspromo_install", "qrv", "qrv_a", "ad_finished", "ad_click"})
      config["defaultEvents"].push_back(Rule(event));
    for (const char* event : {"Player Behavior", "Monetization", "Others", "Advent Calendar"})
      config["customEvents"].push_back(Rule(event));
    return config.dump();
  }

  // The answer's status. Of a batch all is kept or nothing.
  int Take(const std::string& batch) {
    std::scoped_lock lock(mutex_);  // one after the other: a batch can need fifty times its size while it is read
    const Json json = engine::ParseForeignJson(batch);
    if (!json.is_object() || !json.contains("records") || !json["records"].is_array()) return 400;
    std::string lines;
    for (const Json& record : json["records"]) {
      if (!record.is_object()) return 400;
      lines += record.value("value", Json()).dump() + '\n';
    }
    const fs::path file = folder_ / "events.jsonl";
    std::error_code none;
    if (fs::exists(file) && fs::file_size(file) >= kLargest) fs::rename(file, folder_ / "events-before.jsonl", none);
    const auto size = fs::exists(file) ? fs::file_size(file) : 0;
    if (std::ofstream(file, std::ios::app) << lines << std::flush) return 200;
    fs::resize_file(file, size, none);
    return 507;
  }
  std::string Events() {
    std::scoped_lock lock(mutex_);
    return Read("events.jsonl");
  }

 private:
  static constexpr std::uintmax_t kLargest = 64 << 20;
  static Json Rule(const char* event) {
    Json rule{{"ev", event}, {"en", true}, {"mts", -1}, {"mp", -1}, {"p", 1}};
    if (std::string_view(event) == "fps") rule["pr"] = Json::array({{{"k", "tracked_on"}, {"v", "60;300;900;1800;3600"}}});
    return rule;
  }
  std::string Read(const char* file) const {
    std::ostringstream text;
    text << std::ifstream(folder_ / file, std::ios::binary).rdbuf();
    return text.str();
  }
  fs::path folder_;
  std::mutex mutex_;
};

const bool added = Routes::Add([](httplib::Server& server, const Place& place) {
  if (!place.takesEvents) return;
  const auto analytics = std::make_shared<Analytics>(place.data);
  server.Get("/api/v1/config", [analytics, address = place.address](const httplib::Request&, httplib::Response& answer) {
    answer.set_content(analytics->Config(address), "application/json");
  });
  server.Post("/api/v1/events", [analytics](const httplib::Request& request, httplib::Response& answer) {
    answer.status = analytics->Take(request.body);
  });
  if (!place.isTesting) return;  // they name people's devices
  server.Get("/api/v1/events", [analytics](const httplib::Request&, httplib::Response& answer) {
    answer.set_content(analytics->Events(), "application/x-ndjson");
  });
});

}  // namespace
}  // namespace service
