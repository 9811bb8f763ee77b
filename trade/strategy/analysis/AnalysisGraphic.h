#pragma once

#include "platform/drawing/DC.h"
#include "platform/windows/Wnd.h"
#include "trade/strategy/analysis/AnaList.h"

// A tip beside the mouse pointer: the price there, and the value of each line.
class CAnalysisGraphicTipWindow : public CWnd {
public:
    struct Entry {
        CString name, value;
        COLORREF color;
    };

    void Show(CWnd& owner, std::vector<Entry> entries, CPoint screenPoint);

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnPaint();
    void OnMouseMove() { ShowWindow(SW_HIDE); }

    // the tip's lines: price of the index, value at the pointer, name of the value, then one line for each curve
    std::vector<Entry> m_entries;
};

// A graph over the price of the index: the profit or one of the Greeks, with a curve for each leg and one for the
// combination.
class CAnalysisGraphic : public CWnd {
public:
    explicit CAnalysisGraphic(const CAnaList& model)
        : m_model(model)
    {
    }

    void Refresh();  // reads the lines from the model again, and repaints

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnPaint();
    void OnMouseMove(UINT flags, CPoint point);
    void OnMouseLeave();
    void OnLButtonDown() { SetFocus(); }
    UINT OnGetDlgCode();
    void OnKeyDown(UINT key);

    CRect GetPlot() const;
    CString FormatValue(double value) const;  // formats a value like the numbers at the axis
    FinePoint Place(double point, double value) const;
    int PointToX(double point) const { return static_cast<int>(std::lround(Place(point, 0).x)); }
    int ValueToY(double value) const { return static_cast<int>(std::lround(Place(0, value).y)); }

    // Functions that draw the graph, in the order in which they are called.
    void DrawValueAxis(CDC& dc) const;
    void DrawPriceAxis(CDC& dc) const;
    void DrawCurves(CDC& dc);
    COLORREF GetLineColor(const CAnaList::Line& line);

    void ShowTip(CPoint point);

    const CAnaList& m_model;
    std::vector<CAnaList::Line> m_lines;
    double m_scale = 0;  // value at the upper edge of the plot; the lower edge is its negative
    CString m_widestLabel;
    std::optional<CPoint> m_cursor;
    CAnalysisGraphicTipWindow m_tip;
};
