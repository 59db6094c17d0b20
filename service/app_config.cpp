// The app's configuration, as the kit asks a mirror for it: /config/<bundle id>.<platform>.json. The answer is app-config/config.json in the
// data folder; without the file there is none, and the game uses the copy that it was shipped with.

#include <fstream>
#include <sstream>

#include "service/routes.h"

namespace service {

[[maybe_unused]] static const bool answersAppConfig = Routes::Add([](httplib::Server& server, const Place& place) {
  server.Get(R"(/config/[^/]+\.json)",
             [file = place.data / "app-config" / "config.json"](const httplib::Request&, httplib::Response& answer) {
               std::ostringstream text;
               if (std::ifstream stream(file, std::ios::binary); stream && text << stream.rdbuf())
                 answer.set_content(text.str(), "application/json");
               else answer.status = 404;
             });
});

}  // namespace service
