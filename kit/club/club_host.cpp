/*
 * Settles where paths of the club lead. Start either takes the named host at once or builds a
 * server on a worker and goes on in a callback. Both ways end in Found, which stores the address,
 * marks the host as ready and tells the listeners. A server that fails ends there too, with an
 * empty address, so whoever waits goes on and Url answers "" for paths.
 */
#include "kit/club/club_host.h"

#include "engine/base/stages.h"
#include "engine/net/address.h"
#include "engine/net/warm_up.h"
#include "kit/core/kit_settings.h"
#include "kit/core/sdk_debug.h"
#include "service/accounts/letters.h"
#include "service/server.h"

namespace Quillon::Subscription {
namespace {

using Utils::Debug::SDKDebug;

struct {
  int run = 0;  // a service that gets ready after its run has ended is of no use to the next one
  bool isWanted = false, isReady = false;
  std::string address;
  std::shared_ptr<service::Server> own;
} host;

std::filesystem::path LetterFolder() { return ClubHost::ServiceFolder() / "accounts/letters"; }

void Found(const std::string& address) {
  if (host.own) engine::Platform::openedFrom = LetterFolder();
  // Url appends paths that begin with a slash: "host/" and "/data" have to become "host/data".
  host.address = address.ends_with('/') ? address.substr(0, address.size() - 1) : address;
  host.isReady = true;
  ClubHost::OnReady();
}

// On a worker: whatever takes time there must not hold up the first scene.
void ServeOurselves() {
  // The worker fills this slot and the callback empties it; both hold it, so it outlives this
  // function.
  const auto started = std::make_shared<std::shared_ptr<service::Server>>();
  const bool isTesting = SDKDebug::IsServiceInTestMode(SDKDebug::ServiceName::Subscription);
  const auto serve = [started, isTesting, data = ClubHost::ServiceFolder(), content = engine::Files::Shipped()] {
    engine::WarmUp::Network();
    try {
      *started = std::make_shared<service::Server>(0, data, service::Wishes{.content = content, .isTesting = isTesting, .takesEvents = false});
    } catch (const std::exception& problem) {
      engine::Log::Warning(std::string("The club has no service: ") + problem.what());
    }
  };
  engine::Tasks::Run(engine::Program(), serve, [started, run = host.run, awaiting = std::make_shared<engine::Awaiting>()] {
    // If run went from 3 to 4 meanwhile, the late server is let go with its slot.
    if (run != host.run) return;
    host.own = std::move(*started);
    Found(host.own ? host.own->Address() : "");
  });
}

}  // namespace

void ClubHost::Start() {
  if (std::exchange(host.isWanted, true)) return;
  if (const std::string& named = KitSettings::Get().club_url; !named.empty()) Found(named);
  else ServeOurselves();
}

bool ClubHost::IsReady() { return host.isReady; }

std::string ClubHost::Url(const std::string& address) {
  if (!address.starts_with('/')) return engine::IsWebAddress(address) ? address : "";
  // Also "" while the service is still starting, so wait for IsReady before asking for a path.
  return host.address.empty() ? "" : host.address + address;
}

bool ClubHost::IsOurOwn() { return host.own != nullptr; }
std::filesystem::path ClubHost::NewestLetterTo(const std::string& address) {
  return IsOurOwn() ? service::accounts::LetterFolder(LetterFolder()).NewestTo(engine::ToLower(address)) : "";
}

// Joined as text, not as a path: "data" gives its neighbour "data-service", not a folder within
// it.
std::filesystem::path ClubHost::ServiceFolder() { return engine::Files::Persistent().string() + "-service"; }

// Lets go of the server and clears isWanted, so that Start acts again. Only the run number lives
// on, raised by one.
AT_MOMENT(Stop, [] { host = {.run = host.run + 1}; });

}  // namespace Quillon::Subscription
