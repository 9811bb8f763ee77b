#pragma once

#include "panes/tick/board/TickBoardWnd.h"
#include "panes/tick/board/TickButton.h"
#include "panes/tick/quote/Book.h"
#include "panes/tick/quote/PanelGeometry.h"
#include "panes/tick/quote/PanelValues.h"

// The quote panel: values with labels, the share of inner and outer volume, then the best bids and asks or the
// market's breadth.
class CTickQuoteWnd : public CTickBoardWnd {
public:
    static constexpr UINT ID_WHOLE_MARKET = 1101;
    static constexpr UINT ID_WITHOUT_WARRANTS = 1102;

    void OnSymbolChanged() override;
    void OnNyDDataNotify(int event, const NyDNotify& notice, bool changed) override;
    void OnFontChanged() override;
    int GetNeededHeight(CSize room) const override;

protected:
    // Returns the fields of the panel; called by each OnSymbolChanged. Derived panels may override MakeLayout, MakeCell
    // and GetLot.
    virtual PanelLayout MakeLayout(const CStockKey& symbol) const;
    virtual QuoteCell MakeCell(const CStockKey& symbol, int field) const;
    virtual Lot GetLot() const { return Lot::Board; }  // the lots whose volumes and orders are shown
    const PanelGeometry& GetGeometry() const { return m_geometry; }

    void Compose(CBoard& board, const CStockKey& symbol) override;
    void OnContentShown(bool shown) override;
    void OnQuotePassed() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    int OnCreate(CREATESTRUCT* cs);
    void OnSize(UINT type, int cx, int cy);
    void OnWholeMarket() { SetScope(MarketScope::Whole); }
    void OnWithoutWarrants() { SetScope(MarketScope::WithoutWarrants); }

    // Parts of Compose. They add rows from `row` on, and move `row` below them.
    void AddFields(CBoard& board, const std::vector<int>& fields, CRect& row) const;
    void PlaceMarketButtons(CRect& row);

    void AddField(CBoard& board, CRect place, int field) const;
    // Returns the places of the panel's parts; nothing if the symbol has no panel.
    std::optional<PanelGeometry> CalcLayout(const CRect& client, PanelAim aim) const;
    void UpdateGeometry();
    MarketScope GetScope() const;
    void SetScope(MarketScope scope);

    PanelLayout m_layout;
    PanelGeometry m_geometry;
    CTickButton m_wholeMarket;
    CTickButton m_withoutWarrants;
};
