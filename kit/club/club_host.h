#pragma once
// ClubHost: where the club's service is. KitSettings may name a host; without one the game serves itself: a service on the loopback
// address and a free port, started beside the first scene. The port is another one in every run, so what is kept on disk holds paths,
// and whoever sends a request asks for the whole address at that moment.

#include <filesystem>
#include <string>

#include "engine/base/signal.h"

namespace Quillon::Subscription {

struct ClubHost {
  static void Start();                                 // the first call acts
  static bool IsReady();                               // the service is there, or can't be had
  static std::string Url(const std::string& address);  // whole ones stay; a path leads to the service; "" when there is none
  static bool IsOurOwn();                              // the game serves itself
  static std::filesystem::path NewestLetterTo(const std::string& address);  // of our own service; none when there is none
  static std::filesystem::path ServiceFolder();        // what our own service keeps: beside the game's data, which snapshots copy and wipe

  static inline constinit engine::Signal<> OnReady;
};

}  // namespace Quillon::Subscription
