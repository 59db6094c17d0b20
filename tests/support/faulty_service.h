#pragma once
// FaultyService: the real service behind a bad connection. Where a path has a fault, its answer is spoilt; all others pass as they are.
//
//   FaultyService service(folder / "service", folder / "content");
//   service.faults["/media/games"] = FaultyService::Cut;

#include "service/routes.h"
#include "service/server.h"
#include "support/test_server.h"

class FaultyService {
 public:
  enum Fault { None, Cut, Silent, Error, WrongJson, HalfArchive, Nonsense, Slow, Gone };  // Gone: the service never hears of it

  FaultyService(const std::filesystem::path& data, const std::filesystem::path& content) : real_(0, data, {.content = content, .isTesting = true}) {}
  std::map<std::string, Fault> faults;  // by the beginning of the path; changed only while nobody asks
  std::string Address() const { return front_.Url(""); }
  int Asked(const std::string& path) const {
    int times = 0;
    for (const auto& request : front_.Requests()) times += request.path.starts_with(path);
    return times;
  }

 private:
  TestServer::Answer Answer(const TestServer::Request& request) {
    const auto spoilt = std::ranges::find_if(faults, [&](const auto& one) { return request.path.starts_with(one.first); });
    const Fault fault = spoilt == faults.end() ? None : spoilt->second;
    httplib::Client client("127.0.0.1", real_.Port());
    if (fault == Gone) return {.status = 502};
    const auto good =
        request.method == "POST" ? client.Post(request.path, request.body, "application/x-www-form-urlencoded") : client.Get(request.path);
    return good ? Spoil(fault, good->status, good->body) : TestServer::Answer{.status = 502};
  }
  static TestServer::Answer Spoil(Fault fault, int status, const std::string& body) {
    switch (fault) {
      case Cut: return {.body = body.substr(0, body.size() / 2), .claims = body.size()};
      case Silent: return {.never = true};
      case Error: return {.status = 500, .body = body};
      case WrongJson: return {.body = "{\"version\": [1, {"};
      case HalfArchive: return {.body = body.substr(0, body.size() / 2)};
      case Nonsense: return {.body = "{\"version\":\"9.9\",\"hello\":\"from the hotel's network\"}"};
      case Slow: return {.status = status, .body = body, .after = 500};
      case None:
      case Gone: break;
    }
    return {.status = status, .body = body};
  }
  service::Server real_;
  TestServer front_{[this](const TestServer::Request& request) { return Answer(request); }};
};
