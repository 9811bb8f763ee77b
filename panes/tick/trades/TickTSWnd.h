#pragma once

#include "panes/tick/board/TickScrollWnd.h"
#include "panes/tick/trades/TradeRows.h"

// A list of trades, one a row. It follows the newest until the user scrolls away from them; then its rows stay.
// As it stands it lists the day's board lots; a variant overrides MakeRows.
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
        OfPane,       // the user chooses, for all lists of the pane
        OfView,       // the user chooses for this view; not saved
        OldestFirst,  // the user can't choose
        Table,        // the user can't choose, and the list does not follow its end
    };

    virtual std::unique_ptr<CTradeRows> MakeRows(CStockKey& symbol);  // called at each OnSymbolChanged; may answer null
    virtual RowOrder GetRowOrder() const { return RowOrder::OfPane; }
    // Titles and rows. A variant that takes less fills the rest in its own Compose.
    virtual CRect GetListRect() const { return GetContentRect(); }
    const CTradeRows* GetRows() const { return m_rows.get(); }
    CRect GetPinnedRowRect() const;  // right below the list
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
    // widens the column for its texts
    std::vector<QuoteCell> MakeCells(TradeColumn& column, const std::vector<ShownRow>& rows) const;
    void AddGrounds(CBoard& board, const std::vector<ShownRow>& rows) const;
    void AddColumn(CBoard& board, const TradeColumn& column, const std::vector<ShownRow>& rows,
                   std::vector<QuoteCell>& cells) const;

    const CFontRef& GetCellFont(const TradeColumn& column = {}) const;
    CRect GetRowRect(int place) const;
    int GetRowsInView() const;
    int GetNewestPage() const;  // the first row in view while the newest row is in view
    bool IsLatestOnTop() const;

    std::unique_ptr<CTradeRows> m_rows;
    std::vector<TradeColumn> m_columns;
    std::optional<int> m_heldRow;  // the oldest row in view; none: the list follows the newest
    int m_cursorTrade = -1;        // where the chart's inspector stands
    bool m_isOwnLatestOnTop = false;
};
