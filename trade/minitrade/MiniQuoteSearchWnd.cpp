/*
 * Composes a quote line from left to right: status mark, name, then the figures. Each step takes
 * its room from `line`, so the order of the calls is the order on the screen. Compose also records
 * where the mark lies, and OnToolHitTest uses that to show the trading status as a tooltip.
 */
#include "trade/minitrade/MiniQuoteSearchWnd.h"

#include "modules/records/StockKey.h"
#include "panes/tick/board/Tables.h"
#include "panes/tick/quote/PanelValues.h"
#include "platform/resources/Resources.h"
#include "ui/marks/TradeStatus.h"
#include "ui/numbers/FieldTexts.h"

void CMiniQuoteSearchWnd::Compose(CBoard& board, const CStockKey& symbol)
{
    const QuoteCellStyle style{GetColors(), GetTextFont(), GetDigitFont()};
    CRect line = GetClientRect().Deflated(SIDE_MARGIN, 0);
    m_statusBox = line;
    AddStatusMark(board, line, symbol, Lot::Board, style);
    // AddStatusMark moves line.left past the mark. If the line began at 4 and now begins at 20,
    // the box is 4 to 20; without a mark it is empty.
    m_statusBox.right = line.left;
    // The tooltip is created at the first mark and then kept.
    if (!m_statusBox.IsRectEmpty() && !m_tips.m_hWnd && m_tips.Create(this))
        m_tips.AddHitTestTool(this);

    const auto shows = [&](int field) { return !m_fields || m_fields->contains(field); };
    if (shows(Field::Name)) {
        const QuoteCell name = MakeQuoteCell(symbol.GetID(), &symbol, Field::Name, style.colors);
        AddWords(board, line, name.text, name.color, style.textFont);
    }
    const CPanelValues values(symbol, MarketScope::Whole, style.colors);
    std::vector<HeadlineItem> items;
    const std::pair<int, CString> figures[] = {{Field::Last, {}},
                                               {Field::Change, {}},
                                               {Field::ChangePercent, "%"},
                                               {Field::TotalVolume, GetVolumeUnitText(symbol)}};
    for (const auto& [field, unit] : figures) {
        // The index counts the figures really shown, so hidden fields leave no gaps.
        if (shows(field))
            items.push_back({values.MakeCell(field), static_cast<int>(items.size()), unit});
    }
    AddHeadline(board, line, std::move(items), style);
}

INT_PTR CMiniQuoteSearchWnd::OnToolHitTest(CPoint point, TOOLINFO* info) const
{
    const CStockKey* symbol = GetStockKey();
    const auto status = symbol && m_statusBox.PtInRect(point)
                            ? GetTradeStatus(symbol->GetField(Field::State), symbol->GetField(Field::DeferredMatch))
                            : std::nullopt;
    // -1 tells the tooltip that there is nothing at this point.
    if (!status)
        return -1;
    *info = {m_hWnd, 0, m_statusBox, LoadString(status->text)};
    return 0;
}
