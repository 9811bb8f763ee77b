#pragma once

#include "panes/tick/board/TickBoardWnd.h"
#include "platform/controls/ToolTipCtrl.h"

// CMiniQuoteSearchWnd: a line of a symbol: its name behind the badge of a halt, last price, change and volume, as far
// as there is room.
class CMiniQuoteSearchWnd : public CTickBoardWnd {
public:
    void SetFields(std::set<int> fields) { m_fields = std::move(fields); }  // some of the five fields, in fixed order
    int GetNeededHeight(CSize) const override { return GetRowHeight() + 2; }

protected:
    void Compose(CBoard& board, const CStockKey& symbol) override;
    CString GetNotice() const override { return {}; }
    INT_PTR OnToolHitTest(CPoint point, TOOLINFO* info) const override;

private:
    std::optional<std::set<int>> m_fields;  // nullopt: all
    CRect m_statusBox;
    CToolTipCtrl m_tips;
};
