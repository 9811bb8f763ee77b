#pragma once

#include "platform/core/String.h"
#include "platform/core/Types.h"

// InspectorRow: a line of the values of a bar. The mark is "U" risen, "D" fallen, "N" unchanged, or empty.
struct InspectorRow {
    CString label;
    CString value;
    COLORREF color = 0;
    CString mark;

    bool operator==(const InspectorRow&) const = default;
};
