#pragma once
// The library's server with a doorkeeper of ours. The library would read for ever from somebody who sends a letter now and then, and take
// whatever comes into memory. Here everybody gets ten seconds, and more as long as enough travels: so large media get through slow networks,
// and nobody keeps a thread for long. Nor can a crowd from one address keep all of them: eight are let in at once, and the others wait.
// When the server ends, whoever is still there is shown out.

#include <httplib.h>

#include <poll.h>

#include <chrono>
#include <deque>
#include <map>
#include <mutex>
#include <set>

namespace service {

// Who is inside and who waits, by the address they come from and their sockets.
class Guests {
 public:
  static in_addr_t HomeOf(int socket);
  static void SendAway(int socket);
  bool Enter(int socket, in_addr_t home);                // false: he waits or was sent away
  std::optional<int> Leave(int socket, in_addr_t home);  // who comes in for him
  void ShowOut();

 private:
  struct Family {
    std::set<int> inside;
    std::deque<int> waiting;
  };
  std::mutex mutex_;
  std::map<in_addr_t, Family> families_;
  std::size_t waiting_ = 0;
  bool isClosing_ = false;
};

// One guest's connection, with a certificate's secrecy or without.
class Visit : public httplib::Stream {
 public:
  Visit(int socket, SSL_CTX* secrecy);
  ~Visit() override;
  bool Greet();  // agrees on the secrecy
  void EndHead() { mayRead_ = SIZE_MAX; }  // what follows has a length that can be refused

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
  std::size_t mayRead_ = 64 << 10;  // a longer head is none
  char buffer_[4096];  // the library reads letter by letter
  int at_ = 0, end_ = 0;
};

template <class Library>
class Door : public Library {
 public:
  template <class... Keys>
  explicit Door(int threads, const Keys&... keys) : Library(keys...) {
    this->new_task_queue = [this, threads] { return queue_ = new httplib::ThreadPool(threads); };
  }
  void Close() {
    guests_.ShowOut();
    this->stop();
  }

 private:
  bool process_and_close_socket(int socket) override {
    const in_addr_t home = Guests::HomeOf(socket);
    if (guests_.Enter(socket, home)) Serve(socket, home);
    return true;
  }
  void Serve(int socket, in_addr_t home) {
    {
      bool isOver = false;
      Visit visit(socket, Secrecy());
      const auto begin = [&visit](httplib::Request& request) {
        visit.EndHead();
        TakeAsItIs(request);
      };
      if (visit.Greet()) this->process_request(visit, true, isOver, begin);
    }
    const auto next = guests_.Leave(socket, home);
    Guests::SendAway(socket);
    // Behind those of other addresses, who have a turn, too.
    if (next) queue_->enqueue([this, next, home] { Serve(*next, home); });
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
  httplib::TaskQueue* queue_ = nullptr;  // the library's, while it listens
};

}  // namespace service
