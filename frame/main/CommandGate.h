#pragma once

#include "platform/core/Types.h"

enum class UserAccess { LoggedOut, NoExchanges, Full };

// True if the user may run the command now. Otherwise it is grey and does not run, whichever object handles it.
bool PassesCommandGate(UINT command, UserAccess access);
