#pragma once

#include "platform/controls/InPlaceEdit.h"

#include <unordered_map>

class CImageList;

// The number of an item; 0: none. Calls with the number of a deleted item do nothing.
using HTREEITEM = std::uint32_t;
constexpr HTREEITEM TVI_ROOT = 0, TVI_FIRST = 0xFFFF0001, TVI_LAST = 0xFFFF0002, TVI_SORT = 0xFFFF0003;

constexpr DWORD TVS_EDITLABELS = 0x8, TVS_CHECKBOXES = 0x100;
// Every tree behaves as if it had these three styles.
constexpr DWORD TVS_HASBUTTONS = 0x1, TVS_LINESATROOT = 0x4, TVS_SHOWSELALWAYS = 0x20;
constexpr UINT TVE_COLLAPSE = 1, TVE_EXPAND = 2, TVE_TOGGLE = 3;

// Notifications with an NMTREEVIEW; NM_CLICK, NM_DBLCLK and NM_RCLICK have one, too. A non-zero result refuses
// TVN_SELCHANGING, TVN_ITEMEXPANDING and TVN_BEGINLABELEDIT, but accepts the new text of TVN_ENDLABELEDIT.
constexpr int TVN_SELCHANGING = -401, TVN_SELCHANGED = -402, TVN_ITEMEXPANDING = -405, TVN_ITEMEXPANDED = -406;
constexpr int TVN_BEGINLABELEDIT = -410, TVN_ENDLABELEDIT = -411, TVN_KEYDOWN = -412, TVN_CHECKCHANGED = -419;

struct NMTREEVIEW {
    NMHDR hdr;
    HTREEITEM hItem = 0;
    UINT action = 0;              // what has happened: a TVE_ value or, for TVN_KEYDOWN, the pressed key
    std::optional<CString> text;  // text of an edited label; nullopt: the user has cancelled
};

// Shows a tree of items with pictures and check boxes.
class CTreeCtrl : public CRowView {
public:
    void SetImageList(const CImageList* images);  // `images` must outlive the tree

    HTREEITEM InsertItem(cstr text, HTREEITEM parent = TVI_ROOT, HTREEITEM after = TVI_LAST);
    HTREEITEM InsertItem(cstr text, int image, int selectedImage, HTREEITEM parent, HTREEITEM after = TVI_LAST);
    BOOL DeleteItem(HTREEITEM item);
    void DeleteAllItems();
    int GetCount() const { return static_cast<int>(m_nodes.size()) - 1; }

    CString GetItemText(HTREEITEM item) const { return NodeOf(item).text; }
    void SetItemText(HTREEITEM item, cstr text);
    DWORD_PTR GetItemData(HTREEITEM item) const { return NodeOf(item).data; }
    void SetItemData(HTREEITEM item, DWORD_PTR data);
    void SetItemImage(HTREEITEM item, int image, int selectedImage);
    void SetItemIcon(HTREEITEM item, UINT iconId);  // the icon is shown in place of an image
    int GetCheck(HTREEITEM item) const { return NodeOf(item).check; }
    void SetCheck(HTREEITEM item, int check = BST_CHECKED);  // sends no notification

    HTREEITEM GetRootItem() const { return GetChildItem(TVI_ROOT); }
    HTREEITEM GetParentItem(HTREEITEM item) const { return NodeOf(item).parent; }
    HTREEITEM GetChildItem(HTREEITEM item) const { return ItemHasChildren(item) ? NodeOf(item).children.front() : 0; }
    std::vector<HTREEITEM> GetChildItems(HTREEITEM item) const { return NodeOf(item).children; }
    BOOL ItemHasChildren(HTREEITEM item) const { return !NodeOf(item).children.empty(); }
    HTREEITEM GetNextSiblingItem(HTREEITEM item) const { return SiblingOf(item, 1); }
    HTREEITEM GetPrevSiblingItem(HTREEITEM item) const { return SiblingOf(item, -1); }

    HTREEITEM GetSelectedItem() const { return IsItem(m_chosen) ? m_chosen : 0; }
    BOOL SelectItem(HTREEITEM item);
    BOOL Expand(HTREEITEM item, UINT action);
    bool IsExpanded(HTREEITEM item) const { return NodeOf(item).expanded; }
    void EnsureVisible(HTREEITEM item);
    CRect GetItemRect(HTREEITEM item) const { return GetRowRect(RowOf(item)); }
    HTREEITEM HitTest(CPoint point) const { return ItemOfRow(RowFromPoint(point)); }
    CEdit* EditLabel(HTREEITEM item);

protected:
    int CountRows() const override { return static_cast<int>(GetRows().size()); }
    int MeasureRow(int row) const override;
    void DrawRow(CDC& dc, int row, const CRect& rect) override;
    void OnScrolled() override { m_labelEdit.Accept(); }
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    // Messages
    void OnLButtonDown(UINT flags, CPoint point);
    void OnLButtonDblClk(UINT flags, CPoint point);
    void OnRButtonUp(UINT flags, CPoint point);
    void OnKeyDown(UINT key, UINT repeat, UINT flags);

private:
    struct Node {
        CString text;
        HTREEITEM parent = 0;
        int depth = -1;
        std::vector<HTREEITEM> children;
        int image = -1;
        int selectedImage = -1;
        UINT iconId = 0;
        DWORD_PTR data = 0;
        int check = BST_UNCHECKED;
        bool expanded = false;
    };

    struct RowParts {
        CRect button;
        CRect check;
        CRect picture;
        CRect text;
    };

    bool IsItem(HTREEITEM item) const { return item != TVI_ROOT && m_nodes.contains(item); }
    const Node& NodeOf(HTREEITEM item) const;  // returns the data of an item; a deleted item has empty ones
    void Change(HTREEITEM item, const std::function<void(Node&)>& change);
    HTREEITEM SiblingOf(HTREEITEM item, int step) const;
    bool IsBelow(HTREEITEM item, HTREEITEM ancestor) const;
    void Forget(HTREEITEM item);
    void ShapeChanged();
    const std::vector<HTREEITEM>& GetRows() const;
    void ListRowsBelow(HTREEITEM item) const;
    int RowOf(HTREEITEM item) const;
    HTREEITEM ItemOfRow(int row) const { return row >= 0 && row < CountRows() ? GetRows()[row] : 0; }
    RowParts SplitRow(HTREEITEM item, CRect row) const;
    bool NotifyOf(int code, HTREEITEM item, UINT action = 0);
    void SwitchCheck(HTREEITEM item);
    void EndLabelEdit(HTREEITEM item, std::optional<CString> text);

    std::unordered_map<HTREEITEM, Node> m_nodes{{TVI_ROOT, {}}};
    HTREEITEM m_lastMade = 0;
    HTREEITEM m_chosen = 0;
    // m_rows lists the items that have a row, from top to bottom. nullopt: the tree has changed, so the list is made
    // anew when it is needed.
    mutable std::optional<std::vector<HTREEITEM>> m_rows;
    const CImageList* m_images = nullptr;
    CInPlaceEdit m_labelEdit;
};
