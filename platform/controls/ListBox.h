#pragma once

#include "platform/controls/RowSelection.h"
#include "platform/controls/RowView.h"
#include "platform/controls/TypedStart.h"

constexpr DWORD LBS_SORT = 0x2, LBS_MULTIPLESEL = 0x8, LBS_OWNERDRAWFIXED = 0x10, LBS_EXTENDEDSEL = 0x800,
                LBS_NOSEL = 0x4000;
// Every list box behaves as if it had these three styles.
constexpr DWORD LBS_NOTIFY = 0x1, LBS_HASSTRINGS = 0x40, LBS_NOINTEGRALHEIGHT = 0x100;

constexpr int LBN_SELCHANGE = 1, LBN_DBLCLK = 2, LBN_SETFOCUS = 4, LBN_KILLFOCUS = 5, CLBN_CHKCHANGE = 40;
constexpr int LB_ERR = -1;

// A list of texts, each with a word of data. Calls with a wrong index change nothing and return LB_ERR, 0 or an empty
// text.
class CListBox : public CRowView {
public:
    int AddString(cstr text);
    int InsertString(int index, cstr text);  // inserts an item before the one at `index` or, if that is -1, at the end
    int DeleteString(int index);             // returns how many items are left
    void ResetContent();

    int GetCount() const { return static_cast<int>(m_items.size()); }
    CString GetText(int index) const { return IsItem(index) ? m_items[index].text : CString(); }
    void GetText(int index, CString& text) const { text = GetText(index); }
    void SetText(int index, cstr text);
    DWORD_PTR GetItemData(int index) const { return IsItem(index) ? m_items[index].data : 0; }
    void SetItemData(int index, DWORD_PTR data);

    // The Find functions begin after the item `after`, go on from the top of the list, and ignore upper and lower case.
    int FindString(int after, cstr start) const;
    int FindStringExact(int after, cstr text) const;
    int FindItemData(DWORD_PTR data) const;
    // Returns the item that a typed character leads to, see CTypedStart.
    int FindTyped(int from, UINT character);

    int GetCurSel() const;
    int SetCurSel(int index);  // -1: none
    BOOL GetSel(int index) const { return m_selection.Contains(index); }
    void SetSel(int index, BOOL chosen = TRUE);  // -1: all
    int GetSelCount() const { return m_selection.GetCount(); }
    std::vector<int> GetSelItems() const { return {m_selection.GetRows().begin(), m_selection.GetRows().end()}; }
    int GetCaretIndex() const { return m_selection.GetFocus(); }

    void SetItemHeight(int /*index*/, int height);  // sets the height of all items, not only of one
    int GetItemHeight(int index = 0) const { return MeasureRow(index); }
    CRect GetItemRect(int index) const { return GetRowRect(index); }
    int ItemFromPoint(CPoint point) const { return RowFromPoint(point); }

protected:
    struct Item {
        CString text;
        DWORD_PTR data = 0;
        int check = BST_UNCHECKED;
        bool enabled = true;
    };

    bool IsItem(int index) const { return index >= 0 && index < GetCount(); }
    // Draws an item's content; its background is drawn already.
    virtual void DrawItemContent(CDC& dc, int index, const CRect& rect);
    // ChooseByUser selects an item as a click does, and tells the parent. Returns false if the parent has destroyed
    // this window.
    bool ChooseByUser(int index, CRowSelection::Way way);

    int CountRows() const override { return GetCount(); }
    int MeasureRow(int row) const override;
    void DrawRow(CDC& dc, int row, const CRect& rect) override;
    void PreSubclassWindow() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    // Messages
    void OnLButtonDown(UINT flags, CPoint point);
    void OnLButtonDblClk(UINT flags, CPoint point);
    void OnKeyDown(UINT key, UINT repeat, UINT flags);
    void OnChar(UINT character, UINT repeat, UINT flags);
    void OnSetFocus(CWnd*) { Tell(LBN_SETFOCUS); }
    void OnKillFocus(CWnd*) { Tell(LBN_KILLFOCUS); }

    std::vector<Item> m_items;

private:
    int Find(int after, const std::function<bool(const Item&)>& fits) const;

    CRowSelection m_selection;
    int m_itemHeight = 0;  // 0: the font decides
    CTypedStart m_typed;
};
