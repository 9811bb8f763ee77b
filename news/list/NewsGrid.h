#pragma once

#include "news/store/NewsArray.h"
#include "ui/grid/Grid.h"
#include "ui/widgets/Buttons.h"
#include "ui/widgets/PlainControls.h"

class CFontRef;

// A list of headlines with its scroll bar. While new ones come, a list that was scrolled or walked back keeps its
// headlines in view and selected; one at the top follows the newest. It never takes the focus: its owner hands it keys.
class CNewsGrid : public CGrid {
public:
    struct Look {
        bool hasMarker = true;
        bool hasLatestButton = false;
        int selectionColor = 0;  // a colour number; 0: the selected row has no ground of its own
    };

    // Notifications; GetSelectedItem tells which headline.
    // a headline was clicked; if the parent does not answer, it opens in the news bar
    static constexpr int HEADLINE_OPENED = 8080;
    static constexpr int SELECTION_CHANGED = 8081;  // the selection has changed in any other way

    CNewsGrid(const CNewsArray& news, Look look);

    BOOL Create(CWnd* parent, UINT id);
    void SetTextFont(const CFontRef& font);
    void SetFocused(bool isFocused);

    // After its rows have changed
    void Reset();   // the rows are others: back to the newest
    void Resync();  // call it when some rows came or went

    bool OnKey(UINT key);  // false: the grid has no use for the key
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
    int RowAtText(CPoint point) const;  // the row whose time or title is there; -1: none
    int GetPageRows() const { return std::max(GetVisibleRowCount(), 1); }
    bool IsBare() const;

    const CNewsArray& m_news;
    const Look m_look;
    const CFontRef* m_font;
    int m_top = 0;
    int m_selected = 0;
    NewsItemPtr m_topItem;  // the headline by which the list finds its place again
    NewsItemPtr m_selectedItem;
    int m_hoverRow = -1;
    bool m_isFocused = true;

    CFlatScrollbar m_scrollBar;
    CVELIconButton m_latestButton;
    CVELToolTip m_tips;
};
