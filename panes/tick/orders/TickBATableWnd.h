#pragma once

#include "panes/tick/board/TickScrollWnd.h"
#include "panes/tick/orders/OrderFigures.h"

// The orders behind a symbol's price: a stock's whole book, the brokers of an emerging or Hong Kong stock,
// the order statistics of a market or a contract.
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

    std::array<CVELTwoStateTextBtn, ID_LAST_SCOPE - ID_WITHOUT_LIMITS + 1> m_switches;  // by id
    int m_topRow = 0;
    bool m_needsScrollBar = false;
};

// Turnover, units and trades of a market by segment.
class CTickMatchStatisticsWnd : public CTickBoardWnd {
public:
    void OnSymbolChanged() override;

protected:
    CString GetNotice() const override;
    void Compose(CBoard& board, const CStockKey& index) override;
};
