#pragma once

#include "platform/menus/Menu.h"
#include "platform/windows/Wnd.h"

// Shows the items of one open menu, and scrolls when they are taller than the screen. CMenuTracker handles its input.
class CPopupMenuWnd : public CWnd {
public:
    static constexpr int none = -1;
    static constexpr int edge = 4;  // pixels around the rows

    // Leaves out hidden items and separators that separate nothing. Rows that don't fit into `room` pixels stand
    // closer.
    CPopupMenuWnd(const CMenu& menu, int room);

    bool IsEmpty() const { return m_items.empty(); }
    CSize GetNeededSize() const;
    void Show(const CRect& screenRect, CWnd* owner);

    const MenuItem* GetItem(int index) const;
    CRect GetItemScreenRect(int index) const;
    int HitTest(CPoint screenPoint) const;
    // -1 at the upper arrow of a long menu, 1 at the lower one, otherwise 0
    int ScrollDirectionAt(CPoint screenPoint) const;
    // returns the next item that can be chosen, starting again at the other end; `none` if there is none
    int NextEnabled(int from, int step) const;
    std::vector<int> FindByAccessKey(char key) const;

    int GetSelected() const { return m_selected; }
    void Select(int index);
    void Reveal(int index);
    void ScrollByRows(int rows);

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnPaint();

    void PlaceRows(int rowHeight, int separatorHeight);
    bool Scrolls() const;
    CRect GetRowsArea() const;
    CRect GetItemRect(int index) const;
    void ScrollTo(int offset);
    void DrawItem(CDC& dc, int index) const;

    std::vector<MenuItem> m_items;
    std::vector<int> m_tops;  // top of each row, then the bottom of the last
    int m_selected = none;
    int m_scrolled = 0;  // pixels by which the rows are scrolled
};
