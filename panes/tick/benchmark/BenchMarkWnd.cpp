/*
 * Shows a benchmark chosen for the pane's symbol, with a clickable name and figures above a price
 * chart. MakeSource picks the benchmark, sets up a separate key for it and sets two flags about
 * its kind; AdaptSettings turns these flags and the pane's settings into those of the chart.
 * GetChartRect and ComposeBands divide the window by the same row grid. ComposeBands also stores
 * the place of the name, which the mouse handlers use for highlighting and clicks.
 */
#include "panes/tick/benchmark/BenchMarkWnd.h"

#include "app/symbols/SymbolText.h"
#include "panekit/framework/PaneWnd.h"
#include "panes/tick/benchmark/BenchmarkFigures.h"
#include "panes/tick/chart/ChartDay.h"
#include "platform/drawing/Theme.h"
#include "ui/grid/FieldColors.h"

namespace {

constexpr const char* DEFAULT_BENCHMARK = "TSE.TW";
constexpr const char* HOME_RATE = "TWD.FX";

// The trades of the benchmark, each in a column of its own. When the chart is full, it scrolls so that the newest trade
// stands at 80 % of the width.
class CBenchmarkSource : public CChartSource {
public:
    using CChartSource::CChartSource;

    int GetFirstColumn(int tradeCount, int room) const override
    {
        // The chart moves on in steps of a fifth of its columns, not with each trade. With room
        // for 100 the step is 20: at 99 trades column 0 is first, at 100 trades column 20, which
        // puts the newest in the 80th place, and at 120 trades column 40. The lower bound of 1
        // avoids a division by zero when fewer than five columns fit.
        const int step = std::max(1, room / 5);
        return tradeCount < room ? 0 : ((tradeCount - room) / step + 1) * step;
    }
};

// Returns the benchmark to show for `symbol`: the first one in its list of the chosen kind, even if the user has not
// ticked it.
CString SelectBenchmark(cstr symbol)
{
    CTickBenchmarkList benchmarks = CTickBenchmarkList::Load(symbol);
    const std::vector<BenchmarkEntry>& offered = benchmarks.GetOffered(benchmarks.kind);
    return offered.empty() ? CString(DEFAULT_BENCHMARK) : offered.front().symbol;
}

// GetChartRect and ComposeBands must both use this condition; if they differed, the chart could
// cover the statistics or leave a gap.
bool HasStatistics(const CStockAttr& benchmark)
{
    return benchmark.GetSymbolType() == SymbolType::MarketIndex;
}

const TickView<CBenchMarkWnd> view{TickKind::Market};

}  // namespace

const MessageMap CBenchMarkWnd::s_messages{&CTickChartWnd::s_messages,
                                           {
                                               {WM_MOUSEMOVE, &CBenchMarkWnd::OnMouseMove},
                                               {WM_MOUSELEAVE, &CBenchMarkWnd::OnMouseLeave},
                                               {WM_LBUTTONDOWN, &CBenchMarkWnd::OnLButtonDown},
                                               {WM_LBUTTONDBLCLK, &CBenchMarkWnd::OnLButtonDblClk},
                                           }};

std::unique_ptr<CChartSource> CBenchMarkWnd::MakeSource(CStockKey& symbol)
{
    auto benchmark = std::make_unique<CStockKey>();
    if (!benchmark->Setup(SelectBenchmark(symbol.GetID())))
        return nullptr;
    // The limits read below come from the quote, so it is updated first. The flags are set before
    // the source takes over the key.
    benchmark->UpdateQuote();
    const int type = benchmark->GetSymbolType();
    m_tradesWithoutSessions = type == SymbolType::Rate && !benchmark->IsMyID(HOME_RATE);
    m_isCentered =
        type == SymbolType::Futures || type == SymbolType::Option || type == SymbolType::QuantityIndex
        || (type == SymbolType::Stock && (benchmark->GetQuote().limitDown <= 0 || benchmark->GetQuote().limitUp <= 0));
    return std::make_unique<CBenchmarkSource>(std::move(benchmark));
}

void CBenchMarkWnd::AdaptSettings(CTickModeData& copy) const
{
    const CTickModeData& pane = GetModeData();
    const bool goesByTrades = pane.m_chart == TickChartStyle::Lightning
                              || (pane.m_chart != TickChartStyle::Minutes && m_tradesWithoutSessions);
    // The reset comes first so that it cannot undo the choices that follow.
    copy.ResetChartToPlain();
    copy.m_chart = goesByTrades ? TickChartStyle::Lightning : TickChartStyle::Microscope;
    copy.m_volume = VolumeDisplay::None;
    copy.m_showMaxMinPrice = false;
    copy.m_yScale =
        m_isCentered && pane.m_yScale == PriceRangeMode::BySymbol ? PriceRangeMode::Centered : pane.m_yScale;
    copy.m_percent = pane.m_percent;
    copy.m_yLabel = pane.m_yLabel;
    copy.m_lineWidth = pane.m_lineWidth;
}

CRect CBenchMarkWnd::GetChartRect(const CChartDay& day) const
{
    CRect rect = GetClientRect();
    rect.top = GetRow(BENCHMARK_QUOTE_ROWS + (HasStatistics(day.GetSymbol()) ? MARKET_STATISTICS_ROWS : 0)).top;
    return rect;
}

void CBenchMarkWnd::ComposeBands(CBoard& board, const CChartDay& day)
{
    const CStockKey& benchmark = day.GetSymbol();
    const CTickModeData& settings = GetModeData();
    const CString name = GetSymbolDisplayText(benchmark.GetID(), settings.m_showSymbolID ? ShownId::Yes : ShownId::No);
    const COLORREF nameColor = GetSymbolNameColor(benchmark.GetID(), &GetColors());
    m_title = {GetRow(0).left, 0, GetRow(0).left + GetTitleFont().CalcTextSize(name).cx, GetRow(0).top};
    board.AddText(m_title & GetClientRect(), name, nameColor, GetTitleFont());
    // Without highlighting an empty box is added instead of none: boards are compared position by
    // position, and a missing item would shift all later ones and could make them count as
    // changed.
    board.AddBox(m_isTitleHot ? CRect(m_title.left, m_title.bottom - 2, m_title.right, m_title.bottom - 1) : CRect(),
                 nameColor);

    const QuoteCellStyle style{GetColors(), settings.GetFont(FontKind::Text), settings.GetFont(FontKind::BoldDigits)};
    AddFieldGrid(board, GetRow(0), MakeBenchmarkQuote(benchmark, GetColors()), BENCHMARK_QUOTE_COLUMNS, style);
    if (HasStatistics(benchmark))
        AddHeadedTable(board, GetRow(BENCHMARK_QUOTE_ROWS), MakeMarketStatistics(benchmark, GetColors()), style);
}

// Returns the text shown in place of the benchmark. It depends on the user's right to the benchmark, not to the pane's
// own symbol.
CString CBenchMarkWnd::GetNotice() const
{
    return GetDay() && GetHost().IsKindSupported(GetKind()) ? GetWithheldNotice(GetDay()->GetSymbol())
                                                            : GetUnsupportedNotice();
}

void CBenchMarkWnd::OnMouseMove(UINT /*flags*/, CPoint point)
{
    // Asks for WM_MOUSELEAVE, without which the highlight would stay when the pointer leaves the
    // window.
    TrackMouseEvent();
    SetTitleHot(m_title.PtInRect(point));
}

void CBenchMarkWnd::SetTitleHot(bool isHot)
{
    // The exchange stores the new state and yields the old one, so moves within the name cause no
    // update.
    if (std::exchange(m_isTitleHot, isHot) != isHot)
        FollowMarket();
}

void CBenchMarkWnd::PassBenchmarkToPage(CPoint click, BOOL openLinked)
{
    // A double click on the name gets here twice, first as a plain press with FALSE, then with
    // TRUE.
    if (CPaneWnd* pane = GetHostPane(); pane && HasContent() && m_title.PtInRect(click))
        pane->SetPageSymbol(CString(GetDay()->GetSymbol().GetID()), openLinked, TRUE);
}

CRect CBenchMarkWnd::GetRow(int row) const
{
    // With a text height of 15 pixels the rows are 16 apart, so row 2 begins 32 pixels below row
    // 0.
    const int height = GetModeData().GetFont(FontKind::Text).GetHeight() + 1;
    const int top = GetTitleFont().GetHeight() + Measure::cellPadding + row * height;
    return {Measure::cellPadding, top, GetClientRect().right - Measure::cellPadding, top + height};
}
