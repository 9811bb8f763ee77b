#pragma once

#include "platform/windows/Wnd.h"

// CTradeBarRows: places of an order form's rows in the width and height that there is. The template has them at their
// widest.
class CTradeBarRows {
public:
    explicit CTradeBarRows(const CWnd& form);

    void TakeTemplate();
    void AddLine(const CWnd& line);  // stands below the template's controls
    int GetLeastHeight() const;      // height with the rows as close as they may get
    void Fit();

private:
    void FitHeight();
    void FitButtons();
    void PackLegs(const CRect& secondLeg, int end);
    void SqueezeEntryRows(int amountTop);
    bool SqueezeRow(const CRect& row, int end);  // false: the row still reaches beyond `end`

    const CWnd& m_form;
    std::map<HWND, CRect> m_designed;
    int m_designedHeight = 0;
    std::map<HWND, CRect> m_places;  // m_designed, with the rows moved together where the window is low
};
