#pragma once

#include "panes/tick/board/TickScrollWnd.h"
#include "panes/tick/trades/TradeRows.h"

// A list of trades. It follows the newest trade until the user scrolls away; then the rows in view stay. This class
// lists the day's trades in board lots; derived classes override MakeRows.
class CTickTSWnd : public CTickScrollWnd {
public:
    static constexpr UINT ID_TOGGLE_ORDER = 39464;

    void OnSymbolChanged() override;
    void OnShowContent(bool shown) override;
    void OnNyDDataNotify(int event, const NyDNotify& notice, bool changed) override;
    void OnFontChanged() override { ResetColumns(); }
    void SyncCursorTick(int trade) override;

protected:
    enum class RowOrder {
        OfPane,       // the user chooses one order for all lists of the pane
        OfView,       // the user chooses the order for this view; not stored
        OldestFirst,  // always the oldest first
        Table,        // the rows keep the order of the table, and the list does not scroll to new rows
    };

    // makes the rows of the list; called by each OnSymbolChanged. May return null
    virtual std::unique_ptr<CTradeRows> MakeRows(CStockKey& symbol);
    virtual RowOrder GetRowOrder() const { return RowOrder::OfPane; }
    // The area of column titles and rows. Derived classes may return less, and fill the rest in Compose.
    virtual CRect GetListRect() const { return GetContentRect(); }
    const CTradeRows* GetRows() const { return m_rows.get(); }
    CRect GetPinnedRowRect() const;  // the place of a row that does not scroll, below the list
    int GetPinnedRowHeight() const;

    void Compose(CBoard& board, const CStockKey& symbol) override;
    void CreateButtons() override;
    bool AreButtonsWanted() const override;
    void ScrollTo(int position) override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    struct ShownRow {
        int row;
        CRect rect;
    };

    void OnToggleOrder();

    void ResetColumns();
    void UpdateButton();
    std::vector<ShownRow> ChooseRows();
    // Makes the column's cells for `rows`, and the column wide enough for their texts.
    std::vector<QuoteCell> MakeCells(TradeColumn& column, const std::vector<ShownRow>& rows) const;
    void AddGrounds(CBoard& board, const std::vector<ShownRow>& rows) const;
    void AddColumn(CBoard& board, const TradeColumn& column, const std::vector<ShownRow>& rows,
                   std::vector<QuoteCell>& cells) const;

    const CFontRef& GetCellFont(const TradeColumn& column = {}) const;
    CRect GetRowRect(int place) const;
    int GetRowsInView() const;
    int GetNewestPage() const;  // the first row in view when the list is scrolled to the newest row
    bool IsLatestOnTop() const;

    std::unique_ptr<CTradeRows> m_rows;
    std::vector<TradeColumn> m_columns;
    // The oldest row in view after the user has scrolled; nothing: the list follows the newest trade.
    std::optional<int> m_heldRow;
    int m_cursorTrade = -1;  // the trade that the chart's inspector is on; -1: none
    bool m_isOwnLatestOnTop = false;
};
