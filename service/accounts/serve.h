#pragma once
// The roads that lead to the accounts. Their addresses stand in the club's record, too.

#include "service/accounts/identity.h"
#include "service/accounts/members.h"
#include "service/routes.h"

namespace service::accounts {

void ServeIdentity(httplib::Server& server, const std::shared_ptr<Identity>& identity);
void ServeConfirmation(httplib::Server& server, const std::shared_ptr<Identity>& identity);  // the page that letters lead to
void ServeMembers(httplib::Server& server, const std::shared_ptr<Members>& members);
// Google's users. Without Google only those can come who were made up: their codes are "made-up:" and any name.
void ServeMadeUpUsers(httplib::Server& server, const std::shared_ptr<Members>& members);

}  // namespace service::accounts
