/*
 * Shows one symbol's trades as a chart and lets the drawing tools work on it. A change of symbol
 * or settings goes through Reload, which builds a new m_day; market data goes through
 * FollowMarket, which updates that day, makes the next picture and invalidates the rectangles that
 * differ. Draw paints the stored m_picture and m_bands without calculating them, so they must be
 * brought up to date first. The tool functions convert bars and values with the same stored plan,
 * which keeps them in line with what is painted. Menu handlers write to the host's settings and
 * finish in OnSettingEdited.
 */
#include "panes/tick/chart/TickChartWnd.h"

#include "modules/alerts/AlertMgrInterface.h"
#include "modules/common/SingleDBChecker.h"
#include "modules/trade/logic/DealMgr.h"
#include "panekit/framework/PageView.h"
#include "panekit/tools/ToolMgr.h"
#include "panes/tick/TickCommands.h"
#include "panes/tick/chart/BenchListDlg.h"
#include "panes/tick/chart/ChartDay.h"
#include "panes/tick/chart/ChartReadOut.h"
#include "panes/tick/chart/IndicatorDlg.h"
#include "platform/drawing/SystemMetrics.h"

namespace {

const TickView<CTickChartWnd> view{TickKind::Chart};

// The id is the base plus the mode's number, so mode 2 gives PriceLabelBase + 2. OnPriceLabels
// subtracts the base again, so the two must change together.
constexpr UINT CommandOf(PriceLabelMode mode)
{
    return TickCommand::PriceLabelBase + static_cast<UINT>(mode);
}

constexpr UINT CommandOf(PriceRangeMode mode)
{
    return TickCommand::PriceRangeBase + static_cast<UINT>(mode);
}

constexpr UINT FIRST_LABELS = CommandOf(PriceLabelMode::Price);
constexpr UINT LAST_LABELS = CommandOf(PriceLabelMode::Percent);
// OnCmdMsg treats FIRST_LABELS to LAST_RANGE as one span of scale commands. The range ids must
// therefore follow the label ids, and a foreign id between them would count as a scale command
// too.
constexpr UINT FIRST_RANGE = CommandOf(PriceRangeMode::BySymbol);
constexpr UINT LAST_RANGE = CommandOf(PriceRangeMode::Centered);

}  // namespace

const MessageMap CTickChartWnd::s_messages{
    &CTickChildWnd::s_messages,
    {
        {WM_SIZE, &CTickChartWnd::OnSize},
        {WM_TRADE_CENTER_CHANGED, &CTickChartWnd::OnOwnPricesChanged},
        {WM_ALERTS_CHANGED, &CTickChartWnd::OnOwnPricesChanged},
        {WM_DESTROY, &CTickChartWnd::OnDestroy},
        {WM_LBUTTONDBLCLK, &CTickChartWnd::OnLButtonDblClk},
        {Command{FIRST_LABELS, LAST_LABELS}, &CTickChartWnd::OnPriceLabels},
        {UpdateCommand{FIRST_LABELS, LAST_LABELS}, &CTickChartWnd::OnUpdatePriceLabels},
        {Command{FIRST_RANGE, LAST_RANGE}, &CTickChartWnd::OnPriceRange},
        {UpdateCommand{FIRST_RANGE, LAST_RANGE}, &CTickChartWnd::OnUpdatePriceRange},
        {Command{TickCommand::Benchmarks}, &CTickChartWnd::OnBenchmarks},
        {Command{TickCommand::BenchmarksFromBar}, &CTickChartWnd::OnBenchmarks},
        {UpdateCommand{TickCommand::Benchmarks}, &CTickChartWnd::OnUpdateBenchmarks},
        {UpdateCommand{TickCommand::BenchmarksFromBar}, &CTickChartWnd::OnUpdateBenchmarks},
        {Command{TickCommand::Indicator}, &CTickChartWnd::OnIndicator},
        {UpdateCommand{TickCommand::Indicator}, &CTickChartWnd::OnUpdateIndicator},
    }};

// Defaulted here, where ChartDay.h is included, because deleting the object in m_day needs the
// complete type CChartDay.
CTickChartWnd::CTickChartWnd() = default;
CTickChartWnd::~CTickChartWnd() = default;

void CTickChartWnd::OnSymbolChanged()
{
    SetToolSymbol(GetStockKey() ? GetStockKey()->GetID() : CString());
    Reload();
}

void CTickChartWnd::OnShowContent(bool shown)
{
    // Showing and hiding both start by dropping the day. Until a Reload builds a new one,
    // FollowMarket returns at once and Draw gets an empty picture and empty bands.
    m_day.reset();
    m_picture = {};
    m_bands = {};
    if (shown) {
        DealMgr()->GetTradeCenter().AddNotifyWnd(m_hWnd);
        if (IAlertMgr* alerts = GetAlertMgr())
            alerts->AddNotifyWnd(m_hWnd);
        // The tooltip window is created once; later calls find its handle and skip this.
        if (!m_tips.GetSafeHwnd() && m_tips.Create(this))
            m_tips.AddHitTestTool(this);
    }
    CTickChildWnd::OnShowContent(shown);
}

void CTickChartWnd::OnDestroy()
{
    DealMgr()->GetTradeCenter().RemoveNotifyWnd(m_hWnd);
    CTickChildWnd::OnDestroy();
}

void CTickChartWnd::OnOwnPricesChanged()
{
    // New own prices don't need a new day. FollowMarket then places the marks again and
    // invalidates those that changed.
    if (m_day)
        m_day->ReloadOwnPrices();
    FollowMarket();
}

std::unique_ptr<CChartSource> CTickChartWnd::MakeSource(CStockKey& symbol)
{
    return std::make_unique<CChartSource>(symbol);
}

void CTickChartWnd::Reload()
{
    CStockKey* symbol = GetStockKey();
    std::unique_ptr<CChartSource> source = symbol ? MakeSource(*symbol) : nullptr;
    // This is a copy, so AdaptSettings can change it for this chart while the host's settings,
    // which the menu handlers edit, stay as they are.
    CTickModeData settings = GetModeData();
    AdaptSettings(settings);
    // Replaces the old day, so a pointer from GetDay must not be kept across a Reload. The width
    // is that of the primary screen and doesn't depend on the pane, and OnSize keeps the day.
    m_day = source ? std::make_unique<CChartDay>(std::move(source), settings, GetSystemMetrics(SM_CXSCREEN)) : nullptr;
    Repaint();
}

void CTickChartWnd::OnSize()
{
    Repaint();
}

// A double click switches the inspector on or off.
void CTickChartWnd::OnLButtonDblClk(UINT /*flags*/, CPoint point)
{
    if (HitTestArea(point) != NO_AREA && IsToolAllowed(Tool::Inspector))
        GetToolMgr()->ChooseTool(Tool::Inspector, *this);
}

void CTickChartWnd::Repaint()
{
    // An empty plan frame forces FollowMarket to plan anew. Otherwise a resized pane with
    // unchanged ranges would keep the plan made for its old size.
    m_picture = {};
    m_bands = {};
    // Needed even though FollowMarket invalidates changes: without a day it returns early, and the
    // previous chart would stay on the screen.
    Invalidate();
    FollowMarket();
}

void CTickChartWnd::OnNyDDataNotify(int event, const NyDNotify& notice, bool changed)
{
    if (!m_day)
        return;
    // The caller's `changed` is replaced if the source has a symbol of its own, because that
    // symbol must judge the event itself.
    if (const CChartSource& source = m_day->GetSource(); source.OwnsSymbol())
        changed = source.GetSymbol().OnNyDSDataNotify(event, &notice);
    const bool bringsCdp = m_day->GetSettings().m_showCDP
                           && ((changed && event == NyDEvent::DBDataChange) || event == NyDEvent::InfoDataChange);
    // A reload is for events that replace the basis of the day; others just extend it.
    // UpdateBenchmarks must stay on the left of `||`, or it would be skipped whenever `changed` is
    // true.
    if (bringsCdp || (changed && (event == NyDEvent::SymbolTickListChange || RestartsSymbol(event))))
        Reload();
    else if (m_day->UpdateBenchmarks(event, notice) || changed)
        FollowMarket();
}

void CTickChartWnd::FollowMarket()
{
    if (!m_day)
        return;
    const CRect client = GetChartRect(*m_day);
    // A copy taken before Update, which may change the ranges; the comparison below depends on
    // this order.
    const ChartRanges oldRanges = m_day->GetRanges();
    m_day->Update(CountLightningColumns(client.Width()));

    // The plan is kept while the ranges stay equal, but curves and marks are renewed on each call.
    // Lightning style gets a new plan each time.
    const bool keepsPlan =
        !m_picture.plan.frame.IsRectEmpty() && !m_day->IsLightningStyle() && m_day->GetRanges() == oldRanges;
    ChartPicture next;
    next.plan = keepsPlan ? m_picture.plan : PlanChart(*m_day, client);
    next.SetCurves(m_day->GetCurves());
    next.marks = PlaceChartMarks(*m_day, next.plan);
    if (!HasContent())
        next = {};
    // Compares the old picture with the new one, so m_picture may be replaced only afterwards. If
    // the content has gone, `next` is empty and the old parts are invalidated.
    for (const CRect& rect : FindChangedRects(m_picture, next, client))
        InvalidateRect(rect);
    m_picture = std::move(next);
    UpdateBands();
    // Comes last, so that BarToX and the other bar functions already answer from the new plan.
    OnBarsChanged();
}

void CTickChartWnd::UpdateBands()
{
    // Needs a day if there is content; FollowMarket has checked that before the call. Without
    // content the board stays empty, which clears the earlier bands.
    CBoard bands;
    if (HasContent())
        ComposeBands(bands, *m_day);
    for (const CRect& change : bands.FindChanges(m_bands))
        InvalidateRect(change);
    m_bands = std::move(bands);
}

INT_PTR CTickChartWnd::OnToolHitTest(CPoint point, TOOLINFO* info) const
{
    const auto tip = [&](const CRect& rect, cstr text) {
        *info = {m_hWnd, 1, rect, text};
        return INT_PTR{1};
    };
    // Marks take precedence over lines, and where marks overlap the first one with a tip wins.
    for (const ChartMark& mark : m_picture.marks) {
        if (!mark.tip.empty() && mark.rect.PtInRect(point))
            return tip(mark.rect, mark.tip);
    }
    const CString names = m_day ? NameLinesAt(*m_day, m_picture, point) : CString();
    // The tip's rectangle is 3 by 3 pixels around the point: for (10, 20) it runs from (9, 19) to
    // (12, 22). A result of -1 means no tip.
    return names.empty() ? -1 : tip(CRect(point, CSize(1, 1)).Inflated(1, 1), names);
}

void CTickChartWnd::Draw(CDC& dc)
{
    DrawChartPicture(dc, m_picture, GetModeData(), GetColors());
    m_bands.Draw(dc, GetColors());
    DrawToolFeedback(dc);
}

bool CTickChartWnd::AcceptsTool(int tool) const
{
    // A symbol whose content isn't shown leaves just the pointer. Without a symbol the base class
    // decides alone.
    const bool isWithheld = GetStockKey() && !HasContent();
    return CTickChildWnd::AcceptsTool(tool) && (tool == Tool::Pointer || !isWithheld);
}

CRect CTickChartWnd::GetAreaRect(int area) const
{
    // Volume drawn over another area has no rectangle of its own, so an empty one is returned.
    const bool isOverlaid = area == ChartArea::Volume && m_picture.plan.isVolumeOverlaid;
    return m_day && !isOverlaid ? m_picture.plan.areas.at(area).rect : CRect();
}

CRect CTickChartWnd::GetValueAxisRect(int area) const
{
    const CRect rect = GetAreaRect(area);
    return {0, rect.top, rect.left, rect.bottom};
}

std::vector<CRect> CTickChartWnd::GetValueLabelRects(int area) const
{
    const int height = GetLabelFont(GetModeData()).GetHeight();
    std::vector<CRect> rects;
    // The bottom is calculated from the top to keep the full height when it is odd: height 15 at
    // 100 gives 93 to 108.
    for (const AxisLabel& label : m_picture.plan.areas.at(area).labels)
        rects.emplace_back(0, label.at - height / 2, m_picture.plan.GetLabelRight() + 1,
                           label.at - height / 2 + height);
    return rects;
}

bool CTickChartWnd::CountsMinutes(int area) const
{
    // Outside the price area this reads m_day, so callers must make sure that there is one.
    return area != ChartArea::Price && !m_day->IsLightningStyle();
}

int CTickChartWnd::TradeOfBar(int area, int bar) const
{
    // Searches up to 59 after the minute's time, so 36000 becomes 36059. If the search finds a
    // negative number, trade 0 is used.
    return CountsMinutes(area) ? std::max(0, m_day->FindTradeForTime(m_day->GetMinutes()[bar].time + 59)) : bar;
}

ChartPlace CTickChartWnd::AtTrade(ChartPlace place) const
{
    // Expects a bar from 0 on. GetBarCount is 0 without a day, so the result is then -1 and
    // TradeOfBar isn't reached.
    place.point.bar = place.point.bar < GetBarCount(place.area) ? TradeOfBar(place.area, place.point.bar) : -1;
    return place;
}

int CTickChartWnd::GetBarCount(int area) const
{
    // Several callers rely on this 0 to avoid touching a missing day or an empty list.
    if (!m_day || m_day->GetTrades().empty())
        return 0;
    return CountsMinutes(area) ? m_day->GetMinutes().size() : m_day->GetTrades().size();
}

CToolLogicPoint CTickChartWnd::GetBar(int area, int bar) const
{
    // `bar` must be below GetBarCount. A minute takes its values from its last trade, and the
    // single price is passed for all four prices.
    const int trade = TradeOfBar(area, bar);
    const double price = GetValueAtTrade(*m_day, ChartArea::Price, trade);
    return {bar,  GetValueAtTrade(*m_day, area, trade), m_day->GetSymbol().GetTradingDate(), bar, price, price, price,
            price};
}

int CTickChartWnd::BarToX(int area, int bar) const
{
    if (bar < 0 || bar >= GetBarCount(area))
        return 0;
    return m_picture.plan.places.ToX(CountsMinutes(area) ? m_day->GetTimeAxis().GetPlace(m_day->GetMinutes()[bar].time)
                                                         : m_day->GetPlaceOfTrade(bar));
}

// The bar whose point is nearest to `x`. If several bars share the point, the last of them.
int CTickChartWnd::XToBar(int area, int x) const
{
    // The binary search needs BarToX never to fall as the bar number rises. With points at 10, 20,
    // 20 and 40, x = 14 gives bar 0; x = 15 is a tie, which goes right, to bar 2.
    const auto bars = std::views::iota(0, GetBarCount(area));
    const auto lastUpTo = [&](int limit) {
        return static_cast<int>(std::ranges::partition_point(bars, [&](int bar) { return BarToX(area, bar) <= limit; })
                                - bars.begin())
               - 1;
    };
    const int left = lastUpTo(x);
    // True beyond the last point, and also without bars, where `left` is -1. The result is then 0,
    // although no such bar exists.
    if (left + 1 == std::ssize(bars))
        return std::max(left, 0);
    const int rightX = BarToX(area, left + 1);
    return left >= 0 && x - BarToX(area, left) < rightX - x ? left : lastUpTo(rightX);
}

double CTickChartWnd::StepValue(int area, double value, int stepsDown) const
{
    if (area != ChartArea::Price || HasIndexLabels(m_day->GetSymbol()))
        return CTickChildWnd::StepValue(area, value, stepsDown);
    // Steps go from one price of the symbol to the next, so the value is rounded to a price first.
    // A stepsDown of -3 calls FindUpperPrice three times.
    int price = ToFieldValue(std::round(value));
    for (int step = 0; step < std::abs(stepsDown); ++step)
        price = stepsDown > 0 ? m_day->GetSymbol().FindLowerPrice(price) : m_day->GetSymbol().FindUpperPrice(price);
    return price;
}

CString CTickChartWnd::FormatValue(int area, double value) const
{
    return m_day ? FormatAreaValue(*m_day, area, value) : CString();
}

CString CTickChartWnd::FormatBarTime(const ChartPlace& place) const
{
    if (!m_day || place.point.bar >= GetBarCount(place.area))
        return {};
    const CStockKey& symbol = m_day->GetSymbol();
    return CountsMinutes(place.area) ? symbol.FormatField(Field::Time, m_day->GetMinutes()[place.point.bar].time)
                                     : FormatTradeTime(*m_day, place.point.bar);
}

CString CTickChartWnd::FormatPointText(const ChartPlace& place) const
{
    return m_day ? DescribeTrade(*m_day, AtTrade(place).point.bar) : CString();
}

std::vector<InspectorRow> CTickChartWnd::BuildToolTexts(const ChartPlace& place)
{
    return m_day ? BuildInspectorRows(*m_day, AtTrade(place), GetColors()) : std::vector<InspectorRow>();
}

void CTickChartWnd::OnInspectPoint(const std::optional<ChartPlace>& place)
{
    // -1 stands for no trade, both when there is no place and when the place lies after the last
    // bar.
    GetHost().BroadcastCursorTick(place ? AtTrade(*place).point.bar : -1, *this);
}

BOOL CTickChartWnd::OnCmdMsg(UINT id, int code, void* extra, CmdHandlerInfo* handlerInfo)
{
    // BenchmarksFromBar isn't tested, so it still reaches its handler in charts with a reduced
    // menu. FALSE reports the command as not handled.
    const bool isScale = id >= FIRST_LABELS && id <= LAST_RANGE;
    const bool isOverlay = id == TickCommand::Benchmarks || id == TickCommand::Indicator;
    if ((isScale && GetChartMenu() == Menu::None) || (isOverlay && GetChartMenu() != Menu::Whole))
        return FALSE;
    return CTickChildWnd::OnCmdMsg(id, code, extra, handlerInfo);
}

void CTickChartWnd::OnSettingEdited()
{
    // The day holds its own copy of the settings, so an edit shows only after a Reload. The other
    // charts and the page are told even if this one has no day.
    if (m_day)
        Reload();
    GetHost().BroadcastChartSettings(*this);
    GetHost().MarkPageModified(Modified::Settings);
}

void CTickChartWnd::OnPriceLabels(UINT command)
{
    GetModeData().m_yLabel = static_cast<PriceLabelMode>(command - TickCommand::PriceLabelBase);
    OnSettingEdited();
}

void CTickChartWnd::OnUpdatePriceLabels(CCmdUI* item)
{
    item->SetRadio(item->m_nID == CommandOf(GetModeData().m_yLabel));
}

void CTickChartWnd::OnPriceRange(UINT command)
{
    GetModeData().m_yScale = static_cast<PriceRangeMode>(command - TickCommand::PriceRangeBase);
    OnSettingEdited();
}

void CTickChartWnd::OnUpdatePriceRange(CCmdUI* item)
{
    item->SetRadio(item->m_nID == CommandOf(GetModeData().m_yScale));
}

// Asks the user which symbols to compare with. AskAlone is needed, because the pane may be closed or get another symbol
// while the dialog is open.
void CTickChartWnd::OnBenchmarks()
{
    if (!GetStockKey())
        return;
    // Kept before the dialog opens, so the list is saved for the symbol it was loaded for, even if
    // the pane has another one by then.
    const CString symbol = GetStockKey()->GetID();
    CBenchListDlg dialog(GetModeData().m_showBenchmark, CTickBenchmarkList::Load(symbol), this);
    // After a false result nothing of this object may be used, since the pane may be gone.
    if (!AskAlone(*this, [&] { return dialog.DoModal() == IDOK; }))
        return;
    dialog.GetBenchmarks().Save(symbol);
    GetModeData().m_showBenchmark = dialog.GetDrawBenchmark();
    OnSettingEdited();
}

void CTickChartWnd::OnUpdateBenchmarks(CCmdUI* item)
{
    item->Enable(GetStockKey() && CTickBenchmarkList::Load(GetStockKey()->GetID()).OffersAny());
}

void CTickChartWnd::OnIndicator()
{
    if (!GetStockKey())
        return;
    // A copy, because the host's symbol may change while the dialog is open and is needed again
    // for RememberIndicator.
    const CStockAttr symbol = *GetStockKey();
    CIndicatorDlg dialog(GetModeData().m_showInd, GetOfferedIndicators(symbol),
                         ResolveIndicator(GetModeData().m_ind, symbol), this);
    if (!AskAlone(*this, [&] { return dialog.DoModal() == IDOK; }))
        return;
    GetModeData().m_showInd = dialog.GetShowFlag();
    GetModeData().m_ind = dialog.GetIndicatorId();
    RememberIndicator(dialog.GetIndicatorId(), symbol);
    OnSettingEdited();
}

void CTickChartWnd::OnUpdateIndicator(CCmdUI* item)
{
    item->Enable(GetStockKey() && HasIndicatorData(*GetStockKey()));
}
