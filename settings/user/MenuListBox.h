#pragma once

#include "platform/controls/ListBox.h"

// Each item is an icon, its data, with its text below; the text may have several lines.
class CMenuListBox : public CListBox {
public:
    void AddItem(UINT icon, cstr text);
    void SetTextLines(int lines);

protected:
    void DrawItemContent(CDC& dc, int index, const CRect& rect) override;
};
