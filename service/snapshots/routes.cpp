// Where testers' consoles find the snapshots. Every answer is a JSON record with a "status": "success", "failed" or "unauthenticated".
//
// /saved_data_manager/login     headers login-username and login-password, percent-encoded. With success also "SID": what the others are
//                               asked with, ready to stand in an address: sid=TOKEN&bundle_id=APP
// /saved_data_manager/upload    a form with one file, whose field has the snapshot's name. The only POST
// /saved_data_manager/get       also "files": [{"creation_date", "name", "url"}]; each url opens its file for ten minutes, as a zip archive
// /saved_data_manager/delete    &file=NAME

#include "service/routes.h"
#include "engine/base/json.h"
#include "engine/base/text.h"
#include "service/snapshots/snapshots.h"

namespace service::snapshots {
namespace {

using engine::Json;
using Request = httplib::Request;

void Say(httplib::Response& answer, const Json& record) {
  answer.set_content(record.dump(-1, ' ', false, Json::error_handler_t::replace), "application/json");
}
void SayStatus(httplib::Response& answer, bool isDone) { Say(answer, {{"status", isDone ? "success" : "failed"}}); }

// For testers only.
using Handler = std::function<void(Snapshots&, const std::string& bundle, const Request&, httplib::Response&)>;
httplib::Server::Handler Guarded(const std::shared_ptr<Snapshots>& snapshots, const Handler& handler) {
  return [=](const Request& request, httplib::Response& answer) {
    if (!snapshots->IsLoggedIn(request.get_param_value("sid"))) return Say(answer, {{"status", "unauthenticated"}});
    handler(*snapshots, request.get_param_value("bundle_id"), request, answer);
  };
}

void LogIn(Snapshots& snapshots, const Request& request, httplib::Response& answer) {
  // The library has decoded them.
  const auto token = snapshots.LogIn(request.get_header_value("login-username"), request.get_header_value("login-password"));
  if (token) Say(answer, {{"status", "success"}, {"SID", "sid=" + *token}});
  else SayStatus(answer, false);
}

// Of what a stranger sends nothing is read.
void Upload(Snapshots& snapshots, const Request& request, httplib::Response& answer, const httplib::ContentReader& read) {
  if (!snapshots.IsLoggedIn(request.get_param_value("sid"))) return Say(answer, {{"status", "unauthenticated"}});
  std::vector<httplib::MultipartFormData> files;
  const auto begin = [&](const httplib::MultipartFormData& file) {
    files.push_back(file);
    return true;
  };
  const auto take = [&](const char* bytes, std::size_t size) {
    files.back().content.append(bytes, size);
    return true;
  };
  if (request.is_multipart_form_data()) read(begin, take);
  const bool isOne = files.size() == 1 && files[0].content_type == "application/zip";
  if (isOne) snapshots.Keep(request.get_param_value("bundle_id"), engine::Replace(files[0].name, "%22", "\""), files[0].content);
  SayStatus(answer, isOne);
}

[[maybe_unused]] const bool snapshotsAdded = Routes::Add([](httplib::Server& server, const Place& place) {
  const auto snapshots = std::make_shared<Snapshots>(place.data / "snapshots");
  const std::string download = "/saved_data_manager/file";
  server.Get("/saved_data_manager/login", [=](const Request& request, httplib::Response& answer) { LogIn(*snapshots, request, answer); });
  server.Post(std::string(kSnapshotRoad), [=](const Request& request, httplib::Response& answer, const httplib::ContentReader& read) {
    Upload(*snapshots, request, answer, read);
  });
  server.Get(
      "/saved_data_manager/get", Guarded(snapshots, [=](auto& all, const std::string& bundle, const Request&, auto& answer) {
        Json files = Json::array();
        for (const Listed& one : all.List(bundle))
          files.push_back(
              {{"creation_date", one.made}, {"name", one.name}, {"url", place.address + download + "?permission=" + one.permission}});
        Say(answer, {{"status", "success"}, {"files", files}});
      }));
  server.Get("/saved_data_manager/delete",
             Guarded(snapshots, [](auto& all, const std::string& bundle, const Request& request, auto& answer) {
               SayStatus(answer, all.Delete(bundle, request.get_param_value("file")));
             }));
  server.Get(download, [=](const Request& request, httplib::Response& answer) {
    if (const auto archive = snapshots->Open(request.get_param_value("permission"))) answer.set_content(*archive, "application/zip");
    else Say(answer, {{"status", "unauthenticated"}});
  });
});

}  // namespace
}  // namespace service::snapshots
