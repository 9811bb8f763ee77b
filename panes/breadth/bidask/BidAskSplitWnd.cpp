/*
 * Stacks a chart above a table and lets the pane's settings decide how they share the height and
 * which of them show. CreatePanes has to run before ShowParts, GetChart or GetTable, since these
 * look up the panes that it hands to SetPanes. When the layout changes, OnPanesChanged writes the
 * heights back to the same settings.
 */
#include "panes/breadth/bidask/BidAskSplitWnd.h"

#include "app/MainFrameInterface.h"
#include "panes/breadth/bidask/BidAskChart.h"
#include "panes/breadth/bidask/BidAskPaneWnd.h"
#include "panes/breadth/bidask/BidAskQuoteTable.h"
#include "platform/windows/WindowDC.h"
#include "ui/style/ColorSet.h"

namespace {

enum Part { Chart, Table };

// Splits the window between chart and table. Both keep a least height, so that the user can drag the splitter back.
CArea SplitTwo(int topWeight, int downWeight)
{
    constexpr int SIZE = 1000, LEAST = 20, LEAST_DRAGGED = 5;
    // The weights count only by their ratio: 300 and 100 give 750 of 1000, so the chart ends at
    // 749 and the table starts at 751. Without a positive chart weight nothing is divided, and the
    // chart takes 980.
    const int top =
        topWeight > 0 ? std::clamp(SIZE * topWeight / (topWeight + downWeight), LEAST, SIZE - LEAST) : SIZE - LEAST;
    CArea area({SIZE, SIZE}, {{0, 0, SIZE, top - 1}, {0, top + 1, SIZE, SIZE}});
    area.SetBorder(0);
    area.SetMinSize(LEAST_DRAGGED);
    return area;
}

}  // namespace

const MessageMap CBidAskSplitWnd::s_messages{&CVELSplitWnd::s_messages,
                                             {
                                                 {WM_PAINT, &CBidAskSplitWnd::OnPaint},
                                                 {WM_COLOR_SET_CHANGED, &CBidAskSplitWnd::OnColorSetChanged},
                                             }};

CBidAskSplitWnd::CBidAskSplitWnd(CBidAskPaneWnd& pane)
    : m_pane(pane)
{
}

void CBidAskSplitWnd::CreatePanes()
{
    auto chart = std::make_unique<CBidAskChart>(m_pane);
    auto table = std::make_unique<CBidAskQuoteTable>(m_pane);
    chart->Create(nullptr, "", WS_CHILD | WS_CLIPCHILDREN, {}, this, 1 + Chart);
    table->Create(this, {}, 1 + Table);
    Panes parts;
    // The order must match Part, because GetChart and GetTable fetch a pane by that index and cast
    // it unchecked.
    parts.push_back(std::move(chart));
    parts.push_back(std::move(table));
    SetPanes(SplitTwo(m_pane.Settings().m_topSize, m_pane.Settings().m_downSize), std::move(parts));
}

void CBidAskSplitWnd::ShowParts()
{
    const CBidAskModeData& settings = m_pane.Settings();
    if (!settings.m_showChart)
        GetChart().ReleaseTool();
    // Null stands for both parts. With both flags off, the table is the part shown.
    ZoomPane(settings.m_showChart && settings.m_showTable ? nullptr : GetPane(settings.m_showChart ? Chart : Table));
    GetChart().ShowSettings();
    GetTable().ShowSettings();
}

CBidAskChart& CBidAskSplitWnd::GetChart() const
{
    return static_cast<CBidAskChart&>(*GetPane(Chart));
}

CBidAskQuoteTable& CBidAskSplitWnd::GetTable() const
{
    return static_cast<CBidAskQuoteTable&>(*GetPane(Table));
}

void CBidAskSplitWnd::OnPanesChanged()
{
    m_pane.Settings().m_topSize = GetArea().GetPaneRect(Chart).Height();
    m_pane.Settings().m_downSize = GetArea().GetPaneRect(Table).Height();
    m_pane.SetPageModified(Modified::View);
}

void CBidAskSplitWnd::OnPaint()
{
    CPaintDC dc(this);
    dc.FillSolidRect(GetClientRect(), m_pane.GetColorSet().GetColor(Color::InactiveBorder));
}
