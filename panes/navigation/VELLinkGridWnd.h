#pragma once

#include "panes/navigation/LinkGrid.h"
#include "platform/windows/Wnd.h"

class CFontRef;

// A title over a grid of links, in the largest font that fits into the window's width.
class CVELLinkGridWnd : public CWnd {
public:
    struct Item {
        CString caption;
        CString value;
        bool operator==(const Item&) const = default;
    };

    explicit CVELLinkGridWnd(LinkGrid::Order order = LinkGrid::Order::ByRows) { m_grid.order = order; }

    // Returns whether anything has changed. `message` is shown when there are no items.
    bool SetItems(cstr title, std::vector<Item> items, int columns, cstr message = {});
    int GetHotItem() const { return m_hot; }
    void SetHotItem(int item);  // also scrolls to the item; ignores one that does not exist
    void OnKey(UINT key);

    std::function<void(const Item&)> m_onChosen;  // called when the user chooses an item; may destroy the window

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnPaint();
    void OnMouseMove(UINT flags, CPoint point);
    void OnLButtonDown(UINT flags, CPoint point);
    BOOL OnMouseWheel(UINT flags, short delta);
    void OnVScroll(UINT code, UINT position);

    void Arrange();
    void FitInto(CSize room);
    void ScrollTo(int firstRow);
    void Choose() const;
    int WidthOfColumns(const CFontRef& font) const;
    int GetVisibleRowCount() const;
    CRect GetItemRect(int item) const;
    int HitTestItem(CPoint point) const;

    CString m_title;
    CString m_message;
    std::vector<Item> m_items;
    LinkGrid m_grid;
    int m_hot = -1;
    int m_firstRow = 0;
    CPoint m_lastPointer{-1, -1};

    const CFontRef* m_font = nullptr;  // the font of the items; null until the window has a size
    CRect m_cells;
    int m_rowHeight = 1;
};

// CVELNavigateGridWnd fills its columns one after the other.
class CVELNavigateGridWnd : public CVELLinkGridWnd {
public:
    CVELNavigateGridWnd()
        : CVELLinkGridWnd(LinkGrid::Order::ByColumns)
    {
    }
};
