#pragma once

#include "platform/controls/ListBox.h"

// CMenuListBox: items are icons with their text below, which may have several lines. An item's data is its icon.
class CMenuListBox : public CListBox {
public:
    void AddItem(UINT icon, cstr text);
    void SetTextLines(int lines);

protected:
    void DrawItemContent(CDC& dc, int index, const CRect& rect) override;
};
