/*
 * Builds the accounts' objects when the server is set up and has their addresses served; Identity
 * and Members share one Accounts, and made-up users are served only in testing.
 */
#include "service/routes.h"

#include "service/accounts/serve.h"

namespace service::accounts {

[[maybe_unused]] static const bool accountsAdded = Routes::Add([](httplib::Server& server, const Place& place) {
  const auto accounts = std::make_shared<Accounts>(place.data / "accounts");
  const auto identity = std::make_shared<Identity>(accounts, place.address);
  const auto members = std::make_shared<Members>(accounts);
  ServeIdentity(server, identity);
  ServeConfirmation(server, identity);
  ServeMembers(server, members);
  if (place.isTesting) ServeMadeUpUsers(server, members);
});

}  // namespace service::accounts
