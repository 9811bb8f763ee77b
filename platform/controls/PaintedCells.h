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
bool IsMeantFor(CWnd& list, const CSeen<PaintedCells>& seen, CPoint point, cstr rowKey);

// NotePressSent: the press that is being handled has sent the order, or the cancel, of the record that it hit. Once
// that record has gone, its user expects another one there; no other press may make a list believe so.
void NotePressSent();
