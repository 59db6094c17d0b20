#include "engine/play/post_box.h"

#include <fcntl.h>
#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>

#include <utility>

#include "engine/base/files.h"
#include "engine/base/links.h"
#include "engine/base/stages.h"

namespace engine {
namespace {

int box = -1;

// It lies beside the data folder, which snapshots copy and wipe. Paths of sockets are short, so the folder around is named by its number.
template <class Act>
bool WithPlace(const Act& act) {
  const int folder = open(Files::Persistent().parent_path().c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
  if (folder < 0) return false;
  sockaddr_un place{AF_UNIX, {}};
  std::snprintf(place.sun_path, sizeof place.sun_path, "/proc/self/fd/%d/%s-link", folder, Files::Persistent().filename().c_str());
  const bool isDone = act(place);
  close(folder);
  return isDone;
}

}  // namespace

void PostBox::Open() {
  box = socket(AF_UNIX, SOCK_DGRAM | SOCK_CLOEXEC | SOCK_NONBLOCK, 0);
  WithPlace([](const sockaddr_un& place) {
    unlink(place.sun_path);  // a killed game has left it
    return bind(box, reinterpret_cast<const sockaddr*>(&place), sizeof place) == 0;
  });
}

bool PostBox::Send(const std::string& link) {
  const int from = socket(AF_UNIX, SOCK_DGRAM | SOCK_CLOEXEC, 0);
  const bool isSent = WithPlace([&](const sockaddr_un& place) {
    return sendto(from, link.data(), link.size(), 0, reinterpret_cast<const sockaddr*>(&place), sizeof place) >= 0;
  });
  close(from);
  return isSent;
}

AT_STAGE(Input, 0, [] {
  char link[4096];
  const ssize_t size = box < 0 ? -1 : recv(box, link, sizeof link, 0);
  if (size > 0) Links::onLink(std::string(link, static_cast<std::size_t>(size)));
});
AT_MOMENT(Stop, [] {
  if (box < 0) return;
  close(std::exchange(box, -1));
  WithPlace([](const sockaddr_un& place) { return unlink(place.sun_path) == 0; });
});

}  // namespace engine
