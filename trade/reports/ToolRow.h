#pragma once

#include "platform/controls/XTButton.h"

#include <initializer_list>

// CNewsButton tells behind its caption how much has come that the user has not seen. Its room is as wide without news:
// if the buttons beside it moved when they come, a press on its way would hit another one.
class CNewsButton : public CXTButton {
public:
    void ShowNews(int count);
    CString GetWidestText() const;
};

// Lays controls of a dialog side by side across the top of `room`, and takes that strip from it. Hidden ones get no
// place. The drop-down lists give way when the row is short; the others are as wide as their texts.
void ArrangeToolRow(CWnd& dialog, CRect& room, std::initializer_list<int> fromLeft,
                    std::initializer_list<int> fromRight = {});
