#pragma once

#include "platform/core/Types.h"

enum class UserAccess { LoggedOut, NoExchanges, Full };

// False: the command is grey and does not run, whichever object handles it.
bool PassesCommandGate(UINT command, UserAccess access);
