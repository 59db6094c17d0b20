// The console's Subscription tab: local switches that override what the club's record says, and the state of the account.

#include "kit/club/account/authentication_data.h"
#include "kit/club/data/subscription_data_config.h"
#include "kit/core/saved_data.h"
#include "tools/console/debug_console.h"
