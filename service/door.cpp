/*
 * Limits how many connections one address has at a time, and moves the bytes of each within a time
 * limit. Guests keeps the count: Enter says whether a socket may be served now, Leave hands over
 * the next one waiting from the same address, and ShowOut ends them all. Visit is the stream over
 * one socket, plain or TLS; handshake, reads and writes all go through Move, which tries, waits
 * until the socket is ready and tries again.
 */
#include "service/door.h"

#include <arpa/inet.h>
#include <fcntl.h>
#include <openssl/ssl.h>
#include <poll.h>

namespace service {

using Clock = std::chrono::steady_clock;

constexpr double kPatience = 10;      // seconds
constexpr double kSlowest = 50'000;  // bytes a second: who is slower is taken for somebody who only wants to stand in the way
constexpr std::size_t kPlaces = 8, kMostWaiting = 64;  // for one address; for all together

in_addr_t Guests::HomeOf(int socket) {
  sockaddr_in address{};
  socklen_t size = sizeof address;
  // If this fails the address stays 0, and all such sockets count as one home.
  getpeername(socket, reinterpret_cast<sockaddr*>(&address), &size);
  return address.sin_addr.s_addr;
}
void Guests::SendAway(int socket) {
  shutdown(socket, SHUT_RDWR);
  close(socket);
}

// A game asks for some twenty things at once, so its ninth is no stranger. When too many wait, the last of the largest crowd goes.
bool Guests::Enter(int socket, in_addr_t home) {
  std::scoped_lock lock(mutex_);
  if (isClosing_) return SendAway(socket), false;
  Family& family = families_[home];
  if (family.inside.size() < kPlaces) return family.inside.insert(socket).second;
  family.waiting.push_back(socket);
  if (++waiting_ <= kMostWaiting) return false;
  // The newcomer is already counted here, so it may be the one that goes. After false the caller
  // must leave the socket alone: it waits or is closed.
  auto& crowd = std::ranges::max_element(families_, {}, [](const auto& one) { return one.second.waiting.size(); })->second.waiting;
  SendAway(crowd.back());
  crowd.pop_back();
  --waiting_;
  return false;
}
std::optional<int> Guests::Leave(int socket, in_addr_t home) {
  std::scoped_lock lock(mutex_);
  Family& family = families_[home];
  family.inside.erase(socket);
  if (family.waiting.empty()) {
    // Without this the map would keep an entry for every address that ever came.
    if (family.inside.empty()) families_.erase(home);
    return std::nullopt;
  }
  const int next = family.waiting.front();
  family.waiting.pop_front();
  --waiting_;
  // The freed place is taken under the same lock, so no newcomer can slip in between. The caller
  // has to serve the returned socket and call Leave for it, too.
  family.inside.insert(next);
  return next;
}
void Guests::ShowOut() {
  std::scoped_lock lock(mutex_);
  isClosing_ = true;
  for (auto& [home, family] : families_) {
    // These are still being served, so they are only shut down, which ends their reads and writes;
    // closing them here could give their numbers to new connections. Nobody serves the waiting
    // ones, so they are closed at once.
    for (const int socket : family.inside) shutdown(socket, SHUT_RDWR);
    for (const int socket : std::exchange(family.waiting, {})) SendAway(socket);
  }
}

Visit::Visit(int socket, SSL_CTX* secrecy) : socket_(socket) {
  // No call may block, or the time limit in Wait would not hold.
  fcntl(socket, F_SETFL, fcntl(socket, F_GETFL) | O_NONBLOCK);
  if (!secrecy) return;
  secret_ = SSL_new(secrecy);
  SSL_set_fd(secret_, socket);
}
Visit::~Visit() {
  // The TLS goodbye has to be written before the sending side is shut below.
  if (secret_) SSL_shutdown(secret_), SSL_free(secret_);
  // Who still speaks would lose the answer if the door closed at once.
  shutdown(socket_, SHUT_WR);
  pollfd one{socket_, POLLIN, 0};
  const auto end = Clock::now() + std::chrono::seconds(1);
  while (Clock::now() < end && poll(&one, 1, 1000) > 0 && recv(socket_, buffer_, sizeof buffer_, 0) > 0) {}
}

bool Visit::Greet() {
  return !secret_ || Move(POLLIN, [&] { return SSL_accept(secret_); }) > 0;
}

ssize_t Visit::read(char* to, size_t size) {
  if (at_ == end_) {
    at_ = 0;
    // An end and a failure both become 0 here, so the buffer stays empty and the caller reads 0
    // bytes.
    end_ = static_cast<int>(std::max<ssize_t>(0, Move(POLLIN, [&] {
      return secret_ ? SSL_read(secret_, buffer_, sizeof buffer_) : recv(socket_, buffer_, sizeof buffer_, 0);
    })));
  }
  const auto given = std::min<size_t>(size, end_ - at_);
  // mayRead_ is what may still be read in all; bytes beyond it are refused, though they are
  // already in the buffer.
  if (given > mayRead_) return -1;
  mayRead_ -= given;
  std::copy_n(buffer_ + at_, given, to);
  at_ += static_cast<int>(given);
  return static_cast<ssize_t>(given);
}
ssize_t Visit::write(const char* from, size_t size) {
  return Move(POLLOUT, [&] {
    return secret_ ? SSL_write(secret_, from, static_cast<int>(std::min<size_t>(size, INT_MAX))) : send(socket_, from, size, MSG_NOSIGNAL);
  });
}

template <class Act>
ssize_t Visit::Move(short ready, const Act& act) {
  for (;;) {
    const ssize_t result = act();
    if (result > 0) return moved_ += static_cast<double>(result), result;
    // WaitsFor looks at errno or the TLS state of this very try, so nothing may come between the
    // two.
    const short next = WaitsFor(result, ready);
    if (!next || !Wait(next)) return -1;
  }
}

// What the connection has to be ready for before another try makes sense; 0 when it is over. To read in secret may need writing first.
short Visit::WaitsFor(ssize_t result, short ready) const {
  if (!secret_) return result < 0 && (errno == EAGAIN || errno == EINTR) ? ready : 0;
  const int why = SSL_get_error(secret_, static_cast<int>(result));
  return why == SSL_ERROR_WANT_READ ? POLLIN : why == SSL_ERROR_WANT_WRITE ? POLLOUT : 0;
}

bool Visit::Wait(short ready) const {
  const std::chrono::duration<double> been = Clock::now() - came_;
  // The time counts from the start of the visit, and every 50,000 bytes moved add a second: after
  // 1,000,000 bytes the limit is 10 + 20 = 30 seconds.
  const double left = kPatience + moved_ / kSlowest - been.count();
  pollfd one{socket_, ready, 0};
  return left > 0 && poll(&one, 1, static_cast<int>(left * 1000)) > 0;
}

static void Tell(const sockaddr_in& address, std::string& ip, int& port) {
  char text[INET_ADDRSTRLEN]{};
  inet_ntop(AF_INET, &address.sin_addr, text, sizeof text);
  ip = text;
  port = ntohs(address.sin_port);
}
void Visit::get_remote_ip_and_port(std::string& ip, int& port) const {
  sockaddr_in address{};
  socklen_t size = sizeof address;
  // On failure ip and port stay as the caller set them.
  if (getpeername(socket_, reinterpret_cast<sockaddr*>(&address), &size) == 0) Tell(address, ip, port);
}
void Visit::get_local_ip_and_port(std::string& ip, int& port) const {
  sockaddr_in address{};
  socklen_t size = sizeof address;
  if (getsockname(socket_, reinterpret_cast<sockaddr*>(&address), &size) == 0) Tell(address, ip, port);
}

}  // namespace service
