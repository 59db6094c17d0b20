#pragma once
// The library's server with a doorkeeper of ours. The library would read for ever from somebody who sends a letter now and then, and take
// whatever comes into memory. Here everybody gets ten seconds, and more as long as enough travels: so large media get through slow networks,
// and nobody keeps a thread for long. When the server ends, whoever is still there is shown out at once.

#include <httplib.h>

#include <poll.h>

#include <chrono>
#include <mutex>
#include <set>

namespace service {

// Who is inside, by their sockets.
class Guests {
 public:
  bool Enter(int socket);  // false when the house closes
  void Leave(int socket);
  void ShowOut();

 private:
  std::mutex mutex_;
  std::set<int> sockets_;
  bool isClosing_ = false;
};

// One guest's connection, with a certificate's secrecy or without.
class Visit : public httplib::Stream {
 public:
  Visit(int socket, SSL_CTX* secrecy);
  ~Visit() override;
  bool Greet();  // agrees on the secrecy

  bool is_readable() const override { return at_ < end_ || Wait(POLLIN); }
  bool is_writable() const override { return Wait(POLLOUT); }
  ssize_t read(char* to, size_t size) override;
  ssize_t write(const char* from, size_t size) override;
  void get_remote_ip_and_port(std::string& ip, int& port) const override;
  void get_local_ip_and_port(std::string& ip, int& port) const override;
  int socket() const override { return socket_; }

 private:
  template <class Act>
  ssize_t Move(short ready, const Act& act);  // tries until something has moved
  short WaitsFor(ssize_t result, short ready) const;
  bool Wait(short ready) const;
  int socket_;
  SSL* secret_ = nullptr;
  std::chrono::steady_clock::time_point came_ = std::chrono::steady_clock::now();
  double moved_ = 0;
  char buffer_[4096];  // the library reads letter by letter
  int at_ = 0, end_ = 0;
};

template <class Library>
class Door : public Library {
 public:
  using Library::Library;
  void Close() {
    guests_.ShowOut();
    this->stop();
  }

 private:
  bool process_and_close_socket(int socket) override {
    bool isServed = false;
    if (guests_.Enter(socket)) {
      bool isOver = false;
      Visit visit(socket, Secrecy());
      isServed = visit.Greet() && this->process_request(visit, true, isOver, TakeAsItIs);
      guests_.Leave(socket);
    }
    shutdown(socket, SHUT_RDWR);
    close(socket);
    return isServed;
  }
  SSL_CTX* Secrecy() const {
    if constexpr (std::is_same_v<Library, httplib::SSLServer>) return this->ssl_context();
    else return nullptr;
  }
  // Without a certificate guests are on this machine, where packing an answer takes far longer than sending it.
  static void TakeAsItIs(httplib::Request& request) {
    if constexpr (!std::is_same_v<Library, httplib::SSLServer>) request.headers.erase("Accept-Encoding");
  }
  Guests guests_;
};

}  // namespace service
