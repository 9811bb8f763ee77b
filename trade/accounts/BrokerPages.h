// Web pages of the active broker that concern the user's login.
#pragma once

#include "protocol/broker/LoginRecords.h"

// The values are numbers of views in the broker's configuration.
enum class BrokerPage { Password = 10014, Certificates = 11101 };

// Opens the page in a browser window of the program. False when the broker has no such page.
bool OpenBrokerPage(BrokerPage page, const AccInfo& account = {});
