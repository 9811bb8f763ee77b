#pragma once

#include "news/store/NewsArray.h"
#include "ui/grid/Grid.h"
#include "ui/widgets/Buttons.h"
#include "ui/widgets/PlainControls.h"

class CFontRef;

// A list of headlines with a scroll bar. At the top it follows the newest headline. Otherwise the visible and selected
// ones stay while new ones arrive. The list never has the focus: its owner passes the keys to OnKey.
class CNewsGrid : public CGrid {
public:
    struct Look {
        bool hasMarker = true;
        bool hasLatestButton = false;
        int selectionColor = 0;  // colour number of the selected row's background; 0: none
    };

    // HEADLINE_OPENED tells the parent that the user has clicked a headline; GetSelectedItem returns it. If the parent
    // does not handle this notification, the headline opens in the news bar.
    static constexpr int HEADLINE_OPENED = 8080;
    // Notification that another headline was selected, but not by a click.
    static constexpr int SELECTION_CHANGED = 8081;

    CNewsGrid(const CNewsArray& news, Look look);

    BOOL Create(CWnd* parent, UINT id);
    void SetTextFont(const CFontRef& font);
    void SetFocused(bool isFocused);

    void Reset();  // shows the list after all its rows were replaced, from the newest one on
    // Shows the list after some rows were added or removed, without scrolling. With `keepsSelected` a newer headline is
    // not selected in place of the newest one: its text is in use.
    void Resync(bool keepsSelected = false);

    bool OnKey(UINT key);  // handles a key that the owner passes on; false when the list does not use it
    int GetSelected() const { return m_selected; }
    int GetTop() const { return m_top; }
    NewsItemPtr GetSelectedItem() const { return m_news.GetItem(m_selected); }

    int GetTextHeight() const override;
    INT_PTR OnToolHitTest(CPoint point, TOOLINFO* info) const override;

protected:
    void CalcColumnRects() override;
    void DrawRow(int row, const CRect& rowRect, CDC* dc) override;
    void DrawCell(int row, int column, const CRect& cell, CDC* dc) override;
    CString GetNotice() const override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnSize();
    void OnLButtonDown(UINT flags, CPoint point);
    void OnLButtonDblClk(UINT flags, CPoint point);
    void OnMouseMove(UINT flags, CPoint point);
    void OnMouseLeave() { SetHoverRow(-1); }
    BOOL OnMouseWheel(UINT flags, short delta);
    void OnVScroll(UINT code, UINT position);
    void OnLatest() { Select(0); }

    void SetTop(int index);
    void Select(int index);
    void SetHoverRow(int row);
    int RowAtText(CPoint point) const;  // the row whose time or title is at `point`; -1: none
    int GetPageRows() const { return std::max(GetVisibleRowCount(), 1); }
    bool IsBare() const;

    const CNewsArray& m_news;
    const Look m_look;
    const CFontRef* m_font;
    int m_top = 0;
    int m_selected = 0;
    NewsItemPtr m_topItem;  // the first visible headline, by which Resync finds the position again
    NewsItemPtr m_selectedItem;
    int m_hoverRow = -1;
    bool m_isFocused = true;

    CFlatScrollbar m_scrollBar;
    CVELIconButton m_latestButton;
    CVELToolTip m_tips;
};
