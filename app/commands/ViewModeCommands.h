// Commands that replace the main frames by the mini quote window, or hide the whole program.
#pragma once

#include "platform/core/Types.h"

namespace ViewModeCommand {
enum : UINT { Mini = 6266, Hidden = 6267 };
}
