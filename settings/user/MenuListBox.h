#pragma once

#include "platform/controls/ListBox.h"

// CMenuListBox: a list of icons, each with one or several lines of text below it. The data of an item are its icon.
class CMenuListBox : public CListBox {
public:
    void AddItem(UINT icon, cstr text);
    void SetTextLines(int lines);

protected:
    void DrawItemContent(CDC& dc, int index, const CRect& rect) override;
};
