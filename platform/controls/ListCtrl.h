#pragma once

#include "platform/controls/HeaderCtrl.h"
#include "platform/controls/InPlaceEdit.h"
#include "platform/controls/PaintedCells.h"
#include "platform/controls/RowSelection.h"
#include "platform/controls/TypedStart.h"

#include <deque>

class CImageList;

// Views of a list, which has exactly one of them: large pictures in rows, a table, names in several columns, names in
// one column.
constexpr DWORD LVS_ICON = 0, LVS_REPORT = 1, LVS_SMALLICON = 2, LVS_LIST = 3, LVS_TYPEMASK = 3;
// Further styles of a list, which can be combined.
constexpr DWORD LVS_SINGLESEL = 0x4, LVS_EDITLABELS = 0x200, LVS_NOCOLUMNHEADER = 0x4000, LVS_NOSORTHEADER = 0x8000;
// Every list behaves as if it had LVS_SHOWSELALWAYS and LVS_EX_FULLROWSELECT.
constexpr DWORD LVS_SHOWSELALWAYS = 0x8, LVS_EX_FULLROWSELECT = 0x20;
constexpr DWORD LVS_EX_GRIDLINES = 0x1, LVS_EX_CHECKBOXES = 0x4;

constexpr int LVSIL_NORMAL = 0, LVSIL_SMALL = 1;
constexpr UINT LVCFMT_LEFT = DT_LEFT, LVCFMT_RIGHT = DT_RIGHT, LVCFMT_CENTER = DT_CENTER;
// Widths for SetColumnWidth: LVSCW_AUTOSIZE fits a column to its texts. LVSCW_AUTOSIZE_USEHEADER also fits it to its
// title, and makes the last column fill the list.
constexpr int LVSCW_AUTOSIZE = -1, LVSCW_AUTOSIZE_USEHEADER = -2;
constexpr UINT LVIS_FOCUSED = 0x1, LVIS_SELECTED = 0x2, LVIS_CHECKED = 0x2000;
constexpr UINT LVNI_ALL = 0, LVNI_FOCUSED = LVIS_FOCUSED, LVNI_SELECTED = LVIS_SELECTED;

// Notifications with an NMLISTVIEW; NM_CLICK, NM_DBLCLK and NM_RCLICK have one, too. A non-zero result of
// LVN_ITEMCHANGING refuses the change.
constexpr int LVN_ITEMCHANGING = -100, LVN_ITEMCHANGED = -101, LVN_DELETEITEM = -103, LVN_DELETEALLITEMS = -104,
              LVN_COLUMNCLICK = -108;
// Notifications with an NMLVDISPINFO. A non-zero result refuses LVN_BEGINLABELEDIT, but accepts the new text of
// LVN_ENDLABELEDIT.
constexpr int LVN_BEGINLABELEDIT = -105, LVN_ENDLABELEDIT = -106;
constexpr int LVN_KEYDOWN = -155;

struct NMLISTVIEW {
    NMHDR hdr;
    int iItem = -1;
    int iSubItem = 0;
    UINT uNewState = 0;
    UINT uOldState = 0;
    CPoint ptAction;
    DWORD_PTR lParam = 0;
};

struct NMLVDISPINFO {
    NMHDR hdr;
    int iItem = -1;
    std::optional<CString> text;  // nullopt: the user has cancelled
};

struct NMLVKEYDOWN {
    NMHDR hdr;
    UINT wVKey = 0;
};

// NM_CUSTOMDRAW comes before each cell is drawn; the handler may change the colours.
struct NMLVCUSTOMDRAW {
    NMHDR hdr;
    int iItem = 0;
    int iSubItem = 0;
    COLORREF clrText = 0;
    COLORREF clrTextBk = CLR_NONE;
};

// Items with a picture, a check box and texts in columns. Calls with a wrong index change nothing and return 0, -1 or
// an empty value. The notifications of the header reach the list's owner, too. If an item moves under the pointer just
// before a press, the press clears the selection. Otherwise a button beside the list could act on the item that was
// selected before.
class CListCtrl : public CRowView {
public:
    void SetView(DWORD view);
    DWORD GetView() const { return GetStyle() & LVS_TYPEMASK; }
    void SetExtendedStyle(DWORD style);
    DWORD GetExtendedStyle() const { return m_extendedStyle; }
    void SetImageList(const CImageList* images, int kind);  // `images` must outlive the list

    // Columns
    int InsertColumn(int index, cstr title, UINT alignment = LVCFMT_LEFT, int width = 100);
    int GetColumnWidth(int index) const { return m_header.GetItem(index).width; }
    void SetColumnWidth(int index, int width);
    CHeaderCtrl* GetHeaderCtrl() { return &m_header; }

    int InsertItem(int index, cstr text, int image = -1);
    BOOL DeleteItem(int index);
    void DeleteAllItems();
    int GetItemCount() const { return static_cast<int>(m_items.size()); }
    CString GetItemText(int index, int column = 0) const;
    void SetItemText(int index, int column, cstr text);
    DWORD_PTR GetItemData(int index) const { return IsItem(index) ? m_items[index].data : 0; }
    void SetItemData(int index, DWORD_PTR data);
    void SetItemImage(int index, int image);
    void SetItemIcon(int index, UINT iconId);  // the icon is shown in place of an image
    int FindItem(cstr text) const;             // -1: none
    int FindItemData(DWORD_PTR data) const;
    // Sorts the items. `isBefore` gets their present indexes.
    void SortItems(const std::function<bool(int first, int second)>& isBefore);

    // An item's state: its LVIS_ bits in `mask`. SetItemState notifies the owner as if the user had made the change.
    UINT GetItemState(int index, UINT mask) const;
    BOOL SetItemState(int index, UINT state, UINT mask);  // changes the state of one item or, if `index` is -1, of all
    BOOL GetCheck(int index) const { return GetItemState(index, LVIS_CHECKED) != 0; }
    void SetCheck(int index, BOOL check = TRUE) { SetItemState(index, check ? LVIS_CHECKED : 0, LVIS_CHECKED); }
    // returns the next item after `after` with these LVNI_ flags; -1: there is none
    int GetNextItem(int after, UINT flags) const;
    int GetSelectedCount() const { return m_selection.GetCount(); }
    std::vector<int> GetSelectedItems() const { return {m_selection.GetRows().begin(), m_selection.GetRows().end()}; }
    void SelectItem(int index);  // selects this item only, and shows it

    void EnsureVisible(int index, BOOL /*partly*/ = FALSE) { ScrollIntoView(index / GetItemsPerRow()); }
    CRect GetItemRect(int index) const;  // empty when the item is out of sight
    CRect GetSubItemRect(int index, int column) const;
    int HitTest(CPoint point) const;  // -1: no item
    CEdit* EditLabel(int index);

protected:
    // Draws one cell; the item's background is drawn already, and the text colour is set.
    virtual void DrawCell(CDC& dc, int index, int column, const CRect& cell);
    virtual void DrawItemPicture(CDC& dc, int index, const CRect& place);

    int CountRows() const override { return (GetItemCount() + GetItemsPerRow() - 1) / GetItemsPerRow(); }
    int MeasureRow(int row) const override;
    void DrawRow(CDC& dc, int row, const CRect& rect) override;
    CString GetEmptyText() const override;
    void Paint(CDC& dc) override;
    CRect GetRowsArea() const override;
    int GetContentWidth() const override { return GetView() == LVS_REPORT ? m_header.GetTotalWidth() : 0; }
    void OnScrolled() override;
    void PreSubclassWindow() override;
    LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override;
    BOOL OnNotify(WPARAM wParam, LPARAM lParam, LRESULT* result) override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    // Message handlers, defined in ListCtrlView.cpp.
    void OnSize(UINT, int, int) { LayOut(); }
    LRESULT OnSetFont(WPARAM, LPARAM);
    void OnLButtonDown(UINT flags, CPoint point);
    void OnLButtonUp(UINT flags, CPoint point);
    void OnLButtonDblClk(UINT flags, CPoint point);
    void OnRButtonDown(UINT flags, CPoint point);
    void OnRButtonUp(UINT flags, CPoint point);
    void OnKeyDown(UINT key, UINT repeat, UINT flags);
    void OnChar(UINT character, UINT repeat, UINT flags);

private:
    struct Item {
        std::vector<CString> texts;
        int image = -1;
        UINT iconId = 0;
        DWORD_PTR data = 0;
        bool checked = false;
        int serial = 0;
    };

    // LabelParts: the parts of an item's first cell.
    struct LabelParts {
        CRect check;
        CRect picture;
        CRect text;
    };

    bool IsItem(int index) const { return index >= 0 && index < GetItemCount(); }
    bool ChangeSelection(const CRowSelection& wanted);
    bool Choose(int index, CRowSelection::Way way);
    BOOL ChangeCheck(int index, bool checked);
    NMLISTVIEW DescribeChange(int index, UINT newState) const;
    void EndLabelEdit(int index, std::optional<CString> text);

    // identifies the items in a row, so that IsMeantFor can tell whether they have changed
    CString GetRowKey(int row) const override;
    void LayOut();
    bool HasHeader() const
    {
        return GetView() == LVS_REPORT && !HasStyle(LVS_NOCOLUMNHEADER) && m_header.GetItemCount() > 0;
    }
    CSize GetPictureSize() const;
    int GetTileWidth() const;
    int GetItemsPerRow() const;
    LabelParts SplitLabel(CRect cell) const;
    void DrawItemAt(CDC& dc, int index);
    bool IsOnCheckBox(int index, CPoint point) const;
    std::optional<int> ItemAfterKey(UINT key) const;
    NMLISTVIEW DescribeClick(CPoint point) const;

    std::deque<Item> m_items;  // a deque, because logs insert the newest item at the front
    int m_lastSerial = 0;
    CRowSelection m_selection;
    CTypedStart m_typed;
    CHeaderCtrl m_header;
    CInPlaceEdit m_labelEdit;
    const CImageList* m_images[2] = {};  // indexed by LVSIL_NORMAL and LVSIL_SMALL
    DWORD m_extendedStyle = 0;
    bool m_hasIcons = false;
    bool m_clicking = false;
};

using CXTListCtrl = CListCtrl;
