#pragma once

#include "ui/grid/Grid.h"
#include "ui/style/FontSize.h"

class CMatchReportRowList;

// The table of match reports, in a pane or a bar. If it is too narrow, the last columns are left out. Its owner passes
// the keys to OnKey.
class CMatchReportGrid : public CGrid {
public:
    explicit CMatchReportGrid(const CMatchReportRowList& rows);

    void SetFonts(const CFontSize& fonts);
    bool OnKey(UINT key);  // handles a key that the owner passes on; false when the table does not use it

    int GetTextHeight() const override { return m_fonts.GetFont(FontKind::Text).GetHeight(); }

protected:
    void CalcColumnRects() override;
    void DrawHeaderCell(int column, const CRect& cell, CDC* dc) override;
    void DrawRow(int row, const CRect& rowRect, CDC* dc) override;
    void DrawCell(int row, int column, const CRect& cell, CDC* dc) override;
    CString GetNotice() const override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnLButtonDown() {}
    void OnLButtonDblClk(UINT flags, CPoint point);
    void OnMouseMove(UINT flags, CPoint point);
    void OnMouseLeave() { SetHoverRow(-1); }
    BOOL OnMouseWheel(UINT flags, short delta);
    void OnVScroll(UINT code, UINT position);

    void SetTop(int index);
    void SetHoverRow(int row);
    int LinkAt(CPoint point) const;  // returns the row whose link is at `point`; -1: there is no link

    const CMatchReportRowList& m_rows;
    CFontSize m_fonts;
    int m_top = 0;
    int m_hoverRow = -1;
};
