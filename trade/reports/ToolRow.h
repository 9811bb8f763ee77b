#pragma once

#include "platform/controls/XTButton.h"

#include <initializer_list>
#include <optional>

// CNumberButton: shows a number after its caption, such as that of the ticked orders. It always keeps room for the
// number: if the button grew, or those beside it moved, the user might press the wrong one.
class CNumberButton : public CXTButton {
public:
    explicit CNumberButton(const char* format = " ●%d", int mostNumber = 9);

    void ShowNumber(std::optional<int> number);  // nullopt: shows only the caption
    CString GetWidestText() const;

private:
    CString GetCaption() const;

    const char* m_format;
    int m_mostNumber;
};

// Arranges controls of a dialog in one row at the top of `room`, and removes that row from `room`. Hidden controls are
// skipped. If the row is too narrow, only the drop-down lists shrink.
void ArrangeToolRow(CWnd& dialog, CRect& room, std::initializer_list<int> fromLeft,
                    std::initializer_list<int> fromRight = {});
