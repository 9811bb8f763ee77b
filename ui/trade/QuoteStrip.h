#pragma once

#include "platform/controls/Control.h"
#include "platform/windows/Seen.h"
#include "ui/trade/OrderQuote.h"

struct NyDNotify;

// The live prices of an order's product, in cells of one width that fill a line and go on in the next.
class CQuoteStrip : public CControl {
public:
    static constexpr int QSN_CHANGED = 0x10;  // control event: the market has moved
    static constexpr int QSN_PICKED = 0x11;   // notification with a Pick: a price was clicked

    struct Pick {
        NMHDR hdr;
        double price = 0;
        char side = NyT_BS::None;    // the side that the price belongs to
        bool isDoubleClick = false;  // the second press of a double click, after a Pick for the first
    };

    using CellSource = std::vector<OrderQuoteCell> (*)(const COrder&);

    explicit CQuoteStrip(CellSource source = SummaryCellsOf, int leastCellWidth = 108);
    ~CQuoteStrip() override;

    void Follow(const COrder& order);

protected:
    void Paint(CDC& dc) override;
    void PreSubclassWindow() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    using Cells = std::vector<OrderQuoteCell>;

    // Messages
    void OnQuoteEvent(WPARAM event, const NyDNotify* notice);
    void OnLButtonDown(UINT flags, CPoint point);
    void OnColorSetChanged() { Invalidate(); }

    void Subscribe(const std::array<CString, 3>& ids);
    bool Reread();
    CRect GetCellRect(int index) const;

    const CellSource m_source;
    const int m_leastCellWidth;
    COrder m_order;
    std::array<CString, 3> m_subscribed;
    CSeen<Cells> m_cells;
};
