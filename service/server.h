#pragma once
// Server: the one local service of the game, as a part of another program. It listens on the loopback address only and ends with its
// owner. The same routes run as a program of their own (service/program), which other devices may reach once it has a certificate.

#include <filesystem>
#include <memory>
#include <string>

namespace service {

// With both files it speaks https, and to everybody: passwords travel on these roads.
struct Certificate {
  std::filesystem::path cert, key;
  std::string host = "127.0.0.1";  // whom the certificate is made out to; letters lead there
  bool IsGiven() const { return !cert.empty() && !key.empty(); }
};

struct Wishes {
  std::filesystem::path content;  // what the build made, where there is something to give away
  Certificate certificate;
  bool isTesting = false;   // lets made-up users of other services in, and shows which events came
  bool takesEvents = true;  // the game's own service takes none: whatever runs in a browser on this machine may knock there
};

class Server {
 public:
  // Port 0: the one of the last time or any free one. Without a free port, or a folder it may write to, it throws std::runtime_error.
  Server(int port, const std::filesystem::path& data, const Wishes& wishes = {});
  ~Server();
  int Port() const;
  std::string Address() const;  // "http://127.0.0.1:40123"

 private:
  struct Running;
  std::unique_ptr<Running> running_;
};

}  // namespace service
