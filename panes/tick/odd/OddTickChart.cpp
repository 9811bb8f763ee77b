/*
 * Adapts the general tick chart to odd lots. COddLotSource supplies the trades, minutes, reference
 * price and limits, while AdaptSettings gives the base class a copy of the settings with the
 * choices made for this chart. The title strip above the chart holds the menu button and the
 * headline. Menu commands change the pane's own settings and then reload the chart. The inspector
 * methods go through FindTrade, which turns a place in the chart into a trade.
 */
#include "panes/tick/odd/OddTickChart.h"

#include "app/symbols/SymbolText.h"
#include "panekit/framework/PageView.h"
#include "panes/tick/board/Tables.h"
#include "panes/tick/chart/ChartDay.h"
#include "panes/tick/odd/OddLots.h"
#include "panes/tick/odd/OddReadOut.h"
#include "platform/drawing/Theme.h"
#include "platform/menus/Menu.h"
#include "platform/resources/Resources.h"
#include "ui/grid/FieldColors.h"
#include "ui/numbers/VolumeTexts.h"

namespace {

constexpr UINT IDM_ODD_CHART = 26514;
constexpr UINT IDB_MENU_BUTTON = 84;
constexpr int MENU_PICTURE_WIDTH = 13;
constexpr int TITLE_MARGIN = 6;

// Values of CTickModeData::m_chartCoordTypeForOdd
constexpr int AUTOMATIC_RANGE = 0;
// The code tests only for this value, so any other one counts as automatic.
constexpr int LIMITS_RANGE = 1;

// Answers the chart's questions from the odd-lot data of the symbol. Board lots are the other lot,
// which can be drawn for comparison.
class COddLotSource : public CChartSource {
public:
    explicit COddLotSource(CStockKey& symbol)
        : CChartSource(symbol)
    {
        // Asks for the series that GetMinutes returns.
        symbol.UpdateTick(TickSeries::OddMinutes);
    }

    const SharedSeries<Trade>& GetTrades() const override { return GetSymbol().GetTrades(Lot::Odd); }
    const MinuteSeries& GetMinutes() const override { return GetSymbol().GetMinutes(Lot::Odd); }
    bool HasSpecialTrades() const override { return false; }
    int GetReferencePrice() const override { return GetSymbol().GetField(Field::OddReference); }
    Lot GetOtherLot() const override { return Lot::Board; }
    CString GetEmptyText() const override { return LoadString(IDS_NO_TRADES_YET); }
    CString FormatVolume(double volume, double) const override { return FormatShares(volume); }
    CString FormatVolumeLabel(double volume, const ScaleMarks&) const override { return FormatShares(volume); }
    CString GetVolumeUnit(double) const override { return LoadString(IDS_UNIT_SHARES); }

    CTimeAxis MakeTimeAxis(int allowanceSecs) const override
    {
        CTimeAxis axis = CChartSource::MakeTimeAxis(allowanceSecs);
        // The axis keeps the sessions of the base class and is widened by those of odd lots, so
        // that the curves of both lots fit on it.
        axis.Include(GetOddTradeSessions(&GetSymbol()));
        return axis;
    }

    // Returns a range that includes the limits of both odd and board lots.
    std::optional<PriceRange> GetLimits() const override
    {
        // Board limits of 90 to 110 and odd limits of 89 to 109 give 89 to 110. Without odd limits
        // the board limits stand alone, and without board limits there is no range.
        std::optional<PriceRange> limits = CChartSource::GetLimits();
        const auto odd = MakeLimits(GetSymbol().GetField(Field::OddLimitDown), GetSymbol().GetField(Field::OddLimitUp));
        if (limits && odd) {
            limits->Include(odd->low);
            limits->Include(odd->high);
        }
        return limits;
    }

    std::optional<TradeStatus> GetStatus() const override
    {
        return GetTradeStatus(GetSymbol().GetField(Field::OddState), GetSymbol().GetField(Field::OddDeferredMatch));
    }
};

// Returns a reference, so the caller can flip the setting in place. Any id but the first two
// yields the switch for the highest and lowest price, so the ids of the price ranges must not be
// passed here.
bool& SwitchOf(CTickModeData& settings, UINT id)
{
    return id == COddTickChart::ID_BOARD_LOTS  ? settings.m_showTickChartForOdd
           : id == COddTickChart::ID_PRICE_GAP ? settings.m_showOddPriceDifForOdd
                                               : settings.m_showHighLowPriceForOdd;
}

const TickView<COddTickChart> view{TickKind::OddChart, IsCommonStock};

}  // namespace

// The menu commands are handled as one range of ids. The three switches must come before
// ID_AUTOMATIC_RANGE, because both handlers tell switches from price ranges by that limit.
const MessageMap COddTickChart::s_messages{
    &CTickChartWnd::s_messages,
    {
        {WM_CREATE, &COddTickChart::OnCreate},
        {Command{ID_MENU_BUTTON}, &COddTickChart::OnMenuButton},
        {Command{ID_BOARD_LOTS, ID_LIMITS_RANGE}, &COddTickChart::OnMenuCommand},
        {UpdateCommand{ID_BOARD_LOTS, ID_LIMITS_RANGE}, &COddTickChart::OnUpdateMenuCommand},
    }};

void COddTickChart::OnSymbolChanged()
{
    CTickChartWnd::OnSymbolChanged();
    // SW_SHOWNA shows the button without taking the activation from another window.
    m_menuButton.ShowWindow(HasContent() ? SW_SHOWNA : SW_HIDE);
}

CString COddTickChart::FormatPointText(const ChartPlace& place) const
{
    const Trade* trade = FindTrade(place);
    return trade ? DescribeOddTrade(GetDay()->GetSymbol(), *trade) : CString();
}

std::vector<InspectorRow> COddTickChart::BuildToolTexts(const ChartPlace& place)
{
    const Trade* trade = FindTrade(place);
    return trade ? BuildOddInspectorRows(*GetDay(), *trade, place, GetColors()) : std::vector<InspectorRow>();
}

// Tells the other views which trade the inspector is on. They only know the trades of board lots, so they get the last
// of these at that time.
void COddTickChart::OnInspectPoint(const std::optional<ChartPlace>& place)
{
    const Trade* trade = place ? FindTrade(*place) : nullptr;
    // With an odd-lot trade at 09:10:05 and board-lot trades at 09:10:03 and 09:10:07, the views
    // get the one at 09:10:03. They get -1 if the inspector is on no trade, or if no board lot has
    // traded by then.
    GetHost().BroadcastCursorTick(trade ? FindBoardLotIndex(GetDay()->GetSymbol(), trade->time) : -1, *this);
}

// Makes the same test as the registration of the view. For other symbols the result is null.
std::unique_ptr<CChartSource> COddTickChart::MakeSource(CStockKey& symbol)
{
    return IsCommonStock(symbol) ? std::make_unique<COddLotSource>(symbol) : nullptr;
}

// The reset must come first, as it would otherwise undo the lines after it. Only the settings
// named here reach the chart, so other choices made for the board-lot chart have no effect on it.
// The pane's own settings are only read.
void COddTickChart::AdaptSettings(CTickModeData& copy) const
{
    const CTickModeData& pane = GetModeData();
    copy.ResetChartToPlain();
    copy.m_chart = TickChartStyle::Line;
    copy.m_lineWidth = pane.m_lineWidth;
    copy.m_yLabel = pane.m_yLabel;
    copy.m_yScale = pane.m_chartCoordTypeForOdd == LIMITS_RANGE ? PriceRangeMode::Limits : PriceRangeMode::Automatic;
    copy.m_oddPrice = pane.m_showTickChartForOdd;
    copy.m_oddPriceDif = pane.m_showOddPriceDifForOdd;
    copy.m_showMaxMinPrice = pane.m_showHighLowPriceForOdd;
}

// Leaves the strip at the top to the title, which ComposeBands fills.
CRect COddTickChart::GetChartRect(const CChartDay&) const
{
    CRect rect = GetClientRect();
    rect.top += GetTitleHeight();
    return rect;
}

void COddTickChart::ComposeBands(CBoard& board, const CChartDay& day)
{
    const CStockKey& symbol = day.GetSymbol();
    const CTickModeData& settings = GetModeData();
    const QuoteCellStyle style{GetColors(), settings.GetFont(FontKind::Text), settings.GetFont(FontKind::BoldDigits)};
    // The parts are laid out from left to right in what remains of this line, so the order of the
    // calls is the order on the screen. The button comes first and gets a square as high as the
    // line.
    CRect line(0, 0, GetClientRect().right - Measure::cellPadding, GetTitleHeight());
    m_menuButton.MoveWindow(TakeLeft(line, line.Height()).Deflated(2, 2));

    const CString name = GetSymbolDisplayText(symbol.GetID(), settings.m_showSymbolID ? ShownId::Yes : ShownId::No);
    for (cstr words : {name, GetTickKindCaption(TickKind::OddChart)})
        AddWords(board, line, words, GetSymbolNameColor(symbol.GetID(), &GetColors()), style.textFont);
    AddStatusMark(board, line, symbol, Lot::Odd, style);

    // The colours follow the odd lots' own reference price and limits, not those of the board
    // lots.
    const auto cell = [&](int field) { return MakeOddQuoteCell(symbol, field, GetColors()); };
    AddHeadline(board, line,
                {{cell(Field::OddTime), 5},
                 {cell(Field::OddLast), 1},
                 {cell(Field::OddChange), 2},
                 {cell(Field::OddChangePercent), 4, LoadString(IDS_UNIT_PERCENT)},
                 {cell(Field::OddTotalVolume), 3, LoadString(IDS_UNIT_SHARES)}},
                style);
}

int COddTickChart::OnCreate(CREATESTRUCT*)
{
    m_menuButton.Create(this, ID_MENU_BUTTON, IDB_MENU_BUTTON, MENU_PICTURE_WIDTH);
    return 0;
}

void COddTickChart::OnMenuButton()
{
    // The rectangle is in screen coordinates, as TrackPopupMenu needs them. The menu opens at the
    // lower right corner of the button.
    const CRect button = m_menuButton.GetWindowRect();
    CMenu::LoadPopup(IDM_ODD_CHART).TrackPopupMenu(TPM_RIGHTBUTTON, button.right, button.bottom, this);
}

// Runs a command of the chart's menu. The menu has an item for each of the two price ranges, and both switch to the
// other range.
void COddTickChart::OnMenuCommand(UINT id)
{
    // This must be a reference: a copy would lose the change.
    CTickModeData& settings = GetModeData();
    if (id < ID_AUTOMATIC_RANGE)
        SwitchOf(settings, id) ^= true;
    else
        settings.m_chartCoordTypeForOdd =
            settings.m_chartCoordTypeForOdd == LIMITS_RANGE ? AUTOMATIC_RANGE : LIMITS_RANGE;
    // AdaptSettings copies these values for the chart, so a change reaches the picture only by a
    // reload.
    GetHost().MarkPageModified(Modified::Settings);
    Reload();
}

void COddTickChart::OnUpdateMenuCommand(CCmdUI* item)
{
    if (item->m_nID < ID_AUTOMATIC_RANGE)
        item->SetCheck(SwitchOf(GetModeData(), item->m_nID));
    else
        item->SetRadio((item->m_nID == ID_LIMITS_RANGE) == (GetModeData().m_chartCoordTypeForOdd == LIMITS_RANGE));
}

// Both the chart's rectangle and the title use this height, so they meet without a gap or an
// overlap, whatever the font.
int COddTickChart::GetTitleHeight() const
{
    return GetModeData().GetFont(FontKind::Text).GetHeight() + TITLE_MARGIN;
}

// Finds the trade that AtTrade assigns to the place, whose bar is an index into the day's trades.
// The result is null without a day or a trade, so a caller that gets a trade can rely on GetDay().
// The pointer leads into the day's own series and is meant for immediate use, not for keeping.
const Trade* COddTickChart::FindTrade(const ChartPlace& place) const
{
    const int trade = GetDay() ? AtTrade(place).point.bar : -1;
    return trade >= 0 ? &GetDay()->GetTrades()[trade] : nullptr;
}
