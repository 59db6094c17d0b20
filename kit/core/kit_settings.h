#pragma once
// KitSettings: what a release of the app sets and the source doesn't know: hosts, identifiers, built-in keys. They stand in
// content/tables/KitSettings/kit.json. Hosts are shipped empty, and an empty host is never asked: nothing leaves the machine
// by itself.

#include <string>
#include <vector>

#include "engine/base/fields.h"

namespace Quillon {

struct KitSettings {
  std::string bundle_id, app_version = "1.0.0";
  std::string config_url_1, config_url_2;         // the two mirrors of the app configuration, each ending in "/"
  std::string event_endpoint;                     // takes reports of damaged saved data
  std::string analytics_url;                      // the server that says which events to report, and where to
  std::string club_url;                           // the club's service; without one the game serves itself
  std::string snapshots_url;                      // where testers share saved games, over https
  std::vector<std::string> account_prefixes;      // beginnings of the bundle ids of the four publishing labels
  std::vector<std::string> privacy_policy_pages;  // of the four labels, when the configuration names none
  std::string console_access;                     // opens the developer console: the SHA-512 digest of a text. None, no console
  // Encrypted values can only be read with the three texts they were written with.
  std::string aes_password, aes_salt, aes_initial_vector;
  FIELDS(bundle_id, app_version, config_url_1, config_url_2, event_endpoint, analytics_url, club_url, snapshots_url, account_prefixes,
         privacy_policy_pages, console_access, aes_password, aes_salt, aes_initial_vector)

  static const KitSettings& Get();
  static void Set(KitSettings settings);  // for tests
};

}  // namespace Quillon
