#pragma once

#include "panes/tick/board/TickScrollWnd.h"

// The five best bids and asks without other figures, as a ladder or side by side.
class CTickBestBuySellWnd : public CTickScrollWnd {
public:
    static constexpr UINT ID_TOGGLE_LAYOUT = 8987;

    void OnSymbolChanged() override;
    void OnFontChanged() override;

protected:
    void Compose(CBoard& board, const CStockKey& symbol) override;
    void CreateButtons() override;
    void ScrollTo(int position) override { m_topRow = position; }
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnToggleLayout();
    bool IsLadder() const;

    int m_topRow = 0;
    int m_widestVolume = 0;  // the widest volume so far, so that the columns do not move when volumes get shorter
};
