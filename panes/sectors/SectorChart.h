#pragma once

#include "panes/breadth/Plot.h"
#include "platform/controls/ToolTipCtrl.h"

class CSectorPaneWnd;
class CStockKey;

// An upright bar for each row of the table of sectors, in its order.
class CSectorChart : public CWnd {
public:
    explicit CSectorChart(CSectorPaneWnd& pane);

    CStockKey* GetStockKeyAt(CPoint screenPoint) const;  // the symbol whose bar or name is there
    INT_PTR OnToolHitTest(CPoint point, TOOLINFO* info) const override;

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    struct Label {
        CString text;
        CRect rect;
    };
    struct Layout {
        PlotScale scale;
        int rowCount = 0;           // the number of horizontal grid lines; 0: the window is too small
        std::vector<CRect> slots;   // the room for each sector's bar, in the order of the table
        std::vector<Label> labels;  // the sectors' names, in the order of the table; none when there is no room
    };

    // Messages
    int OnCreate(CREATESTRUCT* cs);
    void OnPaint();
    void OnMouseMove(UINT flags, CPoint point);
    void OnMouseLeave() { SetHotRow(-1); }
    BOOL OnSetCursor(CWnd* under, UINT hitTest, UINT message);
    void OnLButtonDown(UINT flags, CPoint point);
    void OnLButtonDblClk(UINT flags, CPoint point);
    void OnColorSetChanged() { Invalidate(); }

    Layout Plan() const;
    std::vector<Label> FitLabels(const std::vector<CRect>& slots, int lineCount, int letters) const;
    int HitTest(CPoint point) const;  // the sector whose bar or name is at `point`, as row of the table; -1: none
    void SetHotRow(int row);
    bool IsShare() const;

    // The steps of drawing, in their order
    void DrawVerticalTitle(CDC& dc) const;
    void DrawAxis(const CPlotPainter& painter, const Layout& layout) const;
    void DrawBars(CDC& dc, const Layout& layout) const;
    void DrawLabels(CDC& dc, const Layout& layout) const;

    CSectorPaneWnd& m_pane;
    int m_hotRow = -1;
    CToolTipCtrl m_tips;
};
