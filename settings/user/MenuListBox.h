#pragma once

#include "platform/controls/ListBox.h"

// CMenuListBox: a list in which each item is an icon with a text below it.
class CMenuListBox : public CListBox {
public:
    void AddItem(UINT icon, cstr text);
    void SetTextLines(int lines);

protected:
    void DrawItemContent(CDC& dc, int index, const CRect& rect) override;
};
