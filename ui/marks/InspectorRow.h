#pragma once

#include "platform/core/String.h"
#include "platform/core/Types.h"

// InspectorRow: one value of a bar, as the inspector shows it. `mark`: "U" risen, "D" fallen, "N" unchanged, or empty.
struct InspectorRow {
    CString label;
    CString value;
    COLORREF color = 0;
    CString mark;

    bool operator==(const InspectorRow&) const = default;
};
