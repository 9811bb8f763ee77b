#pragma once

#include "platform/core/Geometry.h"
#include "platform/core/String.h"
#include "platform/windows/Seen.h"

class CWnd;

// PaintedCells: where the rows and columns of a list were painted, each with the key of its record or column.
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

// IsMeantFor is true if the press that is being handled was aimed at the record `rowKey`, which is at `point` now.
// False: the record came there only just before the press.
bool IsMeantFor(CWnd& list, const CSeen<PaintedCells>& seen, CPoint point, cstr rowKey);

// NotePressSent: call it when the press that is being handled has sent or cancelled the order in its row. If that row
// then disappears, the user expects another one in its place, and his next press there counts at once.
void NotePressSent();
