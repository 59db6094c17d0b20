// The snapshots on the testers' server. What is asked there stands in service/snapshots/routes.cpp.

#include <cstdio>

#include "engine/net/address.h"
#include "kit/core/kit_settings.h"
#include "kit/core/saved_data.h"
#include "kit/core/system_utils.h"
#include "kit/core/zip_utils.h"
#include "tools/snapshots/game_snapshot_controller.h"
#include "tools/snapshots/saved_files.h"

namespace Quillon::SavedDataManager {
namespace {

using Controller = GameSnapshotController;
using Type = Controller::Message::Type;
using engine::HttpAnswer;
using engine::HttpRequest;

constexpr const char *STATUS_SUCCESS = "success", *STATUS_FAILED = "failed", *STATUS_UNAUTHENTICATED = "unauthenticated";
constexpr const char *CONTENT_TYPE_ZIP = "application/zip", *CONTENT_TYPE_JSON = "application/json";

struct Reply {
  struct File {
    std::string creation_date, name, url;
    FIELDS(creation_date, name, url)
  };
  std::string status, SID;
  std::vector<File> files;
  FIELDS(status, SID, files)
};
Reply Read(const HttpAnswer& answer) {
  Reply reply;
  if (!answer.body.empty() && !engine::FromJsonText(answer.body, reply)) return {};
  return reply;
}

std::string Address(const char* action) { return KitSettings::Get().snapshots_url + "/saved_data_manager/" + action; }
std::string SessionAddress(const char* action) {
  return Address(action) + "?" + Controller::session_token + "&bundle_id=" + SystemUtils::GetBundleID();
}

// Passwords, sessions and saved games travel this way.
void Send(engine::Tracked& owner, HttpRequest request, std::function<void(const HttpAnswer&)> done) {
  if (!engine::MayCarrySecrets(request.url)) {
    engine::Log::Error("The snapshots' server needs an https address (snapshots_url in the kit's settings)");
    Controller::FailedCommunicatingWithServerEvent();
    return done({});
  }
  engine::Http::Send(owner, std::move(request), [done = std::move(done)](const HttpAnswer& answer) {
    if (!answer.IsSuccess()) {
      engine::Log::Error(engine::Format("Failed communicating with server, error: {0} {1}", answer.status, answer.error));
      Controller::FailedCommunicatingWithServerEvent();
    }
    done(answer);
  });
}

void AskToLogIn() { Controller::NotAuthenticatedActionEvent({"Not authenticated", Type::Error}); }
bool MayAsk() {
  if (!Controller::HasSessionToken()) AskToLogIn();
  return Controller::HasSessionToken();
}

double ReadDate(const std::string& text) {
  engine::DateTime date;
  const int read =
      std::sscanf(text.c_str(), "%d-%d-%d%*1[T ]%d:%d:%d", &date.year, &date.month, &date.day, &date.hour, &date.minute, &date.second);
  return read >= 3 && date.IsValid() ? date.Seconds() : 0;
}

// A form with one file.
HttpRequest Upload(const std::string& name, const std::string& archive) {
  const std::string border = "snapshot-" + engine::ToHex(engine::StrongRandom(16)), quoted = engine::Replace(name, "\"", "%22");
  HttpRequest request;
  request.method = "POST";
  request.url = SessionAddress("upload");
  request.contentType = "multipart/form-data; boundary=" + border;
  request.timeout = 0, request.silence = 30;
  request.body = "--" + border + "\r\nContent-Disposition: form-data; name=\"" + quoted + "\"; filename=\"" + quoted +
                 ".zip\"\r\nContent-Type: " + CONTENT_TYPE_ZIP + "\r\n\r\n" + archive + "\r\n--" + border + "--\r\n";
  return request;
}

std::string Pack() {
  const WorkFolder folder("upload");
  SavedFiles::Copy(engine::Files::Persistent(), folder / "files");
  if (!Utils::ZipUtils::Zip(folder / "files", folder / "all.zip")) throw std::runtime_error("Failed zipping snapshot");
  const auto archive = engine::Files::Read(folder / "all.zip");
  if (!archive) throw std::runtime_error("the archive can't be read");
  return *archive;
}

}  // namespace

void Controller::Authenticate(engine::Tracked& owner, const std::string& username, const std::string& password,
                              std::function<void(const std::string&)> done) {
  HttpRequest request = HttpRequest::Get(Address("login"));
  request.headers = {{"login-username", engine::PercentEncode(username)}, {"login-password", engine::PercentEncode(password)}};
  Send(owner, std::move(request), [done = std::move(done)](const HttpAnswer& answer) {
    const Reply reply = Read(answer);
    if (!reply.status.empty()) session_token = reply.SID;
    done(reply.status);
  });
}

void Controller::CreateSnapshotOnline(const std::string& name) try {
  if (!MayAsk()) return;
  if (!IsValidName(name)) throw std::invalid_argument("'" + name + "' can't be a snapshot's name");
  Tell("Creating '" + name + "' snapshot...", Type::Info);
  SaveEverything();
  Send(engine::Program(), Upload(name, Pack()), [](const HttpAnswer& answer) {
    if (!answer.IsSuccess()) return;
    const std::string status = Read(answer).status;
    if (status == STATUS_UNAUTHENTICATED) AskToLogIn();
    else if (status == STATUS_SUCCESS) Tell("Successfully uploaded game snapshot to server.", Type::Success);
    else Tell("Failed uploading to server", Type::Error);
  });
} catch (const std::exception& problem) {
  TellProblem("Failed creating snapshot", problem);
}

void Controller::GetOnlineSnapshots(engine::Tracked& owner, OnSnapshots done) {
  if (!MayAsk()) return done({});
  Send(owner, HttpRequest::Get(SessionAddress("get")), [done = std::move(done)](const HttpAnswer& answer) {
    const Reply reply = Read(answer);
    std::vector<GameSnapshot> all;
    if (reply.status == STATUS_FAILED) Tell("Failed retrieving snapshots from server", Type::Error);
    if (reply.status == STATUS_UNAUTHENTICATED) AskToLogIn();
    if (reply.status == STATUS_SUCCESS)
      for (const Reply::File& file : reply.files)
        all.push_back({SnapshotStorageType::Online, ReadDate(file.creation_date), file.name, file.url});
    done(std::move(all));
  });
}

void Controller::LoadOnline(const GameSnapshot& snapshot) {
  if (!MayAsk()) return;
  Tell("Loading '" + snapshot.name + "' snapshot...", Type::Info);
  Send(engine::Program(), HttpRequest::Download(snapshot.path), [snapshot](const HttpAnswer& answer) {
    if (!answer.IsSuccess()) return;
    const auto type = answer.headers.find("content-type");
    if (type != answer.headers.end() && type->second == CONTENT_TYPE_JSON) {
      const std::string status = Read(answer).status;
      if (status == STATUS_UNAUTHENTICATED) return AskToLogIn();
      return Tell(status == STATUS_FAILED ? "Server failed to return a snapshot." : "Unhandled response from server.", Type::Error);
    }
    if (type == answer.headers.end() || type->second != CONTENT_TYPE_ZIP)
      return Tell("Unknown content-type for received file.", Type::Error);
    if (answer.body.empty()) return Tell("Server returned an empty file", Type::Warning);
    LoadArchive(snapshot.name, answer.body);
  });
}

void Controller::LoadArchive(const std::string& name, const std::string& archive) try {
  Replace([&](const std::filesystem::path& folder) {
    if (!Utils::ZipUtils::ExtractBytes(archive, folder)) throw std::runtime_error("the archive is damaged");
  });
  SavedData::Reload();
  Tell("Loaded '" + name + "' snapshot", Type::Success);
} catch (const std::exception& problem) {
  TellProblem("Failed to load '" + name + "'", problem);
}

void Controller::RemoveSnapshotOnline(const GameSnapshot& snapshot) {
  if (!MayAsk()) return;
  Tell("Removing " + snapshot.name + " snapshot...", Type::Info);
  const std::string address = SessionAddress("delete") + "&file=" + engine::PercentEncode(snapshot.name);
  Send(engine::Program(), HttpRequest::Get(address), [snapshot](const HttpAnswer& answer) {
    if (!answer.IsSuccess()) return;
    const std::string status = Read(answer).status;
    if (status == STATUS_SUCCESS) OnSnapshotDeletedEvent(snapshot);
    else if (status == STATUS_UNAUTHENTICATED) AskToLogIn();
    else Tell(status == STATUS_FAILED ? "Failed deleting snapshot" : "Unhandled response from server", Type::Error);
  });
}

}  // namespace Quillon::SavedDataManager
