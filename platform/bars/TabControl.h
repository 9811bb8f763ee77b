#pragma once

#include "platform/core/String.h"
#include "platform/windows/Wnd.h"

class CDC;

enum XTPTabPosition { xtpTabPositionTop, xtpTabPositionBottom };

// A flat strip of tabs. A tab may have a page: a child window that fills the rest while its tab is the chosen one.
// When the user chooses another tab the parent gets WM_NOTIFY with TCN_SELCHANGE.
class CXTPTabControl : public CWnd {
public:
    BOOL Create(DWORD style, const CRect& rect, CWnd* parent, UINT id);
    void SetPosition(XTPTabPosition position);
    void SetTabHeight(int height);

    // inserts a tab; the first tab of all is chosen at once
    int InsertItem(int index, cstr caption, HWND page = {}, LPARAM data = 0);
    BOOL DeleteItem(int index);
    void DeleteAllItems();

    int GetItemCount() const { return static_cast<int>(m_items.size()); }
    CString GetItemCaption(int index) const;
    void SetItemCaption(int index, cstr caption);
    LPARAM GetItemData(int index) const;
    // AddItemNews adds `count` to the number of news that a tab shows, with a dot, until the user chooses it. The
    // chosen tab shows no news.
    void AddItemNews(int index, int count = 1);
    int GetItemNews(int index) const;
    void SetItemPage(int index, HWND page);
    CRect GetItemRect(int index) const;
    int GetTabsWidth() const;  // width of all tabs when none is made narrower
    int HitTest(CPoint point) const;

    int GetCurSel() const { return m_current; }
    void SetCurSel(int index);  // chooses a tab without notifying the parent

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    struct Item {
        CString caption;
        HWND page = {};
        LPARAM data = 0;
        CRect rect;
        int news = 0;
    };

    void OnPaint();
    void OnLButtonDown(UINT flags, CPoint point);
    void OnMouseMove(UINT flags, CPoint point);
    void OnMouseLeave();

    bool Has(int index) const { return index >= 0 && index < GetItemCount(); }
    int WidthOf(const Item& item) const;
    static CString NewsOf(const Item& item);
    void Reposition();
    void DrawTab(CDC& dc, int index) const;

    std::vector<Item> m_items;
    int m_current = -1;
    int m_hot = -1;
    int m_tabHeight = 28;
    XTPTabPosition m_position = xtpTabPositionTop;
};
