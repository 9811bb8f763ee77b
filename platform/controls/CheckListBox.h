#pragma once

#include "platform/controls/ListBox.h"

// CCheckListBox: a list with a check box before each text. A click on the box, a double click or the space bar ticks or
// unticks it. The owner then gets CLBN_CHKCHANGE, and GetCurSel returns the item.
class CCheckListBox : public CListBox {
public:
    int GetCheck(int index) const { return IsItem(index) ? m_items[index].check : BST_UNCHECKED; }
    void SetCheck(int index, int check);
    BOOL IsEnabled(int index) const { return IsItem(index) && m_items[index].enabled; }
    void Enable(int index, BOOL enabled = TRUE);

protected:
    void DrawItemContent(CDC& dc, int index, const CRect& rect) override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    // Messages
    void OnLButtonDown(UINT flags, CPoint point);
    void OnLButtonDblClk(UINT flags, CPoint point);
    void OnKeyDown(UINT key, UINT repeat, UINT flags);

private:
    void Switch(int index);
};

using CXTCheckListBox = CCheckListBox;
