#pragma once

#include "panes/tick/board/TickBoardWnd.h"
#include "platform/controls/ToolTipCtrl.h"

// CMiniQuoteSearchWnd: shows a symbol in one line: its name, with a badge while its trading is halted, last price,
// change and volume. What doesn't fit is left out.
class CMiniQuoteSearchWnd : public CTickBoardWnd {
public:
    // Chooses which of the line's five fields are shown. Their order never changes.
    void SetFields(std::set<int> fields) { m_fields = std::move(fields); }
    int GetNeededHeight(CSize) const override { return GetRowHeight() + 2; }

protected:
    void Compose(CBoard& board, const CStockKey& symbol) override;
    CString GetNotice() const override { return {}; }
    INT_PTR OnToolHitTest(CPoint point, TOOLINFO* info) const override;

private:
    std::optional<std::set<int>> m_fields;  // fields that the line shows; nullopt: all five
    CRect m_statusBox;
    CToolTipCtrl m_tips;
};
