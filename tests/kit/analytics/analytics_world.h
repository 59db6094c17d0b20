/*
 * Runs the kit against a server in the test's own folder and turns what arrives there into lines a
 * test can compare. The constructor writes a scene and empty settings and points the kit at the
 * server; a test can then write the server's rules with Rules, start the scene and read the events
 * back with Events or Told. Events take time to arrive, so a test waits with Until, which keeps
 * frames running.
 */
#pragma once
// A program with the kit in it, and the local service that answers its analytics.

#include "engine/input/inject.h"
#include "kit/analytics/quill_pulse_wrapper.h"
#include "kit/core/kit_settings.h"
#include "kit/core/saved_data.h"
#include "service/server.h"
#include "support/world.h"

namespace engine {

class AnalyticsWorld : public World {
 protected:
  using Lines = std::vector<std::string>;
  AnalyticsWorld() {
    Write("scenes/intro.json", R"({ "objects": [
        { "name": "Kit", "components": { "Quillon": {} } }, { "name": "Tools", "components": { "QuillTools": {} } },
        { "name": "Analytics", "components": { "QuillPulseWrapper": {} } }, { "name": "App", "components": { "FirebaseWrapper": {} } },
        { "name": "Attribution", "components": { "SingularWrapper": {} } } ] })");
    AppConfig("");
    // Members are constructed before this body runs, so the server can be asked for its address by
    // now.
    UseHost(server.Address());
  }
  void UseHost(const std::string& url) {
    Quillon::KitSettings::Set({.bundle_id = "com.quillon.pets.free", .app_version = "1.2.3", .analytics_url = url});
  }
  void AppConfig(const std::string& settings) {
    // The text goes between the braces as it is: pairs without braces of their own, or nothing for
    // {}.
    Write("app_config.android", R"({"info":{"country":"LV","production_app_id":"7"},"settings":{)" + settings + "}}");
  }
  // The server's rules: {"ev":"page_view","mts":2} and the like; what isn't said lets everything pass.
  void Rules(const std::vector<Json>& defaults, const std::vector<Json>& customs = {}, Json config = Json::object()) {
    const auto whole = [](std::vector<Json> rules) {
      for (Json& rule : rules) {
        Json all{{"en", true}, {"mts", -1}, {"mp", -1}, {"p", 1}};
        all.update(rule);
        rule = all;
      }
      return rules;
    };
    Json all{{"country", "LT"},
             {"trackingEndpoint", server.Address() + "/api/v1/events"},
             {"defaultEventsEnabled", true},
             {"customEventsEnabled", true},
             {"maxSessionLength", 1e6},
             {"platformId", 1},
             {"timestamp", 1000000},
             {"defaultEvents", whole(defaults)},
             {"customEvents", whole(customs)}};
    // Last, so that config can replace even the two lists of events.
    all.update(config);
    Answer(all.dump());
  }
  void Answer(const std::string& text) { Files::Write(folder / "service" / "analytics" / "config.json", text); }
  std::vector<Json> Events() {
    std::vector<Json> all;
    std::string text = Files::Read(folder / "service" / "analytics" / "events.jsonl").value_or("");
    // Without a line break rfind gives npos, and npos + 1 wraps to 0, which empties the text.
    text.resize(text.rfind('\n') + 1);  // the service may be writing the last line just now
    for (const std::string& line : Split(text, '\n', false)) all.push_back(Json::parse(line));
    return all;
  }
  // "page_view l=DogRoom t=3"
  Lines Told() {
    Lines all;
    for (const Json& event : Events()) {
      std::string line = event["ev"];
      if (event.contains("ep"))
        for (const auto& [key, value] : event["ep"].items()) line += " " + key + "=" + value.get<std::string>();
      all.push_back(line);
    }
    return all;
  }
  bool Until(const std::function<bool()>& condition) {
    // Up to 5000 rounds of a frame and a millisecond's sleep; the condition is asked once more for
    // the result, so it must bear repeating.
    for (int i = 0; i < 5000 && !condition(); ++i) Frames(), usleep(1000);
    return condition();
  }
  bool IsReady() {
    return Until([] { return Quillon::QuillPulsePackage::QuillPulseWrapper::IsInitialized(); });
  }
  service::Server server{0, folder / "service"};
};

}  // namespace engine
