#pragma once

#include "platform/windows/Wnd.h"

// CTradeBarRows: fits the rows of an order form into its window. In the template, they have their greatest width and
// height.
class CTradeBarRows {
public:
    explicit CTradeBarRows(const CWnd& form);

    void TakeTemplate();
    // AddLine adds a control that was created after TakeTemplate, so that Fit places it, too.
    void AddLine(const CWnd& line);
    int GetLeastHeight() const;  // the height at which the rows are as close together as possible
    void Fit();

private:
    void FitHeight();
    void FitButtons();
    void PackLegs(const CRect& secondLeg, int end);
    void SqueezeEntryRows(int amountTop);
    // makes the row fit between its left edge and `end`; false: it is still too wide
    bool SqueezeRow(const CRect& row, int end);

    const CWnd& m_form;
    std::map<HWND, CRect> m_designed;
    int m_designedHeight = 0;
    // where the controls are now: as in m_designed, but with less space between the rows if the window is low
    std::map<HWND, CRect> m_places;
};
