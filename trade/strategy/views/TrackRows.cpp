/*
 * Builds and updates the rows for tracked strategies and for the totals of their contracts. A
 * strategy's row turns the units of its record into legs, then claims contracts for them from what
 * the account holds. Each claim reduces what is left for the next strategy, so the order of the
 * claims decides who gets scarce contracts. New quotes and new claims both end in ShowPrices,
 * which computes the profit from the contracts counted and colours it by the user's levels. The
 * totals are independent of the claims: SumPositions compares full recorded quantities with full
 * positions.
 */
#include "trade/strategy/views/TrackRows.h"

#include "modules/trade/logic/OrderUtil.h"
#include "modules/trade/logic/TradeColor.h"
#include "platform/report/ReportRow.h"
#include "platform/resources/Resources.h"
#include "ui/report/ButtonCells.h"
#include "ui/report/EntryCells.h"
#include "ui/report/ValueCells.h"

namespace {

constexpr UINT IDS_EDIT = 63687;        // 編輯
constexpr UINT IDS_DELETE = 63688;      // 刪除
constexpr UINT IDS_SAME = 63689;        // 同向
constexpr UINT IDS_REVERSE = 63690;     // 反向
constexpr UINT IDS_MISSING = 25716;     // 帳上庫存不足
constexpr UINT IDS_SET_LEVELS = 63692;  // 按編輯設定損益提示
constexpr UINT IDS_TARGET = 63693;      // 停利點：
constexpr UINT IDS_STOP = 63694;        // 停損點：

constexpr double nearShare = 0.8;
constexpr int evenRowColor = 46;
constexpr COLORREF black = 0, white = RGB(255, 255, 255), oddRow = RGB(255, 255, 215);
constexpr COLORREF atTarget = RGB(255, 0, 0), nearTarget = RGB(254, 194, 194), atStop = RGB(0, 128, 0),
                   nearStop = RGB(187, 255, 187);
constexpr COLORREF heldLess = RGB(245, 251, 183), heldMore = RGB(182, 252, 184);

using Detail = CTrackDetailRec;

constexpr PelmFieldReport detailColumns[] = {
    {.item = Detail::Tick, .width = 36, .kind = ColumnKind::Ticks},
    {.item = Detail::Date, .captionId = 63682, .width = 96, .alignment = DT_CENTER},
    {.item = Detail::Product, .captionId = 63683, .width = 180, .sortable = false},
    {.item = Detail::LastPrice, .captionId = 63684, .width = 76, .alignment = DT_RIGHT, .sortable = false},
    {.item = Detail::Volume, .captionId = 63685, .width = 56, .alignment = DT_RIGHT, .sortable = false},
    {.item = Detail::Profit, .captionId = 63686, .width = 96, .alignment = DT_RIGHT},
    {.item = Detail::Edit, .captionId = IDS_EDIT, .width = 48, .alignment = DT_CENTER, .sortable = false},
    {.item = Detail::Delete, .captionId = IDS_DELETE, .width = 48, .alignment = DT_CENTER, .sortable = false},
    {.item = Detail::Same, .captionId = IDS_SAME, .width = 48, .alignment = DT_CENTER, .sortable = false},
    {.item = Detail::Reverse, .captionId = IDS_REVERSE, .width = 48, .alignment = DT_CENTER, .sortable = false},
    {.item = Detail::Status, .captionId = 63691, .width = 216, .sortable = false},
};

// The cast isn't checked, so the column must hold a number cell. In a child row that is true of
// LastPrice and Volume, but not of Profit, which is a text cell there.
CReportRecordItemNumber& NumberAt(const CXTPReportRecord& row, int column)
{
    return *static_cast<CReportRecordItemNumber*>(row.GetItem(column));
}

double ShowPrice(const CHeldQuote& quote, CReportRecordItemNumber& cell)
{
    CString text;
    cell.SetValue(quote.GetPrice(&text));
    cell.SetCaption(text);
    return cell.GetValue();
}

char SideOf(const CStrategyUnit& unit)
{
    return unit.vol < 0 ? NyT_BS::Sell : NyT_BS::Buy;
}

// Adds three cells in a row, for Product, LastPrice and Volume, so the next free cell must be
// Product. The price stays empty until ShowPrices fills it.
void AddLegCells(CXTPReportRecord& row, const COrder& leg)
{
    row.AddItem<CReportRecordItemProdID>(leg.FormatSymbolString(), leg.prodId);
    row.AddItem<CReportRecordItemNumber>();
    row.AddItem<CReportRecordItemNumber>(GetSignedVolume(leg));
}

}  // namespace

// A level of 0 or less is switched off; NotSet means that both are. `stop` is a positive amount of
// loss. With target 10000 and stop 5000, a profit of 8000 is NearTarget and 10000 AtTarget, while
// -4000 is NearStop and -5000 AtStop.
ProfitAlert JudgeProfit(double profit, double target, double stop)
{
    if (target > 0 && profit >= nearShare * target)
        return profit >= target ? ProfitAlert::AtTarget : ProfitAlert::NearTarget;
    if (stop > 0 && profit <= -nearShare * stop)
        return profit <= -stop ? ProfitAlert::AtStop : ProfitAlert::NearStop;
    return target > 0 || stop > 0 ? ProfitAlert::None : ProfitAlert::NotSet;
}

CUnclaimedPositions::CUnclaimedPositions(std::vector<COrder> positions,
                                         const std::vector<NyTP_QUERYORDER_RECORD>& ordersOfToday)
    : m_positions(std::move(positions))
{
    for (const NyTP_QUERYORDER_RECORD& order : ordersOfToday)
        m_unfilled[order.cid] = order.qtyOrdered - order.qtyMatched;
}

// A leg can claim only what its order has filled. For a unit of -5 whose order still has 2
// unfilled, 3 are claimed from a sold position of 10, and 7 remain for later claims.
int CUnclaimedPositions::Claim(const CStrategyUnit& unit)
{
    const auto position = std::ranges::find_if(
        m_positions, [&](const COrder& each) { return each.prodId == unit.prodId && each.bs == SideOf(unit); });
    if (position == m_positions.end())
        return 0;
    // A unit without a CID, or whose order isn't among today's, counts as completely filled.
    const auto unfilled = unit.cid.empty() ? m_unfilled.end() : m_unfilled.find(unit.cid);
    const int filled = std::abs(unit.vol) - (unfilled != m_unfilled.end() ? unfilled->second : 0);
    // The difference is negative if more is unfilled than the unit records, as when its quantity
    // was edited from 10 to 4 while 6 are open: 4 - 6 = -2, so nothing is claimed.
    const int claimed = std::clamp(filled, 0, position->vol);
    position->vol -= claimed;
    return claimed;
}

void CSheetRec::GetItemMetrics(XTP_REPORTRECORDITEM_DRAWARGS* args, XTP_REPORTRECORDITEM_METRICS* metrics)
{
    // A cell that already has a background keeps its text colour too, so code that marks a cell
    // must set both.
    if (metrics->clrBackground != CLR_NONE)
        return;
    metrics->clrForeground = black;
    metrics->clrBackground = args->pRow->GetIndex() % 2 ? oddRow : GetColor(evenRowColor);
}

std::span<const PelmFieldReport> CTrackDetailRec::GetColumns()
{
    return detailColumns;
}

CTrackDetailRec::CTrackDetailRec(CStrategyHistoryRec record, bool isTicked)
    : m_record(std::move(record))
{
    // Quotes and legs are stored in the order of the units, and the same index is used for all
    // three. A unit's sign goes into the leg's side, and its cost into the price. There must be at
    // least one unit, because the row itself shows the first.
    for (const CStrategyUnit& unit : m_record.units) {
        m_quotes.emplace_back(unit.prodId);
        m_legs.emplace_back(MakeLegOrder(*FindStrategyContract(unit.prodId), SideOf(unit), std::abs(unit.vol))).price =
            unit.price;
    }

    AddItem<CVeltRecItemCheck>(isTicked);
    AddItem<CXTPReportRecordItemText>(
        IsValidDate(m_record.createDate) ? CTime(m_record.createDate, 0).Format("%Y/%m/%d") : "--");
    AddLegCells(*this, m_legs[0]);
    AddItem<CReportRecordItemNumber>();
    for (const auto& [textId, command] :
         {std::pair{IDS_EDIT, ID_EDIT}, {IDS_DELETE, ID_DELETE}, {IDS_SAME, ID_SAME}, {IDS_REVERSE, ID_REVERSE}})
        AddItem<CVeltRecItemSingleButton>(LoadString(textId), command);
    AddItem<CXTPReportRecordItemText>();

    for (const COrder& leg : std::span(m_legs).subspan(1)) {
        CXTPReportRecord& child = *GetChilds()->Add(std::make_unique<CSheetRec>());
        // A child row gets as many cells as its parent, so that the same column numbers work in
        // both. At index 2 the leg's three cells are added, the text cell after them becomes index
        // 5, and the loop ends after index 10.
        while (child.GetItemCount() <= Status) {
            if (child.GetItemCount() == Product)
                AddLegCells(child, leg);
            child.AddItem<CXTPReportRecordItemText>();
        }
    }
    SetExpanded(true);
    // Must come after the child rows and the status cell have been added, because it writes to
    // them.
    ShowPrices();
}

std::optional<double> CTrackDetailRec::GetProfit() const
{
    double profit = 0;
    for (const COrder& leg : m_legs) {
        // A leg of which nothing is held needs no quote, so it doesn't hide the profit of the
        // others.
        if (leg.realPrice <= 0 && leg.vol > 0)
            return std::nullopt;
        profit += GetUnrealizedProfit(leg);
    }
    return profit;
}

bool CTrackDetailRec::RefreshQuote(cstr symbol)
{
    if (std::ranges::count(m_legs, symbol, &COrder::prodId) == 0)
        return false;
    ShowPrices();
    return true;
}

bool CTrackDetailRec::ClaimPositions(const std::function<CUnclaimedPositions*(const CStrategyUnit&)>& positionsOf)
{
    bool isChanged = false;
    // All legs are checked before the first claim. If the positions for one of them are unknown,
    // the strategy claims nothing, and takes nothing from the others.
    m_isHeldKnown = std::ranges::all_of(m_record.units, positionsOf);
    m_isMissing = false;
    for (int leg = 0; leg < std::ssize(m_legs); ++leg) {
        const CStrategyUnit& unit = m_record.units[leg];
        const int held = m_isHeldKnown ? positionsOf(unit)->Claim(unit) : std::abs(unit.vol);
        // From here on the profit is computed from the held contracts. The volume cell keeps the
        // recorded quantity, and only its colour shows the shortage: with -3 recorded and 1 held,
        // it still shows -3, but one contract counts.
        isChanged |= std::exchange(m_legs[leg].vol, held) != held;
        const bool isMissing = held < std::abs(unit.vol);
        CReportRecordItemNumber& volume = NumberAt(leg == 0 ? *this : *GetChilds()->GetAt(leg - 1), Volume);
        volume.SetTextColor(isMissing ? black : CLR_DEFAULT);
        volume.SetBackgroundColor(isMissing ? heldLess : CLR_DEFAULT);
        m_isMissing |= isMissing;
    }
    // The profit depends on the new quantities, and the status text on m_isMissing, so both are
    // shown again.
    ShowPrices();
    return isChanged;
}

void CTrackDetailRec::ShowPrices()
{
    for (int leg = 0; leg < std::ssize(m_legs); ++leg)
        m_legs[leg].realPrice =
            ShowPrice(m_quotes[leg], NumberAt(leg == 0 ? *this : *GetChilds()->GetAt(leg - 1), LastPrice));

    CReportRecordItemNumber& profit = NumberAt(*this, Profit);
    profit.SetValue(GetProfit().value_or(CReportRecordItemNumber::INVALID));
    const CString missing = m_isMissing ? LoadString(IDS_MISSING) : CString();
    const auto show = [&](COLORREF ink, COLORREF ground, cstr status) {
        profit.SetTextColor(ink);
        profit.SetBackgroundColor(ground);
        // Trimming removes the separating space when one of the two texts is empty.
        GetItem(Status)->SetCaption(Trimmed(status + " " + missing));
    };
    const CString target = LoadString(IDS_TARGET) + FormatFigure(m_record.profit, 0);
    const CString stop = LoadString(IDS_STOP) + FormatFigure(m_record.loss, 0);
    // Without a complete profit, 0 is judged. That can't reach a level, so a missing quote raises
    // no alert and clears the colours of an earlier one.
    switch (JudgeProfit(GetProfit().value_or(0), m_record.profit, m_record.loss)) {
    case ProfitAlert::NotSet:
        // The hint to set levels gives way to the message about missing contracts.
        return show(CLR_DEFAULT, CLR_DEFAULT, m_isMissing ? CString() : LoadString(IDS_SET_LEVELS));
    case ProfitAlert::None: return show(CLR_DEFAULT, CLR_DEFAULT, {});
    case ProfitAlert::NearTarget: return show(black, nearTarget, target);
    case ProfitAlert::AtTarget: return show(white, atTarget, target);
    case ProfitAlert::NearStop: return show(black, nearStop, stop);
    case ProfitAlert::AtStop: return show(white, atStop, stop);
    }
}

// Bought and sold contracts of a product aren't netted. If 5 are held on the buy side and
// strategies record 2, 3 and -1, the buy total has 5 tracked and 5 held, and the sell total 1
// tracked and 0 held.
std::vector<PositionTotal> SumPositions(const std::vector<CStrategyHistoryRec>& records,
                                        const std::vector<COrder>& held)
{
    std::vector<PositionTotal> totals;
    // The reference is valid only until the next call, because adding a total can move the others
    // in memory.
    const auto totalOf = [&](cstr prodId, char side) -> PositionTotal& {
        const auto found =
            std::ranges::find_if(totals, [&](const PositionTotal& t) { return t.prodId == prodId && t.side == side; });
        return found != totals.end() ? *found : totals.emplace_back(PositionTotal{prodId, side});
    };
    for (const COrder& position : held)
        totalOf(position.prodId, position.bs).held += position.vol;
    for (const CStrategyHistoryRec& record : records) {
        for (const CStrategyUnit& unit : record.units) {
            // SideOf takes 0 for a buy, so an empty unit would otherwise add a buy total without
            // contracts.
            if (unit.vol != 0)
                totalOf(unit.prodId, SideOf(unit)).tracked += std::abs(unit.vol);
        }
    }
    return totals;
}

std::span<const PelmFieldReport> CTrackTotalRec::GetColumns()
{
    static constexpr PelmFieldReport columns[] = {
        {.item = Product, .captionId = 63700, .width = 180},
        {.item = Tracked, .captionId = 63701, .width = 85, .alignment = DT_RIGHT},
        {.item = Held, .captionId = 63702, .width = 85, .alignment = DT_RIGHT},
        {.item = LastPrice, .captionId = 63703, .width = 76, .alignment = DT_RIGHT, .sortable = false},
    };
    return columns;
}

CTrackTotalRec::CTrackTotalRec(const PositionTotal& total, bool isHeldKnown)
    : m_prodId(total.prodId)
    , m_quote(total.prodId)
{
    const int sign = total.side == NyT_BS::Sell ? -1 : 1;
    AddItem<CReportRecordItemProdID>(COrderUtil::FormatSymbolString(m_prodId, {}), m_prodId);
    AddItem<CReportRecordItemNumber>(sign * total.tracked);
    AddItem<CReportRecordItemNumber>(isHeldKnown ? sign * total.held : CReportRecordItemNumber::INVALID);
    AddItem<CReportRecordItemNumber>();
    // Compares the quantities without their sign. A sell total with 5 tracked and 3 held shows -5
    // and -3, and both cells get the colour for holding less. While the held quantity is unknown,
    // nothing is marked.
    for (int column = Tracked; isHeldKnown && total.held != total.tracked && column <= Held; ++column) {
        GetItem(column)->SetTextColor(black);
        GetItem(column)->SetBackgroundColor(total.held < total.tracked ? heldLess : heldMore);
    }
    RefreshQuote(m_prodId);
}

bool CTrackTotalRec::RefreshQuote(cstr symbol)
{
    if (symbol == m_prodId)
        ShowPrice(m_quote, NumberAt(*this, LastPrice));
    return symbol == m_prodId;
}
