#pragma once

#include "panes/tick/chart/TickChartWnd.h"

// A benchmark that suits the pane's symbol: name, quote, order statistics and price line. A click on the name passes
// the benchmark's symbol to the page.
class CBenchMarkWnd : public CTickChartWnd {
public:
    PaneKind GetPaneKind() const override { return PaneKind::Plain; }

protected:
    std::unique_ptr<CChartSource> MakeSource(CStockKey& symbol) override;
    void AdaptSettings(CTickModeData& copy) const override;
    Menu GetChartMenu() const override { return Menu::Scales; }
    CRect GetChartRect(const CChartDay& day) const override;
    void ComposeBands(CBoard& board, const CChartDay& day) override;
    CString GetNotice() const override;

    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnMouseMove(UINT flags, CPoint point);
    void OnMouseLeave() { SetTitleHot(false); }
    void OnLButtonDown(UINT /*flags*/, CPoint point) { PassBenchmarkToPage(point, FALSE); }
    void OnLButtonDblClk(UINT /*flags*/, CPoint point) { PassBenchmarkToPage(point, TRUE); }

    void SetTitleHot(bool isHot);
    void PassBenchmarkToPage(CPoint click, BOOL openLinked);
    const CFontRef& GetTitleFont() const { return GetModeData().GetLargerFont(FontKind::Text); }
    CRect GetRow(int row) const;  // where row number `row` below the title is

    bool m_tradesWithoutSessions = false;
    bool m_isCentered =
        false;  // true: the benchmark's reference price is in the middle, unless the user has chosen a scale
    CRect m_title;
    bool m_isTitleHot = false;
};
