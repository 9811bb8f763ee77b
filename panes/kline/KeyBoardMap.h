// Finds the command of a K-line pane for a typed code or a key; 0: none.
#pragma once

#include "platform/core/String.h"
#include "platform/core/Types.h"

// Values of the system parameter KeyBoardType.
namespace KeyBoard {
enum : int { StarCodes, SlashCodes };
}

struct ChartKey {
    enum Modifier { Plain, Control, Alt };

    UINT key = 0;
    Modifier modifier = Plain;

    bool operator==(const ChartKey&) const = default;
};

UINT GetCommandOfCode(int keyBoard, cstr code);  // `code`: such as "/27" or "*04"
UINT GetCommandOfKey(int keyBoard, ChartKey key, bool isToolCurrent);
