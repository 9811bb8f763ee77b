#pragma once

#include "platform/core/Geometry.h"
#include "platform/core/String.h"
#include "platform/windows/Seen.h"

class CWnd;

// PaintedCells: places of a list's rows and columns on the screen, each with the key of its record or column.
struct PaintedCells {
    struct Band {
        int begin;
        int end;
        CString key;

        bool operator==(const Band&) const = default;
    };

    bool operator==(const PaintedCells&) const = default;

    std::vector<Band> rows, columns;
};

// Whether the press that is being handled can have been meant for the record with that key, which is at `point` now.
// Where the press before has taken the one that stood there away, the user expects another.
bool IsMeantFor(CWnd& list, const CSeen<PaintedCells>& seen, CPoint point, cstr rowKey, cstr lastPressedKey = "");
