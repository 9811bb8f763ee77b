#pragma once

#include "platform/windows/Wnd.h"
#include "ui/grid/QuoteCell.h"
#include "ui/style/FontSize.h"

// Shows name, price, change and percentage of one symbol in a line. What doesn't fit is left out, except the name.
class CQuoteStripWnd : public CWnd {
public:
    // Sent to the parent when the user clicks or double-clicks the symbol's name.
    static constexpr int NAME_CLICKED = 1;
    static constexpr int NAME_DBLCLK = 2;

    static int GetHeight(const CFontSize& font);

    // Shows the quote of `symbol`, or nothing if it is null. Returns true if the strip now needs another width.
    bool ShowQuote(const CStockKey* symbol, const CFontSize& font);
    cstr GetSymbol() const { return m_symbol; }
    // Width that the strip needs. It only grows while symbol and font stay the same.
    int MeasureQuoteStrip() const { return m_width; }
    CRect GetNameRect() const;

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnPaint();
    void OnMouseMove(UINT flags, CPoint point);
    void OnMouseLeave() { SetNameHot(false); }
    void OnLButtonDown(UINT flags, CPoint point);
    void OnLButtonDblClk(UINT flags, CPoint point);

    QuoteCellStyle GetCellStyle();
    void SetNameHot(bool isHot);

    CString m_symbol;
    CFontSize m_font;
    std::vector<QuoteCell> m_cells;  // cells from left to right, the name first
    int m_width = 0;
    int m_nameWidth = 0;
    bool m_isNameHot = false;
};
