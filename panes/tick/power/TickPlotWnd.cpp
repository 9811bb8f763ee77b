/*
 * Lays out and paints charts of buying, selling and their gap, and answers the questions of the
 * drawing tools about them. Rows come from the derived chart: a new symbol or market part reads
 * them afresh, other changes update them, and both paths end in LayOut. LayOut stores the plot,
 * the legend and the two scales, which painting and tools then share, so whoever changes rows,
 * font or size must call it before the next drawing.
 */
#include "panes/tick/power/TickPlotWnd.h"

#include "modules/records/StockKey.h"
#include "panekit/framework/PageView.h"
#include "panekit/tools/ToolMgr.h"
#include "platform/resources/Resources.h"
#include "ui/numbers/NumberTexts.h"
#include "ui/style/ColorSet.h"

#include <cmath>

namespace {

constexpr UINT IDS_NAME = 39016;                                                        // 商品名稱
constexpr UINT IDS_TIME = 39003;                                                        // 時間
constexpr UINT IDS_GAP = 40433;                                                         // 買賣差
constexpr UINT IDS_UNIT = 23372;                                                        // 單位 : %s
constexpr UINT IDS_SYMBOL_HAS_NO = 39122;                                               // 本商品無
constexpr UINT IDS_LOTS = 39110, IDS_CONTRACTS = 39112, IDS_TEN_THOUSAND_LOTS = 39114;  // 張 口 萬張
constexpr UINT IDB_WHOLE_BASE = 7620, IDB_WITHOUT_WARRANTS_BASE = 7668;
constexpr int LONG_PICTURE = 64;

// Has the same order as the lines in ValueOf: buying, selling, traded. A Look may therefore name
// three lines at most.
constexpr int LINE_COLORS[] = {Color::PriceUp, Color::PriceDown, Color::ChartPriceEven};
constexpr double TEN_THOUSAND = 10000;
constexpr int STEPS = 5;
constexpr int RIGHT_MARGIN = 8;
constexpr int LEAST_LINES = 3;  // the least height and width of the chart, in lines of text

double ValueOf(const OrderRow& row, int line)
{
    return line == 0 ? row.buy : line == 1 ? row.sell : row.traded;
}

}  // namespace

const MessageMap CTickPlotWnd::s_messages{
    &CTickChildWnd::s_messages,
    {
        {WM_CREATE, &CTickPlotWnd::OnCreate},
        {WM_SIZE, &CTickPlotWnd::LayOut},
        {WM_LBUTTONDBLCLK, &CTickPlotWnd::OnLButtonDblClk},
        {Command{CModeButtons::ID_FIRST, CModeButtons::ID_SECOND}, &CTickPlotWnd::OnMarketButton},
    }};

void CTickPlotWnd::OnSymbolChanged()
{
    // Without content nothing is read, but the layout still runs, as it also hides the market
    // buttons.
    if (HasContent())
        ReadRows(*GetStockKey());
    LayOut();
}

void CTickPlotWnd::OnNyDDataNotify(int event, const NyDNotify&, bool changed)
{
    if (!changed || !HasContent())
        return;
    // These events can make the rows on hand useless, so they are read from the start; for other
    // events an update is enough.
    if (event == NyDEvent::SymbolTickListChange || RestartsSymbol(event))
        return OnSymbolChanged();
    UpdateRows(*GetStockKey());
    LayOut();
}

// Returns the part of the window that belongs to an area for the tools. If the lines end at 250
// and the gaps span 200 to 300, the gaps get 250 to 300. Only the rectangle is cut: ToY and
// ToValue still use the full scale, so the bars keep their height.
CRect CTickPlotWnd::GetAreaRect(int area) const
{
    CRect rect = GetScale(area).rect;
    if (area == Gaps)  // the area of the gaps may overlap that of the lines
        rect.top = std::max(rect.top, m_lines.rect.bottom);
    return rect;
}

CRect CTickPlotWnd::GetValueAxisRect(int area) const
{
    const CRect rect = GetAreaRect(area);
    // HasContent comes first because GetLook of a derived chart may read the symbol.
    return HasContent() && GetLook().hasLabelsAtRight ? CRect(rect.right, rect.top, GetClientRect().right, rect.bottom)
                                                      : CRect(0, rect.top, rect.left, rect.bottom);
}

CRect CTickPlotWnd::GetTimeAxisRect() const
{
    // The same font height plus 4 that LayOut keeps free below the plot.
    return {m_plot.left, m_plot.bottom, m_plot.right, m_plot.bottom + GetCrossHairFont().GetHeight() + 4};
}

CToolLogicPoint CTickPlotWnd::GetBar(int area, int bar) const
{
    if (!HasRow(bar) || !GetStockKey())
        return {};
    const OrderRow& row = GetRows()[bar];
    // A bar has one value here, which fills all four price places of the point. In the upper area
    // that is buying, so tools that ask for a bar's value get the buying line and not the selling
    // line.
    const double value = area == Lines ? row.buy : row.GetGap();
    return {bar, value, GetStockKey()->GetTradingDate(), row.key, value, value, value, value};
}

int CTickPlotWnd::XToBar(int area, int x) const
{
    // The end is kept from falling below the first row, since a range that runs backwards would
    // not stop properly. With no row in view the result is 0, which callers must still check
    // against the rows. Between two equally near bars the earlier one wins.
    const auto bars = std::views::iota(GetFirstRow(), std::max(GetBarCount(area), GetFirstRow()));
    const auto nearest = std::ranges::min_element(bars, {}, [&](int bar) { return std::abs(RowToX(bar) - x); });
    return nearest == bars.end() ? 0 : *nearest;
}

CString CTickPlotWnd::FormatValue(int /*area*/, double value) const
{
    // Amounts of an index are shown in units of 10000 with one decimal, so 123000 becomes 12.3.
    return GetUnitId() == IDS_TEN_THOUSAND_LOTS ? FormatFixed(value / TEN_THOUSAND, 1) : FormatFixed(value, 0);
}

CString CTickPlotWnd::FormatBarTime(const ChartPlace& place) const
{
    return HasRow(place.point.bar) ? FormatKey(GetRows()[place.point.bar].key) : CString();
}

CString CTickPlotWnd::FormatPointText(const ChartPlace& place) const
{
    if (!HasRow(place.point.bar) || !GetStockKey())
        return {};
    const OrderRow& row = GetRows()[place.point.bar];
    CString text = GetStockKey()->GetName() + " " + FormatKey(row.key);
    for (int line = 0; const UINT name : GetLook().lineNames)
        text += " " + LoadString(name) + ":" + FormatAmount(ValueOf(row, line++));
    return text + " " + LoadString(IDS_GAP) + ":" + FormatGap(row);
}

std::vector<InspectorRow> CTickPlotWnd::BuildToolTexts(const ChartPlace& place)
{
    if (!HasRow(place.point.bar) || !GetStockKey())
        return {};
    const OrderRow& row = GetRows()[place.point.bar];
    const Look look = GetLook();
    const auto color = [this](int number) { return GetColors().GetColor(number); };
    std::vector<InspectorRow> rows{{LoadString(IDS_NAME), GetStockKey()->GetName(), color(Color::Text), {}},
                                   {LoadString(IDS_TIME), FormatKey(row.key), color(Color::Text), {}}};
    for (int line = 0; const UINT name : look.lineNames) {
        rows.push_back({LoadString(name), FormatAmount(ValueOf(row, line)), color(LINE_COLORS[line]), {}});
        // Counted up here and not inside the call above, because the value and the colour both
        // need the same number.
        ++line;
    }
    // A gap of exactly 0 takes the gain colour.
    rows.push_back(
        {LoadString(IDS_GAP), FormatGap(row), color(row.GetGap() < 0 ? look.lossColor : look.gainColor), {}});
    return rows;
}

MarketPart CTickPlotWnd::GetMarketPart() const
{
    // Any stored number other than Whole counts as WithoutWarrants, so an unknown setting still
    // gives a valid part.
    return GetMarketSetting() == static_cast<int>(MarketPart::Whole) ? MarketPart::Whole : MarketPart::WithoutWarrants;
}

void CTickPlotWnd::Draw(CDC& dc)
{
    const CPlotPainter painter(dc, GetColors(), GetCrossHairFont());
    DrawLegend(painter);
    if (m_plot.IsRectEmpty())
        return;
    painter.DrawFrame(m_plot);
    if (GetRows().empty())
        return painter.DrawNoData(m_plot);
    // The order decides what covers what: bars lie over the grid, lines over the bars, and the
    // marks of the tools on top.
    DrawGrid(painter);
    DrawGaps(painter);
    DrawLines(painter);
    DrawToolFeedback(dc);
}

CString CTickPlotWnd::GetUnsupportedNotice() const
{
    return LoadString(IDS_SYMBOL_HAS_NO) + GetTickKindCaption(GetKind());
}

int CTickPlotWnd::OnCreate(CREATESTRUCT*)
{
    m_marketButtons.Create(this, IDB_WHOLE_BASE, IDB_WITHOUT_WARRANTS_BASE, LONG_PICTURE);
    return 0;
}

// A double click switches the inspector on or off.
void CTickPlotWnd::OnLButtonDblClk(UINT /*flags*/, CPoint point)
{
    if (m_plot.PtInRect(point) && IsToolAllowed(Tool::Inspector))
        GetToolMgr()->ChooseTool(Tool::Inspector, *this);
}

void CTickPlotWnd::OnMarketButton(UINT id)
{
    const MarketPart part = id == CModeButtons::ID_FIRST ? MarketPart::Whole : MarketPart::WithoutWarrants;
    // GetMarketSetting returns a reference, so this changes the stored setting itself. It must be
    // set before OnSymbolChanged, which reads the rows for the part that GetMarketPart finds
    // there.
    GetMarketSetting() = static_cast<int>(part);
    GetHost().MarkPageModified(Modified::View);
    OnSymbolChanged();
}

void CTickPlotWnd::LayOut()
{
    const bool hasButtons = HasContent() && HasMarketParts(*GetStockKey());
    m_marketButtons.Show(hasButtons,
                         GetMarketPart() == MarketPart::Whole ? CModeButtons::ID_FIRST : CModeButtons::ID_SECOND);
    const CFontRef& font = GetCrossHairFont();
    const CRect client = GetClientRect();
    m_legend = client;
    m_legend.top = hasButtons ? CModeButtons::BAND_HEIGHT : 0;
    m_legend.bottom = m_legend.top + font.GetHeight() + 2;

    // A first estimate that takes the full width. Half a line stays free at the top, since the
    // highest label is centred on the plot's edge.
    m_plot = {0, m_legend.bottom + font.GetHeight() / 2, client.right - RIGHT_MARGIN,
              client.bottom - font.GetHeight() - 4};
    // In a low window the legend gives way to the chart. With a font 16 high and no buttons, a
    // client height of 90 leaves 70 - 26 = 44, less than 48; without the legend the plot starts at
    // 8 and is 62 high.
    if (m_plot.Height() < LEAST_LINES * font.GetHeight()) {
        m_plot.top = m_legend.top + font.GetHeight() / 2;
        m_legend = {};
    }
    // PlaceScales is called twice: m_plot gets its width only after the widest label is known, which depends on the
    // scales.
    PlaceScales(m_plot, m_lines, m_gaps);
    // FormatLabel reads the scales to choose the decimals, so they must be placed before a label
    // is measured. The top of the lines and the bottom of the gaps, with its minus sign, stand for
    // the widest labels.
    const auto widthOf = [&](double value) { return font.CalcTextSize(FormatLabel(value)).cx; };
    const int labelWidth = std::max(widthOf(m_lines.high), widthOf(m_gaps.low)) + 2 * CPlotPainter::LABEL_GAP;
    // Labels are left out if too little width would remain: with a font 16 high, a client 100 wide
    // and labels of 60 leave 40, less than 48.
    m_hasLabels = client.Width() - labelWidth >= LEAST_LINES * font.GetHeight();
    const bool isAtRight = HasContent() && GetLook().hasLabelsAtRight;
    m_plot.left = m_hasLabels && !isAtRight ? labelWidth : CPlotPainter::LABEL_GAP;
    m_plot.right = m_hasLabels && isAtRight ? client.right - labelWidth : m_plot.right;
    // An empty plot makes Draw stop after the legend.
    if (m_plot.Width() < LEAST_LINES * font.GetHeight() || m_plot.Height() < font.GetHeight())
        m_plot = {};
    PlaceScales(m_plot, m_lines, m_gaps);
    Invalidate();
    // Comes last, when rows, plot and scales agree again.
    OnBarsChanged();
}

UINT CTickPlotWnd::GetUnitId() const
{
    // Without a symbol the type of a stock is assumed, so LayOut can measure labels even then.
    const int type = GetStockKey() ? GetStockKey()->GetSymbolType() : SymbolType::Stock;
    return type == SymbolType::MarketIndex                             ? IDS_TEN_THOUSAND_LOTS
           : type == SymbolType::Futures || type == SymbolType::Option ? IDS_CONTRACTS
                                                                       : IDS_LOTS;
}

CString CTickPlotWnd::FormatAmount(double value) const
{
    return FormatValue(Lines, value) + LoadString(GetUnitId());
}

// Computes the gap from the two rounded figures that the user sees: unrounded, the three might not add up.
CString CTickPlotWnd::FormatGap(const OrderRow& row) const
{
    // For an index, buying 123400 and selling 100600 show as 12.3 and 10.1. The gap is then 2.2,
    // although 22800 alone would round to 2.3.
    const CString buy = FormatValue(Lines, row.buy), sell = FormatValue(Lines, row.sell);
    // Must match the decimals in FormatValue, or the gap would look more or less exact than its
    // two figures.
    const int decimals = GetUnitId() == IDS_TEN_THOUSAND_LOTS ? 1 : 0;
    return FormatFixed(ToDouble(buy) - ToDouble(sell), decimals) + LoadString(GetUnitId());
}

CString CTickPlotWnd::FormatLabel(double value) const
{
    if (GetUnitId() != IDS_TEN_THOUSAND_LOTS)
        return FormatFixed(value, 0);
    const auto isWhole = [](double step) { return std::fmod(step, TEN_THOUSAND) == 0; };
    // All labels share one number of decimals. A top of 500000 has steps of 100000, giving 10, 20
    // and so on; a top of 120000 has steps of 24000 and needs 2.4. Halves of the gap scale are
    // checked only if they are labelled.
    const bool areWhole = isWhole(m_lines.high / STEPS) && (!GetLook().hasGapLabels || isWhole(m_gaps.high / 2));
    return FormatFixed(value / TEN_THOUSAND, areWhole ? 0 : 1);
}

// Writes the name of each line in the colour of that line.
void CTickPlotWnd::DrawLegend(const CPlotPainter& painter) const
{
    if (m_legend.IsRectEmpty())
        return;
    CRect place = m_legend;
    place.left += CPlotPainter::LABEL_GAP;
    const auto draw = [&](cstr text, int color) {
        painter.DrawText(text, place, color, DT_LEFT);
        // Moves the start for the next text, so the names follow one another from left to right.
        place.left += GetCrossHairFont().CalcTextSize(text + "  ").cx;
    };
    const Look look = GetLook();
    for (int line = 0; const UINT name : look.lineNames)
        draw("- " + LoadString(name), LINE_COLORS[line++]);
    // The legend takes the colour of the newest row's gap; without rows it is the gain colour.
    const bool isLoss = !GetRows().empty() && GetRows().back().GetGap() < 0;
    draw("- " + LoadString(IDS_GAP), isLoss ? look.lossColor : look.gainColor);
    draw(Format(LoadString(IDS_UNIT), LoadString(GetUnitId())), Color::Text);
}

void CTickPlotWnd::DrawGrid(const CPlotPainter& painter) const
{
    painter.DrawColumns(m_plot, GetColumns());
    const int lineHeight = GetCrossHairFont().GetHeight() + 1;
    // Five steps need more than five lines of text in height, over 85 pixels for a font 16 high.
    // Otherwise only 0 and the top are marked, so that labels do not overlap.
    const int steps = m_lines.rect.Height() > STEPS * lineHeight ? STEPS : 1;
    for (int step = 0; step <= steps; ++step) {
        const double value = m_lines.high * step / steps;
        painter.DrawGridRow(m_plot, m_lines.ToY(value));
        DrawLabel(painter, value, m_lines.ToY(value));
    }
    // The three labels of the gaps need a line of text each.
    if (!GetLook().hasGapLabels || m_gaps.rect.Height() < 3 * lineHeight)
        return;
    for (const double value : {m_gaps.high / 2, 0.0, m_gaps.low / 2}) {
        painter.DrawGridRow(m_plot, m_gaps.ToY(value));
        DrawLabel(painter, value, m_gaps.ToY(value));
    }
}

void CTickPlotWnd::DrawLabel(const CPlotPainter& painter, double value, int y) const
{
    if (!m_hasLabels)
        return;
    if (GetLook().hasLabelsAtRight)
        painter.DrawRightLabel(FormatLabel(value), m_plot, y, Color::Text);
    else
        painter.DrawLeftLabel(FormatLabel(value), m_plot, y, Color::Text);
}

void CTickPlotWnd::DrawGaps(const CPlotPainter& painter) const
{
    const Look look = GetLook();
    std::vector<CPoint> gains, losses;
    for (int row = GetFirstRow(); row < GetBarCount(Gaps); ++row) {
        const double gap = GetRows()[row].GetGap();
        // RowToX gives the middle of a bar, but a bar is placed by its left edge: 3 pixels to the
        // left for a width of 7, none for a width of 1. A gap of 0 gets no bar.
        if (gap != 0)
            (gap > 0 ? gains : losses).emplace_back(RowToX(row) - look.barWidth / 2, m_gaps.ToY(gap));
    }
    painter.DrawBars(gains, m_gaps.ToY(0), look.gainColor, look.barWidth);
    painter.DrawBars(losses, m_gaps.ToY(0), look.lossColor, look.barWidth);
}

void CTickPlotWnd::DrawLines(const CPlotPainter& painter) const
{
    for (int line = 0; line < std::ssize(GetLook().lineNames); ++line) {
        std::vector<CPoint> points;
        // Starts at the first row in view, as rows before it would lie left of the plot.
        for (int row = GetFirstRow(); row < GetBarCount(Lines); ++row)
            points.emplace_back(RowToX(row), m_lines.ToY(ValueOf(GetRows()[row], line)));
        painter.DrawLine(points, LINE_COLORS[line], GetModeData().m_lineWidth);
    }
}
