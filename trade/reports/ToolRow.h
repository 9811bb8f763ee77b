#pragma once

#include "platform/controls/XTButton.h"

#include <initializer_list>

// CNewsButton: shows after its caption the number of new orders that the user has not seen. It always keeps room for
// that number: if the buttons beside it moved, the user might press the wrong one.
class CNewsButton : public CXTButton {
public:
    void ShowNews(int count);
    CString GetWidestText() const;
};

// Arranges controls of a dialog in one row at the top of `room`, and removes that row from `room`. Hidden controls are
// skipped. If the row is too narrow, only the drop-down lists shrink.
void ArrangeToolRow(CWnd& dialog, CRect& room, std::initializer_list<int> fromLeft,
                    std::initializer_list<int> fromRight = {});
