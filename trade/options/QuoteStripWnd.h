#pragma once

#include "platform/windows/Wnd.h"
#include "ui/grid/QuoteCell.h"
#include "ui/style/FontSize.h"

// Name, price, change and percent of one symbol in a line. What does not fit is left out, but for the name.
class CQuoteStripWnd : public CWnd {
public:
    // Control events
    static constexpr int NAME_CLICKED = 1;
    static constexpr int NAME_DBLCLK = 2;

    static int GetHeight(const CFontSize& font);

    // A null `symbol` shows nothing. True: the strip now needs another width.
    bool ShowQuote(const CStockKey* symbol, const CFontSize& font);
    cstr GetSymbol() const { return m_symbol; }
    int MeasureQuoteStrip() const { return m_width; }  // width of the strip; only grows while symbol and font stay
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
    std::vector<QuoteCell> m_cells;  // the name first
    int m_width = 0;
    int m_nameWidth = 0;
    bool m_isNameHot = false;
};
