/*
 * Listens on a loopback port and answers from one background thread, which accepts a connection,
 * reads the request, records it and asks the handler what to say. An answer goes out at once,
 * waits in a list until it is due, or never comes while its connection stays open. The handler
 * runs on that server thread, so what it shares with the test needs its own protection. Only the
 * recorded requests are locked here; the lists of waiting connections belong to the thread until
 * the destructor has joined it.
 */
#pragma once
// TestServer: a small HTTP server on 127.0.0.1 that answers as a test says, well or badly.
//
//   TestServer server([](const TestServer::Request& r) { return TestServer::Answer{.body = "hello " + r.path}; });
//   Http::Send(owner, HttpRequest::Get(server.Url("/world")));

#include <arpa/inet.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <atomic>
#include <chrono>
#include <functional>
#include <map>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

class TestServer {
 public:
  struct Request {
    std::string method, path, head, body;  // the path with its query
  };
  struct Answer {
    int status = 200;
    std::string body, headers;  // headers: whole lines, each ending in \r\n
    bool never = false;         // the connection stays open and silent
    int after = 0;              // milliseconds; others are answered meanwhile
    std::size_t claims = 0;     // says the body is that long, and hangs up after what there is
  };
  using Handler = std::function<Answer(const Request&)>;

  explicit TestServer(Handler handler) : handler_(std::move(handler)) {
    socket_ = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    // The port was left at zero, so the system picks a free one, and getsockname tells which for
    // Url.
    bind(socket_, reinterpret_cast<sockaddr*>(&address), sizeof address);
    socklen_t size = sizeof address;
    getsockname(socket_, reinterpret_cast<sockaddr*>(&address), &size);
    port_ = ntohs(address.sin_port);
    listen(socket_, 16);
    thread_ = std::thread([this] { Serve(); });
  }
  // The join comes first because the thread still uses these sockets. Answers not yet due are
  // dropped and their connections closed.
  ~TestServer() {
    stopping_ = true;
    thread_.join();
    for (const int one : silent_) close(one);
    for (const Late& one : late_) close(one.client);
    close(socket_);
  }

  std::string Url(const std::string& path = "/") const { return "http://127.0.0.1:" + std::to_string(port_) + path; }
  std::vector<Request> Requests() const {
    std::scoped_lock lock(mutex_);
    return requests_;
  }

 private:
  void Serve() {
    while (!stopping_) {
      SendLate();
      pollfd ready{socket_, POLLIN, 0};
      // Waits at most 10 ms, so that late answers and `stopping_` are looked at even when nobody
      // connects.
      if (poll(&ready, 1, 10) <= 0) continue;
      const int client = accept(socket_, nullptr, nullptr);
      if (client >= 0 && !AnswerOne(client)) close(client);
    }
  }
  static Request Read(int client) {
    std::string text;
    char part[4096];
    std::size_t end = text.npos, length = 0;
    // Reads until the blank line and the announced body are there: with the blank line found at 35
    // and a length of 5, until 44 bytes have come.
    while ((end = text.find("\r\n\r\n")) == text.npos || text.size() < end + 4 + length) {
      const ssize_t got = recv(client, part, sizeof part, 0);
      if (got <= 0) break;
      text.append(part, static_cast<std::size_t>(got));
      if (const auto at = text.find("Content-Length: "); at != text.npos) length = std::stoul(text.substr(at + 16));
    }
    // In "GET /world HTTP/1.1" the spaces are at 3 and 10, which gives the six characters of
    // "/world".
    const auto blank = text.find(' '), second = text.find(' ', blank + 1);
    if (end == text.npos || second == text.npos) return {};
    return {text.substr(0, blank), text.substr(blank + 1, second - blank - 1), text.substr(0, end), text.substr(end + 4)};
  }
  // True when the connection is to stay open.
  bool AnswerOne(int client) {
    const Request request = Read(client);
    {
      // Recorded before the answer is sent, so a client that has its answer finds its request in
      // Requests. The lock ends before the handler runs, which may therefore call Requests itself.
      std::scoped_lock lock(mutex_);
      requests_.push_back(request);
    }
    const Answer answer = handler_(request);
    if (answer.never) return silent_.push_back(client), true;
    const std::string text = "HTTP/1.1 " + std::to_string(answer.status) + " X\r\nConnection: close\r\n" + answer.headers +
                             "Content-Length: " + std::to_string(answer.claims ? answer.claims : answer.body.size()) + "\r\n\r\n" +
                             answer.body;
    if (answer.after > 0) return late_.push_back({Clock::now() + std::chrono::milliseconds(answer.after), client, text}), true;
    Send(client, text);
    return false;
  }
  static void Send(int client, const std::string& text) {
    for (std::size_t sent = 0; sent < text.size();) {
      // One call may take only part of the text. MSG_NOSIGNAL turns a client that hung up into an
      // error instead of a signal that would end the test.
      const ssize_t done = send(client, text.data() + sent, text.size() - sent, MSG_NOSIGNAL);
      if (done <= 0) break;
      sent += static_cast<std::size_t>(done);
    }
  }
  void SendLate() {
    std::erase_if(late_, [](const Late& one) {
      if (one.when > Clock::now()) return false;
      Send(one.client, one.text);
      close(one.client);
      return true;
    });
  }

  using Clock = std::chrono::steady_clock;
  struct Late {
    Clock::time_point when;
    int client;
    std::string text;
  };
  Handler handler_;
  int socket_ = -1, port_ = 0;
  std::atomic<bool> stopping_ = false;
  std::vector<int> silent_;
  std::vector<Late> late_;
  mutable std::mutex mutex_;
  std::vector<Request> requests_;
  std::thread thread_;
};
