#pragma once

#include "panes/tick/board/TickScrollWnd.h"
#include "panes/tick/trades/TickIndex.h"
#include "panes/tick/trades/TradeColumns.h"

// The day's trades, one a row. It follows the newest until the user scrolls away from them; then its rows stay.
class CTickTSWnd : public CTickScrollWnd {
public:
    static constexpr UINT ID_TOGGLE_ORDER = 39464;

    void OnSymbolChanged() override;
    void OnNyDDataNotify(int event, const NyDNotify& record, bool changed) override;
    void OnFontChanged() override { ResetColumns(); }
    void SyncCursorTick(int trade) override;

protected:
    void Compose(CBoard& board, const CStockKey& symbol) override;
    void CreateButtons() override;
    void ScrollTo(int position) override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnToggleOrder();

    void ResetColumns();
    void UpdateButton();
    void TakeNewTrades(const CStockKey& symbol);
    void AddColumn(CBoard& board, const TradeColumn& column, std::span<QuoteCell> cells) const;

    const CFontRef& GetCellFont() const;
    CRect GetRowRect(int row) const;
    int GetRowsInView() const;
    int GetNewestPage() const;  // the first entry in view while the newest is
    bool IsLatestOnTop() const { return GetModeData().m_latestAtTop; }

    std::vector<TradeColumn> m_columns;
    CTickIndex m_entries;
    std::optional<int> m_heldEntry;  // the oldest in view; none: it follows the newest
    int m_cursorTrade = -1;          // where the chart's inspector stands
};
