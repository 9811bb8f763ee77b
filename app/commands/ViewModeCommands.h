// The commands of a main frame that put it away.
#pragma once

#include "platform/core/Types.h"

namespace ViewModeCommand {
enum : UINT { Mini = 6266, Hidden = 6267 };
}
