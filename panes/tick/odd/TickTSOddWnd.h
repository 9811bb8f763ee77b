#pragma once

#include "panes/tick/trades/TickTSWnd.h"
#include "platform/drawing/Brush.h"

// The day's odd-lot trades, or their trial matches. The trade of the closing auction is always shown, below the
// others.
class CTickTSOddWnd : public CTickTSWnd {
public:
    static constexpr UINT ID_TRADES = 1101;
    static constexpr UINT ID_TRIAL_MATCHES = 1102;

    void OnShowContent(bool shown) override;

protected:
    std::unique_ptr<CTradeRows> MakeRows(CStockKey& symbol) override;
    RowOrder GetRowOrder() const override { return RowOrder::OldestFirst; }
    CRect GetListRect() const override;
    void Compose(CBoard& board, const CStockKey& symbol) override;
    void CreateButtons() override;
    void OnContentShown(bool shown) override;

    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    HBRUSH OnCtlColor(CDC* dc, CWnd* control, UINT kind);
    void OnModeButton(UINT id);

    CRect GetTitleRect() const;
    int GetModeButtonsWidth() const;  // the width of the two buttons in the title; 0: they don't fit
    void AddClosingBlock(CBoard& board, const CStockKey& symbol) const;

    CBrush m_ground;
    CButton m_trades;
    CButton m_trialMatches;
};
