#pragma once
// Routes: what the service answers. Each corner of it (the club, accounts, snapshots, analytics for tests) stands in files of its own
// and adds its routes here at program start; the server asks them all when it begins.
//
//   static const bool added = service::Routes::Add([](httplib::Server& server, const service::Place& place) {
//     server.Get("/health", [](const httplib::Request&, httplib::Response& answer) { answer.set_content("well", "text/plain"); });
//   });
//
// Handlers run on threads of the server.

#include <httplib.h>

#include <filesystem>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace service {

struct Place {
  std::filesystem::path data;     // where corners keep what they know; each has a folder of its own below
  std::filesystem::path content;  // what the build made; read only. Empty where a service has none to give
  std::string address;            // where the service is found: "http://127.0.0.1:40123"
  bool isTesting = false;         // made-up users of other services are let in
  bool takesEvents = true;
};

// Where testers' snapshots arrive: nothing else is large.
inline constexpr std::string_view kSnapshotRoad = "/saved_data_manager/upload";

struct Routes {
  using Corner = std::function<void(httplib::Server&, const Place&)>;
  static bool Add(Corner corner) { return All().push_back(std::move(corner)), true; }
  static std::vector<Corner>& All() {
    static std::vector<Corner> all;
    return all;
  }
};

}  // namespace service
