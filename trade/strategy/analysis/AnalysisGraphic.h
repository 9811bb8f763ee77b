#pragma once

#include "platform/drawing/DC.h"
#include "platform/windows/Wnd.h"
#include "trade/strategy/analysis/AnaList.h"

// Beside the pointer: the price there, and the value of each line.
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

    std::vector<Entry> m_entries;  // the first three are the tip's head
};

// Profit, or one of the Greeks, over the price of the index: a curve for each leg and one for the combination.
class CAnalysisGraphic : public CWnd {
public:
    explicit CAnalysisGraphic(const CAnaList& model)
        : m_model(model)
    {
    }

    void Refresh();  // the model has changed

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnPaint();
    void OnMouseMove(UINT flags, CPoint point);
    void OnMouseLeave();
    void OnLButtonDown() { SetFocus(); }
    UINT OnGetDlgCode();
    void OnKeyDown(UINT key);

    // Places
    CRect GetPlot() const;
    CString FormatValue(double value) const;  // formatted like the axis
    FinePoint Place(double point, double value) const;
    int PointToX(double point) const { return static_cast<int>(std::lround(Place(point, 0).x)); }
    int ValueToY(double value) const { return static_cast<int>(std::lround(Place(0, value).y)); }

    // Drawing, in this order
    void DrawValueAxis(CDC& dc) const;
    void DrawPriceAxis(CDC& dc) const;
    void DrawCurves(CDC& dc);
    COLORREF GetLineColor(const CAnaList::Line& line);

    void ShowTip(CPoint point);

    const CAnaList& m_model;
    std::vector<CAnaList::Line> m_lines;
    double m_scale = 0;  // the value at the plot's top; its negative is at the bottom
    CString m_widestLabel;
    std::optional<CPoint> m_cursor;
    CAnalysisGraphicTipWindow m_tip;
};
