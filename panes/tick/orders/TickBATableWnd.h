#pragma once

#include "panes/tick/board/TickScrollWnd.h"
#include "panes/tick/orders/OrderFigures.h"

// All orders behind a symbol's price: a stock's order book, the brokers of an emerging or Hong Kong stock, or the
// order statistics of a market or a contract.
class CTickBATableWnd : public CTickScrollWnd {
public:
    static constexpr UINT ID_WITHOUT_LIMITS = 1101;
    static constexpr UINT ID_WITH_LIMITS = 1102;
    static constexpr UINT ID_FIRST_SCOPE = 1103;  // in the order of OrderScope
    static constexpr UINT ID_LAST_SCOPE = 1106;

    static bool IsContentApplicable(const CStockAttr& symbol);

    void OnSymbolChanged() override;

protected:
    CString GetNotice() const override;
    void Compose(CBoard& board, const CStockKey& symbol) override;
    void OnContentShown(bool shown) override;
    void CreateButtons() override;
    void ScrollTo(int position) override { m_topRow = position; }
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnScopeCommand(UINT id);
    void OnLimitCommand(UINT id);

    void ComposeLists(CBoard& board, const CStockKey& symbol);
    void ComposeMarket(CBoard& board, const CStockKey& index, CRect area);
    void LayoutControls(CRect band);
    OrderScope GetScope() const;

    // Buttons in the order of their ids, from ID_WITHOUT_LIMITS on.
    std::array<CVELTwoStateTextBtn, ID_LAST_SCOPE - ID_WITHOUT_LIMITS + 1> m_switches;
    int m_topRow = 0;
    bool m_needsScrollBar = false;
};

// A market's turnover, traded units and number of trades, for each segment.
class CTickMatchStatisticsWnd : public CTickBoardWnd {
public:
    void OnSymbolChanged() override;

protected:
    CString GetNotice() const override;
    void Compose(CBoard& board, const CStockKey& index) override;
};
