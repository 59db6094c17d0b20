#include "service/server.h"

#include <stdexcept>
#include <thread>

#include "engine/base/files.h"
#include "engine/base/log.h"
#include "service/door.h"
#include "service/routes.h"

namespace service {

static const bool health = Routes::Add([](httplib::Server& server, const Place&) {
  server.Get("/health", [](const httplib::Request&, httplib::Response& answer) { answer.set_content("well", "text/plain"); });
});

// The library lets 5 wait at the door; whoever comes next tries again a second later. The club's media are asked for all at once.
constexpr int kWaiting = 128;
constexpr int kThreads = 32;  // so many may be slow at once before others wait

struct Server::Running {
  std::unique_ptr<httplib::Server> server;
  std::function<void()> close;
  std::string place;  // "http://127.0.0.1:"
  int socket = -1, port = 0;
  std::thread thread;
};

// Asked before anything of a body is read. What comes packed or without its length could have no end, and the heads of a form's parts can
// keep the library busy for hours.
static httplib::Server::HandlerResponse Refuse(const httplib::Request& request, httplib::Response& answer) {
  constexpr std::uint64_t kLargest = 1 << 20, kLargestSnapshot = 256 << 20;
  const std::string length = request.get_header_value("Content-Length");
  const bool isNumber = !length.empty() && length.size() < 12 && std::ranges::all_of(length, [](char c) { return c >= '0' && c <= '9'; });
  const bool isSnapshot = request.method == "POST" && request.path == kSnapshotRoad;  // read in pieces, others whole
  const bool brings = request.method != "GET" && request.method != "HEAD" && request.method != "OPTIONS";
  if (request.has_header("Content-Encoding") || (request.is_multipart_form_data() && !isSnapshot)) answer.status = 415;
  else if (request.has_header("Transfer-Encoding") || (brings && !isNumber)) answer.status = 411;
  else if (isNumber && std::stoull(length) > (isSnapshot ? kLargestSnapshot : kLargest)) answer.status = 413;
  else if (request.ranges.size() > 1) answer.status = 416;
  else return httplib::Server::HandlerResponse::Unhandled;
  return httplib::Server::HandlerResponse::Handled;
}

// Without the reason, which is nobody else's business.
static void Fail(const httplib::Request& request, httplib::Response& answer, std::exception_ptr thrown) try {
  answer.status = 500;
  std::rethrow_exception(thrown);
} catch (const std::exception& problem) {
  engine::Log::Warning(std::string("The service failed: ") + problem.what(), request.path);
}

// The one of the last time if it is still free: then the link in an older letter leads here even after a restart.
static int FreePort(httplib::Server& server, const char* from, const std::filesystem::path& data) {
  const std::filesystem::path memory = data / "port";
  const int last = std::atoi(engine::Files::Read(memory).value_or("0").c_str());
  if (last > 0 && last <= 65535 && server.bind_to_port(from, last)) return last;
  const int port = server.bind_to_any_port(from);
  if (port > 0) engine::Files::Write(memory, std::to_string(port));
  return port;
}

template <class Library, class... Keys>
static void Open(std::unique_ptr<httplib::Server>& server, std::function<void()>& close, const Keys&... keys) {
  auto door = std::make_unique<Door<Library>>(kThreads, keys...);
  close = [door = door.get()] { door->Close(); };
  server = std::move(door);
}

Server::Server(int port, const std::filesystem::path& data, const Wishes& wishes) : running_(std::make_unique<Running>()) {
  const Certificate& certificate = wishes.certificate;
  const char* from = certificate.IsGiven() ? "0.0.0.0" : "127.0.0.1";
  std::filesystem::create_directories(data);
  std::filesystem::permissions(data, std::filesystem::perms::owner_all);  // it is about people
  if (certificate.IsGiven())
    Open<httplib::SSLServer>(running_->server, running_->close, certificate.cert.c_str(), certificate.key.c_str());
  else Open<httplib::Server>(running_->server, running_->close);
  running_->place = certificate.IsGiven() ? "https://" + certificate.host + ":" : "http://127.0.0.1:";
  httplib::Server& server = *running_->server;
  if (!server.is_valid()) throw std::runtime_error("the certificate or its key can't be used");
  server.set_socket_options([running = running_.get()](int socket) {  // the library's own would let two servers share one port
    const int yes = 1;
    setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
    running->socket = socket;
  });
  server.set_pre_routing_handler(Refuse);
  server.set_exception_handler(Fail);
  running_->port = port == 0 ? FreePort(server, from, data) : server.bind_to_port(from, port) ? port : -1;
  if (running_->port <= 0) throw std::runtime_error("the service finds no free port");
  listen(running_->socket, kWaiting);
  for (const auto& corner : Routes::All()) corner(server, {data, wishes.content, Address(), wishes.isTesting, wishes.takesEvents});
  running_->thread = std::thread([&server] { server.listen_after_bind(); });
  while (!server.is_running()) std::this_thread::yield();  // stopping one that has not begun would do nothing
}
Server::~Server() {
  running_->close();
  running_->thread.join();
}
int Server::Port() const { return running_->port; }
std::string Server::Address() const { return running_->place + std::to_string(running_->port); }

}  // namespace service
